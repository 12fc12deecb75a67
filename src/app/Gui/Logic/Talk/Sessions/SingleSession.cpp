#include "SingleSession.h"
#include "ActionUR.h"
#include "BeTransferredSession.h"
#include "CallInfo.h"
#include "DssKeyBindSession.h"
#include "DsskeyBindManager.h"
#include "LocalConfSession.h"
#include "Manager/Muting.h"
#include "Routines/ConnectingRoutine.h"
#include "Routines/RingingRoutine.h"
#include "Routines/TalkRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "configParser.h"
#include "trace.h"

CSingleSession::CSingleSession(CTalklogicManager& core)
    : CBaseSession(core), m_callInfo(std::make_unique<CCallInfo>())
{
}

CSingleSession::~CSingleSession() = default;

void CSingleSession::ReleaseResources()
{
    Core().Muting().Update(this);
    if (m_routine) {
        m_routine->BeforeRoutineDestroy();
        m_routine->DestroyCallInfo();
    }
    CBaseSession::ReleaseResources();
}

bool CSingleSession::EnterRoutine(ROUTINE_STATE state, const RoutineData& data, bool bindKey)
{
    CBaseRoutine* const next = GetRoutineByState(state);
    if (!next) {
        etlErrorMessage(false, __FILE__, __LINE__, "a state without routine");
        return false;
    }
    CBaseRoutine* const former = m_routine.release();
    if (former) {
        former->BeforeRoutineDestroy();
        former->Delete();
    } else if (bindKey) {
        Core().Keys().AddBinder(this, m_callInfo->m_pSipAccount);
    }

    m_routine.reset(next);
    m_dlgName = GetDlgNameByRoutineState(state);
    next->SetSession(this);
    next->SetCallInfo(GetCallInfo());
    SetTalking(IsTalkSession());
    app_log(MODULE_TALK, 6, "[TALK] session %d enters [%s]\n", GetSessionID(), GetRoutineName(state));
    next->AfterRoutineCreate(data);             // may have moved on to another state

    CTalklogicManager& core = Core();
    core.Keys().ProcessAfterBind(this);
    if (former)
        OnFocusEvent(m_focused);
    core.Sessions().SendSessionStatusChangeURL(GetCallInfo());
    core.SetLight();
    return true;
}

bool CSingleSession::BeHaveThisCallID(int callId) const { return m_routine && m_routine->BeHaveThisCallID(callId); }

CBaseSession* CSingleSession::GetSessionByCallID(int callId) { return BeHaveThisCallID(callId) ? this : nullptr; }

// Sponsors

CSingleSession* CSingleSession::GetFollowSession(SPONSOR_TYPE type)
{
    return Core().Sessions().FindCall([=](CSingleSession* c) { return c->GetSponsorSession(type) == this; });
}

void CSingleSession::SetFollowSession(SPONSOR_TYPE type, CSingleSession* follower)
{
    if (follower)
        follower->SetSponsorSession(type, this);
}

void CSingleSession::FwdSponsorOrFollow(SPONSOR_TYPE type, CSingleSession* other)
{
    if (!other)
        return;
    other->SetSponsorSession(type, GetSponsorSession(type));
    SetSponsorSession(type, other);
}

void CSingleSession::CancelSponsor()
{
    for (const SPONSOR_TYPE type : {SPONSOR_TRAN, SPONSOR_CONF})
        while (CSingleSession* follower = GetFollowSession(type)) {
            follower->SetSponsorSession(type, nullptr);
            follower->RefreshSession();
        }
}

bool CSingleSession::InTransfer() { return GetSponsorSession(SPONSOR_TRAN) || GetFollowSession(SPONSOR_TRAN); }

bool CSingleSession::InPreConf() { return GetSponsorSession(SPONSOR_CONF) || GetFollowSession(SPONSOR_CONF); }

void CSingleSession::TranCurrentSession()
{
    CSingleSession* sponsor = GetSponsorSession(SPONSOR_TRAN);
    CSingleSession* target = this;
    if (!sponsor) {
        sponsor = this;
        target = GetFollowSession(SPONSOR_TRAN);
    }
    auto* talk = routineOf<CTalkRoutine>(sponsor);
    if (!target || !talk)
        return;
    if (target->m_routine->GetRoutineState() == ROUTINE_TALKING)
        talk->AttendedTransfer(target);
    else
        talk->SemiAttendedTransfer(target);
}

void CSingleSession::TranByHangingUp()
{
    CSingleSession* const sponsor = GetSponsorSession(SPONSOR_TRAN);
    auto* const talk = routineOf<CTalkRoutine>(sponsor ? sponsor : this);
    TranCurrentSession();
    if (talk)
        talk->HidePendingTransfer();
}

// State

SESSION_STATE CSingleSession::GetSessionState()
{
    return m_routine ? m_routine->GetHostSessionState() : CBaseSession::GetSessionState();
}

bool CSingleSession::IsTalkSession() { return routineOf<CTalkRoutine>(this) != nullptr; }

bool CSingleSession::IsInTalking() { return IsTalkSession() && NeedsVoice(); }

// An answered call needs audio unless it is on hold. Before the answer, and while the far end holds the call, its audio
// stays as the routine has set it.
bool CSingleSession::NeedsVoice() const
{
    const CCallInfo& info = *GetCallInfo();
    const auto* pair = dynamic_cast<CBeTransferredSession*>(GetHostSession());
    if (pair ? !pair->IsHeard(this) : IsHide() && !GetHostSession())
        return false;
    if (info.m_bLocalHold)
        return info.m_bEngineHold;
    return routineOf<CTalkRoutine>(this) && !info.m_bRemoteHold ? info.HasMedia() : info.m_bTalkStarted;
}

bool CSingleSession::IsInHold() { return GetCallInfo()->m_bLocalHold; }

bool CSingleSession::IsInHeld() { return GetCallInfo()->m_bRemoteHold; }

bool CSingleSession::IsEmergencyCall() const
{
    const bool goesOut = routineOf<CConnectingRoutine>(this) || routineOf<CTalkRoutine>(this);
    return goesOut && !GetCallInfo()->m_emergencyNumber.empty();
}

bool CSingleSession::IsWithEmergencyCentre() const
{
    return IsEmergencyCall() && GetCallInfo()->m_eCallType == CALL_TYPE_OUT && !GetCallInfo()->m_isReplaced;
}

bool CSingleSession::InLocalConf() const { return dynamic_cast<CLocalConfSession*>(GetHostSession()) != nullptr; }

bool CSingleSession::IsFirstSubInConf()
{
    const auto* conference = dynamic_cast<CLocalConfSession*>(GetHostSession());
    return conference && conference->GetFirstSub() == this;
}

bool CSingleSession::BeMulticastPage() const { return GetCallInfo()->m_eCallType == CALL_TYPE_PAGE; }

bool CSingleSession::BePageOut() const { return BeMulticastPage() && GetMulticastPriority() == 0; }

int CSingleSession::GetMulticastPriority() const { return GetCallInfo()->m_iCallID; }

bool CSingleSession::CanBeSetAsNoFocused()
{
    return m_routine && (m_routine->CanBeSetAsNoFocused() || IsEmergencyCall());
}

bool CSingleSession::BeAllowTransferTo() { return m_routine && m_routine->BeAllowTransferTo(); }

bool CSingleSession::IsAllowAddToConf()
{
    auto* talk = routineOf<CTalkRoutine>(this);
    return talk && talk->IsAllowAddToConf();
}

bool CSingleSession::IsAllowPlayRingTone() { return IsRingingSession() || IsTalkSession(); }

TalkScreenRecord CSingleSession::GetDataToUI() { return m_routine ? m_routine->GetDataToUI() : nullptr; }

// Events: the routine decides.

void CSingleSession::OnFocusEvent(bool focused)
{
    m_focused = focused;
    if (m_routine)
        m_routine->OnFocusEvent(focused);

    // This call may have changed the voice channel, so the call in focus sets it up again.
    CBaseSession* inFocus = Core().Sessions().GetFocusedSession();
    if (!GetHostSession() && inFocus && inFocus != this)
        inFocus->OnFocusEvent(true);
}

void CSingleSession::RefreshSession()
{
    if (m_routine)
        m_routine->RefreshRoutine();
}

bool CSingleSession::OnActionEvent(const DataUI2Logic& action)
{
    return m_routine && m_routine->OnActionEvent(action);
}

bool CSingleSession::OnTimer(uintptr_t timerId)
{
    return m_routine && m_routine->OnTimer(timerId);
}

bool CSingleSession::OnSIPMsg(msgObject& msg) { return m_routine && m_routine->OnSIPMsg(msg); }

bool CSingleSession::ProcessChannelKey(int key)
{
    return m_routine && m_routine->ProcessChannelKey(key);
}

bool CSingleSession::ProcessFuncKey(int key, const std::string& softkey, bool& passOn)
{
    return m_routine && m_routine->ProcessFuncKey(key, softkey, passOn);
}

bool CSingleSession::ProcessNoBindDsskey(CDssKey* key)
{
    return m_routine && IsAllowToSetAsFocused() && m_routine->ProcessNoBindDsskey(key);
}

// People in panic press repeatedly, so an emergency call cannot be ended or held by its own key. The exception is the
// line key, once the call is answered and may be one to a colleague.
bool CSingleSession::IsProtectedFrom(const CDssKeyBindSession& key)
{
    const bool isLineKey = key.GetDsskeyType() == DSSKEY_LINE;
    return IsEmergencyCall() && !(isLineKey && IsTalkSession() && GetCallInfo()->m_colleaguesLine != -1);
}

bool CSingleSession::ProcessFocusSessionInDsskey(CDssKeyBindSession* key)
{
    if (IsProtectedFrom(*key)) {
        HoldSession(false);
        return true;
    }
    return m_routine && IsAllowToSetAsFocused() && m_routine->ProcessFocusSessionInDsskey(key);
}

bool CSingleSession::ProcessUnFocusSessionInDsskey(CDssKeyBindSession* key)
{
    return m_routine && IsAllowToSetAsFocused() && m_routine->ProcessUnFocusSessionInDsskey(key);
}

bool CSingleSession::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    return m_routine && m_routine->ProcessBeforeCallOut(number, account);
}

bool CSingleSession::DialByCurrentSession(const DialTarget& party)
{
    return m_routine && m_routine->DialByCurrentRoutine(party);
}

// Calls

void CSingleSession::ExitSession(bool endCall, bool closeChannel)
{
    ResetRecordStatus();
    if (m_routine) {
        m_routine->BeforeExit();
        if (endCall && !GetCallInfo()->m_bLost)
            m_routine->EndCall();
        if (endCall || m_routine->GetRoutineState() == ROUTINE_FINISHED)
            GetCallInfo()->SendActionURL(AU_TERMINATED, this);
    }

    CancelSponsor();
    Core().Sessions().DeleteSession(this, closeChannel);
    if (configParser_GetConfigInt("ResumeAfterTran"))
        for (CSingleSession* sponsor : m_sponsors)              // unless it has ended, too, or another call is active
            if (Core().Sessions().Has(sponsor) && !Core().Sessions().GetActiveSession())
                sponsor->ResumeByItself();
}

bool CSingleSession::HoldSession(bool hold, bool fromHost)
{
    auto* talk = routineOf<CTalkRoutine>(this);
    return talk && talk->HoldRoutine(hold, HT_NORMAL, fromHost);
}

bool CSingleSession::FarMute(int, bool mute)
{
    CCallInfo* info = GetCallInfo();
    if (info->m_bFarMute == mute)
        return false;
    info->m_bFarMute = mute;
    if (info->m_bTalkStarted)
        voice_SetFarMute(info->m_iCallID, &info->m_tVPMParam, mute);
    return true;
}

bool CSingleSession::SetRecord(int keyIndex, DssKey_Type type)
{
    auto* talk = routineOf<CTalkRoutine>(this);
    if (!talk)
        return false;
    talk->SetRecord(keyIndex, type);
    Core().UpdateWnd(UPDATE_ALL);
    return true;
}

bool CSingleSession::ProcessURLRecord(int, bool succeeded, const std::string& text)
{
    auto* talk = routineOf<CTalkRoutine>(this);
    return talk && talk->ProcessURLRecord(succeeded, text);
}

void CSingleSession::ResetRecordStatus()
{
    auto* talk = routineOf<CTalkRoutine>(this);
    if (talk && (IsThisOrTopestHostSesssionFocused() || !Core().Sessions().GetFocusedSession()))
        talk->UpdateRecordStatus(false);
}

void CSingleSession::ReStartTalk()
{
    CCallInfo* const info = GetCallInfo();
    info->m_bTalkStarted = info->m_bEngineHold = false;
    if (!info->m_bLocalHold)                    // else the audio starts when the call is resumed
        m_routine->StartTalk();
}

void CSingleSession::StopHoldButUnstopSession()
{
    if (GetCallInfo()->m_bEngineHold)
        m_routine->StopTalk();
}

bool CSingleSession::ControlSessionVideo(bool mute)
{
    auto* talk = routineOf<CTalkRoutine>(this);
    return talk && talk->ControlLocalVideo(mute);
}

bool CSingleSession::ReseizeVideo(chRect remote, chRect local)
{
    auto* talk = routineOf<CTalkRoutine>(this);
    return talk && talk->ReseizeVideo(remote, local);
}
