#include "prefs.h"
#include <map>
#include <optional>
#include "AnonymousCallController.h"
#include "AutoAnswerController.h"
#include "DateAndTimeController.h"
#include "DisplayController.h"
#include "NetworkController.h"
#include "ResetAndRebootController.h"
#include "SecurityControllers.h"
#include "SettingAccess.h"
#include "SoundController.h"
#include "TextMessageController.h"
#include "VoiceMailController.h"
#include "etlMsgHandler.h"
#include "messages.h"

using namespace NS_SETTING;

// Start and end

static int OnConfigChange(msgObject& msg) { return CNetworkController::GetInstance()->OnConfigureMessage(msg); }

static int OnTimeZones(msgObject&) { return CDateAndTimeController::GetInstance()->ReloadTimeZoneList(); }

static int OnReboot(msgObject& msg)
{
    const int mode = static_cast<int>(msg.wParam);
    return CResetAndRebootController::GetInstance()->RebootNow(mode ? mode : 1);
}

static std::optional<CMessageHandlers> g_messages;

extern "C" void Setting_RegisterMessage()
{
    g_messages.emplace({
        MessageRow{BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, OnConfigChange},
        MessageRow{MSG_UPDATE_TIMEZONE,     MSG_UPDATE_TIMEZONE,     OnTimeZones},
        MessageRow{BROAD_MSG_REBOOT,        BROAD_MSG_REBOOT,        OnReboot},
    });
}

extern "C" void Setting_UnRegisterMessage() { g_messages.reset(); }

// The pages that handle messages from the start on
template <class Page>
static void Make() { Page::GetInstance(); }

static constexpr struct { void (*make)(), (*release)(); } kPages[] = {
    {Make<CVoiceMailController>,     CVoiceMailController::ReleaseInstance},
    {Make<CTextMessageController>,   CTextMessageController::ReleaseInstance},
    {Make<CAutoAnswerController>,    CAutoAnswerController::ReleaseInstance},
    {Make<CAnonymousCallController>, CAnonymousCallController::ReleaseInstance},
    {Make<CNetworkController>,       CNetworkController::ReleaseInstance},
};

void Setting_Init()
{
    for (const auto& page : kPages)
        page.make();
    CSetPasswordController::GetInstance()->KeepPasswords();
}

void Setting_Final()
{
    for (const auto& page : kPages)
        page.release();
}

// Users

void Setting_SetUserMode(UserMode mode) { CUserModeController::GetInstance()->SetUserMode(mode); }
UserMode Setting_GetUserMode() { return CUserModeController::GetInstance()->GetUserMode(); }
bool Setting_ISConfigReadOnly(std::string key) { return CUserModeController::GetInstance()->ISConfigReadOnly(key); }
bool Setting_ShouldConfigItemShow(std::string key)
{
    return CUserModeController::GetInstance()->ShouldConfigItemShow(key);
}
bool Setting_ShouldMenuShow(std::string menu) { return CUserModeController::GetInstance()->ShouldMenuShow(menu); }

std::string Setting_GetUserNameByUserMode(UserMode mode)
{
    switch (mode) {
        case USER_MODE_USER: return "user";
        case USER_MODE_VAR: return "var";
        case USER_MODE_ADMIN: return "admin";
        default: return "";
    }
}

std::string Setting_GetUserDisplayName(std::string user)
{
    static constexpr struct { const char *user, *key; } kKeys[] = {
        {"admin", "UserNameAdmin"}, {"var", "UserNameVar"}, {"user", "UserNameUser"},
    };
    for (const auto& row : kKeys) {
        const std::string name = user == row.user ? ReadText(row.key) : "";
        if (!name.empty())
            return name;
    }
    return user;
}

// Display and sound

int Setting_GetCurrentBacklightLevel()
{
    DisplayGeneralData data;
    CDisplayController::GetInstance()->GetGeneralData(&data);
    return data.activeLevel;
}
int Setting_GetCurrentContrastLevel() { return CContrastController::GetInstance()->GetCurrentContrastLevel(); }
std::string Setting_GetCurrentTheme() { return CDisplayController::GetInstance()->GetCurrentTheme(); }
std::string Setting_GetCurrentWallpaper() { return CDisplayController::GetInstance()->GetCurrentWallpaper(); }
std::string Setting_GetCurrentRing() { return CSoundController::GetInstance()->GetCurrentRingPath(); }

// Messages

extern "C" bool Setting_GetVoiceMailList(VoiceMailInfoListData* list)
{
    return list && CVoiceMailController::GetInstance()->GetInfoList(list);
}
int Setting_OnMsgKeyPress() { return CVoiceMailController::GetInstance()->OnMsgKeyPress(); }
int Setting_GetAccountUnRead(int accountId)
{
    return CTextMessageController::GetInstance()->GetAccountUnRead(accountId);
}
int Setting_GetTotalUnReadMessage() { return CTextMessageController::GetInstance()->GetTotalUnRead(); }

static std::map<ESettingDefaultIconType, std::string> g_icons;

void Setting_SetDefaultIcon(ESettingDefaultIconType type, const std::string& path) { g_icons[type] = path; }
std::string Setting_GetDefaultIcon(ESettingDefaultIconType type) { return g_icons[type]; }
