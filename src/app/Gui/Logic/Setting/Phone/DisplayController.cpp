#include "DisplayController.h"
#include <algorithm>
#include "CommonAPI.h"
#include "audiopath.h"
#include "configParser.h"
#include "etlMessage.h"
#include "messages.h"
#include "phonekit.h"

namespace NS_SETTING {

// Limits the value to its range and stores it. Sends the notice even if nothing has changed.
static void StoreAndNotify(const char* key, int value, uint32_t notice)
{
    const SettingRange range = *configParser_GetRange(key);
    value = std::clamp(value, range.first, range.last);
    Write(key, value);
    Tell(notice, value);
}

CDisplayModel::CDisplayModel()
{
    CommonAPI_FindFilesInDirectory(&m_videos, "/phone/resource/sysdata/AD/", "", false, false);
}

void CDisplayModel::SetBackLightTime(int seconds)
{
    StoreAndNotify("BacklightTime", seconds, SETTING_MSG_BACKLIGHT_TIME);
}

void CDisplayModel::SetScreenSaverType(int type)
{
    if (type == 1 || type == 2)
        StoreAndNotify("ScreenSaverType", type, SETTING_MSG_SCREENSAVER_TYPE);
}

void CDisplayModel::SetScreenSaverInterval(int seconds)
{
    StoreAndNotify("ScreenSaverTime", seconds, SETTING_MSG_SCREENSAVER_TIME);
}

std::string CDisplayModel::GetCurrentWallpaper() const
{
    std::string path = ReadText("CurrentWallpaper");
    return CommonUnits_Hide2Real(path, PH_FILE_WALLPAPER);
}

void CDisplayModel::SetCurrentWallpaper(const std::string& path)
{
    std::string stored = path;
    if (Write("CurrentWallpaper", CommonUnits_Real2Hide(stored, PH_FILE_WALLPAPER)))
        Tell(SETTING_MSG_WALLPAPER, path);
}

bool CDisplayModel::IsVideoExist(const std::string& name) const
{
    return std::find(m_videos.begin(), m_videos.end(), name) != m_videos.end();
}

bool CDisplayModel::AddVideo(const std::string& name)
{
    if (IsVideoExist(name))
        return false;
    m_videos.push_back(name);
    Tell(SETTING_MSG_VIDEO_LIST, 0);
    return true;
}

int CDisplayModel::RemoveVideo(const std::string& name)
{
    const auto video = std::find(m_videos.begin(), m_videos.end(), name);
    if (video == m_videos.end())
        return 2;
    m_videos.erase(video);
    Tell(SETTING_MSG_VIDEO_LIST, 0);
    return 0;
}

static void NotifyBacklight()                   // of the screen and of the key modules
{
    msgPostMsgToThread(msgGetThreadByName("app_phoneui"), BROAD_MSG_CONFIG_CHANGE, ST_BACKLIGHT, 0);
}

bool CDisplayController::GetGeneralData(DisplayGeneralData* data) const
{
    return Fill(data, {m_model.GetActiveLevel(), m_model.GetInactiveLevel(), m_model.GetBackLightTime()});
}

void CDisplayController::SetGeneralData(const DisplayGeneralData& data)
{
    DisplayGeneralData before;
    GetGeneralData(&before);
    m_model.SetActiveLevel(data.activeLevel);
    m_model.SetInactiveLevel(data.inactiveLevel);
    m_model.SetBackLightTime(data.backlightTime);
    if (data.activeLevel != before.activeLevel || data.inactiveLevel != before.inactiveLevel ||
        data.backlightTime != before.backlightTime)
        NotifyBacklight();
}

bool CDisplayController::GetScreenSaverData(ScreenSaverData* data) const
{
    return Fill(data, {m_model.GetScreenSaverType(), m_model.GetScreenSaverInterval(), m_model.GetScreenTimeout()});
}

void CDisplayController::SetScreenSaverData(const ScreenSaverData& data)
{
    m_model.SetScreenSaverType(data.type);
    m_model.SetScreenSaverInterval(data.interval);
    m_model.SetScreenTimeout(data.timeout);
}

std::string CDisplayController::GetDefaultTheme() const { return CommonUnits_GetDefThemePath(); }
bool CDisplayController::GetThemeListData(ThemeListData* list) const { return list && CommonUnits_GetThemeList(list); }

std::string CDisplayController::GetDefaultWallpaper() const { return CommonUnits_GetDefaultWallpaper(); }
bool CDisplayController::GetWallpaperListData(WallPaperListData* list) const
{
    return list && CommonUnits_GetWallpaperList(list);
}
int CDisplayController::RemoveWallpaper(const std::string& path) { return CommonUnits_RemoveWallpaper(path); }
bool CDisplayController::MyIsWallpaperRemovable(const std::string& path) const
{
    return !path.empty() && path != GetDefaultWallpaper();
}

bool CDisplayController::GetPhotoListData(PhotoListData* list) const { return list && CommonUnits_GetPhotoList(list); }
int CDisplayController::RemovePhoto(const std::string& path) { return CommonUnits_RemovePhoto(path); }

bool CDisplayController::PlayVideo(const std::string& path)
{
    voice_PlayVideo(path);
    return true;
}

bool CDisplayController::PauseVideo()
{
    voice_PauseVideo();
    return true;
}

bool CDisplayController::SetVideoVolume(int volume)
{
    voice_SetVolume(volume, VOLUME_CURRENT, false);
    return true;
}

bool CDisplayController::MuteVideo() { return SetVideoVolume(0); }
int CDisplayController::GetVideoVolume() const { return voice_GetVolume(VOLUME_CURRENT); }

void CContrastController::SetCurrentContrastLevel(int level)
{
    if (Write("ContrastLevel", level))
        NotifyBacklight();
}

}
