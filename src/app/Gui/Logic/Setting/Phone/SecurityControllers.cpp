#include "SecurityControllers.h"
#include "ItemLevel.h"
#include "SettingAccess.h"
#include "etlIni.h"
#include "filePassword.h"
#include "messages.h"
#include "trace.h"

namespace NS_SETTING {

bool CSetPasswordController::SetPassword(std::string user, const PasswordData& data)
{
    filePassword users;
    users.MoveToOldName(Setting_GetUserDisplayName(user), user);
    return users.IsRightUserPassword(user.c_str(), data.oldPassword.c_str()) &&
           users.SetUserPassword(user.c_str(), data.newPassword.c_str()) && users.SaveToFile();
}

void CSetPasswordController::KeepPasswords()
{
    filePassword users;
    bool hasMoved = false;
    for (const char* user : {"admin", "var", "user"})
        hasMoved |= users.MoveToOldName(Setting_GetUserDisplayName(user), user);
    if (hasMoved && !users.SaveToFile())
        app_log(MODULE_SETTINGS, 3, "cannot save the passwords\n");
}

PhoneLockType CPhoneLockModel::GetPhoneLock() const
{
    const int type = ReadNumber("PhoneLock");
    return type >= 1 && type <= 4 ? type : 0;
}

void CPhoneLockModel::SetPhoneLock(PhoneLockType type)
{
    Write("PhoneLock", type);
    Tell(SETTING_MSG_PHONE_LOCK, type);
}

bool CPhoneLockController::GetPhoneLockData(PhoneLockData* data) const { return Fill(data, {m_model.GetPhoneLock()}); }
void CPhoneLockController::SetPhoneLockData(const PhoneLockData& data) { m_model.SetPhoneLock(data.type); }

}

using NS_SETTING::ReadNumber, NS_SETTING::ReadText;

static bool AreLevelsUsed() { return ReadNumber("AdvancedVarEnabled") != 0; }

CUserModeController::CUserModeController()
    : m_mode(ReadNumber("AdvancedVarEnabled") == 1 ? USER_MODE_USER : USER_MODE_ADMIN)
{
}

void CUserModeController::SetUserMode(UserMode mode)
{
    m_mode = mode;
    app_log(MODULE_SETTINGS, 6, "CUserModeController::SetUserMode [%d]\n", mode);
}

bool CUserModeController::ISConfigReadOnly(std::string key) const
{
    return AreLevelsUsed() && !ItemLevel_MayChange(key, m_mode, true);
}

bool CUserModeController::ShouldConfigItemShow(std::string key) const
{
    return !AreLevelsUsed() || ItemLevel_MaySee(key, m_mode, true);
}

bool CUserModeController::ShouldMenuShow(std::string menu) const
{
    if (menu.empty() || !AreLevelsUsed())
        return true;
    const std::string level(etlGetRegistryString("/config/user/WebItemsLevel.cfg", "GUI", menu.c_str(), "0"));
    return level.empty() || m_mode >= level[0] - '0';
}
