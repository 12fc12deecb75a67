// Provisioning, restart, and the cameras that the phone shows.
#include "AutoPCodePaser.h"
#include "AutoProvisionController.h"
#include "PageHelp.h"
#include "PageTable.h"
#include "ResetAndRebootController.h"
#include "SecurityControllers.h"
#include "TalkUI.h"
#include "VideoControllers.h"
#include "startwise.h"

using namespace NS_SETTING;

// Sets up provisioning, restarts or resets the phone, and edits the IP cameras. The provisioning
// form is filled from a dialled code or from the stored settings; saving it stores the server and
// then either starts provisioning or, in the wizard, moves on to the next stage. Restart and reset
// share one page and both depend on RestartPhone agreeing. Cameras are addressed by a number,
// which the list passes to the camera form as its mode.
static void StoreProvisioning(const AutoProvisionData& server, const autop_info& code)
{
    // The server is stored in any case, but the keys only if the code brings at least one. A form
    // opened without a code therefore leaves the stored keys as they are.
    CAutoProvisionController::GetInstance()->SetAutoProvisionData(server);
    if (!code.aesKey.empty() || !code.macAesKey.empty())
        CSetAesKeyController::GetInstance()->SetAesKeyData({code.aesKey, code.macAesKey});
}

static Form AutoProvision(CPage& page) // mode 1: in the start-up wizard. Subject: the dialled provisioning code.
{
    const auto code = page.Subject<autop_info>();
    AutoProvisionData data{code.server, code.user, code.password};
    // The server decides where all three values come from. A code with a server but no user name
    // leaves that field empty, and does not mix in the stored name, which belongs to another
    // server.
    if (code.server.empty())
        CAutoProvisionController::GetInstance()->GetAutoProvisionData(&data);
    return MakeForm<AutoProvisionData>(data,
                                       {{"Server", &AutoProvisionData::serverUrl, "PhoneServerURL",
                                         EDIT_TYPE_LONG_NAME},
                                        {"User name", &AutoProvisionData::userName, "PhoneAutoProvisionAccount"},
                                        {"Password", &AutoProvisionData::password, "PhoneAutoProvisionPassword",
                                         EDIT_TYPE_PASSWORD}},
                                       [&page, code](const AutoProvisionData& edited, bool) {
                                           // Stored before provisioning begins, so the data is
                                           // kept even if the start fails and the user is asked to
                                           // restart.
                                           StoreProvisioning(edited, code);
                                           // In the wizard nothing is started here: the page
                                           // closes and the wizard goes on.
                                           if (page.Mode() == 0) {
                                               if (!CAutoProvisionController::GetInstance()->BeginAutoProvision())
                                                   return "Provisioning is not working. Restart the phone.";
                                               talkUI_Tell("Provisioning\u2026");
                                           } else {
                                               page.Close();
                                               zero_EnterNextStage(ZERO_AUTO_PROVISION, "next");
                                           }
                                           return "";
                                       });
}

// In the wizard this also leads back a stage; otherwise it just closes the page. Nothing typed is
// stored.
static void LeaveAutoProvision(CPage& page)
{
    page.Close();
    if (page.Mode() == 1)
        zero_EnterNextStage(ZERO_AUTO_PROVISION, "back");
}

static Form AesKeys(CPage&)
{
    // The getter fills the form and the setter stores it, so both must work on AesKeyData, the
    // type of the fields.
    return SettingsForm<&CSetAesKeyController::GetAesKeyData, &CSetAesKeyController::SetAesKeyData>({
        {"Key of all phones", &AesKeyData::aesKey, "PhoneCommonAESkey", EDIT_TYPE_PASSWORD},
        {"Key of this phone", &AesKeyData::macAesKey, "PhoneMACOrientedAESkey", EDIT_TYPE_PASSWORD},
    });
}

static std::string Restart(CPage&)
{
    return "A restart takes a minute and changes nothing.\n\nA reset makes the phone new: settings, contacts, calls "
           "and messages are lost.";
}

static void Reboot(CPage& page)
{
    if (!RestartPhone())
        Tell(page, "Not possible during a call. Hang up first.");
}

static void Reset(CPage& page)
{
    // The restart is requested first because a call can prevent it. If the order were reversed, a
    // refused restart would leave the phone running with its data already reset.
    if (!RestartPhone())
        return Tell(page, "Not possible during a call. Hang up first.");
    CResetAndRebootController::GetInstance()->ResetBeforeReboot(3);
}

// ---- IP cameras

static ListRows Cameras(CPage&)
{
    ListRows rows;
    IPCameraData camera;
    // There is no count of cameras: the first number that the controller does not know ends the
    // list, so numbers must have no gaps. Users count from 1, the controller from 0: "Camera 1" is
    // "setting_0" and its row carries 0.
    for (int number = 0;
         CIPCameraController::GetInstance()->GetIPCameraDataByClickAction(&camera, "setting_" + std::to_string(number));
         ++number)
        rows.push_back({"Camera " + std::to_string(number + 1), camera.displayName, "menu/camera", number});
    return rows;
}

static Form Camera(CPage& page)
{
    // Must be built as in the list, since the same string is used to read the camera and later to
    // store it.
    const std::string action = "setting_" + std::to_string(page.Mode());
    IPCameraData camera;
    CIPCameraController::GetInstance()->GetIPCameraDataByClickAction(&camera, action);
    // Unlike the provisioning form, this save function returns nothing, so it gives no reason for
    // a refusal. It holds a copy of the action, as it runs after this function has returned.
    return MakeForm<IPCameraData>(camera,
                                  {{"Name", &IPCameraData::displayName},
                                   {"Number", &IPCameraData::phoneNumber},
                                   {"Line", &IPCameraData::account, LineChoices()},
                                   {"PIN", &IPCameraData::accessPin, EDIT_TYPE_PASSWORD},
                                   {"Full screen", &IPCameraData::fullScreen},
                                   {"Send no picture", &IPCameraData::notSendVideo},
                                   {"Send no voice", &IPCameraData::notSendAudio}},
                                  [=](const IPCameraData& edited) {
                                      CIPCameraController::GetInstance()->SetIPCameraDataByClickAction(edited, action);
                                  });
}

// AutoProvision serves two pages. The one for a dialled code has no Back key, so
// LeaveAutoProvision is reached from the other one alone.
const std::vector<PageEntry> kSystemPages = {
    {"auto_provision", "Provisioning", "menu/update", AutoProvision, {{"Back", LeaveAutoProvision}}},
    {"provisioning_code", "Provisioning", "", AutoProvision},
    {"aes_keys", "Provisioning keys", "menu/lock", AesKeys},
    {"cameras",
     "Cameras",
     "menu/camera",
     Cameras,
     {{"Edit", [](CPage&, const ListRow& row) { OpenPage("camera", row.As<int>()); }}}},
    {"camera", "Camera", "", Camera},
    {"restart",
     "Restart and reset",
     "menu/restart",
     Restart,
     {OfItem("PhoneRebootDevice", {"Restart", Reboot, "Restart the phone now?"}),
      OfItem("PhoneResetToFactory", {"Reset", Reset, "Erase all settings, contacts, calls and messages?"})}},
};
