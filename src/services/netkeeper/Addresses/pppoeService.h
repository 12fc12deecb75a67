// The address of "ppp0": the service writes the PPP files, starts the dial program and watches the interface.
#pragma once
#include "netService.h"

class pppoeService : public baseService {
public:
    int CreateService() override;
    void DestroyService() override;
    int OnSettingChanged() override;
    int OnNetworkChanged() override;
    int OnCableDisconnected(int unused) override;
    int OnCableConnected(int unused) override;

    int rawRequestIP();
    void rawReleaseIP();

private:
    int OnTimerCheckPPPFinished(int unused);
    int OnTimerCheckIPLosed(int unused);

    chThreadTimer m_connectionTimer;
};
