/*
 * Keeps the phonebook in memory in step with its two files. Edit locks them, takes in what others
 * have written, lets the caller change a draft and adopts and saves that draft only if the change
 * succeeded. Refresh loads just the files that have changed; where one is damaged and the memory
 * is complete, the memory wins and is written back. Lookups by number use an index that is built
 * on first use and dropped whenever a list is replaced.
 */
#include "PhonebookStore.h"

namespace NS_DIRECTORY {

int CPhonebookStore::Edit(const std::function<int(CPhonebookDraft&)>& change)
{
    const PhonebookLock lock;
    Refresh();
    CPhonebookDraft draft(*this);
    const int result = change(draft);
    // Only the draft has been changed so far, so a refused change needs no undoing, and one that
    // altered nothing causes no writing.
    if (result < 0 || (!draft.MyGetGroupDirty() && !draft.MyGetContactDirty()))
        return result;
    const CPhonebook before(*this);
    ReplaceContent(draft);
    // The groups are written first: a contact whose group is gone is one of "All Contacts" anyway.
    if (!SaveGroupToXml() || !SaveContactToXml()) {
        ReplaceContent(before);
        m_groupFile.Forget();                   // the file may have been written
        return DIRECTORY_NOT_WRITTEN;
    }
    OnChanged();
    return result;
}

void CPhonebookStore::ReplaceContent(const CPhonebook& phonebook)
{
    CPhonebook::operator=(phonebook);
    // The index holds places in the list of contacts, which may now belong to others.
    m_numbers.reset();
}

// By number

const CPhonebookStore::Numbers& CPhonebookStore::GetNumbers() const
{
    if (m_numbers)
        return *m_numbers;
    m_numbers.emplace();
    for (size_t place = 0; place < m_contacts.size(); ++place) {
        const ItemData& contact = m_contacts[place];
        for (const std::string* number : {&contact.officeNumber, &contact.mobileNumber, &contact.otherNumber}) {
            m_numbers->all.Add(*number, place);
            if (contact.groupId == kBlacklist)
                m_numbers->black.Add(*number, place);
        }
    }
    return *m_numbers;
}

const CPhonebook::ItemData* CPhonebookStore::MyFindContactByNumber(const std::string& number, const std::string&) const
{
    // The pointer leads into m_contacts, so it lasts only until the contacts are replaced.
    const size_t* place = GetNumbers().all.Find(number);
    return place ? &m_contacts[*place] : nullptr;
}

bool CPhonebookStore::IsBlackContactNumber(const char* number) const
{
    return number && GetNumbers().black.Find(number);
}

// Reading

int CPhonebookStore::Refresh()
{
    const bool groups = m_groupFile.HasChanged(), contacts = m_contactFile.HasChanged();
    int lost = groups && !LoadGroups() ? LOST_GROUPS : 0;
    lost |= contacts && !LoadContacts() ? LOST_CONTACTS : 0;
    // The loaders have marked the lists they kept as dirty, and a list that is not dirty is
    // skipped when saving.
    if (lost && m_isComplete) {                 // the memory has more than the damaged files
        SaveGroupToXml();
        SaveContactToXml();
    }
    if (groups || contacts)
        OnChanged();
    return lost;
}

bool CPhonebookStore::LoadGroups()
{
    const LoadedList list = m_groupFile.Load();
    // What could be read of a damaged file is taken only while the memory is incomplete. Otherwise
    // the memory is kept and marked for writing.
    if (list.isWhole || !m_isComplete)
        TakeGroups(GroupsOf(list.document));
    else
        m_groupDirty = true;
    return list.isWhole;
}

bool CPhonebookStore::LoadContacts()
{
    const LoadedList list = m_contactFile.Load();
    if (list.isWhole || !m_isComplete)
        TakeContacts(ContactsOf(list.document));
    else
        m_contactDirty = true;
    return list.isWhole;
}

void CPhonebookStore::TakeGroups(std::vector<GroupData> groups)
{
    for (GroupData& group : groups)
        FromFile(group);
    // SetRecords takes both lists together, so the unchanged contacts are moved out and handed
    // back.
    m_groupDirty = SetRecords(std::move(groups), std::move(m_contacts));
    m_numbers.reset();
}

void CPhonebookStore::TakeContacts(std::vector<ItemData> contacts)
{
    for (ItemData& contact : contacts)
        FromFile(contact);
    SetRecords(std::move(m_groups), std::move(contacts));
    m_contactDirty = false;
    m_numbers.reset();
}

// Writing

template <class Records>
bool CPhonebookStore::Save(CPhonebookFile& file, Records records, bool& dirty)
{
    // Records came by value, so ToFile converts a copy and the phone's own form stays in memory.
    for (auto& record : records)
        ToFile(record);
    // Edit already holds this lock when it gets here, so PhonebookLock must allow nesting.
    const PhonebookLock lock;
    // After a failure the list stays dirty, and the next save tries again.
    dirty = !file.Save(FileOf(records));
    return !dirty;
}

bool CPhonebookStore::SaveGroupToXml() { return !m_groupDirty || Save(m_groupFile, m_groups, m_groupDirty); }
bool CPhonebookStore::SaveContactToXml() { return !m_contactDirty || Save(m_contactFile, m_contacts, m_contactDirty); }

}
