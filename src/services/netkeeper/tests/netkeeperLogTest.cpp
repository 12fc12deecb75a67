#include "netkeeperLog.h"
#include <cstdio>
#include <gmock/gmock.h>
#include <string>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include <vector>
#include "LogOptions.h"

using testing::ExitedWithCode;
using testing::HasSubstr;
using testing::MatchesRegex;

namespace {

std::vector<std::string> g_lines;
void Keep(const char* line, int length) { g_lines.emplace_back(line, length); }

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

TEST_F(Log, What_it_cannot_read_gets_the_usage)
{
    for (const char* text : {"any", "any=", "any=x", "=3", "any=3,,mem=4"})
        EXPECT_EXIT(Applied({"-l", text}), ExitedWithCode(0), "") << text;
    EXPECT_EXIT(Applied({"-x"}), ExitedWithCode(0), "");
    EXPECT_EXIT(Applied({"-v"}), ExitedWithCode(0), "");
}

TEST_F(Log, Lines_reach_their_sinks_cut_to_length)
{
    sockaddr_un address{AF_UNIX, "/dev/log"};
    const int system = socket(AF_UNIX, SOCK_DGRAM, 0);
    ASSERT_EQ(bind(system, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    libd_log_init("N", LOG_SINK_SYSLOG | LOG_SINK_TIME, Keep);
    g_lines.clear();

    NKPR_INFO("not at level 4\n");
    NKPR_WARNING("%s", std::string(500, 'x').c_str());
    ASSERT_EQ(g_lines.size(), 1u);
    EXPECT_EQ(g_lines[0].size(), 382u);
    EXPECT_THAT(g_lines[0], MatchesRegex("N   \\[[0-9]+\\]: NKPR<4\\+warnin> [0-9]{3}\\.[0-9]{3}\\.[0-9]{3}:"
                                         "\\[netkeeperLogTest.cpp:[0-9]+ *\\]x+"));
    char received[512];
    recv(system, received, sizeof received, 0);
    EXPECT_EQ(std::string(received, recv(system, received, sizeof received, 0)), g_lines[0]);
    close(system);
    unlink("/dev/log");
}

TEST_F(Log, The_console_shows_errors_in_red_and_warnings_in_yellow)
{
    libd_log_init("NKPR", LOG_SINK_CONSOLE, nullptr);
    testing::internal::CaptureStdout();
    libd_log(LOG_MODULE_MEM, 3, "error\n");
    libd_log(LOG_MODULE_MEM, 4, "warning\n");
    EXPECT_EQ(testing::internal::GetCapturedStdout(),
              "\33[1;31mMEM <3+error > error\n\33[0m\33[1;33mMEM <4+warnin> warning\n\33[0m");
}
