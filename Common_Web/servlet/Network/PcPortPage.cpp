#include "Network/NetworkSettingsPage.h"

class NetworkPCPortServlet final : public NetworkSettingsPage {
public:
    NetworkPCPortServlet()
        : NetworkSettingsPage({"network-pcport", "network-pcport",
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
};

extern "C" HttpServlet* createNetworkPCPortServlet() { return new NetworkPCPortServlet; }
