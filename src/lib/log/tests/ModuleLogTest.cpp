/*
 * Runs the log against captured console output, a callback, files and a socket that takes the
 * place of the system log. Most tests share g_log, which the fixture resets before and after each
 * one. The callback copies the latest record to g_record, where the tests compare it. The clock is
 * shared by all logs and is not reset by the fixture.
 */
#include "ModuleLog.h"
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include <cerrno>
#include <cstdio>
#include <fstream>
#include <optional>
#include <thread>

using testing::AllOf;
using testing::EndsWith;
using testing::SizeIs;

namespace {

constexpr int kOneMinute = 60000;
// The long patience keeps the busy test from losing records when its reader is slow. Records are
// cut at 100 bytes.
CModuleLog& g_log = *new CModuleLog({"test", {"ANY ", "DISK", "NET"}, 100, true, kOneMinute});
std::string g_record;

__attribute__((format(printf, 4, 5))) void Write(CModuleLog& log, int module, int level, const char* format, ...)
{
    va_list arguments;
    va_start(arguments, format);
    log.Write(module, level, format, arguments);
    va_end(arguments);
}

// Binds the socket to which the log connects. It has to exist before the log opens its output, and
// only one can exist at a time, as both would need the same path.
class SystemLog {
public:
    SystemLog()
    {
        // Ends a read after 20 seconds, so that a missing record fails the test instead of
        // blocking it.
        const timeval limit{20, 0};
        setsockopt(m_socket, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
        const sockaddr_un address{AF_UNIX, "/dev/log"};
        EXPECT_EQ(bind(m_socket, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    }
    ~SystemLog()
    {
        close(m_socket);
        // Closing leaves the name in the file system, and the next bind would fail.
        unlink("/dev/log");
    }
    std::string Read(int flags = 0) const
    {
        char record[200];
        const ssize_t size = recv(m_socket, record, sizeof record, flags);
        return size > 0 ? std::string(record, size_t(size)) : "";
    }

private:
    const int m_socket = socket(AF_UNIX, SOCK_DGRAM | SOCK_CLOEXEC, 0);
};

// The fixture sets "testing", of which the log keeps four characters.
const std::string kOrigin = "test[" + std::to_string(getpid()) + "]: ";

class ModuleLog : public testing::Test {
protected:
    void SetUp() override
    {
        g_log.SetTag("testing");
        g_log.Reset(0, [](const char* record, int length) { g_record.assign(record, size_t(length)); });
        g_record.clear();
    }
    // Removes the callback, so that later records do not reach g_record.
    ~ModuleLog() override { g_log.Reset(0, nullptr); }
};

}

TEST_F(ModuleLog, Shows_errors_in_red_and_warnings_in_yellow)
{
    // The level of the module is 5, so 6 is dropped. 10 and -1 are outside the table of levels.
    const struct { int level; const char* shown; } cases[] = {
        {0, "\33[1;31mNET <0+emerg > text\n\33[0m"},
        {3, "\33[1;31mNET <3+error > text\n\33[0m"},
        {4, "\33[1;33mNET <4+warnin> text\n\33[0m"},
        {5, "NET <5+notice> text\n\33[0m"},
        {6, ""},
        {10, ""},
        {-1, ""},
    };
    g_log.SetSinks(CModuleLog::CONSOLE);
    // Announces itself on the console, so it comes before the capture starts.
    g_log.SetLevel("net", 5);
    for (const auto& each : cases) {
        testing::internal::CaptureStdout();
        Write(g_log, 2, each.level, "text\n");
        EXPECT_EQ(testing::internal::GetCapturedStdout(), each.shown) << each.level;
    }
}

TEST_F(ModuleLog, Timestamps_use_the_clock_of_the_phone)
{
    // 14 * 60 + 5 minutes are 50700 seconds after midnight. The milliseconds come from the
    // machine's clock, so the check ends at the dot.
    CModuleLog::SetClock([] { return time_t{(14 * 60 + 5) * 60}; });
    g_log.SetSinks(CModuleLog::TIME);
    Write(g_log, 1, 4, "text");
    EXPECT_THAT(g_record, testing::HasSubstr("> 1970-01-01 14:05:00."));
}

TEST_F(ModuleLog, Timestamps_never_go_backwards)
{
    // Replaces the fixed clock of the test above, which would otherwise stay in use.
    CModuleLog::SetClock([] { return time(nullptr); });
    g_log.SetSinks(CModuleLog::TIME);
    std::string last;
    // Writes until the next second begins. The stamps have fixed widths, so comparing the records
    // as text compares their times.
    for (const time_t next = time(nullptr) + 1; time(nullptr) < next; last = g_record) {
        Write(g_log, 1, 4, "text");
        ASSERT_LE(last, g_record);
    }
}

TEST_F(ModuleLog, Sets_levels_by_number_and_name)
{
    EXPECT_EQ(g_log.SetLevel(2, 7), 4);
    // The change itself is logged, under the first module and level 0.
    EXPECT_EQ(g_record, kOrigin + "ANY <0+emerg > NET=7\n");
    EXPECT_EQ(g_log.SetLevel("Net work", 6), 7);
    // Names have to match whole; neither a beginning nor a longer word is accepted.
    for (const char* name : {"", "ne", "nets", "disks", "diskettes"})
        EXPECT_EQ(g_log.SetLevel(name, 9), -EINVAL) << name;
    EXPECT_EQ(g_log.SetLevel(3, 9), -1);
    EXPECT_EQ(g_log.Level(1), 4);
    // The first module stands for all, so the result is 0 instead of a previous level.
    EXPECT_EQ(g_log.SetLevel("any", 3), 0);
    EXPECT_EQ(g_log.Level(1), 3);
    EXPECT_EQ(g_log.Level(2), 3);
}

TEST_F(ModuleLog, Truncates_a_long_record_but_keeps_its_line_end)
{
    const std::string text(200, 'x');
    Write(g_log, 1, 4, "%s", text.c_str());
    EXPECT_THAT(g_record, AllOf(SizeIs(100), EndsWith("xx")));
    // The line end is beyond the limit but takes the place of the last character that fits.
    Write(g_log, 1, 4, "%s\n", text.c_str());
    EXPECT_THAT(g_record, AllOf(SizeIs(100), EndsWith("x\n")));
}

TEST_F(ModuleLog, Line_breaks_in_a_text_cannot_forge_another_record)
{
    Write(g_log, 1, 4, "%s\n", "octet\r\nDISK<4+warnin> forged");
    // Both line break characters become blanks; only the final one remains, so the text stays one
    // record.
    EXPECT_EQ(g_record, kOrigin + "DISK<4+warnin> octet  DISK<4+warnin> forged\n");
}

TEST_F(ModuleLog, Logs_the_errno_of_the_caller_and_preserves_it)
{
    errno = ENOENT;
    g_log.SetSinks(CModuleLog::SYSTEM_LOG);
    // Set after SetSinks, whose attempt to connect may change errno. Without a listener the
    // delivery fails too, and Write has to restore the value.
    errno = EACCES;
    Write(g_log, 1, 4, "%m");
    EXPECT_EQ(g_record, kOrigin + "DISK<4+warnin> Permission denied");
    EXPECT_EQ(errno, EACCES);
}

TEST_F(ModuleLog, Reconnects_to_a_restarted_system_log_unless_OPEN_ONCE_is_set)
{
    const struct { unsigned options; const char* next; } cases[] = {{0, "next"}, {CModuleLog::OPEN_ONCE, ""}};
    for (const auto& each : cases) {
        std::optional<SystemLog> system(std::in_place);
        g_log.SetSinks(CModuleLog::SYSTEM_LOG | each.options);
        Write(g_log, 1, 4, "first");
        EXPECT_EQ(system->Read(), kOrigin + "DISK<4+warnin> first");
        // The old socket goes first, because the new one needs its path. The log is then still
        // connected to the closed one, so its next send fails.
        system.reset();
        system.emplace();
        Write(g_log, 1, 4, "next");
        EXPECT_THAT(system->Read(MSG_DONTWAIT), EndsWith(each.next));
    }
}

TEST_F(ModuleLog, Loses_nothing_while_the_system_log_is_busy)
{
    constexpr int kThreads = 4, kRecords = 200;
    const SystemLog system;
    // No callback here, since several threads would write to g_record at once.
    g_log.Reset(CModuleLog::SYSTEM_LOG, nullptr);
    std::vector<std::thread> threads;
    for (int thread = 0; thread < kThreads; ++thread)
        threads.emplace_back([thread] {
            for (int i = 0; i < kRecords; ++i)
                Write(g_log, 1, 4, "%d %d", thread, i);
        });
    int next[kThreads] = {};
    // Stops at the first failure, or each missing record would cost another 20 seconds.
    for (int i = 0; i < kThreads * kRecords && !HasFailure(); ++i) {
        const std::string record = system.Read();
        int thread = 0, number = -1;
        EXPECT_EQ(sscanf(record.c_str(), (kOrigin + "DISK<4+warnin> %d %d").c_str(), &thread, &number), 2) << record;
        // Records of different threads may mix, but those of one thread have to arrive in order
        // and without gaps.
        EXPECT_EQ(number, next[thread]++);
    }
    for (std::thread& thread : threads)
        thread.join();
}

TEST_F(ModuleLog, Waits_only_once_for_a_system_log_that_hangs)
{
    // Keeps the default patience of 100 milliseconds, unlike g_log.
    static CModuleLog& log = *new CModuleLog({"test", {"ANY "}, 100, false});
    const SystemLog system;
    log.Reset(CModuleLog::SYSTEM_LOG, nullptr);
    for (int i = 0; i < 5000; ++i) // would take 8 minutes if each one waited
        Write(log, 0, 4, "%d", i);
    // Makes room in the queue. The log still regards the system log as hanging, and the next
    // record shows that it recovers by itself.
    while (!system.Read(MSG_DONTWAIT).empty()) {
    }
    Write(log, 0, 4, "awake");
    EXPECT_THAT(system.Read(MSG_DONTWAIT), EndsWith("awake"));
}

TEST_F(ModuleLog, Can_switch_to_another_file_while_threads_write)
{
    constexpr int kThreads = 4, kRecords = 500;
    std::vector<std::thread> threads;
    std::atomic<int> running{kThreads};
    g_log.Reset(CModuleLog::LOG_FILE, nullptr, "/tmp/0.log");
    for (int thread = 0; thread < kThreads; ++thread)
        threads.emplace_back([&running] {
            for (int i = 0; i < kRecords; ++i)
                Write(g_log, 1, 4, "text\n");
            --running;
        });
    // Alternates between the files until the last writer is done. Both are opened for appending,
    // so returning to one keeps its earlier lines.
    for (int i = 1; running; ++i)
        g_log.SetSinks(CModuleLog::LOG_FILE, i % 2 ? "/tmp/1.log" : "/tmp/0.log");
    for (std::thread& thread : threads)
        thread.join();

    int records = 0;
    // Neither file may hold lines from an earlier run, as the total has to be exactly 4 * 500 =
    // 2000. Comparing whole lines also finds records that were torn or mixed.
    for (const char* path : {"/tmp/0.log", "/tmp/1.log"}) {
        std::ifstream file(path);
        for (std::string line; std::getline(file, line); ++records)
            ASSERT_EQ(line, kOrigin + "DISK<4+warnin> text");
    }
    EXPECT_EQ(records, kThreads * kRecords);
}
