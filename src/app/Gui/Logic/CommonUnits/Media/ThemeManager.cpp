#include "absent.h"

#include "ThemeManager.h"

namespace NS_CU {

CThemeManager::CThemeManager()
{
    Absent(__func__);
}

bool CThemeManager::GetThemeList(ThemeListData* list) const
{
    Absent(__func__);
    return {};
}

std::string CThemeManager::GetThemePathByIndex(int index) const
{
    Absent(__func__);
    return {};
}

std::string CThemeManager::GetDefThemePath() const
{
    Absent(__func__);
    return {};
}

}
