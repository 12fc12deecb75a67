// Plays the packet capture service: its captures are empty.
#pragma once
#include "standinMessages.h"

class CCaptureService : public CStandinThread {
public:
    CCaptureService() : CStandinThread("pcap", "app_pcapServer") {}

private:
    int Handle(msgObject& msg) override;

    int OnStart(msgObject& msg);
    int OnStop(msgObject& msg);
    int OnGetState(msgObject& msg);
    int OnSave(msgObject& msg);

    bool m_capturing = false;
};
