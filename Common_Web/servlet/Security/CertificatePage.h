// Base of the two pages with certificates: upload and reboot.
#pragma once
#include "WebPage.h"

class CertificatePage : public WebPage {
public:
    using WebPage::WebPage;
    int upload(HttpRequest* request, HttpResponse* response);

protected:
    virtual int Install(const char* file) = 0;              // 0 is success
    virtual const char* WhyRefused(int result) const = 0;
    bool Restart() override;
};
