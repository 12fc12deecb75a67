/*
 * Finds contacts by typed text, either directly in a given list or through m_memory, which fills
 * one page at a time. MyIsMatched decides for FindContacts what is a hit.
 */
#include "BroadSoftSearch.h"

#include "phonekit.h"

namespace NS_DIRECTORY {

bool MyIsMatched(const ContactBroadSoftItemBase& contact, const SearchKey& key)
{
    // Letters are looked for in the name only. Keypad digits may match one of the three numbers or
    // the name translated to keys.
    if (!key.isKeypad)
        return key.IsIn(contact.name);
    return key.IsInNumber(contact.number) || key.IsInNumber(contact.mobile) || key.IsInNumber(contact.extension) ||
           key.IsIn(CommonUnits_ToKeyString(contact.name));
}

BroadSoftContacts FindContacts(const BroadSoftContacts& all, const std::string& text, size_t most)
{
    const SearchKey key(text);
    BroadSoftContacts found;
    // Keeps the order of the list. Once most hits are found, no further contact is compared.
    for (const auto& contact : all)
        if (found.size() < most && MyIsMatched(*contact, key))
            found.push_back(contact);
    return found;
}

bool CContactBSTSearchHelper::Search(ContactBroadSoftListData* page, const std::string& list, const std::string& text,
                                     const BroadSoftContacts& contacts)
{
    if (!page || list.empty())
        return false;
    // Without a search text the page stays untouched, and this still counts as success.
    if (text.empty())
        return true;
    m_memory.Search(list, SearchKey(text), [&] { return contacts; });
    m_memory.MyCopyResult(*page, page->fromIndex,
                          [](const auto& contact) -> const ContactBroadSoftItemData& { return *contact; });
    return true;
}

bool CContactBSTSearchAction::Exec()
{
    // Finding nothing is a success too.
    m_found = FindContacts(m_contacts, m_key, m_maxHits);
    SetTaskActionErrorType(NS_TA::TA_SUCCESS);
    return true;
}

}
