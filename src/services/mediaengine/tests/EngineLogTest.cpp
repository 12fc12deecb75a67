#include "EngineLog.h"
#include <gmock/gmock.h>
#include <sys/wait.h>
#include <csignal>
#include <fstream>
#include "EndSignals.h"
#include "EngineOptions.h"
#include "Peer.h"
#include "RunningEngine.h"
#include "UserLog.h"

using testing::HasSubstr;
using testing::MatchesRegex;
using testing::Not;

TEST(EngineLog, Writes_what_the_levels_let_through)
{
    unlink("/tmp/levels.log");
    engineLogInit("ipp ", SINK_FILE, 0, "/tmp/levels.log");
    EXPECT_EQ(engineLogSetLevel("iaud ", 3), 4);
    EXPECT_EQ(engineLogSetLevel("nobody", 3), -22);
    EXPECT_EQ(engineLogSetLevel(LOG_MODULES, 3), -1);
    engineLog(LOG_IAUD, 4, "too much\n");
    engineLog(LOG_IAUD, 3, "told %d\n", 1);
    engineLog(LOG_IMIX, 4, "%s\n", std::string(1000, 'x').c_str());
    const std::string log = FileText("/tmp/levels.log");
    EXPECT_THAT(log, Not(HasSubstr("too much")));
    EXPECT_THAT(log, HasSubstr("ipp [" + std::to_string(getpid()) + "]: IAUD<3+error > told 1\n"));
    EXPECT_EQ(log.size() - log.find("told 1\n") - 7, 384u);

    EngineOptions options;
    options.logLevels = "ANY=3,imem=9";
    EXPECT_TRUE(ApplyLogLevels(options));
    EXPECT_EQ(engineLogLevel(LOG_IAUD), 3);
    EXPECT_EQ(engineLogLevel(LOG_IMEM), 7);
    options.logLevels = "any=3,mem";
    EXPECT_FALSE(ApplyLogLevels(options));
}

TEST(EngineLog, Colours_errors_on_the_screen)
{
    engineLogInit("ipp ", SINK_STDOUT, 0, nullptr);
    testing::internal::CaptureStdout();
    engineLog(LOG_ANY, 4, "warned\n");
    engineLogSetLevel(LOG_ANY, 6);
    engineLog(LOG_ANY, 6, "informed\n");
    const std::string text = testing::internal::GetCapturedStdout();
    EXPECT_THAT(text, HasSubstr("\33[1;33mANY <4+warnin> warned\n\33[0m"));
    EXPECT_THAT(text, HasSubstr("\33[0mANY <6+info  > informed\n\33[0m"));
}

TEST(UserLog, Keeps_two_files)
{
    CUserLog& log = CUserLog::OfThisThread();
    const std::string name = "/tmp/usrlog_pid" + std::to_string(getpid()) + "_tid" + std::to_string(gettid());
    log.SetMaxSize(10);
    log.Write("tag", "one\n\n");
    log.Write("tag", "two");
    EXPECT_THAT(FileText((name + ".1.txt").c_str()), MatchesRegex("[0-9]{10}\\.[0-9]{6} pid:.* tid:.* tag: one\n"));
    EXPECT_THAT(FileText((name + ".2.txt").c_str()), HasSubstr("tag: two\n"));
}

// It signals itself: a crash signal from outside may meet the sanitizer's allocator, which the handler then waits for.
TEST(Signalled, DISABLED_engine)
{
    HandleEndSignals();
    for (const int signal : {SIGPIPE, SIGCHLD, atoi(getenv("SIGNAL"))})
        kill(getpid(), signal);
    pause();
}

TEST(EndSignals, End_the_engine_with_the_right_status)
{
    const struct {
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
