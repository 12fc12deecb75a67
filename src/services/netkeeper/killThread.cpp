/*
 * Walks through /proc and sends SIGKILL to each process whose status name, or program and first
 * argument, equals one of the wanted names.
 */
#include "killThread.h"
#include <unistd.h>
#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <string>
#include "machine.h"
#include "netkeeperLog.h"

namespace {

std::string ReadAll(const std::filesystem::path& file)
{
    std::ifstream stream(file);
    // Reads to the end because files in /proc report no size. A process that has ended meanwhile
    // gives an empty text.
    return {std::istreambuf_iterator<char>(stream), {}};
}

// The name between the outer brackets of the status line.
std::string StatusName(const std::string& status)
{
    // The last closing bracket is taken because a name may contain brackets itself: "7 (a) b) S"
    // gives "a) b".
    const size_t begin = status.find('('), end = status.rfind(')');
    return begin == std::string::npos || end == std::string::npos ? "" : status.substr(begin + 1, end - begin - 1);
}

// Program, without its folder, and first argument of a command line whose words end in NUL.
std::string FirstTwoWords(const std::string& commandLine)
{
    // c_str() ends at the first NUL, so "/bin/busybox", NUL, "udhcpc" becomes "busybox udhcpc".
    // Without an argument the result ends in a blank, and a plain name matches through the status
    // name instead.
    const std::string program = commandLine.c_str();
    const std::string argument = program.size() < commandLine.size() ? commandLine.c_str() + program.size() + 1 : "";
    return program.substr(program.rfind('/') + 1) + " " + argument;
}

}

int killThread(const char* const* names, int count)
{
    std::error_code error;
    std::filesystem::directory_iterator processes("/proc", error);
    if (error)
        return -14;
    for (const auto& process : processes) {
        const int id = atoi(process.path().filename().c_str());
        // Entries that are not processes, such as "self", become 0 and are skipped here together
        // with process 1.
        if (id <= 1 || id == getpid() || id == getppid())
            continue;
        const std::string name = StatusName(ReadAll(process.path() / "stat"));
        const std::string words = FirstTwoWords(ReadAll(process.path() / "cmdline"));
        if (std::none_of(names, names + count, [&](const char* wanted) { return wanted == name || wanted == words; }))
            continue;
        NKPR_INFO("**** kill thread: %s\n", name.c_str());
        g_machine.kill(id, SIGKILL);
    }
    return 0;
}
