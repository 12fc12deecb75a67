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
    // Whoever is let in anew is announced on the phone's screen.
    void StoreMore(HttpRequest*) override
    {
        if (HasStored("AURILimitIP"))
            writeConfigOperate(FILE_GLOBAL, "AURIShowMsgBoxEnable", "1", -1);
    }
};

extern "C" HttpServlet* createFeaturesRemoteContrlServlet() { return new FeaturesRemoteContrlServlet; }
