/*
 * Chooses the amplifier's device file and request number by hardware version, opens the file once
 * and switches through it until destruction. A version outside the table, such as 18, leaves the
 * descriptor at -1, and both Set and Get then return -EFAULT.
 */
#include "Amplifier.h"
#include <fcntl.h>
#include <algorithm>
#include <iterator>
#include "EngineLog.h"
#include "kdev.h"

namespace {
struct Switch {
    // Both ends belong to the range.
    int firstVersion, lastVersion;
    const char* device;
    unsigned long request;
};
constexpr Switch kSwitches[] = {
    { 1, 17, "/dev/lcd0",    0x19},
    {21, 22, "/dev/keypad0", 0x400458a0},
    {27, 27, "/dev/keypad0", 0x400458a0},
};
}

CAmplifier::CAmplifier(int hardwareVersion)
{
    const Switch* found = std::find_if(std::begin(kSwitches), std::end(kSwitches), [&](const Switch& s) {
        return hardwareVersion >= s.firstVersion && hardwareVersion <= s.lastVersion;
    });
    if (found != std::end(kSwitches)) {
        EngineLog(LOG_IMSC, 6, "amp,open %s as ioctl=0x%lx\n", found->device, found->request);
        m_request = found->request;
        m_device = g_kdev.open(found->device, O_RDWR);
    }
    if (m_device < 0)
        EngineLog(LOG_IMSC, 3, "amp,failed to open:%s\n", found != std::end(kSwitches) ? found->device : "none");
}

CAmplifier::~CAmplifier()
{
    if (m_device >= 0)
        g_kdev.close(m_device);
}

int CAmplifier::Set(bool on)
{
    EngineLog(LOG_IMSC, 6, "amp,set:%d\n", on);
    if (m_device < 0 || DeviceRequest(m_device, m_request, on) < 0)
        return -EFAULT;
    // Remembered only after the driver has accepted it. Get returns this value without asking the
    // driver, so it is 0 until the first successful Set.
    m_on = on;
    return 0;
}

int CAmplifier::Get() const
{
    return m_device < 0 ? -EFAULT : m_on;
}
