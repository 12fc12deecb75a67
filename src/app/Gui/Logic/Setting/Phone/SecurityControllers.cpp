#include "absent.h"

#include "SecurityControllers.h"

namespace NS_SETTING {

bool CSetPasswordController::SetPassword(std::string user, const PasswordData& data)
{
    Absent(__func__);
    return {};
}

PhoneLockType CPhoneLockModel::GetPhoneLock() const
{
    Absent(__func__);
    return {};
}

void CPhoneLockModel::SetPhoneLock(PhoneLockType type)
{
    Absent(__func__);
}

bool CPhoneLockController::GetPhoneLockData(PhoneLockData* data) const
{
    Absent(__func__);
    return {};
}

void CPhoneLockController::SetPhoneLockData(const PhoneLockData& data)
{
    Absent(__func__);
}

}

CUserModeController::CUserModeController()
{
    Absent(__func__);
}

void CUserModeController::SetUserMode(UserMode mode)
{
    Absent(__func__);
}

bool CUserModeController::ISConfigReadOnly(std::string key) const
{
    Absent(__func__);
    return {};
}

bool CUserModeController::ShouldConfigItemShow(std::string key) const
{
    Absent(__func__);
    return {};
}

bool CUserModeController::ShouldMenuShow(std::string menu) const
{
    Absent(__func__);
    return {};
}
