/*
 * Stands between the program and actions that change the machine, and records them. Reboot,
 * ResetToFactory and SetClock do nothing beyond the record. Kill and Run act only if IsReal says
 * so, with Run making an exception for file tools; Shell does not ask IsReal and holds back only
 * lines that begin with "reboot". What is held back reports success, so callers go on as if it had
 * happened.
 */
#include "machine.h"

#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <cstring>
#include <fstream>
#include <string>
#include <string_view>
#include <thread>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>
#include "standin.h"

namespace {

bool IsReal() { return standin_get("network", "real", "0") == "1"; }

// These only work on files, so they may run on any machine.
bool IsFileTool(std::string_view program)
{
    return program == "/phone/scripts/imageScale.sh" || program == "/boot/bin/utrac" || program == "tar";
}

int Reboot(int mode)
{
    standin_record("reboot %d", mode);
    return 0;
}

int ResetToFactory(int option)
{
    standin_record("reset %d", option);
    return 0;
}

int SetClock(const timeval* now)
{
    standin_record("clock %lld", static_cast<long long>(now->tv_sec));
    return 0;
}

int Kill(pid_t process, int signal)
{
    // The kernel cuts this name to 15 characters; both names compared below are shorter. A process
    // number of 0 or below has no such file, so signals to whole groups end in ESRCH.
    std::ifstream file("/proc/" + std::to_string(process) + "/comm");
    std::string name;
    if (!std::getline(file, name)) {
        errno = ESRCH;
        return -1;
    }
    standin_record("kill %s %d", name.c_str(), signal);
    const bool mayEnd = name == "udhcpc" || name == "dhcpv6_client";
    return mayEnd && IsReal() ? kill(process, signal) : 0;
}

std::string Joined(const char* const* arguments)
{
    std::string line = *arguments;
    while (*++arguments)
        line.append(" ").append(*arguments);
    return line;
}

// Threads of the phone's programs block signals; a started program must not inherit that.
class CSpawnAttributes {
public:
    CSpawnAttributes()
    {
        sigset_t none;
        sigemptyset(&none);
        posix_spawnattr_init(&m_attributes);
        posix_spawnattr_setsigmask(&m_attributes, &none);
        // Without this flag the mask set above is ignored.
        posix_spawnattr_setflags(&m_attributes, POSIX_SPAWN_SETSIGMASK);
    }
    ~CSpawnAttributes() { posix_spawnattr_destroy(&m_attributes); }
    const posix_spawnattr_t* Get() const { return &m_attributes; }

private:
    posix_spawnattr_t m_attributes;
};

int WaitFor(pid_t process)
{
    int status = 0;
    while (waitpid(process, &status, 0) < 0)
        if (errno != EINTR)
            return -1;
    return status;
}

int Run(const char* const* arguments, const char* const* environment, bool wait)
{
    standin_record("run %s", Joined(arguments).c_str());
    if (!IsReal() && !IsFileTool(arguments[0]))
        return 0;
    pid_t process;
    const int error = posix_spawnp(&process, arguments[0], nullptr, CSpawnAttributes().Get(),
                                   const_cast<char* const*>(arguments),
                                   environment ? const_cast<char* const*>(environment) : environ);
    if (error == EAGAIN || error == ENOMEM)
        return -1;
    // posix_spawnp returns the error number itself. A program that cannot be executed becomes 127
    // << 8 = 32512, from which WEXITSTATUS gets 127, as it would after a shell.
    if (error)
        return wait ? W_EXITCODE(127, 0) : 0;
    if (wait)
        return WaitFor(process);
    // Somebody must collect the exit status, or the ended child stays a zombie.
    std::thread(WaitFor, process).detach();
    return 0;
}

int Shell(const char* line)
{
    standin_record("shell %s", line);
    const std::string_view command(line + strspn(line, " \t"));
    return command.substr(0, 6) == "reboot" ? 0 : system(line);
}

}

Machine g_machine = {Reboot, ResetToFactory, SetClock, Kill, Run, Shell};
