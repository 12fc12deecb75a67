#include "callcore.h"
#include <cstring>
#include "Account.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DssKeyBindSession.h"
#include "DsskeyBindManager.h"
#include "InputHook.h"
#include "KeyGuard.h"
#include "Manager/OrphanedCalls.h"
#include "PhoneNumber.h"
#include "Routines/DialRoutine.h"
#include "Routines/RingingRoutine.h"
#include "Routines/TalkRoutine.h"
#include "SessionManager.h"
#include "Sessions/BeTransferredSession.h"
#include "Sessions/MulticastPage.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "UIManager.h"
#include "audiopath.h"
#include "configParser.h"

static CTalklogicManager& Core() { return *CTalklogicManager::GetInstance(); }
static CSessionManager& Sessions() { return Core().Sessions(); }
static void Redraw() { Core().UpdateWnd(UPDATE_ALL); }

static bool RedrawIf(bool changed)
{
    if (changed)
        Redraw();
    return changed;
}

// The call's routine if it is of this kind, else null.
template <class Routine>
static Routine* RoutineOfCall(int callId) { return routineOf<Routine>(Sessions().GetSessionByCallID(callId)); }
template <class Routine>
static Routine* RoutineInFocus() { return routineOf<Routine>(Sessions().GetFocusedSession()); }

static CSingleSession* SingleCall(int callId)
{
    return dynamic_cast<CSingleSession*>(Sessions().GetSessionByCallID(callId));
}

bool IsDigitKey(int key) { return key > 0 && key < 128 && strchr("0123456789*#ABCD", key); }
bool BeginsNumber(int key) { return IsDigitKey(key) || key == '+'; }

// Place a call

bool talkLogic_CallOut(const std::string& number, const std::string& name, int accountId, const CallOut_Param* param)
{
    return RedrawIf(Core().EnterCallOut({number, name, accountId}, false, param));
}

bool talkLogic_CallOut(const DialTarget& party) { return RedrawIf(Core().EnterCallOut(party, false, nullptr)); }

bool talkLogic_CallOut(CDssKeyBindSession* key)
{
    if (!Core().CallOutByDsskey(key, false, ""))
        return false;
    voice_SwitchChannel(CHANNEL_AUTO);
    Redraw();
    return true;
}

void talkLogic_PlaceEmergencyCall(CDssKeyBindSession* key)
{
    Core().PlaceEmergencyCall(key);
    voice_SwitchChannel(CHANNEL_AUTO);
    Redraw();
}

bool talkLogic_CallOutBySCALine(int accountId, int index)
{
    return RedrawIf(Core().CallOutBySCALine(accountId, index));
}

bool talkLogic_CallReturn()
{
    const DialTarget caller = LastCaller();
    if (caller.strNumber.empty() || IsWithheld(caller.strNumber)) {
        Error_Info reason{-1, "There is no number to call back."};
        talkUI_UpdateErrorInfo(reason);
        return true;                            // the user has been told why
    }
    return talkLogic_CallOut(caller);
}

void talkLogic_LogLeftTalks() { COrphanedCalls::Log(); }

void talkLogic_Redial()
{
    if (keyGuard_IsLock())
        talkUI_Tell("The phone is locked");
    else if (!talkLogic_SessionExist(false))
        RedrawIf(Core().Redial());
    else if (!talkLogic_Act(TALK_ACTION_REDIAL))
        talkLogic_ShowImpossible();
}

bool talkLogic_CallPagingOut(const std::string& label, const std::string& address, CDssKeyBindSession* key)
{
    return Core().Paging().CallPageOut(label, address, key);
}

// Open a dial screen

void talkLogic_EnterDialUI(const std::string& number, int accountId, TALK_CALLOUT_TYPE type)
{
    std::string user, host;
    GetSipInfoFromURI(number, user, host);
    Core().EnterDialUI(user, accountId, type);
    Redraw();
}

void talkLogic_EnterDialUI(CDssKeyBindSession* key)
{
    if (!key)
        return;
    Core().EnterDialUI(key, "");
    Redraw();
}

void talkLogic_EnterPredialUI(int key, int accountId)
{
    Core().EnterPredialUI(key, accountId);
    Redraw();
}

void talkLogic_EnterRetrieveParkUI(const ETL_StringHelper::chReferenceStringT<char>& number, int accountId)
{
    Core().EnterRetrieveParkUI(number, accountId);
    if (number.IsEmpty())
        Redraw();
}

// What the user does

bool talkLogic_OnKeyPress(int key)
{
    const bool hook = key == PHONE_KEY_ON_HOOK || key == PHONE_KEY_OFF_HOOK;
    if (!hook && key != PHONE_KEY_HANDFREE && key != PHONE_KEY_EHS_OPEN)
        return false;
    if (Sessions().GetSessionListSize(true) > 0) {
        const bool isDialing = RoutineInFocus<CDialRoutine>();
        if (UIManager_IsInTalk() || (key == PHONE_KEY_EHS_OPEN && !isDialing))
            return false;
        if (isDialing)                          // before the page closes: a number that it hides is not called
            talkLogic_UIEvent(talkLogic_GetFocusedSessionID(), TALK_ACTION_KEYPRESS, key, 0, nullptr);
        Core().ExitOtherModule();
        return isDialing;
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
    return Core().ProcessAction(sessionId, {action, wParam, lParam, data});
}

void talkLogic_SwitchFocusSession(bool next)
{
    std::vector<int> ids;
    const int focused = Sessions().GetAllSessionID(ids), count = static_cast<int>(ids.size());
    if (count > 1)
        Core().MoveFocus(ids[(focused + (next ? 1 : count - 1)) % count]);
}

bool talkLogic_SetFocusSessionByID(int sessionId)
{
    return Sessions().GetSessionListSize(true) > 1 && Core().MoveFocus(sessionId);
}

// Programmable keys

bool talkLogic_OfferKey(CDssKey* key) { return Core().OfferKey(key); }

bool talkLogic_Act(TALK_ACTION_TYPE action)
{
    if (!Core().ProcessDsskeyAction(Sessions().GetFocusedSession(), action, 0, 0, nullptr))
        return false;
    Core().ExitOtherModule();
    return true;
}

bool talkLogic_Record(int keyIndex, DssKey_Type type)
{
    CBaseSession* focused = Sessions().GetFocusedSession();
    return focused && focused->SetRecord(keyIndex, type);
}

bool talkLogic_IsBound(const CDssKeyBindSession* key) { return Core().Keys().GetSessionByDsskey(key); }
void talkLogic_Unbind(CDssKeyBindSession* key) { Core().Keys().DeleteBindByDsskey(key); }
void talkLogic_BindLineKey(CDssKeyLine* key) { Sessions().ReBindLineDsskey(key); }

void talkLogic_ShowCalls()
{
    Core().ExitOtherModule();
    Redraw();
}

void talkLogic_ShowImpossible() { Core().ShowInfo(-1); }

// Act on a call

static bool Answer(CRingingRoutine* ringing) { return ringing && ringing->AnswerIncomingCall(true, CALL_AV_DEFAULT); }

bool talkLogic_AnswerCall(int callId) { return Answer(RoutineOfCall<CRingingRoutine>(callId)); }
bool talkLogic_AcceptIncomingCall()
{
    auto* const inFront = RoutineInFocus<CRingingRoutine>();
    return Answer(inFront ? inFront : routineOf<CRingingRoutine>(Sessions().GetFirstIncomingCallSession()));
}

bool talkLogic_DeflectCall(int callId, const std::string& number)
{
    auto* ringing = RoutineOfCall<CRingingRoutine>(callId);
    return RedrawIf(ringing && ringing->ForwardIncomingCall(number.c_str()));
}

static bool Hold(CBaseSession* session, bool on)
{
    if (!session)
        return false;
    session->HoldSession(on);
    Redraw();
    return true;
}

bool talkLogic_HoldSession(int callId) { return Hold(Sessions().GetSessionByCallID(callId), true); }
bool talkLogic_UnHoldSession(int callId) { return Hold(Sessions().GetSessionByCallID(callId), false); }

static bool End(CBaseSession* session)
{
    if (!session)
        return false;
    session->HangUp();
    Redraw();
    return true;
}

bool talkLogic_ExitSession(int callId) { return End(Sessions().GetSessionByCallID(callId)); }
void talkLogic_ExitFocusSession() { End(Sessions().GetFocusedSession()); }

bool talkLogic_ReconnectCall(int callIdToEnd, int callIdToResume)
{
    const bool ended = End(SingleCall(callIdToEnd));
    return ended && Hold(SingleCall(callIdToResume), false);
}

bool talkLogic_AlternateCall(int callIdToTalk, int callIdToHold)
{
    CSingleSession *talk = SingleCall(callIdToTalk), *held = SingleCall(callIdToHold);
    if (!talk || !held)
        return false;
    held->HoldSession(true);
    talk->HoldSession(false);
    Core().MoveFocus(talk->GetSessionID());
    Redraw();
    return true;
}

static bool StartConsultation(CTalkRoutine* talk, const std::string& number)
{
    if (!talk || number.empty())
        return false;
    talk->EstablishAttendedSession(number);
    return true;
}

bool talkLogic_AttendedTransfer(int callId, const std::string& number)
{
    return StartConsultation(RoutineOfCall<CTalkRoutine>(callId), number);
}

void talkLogic_AttendedTransfer(const std::string& number)
{
    StartConsultation(RoutineInFocus<CTalkRoutine>(), number);
}

static bool Transfer(CTalkRoutine* talk, const std::string& number, bool parks = false)
{
    const bool transfers = talk && talk->BlindTransfer(number, parks);
    if (transfers)
        Redraw();
    return transfers;
}

bool talkLogic_BlindTransfer(int callId, const std::string& number)
{
    return Transfer(RoutineOfCall<CTalkRoutine>(callId), number);
}

bool talkLogic_ParkAt(int callId, const std::string& number)
{
    return Transfer(RoutineOfCall<CTalkRoutine>(callId), number, true);
}

void talkLogic_BlindTransfer(const std::string& number)
{
    auto* talk = RoutineInFocus<CTalkRoutine>();
    if (talk && !number.empty())
        Sessions().HoldAllSession(nullptr);
    Transfer(talk, number);
}

bool talkLogic_IsOnItsWayTo(const std::string& number)
{
    return Sessions().FindCall([&](CSingleSession* call) {
        const auto* talk = routineOf<CTalkRoutine>(call);
        return talk && talk->IsBeingTransferredTo(number);
    });
}

void talkLogic_RefusePark(int callId)
{
    auto* talk = RoutineOfCall<CTalkRoutine>(callId);
    if (!talk || talk->IsTransferring())
        return;
    talk->HoldRoutine(true);
    talk->AlertForTransFailed(true);
    talkLogic_ShowCalls();
}

bool talkLogic_RestartWaitPaging() { return Core().Paging().RestartWaitPage(); }
bool talkLogic_PagingTalkSwitch(int callId, bool start) { return Core().Paging().PagingTalkSwitch(callId, start); }

// States of the calls

bool talkLogic_SessionExist(bool skipAutoRedial)
{
    const int visible = Sessions().GetSessionListSize(true);
    return visible > 0 && !(skipAutoRedial && visible == Sessions().GetAutoRedialSessionNum());
}

bool talkLogic_HasEmergencyCall()
{
    return Sessions().FindCall([](const CSingleSession* call) { return call->IsEmergencyCall(); }) != nullptr;
}

bool talkLogic_IsInTalk() { return Sessions().IsSessionExist<CTalkRoutine>(nullptr, false); }

bool talkLogic_IsSessionInTalking()
{
    CBaseSession* focused = Sessions().GetFocusedSession();
    if (!focused || Sessions().GetSessionListSize(true) == 0)
        return false;
    return !dynamic_cast<CSingleSession*>(focused) || routineOf<CTalkRoutine>(focused);
}

bool talkLogic_IsSessionCallIncoming() { return RoutineInFocus<CRingingRoutine>() != nullptr; }

bool talkLogic_IsSessionPlayingRing()
{
    const auto* ringing = RoutineInFocus<CRingingRoutine>();
    return ringing && ringing->IsPlayingRing();
}

bool talkLogic_IsAllSessionRinging() { return Sessions().IsAllSessionRinging(); }
bool talkLogic_IsExistThisCall(int callId) { return Sessions().FindRoutineByCallID(callId) != nullptr; }

std::list<std::string> talkLogic_GetFarEndsBeside(int callId)
{
    std::list<std::string> numbers;
    const CBaseRoutine* const own = Sessions().FindRoutineByCallID(callId);
    for (const CBaseSession* session : Sessions().GetSessionList()) {
        const auto* routine = routineOf<CBaseRoutine>(session);
        if (own && routine && routine != own && routine->GetBindAccount() == own->GetBindAccount())
            numbers.push_back(routine->GetCallInfo()->m_tRemoteInfo.m_strNumber);
    }
    return numbers;
}

bool talkLogic_IsPlayKeyDTMF(int key)
{
    const CDialRoutine* dialing = Core().GetDialRoutineFromCurrentSession();
    return dialing && dialing->IsPlayKeyDTMF(key);
}

bool talkLogic_GetMuteStatus() { return Core().GetMuteStatus(); }

void talkLogic_GetTalkAndColorRingbackStatus(bool& talk, bool& ringback)
{
    CBaseSession* focused = Sessions().GetFocusedSession();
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
    talk |= focused->IsTalkSession() || (focused->IsRingingSession() && Sessions().IsTalkingSessionExist());
    ringback |= earlyMedia && dynamic_cast<CSingleSession*>(focused);
}

int talkLogic_GetFocusedSessionID() { return Sessions().GetFocusedSessionID(); }

unsigned talkLogic_GetSince(int sessionId)
{
    const CBaseSession* session = Sessions().GetSession(sessionId);
    return session ? session->GetSince() : etlGetTickCount();
}

int talkLogic_GetSessionStateBySessionID(int sessionId)
{
    CBaseSession* session = Sessions().GetSession(sessionId);
    return session ? session->GetSessionState() : SESSION_NONE;
}

int talklogic_GetNumberOfAllowTranTo() { return Sessions().GetNumberOfAllowTranTo(); }

const CCallInfo* talkLogic_GetFocusedCall()
{
    const auto* call = dynamic_cast<CSingleSession*>(Sessions().GetFocusedSession());
    return call ? call->GetCallInfo() : nullptr;
}

bool talkLogic_TakesDigits()
{
    CBaseSession* const focused = Sessions().GetFocusedSession();
    return focused && focused->TakesDigits();
}

int talkLogic_GetDigitState()
{
    return talkLogic_TakesDigits() ? Sessions().GetFocusedSession()->GetCallInfoAsSub()->m_eRoutineState : 0;
}

const CCallInfo* talkLogic_GetIncomingCallInfo() { return Sessions().GetIncomingCallInfo(); }
bool talkLogic_GetIncomingCallNum(std::string& caller) { return Sessions().GetIncomingCallName(caller); }

bool talkLogic_GetRemoteInfoByCallID(int callId, std::string& number, std::string& server)
{
    const CSingleSession* call = SingleCall(callId);
    const CCallInfo* info = call ? call->GetCallInfo() : nullptr;
    if (!info)
        return false;
    number = info->m_tRemoteInfo.m_strNumber;
    server = info->m_tRemoteInfo.m_strServer;
    return true;
}

void talkLogic_GetDataByAccountBlaIndex(int accountId, int blaIndex, DataLogic2UI& data)
{
    Core().GetDataByAccountBlaIndex(accountId, blaIndex, data);
}
