#include "ContactGeneralModel.h"

#include <algorithm>
#include "CommonAPI.h"
#include "Local/ContactLocalSaveAction.h"
#include "Local/ContactSearch.h"
#include "callcore.h"
#include "contacts.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "phonekit.h"

namespace NS_DIRECTORY {

using Names = CPhonebookDraft::Names;

CContactGeneralModel::CContactGeneralModel() : m_searchHelper(std::make_unique<CContactGeneralSearchHelper>())
{
    MyLoadGroupFromXmlFile();
    MyLoadContactFromXmlFile();
    m_isComplete = true;
    UpdateDependents();
}

CContactGeneralModel::~CContactGeneralModel() = default;

bool CContactGeneralModel::IsBlockedByReload() const
{
    if (IsReloadGroupAndItemByHttp())
        CommonUnits_SetErrorId(DIRECTORY_RELOADING);
    return IsReloadGroupAndItemByHttp();
}

int CContactGeneralModel::Edit(const std::function<int(CPhonebookDraft&)>& change)
{
    if (IsBlockedByReload())
        return -1;
    const int result = CPhonebookStore::Edit(change);
    if (result < 0)
        CommonUnits_SetErrorId(result);
    if (!m_groupDirty && !m_contactDirty)
        m_saveTimer.Cancel();                   // the change that could not be written was undone
    return std::max(result, -1);
}

// Groups

int CContactGeneralModel::GetGroupIdByClickAction(const std::string& clickAction)
{
    std::string type, group = clickAction;
    CommonAPI_ParseActionInfo(&type, &group, clickAction);
    return CommonAPI_ParseIdByClickAction(group, "local_contact_x");
}

int CContactGeneralModel::AddGroup(const ContactGroupData& group)
{
    return Edit([&](CPhonebookDraft& draft) { return draft.MyAddGroup(group); });
}

int CContactGeneralModel::UpdateGroupData(const std::string& oldName, const ContactGroupData& group)
{
    return Edit([&](CPhonebookDraft& draft) { return draft.UpdateGroupData(oldName, group); });
}

bool CContactGeneralModel::RemoveGroup(const std::string& name)
{
    return Edit([&](CPhonebookDraft& draft) { return draft.RemoveGroup(name); }) > 0;
}

bool CContactGeneralModel::RemoveAllGroup()
{
    return Edit([](CPhonebookDraft& draft) -> int {
        const int removed = draft.RemoveGroups([](const GroupData&) { return true; });
        return removed > 0 ? removed : DIRECTORY_NO_GROUP;
    }) > 0;
}

// Contacts

CContactGeneralModel::ItemData CContactGeneralModel::MyCGID2ID(int groupId, const ContactGeneralItemData& contact)
{
    return {contact, groupId, false, CommonUnits_ToKeyString(contact.name)};
}

int CContactGeneralModel::AddContact(const ContactGeneralItemData& contact)
{
    return Edit([&](CPhonebookDraft& draft) { return draft.AddContact(MyCGID2ID(-1, contact)); });
}

int CContactGeneralModel::AddContactById(int groupId, const ContactGeneralItemData& contact)
{
    return Edit([&](CPhonebookDraft& draft) -> int {
        return draft.MyFindGroupById(groupId) ? draft.MyInsertContactNoCheckGroup(MyCGID2ID(groupId, contact))
                                              : DIRECTORY_BAD_GROUP_ID;
    });
}

int CContactGeneralModel::AddBlackContact(const ContactGeneralItemData& contact)
{
    return AddContactById(kBlacklist, contact);
}

int CContactGeneralModel::UpdateContactData(const std::string& oldName, const ContactGeneralItemData& contact)
{
    return Edit([&](CPhonebookDraft& draft) { return draft.UpdateContactData(oldName, MyCGID2ID(-1, contact)); });
}

bool CContactGeneralModel::RemoveContact(const std::string& name)
{
    return Edit([&](CPhonebookDraft& draft) -> int {
        const int removed = draft.RemoveContactList({name});
        return removed > 0 ? removed : DIRECTORY_NO_CONTACT;
    }) > 0;
}

bool CContactGeneralModel::RemoveContactList(const std::list<std::string>& names)
{
    return Edit([&](CPhonebookDraft& draft) { return draft.RemoveContactList({names.begin(), names.end()}); }) >= 0;
}

bool CContactGeneralModel::RemoveAllContactsByClickAction(const std::string& clickAction)
{
    return Edit([id = GetGroupIdByClickAction(clickAction)](CPhonebookDraft& draft) {
        return draft.RemoveContacts(
            [=](const ItemData& contact) { return id == kAllContacts || contact.groupId == id; });
    }) >= 0;
}

bool CContactGeneralModel::CallOut(const std::string& number, const std::string& name, int accountId)
{
    return talkLogic_CallOut(number, name, accountId, nullptr);
}

// Moving contacts to another group

bool CContactGeneralModel::SetContactGroupId(const std::string& name, int groupId)
{
    return Edit([&](CPhonebookDraft& draft) -> int {
        const ItemData* contact = draft.MyFindContact(name);
        if (!contact)
            return DIRECTORY_NO_CONTACT;
        return draft.MoveContacts([=](const ItemData& other) { return &other == contact; }, groupId);
    }) > 0;
}

bool CContactGeneralModel::Local2Black(const std::string& name)
{
    if (GetContactGroupId(name) != kBlacklist)
        return SetContactGroupId(name, kBlacklist);
    CommonUnits_SetErrorId(DIRECTORY_ALREADY_BLACK);
    return false;
}

bool CContactGeneralModel::Black2Local(const std::string& name)
{
    if (GetContactGroupId(name) == kBlacklist)
        return SetContactGroupId(name, kAllContacts);
    CommonUnits_SetErrorId(DIRECTORY_NOT_BLACK);
    return false;
}

int CContactGeneralModel::IsListCanMove(const std::list<std::string>& names, const std::string& groupName) const
{
    if (IsBlockedByReload())
        return DIRECTORY_RELOADING;
    CPhonebookDraft draft(*this);
    return std::min(draft.MoveListToGroup({names.begin(), names.end()}, groupName), 0);
}

int CContactGeneralModel::MoveListToGroup(const std::list<std::string>& names, const std::string& groupName)
{
    int result = DIRECTORY_RELOADING;
    Edit([&](CPhonebookDraft& draft) {
        return result = draft.MoveListToGroup({names.begin(), names.end()}, groupName);
    });
    return std::min(result, 0);
}

// Favourites

// null: all
static int SetFavourite(CPhonebookDraft& draft, bool favourite, const std::list<std::string>* names)
{
    const Names wanted = names ? Names(names->begin(), names->end()) : Names();
    return draft.ChangeContacts([&](StoredContact& contact) {
        const bool changes = contact.favourite != favourite && (!names || wanted.count(contact.name) > 0);
        if (changes)
            contact.favourite = favourite;
        return changes;
    });
}

bool CContactGeneralModel::ToFavorateList(const std::list<std::string>& names)
{
    return Edit([&](CPhonebookDraft& draft) { return SetFavourite(draft, true, &names); }) >= 0;
}

bool CContactGeneralModel::RemoveFavorateList(const std::list<std::string>& names)
{
    return Edit([&](CPhonebookDraft& draft) { return SetFavourite(draft, false, &names); }) >= 0;
}

bool CContactGeneralModel::RemoveAllFavorates()
{
    return Edit([](CPhonebookDraft& draft) { return SetFavourite(draft, false, nullptr); }) >= 0;
}

// Searches

std::shared_ptr<const CPhonebook> CContactGeneralModel::GetSearched()
{
    if (!m_searched)
        m_searched = std::make_shared<const CPhonebook>(*this);
    return m_searched;
}

bool CContactGeneralModel::Search(ContactGeneralSearchItemListData* list, const std::string& clickAction,
                                  const std::string& key)
{
    if (!m_searchHelper->Search(list, GetSearched(), GetGroupIdByClickAction(clickAction), key))
        return false;
    ReplaceLostFiles(list->items);
    return true;
}

bool CContactGeneralModel::SearchWithMutlNumber(ContactGeneralSearchItemListData* list, const std::string& clickAction,
                                                const std::string& key)
{
    return Search(list, clickAction, key);
}

bool CContactGeneralModel::SearchAsync(const std::string& clickAction, const std::string& key, int beginIndex,
                                       int count, NS_TA::CTaskActionCallbackBase* callback)
{
    return StartSearch(GetGroupIdByClickAction(clickAction), key, beginIndex, count, false, callback);
}

bool CContactGeneralModel::SearchWithMutlNumberAsync(ContactGeneralSearchItemListData* list,
                                                     const std::string& groupName, const std::string& key,
                                                     NS_TA::CTaskActionCallbackBase* callback)
{
    return list && StartSearch(MyGName2Id(groupName), key, list->start, list->count, true, callback);
}

bool CContactGeneralModel::StartSearch(int groupId, const std::string& key, int from, int count, bool severalNumbers,
                                       NS_TA::CTaskActionCallbackBase* callback)
{
    if (groupId < 0)
        return false;
    CLocalContactSearchAction* search = TaskAction_CreateLocalContactSearchAction();
    search->SetPhonebook(GetSearched());
    search->SetSearchGroupId(groupId);
    search->SetSearchString(key);
    search->SetSearchBeginIndex(from);
    search->SetSearchCount(count);
    search->SetShowMutlNumber(severalNumbers);
    m_search = NS_TA::StartAction(search, callback);
    return m_search != nullptr;
}

}
