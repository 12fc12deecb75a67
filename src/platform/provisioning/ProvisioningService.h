// Stand-in for the provisioning service: runs follow each other, take a second each and change nothing.
#pragma once
#include <deque>
#include "standinMessages.h"

class CProvisioningService : public CStandinThread {
public:
    CProvisioningService() : CStandinThread("autop", "autoServer") {}

private:
    int Handle(msgObject& msg) override;

    void OnStart(msgObject& msg);
    void OnRun(msgObject& msg);
    void OnGetState(msgObject& msg);
    int OnApplyFile(msgObject& msg);

    void Begin(bool answer);
    int OnRunEnded(int);

    std::deque<bool> m_runs;                    // pending runs; true: the phone waits for the result
    chThreadTimer m_runTime;
};
