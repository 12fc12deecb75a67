#include "absent.h"

#include "AutoProvisionController.h"

namespace NS_SETTING {

bool CAutoProvisionController::GetAutoProvisionData(AutoProvisionData* data) const
{
    Absent(__func__);
    return {};
}

void CAutoProvisionController::SetAutoProvisionData(const AutoProvisionData& data)
{
    Absent(__func__);
}

bool CAutoProvisionController::BeginAutoProvision()
{
    Absent(__func__);
    return {};
}

bool CSetAesKeyController::GetAesKeyData(AesKeyData* data) const
{
    Absent(__func__);
    return {};
}

void CSetAesKeyController::SetAesKeyData(const AesKeyData& data)
{
    Absent(__func__);
}

}
