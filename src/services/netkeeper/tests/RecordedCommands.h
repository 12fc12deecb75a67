// The programs that the daemon would start, one line each, for as long as the object lives.
#pragma once
#include <string>
#include <vector>
#include "machine.h"

class RecordedCommands {
public:
    RecordedCommands()
    {
        s_lines.clear();
        status = 0;
        g_machine.run = Record;
    }
    ~RecordedCommands() { g_machine.run = m_run; }

    // The lines since the previous Take().
    static std::vector<std::string> Take() { return std::exchange(s_lines, {}); }

    static inline int status;      // wait status of each program

protected:
    static inline std::vector<std::string> s_lines;

private:
    static int Record(const char* const* arguments, const char* const*, bool wait)
    {
        std::string line = *arguments;
        while (*++arguments)
            line.append(" ").append(*arguments);
        s_lines.push_back(wait ? line : line + " (in the background)");
        return status;
    }

    int (*const m_run)(const char* const*, const char* const*, bool) = g_machine.run;
};
