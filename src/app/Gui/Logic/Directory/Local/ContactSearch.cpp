#include "absent.h"

#include "ContactSearch.h"

namespace NS_DIRECTORY {

bool Matches(const CPhonebook::ItemData& contact, const SearchKey& key)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralSearchHelper::Search(ContactGeneralSearchItemListData* list,
                                         std::shared_ptr<const CPhonebook> phonebook, int groupId,
                                         const std::string& key, bool severalNumbers)
{
    Absent(__func__);
    return {};
}

void CContactGeneralSearchHelper::ResetKey()
{
    Absent(__func__);
}

bool CLocalContactSearchAction::Read()
{
    Absent(__func__);
    return {};
}

ContactGeneralSearchItemListData CLocalContactSearchAction::GetResult() const
{
    Absent(__func__);
    return {};
}

}
