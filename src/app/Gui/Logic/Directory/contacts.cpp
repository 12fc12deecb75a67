/*
 * Offers the directories to the rest of the phone as plain functions. Most calls go straight to
 * one of four single instances: the local contacts, their groups, the remote phonebooks and
 * BroadSoft. The functions add little of their own: null checks, a fallback picture, and start and
 * end steps that touch several models. Actions for worker threads are created and released in
 * pairs here, and the default icons are the one piece of state kept in this code.
 */
#include "contacts.h"

#include <map>
#include "Common/DirectoryShortcut.h"
#include "ContactBroadSoftModel.h"
#include "ContactGeneralModel.h"
#include "ContactRemoteModel.h"
#include "DeviceLib.h"
#include "Ldap.h"
#include "Local/ContactControllers.h"
#include "Local/ContactLocalSaveAction.h"
#include "Local/ContactSearch.h"
#include "etlFile.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "phonekit.h"

using namespace NS_DIRECTORY;

static CContactGeneralModel& Local() { return *CContactGeneralModel::GetInstance(); }
static CContactGroupController& Groups() { return *CContactGroupController::GetInstance(); }
static CContactRemoteModel& Remote() { return *CContactRemoteModel::GetInstance(); }
static CContactBroadSoftModel& BroadSoft() { return *CContactBroadSoftModel::GetInstance(); }

// Start and end

int Directory_PreLoadConfigureFile()
{
    // The results are not needed; asking for the instances is the purpose, so that the models are
    // there before their first real use.
    Local();
    Remote();
    BroadSoft();
    return 1;
}

int Directory_RegisterMessage()
{
    // Static, so the handlers' object outlives this call, and a second call does not construct
    // another.
    static const CMessageHandlers messages{
        {BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, OnDirectoryMessage},
        {BROAD_MSG_NETWORK_STATE, BROAD_MSG_NETWORK_STATE, OnNetworkState},
        {TM_TIMER,                TM_TIMER,                OnTimerOut},
    };
    return 1;
}

int Directory_ReloadConfigureFile()
{
    // Both results are stored before they are combined. Writing the calls directly around && would
    // skip the contacts when the groups fail. Groups come first because contacts refer to them by
    // id.
    const bool groups = Groups().ReloadGroupXml(), contacts = Local().ReloadContactXml();
    return groups && contacts;
}

int Directory_UnInit()
{
    // As with reloading, a failure to save the groups must not keep the contacts from being saved.
    // The result is 1 only if both were saved.
    const bool groups = Groups().SaveGroupToXml(), contacts = Local().SaveContactToXml();
    return groups && contacts;
}

// By number

bool Directory_IsBlackContact(const char* number) { return Local().IsBlackContactNumber(number); }

std::string Directory_GetContactNameByNumber(const char* number)
{
    return Local().GetContactNameByPhoneNumber(number);
}

std::string Directory_GetRemoteContactNameByNumber(const std::string& number)
{
    return Remote().GetContactNameByNumber(number);
}

std::string Directory_GetBstContactNameByNumber(const std::string& number)
{
    return BroadSoft().GetContactNameByNumber(number);
}

std::string Directory_GetContactRingByNumber(const char* number, const char*)
{
    return Local().GetContactRingByNumber(number);
}

std::string Directory_GetContactImageByNumber(const char* number, const char*)
{
    const std::string image = Local().GetContactImageByNumber(number);
    // The file is looked for at each call, so a contact whose picture has been deleted since gets
    // the default one, as does a contact or number without a picture.
    return !image.empty() && pathFileExist(image.c_str()) ? image : CommonUnits_GetDefaultContactImage();
}

bool Directory_GetContactDataByNumber(ContactGeneralItemData* contact, const char* number)
{
    return Local().GetContactDataByNumber(contact, number);
}

bool Directory_GetContactDataByName(ContactGeneralItemData* contact, const char* name)
{
    return Local().GetContactData(contact, name);
}

// Groups

int Directory_GetLocalGroupCount() { return Groups().GetCurrentGroupCount(); }
std::string Directory_GetGroupNameByIndex(int index) { return Local().GetGroupNameByIndex(index); }
bool Directory_IsBlacklistIndex(int index) { return Groups().IsBlacklistIndex(index); }
int Directory_GetGIdByGName(const std::string& name) { return Groups().GetGIdByGName(name); }
bool Directory_GetGroupList(ContactGroupListData* list) { return Groups().GetGroupList(list, false); }

// Other directories

bool Directory_IsRemoteContactConfigured() { return Remote().IsRemotePhoneBookConfigured(); }
bool Directory_IsBroadSoftContactConfigured() { return BroadSoft().IsBroadSoftPhoneBookConfigured(); }
bool Directory_IsLdapContactConfigured() { return Ldap_IsOn(); }

// Despite the name, the local phonebook is not asked: true means that a remote phonebook,
// BroadSoft or LDAP is configured.
bool Directory_IsOtherLocalContactConfigured()
{
    return Directory_IsRemoteContactConfigured() || Directory_IsBroadSoftContactConfigured() ||
           Directory_IsLdapContactConfigured();
}

std::string Directory_GetRemoteDisplayName() { return Remote().GetDisplayName(); }
std::string Directory_GetRemoteGroupName(int index) { return Remote().GetConfiguredItemName(index); }

bool Directory_GetAllConfiguredItemName(std::list<std::string>* names)
{
    if (!names)
        return false;
    // Old names are dropped first, so the list holds only what the model adds. True means that the
    // list was filled in, even if nothing is configured and it stays empty.
    names->clear();
    Remote().GetConfiguredList(names);
    return true;
}

std::string Directory_GetBroadSoftDisplayName() { return BroadSoft().GetDisplayName(); }
std::string Directory_GetBroadSoftGroupName(int index) { return BroadSoft().GetConfiguredItemName(index, nullptr); }

std::string Directory_GetBroadSoftConfiguredItemNameInConfigured(int index)
{
    return BroadSoft().GetConfiguredItemNameInConfigured(index);
}

bool Directory_IsBroadSoftPersonal(const std::string& clickAction) { return BroadSoft().IsPersonalV2(clickAction); }
bool Directory_GetShortcutList(DirShortcutListData* list)
{
    return CDirectoryShortcut::GetInstance()->GetShortcutList(list);
}

// Searches

bool Directory_SearchWithMutlNumberAsync(ContactGeneralSearchItemListData* list, const char* groupName, const char* key,
                                         NS_TA::CTaskActionCallbackBase* callback)
{
    // Only null pointers are refused here. An empty group name or key is passed on, and the model
    // decides what it means. The order matters: the model is not called unless all four pointers
    // are set.
    return list && groupName && key && callback &&
           Local().SearchWithMutlNumberAsync(list, groupName, key, callback);
}

bool Directory_SearchRemoteWithOneNumber(RemoteSearchListData* list) { return Remote().SearchWithOneNumber(list); }
bool Directory_SearchRemoteWithMultNumber(RemoteSearchListData* list) { return Remote().SearchWithMultNumber(list); }

// Pictures

static std::map<EDirectoryDefaultIconType, std::string> g_icons;

void Directory_SetDefaultIcon(EDirectoryDefaultIconType type, const std::string& path) { g_icons[type] = path; }
// A type that was never set gives an empty path. The lookup then also adds an empty entry to the
// map, so this getter can change g_icons.
std::string Directory_GetDefaultIcon(EDirectoryDefaultIconType type) { return g_icons[type]; }

// Work for worker threads

template <class Action>
static void Release(Action* action)
{
    if (action)
        action->Release();
}

CContactLocalSaveAction* Directory_CreateLocalSaveAction() { return NS_TA::CreateObject<CContactLocalSaveAction>(); }
void Directory_DestroyLocalSaveAction(CContactLocalSaveAction* action) { Release(action); }

// The caller ends its use of the action with Directory_DestroyContactRemoteAction, not with
// delete; the other Create functions have such a partner too.
CContactRemoteAction* Directory_CreateContactRemoteAction(const char* localFile, const char* url)
{
    return NS_TA::CreateObject<CContactRemoteAction>(localFile, url);
}
void Directory_DestroyContactRemoteAction(CContactRemoteAction* action) { Release(action); }

CLocalContactSearchAction* TaskAction_CreateLocalContactSearchAction()
{
    return NS_TA::CreateObject<CLocalContactSearchAction>();
}
void TaskAction_DestroyLocalContactSearchAction(CLocalContactSearchAction* action) { Release(action); }

CContactRemoteSearchAction* TaskAction_CreateRemoteContactSearchAction()
{
    return NS_TA::CreateObject<CContactRemoteSearchAction>();
}
void TaskAction_DestroyRemoteContactSearchAction(CContactRemoteSearchAction* action) { Release(action); }

namespace NS_DIRECTORY {

// Only the value 1 counts as connected; any other result, negative ones included, means no
// network.
bool IsNetworkConnected() { return netIsNetworkReady() == 1; }

}
