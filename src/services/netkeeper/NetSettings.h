// The daemon's settings: where each lies in the three file layouts, and one reader for each with its default.
#pragma once
#include <string>
#include "Devices/DeviceFamily.h"

// A name in each of the three layouts. Converts to the one of the current layout.
struct LayoutName {
    const char* names[3];
    operator const char*() const { return names[configLayout]; }
};

namespace layoutTable {
inline constexpr LayoutName
    networkFile{{"/vantoro/config/Network/Network.cfg", "/phone/config/system.ini", "/config/system/system.ini"}},
    settingsFile{{"/vantoro/config/Setting/Setting.cfg", "/phone/config/system.ini", "/config/system/system.ini"}},
    logLevelFile{{"/vantoro/config/Setting/Setting.cfg", "/phone/config/user.ini", "/config/system/system.ini"}},
    userFile{{"/vantoro/config/Setting/Setting.cfg", "/phone/config/user.ini", "/config/user/user.ini"}},
    versionFile{{"/vantoro/version", "/phone/version", "/phone/version"}},
    dstRulesFile{{"/flash/vantoro/cfgfiles/Setting/AutoDST.xml", "/phone/config/AutoDST.xml",
                  "/config/data/AutoDST.xml"}},
    factoryDstRulesFile{{"/vantoro/factory/Setting/AutoDST.xml", "/phone/factory/AutoDST.xml",
                         "/factory/data/AutoDST.xml"}},

    wanSection{{"WAN", "Network", "Network"}},
    wanTypeKey{{"WANType", "eWANType", "eWANType"}},
    bridgeModeKey{{"LANTYPE", "bBridgeMode", "bBridgeMode"}},
    staticIPKey{{"WANStaticIP", "strWANIP", "strWanIP"}},
    subnetMaskKey{{"WANSubnetMask", "strWANMask", "strWanMask"}},
    gatewayKey{{"WANDefaultGateway", "strWanGateway", "strWanGateway"}},
    primaryDNSKey{{"PrimaryDNS", "strWanPrimaryDNS", "strWanPrimaryDNS"}},
    secondaryDNSKey{{"SecondaryDNS", "strWanSecondaryDNS", "strWanSecondaryDNS"}},
    pppoeUserKey{{"PPPoEUser", "strPPPoEUser", "strPPPoEUser"}},
    pppoePasswordKey{{"PPPoEPWD", "strPPPoEPin", "strPPPoEPin"}},
    lldpKey{{"EnableLLDP", "EnableLLDP", "bEnableLLDP"}},

    vlanSection{{"VLAN", "VLAN", "VLAN"}},
    vlanEnableKey{{"ISVLAN", "ISVLAN", "bEnable"}},
    vlanIdKey{{"VID", "VID", "nID"}},
    vlanPriorityKey{{"USRPRIORITY", "USRPRIORITY", "nPriority"}},
    vlanCfiKey{{"CFI", "CFI", ""}},
    pcVlanEnableKey{{"PC_PORT_VLAN_ENABLE", "PC_PORT_VLAN_ENABLE", "bPcSwitch"}},
    pcVlanIdKey{{"PC_PORT_VID", "PC_PORT_VID", "nPcVid"}},
    pcVlanPriorityKey{{"PC_PORT_PRIORITY", "PC_PORT_PRIORITY", "nPcPriority"}},
    wanPortLinkKey{{"WANPortLink", "WANPortLink", "WANPortLink"}},
    pcPortLinkKey{{"PCPortLink", "PCPortLink", "PCPortLink"}},

    timeSection{{"Time", "LocalTime", "LocalTime"}},
    timeZoneKey{{"TimeZone", "TimeZone", "strTimeName"}},
    timeZoneNameKey{{"TimeZoneName", "TimeZoneName", "strZoneName"}},
    ntpServer1Key{{"TimeServer1", "TimeServer1", "strPrimaryNTPServer"}},
    ntpServer2Key{{"TimeServer2", "TimeServer2", "strSecondaryNTPServer"}},
    ntpIntervalKey{{"Interval", "nNTPLeaseSeconds", "nNTPLeaseSeconds"}},
    ntpPortKey{{"", "nNTPPort", "nNTPPort"}},
    ntpEnableKey{{"bNTPEnable", "bNTPEnable", "bNTPEnable"}},
    dstTypeKey{{"SummerTime", "iDSTType", "iDSTType"}},
    dstTimeTypeKey{{"DSTTimeType", "iDSTTimeType", "iDSTTimeType"}},
    dstStartKey{{"StartTime", "StartTime", "StartTime"}},
    dstEndKey{{"EndTime", "EndTime", "EndTime"}},
    dstOffsetKey{{"OffSetTime", "OffSetTime", "OffSetTime"}},
    dhcpTimeKey{{"DHCPTime", "DHCPTime", "bEnableDHCPTime"}},

    phoneSection{{"PhoneSetting", "PhoneSetting", "sipServerOptions"}},
    logLevelKey{{"LogLevel", "LogLevel", "nLogLevel"}},
    syslogSection{{"SYSLOG", "SYSLOG", "Syslog"}},
    syslogServerKey{{"SyslogdIP", "SyslogdIP", "strServerName"}},
    syslogTypeKey{{"", "", "eLogType"}},

    ipv6AutoconfSwitch{{"/proc/sys/net/ipv6/conf/default/autoconf", "/proc/sys/net/ipv6/conf/default/autoconf",
                        "/proc/sys/net/ipv6/conf/eth0/autoconf"}},
    ipv6RouterAdvertSwitch{{"/proc/sys/net/ipv6/conf/esw0/accept_ra", "/proc/sys/net/ipv6/conf/esw0/accept_ra",
                            "/proc/sys/net/ipv6/conf/eth0/accept_ra"}},
    provisioningCommand{{"/vantoro/bin/autop.exe -d", "/boot/bin/autoServer -d", "/boot/bin/autoServer -d"}};
}

// Process names of the programs that the daemon starts, as killThread takes them.
inline constexpr const char *kVlanScript = "vconfig.sh", *kDhcpv6Client = "dhcpv6_client",
                            *kBusyboxDhcpClient = "busybox udhcpc", *kDhcpClient = "udhcpc";

int GetCfgDHCPTimeEnable();
int GetCfgDSTType();
int GetCfgNTPPort();
int GetCfgNTPInterval(int fallback);      // seconds
int GetCfgNTPEnable();
int GetCfgDot1xMode();
int GetCfgAddDefaultVlan();
int GetCfgMTU();
int GetCfgWANPortLink();
int GetCfgPCPortLink();
int GetCfgLLDPEnable();
int GetCfgVlanCFI();
int GetCfgPCVlanPriority();
int GetCfgPCVlanID();
int GetCfgPCVlanEnable();
int GetCfgStaticDNSEnable();
int GetCfgBridgeMode();
int GetCfgVpnEnable();      // 1 for phones without this setting

std::string GetCfgDSTOffset();
std::string GetCfgDSTEnd();
std::string GetCfgDSTStart();
std::string GetCfgDSTTimeType();
std::string GetCfgTimeZoneName();
std::string GetCfgTimeZone();
std::string GetCfgNTPServer2();
std::string GetCfgNTPServer1();
std::string GetCfgPPPoEPassword();
std::string GetCfgPPPoEUser();
std::string GetCfgSecondaryDNS();
std::string GetCfgPrimaryDNS();
std::string GetCfgGateway();
std::string GetCfgSubnetMask();
std::string GetCfgIPv6Prefix();
std::string GetCfgStaticIP();

void SetCfgNTPInterval(int seconds);
void SetCfgNTPEnable(int enable);
void SetCfgBridgeMode(int enable);

// Values that the DHCP clients pass to their script; empty if missing.
std::string GetDhcpEnv(const char* name);
std::string GetDhcpEnvDomain();
std::string GetDhcpEnvLease();
std::string GetDhcpEnvServerId();
std::string GetDhcpEnvDNS();
std::string GetDhcpEnvRouter();
std::string GetDhcpEnvSubnet();
std::string GetDhcpEnvIP();
