/*
 * Answers queries about the phonebook: groups, contacts and favourites as lists, and single
 * contacts by name or number. The list methods pick records with Select, and Fill passes on the
 * window that the caller wants, converted to the caller's types. Conversion looks up the group's
 * name and replaces lost files in the copy, so the stored records stay unchanged.
 */
#include <algorithm>
#include "CommonAPI.h"
#include "Common/SearchMemory.h"
#include "ContactGeneralModel.h"
#include "ContactSearch.h"
#include "Menu.h"
#include "contacts.h"
#include "etlFile.h"
#include "phonekit.h"
#include "trace.h"

namespace NS_DIRECTORY {

namespace {

// The result points into records, so it must be used up before that vector changes. The order is
// kept.
template <class Record, class Condition>
std::vector<const Record*> Select(const std::vector<Record>& records, Condition condition)
{
    std::vector<const Record*> selected;
    for (const Record& record : records)
        if (condition(record))
            selected.push_back(&record);
    return selected;
}

// Appends the records that the list asks for by start and count. False if there are none.
template <class Item, class Records, class Convert>
bool Fill(ContactListData<Item>* list, const Records& records, Convert convert)
{
    if (!list)
        return false;
    // Counts all selected records, not just the window: with 25 matches, start 20 and count 10, it
    // is 25. It is set even if the window turns out empty.
    list->total = static_cast<int>(records.size());
    return FillWindow(list->items, list->start, list->count, records, convert);
}

bool IsNoBlacklist(const StoredGroup& group) { return group.id != kBlacklist; }

}

bool CContactGeneralModel::MyID2CGID(ContactGeneralItemData* out, const ItemData& in) const
{
    if (!out)
        return false;
    *out = in;
    // Taken from the group at the time of the query, so a renamed group shows its new name.
    out->groupName = GroupOf(in).name;
    // Works on the copy. The stored paths remain, so a file that comes back is used again.
    ReplaceLostFiles(*out);
    return true;
}

// A ring that no longer exists is given as empty, while the stored group keeps its path.
bool CContactGeneralModel::MyGD2CGD(ContactGroupData* out, const GroupData& in) const
{
    if (!out)
        return false;
    *out = {in.name, CommonUnits_IsRingExist(in.ring) ? in.ring : ""};
    return true;
}

// Groups

bool CContactGeneralModel::GetGroupDataById(ContactGroupData* group, int id) const
{
    // False for an unknown id as well as for a null group.
    const GroupData* stored = MyFindGroupById(id);
    return stored && MyGD2CGD(group, *stored);
}

bool CContactGeneralModel::GetGroupList(ContactGroupListData* list, bool withBlacklist) const
{
    // The blacklist is included only on request here; the simple list and the menu leave it out.
    const auto isShown = [=](const GroupData& group) { return withBlacklist || IsNoBlacklist(group); };
    return Fill(list, Select(m_groups, isShown), [this](const GroupData* group) {
        ContactGroupData data;
        MyGD2CGD(&data, *group);
        return data;
    });
}

bool CContactGeneralModel::GetGroupSimpleList(ContactGroupSimpleListData* list) const
{
    return Fill(list, Select(m_groups, IsNoBlacklist), [](const GroupData* group) {
        return ContactGroupSimpleData{group->name, group->id};
    });
}

std::list<MenuItemData> CContactGeneralModel::MyGenLocalMenuList() const
{
    std::list<MenuItemData> menu;
    for (const GroupData* group : Select(m_groups, IsNoBlacklist)) {
        MenuItemData item;
        // Group 5 gets the name local_contact_5 and the action OpenSubPage(local_contact_5).
        // GetGroupIdByClickAction gets ids from click actions, so change the two together.
        item.idName = "local_contact_" + std::to_string(group->id);
        item.displayName = group->name;
        item.clickAction = "OpenSubPage(" + item.idName + ")";
        menu.push_back(item);
    }
    return menu;
}

// Contacts

bool CContactGeneralModel::GetContactData(ContactGeneralItemData* contact, const std::string& name) const
{
    // The pointer is into the phonebook itself; callers get a converted copy, or false if the name
    // is unknown.
    const ItemData* stored = MyFindContact(name);
    return stored && MyID2CGID(contact, *stored);
}

bool CContactGeneralModel::GetContactList(ContactGeneralItemListData* list, const std::string& groupName) const
{
    return GetContactListById(list, MyGName2Id(groupName));
}

bool CContactGeneralModel::GetContactListById(ContactGeneralItemListData* list, int groupId) const
{
    // Tells an unknown group from an empty one: here the list is left untouched, while for an
    // empty group Fill still sets its total to 0.
    if (!MyFindGroupById(groupId))
        return false;
    const auto isShown = [=](const ItemData& contact) { return IsShownIn(contact, groupId); };
    return Fill(list, Select(m_contacts, isShown), [this](const ItemData* contact) {
        ContactGeneralItemData item;
        MyID2CGID(&item, *contact);
        // Must follow the conversion, which sets the contact's own photo. Rows of a group all show
        // the same icon, whereas GetFavorateList keeps the photos.
        item.photo = Directory_GetDefaultIcon(DIRECTORY_ICON_CONTACT);
        return item;
    });
}

bool CContactGeneralModel::GetContactListByClickAction(ContactGeneralItemListData* list,
                                                       const std::string& clickAction) const
{
    return GetContactListById(list, GetGroupIdByClickAction(clickAction));
}

bool CContactGeneralModel::GetFavorateList(ContactGeneralItemListData* list) const
{
    const auto isFavourite = [](const ItemData& contact) { return contact.favourite; };
    return Fill(list, Select(m_contacts, isFavourite), [this](const ItemData* contact) {
        ContactGeneralItemData item;
        MyID2CGID(&item, *contact);
        return item;
    });
}

// By number

std::string CContactGeneralModel::GetContactNameByPhoneNumber(const char* number) const
{
    // A null number counts as unknown. If contacts share a number, the first one is used.
    const ItemData* contact = number ? MyFindContactByNumber(number) : nullptr;
    return contact ? contact->name : "";
}

std::string CContactGeneralModel::GetContactImageByNumber(const char* number) const
{
    // Gives the path as stored; GetContactDataByNumber replaces a lost image with the default one.
    const ItemData* contact = number ? MyFindContactByNumber(number) : nullptr;
    return contact ? contact->photo : "";
}

std::string CContactGeneralModel::GetContactRingByNumber(const char* number) const
{
    const ItemData* contact = number ? MyFindContactByNumber(number) : nullptr;
    if (!contact)
        return "";
    // The contact's own ring comes first, but only if its file exists. Otherwise the group's ring
    // is returned, and an unknown number gets an empty string above.
    if (!contact->ring.empty() && pathFileExist(contact->ring.c_str()))
        return contact->ring;
    return GroupOf(*contact).ring;
}

bool CContactGeneralModel::GetContactDataByNumber(ContactGeneralItemData* contact, const char* number) const
{
    // A null number, an unknown number and a null contact all give false.
    const ItemData* stored = number ? MyFindContactByNumber(number) : nullptr;
    return stored && MyID2CGID(contact, *stored);
}

}
