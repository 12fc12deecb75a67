// The sound chips: "/dev/halaudio" with its gains and equalisers, "/dev/pcm_hook" for the Bluetooth headset,
// "/dev/halaudio_rcd" for the recorder.
#include <algorithm>
#include <array>
#include <chrono>
#include <map>
#include <mutex>
#include <thread>
#include "DeviceFile.h"
#include "SoundCapture.h"
#include "WordRequests.h"
#include "ept.h"
#include "messageData.h"
#include "standin.h"

namespace {

// Stands for the codec driver: gains, rates and modes are only recorded, while equaliser blocks
// are kept so that they can be read back.
class CAudioHal : public CDeviceFile {
public:
    // Blocks for as long as the samples last: 16 bits at 16000 Hz.
    ssize_t Write(const void*, size_t size) override
    {
        // A millisecond of this sound is 16 samples or 32 bytes, so 640 bytes block for 640 * 1000
        // / 32 = 20000 microseconds. Without the wait a writer would not be slowed to the speed of
        // the sound.
        std::this_thread::sleep_for(std::chrono::microseconds(size * 1000 / 32));
        return static_cast<ssize_t>(size);
    }

    int FindCodec(const DeviceName& codec)
    {
        const std::string name = textOf(codec.name);
        // Accepts "codec1" to "codec4", the names that kBoard in BoardDrivers.cpp hands out;
        // "codec3" becomes 3. The length is checked first, so name[5] exists when it is read.
        if (name.size() != 6 || name.compare(0, 5, "codec") != 0 || name[5] < '1' || name[5] > '4')
            return -ENODEV;
        *codec.id = name[5] - '0';
        return 0;
    }

    int ReadEqualiser(Words w)
    {
        std::lock_guard lock(m_mutex);
        // A pair that was never written gets a new entry here, so its first read returns 520 zero
        // bytes. The lock is needed even for reading, since this may change the map.
        memcpy(At<void>(w[2]), m_equalisers[{Int(w[0]), Int(w[1])}].data(), kEqualiserSize);
        return 0;
    }

    int WriteEqualiser(Words w)
    {
        std::lock_guard lock(m_mutex);
        standin_record("hal equaliser %d %d", Int(w[0]), Int(w[1]));
        // No length comes with the request: the caller's block must hold all kEqualiserSize bytes.
        memcpy(m_equalisers[{Int(w[0]), Int(w[1])}].data(), At<void>(w[2]), kEqualiserSize);
        return 0;
    }

private:
    static constexpr size_t kEqualiserSize = 520;

    // Guards m_equalisers, since requests may arrive from several threads at the same time.
    std::mutex m_mutex;
    std::map<std::pair<int, int>, std::array<uint8_t, kEqualiserSize>> m_equalisers;       // by codec and direction
};

int RecordMode(CAudioHal&, Words w)
{
    standin_record("hal mode %d", Int(w[0]));
    return 0;
}

int RecordGain(CAudioHal&, Words w)
{
    standin_record("hal gain %d %d", Int(w[0]), Int(w[1]));
    return 0;
}

int RecordRate(CAudioHal&, Words w)
{
    standin_record("hal rate %d %d", Int(w[0]), Int(w[1]));
    return 0;
}

// Each row pairs a request code with the layout of its argument and its handler. In the layouts
// "n" marks a word used as a number and "a" one used as an address; a handler may only index words
// that its layout has.
const WordRequest<CAudioHal> kHalRequests[] = {
    {0x80244143, "....a", [](CAudioHal& hal, Words w) { return hal.FindCodec(RecordAt<DeviceName>(w)); }},
    {0x4135,     "=",   RecordMode},
    {0x80084133, "nn",  RecordGain},
    {0x8008413a, "nn",  RecordRate},
    {0x800c413c, "nna", [](CAudioHal& hal, Words w) { return hal.ReadEqualiser(w); }},
    {0x800c413d, "nna", [](CAudioHal& hal, Words w) { return hal.WriteEqualiser(w); }},
};

// The handler is given the words but not the request code, so the code is a template parameter;
// this way one function serves two rows and the record still tells them apart.
template <uint32_t Request> int RecordPcm(CDeviceFile&, Words w)
{
    standin_record("pcm 0x%x %d %d", Request, Int(w[0]), Int(w[1]));
    return 0;
}

int RecordPcmMode(CDeviceFile&, Words w)
{
    standin_record("pcm 0x40044800 %d", Int(w[0]));
    return 0;
}

const WordRequest<CDeviceFile> kPcmRequests[] = {
    {0x40044800, "n",  RecordPcmMode},
    {0x40084801, "nn", RecordPcm<0x40084801>},
    {0x40084802, "nn", RecordPcm<0x40084802>},
};

// The recorder's requests begin with the code of the captured device and the direction.
constexpr uintptr_t kBluetooth = 3;
// Must be asked before a direction is cast to SoundSource, so that other numbers end as -EINVAL
// and do not reach CSoundCapture.
bool IsSource(uintptr_t direction) { return direction == SOURCE_HEARD || direction == SOURCE_MICROPHONE; }

int EnableCapture(CDeviceFile&, Words w)
{
    if (!IsSource(w[1]))
        return -EINVAL;
    // The device code in w[0] plays no part here: switching a direction for one device switches it
    // for the others too.
    CSoundCapture::Get().Enable(static_cast<SoundSource>(w[1]), w[2] != 0);
    return 0;
}

int FlushCapture(CDeviceFile&, Words w)
{
    if (!IsSource(w[1]))
        return -EINVAL;
    CSoundCapture::Get().Flush(static_cast<SoundSource>(w[1]));
    return 0;
}

// The phone's own devices record at 16000 Hz, so each sample is written twice.
int TakeCaptured(CDeviceFile&, Words w)
{
    // A negative size has to be refused here, because the unsigned division below would turn it
    // into a huge count.
    if (!IsSource(w[1]) || Int(w[3]) < 0)
        return -EINVAL;
    // For 640 bytes, a device of the phone takes 640 / 2 / 2 = 160 samples and writes each twice,
    // which fills 320 places; Bluetooth takes 320 and writes each once.
    const int copies = w[0] == kBluetooth ? 1 : 2;
    const size_t most = w[3] / sizeof(int16_t) / copies;
    auto* samples = At<int16_t>(w[2]);
    // fill_n returns the place after the last copy, which moves the output on for the next sample.
    for (const int16_t sample : CSoundCapture::Get().Take(static_cast<SoundSource>(w[1]), most))
        samples = std::fill_n(samples, copies, sample);
    // The answer is the number of bytes written, taken from how far the pointer moved; it is 0
    // when nothing was captured.
    return static_cast<int>(reinterpret_cast<uintptr_t>(samples) - w[2]);
}

const WordRequest<CDeviceFile> kRecorderRequests[] = {
    {0x400C4D01, "nnn",  EnableCapture},
    {0x40084D00, "nn",   FlushCapture},
    {0x80104D02, "nnan", TakeCaptured},
};

const DeviceRegistration kDrivers[] = {
    {"/dev/halaudio", OpenDeviceFile<CWordDevice<CAudioHal, kHalRequests>>},
    {"/dev/pcm_hook", OpenDeviceFile<CWordDevice<CDeviceFile, kPcmRequests>>},
    {"/dev/halaudio_rcd", OpenDeviceFile<CWordDevice<CDeviceFile, kRecorderRequests>>},
};

}
