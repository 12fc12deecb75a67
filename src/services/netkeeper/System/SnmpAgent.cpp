#include "SnmpAgent.h"
#include <algorithm>
#include <cctype>
#include <string>
#include "NetSettings.h"
#include "SecretFile.h"
#include "SettingRules.h"
#include "etlIni.h"
#include "netkeeperLog.h"
#include "newSystem.h"

using layoutTable::networkFile;

namespace {

constexpr const char* kAgentFile = "/etc/snmpd.conf";
constexpr size_t kLongestFile = 255;

std::string Setting(const char* key, const char* fallback)
{
    return std::string(etlGetRegistryString(networkFile, "SNMP", key, fallback));
}

bool IsPort(const std::string& text)
{
    const bool digits = !text.empty() && text.size() <= 5 && std::all_of(text.begin(), text.end(), isdigit);
    return digits && std::stoi(text) >= 1 && std::stoi(text) <= 65535;
}

std::string DisableAgent(const char* reason)
{
    NKPR_ERROR("SNMP agent not started: the %s\n", reason);
    return "";
}

// Empty when no agent may run: without a manager's address everybody could write.
std::string AgentSettings()
{
    const std::string port = Setting("nPort", "161"), manager = Setting("strServerName", "");
    const std::string community = Setting("strCommunity", "");
    if (!IsSnmpManager(manager))
        return DisableAgent("manager's address is missing, or means everybody");
    const std::string text = "syslocation Server Room\n"
                             "syscontact Sysadmin (root@localhost)\n"
                             "agentaddress udp:0.0.0.0:" + (IsPort(port) ? port : "161") + "\n"
                             "rwcommunity " + community + " " + manager + "\n";
    return IsSnmpCommunity(community) && text.size() <= kLongestFile
               ? text
               : DisableAgent("community is missing, not one word or too long");
}

}

void RestartSnmpAgent()
{
    NKPR_INFO("SetSnmp\n");
    const bool wanted = etlGetRegistryInt(networkFile, "SNMP", "bEnable", 0);
    const std::string settings = wanted ? AgentSettings() : "";
    if (!settings.empty())
        WriteSecretFile(kAgentFile, settings);
    newSystem("killall -9 snmpd > /dev/null");
    if (!settings.empty())
        newSystem("/phone/bin/snmpd -c /etc/snmpd.conf");
}
