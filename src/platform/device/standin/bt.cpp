#include "bt.h"

#include <list>
#include <mutex>
#include <set>
#include <sstream>
#include <string>
#include <utility>
#include "etlMessage.h"
#include "standin.h"

namespace {

constexpr int kHandsFree = 0x111E;
constexpr uint32_t kEventMessage = 0xB7000;         // from the stack to its own thread, with a BT_MSG

struct Headset {
    std::string mac, name, pin;
};

// State that is not in the settings. The last three are MACs; empty: none.
struct Stack {
    std::mutex mutex;
    void (*callback)(BT_MSG*) = nullptr;
    unsigned thread = 0;
    std::string name;
    std::string askedForPin;
    std::string profile;
    std::string connected;
};
Stack& g_stack = *new Stack;                        // the stack's thread may outlive static objects

using Lock = std::lock_guard<std::mutex>;

std::list<Headset> InRange()
{
    std::istringstream entries(standin_get("bt", "devices", ""));
    std::list<Headset> headsets;
    for (std::string entry; entries >> entry;) {
        std::istringstream fields(entry);
        Headset headset;
        std::getline(fields, headset.mac, ',');
        std::getline(fields, headset.name, ',');
        std::getline(fields, headset.pin, ',');
        headsets.push_back(headset);
    }
    return headsets;
}

Headset FindInRange(const std::string& mac)
{
    for (const Headset& headset : InRange())
        if (headset.mac == mac)
            return headset;
    return {};
}

std::set<std::string> Paired()
{
    std::istringstream macs(standin_get("bt", "paired", ""));
    std::set<std::string> paired;
    for (std::string mac; macs >> mac;)
        paired.insert(mac);
    return paired;
}

void SetPaired(const std::string& mac, bool on)
{
    std::set<std::string> paired = Paired();
    if (on)
        paired.insert(mac);
    else
        paired.erase(mac);
    std::string text;
    for (const std::string& each : paired)
        text += (text.empty() ? "" : " ") + each;
    standin_set("bt", "paired", text.c_str());
}

template <size_t size>
void Fill(char (&field)[size], const std::string& text)
{
    field[text.copy(field, size - 1)] = '\0';
}

BT_DEVICE_PROPERTY PropertyOf(const std::string& mac)
{
    BT_DEVICE_PROPERTY property = {};
    Fill(property.address, mac);
    Fill(property.name, FindInRange(mac).name);
    property.paired = static_cast<int32_t>(Paired().count(mac));
    property.connected = mac == g_stack.connected;
    return property;
}

int Dispatch(msgObject& msg)
{
    if (msg.id != kEventMessage || msg.GetExtraSize() != sizeof(BT_MSG))
        return 0;
    g_stack.callback(static_cast<BT_MSG*>(msg.GetExtraData()));
    return 1;
}

// Call it with the stack locked.
void Raise(uint32_t event, const std::string& mac)
{
    BT_MSG msg = {};
    msg.bt_instance = &g_stack;
    msg.event = event;
    if (event == BT_DEV_PROPERTY_CHANGED) {
        msg.data.property = PropertyOf(mac);
    } else if (event == BT_DEV_PAIR_CHANGED) {
        msg.data.pair.paired = static_cast<uint32_t>(Paired().count(mac));
        Fill(msg.data.pair.mac, mac);
    } else {
        Fill(msg.data.mac, mac);
    }
    msgPostMsgToThreadEx(g_stack.thread, kEventMessage, 0, 0, sizeof msg, &msg);
}

int Result(bool success) { return success ? 0 : -1; }

}

void standin_bt_event(uint32_t event, const char* mac)
{
    Lock lock(g_stack.mutex);
    if (event == BT_PF_HS_CONNECTED)
        g_stack.connected = mac;
    else if (event == BT_ADAPTER_REMOVED || (event == BT_PF_HS_DISCONNECTED && g_stack.connected == mac))
        g_stack.connected.clear();
    Raise(event, mac);
}

int bt_init(const BT_INIT_CONFIG* config)
{
    Lock lock(g_stack.mutex);
    if (g_stack.thread)
        return -1;
    g_stack.callback = config->callback;
    if (const chThreadLocal* thread = msgLaunchCallbackWorkThread("btstack", Dispatch))
        g_stack.thread = thread->GetTaskId();
    return Result(g_stack.thread != 0);
}

void* bt_create_singleton(int) { return standin_get("bt", "adapter", "0") == "1" ? &g_stack : nullptr; }
int bt_power(void* dongle, int) { return Result(dongle); }
int bt_destroy(void* dongle) { return Result(dongle); }

int bt_set_name(void* dongle, const char* name)
{
    Lock lock(g_stack.mutex);
    g_stack.name = name;
    return Result(dongle);
}

int bt_get_property(void* dongle, BT_ADAPTER_PROPERTY* out)
{
    Lock lock(g_stack.mutex);
    Fill(out->address, "02:00:00:00:00:01");
    Fill(out->name, g_stack.name);
    return Result(dongle);
}

int bt_scan_device(void* dongle)
{
    Lock lock(g_stack.mutex);
    for (const Headset& headset : InRange())
        Raise(BT_FOUND_DEV, headset.mac);
    return Result(dongle);
}

int bt_scan_device_stop(void* dongle) { return Result(dongle); }

// A handle points to a MAC that is never freed, so that the iteration can continue behind a device that was removed.
int bt_iterate_devices(void* dongle, void* previous, void** next, BT_DEVICE_PROPERTY* out)
{
    static auto* s_handles = new std::set<std::string>;
    Lock lock(g_stack.mutex);
    *next = nullptr;
    *out = {};
    const std::set<std::string> paired = Paired();
    const auto found = previous ? paired.upper_bound(*static_cast<const std::string*>(previous)) : paired.begin();
    if (found != paired.end()) {
        *next = const_cast<std::string*>(&*s_handles->insert(*found).first);
        *out = PropertyOf(*found);
    }
    return Result(dongle);
}

int bt_dev_get_type(void*, const char* mac) { return FindInRange(mac).mac.empty() ? BT_TYPE_UNKNOWN : BT_TYPE_HEADSET; }

int bt_dev_get_property(void* dongle, const char* mac, BT_DEVICE_PROPERTY* out)
{
    Lock lock(g_stack.mutex);
    *out = PropertyOf(mac);
    return Result(dongle && (out->paired || *out->name));
}

int bt_remove_device(void* dongle, const char* mac)
{
    Lock lock(g_stack.mutex);
    SetPaired(mac, false);
    return Result(dongle);
}

int bt_create_paired_device(void* dongle, const char* mac)
{
    Lock lock(g_stack.mutex);
    const Headset headset = FindInRange(mac);
    if (!dongle || headset.mac.empty())
        return -1;
    if (!headset.pin.empty()) {
        g_stack.askedForPin = mac;
        Raise(BT_REQ_PIN, mac);
        return 0;
    }
    SetPaired(mac, true);
    Raise(BT_DEV_PAIR_CHANGED, mac);
    return 0;
}

int bt_answer_pin(void* dongle, const char* pin)
{
    Lock lock(g_stack.mutex);
    const std::string mac = std::exchange(g_stack.askedForPin, {});
    if (!dongle || mac.empty())
        return -1;
    SetPaired(mac, FindInRange(mac).pin == pin);
    Raise(BT_DEV_PAIR_CHANGED, mac);
    return 0;
}

int bt_answer_confirmation(void* dongle, int) { return Result(dongle); }
int bt_answer_authorize(void* dongle, int) { return Result(dongle); }

int bt_dev_search_service(void*, const char* mac, int uuid)
{
    return uuid == kHandsFree && !FindInRange(mac).mac.empty();
}

int bt_dev_is_set_profile(void*, const char* mac, int uuid)
{
    Lock lock(g_stack.mutex);
    return uuid == kHandsFree && g_stack.profile == mac;
}

int bt_dev_set_profile(void* dongle, const char* mac, int uuid)
{
    if (!dongle || !bt_dev_search_service(dongle, mac, uuid))
        return -1;
    Lock lock(g_stack.mutex);
    g_stack.profile = mac;
    return 0;
}

int bt_dev_unset_profile(void* dongle, const char* mac, int uuid)
{
    if (!bt_dev_is_set_profile(dongle, mac, uuid))
        return -1;
    Lock lock(g_stack.mutex);
    g_stack.profile.clear();
    return 0;
}

int bt_pf_hs_connect()
{
    Lock lock(g_stack.mutex);
    if (g_stack.profile.empty())
        return -1;
    g_stack.connected = g_stack.profile;
    Raise(BT_PF_HS_CONNECTED, g_stack.connected);
    return 0;
}

int bt_pf_hs_disconnect()
{
    Lock lock(g_stack.mutex);
    if (g_stack.connected.empty())
        return -1;
    Raise(BT_PF_HS_DISCONNECTED, std::exchange(g_stack.connected, {}));
    return 0;
}

int bt_pf_hs_get_property(BT_HS_PROPERTY* out)
{
    Lock lock(g_stack.mutex);
    out->connected = !g_stack.connected.empty();
    return 0;
}

static int Record(const std::string& request)
{
    standin_record("bt %s", request.c_str());
    return 0;
}

int bt_pf_hs_ring(int on) { return Record("ring " + std::to_string(on)); }
int bt_pf_hs_call_out(const char* number) { return Record(std::string("out ") + number); }
int bt_pf_hs_call_in(const char* number) { return Record(std::string("in ") + number); }
int bt_pf_hs_call_end() { return Record("end"); }
int bt_pf_hs_call_ans() { return Record("answer"); }
