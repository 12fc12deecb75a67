#include "featuresvc.h"
#include <cctype>
#include <cstring>
#include "BaseHelper.h"
#include "ServiceManagers.h"
#include "configParser.h"

static CCLIDManager& CallerId() { return *CCLIDManager::GetInstance(); }
static CRemoteOfficeManager& RemoteOffice() { return *CRemoteOfficeManager::GetInstance(); }
static CSimultaneousRingManager& SimultaneousRing() { return *CSimultaneousRingManager::GetInstance(); }

bool CLID_QueryAnonymousCallState(int line) { return CallerId().QueryAnonymousCallState(line); }
bool CLID_SetAnonymousCallState(bool on, int line) { return CallerId().SetAnonymousCallState(on, line); }
bool CLID_GetAnonymousCallState(int line) { return CallerId().GetAnonymousCallState(line); }
bool CLID_QueryAnonymousCallRejectionState(int line) { return CallerId().QueryAnonymousCallRejectionState(line); }
bool CLID_SetAnonymousCallRejectonState(bool on, int line)
{
    return CallerId().SetAnonymousCallRejectionState(on, line);
}
bool CLID_GetAnonymousCallRejectionState(int line) { return CallerId().GetAnonymousCallRejectionState(line); }
void CLID_CancelRequest() { CallerId().CancelRequest(); }

bool RO_QueryRemoteOffice(int line) { return RemoteOffice().QueryRemoteOffice(line); }
bool RO_SetRemoteOffice(bool on, const char* number, int line)
{
    return number && RemoteOffice().SetRemoteOffice(on, number, line);
}
bool RO_GetRemoteOfficeInfo(SRemoteOffice& out, int line) { return RemoteOffice().GetRemoteOfficeInfo(out, line); }
void RO_CancelRequest() { RemoteOffice().CancelRequest(); }

bool SRP_QuerySimultaneousRing(int line) { return SimultaneousRing().QuerySimultaneousRing(line); }
bool SRP_SetSimultaneousRing(const SSimultaneousRing& info, int line)
{
    return SimultaneousRing().SetSimultaneousRing(info, line);
}
bool SRP_GetSimultaneousRingInfo(SSimultaneousRing& out, int line)
{
    return SimultaneousRing().GetSimultaneousRingInfo(out, line);
}
bool SRP_CheckNumberExit(const char* number)
{
    SSimultaneousRing info;
    if (!number || !*number || !SRP_GetSimultaneousRingInfo(info, -1))
        return false;
    for (const SSimRingLocation& location : info.locations)
        if (location.address == number)
            return true;
    return false;
}
void SRP_CancelRequest() { SimultaneousRing().CancelRequest(); }

bool MBLT_QueryMobility(int) { return false; }
bool MBLT_SetMobility(const SMobility&, int) { return false; }
void MBLT_GetMobilityInfo(SMobility&, int) {}
void MBLT_CancelRequest() {}

bool GNF_QueryGnf(int) { return false; }
void GNF_GetGnfInfo(SGroupNightForward&, int) {}
void GNF_CancelRequest() {}

bool CFNR_SetForwardNotReachable(bool, const char*, int) { return false; }
bool CFNR_QueryForwardNotReachable(int) { return false; }
void CFNR_GetForwardNotReachableInfo(SCallForwardNotReachable&, int) {}
void CFNR_CancelRequest() {}

bool BWCallControl_IsAccountXSIEnable(int line)
{
    const auto isSet = [=](const char* key) {
        return !configParser_GetConfigString(configParser_GetAccountConfigName(key, line)).empty();
    };
    return line >= 0 && isSet("AccountBroadsoftXSIUserID") && isSet("AccountBroadsoftXSIHostAddr");
}

bool BWCallControl_SetAccountXSIPassword(const char* password, int line)
{
    if (line < 0 || !password)
        return false;
    configParser_SetConfigString(configParser_GetAccountConfigName("AccountBroadsoftXSIPassword", line), password);
    if (line == 0)
        CBaseHelper::SetXSINotif(true);
    return true;
}

bool BWCallControl_CheckPhoneNumberValid(const char* text, int maxLength)
{
    const size_t length = text ? strlen(text) : 0;
    if (length == 0 || length > static_cast<size_t>(maxLength < 0 ? 0 : maxLength))
        return false;
    for (const char* c = text; *c; ++c)
        if (!isdigit(static_cast<unsigned char>(*c)) && *c != '-' && *c != ' ' && (*c != '+' || c != text))
            return false;
    return true;
}
