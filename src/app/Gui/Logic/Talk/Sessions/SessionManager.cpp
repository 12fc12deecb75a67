#include "absent.h"

#include "Manager/TalklogicManager.h"
#include "SessionManager.h"

CSessionManager* CSessionManager::GetInstance() { return &CTalklogicManager::GetInstance()->Sessions(); }

CSessionManager::~CSessionManager()
{
    Absent(__func__);
}

bool CSessionManager::AddSession(CBaseSession* session, const CBaseSession* after)
{
    Absent(__func__);
    return {};
}

CSingleSession* CSessionManager::NewSession(const CBaseSession* after)
{
    Absent(__func__);
    return {};
}

bool CSessionManager::DeleteSession(CBaseSession* session, bool closeChannel)
{
    Absent(__func__);
    return {};
}

void CSessionManager::ExitAllSession(const CBaseSession* except)
{
    Absent(__func__);
}

int CSessionManager::GetFocusedSessionID() const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsFocusedSession(int id) const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::SetFocusSession(CBaseSession* session)
{
    Absent(__func__);
    return {};
}

bool CSessionManager::SetFocusSession(int index)
{
    Absent(__func__);
    return {};
}

bool CSessionManager::SetFocusSessionByID(int id)
{
    Absent(__func__);
    return {};
}

void CSessionManager::SetFirstUnhideSessionFocused()
{
    Absent(__func__);
}

void CSessionManager::ResetFocusedSession(const CBaseSession* except)
{
    Absent(__func__);
}

void CSessionManager::ResetFocusedByLastSessionID(int lastId, const CBaseSession* except)
{
    Absent(__func__);
}

bool CSessionManager::ProcessBeforeSwitchSession()
{
    Absent(__func__);
    return {};
}

int CSessionManager::GetSessionListSize(bool onlyVisible) const
{
    Absent(__func__);
    return {};
}

int CSessionManager::GetAllSessionID(std::vector<int>& ids) const
{
    Absent(__func__);
    return {};
}

int CSessionManager::GetFocusedIndexOfUnhideSession() const
{
    Absent(__func__);
    return {};
}

std::list<DataLogic2UI> CSessionManager::GetSessionData(int start, int count) const
{
    Absent(__func__);
    return {};
}

int CSessionManager::GetAutoRedialSessionNum() const
{
    Absent(__func__);
    return {};
}

int CSessionManager::GetSRTPSessionNum() const
{
    Absent(__func__);
    return {};
}

int CSessionManager::GetCodecSessionNum(const std::string& codec) const
{
    Absent(__func__);
    return {};
}

int CSessionManager::GetNumberOfAllowTranTo() const
{
    Absent(__func__);
    return {};
}

CBaseSession* CSessionManager::GetSession(int id) const
{
    Absent(__func__);
    return {};
}

CBaseSession* CSessionManager::GetSessionByCallID(int callId) const
{
    Absent(__func__);
    return {};
}

CBaseRoutine* CSessionManager::FindRoutineByCallID(int callId) const
{
    Absent(__func__);
    return {};
}

CBaseRoutine* CSessionManager::FindRoutineByCallInfo(const CCallInfo* info) const
{
    Absent(__func__);
    return {};
}

CCallInfo* CSessionManager::GetBaseSessionCallInfo(CBaseSession* session) const
{
    Absent(__func__);
    return {};
}

CSingleSession* CSessionManager::GetFirstIncomingCallSession() const
{
    Absent(__func__);
    return {};
}

CCallInfo* CSessionManager::GetIncomingCallInfo() const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::GetIncomingCallName(std::string& name) const
{
    Absent(__func__);
    return {};
}

CSingleSession* CSessionManager::GetFirstSessionByBLAAccount(int accountId) const
{
    Absent(__func__);
    return {};
}

CSingleSession* CSessionManager::GetSessionByBLAIndex(int accountId, int blaIndex) const
{
    Absent(__func__);
    return {};
}

int CSessionManager::NewCallID() const
{
    Absent(__func__);
    return {};
}

void CSessionManager::HoldAllSession(const CBaseSession* except)
{
    Absent(__func__);
}

bool CSessionManager::UnHoldSessionByID(int id)
{
    Absent(__func__);
    return {};
}

void CSessionManager::ShowSessionAddToConf()
{
    Absent(__func__);
}

bool CSessionManager::EstablishLocalConf(CBaseSession* session)
{
    Absent(__func__);
    return {};
}

bool CSessionManager::RestartOtherTalkPaging(int id)
{
    Absent(__func__);
    return {};
}

void CSessionManager::ReBindLineDsskey(CDssKeyLine* key)
{
    Absent(__func__);
}

void CSessionManager::SendSessionStatusChangeURL(CCallInfo* info)
{
    Absent(__func__);
}
