#pragma once
#include <memory>
#include <string>
#include "SystemNetwork.h"
#include "etlIni.h"
#include "etlMessage.h"
#include "etlSocket.h"

class netDeviceObject;

// The thread "netServer": brings the network up and watches cable, VLAN and address conflicts.
class netServerObject : public chThreadLocal {
public:
    netServerObject();
    ~netServerObject() override;
    static netServerObject* GetInstance();      // null while there is none

    int TryThreadMessage(msgObject& msg) override;
    int AfterThreadLaunched() override;
    int BeforeThreadShutdown() override;

    // The MAC of another host that answers for the address (network order) in time, else empty.
    enum PROBE_MODE { PROBE_ASK = 0, PROBE_ANNOUNCE = 1, PROBE_REPLY = 2 };      // the last two only send
    std::string ProbeIPConflict(uint32_t address, int milliseconds, int mode);
};
