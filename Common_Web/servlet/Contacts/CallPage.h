// Base of the pages that can call and hang up: a click in the browser, done by the phone.
#pragma once
#include "WebPage.h"

class CallPage : public WebPage {
public:
    using WebPage::WebPage;
    // Both only for addresses that may control the phone. "num", and in "acc" a line's id, or the "user@server" that it
    // had in a former call.
    int call(HttpRequest* request, HttpResponse* response);
    int hangup(HttpRequest* request, HttpResponse* response);

protected:
    virtual int GetCallerCode() const = 0;      // added to the account; sendMakeCallMsg has the two
};
