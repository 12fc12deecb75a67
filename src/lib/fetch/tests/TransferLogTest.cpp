/*
 * Tests the log of the fetch library through its outputs: the console, a callback and the syslog
 * socket. The log is shared by the whole process, so the fixture closes it after each test.
 */
#include <gmock/gmock.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include "fetch.h"

static std::string g_record;
static void Keep(const char* record, int length)
{
    g_record.assign(record, size_t(length));
}

class TransferLog : public testing::Test {
protected:
    void TearDown() override { libd_log_exit(); }
};

TEST_F(TransferLog, Shows_errors_without_colours)
{
    dl_log_init(LIBD_CONSOLE, nullptr);
    // Starts after dl_log_init, so that only the record below is compared, to the last character.
    testing::internal::CaptureStdout();
    libd_log(LIBD_HTTP, LIBD_ERROR, "code %d\n", 5);
    EXPECT_EQ(testing::internal::GetCapturedStdout(), "HTTP<3+error > code 5\n");
}

TEST_F(TransferLog, Sets_the_level_of_one_module_or_all)
{
    // Names match in any case. The result 4 is the level that TFTP, which must not be changed
    // along with FTP, still has.
    EXPECT_EQ(libd_log_set2("http", 7), 4);
    EXPECT_EQ(libd_log_get(LIBD_HTTP), 7);
    EXPECT_EQ(libd_log_set2("FTP", 3), 4);
    EXPECT_EQ(libd_log_get(LIBD_FTP), 3);
    EXPECT_EQ(libd_log_get(LIBD_TFTP), 4);
    const int levels[] = {7, 6, 4, 3, 5};
    for (unsigned i = 0; i < std::size(levels); i++) {
        dl_set_log_level(i);
        EXPECT_EQ(libd_log_get(LIBD_DLNC), levels[i]);
    }
}

TEST_F(TransferLog, Passes_at_most_384_characters_to_a_callback)
{
    dl_log_init(0, Keep);
    libd_log(LIBD_COMMON, LIBD_ERROR, "%s", std::string(1000, 'x').c_str());
    EXPECT_EQ(g_record.size(), 384u);
}

TEST_F(TransferLog, Syslog_records_begin_with_the_name_and_process_id)
{
    const int log = socket(AF_UNIX, SOCK_DGRAM, 0);
    const sockaddr_un address{AF_UNIX, "/dev/log"};
    // The bind fails if the path already exists.
    unlink(address.sun_path);
    ASSERT_EQ(bind(log, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    dl_log_init(LIBD_SYSLOG, nullptr);
    char record[400] = "";
    // Receives the record that dl_log_init itself has sent; it waits in the socket's queue.
    EXPECT_GT(recv(log, record, sizeof record - 1, 0), 0);
    EXPECT_EQ(record, "LIBD[" + std::to_string(getpid()) +
                          "]: DANY<0+emerg > LIBD log :sys=1,cons=0,time=0,E=3,W=4,N=5,I=6,D=7\n");
    close(log);
    unlink(address.sun_path);
}
