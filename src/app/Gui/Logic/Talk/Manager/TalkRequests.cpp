// What the user does on the talk screen, and with programmable keys.
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DssKeyBLF.h"
#include "DsskeyBindManager.h"
#include "InputHook.h"
#include "KeyGuard.h"
#include "Routines/RingingRoutine.h"
#include "SessionManager.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "UIManager.h"
#include "audiopath.h"
#include "callcore.h"

bool CTalklogicManager::ProcessAction(int sessionId, const DataUI2Logic& action)
{
    if (action.eAction == TALK_ACTION_FOCUS_CHANGE) {
        MoveFocus(static_cast<int>(action.wParam));
        return false;
    }
    CBaseSession* session = Sessions().GetSession(sessionId);
    if (!session)
        return false;
    if (action.eAction == TALK_ACTION_KEYPRESS)
        return ProcessKeyPress(session, static_cast<int>(action.wParam), action.pData.As<std::string>());
    ProcessDsskeyAction(session, action.eAction, action.wParam, action.lParam, action.pData);
    return false;
}

// Keys that hang up end the active call, whichever call is on the screen. But if a call rings there, the speaker key
// answers it.
static CBaseSession* FindKeyReceiver(int channelKey, CBaseSession* shown)
{
    const bool answers = channelKey == PHONE_KEY_HANDFREE && shown->IsRingingSession();
    CBaseSession* const heard = shown->Core().Sessions().GetActiveSession();
    return heard && !answers && IsChannelKeyToExit(channelKey) ? heard : shown;
}

// The action uses the number that is being entered, or that of the contact selected below it.
static bool SendsNumber(const DataUI2Logic& action)
{
    return action.eAction == TALK_ACTION_SEND || action.eAction == TALK_ACTION_DPICKUP ||
           (action.eAction == TALK_ACTION_TRAN && action.wParam == 0);
}

// An emergency number is called from every screen where a number is entered, even if that is for a transfer target.
bool CTalklogicManager::PlaceIfEmergency(CBaseSession* session, const DataUI2Logic& action)
{
    const auto* entry = SendsNumber(action) ? session->GetDataToUI().As<DataDial>() : nullptr;
    if (!entry)
        return false;
    const auto* chosen = action.pData.As<DialTarget>();
    const DialTarget typed{VisibleNumber(entry->strNumber), ""};
    const DialTarget target = chosen && !chosen->strNumber.empty() ? *chosen : typed;
    if (!keyGuard_IsEmergencyNumber(target.strNumber.c_str()))
        return false;
    if (session->IsDialSession()) {
        PlaceEmergencyCall(static_cast<CSingleSession*>(session), target);
        return true;
    }
    session->OnActionEvent({TALK_ACTION_CANCEL, 0, 0, nullptr});        // closes the entry; its call goes on
    PlaceEmergencyCall(target);
    return true;
}

// True if no other handler may get the key.
bool CTalklogicManager::ProcessKeyPress(CBaseSession* session, int key, const std::string* softkey)
{
    bool passOn = true;
    bool used = session->ProcessFuncKey(key, softkey ? *softkey : "", passOn);
    if (voice_IsChannelKey(key)) {
        if (voice_IsCallCenterMode() && (key == PHONE_KEY_ON_HOOK || key == PHONE_KEY_OFF_HOOK))
            return true;
        used |= FindKeyReceiver(key, session)->ProcessChannelKey(key);
    }
    if (used)
        UpdateWnd(UPDATE_ALL);
    return !passOn;
}

bool CTalklogicManager::MoveFocus(int sessionId)
{
    if (Sessions().IsFocusedSession(sessionId))
        return false;
    const bool ended = Sessions().ProcessBeforeSwitchSession();
    const bool moved = Sessions().SetFocusSessionByID(sessionId);
    if (ended || moved)
        UpdateWnd(UPDATE_ALL);
    return ended || moved;
}

// "Answer" and "Reject" go to a waiting call when the session on the screen does not handle them.
static bool UsesWaitingCall(CBaseSession* shown, TALK_ACTION_TYPE action)
{
    const bool answers = action == TALK_ACTION_ANSWER;
    return (answers || action == TALK_ACTION_REJECT) && shown->ProcessIncomingCall(answers);
}

bool CTalklogicManager::ProcessDsskeyAction(CBaseSession* session, TALK_ACTION_TYPE action, unsigned wParam, int lParam,
                                            TalkActionData data)
{
    if (CBaseSession* const heard = Sessions().GetActiveSession(); heard && action == TALK_ACTION_MUTE)
        session = heard;                        // whichever call is on the screen
    if (!session)
        return false;
    DataUI2Logic event{action, wParam, lParam, data};
    const auto* party = data.As<DialTarget>();
    DialTarget marked;
    if (SendsNumber(event) && (!party || party->strNumber.empty()) && talkUI_GetMarked(session->GetSessionID(), marked))
        event.pData = &marked;
    if (!PlaceIfEmergency(session, event) && !session->OnActionEvent(event) && !UsesWaitingCall(session, action))
        return false;
    UpdateWnd(UPDATE_ALL);
    return true;
}

// Programmable keys

bool CTalklogicManager::OfferKey(CDssKey* key)
{
    DrawForProgram();                           // commands of pushed pages press keys without PhoneKeys.cpp
    CBaseSession* inFront = Sessions().GetFocusedSession();
    if (!inFront || inFront->IsHide() || !DispatchKey(inFront, key))
        return false;
    ExitOtherModule();
    UpdateWnd(UPDATE_ALL);
    return true;
}

bool CTalklogicManager::IsKeyAllowed(const CDssKeyBindSession* key) const
{
    CBaseSession* const own = Keys().GetSessionByDsskey(key);
    const bool isInFront = own == Sessions().GetFocusedSession();
    if (key->GetDsskeyType() == DSSKEY_PAGING && !isInFront && Sessions().BeHavePageOutCall())
        return false;
    if (own && isInFront && own->IsTalkSession() && !own->IsInHold() && !keyGuard_IsEnableModuld(1, nullptr))
        return false;                           // a locked phone opens no dial screen during a call
    return own || key->GetDsskeyType() == DSSKEY_LINE || Sessions().IsAllowCreateNewCall();
}

// The key of a monitored party first answers or forwards a ringing call, even when it is bound to another call.
bool CTalklogicManager::DispatchKey(CBaseSession* inFront, CDssKey* key)
{
    auto* const ringing = routineOf<CRingingRoutine>(inFront);
    auto* const party = key->GetDsskeyType() == DSSKEY_INTERCOM ? nullptr : dynamic_cast<CDssKeyBLFBase*>(key);
    if (ringing && party && ringing->ProcessBLF(party))
        return true;

    auto* const callKey = dynamic_cast<CDssKeyBindSession*>(key);
    if (callKey && !IsKeyAllowed(callKey))
        return false;
    CBaseSession* own = callKey ? Keys().GetSessionByDsskey(callKey) : nullptr;
    if (!own)
        return inFront->ProcessNoBindDsskey(key);
    const bool isBehindPage = UIManager_GetTopWindow() && !UIManager_IsInTalk();        // the key only shows the call
    if (own == inFront)
        return isBehindPage || own->ProcessFocusSessionInDsskey(callKey);
    Sessions().ProcessBeforeSwitchSession();
    own = Keys().GetSessionByDsskey(callKey);   // that call may have ended with the one in front
    const bool used = own && own->ProcessUnFocusSessionInDsskey(callKey);
    own = Keys().GetSessionByDsskey(callKey);
    if (own && key->GetDsskeyType() == DSSKEY_LINE)
        own->HoldSession(false);
    return used;
}

bool CTalklogicManager::ProcessClickToDial(uintptr_t wParam, intptr_t lParam)
{
    if (wParam == 0) {
        if (talkLogic_AcceptIncomingCall())
            voice_SwitchChannel(CHANNEL_HANDFREE);
        return true;
    }
    if (lParam != 2)
        return false;
    if (Sessions().GetCallCount() == 2)
        ProcessAction(static_cast<int>(wParam), {TALK_ACTION_CONF, 0, 0, nullptr});
    return true;
}
