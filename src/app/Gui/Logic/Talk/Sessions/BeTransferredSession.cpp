#include "absent.h"

#include "BeTransferredSession.h"

CBeTransferredSession::CBeTransferredSession(CTalklogicManager& core) : CBaseSession(core)
{
    m_sDlgName = "CDlgTalkingUI";
    m_eSessionState = SESSION_BE_TRANSFERRED;
}

void CBeTransferredSession::ChangeCurrentSession(bool talk)
{
    Absent(__func__);
}

void CBeTransferredSession::ExitSessionAndSub()
{
    Absent(__func__);
}

void CBeTransferredSession::SetFocusedAfterExit(CSingleSession* remaining)
{
    Absent(__func__);
}

void CBeTransferredSession::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CBeTransferredSession::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::ProcessFuncKey(int key, const std::string& softkey, bool& update, bool& passOn)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

void CBeTransferredSession::ExitSession(bool endCall, bool closeChannel)
{
    Absent(__func__);
}

bool CBeTransferredSession::HoldSession(bool hold, HOLD_TYPE type, bool fromHost)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::SetMute(int mode, bool force)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::FarMute(int callId, bool mute)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::SetRecord(int keyIndex, DssKey_Type type)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::ProcessURLRecord(int callId, bool succeeded, const std::string& text)
{
    Absent(__func__);
    return {};
}

void CBeTransferredSession::ResetRecordStatus()
{
    Absent(__func__);
}

void CBeTransferredSession::ReStartTalk()
{
    Absent(__func__);
}

bool CBeTransferredSession::ControlSessionVideo(bool mute)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    Absent(__func__);
    return {};
}

CCallInfo* CBeTransferredSession::GetCallInfoAsSub()
{
    Absent(__func__);
    return {};
}

CBaseSession* CBeTransferredSession::GetSessionByCallID(int callId)
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::IsInTalking()
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::IsInHold()
{
    Absent(__func__);
    return {};
}

bool CBeTransferredSession::IsInHeld()
{
    Absent(__func__);
    return {};
}

void CBeTransferredSession::OnSubSessionExit(CBaseSession* part)
{
    Absent(__func__);
}

TalkScreenRecord CBeTransferredSession::GetDataToUI()
{
    Absent(__func__);
    return {};
}
