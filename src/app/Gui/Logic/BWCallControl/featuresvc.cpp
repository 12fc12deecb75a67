#include "absent.h"

#include "featuresvc.h"

bool CLID_QueryAnonymousCallState(int line)
{
    Absent(__func__);
    return {};
}

bool CLID_SetAnonymousCallState(bool on, int line)
{
    Absent(__func__);
    return {};
}

bool CLID_GetAnonymousCallState(int line)
{
    Absent(__func__);
    return {};
}

bool CLID_QueryAnonymousCallRejectionState(int line)
{
    Absent(__func__);
    return {};
}

bool CLID_SetAnonymousCallRejectonState(bool on, int line)
{
    Absent(__func__);
    return {};
}

bool CLID_GetAnonymousCallRejectionState(int line)
{
    Absent(__func__);
    return {};
}

void CLID_CancelRequest()
{
    Absent(__func__);
}

bool RO_QueryRemoteOffice(int line)
{
    Absent(__func__);
    return {};
}

bool RO_SetRemoteOffice(bool on, const char* number, int line)
{
    Absent(__func__);
    return {};
}

bool RO_GetRemoteOfficeInfo(SRemoteOffice& out, int line)
{
    Absent(__func__);
    return {};
}

void RO_CancelRequest()
{
    Absent(__func__);
}

bool SRP_QuerySimultaneousRing(int line)
{
    Absent(__func__);
    return {};
}

bool SRP_SetSimultaneousRing(const SSimultaneousRing& info, int line)
{
    Absent(__func__);
    return {};
}

bool SRP_GetSimultaneousRingInfo(SSimultaneousRing& out, int line)
{
    Absent(__func__);
    return {};
}

bool SRP_CheckNumberExit(const char* number)
{
    Absent(__func__);
    return {};
}

void SRP_CancelRequest()
{
    Absent(__func__);
}

bool MBLT_QueryMobility(int line)
{
    Absent(__func__);
    return {};
}

bool MBLT_SetMobility(const SMobility& info, int line)
{
    Absent(__func__);
    return {};
}

void MBLT_GetMobilityInfo(SMobility& out, int line)
{
    Absent(__func__);
}

void MBLT_CancelRequest()
{
    Absent(__func__);
}

bool GNF_QueryGnf(int line)
{
    Absent(__func__);
    return {};
}

void GNF_GetGnfInfo(SGroupNightForward& out, int line)
{
    Absent(__func__);
}

void GNF_CancelRequest()
{
    Absent(__func__);
}

bool CFNR_SetForwardNotReachable(bool on, const char* number, int line)
{
    Absent(__func__);
    return {};
}

bool CFNR_QueryForwardNotReachable(int line)
{
    Absent(__func__);
    return {};
}

void CFNR_GetForwardNotReachableInfo(SCallForwardNotReachable& out, int line)
{
    Absent(__func__);
}

void CFNR_CancelRequest()
{
    Absent(__func__);
}

bool BWCallControl_IsAccountXSIEnable(int line)
{
    Absent(__func__);
    return {};
}

bool BWCallControl_SetAccountXSIPassword(const char* password, int line)
{
    Absent(__func__);
    return {};
}

bool BWCallControl_CheckPhoneNumberValid(const char* text, int maxLength)
{
    Absent(__func__);
    return {};
}
