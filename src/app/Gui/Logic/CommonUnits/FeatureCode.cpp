#include "absent.h"

#include "FeatureCode.h"

bool CCodeInfo::SetOnCode(const char* code)
{
    Absent(__func__);
    return {};
}

bool CCodeInfo::SetOffCode(const char* code)
{
    Absent(__func__);
    return {};
}

const std::string& CCodeInfo::GetSendOffCode() const
{
    Absent(__func__);
    return Nothing<const std::string>();
}

void CCodeInfo::SetSendFlag(bool on)
{
    Absent(__func__);
}

void CCodeInfo::OnSendOnCode()
{
    Absent(__func__);
}

void CCodeInfo::OnSendOffCode()
{
    Absent(__func__);
}

CFeatureCode::CFeatureCode()
{
    Absent(__func__);
}

CFeatureCode* CFeatureCode::GetInstance()
{
    static auto* const instance = new CFeatureCode;
    return instance;
}

bool CFeatureCode::SendCodeToServer(int accountId, const std::string& code)
{
    Absent(__func__);
    return {};
}

bool CFeatureCode::SendOnCode(int accountId, CCodeInfo& codes)
{
    Absent(__func__);
    return {};
}

bool CFeatureCode::SendOffCode(int accountId, CCodeInfo& codes)
{
    Absent(__func__);
    return {};
}

bool CFeatureCode::SendForwardOnCode(int accountId, CCodeInfo& codes, const std::string& target)
{
    Absent(__func__);
    return {};
}

bool CFeatureCode::IsSkipCodeSend(int sendType, int accountId)
{
    Absent(__func__);
    return {};
}

int CFeatureCode::ProcessSIPMsg(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int CFeatureCode::OnTimer(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CFeatureCode::AddInitSendType(int sendType)
{
    Absent(__func__);
}

int CFeatureCode::GetRandNumber() const
{
    Absent(__func__);
    return {};
}
