// The options of the command line.
#pragma once
#include <string>
#include "EngineLog.h"

constexpr const char* kEngineName = "ipp ";
constexpr const char* kEngineVersion = "1.4.80.0";

struct EngineOptions {
    int debugLevel = 5;
    bool shell = false;
    int logSink = SINK_SYSLOG;
    int logMode = LOG_TIME_STAMPS | LOG_REOPEN;
    std::string logLevels;                      // "any=3,iaud=5"
    bool echoTest = false;
    std::string dspImage;
    std::string tuningProfile;
};

// Both return false if they have printed the usage or the version and the program must end.
bool ParseOptions(int argc, char** argv, EngineOptions& options);
bool ApplyLogLevels(const EngineOptions& options);
