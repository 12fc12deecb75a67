// Multicast paging: the phone listens to multicast addresses and passes streams between them and its media engine.
// Blocks are copied; callers keep theirs.
#pragma once
#include <cstdint>

enum STOPPAGE { STOPPAGE_ENDED = 0, STOPPAGE_HELD = 1, STOPPAGE_DEFAULT = 2 };
struct PAGING_PARAM_T {
    int32_t direction;         //   0 1 incoming, 0 outgoing
    int32_t payloadType;       //   4
    char    codec[16];         //   8
    char    localIP[48];       //  24
    int32_t localPort;         //  72
    char    remoteIP[48];      //  76 multicast address
    int32_t remotePort;        // 124
    char    senderIP[48];      // 128
    int32_t secondPort;        // 176
};
static_assert(sizeof(PAGING_PARAM_T) == 180);

int paging_init();                              // once, before every other call
void paging_exit();                             // no callback comes after it
void paging_set_debug_level(int level);         // log lines above the level are dropped

// Event 1: the first packet on a listened address that was silent. Event 2: no packet there for 2 s, or 0.5 s after a
// sender that never pauses. Called on the library's thread, with a block that is valid during the call.
void paging_set_event_callback(int event, void (*callback)(PAGING_PARAM_T*));

// 0 is success, -1 anything else.
int paging_add_listen(PAGING_PARAM_T* param);       // joins remoteIP and listens on remotePort
int paging_remove_listen(PAGING_PARAM_T* param);    // param as for paging_add_listen

// Incoming: packets of the listened address go on to localIP and localPort, from port secondPort; what arrives there is
// dropped. Outgoing: what arrives on localPort of 127.0.0.1 goes to the multicast address.
int paging_start(PAGING_PARAM_T* param);
int paging_stop(PAGING_PARAM_T* param, STOPPAGE reason);        // goes on listening to the address
