/*
 * Tells the user about a parked call and lets them retrieve it. The data arrives on creation;
 * while the notice has the focus, a timer repeats the alert if the settings allow it. Retrieving,
 * by the screen or by a key, ends in RetrievePark, which closes the notice. Other keys answer a
 * waiting call or open a dial screen.
 */
#include "ParkNotifyRoutine.h"
#include "Account.h"
#include "CallFunctions.h"
#include "DeviceLib.h"
#include "DssKeyBindSession.h"
#include "InputHook.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "configParser.h"
#include "parking.h"

void CParkNotifyRoutine::AfterRoutineCreate(const RoutineData& data)
{
    if (const auto* parked = std::get_if<DataParkNotify>(&data))
        m_dataParkNotify = *parked;
}

// Number and name must both match for a call to count as the one already shown.
bool CParkNotifyRoutine::Shows(const DataParkNotify& call) const
{
    return call.m_strNumber == m_dataParkNotify.m_strNumber &&
           call.m_strDisplayName == m_dataParkNotify.m_strDisplayName;
}

// Alerts only while the notice is in focus.
void CParkNotifyRoutine::OnFocusEvent(bool focused)
{
    // Runs on every focus change, so that losing the focus ends the alert and gaining it twice
    // does not leave two timers running.
    CancelNotifyAlertTimer();
    if (!focused || !configParser_GetConfigInt("CallParkRingNotifyType") || !configParser_GetConfigInt("BSFTActive"))
        return;
    PalyNotifyAlert();
    SetNotifyAlertTimer();
}

bool CParkNotifyRoutine::OnTimer(uintptr_t timerId)
{
    if (!m_iNotifyAlertTimer.Is(timerId))
        return false;
    PalyNotifyAlert();
    return true;
}

void CParkNotifyRoutine::PalyNotifyAlert() { voice_PlayTone(TONE_PARK, 300, CHANNEL_HANDFREE, 1); }

bool CParkNotifyRoutine::OnActionEvent(const DataUI2Logic& action)
{
    if (action.eAction == TALK_ACTION_CANCEL)
        m_pSession->HangUp();
    else if (action.eAction == TALK_ACTION_RETRIEVE_PARK)
        RetrievePark();
    else
        return false;
    return true;
}

void CParkNotifyRoutine::RetrievePark()
{
    // Without a network, the notice turns into a failure message in the same session, so HangUp
    // must not follow.
    if (!netIsNetworkReady()) {
        m_pSession->EnterRoutine(ROUTINE_FINISHED, CallEnd{CALL_END_NO_NETWORK});
        return;
    }
    if (const CAccount* account = GetBindAccount())
        callPark_RetrieveCallPark(account->GetRegisterName(), account->GetAccountId());
    m_pSession->HangUp();
}

// Keys that answer an incoming call on its own screen also do so here, but during a call headset keys switch the voice
// channel instead. If no call rings, lifting the handset opens a dial screen.
bool CParkNotifyRoutine::ProcessChannelKey(int key)
{
    if (key == PHONE_KEY_HANDFREE)              // the notice's tone may have opened the speaker: the key closed it
        voice_SwitchChannel(CHANNEL_HANDFREE);
    const bool opens = key == PHONE_KEY_OFF_HOOK || key == PHONE_KEY_EHS_OPEN || key == PHONE_KEY_HANDFREE;
    // Hanging up never answers. Keys that do not open a line, such as headset keys, answer only if
    // no session is active.
    const bool answers = opens || (key != PHONE_KEY_ON_HOOK && !Sessions().GetActiveSession());
    // The caller's own routine handles the key, so answering works as it does on its screen.
    if (CSingleSession* const caller = Sessions().GetFirstIncomingCallSession(); caller && answers)
        return caller->ProcessChannelKey(key);
    // Reached if no call rings or the key does not answer. Only a key that opens the line leads to
    // a dial screen.
    return opens && Core().EnterDialUI("", -1, CALLOUT_NORMAL);
}

bool CParkNotifyRoutine::ProcessNoBindDsskey(CDssKey* key)
{
    switch (key->GetDsskeyType()) {
        case DSSKEY_RETRIEVEPARK:
            RetrievePark();
            return true;
        case DSSKEY_PREFIX:
            Core().EnterDialUI(key->GetValue(), -1, CALLOUT_NORMAL);
            return true;
        case DSSKEY_MEETME:
            Core().CallOutByDsskey(dynamic_cast<CDssKeyBindSession*>(key), false, "");
            return true;
        default:
            // Call keys start their call beside the notice, which is not closed here.
            if (!IsCallKey(key->GetDsskeyType()))
                return false;
            Core().StartByDsskey(key);
            return true;
    }
}

bool CParkNotifyRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key)
{
    // For a key bound to this notice, a line key opens a dial screen on the notice's account,
    // while the remaining call keys dismiss the notice.
    switch (key->GetDsskeyType()) {
        case DSSKEY_LINE:
            Core().EnterDialUI(m_pCallInfo->GetAccountID());
            return true;
        case DSSKEY_MEETME:
            Core().CallOutByDsskey(key, false, "");
            return true;
        default:
            if (!IsCallKey(key->GetDsskeyType()))
                return false;
            m_pSession->HangUp();
            return true;
    }
}
