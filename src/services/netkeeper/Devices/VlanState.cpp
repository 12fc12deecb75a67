/*
 * Decides which VLAN the phone should use and reports the one in force. ChooseVlan tries the LLDP
 * section of kVlanFile, then the configuration, then the id that its caller got from DHCP, and
 * SetCurrentVlan writes a choice to the section "CurrentVlan". The getters read that section as
 * soon as the file exists and the configuration until then, so their results can change when the
 * file appears.
 */
#include "VlanState.h"
#include "Addresses/DhcpOptions.h"
#include "NetSettings.h"
#include "etlFile.h"
#include "etlIni.h"
#include "netkeeperLog.h"

using namespace layoutTable;

namespace {

constexpr int kUnsetId = 1;                     // the pages show it if no id is set

// The file as a whole decides, not the key: once it exists, a missing key gives 0 and the
// configuration is no longer asked. The value of unset counts for the configuration alone.
int StoredOrConfigured(const char* stored, const char* configured, int unset = 0)
{
    return pathFileExist(kVlanFile) ? etlGetProfileInt(kVlanFile, "CurrentVlan", stored, 0)
                                    : etlGetRegistryInt(networkFile, vlanSection, configured, unset);
}

}

bool IsVlanId(int id) { return id >= 1 && id <= 4094; }

// Only the id decides the result. The priority is corrected in the caller's variable, so 9 comes
// back as 0, but it stays as it was if the id is refused.
bool IsValidVlan(int id, int& priority)
{
    if (!IsVlanId(id))
        return false;
    if (priority > 7)
        priority = 0;
    return true;
}

// The default -1 tells a missing id from a stored 0, which counts as sent.
bool HasLldpVlan() { return etlGetProfileInt(kVlanFile, "LldpVlan", "VlanID", -1) != -1; }

bool GetLldpVlan(VlanChoice& vlan)
{
    vlan.enable = etlGetProfileInt(kVlanFile, "LldpVlan", "Enable", 0);
    vlan.id = etlGetProfileInt(kVlanFile, "LldpVlan", "VlanID", 0);
    vlan.priority = etlGetProfileInt(kVlanFile, "LldpVlan", "VlanPriority", 0);
    vlan.qos = etlGetProfileInt(kVlanFile, "LldpVlan", "QoS", kNoQoS);
    return vlan.enable != 0;
}

// One write, so that nobody reads half of a change.
int SetCurrentVlan(const VlanChoice& vlan)
{
    _HREGISTRY_* section = registryOpen(kVlanFile, "CurrentVlan");
    registrySetInt(section, "Enable", vlan.enable);
    registrySetInt(section, "VlanID", vlan.id);
    registrySetInt(section, "VlanPriority", vlan.priority);
    registrySetInt(section, "QoS", vlan.qos);
    registryFlush(section);
    return 1;
}

bool ChooseVlan(int dhcpId, VlanChoice& vlan)
{
    vlan = {};
    // A VLAN that LLDP sent as disabled also ends the search: the result is true with enable 0,
    // and neither the configuration nor DHCP is tried.
    if (HasLldpVlan()) {
        GetLldpVlan(vlan);
        NKPR_INFO("set vlan by lldp\n");
        NKPR_INFO("Lldp Vlan: VlanEnable=%d ID=%d Pri=%d Qos=%d\n", vlan.enable, vlan.id, vlan.priority, vlan.qos);
        return true;
    }
    vlan.enable = etlGetRegistryInt(networkFile, vlanSection, vlanEnableKey, 0);
    vlan.id = etlGetRegistryInt(networkFile, vlanSection, vlanIdKey, kUnsetId);
    vlan.priority = etlGetRegistryInt(networkFile, vlanSection, vlanPriorityKey, 0);
    if (vlan.enable && IsValidVlan(vlan.id, vlan.priority)) {
        NKPR_INFO("set vlan by config file\n");
        NKPR_INFO("Config Vlan: VlanEnable=%d ID=%d Pri=%d Cfi=%d\n", vlan.enable, vlan.id, vlan.priority,
                  GetCfgVlanCFI());
        return true;
    }
    // The configured values are still in vlan here, so after false a caller must not use its
    // fields.
    if (!IsVlanId(dhcpId))
        return false;
    vlan = {1, dhcpId, 0, etlGetProfileInt(kDhcpOptionFile, "DHCP", "QoS", kNoQoS)};
    NKPR_INFO("set vlan by vantoro_dhcp_options\n");
    NKPR_INFO("DHCP Vlan: VlanEnable=%d ID=%d Pri=%d Qos=%d\n", vlan.enable, vlan.id, vlan.priority, vlan.qos);
    return true;
}

int GetVlanID()
{
    // Without the file, a disabled VLAN has id 0, and an enabled one without a configured id has
    // kUnsetId. With the file, the stored id is returned even if the VLAN is disabled.
    const bool off = !pathFileExist(kVlanFile) && etlGetRegistryInt(networkFile, vlanSection, vlanEnableKey, 0) == 0;
    return off ? 0 : StoredOrConfigured("VlanID", vlanIdKey, kUnsetId);
}

int GetVlanEnable()
{
    const int enable = StoredOrConfigured("Enable", vlanEnableKey);
    // A stored VLAN also needs a usable id: Enable 1 with VlanID 0 gives 0. The configured one is
    // not checked here.
    return enable && pathFileExist(kVlanFile) && !IsVlanId(GetVlanID()) ? 0 : enable;
}

int GetVlanPriority() { return StoredOrConfigured("VlanPriority", vlanPriorityKey); }

bool GetCurrentVlan(int& enable, int& id, int& priority, int& cfi)
{
    // Only the value 1 counts as enabled. The id and priority are filled in either way, and the
    // CFI comes from the configuration in both cases.
    enable = GetVlanEnable() == 1;
    id = GetVlanID();
    priority = GetVlanPriority();
    cfi = GetCfgVlanCFI();
    return enable;
}
