#include "BeTransferredSession.h"
#include <utility>
#include "CallInfo.h"
#include "DssKeyBindSession.h"
#include "DsskeyBindManager.h"
#include "Routines/BaseRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"

// Which of the two calls is shown and heard

void CBeTransferredSession::ChangeCurrentSession(bool talk)
{
    if (m_currentTalk == talk)
        return;
    m_currentTalk = talk;
    if (IsFocusedSession()) {
        if (m_talkSession && m_ringbackSession) {
            m_talkSession->OnFocusEvent(talk);
            m_ringbackSession->OnFocusEvent(!talk);
        }
    } else if (!GetHostSession() && IsInTalking()) {
        Core().Sessions().SetFocusSession(this);
    }
}

bool CBeTransferredSession::IsHeard(const CSingleSession* call) const
{
    const bool speaks =
        m_ringbackSession && (m_ringbackSession->IsTalkSession() || m_ringbackSession->GetCallInfo()->m_bEarlyMedia);
    return call == (speaks ? GetCurrentSession() : m_talkSession);
}

void CBeTransferredSession::OnFocusEvent(bool focused)
{
    if (CSingleSession* call = GetCurrentSession())
        call->OnFocusEvent(focused);
}

CCallInfo* CBeTransferredSession::GetCallInfoAsSub()
{
    const CSingleSession* call = GetCurrentSession();
    return call ? call->GetCallInfo() : nullptr;
}

bool CBeTransferredSession::IsInTalking()
{
    return m_currentTalk && m_talkSession && m_talkSession->IsInTalking();
}

bool CBeTransferredSession::IsInHeld()
{
    const CCallInfo* info = GetCallInfoAsSub();
    return info && info->m_bRemoteHold;
}

TalkScreenRecord CBeTransferredSession::GetDataToUI()
{
    const CCallInfo* info = GetCallInfoAsSub();
    m_tTalkingData.m_eTranStatus = TRAN_BY_FAR_END;
    m_tTalkingData.m_bAllowTran = m_tTalkingData.m_bAllowConf = false;
    m_tTalkingData.m_pCallInfo = info;
    m_tTalkingData.m_bEncrypted = info && info->IsSRTPEncrypt();
    return &m_tTalkingData;
}

// Events

CBaseSession* CBeTransferredSession::GetSessionByCallID(int callId)
{
    for (CSingleSession* call : {m_talkSession, m_ringbackSession})
        if (call && call->GetSessionByCallID(callId))
            return call;
    return nullptr;
}

static bool BringsVoice(const msgObject& msg)
{
    return msg.id == PHONE_MSG_CALL_ESTABLISHED || msg.id == PHONE_MSG_CALL_SESSION_PROGRESS ||
           (msg.id == PHONE_MSG_CALL_RINGBACK && msg.lParam == 1);
}

bool CBeTransferredSession::OnSIPMsg(msgObject& msg)
{
    CBaseSession* call = GetSessionByCallID(static_cast<int>(msg.wParam));
    if (!call)
        return false;
    if (call == m_ringbackSession) {
        if (BringsVoice(msg))
            ChangeCurrentSession(false);
        return call->OnSIPMsg(msg);
    }
    const bool hold = msg.id == PHONE_MSG_CALL_REMOTE_HOLD;
    if (!call->OnSIPMsg(msg))
        return false;
    if (hold)
        ChangeCurrentSession(!call->IsInHeld());
    return true;
}

bool CBeTransferredSession::OnActionEvent(const DataUI2Logic& action)
{
    const auto toTalk = [&] { return !m_talkSession || m_talkSession->OnActionEvent(action); };
    switch (action.eAction) {
        case TALK_ACTION_NEWCALL:
        case TALK_ACTION_RESIZE_VIDEO:
        case TALK_ACTION_DOOR_VIDEO:
        case TALK_ACTION_MOBOTIX_CTRL:
        case TALK_ACTION_OPEN_DOOR:
            return toTalk();
        case TALK_ACTION_LOCAL_VIDEO_OFF:
        case TALK_ACTION_LOCAL_VIDEO_ON: {
            if (!m_currentTalk)
                return true;
            const bool used = toTalk();
            if (m_talkSession && m_ringbackSession)             // the new call keeps this setting
                m_ringbackSession->GetCallInfo()->m_bLocalVideoOn = m_talkSession->GetCallInfo()->m_bLocalVideoOn;
            return used;
        }
        default:
            return CCallGroup::OnActionEvent(action);
    }
}

bool CBeTransferredSession::HoldSession(bool hold, bool)
{
    if (!hold)
        Core().Sessions().HoldAllSession(this);
    if (m_talkSession)
        m_talkSession->HoldSession(hold, true);
    if (m_ringbackSession && m_ringbackSession->IsTalkSession()) {    // answered, and the old call has not ended yet
        m_ringbackSession->HoldSession(hold, true);
    } else if (m_ringbackSession) {
        CCallInfo* const info = m_ringbackSession->GetCallInfo();
        info->SetLocalHold(hold);
        info->m_eTalkState = hold ? TS_HOLD : TS_TALK;
        if (hold)                               // ends the target's early media
            m_ringbackSession->GetRoutine()->StopTalk();
        if (!m_currentTalk && IsFocusedSession())
            m_ringbackSession->OnFocusEvent(!hold);
    }
    if (!hold)
        Core().Sessions().ShowActiveCall(this);
    Core().Keys().ProcessAfterBind(this);
    return true;
}

// Keys

bool CBeTransferredSession::ProcessFuncKey(int key, const std::string& softkey, bool& passOn)
{
    CSingleSession* call = GetCurrentSession();
    return call && call->ProcessFuncKey(key, softkey, passOn);
}

bool CBeTransferredSession::ProcessNoBindDsskey(CDssKey* key)
{
    if (key->GetDsskeyType() == DSSKEY_PREFIX)
        return Core().EnterDialUI(key->GetValue(), -1, CALLOUT_NORMAL);
    return Core().StartByDsskey(key);
}

bool CBeTransferredSession::ProcessFocusSessionInDsskey(CDssKeyBindSession* key)
{
    return UseOwnKey(*key, GetCallInfoAsSub()->GetAccountID());
}

// Only for the old call

bool CBeTransferredSession::FarMute(int callId, bool mute)
{
    return m_currentTalk && m_talkSession && m_talkSession->FarMute(callId, mute);
}

bool CBeTransferredSession::SetRecord(int keyIndex, DssKey_Type type)
{
    return keyIndex >= 0 && m_talkSession && m_talkSession->SetRecord(keyIndex, type);
}

bool CBeTransferredSession::ProcessURLRecord(int callId, bool succeeded, const std::string& text)
{
    return m_talkSession && m_talkSession->ProcessURLRecord(callId, succeeded, text);
}

bool CBeTransferredSession::ControlSessionVideo(bool mute)
{
    return m_talkSession && m_talkSession->ControlSessionVideo(mute);
}

void CBeTransferredSession::ResetRecordStatus()
{
    if (m_talkSession)
        m_talkSession->ResetRecordStatus();
}

void CBeTransferredSession::ReStartTalk()
{
    if (m_currentTalk && m_talkSession)
        m_talkSession->ReStartTalk();
}

// The end

void CBeTransferredSession::ExitSession(bool, bool closeChannel)
{
    CBaseSession* const conference = GetHostSession();      // a call that remains takes the pair's place there
    SetHostSession(nullptr);
    CSingleSession* remaining = nullptr;
    for (CSingleSession* call : {m_talkSession, m_ringbackSession})
        if (call) {
            call->SetHostSession(conference);
            remaining = call;
        }
    Core().Sessions().DeleteSession(this, closeChannel);
    if (conference && remaining)
        conference->OnSubSessionChanged(remaining);
}

void CBeTransferredSession::ExitSessionAndSub()
{
    ResetRecordStatus();
    for (CSingleSession** call : {&m_talkSession, &m_ringbackSession})
        if (CSingleSession* ended = std::exchange(*call, nullptr)) {
            ended->SetHostSession(nullptr);
            ended->HangUp();
        }
    Close();
}

void CBeTransferredSession::OnSubSessionExit(CBaseSession* part)
{
    if (!part || (part != m_talkSession && part != m_ringbackSession))
        return;
    CSingleSession* remaining = m_talkSession;
    if (part == m_talkSession) {
        remaining = m_ringbackSession;
        for (const SPONSOR_TYPE type : {SPONSOR_TRAN, SPONSOR_CONF}) {
            m_talkSession->FwdSponsorOrFollow(type, remaining);
            m_talkSession->SetSponsorSession(type, nullptr);    // otherwise its end would resume the sponsor
        }
        m_talkSession = nullptr;
    } else {
        m_ringbackSession = nullptr;
    }
    Core().Keys().ModifySession(this, remaining);
    SetFocusedAfterExit(remaining);
}

void CBeTransferredSession::SetFocusedAfterExit(CSingleSession* remaining)
{
    // Before Close, since a call without a host would pass the focus event back to this pair.
    if (remaining && !GetHostSession() && IsFocusedSession())
        Core().Sessions().SetFocusSession(remaining);
    Close();
}
