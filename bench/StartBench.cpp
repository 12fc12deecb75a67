// phoneui as its own process, with 1,000 contacts: how long a user waits for the idle screen.
#include <benchmark/benchmark.h>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include "Peer.h"

static constexpr char kRecord[] = "/tmp/standin/record";

static void WritePhonebook()
{
    std::ofstream file("/config/data/contact_list.xml");
    file << "<root_contact>";
    for (int i = 0; i < 1000; ++i)
        file << "<contact display_name='Person " << i << "' office_number='" << i << "' group_id_name='0'/>";
    file << "</root_contact>";
}

// Reads the whole record at each call. A file that does not exist yet gives an empty text and so
// false.
static bool IsIdleScreenShown()
{
    std::ifstream file(kRecord);
    const std::string text(std::istreambuf_iterator<char>(file), {});
    return text.find("window CDlgIdleScreen\n") != std::string::npos;
}

static void Start_to_idle_screen(benchmark::State& state)
{
    setenv("QT_QPA_PLATFORM", "offscreen", 1);
    if (system("/phone/scripts/lay-files.sh") != 0)
        return state.SkipWithError("The phone's files are missing");
    WritePhonebook();
    for (auto _ : state) {
        // The record of the round before already names the idle screen and would end the wait at
        // once.
        std::filesystem::remove(kRecord);
        Process phone({"phoneui"});
        // Looks once a millisecond, which is also about how exact the result is. There is no time
        // limit.
        while (!IsIdleScreenShown())
            usleep(1000);
        // Stopping the phone is not part of the wait for the idle screen.
        state.PauseTiming();
        phone.Signal(SIGTERM);
        phone.Succeeded();
        state.ResumeTiming();
    }
}
BENCHMARK(Start_to_idle_screen)->UseRealTime()->Unit(benchmark::kMillisecond);
