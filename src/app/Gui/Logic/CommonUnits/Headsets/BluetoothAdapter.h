// The phone's Bluetooth adapter, which may be opened and closed while other threads use it. Any thread.
#pragma once
#include <mutex>
#include <string>
#include "bt.h"

class CBluetoothAdapter {
public:
    bool Open();                                // closes it first if it is open
    void Close();
    bool IsOpen() const;
    bool Is(const void* dongle) const;          // false while it is closed

    // Any function of the stack that takes the adapter first; -1 while it is closed.
    template <class... Parameters, class... Arguments>
    int Call(int (*function)(void*, Parameters...), Arguments... arguments) const
    {
        const std::lock_guard lock(m_lock);
        return m_BTDongleInstance ? function(m_BTDongleInstance, arguments...) : -1;
    }
    bool GetProperty(const std::string& mac, BT_DEVICE_PROPERTY& property) const;
    bool IsDevicePaired(const std::string& mac) const;

    // The profile that carries the audio of calls, for one device at a time
    bool SetProfile(const std::string& mac) const;
    bool UnSetProfile(const std::string& mac) const;
    bool IsDeviceConnected(const std::string& mac) const;

private:
    int ProfileOf(const std::string& mac) const;

    mutable std::mutex m_lock;
    void* m_BTDongleInstance = nullptr;
};
