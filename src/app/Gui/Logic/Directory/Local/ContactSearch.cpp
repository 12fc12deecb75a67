/*
 * Searches the contacts of a phonebook for a typed key and prepares the hits for display.
 * CLocalContactSearchAction runs the search through a shared helper, which remembers earlier
 * results under a lock, and GetResult replaces lost files.
 */
#include "ContactSearch.h"

#include "phonekit.h"

namespace NS_DIRECTORY {

bool MyIsMatched(const CPhonebook::ItemData& contact, const SearchKey& key)
{
    // Keypad input is compared with the numbers and the name's key index, other input with the
    // name alone.
    if (!key.isKeypad)
        return key.IsIn(contact.name);
    return key.IsInNumber(contact.officeNumber) || key.IsInNumber(contact.mobileNumber) ||
           key.IsInNumber(contact.otherNumber) || key.IsIn(contact.nameIndex);
}

void ReplaceLostFiles(ContactGeneralItemData& contact)
{
    if (!contact.ring.empty() && !CommonUnits_IsRingExist(contact.ring))
        contact.ring.clear();
    // An empty photo gets the default image too, while an empty ring stays empty.
    if (contact.photo.empty() || !CommonUnits_IsContactImageExist(contact.photo))
        contact.photo = CommonUnits_GetDefaultContactImage();
}

void ReplaceLostFiles(VNList<ContactGeneralItemData>& contacts)
{
    for (ContactGeneralItemData& contact : contacts)
        ReplaceLostFiles(contact);
}

bool CContactGeneralSearchHelper::Search(ContactGeneralSearchItemListData* list,
                                         std::shared_ptr<const CPhonebook> phonebook, int groupId,
                                         const std::string& key)
{
    if (!list || !phonebook || groupId < 0)
        return false;
    // Nothing to search for is no error; list stays as it is.
    if (key.empty())
        return true;
    const std::lock_guard lock(m_lock);
    // The remembered hits point into the old phonebook, so they are dropped before m_phonebook
    // lets go of it. Holding the new one keeps later hits valid.
    if (phonebook != m_phonebook) {
        m_memory.ResetKey();
        m_phonebook = phonebook;
    }
    // Results are remembered by group, so the same key in another group is searched separately.
    m_memory.Search(std::to_string(groupId), SearchKey(key), [&] {
        std::list<const CPhonebook::ItemData*> shown;
        for (const CPhonebook::ItemData& contact : phonebook->GetContacts())
            if (CPhonebook::IsShownIn(contact, groupId))
                shown.push_back(&contact);
        return shown;
    });
    list->key = key;
    m_memory.MyCopyResult(*list, list->start, [&](const CPhonebook::ItemData* contact) {
        ContactGeneralItemData item = *contact;
        item.groupName = phonebook->GroupOf(*contact).name;
        return item;
    });
    return true;
}

void CContactGeneralSearchHelper::ResetKey()
{
    const std::lock_guard lock(m_lock);
    m_memory.ResetKey();
}

bool CLocalContactSearchAction::Read()
{
    if (!staSearchHelper.Search(&m_result, m_phonebook, m_searchGroupId, m_searchString))
        return Fail(NS_TA::TA_NOTHING_TO_SEARCH);
    SetTaskActionErrorType(NS_TA::TA_SUCCESS);
    return true;
}

ContactGeneralSearchItemListData CLocalContactSearchAction::GetResult() const
{
    // The files are checked on a copy, when the result is fetched.
    ContactGeneralSearchItemListData result = m_result;
    ReplaceLostFiles(result.items);
    return result;
}

}
