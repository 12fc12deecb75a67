/*
 * Drives the Bluetooth interface against a simulated adapter and checks return codes as well as
 * events. SetUp describes the adapter and its devices as settings, the library reports through a
 * callback that queues each message, and the tests take the messages from the front of that queue
 * in order. The queue and the library's initialisation last for the whole process, so a test has
 * to consume the events it causes, or the next one meets them first.
 */
#include "bt.h"

#include <chrono>
#include <condition_variable>
#include <mutex>
#include <gmock/gmock.h>
#include "Recorded.h"
#include "standin.h"

using testing::ElementsAre;

static const char* const kWithPin = "00:00:00:00:00:0A";    // with a PIN
static const char* const kWithoutPin = "00:00:00:00:00:0B";
static const int kHandsFree = 0x111E;

// Guards g_events, which the callback fills and Event() empties.
static std::mutex g_mutex;
static std::condition_variable g_came;
static std::vector<BT_MSG> g_events;

class Bluetooth : public testing::Test {
protected:
    void SetUp() override
    {
        static const BT_INIT_CONFIG config = {[](BT_MSG* msg) {
            std::lock_guard lock(g_mutex);
            g_events.push_back(*msg);
            g_came.notify_one();
        }, {6, 9, 0}};
        // A static initialiser runs once, so bt_init is called for the first test only; later
        // SetUps just check the same result again.
        static const int s_result = bt_init(&config);
        EXPECT_EQ(s_result, 0);
        standin_set("bt", "adapter", "1");
        // A device is written as address, name and PIN, with a blank between devices. Nothing
        // after the last comma means that pairing needs no PIN.
        standin_set("bt", "devices", "00:00:00:00:00:0A,Office,1234 00:00:00:00:00:0B,Car,");
        standin_set("bt", "paired", "");
        dongle = bt_create_singleton(0);
    }

    // Takes the oldest message. After five seconds without one it returns a zeroed message, so a
    // missing event fails the caller's comparisons instead of hanging the test.
    BT_MSG Event()
    {
        std::unique_lock lock(g_mutex);
        if (!g_came.wait_for(lock, std::chrono::seconds(5), [] { return !g_events.empty(); }))
            return {};
        const BT_MSG msg = g_events.front();
        g_events.erase(g_events.begin());
        return msg;
    }

    void ExpectEvent(uint32_t event, const char* mac)
    {
        const BT_MSG msg = Event();
        EXPECT_EQ(msg.event, event);
        EXPECT_EQ(msg.bt_instance, dongle);
        EXPECT_STREQ(msg.data.mac, mac);
    }

    // A pairing result carries its address in data.pair, not in data.mac, where ExpectEvent looks.
    void ExpectPairing(const char* mac, bool paired)
    {
        const BT_MSG msg = Event();
        EXPECT_EQ(msg.event, BT_DEV_PAIR_CHANGED);
        EXPECT_EQ(msg.data.pair.paired, paired);
        EXPECT_STREQ(msg.data.pair.mac, mac);
    }

    void* dongle;
};

TEST_F(Bluetooth, Needs_an_adapter)
{
    standin_set("bt", "adapter", "0");
    EXPECT_EQ(bt_create_singleton(0), nullptr);
    EXPECT_NE(bt_power(nullptr, 1), 0);
    BT_ADAPTER_PROPERTY property;
    // The handle from SetUp was obtained while the adapter was present and keeps working, although
    // a new one is refused now.
    EXPECT_EQ(bt_set_name(dongle, "Phone"), 0);
    EXPECT_EQ(bt_get_property(dongle, &property), 0);
    EXPECT_STREQ(property.address, "02:00:00:00:00:01");
    EXPECT_STREQ(property.name, "Phone");
}

TEST_F(Bluetooth, Finds_and_pairs_headsets)
{
    EXPECT_EQ(bt_scan_device(dongle), 0);
    ExpectEvent(BT_FOUND_DEV, kWithPin);
    ExpectEvent(BT_FOUND_DEV, kWithoutPin);
    EXPECT_EQ(bt_dev_get_type(dongle, kWithPin), BT_TYPE_HEADSET);
    EXPECT_EQ(bt_dev_get_type(dongle, "00:00:00:00:00:0C"), BT_TYPE_UNKNOWN);

    // The empty PIN comes first and ends in a message with paired 0; the second round shows that a
    // failed attempt doesn't prevent another one.
    for (const bool right : {false, true}) {
        EXPECT_EQ(bt_create_paired_device(dongle, kWithPin), 0);
        ExpectEvent(BT_REQ_PIN, kWithPin);
        EXPECT_EQ(bt_answer_pin(dongle, right ? "1234" : ""), 0);
        ExpectPairing(kWithPin, right);
    }
    EXPECT_NE(bt_answer_pin(dongle, "1234"), 0);            // no PIN is asked for
    EXPECT_EQ(bt_create_paired_device(dongle, kWithoutPin), 0);
    ExpectPairing(kWithoutPin, true);
    EXPECT_NE(bt_create_paired_device(dongle, "00:00:00:00:00:0C"), 0);
    // Addresses are kept in the order of pairing, and the failed attempts leave no entry.
    EXPECT_EQ(standin_get("bt", "paired", ""), std::string(kWithPin) + " " + kWithoutPin);
}

TEST_F(Bluetooth, Iterates_over_the_paired_devices_while_they_are_removed)
{
    standin_set("bt", "paired", "00:00:00:00:00:0A 00:00:00:00:00:0B 00:00:00:00:00:0C");
    std::string seen;
    // A null handle starts the iteration, and a null handle coming back ends it. Each device is
    // removed before the next step, so the handle must stay usable when its device is gone.
    void* handle = nullptr;
    BT_DEVICE_PROPERTY device;
    for (;;) {
        ASSERT_EQ(bt_iterate_devices(dongle, handle, &handle, &device), 0);
        if (!handle)
            break;
        seen += std::string(device.name) + "," + std::to_string(device.paired) + " ";
        EXPECT_EQ(bt_remove_device(dongle, device.address), 0);
    }
    EXPECT_EQ(seen, "Office,1 Car,1 ,1 ");                  // the third is out of range
    EXPECT_STREQ(device.address, "");
    // Removal only ends the pairing: the device can still be queried.
    EXPECT_EQ(bt_dev_get_property(dongle, kWithPin, &device), 0);
    EXPECT_EQ(device.paired, 0);
}

TEST_F(Bluetooth, Connects_the_headset_whose_profile_is_set)
{
    BT_HS_PROPERTY headset;
    // Connecting takes no address; it uses the device chosen by bt_dev_set_profile and fails until
    // there is one.
    EXPECT_NE(bt_pf_hs_connect(), 0);
    EXPECT_EQ(bt_dev_search_service(dongle, kWithoutPin, kHandsFree), 1);
    EXPECT_EQ(bt_dev_search_service(dongle, kWithoutPin, 0x1108), 0);
    EXPECT_EQ(bt_dev_set_profile(dongle, kWithoutPin, kHandsFree), 0);
    EXPECT_EQ(bt_dev_is_set_profile(dongle, kWithoutPin, kHandsFree), 1);
    EXPECT_EQ(bt_dev_is_set_profile(dongle, kWithPin, kHandsFree), 0);
    EXPECT_EQ(bt_pf_hs_connect(), 0);
    ExpectEvent(BT_PF_HS_CONNECTED, kWithoutPin);
    EXPECT_EQ(bt_pf_hs_get_property(&headset), 0);
    EXPECT_EQ(headset.connected, 1);

    // Injects an event as if it came from the headset; it has to arrive through the same callback
    // as the library's own.
    standin_bt_event(BT_PF_HS_CALL_ANSWER, kWithoutPin);
    ExpectEvent(BT_PF_HS_CALL_ANSWER, kWithoutPin);
    standin_bt_event(BT_PF_HS_DISCONNECTED, kWithoutPin);   // out of reach
    ExpectEvent(BT_PF_HS_DISCONNECTED, kWithoutPin);
    bt_pf_hs_get_property(&headset);
    EXPECT_EQ(headset.connected, 0);
    EXPECT_NE(bt_pf_hs_disconnect(), 0);
    EXPECT_EQ(bt_dev_unset_profile(dongle, kWithoutPin, kHandsFree), 0);

    // Drops what was recorded so far, so that the list below holds just the five commands.
    Recorded();
    bt_pf_hs_ring(1);
    bt_pf_hs_call_out("200");
    bt_pf_hs_call_in("300");
    bt_pf_hs_call_ans();
    bt_pf_hs_call_end();
    EXPECT_THAT(Recorded(), ElementsAre("bt ring 1", "bt out 200", "bt in 300", "bt answer", "bt end"));
}
