#include "EngineOptions.h"
#include <getopt.h>
#include <algorithm>
#include <cctype>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <sstream>

namespace {
constexpr size_t kLevelListMax = 256;
enum LongOnly { OPTION_HELP = 0x100, OPTION_VERSION };

const option kLongOptions[] = {
    {"help",     no_argument,       nullptr, OPTION_HELP},
    {"version",  no_argument,       nullptr, OPTION_VERSION},
    {"debug",    required_argument, nullptr, 'd'},
    {"shell",    no_argument,       nullptr, 's'},
    {"syslog",   no_argument,       nullptr, 'w'},
    {"logtype",  required_argument, nullptr, 'm'},
    {"loglevel", required_argument, nullptr, 'l'},
    {"quiet",    no_argument,       nullptr, 'q'},
    {"echo",     no_argument,       nullptr, 'e'},
    {"image",    required_argument, nullptr, 'i'},
    {"profile",  required_argument, nullptr, 'p'},
    {"test",     required_argument, nullptr, 't'},
    {},
};

constexpr const char* kUsage =
    "      --help             display this help and exit\n"
    "      --version          output version information and exit\n"
    "-d    --debug            setting debug level[0-9],default as 0\n"
    "-s    --shell            start shell for debug\n"
    "-w    --syslog           using stander syslog\n"
    "-m    --logmod           set log mode (such as: -m syslog,stdout,time,sock)\n"
    "-l    --loglevel         set log level (such as: -l any=3,mem=5,xxx0=6.xxx1=3)\n"
    "-q    --quiet            do NOT print log on console\n"
    "-e    --echo             do echo testing\n"
    "-i    --image            dsp image to using\n"
    "-p    --profile          tuning profile\n"
    "-t    --test             test control cmd\n";

bool PrintUsage()
{
    printf("Usage: %s %s .\n\n%s\n", kEngineName, kEngineVersion, kUsage);
    return false;
}

bool PrintVersion()
{
    printf("%s %s\n\nVoice engine of the telephone.\n", kEngineName, kEngineVersion);
    return false;
}

int SinkOf(const char* list, int fallback)
{
    static constexpr struct {
        const char* name;
        int sink;
    } kSinks[] = {{"syslog", SINK_SYSLOG}, {"stdout", SINK_STDOUT}, {"file", SINK_FILE}};
    for (const auto& row : kSinks) {
        if (strcasestr(list, row.name))
            return row.sink;
    }
    return fallback;
}
}

bool ParseOptions(int argc, char** argv, EngineOptions& options)
{
    opterr = 0;
    for (int key; (key = getopt_long(argc, argv, ":d:swm:l:qei:p:t:", kLongOptions, nullptr)) != -1;) {
        switch (key) {
            case 'd': options.debugLevel = atoi(optarg); break;
            case 's': options.shell = true; break;
            case 'w': options.logSink = SINK_SYSLOG; break;
            case 'm': options.logSink = SinkOf(optarg, options.logSink); break;
            case 'l': options.logLevels = optarg; break;
            case 'q': options.logMode &= ~LOG_REOPEN; break;
            case 'e': options.echoTest = true; break;
            case 'i': options.dspImage = optarg; break;
            case 'p': options.tuningProfile = optarg; break;
            case 't': break;
            case ':':
                if (optopt != 'm')
                    return PrintUsage();
                EngineLog(LOG_ANY, 3, "log type apply miss args\n");
                break;
            case OPTION_VERSION: return PrintVersion();
            default: return PrintUsage();
        }
    }
    return true;
}

bool ApplyLogLevels(const EngineOptions& options)
{
    EngineLogSetLevel(LOG_ANY, options.debugLevel);
    std::string list = options.logLevels.substr(0, kLevelListMax);
    std::replace_if(list.begin(), list.end(), [](char c) { return c == ',' || c == '='; }, ' ');
    std::istringstream words(list);
    for (std::string name, level; words >> name;) {
        if (!(words >> level) || !isdigit(static_cast<unsigned char>(level[0])))
            return PrintUsage();
        EngineLogSetLevel(name.c_str(), atoi(level.c_str()));
    }
    return true;
}
