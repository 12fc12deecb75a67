// Addresses by DHCP: the service starts and stops the client program and watches that the address stays. The client
// runs the functions of DhcpScript.h in another process to apply its leases.
#pragma once
#include <string>
#include "netService.h"

class dhcpService : public baseService {
public:
    int CreateService() override;
    void DestroyService() override;
    int OnSettingChanged() override;
    int OnNetworkChanged() override;
    int OnCableDisconnected(int unused) override;
    int OnCableConnected(int unused) override;

    virtual int rawRequestIP() = 0;
    virtual void rawReleaseIP() {}
    virtual void killClient() {}
    virtual int FindClient(int last) const = 0; // its process id, 0 when it does not run

protected:
    explicit dhcpService(const char* name) : m_name(name) {}
    virtual int OnTimerCheckIPLosed(int unused) = 0;

    void WatchClient();
    int OnTimerCheckClient(int unused);

    const char* const m_name; // in the log
    chThreadTimer m_lostTimer, m_clientTimer;
    int m_client = 0; // its process id at the last check
};

class dhcpIPv4Server : public dhcpService {
public:
    dhcpIPv4Server() : dhcpService("dhcpService") {}
    int rawRequestIP() override;
    void rawReleaseIP() override;
    void killClient() override;
    int FindClient(int last) const override;

private:
    int OnTimerCheckIPLosed(int unused) override;
};

class dhcpIPv6Server : public dhcpService {
public:
    dhcpIPv6Server() : dhcpService("dhcpIPv6Server") {}
    int rawRequestIP() override;
    void rawReleaseIP() override;
    void killClient() override;
    int FindClient(int last) const override;
    virtual void clearIPv6Address();

private:
    int OnTimerCheckIPLosed(int unused) override;
    int OnTimerCheckAddress(int unused);
    int OnTimerStartClient(int unused);
    void StartAutoconfiguration(const std::string& linkLocal);

    chThreadTimer m_addressTimer, m_startTimer;
};
