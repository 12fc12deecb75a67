/*
 * Tests the TFTP client against scripted packets and against real servers. TftpScript plays a
 * server on a thread of its own: the nth packet from the client gets the nth answer, and the
 * packets received can be compared after the thread has ended. Block, Ack and Options build the
 * packets byte by byte, so a test can also send wrong ones. The fixture sets the options again
 * before each test, because some tests change them.
 */
#include <gmock/gmock.h>
#include "FetchServers.h"
#include "fetch.h"

using testing::ElementsAre;
using testing::StartsWith;

namespace {

// A data packet: opcode 3, then the block number with its high byte first, so 258 becomes the
// bytes 1 and 2. The length 2 is needed because the text begins with a NUL.
std::string Block(int number, const std::string& content)
{
    return std::string("\0\3", 2) + char(number >> 8) + char(number) + content;
}

std::string Ack(int number) { return std::string("\0\4", 2) + char(number >> 8) + char(number); }
// The server's answer to the requested options, opcode 6. Name and value each end with a NUL; the
// 10 counts the opcode, "blksize" and its NUL.
std::string Options(const std::string& size) { return std::string("\0\6blksize\0", 10) + size + '\0'; }

// Answers each packet of the client with the next one of the test, after a pause, and is silent when none is left.
// Before it answers an acknowledgement, another sender sends a forged block.
class TftpScript {
public:
    explicit TftpScript(std::vector<std::string> answers, int pauseMs = 0)
        : m_socket(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0)), m_pauseMs(pauseMs)
    {
        // Port 0 lets the system choose a free port, which getsockname then reads back.
        sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
        socklen_t size = sizeof address;
        bind(m_socket, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
        m_port = ntohs(address.sin_port);
        // Started last, when the socket is bound and the members exist. A request that arrives
        // before the thread runs waits in the socket's queue.
        m_thread = std::thread([this, answers = std::move(answers)] { Serve(answers); });
    }
    ~TftpScript() { Heard(); }

    int Port() const { return m_port; }

    // Ends the server, and returns the packets that it has received.
    std::vector<std::string> Heard()
    {
        // The shutdown wakes the blocked recvfrom, which then returns no data and ends the loop in
        // Serve. Only after the join may m_heard be read without a lock and the socket be closed.
        // A second call, such as the destructor's, skips all this.
        if (m_thread.joinable()) {
            shutdown(m_socket, SHUT_RDWR);
            m_thread.join();
            close(m_socket);
        }
        return m_heard;
    }

private:
    void Serve(const std::vector<std::string>& answers)
    {
        char packet[2048];
        sockaddr_in client{};
        socklen_t size = sizeof client;
        auto* address = reinterpret_cast<sockaddr*>(&client);
        // Has a port of its own, and the port is how TFTP tells one sender from another.
        const int stranger = socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0);
        for (ssize_t got; (got = recvfrom(m_socket, packet, sizeof packet, 0, address, &size)) > 0;) {
            m_heard.emplace_back(packet, size_t(got));
            // Without options, the acknowledgement of block 1 is the second packet, so the lie is
            // numbered 2: just the block that the client waits for. If the client accepted it,
            // "lie" would end up in the file.
            const std::string lie = Block(int(m_heard.size()), "lie");
            if (packet[1] == 4) // an acknowledgement
                sendto(stranger, lie.data(), lie.size(), 0, address, size);
            // A repeated packet from the client also uses up an answer.
            if (m_heard.size() <= answers.size()) {
                const std::string& answer = answers[m_heard.size() - 1];
                // The pause comes after the forged block, which therefore arrives first.
                if (m_pauseMs)
                    usleep(m_pauseMs * 1000);
                sendto(m_socket, answer.data(), answer.size(), 0, address, size);
            }
        }
        close(stranger);
    }

    int m_socket, m_pauseMs, m_port = 0;
    std::thread m_thread;
    std::vector<std::string> m_heard;
};

class Tftp : public testing::Test {
protected:
    Tftp()
    {
        SetNumber(DL_OPTIONS_TIMEOUT, 1);
        SetNumber(DL_OPTIONS_USEIPV6, 0);
        // Leaves room for the largest download here, 24 * 65535 + 3 = 1572843 bytes.
        SetNumber(DL_OPTIONS_MAX_FILESIZE, 2 * 1024 * 1024);
        unlink("/tmp/received");
        mkdir("/tmp/tftp", 0777);
    }
};

}

TEST_F(Tftp, A_download_yields_a_complete_file_or_an_error_and_no_file)
{
    const std::string full(512, 'a'), error("\0\5\0\1Not found\0", 14);
    // A block shorter than the block size ends the file. The size is 512 unless Options agrees on
    // another, so a file of exactly 512 bytes needs an empty second block, and 513 bytes in one
    // block are an error. The code is -16 if the server has never answered, and -8 if the transfer
    // fails later.
    const struct {
        const char* server;
        std::vector<std::string> answers;
        int code;
        std::string file;
    } cases[] = {
        {"no options",             {Block(1, full), Block(2, "end")},                         0,   full + "end"},
        {"full last block",        {Block(1, full), Block(2, "")},                            0,   full},
        {"block size",             {Options("1024"), Block(1, full + full), Block(2, "end")}, 0,   full + full + "end"},
        {"repeated block",         {Block(1, full), Block(1, full), Block(2, "end")},         0,   full + "end"},
        {"bad block size",         {Options("20")},                                           -8,  ""},
        {"larger than agreed",     {Block(1, full + "b")},                                    -8,  ""},
        {"error",                  {error},                                                   -8,  ""},
        {"error in the middle",    {Block(1, full), error},                                   -8,  ""},
        {"silence in the middle",  {Block(1, full)},                                          -8,  ""},
        {"always the same block",  std::vector<std::string>(20, Block(7, full)),              -8,  ""},
        {"silence",                {},                                                        -16, ""},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.server);
        const TftpScript server(each.answers);
        dl_error_info result;
        EXPECT_EQ(dl_tftp_recv_to_file("127.0.0.1", server.Port(), "/a", "/tmp/received", &result), each.code ? -1 : 0);
        EXPECT_EQ(result.code, each.code);
        EXPECT_EQ(ReadText("/tmp/received"), each.file);
        // An empty text would also fit an empty file, so this makes sure that a failure leaves no
        // file at all.
        EXPECT_EQ(Exists("/tmp/received"), each.code == 0);
        unlink("/tmp/received");
    }
}

TEST_F(Tftp, A_repeated_block_is_ignored_when_the_block_number_wraps_around)
{
    // Small blocks keep the file below the size limit: 65535 blocks of 512 bytes would be about 32
    // MiB.
    std::vector<std::string> answers{Options("24")};
    for (int i = 1; i <= 0xffff; ++i)
        answers.push_back(Block(i, std::string(24, 'x')));
    // Block 65535 comes again when the client expects number 0, so it must be recognised as old
    // although its number is higher than the expected one.
    answers.push_back(answers.back());
    answers.push_back(Block(0, "end"));
    const TftpScript server(answers);
    SetNumber(DL_OPTIONS_TIMEOUT, 10);          // a busy machine may pause during so many blocks
    dl_error_info error;
    EXPECT_EQ(dl_tftp_recv_to_file("127.0.0.1", server.Port(), "/a", "/tmp/received", &error), 0);
    EXPECT_TRUE(ReadText("/tmp/received") == std::string(24 * 0xffff, 'x') + "end");
}

TEST_F(Tftp, A_download_that_is_too_slow_is_aborted)
{
    // The options, 98 full blocks and a last one of 1 byte make 100 answers, 100 ms apart, or 10
    // seconds in all. No single pause comes near the timeout of 1 second, so only a limit on the
    // whole transfer can stop it.
    std::vector<std::string> answers{Options("24")};
    for (int i = 1; i < 100; ++i)
        answers.push_back(Block(i, std::string(i < 99 ? 24 : 1, 'x')));
    const TftpScript server(answers, 100);
    dl_error_info error;
    EXPECT_EQ(dl_tftp_recv_to_file("127.0.0.1", server.Port(), "/a", "/tmp/received", &error), -1);
    EXPECT_EQ(error.code, DL_ERR_READ);
}

TEST_F(Tftp, Asks_for_large_blocks_and_refuses_small_ones)
{
    TftpScript server({Options("20")});
    dl_error_info error;
    EXPECT_EQ(dl_tftp_recv_to_file("127.0.0.1", server.Port(), "/dir/a", "/tmp/received", &error), -1);
    // The request drops the leading slash of the path. The literal is split before 1432 because
    // the compiler would otherwise read \014 as one character. The refusal is an error packet,
    // opcode 5, with code 8 for failed option negotiation.
    EXPECT_THAT(server.Heard(), ElementsAre(std::string("\0\1dir/a\0octet\0blksize\0" "1432\0", 27),
                                            StartsWith(std::string("\0\5\0\10", 4))));
}

TEST_F(Tftp, Reads_return_the_requested_size_and_then_the_rest)
{
    const TftpScript server({Block(1, "abcde")});
    dl_tftp_handle* handle = nullptr;
    dl_error_info error;
    ASSERT_EQ(dl_tftp_open(&handle, "127.0.0.1", server.Port(), "a", &error), 0);
    char buffer[4];
    // The single block has 5 bytes, so reads of 4 return 4, then 1, then 0 at the end of the file.
    EXPECT_EQ(dl_tftp_read(handle, buffer, 4, &error), 4);
    EXPECT_EQ(dl_tftp_read(handle, buffer, 4, &error), 1);
    EXPECT_EQ(buffer[0], 'e');
    EXPECT_EQ(dl_tftp_read(handle, buffer, 4, &error), 0);
    dl_tftp_close(handle);
}

TEST_F(Tftp, An_upload_repeats_unacknowledged_blocks_a_limited_number_of_times)
{
    WriteText("/tmp/local", "abc");
    dl_error_info error;
    // Ack(5) does not fit the request, which is sent again. The first Ack(0) accepts it, the
    // second does not confirm block 1, so that block is repeated too, and Ack(1) ends the upload.
    // The null remote name makes the client use "local", the last part of the local path.
    TftpScript patient({Ack(5), Ack(0), Ack(0), Ack(1)});
    EXPECT_EQ(dl_tftp_send_file("127.0.0.1", patient.Port(), nullptr, "/tmp/local", &error), 0);
    const std::string request("\0\2local\0octet\0blksize\0" "1432\0", 27);
    EXPECT_THAT(patient.Heard(), ElementsAre(request, request, Block(1, "abc"), Block(1, "abc")));

    TftpScript deaf(std::vector<std::string>(20, Ack(0)));
    EXPECT_EQ(dl_tftp_send_file("127.0.0.1", deaf.Port(), nullptr, "/tmp/local", &error), -1);
    EXPECT_EQ(error.code, -8);
    // The script had 20 answers ready, so it was the client that gave up.
    EXPECT_EQ(deaf.Heard().size(), 7u);
}

TEST_F(Tftp, Downloads_from_dnsmasq_over_IPv4_and_IPv6)
{
    // An exact multiple of the requested block size, so the transfer ends with an empty block.
    const std::string content(100 * 1432, 'd');
    WriteText("/tmp/tftp/full", content);
    WriteText("/tmp/tftp/empty", "");
    const ServerProgram server({"dnsmasq", "-d", "-C", "/dev/null", "--port=0", "--enable-tftp",
                                "--tftp-root=/tmp/tftp"}, 69, ServerProgram::UDP);
    // Port 0 in the calls below selects the standard TFTP port, 69, where dnsmasq listens.
    for (const char* host : {"127.0.0.1", "::1"}) {
        SCOPED_TRACE(host);
        SetNumber(DL_OPTIONS_USEIPV6, host[0] == ':');
        dl_error_info error;
        EXPECT_EQ(dl_tftp_recv_to_file(host, 0, "full", "/tmp/received", &error), 0) << error.message;
        EXPECT_TRUE(ReadText("/tmp/received") == content);
        EXPECT_EQ(dl_tftp_recv_to_file(host, 0, "empty", "/tmp/received", &error), 0);
        EXPECT_EQ(ReadText("/tmp/received"), "");
        EXPECT_EQ(dl_tftp_recv_to_file(host, 0, "missing", "/tmp/received", &error), -1);
        EXPECT_EQ(error.code, -8);
    }
    SetNumber(DL_OPTIONS_USEIPV6, 0);
    SetNumber(DL_OPTIONS_MAX_FILESIZE, 1000);
    dl_error_info error;
    // The downloads above have left this file, which would spoil the last check.
    unlink("/tmp/received");
    EXPECT_EQ(dl_tftp_recv_to_file("127.0.0.1", 0, "full", "/tmp/received", &error), -1);
    EXPECT_STREQ(error.message, "exceed max size 1000");
    EXPECT_FALSE(Exists("/tmp/received"));
}

TEST_F(Tftp, Uploads_to_tftpd)
{
    // The server calls initgroups, which root may not do in a test.
    const char* const start = "echo 'int initgroups() { return 0; }' | gcc -shared -fPIC -x c - -o /tmp/groups.so &&"
                              "LD_PRELOAD=/tmp/groups.so exec in.tftpd -L -c -p -u root -a :6969 -s /tmp/tftp";
    const ServerProgram server({"sh", "-c", start}, 6969, ServerProgram::UDP);
    dl_error_info error;
    // Covers a short last block, three full blocks that need an empty one after them, and an empty
    // file.
    for (const std::string& content : {std::string("short"), std::string(3 * 1432, 'u'), std::string()}) {
        WriteText("/tmp/local", content);
        EXPECT_EQ(dl_tftp_send_file("127.0.0.1", 6969, "/stored", "/tmp/local", &error), 0) << error.message;
        EXPECT_TRUE(ReadText("/tmp/tftp/stored") == content);
    }
    SetNumber(DL_OPTIONS_MAX_FILESIZE, 1000);
    WriteText("/tmp/local", std::string(1001, 'u'));
    EXPECT_EQ(dl_tftp_send_file("127.0.0.1", 6969, "larger", "/tmp/local", &error), -1);
    EXPECT_EQ(error.code, -8);
}
