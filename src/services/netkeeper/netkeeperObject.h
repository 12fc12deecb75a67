// The thread "netkeeper", the process's main one: owns the others and runs shell commands for the phone's programs.
#pragma once
#include "ReadWatch.h"
#include "Time/taskLocalTime.h"
#include "etlMessage.h"
#include "netServerObject.h"

class netkeeperObject : public chThreadLocal {
public:
    netkeeperObject() : chThreadLocal("netkeeper") {}
    int TryThreadMessage(msgObject& msg) override;
    int AfterThreadLaunched() override;
    int BeforeThreadShutdown() override;

private:
    int OnSystemCommand(msgObject& msg);
    int OnConsoleKeyTimer();      // a key has been typed

    netServerObject m_netServer;
    taskLocalTime m_localTime;
    CReadWatch m_keyWatch;
};
