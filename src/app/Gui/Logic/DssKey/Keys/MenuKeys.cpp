#include "MenuKeys.h"
#include "DssKeyKinds.h"
#include "FeatureUI.h"
#include "IdleScreenUI.h"
#include "KeyGuard.h"
#include "Menu.h"
#include "UIManager.h"
#include "callcore.h"
#include "contacts.h"
#include "guestlogin.h"
#include "phonekit.h"
#include "prefs.h"
#include "screenscript.h"

const DssKeyKinds& menuKeyKinds()
{
    static const DssKeyKinds kinds = {
        {DSSKEY_NA,             "",                newDssKey<CDssKeyNA>},
        {DSSKEY_SMS,            "SMS",             newDssKey<CDssKeySMS>},
        {DSSKEY_XMLBROWSER,     "XML Browser",     newDssKey<CDssKeyXMLBrowser>},
        {DSSKEY_HOTDESKING,     "Hot Desking",     newDssKey<CDssKeyHotDesking>},
        {DSSKEY_STARTWISE,      "Zero Touch",      newDssKey<CDssKeyZero>},
        {DSSKEY_KEYGUARD,       "KeyGuard",        newDssKey<CDssKeyKeyGuard>},
        {DSSKEY_LDAP,           "LDAP",            newDssKey<CDssKeyLDAP>},
        {DSSKEY_DIRECTORIES,    "Directories",     newDssKey<CDssKeyFavorites>},
        {DSSKEY_XMLGROUP,       "XML Group",       newDssKey<CDssKeyXMLGroup>},
        {DSSKEY_LOCALGROUP,     "Local Group",     newDssKey<CDssKeyLocalGroup>},
        {DSSKEY_BROADSOFTGROUP, "BroadSoft Group", newDssKey<CDssKeyBSGroup>},
    };
    return kinds;
}

static bool IsIdle() { return !talkLogic_SessionExist(false); }
static bool OpenMenu(MENU_PAGE page, bool flag)
{
    return NS_MENU::CMenuController::GetInstance()->EnterPageByType(page, 0, flag);
}

// Pages

bool CDssKeyNA::OnKeyPress() { return IsIdle(); }

bool CDssKeySMS::OnKeyPress()
{
    if (!IsIdle())
        return false;
    const int unread = Setting_GetTotalUnReadMessage();
    if (unread == 0)
        return OpenMenu(MENU_TEXT_MESSAGE, false);
    NS_IDLESCREEN::CIdleScreenController::GetInstance()->ClearPopupFlag(STATUS_TEXT_MESSAGE);
    MessageUI_GotoInboxMessageDlg(unread == 1);
    return true;
}

bool CDssKeyXMLBrowser::OnKeyPress()
{
    if (GetValue().empty())
        return false;
    xmlbrowser_Enter(GetValue().c_str(), true);
    return true;
}

bool CDssKeyHotDesking::OnKeyPress()
{
    if (!IsIdle())
        return false;
    hotDesking_Enter(nullptr, -1);
    return true;
}

bool CDssKeyZero::OnKeyPress() { return IsIdle() && OpenMenu(MENU_STARTWISE, true); }

bool CDssKeyKeyGuard::OnKeyPress()
{
    if (!UIManager_IsInIdle() || !keyGuard_IsEnable())
        return false;
    keyGuard_Lock(true);
    return true;
}

// Directories

bool CDssKeyFavorites::OnKeyPress() { return OpenMenu(MENU_DIRECTORIES, true); }
bool CDssKeyLDAP::OnKeyPress() { return DM_EnterLDAPDir(0, 0, IsIdle()); }

DssKeyLogicData CDssKeyGroup::GetDataForUI()
{
    DssKeyLogicData shown = CDssKey::GetDataForUI();
    const std::string name = GetLabel().empty() ? GetGroupName() : "";
    if (!name.empty())
        shown.strLabel = name;
    return shown;
}

bool CDssKeyXMLGroup::OnKeyPress() { return DM_EnterRemoteDir(m_tRecord.iSubIndex, 1, IsIdle()); }
std::string CDssKeyXMLGroup::GetGroupName() const { return Directory_GetRemoteGroupName(m_tRecord.iSubIndex); }

// The last group is the blacklist.
bool CDssKeyLocalGroup::HasGroup() const
{
    return m_tRecord.iSubIndex >= 0 && m_tRecord.iSubIndex < Directory_GetLocalGroupCount() - 1;
}
bool CDssKeyLocalGroup::OnKeyPress() { return HasGroup() && DM_EnterLocalDir(m_tRecord.iSubIndex, 1, IsIdle()); }
std::string CDssKeyLocalGroup::GetGroupName() const
{
    return HasGroup() ? Directory_GetGroupNameByIndex(m_tRecord.iSubIndex) : "";
}

bool CDssKeyBSGroup::OnKeyPress() { return DM_EnterBroadSoftUI(m_tRecord.iSubIndex, 1, IsIdle()); }
std::string CDssKeyBSGroup::GetGroupName() const
{
    return Directory_GetBroadSoftConfiguredItemNameInConfigured(m_tRecord.iSubIndex);
}
