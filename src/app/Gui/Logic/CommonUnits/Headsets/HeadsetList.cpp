/*
 * Keeps the known headsets in one list behind a mutex and stores the paired ones in an XML file.
 * Readers get copies, which they can walk while the list changes, and writers find their entry by
 * address under the lock. The mutex is not recursive, so a method that holds it uses At and never
 * a public method that locks. On start LoadConfig brings in the saved order and choices, and
 * SyncDevice then fits the list to the stack.
 */
#include "HeadsetList.h"
#include <algorithm>
#include "StoredList.h"
#include "XmlFile.h"

using Lock = std::lock_guard<std::mutex>;

// Relies on the order of BT_STATE: a state that implies a pairing must not come before
// BT_STATE_PAIRED.
bool IsPairedState(BT_STATE state) { return state >= BT_STATE_PAIRED; }

// The caller must hold m_lock for as long as it uses the iterator.
CHeadsetList::List::iterator CHeadsetList::At(const std::string& mac)
{
    return std::find_if(m_devices.begin(), m_devices.end(),
                        [&](const Headset& headset) { return headset.mac == mac; });
}

std::list<DeviceInfo> CHeadsetList::GetDeviceList() const
{
    const Lock lock(m_lock);
    return {m_devices.begin(), m_devices.end()};
}

std::list<DeviceInfo> CHeadsetList::GetScanedDeviceList() const
{
    const Lock lock(m_lock);
    std::list<DeviceInfo> scanned;
    std::copy_if(m_devices.begin(), m_devices.end(), std::back_inserter(scanned),
                 [](const Headset& headset) { return headset.scanned; });
    return scanned;
}

bool CHeadsetList::GetBluetoothInfoByMac(const std::string& mac, DeviceInfo& device) const
{
    const Lock lock(m_lock);
    for (const Headset& headset : m_devices)
        if (headset.mac == mac) {
            device = headset;
            return true;
        }
    return false;
}

BT_STATE CHeadsetList::GetState(const std::string& mac) const
{
    DeviceInfo device;
    // An unknown address leaves device untouched, so its default state is returned.
    GetBluetoothInfoByMac(mac, device);
    return device.state;
}

bool CHeadsetList::IsConnectedDevice() const { return HasState({BT_STATE_CONNECTED}); }

bool CHeadsetList::HasState(std::initializer_list<BT_STATE> states) const
{
    const Lock lock(m_lock);
    return std::any_of(m_devices.begin(), m_devices.end(), [&](const Headset& headset) {
        return std::find(states.begin(), states.end(), headset.state) != states.end();
    });
}

bool CHeadsetList::Change(const std::string& mac, const std::function<void(DeviceInfo&)>& change)
{
    const Lock lock(m_lock);
    const auto headset = At(mac);
    if (headset == m_devices.end())
        return false;
    // Runs under the lock, so the callback must not call this list.
    change(*headset);
    return true;
}

void CHeadsetList::SetState(const std::string& mac, BT_STATE state)
{
    Change(mac, [&](DeviceInfo& device) { device.state = state; });
}

void CHeadsetList::AddScanned(const std::string& mac, BT_DEVICE_TYPE type)
{
    const Lock lock(m_lock);
    auto headset = At(mac);
    // A new device goes to the end. A listed one keeps its place and type and is only marked.
    if (headset == m_devices.end()) {
        headset = m_devices.emplace(headset);
        headset->mac = mac;
        headset->type = type;
    }
    headset->scanned = true;
}

void CHeadsetList::ForgetScanned()
{
    const Lock lock(m_lock);
    for (Headset& headset : m_devices)
        headset.scanned = false;
}

void CHeadsetList::RemoveUnknownDevice()
{
    const Lock lock(m_lock);
    m_devices.remove_if([](const Headset& headset) { return headset.scanned && headset.type == BT_TYPE_UNKNOWN; });
}

// Both directions come down to one splice, which puts moved in front of place. In A, x, B with x
// unpaired, moving B up walks place back over x to A and gives B, A, x. Moving A down takes B as
// moved and gives the same order. With no paired headset above, the entry goes to the front; with
// none below, nothing moves.
bool CHeadsetList::Move(const std::string& mac, bool up)
{
    const Lock lock(m_lock);
    const auto headset = At(mac);
    if (headset == m_devices.end())
        return false;
    const auto isPaired = [](const Headset& other) { return IsPairedState(other.state); };
    auto place = headset, moved = headset;
    if (up)
        while (place != m_devices.begin() && !isPaired(*--place)) {}
    else
        moved = std::find_if(std::next(headset), m_devices.end(), isPaired);
    if (moved == m_devices.end() || moved == place)
        return false;
    m_devices.splice(place, m_devices, moved);
    return true;
}

void CHeadsetList::Remove(const std::string& mac)
{
    const Lock lock(m_lock);
    m_devices.remove_if([&](const Headset& headset) { return headset.mac == mac; });
}

void CHeadsetList::Clear()
{
    const Lock lock(m_lock);
    m_devices.clear();
}

void CHeadsetList::SyncDevice(const std::list<DeviceInfo>& stored)
{
    const Lock lock(m_lock);
    // Entries that the stack no longer has are dropped, while the rest keep their order; new ones
    // are added at the end.
    m_devices.remove_if([&](const Headset& headset) {
        return std::none_of(stored.begin(), stored.end(),
                            [&](const DeviceInfo& device) { return device.mac == headset.mac; });
    });
    for (const DeviceInfo& device : stored) {
        auto headset = At(device.mac);
        if (headset == m_devices.end())
            headset = m_devices.emplace(headset);
        const bool autoConnect = headset->autoConnect;          // the user's choice
        // Assigns the base part only, so the scanned mark survives.
        static_cast<DeviceInfo&>(*headset) = device;
        headset->autoConnect = autoConnect;
    }
}

// The file

void CHeadsetList::LoadConfig()
{
    // Read before the lock is taken, so other threads do not wait for the file.
    const LoadedList list = LoadList(kHeadsetList);
    const Lock lock(m_lock);
    for (const pugi::xml_node& node : list.entries.children("device")) {
        Headset headset;
        headset.mac = node.attribute("mac").as_string();
        headset.name = node.attribute("name").as_string();
        headset.type = BT_TYPE_HEADSET;
        headset.state = BT_STATE_PAIRED;        // only paired ones are saved
        // A missing attribute counts as 1, so auto connect is on unless the file says otherwise.
        headset.autoConnect = node.attribute("autoconnect").as_int(1) == 1;
        // Entries without an address are skipped, and of two with the same address the first
        // stays.
        if (!headset.mac.empty() && At(headset.mac) == m_devices.end())
            m_devices.push_back(headset);
    }
}

bool CHeadsetList::SaveListToFile() const
{
    // Works on a copy, so the lock is not held while writing. A list with entries but no paired
    // one still replaces the file, with an empty root.
    const std::list<DeviceInfo> devices = GetDeviceList();
    if (devices.empty())
        return false;
    pugi::xml_document file = NewXmlFile();
    pugi::xml_node root = file.append_child("bluetooth");
    for (const DeviceInfo& device : devices) {
        if (!IsPairedState(device.state))
            continue;
        pugi::xml_node node = root.append_child("device");
        node.append_attribute("mac") = device.mac.c_str();
        node.append_attribute("name") = device.name.c_str();
        node.append_attribute("autoconnect") = device.autoConnect ? "1" : "0";
    }
    return SaveXmlFile(file, kHeadsetList.path);
}
