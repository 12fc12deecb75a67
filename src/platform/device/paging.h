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

int paging_init();
void paging_exit();
void paging_set_debug_level(int level);
void paging_set_event_callback(int event, void (*callback)(PAGING_PARAM_T*));
int paging_add_listen(PAGING_PARAM_T* param);
int paging_remove_listen(PAGING_PARAM_T* param);
int paging_start(PAGING_PARAM_T* param);
int paging_stop(PAGING_PARAM_T* param, STOPPAGE reason);
