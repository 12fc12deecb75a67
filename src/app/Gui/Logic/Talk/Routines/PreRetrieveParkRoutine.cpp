#include "PreRetrieveParkRoutine.h"
#include "CallFunctions.h"
#include "DssKey.h"
#include "Sessions/SingleSession.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "parking.h"

void CPreRetrieveParkRoutine::AfterRoutineCreate(const RoutineData& data)
{
    SetInitialText(data);
    voice_SwitchEHSStatus();
    CheckBLA();
    SetMSGTone(TONE_ANY);
    Core().StopAutoRedial();
}

void CPreRetrieveParkRoutine::OnFocusEvent(bool focused)
{
    if (!focused) {
        m_nDialToneTimer.Cancel();
        CDialRoutine::OnFocusEvent(focused);
        return;
    }
    m_nDialToneTimer.Start(100);
    SetAutoDialAndQuitTimer();
}

bool CPreRetrieveParkRoutine::OnTimer(uintptr_t timerId)
{
    if (!m_nDialToneTimer.Is(timerId))
        return CDialRoutine::OnTimer(timerId);
    m_nDialToneTimer.Cancel();
    PlayDialTone();
    return true;
}

void CPreRetrieveParkRoutine::UseNumber(const std::string& number, const std::string&)
{
    callPark_RetrieveCallPark(number, m_pCallInfo->GetAccountID());
    m_pSession->Close();
}

// Ignores the dial plan, which is for calls.
bool CPreRetrieveParkRoutine::OnTextChange(const std::string& text)
{
    if (text != m_strDialedNumber)
        SetDialedNumber(text);
    return false;
}

bool CPreRetrieveParkRoutine::OnActionEvent(const DataUI2Logic& action)
{
    DataUI2Logic same = action;
    switch (action.eAction) {
        case TALK_ACTION_RETRIEVE_PARK:
            same.eAction = TALK_ACTION_SEND;
            return CDialRoutine::OnActionEvent(same);
        case TALK_ACTION_TEXT_CHANGE:
        case TALK_ACTION_SEND:
        case TALK_ACTION_CANCEL:
        case TALK_ACTION_PRE_KEYPRESS:
        case TALK_ACTION_UI_FOCUS:
            return CDialRoutine::OnActionEvent(action);
        default:
            return false;
    }
}

// Keys that would call do nothing here.
bool CPreRetrieveParkRoutine::ProcessNoBindDsskey(CDssKey* key)
{
    const DssKey_Type type = key->GetDsskeyType();
    if (type == DSSKEY_LINE || type == DSSKEY_PREFIX)
        return CDialRoutine::ProcessNoBindDsskey(key);
    return IsCallKey(type);
}
