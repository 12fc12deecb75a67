// Base of the pages that can call and hang up: a click in the browser, done by the phone.
#pragma once
#include "WebPage.h"

class CallPage : public WebPage {
public:
    using WebPage::WebPage;
    int call(HttpRequest* request, HttpResponse* response);     // "num" and "acc"; only from addresses that may
    int hangup(HttpRequest* request, HttpResponse* response);

protected:
    virtual int GetCallerCode() const = 0;      // added to the account; sendMakeCallMsg has the two
};
