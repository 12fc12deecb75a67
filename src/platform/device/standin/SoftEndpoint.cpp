#include "SoftEndpoint.h"

#include <cerrno>
#include <csignal>
#include <cstddef>
#include <cstring>
#include <ctime>
#include <pthread.h>
#include <sched.h>
#include <sys/prctl.h>
#include "SoundCapture.h"

namespace {

constexpr int64_t kStepNanoseconds = kStepMs * 1000000;
constexpr int kMaxLateSteps = 10;           // if more steps are late, they are skipped instead of caught up

// The number of the current step of 10 ms, by the monotonic clock.
int64_t CurrentStep()
{
    timespec now;
    clock_gettime(CLOCK_MONOTONIC, &now);
    return (now.tv_sec * 1000000000 + now.tv_nsec) / kStepNanoseconds;
}

void SleepUntil(int64_t step)
{
    const int64_t time = step * kStepNanoseconds;
    const timespec due = {time / 1000000000, time % 1000000000};
    while (clock_nanosleep(CLOCK_MONOTONIC, TIMER_ABSTIME, &due, nullptr) == EINTR) {
    }
}

// Makes this thread wake up on time: real-time priority if the system allows it, and no timer slack.
void PrepareSoundThread()
{
    pthread_setname_np(pthread_self(), "eptSound");
    prctl(PR_SET_TIMERSLACK, 1);
    const sched_param priority = {10};
    pthread_setschedparam(pthread_self(), SCHED_FIFO, &priority);
}

// Parts of a stream block that can be queried one by one.
const struct { int element; size_t offset, size; } kElements[] = {
    {30, offsetof(stream_parm, codec), 4},
    {31, offsetof(stream_parm, packetTime), 4},
    {32, offsetof(stream_parm, vadMode), 8},
    {33, offsetof(stream_parm, plc), 4},
    {35, offsetof(stream_parm, agc), sizeof(stream_parm::agc)},
    {36, offsetof(stream_parm, ajc), 4},
    {47, offsetof(stream_parm, jitter), sizeof(stream_parm::jitter)},
    {48, 0, sizeof(stream_parm)},
};
constexpr int kRtpContext = 52;             // last sequence number sent, SSRC

constexpr int kFirstDigitTone = 2;          // tone 2 is digit 0

}

int CSoftEndpoint::Start()
{
    std::lock_guard lock(m_threadMutex);
    if (m_running)
        return 0;
    m_events.Open();
    m_running = true;

    // The new thread blocks all signals: other threads handle them, and SIGPIPE of a loudspeaker pipe is ignored.
    sigset_t all, before;
    sigfillset(&all);
    pthread_sigmask(SIG_SETMASK, &all, &before);
    m_thread = std::thread([this] { Run(); });
    pthread_sigmask(SIG_SETMASK, &before, nullptr);
    return 0;
}

int CSoftEndpoint::Stop()
{
    std::lock_guard lock(m_threadMutex);
    m_running = false;
    m_events.Close();
    {
        std::lock_guard ended(m_mutex);
        m_changed.notify_one();
        m_stepDone.notify_all();
    }
    if (m_thread.joinable())
        m_thread.join();
    return 0;
}

void CSoftEndpoint::Run()
{
    PrepareSoundThread();
    for (int64_t step = CurrentStep() + 1; m_running; ++step) {
        WaitForWork();
        SleepUntil(step);
        const int64_t now = CurrentStep();
        if (now - step > kMaxLateSteps)
            step = now;
        Step(step);
    }
}

bool CSoftEndpoint::HasWork() const
{
    return m_localTone.IsOn() || std::any_of(std::begin(m_talks), std::end(m_talks),
                                             [](const auto& talk) { return talk && talk->stream.HasWork(); });
}

// Discards what was written to the microphone pipe while there was no call.
void CSoftEndpoint::WaitForWork()
{
    std::unique_lock lock(m_mutex);
    if (HasWork())
        return;
    m_changed.wait(lock, [this] { return !m_running || HasWork(); });
    m_microphone.DiscardPending();
    m_spoken = {};
}

// Accesses the sound files last, so that they never delay a packet.
void CSoftEndpoint::Step(int64_t number)
{
    const SoundStep heard = MixStreams(number * kStepSamples, m_spoken);
    m_stepDone.notify_all();
    m_loudspeaker.Write(ApplyVolume(heard));
    CSoundCapture::Get().Add(heard, m_spoken);
    m_spoken = m_microphone.Read();
}

SoundStep CSoftEndpoint::ApplyVolume(SoundStep heard)
{
    std::bitset<kDevices> used;
    std::lock_guard lock(m_mutex);
    for (const auto& talk : m_talks)
        if (talk)
            used |= talk->devices;
    for (int device = 0; device < kDevices; ++device) {
        if (!used[device])
            continue;
        const float volume = m_devices[device].Volume();
        for (int16_t& sample : heard)
            sample = ClipSample(static_cast<int>(static_cast<float>(sample) * volume));
        break;
    }
    return heard;
}

SoundStep CSoftEndpoint::MixStreams(int64_t time, const SoundStep& spoken)
{
    std::lock_guard lock(m_mutex);
    SoundStep heard = {};
    m_localTone.AddTo(heard);
    for (auto& talk : m_talks) {
        if (!talk)
            continue;
        talk->received = talk->stream.Receive();
        if (talk->devices.any())
            MixInto(heard, talk->received);
    }
    for (auto& talk : m_talks)
        if (talk)
            talk->stream.Send(time, OutgoingSound(*talk, spoken));
    return heard;
}

SoundStep CSoftEndpoint::OutgoingSound(const Talk& talk, const SoundStep& spoken) const
{
    SoundStep sound = {};
    for (int device = 0; device < kDevices; ++device) {
        if (talk.devices[device] && m_devices[device].IsMicrophoneOpen()) {
            sound = spoken;
            break;
        }
    }
    for (int other = 0; other < kStreams; ++other)
        if (talk.joined[other])
            MixInto(sound, m_talks[other]->received);
    return sound;
}

CSoftEndpoint::Talk* CSoftEndpoint::Find(int stream)
{
    return stream >= 0 && stream < kStreams && m_talks[stream] ? &*m_talks[stream] : nullptr;
}

int CSoftEndpoint::CreateStream(const stream_parm& parm)
{
    std::lock_guard lock(m_mutex);
    const auto free = std::find(std::begin(m_talks), std::end(m_talks), std::nullopt);
    if (free == std::end(m_talks))
        return -EBUSY;
    const int id = static_cast<int>(free - m_talks);
    free->emplace([this, id](StreamEvent event, int index) { m_events.Post(event, id, index); });
    if ((*free)->stream.Configure(parm)) {
        m_changed.notify_one();
        return id;
    }
    free->reset();
    return -EBADF;
}

int CSoftEndpoint::ModifyStream(int stream, const stream_parm& parm)
{
    std::lock_guard lock(m_mutex);
    Talk* talk = Find(stream);
    if (!talk)
        return -ENODEV;
    m_changed.notify_one();
    return talk->stream.Configure(parm) ? 0 : -EBADF;
}

int CSoftEndpoint::DeleteStream(int stream)
{
    std::lock_guard lock(m_mutex);
    if (!Find(stream))
        return -ENODEV;
    m_talks[stream].reset();
    for (auto& talk : m_talks)
        if (talk)
            talk->joined.reset(stream);
    return 0;
}

int CSoftEndpoint::QueryStream(int stream, int element, void* values)
{
    std::lock_guard lock(m_mutex);
    const Talk* talk = Find(stream);
    if (!talk)
        return -ENODEV;
    if (element == kRtpContext) {
        const uint32_t context[] = {talk->stream.LastSequence(), talk->stream.Ssrc()};
        memcpy(values, context, sizeof context);
        return 0;
    }
    for (const auto& known : kElements) {
        if (known.element != element)
            continue;
        memcpy(values, reinterpret_cast<const char*>(&talk->stream.Parm()) + known.offset, known.size);
        return 0;
    }
    return -EINVAL;
}

int CSoftEndpoint::Attach(int device, int stream, bool on)
{
    std::lock_guard lock(m_mutex);
    Talk* talk = Find(stream);
    if (!talk || device < 0 || device >= kDevices)
        return -ENODEV;
    talk->devices[device] = on;
    return 0;
}

int CSoftEndpoint::Join(int first, int second, bool on)
{
    std::lock_guard lock(m_mutex);
    Talk* one = Find(first);
    Talk* other = Find(second);
    if (!one || !other)
        return -ENODEV;
    if (one != other) {                 // no stream hears itself
        one->joined[second] = on;
        other->joined[first] = on;
    }
    return 0;
}

int CSoftEndpoint::PlayTone(int stream, int tone, const EptTone& request)
{
    std::lock_guard lock(m_mutex);
    Talk* talk = Find(stream);
    if (!talk)
        return -ENODEV;
    m_changed.notify_one();
    const bool toNetwork = request.direction != 0;
    const int digit = tone - kFirstDigitTone;
    if (toNetwork && talk->stream.SendDigit(digit, request))
        return 0;
    CToneGenerator& generator = toNetwork ? talk->stream.Tone() : m_localTone;
    const auto configured = m_tones.find(tone);
    if (IsDigit(digit))
        generator.Start(DigitProfile(digit, request.level), request.duration);
    else if (configured != m_tones.end())
        generator.Start(configured->second, request.duration);
    else
        generator.Stop();               // tone 0, or one without a profile, which is silent
    return 0;
}

int CSoftEndpoint::ConfigureTone(int tone, const EptToneProfile& profile)
{
    if (tone <= 0 || !IsPlayable(profile))
        return -EINVAL;
    std::lock_guard lock(m_mutex);
    m_tones[tone] = profile;
    return 0;
}

int CSoftEndpoint::PlayRingPacket(int stream, const uint8_t* packet, size_t size, bool first, bool wideband)
{
    std::unique_lock lock(m_mutex);
    if (first && Find(stream))
        Find(stream)->stream.BeginRing();
    m_stepDone.wait(lock, [&] { return !m_running || !Find(stream) || Find(stream)->stream.HasRoomForRing(); });
    Talk* talk = Find(stream);
    if (!talk)
        return -ENODEV;
    m_changed.notify_one();
    return talk->stream.PlayRing(packet, size, wideband) ? 0 : -EINVAL;
}

int CSoftEndpoint::SetParameter(int device, int parameter, const int32_t* values)
{
    std::lock_guard lock(m_mutex);
    if (device < 0 || device >= kDevices)
        return -ENODEV;
    return m_devices[device].Set(parameter, values) ? 0 : -EINVAL;
}

int CSoftEndpoint::QueryParameter(int device, int parameter, int32_t* values)
{
    std::lock_guard lock(m_mutex);
    if (device < 0 || device >= kDevices)
        return -ENODEV;
    return m_devices[device].Query(parameter, values) ? 0 : -EINVAL;
}
