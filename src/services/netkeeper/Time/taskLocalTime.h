// The thread "taskLocalTime": sets the clock from the time servers and keeps the offsets of local time in the shared
// record.
#pragma once
#include <sys/socket.h>
#include <sys/time.h>
#include <string>
#include "System/SystemNetwork.h"
#include "dstInfo.h"
#include "etlIni.h"
#include "etlMessage.h"

// Runs clock setting and offset keeping on one thread, driven by messages, two timers and a
// monitor on the time settings. After launch the settings are loaded and the sync timer started;
// from then on the handlers reload, query or recompute. The offsets go to the shared record, while
// the rule and the server names stay here.
class taskLocalTime : public chThreadLocal {
public:
    taskLocalTime();
    int TryThreadMessage(msgObject& msg) override;
    int AfterThreadLaunched() override;
    int BeforeThreadShutdown() override;
    int OnTimerSyncTime(msgObject& msg); // asks the servers

private:
    enum DST_MODE { DST_OFF, DST_MANUAL, DST_AUTOMATIC };

    void OnSystemTimeChanged(msgObject& msg);
    void OnUpdateDHCPTime(msgObject& msg);
    void OnUpdateTimeZone(msgObject& msg);
    void OnUpdateDHCPOption(msgObject& msg);
    int OnTimeSettingChanged(msgObject& msg);
    int OnTimerDST(msgObject& msg);

    void OpenLocalTimeServer();
    void LoadLocalTimeSetting();
    void LoadDHCPNTPServer();
    int LoadDHCPTimeOffset();
    void ApplyTimeZoneSetting();
    void LoadZoneRule();
    void UpdateOffsets();
    void StoreOffsets(int zoneOffset, int dstOffset);
    void DropOffsets();
    int GetDSTOffset() const;
    bool IsClockUtc() const;
    void StartSyncTimer();
    void StartDSTTimer();

    int QueryNtpServer(const std::string& server, int port);
    bool QueryAddress(const std::string& server, const sockaddr* address, socklen_t size);
    bool ApplyTime(const std::string& server, const timeval& asked, const timeval& now);
    void RememberSyncDate(const std::string& server, time_t now);

    NetworkInfo* const m_info;
    // Each load replaces the zone and its rule, whether they come from the lease, the settings or
    // a zone list.
    dstInfo m_dst;
    chThreadTimer m_dstTimer;
    chThreadTimer m_syncTimer;
    ETL_RegistryHelper::chRegistryMonitor m_settings;
    // Used once a server has answered; kept small enough for an int by LoadLocalTimeSetting.
    int m_syncInterval = 0; // ms
    int m_port = 0;
    // The switch as last loaded. IsClockUtc reads the setting itself instead.
    bool m_enabled = false;
    // Clamped to the range of DST_MODE when it is loaded.
    int m_dstMode = DST_OFF;
    std::string m_server1, m_server2, m_strDHCPNTP;
};
