// netServerObject: detects hosts that use the phone's own addresses.
#include <cerrno>
#include <cstdio>
#include <cstring>
#include "Addresses/DiscoveryReply.h"
#include "Addresses/Icmpv6.h"
#include "Devices/DeviceFamily.h"
#include "etlBase.h"
#include "messages.h"
#include "netServerObject.h"
#include "netkeeperLog.h"

namespace {

constexpr int kConflictInterval = 2000, kAnswerTime = 500;      // ms

ether_arp ClaimFrame(uint32_t address, const uint8_t* mac, int mode)
{
    ether_arp frame{};
    frame.arp_hrd = htons(ARPHRD_ETHER);
    frame.arp_pro = htons(ETH_P_IP);
    frame.arp_hln = sizeof frame.arp_sha;
    frame.arp_pln = sizeof frame.arp_spa;
    frame.arp_op = htons(mode == netServerObject::PROBE_REPLY ? ARPOP_REPLY : ARPOP_REQUEST);
    memcpy(frame.arp_sha, mac, sizeof frame.arp_sha);
    if (mode != netServerObject::PROBE_ASK)
        memcpy(frame.arp_spa, &address, sizeof address);
    if (mode != netServerObject::PROBE_REPLY)
        memcpy(frame.arp_tpa, &address, sizeof address);
    return frame;
}

// Retries while the interface is still coming up.
void SendWhenReady(int socket, const std::string& interfaceName, const ether_arp& frame, int milliseconds)
{
    const unsigned start = etlGetTickCount();
    while (const int error = SendArpFrame(socket, interfaceName, kEveryone, &frame, sizeof frame)) {
        NKPR_ERROR("send arp fail:%s\n", strerror(error));
        if (error != ENETDOWN || etlGetTickCount() - start >= static_cast<unsigned>(milliseconds))
            return;
        etlSleep(100);
    }
}

int Tell(uint32_t id, uintptr_t wParam, intptr_t lParam, const std::string& mac)
{
    return msgBroadpostThreadMsgEx(id, wParam, lParam, static_cast<int>(mac.size()) + 1, mac.c_str());
}

}

std::string netServerObject::ProbeIPConflict(uint32_t address, int milliseconds, int mode)
{
    const std::string interfaceName = GetWANInterfaceName();
    const uint8_t* ownMac = OpenNetworkInfo()->mac;
    CArpLink link;      // m_arp only receives frames about the phone's own address
    if (!link.Open() || !link.Bind(interfaceName)) {
        perror("bind fail:");
        return "";
    }
    SendWhenReady(link.Socket(), interfaceName, ClaimFrame(address, ownMac, mode), milliseconds);
    if (mode != PROBE_ASK)
        return "";

    const unsigned start = etlGetTickCount();
    for (int left = milliseconds; left > 0; left = milliseconds - static_cast<int>(etlGetTickCount() - start)) {
        std::optional<ArpFrame> frame;
        if (link.Receive(frame, left) < 0) {
            perror("receive arp fail:");
            return "";
        }
        if (frame && frame->IsReply() && frame->IsClaimOf(address, ownMac))
            return FormatMAC(frame->arp.arp_sha);
    }
    return "";
}

std::string netServerObject::WatchARP(uint32_t address, int milliseconds)
{
    std::optional<ArpFrame> frame;
    m_arp.Receive(frame, milliseconds);
    if (!frame)
        return "";
    if (frame->IsClaimOf(address, OpenNetworkInfo()->mac)) {
        ProbeIPConflict(address, 10, PROBE_REPLY);
        ProbeIPConflict(address, 10, PROBE_ANNOUNCE);
        return FormatMAC(frame->arp.arp_sha);
    }
    if (frame->isDiscovery) {
        NKPR_INFO("Send replay to  discover server \n");
        MacAddress asker;
        memcpy(asker.data(), frame->arp.arp_sha, asker.size());
        SendDiscoveryReply(m_arp.Socket(), kDiscoveryAnswer, GetWANInterfaceName(), address, asker, address, asker);
    }
    return "";
}

int netServerObject::OnConflictTimer(msgObject&)
{
    if (IsIPv4Watched())
        CheckIPv4Conflict();
    if (m_info->link && m_info->ipv6State == ADDRESS_IN_USE)
        CheckIPv6Conflict();
    return 1;
}

bool netServerObject::IsIPv4Watched() const
{
    return m_info->link && m_info->wanType != WAN_PPPOE && m_info->ipv4State == ADDRESS_IN_USE;
}

// Drops frames that nothing checks: otherwise the watch would report them again at once.
void netServerObject::OnArpFrame()
{
    if (IsIPv4Watched())
        CheckIPv4Conflict();
    else
        m_arp.DropWaiting();
}

void netServerObject::CheckIPv4Conflict()
{
    const uint32_t address = m_info->ipv4Address;
    if (m_info->ipv4Conflict)
        EndIPv4Conflict(address);
    else if (const std::string mac = WatchARP(address, 0); !mac.empty())
        BeginIPv4Conflict(address, mac);
}

void netServerObject::BeginIPv4Conflict(uint32_t address, const std::string& mac)
{
    m_info->ipv4Conflict = 1;
    NKPR_WARNING("IP conflicted by %s\n", mac.c_str());
    if (deviceFamily == 0)
        Tell(BROAD_MSG_IP_STATE, address, 2, mac);
    Tell(MSG_IP_CONFLICT, 1, 1, mac);
    WatchForConflicts();
}

void netServerObject::EndIPv4Conflict(uint32_t address)
{
    if (m_info->ipMode != IP_MODE_V6 && IsStillTaken(address))
        return;
    NKPR_NOTICE("IP conflicted stoped !\n");
    m_info->ipv4Conflict = 0;
    if (deviceFamily == 0)
        msgBroadpostThreadMsg(BROAD_MSG_IP_STATE, address, 0);
    BroadcastConflictEnd();
}

// A host that sends nothing may still have the address, so it is asked.
bool netServerObject::IsStillTaken(uint32_t address)
{
    const bool isHeard = !WatchARP(address, 0).empty();
    m_arp.DropWaiting();      // else old frames would count after the host has gone
    return isHeard || !ProbeIPConflict(address, kAnswerTime, PROBE_ASK).empty();
}

void netServerObject::CheckIPv6Conflict()
{
    if (!m_info->ipv6Conflict)
        return;
    const std::string address = IPv6Text(m_info->ipv6Address);
    if (m_info->ipMode != IP_MODE_V4 && IsIPv6AddressDuplicated(address.c_str(), GetWANInterfaceName()))
        return;
    NKPR_NOTICE("IP conflicted stoped !\n");
    m_info->ipv6Conflict = 0;
    BroadcastConflictEnd();
}

void netServerObject::BroadcastConflictEnd()
{
    msgBroadpostThreadMsg(MSG_IP_CONFLICT, 0, 0);
    WatchForConflicts();
}

// Without a conflict, frames of other hosts with the phone's address are checked as they arrive. During a conflict a
// timer checks whether the other host still has it.
void netServerObject::WatchForConflicts()
{
    m_arp.ListenFor(m_info->ipv4Address);
    if (m_info->ipv4Conflict)
        m_arpWatch.End();
    else
        m_arpWatch.Begin(m_arp.Socket(), [this] { OnArpFrame(); });
    if (m_info->ipv4Conflict || m_info->ipv6Conflict)
        m_conflictTimer.SetTimer(kConflictInterval, nullptr, this, &netServerObject::OnConflictTimer);
    else
        m_conflictTimer.KillTimer();
}

int netServerObject::OnCheckIPUsed(msgObject& msg)
{
    NKPR_INFO("netServerObject::OnCheckIPUsed\n");
    const int answerTime = static_cast<int>(msg.lParam);
    msg.ReplyMessage(
        !ProbeIPConflict(static_cast<uint32_t>(msg.wParam), answerTime ? answerTime : kAnswerTime, PROBE_ASK).empty());
    return 1;
}
