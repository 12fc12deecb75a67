// Base of the pages with network settings. They take effect after a restart, which the notice triggers.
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
