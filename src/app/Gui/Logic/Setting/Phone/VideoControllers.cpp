#include "VideoControllers.h"
#include <algorithm>
#include "CommonAPI.h"
#include "StoredList.h"
#include "XmlFile.h"
#include "messages.h"
#include "trace.h"

namespace NS_SETTING {

bool CIPCameraModel::MyLoadXmlFile()
{
    const LoadedList list = LoadList(kCameraList);
    for (const pugi::xml_node& item : list.entries.children("item")) {
        const auto text = [&](const char* name) { return std::string(item.attribute(name).value()); };
        const auto number = [&](const char* name) { return item.attribute(name).as_int(); };
        m_cameras.push_back({text("id_name"), number("device_model"), text("display_name"), text("phone_number"),
                             number("account"), text("access_pin"), number("full_screen") == 1,
                             number("not_send_video") == 1, number("not_send_audio") == 1});
    }
    return true;
}

bool CIPCameraModel::MySaveXmlFile() const
{
    pugi::xml_document document = NewXmlFile();
    pugi::xml_node root = document.append_child("IPCamera");
    for (const IPCameraData& camera : m_cameras) {
        pugi::xml_node item = root.append_child("item");
        item.append_attribute("id_name") = camera.idName.c_str();
        item.append_attribute("device_model") = camera.deviceModel;
        item.append_attribute("display_name") = camera.displayName.c_str();
        item.append_attribute("phone_number") = camera.phoneNumber.c_str();
        item.append_attribute("account") = camera.account;
        item.append_attribute("access_pin") = camera.accessPin.c_str();
        item.append_attribute("full_screen") = int(camera.fullScreen);
        item.append_attribute("not_send_video") = int(camera.notSendVideo);
        item.append_attribute("not_send_audio") = int(camera.notSendAudio);
    }
    return SaveXmlFile(document, kCameraList.path);
}

IPCameraData* CIPCameraModel::GetCamera(int number)
{
    const std::string name = CommonAPI_FormatString("IPCamera%d", number);
    const auto camera = std::find_if(m_cameras.begin(), m_cameras.end(),
                                     [&](const IPCameraData& each) { return each.idName == name; });
    return camera == m_cameras.end() ? nullptr : &*camera;
}

bool CIPCameraController::GetIPCameraDataByClickAction(IPCameraData* data, const std::string& action)
{
    const IPCameraData* camera = m_model.GetCamera(CommonAPI_ParseIdByClickAction(action, "setting_x"));
    return camera && Fill(data, *camera);
}

void CIPCameraController::SetIPCameraDataByClickAction(const IPCameraData& data, const std::string& action)
{
    IPCameraData* camera = m_model.GetCamera(CommonAPI_ParseIdByClickAction(action, "setting_x"));
    if (!camera)
        return;
    *camera = data;
    if (!m_model.MySaveXmlFile())
        app_log(MODULE_SETTINGS, 3, "cannot write %s\n", kCameraList.path);
}

VideoLineData CVideoModel::GetLine(int line) const
{
    return {ReadNumber(KeyOf("AccountCallMode", line)), ReadNumber(KeyOf("AccountVideoFormat", line)),
            ReadNumber(KeyOf("AccountBandwidth", line)), ReadNumber(KeyOf("AccountFrameRate", line)),
            ReadSwitch(KeyOf("AccountActiveCamera", line))};
}

void CVideoModel::SetLine(int line, const VideoLineData& data)
{
    Write(KeyOf("AccountCallMode", line), data.callType);
    Write(KeyOf("AccountVideoFormat", line), data.format);
    Write(KeyOf("AccountBandwidth", line), data.bandwidth);
    Write(KeyOf("AccountFrameRate", line), data.frameRate);
    Write(KeyOf("AccountActiveCamera", line), data.localVideo);
}

// Converts the page's position to the stored code, and back: 0 and 2 are swapped. An unknown value becomes 0.
static int Mirrored(int value) { return value == 0 ? 2 : value == 1 ? 1 : 0; }

VideoTVData CVideoModel::GetTv() const
{
    return {Mirrored(ReadNumber("AccountTvOutputSwitch")), Mirrored(ReadNumber("AccountTvOutputFormat"))};
}

void CVideoModel::SetTv(const VideoTVData& data)
{
    Write("AccountTvOutputSwitch", Mirrored(data.outputType));
    Tell(SETTING_MSG_TV_OUTPUT, data.outputType);
    Write("AccountTvOutputFormat", Mirrored(data.outputFormat));
    Tell(SETTING_MSG_TV_FORMAT, data.outputFormat);
}

bool CVideoController::GetVideoData(VideoLineData* data, int line) const { return Fill(data, m_model.GetLine(line)); }
void CVideoController::SetVideoData(int line, const VideoLineData& data) { m_model.SetLine(line, data); }

bool CVideoController::GetVideoDataByClickAction(VideoLineData* data, const std::string& action) const
{
    const int line = CommonAPI_ParseIdByClickAction(action, "line_x");
    return line != -1 && GetVideoData(data, line);
}

void CVideoController::SetVideoDataByClickAction(const std::string& action, const VideoLineData& data)
{
    const int line = CommonAPI_ParseIdByClickAction(action, "line_x");
    if (line != -1)
        SetVideoData(line, data);
}

bool CVideoController::GetTvData(VideoTVData* data) const { return Fill(data, m_model.GetTv()); }
void CVideoController::SetTvData(const VideoTVData& data) { m_model.SetTv(data); }

}
