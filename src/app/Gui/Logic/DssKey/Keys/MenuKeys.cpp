// Keys that open a page or a directory, or lock the keypad.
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

// Idle here means that no call session exists, whatever page is open. The key guard below asks the
// UI manager instead.
static bool IsIdle() { return !talkLogic_SessionExist(false); }
static bool OpenMenu(MENU_PAGE page, bool flag)
{
    return NS_MENU::CMenuController::GetInstance()->EnterPageByType(page, 0, flag);
}

// Pages

class CDssKeyNA : public CDssKey {              // no function
public:
    // A press opens nothing, but counts as handled while the phone is idle; during a call it is
    // reported as not handled.
    bool OnKeyPress() override { return IsIdle(); }
    // The record is returned as stored, without what the base class would do to it.
    DssKeyLogicData GetDataForUI() override { return m_tRecord; }
};

class CDssKeySMS : public CDssKey {
public:
    bool OnKeyPress() override
    {
        if (!IsIdle())
            return false;
        const int unread = Setting_GetTotalUnReadMessage();
        // Without unread messages the message menu opens. Otherwise the popup flag is cleared
        // before the inbox opens, and the inbox is told whether there is exactly one unread
        // message.
        if (unread == 0)
            return OpenMenu(MENU_TEXT_MESSAGE, false);
        NS_IDLESCREEN::CIdleScreenController::GetInstance()->ClearPopupFlag(STATUS_TEXT_MESSAGE);
        MessageUI_GotoInboxMessageDlg(unread == 1);
        return true;
    }
};

class CDssKeyXMLBrowser : public CDssKey {
public:
    bool OnKeyPress() override
    {
        // Only an empty value is refused; a call does not prevent the browser from opening.
        if (GetValue().empty())
            return false;
        xmlbrowser_Enter(GetValue().c_str(), true);
        return true;
    }
};

class CDssKeyHotDesking : public CDssKey {
public:
    bool OnKeyPress() override
    {
        if (!IsIdle())
            return false;
        hotDesking_Enter(nullptr, -1);
        return true;
    }
};

class CDssKeyZero : public CDssKey {            // the start-up wizard
public:
    bool OnKeyPress() override { return IsIdle() && OpenMenu(MENU_STARTWISE, true); }
};

class CDssKeyKeyGuard : public CDssKey {
public:
    bool OnKeyPress() override
    {
        if (!UIManager_IsInIdle())
            return false;
        keyGuard_LockNow();
        return true;
    }
};

// Directories

class CDssKeyFavorites : public CDssKey {       // all directories
public:
    bool OnKeyPress() override { return OpenMenu(MENU_DIRECTORIES, true); }
};

class CDssKeyLDAP : public CDssKey {
public:
    // The directory keys also work during a call. Most pass the idle state on to the directory
    // instead of refusing the press.
    bool OnKeyPress() override { return DM_EnterLDAPDir(0, 0, IsIdle()); }
};

DssKeyLogicData CDssKeyGroup::GetDataForUI()
{
    DssKeyLogicData shown = CDssKey::GetDataForUI();
    // The key's own label wins, so the group's name, which each derived class supplies, is looked
    // up only without one. If that is empty too, the data of the base class stands.
    const std::string name = GetLabel().empty() ? GetGroupName() : "";
    if (!name.empty()) {
        shown.strLabel = name;
        // The name replaces the whole label, so a prefix length set by the base class would no
        // longer fit the text.
        shown.iLabelPrefixLen = 0;
    }
    return shown;
}

class CDssKeyXMLGroup : public CDssKeyGroup {
public:
    bool OnKeyPress() override { return DM_EnterRemoteDir(m_tRecord.iSubIndex, 1, IsIdle()); }

protected:
    std::string GetGroupName() const override { return Directory_GetRemoteGroupName(m_tRecord.iSubIndex); }
};

class CDssKeyLocalGroup : public CDssKeyGroup {
public:
    // HasGroup comes first, so an index that is out of range or means the blacklist never reaches
    // the directory.
    bool OnKeyPress() override { return HasGroup() && DM_EnterLocalDir(m_tRecord.iSubIndex, 1, IsIdle()); }

protected:
    std::string GetGroupName() const override
    {
        return HasGroup() ? Directory_GetGroupNameByIndex(m_tRecord.iSubIndex) : "";
    }

private:
    bool HasGroup() const                       // the last group is the blacklist
    {
        // With 4 groups the indexes 0 to 2 are accepted and 3, the blacklist, is not; with a
        // single group none is.
        return m_tRecord.iSubIndex >= 0 && m_tRecord.iSubIndex < Directory_GetLocalGroupCount() - 1;
    }
};

class CDssKeyBSGroup : public CDssKeyGroup {
public:
    bool OnKeyPress() override { return DM_EnterBroadSoftUI(m_tRecord.iSubIndex, 1, IsIdle()); }

protected:
    std::string GetGroupName() const override
    {
        return Directory_GetBroadSoftConfiguredItemNameInConfigured(m_tRecord.iSubIndex);
    }
};

DssKeyKinds menuKeyKinds()
{
    // Each row ties a type to a name and to the function that creates its key. A new key class in
    // this file needs a row here, or its type is not found.
    return {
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
}
