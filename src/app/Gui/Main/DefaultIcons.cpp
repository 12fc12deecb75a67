#include "DefaultIcons.h"
#include "CallLog.h"
#include "Menu.h"
#include "StyleUI.h"
#include "contacts.h"
#include "phonekit.h"
#include "prefs.h"
#include "screenscript.h"

static const std::string kTheme = "/phone/resource/theme/M52Image/common/";

void RegisterStyleImages()
{
    static const struct {
        int id;
        const char* file;
    } images[] = {
        {1, "arrows/combox_icon.png"}, {15, "widget/option_background.png"}, {16, "widget/option_selected.png"},
        {2, "widget/radio_on.png"},    {3, "widget/radio_off.png"},          {14, "menu/menu_cover.png"},
        {7, "arrows/scroll_up.png"},   {8, "arrows/scroll_down.png"},        {6, "scroll/scroll_bar.png"},
        {9, "scroll/scroll_block.png"},
    };
    for (const auto& image : images)
        myPxCache::RegisterImage(image.id, QString::fromStdString(kTheme + image.file));
}

void RegisterCommonUnitsDefaultIcons()
{
    CommonUnits_SetDefaultIcon(COMMONUNITS_ICON_CONTACT_IMAGE, kTheme + "contacts/default_contact_image.png");
}

void RegisterXmlBrowserDefaultIcons()
{
    static const std::pair<EXMLBrowserDefaultIconType, const char*> icons[] = {
        {XMLBROWSER_ICON_FORWARD, "FWD-Icon.png"},      {XMLBROWSER_ICON_DND, "DND.png"},
        {XMLBROWSER_ICON_MESSAGE, "TextMessage.png"},   {XMLBROWSER_ICON_NOTE, "note.png"},
        {XMLBROWSER_ICON_WARNING, "warning.png"},
    };
    for (const auto& [type, file] : icons)
        xmlbrowser_SetDefaultIcon(type, std::string("/phone/resource/xml_pic/") + file);
    xmlbrowser_SetDefaultIcon(XMLBROWSER_ICON_CONFERENCE, "");
}

void RegisterSettingDefaultIcons()
{
    static const std::pair<ESettingDefaultIconType, const char*> icons[] = {
        {SETTING_ICON_UNREAD, "message_in_unread.png"}, {SETTING_ICON_READ, "message_in_read.png"},
        {SETTING_ICON_DRAFT, "message_out_draft.png"},  {SETTING_ICON_SENDING, "message_out_sending.png"},
        {SETTING_ICON_SENT, "message_out_sent.png"},
    };
    for (const auto& [type, file] : icons)
        Setting_SetDefaultIcon(type, kTheme + "general/" + file);
}

void RegisterCallLogDefaultIcons()
{
    static const std::pair<ECallLogDefaultIconType, const char*> icons[] = {
        {CALLLOG_ICON_DIALLED, "call_out.png"},
        {CALLLOG_ICON_MISSED, "missedcall_big.png"},
        {CALLLOG_ICON_RECEIVED, "call_in.png"},
        {CALLLOG_ICON_FORWARDED, "forward_big.png"},
    };
    for (const auto& [type, file] : icons)
        CallLog_SetDefaultIcon(type, kTheme + "icon/" + file);
}

void RegisterDirectoryDefaultIcons()
{
    static const std::pair<EDirectoryDefaultIconType, const char*> icons[] = {
        {DIRECTORY_ICON_CONTACT, "contact_icon.png"},
        {DIRECTORY_ICON_GROUP, "contact_group.png"},
        {DIRECTORY_ICON_PHOTO, "default_photo.png"},
    };
    for (const auto& [type, file] : icons)
        Directory_SetDefaultIcon(type, kTheme + "contacts/" + file);
}

void RegisterMenuDefaultIcons()
{
    static const std::pair<int, const char*> icons[] = {
        {0, "menu_local_directory.png"},      {1, "menu_xmlphonebook.png"},
        {2, "menu_broadsoft_directory.png"},  {3, "menu_ldap_phonebook.png"},
        {4, "menu_uc_contact.png"},           {5, "menu_local_call_log.png"},
        {6, "menu_broadsoft_call_log.png"},   {8, "menu_call_forward.png"},
        {9, "menu_call_waiting.png"},         {10, "menu_aa.png"},
        {11, "menu_dss.png"},                 {12, "menu_dnd.png"},
        {13, "menu_intercom.png"},            {14, "menu_anonymous.png"},
        {15, "menu_advanced.png"},            {16, "menu_broadsoft_directory.png"},
        {17, "menu_broadsoft_call_log.png"},  {18, ""},                             // the folder itself
    };
    for (const auto& [type, file] : icons)
        Menu_SetDefaultIcon(EMenuDefaultIconType(type), kTheme + "menu/" + file);
}
