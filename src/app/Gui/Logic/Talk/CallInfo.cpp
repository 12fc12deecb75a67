#include "CallInfo.h"
#include <algorithm>
#include <cctype>
#include <cstdio>
#include <utility>
#include "Account.h"
#include "ActionUR.h"
#include "CallFunctions.h"
#include "CallLog.h"
#include "CommonAPI.h"
#include "Features.h"
#include "PhoneNumber.h"
#include "Sessions/SingleSession.h"
#include "TalklogicManager.h"
#include "configParser.h"
#include "contacts.h"
#include "keypanel.h"
#include "messageData.h"
#include "trace.h"

static bool IsReceivedPicture(const std::string& path) { return path.find("/tmp/SIPPic") != std::string::npos; }

CCallInfo::~CCallInfo() { SetReceivedPicture(""); }

void CCallInfo::SetReceivedPicture(const std::string& path)
{
    if (IsReceivedPicture(m_strRemotePhoto))
        remove(m_strRemotePhoto.c_str());
    m_strRemotePhoto = path;
}

// Callers' names come in quotes from some servers.
static std::string PlainText(const std::string& text)
{
    return CommonAPI_TrimString(CommonAPI_TrimString(text, "\"", TRIM_BOTH), "\t", TRIM_BOTH);
}

// Replaces a dialled password by stars. Returns the real number, "" if there was nothing to hide.
static std::string MaskPassword(SipUserInfo& party)
{
    const std::string shown = HidePSW(party.m_strNumber);
    if (shown == party.m_strNumber)
        return "";
    party.m_strDisplayName = HidePSW(party.m_strDisplayName);
    return std::exchange(party.m_strNumber, shown);
}

void CCallInfo::HidePassword() { m_strTransferTarget = MaskPassword(m_tRemoteInfo); }

bool CCallInfo::SetRemoteInfo(const sipua_user_info_t* info)
{
    if (!info)
        return false;
    SipUserInfo remote{PlainText(textOf(info->user)), PlainText(textOf(info->display)),
                       PlainText(textOf(info->server))};
    const std::string realNumber = m_eCallType == CALL_TYPE_OUT ? MaskPassword(remote) : "";
    SipUserInfo& known = m_tRemoteInfo;
    if (!known.m_strNumber.empty() && remote.m_strNumber.empty() && remote.m_strDisplayName.empty())
        return false;                           // some servers send only their own name
    app_log(MODULE_TALK, 6, "name[%s] [%s]\n", known.m_strNumber.c_str(), remote.m_strNumber.c_str());
    app_log(MODULE_TALK, 6, "server[%s] [%s]\n", known.m_strServer.c_str(), remote.m_strServer.c_str());
    app_log(MODULE_TALK, 6, "display[%s] [%s]\n", known.m_strDisplayName.c_str(), remote.m_strDisplayName.c_str());
    if (remote.m_strNumber == known.m_strNumber && remote.m_strServer == known.m_strServer &&
        (remote.m_strDisplayName == known.m_strDisplayName || remote.m_strDisplayName == m_signalledName))
        return false;
    if (!known.m_strNumber.empty() && remote.m_strNumber != known.m_strNumber) {
        SetReceivedPicture("");                 // it shows the former party
        m_strCallerImageURL.clear();
    }
    known = remote;
    m_signalledName = remote.m_strDisplayName;
    m_strTransferTarget = realNumber;
    SetContactInfo();
    return true;
}

void CCallInfo::SetOriginalRemoteInfo()
{
    if (m_tOriginalRemoteInfo.m_strNumber.empty())
        m_tOriginalRemoteInfo = m_tRemoteInfo;
}

std::string CCallInfo::GetNumberToCallAgain() const
{
    const std::string& shown = m_tRemoteInfo.m_strNumber;
    return !m_strCalled.empty() ? m_strCalled : m_strTransferTarget.empty() ? shown : m_strTransferTarget;
}

void CCallInfo::SetContactInfo()
{
    if (SetVideoPhoneContact())
        return;
    const std::string number = CTalklogicManager::WithoutOwnServer(m_tRemoteInfo.m_strNumber);
    std::string& shown = m_tRemoteInfo.m_strDisplayName;
    if (!IsReceivedPicture(m_strRemotePhoto))
        m_strRemotePhoto = Directory_GetContactImageByNumber(number.c_str(), shown.c_str());
    const bool incoming = m_eCallType == CALL_TYPE_IN;
    if (configParser_GetConfigInt("ContactDisplayFirst") == 0 && !shown.empty() && !incoming)
        return;

    std::string name = CTalklogicManager::GetNameFromContact(number);
    app_log(MODULE_TALK, 6, "[TALK] Get display name form Contacts : %s\n", name.c_str());
    if (name.empty() && shown.empty())
        name = dsskey_GetNameOfParty(number);
    if (!name.empty())
        shown = name;
    else if (m_pSession && (m_eCallType == CALL_TYPE_OUT ||
                            (incoming && configParser_GetConfigInt("LDAPCallInLookup") == 1)))
        m_pSession->Core().SearchFromLDAP(m_pSession);
}

bool CCallInfo::SetVideoPhoneContact()
{
    if (m_eCallType != CALL_TYPE_OUT && m_eCallType != CALL_TYPE_IN)
        return false;
    const DoorPhoneEntry* door = application_FindDoorPhoneByNumber(m_tRemoteInfo.m_strNumber.c_str());
    m_iDoorPhoneType = door ? 2 : 0;
    m_opensDoor = door && !door->openCode.empty();
    if (!door)
        return false;
    m_bDoorVideo = door->doorVideo;
    m_bLocalVideoOn = m_bLocalVideoOn && door->localVideo;
    if (!door->name.empty())
        m_tRemoteInfo.m_strDisplayName = door->name;
    m_strRemotePhoto = application_GetDoorPhonePhoto();
    return true;
}

void CCallInfo::SendActionURL(ACTION_URL_EVENT event, CBaseSession* session)
{
    if (!m_pSipAccount)
        return;
    if (session)
        SetCallDuration(session->GetTalkDurationSec());
    ActionUrlData data;
    data.activeUser = m_pSipAccount->GetUserName();
    data.activeHost = m_pSipAccount->GetServerName();
    data.activeUrl = data.local = "sip:" + data.activeUser + "@" + data.activeHost;
    data.displayLocal = m_pSipAccount->GetDisplayName();
    if (data.displayLocal.empty())
        data.displayLocal = data.activeUser;
    data.remote = "sip:" + m_tRemoteInfo.m_strNumber + "@" + m_tRemoteInfo.m_strServer;
    data.displayRemote = m_tRemoteInfo.m_strDisplayName;
    data.callId = std::to_string(m_iCallID);
    data.duration = std::to_string(m_iCallDuration);
    data.callDirection = m_eCallType == CALL_TYPE_OUT ? "out" : "in";
    data.remoteNumber = m_tRemoteInfo.m_strNumber;
    ActionUR_SendUrlAndData(event, data);
}

// Compares the last digits: servers may report the callee without server, without the digit for an outside line, or
// with a country code.
static bool IsSameCallee(const std::string& a, const std::string& b)
{
    constexpr size_t kAtLeast = 3, kEnough = 7;                 // digits at the end
    const std::string userA = DialledNumber(a.substr(0, a.find('@'))), userB = DialledNumber(b.substr(0, b.find('@')));
    const auto isSameDigit = [](char x, char y) { return x == y && isdigit(x); };
    const auto end = std::mismatch(userA.rbegin(), userA.rend(), userB.rbegin(), userB.rend(), isSameDigit).first;
    const size_t same = end - userA.rbegin(), shorter = std::min(userA.size() - (userA[0] == '+'),
                                                                 userB.size() - (userB[0] == '+'));
    return userA == userB || same >= std::max(kAtLeast, std::min(shorter, kEnough));
}

// The party for the call log: the last one that the user has talked to. But redial must reach the dialled party again,
// not the one to whom the call was forwarded, nor "anonymous", as servers call a party that hides its number.
static const SipUserInfo& LoggedParty(const CCallInfo& info)
{
    const SipUserInfo &first = info.m_tOriginalRemoteInfo, &last = info.m_tRemoteInfo;
    const bool isAnother = info.m_isForwarded || IsWithheld(last.m_strNumber);
    const bool isNamedFirst = last.m_strDisplayName.empty() && last.m_strNumber == first.m_strNumber;
    const bool keepsFirst = !first.m_strNumber.empty() && info.m_eCallOutType != CALLOUT_PICKUP &&
                            ((info.m_eCallType == CALL_TYPE_OUT && isAnother) || isNamedFirst);
    return keepsFirst ? first : last;
}

// A call that was picked up is logged as an incoming one.
static CALL_TYPE LoggedType(const CCallInfo& info)
{
    const std::string& number = info.m_tRemoteInfo.m_strNumber;
    const bool answered = info.m_eCallOutType == CALLOUT_PICKUP && info.m_eCallType == CALL_TYPE_OUT &&
                          !number.empty() && number != info.m_tOriginalRemoteInfo.m_strNumber;
    return answered ? CALL_TYPE_IN : info.m_eCallType;
}

CallLogAddItemData CCallInfo::GetLogEntry() const
{
    const CAccount& account = m_pChosenAccount ? *m_pChosenAccount : *m_pSipAccount;
    const SipUserInfo& remote = LoggedParty(*this);
    CallLogAddItemData log;
    log.type = LoggedType(*this);
    log.startTime = m_tStartTime;
    log.duration = m_iCallDuration;
    log.localUser = account.GetUserName();
    log.localServer = account.GetServerName();
    log.remoteName = remote.m_strDisplayName;
    log.remoteNumber = remote.m_strNumber;
    log.remoteServer = remote.m_strServer;
    const std::string& first = m_tOriginalRemoteInfo.m_strNumber;
    if (log.type == CALL_TYPE_OUT && (first.empty() || IsSameCallee(remote.m_strNumber, first))) {
        const std::string& called = first.empty() ? remote.m_strNumber : first;
        log.remoteNumber = m_strDialled.empty() ? called : HidePSW(m_strDialled);       // redial applies the dial plan
    }
    if (log.type == CALL_TYPE_FORWARDED)
        log.accountServer = m_pSipAccount->GetServerName();
    log.isNews = !m_bForwardedByUser;
    return log;
}

void CCallInfo::SetLocalHold(bool hold)
{
    if (hold && !m_bLocalHold)
        m_heldSince = etlGetTickCount();
    m_bLocalHold = hold;
}

void CCallInfo::SendHoldMsg(bool hold)
{
    if (m_pSipAccount)
        m_pSipAccount->SetHold(m_iCallID, hold);
}

int CCallInfo::GetAccountID() const { return m_pSipAccount ? m_pSipAccount->GetAccountId() : -1; }

CAccount* CCallInfo::GetDialLine() const
{
    const bool hasNone = m_pSipAccount && m_pSipAccount->IsDirectIPAccount();
    return hasNone ? LineFor({}, m_pChosenAccount) : m_pSipAccount;
}

int CCallInfo::GetDialLineId() const
{
    const CAccount* const line = GetDialLine();
    return line ? line->GetAccountId() : -1;
}

void CCallInfo::ForwardTo(const std::string& target) const
{
    const CAccount* const line = GetDialLine();
    const std::string server = line && line != m_pSipAccount ? line->GetServerName() : "";
    const bool isComplete = target.find('@') != std::string::npos;
    m_pSipAccount->RequestForward(m_iCallID, isComplete ? target : FormatSIPNumber(target, server));
}

BLA_TYPE CCallInfo::GetBLAType() const { return m_pSipAccount ? m_pSipAccount->GetBLAType() : BLA_NONE; }

CONF_TYPE CCallInfo::GetConfType() const { return m_pSipAccount ? m_pSipAccount->GetConfType() : CONF_ON_PHONE; }

bool CCallInfo::IsTLSEncrypt() const { return m_pSipAccount && m_pSipAccount->IsTLSEncrypt(); }

std::string CCallInfo::GetAccountRing() const { return m_pSipAccount ? m_pSipAccount->GetRingFile() : std::string(); }

std::string CCallInfo::GetContactRing() const
{
    return Directory_GetContactRingByNumber(m_tRemoteInfo.m_strNumber.c_str());
}

bool CCallInfo::IsHDTalking() const
{
    const std::string codec = textOf(m_tVPMParam.audioEncCodec);
    return codec == "g722" || codec == "G722";
}

void CCallInfo::SetCallDuration(int seconds)
{
    if (seconds != 0)
        m_iCallDuration = seconds;
}

void CCallInfo::SetMedia(const VOICE_PARAM& media)
{
    m_tVPMParam = media;
    m_bMediaPending = false;
}

// While the far end holds the call, the phone only receives. Afterwards it also sends, even if both sides had held it.
void CCallInfo::SetRemoteHold(bool held, const VOICE_PARAM* media)
{
    constexpr int32_t kBothWays = 0, kReceiveOnly = 2;
    m_bRemoteHold = held;
    if (media)
        SetMedia(*media);
    else
        m_tVPMParam.audioDirection = held ? kReceiveOnly : kBothWays;
}

void CCallInfo::SetVPMParam()
{
    constexpr int32_t kReceiveOnly = 2;
    const DoorPhoneEntry* door =
        m_iDoorPhoneType == 2 ? application_FindDoorPhoneByNumber(m_tRemoteInfo.m_strNumber.c_str()) : nullptr;
    if (door && !door->feature716)
        m_tVPMParam.audioDirection = kReceiveOnly;
    if (door && !door->localVideo)
        m_tVPMParam.videoDirection = kReceiveOnly;
    SetVideoPositionToVPMParam();
}

void CCallInfo::SetVideoPositionToVPMParam()
{
    const auto place = [](int32_t (&to)[4], const chRect& rect) {
        to[0] = rect.left;
        to[1] = rect.top;
        to[2] = rect.right - rect.left;
        to[3] = rect.bottom - rect.top;
    };
    place(m_tVPMParam.remoteRect, m_rcRemoteVideo);
    place(m_tVPMParam.localRect, m_rcLocalVideo);
}
