#include "PhoneSide.h"
#include "InputHook.h"
#include "audiopath.h"
#include "callcore.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "phonekit.h"
#include "trace.h"

using Task = void (*)(bool);

namespace {

class CTaskRunner : public chMsgProcesser {
public:
    int TryThreadMessage(msgObject& msg) override
    {
        reinterpret_cast<Task>(msg.wParam)(msg.lParam != 0);
        return 1;
    }
};

}

static void RunOnGuiThread(Task task, bool value = false)
{
    static auto* const runner = new CTaskRunner;
    EtlMsgHandler_GuiThread()->SendProxyMessage(0, reinterpret_cast<uintptr_t>(task), value, runner);
}

static void ShowBluetooth(bool on)
{
    if (on)
        CommonUnits_AddStatus(STATUS_BLUETOOTH, "");
    else
        CommonUnits_RemoveStatus(STATUS_BLUETOOTH);
}

static void HeadsetConnected(bool)
{
    CommonUnits_AddStatus(STATUS_BLUETOOTH_HEADSET, "");
    if (talkLogic_SessionExist(false) && voice_IsBluetoothMode()) {    // opens the voice channel again, on this headset
        voice_SwitchChannel(CHANNEL_HANDSET);
        voice_SwitchChannel(CHANNEL_HEADSET);
    }
    EtlMsgHandler_NotifyApp(false, BT_MSG_HEADSET, 1, 0);
}

static void HeadsetGone(bool bluetoothOn)
{
    ShowBluetooth(bluetoothOn);                 // also removes the headset's status item
    EtlMsgHandler_NotifyApp(false, BT_MSG_HEADSET, 0, 0);
}

static void PressHeadsetKey(bool)
{
    const bool talking = talkLogic_SessionExist(false) && !talkLogic_IsAllSessionRinging() && voice_IsBluetoothMode();
    EtlMsgHandler_NotifyApp(false, PHONE_MSG_EXP_KEY, talking ? PHONE_KEY_EHS_CLOSE : PHONE_KEY_EHS_OPEN, 0);
}

// Does nothing unless a call is being placed.
static void MoveNewCallToHeadset(bool)
{
    const bool rings = talkLogic_IsAllSessionRinging() || talkLogic_IsSessionCallIncoming();
    const bool isPlaced = talkLogic_SessionExist(false) && !talkLogic_IsSessionInTalking() && !rings;
    if (isPlaced && voice_GetCurrentChannel() != CHANNEL_HEADSET)
        voice_OnChannelKeyPress(PHONE_KEY_EHS_OPEN);
}

static void ReportIfNoCall(bool)
{
    if (talkLogic_SessionExist(false))
        app_log(MODULE_PHONEKIT, 6, "Talk exist, auto connect disable\n");
    else
        msgPostMsgToThread(msgGetThreadByName("bluetooththread"), BT_MSG_NO_CALL, 0, 0);
}

void PhoneSide_ShowBluetooth(bool on) { RunOnGuiThread(ShowBluetooth, on); }
void PhoneSide_HeadsetConnected() { RunOnGuiThread(HeadsetConnected); }
void PhoneSide_HeadsetGone(bool bluetoothOn) { RunOnGuiThread(HeadsetGone, bluetoothOn); }
void PhoneSide_PressHeadsetKey() { RunOnGuiThread(PressHeadsetKey); }
void PhoneSide_PressRedialKey()
{
    EtlMsgHandler_NotifyApp(false, PHONE_MSG_BT_REDIAL, 0, 0);
    RunOnGuiThread(MoveNewCallToHeadset);       // runs after the redial, which may have placed no call
}
void PhoneSide_ReportIfNoCall() { RunOnGuiThread(ReportIfNoCall); }
