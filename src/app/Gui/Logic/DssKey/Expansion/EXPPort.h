// The kernel's device for the expansion port: a chain of key modules, with a wireless headset adapter among them. Any
// thread; each request is one system call.
#pragma once
#include <atomic>
#include "kdev.h"

enum EXP_REQUEST : uint32_t {
    EXP_GET_COUNT = 0x40045A31, EXP_GET_KIND = 0x40045A32, EXP_HEADSET = 0x40045A33, EXP_RESET = 0x40045A12,
    EXP_SET_LAMP = 0x40045A16, EXP_DRAW_LABEL = 0x40045A18, EXP_DRAW_ICON = 0x40045A20, EXP_SET_BACKLIGHT = 0x40045A22,
    EXP_SET_CONTRAST = 0x40045A24, EXP_SHOW_PAGE = 0x40045A26
};

class CEXPPort {
public:
    bool Open();
    bool IsOpen() const { return GetEXPHandle() > 0; }
    int GetEXPHandle() const { return m_handle; }           // the file descriptor
    void SetEXPHandle(int handle) { m_handle = handle; }
    bool Read(ExpEvent& event);                 // blocks until there is one; false on an error

    // -14 while the port is closed
    int Send(EXP_REQUEST request, ExpRequest& data) const;
    int Send(EXP_REQUEST request, int module, int value = 0) const;
    int Get(EXP_REQUEST request, int module = 0) const;         // the device's answer; -1 on an error
    int ShowPage(int module, int page) const;
    int ShowPageByNumber(int module, int page) const;           // the same for KMX2 modules

private:
    std::atomic<int> m_handle{-1};
};
