#include "absent.h"

#include "ForwardControllers.h"

namespace NS_SETTING {

bool CCallForwardController::GetForwardDataByType(ForwardData* data, ForwardType type, int accountId) const
{
    Absent(__func__);
    return {};
}

bool CCallForwardController::SetForwardDataByType(ForwardType type, const ForwardData& data, int accountId)
{
    Absent(__func__);
    return {};
}

bool CCallForwardController::IsForwardEnable(ForwardType type, int accountId) const
{
    Absent(__func__);
    return {};
}

bool CCallForwardController::IsAlwaysForwardEnable(int accountId) const
{
    Absent(__func__);
    return {};
}

bool CCallForwardController::IsBusyForwardEnable(int accountId) const
{
    Absent(__func__);
    return {};
}

bool CCallForwardController::IsNoAnswerForwardEnable(int accountId) const
{
    Absent(__func__);
    return {};
}

bool CCallForwardController::GetPhoneForwardDataByType(ForwardData* data, ForwardType type) const
{
    Absent(__func__);
    return {};
}

bool CCallForwardController::SetPhoneForwardDataByType(ForwardType type, const ForwardData& data)
{
    Absent(__func__);
    return {};
}

bool CCallForwardController::GetCustomForwardDataByType(ForwardData* data, ForwardType type, int accountId) const
{
    Absent(__func__);
    return {};
}

bool CCallForwardController::SetCustomForwardDataByType(ForwardType type, const ForwardData& data, int accountId)
{
    Absent(__func__);
    return {};
}

bool CDndController::GetDndData(DndData* data, int accountId) const
{
    Absent(__func__);
    return {};
}

bool CDndController::SetDndData(const DndData& data, int accountId)
{
    Absent(__func__);
    return {};
}

bool CFWDInternationalController::GetFWDInternationalData(FWDInternationalData* data) const
{
    Absent(__func__);
    return {};
}

void CFWDInternationalController::SetFWDInternationalData(const FWDInternationalData& data)
{
    Absent(__func__);
}

}
