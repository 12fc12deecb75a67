#include "absent.h"

#include "XSIActionHelper.h"

CXSIActionHelper* CXSIActionHelper::GetInstance()
{
    static auto* const instance = new CXSIActionHelper;
    return instance;
}

CXSIActionHelper::CXSIActionHelper(const std::string& fileName) : m_strFileName()
{
    Absent(__func__);
}

CXSIActionHelper::~CXSIActionHelper()
{
    Absent(__func__);
}

XSI_RESULT CXSIActionHelper::DoAction(CXSIActionCmdBase* cmd, const std::string& group, int& requestId, int line)
{
    Absent(__func__);
    return {};
}

void CXSIActionHelper::CancelSpecificRequest(int requestId)
{
    Absent(__func__);
}

void CXSIActionHelper::CancelGroupRequest(const std::string& group)
{
    Absent(__func__);
}

void CXSIActionHelper::CancelAllRequest()
{
    Absent(__func__);
}

void CXSIActionHelper::OnNetworkException()
{
    Absent(__func__);
}

bool CXSIActionHelper::GetUserInfo(int line)
{
    Absent(__func__);
    return {};
}

void CXSIActionHelper::SetUserId(const std::string& userId)
{
    Absent(__func__);
}

void CXSIActionHelper::SetHost(const std::string& host)
{
    Absent(__func__);
}

void CXSIActionHelper::SetPort(unsigned port)
{
    Absent(__func__);
}

void CXSIActionHelper::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

CXSIActionHelper::SActionMeta::~SActionMeta()
{
    Absent(__func__);
}

std::list<CXSIActionHelper::SActionMeta>::iterator CXSIActionHelper::FindAction(const NS_TA::CTaskAction* action)
{
    Absent(__func__);
    return {};
}

std::string CXSIActionHelper::GetFullURL(const CXSIActionCmdBase* cmd) const
{
    Absent(__func__);
    return {};
}

void CXSIActionHelper::UpdateCmdURLPrefix()
{
    Absent(__func__);
}

std::string CXSIActionHelper::GetUniqueTmpFileName() const
{
    Absent(__func__);
    return {};
}
