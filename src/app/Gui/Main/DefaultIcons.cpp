#include "DefaultIcons.h"
#include "contacts.h"
#include "phonekit.h"
#include "prefs.h"

static const std::string kTheme = "/phone/resource/theme/M52Image/common/";

void RegisterCommonUnitsDefaultIcons()
{
    CommonUnits_SetDefaultIcon(COMMONUNITS_ICON_CONTACT_IMAGE, kTheme + "contacts/default_contact_image.png");
}

void RegisterSettingDefaultIcons()
{
    static const std::pair<ESettingDefaultIconType, const char*> kIcons[] = {
        {SETTING_ICON_UNREAD, "message_in_unread.png"}, {SETTING_ICON_READ, "message_in_read.png"},
        {SETTING_ICON_DRAFT, "message_out_draft.png"},  {SETTING_ICON_SENDING, "message_out_sending.png"},
        {SETTING_ICON_SENT, "message_out_sent.png"},
    };
    for (const auto& [type, file] : kIcons)
        Setting_SetDefaultIcon(type, kTheme + "general/" + file);
}

void RegisterDirectoryDefaultIcons()
{
    static const std::pair<EDirectoryDefaultIconType, const char*> kIcons[] = {
        {DIRECTORY_ICON_CONTACT, "contact_icon.png"},
        {DIRECTORY_ICON_GROUP, "contact_group.png"},
        {DIRECTORY_ICON_PHOTO, "default_photo.png"},
    };
    for (const auto& [type, file] : kIcons)
        Directory_SetDefaultIcon(type, kTheme + "contacts/" + file);
}
