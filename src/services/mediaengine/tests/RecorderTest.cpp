/*
 * Records simulated calls to a WAV file and compares its samples with what was spoken. Call plays
 * the engine's part: AddSpeech raises the number of samples available, the recorder fetches them
 * through OnEvent, and Speak waits until none are left. The far end's samples are numbered, so a
 * lost, repeated or misplaced stretch shows in the values. Start must precede Speak, and the file
 * is read after Stop.
 */
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <unistd.h>
#include <algorithm>
#include <atomic>
#include "Peer.h"
#include "Sound.h"
#include "Sounds/Recorder.h"

namespace {
constexpr const char* kPath = "/tmp/record.wav";
// At 16000 samples per second this is 20 ms, or 640 bytes.
constexpr int kFrame = 320;                     // samples
constexpr int kMix = RECORD_DELETE | RECORD_MIX;

RecorderConfig With(int mode, int sources = RECORD_BOTH, int channels = 1)
{
    RecorderConfig config;
    config.mode = mode;
    config.sources = sources;
    config.channels = channels;
    return config;
}

// A call in which the test sets how much is spoken. The far end's samples are 1000, 1001, ..., the microphone's -500.
class Call {
public:
    explicit Call(const RecorderConfig& config) : m_sources(config.sources)
    {
        EXPECT_EQ(recorder.Configure(config), 0);
    }

    void Start(int limitKb = 0) { ASSERT_EQ(recorder.Start(kPath, limitKb), 0); }
    // Adds nothing for a source that is not recorded. Nobody would fetch its samples, and Speak
    // would wait for them in vain.
    void AddSpeech(int frames)
    {
        for (int source : {0, 1})
            if (m_sources & (source ? RECORD_MICROPHONE : RECORD_SPEAKER))
                m_left[source] += frames * kFrame;
    }
    void Speak(int frames)                      // returns when it is recorded
    {
        AddSpeech(frames);
        // A recording that ended by itself, for instance at its size limit, leaves samples behind,
        // so its end has to finish the wait too.
        EXPECT_TRUE(Eventually([&] { return !recorder.IsRecording() || (!m_left[0] && !m_left[1]); }));
    }
    Samples Record(int frames, int limitKb = 0)
    {
        Start(limitKb);
        Speak(frames);
        EXPECT_EQ(recorder.Stop(), 0);
        return SoundOf(kPath);
    }

private:
    int OnEvent(int event, void* data, int size)
    {
        // Other events throw away what was not yet fetched. The far end's counter moves on by that
        // amount, so the loss appears as a gap in the numbers.
        if (event != RECORD_READ_SPEAKER && event != RECORD_READ_MICROPHONE) {
            m_spoken += m_left[0].exchange(0);  // the engine flushes the capture device
            m_left[1] = 0;
            return 0;
        }
        // Needs the microphone's event to follow directly on the loudspeaker's, giving 0 and 1.
        const int source = event - RECORD_READ_SPEAKER;
        // Hands out at most 100 samples at a time, so the recorder has to put a frame of 320
        // together from several reads. The size is in bytes, two for each sample.
        const int count = std::min({size / 2, 100, m_left[source].load()});
        for (int i = 0; i < count; ++i)
            static_cast<int16_t*>(data)[i] = source == 0 ? 1000 + m_spoken++ : -500;
        // Subtracts rather than stores, so samples that AddSpeech adds in the meantime are kept.
        m_left[source] -= count;
        return count * 2;
    }

    const int m_sources;
    std::atomic<int> m_left[2]{};               // samples of the far end, of the microphone
    int m_spoken = 0;

public:
    // Declared last: the callback uses the members above, so they must exist before the recorder
    // and outlive it.
    CRecorder recorder{[this](int event, void* data, int size) { return OnEvent(event, data, size); }};
};
}

TEST(Recorder, Records_the_selected_sources_mixed_or_interleaved)
{
    // Mixing adds the sources: 1000 - 500 = 500, then 1001 - 500 = 501. Interleaving keeps both
    // and doubles the samples, as do two channels, where the microphone's value appears twice.
    const struct { RecorderConfig config; size_t samples; int first, second; } cases[] = {
        {With(kMix), 3 * kFrame, 500, 501},
        {With(RECORD_DELETE | RECORD_INTERLEAVE), 6 * kFrame, 1000, -500},
        {With(kMix, RECORD_SPEAKER), 3 * kFrame, 1000, 1001},
        {With(kMix, RECORD_MICROPHONE, 2), 6 * kFrame, -500, -500}};
    for (const auto& expected : cases) {
        Call call(expected.config);
        const Samples sound = call.Record(3);
        ASSERT_EQ(sound.size(), expected.samples);
        EXPECT_EQ(sound[0], expected.first);
        EXPECT_EQ(sound[1], expected.second);
        // Rate and length are the same for one and two channels: 3 * 320 / 16000 = 0.06 seconds.
        EXPECT_EQ(Output("soxi -V1 -r /tmp/record.wav; soxi -V1 -D /tmp/record.wav"), "16000\n0.060000\n");
    }
}

// Eight frames are spoken against a limit of six. RECORD_DROP keeps the first six.
// RECORD_OVERWRITE starts over, which leaves the last two, beginning with 1000 + 6 * 320 = 2920.
// Without either flag all eight are in the file.
TEST(Recorder, Stops_starts_over_or_continues_at_the_size_limit)
{
    const struct { int mode; size_t frames; int first; } cases[] = {    // 4 KB hold six frames of 640 bytes
        {RECORD_DROP, 6, 1000},
        {RECORD_OVERWRITE, 2, 1000 + 6 * kFrame},
        {0, 8, 1000}};
    for (const auto& expected : cases) {
        Call call(With(kMix | expected.mode, RECORD_SPEAKER));
        const Samples sound = call.Record(8, 4);
        ASSERT_EQ(sound.size(), expected.frames * kFrame);
        EXPECT_EQ(sound[0], expected.first);
    }
}

TEST(Recorder, Appends_after_the_samples_and_not_after_trailing_chunks)
{
    unlink(kPath);
    Call call(With(RECORD_APPEND | RECORD_MIX, RECORD_SPEAKER));
    call.Record(1);
    // Puts a chunk behind the sound. Samples appended at the end of the file would land after it,
    // not after the earlier samples.
    std::ofstream(kPath, std::ios::app) << Chunk("LIST", "a comment of another program");
    const Samples sound = call.Record(2);
    ASSERT_EQ(sound.size(), 3u * kFrame);
    // The same Call speaks both times, so its numbers run on across the two recordings.
    for (size_t i = 0; i < sound.size(); ++i)
        ASSERT_EQ(sound[i], 1000 + static_cast<int>(i));

    RecorderConfig slower = With(RECORD_APPEND | RECORD_MIX);
    slower.rate = 8000;
    Call other(slower);
    // Samples of another rate cannot share the file; the refusal must leave it as it was.
    EXPECT_EQ(other.recorder.Start(kPath, 0), -14);
    EXPECT_EQ(SoundOf(kPath).size(), 3u * kFrame);
}

TEST(Recorder, Leaves_out_what_was_said_during_a_pause)
{
    Call call(With(kMix, RECORD_SPEAKER));
    call.Start();
    call.Speak(1);
    EXPECT_EQ(call.recorder.Pause(), 0);
    EXPECT_TRUE(call.recorder.IsPaused());
    call.AddSpeech(1);
    EXPECT_EQ(call.recorder.Resume(), 0);
    call.Speak(1);
    EXPECT_EQ(call.recorder.Stop(), 0);
    const Samples sound = SoundOf(kPath);
    ASSERT_EQ(sound.size(), 2u * kFrame);
    // The second frame spoken, 1320 to 1639, fell into the pause. The file therefore jumps from
    // 1319 to 1640.
    EXPECT_EQ(sound[kFrame], 1000 + 2 * kFrame);
    EXPECT_EQ(call.recorder.Pause(), -22);
}

TEST(Recorder, Records_again_after_its_file_was_deleted)
{
    Call call(With(kMix));
    call.Start();
    unlink(kPath);
    // The recorder notices the deletion by itself, and the next Record works without a Stop in
    // between.
    EXPECT_TRUE(Eventually([&] { return !call.recorder.IsRecording(); }));
    EXPECT_EQ(call.Record(1).size(), size_t{kFrame});
}

TEST(Recorder, Refuses_invalid_formats_and_paths)
{
    const struct {
        const char* what;
        void (*change)(RecorderConfig&);
    } cases[] = {
        {"no channel", [](RecorderConfig& config) { config.channels = 0; }},
        {"three channels", [](RecorderConfig& config) { config.channels = 3; }},
        {"a high rate", [](RecorderConfig& config) { config.rate = 32001; }},
        {"many bits", [](RecorderConfig& config) { config.bits = 33; }},
        {"a negative format", [](RecorderConfig& config) { config.format = -1; }},
        {"no frame", [](RecorderConfig& config) { config.frameSize = 0; }},
        {"a large frame", [](RecorderConfig& config) { config.frameSize = 7682; }},
        {"a large stereo frame",
         [](RecorderConfig& config) { config.frameSize = 5762, config.mode = RECORD_INTERLEAVE; }}};
    CRecorder recorder([](int, void*, int) { return 0; });
    for (const auto& wrong : cases) {
        RecorderConfig config;
        wrong.change(config);
        EXPECT_EQ(recorder.Configure(config), -22) << wrong.what;
    }
    // A failed Start leaves nothing running, and Stop still reports success.
    EXPECT_EQ(recorder.Start("/tmp/no/such/folder", 0), -14);
    EXPECT_EQ(recorder.Stop(), 0);
}

// Tries all 5 * 5 * 5 = 125 sequences of three commands and ignores their results. What counts is
// that the destructor returns from whatever state they lead to.
TEST(Recorder, Shuts_down_after_any_sequence_of_commands)
{
    int (*const commands[])(CRecorder&) = {
        [](CRecorder& recorder) { return recorder.Start(kPath, 0); },
        [](CRecorder& recorder) { return recorder.Pause(); },
        [](CRecorder& recorder) { return recorder.Resume(); },
        [](CRecorder& recorder) { return recorder.Stop(); },
        [](CRecorder&) { return unlink(kPath); }};
    for (const auto first : commands)
        for (const auto second : commands)
            for (const auto third : commands) {
                CRecorder recorder([](int, void*, int size) { return size; });
                for (const auto command : {first, second, third})
                    command(recorder);
            }
}
