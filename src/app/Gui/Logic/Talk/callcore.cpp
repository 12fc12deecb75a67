#include "callcore.h"
#include <cstring>
#include "Account.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "InputHook.h"
#include "MulticastPage.h"
#include "RingingRoutine.h"
#include "Routines/DialRoutine.h"
#include "SessionManager.h"
#include "Sessions/BeTransferredSession.h"
#include "TalkRoutine.h"
#include "TalklogicManager.h"
#include "UIManager.h"
#include "audiopath.h"
#include "configParser.h"
#include "lines.h"
#include "parking.h"
#include "trace.h"

static CTalklogicManager& core() { return *CTalklogicManager::GetInstance(); }
static CSessionManager& sessions() { return core().Sessions(); }
static void redraw() { core().UpdateWnd(UPDATE_ALL); }

static bool redrawIf(bool changed)
{
    if (changed)
        redraw();
    return changed;
}

// The call's state when it is of this kind, else null.
template <class Routine>
static Routine* routineOfCall(int callId) { return routineOf<Routine>(sessions().GetSessionByCallID(callId)); }
template <class Routine>
static Routine* routineInFocus() { return routineOf<Routine>(sessions().GetFocusedSession()); }

static CSingleSession* singleCall(int callId)
{
    return dynamic_cast<CSingleSession*>(sessions().GetSessionByCallID(callId));
}

bool IsDigitKey(int key) { return key > 0 && key < 128 && strchr("0123456789*#ABCD", key); }

// Place a call

bool talkLogic_CallOut(const std::string& number, const std::string& name, int accountId, const CallOut_Param* param)
{
    return redrawIf(core().EnterCallOut(number, name, accountId, false, param));
}

bool talkLogic_CallOut(CDssKeyBindSession* key)
{
    if (!core().CallOutByDsskey(key, false, ""))
        return false;
    voice_SwitchChannel(CHANNEL_AUTO);
    redraw();
    return true;
}

bool talkLogic_CallOutBySCALine(int accountId, int index)
{
    return redrawIf(core().CallOutBySCALine(accountId, index));
}

void talkLogic_CallReturn()
{
    const std::string number = configParser_GetConfigString("CallReturnNumber");
    if (number.empty())
        return;
    const int accountId = acc_GetAccountIDByName(configParser_GetConfigString("CallReturnUser").c_str(),
                                                 configParser_GetConfigString("CallReturnServer").c_str());
    talkLogic_CallOut(number, "", accountId, nullptr);
}

bool talkLogic_CallPagingOut(const std::string& label, const std::string& address, CDssKeyBindSession* key)
{
    return core().Paging().CallPageOut(label, address, key);
}

// Open a screen to dial on

void talkLogic_EnterDialUI(const std::string& number, int accountId, TALK_CALLOUT_TYPE type)
{
    std::string user, host;
    GetSipInfoFromURI(number, user, host);
    core().EnterDialUI(user, accountId, type);
    redraw();
}

void talkLogic_EnterDialUI(CDssKeyBindSession* key)
{
    if (!key)
        return;
    core().EnterDialUI(key, "");
    redraw();
}

void talkLogic_EnterPredialUI(int key, int accountId)
{
    core().EnterPredialUI(key, accountId);
    redraw();
}

void talkLogic_EnterRetrieveParkUI(const ETL_StringHelper::chReferenceStringT<char>& number, int accountId)
{
    core().EnterRetrieveParkUI(number, accountId);
    if (number.IsEmpty())
        redraw();
}

// What the user does

bool talkLogic_OnKeyPress(int key)
{
    const bool hook = key == PHONE_KEY_ON_HOOK || key == PHONE_KEY_OFF_HOOK;
    if (!hook && key != PHONE_KEY_HANDFREE && key != PHONE_KEY_EHS_OPEN)
        return false;
    if (sessions().GetSessionListSize(true) > 0) {
        if (key != PHONE_KEY_EHS_OPEN && !UIManager_IsInTalk())
            core().ExitOtherModule();
        return false;
    }
    if (hook && voice_IsCallCenterMode())
        return false;
    if (key != PHONE_KEY_EHS_OPEN && !voice_GetHandsetStatus() && !voice_GetHandfreeStatus())
        return false;
    talkLogic_EnterDialUI("", -1, CALLOUT_NORMAL);
    return true;
}

bool talkLogic_UIEvent(int sessionId, TALK_ACTION_TYPE action, unsigned wParam, int lParam, TalkActionData data)
{
    return core().ProcessAction(sessionId, {action, wParam, lParam, data});
}

void talkLogic_SwitchFocusSession(bool next)
{
    std::vector<int> ids;
    const int focused = sessions().GetAllSessionID(ids), count = static_cast<int>(ids.size());
    if (count > 1)
        core().MoveFocus(ids[(focused + (next ? 1 : count - 1)) % count]);
}

bool talkLogic_SetFocusSessionByID(int sessionId)
{
    return sessions().GetSessionListSize(true) > 1 && core().MoveFocus(sessionId);
}

// Act on a call

static bool answer(CRingingRoutine* ringing) { return ringing && ringing->AnswerIncomingCall(true, CALL_AV_DEFAULT); }

bool talkLogic_AnswerCall(int callId) { return answer(routineOfCall<CRingingRoutine>(callId)); }
bool talkLogic_AcceptIncomingCall() { return answer(routineInFocus<CRingingRoutine>()); }

bool talkLogic_DeflectCall(int callId, const std::string& number)
{
    auto* ringing = routineOfCall<CRingingRoutine>(callId);
    return redrawIf(ringing && ringing->ForwardIncomingCall(number.c_str()));
}

static bool hold(CBaseSession* session, bool on)
{
    if (!session)
        return false;
    session->HoldSession(on, HT_NORMAL, false);
    redraw();
    return true;
}

bool talkLogic_HoldSession(int callId) { return hold(sessions().GetSessionByCallID(callId), true); }
bool talkLogic_UnHoldSession(int callId) { return hold(sessions().GetSessionByCallID(callId), false); }

static bool end(CBaseSession* session)
{
    if (!session)
        return false;
    session->ExitSession(true, true);
    redraw();
    return true;
}

bool talkLogic_ExitSession(int callId) { return end(sessions().GetSessionByCallID(callId)); }
void talkLogic_ExitFocusSession() { end(sessions().GetFocusedSession()); }

bool talkLogic_ReconnectCall(int callIdToEnd, int callIdToResume)
{
    const bool ended = end(singleCall(callIdToEnd));
    return ended && hold(singleCall(callIdToResume), false);
}

bool talkLogic_AlternateCall(int callIdToTalk, int callIdToHold)
{
    CSingleSession *talk = singleCall(callIdToTalk), *held = singleCall(callIdToHold);
    if (!talk || !held)
        return false;
    held->HoldSession(true, HT_NORMAL, false);
    talk->HoldSession(false, HT_NORMAL, false);
    core().MoveFocus(talk->GetSessionID());
    redraw();
    return true;
}

static bool askBeforeTransfer(CTalkRoutine* talk, const std::string& number)
{
    if (!talk || number.empty())
        return false;
    talk->EstablishAttendedSession(number);
    return true;
}

bool talkLogic_AttendedTransfer(int callId, const std::string& number)
{
    return askBeforeTransfer(routineOfCall<CTalkRoutine>(callId), number);
}

void talkLogic_AttendedTransfer(const std::string& number)
{
    askBeforeTransfer(routineInFocus<CTalkRoutine>(), number);
}

static bool transfer(CTalkRoutine* talk, const std::string& number)
{
    if (!talk || number.empty())
        return false;
    talk->BlindTransfer(number);
    redraw();
    return true;
}

bool talkLogic_BlindTransfer(int callId, const std::string& number)
{
    return transfer(routineOfCall<CTalkRoutine>(callId), number);
}

void talkLogic_BlindTransfer(const std::string& number)
{
    auto* talk = routineInFocus<CTalkRoutine>();
    if (talk && !number.empty())
        sessions().HoldAllSession(nullptr);
    transfer(talk, number);
}

bool talkLogic_RestartWaitPaging() { return core().Paging().RestartWaitPage(); }
bool talkLogic_PagingTalkSwitch(int callId, bool start) { return core().Paging().PagingTalkSwitch(callId, start); }

// What is going on

bool talkLogic_SessionExist(bool skipAutoRedial)
{
    const int visible = sessions().GetSessionListSize(true);
    return visible > 0 && !(skipAutoRedial && visible == sessions().GetAutoRedialSessionNum());
}

bool talkLogic_IsInTalk() { return sessions().IsSessionExist<CTalkRoutine>(nullptr, false); }

bool talkLogic_IsSessionInTalking()
{
    CBaseSession* focused = sessions().GetFocusedSession();
    if (!focused || sessions().GetSessionListSize(true) == 0)
        return false;
    return !dynamic_cast<CSingleSession*>(focused) || routineOf<CTalkRoutine>(focused);
}

bool talkLogic_IsSessionCallIncoming() { return routineInFocus<CRingingRoutine>() != nullptr; }

bool talkLogic_IsSessionPlayingRing()
{
    const auto* ringing = routineInFocus<CRingingRoutine>();
    return ringing && ringing->IsPlayingRing();
}

bool talkLogic_IsAllSessionRinging() { return sessions().IsAllSessionRinging(); }
bool talkLogic_IsExistThisCall(int callId) { return sessions().FindRoutineByCallID(callId) != nullptr; }

bool talkLogic_IsPlayKeyDTMF(int key)
{
    const CDialRoutine* dialing = core().GetDialRoutineFromCurrentSession();
    return dialing && dialing->IsPlayKeyDTMF(key);
}

bool talkLogic_GetMuteStatus() { return core().GetMuteStatus(); }

void talkLogic_GetTalkAndColorRingbackStatus(bool& talk, bool& ringback)
{
    CBaseSession* focused = sessions().GetFocusedSession();
    if (!focused) {
        talk = ringback = false;
        return;
    }
    const CCallInfo* info = focused->GetCallInfoAsSub();
    const bool earlyMedia = info && info->m_bEarlyMedia;
    const auto* pair = dynamic_cast<CBeTransferredSession*>(focused);
    if (pair && !pair->IsCurrentTalk()) {                   // the target of the transfer rings
        talk = false;
        ringback |= earlyMedia;
        return;
    }
    talk |= focused->IsTalkSession() || (focused->IsRingingSession() && sessions().IsTalkingSessionExist());
    ringback |= earlyMedia && dynamic_cast<CSingleSession*>(focused);
}

int talkLogic_GetFocusedSessionID() { return sessions().GetFocusedSessionID(); }

int talkLogic_GetSessionStateBySessionID(int sessionId)
{
    CBaseSession* session = sessions().GetSession(sessionId);
    return session ? session->GetSessionState() : SESSION_NONE;
}

int talklogic_GetNumberOfAllowTranTo() { return sessions().GetNumberOfAllowTranTo(); }
const CCallInfo* talkLogic_GetIncomingCallInfo() { return sessions().GetIncomingCallInfo(); }
bool talkLogic_GetIncomingCallNum(std::string& caller) { return sessions().GetIncomingCallName(caller); }

bool talkLogic_GetRemoteInfoByCallID(int callId, std::string& number, std::string& server)
{
    const CSingleSession* call = singleCall(callId);
    const CCallInfo* info = call ? call->GetCallInfo() : nullptr;
    if (!info)
        return false;
    number = info->m_tRemoteInfo.m_strNumber;
    server = info->m_tRemoteInfo.m_strServer;
    return true;
}

void talkLogic_GetDataByAccountBlaIndex(int accountId, int blaIndex, DataLogic2UI& data)
{
    core().GetDataByAccountBlaIndex(accountId, blaIndex, data);
}
