#include "killThread.h"
#include <unistd.h>
#include <algorithm>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <sstream>
#include <string>
#include <vector>
#include "machine.h"
#include "netkeeperLog.h"

namespace {

// Empty if the process has ended, even while it was read.
std::string ReadAll(const std::filesystem::path& file)
{
    std::ostringstream text;
    text << std::ifstream(file).rdbuf();
    return text.str();
}

// The name between the outer brackets of the status line.
std::string StatusName(const std::string& status)
{
    const size_t begin = status.find('('), end = status.rfind(')');
    return begin == std::string::npos || end == std::string::npos ? "" : status.substr(begin + 1, end - begin - 1);
}

// Program, without its folder, and first argument of a command line whose words end in NUL.
std::string FirstTwoWords(const std::string& commandLine)
{
    const std::string program = commandLine.c_str();
    const std::string argument = program.size() < commandLine.size() ? commandLine.c_str() + program.size() + 1 : "";
    return program.substr(program.rfind('/') + 1) + " " + argument;
}

bool IsSpared(int process) { return process <= 1 || process == getpid() || process == getppid(); }

struct Process {
    int id;
    std::string name; // empty if it has ended
    bool isNamed;
};

Process InspectProcess(const std::filesystem::path& process, const char* const* names, int count)
{
    const std::string name = StatusName(ReadAll(process / "stat")), words = FirstTwoWords(ReadAll(process / "cmdline"));
    const bool isNamed = std::any_of(names, names + count,
                                     [&](const char* wanted) { return wanted == name || wanted == words; });
    return {atoi(process.filename().c_str()), name, isNamed};
}

std::vector<Process> FindProcesses(std::filesystem::directory_iterator processes, const char* const* names, int count)
{
    std::vector<Process> found;
    for (const auto& process : processes)
        if (!IsSpared(atoi(process.path().filename().c_str())))
            found.push_back(InspectProcess(process.path(), names, count));
    return found;
}

// True if a process was killed or has ended: it may have left a child that this scan of "/proc" did not show.
bool EndProcesses(std::filesystem::directory_iterator processes, const char* const* names, int count)
{
    bool changed = false;
    for (const Process& process : FindProcesses(std::move(processes), names, count)) {
        changed |= process.isNamed || process.name.empty();
        if (!process.isNamed)
            continue;
        NKPR_INFO("**** kill thread: %s\n", process.name.c_str());
        g_machine.kill(process.id, SIGKILL);
    }
    return changed;
}

}

int FindProgram(const char* const* names, int count, int last)
{
    if (last && InspectProcess("/proc/" + std::to_string(last), names, count).isNamed)
        return last;
    std::error_code error;
    for (const Process& process : FindProcesses(std::filesystem::directory_iterator("/proc", error), names, count))
        if (process.isNamed)
            return process.id;
    return 0;
}

int killThread(const char* const* names, int count)
{
    for (int look = 0; look < 3; ++look) {
        std::error_code error;
        std::filesystem::directory_iterator processes("/proc", error);
        if (error)
            return -14;
        if (!EndProcesses(std::move(processes), names, count))
            break;
    }
    return 0;
}
