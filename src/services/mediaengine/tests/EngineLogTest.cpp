/*
 * Tests the two logs and the handling of end signals. The log tests write messages and read the
 * files or the captured output back; the signal tests start a second process, because a handled
 * signal ends the process that receives it.
 */
#include "EngineLog.h"
#include <gmock/gmock.h>
#include <getopt.h>
#include <sys/wait.h>
#include <csignal>
#include <fstream>
#include <vector>
#include "EndSignals.h"
#include "EngineOptions.h"
#include "Peer.h"
#include "RunningEngine.h"
#include "UserLog.h"

using testing::HasSubstr;
using testing::MatchesRegex;
using testing::StartsWith;

TEST(EngineLog, Has_a_level_from_0_to_7_for_each_module)
{
    EngineOptions options;
    // ANY sets the level of all modules, and a later entry overrides it for one. The 9 is cut to
    // 7.
    options.logLevels = "ANY=3,imem=9";
    EXPECT_TRUE(ApplyLogLevels(options));
    EXPECT_EQ(EngineLogLevel(LOG_IAUD), 3);
    EXPECT_EQ(EngineLogLevel(LOG_IMEM), 7);
    // Returns the previous level, the 3 set through ANY.
    EXPECT_EQ(EngineLogSetLevel(LOG_ANY, 5), 3);
    // An entry without a level makes the whole call fail.
    options.logLevels = "any=3,mem";
    EXPECT_FALSE(ApplyLogLevels(options));
}

TEST(EngineLog, The_last_option_decides_where_the_log_goes)
{
    const struct {
        std::vector<const char*> arguments;
        int sink;
    } cases[] = {
        {{"-m", "stdout"}, SINK_STDOUT},
        {{"-m", "stdout", "-w"}, SINK_SYSLOG},
        {{"-w", "-m", "file"}, SINK_FILE},
    };
    // A copy of the row, since the program name has to be inserted where getopt expects it.
    for (auto [arguments, sink] : cases) {
        arguments.insert(arguments.begin(), "mediaengine");
        EngineOptions options;
        optind = 0;                             // getopt starts over
        EXPECT_TRUE(ParseOptions(arguments.size(), const_cast<char**>(arguments.data()), options));
        EXPECT_EQ(options.logSink, sink) << arguments.back();
    }
}

TEST(EngineLog, Switches_from_the_log_file_to_the_console)
{
    EngineLogInit("ipp ", SINK_FILE, 0, "/tmp/moves.log");
    // The file may hold text of earlier runs, so only what follows this position is compared.
    const size_t begin = ReadText("/tmp/moves.log").size();
    testing::internal::CaptureStdout();
    EngineLog(LOG_IAUD, 4, "%s\n", std::string(1000, 'x').c_str());
    EXPECT_EQ(EngineLogSetSink(SINK_STDOUT, nullptr), 0);
    EngineLog(LOG_ANY, 4, "shown\n");
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "\33[1;33mANY <4+warnin> shown\n\33[0m");
    const std::string filed = ReadText("/tmp/moves.log").substr(begin);
    EXPECT_THAT(filed, StartsWith("ipp [" + std::to_string(getpid()) + "]: IAUD<4+warnin> xxx"));
    // The message of 1000 letters is cut, so that the line takes 384 bytes including its prefix.
    EXPECT_EQ(filed.size(), 384u);
    EXPECT_EQ(EngineLogSetSink(SINK_FILE + 1, nullptr), -22);
}

TEST(UserLog, Continues_in_a_second_file_when_the_first_is_full)
{
    CUserLog& log = CUserLog::OfThisThread();
    const std::string name = "/tmp/usrlog_pid" + std::to_string(getpid()) + "_tid" + std::to_string(gettid());
    // The first line alone exceeds 10, so the second goes to file 2. Either way a line ends in
    // exactly one line break: "one" came with two, "two" with none.
    log.SetMaxSize(10);
    log.Write("tag", "one\n\n");
    log.Write("tag", "two");
    EXPECT_THAT(ReadText(name + ".1.txt"), MatchesRegex("[0-9]{10}\\.[0-9]{6} pid:.* tid:.* tag: one\n"));
    EXPECT_THAT(ReadText(name + ".2.txt"), HasSubstr("tag: two\n"));
}

// Signals itself: a crash signal from outside may interrupt the sanitizer's allocator, and the handler would deadlock.
TEST(Signalled, DISABLED_engine)
{
    // Runs in the process that the next test starts, which passes the signal in the environment
    // variable SIGNAL.
    HandleEndSignals();
    // The first two must not end the engine. If SIGPIPE had its default effect, the process would
    // be killed and WIFEXITED would be false.
    for (const int signal : {SIGPIPE, SIGCHLD, atoi(getenv("SIGNAL"))})
        kill(getpid(), signal);
    pause();
}

TEST(EndSignals, Signals_end_the_engine_with_the_matching_exit_status)
{
    const struct {
        // Requests to end count as success; a crash gives 128 plus the signal, for example 128 +
        // 11 = 139 for SIGSEGV.
        int signal, status;
    } kSignals[] = {{SIGTERM, 0}, {SIGINT, 0}, {SIGSEGV, 128 + SIGSEGV}, {SIGILL, 128 + SIGILL}};
    for (const auto& row : kSignals) {
        setenv("SIGNAL", std::to_string(row.signal).c_str(), 1);
        Peer engine("engine");
        int status = 0;
        waitpid(engine.Pid(), &status, 0);
        EXPECT_TRUE(WIFEXITED(status));
        EXPECT_EQ(WEXITSTATUS(status), row.status);
    }
}
