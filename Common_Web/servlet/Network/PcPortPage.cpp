#include "WebPage.h"

class NetworkPCPortServlet final : public WebPage {
public:
    NetworkPCPortServlet()
        : WebPage({"network-pcport", "network-pcport",
                   {
                       {"NetworkLanType", nullptr, PageSetting::BOTH, {}, "type"},
                       {"NetworkLanRouterIP"},
                       {"NetworkLanSubnetMask"},
                       {"NetworkLanEnableDHCP"},
                       {"NetworkLanDHCPStartIP"},
                       {"NetworkLanDHCPEndIP"},
                       {"NetworkWanType", nullptr, PageSetting::SHOWN},
                       {"NetworkPCPortSwitch"},
                   }})
    {
    }

private:
    // Network settings count after a restart, which the phone does by itself on this notice.
    bool Restart() override
    {
        ToAll(ST_NETWORK).Send();
        return true;
    }
    int ShowStored(HttpRequest* request, HttpResponse* response) override { return loadConfig(request, response); }
};

extern "C" HttpServlet* createNetworkPCPortServlet() { return new NetworkPCPortServlet; }
