// Base of the pages with network settings. They count after a restart, which the phone does by itself on the notice.
#pragma once
#include "WebPage.h"

class NetworkSettingsPage : public WebPage {
public:
    using WebPage::WebPage;

protected:
    bool Restart() override
    {
        ToAll(ST_NETWORK).Send();
        return true;
    }
    int ShowStored(HttpRequest* request, HttpResponse* response) override { return loadConfig(request, response); }
};
