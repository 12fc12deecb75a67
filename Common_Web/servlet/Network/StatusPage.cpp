#include <fcntl.h>
#include <unistd.h>
#include "DeviceLib.h"
#include "PageAccounts.h"
#include "WebPage.h"
#include "configParser.h"
#include "kdev.h"

class StatusServlet final : public WebPage {
public:
    StatusServlet()
        : WebPage({"status", nullptr, {}, {},
                   {"StatusVersion", "StatusNetwork", "StatusAccountStatus", "StatusIPv4", "StatusIPv6",
                    "StatusNetworkCommon", "StatusExttable"}},
                  {{"load", &StatusServlet::loadConfig}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
};

static std::string Read(bool (*get)(EtlText& text))
{
    EtlText text;
    get(text);
    return std::string(text);
}

// The text for the number in the setting, "" for an unknown number.
template <size_t Size> static const char* Choose(const char* key, const char* const (&texts)[Size])
{
    const std::string value = configParser_GetConfigString(key);
    return value.size() == 1 && value[0] >= '0' && value[0] < char('0' + Size) ? texts[value[0] - '0'] : "";
}

static void AddNetwork(TMPL_varlist* list)
{
    const std::string mode = configParser_GetConfigString("NetworkIPAddressMode");
    SetVariables(list, {{"NetworkIPAddressMode", Choose("NetworkIPAddressMode", {"IPv4", "IPv6", "IPv4 & IPv6"})}});
    if (mode == "0" || mode == "2")
        SetVariables(list, {{"wanPortType", Choose("NetworkWanType", {"DHCP", "PPPoE", "Static IP"})},
                            {"DHCPstatus",
                             configParser_GetConfigString("NetworkLanEnableDHCP") == "1" ? "Running" : "Stoped"},
                            {"wanIPAddress", Read(netGetLocalIPv4)},
                            {"subnetMask", Read(netGetWanNetmaskIPv4)},
                            {"gateway", Read(netGetWanGatewayIPv4)},
                            {"primaryDNS", Read(netGetWanPrimaryDNSIPv4)},
                            {"secondaryDNS", Read(netGetWanSecondaryDNSIPv4)}});
    if (mode == "1" || mode == "2") {
        const std::string prefix = "/" + Read(netGetWanPrefixIPv6);
        SetVariables(list, {{"NetworkIPv6WANType", Choose("NetworkIPv6WANType", {"DHCP", "Static IP"})},
                            {"NetworkIPv6WanIP", Read(netGetLocalIPv6) + prefix},
                            {"NetworkIPv6WanGateway", Read(netGetWanGatewayIPv6) + prefix},
                            {"NetworkIPv6WanPrimaryDNS", Read(netGetWanPrimaryDNSIPv6)},
                            {"NetworkIPv6WanSecondaryDNS", Read(netGetWanSecondaryDNSIPv6)}});
    }
    SetVariables(list, {{"MACAddress", HtmlText(netGetMACText(0, 0))},
                        {"linkStatus", netIsCableConnected() ? "Connected" : "UnConnected"},
                        {"deviceType", configParser_GetConfigString("NetworkLanType") == "1" ? "Bridge" : "Router"},
                        {"lanIPAddress", Read(netGetLanIP)}});
}

static void AddAccounts(TMPL_varlist* list)
{
    TMPL_loop* loop = nullptr;
    for (int account = 0; account < GetAccountMax(); ++account) {
        std::string host, port, status;
        GetSipServerHost(host, port, account);
        MapAccountStatusToString(status, GetLineState(account));
        loop = AddRow(loop, {{"row", account + 1},
                             {"enabled", AccountText("AccountEnable", account)},
                             {"number", AccountText("AccountUserName", account)},
                             {"host", host},
                             {"status", status},
                             {"failure", GetLineFailure(account)}});
    }
    TMPL_add_loop(list, "AccountLoop", loop);
}

// Key modules

enum { EXP_COUNT = 0x40045A31, EXP_KIND = 0x40045A32, EXP_HARDWARE = 0x80045A10, EXP_FIRMWARE = 0x80045A11 };

static bool Ask(int device, unsigned request, ExpRequest& argument)
{
    return g_kdev.ioctl(device, request, reinterpret_cast<uintptr_t>(&argument)) == 0;
}

static std::string Version(int device, unsigned request, int module)
{
    char text[128] = "";
    ExpRequest argument{};
    argument.module = module;
    argument.textSize = sizeof text - 1;
    argument.text = text;
    Ask(device, request, argument);
    return text;
}

static const char* NameOf(int kind)
{
    switch (kind) {
        case 0: return "KMX1";
        case 1: return "KMX2";
        case 2: return "EHS";
        case 5: return "KMX3";
        default: return "EXP";
    }
}

// All modules are of one kind; a headset adapter may be anywhere among them.
static TMPL_loop* GetEXPInfo(TMPL_varlist* list)
{
    constexpr int kHeadset = 2;
    TMPL_loop* loop = nullptr;
    ExpRequest count{};
    const int device = g_kdev.open("/dev/exp0", O_RDWR);
    if (device < 0 || !Ask(device, EXP_COUNT, count))
        count.value = 0;
    SetVariables(list, {{"extNum", int(count.value)}});
    int chain = -1;
    for (int module = 0; module < int(count.value); ++module) {
        ExpRequest kind{};
        kind.module = module;
        Ask(device, EXP_KIND, kind);
        const bool isHeadset = kind.value == kHeadset;
        if (!isHeadset && chain < 0)
            chain = int(kind.value);
        if (!isHeadset && int(kind.value) != chain)
            break;
        loop = AddRow(loop, {{"extName", NameOf(int(kind.value))},
                             {"index", isHeadset ? HtmlText("") : HtmlText(module + 1)},
                             {"hardware", Version(device, EXP_HARDWARE, module)},
                             {"firmware", Version(device, EXP_FIRMWARE, module)}});
    }
    if (device >= 0)
        g_kdev.close(device);
    return loop;
}

bool StatusServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    SetVariables(list, {{"firmware", configParser_GetConfigString("PhoneFirmware")},
                        {"hardware", str_dev_get_hardware_version()}});
    AddNetwork(list);
    AddAccounts(list);
    TMPL_add_loop(list, "extLoop", GetEXPInfo(list));
    return true;
}

extern "C" HttpServlet* createStatusServlet() { return new StatusServlet; }
