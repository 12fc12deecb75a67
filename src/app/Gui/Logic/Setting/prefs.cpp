#include "absent.h"

#include "prefs.h"

void Setting_RegisterMessage()
{
    Absent(__func__);
}

void Setting_Init()
{
    Absent(__func__);
}

void Setting_Final()
{
    Absent(__func__);
}

void Setting_UnRegisterMessage()
{
    Absent(__func__);
}

void Setting_SetUserMode(UserMode mode)
{
    Absent(__func__);
}

UserMode Setting_GetUserMode()
{
    Absent(__func__);
    return {};
}

bool Setting_ISConfigReadOnly(std::string key)
{
    Absent(__func__);
    return {};
}

bool Setting_ShouldConfigItemShow(std::string key)
{
    Absent(__func__);
    return {};
}

bool Setting_ShouldMenuShow(std::string menu)
{
    Absent(__func__);
    return {};
}

std::string Setting_GetUserNameByUserMode(UserMode mode)
{
    Absent(__func__);
    return {};
}

std::string Setting_GetUserDisplayName(std::string user)
{
    Absent(__func__);
    return {};
}

int Setting_GetCurrentBacklightLevel()
{
    Absent(__func__);
    return {};
}

int Setting_GetCurrentContrastLevel()
{
    Absent(__func__);
    return {};
}

std::string Setting_GetCurrentTheme()
{
    Absent(__func__);
    return {};
}

std::string Setting_GetCurrentWallpaper()
{
    Absent(__func__);
    return {};
}

std::string Setting_GetCurrentRing()
{
    Absent(__func__);
    return {};
}

bool Setting_GetVoiceMailList(VoiceMailInfoListData* list)
{
    Absent(__func__);
    return {};
}

int Setting_OnMsgKeyPress()
{
    Absent(__func__);
    return {};
}

int Setting_GetAccountUnRead(int accountId)
{
    Absent(__func__);
    return {};
}

int Setting_GetTotalUnReadMessage()
{
    Absent(__func__);
    return {};
}

void Setting_SetDefaultIcon(ESettingDefaultIconType type, const std::string& path)
{
    Absent(__func__);
}

std::string Setting_GetDefaultIcon(ESettingDefaultIconType type)
{
    Absent(__func__);
    return {};
}
