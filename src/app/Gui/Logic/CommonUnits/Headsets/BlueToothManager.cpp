/*
 * Runs the phone's Bluetooth headsets on a thread of its own. Requests arrive as messages and go
 * through one table to handlers, which drive the adapter and record the outcome in the headset
 * list; events of the stack come in the same way through PostEvent. DoRealInit has to load the
 * saved list and open the adapter before the stack's pairings can be merged in. A running scan
 * blocks connecting, and m_autoConnect decides whether timers and idle moments may start a
 * connection. Changes to the list are written to the file later, by a timer.
 */
#include "BlueToothManager.h"
#include <utility>
#include "MessageTable.h"
#include "PhoneSide.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messageData.h"
#include "messages.h"
#include "trace.h"

static bool IsSwitchedOn() { return configParser_GetConfigInt("BluetoothSwitch") == 1; }

CBlueToothManager::CBlueToothManager() : chThreadLocal("bluetooththread"), m_enabled(IsSwitchedOn()) {}

// Created on the first call and not deleted, so the pointer stays valid until the process ends.
CBlueToothManager* CBlueToothManager::GetInstance()
{
    static auto* const instance = new CBlueToothManager;
    return instance;
}

bool CBlueToothManager::GetDeviceInfo(DeviceInfo& own) const
{
    BT_ADAPTER_PROPERTY property{};
    if (m_adapter.Call(bt_get_property, &property) != 0) {
        app_log(MODULE_PHONEKIT, 6, "Get device info fail\n");
        return false;
    }
    own.mac = textOf(property.address);
    own.name = textOf(property.name);
    return true;
}

// Stays silent during a scan, so code that ends one must call StopScanDevice before it reports
// anything, as ProcessTimer and SetEnable do.
void CBlueToothManager::Notify(OPERATION_RESULT result, bool success) const
{
    if (m_state != DEVICE_STATE_SCANNING)
        EtlMsgHandler_NotifyApp(false, BT_MSG_RESULT, result, success);
}

// Messages

static void PostEvent(BT_MSG* event)            // called on a thread of the Bluetooth stack
{
    // The thread is found by its name, which must match the one in the constructor. Posting lets
    // ProcessCallBackEvent handle the event in turn with the other messages instead of on the
    // stack's thread.
    if (event)
        msgPostMsgToThreadEx(msgGetThreadByName("bluetooththread"), BT_MSG_EVENT, 0, 0, sizeof *event, event);
}

bool CBlueToothManager::InitAdapter()
{
    const BT_INIT_CONFIG config{PostEvent, {6, 9, 0}};
    if (bt_init(&config) == 0)
        return true;
    app_log(MODULE_PHONEKIT, 3, "Init bluetooth fail\n");
    return false;
}

int CBlueToothManager::AfterThreadLaunched()
{
    // If the stack fails to start, the timer is not set and ProcessTimer does not open the
    // adapter.
    if (InitAdapter())
        m_startTimer.Start(kDelay);
    return 0;
}

int CBlueToothManager::TryThreadMessage(msgObject& msg)
{
    static constexpr MessageHandler<CBlueToothManager> kHandlers[] = {
        {BT_MSG_EVENT,        &CBlueToothManager::ProcessCallBackEvent},
        {BT_MSG_CONFIG,       &CBlueToothManager::OnConfig},
        {BT_MSG_RING,         &CBlueToothManager::OnRing},
        {BT_MSG_ENABLE,       &CBlueToothManager::OnEnable},
        {BT_MSG_SCAN,         &CBlueToothManager::OnScan},
        {BT_MSG_ANSWER_PIN,   &CBlueToothManager::OnAnswerPin},
        {BT_MSG_CONNECT,      &CBlueToothManager::OnConnect},
        {BT_MSG_DELETE,       &CBlueToothManager::OnDelete},
        {BT_MSG_SET_NAME,     &CBlueToothManager::OnSetName},
        {BT_MSG_MOVE,         &CBlueToothManager::OnMove},
        {BT_MSG_AUTO_CONNECT, &CBlueToothManager::OnAutoConnect},
        {BT_MSG_CALL_OUT,     &CBlueToothManager::OnCall},
        {BT_MSG_CALL_END,     &CBlueToothManager::OnCall},
        {BT_MSG_CALL_ANSWER,  &CBlueToothManager::OnCall},
        {BT_MSG_CALL_IN,      &CBlueToothManager::OnCall},
        {BT_MSG_NO_CALL,      &CBlueToothManager::OnNoCall},
        {TM_TIMER,            &CBlueToothManager::ProcessTimer},
    };
    return HandleByTable(*this, kHandlers, msg);
}

// The start, save and scan timers are cancelled when they fire, while the auto connect timer is
// left running. It tries no connection itself; that is done in OnNoCall.
void CBlueToothManager::ProcessTimer(msgObject& msg)
{
    if (m_startTimer.Is(msg.wParam)) {
        m_startTimer.Cancel();
        if (m_enabled)
            PhoneSide_ShowBluetooth(true);
        DoRealInit();
    } else if (m_saveTimer.Is(msg.wParam)) {
        m_saveTimer.Cancel();
        m_headsets.SaveListToFile();
    } else if (m_scanTimer.Is(msg.wParam)) {
        StopScanDevice();
        Notify(OPERATION_LIST_CHANGED, true);
    } else if (m_autoConnectTimer.Is(msg.wParam) && m_autoConnect && !IsCurrentConnected()) {
        PhoneSide_ReportIfNoCall();
    }
}

// The adapter

void CBlueToothManager::OnEnable(msgObject& msg) { SetEnable(msg.wParam == 1); }

void CBlueToothManager::OnConfig(msgObject&) { SetEnable(IsSwitchedOn()); }

void CBlueToothManager::SetEnable(bool on)
{
    // Sets the new value and reads the old one in a single step, so a repeated request ends here.
    // So does a BT_MSG_CONFIG that follows the write below, because OnConfig reads back the same
    // value.
    if (m_enabled.exchange(on) == on)
        return;
    configParser_SetConfigInt("BluetoothSwitch", on);
    // Ending a scan sets m_autoConnect to true, so this must come before m_autoConnect gets its
    // final value.
    StopScanDevice();
    SetAutoConnectTimer(on);
    m_autoConnect = on;
    if (on) {
        PhoneSide_ShowBluetooth(true);
        DoRealInit();
    } else {
        // Disconnecting needs the adapter open, and saving must precede Clear, since an empty list
        // is not written.
        DisconnectDevice(m_current);
        DestroyDongle(DEVICE_STATE_OFF);
        m_headsets.SaveListToFile();
        m_headsets.Clear();
        PhoneSide_HeadsetGone(false);
    }
    m_current.clear();
    m_waiting.clear();
    m_userDisconnected.clear();
    Notify(OPERATION_LIST_CHANGED, true);
}

void CBlueToothManager::DoRealInit()
{
    // Loaded first, so that the merge in GetDeviceFromDrive can keep the saved order and auto
    // connect choices. The adapter must be open before the name is set, or SetDeviceName returns
    // early.
    m_headsets.LoadConfig();
    InitDongle();
    SetDeviceName(configParser_GetConfigString("BluetoothAdapterName"));
    GetDeviceFromDrive();
    if (m_enabled && m_headsets.HasState({BT_STATE_PAIRED, BT_STATE_CONNECTED, BT_STATE_DISCONNECT}))
        SetAutoConnectTimer(true);
}

void CBlueToothManager::InitDongle() { m_state = m_adapter.Open() ? DEVICE_STATE_READY : DEVICE_STATE_NONE; }

void CBlueToothManager::DestroyDongle(DEVICE_STATE state)
{
    // Asked before Close. Without an open adapter m_state keeps its value, so DEVICE_STATE_NONE is
    // not overwritten.
    if (m_adapter.IsOpen())
        m_state = state;
    m_adapter.Close();
}

// Fills only address, name and state; the other fields keep what the caller put there. A paired
// device that is not connected becomes BT_STATE_PAIRED if it was unpaired or marked connected, and
// otherwise keeps its state.
void CBlueToothManager::CopyBluetoothInfo(DeviceInfo& device, const BT_DEVICE_PROPERTY& property) const
{
    const std::string alias = textOf(property.alias);
    device.mac = textOf(property.address);
    device.name = alias.empty() ? textOf(property.name) : alias;
    if (!property.paired)
        device.state = BT_STATE_INIT;
    else if (m_adapter.IsDeviceConnected(device.mac))
        device.state = BT_STATE_CONNECTED;
    else if (!IsPairedState(device.state) || device.state == BT_STATE_CONNECTED)
        device.state = BT_STATE_PAIRED;
}

// The stack keeps the pairings; the phone's list follows it.
void CBlueToothManager::GetDeviceFromDrive()
{
    if (!m_adapter.IsOpen())
        return;
    // Collected apart from the list, so an error halfway leaves the list as it was.
    std::list<DeviceInfo> stored;
    // A null handle starts the walk, and a null handle after a call means that there was no
    // further device.
    for (void* handle = nullptr;;) {
        BT_DEVICE_PROPERTY property{};
        if (m_adapter.Call(bt_iterate_devices, handle, &handle, &property) != 0) {
            app_log(MODULE_PHONEKIT, 3, "bt_iterate_devices error\n");
            return;
        }
        if (!handle)
            break;
        const int type = m_adapter.Call(bt_dev_get_type, property.address);
        if (type == BT_TYPE_UNKNOWN)
            m_adapter.Call(bt_remove_device, property.address);
        if (type != BT_TYPE_HEADSET)
            continue;
        DeviceInfo& device = stored.emplace_back();
        device.type = BT_TYPE_HEADSET;
        CopyBluetoothInfo(device, property);
    }
    m_headsets.SyncDevice(stored);
    m_saveTimer.Start(kDelay);
}

void CBlueToothManager::OnSetName(msgObject& msg) { SetDeviceName(textOf(msg)); }

// An empty name is ignored, so the stack keeps its own when none is configured.
void CBlueToothManager::SetDeviceName(const std::string& name)
{
    if (!m_adapter.IsOpen() || name.empty())
        return;
    configParser_SetConfigString("BluetoothAdapterName", name.c_str());
    m_adapter.Call(bt_set_name, name.c_str());
}

// Scanning

void CBlueToothManager::OnScan(msgObject& msg)
{
    if (msg.wParam == 1)
        StartScanDevice();
    else
        StopScanDevice();
}

bool CBlueToothManager::StartScanDevice()
{
    if (!m_adapter.IsOpen()) {
        app_log(MODULE_PHONEKIT, 4, "Dongle error\n");
        Notify(OPERATION_SCAN, false);
        return false;
    }
    if (m_state == DEVICE_STATE_SCANNING)
        return true;
    // Marks of an earlier scan must go first, or UpdateScanedDeviceInfo would handle those devices
    // again.
    m_headsets.ForgetScanned();
    if (m_adapter.Call(bt_scan_device) != 0) {
        app_log(MODULE_PHONEKIT, 3, "Scan device error\n");
        return false;
    }
    m_state = DEVICE_STATE_SCANNING;
    // The last notice until the scan ends, see Notify
    EtlMsgHandler_NotifyApp(false, BT_MSG_RESULT, OPERATION_LIST_CHANGED, 1);
    m_autoConnect = false;
    m_scanTimer.Start(kDelay);
    return true;
}

// Without a running scan this only cancels the timer. If the stack reports an error the scan still
// counts as ended, so that connecting does not stay blocked.
void CBlueToothManager::StopScanDevice()
{
    m_scanTimer.Cancel();
    if (m_state != DEVICE_STATE_SCANNING)
        return;
    if (m_adapter.Call(bt_scan_device_stop) != 0)
        app_log(MODULE_PHONEKIT, 3, "Stop scan error\n");
    m_state = DEVICE_STATE_READY;
    UpdateScanedDeviceInfo();
    m_autoConnect = true;
}

void CBlueToothManager::UpdateScanedDeviceInfo()
{
    // Walks a copy, so the list may change meanwhile. The type is stored before ReadDevice, which
    // starts from the listed entry and writes it back whole.
    for (const DeviceInfo& device : m_headsets.GetScanedDeviceList()) {
        const int type = m_adapter.Call(bt_dev_get_type, device.mac.c_str());
        m_headsets.Change(device.mac, [=](DeviceInfo& listed) { listed.type = BT_DEVICE_TYPE(type); });
        if (type == BT_TYPE_UNKNOWN)
            m_adapter.Call(bt_remove_device, device.mac.c_str());
        else
            ReadDevice(device.mac);
    }
    m_headsets.RemoveUnknownDevice();
}

void CBlueToothManager::ReadDevice(const std::string& mac)
{
    DeviceInfo device;
    BT_DEVICE_PROPERTY property{};
    if (!m_headsets.GetBluetoothInfoByMac(mac, device) || !m_adapter.GetProperty(mac, property))
        return;
    CopyBluetoothInfo(device, property);
    m_headsets.Change(mac, [&](DeviceInfo& listed) { listed = device; });
}

// Connecting

void CBlueToothManager::OnConnect(msgObject& msg)
{
    const std::string mac = textOf(msg);
    const bool connect = msg.wParam == 1;
    // AutoConnect passes over the addresses in this set, so a headset that the user disconnected
    // is not picked there until the user connects it or Bluetooth is switched.
    if (connect)
        m_userDisconnected.erase(mac);
    else
        m_userDisconnected.insert(mac);
    if (!(connect ? ConnectDevice(mac) : DisconnectDevice(mac)))
        Notify(connect ? OPERATION_CONNECT : OPERATION_DISCONNECT, false);
}

// True means that the connection was started or has to wait, not that the headset is connected.
bool CBlueToothManager::ConnectDevice(const std::string& mac)
{
    if (m_state == DEVICE_STATE_SCANNING) {
        app_log(MODULE_PHONEKIT, 4, "Connect not avaliable while device is scaning\n");
        return false;
    }
    if (m_headsets.HasState({BT_STATE_PAIRING, BT_STATE_ANSWER_PIN, BT_STATE_CONNECTING})) {
        app_log(MODULE_PHONEKIT, 6, "There is already one device connecting to device\n");
        // There is room for one address: a later request replaces the one that waits.
        m_waiting = mac;
        return true;
    }
    // Noted before the disconnect below, while the old headset still counts as connected. OnNoCall
    // goes back to it first.
    if (m_current != mac && IsCurrentConnected())
        m_previousHeadset = m_current;
    if (!m_current.empty() && m_current != mac && !DisconnectDevice(m_current))
        return false;
    const bool started = StartConnection(mac);
    m_current = started ? mac : "";
    m_autoConnect = !started;
    return started;
}

bool CBlueToothManager::StartConnection(const std::string& mac)
{
    DeviceInfo device;
    if (!m_headsets.GetBluetoothInfoByMac(mac, device))
        return false;
    if (!m_adapter.IsDevicePaired(mac))
        return CreatePairedDevice(mac);
    if (!m_adapter.IsDeviceConnected(mac))
        return ConnectPairedHS(mac);
    app_log(MODULE_PHONEKIT, 6, "mac[%s] is already connected\n", mac.c_str());
    ProcessConnected(mac);
    return true;
}

// BT_STATE_PAIRING makes ConnectDevice put other requests off, so a refused pairing must reset the
// state or they would keep waiting.
bool CBlueToothManager::CreatePairedDevice(const std::string& mac)
{
    app_log(MODULE_PHONEKIT, 6, "begin to pair device mac=%s\n", mac.c_str());
    m_headsets.SetState(mac, BT_STATE_PAIRING);
    if (m_adapter.Call(bt_create_paired_device, mac.c_str()) == 0)
        return true;
    app_log(MODULE_PHONEKIT, 3, "Create paired device[%s] error\n", mac.c_str());
    m_headsets.SetState(mac, BT_STATE_INIT);
    return false;
}

bool CBlueToothManager::ConnectPairedHS(const std::string& mac)
{
    m_headsets.SetState(mac, BT_STATE_CONNECTING);
    // The connect call takes no address, so the profile must be set on this headset first.
    if (m_adapter.SetProfile(mac) && bt_pf_hs_connect() == 0)
        return true;
    app_log(MODULE_PHONEKIT, 3, "Connect paired hs device error\n");
    m_headsets.SetState(mac, BT_STATE_PAIRED);
    return false;
}

bool CBlueToothManager::ConnectWaitingDevice()
{
    // Emptied before ConnectDevice, which may fill it again. The result tells whether an address
    // was waiting, not whether its connection started.
    const std::string mac = std::exchange(m_waiting, "");
    if (!mac.empty())
        ConnectDevice(mac);
    return !mac.empty();
}

// A headset that is not connected counts as success, and a paired one is then marked
// BT_STATE_DISCONNECT.
bool CBlueToothManager::DisconnectDevice(const std::string& mac)
{
    if (!m_adapter.IsDeviceConnected(mac)) {
        if (IsPairedState(m_headsets.GetState(mac)))
            m_headsets.SetState(mac, BT_STATE_DISCONNECT);
        return true;
    }
    if (bt_pf_hs_disconnect() != 0) {
        app_log(MODULE_PHONEKIT, 3, "Disconnect paired hs device[%s] error\n", mac.c_str());
        return false;
    }
    m_adapter.UnSetProfile(mac);
    return true;
}

void CBlueToothManager::OnDelete(msgObject& msg)
{
    // Without extra data the whole list is deleted. The loop walks a copy, so removing entries
    // does not disturb it.
    if (msg.GetExtraData())
        DeleteDevice(textOf(msg));
    else
        for (const DeviceInfo& device : m_headsets.GetDeviceList())
            DeleteDevice(device.mac);
    m_saveTimer.Start(kDelay);
    Notify(OPERATION_LIST_CHANGED, true);
}

void CBlueToothManager::DeleteDevice(const std::string& mac)
{
    DisconnectDevice(mac);
    m_adapter.Call(bt_remove_device, mac.c_str());
    m_headsets.Remove(mac);
}

void CBlueToothManager::OnAnswerPin(msgObject& msg)
{
    // Address and PIN are split at the first '&': "mac&1234" gives "mac" and "1234", and "mac&"
    // gives an empty PIN. Text without '&' is ignored.
    const std::string answer = textOf(msg);
    const size_t middle = answer.find('&');
    if (middle != std::string::npos)
        AnswerPin(answer.substr(0, middle), answer.substr(middle + 1));
}

void CBlueToothManager::AnswerPin(const std::string& mac, const std::string& pin)
{
    const bool answered = m_adapter.Call(bt_answer_pin, pin.c_str()) == 0;
    if (!answered)
        app_log(MODULE_PHONEKIT, 3, "Answer PIN error, mac=%s\n", mac.c_str());
    // An empty PIN ends in GiveUp even if the stack took it; the flag tells that case from a
    // failed call.
    if (answered && !pin.empty())
        m_headsets.SetState(mac, BT_STATE_ANSWER_PIN);
    else
        GiveUp(mac, pin.empty());
}

bool CBlueToothManager::AnswerConfirmPIN(bool accept)
{
    if (m_adapter.Call(bt_answer_confirmation, accept) == 0)
        return true;
    app_log(MODULE_PHONEKIT, 3, "Answer confirmation error\n");
    return false;
}

// Automatic connections

void CBlueToothManager::OnAutoConnect(msgObject& msg) { SetAutoConnect(textOf(msg), msg.wParam != 0); }

void CBlueToothManager::SetAutoConnect(const std::string& mac, bool on)
{
    m_headsets.Change(mac, [=](DeviceInfo& device) { device.autoConnect = on; });
    m_saveTimer.Start(kDelay);
    // The timer serves the whole list, so it is cancelled only when no headset has autoConnect
    // left.
    bool wanted = false;
    for (const DeviceInfo& device : m_headsets.GetDeviceList())
        wanted = wanted || device.autoConnect;
    SetAutoConnectTimer(wanted);
    Notify(OPERATION_LIST_CHANGED, true);
}

void CBlueToothManager::SetAutoConnectTimer(bool on)
{
    if (!on)
        m_autoConnectTimer.Cancel();
    else if (!m_autoConnectTimer.IsRunning())
        m_autoConnectTimer.Start(kDelay);
}

// Connects the previous headset again, or tries the next paired one each time.
void CBlueToothManager::OnNoCall(msgObject&)
{
    int paired = 0;
    for (const DeviceInfo& device : m_headsets.GetDeviceList())
        paired += IsPairedState(device.state);
    if (!m_autoConnect || IsCurrentConnected() || paired == 0)
        return;
    // Emptied as it is used, so the previous headset gets one attempt before the paired ones take
    // turns.
    if (!m_previousHeadset.empty()) {
        ConnectDevice(std::exchange(m_previousHeadset, ""));
        return;
    }
    // Wraps around: with 3 paired headsets 1 becomes 2, and 2 becomes 0. An index left too high
    // after a deletion also comes back into range.
    m_autoConnectIndex = (m_autoConnectIndex + 1) % paired;
    AutoConnect(m_autoConnectIndex);
}

// The index counts paired headsets only, as OnNoCall does, and -1 accepts the first one allowed.
// With A, B and C paired, index 1 means B alone: if its autoConnect is off, nothing happens this
// time. With -1 and A ruled out, B is taken and the next turn continues from 1.
void CBlueToothManager::AutoConnect(int index)
{
    int count = -1;
    for (const DeviceInfo& device : m_headsets.GetDeviceList()) {
        if (!IsPairedState(device.state))
            continue;
        ++count;
        if (!device.autoConnect || m_userDisconnected.count(device.mac) > 0 || (index != -1 && index != count))
            continue;
        app_log(MODULE_PHONEKIT, 6, "Auto connect, mac = [%s]\n", device.mac.c_str());
        m_autoConnectIndex = count;
        ConnectDevice(device.mac);
        return;
    }
}

void CBlueToothManager::OnMove(msgObject& msg) { AdjustDevicePos(textOf(msg), msg.wParam != 0); }

bool CBlueToothManager::AdjustDevicePos(const std::string& mac, bool up)
{
    if (!m_headsets.Move(mac, up))
        return false;
    m_saveTimer.Start(kDelay);
    Notify(OPERATION_LIST_CHANGED, true);
    // The new order decides which headset is tried, so the search starts from the top.
    if (m_autoConnect && !IsCurrentConnected())
        AutoConnect(-1);
    return true;
}

// Calls

bool CBlueToothManager::IsBTHSUsable() const
{
    // Asks the stack, not the state kept in the list.
    return m_adapter.IsDevicePaired(m_current) && m_adapter.IsDeviceConnected(m_current);
}

bool CBlueToothManager::HSPlayRing() { return IsBTHSUsable() && bt_pf_hs_ring(1) == 0; }
bool CBlueToothManager::HSStopRing() { return IsBTHSUsable() && bt_pf_hs_ring(0) == 0; }

void CBlueToothManager::OnRing(msgObject& msg)
{
    if (msg.wParam == 1)
        HSPlayRing();
    else
        HSStopRing();
}

void CBlueToothManager::OnCall(msgObject& msg)
{
    const std::string number = textOf(msg);
    // The last branch is for BT_MSG_CALL_ANSWER, the one left of the four messages that the table
    // sends here. A further message would need its own branch, or it would answer a call.
    const int result = msg.id == BT_MSG_CALL_OUT ? bt_pf_hs_call_out(number.c_str())
                       : msg.id == BT_MSG_CALL_IN ? bt_pf_hs_call_in(number.c_str())
                       : msg.id == BT_MSG_CALL_END ? bt_pf_hs_call_end()
                                                   : bt_pf_hs_call_ans();
    if (result != 0)
        app_log(MODULE_PHONEKIT, 3, "Cannot tell the headset about a call, message %d\n", int(msg.id));
}
