// The Bluetooth stack: headsets in range, paired ones, and the one that carries the call. Unless said otherwise 0 is
// success and anything else failure. All calls return at once; the event named behind a call then tells its outcome, on
// a thread of the stack.
#pragma once
#include <cstdint>

enum BT_DEVICE_TYPE { BT_TYPE_UNKNOWN = 0, BT_TYPE_HEADSET = 5 };
enum BT_EVENT {
    BT_ADAPTER_ADDED = 0x10000, BT_ADAPTER_REMOVED = 0x10001,
    BT_FOUND_DEV = 0x20002, BT_CREATE_DEV = 0x20003, BT_REQ_PIN = 0x20004, BT_PIN_CONFIRM = 0x20005,
    BT_PAIR_CANCEL = 0x20006, BT_AUTHORIZE = 0x20007,
    BT_DEV_DISCONNECT_REQUESTED = 0x30001, BT_DEV_PROPERTY_CHANGED = 0x30002, BT_FOUND_DEV_DISAPPEARED = 0x30003,
    BT_DEV_PAIR_CHANGED = 0x30004,
    BT_PF_HS_DISCONNECTED = 0x40001, BT_PF_HS_ANSWER_REQUEST = 0x40002, BT_PF_HS_CALL_TERMINATED = 0x40003,
    BT_PF_HS_SPK_GAIN = 0x40004, BT_PF_HS_MIC_GAIN = 0x40005, BT_PF_HS_CONNECTED = 0x40006,
    BT_PF_HS_CALL_REDIAL = 0x40007, BT_PF_HS_CALL_ANSWER = 0x40008
};
struct BT_DEVICE_PROPERTY {
    char     address[18], name[64], alias[64];
    int32_t  paired, connected;
    uint32_t device_class, vendor, vendor_source, product, version;
};
struct BT_ADAPTER_PROPERTY { char address[18], name[64]; };
struct BT_HS_PROPERTY { int32_t connected; };
struct BT_MSG {                               // valid only during the callback; copy sizeof(BT_MSG)
    void*    bt_instance;
    uint32_t event;
    union {
        char mac[18];                                         // every event but the next two
        struct { uint32_t paired; char mac[18]; } pair;       // BT_DEV_PAIR_CHANGED
        BT_DEVICE_PROPERTY property;                          // BT_DEV_PROPERTY_CHANGED
    } data;
};
struct BT_INIT_CONFIG { void (*callback)(BT_MSG*); int32_t words[3]; };       // 6, 9, 0

int bt_init(const BT_INIT_CONFIG* config);                      // once
void* bt_create_singleton(int zero);                            // the adapter; null when none is plugged in
int bt_power(void* dongle, int on);
int bt_destroy(void* dongle);
int bt_set_name(void* dongle, const char* name);
int bt_get_property(void* dongle, BT_ADAPTER_PROPERTY* out);
int bt_scan_device(void* dongle);                               // BT_FOUND_DEV for each device in range
int bt_scan_device_stop(void* dongle);
// The paired device after `previous`; null: the first one. After the last one `next` is null and the record empty.
int bt_iterate_devices(void* dongle, void* previous, void** next, BT_DEVICE_PROPERTY* out);
int bt_dev_get_type(void* dongle, const char* mac);             // a BT_DEVICE_TYPE
int bt_dev_get_property(void* dongle, const char* mac, BT_DEVICE_PROPERTY* out);
int bt_remove_device(void* dongle, const char* mac);            // forgets the pairing
int bt_create_paired_device(void* dongle, const char* mac);     // BT_REQ_PIN, or BT_DEV_PAIR_CHANGED without PIN
int bt_answer_pin(void* dongle, const char* pin);               // answers the last BT_REQ_PIN: BT_DEV_PAIR_CHANGED
int bt_answer_confirmation(void* dongle, int accept);
int bt_answer_authorize(void* dongle, int accept);

// Services by their Bluetooth class: 0x1108 headset, 0x111E hands-free. One device at a time has its profile set.
int bt_dev_search_service(void* dongle, const char* mac, int uuid);     // 1 when the device offers it
int bt_dev_is_set_profile(void* dongle, const char* mac, int uuid);     // 1 when set
int bt_dev_set_profile(void* dongle, const char* mac, int uuid);
int bt_dev_unset_profile(void* dongle, const char* mac, int uuid);

int bt_pf_hs_connect();                                         // BT_PF_HS_CONNECTED; fails without a set profile
int bt_pf_hs_disconnect();                                      // BT_PF_HS_DISCONNECTED
int bt_pf_hs_get_property(BT_HS_PROPERTY* out);
int bt_pf_hs_ring(int on);
int bt_pf_hs_call_out(const char* number);
int bt_pf_hs_call_in(const char* number);
int bt_pf_hs_call_end();
int bt_pf_hs_call_ans();
