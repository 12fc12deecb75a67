#include "absent.h"

#include "WallpaperManager.h"

namespace NS_CU {

CWallpaperManager::CWallpaperManager() : m_vFiles(Nothing<const MediaKind>())
{
    Absent(__func__);
}

int CWallpaperManager::AddWallpaper(const std::string& path)
{
    Absent(__func__);
    return {};
}

int CWallpaperManager::RemoveWallpaper(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CWallpaperManager::IsCanRemove(const std::string& path) const
{
    Absent(__func__);
    return {};
}

std::string CWallpaperManager::GetWallpaperByIndex(int index) const
{
    Absent(__func__);
    return {};
}

bool CWallpaperManager::GetWallpaperList(WallPaperListData* list) const
{
    Absent(__func__);
    return {};
}

std::string CWallpaperManager::GetDefaultWallpaper() const
{
    Absent(__func__);
    return {};
}

void CWallpaperManager::SynDefaultWallpaper()
{
    Absent(__func__);
}

bool CWallpaperManager::OnConfigChange(const msgObject& msg)
{
    Absent(__func__);
    return {};
}

}
