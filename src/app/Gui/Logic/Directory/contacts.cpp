#include "absent.h"

#include "contacts.h"

int Directory_PreLoadConfigureFile()
{
    Absent(__func__);
    return {};
}

int Directory_RegisterMessage()
{
    Absent(__func__);
    return {};
}

int Directory_ReloadConfigureFile()
{
    Absent(__func__);
    return {};
}

int Directory_UnInit()
{
    Absent(__func__);
    return {};
}

bool Directory_IsBlackContact(const char* number)
{
    Absent(__func__);
    return {};
}

std::string Directory_GetContactNameByNumber(const char* number)
{
    Absent(__func__);
    return {};
}

std::string Directory_GetRemoteContactNameByNumber(const std::string& number)
{
    Absent(__func__);
    return {};
}

std::string Directory_GetBstContactNameByNumber(const std::string& number)
{
    Absent(__func__);
    return {};
}

std::string Directory_GetContactRingByNumber(const char* number, const char* unused)
{
    Absent(__func__);
    return {};
}

std::string Directory_GetContactImageByNumber(const char* number, const char* unused)
{
    Absent(__func__);
    return {};
}

bool Directory_GetContactDataByNumber(ContactGeneralItemData* contact, const char* number)
{
    Absent(__func__);
    return {};
}

bool Directory_GetContactDataByName(ContactGeneralItemData* contact, const char* name)
{
    Absent(__func__);
    return {};
}

int Directory_GetLocalGroupCount()
{
    Absent(__func__);
    return {};
}

std::string Directory_GetGroupNameByIndex(int index)
{
    Absent(__func__);
    return {};
}

bool Directory_IsBlacklistIndex(int index)
{
    Absent(__func__);
    return {};
}

int Directory_GetGIdByGName(const std::string& name)
{
    Absent(__func__);
    return {};
}

bool Directory_GetGroupList(ContactGroupListData* list)
{
    Absent(__func__);
    return {};
}

bool Directory_IsRemoteContactConfigured()
{
    Absent(__func__);
    return {};
}

bool Directory_IsBroadSoftContactConfigured()
{
    Absent(__func__);
    return {};
}

bool Directory_IsLdapContactConfigured()
{
    Absent(__func__);
    return {};
}

bool Directory_IsOtherLocalContactConfigured()
{
    Absent(__func__);
    return {};
}

std::string Directory_GetRemoteDisplayName()
{
    Absent(__func__);
    return {};
}

std::string Directory_GetRemoteGroupName(int index)
{
    Absent(__func__);
    return {};
}

bool Directory_GetAllConfiguredItemName(std::list<std::string>* names)
{
    Absent(__func__);
    return {};
}

std::string Directory_GetBroadSoftDisplayName()
{
    Absent(__func__);
    return {};
}

std::string Directory_GetBroadSoftGroupName(int index)
{
    Absent(__func__);
    return {};
}

std::string Directory_GetBroadSoftConfiguredItemNameInConfigured(int index)
{
    Absent(__func__);
    return {};
}

bool Directory_IsBroadSoftPersonal(const std::string& clickAction)
{
    Absent(__func__);
    return {};
}

bool Directory_GetShortcutList(DirShortcutListData* list)
{
    Absent(__func__);
    return {};
}

bool Directory_SearchWithMutlNumberAsync(ContactGeneralSearchItemListData* list, const char* groupName, const char* key,
                                         NS_TA::CTaskActionCallbackBase* callback)
{
    Absent(__func__);
    return {};
}

bool Directory_SearchRemoteWithOneNumber(RemoteSearchListData* list)
{
    Absent(__func__);
    return {};
}

bool Directory_SearchRemoteWithMultNumber(RemoteSearchListData* list)
{
    Absent(__func__);
    return {};
}

void Directory_SetDefaultIcon(EDirectoryDefaultIconType type, const std::string& path)
{
    Absent(__func__);
}

std::string Directory_GetDefaultIcon(EDirectoryDefaultIconType type)
{
    Absent(__func__);
    return {};
}

NS_DIRECTORY::CContactLocalSaveAction* Directory_CreateLocalSaveAction()
{
    Absent(__func__);
    return {};
}

void Directory_DestroyLocalSaveAction(NS_DIRECTORY::CContactLocalSaveAction* action)
{
    Absent(__func__);
}

NS_DIRECTORY::CContactRemoteAction* Directory_CreateContactRemoteAction(const char* localFile, const char* url)
{
    Absent(__func__);
    return {};
}

void Directory_DestroyContactRemoteAction(NS_DIRECTORY::CContactRemoteAction* action)
{
    Absent(__func__);
}

NS_DIRECTORY::CLocalContactSearchAction* TaskAction_CreateLocalContactSearchAction()
{
    Absent(__func__);
    return {};
}

void TaskAction_DestroyLocalContactSearchAction(NS_DIRECTORY::CLocalContactSearchAction* action)
{
    Absent(__func__);
}

NS_DIRECTORY::CContactRemoteSearchAction* TaskAction_CreateRemoteContactSearchAction()
{
    Absent(__func__);
    return {};
}

void TaskAction_DestroyRemoteContactSearchAction(NS_DIRECTORY::CContactRemoteSearchAction* action)
{
    Absent(__func__);
}

namespace NS_DIRECTORY {

bool IsNetworkConnected()
{
    Absent(__func__);
    return {};
}

std::string IntToString(int value)
{
    Absent(__func__);
    return {};
}

}
