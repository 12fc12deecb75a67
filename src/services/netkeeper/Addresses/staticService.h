// The configured address, applied once no other host on the link answers for it.
#pragma once
#include "etlIni.h"
#include "netService.h"

class staticService : public baseService {
public:
    int CreateService() override;
    void DestroyService() override;
    int OnSettingChanged() override;
    int OnNetworkChanged() override;
    int OnCableDisconnected(int unused) override;
    int OnCableConnected(int unused) override;

    virtual int OnDelayToResetIP(int unused) = 0; // probes and applies the address, or tries again later
    virtual void rawClearIP() {}

protected:
    chThreadTimer m_retryTimer;
};

class staticIPv4Server : public staticService {
public:
    int OnDelayToResetIP(int unused) override;
    void rawClearIP() override;
    virtual int rawResetIPFromConfig();
};

class staticIPv6Server : public staticService {
public:
    int OnDelayToResetIP(int unused) override;
    void rawClearIP() override;
    virtual int rawResetIPFromConfig(_HREGISTRY_* settings); // section "Network" of the network file
    virtual void clearIPv6Address();
};
