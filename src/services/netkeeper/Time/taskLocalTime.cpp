/*
 * Asks time servers in turn, sets the clock from the first valid answer and publishes the zone and
 * daylight saving offsets in the shared record. timeFlag there says that a server's time is in
 * use; together with the NTP switch it decides whether the clock runs in UTC with offsets or shows
 * local time itself. The sync timer leads through QueryNtpServer and QueryAddress to ApplyTime,
 * which sets the flag before it recomputes the offsets. Settings, lease messages and the daylight
 * saving timer lead to the same offset code, which runs under ClockLock.
 */
#include "taskLocalTime.h"
#include <netinet/in.h>
#include <algorithm>
#include <cstdlib>
#include "Addresses/DhcpOptions.h"
#include "MessageTable.h"
#include "NetSettings.h"
#include "NtpPacket.h"
#include "System/HostNames.h"
#include "etlSocket.h"
#include "machine.h"
#include "messages.h"
#include "netkeeperLog.h"

namespace {

constexpr int kFirstSyncInterval = 5000; // ms, until a server has answered
// The largest interval is the last whole number of seconds whose milliseconds fit an int: 2147483
// * 1000 = 2147483000.
constexpr int kDefaultSyncSeconds = 3600, kLargestSyncSeconds = 2147483;
constexpr int kAnswerTime = 3000;              // ms
constexpr long long kSmallDifference = 999999; // µs

std::string TimeText(time_t time)
{
    tm date;
    char text[32];
    strftime(text, sizeof text, "%Y-%m-%d %H:%M:%S", localtime_r(&time, &date));
    return text;
}

// Skips datagrams that do not answer the request.
std::optional<timeval> ReceiveAnswer(chSocket& socket, const NtpPacket& request)
{
    const unsigned start = etlGetTickCount();
    // The time left is worked out anew for each datagram, so a stream of wrong replies cannot
    // stretch the wait beyond kAnswerTime.
    for (int left = kAnswerTime; left > 0; left = kAnswerTime - static_cast<int>(etlGetTickCount() - start)) {
        uint8_t reply[512];
        const int size = socket.SelectAndReceive(reply, sizeof reply, left);
        // A negative size has to end here: ReadNtpReply takes a size_t and would see a huge
        // length.
        if (size < 0)
            return std::nullopt;
        if (const auto answer = ReadNtpReply(request, reply, size))
            return answer;
        if (size > 0)
            NKPR_WARNING("ignored an invalid reply of %d bytes from the time server\n", size);
    }
    return std::nullopt;
}
}

taskLocalTime::taskLocalTime() : chThreadLocal("taskLocalTime"), m_info(OpenNetworkInfo()) {}

int taskLocalTime::TryThreadMessage(msgObject& msg)
{
    static constexpr MessageHandler<taskLocalTime> kHandlers[] = {
        {MSG_SYSTEM_TIME_CHANGED, &taskLocalTime::OnSystemTimeChanged},
        {BROAD_MSG_DHCP_TIME,     &taskLocalTime::OnUpdateDHCPTime},
        {MSG_UPDATE_TIMEZONE,     &taskLocalTime::OnUpdateTimeZone},
        {MSG_UPDATE_DHCP_OPTION,  &taskLocalTime::OnUpdateDHCPOption},
    };
    // Messages without an entry in the table go on to the base class.
    return HandleByTable(*this, kHandlers, msg) ? 1 : chThreadLocal::TryThreadMessage(msg);
}

int taskLocalTime::AfterThreadLaunched()
{
    OpenLocalTimeServer();
    return 1;
}

int taskLocalTime::BeforeThreadShutdown()
{
    return 1;
}

void taskLocalTime::OpenLocalTimeServer()
{
    NKPR_INFO("taskLocalTime::OpenLocalTimeServer\n");
    // Written before the settings are loaded, because LoadLocalTimeSetting and IsClockUtc read
    // this switch.
    SetCfgNTPEnable(1);         // a clock that was set by hand is wrong after a power cut
    m_settings.MonitorSection(layoutTable::settingsFile, layoutTable::timeSection, this,
                              &taskLocalTime::OnTimeSettingChanged);
    LoadLocalTimeSetting();
    StartSyncTimer();
}

void taskLocalTime::LoadLocalTimeSetting()
{
    NKPR_INFO("taskLocalTime::LoadLocalTimeSetting\n");
    // Comes before timeFlag is cleared: when the servers have just been switched off, DropOffsets
    // needs the flag to see that the clock is in UTC and has to be moved to local time.
    UpdateOffsets();
    m_enabled = GetCfgNTPEnable() != 0;
    if (!m_enabled)
        m_info->timeFlag = 0;
    m_server1 = GetCfgNTPServer1();
    m_server2 = GetCfgNTPServer2();
    LoadDHCPNTPServer();
    m_port = GetCfgNTPPort();

    int seconds = GetCfgNTPInterval(kDefaultSyncSeconds);
    // An interval out of range is also replaced in the settings, not just here, so the next load
    // finds a valid value.
    if (seconds <= 0 || seconds > kLargestSyncSeconds)
        SetCfgNTPInterval(seconds = kDefaultSyncSeconds);
    m_syncInterval = seconds * 1000;
}

void taskLocalTime::LoadDHCPNTPServer()
{
    const std::string server = GetDhcpNTPServer();
    // A lease without a time server leaves the last known one in use.
    if (server.empty())
        return;
    m_strDHCPNTP = server;
    NKPR_INFO("m_strDHCPNTP:%s\n", server.c_str());
}

int taskLocalTime::OnTimeSettingChanged(msgObject&)
{
    NKPR_INFO("taskLocalTime::OnTimeSettingChanged\n");
    LoadLocalTimeSetting();
    // Uses the short interval even if the time is already set, so that changed servers are tried
    // soon.
    if (m_enabled)
        m_syncTimer.SetTimer(kFirstSyncInterval, nullptr, this, &taskLocalTime::OnTimerSyncTime);
    else
        m_syncTimer.KillTimer();
    return 1;
}

void taskLocalTime::OnUpdateDHCPOption(msgObject&)
{
    NKPR_INFO("OnUpdateDHCPOption:MSG_UPDATE_DHCP_OPTION\n");
    const std::string before = m_strDHCPNTP;
    LoadLocalTimeSetting();
    // Restarting for each lease message would keep putting off the next query, so only a new
    // server restarts the timer.
    if (m_enabled && m_strDHCPNTP != before)
        StartSyncTimer();
}

void taskLocalTime::StartSyncTimer()
{
    m_syncTimer.SetTimer(m_info->timeFlag ? m_syncInterval : kFirstSyncInterval, nullptr, this,
                         &taskLocalTime::OnTimerSyncTime);
}

// Offsets of local time

void taskLocalTime::OnUpdateDHCPTime(msgObject&)
{
    NKPR_INFO("taskLocalTime::OnUpdateDHCPTime\n");
    UpdateOffsets();
}

void taskLocalTime::OnUpdateTimeZone(msgObject&)
{
    NKPR_INFO("taskLocalTime OnUpdateTimeZone\n");
    UpdateOffsets();
}

void taskLocalTime::UpdateOffsets()
{
    // ApplyTime calls this while it holds a ClockLock of its own, so the lock has to allow nesting
    // on one thread.
    const ClockLock lock;
    if (!LoadDHCPTimeOffset())
        ApplyTimeZoneSetting();
}

int taskLocalTime::LoadDHCPTimeOffset()
{
    if (!GetCfgDHCPTimeEnable() || !m_dst.LoadDHCPOffset())
        return 0;
    // An offset from the lease replaces the zone setting and has no daylight saving part.
    // LoadDHCPOffset has dropped the rule, so a daylight saving timer that is still running finds
    // an offset of 0 and is not set again.
    StoreOffsets(m_dst.GetZoneOffset(), 0);
    return 1;
}

void taskLocalTime::ApplyTimeZoneSetting()
{
    // First, because the offsets and the timer below depend on the m_dst and m_dstMode loaded
    // here.
    LoadZoneRule();
    if (IsClockUtc())
        StoreOffsets(m_dst.GetZoneOffset(), GetDSTOffset());
    else
        DropOffsets();
    StartDSTTimer();
}

// When the time servers are switched off, the clock itself has to show local time, so the offsets are added to it. This
// is also right if it has just been set by hand, since the offsets still applied then.
void taskLocalTime::DropOffsets()
{
    const int offset = m_info->timeOffsetA + m_info->timeOffsetB;
    timeval now;
    gettimeofday(&now, nullptr);
    now.tv_sec += offset;
    if (offset && m_info->timeFlag && g_machine.setClock(&now) != 0)
        NKPR_ERROR("the clock cannot be set\n");
    // With the offsets at 0, a second call finds nothing to add and leaves the clock alone.
    StoreOffsets(0, 0);
}

void taskLocalTime::LoadZoneRule()
{
    m_dstMode = std::clamp<int>(GetCfgDSTType(), DST_OFF, DST_AUTOMATIC);
    if (m_dstMode != DST_AUTOMATIC) {
        // Also loaded for DST_OFF, as the zone offset is needed then too; GetDSTOffset and
        // StartDSTTimer ignore the rule in that mode.
        m_dst.LoadFromSetting();
        return;
    }
    const std::string zone = GetCfgTimeZone(), name = GetCfgTimeZoneName();
    // The factory list is asked only if the first list lacks the zone. If both do, the zone offset
    // stays and there is no daylight saving.
    if (!m_dst.LoadAutoDSTData(layoutTable::dstRulesFile, zone, name))
        m_dst.LoadAutoDSTData(layoutTable::factoryDstRulesFile, zone, name);
}

// Without time from a server the clock itself shows local time.
bool taskLocalTime::IsClockUtc() const
{
    return GetCfgNTPEnable() && m_info->timeFlag;
}

int taskLocalTime::GetDSTOffset() const
{
    return m_dstMode == DST_OFF ? 0 : m_dst.GetDSTOffset(time(nullptr));
}

void taskLocalTime::StoreOffsets(int zoneOffset, int dstOffset)
{
    // Only the sum matters to local time: going from 3600 + 3600 to 7200 + 0 sends no message.
    const bool changed = m_info->timeOffsetB + m_info->timeOffsetA != zoneOffset + dstOffset;
    m_info->timeOffsetB = zoneOffset;
    m_info->timeOffsetA = dstOffset;
    if (changed)
        msgBroadpostThreadMsg(MSG_TIME_OFFSET_CHANGED, 0, 0);
}

void taskLocalTime::StartDSTTimer()
{
    // Stopped before the checks, so that a change planned under an earlier rule or clock does not
    // stay pending.
    m_dstTimer.KillTimer();
    if (!IsClockUtc() || m_dstMode == DST_OFF || !m_dst.IsValid())
        return;
    const time_t now = time(nullptr);
    m_dstTimer.SetTimer((m_dst.GetNextChange(now) - now) * 1000, nullptr, this, &taskLocalTime::OnTimerDST);
}

int taskLocalTime::OnTimerDST(msgObject& msg)
{
    const ClockLock lock;
    // Each change plans the one after it. This comes before the early return below, so the timer
    // is set again even when the offset is unchanged.
    StartDSTTimer();
    const int offset = GetDSTOffset();
    if (m_info->timeOffsetA == offset)
        return 1;
    m_info->timeOffsetA = offset;
    // OnSystemTimeChanged passes its own message in and broadcasts the offset change itself, so a
    // second broadcast is left out here.
    if (msg.id != MSG_SYSTEM_TIME_CHANGED)
        msgBroadpostThreadMsg(MSG_TIME_OFFSET_CHANGED, 0, 0);
    return 1;
}

void taskLocalTime::OnSystemTimeChanged(msgObject& msg)
{
    NKPR_INFO("taskLocalTime::OnSystemTimeChanged\n");
    if (IsClockUtc()) {
        const ClockLock lock;
        LoadDHCPTimeOffset();
        // The clock may have jumped over a start or end of daylight saving, so the offset and the
        // timer are worked out again.
        OnTimerDST(msg);
    }
    msgBroadpostThreadMsg(MSG_TIME_OFFSET_CHANGED, 0, 0);
    NKPR_INFO("The TZ is %d, DST is %d\n", m_info->timeOffsetB.load(), m_info->timeOffsetA.load());
    NKPR_INFO("localtime change to %s\n", TimeText(GetLocalTime()).c_str());
}

// Time from the servers

int taskLocalTime::OnTimerSyncTime(msgObject&)
{
    // Without a link and an IPv4 or IPv6 address in use no server is asked, and the timer stays as
    // it is.
    if (!m_info->link || (m_info->ipv4State != ADDRESS_IN_USE && m_info->ipv6State != ADDRESS_IN_USE))
        return 1;
    const bool configuredFirst =
        etlGetRegistryInt(layoutTable::settingsFile, layoutTable::timeSection, "NtpCfgPriorDhcp", 0) != 0;
    // Row 0 puts the lease's server first, row 1 the two configured ones. Empty names fail at once
    // in QueryNtpServer, and the first success ends the round.
    const std::string* const servers[][3] = {{&m_strDHCPNTP, &m_server1, &m_server2},
                                             {&m_server1, &m_server2, &m_strDHCPNTP}};
    for (const std::string* server : servers[configuredFirst])
        if (QueryNtpServer(*server, m_port)) {
            // Moves from the short first interval to the configured one. A round without an answer
            // does not get here and leaves the timer unchanged.
            m_syncTimer.SetTimer(m_syncInterval, nullptr, this, &taskLocalTime::OnTimerSyncTime);
            return 1;
        }
    return 1;
}

int taskLocalTime::QueryNtpServer(const std::string& server, int port)
{
    if (server.empty())
        return 0;
    sockaddr_in ipv4{};
    sockaddr_in6 ipv6{};
    bool foundIPv4 = false, foundIPv6 = false;
    ResolveHostAddresses(server.c_str(), &ipv4.sin_addr, &foundIPv4, &ipv6.sin6_addr, &foundIPv6);
    if (!foundIPv4 && !foundIPv6) {
        NKPR_ERROR("Fail to getaddrinfo(%s)\n", server.c_str());
        return 0;
    }
    ipv4.sin_family = AF_INET;
    ipv6.sin6_family = AF_INET6;
    ipv4.sin_port = ipv6.sin6_port = htons(static_cast<uint16_t>(port));
    if (foundIPv6)
        NKPR_INFO("Get the ipv6 addr of ntp server!\n");
    // IPv4 is tried only if IPv6 was not found or gave no usable time, so one name can cost two
    // full waits.
    return (foundIPv6 && QueryAddress(server, reinterpret_cast<const sockaddr*>(&ipv6), sizeof ipv6)) ||
           (foundIPv4 && QueryAddress(server, reinterpret_cast<const sockaddr*>(&ipv4), sizeof ipv4));
}

// The request contains the clock's time minus the offsets of local time. The server only sends it back.
bool taskLocalTime::QueryAddress(const std::string& server, const sockaddr* address, socklen_t size)
{
    chSocket socket;
    // Connecting the datagram socket makes the system deliver only datagrams from this address and
    // port.
    if (!socket.CreateSocket(address->sa_family, SOCK_DGRAM, 0) || connect(socket, address, size) != 0)
        return false;
    timeval asked;
    gettimeofday(&asked, nullptr);
    const NtpPacket request = MakeNtpRequest({asked.tv_sec - m_info->timeOffsetB - m_info->timeOffsetA, asked.tv_usec});
    if (send(socket, request.data(), request.size(), 0) != static_cast<ssize_t>(request.size()))
        return false;
    const auto answer = ReceiveAnswer(socket, request);
    return answer && ApplyTime(server, asked, *answer);
}

bool taskLocalTime::ApplyTime(const std::string& server, const timeval& asked, const timeval& now)
{
    // In microseconds: asked at 100.9 s and answered with 101.8 s gives 1000000 + 800000 - 900000
    // = 900000, still within the limit. The way to the server counts as part of the difference.
    const long long difference = (now.tv_sec - asked.tv_sec) * 1000000LL + now.tv_usec - asked.tv_usec;
    const bool clockIsRight = std::llabs(difference) <= kSmallDifference;
    // Without the flag the work below is needed even for a clock that is right, since the offsets
    // have not been put in force for server time yet.
    if (clockIsRight && m_info->timeFlag)
        return true;
    const ClockLock lock;
    if (!clockIsRight && g_machine.setClock(&now) != 0) {
        NKPR_ERROR("the clock cannot be set\n");
        return false;
    }
    // Has to be set before UpdateOffsets: otherwise IsClockUtc would be false and
    // ApplyTimeZoneSetting would drop the offsets instead of storing them.
    m_info->timeFlag = 1;
    UpdateOffsets();
    msgBroadpostThreadMsg(MSG_SYSTEM_TIME_CHANGED, 0, 0);
    if (!clockIsRight)
        RememberSyncDate(server, now.tv_sec);
    return true;
}

// The phone starts with this date when it has been without power.
void taskLocalTime::RememberSyncDate(const std::string& server, time_t now)
{
    const std::string text = TimeText(now);
    const std::string stored(
        etlGetRegistryString(layoutTable::userFile, "PhoneSetting", "ntptime", "2013-01-01 01:01:01"));
    // Compares just the ten characters of the date, so that several corrections on one day write
    // the file once.
    if (stored.compare(0, 10, text, 0, 10) != 0)
        etlSetRegistryString(layoutTable::userFile, "PhoneSetting", "ntptime", text.c_str());
    NKPR_INFO("Reset time by %s at %s\n", server.c_str(), text.c_str());
}
