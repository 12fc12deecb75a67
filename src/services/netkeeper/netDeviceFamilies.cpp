/*
 * Maps deviceFamily to a device object and to the folders of the programs it starts, and holds the
 * steps that the families share. CreateNetDevice picks the class; the familyDevice methods then
 * look up their folder in the same row and start the programs through newSystem. Bridge mode in
 * the shared record decides which port they work on.
 */
#include "netDeviceFamilies.h"
#include "NetSettings.h"
#include "SystemNetwork.h"
#include "etlFile.h"
#include "netkeeperLog.h"
#include "newSystem.h"

using ETL_StringHelper::fmtString;
using layoutTable::networkFile;

namespace {

// Gives the makers of all classes one signature, so that the table can hold them as plain function
// pointers.
template <class Device>
std::unique_ptr<netDeviceObject> Make() { return std::make_unique<Device>(); }

// By deviceFamily. The columns name folders; a family without a program has no folder for it.
const struct {
    // Null marks a number without a device class, as in row 3. That row has to stay, because the
    // position in the table is the family number.
    std::unique_ptr<netDeviceObject> (*make)();
    const char *className, *supplicant, *lldp, *vpn, *vpnSettings, *scripts;
} kFamilies[] = {
    {Make<d8x_netDeviceObj>,  "d8x_netDeviceObj",  "/vantoro/bin", "/vantoro/bin", "/vantoro/bin", "/vantoro/config", "/vantoro/scripts"},
    {Make<r7x_netDeviceObj>,  "r7x_netDeviceObj",  "/phone/bin",   "/boot/bin",    "/phone/bin",   "/phone/config",   "/phone/scripts"},
    {Make<p9x_netDeviceObj>,  "p9x_netDeviceObj",  "/phone/bin",   "/phone/bin",   "/phone/bin",   "/phone/config",   "/phone/scripts"},
    {nullptr,                 "",                  "",             "",             "",             "",                ""},
    {Make<q4x_netDeviceObj>,  "q4x_netDeviceObj",  "/boot/bin",    "",             "/phone/bin",   "/config",         ""},
    {Make<dect_netDeviceObj>, "dect_netDeviceObj", "/boot/bin",    "",             "/phone/bin",   "/config",         ""},
    {Make<m5x_netDeviceObj>,  "m5x_netDeviceObj",  "/boot/bin",    "/boot/bin",    "/phone/bin",   "/config",         ""},
};

bool HasSwitch() { return deviceFamily <= 3; }

}

std::unique_ptr<netDeviceObject> CreateNetDevice()
{
    // The familyDevice methods index the table without a check of their own, so they depend on the
    // family being refused here: a negative number, 7 and above, or row 3 gives a null pointer.
    const bool known = deviceFamily >= 0 && deviceFamily < static_cast<int>(std::size(kFamilies));
    return known && kFamilies[deviceFamily].make ? kFamilies[deviceFamily].make() : nullptr;
}

const char* familyDevice::ClassName() { return kFamilies[deviceFamily].className; }
std::string familyDevice::Script(const char* name) { return std::string(kFamilies[deviceFamily].scripts) + "/" + name; }
// Read from the shared record at each call, so a change of bridge mode shows in the next
// WanPort().
bool familyDevice::IsBridged() { return HasSwitch() && OpenNetworkInfo()->bridgeMode; }
const char* familyDevice::WanPort() { return IsBridged() ? "esw0" : "eth0"; }

void familyDevice::ForwardReservedMulticast()
{
    if (IsBridged())
        newSystem("configtitanswitch rsvdmcastfwding  enable");
}

void familyDevice::RunSupplicant()
{
    // newSystem uses no shell and splits at blanks, so neither the folder nor the settings path
    // may contain one.
    newSystem(fmtString("%s/dot1x.exe -B -i %s -c %s", kFamilies[deviceFamily].supplicant, WanPort(),
                        static_cast<const char*>(networkFile)));
}

void familyDevice::LogOffWhenAsked()
{
    if (GetCfgDot1xMode())
        newSystem(fmtString("%s/dot1x-logoff -d", kFamilies[deviceFamily].supplicant));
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
    const std::string settings = std::string(kFamilies[deviceFamily].vpnSettings) + "/openvpn/vpn.cnf";
    // Without a settings file no VPN is started, which still counts as success. newSystem waits
    // for the program, so --daemon is needed to let openvpn go on in the background.
    if (pathFileExist(settings.c_str()))
        newSystem(fmtString("%s/openvpn --daemon --config %s", kFamilies[deviceFamily].vpn, settings.c_str()));
    return 1;
}

int familyDevice::SetLLDP()
{
    const std::string folder = kFamilies[deviceFamily].lldp;
    // An empty folder means that the family has no LLDP program, as in rows 3 to 5.
    if (folder.empty())
        return 1;
    NKPR_INFO("%s::SetLLDP\n", ClassName());
    if (GetCfgLLDPEnable() != 1)
        return 1;
    // LLDP frames go to a reserved multicast address, which a switch does not normally pass on, so
    // forwarding is enabled before lldpd starts.
    ForwardReservedMulticast();
    newSystem((folder + "/lldpd").c_str());
    return 1;
}

const familyDevice::LinkMode& familyDevice::ReadLinkMode(int port)
{
    // The setting is the index: 4 gives 100 with "hun_hd". The table is static because a reference
    // into it is returned.
    static const LinkMode modes[] = {{0, true, "auto"},    {10, true, "ten_fd"},   {100, true, "hun_fd"},
                                     {10, false, "ten_hd"}, {100, false, "hun_hd"}, {1000, true, ""}};
    const int mode = port == PORT_WAN ? GetCfgWANPortLink() : GetCfgPCPortLink();
    NKPR_INFO(port == PORT_WAN ? "The WanLinkMode is %d\n" : "The LanLinkMode is %d\n", mode);
    // A setting outside 0 to 5 falls back to entry 0, "auto".
    return modes[mode >= 0 && mode < static_cast<int>(std::size(modes)) ? mode : 0];
}
