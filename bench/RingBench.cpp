// How evenly 10,000 packets of a ring file are sent, on an idle machine and with every core busy. Compared with the
// simple way, a thread that sleeps between its packets. They are 2 ms long, so that a run takes only 20 s.
#include <benchmark/benchmark.h>
#include <algorithm>
#include <atomic>
#include <chrono>
#include <cmath>
#include <fstream>
#include <future>
#include <thread>
#include <vector>
#include "Sounds/RingPlayer.h"

namespace {
using Clock = std::chrono::steady_clock;
using Milliseconds = std::chrono::duration<double, std::milli>;

// With the 2 ms of kPacketTime this makes a ring of 20,000 ms. PlayRing and SleepBetween share
// both constants, so their results can be compared.
constexpr int kPackets = 10000;
constexpr int kPacketTime = 2;                  // ms, 16 bytes of mu-law
constexpr const char* kRing = "/tmp/ring.wav";

// Keeps every core spinning for as long as the object lives. Made with busy false it starts no
// thread, so idle runs can use the same code.
class BusyCores {
public:
    explicit BusyCores(bool busy)
    {
        // hardware_concurrency() may return 0 when the number is not known; then no thread is
        // started.
        for (unsigned i = 0; busy && i < std::thread::hardware_concurrency(); ++i)
            m_threads.emplace_back([this] {
                while (!m_ending)
                    benchmark::ClobberMemory();
            });
    }
    ~BusyCores()
    {
        // Must come before the joins, which would otherwise wait for loops that do not end.
        m_ending = true;
        for (auto& thread : m_threads)
            thread.join();
    }

private:
    // Declared before m_threads, so that it is set up before the first thread reads it.
    std::atomic<bool> m_ending{false};
    std::vector<std::thread> m_threads;
};

void WriteRing()
{
    // The length is given because the text holds zero bytes and would otherwise end after "RIFF".
    const std::string header("RIFF\0\0\0\0WAVEfmt \x10\0\0\0\7\0\1\0\x40\x1f\0\0\x40\x1f\0\0\1\0\x08\0data", 40);
    // 8 bytes a millisecond, at 8,000 samples of one byte a second: 10,000 * 2 * 8 = 160,000
    // bytes.
    const uint32_t size = kPackets * kPacketTime * 8;
    std::ofstream(kRing, std::ios::binary) << header << std::string(reinterpret_cast<const char*>(&size), sizeof(size))
                                           << std::string(size, '\x55');
}

std::vector<Clock::time_point> PlayRing()
{
    std::vector<Clock::time_point> sent;
    std::promise<void> end;
    // Each packet only notes its time, so the callback adds little to the spacing it measures. The
    // promise can be set once, so this counts on a single RING_STOP.
    CRingPlayer player([&](int event, const void*, int) {
        if (event == RING_PACKET)
            sent.push_back(Clock::now());
        else if (event == RING_STOP)
            end.set_value();
        return 0;
    }, 1024);
    player.Configure(10, 0, 0);
    player.Open(kRing, 0, kPacketTime);
    player.Play(1);
    end.get_future().wait();
    return sent;
}

// Each sleep is counted from its own start, so lateness adds up: if every round takes 2.1 ms, the
// last packet is about 1,000 ms late.
std::vector<Clock::time_point> SleepBetween()
{
    std::vector<Clock::time_point> sent;
    for (int i = 0; i < kPackets; ++i) {
        sent.push_back(Clock::now());
        std::this_thread::sleep_for(std::chrono::milliseconds(kPacketTime));
    }
    return sent;
}

void Spacing(benchmark::State& state, std::vector<Clock::time_point> (*play)(), bool busy)
{
    WriteRing();
    std::vector<Clock::time_point> sent;
    for (auto _ : state) {
        // Lives until the end of the iteration, so the load covers the whole of play().
        const BusyCores cores(busy);
        sent = play();
    }
    std::vector<double> strays;
    // A stray is the distance of one gap from 2 ms, early or late: a gap of 2.3 ms and one of 1.7
    // ms both give 0.3.
    for (size_t i = 1; i < sent.size(); ++i)
        strays.push_back(std::abs(Milliseconds(sent[i] - sent[i - 1]).count() - kPacketTime));
    std::sort(strays.begin(), strays.end());
    state.counters["packets"] = sent.size();
    state.counters["median_us"] = strays[strays.size() / 2] * 1000;
    state.counters["worst_us"] = strays.back() * 1000;
    // Unlike the strays this keeps its sign, and gaps that make up for each other cancel out.
    // 10,000 packets should span 9,999 * 2 = 19,998 ms; 20,100 ms gives a drift of 102.
    state.counters["drift_ms"] = Milliseconds(sent.back() - sent.front()).count() - (sent.size() - 1) * kPacketTime;
}
}

BENCHMARK_CAPTURE(Spacing, player_idle, PlayRing, false)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Spacing, player_busy, PlayRing, true)->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Spacing, sleeping_idle, SleepBetween, false)
    ->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Spacing, sleeping_busy, SleepBetween, true)
    ->Iterations(1)->UseRealTime()->Unit(benchmark::kMillisecond);
