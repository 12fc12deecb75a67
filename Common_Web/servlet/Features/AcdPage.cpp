#include "WebPage.h"

class FeaturesACDServlet final : public WebPage {
public:
    FeaturesACDServlet()
        : WebPage({"features-acd", "features-acd",
                   {
                       {"EnableACDAutoAvailable", "FeaturesACDAutoAvailable"},
                       {"ACDAutoAvailableTime", "FeaturesACDAutoAvailableTimer"},
                   },
                   ToPhone(ST_ACD)})
    {
    }
};

extern "C" HttpServlet* createFeaturesACDServlet() { return new FeaturesACDServlet; }
