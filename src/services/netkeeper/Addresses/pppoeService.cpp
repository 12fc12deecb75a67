#include "pppoeService.h"
#include "NetSettings.h"
#include "PasswordStore.h"
#include "System/SecretFile.h"
#include "System/newSystem.h"
#include "WanAddress.h"
#include "etlFile.h"
#include "etlIni.h"
#include "messages.h"
#include "netkeeperLog.h"

namespace {

constexpr int kDialCheckInterval = 2000, kLostCheckInterval = 3000; // ms
constexpr const char* kInterface = "ppp0";

const char* GetStartProgram()
{
    switch (deviceFamily) {
        case 0: return "/vantoro/bin/pppoe-start";
        case 1: return "/boot/bin/pppoe-start";
        case 2: return "/phone/bin/pppoe-start";
        case 6: return "/boot/bin/adsl-connect";
        default: return "/etc/adsl-connect";
    }
}

// With "EnLock" passwords are encrypted, but the pages store this one as plain text: if it cannot be decrypted, it is
// used as it is.
std::string GetPassword()
{
    std::string password = GetCfgPPPoEPassword();
    char plain[256] = "";
    if (etlGetRegistryInt(layoutTable::userFile, "PhoneSetting", "EnLock", 0) &&
        pw_data_decrypt(password.c_str(), plain))
        password = plain;
    return password.substr(0, 159);
}

// Quotes a word for pppd's files.
std::string PppWord(const std::string& text)
{
    std::string word;
    for (const char c : text)
        word += c == '"' || c == '\\' ? std::string{'\\', c} : std::string{c};
    return '"' + word + '"';
}

// Quotes a word for a shell: the start scripts include "pppoe.conf".
std::string ShellWord(const std::string& text)
{
    std::string word;
    for (const char c : text)
        word += c == '\'' ? "'\\''" : std::string{c};
    return "'" + word + "'";
}

bool WritePppFiles()
{
    const std::string user = GetCfgPPPoEUser(), password = GetPassword();
    if ((user + password).find_first_of("\r\n") != std::string::npos) {
        NKPR_ERROR("PPPoE user or password with a line end: not dialled\n");
        return false;
    }
    pathCreateDirectory("/etc/ppp");
    const std::string secret = PppWord(user) + " * " + PppWord(password) + " *";
    WriteKeyLine("/etc/ppp/pppoe.conf", "USER", ShellWord(user), '=');
    WriteKeyLine("/etc/ppp/options", "name", PppWord(user), ' ');
    return WriteSecretFile("/etc/ppp/pap-secrets", secret) && WriteSecretFile("/etc/ppp/chap-secrets", secret);
}
}

int pppoeService::CreateService()
{
    NKPR_INFO("pppoeService::CreateService\n");
    return rawRequestIP();
}

void pppoeService::DestroyService()
{
    NKPR_INFO("pppoeService::DestroyService\n");
    rawReleaseIP();
}

// rawRequestIP releases the old address first.
int pppoeService::OnSettingChanged()
{
    NKPR_INFO("pppoeService::OnSettingChanged\n");
    return rawRequestIP();
}

int pppoeService::OnNetworkChanged()
{
    NKPR_INFO("pppoeService::OnNetworkChanged\n");
    return 1;
}

int pppoeService::OnCableDisconnected(int)
{
    NKPR_INFO("pppoeService::OnCableDisconnected\n");
    rawReleaseIP();
    return 1;
}

int pppoeService::OnCableConnected(int)
{
    NKPR_INFO("pppoeService::OnCableConnected\n");
    return rawRequestIP();
}

int pppoeService::rawRequestIP()
{
    NKPR_INFO("pppoeService::rawRequestIP\n");
    rawReleaseIP();
    NetworkInfo& info = *OpenNetworkInfo();
    if (!info.link)
        return 1;
    info.ipv4State = ADDRESS_PENDING;
    if (!WritePppFiles())
        return 1;
    newSystem(GetStartProgram());
    m_connectionTimer.SetTimer(kDialCheckInterval, nullptr, this, &pppoeService::OnTimerCheckPPPFinished);
    return 1;
}

void pppoeService::rawReleaseIP()
{
    NKPR_INFO("pppoeService::rawReleaseIP\n");
    newSystem("killall -9 pptpd > /dev/null 2>&1");
    newSystem("killall -9 pppoe > /dev/null 2>&1");
    newSystem("killall -9 pppd > /dev/null 2>&1");
    newSystem(deviceFamily == 1 ? "/phone/bin/iptables -t nat -F > /dev/null 2>&1"
                                : "/sbin/iptables -t nat -F > /dev/null 2>&1");
    newSystem("/sbin/ifconfig ppp0 down > /dev/null 2>&1");
    m_connectionTimer.KillTimer();
    ReleaseIPv4Address();
}

int pppoeService::OnTimerCheckPPPFinished(int)
{
    NKPR_INFO("pppoeService::OnTimerCheckPPPFinished\n");
    const uint32_t address = GetInterfaceAddress(kInterface);
    if (address == kUnknownAddress)
        return 1;
    NKPR_INFO("PPPoE finished.\n");
    NetworkInfo& info = *OpenNetworkInfo();
    info.ipv4Address = address;
    info.netmask = GetInterfaceNetmask(kInterface);
    ReadRouteAndDNS(&info);
    info.ipv4State = ADDRESS_IN_USE;
    msgBroadpostThreadMsg(MSG_NETWORK_CHANGED, 0, 0);
    m_connectionTimer.SetTimer(kLostCheckInterval, nullptr, this, &pppoeService::OnTimerCheckIPLosed);
    return 1;
}

int pppoeService::OnTimerCheckIPLosed(int)
{
    NKPR_INFO("pppoeService::OnTimerCheckIPLosed\n");
    NetworkInfo& info = *OpenNetworkInfo();
    const uint32_t address = GetInterfaceAddress(kInterface);
    if (address == info.ipv4Address)
        return 1;
    if (address != kUnknownAddress)             // lost and dialled again between two checks
        return OnTimerCheckPPPFinished(0);
    NKPR_WARNING("IP losed, now renew it ...\n");
    info.ipv4Address = info.netmask = kUnknownAddress;
    info.ipv4State = ADDRESS_PENDING;
    msgBroadpostThreadMsg(MSG_NETWORK_WAIT, 0, 0);
    m_connectionTimer.SetTimer(kDialCheckInterval, nullptr, this, &pppoeService::OnTimerCheckPPPFinished);
    return 1;
}
