#include "absent.h"

#include "VideoControllers.h"

namespace NS_SETTING {

IPCameraData* CIPCameraModel::GetCamera(int number)
{
    Absent(__func__);
    return {};
}

bool CIPCameraModel::MySaveXmlFile() const
{
    Absent(__func__);
    return {};
}

bool CIPCameraModel::MyLoadXmlFile()
{
    Absent(__func__);
    return {};
}

bool CIPCameraController::GetIPCameraDataByClickAction(IPCameraData* data, const std::string& action)
{
    Absent(__func__);
    return {};
}

void CIPCameraController::SetIPCameraDataByClickAction(const IPCameraData& data, const std::string& action)
{
    Absent(__func__);
}

int CVideoModel::GetTvOutputType() const
{
    Absent(__func__);
    return {};
}

void CVideoModel::SetTvOutputType(int type)
{
    Absent(__func__);
}

int CVideoModel::GetTvOutputFormat() const
{
    Absent(__func__);
    return {};
}

void CVideoModel::SetTvOutputFormat(int format)
{
    Absent(__func__);
}

bool CVideoController::GetVideoData(VideoLineData* data, int lineId) const
{
    Absent(__func__);
    return {};
}

void CVideoController::SetVideoData(int lineId, const VideoLineData& data)
{
    Absent(__func__);
}

bool CVideoController::GetVideoDataByClickAction(VideoLineData* data, const std::string& action) const
{
    Absent(__func__);
    return {};
}

void CVideoController::SetVideoDataByClickAction(const std::string& action, const VideoLineData& data)
{
    Absent(__func__);
}

bool CVideoController::GetTvData(VideoTVData* data) const
{
    Absent(__func__);
    return {};
}

void CVideoController::SetTvData(const VideoTVData& data)
{
    Absent(__func__);
}

}
