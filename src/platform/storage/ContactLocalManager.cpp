/*
 * Answers questions about the phonebook and edits it, working on copies of its two files in
 * memory. Operations call Refresh before they look anything up; it may replace both vectors, so
 * pointers to records are taken after it and not kept between calls. Edits go through their checks
 * before they touch a record, then sort and write the whole list with SaveContacts or SaveGroups,
 * whose code becomes the result. Contacts refer to their group by id, and its name is filled in
 * when a list is handed out.
 */
#include "ContactLocalManager.h"

#include <algorithm>
#include <set>
#include <strings.h>

namespace NS_DIRECTORY {

namespace {

// Contacts inside and outside the blacklist are counted apart, so edits can bring the list to 1030
// records in all.
constexpr int kMostContacts = 1000, kMostBlacklisted = 30;
constexpr size_t kMostGroups = 50;              // the two built-in ones included

bool IsBlacklisted(const StoredContact& contact) { return contact.groupId == kBlacklist; }
bool IsFixed(const StoredGroup& group) { return group.id == kAllContacts || group.id == kBlacklist; }

// Whether no other record has the name, in whatever letters.
template <class Record>
bool IsNameFree(const std::vector<Record>& records, const std::string& name, const Record* owner = nullptr)
{
    // The owner is recognised by its address, so it must point into this vector; a copy would
    // clash with its own record. With an owner, "bob" can be renamed to "Bob".
    return std::none_of(records.begin(), records.end(), [&](const Record& record) {
        return &record != owner && strcasecmp(record.name.c_str(), name.c_str()) == 0;
    });
}

// Unlike IsNameFree this respects case. The pointer holds only until the vector grows, shrinks or
// is sorted.
template <class Record>
Record* FindNamed(std::vector<Record>& records, const std::string& name)
{
    const auto found = std::find_if(records.begin(), records.end(), [&](const auto& r) { return r.name == name; });
    return found == records.end() ? nullptr : &*found;
}

// False when there was none to remove.
template <class Record, class Condition>
bool RemoveIf(std::vector<Record>& records, Condition condition)
{
    const size_t before = records.size();
    records.erase(std::remove_if(records.begin(), records.end(), condition), records.end());
    return records.size() < before;
}

void Fill(StoredContact& stored, const ContactGeneralItemData& contact, int groupId)
{
    // Compared before the assignment below overwrites the old name: an index made for another name
    // must not survive, while one for the same name is kept.
    if (stored.name != contact.name)
        stored.nameIndex.clear();
    // Assigns only the base part, so what the web pages do not send, such as the favourite mark,
    // stays as stored.
    static_cast<ContactGeneralItemData&>(stored) = contact;
    stored.groupId = groupId;
}

std::set<std::string> SetOf(const VNList<std::string>& names)
{
    std::set<std::string> set;
    for (auto* node = names.begin(); node != names.end(); node = node->next)
        set.insert(node->value);
    return set;
}

// Whether the record at this position of the whole list belongs to the window asked for.
template <class List>
bool IsWanted(const List& list, int position)
{
    // Computed as long long, since the start comes from the caller and an int could overflow.
    // Start 10 and count 5 give positions 10 to 14; a count of 0 gives none.
    const long long offset = 0LL + position - list.start;
    return offset >= 0 && offset < list.count;
}

}

CContactLocalManager* CContactLocalManager::GetInstance()
{
    static CContactLocalManager manager;
    return &manager;
}

// Files

void CContactLocalManager::Refresh()
{
    // A stamp that was never taken or has been forgotten differs from any other, so the first call
    // loads both files.
    if (m_vGroupFile.HasChanged())
        m_vGroups = GroupsOf(m_vGroupFile.Load());
    if (m_vContactFile.HasChanged())
        m_vContacts = ContactsOf(m_vContactFile.Load());
}

int CContactLocalManager::SaveContacts()
{
    // Sorting moves records, so pointers to contacts taken earlier may now show another one. A
    // successful Save also takes the new stamp, which keeps the next Refresh from reading back our
    // own file.
    Arrange(m_vContacts);
    return m_vContactFile.Save(FileOf(m_vContacts)) ? CONTACT_DONE : CONTACT_NOT_WRITTEN;
}

int CContactLocalManager::SaveGroups()
{
    Arrange(m_vGroups);
    return m_vGroupFile.Save(FileOf(m_vGroups)) ? CONTACT_DONE : CONTACT_NOT_WRITTEN;
}

// Drops only the stamp; the records stay in use until the next Refresh reads the file again.
void CContactLocalManager::ReloadContactXml() { m_vContactFile.Forget(); }
void CContactLocalManager::ReloadGroupXml() { m_vGroupFile.Forget(); }

// Looking up

const StoredGroup* CContactLocalManager::FindGroup(int id) const
{
    const auto group = std::find_if(m_vGroups.begin(), m_vGroups.end(), [=](const auto& g) { return g.id == id; });
    return group == m_vGroups.end() ? nullptr : &*group;
}

StoredGroup* CContactLocalManager::FindGroup(const std::string& name)
{
    // The front is "All Contacts", because GroupsOf adds it if absent and sorts it first. Before
    // the first Refresh the vector is empty and has no front.
    return name.empty() ? &m_vGroups.front() : FindNamed(m_vGroups, name);
}

bool CContactLocalManager::IsShownIn(const StoredContact& contact, int groupId) const
{
    // A contact of "Family" is shown there and in "All Contacts", a blacklisted one only in the
    // blacklist.
    return groupId == kAllContacts ? !IsBlacklisted(contact) : contact.groupId == groupId;
}

bool CContactLocalManager::GetContactListById(ContactGeneralItemListData* list, int groupId)
{
    Refresh();
    if (!list || !FindGroup(groupId))
        return false;
    list->total = 0;
    for (const StoredContact& contact : m_vContacts) {
        // The total rises only for contacts that are shown, and its old value is the position
        // among them. The loop goes on after the window is full: with 5 shown, start 2 and count 2
        // give two items and a total of 5.
        if (!IsShownIn(contact, groupId) || !IsWanted(*list, list->total++))
            continue;
        // A contact may name a group that is gone; it is then listed under "All Contacts".
        const StoredGroup* group = FindGroup(contact.groupId);
        ContactGeneralItemData item = contact;
        item.groupName = group ? group->name : m_vGroups.front().name;
        list->items.push_back(item);
    }
    return true;
}

bool CContactLocalManager::GetGroupSimpleList(ContactGroupSimpleListData* list)
{
    Refresh();
    if (!list)
        return false;
    list->total = 0;
    for (const StoredGroup& group : m_vGroups)
        if (IsWanted(*list, list->total++))
            list->items.push_back({group.name, group.id});
    return true;
}

bool CContactLocalManager::GetGroupDataByID(ContactGroupData* group, int id)
{
    Refresh();
    const StoredGroup* stored = FindGroup(id);
    if (group && stored)
        *group = {stored->name, stored->ring};
    return group && stored;
}

std::string CContactLocalManager::GetContactNameByPhoneNumber(const std::string& number)
{
    // Contacts leave unused numbers empty, so an empty number would match one of them.
    if (number.empty())
        return "";
    Refresh();
    // Numbers are compared as text: "12-34" does not find "1234". If several contacts share one,
    // the first in name order wins, blacklisted or not.
    for (const StoredContact& contact : m_vContacts)
        if (number == contact.officeNumber || number == contact.mobileNumber || number == contact.otherNumber)
            return contact.name;
    return "";
}

// Contacts

int CContactLocalManager::CheckRoom(bool blacklist, int more) const
{
    const auto same = [=](const StoredContact& contact) { return IsBlacklisted(contact) == blacklist; };
    const auto kept = std::count_if(m_vContacts.begin(), m_vContacts.end(), same);
    // With nothing to add, a list that is already too long can still be edited. With 28
    // blacklisted, 2 more fit and 3 do not.
    if (more == 0 || kept + more <= (blacklist ? kMostBlacklisted : kMostContacts))
        return CONTACT_DONE;
    return blacklist ? CONTACT_BLACKLIST_FULL : CONTACT_LIST_FULL;
}

int CContactLocalManager::AddContact(const std::string& groupName, const ContactGeneralItemData& contact)
{
    Refresh();
    const StoredGroup* group = FindGroup(groupName);
    if (contact.name.empty())
        return CONTACT_NO_NAME;
    if (!group)
        return CONTACT_NO_GROUP;
    if (!IsNameFree(m_vContacts, contact.name))
        return CONTACT_EXISTS;
    // CONTACT_DONE is 0, so any other code ends the operation here.
    if (const int full = CheckRoom(group->id == kBlacklist, 1))
        return full;
    Fill(m_vContacts.emplace_back(), contact, group->id);
    return SaveContacts();
}

int CContactLocalManager::UpdateContactData(const std::string& oldName, const ContactGeneralItemData& contact)
{
    Refresh();
    StoredContact* stored = FindNamed(m_vContacts, oldName);
    // The group is taken from the new data, so an empty groupName moves the contact to "All
    // Contacts".
    const StoredGroup* group = FindGroup(contact.groupName);
    if (contact.name.empty() || oldName.empty())
        return CONTACT_NO_NAME;
    if (!stored)
        return CONTACT_NONE;
    if (!group)
        return CONTACT_NO_GROUP;
    if (!IsNameFree(m_vContacts, contact.name, stored))
        return CONTACT_EXISTS;
    const bool blacklist = group->id == kBlacklist;
    // The comparison counts as 1 when the contact enters or leaves the blacklist and as 0
    // otherwise, since it then has its place already.
    if (const int full = CheckRoom(blacklist, blacklist != IsBlacklisted(*stored)))
        return full;
    Fill(*stored, contact, group->id);
    return SaveContacts();
}

template <class Condition>
int CContactLocalManager::RemoveContactsIf(Condition condition)
{
    // Without a match the file is not written, and the result is still CONTACT_DONE.
    return RemoveIf(m_vContacts, condition) ? SaveContacts() : CONTACT_DONE;
}

int CContactLocalManager::RemoveContactList(const VNList<std::string>& names)
{
    Refresh();
    return RemoveContactsIf([wanted = SetOf(names)](const auto& contact) { return wanted.count(contact.name) > 0; });
}

int CContactLocalManager::RemoveAllContacts(int groupId)
{
    Refresh();
    if (!FindGroup(groupId))
        return CONTACT_NO_GROUP;
    // For "All Contacts" this removes the contacts of all groups but the blacklist; the groups
    // themselves stay.
    return RemoveContactsIf([=](const auto& contact) { return IsShownIn(contact, groupId); });
}

int CContactLocalManager::MoveListToGroup(VNList<std::string>& names, const std::string& groupName)
{
    Refresh();
    const StoredGroup* group = FindGroup(groupName);
    if (!group)
        return CONTACT_NO_GROUP;
    const auto wanted = SetOf(names);
    std::vector<StoredContact*> moved;
    // Contacts already in the group are left out, so they neither need room nor cause a write. The
    // pointers stay good because the vector is not changed before SaveContacts.
    for (StoredContact& contact : m_vContacts)
        if (contact.groupId != group->id && wanted.count(contact.name))
            moved.push_back(&contact);
    const bool blacklist = group->id == kBlacklist;
    // Only contacts that cross the blacklist's border need room: a move from "Family" to "Friend"
    // counts 0. If they do not all fit, none is moved.
    const auto crossing =
        std::count_if(moved.begin(), moved.end(), [=](const auto* c) { return IsBlacklisted(*c) != blacklist; });
    if (const int full = CheckRoom(blacklist, static_cast<int>(crossing)))
        return full;
    for (StoredContact* contact : moved)
        contact->groupId = group->id;
    return moved.empty() ? CONTACT_DONE : SaveContacts();
}

int CContactLocalManager::SetDefaultPhoto(const char* photo)
{
    if (!photo || !*photo)
        return CONTACT_DONE;
    Refresh();
    bool changed = false;
    for (StoredContact& contact : m_vContacts) {
        if (contact.photo != photo)
            continue;
        contact.photo.clear();
        changed = true;
    }
    return changed ? SaveContacts() : CONTACT_DONE;
}

// Groups

int CContactLocalManager::AddGroup(const ContactGroupData& group)
{
    Refresh();
    if (group.name.empty())
        return CONTACT_NO_NAME;
    if (!IsNameFree(m_vGroups, group.name))
        return CONTACT_GROUP_EXISTS;
    if (m_vGroups.size() >= kMostGroups)
        return CONTACT_GROUPS_FULL;
    // The new id is above all ids in use. If a contact still names group 7 and the highest group
    // is 4, the new one gets 8; with 7 it would take in that contact.
    int id = kBlacklist;                        // contacts may still name a group that is gone
    for (const StoredGroup& other : m_vGroups)
        id = std::max(id, other.id);
    for (const StoredContact& contact : m_vContacts)
        id = std::max(id, contact.groupId);
    m_vGroups.push_back({id + 1, group.name, group.ring, false});
    return SaveGroups();
}

int CContactLocalManager::UpdateGroupData(const std::string& oldName, const ContactGroupData& group)
{
    // Checked before the lookup, because FindGroup takes an empty name for "All Contacts".
    if (group.name.empty() || oldName.empty())
        return CONTACT_NO_NAME;
    Refresh();
    StoredGroup* stored = FindGroup(oldName);
    if (!stored)
        return CONTACT_NO_GROUP;
    // A built-in group can still be given another ring, as long as its name is sent unchanged,
    // case included.
    if (IsFixed(*stored) && group.name != stored->name)
        return CONTACT_GROUP_FIXED;
    if (!IsNameFree(m_vGroups, group.name, stored))
        return CONTACT_GROUP_EXISTS;
    stored->name = group.name;
    stored->ring = group.ring;
    return SaveGroups();
}

// The groups are written first: a contact whose group is gone is one of "All Contacts" anyway.
template <class Condition>
int CContactLocalManager::RemoveGroupsIf(Condition condition)
{
    if (!RemoveIf(m_vGroups, condition))
        return CONTACT_DONE;
    if (const int failed = SaveGroups())
        return failed;
    bool moved = false;
    // Moves every contact without a group, including those left over from earlier removals.
    for (StoredContact& contact : m_vContacts) {
        if (FindGroup(contact.groupId))
            continue;
        contact.groupId = kAllContacts;
        moved = true;
    }
    return moved ? SaveContacts() : CONTACT_DONE;
}

int CContactLocalManager::RemoveGroup(const std::string& name)
{
    if (name.empty())
        return CONTACT_NO_NAME;
    Refresh();
    const StoredGroup* group = FindGroup(name);
    if (!group)
        return CONTACT_NO_GROUP;
    if (IsFixed(*group))
        return CONTACT_GROUP_FIXED;
    // The id is copied, since removing shifts the records and the pointer would then show another
    // group.
    return RemoveGroupsIf([id = group->id](const StoredGroup& other) { return other.id == id; });
}

int CContactLocalManager::RemoveAllGroup()
{
    Refresh();
    // Blacklisted contacts stay where they are, because their group is kept.
    return RemoveGroupsIf([](const StoredGroup& group) { return !IsFixed(group); });
}

}
