/*
 * Owns the handle of the Bluetooth stack's adapter and answers questions about single devices
 * through it. The device methods reach the handle through Call, which takes the lock for one stack
 * call at a time, so the adapter may close between two steps and the next one then gets -1. The
 * lock is not recursive: code that holds it must not call another method that takes it.
 */
#include "BluetoothAdapter.h"
#include <utility>
#include "trace.h"

constexpr int kHeadset = 0x1108, kHandsFree = 0x111E;       // classes of service

bool CBluetoothAdapter::Open()
{
    // Before the lock, because Close takes the same one.
    Close();
    const std::lock_guard lock(m_lock);
    m_BTDongleInstance = bt_create_singleton(0);
    if (!m_BTDongleInstance) {
        app_log(MODULE_PHONEKIT, 6, "Create dongle failed\n");         // most phones have none
        return false;
    }
    bt_power(m_BTDongleInstance, 1);
    return true;
}

void CBluetoothAdapter::Close()
{
    const std::lock_guard lock(m_lock);
    if (!m_BTDongleInstance)
        return;
    bt_power(m_BTDongleInstance, 0);
    bt_destroy(std::exchange(m_BTDongleInstance, nullptr));
}

bool CBluetoothAdapter::IsOpen() const
{
    const std::lock_guard lock(m_lock);
    return m_BTDongleInstance != nullptr;
}

bool CBluetoothAdapter::Is(const void* dongle) const
{
    const std::lock_guard lock(m_lock);
    return m_BTDongleInstance && m_BTDongleInstance == dongle;
}

bool CBluetoothAdapter::GetProperty(const std::string& mac, BT_DEVICE_PROPERTY& property) const
{
    return Call(bt_dev_get_property, mac.c_str(), &property) == 0;
}

bool CBluetoothAdapter::IsDevicePaired(const std::string& mac) const
{
    BT_DEVICE_PROPERTY property{};
    return GetProperty(mac, property) && property.paired;
}

int CBluetoothAdapter::ProfileOf(const std::string& mac) const
{
    // An answer other than 1, even a failed search, falls back to kHeadset.
    return Call(bt_dev_search_service, mac.c_str(), kHandsFree) == 1 ? kHandsFree : kHeadset;
}

bool CBluetoothAdapter::SetProfile(const std::string& mac) const
{
    const int profile = ProfileOf(mac);
    if (Call(bt_dev_is_set_profile, mac.c_str(), profile) > 0 || Call(bt_dev_set_profile, mac.c_str(), profile) == 0)
        return true;
    app_log(MODULE_PHONEKIT, 3, "Set profile BT_HEADSET_SVCLASS_ID error\n");
    return false;
}

bool CBluetoothAdapter::UnSetProfile(const std::string& mac) const
{
    const int profile = ProfileOf(mac);
    // Zero or an error counts as not set, so a closed adapter gives true here but false in
    // SetProfile.
    if (Call(bt_dev_is_set_profile, mac.c_str(), profile) <= 0 || Call(bt_dev_unset_profile, mac.c_str(), profile) == 0)
        return true;
    app_log(MODULE_PHONEKIT, 3, "Unset profile BT_HEADSET_SVCLASS_ID error\n");
    return false;
}

bool CBluetoothAdapter::IsDeviceConnected(const std::string& mac) const
{
    // The headset property below is read without an address, so only the profile ties it to this
    // device.
    if (Call(bt_dev_is_set_profile, mac.c_str(), ProfileOf(mac)) <= 0)
        return false;
    BT_HS_PROPERTY headset{};
    if (bt_pf_hs_get_property(&headset) == 0)
        return headset.connected;
    app_log(MODULE_PHONEKIT, 3, "Get hs property error\n");
    return false;
}
