#include "absent.h"

#include "SoundController.h"

namespace NS_SETTING {

std::string CSoundModel::GetCurrentRingPath() const
{
    Absent(__func__);
    return {};
}

void CSoundModel::SetCurrentRingPath(const std::string& path)
{
    Absent(__func__);
}

bool CSoundController::GetVolumeData(VolumeData* data) const
{
    Absent(__func__);
    return {};
}

void CSoundController::SetVolumeData(const VolumeData& data)
{
    Absent(__func__);
}

bool CSoundController::GetGeneralData(SoundGeneralData* data) const
{
    Absent(__func__);
    return {};
}

void CSoundController::SetGeneralData(const SoundGeneralData& data)
{
    Absent(__func__);
}

std::string CSoundController::GetDefaultRingPath() const
{
    Absent(__func__);
    return {};
}

bool CSoundController::GetRingFileList(RingFileListData* list) const
{
    Absent(__func__);
    return {};
}

int CSoundController::RemoveStringByPath(const std::string& path)
{
    Absent(__func__);
    return {};
}

void CSoundController::PlayRing(const std::string& path)
{
    Absent(__func__);
}

void CSoundController::StopRing()
{
    Absent(__func__);
}

}
