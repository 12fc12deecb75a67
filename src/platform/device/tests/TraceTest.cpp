/*
 * Takes log levels through run_cmd_parse and run_cmd_log_apply and compares what the log functions
 * then write to standard error. The level belongs to the process, so the first test sets it back
 * to 4 at its end.
 */
#include "trace.h"

#include <cerrno>
#include <gmock/gmock.h>

TEST(Trace, Writes_one_line_per_message_up_to_the_current_level)
{
    const auto set = [](const char* level) {
        RunCmdRecord record = {};
        char program[] = "phoneui", other[] = "-x", option[] = "-l";
        char* arguments[] = {program, other, option, const_cast<char*>(level)};
        EXPECT_EQ(run_cmd_parse(&record, 4, arguments, 0), 0);
        EXPECT_EQ(record.given, 1u);
        run_cmd_log_apply(&record);
    };
    testing::internal::CaptureStderr();
    app_log(6, 4, "warning %d\n", 1);
    app_log(6, 6, "dropped");
    set("ANY =7");
    log_log(MODULE_WEB, 7, "two\nlines\n\n");
    set("ANY");
    app_log(3, 7, "still 7");
    set("ANY=3");
    // Logging makes system calls that may change errno, yet a caller may log first and look at
    // errno afterwards.
    errno = EAGAIN;
    app_log(6, 3, "%s", "error");
    EXPECT_EQ(errno, EAGAIN);
    app_log(6, 4, "dropped");
    const std::string time = "2[0-9]{3}-[0-9]{2}-[0-9]{2} [0-9]{2}:[0-9]{2}:[0-9]{2} ";
    EXPECT_THAT(testing::internal::GetCapturedStderr(),
                testing::MatchesRegex(time + "4 6 warning 1\n" + time + "7 2 two lines\n" + time + "7 3 still 7\n" +
                                      time + "3 6 error\n"));
    set("=4");
}

TEST(Trace, Ignores_a_command_line_without_level)
{
    RunCmdRecord record = {};
    char program[] = "phoneui", option[] = "-l";
    char* arguments[] = {program, option};
    // No text follows "-l", so the record stays zeroed and applying it leaves the level alone.
    EXPECT_EQ(run_cmd_parse(&record, 2, arguments, 0), 0);
    EXPECT_EQ(record.given, 0u);
    run_cmd_log_apply(&record);
}
