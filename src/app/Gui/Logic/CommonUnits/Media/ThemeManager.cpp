#include "ThemeManager.h"
#include <algorithm>
#include "CommonAPI.h"

namespace NS_CU {

CThemeManager::CThemeManager()
{
    CommonAPI_FindDirectoryInDirectory(&m_listPath, "/phone/resource/theme/", true);
    const auto first = std::find(m_listPath.begin(), m_listPath.end(), GetDefThemePath());
    if (first != m_listPath.end())
        m_listPath.splice(m_listPath.begin(), m_listPath, first);
}

bool CThemeManager::GetThemeList(ThemeListData* list) const
{
    if (!list)
        return false;
    list->m_listPath.insert(list->m_listPath.end(), m_listPath.begin(), m_listPath.end());
    return true;
}

std::string CThemeManager::GetThemePathByIndex(int index) const
{
    return index >= 0 && index < int(m_listPath.size()) ? *std::next(m_listPath.begin(), index) : "";
}

std::string CThemeManager::GetDefThemePath() const { return "/phone/resource/theme/default"; }

}
