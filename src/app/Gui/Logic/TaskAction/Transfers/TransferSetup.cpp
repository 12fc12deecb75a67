#include "TransferSetup.h"
#include <cstring>
#include <optional>
#include <string>
#include "DeviceLib.h"
#include "ModuleLog.h"
#include "configParser.h"
#include "etlIni.h"
#include "etlMsgHandler.h"
#include "fetch.h"
#include "messages.h"
#include "trace.h"

namespace NS_TA::TransferSetup {
namespace {

constexpr char kCertificates[] = "/config//certs";

void SetText(int option, const char* name, const std::string& value)
{
    if (dl_set_option(option, value.c_str()) != 0)
        app_log(MODULE_TASKS, 3, "set %s ERR!\n", name);
}

void SetNumber(int option, const char* name, int32_t value)
{
    if (dl_set_option(option, &value) != 0)
        app_log(MODULE_TASKS, 3, "set %s ERR!\n", name);
}

#define SET_TEXT(option, value) SetText(option, #option, value)
#define SET_NUMBER(option, value) SetNumber(option, #option, value)

void ReplaceFirst(std::string& text, const std::string& from, const std::string& to)
{
    const size_t at = text.find(from);
    if (at != std::string::npos)
        text.replace(at, from.size(), to);
}

// "$MAC_NO_COLON" begins with "$MAC", so it comes first.
std::string UserAgent()
{
    std::string text = configParser_GetConfigString("HttpUserAgent");
    ReplaceFirst(text, "$FW_VER", configParser_GetConfigString("PhoneFirmware"));
    ReplaceFirst(text, "$HW_VER", str_dev_get_hardware_version());
    ReplaceFirst(text, "$MAC_NO_COLON", std::string(netGetMACText(0)));
    ReplaceFirst(text, "$MAC", std::string(netGetMACText(':')));
    return text;
}

std::string CertificatePath(const char* key, std::initializer_list<const char*> folders)
{
    const int choice = configParser_GetConfigInt(key);
    return kCertificates + std::string(choice >= 0 && choice < static_cast<int>(folders.size())
                                       ? folders.begin()[choice] : "");
}

void LoadRings()
{
    constexpr char kFile[] = "/config/user/user.ini";
    for (int slot = 0; slot < 10; ++slot) {
        const std::string section = "AlertInfo" + std::to_string(slot);
        const std::string text(etlGetRegistryString(kFile, section.c_str(), "Text", ""));
        dl_ring_cfg ring{};
        ring.slot = static_cast<int8_t>(slot);
        ring.ring = static_cast<uint8_t>(etlGetRegistryInt(kFile, section.c_str(), "Ringer", 1));
        text.copy(ring.text, sizeof ring.text - 1);
        if (dl_set_option(DL_OPTIONS_RING_CFG, &ring) != 0)
            app_log(MODULE_TASKS, 3, "set DL_OPTIONS_RING_CFG ERR!\n");
    }
}

int OnConfigChange(msgObject& msg)
{
    if (msg.wParam == ST_DISTINCTIVE_RING)
        LoadRings();
    return 0;
}

}

void FollowTrustSettings()
{
    SET_TEXT(DL_OPTIONS_SSL_CA_TRUST_USE_PATH, CertificatePath("HttpsCaCert", {"/phoneca", "", "/ca"}));
    SET_TEXT(DL_OPTIONS_SSL_CA_SERVER_USE_FILE,
             CertificatePath("HttpsDevCert", {"/phonedev/WebServer.pem", "/server/WebServer.pem"}));
    SET_NUMBER(DL_OPTIONS_SSL_CHECK_CN, configParser_GetConfigInt("HttpsCNValidation"));
    SET_NUMBER(DL_OPTIONS_SSL_TRUST, configParser_GetConfigInt("HTTPSTrustCertificates") != 0);
}

static std::optional<CMessageHandlers> g_messages;

void Start()
{
    constexpr int kAnyTls = 3;
    dl_config_init();
    CModuleLog::SetClock(netGetLocalTime);
    dl_log_init(LIBD_CONSOLE | LIBD_TIME, nullptr);
    dl_set_log_module_level(LIBD_ANY, LIBD_DEBUG);
    SET_TEXT(DL_OPTIONS_USER_AGENT, UserAgent());
    SET_TEXT(DL_OPTIONS_SSL_CA_TRUST_PATH, "/config/certs/");
    SET_TEXT(DL_OPTIONS_SSL_CA_SERVER_FILE, "/config/certs/server/WebServer.pem");
    FollowTrustSettings();
    SET_NUMBER(DL_OPTIONS_SSL_METHOD, kAnyTls);
    SET_NUMBER(DL_OPTIONS_USEIPV6, configParser_GetConfigInt("NetworkIPAddressMode") != 0);
    SET_NUMBER(DL_OPTIONS_MAX_REDIRECT, 5);
    SET_NUMBER(DL_OPTIONS_TIMEOUT, 5);
    SET_NUMBER(DL_OPTIONS_MAX_FILESIZE, 1 << 20);
    SET_NUMBER(DL_OPTIONS_AUTH_TIMES, 1);
    LoadRings();
    g_messages.emplace({MessageRow{BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, OnConfigChange}});
    app_log(MODULE_TASKS, 6, "InitDownloadLib end\n");
}

void Stop() { g_messages.reset(); }

}
