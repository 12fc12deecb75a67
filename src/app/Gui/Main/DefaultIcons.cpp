/*
 * Tells the modules of the user interface which picture files to use by default. Each function
 * pairs ids with file names, puts a folder in front and passes the full path to its module's
 * setter. The functions do not call one another and share only kTheme, so a picture is changed by
 * editing its table entry, and a new folder affects one function alone.
 */
#include "DefaultIcons.h"
#include "CallLog.h"
#include "Menu.h"
#include "StyleUI.h"
#include "contacts.h"
#include "phonekit.h"
#include "prefs.h"
#include "screenscript.h"

// File names are appended directly, so the closing slash is needed. The string is built during
// static initialisation, so the functions below must not be called from the initialiser of a
// static object in another file.
static const std::string kTheme = "/phone/resource/theme/M52Image/common/";

void RegisterStyleImages()
{
    // The ids are what the style code asks for, so they must stay unique and need not be in order.
    // Id 7, for instance, becomes kTheme followed by "arrows/scroll_up.png".
    static const std::pair<int, const char*> kImages[] = {
        {1, "arrows/combox_icon.png"}, {15, "widget/option_background.png"}, {16, "widget/option_selected.png"},
        {STYLE_RADIO_ON, "widget/radio_on.png"}, {STYLE_RADIO_OFF, "widget/radio_off.png"},
        {14, "menu/menu_cover.png"}, {7, "arrows/scroll_up.png"}, {8, "arrows/scroll_down.png"},
        {6, "scroll/scroll_bar.png"}, {9, "scroll/scroll_block.png"},
    };
    for (const auto& [id, file] : kImages)
        myPxCache::RegisterImage(id, QString::fromStdString(kTheme + file));
}

void RegisterCommonUnitsDefaultIcons()
{
    CommonUnits_SetDefaultIcon(COMMONUNITS_ICON_CONTACT_IMAGE, kTheme + "contacts/default_contact_image.png");
}

void RegisterXmlBrowserDefaultIcons()
{
    // The key is the module's own enumeration type, so a constant from another module's
    // enumeration does not compile here.
    static const std::pair<EXMLBrowserDefaultIconType, const char*> kIcons[] = {
        {XMLBROWSER_ICON_FORWARD, "FWD-Icon.png"},      {XMLBROWSER_ICON_DND, "DND.png"},
        {XMLBROWSER_ICON_MESSAGE, "TextMessage.png"},   {XMLBROWSER_ICON_NOTE, "note.png"},
        {XMLBROWSER_ICON_WARNING, "warning.png"},
    };
    for (const auto& [type, file] : kIcons)
        xmlbrowser_SetDefaultIcon(type, std::string("/phone/resource/xml_pic/") + file);
    // Kept out of the table because the loop would put the folder in front of its value.
    xmlbrowser_SetDefaultIcon(XMLBROWSER_ICON_CONFERENCE, "");
}

void RegisterSettingDefaultIcons()
{
    static const std::pair<ESettingDefaultIconType, const char*> kIcons[] = {
        {SETTING_ICON_UNREAD, "message_in_unread.png"}, {SETTING_ICON_READ, "message_in_read.png"},
        {SETTING_ICON_DRAFT, "message_out_draft.png"},  {SETTING_ICON_SENDING, "message_out_sending.png"},
        {SETTING_ICON_SENT, "message_out_sent.png"},
    };
    // A file name in the table is relative to "general/", so a picture from another theme folder
    // cannot simply be added to it.
    for (const auto& [type, file] : kIcons)
        Setting_SetDefaultIcon(type, kTheme + "general/" + file);
}

void RegisterCallLogDefaultIcons()
{
    static const std::pair<ECallLogDefaultIconType, const char*> kIcons[] = {
        {CALLLOG_ICON_DIALLED, "call_out.png"},
        {CALLLOG_ICON_MISSED, "missedcall_big.png"},
        {CALLLOG_ICON_RECEIVED, "call_in.png"},
        {CALLLOG_ICON_FORWARDED, "forward_big.png"},
    };
    for (const auto& [type, file] : kIcons)
        CallLog_SetDefaultIcon(type, kTheme + "icon/" + file);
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

void RegisterMenuDefaultIcons()
{
    // Two pictures serve two entries each: the network directory shares its file with the
    // directory server, and the network call log with the call log server. Replacing such a file
    // changes both entries; to tell them apart, give one a new file name.
    static const std::pair<EMenuDefaultIconType, const char*> kIcons[] = {
        {MENU_ICON_PHONEBOOK, "menu_local_directory.png"},
        {MENU_ICON_REMOTE_PHONEBOOK, "menu_xmlphonebook.png"},
        {MENU_ICON_NETWORK_DIRECTORY, "menu_broadsoft_directory.png"},
        {MENU_ICON_LDAP, "menu_ldap_phonebook.png"},
        {MENU_ICON_LOCATIONS, "menu_uc_contact.png"},
        {MENU_ICON_CALL_LOG, "menu_local_call_log.png"},
        {MENU_ICON_NETWORK_CALL_LOG, "menu_broadsoft_call_log.png"},
        {MENU_ICON_FORWARD, "menu_call_forward.png"},
        {MENU_ICON_CALL_WAITING, "menu_call_waiting.png"},
        {MENU_ICON_AUTO_ANSWER, "menu_aa.png"},
        {MENU_ICON_KEYS, "menu_dss.png"},
        {MENU_ICON_DND, "menu_dnd.png"},
        {MENU_ICON_INTERCOM, "menu_intercom.png"},
        {MENU_ICON_ANONYMOUS, "menu_anonymous.png"},
        {MENU_ICON_SETTINGS, "menu_advanced.png"},
        {MENU_ICON_DIRECTORY_SERVER, "menu_broadsoft_directory.png"},
        {MENU_ICON_CALL_LOG_SERVER, "menu_broadsoft_call_log.png"},
        {MENU_ICON_FOLDER, ""},
    };
    for (const auto& [type, file] : kIcons)
        Menu_SetDefaultIcon(type, kTheme + "menu/" + file);
}
