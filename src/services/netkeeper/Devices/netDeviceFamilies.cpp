/*
 * Creates the device object for the phone's family and holds the steps that families share:
 * 802.1X, VPN, LLDP and the choice of link mode. The row of kFamilies at deviceFamily supplies the
 * class and the folders from which the shell commands are built. Only CreateNetDevice checks that
 * number, so the other functions rely on its having returned an object. Whether the ports are
 * bridged decides if the supplicant runs on "esw0" or "eth0".
 */
#include "netDeviceFamilies.h"
#include "NetSettings.h"
#include "System/SystemNetwork.h"
#include "System/newSystem.h"
#include "etlFile.h"
#include "netkeeperLog.h"

using ETL_StringHelper::fmtString;
using layoutTable::networkFile;

namespace {

// Gives each class a plain function of the same type, so that the table can hold a pointer to it.
template <class Device>
std::unique_ptr<netDeviceObject> Make() { return std::make_unique<Device>(); }

// By deviceFamily: class, folder of "bin" and "scripts", and folders of the programs that lie elsewhere.
const struct Family {
    // Null where a family number has no class. The row must stay, because a row's position is its
    // family number.
    std::unique_ptr<netDeviceObject> (*make)();
    // Without a value these are "" and not null, since they are turned into strings.
    const char *className, *root, *vpnSettings, *supplicant, *lldp;      // "": has none
} kFamilies[] = {
    {Make<d8x_netDeviceObj>,  "d8x_netDeviceObj",  "/vantoro", "/vantoro/config", "/vantoro/bin", "/vantoro/bin"},
    {Make<r7x_netDeviceObj>,  "r7x_netDeviceObj",  "/phone",   "/phone/config",   "/phone/bin",   "/boot/bin"},
    {Make<p9x_netDeviceObj>,  "p9x_netDeviceObj",  "/phone",   "/phone/config",   "/phone/bin",   "/phone/bin"},
    {nullptr,                 "",                  "",         "",                "",             ""},
    {Make<q4x_netDeviceObj>,  "q4x_netDeviceObj",  "/phone",   "/config",         "/boot/bin",    ""},
    {Make<dect_netDeviceObj>, "dect_netDeviceObj", "/phone",   "/config",         "/boot/bin",    ""},
    {Make<m5x_netDeviceObj>,  "m5x_netDeviceObj",  "/phone",   "/config",         "/boot/bin",    "/boot/bin"},
};

const Family& ThisFamily() { return kFamilies[deviceFamily]; }
// Covers the first three rows and the one without a class.
bool HasSwitch() { return deviceFamily <= 3; }

}

std::unique_ptr<netDeviceObject> CreateNetDevice()
{
    const bool known = deviceFamily >= 0 && deviceFamily < static_cast<int>(std::size(kFamilies));
    // Null for a number outside the table and for the row without a class, so the caller has to
    // check.
    return known && kFamilies[deviceFamily].make ? kFamilies[deviceFamily].make() : nullptr;
}

const char* familyDevice::ClassName() { return ThisFamily().className; }
std::string familyDevice::Script(const char* name) { return std::string(ThisFamily().root) + "/scripts/" + name; }
// On a family without a switch the bridge setting has no effect, and WanPort stays "eth0".
bool familyDevice::IsBridged() { return HasSwitch() && OpenNetworkInfo()->bridgeMode; }
const char* familyDevice::WanPort() { return IsBridged() ? "esw0" : "eth0"; }

void familyDevice::ForwardReservedMulticast()
{
    // Does nothing in router mode, so callers need not ask first.
    if (IsBridged())
        newSystem("configtitanswitch rsvdmcastfwding  enable");
}

void familyDevice::RunSupplicant()
{
    const char* settings = networkFile;
    newSystem(fmtString("%s/dot1x.exe -B -i %s -c %s", ThisFamily().supplicant, WanPort(), settings));
}

void familyDevice::StartLogoffDaemon()
{
    if (GetCfgDot1xMode())
        newSystem(fmtString("%s/dot1x-logoff -d", ThisFamily().supplicant));
}

int familyDevice::Set802dot1x()
{
    NKPR_INFO("%s::Set802dot1x\n", ClassName());
    RunSupplicant();
    return 1;
}

int familyDevice::SetVPN()
{
    NKPR_INFO("%s::SetVPN\n", ClassName());
    const std::string settings = std::string(ThisFamily().vpnSettings) + "/openvpn/vpn.cnf";
    // If the settings file is missing, VPN is skipped without a message, and the result is still
    // 1.
    if (GetCfgVpnEnable() && pathFileExist(settings.c_str()))
        newSystem(fmtString("%s/bin/openvpn --daemon --config %s", ThisFamily().root, settings.c_str()));
    return 1;
}

int familyDevice::SetLLDP()
{
    const std::string folder = ThisFamily().lldp;
    // Families without an LLDP program leave before the log line.
    if (folder.empty())
        return 1;
    NKPR_INFO("%s::SetLLDP\n", ClassName());
    if (GetCfgLLDPEnable() != 1)
        return 1;
    // Comes before the daemon starts, because LLDP frames go to reserved multicast addresses that
    // the switch must let through.
    ForwardReservedMulticast();
    newSystem((folder + "/lldpd").c_str());
    return 1;
}

const familyDevice::LinkMode& familyDevice::ReadLinkMode(int port)
{
    // The configured number is the index: 2 is 100 Mbit/s with full duplex. The rows are static
    // because callers get a reference to one.
    static const LinkMode kModes[] = {{0, true, "auto"},     {10, true, "ten_fd"},   {100, true, "hun_fd"},
                                      {10, false, "ten_hd"}, {100, false, "hun_hd"}, {1000, true, ""}};
    const int mode = port == PORT_WAN ? GetCfgWANPortLink() : GetCfgPCPortLink();
    NKPR_INFO(port == PORT_WAN ? "The WanLinkMode is %d\n" : "The LanLinkMode is %d\n", mode);
    // A number outside the table selects row 0, automatic.
    return kModes[mode >= 0 && mode < static_cast<int>(std::size(kModes)) ? mode : 0];
}
