#include "absent.h"

#include "SingleSession.h"

CSingleSession::CSingleSession(CTalklogicManager& core) : CBaseSession(core)
{
    Absent(__func__);
}

CSingleSession::~CSingleSession()
{
    Absent(__func__);
}

bool CSingleSession::EnterRoutine(ROUTINE_STATE state, CCallInfo* info, const RoutineData& data, bool bindKey)
{
    Absent(__func__);
    return {};
}

CCallInfo* CSingleSession::GetCallInfo() const
{
    Absent(__func__);
    return {};
}

bool CSingleSession::BeHaveThisCallID(int callId) const
{
    Absent(__func__);
    return {};
}

CSingleSession* CSingleSession::GetSponsorSession(SPONSOR_TYPE type) const
{
    Absent(__func__);
    return {};
}

void CSingleSession::SetSponsorSession(SPONSOR_TYPE type, CSingleSession* sponsor)
{
    Absent(__func__);
}

CSingleSession* CSingleSession::GetFollowSession(SPONSOR_TYPE type)
{
    Absent(__func__);
    return {};
}

void CSingleSession::SetFollowSession(SPONSOR_TYPE type, CSingleSession* follower)
{
    Absent(__func__);
}

void CSingleSession::FwdSponsorOrFollow(SPONSOR_TYPE type, CSingleSession* other)
{
    Absent(__func__);
}

void CSingleSession::CancelSponsor(SPONSOR_TYPE type)
{
    Absent(__func__);
}

bool CSingleSession::InTransfer()
{
    Absent(__func__);
    return {};
}

bool CSingleSession::InPreConf()
{
    Absent(__func__);
    return {};
}

void CSingleSession::TranCurrentSession()
{
    Absent(__func__);
}

bool CSingleSession::InLocalConf() const
{
    Absent(__func__);
    return {};
}

bool CSingleSession::IsFirstSubInConf()
{
    Absent(__func__);
    return {};
}

bool CSingleSession::BeMulticastPage() const
{
    Absent(__func__);
    return {};
}

bool CSingleSession::BePageOut() const
{
    Absent(__func__);
    return {};
}

int CSingleSession::GetMulticastPriority() const
{
    Absent(__func__);
    return {};
}

void CSingleSession::StopHoldButUnstopSession()
{
    Absent(__func__);
}

void CSingleSession::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CSingleSession::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::ProcessFuncKey(int key, const std::string& softkey, bool& update, bool& passOn)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::ProcessUnFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

void CSingleSession::ExitSession(bool endCall, bool closeChannel)
{
    Absent(__func__);
}

bool CSingleSession::HoldSession(bool hold, HOLD_TYPE type, bool fromHost)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::SetMute(int mode, bool force)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::FarMute(int callId, bool mute)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::SetRecord(int keyIndex, DssKey_Type type)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::ProcessURLRecord(int callId, bool succeeded, const std::string& text)
{
    Absent(__func__);
    return {};
}

void CSingleSession::ResetRecordStatus()
{
    Absent(__func__);
}

void CSingleSession::ReStartTalk()
{
    Absent(__func__);
}

bool CSingleSession::ControlSessionVideo(bool mute)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::ReseizeVideo(chRect remote, chRect local)
{
    Absent(__func__);
    return {};
}

void CSingleSession::RefreshSession()
{
    Absent(__func__);
}

bool CSingleSession::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::DialByCurrentSession(const std::string& number, const std::string& name, int accountId)
{
    Absent(__func__);
    return {};
}

SESSION_STATE CSingleSession::GetSessionState()
{
    Absent(__func__);
    return {};
}

CBaseSession* CSingleSession::GetSessionByCallID(int callId)
{
    Absent(__func__);
    return {};
}

bool CSingleSession::IsTalkSession()
{
    Absent(__func__);
    return {};
}

bool CSingleSession::IsInTalking()
{
    Absent(__func__);
    return {};
}

bool CSingleSession::IsInHold()
{
    Absent(__func__);
    return {};
}

bool CSingleSession::IsInHeld()
{
    Absent(__func__);
    return {};
}

bool CSingleSession::CanBeSetAsNoFocused()
{
    Absent(__func__);
    return {};
}

bool CSingleSession::BeAllowTransferTo()
{
    Absent(__func__);
    return {};
}

bool CSingleSession::IsAllowAddToConf()
{
    Absent(__func__);
    return {};
}

bool CSingleSession::IsAllowPlayRingTone()
{
    Absent(__func__);
    return {};
}

TalkScreenRecord CSingleSession::GetDataToUI()
{
    Absent(__func__);
    return {};
}
