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

CBlueToothManager::CBlueToothManager() : chThreadLocal("bluetooththread"), m_bEnabled(IsSwitchedOn()) {}

CBlueToothManager* CBlueToothManager::GetInstance()
{
    static auto* const instance = new CBlueToothManager;
    return instance;
}

bool CBlueToothManager::GetDeviceInfo(DeviceInfo& own) const
{
    BT_ADAPTER_PROPERTY property{};
    if (m_vAdapter.Call(bt_get_property, &property) != 0) {
        app_log(MODULE_PHONEKIT, 6, "Get device info fail\n");
        return false;
    }
    own.mac = textOf(property.address);
    own.name = textOf(property.name);
    return true;
}

void CBlueToothManager::Notify(OPERATION_RESULT result, bool success) const
{
    if (m_eState != DEVICE_STATE_SCANNING)
        EtlMsgHandler_NotifyApp(false, BT_MSG_RESULT, result, success);
}

// Messages

static void PostEvent(BT_MSG* event)            // on a thread of the stack
{
    if (event)
        msgPostMsgToThreadEx(msgGetThreadByName("bluetooththread"), BT_MSG_EVENT, 0, 0, sizeof *event, event);
}

int CBlueToothManager::AfterThreadLaunched()
{
    const BT_INIT_CONFIG config{PostEvent, {6, 9, 0}};
    if (bt_init(&config) == 0)
        m_vStartTimer.Start(kDelay);
    else
        app_log(MODULE_PHONEKIT, 3, "Init bluetooth fail\n");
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

int CBlueToothManager::ProcessTimer(msgObject& msg)
{
    if (m_vStartTimer.Is(msg.wParam)) {
        m_vStartTimer.Cancel();
        if (m_bEnabled)
            PhoneSide_ShowBluetooth(true);
        DoRealInit();
    } else if (m_vSaveTimer.Is(msg.wParam)) {
        m_vSaveTimer.Cancel();
        m_vHeadsets.SaveListToFile();
    } else if (m_vScanTimer.Is(msg.wParam)) {
        StopScanDevice();
        Notify(OPERATION_LIST_CHANGED, true);
    } else if (m_vAutoConnectTimer.Is(msg.wParam) && m_bAutoConnect && !IsCurrentConnected()) {
        PhoneSide_AskForCall();
    }
    return 1;
}

// The adapter

int CBlueToothManager::OnEnable(msgObject& msg)
{
    SetEnable(msg.wParam == 1);
    return 1;
}

int CBlueToothManager::OnConfig(msgObject&)
{
    SetEnable(IsSwitchedOn());
    return 1;
}

void CBlueToothManager::SetEnable(bool on)
{
    if (m_bEnabled.exchange(on) == on)
        return;
    configParser_SetConfigInt("BluetoothSwitch", on);
    StopScanDevice();
    SetAutoConnectTimer(on);
    m_bAutoConnect = on;
    if (on) {
        PhoneSide_ShowBluetooth(true);
        DoRealInit();
    } else {
        DisconnectDevice(m_sCurrent);
        DestroyDongle(DEVICE_STATE_OFF);
        m_vHeadsets.SaveListToFile();
        m_vHeadsets.Clear();
        PhoneSide_HeadsetGone(false);
    }
    m_sCurrent.clear();
    m_sWaiting.clear();
}

void CBlueToothManager::DoRealInit()
{
    m_vHeadsets.LoadConfig();
    InitDongle();
    SetDeviceName(configParser_GetConfigString("BluetoothAdapterName"));
    GetDeviceFromDrive();
    if (m_bEnabled && m_vHeadsets.HasState({BT_STATE_PAIRED, BT_STATE_CONNECTED, BT_STATE_DISCONNECT}))
        SetAutoConnectTimer(true);
}

void CBlueToothManager::InitDongle() { m_eState = m_vAdapter.Open() ? DEVICE_STATE_READY : DEVICE_STATE_NONE; }

void CBlueToothManager::DestroyDongle(DEVICE_STATE state)
{
    if (m_vAdapter.IsOpen())
        m_eState = state;
    m_vAdapter.Close();
}

void CBlueToothManager::CopyBluetoothInfo(DeviceInfo& device, const BT_DEVICE_PROPERTY& property) const
{
    const std::string alias = textOf(property.alias);
    device.mac = textOf(property.address);
    device.name = alias.empty() ? textOf(property.name) : alias;
    if (!property.paired)
        device.state = BT_STATE_INIT;
    else if (m_vAdapter.IsDeviceConnected(device.mac))
        device.state = BT_STATE_CONNECTED;
    else if (!IsPairedState(device.state) || device.state == BT_STATE_CONNECTED)
        device.state = BT_STATE_PAIRED;
}

// The stack keeps the pairings; the phone's list follows it.
void CBlueToothManager::GetDeviceFromDrive()
{
    if (!m_vAdapter.IsOpen())
        return;
    std::list<DeviceInfo> stored;
    for (void* handle = nullptr;;) {
        BT_DEVICE_PROPERTY property{};
        if (m_vAdapter.Call(bt_iterate_devices, handle, &handle, &property) != 0) {
            app_log(MODULE_PHONEKIT, 3, "bt_iterate_devices error\n");
            return;
        }
        if (!handle)
            break;
        const int type = m_vAdapter.Call(bt_dev_get_type, property.address);
        if (type == BT_TYPE_UNKNOWN)
            m_vAdapter.Call(bt_remove_device, property.address);
        if (type != BT_TYPE_HEADSET)
            continue;
        DeviceInfo& device = stored.emplace_back();
        device.type = BT_TYPE_HEADSET;
        CopyBluetoothInfo(device, property);
    }
    m_vHeadsets.SyncDevice(stored);
    m_vSaveTimer.Start(kDelay);
}

int CBlueToothManager::OnSetName(msgObject& msg)
{
    SetDeviceName(textOf(msg));
    return 1;
}

void CBlueToothManager::SetDeviceName(const std::string& name)
{
    if (!m_vAdapter.IsOpen() || name.empty())
        return;
    configParser_SetConfigString("BluetoothAdapterName", name.c_str());
    m_vAdapter.Call(bt_set_name, name.c_str());
}

// Scanning

int CBlueToothManager::OnScan(msgObject& msg)
{
    if (msg.wParam == 1)
        StartScanDevice();
    else
        StopScanDevice();
    return 1;
}

bool CBlueToothManager::StartScanDevice()
{
    if (!m_vAdapter.IsOpen()) {
        app_log(MODULE_PHONEKIT, 4, "Dongle error\n");
        Notify(OPERATION_SCAN, false);
        return false;
    }
    if (m_eState == DEVICE_STATE_SCANNING)
        return true;
    m_vHeadsets.ForgetScanned();
    if (m_vAdapter.Call(bt_scan_device) != 0) {
        app_log(MODULE_PHONEKIT, 3, "Scan device error\n");
        return false;
    }
    m_eState = DEVICE_STATE_SCANNING;
    EtlMsgHandler_NotifyApp(false, BT_MSG_RESULT, OPERATION_LIST_CHANGED, 1);      // the last one until the scan ends
    m_bAutoConnect = false;
    m_vScanTimer.Start(kDelay);
    return true;
}

void CBlueToothManager::StopScanDevice()
{
    m_vScanTimer.Cancel();
    if (m_eState != DEVICE_STATE_SCANNING)
        return;
    if (m_vAdapter.Call(bt_scan_device_stop) != 0)
        app_log(MODULE_PHONEKIT, 3, "Stop scan error\n");
    m_eState = DEVICE_STATE_READY;
    UpdateScanedDeviceInfo();
    m_bAutoConnect = true;
}

void CBlueToothManager::UpdateScanedDeviceInfo()
{
    for (const DeviceInfo& device : m_vHeadsets.GetScanedDeviceList()) {
        const int type = m_vAdapter.Call(bt_dev_get_type, device.mac.c_str());
        m_vHeadsets.Change(device.mac, [=](DeviceInfo& listed) { listed.type = BT_DEVICE_TYPE(type); });
        if (type == BT_TYPE_UNKNOWN)
            m_vAdapter.Call(bt_remove_device, device.mac.c_str());
        else
            ReadDevice(device.mac);
    }
    m_vHeadsets.RemoveUnknownDevice();
}

void CBlueToothManager::ReadDevice(const std::string& mac)
{
    DeviceInfo device;
    BT_DEVICE_PROPERTY property{};
    if (!m_vHeadsets.GetBluetoothInfoByMac(mac, device) || !m_vAdapter.GetProperty(mac, property))
        return;
    CopyBluetoothInfo(device, property);
    m_vHeadsets.Change(mac, [&](DeviceInfo& listed) { listed = device; });
}

// Connecting

int CBlueToothManager::OnConnect(msgObject& msg)
{
    const std::string mac = textOf(msg);
    const bool connect = msg.wParam == 1;
    m_sSentAway = connect ? "" : mac;
    if (!(connect ? ConnectDevice(mac) : DisconnectDevice(mac)))
        Notify(connect ? OPERATION_CONNECT : OPERATION_DISCONNECT, false);
    return 1;
}

bool CBlueToothManager::ConnectDevice(const std::string& mac)
{
    if (m_eState == DEVICE_STATE_SCANNING) {
        app_log(MODULE_PHONEKIT, 4, "Connect not avaliable while device is scaning\n");
        return false;
    }
    if (m_vHeadsets.HasState({BT_STATE_PAIRING, BT_STATE_ANSWER_PIN, BT_STATE_CONNECTING})) {
        app_log(MODULE_PHONEKIT, 6, "There is already one device connecting to device\n");
        m_sWaiting = mac;
        return true;
    }
    if (!m_sCurrent.empty() && m_sCurrent != mac && !DisconnectDevice(m_sCurrent))
        return false;
    const bool started = StartConnection(mac);
    m_sCurrent = started ? mac : "";
    m_bAutoConnect = !started;
    return started;
}

bool CBlueToothManager::StartConnection(const std::string& mac)
{
    DeviceInfo device;
    if (!m_vHeadsets.GetBluetoothInfoByMac(mac, device))
        return false;
    if (!m_vAdapter.IsDevicePaired(mac))
        return CreatePairedDevice(mac);
    if (!m_vAdapter.IsDeviceConnected(mac))
        return ConnectPairedHS(mac);
    app_log(MODULE_PHONEKIT, 6, "mac[%s] is already connected\n", mac.c_str());
    ProcessConnected(mac);
    return true;
}

bool CBlueToothManager::CreatePairedDevice(const std::string& mac)
{
    app_log(MODULE_PHONEKIT, 6, "begin to pair device mac=%s\n", mac.c_str());
    m_vHeadsets.SetState(mac, BT_STATE_PAIRING);
    if (m_vAdapter.Call(bt_create_paired_device, mac.c_str()) == 0)
        return true;
    app_log(MODULE_PHONEKIT, 3, "Create paired device[%s] error\n", mac.c_str());
    m_vHeadsets.SetState(mac, BT_STATE_INIT);
    return false;
}

bool CBlueToothManager::ConnectPairedHS(const std::string& mac)
{
    m_vHeadsets.SetState(mac, BT_STATE_CONNECTING);
    if (m_vAdapter.SetProfile(mac) && bt_pf_hs_connect() == 0)
        return true;
    app_log(MODULE_PHONEKIT, 3, "Connect paired hs device error\n");
    m_vHeadsets.SetState(mac, BT_STATE_PAIRED);
    return false;
}

bool CBlueToothManager::ConnectWaitingDevice()
{
    const std::string mac = std::exchange(m_sWaiting, "");
    if (!mac.empty())
        ConnectDevice(mac);
    return !mac.empty();
}

bool CBlueToothManager::DisconnectDevice(const std::string& mac)
{
    if (!m_vAdapter.IsDeviceConnected(mac)) {
        if (IsPairedState(m_vHeadsets.GetState(mac)))
            m_vHeadsets.SetState(mac, BT_STATE_DISCONNECT);
        return true;
    }
    if (bt_pf_hs_disconnect() != 0) {
        app_log(MODULE_PHONEKIT, 3, "Disconnect paired hs device[%s] error\n", mac.c_str());
        return false;
    }
    m_vAdapter.UnSetProfile(mac);
    return true;
}

int CBlueToothManager::OnDelete(msgObject& msg)
{
    if (msg.GetExtraData())
        DeleteDevice(textOf(msg));
    else
        for (const DeviceInfo& device : m_vHeadsets.GetDeviceList())
            DeleteDevice(device.mac);
    m_vSaveTimer.Start(kDelay);
    Notify(OPERATION_LIST_CHANGED, true);
    return 1;
}

void CBlueToothManager::DeleteDevice(const std::string& mac)
{
    DisconnectDevice(mac);
    m_vAdapter.Call(bt_remove_device, mac.c_str());
    m_vHeadsets.Remove(mac);
}

int CBlueToothManager::OnAnswerPin(msgObject& msg)
{
    const std::string answer = textOf(msg);
    const size_t middle = answer.find('&');
    if (middle != std::string::npos)
        AnswerPin(answer.substr(0, middle), answer.substr(middle + 1));
    return 1;
}

void CBlueToothManager::AnswerPin(const std::string& mac, const std::string& pin)
{
    const bool answered = m_vAdapter.Call(bt_answer_pin, pin.c_str()) == 0;
    if (!answered)
        app_log(MODULE_PHONEKIT, 3, "Answer PIN error, mac=%s\n", mac.c_str());
    if (answered && !pin.empty())
        m_vHeadsets.SetState(mac, BT_STATE_ANSWER_PIN);
    else
        GiveUp(mac);
}

// Connecting without being asked

int CBlueToothManager::OnAutoConnect(msgObject& msg)
{
    SetAutoConnect(textOf(msg), msg.wParam != 0);
    return 1;
}

void CBlueToothManager::SetAutoConnect(const std::string& mac, bool on)
{
    m_vHeadsets.Change(mac, [=](DeviceInfo& device) { device.autoConnect = on; });
    m_vSaveTimer.Start(kDelay);
    bool wanted = false;
    for (const DeviceInfo& device : m_vHeadsets.GetDeviceList())
        wanted = wanted || device.autoConnect;
    SetAutoConnectTimer(wanted);
}

void CBlueToothManager::SetAutoConnectTimer(bool on)
{
    if (!on)
        m_vAutoConnectTimer.Cancel();
    else if (!m_vAutoConnectTimer.IsRunning())
        m_vAutoConnectTimer.Start(kDelay);
}

// Each round tries the next one that is paired.
int CBlueToothManager::OnNoCall(msgObject&)
{
    int paired = 0;
    for (const DeviceInfo& device : m_vHeadsets.GetDeviceList())
        paired += IsPairedState(device.state);
    if (!m_bAutoConnect || IsCurrentConnected() || paired == 0)
        return 1;
    m_iAutoConnectIndex = (m_iAutoConnectIndex + 1) % paired;
    AutoConnect(m_iAutoConnectIndex);
    return 1;
}

void CBlueToothManager::AutoConnect(int index)
{
    int count = -1;
    for (const DeviceInfo& device : m_vHeadsets.GetDeviceList()) {
        if (!IsPairedState(device.state))
            continue;
        ++count;
        if (!device.autoConnect || device.mac == m_sSentAway || (index != -1 && index != count))
            continue;
        app_log(MODULE_PHONEKIT, 6, "Auto connect, mac = [%s]\n", device.mac.c_str());
        m_iAutoConnectIndex = count;
        ConnectDevice(device.mac);
        return;
    }
}

int CBlueToothManager::OnMove(msgObject& msg)
{
    AdjustDevicePos(textOf(msg), msg.wParam != 0);
    return 1;
}

bool CBlueToothManager::AdjustDevicePos(const std::string& mac, bool up)
{
    if (!m_vHeadsets.Move(mac, up))
        return false;
    m_vSaveTimer.Start(kDelay);
    Notify(OPERATION_LIST_CHANGED, true);
    if (m_bAutoConnect && !IsCurrentConnected())
        AutoConnect(-1);
    return true;
}

// Calls

bool CBlueToothManager::IsBTHSUsable() const
{
    return m_vAdapter.IsDevicePaired(m_sCurrent) && m_vAdapter.IsDeviceConnected(m_sCurrent);
}

bool CBlueToothManager::HSPlayRing() { return IsBTHSUsable() && bt_pf_hs_ring(1) == 0; }
bool CBlueToothManager::HSStopRing() { return IsBTHSUsable() && bt_pf_hs_ring(0) == 0; }

int CBlueToothManager::OnRing(msgObject& msg)
{
    if (msg.wParam == 1)
        HSPlayRing();
    else
        HSStopRing();
    return 1;
}

int CBlueToothManager::OnCall(msgObject& msg)
{
    const std::string number = textOf(msg);
    const int result = msg.id == BT_MSG_CALL_OUT ? bt_pf_hs_call_out(number.c_str())
                       : msg.id == BT_MSG_CALL_IN ? bt_pf_hs_call_in(number.c_str())
                       : msg.id == BT_MSG_CALL_END ? bt_pf_hs_call_end()
                                                   : bt_pf_hs_call_ans();
    if (result != 0)
        app_log(MODULE_PHONEKIT, 3, "The headset does not follow the call, message %d\n", int(msg.id));
    return 1;
}
