#include "NetSettings.h"
#include <cstdlib>
#include "etlIni.h"

using namespace layoutTable;

namespace {

std::string Text(const char* file, const char* section, const char* key, const char* fallback)
{
    return std::string(etlGetRegistryString(file, section, key, fallback));
}

// Also returns the default if the setting is empty: no address works without a netmask or prefix length.
std::string NonEmptyText(const char* file, const char* section, const char* key, const char* fallback)
{
    const std::string text = Text(file, section, key, "");
    return text.empty() ? fallback : text;
}

// Device family 0 has separate sections for settings that the other families keep in the WAN section.
const char* FamilySection(const char* ofFamily0)
{
    return deviceFamily == 0 ? ofFamily0 : static_cast<const char*>(wanSection);
}

}

int GetCfgDHCPTimeEnable() { return etlGetRegistryInt(settingsFile, timeSection, dhcpTimeKey, 0); }
int GetCfgDSTType() { return etlGetRegistryInt(settingsFile, timeSection, dstTypeKey, 1); }
int GetCfgNTPPort() { return etlGetRegistryInt(settingsFile, timeSection, ntpPortKey, 123); }
int GetCfgNTPInterval(int fallback) { return etlGetRegistryInt(settingsFile, timeSection, ntpIntervalKey, fallback); }
int GetCfgNTPEnable() { return etlGetRegistryInt(settingsFile, timeSection, ntpEnableKey, 1); }
int GetCfgDot1xMode() { return etlGetRegistryInt(networkFile, "802.1X", "DOT1XSTAT", 0); }
int GetCfgAddDefaultVlan() { return etlGetRegistryInt(networkFile, vlanSection, "ADD_DEFAULT_VLAN", 1); }
int GetCfgMTU() { return etlGetRegistryInt(networkFile, "Network", "nMTUValue", 1500); }
int GetCfgWANPortLink() { return etlGetRegistryInt(networkFile, "Ethernet", wanPortLinkKey, 0); }
int GetCfgPCPortLink() { return etlGetRegistryInt(networkFile, "Ethernet", pcPortLinkKey, 0); }
int GetCfgLLDPEnable() { return etlGetRegistryInt(networkFile, "LLDP", lldpKey, 1); }
int GetCfgVlanCFI() { return etlGetRegistryInt(networkFile, vlanSection, vlanCfiKey, 0); }
int GetCfgPCVlanPriority() { return etlGetRegistryInt(networkFile, vlanSection, pcVlanPriorityKey, 1); }
int GetCfgPCVlanID() { return etlGetRegistryInt(networkFile, vlanSection, pcVlanIdKey, 1); }
int GetCfgPCVlanEnable() { return etlGetRegistryInt(networkFile, vlanSection, pcVlanEnableKey, 0); }
int GetCfgStaticDNSEnable() { return etlGetRegistryInt(networkFile, FamilySection("DNS"), "bEnableStaticDNS", 0); }

int GetCfgBridgeMode()
{
    return deviceFamily == 5 ? 0 : etlGetRegistryInt(networkFile, FamilySection("LAN"), bridgeModeKey, 1);
}

int GetCfgVpnEnable() { return configLayout != 2 || etlGetRegistryInt(userFile, "Settings", "VpnSwitch", 0) == 1; }

std::string GetCfgDSTOffset() { return Text(settingsFile, timeSection, dstOffsetKey, ""); }
std::string GetCfgDSTEnd() { return Text(settingsFile, timeSection, dstEndKey, ""); }
std::string GetCfgDSTStart() { return Text(settingsFile, timeSection, dstStartKey, ""); }
std::string GetCfgDSTTimeType() { return Text(settingsFile, timeSection, dstTimeTypeKey, "0"); }
std::string GetCfgTimeZoneName() { return Text(settingsFile, timeSection, timeZoneNameKey, "China(Beijing)"); }
std::string GetCfgTimeZone() { return Text(settingsFile, timeSection, timeZoneKey, "+8"); }
std::string GetCfgNTPServer2() { return Text(settingsFile, timeSection, ntpServer2Key, "0.0.0.0"); }
std::string GetCfgNTPServer1() { return Text(settingsFile, timeSection, ntpServer1Key, "0.0.0.0"); }
std::string GetCfgPPPoEPassword() { return Text(networkFile, FamilySection("PPPoE"), pppoePasswordKey, ""); }
std::string GetCfgPPPoEUser() { return Text(networkFile, FamilySection("PPPoE"), pppoeUserKey, ""); }
std::string GetCfgSecondaryDNS() { return Text(networkFile, FamilySection("DNS"), secondaryDNSKey, "0.0.0.0"); }
std::string GetCfgPrimaryDNS() { return Text(networkFile, FamilySection("DNS"), primaryDNSKey, "0.0.0.0"); }
std::string GetCfgGateway() { return Text(networkFile, wanSection, gatewayKey, "0.0.0.0"); }
std::string GetCfgSubnetMask() { return NonEmptyText(networkFile, wanSection, subnetMaskKey, "255.255.255.0"); }
std::string GetCfgIPv6Prefix() { return NonEmptyText(networkFile, "Network", "IPv6Prefix", "64"); }
std::string GetCfgStaticIP() { return Text(networkFile, wanSection, staticIPKey, "0.0.0.0"); }

void SetCfgNTPInterval(int seconds) { etlSetRegistryInt(settingsFile, timeSection, ntpIntervalKey, seconds); }
void SetCfgNTPEnable(int enable) { etlSetRegistryInt(settingsFile, timeSection, ntpEnableKey, enable); }
void SetCfgBridgeMode(int enable) { etlSetRegistryInt(networkFile, FamilySection("LAN"), bridgeModeKey, enable); }

std::string GetDhcpEnv(const char* name)
{
    const char* value = getenv(name);
    return value ? value : "";
}

std::string GetDhcpEnvDomain() { return GetDhcpEnv("domain"); }
std::string GetDhcpEnvLease() { return GetDhcpEnv("lease"); }
std::string GetDhcpEnvServerId() { return GetDhcpEnv("serverid"); }
std::string GetDhcpEnvDNS() { return GetDhcpEnv("dns"); }
std::string GetDhcpEnvRouter() { return GetDhcpEnv("router"); }
std::string GetDhcpEnvSubnet() { return GetDhcpEnv("subnet"); }
std::string GetDhcpEnvIP() { return GetDhcpEnv("ip"); }
