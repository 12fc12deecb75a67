#include "absent.h"

#include "BroadSoftSearch.h"

namespace NS_DIRECTORY {

bool Matches(const ContactBroadSoftItemBase& item, const SearchKey& key)
{
    Absent(__func__);
    return {};
}

bool CContactBSTSearchHelper::Search(ContactBroadSoftListData* page, const std::string& listKey,
                                     const std::string& text, bool tripleTotal, const ContactBroadSoftItems& entries)
{
    Absent(__func__);
    return {};
}

}
