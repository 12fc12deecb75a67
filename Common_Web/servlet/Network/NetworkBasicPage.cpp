#include <cstdlib>
#include <cstring>
#include "Network/NetworkSettingsPage.h"
#include "SettingRules.h"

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
                   }})
    {
    }

private:
    void StoreMore(HttpRequest* request) override
    {
        const char* type = request->getParameter("ipv4type");
        if (!type || atoi(type) != WAN_PPPOE || !PageUser(request).MayChange("BasicWanppoe"))
            return;
        SwitchOffVlans();
        const char* password = ChangedField(request, "NetworkPppoePin");
        if (password && strcmp(password, kMask) != 0)
            writeConfigOperate(FILE_GLOBAL, "NetworkPppoePin", password, -1);
    }
};

extern "C" HttpServlet* createNetworkServlet() { return new NetworkServlet; }
