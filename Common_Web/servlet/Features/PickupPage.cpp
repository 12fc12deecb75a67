#include "WebPage.h"

class FeaturesCallpickupServlet final : public WebPage {
public:
    FeaturesCallpickupServlet()
        : WebPage({"features-callpickup", "features-callpickup",
                   {
                       {"GPickupSwitch", "FeaturesCallPickup"},
                       {"GPickupCode", "FeaturesCallPickup"},
                       {"DPickupSwitch", "FeaturesCallPickup"},
                       {"DPickupCode", "FeaturesCallPickup"},
                       {"PickupAllowBlfRing", "FeaturesCallPickup"},
                       {"IndicationBLFPickup", "FeaturesCallPickup"},
                       {"CallParkSwitch", "FeaturesCallPark"},
                       {"GroupCallParkSwitch", "FeaturesCallPark"},
                       {"CallParkVisualNotifySwitch", "FeaturesCallPark"},
                       {"CallParkRingNotifyType", "FeaturesCallPark"},
                   }})
    {
    }
};

extern "C" HttpServlet* createFeaturesCallpickupServlet() { return new FeaturesCallpickupServlet; }
