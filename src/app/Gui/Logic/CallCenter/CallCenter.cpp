#include "absent.h"

#include "CallCenter.h"

bool CallCenter_IsACDOn()
{
    Absent(__func__);
    return {};
}

int Get_ACDType()
{
    Absent(__func__);
    return {};
}

int ACD_GetAccountId()
{
    Absent(__func__);
    return {};
}

ACD_STATUS ACD_GetAcdStatus()
{
    Absent(__func__);
    return {};
}

int ACD_ReqLogin()
{
    Absent(__func__);
    return {};
}

int ACD_ReqChangeACDStatus(ACD_ACTION action)
{
    Absent(__func__);
    return {};
}

bool ACD_ProcessAfterLogin()
{
    Absent(__func__);
    return {};
}

void ACD_Sync_On()
{
    Absent(__func__);
}

bool CallCenter_IsCallInfoOn()
{
    Absent(__func__);
    return {};
}

bool CallCenter_IsTraceOn()
{
    Absent(__func__);
    return {};
}

bool CallCenter_IsDispCodeOn()
{
    Absent(__func__);
    return {};
}

bool CallCenter_IsEmergencyEscalationOn()
{
    Absent(__func__);
    return {};
}

int CallCenter_OriginatedTrace(int callId)
{
    Absent(__func__);
    return {};
}

int CallCenter_SendDispCode(const std::string& code, int callId)
{
    Absent(__func__);
    return {};
}

int CallCenter_EmergencyEscalation(const std::string& supervisor, int callId)
{
    Absent(__func__);
    return {};
}

bool CallCenter_IsEnableQueueStatusLightOn()
{
    Absent(__func__);
    return {};
}

ACD_QueueStatus ACD_GetQueueStatus()
{
    Absent(__func__);
    return {};
}

bool CallCenter_IsHotelingOn()
{
    Absent(__func__);
    return {};
}

int CallCenter_GetHotelingStatus()
{
    Absent(__func__);
    return {};
}

int Hoteling_GetAccountId()
{
    Absent(__func__);
    return {};
}

void Hoteling_GetDisplayName(std::string& out)
{
    Absent(__func__);
}

int CallCenter_Login(const std::string& user, const std::string& password)
{
    Absent(__func__);
    return {};
}

int CallCenter_Logout()
{
    Absent(__func__);
    return {};
}
