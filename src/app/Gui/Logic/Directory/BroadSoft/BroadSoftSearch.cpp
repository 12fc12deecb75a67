#include "BroadSoftSearch.h"

#include "phonekit.h"

namespace NS_DIRECTORY {

bool Matches(const BroadSoftContact& contact, const SearchKey& key)
{
    if (!key.isKeypad)
        return key.IsIn(contact.name);
    return key.IsIn(contact.number) || key.IsIn(contact.mobile) || key.IsIn(contact.extension) ||
           key.IsIn(CommonUnits_ToKeyString(contact.name));
}

bool CContactBSTSearchHelper::Search(ContactBroadSoftListData* page, const std::string& list, const std::string& text,
                                     const BroadSoftContacts& contacts)
{
    if (!page || list.empty())
        return false;
    if (text.empty())
        return true;
    const auto& found = m_memory.Find(list, SearchKey(text), [&] { return contacts; });
    page->total = static_cast<int>(found.size());
    FillWindow(page->items, page->fromIndex, page->count, found, [](const auto& contact) { return *contact; });
    return true;
}

}
