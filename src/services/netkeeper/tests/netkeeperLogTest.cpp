#include "netkeeperLog.h"
#include <getopt.h>
#include <gmock/gmock.h>
#include <string>
#include <vector>
#include "LogOptions.h"

using testing::ExitedWithCode;

namespace {

std::string g_line;
void Keep(const char* line, int length) { g_line.assign(line, length); }

class Log : public testing::Test {
protected:
    ~Log() override { libd_log_exit(); }

    // The options as the program would get them.
    static LogOptions Applied(std::vector<const char*> words)
    {
        words.insert(words.begin(), "netkeeper");
        optind = 0;
        LogOptions options;
        ParseCommandLine(options, static_cast<int>(words.size()), const_cast<char**>(words.data()));
        ApplyLogOptions(options);
        return options;
    }
    static std::vector<int> Levels() { return {libd_log_get(0), libd_log_get(1), libd_log_get(2), libd_log_get(3)}; }
};

}

TEST_F(Log, The_command_line_sets_the_level_of_each_module)
{
    const struct { const char* text; std::vector<int> levels; } cases[] = {
        {"any=3,mem=6", {3, 6, 3, -1}},
        {"nkpr=7",      {4, 4, 7, -1}},
        {"NKPR x=7",    {4, 4, 7, -1}},
        {"nkprs=7",     {4, 4, 4, -1}},
    };
    for (const auto& each : cases) {
        EXPECT_TRUE(Applied({"-l", each.text}).levelsGiven);
        EXPECT_EQ(Levels(), each.levels) << each.text;
    }
    EXPECT_EQ(Applied({"-m", "SysLog,time"}).sinks, 5u);
    EXPECT_EQ(Levels(), (std::vector<int>{6, 6, 6, -1}));
}

TEST_F(Log, Invalid_options_end_the_program)
{
    for (const char* text : {"any", "any=", "any=x", "=3", "any=3,,mem=4"})
        EXPECT_EXIT(Applied({"-l", text}), ExitedWithCode(0), "") << text;
    EXPECT_EXIT(Applied({"-x"}), ExitedWithCode(0), "");
    EXPECT_EXIT(Applied({"-v"}), ExitedWithCode(0), "");
}

TEST_F(Log, A_record_contains_its_source_file_and_line)
{
    libd_log_init("NKPR", LOG_SINK_CONSOLE, nullptr);
    testing::internal::CaptureStdout();
    NKPR_INFO("not at level 4\n");
    NKPR_ERROR("%d%%\n", 5);
    const std::string line = std::to_string(__LINE__ - 1);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "\33[1;31mNKPR<3+error > [netkeeperLogTest.cpp:" + line +
                                                          std::string(4 - line.size(), ' ') + "]5%\n\33[0m");
}

TEST_F(Log, A_callback_gets_records_only_if_another_sink_is_enabled)
{
    for (const unsigned sinks : {LOG_SINK_TIME, LOG_SINK_SYSLOG}) {
        g_line.clear();
        libd_log_init("N", sinks, Keep);
        NKPR_WARNING("%s", std::string(500, 'x').c_str());
        EXPECT_EQ(g_line.size(), sinks == LOG_SINK_SYSLOG ? 382u : 0u);
    }
}
