#include "AutoRedialRoutine.h"
#include "AutoRedialManager.h"
#include "CallFunctions.h"
#include "DssKeyBindSession.h"
#include "InputHook.h"
#include "Sessions/SingleSession.h"
#include "TalklogicManager.h"
#include "audiopath.h"

constexpr int kConfirmTimeout = 5000;           // ms

void CAutoRedialRoutine::AfterRoutineCreate(const RoutineData& data)
{
    if (const auto* end = std::get_if<CallEnd>(&data))
        Show(*end);
    CAutoRedialManager& redial = Core().AutoRedial();
    if (redial.GetStatus() == AUTOREDIAL_IDLE) {
        redial.Init();
        redial.SetStatus(AUTOREDIAL_CONFIRM);
        SetAutoRedialTimeOut(kConfirmTimeout);
    }
    m_dataCallFinished.m_bAutoRedial = true;
    m_dataCallFinished.m_bAllowNewCall = false;
    AUTOREDIAL_DATA& shown = m_dataCallFinished.m_tAutoRedial;
    shown.m_eStatus = redial.GetStatus();
    shown.m_iInterval = redial.GetRedialInterval();
    shown.m_iRemainTimes = redial.GetRemainRedialTimes();
}

void CAutoRedialRoutine::Ask()
{
    SetAutoRedialTimeOut(kConfirmTimeout);
    voice_PlayTone(TONE_BUSY, 0, CHANNEL_AUTO, 1);
}

void CAutoRedialRoutine::StopAsking()
{
    m_iAutoRedialTimer.Cancel();
    voice_StopTone(TONE_BUSY);
}

void CAutoRedialRoutine::OnFocusEvent(bool focused)
{
    const bool asking = Core().AutoRedial().GetStatus() == AUTOREDIAL_CONFIRM;
    if (asking && focused)
        Ask();
    else if (asking)
        StopAsking();
}

void CAutoRedialRoutine::GiveUp()
{
    Core().AutoRedial().StopAutoRedial();
    m_pSession->Close();
}

bool CAutoRedialRoutine::OnTimer(uintptr_t timerId)
{
    if (!m_iAutoRedialTimer.Is(timerId))
        return false;
    m_iAutoRedialTimer.Cancel();
    GiveUp();
    return true;
}

bool CAutoRedialRoutine::OnActionEvent(const DataUI2Logic& action)
{
    switch (action.eAction) {
        case TALK_ACTION_SEND:
        case TALK_ACTION_AUTO_REDIAL:
            OnConfirmed();
            return true;
        case TALK_ACTION_CANCEL:
            GiveUp();
            return true;
        case TALK_ACTION_NEWCALL:
            return CreateNewDial(false);
        case TALK_ACTION_UI_FOCUS:
            if (m_pSession->IsFocusedSession())
                OnFocusEvent(action.wParam != 0);
            return false;
        default:
            return CFinishedRoutine::OnActionEvent(action);
    }
}

void CAutoRedialRoutine::OnConfirmed()
{
    CAutoRedialManager& redial = Core().AutoRedial();
    if (redial.GetStatus() == AUTOREDIAL_COUNTDOWN) {
        Redial();
    } else if (redial.GetStatus() == AUTOREDIAL_CONFIRM) {
        StopAsking();
        redial.SetStatus(AUTOREDIAL_COUNTDOWN);
        m_dataCallFinished.m_tAutoRedial.m_eStatus = AUTOREDIAL_COUNTDOWN;
    }
}

void CAutoRedialRoutine::Redial()
{
    CAutoRedialManager& redial = Core().AutoRedial();
    redial.DescreaseTimers();
    m_pSession->SetAutoRedialCallOut(true);
    CallOut_Param again = m_pCallInfo->m_options;
    again.m_bDialPlan = false;                  // the dial plan has been applied already
    CallEnd failure;
    if (Core().CallOut(m_pCallInfo, m_pCallInfo->GetNumberToCallAgain(), "", failure, &again)) {
        m_pSession->EnterRoutine(ROUTINE_CONNECTING);
        return;
    }
    redial.StopAutoRedial();
    m_pSession->EnterRoutine(ROUTINE_FINISHED, failure);
}

// A new dial screen ends auto redial, and this session with it. Hanging up only switches the voice channel.
bool CAutoRedialRoutine::ProcessChannelKey(int key)
{
    switch (key) {
        case PHONE_KEY_HANDFREE:
            voice_SwitchChannel(CHANNEL_HANDFREE);
            return CreateNewDial(false);
        case PHONE_KEY_OFF_HOOK:
            return CreateNewDial(false);
        case PHONE_KEY_ON_HOOK:
            if (IsChannelKeyToExit(key))
                voice_SwitchChannel(CHANNEL_AUTO);
            return true;
        default:
            return false;
    }
}

bool CAutoRedialRoutine::ProcessNoBindDsskey(CDssKey* key)
{
    if (IsCallKey(key->GetDsskeyType()))
        return Core().StartByDsskey(key);
    return false;
}

bool CAutoRedialRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key)
{
    if (key->GetDsskeyType() == DSSKEY_LINE)
        return Core().EnterDialUI(m_pCallInfo->GetAccountID());
    return false;
}
