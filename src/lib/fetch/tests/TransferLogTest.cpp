#include <gmock/gmock.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include "fetch.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::MatchesRegex;

static std::vector<std::string> g_records;
static void Keep(const char* record, int length)
{
    g_records.emplace_back(record, size_t(length));
}

class TransferLog : public testing::Test {
protected:
    void SetUp() override { g_records.clear(); }
    void TearDown() override { libd_log_exit(); }
};

TEST_F(TransferLog, A_record_goes_to_the_console_and_the_callback)
{
    dl_log_init(LIBD_CONSOLE | LIBD_TIME, Keep);
    g_records.clear();
    testing::internal::CaptureStdout();
    libd_log(LIBD_HTTP, LIBD_ERROR, "code %d\n", 5);
    libd_log(LIBD_HTTP, LIBD_INFO, "not shown\n");
    const std::string shown = testing::internal::GetCapturedStdout();
    EXPECT_THAT(shown, MatchesRegex("HTTP<3\\+error > [0-9]+\\.[0-9]+\\.[0-9]+:code 5\n"));
    EXPECT_THAT(g_records, ElementsAre(EndsWith("[" + std::to_string(getpid()) + "]: " + shown)));
}

TEST_F(TransferLog, Levels_are_set_by_number_and_name)
{
    dl_log_init(0, Keep);
    EXPECT_EQ(libd_log_set2("http", 7), 4);
    EXPECT_EQ(libd_log_get(LIBD_HTTP), 7);
    EXPECT_EQ(libd_log_set2("FTP", 3), 4);
    EXPECT_EQ(libd_log_get(LIBD_FTP), 3);
    EXPECT_EQ(libd_log_set2("ht", 7), -22);
    EXPECT_EQ(libd_log_set(7, 1), -1);
    dl_set_log_level(3);
    EXPECT_EQ(libd_log_get(LIBD_HTTP), 3);
    libd_log_set(LIBD_ANY, 9);
    libd_log(LIBD_COMMON, 9, "%s", std::string(1000, 'x').c_str());
    EXPECT_EQ(g_records.back().size(), 384u);
}

TEST_F(TransferLog, The_system_log_gets_a_datagram)
{
    const int log = socket(AF_UNIX, SOCK_DGRAM, 0);
    const sockaddr_un address{AF_UNIX, "/dev/log"};
    unlink(address.sun_path);
    ASSERT_EQ(bind(log, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    dl_log_init(LIBD_SYSLOG, nullptr);
    char record[400] = "";
    EXPECT_GT(recv(log, record, sizeof record - 1, 0), 0);
    EXPECT_EQ(record, "LIBD[" + std::to_string(getpid()) +
                          "]: DANY<0+emerg > LIBD log :sys=1,cons=0,time=0,E=3,W=4,N=5,I=6,D=7\n");
    close(log);
    unlink(address.sun_path);
}
