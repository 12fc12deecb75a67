#include "absent.h"

#include "CallInfo.h"

CCallInfo::~CCallInfo()
{
    Absent(__func__);
}

bool CCallInfo::SetRemoteInfo(const sipua_user_info_t* info, bool)
{
    Absent(__func__);
    return {};
}

void CCallInfo::SetOriginalRemoteInfo()
{
    Absent(__func__);
}

void CCallInfo::SetContactInfo(bool)
{
    Absent(__func__);
}

bool CCallInfo::SetVideoPhoneContact()
{
    Absent(__func__);
    return {};
}

void CCallInfo::SendActionURL(ACTION_URL_EVENT event, CBaseSession* session)
{
    Absent(__func__);
}

void CCallInfo::SendHoldMsg(bool hold)
{
    Absent(__func__);
}

int CCallInfo::GetAccountID() const
{
    Absent(__func__);
    return {};
}

int CCallInfo::GetBLAType() const
{
    Absent(__func__);
    return {};
}

int CCallInfo::GetConfType() const
{
    Absent(__func__);
    return {};
}

bool CCallInfo::IsTLSEncrypt() const
{
    Absent(__func__);
    return {};
}

std::string CCallInfo::GetAccountRing() const
{
    Absent(__func__);
    return {};
}

std::string CCallInfo::GetContactRing() const
{
    Absent(__func__);
    return {};
}

bool CCallInfo::IsHDTalking() const
{
    Absent(__func__);
    return {};
}

void CCallInfo::SetCallDuration(int seconds)
{
    Absent(__func__);
}

void CCallInfo::SetVPMParam()
{
    Absent(__func__);
}

void CCallInfo::SetVideoPositionToVPMParam()
{
    Absent(__func__);
}
