// Ways to get an address. The network device object holds one service of every kind and passes events to the current
// ones. Thread "netServer".
#pragma once
#include "etlBase.h"
#include "etlMessage.h"

class baseService : public chMsgProcesser {
public:
    virtual int CreateService() = 0;   // start to get an address
    virtual void DestroyService() = 0; // give it up for good
    virtual int OnSettingChanged() = 0;
    virtual int OnNetworkChanged() = 0; // an address is in use
    virtual int OnCableDisconnected(int unused) = 0;
    virtual int OnCableConnected(int unused) = 0;
};

// For unknown WAN types.
class nullService : public baseService {
public:
    int CreateService() override
    {
        etlErrorMessage(false, __FILE__, __LINE__, "no address service for this WAN type");
        return 1;
    }
    void DestroyService() override {}
    int OnSettingChanged() override { return 1; }
    int OnNetworkChanged() override { return 1; }
    int OnCableDisconnected(int) override { return 1; }
    int OnCableConnected(int) override { return 1; }
};
