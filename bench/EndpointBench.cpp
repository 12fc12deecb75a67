// Five calls at once: CPU load, and how far their packets deviate from one every 20 ms. Compared with the simple way, a
// thread for each call that sleeps 20 ms between its packets.
#include <benchmark/benchmark.h>
#include <array>
#include <atomic>
#include <chrono>
#include <cmath>
#include <ctime>
#include <thread>
#include <fcntl.h>
#include "CommonAPI.h"
#include "FarEnd.h"
#include "standin/G711.h"
#include "kdev.h"

namespace {

using namespace std::chrono_literals;
using FarEnds = std::array<CFarEnd, 5>;

constexpr int kPackets = 500;               // of each call, 10 s
const std::string kSpeech(160, '\x55');

double Seconds(clockid_t clock)
{
    timespec now;
    clock_gettime(clock, &now);
    return static_cast<double>(now.tv_sec) + static_cast<double>(now.tv_nsec) * 1e-9;
}

// When the kernel received the next packet of the socket; 0 if there is none.
double ArrivalOfNext(int socket)
{
    char control[CMSG_SPACE(sizeof(timespec))];
    msghdr message = {};
    message.msg_control = control;
    message.msg_controllen = sizeof control;
    if (recvmsg(socket, &message, MSG_DONTWAIT) < 0)
        return 0;
    timespec time;
    memcpy(&time, CMSG_DATA(CMSG_FIRSTHDR(&message)), sizeof time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
}

// Sends to all five for ten seconds and measures the CPU time of all threads but its own.
template <class Start, class Stop> void Measure(benchmark::State& state, Start start, Stop stop)
{
    FarEnds ends;
    for (const auto& end : ends) {
        const int on = 1, size = 1 << 20;
        setsockopt(end.Socket(), SOL_SOCKET, SO_TIMESTAMPNS, &on, sizeof on);
        setsockopt(end.Socket(), SOL_SOCKET, SO_RCVBUF, &size, sizeof size);
    }
    std::vector<double> strays;
    double drift = 0, share = 0;
    for (auto _ : state) {
        start(ends);
        const double processor = Seconds(CLOCK_PROCESS_CPUTIME_ID) - Seconds(CLOCK_THREAD_CPUTIME_ID);
        const auto begin = std::chrono::steady_clock::now();
        for (int i = 1; i <= kPackets; ++i) {
            for (auto& end : ends)
                end.Send(0, kSpeech);
            std::this_thread::sleep_until(begin + i * 20ms);
        }
        share = (Seconds(CLOCK_PROCESS_CPUTIME_ID) - Seconds(CLOCK_THREAD_CPUTIME_ID) - processor) / (kPackets * 0.020);
        stop();
        for (const auto& end : ends) {
            const double first = ArrivalOfNext(end.Socket());
            double last = first;
            for (double packets = 1, time; (time = ArrivalOfNext(end.Socket())) != 0; last = time, ++packets) {
                strays.push_back(std::abs(time - last - 0.020));
                drift = std::max(drift, std::abs(time - first - packets * 0.020));
            }
        }
    }
    std::sort(strays.begin(), strays.end());
    const auto strayOf = [&](size_t percent) { return 1e3 * strays[strays.size() * percent / 100]; };
    state.SetLabel(CommonAPI_FormatString(
        "%.1f %% of a processor; packets come 20 ms apart +- %.2f ms (99 of 100: %.1f ms), "
        "at worst %.0f ms off schedule",
        100 * share, strayOf(50), strayOf(99), 1e3 * drift));
}

template <class... Word> void Ask(int fd, int number, Word... word)
{
    const uintptr_t words[] = {(uintptr_t)word...};
    g_kdev.ioctl(fd, 0xc0044500 + number, reinterpret_cast<uintptr_t>(words));
}

}

static void Endpoint_with_five_talks(benchmark::State& state)
{
    int fd = -1;
    Measure(state, [&](const FarEnds& ends) {
        fd = g_kdev.open("/dev/ept0", O_RDWR);
        for (const auto& end : ends) {
            const stream_parm parm = end.Block(0, 0);
            int32_t id;
            Ask(fd, 0x05, &id, &parm, 0);
            Ask(fd, 0x08, 0, id);
        }
        Ask(fd, 0x00, 0, 0, 0);
    }, [&] { g_kdev.close(fd); });
}
BENCHMARK(Endpoint_with_five_talks)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);

static void Thread_for_each_talk(benchmark::State& state)
{
    std::atomic<bool> running{true};
    std::vector<std::thread> threads;
    const auto talk = [&running](const stream_parm& parm) {
        uint8_t packet[172] = {0x80}, received[4096];
        int16_t sound[160] = {};
        while (running) {
            std::this_thread::sleep_for(20ms);
            for (ssize_t size; (size = recv(parm.rtpSocket, received, sizeof received, MSG_DONTWAIT)) >= 12;)
                std::transform(received + 12, received + std::min<ssize_t>(size, 172), sound, DecodeMuLaw);
            std::transform(std::begin(sound), std::end(sound), packet + 12, EncodeMuLaw);
            sendto(parm.rtpSocket, packet, sizeof packet, 0,
                   reinterpret_cast<const sockaddr*>(parm.rtpAddress.destination), sizeof(sockaddr_in));
        }
    };
    Measure(state, [&](const FarEnds& ends) {
        for (const auto& end : ends)
            threads.emplace_back(talk, end.Block(0, 0));
    }, [&] {
        running = false;
        for (auto& thread : threads)
            thread.join();
    });
}
BENCHMARK(Thread_for_each_talk)->Iterations(1)->UseRealTime()->Unit(benchmark::kSecond);
