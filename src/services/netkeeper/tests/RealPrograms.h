// While the object exists, the daemon starts Debian's programs from the PATH, not those in the phone's folders. A DHCP
// client then calls netkeeper, not the test, and probes for address conflicts for 50 ms, not 2 s.
#pragma once
#include <unistd.h>
#include <filesystem>
#include <string>
#include <vector>
#include "machine.h"
#include "standin.h"

class RealPrograms {
public:
    RealPrograms()
    {
        standin_set("network", "real", "1");
        g_machine.run = Run;
    }
    ~RealPrograms()
    {
        g_machine.run = s_run;
        standin_set("network", "real", "0");
    }

private:
    static int Run(const char* const* arguments, const char* const* environment, bool wait)
    {
        static const std::string test = std::filesystem::read_symlink("/proc/self/exe");
        const std::string program = std::filesystem::path(*arguments).filename();
        std::vector<const char*> words{program.c_str()};
        while (const char* word = *++arguments)
            words.push_back(word == test ? "/phone/bin/netkeeper" : word == std::string("-a") ? "-a50" : word);
        words.push_back(nullptr);
        return s_run(words.data(), environment, wait);
    }

    static inline int (*const s_run)(const char* const*, const char* const*, bool) = g_machine.run;
};
