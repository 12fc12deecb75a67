#include "absent.h"

#include "StatusController.h"

namespace NS_SETTING {

std::string CStatusModel::GetModel() const
{
    Absent(__func__);
    return {};
}

std::string CStatusModel::GetHardWare() const
{
    Absent(__func__);
    return {};
}

std::string CStatusModel::GetFirmware() const
{
    Absent(__func__);
    return {};
}

std::string CStatusModel::GetProductId() const
{
    Absent(__func__);
    return {};
}

void CStatusModel::SetModel(const std::string& model)
{
    Absent(__func__);
}

void CStatusModel::SetProductId(const std::string& id)
{
    Absent(__func__);
}

bool CStatusController::GetPhoneStatusData(PhoneStatusData* data) const
{
    Absent(__func__);
    return {};
}

bool CStatusController::GetPhoneNetworkStatus(PhoneNetworkStatusData* data) const
{
    Absent(__func__);
    return {};
}

bool CStatusController::GetPhoneIPv4NetworkStatus(PhoneNetworkStatusData* data) const
{
    Absent(__func__);
    return {};
}

bool CStatusController::GetPhoneIPv6NetworkStatus(PhoneNetworkStatusData* data) const
{
    Absent(__func__);
    return {};
}

bool CStatusController::GetPhoneAccountStatus(AccountStatusListData* list) const
{
    Absent(__func__);
    return {};
}

}
