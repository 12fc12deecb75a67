#include "SnmpAgent.h"
#include <algorithm>
#include <cctype>
#include <cstring>
#include <string>
#include "NetSettings.h"
#include "SecretFile.h"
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

bool IsHost(const std::string& text)
{
    return !text.empty() && std::all_of(text.begin(), text.end(), [](unsigned char letter) {
        return isalnum(letter) || strchr(".-:_/", letter);
    });
}

// As the agent reads it: a mask that does not begin with 1 to 9 lets every address in.
bool IsEverybody(const std::string& manager)
{
    const size_t mask = manager.find('/');
    return manager == "default" || manager == "0.0.0.0" ||
           (mask != std::string::npos && (manager[mask + 1] < '1' || manager[mask + 1] > '9'));
}

// Quotes and backslashes would join it with the word behind it.
bool IsWord(const std::string& text)
{
    return !text.empty() && std::none_of(text.begin(), text.end(), [](unsigned char letter) {
        return isspace(letter) || iscntrl(letter) || strchr("\"'\\", letter);
    });
}

std::string NoAgent(const char* reason)
{
    NKPR_ERROR("The SNMP %s: no agent\n", reason);
    return "";
}

// Empty when no agent may run: without a manager's address everybody could write.
std::string AgentSettings()
{
    const std::string port = Setting("nPort", "161"), manager = Setting("strServerName", "");
    const std::string community = Setting("strCommunity", "");
    if (!IsHost(manager) || IsEverybody(manager))
        return NoAgent("manager's address is missing, or means everybody");
    const std::string text = "syslocation Server Room\n"
                             "syscontact Sysadmin (root@localhost)\n"
                             "agentaddress udp:0.0.0.0:" + (IsPort(port) ? port : "161") + "\n"
                             "rwcommunity " + community + " " + manager + "\n";
    return IsWord(community) && text.size() <= kLongestFile
               ? text
               : NoAgent("community is missing, not one word or too long");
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
