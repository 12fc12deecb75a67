#include "SoundController.h"
#include "AlertRings.h"
#include "audiopath.h"
#include "phonekit.h"

namespace NS_SETTING {

std::string CSoundModel::GetCurrentRingPath() const
{
    std::string path = ReadText("CurrentRing");
    return CommonUnits_Hide2Real(path, PH_FILE_RING);
}

void CSoundModel::SetCurrentRingPath(const std::string& path)
{
    std::string stored = path;
    Write("CurrentRing", CommonUnits_Real2Hide(stored, PH_FILE_RING));
}

bool CSoundController::GetVolumeData(VolumeData* data) const { return Fill(data, {voice_GetVolume(VOLUME_CURRENT)}); }
void CSoundController::SetVolumeData(const VolumeData& data) { voice_SetVolume(data.volume, VOLUME_CURRENT, false); }

bool CSoundController::GetGeneralData(SoundGeneralData* data) const { return Fill(data, {m_model.IsKeypressOn()}); }
void CSoundController::SetGeneralData(const SoundGeneralData& data) { m_model.SetKeypressSound(data.keyTone); }

std::string CSoundController::GetDefaultRingPath() const { return CommonUnits_GetDefaultRingPath(); }
bool CSoundController::GetRingFileList(RingFileListData* list) const
{
    return list && CommonUnits_GetRingFileList(list);
}
int CSoundController::RemoveStringByPath(const std::string& path)
{
    const CAlertRingKeeper kept;
    return CommonUnits_RemoveRing(path);
}
void CSoundController::PlayRing(const std::string& path) { voice_PlayRing(path); }
void CSoundController::StopRing() { voice_StopRingInMenu(); }

}
