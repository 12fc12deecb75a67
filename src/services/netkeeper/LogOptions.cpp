#include "LogOptions.h"
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <getopt.h>
#include "netkeeperLog.h"

namespace {

constexpr size_t kLongestOption = 512;

[[noreturn]] void PrintUsageAndExit()
{
    printf("Usage: %s version:%s-%s build:%s.\n\n"
           "      --help             display this help and exit\n"
           "      --version          output version information and exit\n"
           "      --logmode          set log mode (such as:-m syslog,stdout,time)\n"
           "      --loglevel         set log level(such as:-l any=3,mem=6,xxx0=3,xxx1=6)\n"
           "                         module:%s\n",
           "NKPR", "1.0.0.0", "Debug", "(" __DATE__ "," __TIME__ ")", "ANY MEM NKPR");
    exit(0);
}

[[noreturn]] void PrintVersionAndExit()
{
    printf("[%s] Build:[ %s ] %s-Version:[ %s ] \n", "NKPR", "(" __DATE__ "," __TIME__ ")", "Debug", "1.0.0.0");
    exit(0);
}

unsigned SinksOf(const std::string& mode)
{
    const struct { const char* name; unsigned sink; } kNames[] = {
        {"syslog", LOG_SINK_SYSLOG}, {"stdout", LOG_SINK_CONSOLE}, {"time", LOG_SINK_TIME}};
    unsigned sinks = mode.empty() ? +LOG_SINK_CONSOLE : 0;
    for (const auto& [name, sink] : kNames)
        if (strcasestr(mode.c_str(), name))
            sinks |= sink;
    return sinks;
}

// Removes and returns the text up to the next "," or "=".
std::string NextWord(std::string& text)
{
    const size_t end = text.find_first_of(",=");
    const std::string word = text.substr(0, end);
    text.erase(0, end == std::string::npos ? end : end + 1);
    return word;
}

void SetLevels(std::string text)
{
    while (!text.empty()) {
        const std::string module = NextWord(text);
        const std::string level = NextWord(text);
        char* end = nullptr;
        const long number = strtol(level.c_str(), &end, 10);
        if (module.empty() || end == level.c_str())
            PrintUsageAndExit();
        libd_log_set2(module.c_str(), static_cast<int>(number));
    }
}

}

void ParseCommandLine(LogOptions& options, int argc, char** argv)
{
    static const option kLongNames[] = {{"help", no_argument, nullptr, 'h'},
                                        {"version", no_argument, nullptr, 'v'},
                                        {"logmode", required_argument, nullptr, 'm'},
                                        {"loglevel", required_argument, nullptr, 'l'},
                                        {"prefixid", required_argument, nullptr, 'r'},
                                        {}};
    int name;
    while ((name = getopt_long(argc, argv, "hvm:l:r:", kLongNames, nullptr)) != -1) {
        switch (name) {
            case 'm': options.mode = optarg; break;
            case 'l': options.levels = optarg; break;
            case 'v': PrintVersionAndExit();
            default: PrintUsageAndExit();
        }
    }
}

void ApplyLogOptions(LogOptions& options)
{
    options.sinks = SinksOf(options.mode.substr(0, kLongestOption));
    libd_log_init("NKPR", options.sinks, nullptr);
    options.levelsGiven = !options.levels.empty();
    if (options.levelsGiven)
        SetLevels(options.levels.substr(0, kLongestOption));
    else
        libd_log_set(LOG_MODULE_ANY, 6);
}
