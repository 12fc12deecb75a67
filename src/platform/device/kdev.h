// Kernel devices behind one table. Results and errno are those of the system calls, any thread may call, and what no
// stand-in serves goes to the kernel. A test may put functions of its own here.
#pragma once
#include <cstddef>
#include <cstdint>
#include <sys/types.h>

struct KernelDevices {
    int     (*open)(const char* path, int flags);                          // never 0; a new file gets mode 0644
    int     (*close)(int fd);                                              // a read that waits on it then gives -1
    ssize_t (*read)(int fd, void* buffer, size_t size);
    ssize_t (*write)(int fd, const void* data, size_t size);
    int     (*ioctl)(int fd, unsigned long request, uintptr_t argument);   // a value, or an address cast to uintptr_t
};
extern KernelDevices g_kdev;

struct ExpEvent {                 // one read from "/dev/exp0", 20 bytes
    uint32_t unused0[2];
    uint16_t module;
    uint16_t kind;                // 0 unplugged, 1 plugged in, 2 key down, 3 key up, 4 ready, 5 headset key
    uint16_t row;
    uint16_t column;
    uint32_t unused1;
};
struct ExpRequest {               // argument of the requests of "/dev/exp0"; zero-filled by the caller
    uint16_t module;
    uint16_t zero;
    uint32_t flags;
    uint16_t page;
    uint16_t row;
    uint16_t column;
    uint16_t textSize;            // label: bytes of text, at most 46; version query: size of the buffer
    int32_t  value;
    uint8_t  reserved[12];
    void*    text;
};
static_assert(sizeof(ExpEvent) == 20 && offsetof(ExpRequest, value) == 16 && offsetof(ExpRequest, text) == 32);
