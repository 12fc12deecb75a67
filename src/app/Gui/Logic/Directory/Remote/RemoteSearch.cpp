/*
 * Searches the units of a remote phonebook and copies one stretch of the hits into a result list.
 * An action's Read passes its units to the shared helper, which remembers its last search and
 * forgets it when another list of units arrives.
 */
#include "RemoteSearch.h"

#include <algorithm>

namespace NS_DIRECTORY {

bool MyIsMatched(const ContactRemoteUnit& unit, const SearchKey& key)
{
    if (!key.isKeypad)
        return key.IsIn(unit.name);
    return key.IsIn(unit.nameIndex) ||
           std::any_of(unit.numbers.begin(), unit.numbers.end(),
                       [&](const std::string& number) { return key.IsInNumber(number); });
}

RemoteSearchItemData CRM2RSID(const ContactRemoteMenu& menu) { return {menu.name, REMOTE_MENU, {}}; }

RemoteSearchItemData CRU2RSID(const ContactRemoteUnit& unit)
{
    return {unit.name, REMOTE_UNIT, {unit.numbers.begin(), unit.numbers.end()}};
}

bool CContactRemoteSearchHelper::SearchLocal(RemoteSearchListData* list, const std::string& url,
                                             std::shared_ptr<const RemoteUnits> units)
{
    if (!list || url.empty() || !units)
        return false;
    // The helper is shared by the actions, so the lock covers both the search and the copying of
    // its result.
    const std::lock_guard lock(m_lock);
    // Compares pointers, not contents. Holding m_units keeps the old list alive, so a new one
    // cannot have the same address.
    if (units != m_units) {
        m_memory.ResetKey();
        m_units = units;
    }
    m_memory.Search(url, SearchKey(list->key), [&] {
        return std::list<std::shared_ptr<const ContactRemoteUnit>>(units->begin(), units->end());
    });
    m_memory.MyCopyResult(*list, list->fromIndex, [](const auto& unit) { return CRU2RSID(*unit); });
    return true;
}

bool CContactRemoteSearchAction::Read()
{
    m_result.items.clear();
    if (!IsSearchLocal() || !staSearchHelper.SearchLocal(&m_result, m_url, m_units))
        return Fail(NS_TA::TA_NOTHING_TO_SEARCH);
    SetTaskActionErrorType(NS_TA::TA_SUCCESS);
    return true;
}

}
