#include <cstring>
#include <filesystem>
#include "Network/NetworkSettingsPage.h"
#include "PageTools.h"
#include "PageUploads.h"
#include "PlainText.h"
#include "VpnFile.h"
#include "WholeFile.h"
#include "fetch.h"

namespace fs = std::filesystem;

static constexpr char kCertificates[] = "/config/dot1x/", kVpn[] = "/config/openvpn",
                      kFreshVpn[] = "/config/openvpn.new";

struct EapFile {
    const char *type, *path, *nameKey;
};
static constexpr EapFile kEapFiles[] = {{"ca", "/config/dot1x/ca.pem", "Network802_1CA_FileName"},
                                        {"client", "/config/dot1x/client.pem", "Network802_1Device_FileName"}};

class NetworkAdvServlet final : public NetworkSettingsPage {
public:
    NetworkAdvServlet()
        : NetworkSettingsPage({"network-adv", "network-advanced",
                   {
                       {"VlanWanSwitch", "AdvVLANItems"},
                       {"VlanWanVid", "AdvVLANItems"},
                       {"VlanWanPriority", "AdvVLANItems"},
                       {"VlanPcSwitch", "AdvVLANItems"},
                       {"VlanPcVid", "AdvVLANItems"},
                       {"VlanPcPriority", "AdvVLANItems"},
                       {"VpnSwitch", "AdvOpenVPN"},
                       {"EthernetWANPortLink", "AdvPortLink"},
                       {"EthernetPCPortLink", "AdvPortLink"},
                       {"LLDPSwitch", "AdvLLDPItems"},
                       {"LLDPPacketInterval", "AdvLLDPItems"},
                       {"NetworkSIGNALTOS", "AdvVoiceQoS"},
                       {"NetworkRTPTOS", "AdvVoiceQoS"},
                       {"NetworkMaxRTPPort", "AdvLocalRTPPort"},
                       {"NetworkMinRTPPort", "AdvLocalRTPPort"},
                       {"NetworksnmpSwitch", "AdvSNMPItems"},
                       {"NetworksnmpPort", "AdvSNMPItems"},
                       {"NetworksnmpTrustedAddress", "AdvSNMPItems"},
                       {"NetworksnmpCommunity", "AdvSNMPItems", PageSetting::SECRET},
                       {"NetworkhttpPort", "AdvWebServer"},
                       {"NetworkhttpsPort", "AdvWebServer"},
                       {"Network802_1XMode", "Adv8021x"},
                       {"Network802_1XIdentity", "Adv8021x"},
                       {"NetworkRegSurgePrevention", "AdvRegSurgePrev"},
                       {"NetworkLanSpanToPCPort", "AdvSpanToPcport"},
                       {"VlanDhcpSwitch", "AdvVLANItems"},
                       {"VlanDhcpOption", "AdvVLANItems"},
                       {"NetworkIPv6AutoIPConf", "AdvICMPv6Status"},
                       {"NetworkWanType", nullptr, PageSetting::SHOWN},
                       {"HttpServerSwitch", "AdvWebServer"},
                       {"HttpsServerSwitch", "AdvWebServer"},
                       {"Network802_1XMD5Passwd", "Adv8021x", PageSetting::SECRET},
                   }},
                  {{"load", &NetworkAdvServlet::loadConfig, BY_DEFAULT},
                   {"write", &NetworkAdvServlet::writeConfig, CHANGES},
                   {"upload", &NetworkAdvServlet::uploadVPN, CHANGES, "AdvOpenVPN"},
                   {"uploadCaFile", &NetworkAdvServlet::uploadEAP, CHANGES, "Adv8021x"}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    int uploadEAP(HttpRequest* request, HttpResponse* response);
    int uploadVPN(HttpRequest* request, HttpResponse* response);
};

bool NetworkAdvServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    std::list<std::string> configurations;
    ReadFiles::FindFiles(&configurations, kVpn, ".cnf", false, true);
    SetVariables(list, {{"VPNEnable", configurations.empty() ? "false" : "true"}});
    if (fs::exists(std::string(kVpn) + "/vpn.cnf"))
        SetVariables(list, {{"VPNFileShowName", "vpn.cnf"}});
    for (const EapFile& file : kEapFiles)
        if (fs::exists(file.path))
            readConfigOperate(FILE_GLOBAL, file.nameKey, list, -1);
    return true;
}

int NetworkAdvServlet::uploadEAP(HttpRequest* request, HttpResponse* response)
{
    std::error_code error;
    fs::create_directories(kCertificates, error);
    const UploadedFile upload(request, "pemFile", "/config/dot1x/fileupload_XXXXXX");
    const char* type = request->getParameter("type");
    dl_cert_info certificate{};
    const bool isGood = upload.Exists() && dl_get_ca_info(upload.GetPath().c_str(), &certificate) == 0;
    for (const EapFile& file : kEapFiles) {
        if (!isGood || !type || strcmp(type, file.type) != 0 || !upload.MoveTo(file.path))
            continue;
        writeConfigOperate(FILE_GLOBAL, file.nameKey, upload.GetName().c_str(), -1);
        return ShowUploadResult(response, "success");
    }
    return ShowUploadResult(response, "");
}

// The configuration names key files by relative paths, but OpenVPN starts in another folder: so it gets a "cd".
static bool PrependKeyFolder(const std::string& configuration)
{
    const std::string text = PlainText(ReadWholeFile(configuration).value_or(""));
    return ReplaceFile(configuration, std::string("cd ") + kVpn + "\n" + text);
}

// The old configuration stays until the new one is complete.
int NetworkAdvServlet::uploadVPN(HttpRequest* request, HttpResponse* response)
{
    const UploadedFile upload(request, "pemFile", "/tmp/vpn_XXXXXX");
    std::error_code error;
    fs::remove_all(kFreshVpn, error);
    fs::create_directories(kFreshVpn, error);
    const bool isWhole = upload.Exists() && UnpackArchive(upload.GetPath(), kFreshVpn);
    const std::string configuration = std::string(kFreshVpn) + "/vpn.cnf", forbidden = ForbiddenInVpn(kFreshVpn, true);
    const bool hasSettings = fs::exists(configuration);
    const bool isDone = isWhole && hasSettings && forbidden.empty() && PrependKeyFolder(configuration) &&
                        PutInPlace(kFreshVpn, kVpn);
    fs::remove_all(kFreshVpn, error);
    return ShowUploadResult(response, isDone ? "success" : isWhole && !hasSettings ? "no vpn.cnf" : "", forbidden);
}

// The phone has no DNS cache that a page could show.
extern "C" HttpServlet* createNetworkDNSCacheServlet() { return nullptr; }
extern "C" HttpServlet* createNetworkAdvServlet() { return new NetworkAdvServlet; }
