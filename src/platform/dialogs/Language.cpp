/*
 * Replaces texts by better English ones with two fixed tables, one for messages and captions and
 * one for key labels. Each table is built at its first use and never changes afterwards. A text
 * without an entry comes back as it was, so callers can pass any text through, including one that
 * is already translated. The only language offered is English, and all callers share one helper
 * object, which holds no state of its own.
 */
#include "Language.h"
#include <QHash>
#include <QString>

// The language passed in is ignored, and no table depends on this call: translating works before
// it and after UninitializeLangHelper.
void CLanguageHelper::InitializeLangHelper(const std::string&) {}
void CLanguageHelper::UninitializeLangHelper() {}
// Better English for texts that other code keeps word for word. The web pages' table is "language/English.js".
QString CLanguageHelper::TranslateText(const QString& text)
{
    // The left side must match the whole text exactly, with its case, its spelling mistakes and
    // the blank before a "!". Correcting "IPv6 Defaut Gateway" here would leave that caption
    // untranslated, which is why the correct spelling has an entry of its own. Several left sides
    // may share one right side, as both VLAN ID messages do. No right side is also a left side, so
    // translating a text twice gives the same result as once; keep this when adding entries.
    static const QHash<QString, QString> kTexts{
        {"Cable Disconnect", "Cable unplugged"},
        {"IP Conflicted", "IP conflict"},
        {"Share line unavailable", "The shared line is not available"},
        {"Contact name already existed!", "There is already a contact with this name."},
        {"Group name already existed!", "There is already a group with this name."},
        {"Contact not existed!", "This contact is no longer there."},
        {"Group not existed!", "This group is no longer there."},
        {"Invalid group id!", "This group is no longer there."},
        {"Contact is syncing!", "The phone is still reading its contacts. Try again in a moment."},
        {"Sorry,Only 30 Blacklists are allowed!", "The blacklist is full. It holds 30 contacts."},
        {"Contact is not local!", "This contact is already blocked."},
        {"Contact is not black!", "This contact is not blocked."},
        {"Args Error!", "Enter a name."},
        {"No space left!", "The phone's memory is full. Delete something and try again."},
        {"Park Failed:Bad Request", "Parking failed"},
        {"Park Failed:Forbidden", "Parking is not allowed"},
        {"Park Failed:Time out", "Parking failed: no answer"},
        {"Park Failed:Unknown", "Parking failed"},
        {"Park Failed:auth error", "Parking failed: login refused"},
        {"Park Failed:server error", "Parking failed: server error"},
        {"Retrieve Failed.", "The parked call could not be retrieved."},
        {"Startwise", "Setup"},
        {"Redirector", "Setup"},
        {"Update, ok or cancel?", "Set up this phone now?"},
        {"Config Updating", "Fetching the settings…"},
        {"Update Skipped", "Setup skipped"},
        {"Update finish", "Setup finished"},
        {"Network Checking...", "Checking the network…"},
        {"Network changed. Rebooting", "Network settings changed. Restarting…"},
        {"Sending Provision Requests...", "Looking for a server…"},
        {"Redirct Updating Failed", "The settings could not be fetched"},
        {"IP Mode", "IPv4 or IPv6"},
        {"IPv4 WAN Type", "IPv4 address from"},
        {"IPv6 WAN Type", "IPv6 address from"},
        {"IPv4 IP", "IPv4 address"},
        {"IPv6 IP", "IPv6 address"},
        {"IPv4 Subnet Mask", "IPv4 subnet mask"},
        {"IPv6 IP Prefix", "IPv6 prefix"},
        {"IPv6 Prifix", "IPv6 prefix"},
        {"IPv4 Subnet mask is invalid!", "Enter an IPv6 prefix of 1 to 128."},      // only shown for the prefix
        {"IPv4 Default Gateway", "IPv4 gateway"},
        {"IPv4 Gateway", "IPv4 gateway"},
        {"IPv6 Default Gateway", "IPv6 gateway"},
        {"IPv6 Defaut Gateway", "IPv6 gateway"},
        {"IPv4 Pri DNS", "IPv4 first DNS"},
        {"IPv4 Pri.DNS", "IPv4 first DNS"},
        {"IPv4 Sec DNS", "IPv4 second DNS"},
        {"IPv4 Sec.DNS", "IPv4 second DNS"},
        {"IPv6 Pri DNS", "IPv6 first DNS"},
        {"IPv6 Pri.DNS", "IPv6 first DNS"},
        {"IPv6 Sec DNS", "IPv6 second DNS"},
        {"IPv6 Sec.DNS", "IPv6 second DNS"},
        {"WAN Port VLAN", "VLAN of the phone"},
        {"VID Number", "VLAN ID"},
        {"VID nubmer is invalid!", "Enter a VLAN ID of 1 to 4094."},
        {"VID number should be 1-4094!", "Enter a VLAN ID of 1 to 4094."},
        {"Priority is invalid!", "Enter a priority of 0 to 7."},
        {"Priority should be 0-7!", "Enter a priority of 0 to 7."},
        {"802.1x Mode", "802.1X"},
        {"VPN Active", "VPN"},
        {"PPPoE PWD", "PPPoE password"},
        {"PPPoE User", "PPPoE user"},
        {"Please upload VPN config file firstly!", "Load the VPN configuration with the web pages first."},
        {"Loading error !", "The page could not be loaded."},
        {"Image load error !", "The picture could not be loaded."},
        {"File do not exist !", "The server has no such page."},
        {"File layout error !", "The phone cannot read this page."},
        {"Invalid URI !", "The page's address is wrong."},
        {"Net unavailable !", "There is no network."},
        {"Items out of limit !", "The page has too many entries."},
        {"No submit url !", "The form does not say where to send it."},
    };
    return kTexts.value(text, text);
}

// Not in the table above: a server's page may have a key "Emergency" that does call 112.
QString CLanguageHelper::TranslateKeyLabel(const QString& label)
{
    // Case counts here, too, so "XML Browser" of the line keys and "Xml Browser" of the soft keys
    // need an entry each. Only the label changes: a caller that has to know what the key does must
    // keep the original name, since the new one is not unique. "KeyGuard", "Keypad Lock" and
    // "KeypadLock_Idle" all become "Lock", for example.
    static const QHash<QString, QString> kLabels{
        // Line keys, and their types
        {"BroadSoft Group", "Net Directory"},
        {"Call Return", "Call Back"},
        {"Disp Code", "Call Code"},
        {"DispCode", "Call Code"},
        {"Emergency", "Supervisor"},            // it calls the supervisor, not 112
        {"KeyGuard", "Lock"},
        {"Keypad Lock", "Lock"},
        {"Local Group", "Contacts"},
        {"Retrieve Park", "Retrieve"},
        {"RetrievePark", "Retrieve"},
        {"XML Browser", "Server Page"},
        {"XML Group", "Phonebook"},
        {"Zero Touch", "Setup"},
        {"startwise", "Setup"},
        // Soft keys of the idle screen
        {"BroadsoftMenu_Idle", "Net Directory"},
        {"Broadsoft_Idle", "Net Directory"},
        {"CallReturn_Idle", "Call Back"},
        {"Directory_Idle", "Directory"},
        {"FWD", "Forward"},
        {"GPickup", "Group Pickup"},
        {"History_Idle", "History"},
        {"KeypadLock_Idle", "Lock"},
        {"LocalMenu_Idle", "Contacts"},
        {"Local_Idle", "Contacts"},
        {"Meet-me", "Meeting"},
        {"NetworkCallLog_Idle", "Call Log"},
        {"NetworkCalllogGroup_Idle", "Call Log"},
        {"NewSMS_Idle", "New SMS"},
        {"Pickup_Idle", "Pickup"},
        {"Prefix_Idle", "Prefix"},
        {"SpeedDial_Idle", "Speed Dial"},
        {"SwitchAccountDown_Idle", "Next Line"},
        {"SwitchAccountUp_Idle", "Previous Line"},
        {"SwitchAccount_Idle", "Next Line"},
        {"XMLMenu_Idle", "Phonebooks"},
        {"XML_Idle", "Phonebook"},
        {"Xml Browser", "Server Page"},
    };
    // An unlisted label is shown unchanged, so a new kind of key needs an entry only if its name
    // does not suit the screen.
    return kLabels.value(label, label);
}

// Adds one entry to what the caller passes in, without emptying the array first. Only the name is
// filled in; the other three texts keep their defaults. It cannot fail.
bool CLanguageHelper::GetAllLangInfo(ETL_ArrayHelper::chObjArray<CLangInfo, true, 4>& languages)
{
    CLangInfo english;
    english.name = "English";
    languages.Add(english);
    return true;
}

CLanguageHelper* GetLanguageHelper()
{
    // Made at the first call and kept until the program ends. Callers must not delete the pointer.
    static CLanguageHelper helper;
    return &helper;
}
