// Addresses by DHCP: the service starts and stops the client program and watches that the address stays. What the
// client learns arrives in DhcpScript.h, in a process of its own.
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
    virtual bool IsClientRunning() const = 0;

protected:
    explicit dhcpService(const char* name) : m_name(name) {}
    virtual int OnTimerCheckIPLosed(int unused) = 0;

    void WatchClient();
    int OnTimerCheckClient(int unused);

    const char* const m_name; // in the log
    chThreadTimer m_lostTimer, m_clientTimer;
    bool m_clientRuns = false; // at the last look
};

class dhcpIPv4Server : public dhcpService {
public:
    dhcpIPv4Server() : dhcpService("dhcpService") {}
    int rawRequestIP() override;
    void rawReleaseIP() override;
    void killClient() override;
    bool IsClientRunning() const override;

private:
    int OnTimerCheckIPLosed(int unused) override;
};

class dhcpIPv6Server : public dhcpService {
public:
    dhcpIPv6Server() : dhcpService("dhcpIPv6Server") {}
    int rawRequestIP() override;
    void rawReleaseIP() override;
    void killClient() override;
    bool IsClientRunning() const override;
    virtual void clearIPv6Address();

private:
    int OnTimerCheckIPLosed(int unused) override;
    int OnTimerCheckAddress(int unused);
    int OnTimerStartClient(int unused);
    void StartAutoconfiguration(const std::string& linkLocal);

    chThreadTimer m_addressTimer, m_startTimer;
};
