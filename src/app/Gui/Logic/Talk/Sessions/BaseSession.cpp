#include "absent.h"

#include "BaseSession.h"

CBaseSession::CBaseSession(CTalklogicManager& core) : m_vCore(core), m_iSessionID(MyGetSessionID()) {}

CBaseSession::~CBaseSession()
{
    Absent(__func__);
}

int CBaseSession::MyGetSessionID()
{
    Absent(__func__);
    return {};
}

void CBaseSession::MyResetSessionID()
{
    Absent(__func__);
}

void CBaseSession::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CBaseSession::ProcessUnFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CBaseSession::OnURLRecrdMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CBaseSession::ResetRecordStatus()
{
    Absent(__func__);
}

void CBaseSession::ReStartTalk()
{
    Absent(__func__);
}

bool CBaseSession::ReseizeVideo(chRect remote, chRect local)
{
    Absent(__func__);
    return {};
}

void CBaseSession::RefreshSession()
{
    Absent(__func__);
}

bool CBaseSession::ProcessIncomingCall(bool answer)
{
    Absent(__func__);
    return {};
}

bool CBaseSession::DialByCurrentSession(const std::string& number, const std::string& name, int accountId)
{
    Absent(__func__);
    return {};
}

SESSION_STATE CBaseSession::GetSessionState()
{
    Absent(__func__);
    return {};
}

bool CBaseSession::IsDialSession()
{
    Absent(__func__);
    return {};
}

bool CBaseSession::IsConnectSession()
{
    Absent(__func__);
    return {};
}

bool CBaseSession::IsRingingSession()
{
    Absent(__func__);
    return {};
}

bool CBaseSession::CanBeSetAsNoFocused()
{
    Absent(__func__);
    return {};
}

bool CBaseSession::BeAllowTransferTo()
{
    Absent(__func__);
    return {};
}

CBaseSession* CBaseSession::GetTopestHostSession() const
{
    Absent(__func__);
    return {};
}

void CBaseSession::SetHostSession(CBaseSession* host)
{
    Absent(__func__);
}

void CBaseSession::OnSubSessionChanged(CBaseSession* part)
{
    Absent(__func__);
}

void CBaseSession::BeforeDelSession()
{
    Absent(__func__);
}

CBaseSession* CBaseSession::GetAnotherSession()
{
    Absent(__func__);
    return {};
}

void CBaseSession::SetHide(bool hide)
{
    Absent(__func__);
}

bool CBaseSession::IsFocusedSession()
{
    Absent(__func__);
    return {};
}

bool CBaseSession::IsTopestHostSessionFocused()
{
    Absent(__func__);
    return {};
}

bool CBaseSession::IsThisOrTopestHostSesssionFocused()
{
    Absent(__func__);
    return {};
}

void CBaseSession::SetLastSessionID(const CBaseSession* session)
{
    Absent(__func__);
}

void CBaseSession::SetDataLogicToUI(DataLogic2UI& data)
{
    Absent(__func__);
}

void CBaseSession::ChangeUI(const std::string& dialog)
{
    Absent(__func__);
}

std::string CBaseSession::GetTalkDuration()
{
    Absent(__func__);
    return {};
}

int CBaseSession::GetTalkDurationSec()
{
    Absent(__func__);
    return {};
}
