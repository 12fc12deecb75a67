#include "RemoteSearch.h"

#include <algorithm>

namespace NS_DIRECTORY {

bool Matches(const ContactRemoteUnit& unit, const SearchKey& key)
{
    if (!key.isKeypad)
        return key.IsIn(unit.name);
    return key.IsIn(unit.nameIndex) ||
           std::any_of(unit.numbers.begin(), unit.numbers.end(),
                       [&](const std::string& number) { return key.IsIn(number); });
}

RemoteSearchItemData HitOf(const ContactRemoteUnit& unit)
{
    return {unit.name, REMOTE_UNIT, {unit.numbers.begin(), unit.numbers.end()}};
}

bool CContactRemoteSearchHelper::SearchLocal(RemoteSearchListData* list, const std::string& url,
                                             std::shared_ptr<const RemoteUnits> units)
{
    if (!list || url.empty() || !units)
        return false;
    const std::lock_guard lock(m_lock);
    if (units != m_units) {
        m_memory.ResetKey();
        m_units = units;
    }
    const auto& found = m_memory.Find(url, SearchKey(list->key), [&] {
        return std::list<std::shared_ptr<const ContactRemoteUnit>>(units->begin(), units->end());
    });
    list->total = static_cast<int>(found.size());
    FillWindow(list->items, list->fromIndex, list->count, found, [](const auto& unit) { return HitOf(*unit); });
    return true;
}

bool CContactRemoteSearchAction::Read()
{
    m_result.items.clear();
    if (!staSearchHelper.SearchLocal(&m_result, m_url, m_units))
        return Fail(NS_TA::TA_NOTHING_TO_SEARCH);
    SetTaskActionErrorType(NS_TA::TA_SUCCESS);
    return true;
}

}
