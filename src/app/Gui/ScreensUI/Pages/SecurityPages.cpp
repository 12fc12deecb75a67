// Passwords, the user's level, and the phone lock.
#include "KeyGuard.h"
#include "Language.h"
#include "PageHelp.h"
#include "PageTable.h"
#include "SecurityControllers.h"
#include "TalkUI.h"
#include "configParser.h"
#include "messages.h"
#include "phonekit.h"
#include "prefs.h"

using namespace NS_SETTING;

// Lets the user change passwords, switch the user level, and set, start and end the phone lock.
// Most pages are forms whose save function returns the reason for a refusal, or an empty text when
// all went well. Password and UserLevel check the password of the user chosen in the form, who
// need not be the current one. LockNow stores the lock settings before it locks, and Unlock takes
// either a PIN or an emergency number.
static Form Password(CPage&)
{
    struct NewPassword {
        int user;
        std::string before, after, again;
    };
    return MakeForm<NewPassword>(
        {Setting_GetUserMode(), "", "", ""},
        {{"User", &NewPassword::user, Numbered({"user", "var", "admin"})},
         {"Old password", &NewPassword::before, EDIT_TYPE_PASSWORD},
         {"New password", &NewPassword::after, EDIT_TYPE_PASSWORD},
         {"New password again", &NewPassword::again, EDIT_TYPE_PASSWORD}},
        [](const NewPassword& data, bool) -> std::string {
            if (data.after.empty())
                return "Enter a new password.";
            if (data.after != data.again)
                return "The new passwords do not match.";
            // The field holds the number of the choice, which is cast to UserMode, so the order of
            // the names in the form must follow that enumeration.
            const std::string user = Setting_GetUserNameByUserMode(UserMode(data.user));
            if (!CommonUnits_IsPasswordMatched(user, data.before))
                return "The old password is wrong.";
            return CSetPasswordController::GetInstance()->SetPassword(user, {data.before, data.after})
                       ? ""
                       : GetLanguageHelper()->TranslateText("No space left!").toStdString();
        });
}

static Form UserLevel(CPage&)
{
    struct Level {
        int mode;
        std::string password;
    };
    return MakeForm<Level>({Setting_GetUserMode(), ""},
                           {{"User", &Level::mode, Numbered({"user", "var", "admin"})},
                            {"Password", &Level::password, EDIT_TYPE_PASSWORD}},
                           [](const Level& level, bool) {
                               const std::string user = Setting_GetUserNameByUserMode(UserMode(level.mode));
                               if (!CommonUnits_IsPasswordMatched(user, level.password))
                                   return "The password is wrong.";
                               // Reached only after the password has matched, also when changing
                               // to a lower level.
                               Setting_SetUserMode(UserMode(level.mode));
                               return "";
                           });
}

static Form KeyLock(CPage&)
{
    const std::vector<int> locks = {1, 2, 3, 4};
    Form form = SettingsForm(
        ST_PHONELOCK,
        {{"Lock", "PhoneLock", "PhoneKeyboardLock", Numbered({"Nothing", "Keys and calls", "Keys only"})},
         {"Lock automatically", "LockEnable", "PhoneLockEnable", {}, locks},
         {"After (seconds)", "LockTimeout", "PhoneLockTimeout", {}, locks}});
    // The old save function is copied into the lambda before form.save is replaced; a call to
    // form.save from inside would call itself without end. The controller is told after a
    // successful save, so that the configuration already has the new value when it is read.
    form.save = [save = form.save](bool changed) {
        const std::string reason = save(changed);
        if (changed && reason.empty())          // also sends SETTING_MSG_PHONE_LOCK
            CPhoneLockController::GetInstance()->SetPhoneLockData({configParser_GetConfigInt("PhoneLock")});
        return reason;
    };
    return form;
}

static void LockNow(CPage& page)
{
    // A refused setting leaves the phone unlocked, so the lock never starts with values other than
    // those on screen. The cast holds because KeyLock makes this page a form.
    if (static_cast<CFormPage&>(page).Store())
        keyGuard_LockNow();
}

static Form Unlock(CPage& page)
{
    const bool hasPin = !configParser_GetConfigString("UnlockPIN").empty();
    const FieldOf<OneText> field{hasPin ? "PIN" : "No PIN: press OK", &OneText::text, EDIT_TYPE_PASSWORD};
    return MakeForm<OneText>({}, {field}, [&page, hasPin](const OneText& pin, bool) {
        const bool right = CommonUnits_IsPinRight(pin.text);
        // The PIN is tested first: if it happens to be 112, typing it unlocks and does not call.
        // Without a PIN, any other text unlocks, but an emergency number is still dialled.
        if (!right && keyGuard_IsEmergencyNumber(pin.text.c_str())) {
            Dial({pin.text});
        } else if (right || !hasPin) {
            keyGuard_Lock(false);
        } else {
            page.Close();
            OpenPage("keyguard_unlock");        // so that the next digits are a PIN, not a number to call
            talkUI_TellHere("The PIN is wrong");        // a box would hide the new PIN, and take its OK
        }
        // Also for a wrong PIN, since the user has been told already and the form that would show
        // the reason is closed.
        return "";
    });
}

const std::vector<PageEntry> kSecurityPages = {
    {"password", "Password", "menu/lock", Password},
    {"user_level",
     "User",
     "menu/lock",
     UserLevel,
     {},
     {},
     [] { return Setting_GetUserNameByUserMode(Setting_GetUserMode()); }},
    {"key_lock", "Phone lock", "menu/lock", KeyLock, {{"Lock Now", LockNow}}},
    {"keyguard_unlock", "Locked", "", Unlock},
};
