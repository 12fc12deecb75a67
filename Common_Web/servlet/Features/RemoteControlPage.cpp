#include "WebPage.h"

class FeaturesRemoteContrlServlet final : public WebPage {
public:
    FeaturesRemoteContrlServlet()
        : WebPage({"features-remotecontrl", "features-remote",
                   {
                       {"PushXMLServerIP", "FeaturesPushxmlServerAddr"},
                       {"EnableSIPNotifyPushXML", "FeaturesXMLSIPNotify"},
                       {"PushXMLBlockInCalling", "FeaturesXMLBlockInCalling"},
                       {"AURILimitIP", "FeaturesActionURILimitIP"},
                   }})
    {
    }

private:
    // After a change of the allowed addresses, the phone asks its user again before it accepts remote control.
    void StoreMore(HttpRequest*) override
    {
        if (HasStored("AURILimitIP"))
            writeConfigOperate(FILE_GLOBAL, "AURIShowMsgBoxEnable", "1", -1);
    }
};

extern "C" HttpServlet* createFeaturesRemoteContrlServlet() { return new FeaturesRemoteContrlServlet; }
