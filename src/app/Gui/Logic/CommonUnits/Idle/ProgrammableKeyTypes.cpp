#include "FeatureUI.h"
#include "FindRow.h"
#include "IdleScreenUI.h"
#include "KeyGuard.h"
#include "Menu.h"
#include "ProgrammableKeyManager.h"
#include "awaymode.h"
#include "callcore.h"
#include "configParser.h"
#include "contacts.h"
#include "guestlogin.h"
#include "keypanel.h"
#include "lines.h"
#include "prefs.h"
#include "screenscript.h"
#include "trace.h"

namespace NS_CU {

// Pages

static bool OpenPage(MENU_PAGE page, int index = 0)
{
    return NS_MENU::CMenuController::GetInstance()->EnterPageByType(page, index, true);
}

template <MENU_PAGE Page>
static bool Open(const ProgrammableKey&) { return OpenPage(Page); }

template <MENU_PAGE Page>
static bool OpenGroup(const ProgrammableKey& key) { return OpenPage(Page, key.line); }

static bool OpenDirectory(MENU_PAGE page, int group)
{
    if (!OpenPage(page, group))
        NS_MENU::CMenuController::GetInstance()->DoAction("OpenDynamic(directory)");
    return true;
}

template <MENU_PAGE Page>
static bool OpenDirectory(const ProgrammableKey&) { return OpenDirectory(Page, 0); }

template <MENU_PAGE Page>
static bool OpenDirectoryGroup(const ProgrammableKey& key) { return OpenDirectory(Page, key.line); }

static bool OpenDialledCalls(const ProgrammableKey&)
{
    OpenPage(MENU_CALL_LOG, 2);
    return true;
}

static bool OpenHistory(const ProgrammableKey& key)
{
    const bool atServer = configParser_GetConfigInt("BWCallLogandDir") == 1 ||
                          (configParser_GetConfigInt("BSFTActive") == 1 &&
                           configParser_GetConfigInt("NetworkCalllogSwitch") == 1);
    OpenPage(key.line == 1 && atServer ? MENU_NETWORK_CALL_LOG : MENU_CALL_LOG);
    return true;
}

static bool OpenMessages(const ProgrammableKey&)
{
    return OpenPage(Setting_GetTotalUnReadMessage() > 0 ? MENU_UNREAD_TEXT_MESSAGE : MENU_TEXT_MESSAGE);
}

static bool OpenLdap(const ProgrammableKey&)
{
    if (!Directory_IsLdapContactConfigured())
        return false;
    OpenPage(MENU_LDAP_DIRECTORY);
    return true;
}

// Calls

static bool PickUp(const ProgrammableKey& key)
{
    CallOut_Param param;
    param.m_eCallOutType = CALLOUT_PICKUP;
    const std::string code = acc_GetPickupCodeByType(key.line, DIRECTED_PICKUP);
    if (key.value.empty())
        talkLogic_EnterDialUI("", key.line, CALLOUT_PICKUP);
    else
        talkLogic_CallOut(acc_PutCode(code, key.value), "", key.line, &param);
    return true;
}

static bool PickUpGroup(const ProgrammableKey& key)
{
    CallOut_Param param;
    param.m_eCallOutType = CALLOUT_PICKUP;
    const std::string number = key.value.empty() ? acc_GetPickupCodeByType(key.line, GROUP_PICKUP) : key.value;
    if (!number.empty())
        talkLogic_CallOut(number, "", key.line, &param);
    return !number.empty();
}

static bool CallContact(const ProgrammableKey& key, const CallOut_Param* param)
{
    if (!key.value.empty())
        talkLogic_CallOut(key.value, Directory_GetContactNameByNumber(key.value.c_str()), key.line, param);
    return !key.value.empty();
}

static bool SpeedDial(const ProgrammableKey& key) { return CallContact(key, nullptr); }

static bool Intercom(const ProgrammableKey& key)
{
    CallOut_Param param;
    param.m_bIntercom = true;
    return CallContact(key, &param);
}

static bool MeetMe(const ProgrammableKey& key)
{
    CallOut_Param param;
    param.m_strExtra = key.extension;
    const bool isOffered = !key.value.empty() && configParser_GetConfigInt("BSFTActive") != 0;
    if (isOffered)
        talkLogic_CallOut(key.value, "", key.line, &param);
    return isOffered;
}

static bool Prefix(const ProgrammableKey& key)
{
    if (key.value.empty())
        app_log(MODULE_PHONEKIT, 4, "[ProgrammableKey] Error: Empty prefix value !\n");
    else
        talkLogic_EnterDialUI(key.value, -1, CALLOUT_NORMAL);
    return !key.value.empty();
}

// Others

static bool SwitchForward(const ProgrammableKey&)
{
    if (!fwd_CheckAllowed())
        return true;                            // the user has been told why
    const bool isSwitched = fwd_OnProgrammableKeyPress();
    dsskey_UpdateFWDLight();
    return isSwitched;
}

static bool OpenXmlPage(const ProgrammableKey& key)
{
    if (!key.value.empty())
        xmlbrowser_Enter(key.value.c_str(), true);
    return !key.value.empty();
}

static bool ChangeUser(const ProgrammableKey&)
{
    if (!talkLogic_SessionExist(true))
        hotDesking_Enter(nullptr, -1);
    return true;
}

static bool LockKeys(const ProgrammableKey&)
{
    keyGuard_LockNow();
    return true;
}

template <bool Forward>
static bool SwitchAccount(const ProgrammableKey&)
{
    IdleScreenUI_SwitchDefaultAccount(Forward);
    return true;
}

static bool Nothing(const ProgrammableKey&) { return false; }

static bool SwitchDnd(const ProgrammableKey&) { return !dnd_CheckAllowed() || dnd_OnProgrammableKeyPress(); }

static bool CallBack(const ProgrammableKey&)
{
    talkLogic_CallReturn();
    return true;
}

static bool OpenMenu(const ProgrammableKey&)
{
    IdleScreenUI_OpenMainMenu();
    return true;
}

static bool OpenStatus(const ProgrammableKey&)
{
    SettingUI_OpenStatus();
    return true;
}

static const ProgrammableKeyType kTypes[] = {
    {DSSKEY_NA,                  Nothing,                                     ""},
    {DSSKEY_FORWARD,             SwitchForward,                               "FWD"},
    {DSSKEY_DND,                 SwitchDnd,                                   "DND"},
    {DSSKEY_REDIAL,              OpenDialledCalls,                            "Redial"},
    {DSSKEY_CALLRETURN,          CallBack,                                    "CallReturn_Idle"},
    {DSSKEY_SMS,                 OpenMessages,                                "SMS"},
    {DSSKEY_PICKUP,              PickUp,                                      "Pickup_Idle"},
    {DSSKEY_SPEEDDIAL,           SpeedDial,                                   "SpeedDial_Idle"},
    {DSSKEY_INTERCOM,            Intercom,                                    nullptr},
    {DSSKEY_XMLGROUP,            OpenDirectoryGroup<MENU_REMOTE_DIRECTORY>,   "XML_Idle"},
    {DSSKEY_GROUPPICKUP,         PickUpGroup,                                 "GPickup"},
    {DSSKEY_XMLBROWSER,          OpenXmlPage,                                 "Xml Browser"},
    {DSSKEY_HISTORY,             OpenHistory,                                 "History", "History_Idle"},
    {DSSKEY_DIRECTORY,           OpenDirectory<MENU_LOCAL_DIRECTORY>,         "Directory", "Directory_Idle"},
    {DSSKEY_MENU,                OpenMenu,                                    "Menu"},
    {DSSKEY_SWITCHACCOUNT,       SwitchAccount<true>,                         "SwitchAccount_Idle"},
    {DSSKEY_NEWSMS,              Open<MENU_NEW_TEXT_MESSAGE>,                 "NewSMS_Idle"},
    {DSSKEY_STATUS,              OpenStatus,                                  "Status"},
    {DSSKEY_HOTDESKING,          ChangeUser,                                  "Hot Desking"},
    {DSSKEY_LDAP,                OpenLdap,                                    "LDAP"},
    {DSSKEY_PREFIX,              Prefix,                                      "Prefix_Idle"},
    {DSSKEY_LOCALPHONEBOOK,      OpenDirectory<MENU_LOCAL_DIRECTORY>,         "LocalMenu_Idle"},
    {DSSKEY_NETWORKDIRECTORY,    OpenDirectoryGroup<MENU_NETWORK_DIRECTORY>,  "BroadsoftMenu_Idle"},
    {DSSKEY_LOCALGROUP,          OpenDirectoryGroup<MENU_LOCAL_DIRECTORY>,    "Local_Idle"},
    {DSSKEY_BROADSOFTGROUP,      OpenDirectoryGroup<MENU_NETWORK_DIRECTORY>,  "Broadsoft_Idle"},
    {DSSKEY_XMLPHONEBOOK,        OpenDirectory<MENU_REMOTE_DIRECTORY>,        "XMLMenu_Idle"},
    {DSSKEY_KEYGUARD,            LockKeys,                                    "KeypadLock_Idle"},
    {DSSKEY_SWITCHACCOUNTUP,     SwitchAccount<false>,                        "SwitchAccountUp_Idle"},
    {DSSKEY_SWITCHACCOUNTDOWN,   SwitchAccount<true>,                         "SwitchAccountDown_Idle"},
    {DSSKEY_NETWORKCALLLOG,      Open<MENU_NETWORK_CALL_LOG>,                 "NetworkCallLog_Idle"},
    {DSSKEY_NETWORKCALLLOGGROUP, OpenGroup<MENU_NETWORK_CALL_LOG>,            "NetworkCalllogGroup_Idle"},
    {DSSKEY_MEETME,              MeetMe,                                      "Meet-me"},
    {DSSKEY_RETRIEVEPARK,        Nothing,                                     "RetrievePark"},
    {DSSKEY_DIRECTORIES,         Open<MENU_DIRECTORIES>,                      "Favorite", "Directories"},
};

const ProgrammableKeyType* FindKeyType(DssKey_Type type)
{
    return FindRow(kTypes, type);
}

}
