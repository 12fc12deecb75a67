#include "absent.h"

#include "DisplayController.h"

namespace NS_SETTING {

CDisplayModel::CDisplayModel()
{
    Absent(__func__);
}

void CDisplayModel::SetBackLightTime(int seconds)
{
    Absent(__func__);
}

void CDisplayModel::SetScreenSaverType(int type)
{
    Absent(__func__);
}

void CDisplayModel::SetScreenSaverInterval(int seconds)
{
    Absent(__func__);
}

std::string CDisplayModel::GetCurrentWallpaper() const
{
    Absent(__func__);
    return {};
}

void CDisplayModel::SetCurrentWallpaper(const std::string& path)
{
    Absent(__func__);
}

bool CDisplayModel::IsVideoExist(const std::string& name) const
{
    Absent(__func__);
    return {};
}

bool CDisplayModel::AddVideo(const std::string& name)
{
    Absent(__func__);
    return {};
}

int CDisplayModel::RemoveVideo(const std::string& name)
{
    Absent(__func__);
    return {};
}

bool CDisplayController::GetGeneralData(DisplayGeneralData* data) const
{
    Absent(__func__);
    return {};
}

void CDisplayController::SetGeneralData(const DisplayGeneralData& data)
{
    Absent(__func__);
}

bool CDisplayController::GetScreenSaverData(ScreenSaverData* data) const
{
    Absent(__func__);
    return {};
}

void CDisplayController::SetScreenSaverData(const ScreenSaverData& data)
{
    Absent(__func__);
}

std::string CDisplayController::GetDefaultTheme() const
{
    Absent(__func__);
    return {};
}

bool CDisplayController::GetThemeListData(ThemeListData* list) const
{
    Absent(__func__);
    return {};
}

std::string CDisplayController::GetDefaultWallpaper() const
{
    Absent(__func__);
    return {};
}

bool CDisplayController::GetWallpaperListData(WallPaperListData* list) const
{
    Absent(__func__);
    return {};
}

int CDisplayController::RemoveWallpaper(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CDisplayController::MyIsWallpaperRemovable(const std::string& path) const
{
    Absent(__func__);
    return {};
}

bool CDisplayController::GetPhotoListData(PhotoListData* list) const
{
    Absent(__func__);
    return {};
}

int CDisplayController::RemovePhoto(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CDisplayController::PlayVideo(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CDisplayController::PauseVideo()
{
    Absent(__func__);
    return {};
}

bool CDisplayController::SetVideoVolume(int volume)
{
    Absent(__func__);
    return {};
}

bool CDisplayController::MuteVideo()
{
    Absent(__func__);
    return {};
}

int CDisplayController::GetVideoVolume() const
{
    Absent(__func__);
    return {};
}

}
