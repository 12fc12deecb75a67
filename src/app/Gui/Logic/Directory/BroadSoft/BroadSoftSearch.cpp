#include "BroadSoftSearch.h"

#include "phonekit.h"

namespace NS_DIRECTORY {

bool MyIsMatched(const ContactBroadSoftItemBase& contact, const SearchKey& key)
{
    if (!key.isKeypad)
        return key.IsIn(contact.name);
    return key.IsInNumber(contact.number) || key.IsInNumber(contact.mobile) || key.IsInNumber(contact.extension) ||
           key.IsIn(CommonUnits_ToKeyString(contact.name));
}

bool CContactBSTSearchHelper::Search(ContactBroadSoftListData* page, const std::string& list, const std::string& text,
                                     const BroadSoftContacts& contacts)
{
    if (!page || list.empty())
        return false;
    if (text.empty())
        return true;
    m_memory.Search(list, SearchKey(text), [&] { return contacts; });
    m_memory.MyCopyResult(*page, page->fromIndex,
                          [](const auto& contact) -> const ContactBroadSoftItemData& { return *contact; });
    return true;
}

bool CContactBSTSearchAction::Exec()
{
    const SearchKey key(m_key);
    for (const auto& contact : m_contacts)
        if (m_found.size() < m_most && MyIsMatched(*contact, key))
            m_found.push_back(contact);
    SetTaskActionErrorType(NS_TA::TA_SUCCESS);
    return true;
}

}
