// Base of the pages from which the user can make the phone place a call and hang up.
#pragma once
#include "WebPage.h"

class CallPage : public WebPage {
public:
    using WebPage::WebPage;
    // Both work only from addresses that may control the phone. "num" is the number, "acc" a line's id or the
    // "user@server" that the line had in a former call.
    int call(HttpRequest* request, HttpResponse* response);
    int hangup(HttpRequest* request, HttpResponse* response);

protected:
    virtual int GetCallerCode() const = 0;      // added to the account id: see sendMakeCallMsg
};
