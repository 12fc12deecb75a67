#include "CallCenter.h"
#include "Muting.h"
#include "OrphanedCalls.h"
#include "PressGuard.h"
#include "Routines/RingingRoutine.h"
#include "SessionManager.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "etlMsgHandler.h"
#include "lamps.h"

// The screen

void CTalklogicManager::UpdateWnd(UPDATE_REASON reason)
{
    m_orphanedCalls->Save(*m_sessions);
    m_muting->Update();
    m_sessions->SyncVoices();
    if (IsDelayUpdate()) {
        DelayUpdateUI(50);
        return;
    }
    Draw(reason);
}

void CTalklogicManager::Draw(UPDATE_REASON reason)
{
    DataLogic2UI data;
    data.eReason = reason;
    GetDataToUI(data);
    talkUI_UpdateWnd(data);
}

// Draws a delayed update at once, since a program acts on the call's latest state, which it knows from a message or an
// action URL, and not on the old screen.
void CTalklogicManager::DrawForProgram()
{
    if (IsDelayUpdate() && !CUserPress::IsActive())
        Draw(UPDATE_ALL);
}

void CTalklogicManager::DelayUpdateUI(unsigned ms) { m_delayUpdate.Start(static_cast<int>(ms)); }

void CTalklogicManager::GetDataToUI(DataLogic2UI& data)
{
    CBaseSession* session = m_sessions->GetFocusedSession();
    if (session && !session->IsHide())
        session->SetDataLogicToUI(data);
}

void CTalklogicManager::GetDataByAccountBlaIndex(int accountId, int blaIndex, DataLogic2UI& data)
{
    if (CBaseSession* session = m_sessions->GetSessionByBLAIndex(accountId, blaIndex))
        session->SetDataLogicToUI(data);
}

std::list<DataLogic2UI> CTalklogicManager::GetSessionData(int start, int count)
{
    return m_sessions->GetSessionData(start, count);
}

int CTalklogicManager::GetFocusedSessionIndex() const { return m_sessions->GetFocusedIndexOfUnhideSession(); }

int CTalklogicManager::GetAmountOfSession(bool onlyVisible) const
{
    return m_sessions->GetSessionListSize(onlyVisible);
}

void CTalklogicManager::ShowInfo(int code)
{
    Error_Info error{code, code == 0 ? "The audio codecs is different, can" : ""};
    talkUI_UpdateErrorInfo(error);
}

// The lamps and the microphone

bool CTalklogicManager::GetMuteStatus() const { return m_muting->IsMuted(); }
void CTalklogicManager::SetMuteStatus(bool mute) { m_muting->Set(mute, nullptr); }

static bool IsQueueLampInUse()
{
    return CallCenter_IsACDOn() && ACD_GetAcdStatus() != ACD_STATUS_LOGGED_OUT && Get_ACDType() == 2 &&
           CallCenter_IsEnableQueueStatusLightOn();
}

static void ShowQueue()
{
    const bool alert = ACD_GetQueueStatus().status == 2;
    ledlamp::ledlamp_PostEvent(ledlamp::LAMP_POWERDOWN, !alert);
    ledlamp::ledlamp_PostEvent(ledlamp::LAMP_ACDALERT, alert);
}

void CTalklogicManager::SetLight()
{
    if (IsQueueLampInUse()) {
        ShowQueue();
        return;
    }
    CBaseSession* const inFocus = m_sessions->GetFocusedSession();
    const bool talks = inFocus && inFocus->GetSessionState() != SESSION_RINGING;
    if (talks != m_talkLamp) {
        m_talkLamp = talks;
        EtlMsgHandler_NotifyApp(true, TALK_MSG_TALKING, talks, 0);
    }
    EtlMsgHandler_NotifyApp(true, TALK_MSG_RINGING, m_sessions->IsSessionExist<CRingingRoutine>(nullptr, false), 0);
    ledlamp::ledlamp_PostEvent(ledlamp::LAMP_MUTE, GetMuteStatus());
}
