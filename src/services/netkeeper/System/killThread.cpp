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

// Empty when the process has gone, be it while it is read.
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
    std::string name; // empty when it has gone
    bool isNamed;
};

std::vector<Process> FindProcesses(std::filesystem::directory_iterator processes, const char* const* names, int count)
{
    std::vector<Process> found;
    for (const auto& process : processes) {
        const int id = atoi(process.path().filename().c_str());
        if (IsSpared(id))
            continue;
        const std::string name = StatusName(ReadAll(process.path() / "stat"));
        const std::string words = FirstTwoWords(ReadAll(process.path() / "cmdline"));
        const bool isNamed = std::any_of(names, names + count,
                                         [&](const char* wanted) { return wanted == name || wanted == words; });
        found.push_back({id, name, isNamed});
    }
    return found;
}

// True when a process was ended or has gone: it may have left a child that this look at "/proc" did not show.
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

bool IsProgramRunning(const char* const* names, int count)
{
    std::error_code error;
    const auto processes = FindProcesses(std::filesystem::directory_iterator("/proc", error), names, count);
    return std::any_of(processes.begin(), processes.end(), [](const Process& process) { return process.isNamed; });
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
