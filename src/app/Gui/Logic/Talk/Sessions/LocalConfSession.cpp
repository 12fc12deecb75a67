#include "absent.h"

#include "LocalConfSession.h"

CLocalConfSession::CLocalConfSession(CTalklogicManager& core) : CBaseSession(core)
{
    m_sDlgName = "CDlgConferenceUI";
    m_eSessionState = SESSION_LOCAL_CONF;
}

void CLocalConfSession::AfterSessionCreate()
{
    Absent(__func__);
}

int CLocalConfSession::GetCountOfConfParty() const
{
    Absent(__func__);
    return {};
}

CBaseSession* CLocalConfSession::GetFirstSub() const
{
    Absent(__func__);
    return {};
}

CBaseSession* CLocalConfSession::GetAnother(const CBaseSession* party) const
{
    Absent(__func__);
    return {};
}

CCallInfo* CLocalConfSession::GetCallInfo(int index) const
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::GetHeldStatus() const
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::IsOneSessionTalkingAtLeast() const
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::ReseizeVideo(const std::list<chRect>& remote, chRect local)
{
    Absent(__func__);
    return {};
}

void CLocalConfSession::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CLocalConfSession::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::ProcessFuncKey(int key, const std::string& softkey, bool& update, bool& passOn)
{
    Absent(__func__);
    return {};
}

void CLocalConfSession::ExitSession(bool endCall, bool closeChannel)
{
    Absent(__func__);
}

bool CLocalConfSession::HoldSession(bool hold, HOLD_TYPE type, bool fromHost)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::SetMute(int mode, bool force)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::FarMute(int callId, bool mute)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::SetRecord(int keyIndex, DssKey_Type type)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::ProcessURLRecord(int callId, bool succeeded, const std::string& text)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::ControlSessionVideo(bool mute)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    Absent(__func__);
    return {};
}

CCallInfo* CLocalConfSession::GetCallInfoAsSub()
{
    Absent(__func__);
    return {};
}

CBaseSession* CLocalConfSession::GetSessionByCallID(int callId)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::IsInTalking()
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::IsInHold()
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::IsInHeld()
{
    Absent(__func__);
    return {};
}

void CLocalConfSession::OnSubSessionExit(CBaseSession* party)
{
    Absent(__func__);
}

void CLocalConfSession::OnSubSessionChanged(CBaseSession* party)
{
    Absent(__func__);
}

TalkScreenRecord CLocalConfSession::GetDataToUI()
{
    Absent(__func__);
    return {};
}

void CLocalConfSession::ChangeConfState(bool start)
{
    Absent(__func__);
}

void CLocalConfSession::ReStartConf(const CBaseSession* except)
{
    Absent(__func__);
}

void CLocalConfSession::ReBindDsskeyForSession(CBaseSession* party)
{
    Absent(__func__);
}
