// The media engine as its own process: how long a call waits for its voice.
#include <arpa/inet.h>
#include <benchmark/benchmark.h>
#include <signal.h>
#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>
#include <cstring>
#include "etlMessage.h"
#include "messages.h"

class Engine {
public:
    Engine()
    {
        char program[] = "/phone/bin/mediaengine";
        char* arguments[] = {program, nullptr};
        posix_spawn(&m_pid, program, nullptr, nullptr, arguments, environ);
        while (!(m_thread = msgGetThreadByName("vaServer")))
            usleep(1000);
    }
    ~Engine()
    {
        msgPostMsgToThread(m_thread, TM_QUIT, 0, 0);
        waitpid(m_pid, nullptr, 0);
    }

    // Returns when the message has been handled.
    void Tell(uint32_t id, int callId, int flag, const VOICE_PARAM* call = nullptr) const
    {
        msgSendMsgToThreadTimeoutEx(m_thread, id, callId, flag, call ? sizeof(*call) : 0, call, -1);
    }

private:
    pid_t m_pid = 0;
    unsigned m_thread = 0;
};

static int OpenFarEnd(VOICE_PARAM& call)
{
    sockaddr_in address{};
    socklen_t size = sizeof(address);
    address.sin_family = AF_INET;
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    const int farEnd = socket(AF_INET, SOCK_DGRAM, 0);
    bind(farEnd, reinterpret_cast<sockaddr*>(&address), size);
    getsockname(farEnd, reinterpret_cast<sockaddr*>(&address), &size);

    strcpy(call.localIP, "127.0.0.1");
    strcpy(call.audioRemoteIP, "127.0.0.1");
    strcpy(call.audioEncCodec, "PCMU");
    strcpy(call.audioDecCodec, "PCMU");
    call.audioLocalPort = 20010;
    call.audioRemotePort = ntohs(address.sin_port);
    call.audioRate = 20;
    return farEnd;
}

// Includes the wait for the clock of the DSP endpoint, which sends a packet each 20 ms.
static void Talk_start_to_first_packet(benchmark::State& state)
{
    const Engine engine;
    VOICE_PARAM call{};
    const int farEnd = OpenFarEnd(call);
    int callId = 0;
    char packet[1500];
    for (auto _ : state) {
        engine.Tell(TALK_START, ++callId, 1, &call);
        benchmark::DoNotOptimize(recv(farEnd, packet, sizeof(packet), 0));
        state.PauseTiming();
        engine.Tell(TALK_START, callId, 0);
        while (recv(farEnd, packet, sizeof(packet), MSG_DONTWAIT) > 0) {
        }
        state.ResumeTiming();
    }
    close(farEnd);
}
BENCHMARK(Talk_start_to_first_packet)->UseRealTime()->Unit(benchmark::kMillisecond);

// The engine's share of this time.
static void Talk_start_and_stop(benchmark::State& state)
{
    const Engine engine;
    VOICE_PARAM call{};
    const int farEnd = OpenFarEnd(call);
    int callId = 0;
    for (auto _ : state) {
        engine.Tell(TALK_START, ++callId, 1, &call);
        engine.Tell(TALK_START, callId, 0);
    }
    close(farEnd);
}
BENCHMARK(Talk_start_and_stop)->UseRealTime()->Unit(benchmark::kMicrosecond);
