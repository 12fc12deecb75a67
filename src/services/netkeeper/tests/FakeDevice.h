// The phone's ports for tests: the cable can be unplugged, and no programs are started.
#pragma once
#include <atomic>
#include "Devices/netDeviceObject.h"

class FakeDevice : public netDeviceObject {
public:
    static std::unique_ptr<netDeviceObject> Create()
    {
        plugged = true;
        vlans = starts = 0;
        return std::make_unique<FakeDevice>();
    }
    bool IsWANCableConnected(int) override { return plugged; }
    int Set802dot1x() override { return 1; }
    int SetVlan() override { return ++vlans; }
    int SetVPN() override { return 1; }
    int StartIPService() override { return ++starts; }

    static inline std::atomic<bool> plugged{true};
    static inline std::atomic<int> vlans{0}, starts{0};      // calls since Create
};
