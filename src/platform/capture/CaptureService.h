// Stand-in for the packet capture service: its captures are empty.
#pragma once
#include "standinMessages.h"

class CCaptureService : public CStandinThread {
public:
    CCaptureService() : CStandinThread("pcap", "app_pcapServer") {}

private:
    int Handle(msgObject& msg) override;

    void OnStart(msgObject& msg);
    void OnStop(msgObject& msg);
    void OnGetState(msgObject& msg);
    int OnSave(msgObject& msg);

    bool m_capturing = false;
};
