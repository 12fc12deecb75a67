/*
 * Decides which stream is connected to which audio device, and applies mute, gain and canceller
 * settings to the device of the current mode. An IPP mode is translated to the unit's own number,
 * which selects the device and its port binding in kModes. One stream, m_current, owns the
 * devices; conference members and the ring stream may be attached beside it. Each attach puts the
 * stream on top of m_stack, from which the next owner is found when the current one gives up. A
 * mode switch mutes, detaches all streams, rebinds the device, attaches the streams again and
 * restores the mute state, in that order.
 */
#include <cerrno>
#include <iterator>
#include "CallControl.h"
#include "Devices/AudioModes.h"

namespace {
constexpr const char* kDevicesSource = "ccu_dotach.c";
constexpr const char* kSource = "ccu.c";
constexpr int kNoDevice = -1;

struct ModeDevice {
    int device;
    int32_t bind[7];                            // which of the endpoint's ports the device speaks to
};
// Indexed directly by m_mode, so the order of the rows matters. Several numbers share a device and
// may differ in binding: 1 and 4 are both hands-free, with {1, 0, 0} and {1, 1, 1}. Bind words
// that aren't listed are zero.
constexpr ModeDevice kModes[] = {               // by the unit's own number
    {kNoDevice,        {}},
    {DEVICE_HANDSFREE, {1, 0, 0}},
    {DEVICE_HANDSET,   {1, 1, 1}},
    {DEVICE_HEADSET,   {1, 1, 1}},
    {DEVICE_HANDSFREE, {1, 1, 1}},
    {DEVICE_HANDSFREE, {1, 1, 1}},
    {DEVICE_HEADSET,   {1, 1, 1}},
    {DEVICE_HEADSET,   {1, 2, 2}},
};

// The device of an IPP mode, or kNoDevice.
int DeviceOf(int ippMode)
{
    const AudioMode* mode = FindMode(&AudioMode::ipp, ippMode);
    // An unknown IPP mode yields kNoDevice, which the tuning methods turn into -EINVAL.
    return mode ? kModes[mode->callControl].device : kNoDevice;
}
}

int CCallControl::Device() const { return kModes[m_mode].device; }
// The result is dereferenced untested, so m_mode must hold a number that the mode table contains;
// SetMode takes it from there.
int CCallControl::GetMode() const { return FindMode(&AudioMode::callControl, m_mode)->ipp; }

void CCallControl::Attach(int id)
{
    Stream& stream = m_streams[id];
    if (!m_endpoint.Request(EPT_ATTACH, Device(), id)) {
        EngineLog(LOG_ICCU, 3, "stream %d attach fail\n", id);
        Require(false, kDevicesSource);
    }
    // Remembered because m_mode may have changed by the time of the detach, which must name the
    // device used here.
    stream.device = Device();
    stream.isAttached = true;
    // Removing the id first keeps it in the stack once, at the top, even when it is attached
    // again.
    m_stack.Remove(id);
    m_stack.Push(id);
}

void CCallControl::Detach(int id)
{
    Stream& stream = m_streams[id];
    if (!stream.isAttached)
        return;
    // Cleared before the request, so that a RingWrite starting on the other thread meanwhile turns
    // back.
    stream.isAttached = false;
    if (!m_endpoint.Request(EPT_DETACH, stream.device, id)) {
        EngineLog(LOG_ICCU, 3, "detach stream %d fail\n", id);
        Require(false, kDevicesSource);
    }
}

void CCallControl::AssignDevices(int id)
{
    // A conference member keeps its device when another stream takes over, as all members must
    // stay audible.
    if (id != m_current && !m_streams[m_current].inConference)
        Detach(m_current);
    m_current = id;
    if (!m_streams[id].isAttached)
        Attach(id);
}

// When the stream that has the devices ends, is held or leaves a conference, the stream that had them before gets them.
void CCallControl::ReassignDevices(int from)
{
    if (from != m_current)
        return;
    // Takes the most recently attached stream that is still active. If 0 and then 2 were attached
    // and 2 is held, 0 gets the devices, provided it is active.
    const int next = m_stack.FindFromTop([&](int id) { return id != from && IsActive(id); });
    if (next >= 0)
        AssignDevices(next);
    else if (!m_streams[from].isAttached)
        m_current = 0;
}

int CCallControl::SetMode(int ippMode)
{
    EngineLog(LOG_ICCU, 6, "ccu set ipp mode %d\n", ippMode);
    const AudioMode* mode = FindMode(&AudioMode::ipp, ippMode);
    if (!mode) {
        EngineLog(LOG_ICCU, 3, "invalid mode = %d \n", ippMode);
        return -EINVAL;
    }
    // The mode number alone isn't enough: IPP_NONE detaches the streams but leaves m_mode, so
    // choosing the former mode again must still attach them.
    if (m_streams[m_current].isAttached && mode->callControl == m_mode) {
        EngineLog(LOG_ICCU, 4, "already in %d mode\n", ippMode);
        return 0;
    }
    // Goes to the old device, before m_mode changes, and bypasses m_aecMuted so that the user's
    // choice survives the switch.
    WriteMute(true);
    for (int id = 0; id < kStreams; ++id)
        Detach(id);
    if (ippMode != IPP_NONE) {
        m_mode = mode->callControl;
        Bind();
        // m_ring is -1 without a ring stream and then matches no id.
        for (int id = 0; id < kStreams; ++id)
            if (id == m_current || id == m_ring || m_streams[id].inConference)
                Attach(id);
    }
    // Device() is now the new device. If the old one is a different device, it keeps the mute
    // written above until a later switch returns to it.
    WriteMute(m_aecMuted);
    return 0;
}

void CCallControl::Bind()
{
    // Failures in this method are logged and the switch goes on, unlike those of a gain write.
    if (!m_endpoint.Request(EPT_SET_PARAMETER, Device(), EPTPARM_BIND, kModes[m_mode].bind))
        EngineLog(LOG_ICCU, 3, "rebind dev %d err\n", Device());
    const int32_t reset = 0;
    if (!m_endpoint.Request(EPT_SET_PARAMETER, Device(), EPTPARM_EC_RESET, &reset))
        EngineLog(LOG_ICCU, 3, "dev %d EPTPARM_EC_RESET err\n", Device());
}

void CCallControl::WriteMute(bool mute)
{
    device_parm parm{};
    // The flag is inverted on the way: muting writes 0 to this field.
    parm.mute = !mute;
    m_acoustics.Set(Device(), DEVICE_MUTE, parm);
}

void CCallControl::AecMute(bool mute)
{
    EngineLog(LOG_ICCU, 6, "ccu aec mute %d\n", mute);
    if (mute == m_aecMuted) {
        EngineLog(LOG_ICCU, 4, "already in %s state\n", mute ? "mute" : "unmute");
        return;
    }
    WriteMute(mute);
    // Holds the state the user asked for, which SetMode writes again after a switch.
    m_aecMuted = mute;
}

void CCallControl::WriteGain(int parameter, int gain)
{
    const int32_t value = gain;
    Require(m_endpoint.Request(EPT_SET_PARAMETER, Device(), parameter, &value), kSource);
}

void CCallControl::SetGain(int tx, int rx)
{
    EngineLog(LOG_ICCU, 6, "ccu set tx_gain %d rx_gain %d\n", tx, rx);
    WriteGain(EPTPARM_RX_GAIN, rx);
    WriteGain(EPTPARM_TX_GAIN, tx);
}

void CCallControl::GetSoftwareGain(int& tx, int& rx)
{
    EngineLog(LOG_ICCU, 6, "ccu get sw gain\n");
    device_parm parm;
    m_acoustics.Query(Device(), DEVICE_GAINS, parm);
    tx = parm.txGain;
    rx = parm.rxGain;
}

int CCallControl::TxGainMute(bool mute)
{
    EngineLog(LOG_ICCU, 6, "ccu tx gain mute %d\n", mute);
    if (mute == m_txMuted) {
        EngineLog(LOG_ICCU, 4, "already in %s state\n", mute ? "mute" : "unmute");
        return 0;
    }
    // Used as they stand when muting. Otherwise the callback replaces them with the gains for the
    // device's last volume level; if it fails, neither the gain nor the flag changes.
    VolumeGains gains{0, kGainMute};
    if (!mute && !m_callbacks.volume(GetMode(), m_volume[Device()], gains))
        return -EINVAL;
    WriteGain(EPTPARM_TX_GAIN, gains.tx);
    m_txMuted = mute;
    return 0;
}

int CCallControl::SetVolume(int level)
{
    EngineLog(LOG_ICCU, 6, "ccu set volume %d\n", level);
    VolumeGains gains{};
    if (!m_callbacks.volume(GetMode(), level, gains))
        return -EINVAL;
    WriteGain(EPTPARM_RX_GAIN, gains.rx);
    // Kept per device, so that unmuting later finds the level belonging to the device then in use.
    m_volume[Device()] = level;
    // While muted, a new level changes the receive gain but must not open the microphone;
    // TxGainMute(false) then derives the transmit gain from the stored level.
    if (!m_txMuted)
        WriteGain(EPTPARM_TX_GAIN, gains.tx);
    return 0;
}

void CCallControl::SetHighPass(bool enable)
{
    EngineLog(LOG_ICCU, 6, "ccu set hp enable %d\n", enable);
    device_parm parm{};
    parm.highPass = enable;
    m_acoustics.Set(Device(), DEVICE_HIGH_PASS, parm);
}

void CCallControl::SetDpr(int a, int b, int c, int d)
{
    EngineLog(LOG_ICCU, 6, "ccu set dpr\n");
    const int32_t values[] = {a, b, c, d};
    Require(m_endpoint.Request(EPT_SET_PARAMETER, Device(), EPTPARM_DPR, values), kSource);
}

void CCallControl::SetAecEnable(bool enable, int complexity, bool adapt, bool volumeTracking, bool nlp)
{
    EngineLog(LOG_ICCU, 6, "ccu set aec enable %d\n", enable);
    if (complexity < 0 || complexity > 2) {
        EngineLog(LOG_ICCU, 4, "invalid complex_setting=%d, set to default mode\n", complexity);
        complexity = 0;
    }
    device_parm parm{};
    parm.ecEnable = enable;
    parm.complexity = complexity;
    parm.adapt = adapt;
    parm.volumeTracking = volumeTracking;
    parm.nlp = nlp;
    constexpr int kFields = DEVICE_EC_ENABLE | DEVICE_ADAPT | DEVICE_COMPLEXITY | DEVICE_NLP;
    // Applies to both devices whatever the current mode is; the hands-free canceller isn't
    // touched.
    for (int device : {DEVICE_HANDSET, DEVICE_HEADSET})
        m_acoustics.Set(device, kFields, parm);
}

int CCallControl::GetDeviceParm(int device, device_parm& parm)
{
    EngineLog(LOG_ICCU, 6, "ccu get device %d parm\n", device);
    if (device < 0 || device >= DEVICES)
        return -EINVAL;
    parm = {};
    return m_acoustics.Query(device, DEVICE_ALL, parm);
}

int CCallControl::SetDeviceParm(int device, int fields, const device_parm& parm)
{
    return device < 0 || device >= DEVICES ? -EINVAL : m_acoustics.Set(device, fields, parm);
}

int CCallControl::QueryTuning(int32_t* data, int count, int start, int ippMode)
{
    EngineLog(LOG_ICCU, 6, "ccu query aec parm\n");
    const int device = DeviceOf(ippMode);
    return device == kNoDevice ? -EINVAL : m_registers.Query(device, data, count, start);
}

int CCallControl::SetTuning(const int32_t* data, int count, int start, int ippMode)
{
    EngineLog(LOG_ICCU, 6, "ccu set aec parm\n");
    // The device follows from the given mode, not from the current one, so an idle device can be
    // tuned. Modes with the same device share its registers.
    const int device = DeviceOf(ippMode);
    return device == kNoDevice ? -EINVAL : m_registers.Set(device, data, count, start);
}
