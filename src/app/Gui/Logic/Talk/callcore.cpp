#include "absent.h"

#include "callcore.h"

bool IsDigitKey(int key)
{
    Absent(__func__);
    return {};
}

bool talkLogic_CallOut(const std::string& number, const std::string& name, int accountId, const CallOut_Param* param)
{
    Absent(__func__);
    return {};
}

bool talkLogic_CallOut(CDssKeyBindSession* key)
{
    Absent(__func__);
    return {};
}

bool talkLogic_CallOutBySCALine(int accountId, int index)
{
    Absent(__func__);
    return {};
}

void talkLogic_CallReturn()
{
    Absent(__func__);
}

bool talkLogic_CallPagingOut(const std::string& label, const std::string& address, CDssKeyBindSession* key)
{
    Absent(__func__);
    return {};
}

void talkLogic_EnterDialUI(const std::string& number, int accountId, TALK_CALLOUT_TYPE type)
{
    Absent(__func__);
}

void talkLogic_EnterDialUI(CDssKeyBindSession* key)
{
    Absent(__func__);
}

void talkLogic_EnterPredialUI(int key, int accountId)
{
    Absent(__func__);
}

void talkLogic_EnterRetrieveParkUI(const ETL_StringHelper::chReferenceStringT<char>& number, int accountId)
{
    Absent(__func__);
}

bool talkLogic_OnKeyPress(int key)
{
    Absent(__func__);
    return {};
}

bool talkLogic_UIEvent(int sessionId, TALK_ACTION_TYPE action, unsigned wParam, int lParam, TalkActionData data)
{
    Absent(__func__);
    return {};
}

void talkLogic_SwitchFocusSession(bool next)
{
    Absent(__func__);
}

bool talkLogic_SetFocusSessionByID(int sessionId)
{
    Absent(__func__);
    return {};
}

bool talkLogic_AnswerCall(int callId)
{
    Absent(__func__);
    return {};
}

bool talkLogic_AcceptIncomingCall()
{
    Absent(__func__);
    return {};
}

bool talkLogic_DeflectCall(int callId, const std::string& number)
{
    Absent(__func__);
    return {};
}

bool talkLogic_HoldSession(int callId)
{
    Absent(__func__);
    return {};
}

bool talkLogic_UnHoldSession(int callId)
{
    Absent(__func__);
    return {};
}

bool talkLogic_ExitSession(int callId)
{
    Absent(__func__);
    return {};
}

void talkLogic_ExitFocusSession()
{
    Absent(__func__);
}

bool talkLogic_ReconnectCall(int callIdToEnd, int callIdToResume)
{
    Absent(__func__);
    return {};
}

bool talkLogic_AlternateCall(int callIdToTalk, int callIdToHold)
{
    Absent(__func__);
    return {};
}

bool talkLogic_AttendedTransfer(int callId, const std::string& number)
{
    Absent(__func__);
    return {};
}

void talkLogic_AttendedTransfer(const std::string& number)
{
    Absent(__func__);
}

bool talkLogic_BlindTransfer(int callId, const std::string& number)
{
    Absent(__func__);
    return {};
}

void talkLogic_BlindTransfer(const std::string& number)
{
    Absent(__func__);
}

bool talkLogic_RestartWaitPaging()
{
    Absent(__func__);
    return {};
}

bool talkLogic_PagingTalkSwitch(int callId, bool start)
{
    Absent(__func__);
    return {};
}

bool talkLogic_SessionExist(bool skipAutoRedial)
{
    Absent(__func__);
    return {};
}

bool talkLogic_IsInTalk()
{
    Absent(__func__);
    return {};
}

bool talkLogic_IsSessionInTalking()
{
    Absent(__func__);
    return {};
}

bool talkLogic_IsSessionCallIncoming()
{
    Absent(__func__);
    return {};
}

bool talkLogic_IsSessionPlayingRing()
{
    Absent(__func__);
    return {};
}

bool talkLogic_IsAllSessionRinging()
{
    Absent(__func__);
    return {};
}

bool talkLogic_IsExistThisCall(int callId)
{
    Absent(__func__);
    return {};
}

bool talkLogic_IsPlayKeyDTMF(int key)
{
    Absent(__func__);
    return {};
}

bool talkLogic_GetMuteStatus()
{
    Absent(__func__);
    return {};
}

void talkLogic_GetTalkAndColorRingbackStatus(bool& talk, bool& ringback)
{
    Absent(__func__);
}

int talkLogic_GetFocusedSessionID()
{
    Absent(__func__);
    return {};
}

int talkLogic_GetSessionStateBySessionID(int sessionId)
{
    Absent(__func__);
    return {};
}

int talklogic_GetNumberOfAllowTranTo()
{
    Absent(__func__);
    return {};
}

const CCallInfo* talkLogic_GetIncomingCallInfo()
{
    Absent(__func__);
    return {};
}

bool talkLogic_GetIncomingCallNum(std::string& caller)
{
    Absent(__func__);
    return {};
}

bool talkLogic_GetRemoteInfoByCallID(int callId, std::string& number, std::string& server)
{
    Absent(__func__);
    return {};
}

void talkLogic_GetDataByAccountBlaIndex(int accountId, int blaIndex, DataLogic2UI& data)
{
    Absent(__func__);
}
