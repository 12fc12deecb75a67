#include "Features.h"
#include "StoredList.h"
#include "VideoControllers.h"
#include "XmlFile.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "standin.h"

void SuperSearch_PreInit() {}

// Every CSTA request is refused: the phone offers none of its services.
static int OnCstaRequest(msgObject&)
{
    pugi::xml_document answer = NewXmlFile();
    pugi::xml_node error = answer.append_child("CSTAErrorCode");
    error.append_attribute("xmlns") = "http://www.ecma-international.org/standards/ecma-323/csta/ed3";
    error.append_child("operation").text() = "generic";
    return SaveXmlFile(answer, "/tmp/CSTAResponseXml.xml");
}

void csta_Init()
{
    static const CMessageHandlers messages{{BROAD_MSG_CSTA_REQUEST, BROAD_MSG_CSTA_REQUEST, OnCstaRequest}};
}

void CallCompletion_Init() {}

void CallCompletion_Subscibe(int accountId, int callId, const std::string&, const std::string& number,
                             const std::string&)
{
    standin_record("completion %d %d %s", accountId, callId, number.c_str());
}

void CallCompletion_UnsubscribeByCallId(int callId) { standin_record("completion-end %d", callId); }

// Finds an IP camera that the user has entered, null: none. Cameras have no code that opens the door.
static const IPCameraData* FindCamera(const std::string& number)
{
    static IPCameraData camera;
    for (int place = 0; NS_SETTING::CIPCameraController::GetInstance()->GetIPCameraDataByClickAction(
             &camera, "setting_" + std::to_string(place));
         ++place)
        if (!number.empty() && camera.phoneNumber == number)
            return &camera;
    return nullptr;
}

const DoorPhoneEntry* application_FindDoorPhoneByNumber(const char* number)
{
    static DoorPhoneEntry door;
    const LoadedList list = LoadList(kDoorPhoneList);
    const pugi::xml_node item = list.entries.find_child_by_attribute("item", "number", number ? number : "");
    const auto isOn = [&](const char* attribute) { return item.attribute(attribute).value() == std::string("1"); };
    door = {item.attribute("number").value(), item.attribute("name").value(), isOn("video"),
            isOn("feature716"),               isOn("local_video"),            item.attribute("open_code").value()};
    if (number && item)
        return &door;
    const IPCameraData* camera = FindCamera(number ? number : "");
    if (camera)
        door = {camera->phoneNumber, camera->displayName, true, !camera->notSendAudio, !camera->notSendVideo, ""};
    return camera ? &door : nullptr;
}

std::string application_GetDoorPhonePhoto()
{
    return "/phone/resource/theme/M52Image/common/contacts/default_photo.png";
}
