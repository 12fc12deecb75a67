#include "Network/NetworkSettingsPage.h"
#include "SettingRules.h"
#include "configParser.h"

class NetworkServlet final : public NetworkSettingsPage {
public:
    NetworkServlet()
        : NetworkSettingsPage({"network", "network-basic",
                   {
                       {"NetworkWanType", "BasicIpv4config", PageSetting::BOTH, {}, "ipv4type"},
                       {"NetworkWanStaticIp", "BasicIpv4config"},
                       {"NetworkWanStaticMask", "BasicIpv4config"},
                       {"NetworkWanStaticGateWay", "BasicIpv4config"},
                       {"NetworkWanStaticPriDns", "BasicIpv4config"},
                       {"NetworkWanStaticSecDns", "BasicIpv4config"},
                       {"NetworkIPAddressMode", "BasicIpaddressMode"},
                       {"NetworkIPv6WANType", "BasicIpv6config", PageSetting::BOTH, {}, "ipv6type"},
                       {"NetworkIPv6WanIP", "BasicIpv6config"},
                       {"NetworkIPv6Prefix", "BasicIpv6config"},
                       {"NetworkIPv6WanGateway", "BasicIpv6config"},
                       {"NetworkIPv6WanPrimaryDNS", "BasicIpv6config"},
                       {"NetworkIPv6WanSecondaryDNS", "BasicIpv6config"},
                       {"NetworkPppoeUser", "BasicWanppoe"},
                       {"NetworkPppoePin", "BasicWanppoe", PageSetting::SECRET},
                   }})
    {
    }

private:
    void StoreMore(HttpRequest*) override
    {
        if (configParser_GetConfigInt("NetworkWanType") == WAN_PPPOE)
            SwitchOffVlans();
    }
};

extern "C" HttpServlet* createNetworkServlet() { return new NetworkServlet; }
