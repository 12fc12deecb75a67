#include "absent.h"

#include "RemoteSearch.h"

namespace NS_DIRECTORY {

bool Matches(const ContactRemoteUnit& unit, const SearchKey& key)
{
    Absent(__func__);
    return {};
}

bool CRM2RSID(RemoteSearchItemData* hit, const ContactRemoteMenu* menu)
{
    Absent(__func__);
    return {};
}

bool CRU2RSID(RemoteSearchItemData* hit, const ContactRemoteUnit* unit)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteSearchHelper::SearchLocal(RemoteSearchListData* list, const std::string& url,
                                             std::shared_ptr<const RemoteUnits> units)
{
    Absent(__func__);
    return {};
}

void CContactRemoteSearchHelper::ResetKey()
{
    Absent(__func__);
}

bool CContactRemoteSearchAction::Read()
{
    Absent(__func__);
    return {};
}

}
