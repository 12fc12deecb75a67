#include "BlueToothManager.h"
#include "MessageTable.h"
#include "PhoneSide.h"
#include "etlMsgHandler.h"
#include "messageData.h"
#include "messages.h"
#include "trace.h"

static bool IsAdapterEvent(uint32_t event) { return event == BT_ADAPTER_ADDED || event == BT_ADAPTER_REMOVED; }

void CBlueToothManager::ProcessCallBackEvent(msgObject& msg)
{
    static constexpr struct {
        uint32_t id;
        const char* name;
        void (CBlueToothManager::*handle)(const BT_MSG& event);
    } kEvents[] = {
        {BT_ADAPTER_ADDED,            "BT_ADAPTER_ADDED",            &CBlueToothManager::OnAdapterAdded},
        {BT_ADAPTER_REMOVED,          "BT_ADAPTER_REMOVED",          &CBlueToothManager::OnAdapterRemoved},
        {BT_FOUND_DEV,                "BT_FOUND_DEV",                &CBlueToothManager::ProcessEventFoundDev},
        {BT_CREATE_DEV,               "BT_CREATE_DEV",               nullptr},
        {BT_REQ_PIN,                  "BT_REQ_PIN",                  &CBlueToothManager::OnPinRequest},
        {BT_PIN_CONFIRM,              "BT_PIN_CONFIRM",              &CBlueToothManager::OnPinConfirm},
        {BT_PAIR_CANCEL,              "BT_PAIR_CANCEL",              &CBlueToothManager::OnPairCancel},
        {BT_AUTHORIZE,                "BT_AUTHORIZE",                &CBlueToothManager::OnAuthorize},
        {BT_DEV_DISCONNECT_REQUESTED, "BT_DEV_DISCONNECT_REQUESTED", nullptr},
        {BT_DEV_PROPERTY_CHANGED,     "BT_DEV_PROPERTY_CHANGED",     &CBlueToothManager::OnPropertyChanged},
        {BT_FOUND_DEV_DISAPPEARED,    "BT_FOUND_DEV_DISAPPEARED",    &CBlueToothManager::OnDisappeared},
        {BT_DEV_PAIR_CHANGED,         "BT_DEV_PAIR_CHANGED",         &CBlueToothManager::OnPairChanged},
        {BT_PF_HS_DISCONNECTED,       "BT_PF_HS_DISCONNECTED",       &CBlueToothManager::OnDisconnected},
        {BT_PF_HS_ANSWER_REQUEST,     "BT_PF_HS_ANSWER_REQUEST",     &CBlueToothManager::OnHeadsetKey},
        {BT_PF_HS_CALL_TERMINATED,    "BT_PF_HS_CALL_TERMINATED",    &CBlueToothManager::OnHangUpKey},
        {BT_PF_HS_SPK_GAIN,           "BT_PF_HS_SPK_GAIN",           nullptr},
        {BT_PF_HS_MIC_GAIN,           "BT_PF_HS_MIC_GAIN",           nullptr},
        {BT_PF_HS_CONNECTED,          "BT_PF_HS_CONNECTED",          &CBlueToothManager::OnConnected},
        {BT_PF_HS_CALL_REDIAL,        "BT_PF_HS_CALL_REDIAL",        &CBlueToothManager::OnRedialKey},
        {BT_PF_HS_CALL_ANSWER,        "BT_PF_HS_CALL_ANSWER",        &CBlueToothManager::OnHeadsetKey},
    };
    const auto* event = recordOf<BT_MSG>(msg);
    if (!event)
        return;
    const auto* row = FindRow(kEvents, event->event);
    if (!row) {
        app_log(MODULE_PHONEKIT, 4, "BlutTooth CallBack Event: 0x%x\n", event->event);
        return;
    }
    app_log(MODULE_PHONEKIT, 6, "BlutTooth CallBack Event: %s\n", row->name);
    if (row->handle && (IsAdapterEvent(row->id) || m_adapter.Is(event->bt_instance)))
        (this->*row->handle)(*event);
}

// The adapter

void CBlueToothManager::OnAdapterAdded(const BT_MSG&)
{
    if (m_state == DEVICE_STATE_NONE)
        DoRealInit();
}

void CBlueToothManager::OnAdapterRemoved(const BT_MSG&)
{
    if (m_state == DEVICE_STATE_NONE)
        return;
    m_scanTimer.Cancel();
    if (m_headsets.IsConnectedDevice())
        PhoneSide_HeadsetGone(m_enabled);
    for (const DeviceInfo& device : m_headsets.GetDeviceList())
        m_headsets.SetState(device.mac, IsPairedState(device.state) ? BT_STATE_DISCONNECT : BT_STATE_INIT);
    m_autoConnect = true;
    DestroyDongle(DEVICE_STATE_NONE);
}

// Headsets in range

void CBlueToothManager::ProcessEventFoundDev(const BT_MSG& event)
{
    const std::string mac = textOf(event.data.mac);
    const int type = m_adapter.Call(bt_dev_get_type, mac.c_str());
    if (type != BT_TYPE_UNKNOWN && type != BT_TYPE_HEADSET)
        return;
    m_headsets.AddScanned(mac, BT_DEVICE_TYPE(type));
    ReadDevice(mac);
}

void CBlueToothManager::OnDisappeared(const BT_MSG& event)
{
    const std::string mac = textOf(event.data.mac);
    if (m_adapter.IsDevicePaired(mac)) {
        m_headsets.SetState(mac, BT_STATE_DISCONNECT);
        return;
    }
    m_adapter.Call(bt_remove_device, mac.c_str());
    m_headsets.Remove(mac);
}

void CBlueToothManager::OnPropertyChanged(const BT_MSG& event)
{
    const std::string alias = textOf(event.data.property.alias), name = textOf(event.data.property.name);
    m_headsets.Change(textOf(event.data.property.address),
                      [&](DeviceInfo& device) { device.name = alias.empty() ? name : alias; });
}

// Pairing

void CBlueToothManager::OnPinRequest(const BT_MSG& event)
{
    const std::string mac = textOf(event.data.mac);
    if (m_headsets.GetState(mac) == BT_STATE_PAIRING)
        EtlMsgHandler_NotifyApp(false, BT_MSG_ASK_PIN, 0, 0);
    else
        AnswerPin(mac, "");                     // rejects it: the user did not start this pairing
}

// Confirms the number if the user has started this pairing: headsets have no display to compare it with.
void CBlueToothManager::OnPinConfirm(const BT_MSG& event)
{
    AnswerConfirmPIN(m_headsets.GetState(textOf(event.data.mac)) == BT_STATE_PAIRING);
}

void CBlueToothManager::OnAuthorize(const BT_MSG&)
{
    app_log(MODULE_PHONEKIT, 6, "Reject answer connect request\n");
    m_adapter.Call(bt_answer_authorize, 0);
}

void CBlueToothManager::OnPairCancel(const BT_MSG& event) { GiveUp(textOf(event.data.mac)); }

// The headset could not be connected: connects the next one that is waiting.
void CBlueToothManager::GiveUp(const std::string& mac, bool isRefused)
{
    m_headsets.SetState(mac, BT_STATE_INIT);
    ReadDevice(mac);
    if (mac == m_current) {
        m_current.clear();
        m_autoConnect = true;
        SetAutoConnectTimer(true);
        PhoneSide_HeadsetGone(m_enabled);       // the previous headset was disconnected for this one
        Notify(isRefused ? OPERATION_LIST_CHANGED : OPERATION_CONNECT, isRefused);
    }
    ConnectWaitingDevice();
}

void CBlueToothManager::OnPairChanged(const BT_MSG& event)
{
    const std::string mac = textOf(event.data.pair.mac);
    DeviceInfo device;
    if (!m_headsets.GetBluetoothInfoByMac(mac, device))
        return;
    if (!event.data.pair.paired) {
        GiveUp(mac);
        Notify(OPERATION_LIST_CHANGED, true);
        return;
    }
    if (!IsPairedState(device.state))
        m_headsets.SetState(mac, BT_STATE_PAIRED);
    m_saveTimer.Start(kDelay);
    if (mac == m_current && m_adapter.IsDeviceConnected(mac)) {
        ProcessConnected(mac);
        return;
    }
    const bool isNext = !m_current.empty() && !IsCurrentConnected() && device.autoConnect;
    if ((mac == m_current || isNext) && !ConnectPairedHS(mac))
        GiveUp(mac);
    Notify(OPERATION_LIST_CHANGED, true);
}

// Connection

void CBlueToothManager::OnConnected(const BT_MSG& event)
{
    const std::string mac = textOf(event.data.mac);
    m_adapter.SetProfile(mac);
    ProcessConnected(mac);
}

void CBlueToothManager::ProcessConnected(const std::string& mac)
{
    m_headsets.SetState(mac, BT_STATE_CONNECTED);
    m_current = mac;                            // the headset may have connected by itself
    m_userDisconnected.erase(mac);
    m_previousHeadset.clear();
    if (ConnectWaitingDevice())
        return;
    m_autoConnectIndex = -1;
    PhoneSide_HeadsetConnected();
    Notify(OPERATION_LIST_CHANGED, true);
}

void CBlueToothManager::OnDisconnected(const BT_MSG& event)
{
    const std::string mac = textOf(event.data.mac);
    m_adapter.UnSetProfile(mac);
    m_headsets.SetState(mac, BT_STATE_DISCONNECT);
    const bool isReplaced = !m_current.empty() && mac != m_current;
    if (ConnectWaitingDevice() || isReplaced)
        return;
    PhoneSide_HeadsetGone(m_enabled);
    m_autoConnect = true;
    SetAutoConnectTimer(true);
    Notify(OPERATION_LIST_CHANGED, true);
}

// Keys of the headset

void CBlueToothManager::OnHeadsetKey(const BT_MSG&) { PhoneSide_PressHeadsetKey(); }
void CBlueToothManager::OnHangUpKey(const BT_MSG&) { EtlMsgHandler_NotifyApp(false, PHONE_MSG_BT_HANG_UP, 0, 0); }
void CBlueToothManager::OnRedialKey(const BT_MSG&) { PhoneSide_PressRedialKey(); }
