#include "WallpaperManager.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "trace.h"

namespace NS_CU {

CWallpaperManager::CWallpaperManager()
    : m_files({"wallpaper_file_list.xml", "RootWallpaper", PH_FILE_WALLPAPER}, GetDefaultWallpaper())
{
    if (m_files.ReadListFile())
        Load();
}

bool CWallpaperManager::Load()
{
    m_complete = m_files.Load();
    app_log(MODULE_PHONEKIT, 6, "CWallpaperManager::MyLoadWallpaperList size = %d\n", m_files.GetSize());
    SynDefaultWallpaper();
    return m_complete;
}

static std::string ChosenWallpaper()
{
    std::string name = configParser_GetConfigString("CurrentWallpaper");
    return CommonUnits_Hide2Real(name, PH_FILE_WALLPAPER);
}

static void ShowWallpaper(const std::string& path)
{
    EtlMsgHandler_NotifyAppEx(false, SETTING_MSG_WALLPAPER, 0, 0, int(path.size() + 1), path.c_str());
}

void CWallpaperManager::SynDefaultWallpaper()
{
    if (!m_complete || m_files.IsListed(ChosenWallpaper()))
        return;
    std::string name = GetDefaultWallpaper();
    if (configParser_SetConfigString("CurrentWallpaper", CommonUnits_Real2Hide(name, PH_FILE_WALLPAPER).c_str()))
        ShowWallpaper(GetDefaultWallpaper());
}

int CWallpaperManager::AddWallpaper(const std::string& path) { return m_files.Add(path); }

int CWallpaperManager::RemoveWallpaper(const std::string& path)
{
    if (path.empty())
        return MEDIA_OUTSIDE;
    if (!m_files.IsListed(path))
        SynDefaultWallpaper();
    return m_files.Remove(path);
}

bool CWallpaperManager::IsCanRemove(const std::string& path) const
{
    return path != GetDefaultWallpaper() && m_files.IsWritable(path);
}

std::string CWallpaperManager::GetWallpaperByIndex(int index) const { return m_files.GetPath(index); }

bool CWallpaperManager::GetWallpaperList(WallPaperListData* list) const
{
    if (!list)
        return false;
    app_log(MODULE_PHONEKIT, 6, "CWallpaperManager::GetWallpaperList: size = %d\n", m_files.GetSize());
    m_files.AppendTo(list->m_listPath);
    return true;
}

std::string CWallpaperManager::GetDefaultWallpaper() const { return "/phone/resource/sys-res/image/Default.jpg"; }

bool CWallpaperManager::OnConfigChange(const msgObject& msg)
{
    if (msg.wParam != ST_WALLPAPER)
        return false;
    app_log(MODULE_PHONEKIT, 6, "CWallpaperManager::MyHandleConfigureMessage: MSG[%d] wParam[%d] lParam[%d]\n",
            int(msg.id), int(msg.wParam), int(msg.lParam));
    if (msg.lParam != 0)
        return Load();
    ShowWallpaper(ChosenWallpaper());
    return false;
}

}
