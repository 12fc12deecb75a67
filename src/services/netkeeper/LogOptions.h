// The daemon's command line: how it logs.
#pragma once
#include <string>

struct LogOptions {
    bool levelsGiven = false;
    std::string mode;        // -m syslog,stdout,time
    std::string levels;      // -l any=3,mem=6
    unsigned sinks = 0;      // LOG_SINK flags
};

// Both print the usage or the version and end the program with status 0 on request, or if an option is invalid.
void ParseCommandLine(LogOptions& options, int argc, char** argv);
void ApplyLogOptions(LogOptions& options);
