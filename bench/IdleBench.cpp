// CPU time and wake-ups per second of each program while nobody uses the phone and all of them run. Ten wake-ups a
// second are many for a program of the phone, twenty for a stand-in.
#include <benchmark/benchmark.h>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <map>
#include "Files.h"
#include "Peer.h"
#include "etlIni.h"
#include "standin.h"
#include "tests/VirtualCable.h"

namespace {

constexpr int kSeconds = 20;
constexpr const char* kPrograms[] = {"phoneui", "netkeeper", "webhost", "mediaengine", "sipclient", "autoServer",
                                     "pcapserver"};

struct Usage {
    double seconds = 0;         // CPU time
    long wakeUps = 0;
};
using Threads = std::map<std::string, Usage>;

// Wake-ups are voluntary context switches: a thread that goes to sleep by itself has been woken before.
Threads ThreadsOf(pid_t process)
{
    Threads threads;
    for (const auto& thread : std::filesystem::directory_iterator("/proc/" + std::to_string(process) + "/task")) {
        double nanoseconds = 0;
        std::ifstream(thread.path() / "schedstat") >> nanoseconds;
        const std::string status = ReadText(thread.path() / "status"), name = "\nvoluntary_ctxt_switches:";
        const size_t found = status.find(name);
        if (found != std::string::npos)         // else the thread has just ended
            threads[thread.path()] = {nanoseconds * 1e-9, atol(status.c_str() + found + name.size())};
    }
    return threads;
}

Usage Difference(const Threads& now, const Threads& before)
{
    Usage sum;
    for (const auto& [thread, usage] : now) {
        const auto old = before.find(thread);
        const Usage start = old == before.end() ? Usage() : old->second;
        sum.seconds += usage.seconds - start.seconds;
        sum.wakeUps += usage.wakeUps - start.wakeUps;
    }
    return sum;
}

bool IsReady()
{
    return ReadText("/tmp/standin/record").find("window CDlgIdleScreen\n") != std::string::npos &&
           system("ip addr show dev eth0 | grep -q 10.9.0.70") == 0;
}

// The use of each program in kSeconds. The phone has an address of its own and another host on its cable.
std::map<std::string, Usage> MeasureAll()
{
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    if (system("/phone/scripts/lay-files.sh") != 0)
        return {};
    const VirtualCable cable;
    standin_set("network", "real", "1");
    const char* const settings = "/config/system/system.ini";
    etlSetRegistryInt(settings, "LLDP", "bEnableLLDP", 0);
    etlSetRegistryInt(settings, "Network", "eWANType", 2);
    etlSetRegistryString(settings, "Network", "strWanIP", "10.9.0.70");
    std::map<std::string, Process> processes;
    for (const char* program : kPrograms)
        processes.try_emplace(program, std::vector<std::string>{program});
    if (!Eventually(IsReady, 60))
        return {};
    sleep(5);                   // until the programs have finished starting
    std::map<std::string, Threads> before;
    for (const auto& [program, process] : processes)
        before[program] = ThreadsOf(process.Pid());
    sleep(kSeconds);
    std::map<std::string, Usage> used;
    for (const auto& [program, process] : processes)
        used[program] = Difference(ThreadsOf(process.Pid()), before[program]);
    return used;
}

void Idle_second(benchmark::State& state, const char* program)
{
    static const auto all = MeasureAll();
    const auto usage = all.find(program);
    if (usage == all.end())
        return state.SkipWithError("the phone has not come up");
    for (auto _ : state)
        state.SetIterationTime(usage->second.seconds / kSeconds);
    state.counters["wake-ups"] = static_cast<double>(usage->second.wakeUps) / kSeconds;
}

const bool kAreRegistered = [] {
    for (const char* program : kPrograms)
        benchmark::RegisterBenchmark((std::string("Idle_second/") + program).c_str(), Idle_second, program)
            ->Iterations(1)->UseManualTime()->Unit(benchmark::kMicrosecond);
    return true;
}();

}
