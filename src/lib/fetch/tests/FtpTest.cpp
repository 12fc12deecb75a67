/*
 * Runs the FTP client over real sockets, first against scripted servers that answer wrongly,
 * endlessly, slowly or not at all, then against a complete server program. An FtpScript holds a
 * control and a data server; a test changes some of its answers, starts a transfer and checks the
 * return value, the error record, the received file and sometimes the commands that arrived. The
 * options set by the fixture matter for the expected times and sizes.
 */
#include <gmock/gmock.h>
#include <chrono>
#include <map>
#include "FetchServers.h"
#include "fetch.h"

using testing::Contains;
using testing::HasSubstr;
using testing::Not;

namespace {

class Ftp : public testing::Test {
protected:
    // Tests change these options, so each starts from the same values. The timeout of 1 second is
    // what lets the silent servers below finish within their limit of 3 seconds.
    Ftp()
    {
        SetNumber(DL_OPTIONS_TIMEOUT, 1);
        SetNumber(DL_OPTIONS_USEIPV6, 0);
        SetNumber(DL_OPTIONS_MAX_FILESIZE, 2 * 1024 * 1024);
        unlink("/tmp/received");
    }
};

// An FTP server with a file "hello". The test can replace its answers to commands. For the data connection it names the
// address of another machine, as a server behind a router does.
class FtpScript {
public:
    using Answers = std::map<std::string, std::string>;

    explicit FtpScript(const Answers& changed = {}, const std::string& content = "hello")
        : m_data([content](int socket) {
              // `content` is captured by value, because this runs after the constructor's argument
              // may be gone.
              ScriptedServer::Say(socket, content);
              // In FTP the end of the data connection marks the end of the file. Only the sending
              // side is closed, and the socket stays until the client has closed its own.
              shutdown(socket, SHUT_WR);
              ScriptedServer::WaitForClose(socket);
          }),
          m_control([this](int socket) { Serve(socket); })
    {
        // PASV gives the port as two bytes: 2121 would be "8,73", as 8 * 256 + 73 = 2121. The
        // answers can be filled in after the servers were constructed, since a test learns the
        // control port only from the finished object.
        const std::string port = std::to_string(m_data.Port() / 256) + "," + std::to_string(m_data.Port() % 256);
        // The empty key is the greeting. Downloads succeed only if the client ignores the address
        // in the PASV answer and takes just the port from it, connecting to the host of the
        // control connection.
        m_answers = {{"", "220 Hello"},        {"USER", "331 Password?"}, {"PASS", "230 Welcome"},
                     {"TYPE", "200 Binary"},   {"SIZE", "213 5"},         {"RETR", "150 Here it comes"},
                     {"STOR", "150 Go on"},    {"QUIT", "221 Bye"},       {"PASV", "227 Here (192,0,2,1," + port + ")"},
                     {"EPSV", "522 IPv4 only"}};
        for (const auto& [command, answer] : changed)
            m_answers[command] = answer;
    }

    int Port() const { return m_control.Port(); }

    std::vector<std::string> Commands()
    {
        // Serve may be adding a command at the same time, so the list is copied under the lock.
        std::lock_guard<std::mutex> guard(m_lock);
        return m_commands;
    }

private:
    void Serve(int socket)
    {
        std::string command;
        do {
            // The first round has an empty command and so sends the greeting. Later the first four
            // letters choose the answer; a command that is not in the map gets an empty one, which
            // means silence.
            const std::string& answer = m_answers[command.substr(0, 4)];
            ScriptedServer::Say(socket, answer.empty() ? "" : answer + "\r\n");
            command = ScriptedServer::Hear(socket, "\r\n");
            // Taken only after Hear has returned, so that Commands() never has to wait for the
            // client's next command.
            std::lock_guard<std::mutex> guard(m_lock);
            m_commands.push_back(command.substr(0, command.find('\r')));
        } while (!command.empty());
    }

    Answers m_answers;
    std::mutex m_lock;
    std::vector<std::string> m_commands;
    // Declared last and therefore destroyed first: their handlers use the members above.
    ScriptedServer m_data, m_control;
};

int Download(int port, dl_error_info& error, const char* user = "ann")
{
    return dl_ftp_recv_to_file("127.0.0.1", port, user, "secret", "/dir/hello", "/tmp/received", &error);
}

}

TEST_F(Ftp, Every_server_reply_yields_the_matching_error_code)
{
    // An empty `changed` keeps the standard answers. In "long greeting", "221 lines" has three
    // digits and a blank and so ends the reply, with the wrong code; in "lines to skip" the blank
    // in front prevents that, and "220 Ready" ends it. The data address with 400 does not fit into
    // a byte, and "0,1" is port 1, where nothing is expected to listen. "truncated file" announces
    // 10 bytes but sends the 5 of "hello".
    const struct {
        const char* server;
        FtpScript::Answers changed;
        int code;
        const char* message;
    } cases[] = {
        {"as expected",         {},                                                0,   ""},
        {"long greeting",       {{"", "220-Hello\r\n221 lines\r\n 220 and\r\n220-more\r\n220 Ready"}},
                                                                                   -15, "221 lines"},
        {"lines to skip",       {{"", "220-Hello\r\n 221 lines\r\n220-more\r\n220 Ready"}}, 0,   ""},
        {"too many users",      {{"", "421 Too many"}},                            -15, "421 Too many"},
        {"unknown user",        {{"USER", "530 Who?"}},                            -18, "Unknown Error"},
        {"wrong password",      {{"PASS", "530 No"}},                              -19, "Unknown Error"},
        {"text only",           {{"TYPE", "504 No"}},                              -15, "504 No"},
        {"no data address",     {{"PASV", "227 Here"}},                            -15, "227 Here"},
        {"bad data address",    {{"PASV", "227 (127,0,0,1,400,1)"}},               -15, "227 (127,0,0,1,400,1)"},
        {"closed data port",    {{"PASV", "227 (127,0,0,1,0,1)"}},                 -3,  "Connect Failed"},
        {"no size",             {{"SIZE", "500 What?"}},                           -15, "500 What?"},
        {"negative size",       {{"SIZE", "213 -5"}},                              -15, "213 -5"},
        {"no such file",        {{"RETR", "550 No such file"}},                    -15, "550 No such file"},
        {"truncated file",      {{"SIZE", "213 10"}},                              -8,  "Read Error"},
        {"larger than allowed", {{"SIZE", "213 3000000"}},                         -8,  "Read Error"},
        {"silence",             {{"", ""}},                                        -8,  "Read Error"},
        {"later silence",       {{"RETR", ""}},                                    -8,  "Read Error"},
        {"endless line",        {{"", std::string(100000, 'x')}},                  -8,  "Read Error"},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.server);
        FtpScript server(each.changed);
        dl_error_info error;
        const auto start = std::chrono::steady_clock::now();
        // The function itself returns just 0 or -1; the reason is in the error record.
        EXPECT_EQ(Download(server.Port(), error), each.code ? -1 : 0);
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));
        EXPECT_EQ(error.code, each.code);
        EXPECT_STREQ(error.message, each.message);
        EXPECT_EQ(ReadText("/tmp/received"), each.code ? "" : "hello");
        // ReadText gives an empty text for a missing file, too, so this line is what proves that a
        // failed download leaves no empty file.
        EXPECT_EQ(Exists("/tmp/received"), each.code == 0);
        // Otherwise the file of a successful case would still be there when the next one fails.
        unlink("/tmp/received");
    }
}

TEST_F(Ftp, An_endless_file_or_reply_is_aborted)
{
    SetNumber(DL_OPTIONS_MAX_FILESIZE, 1000);
    // Here 2000 bytes really arrive. The announced size alone does not lead to this message:
    // above, 3000000 announced and 5 sent end in "Read Error".
    FtpScript server({{"SIZE", "213 2000"}}, std::string(2000, 'x'));
    dl_error_info error;
    EXPECT_EQ(Download(server.Port(), error), -1);
    EXPECT_EQ(error.code, -8);
    EXPECT_STREQ(error.message, "exceed max size 1000");
    EXPECT_FALSE(Exists("/tmp/received"));

    const std::function<void(int)> talkers[] = {
        [](int socket) {
            // Each line continues the reply, so it never ends. The loop stops when the client
            // hangs up; MSG_NOSIGNAL turns that into a failed send instead of a SIGPIPE that would
            // end the test program.
            while (send(socket, "220-more\r\n", 10, MSG_NOSIGNAL) > 0) {
            }
        },
        [](int socket) {
            // One byte each 0.1 seconds for up to 10 seconds: no single wait reaches the timeout
            // of 1 second, so the client must limit the time for the whole reply to finish within
            // 3.
            for (int i = 0; i < 100 && send(socket, "2", 1, MSG_NOSIGNAL) > 0; i++)
                usleep(100000);
        },
    };
    for (const auto& talk : talkers) {
        const ScriptedServer server(talk);
        const auto start = std::chrono::steady_clock::now();
        EXPECT_EQ(Download(server.Port(), error), -1);
        EXPECT_EQ(error.code, -8);
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));
    }
}

TEST_F(Ftp, A_download_that_is_too_slow_is_aborted)
{
    const ScriptedServer data([](int socket) {
        // About 20 bytes a second, so the 200 announced below would take 10 seconds. The
        // connection is never silent for a whole second; without a limit on slowness the download
        // would succeed.
        while (send(socket, "x", 1, MSG_NOSIGNAL) == 1)
            usleep(50000);
    });
    const std::string port = std::to_string(data.Port() / 256) + "," + std::to_string(data.Port() % 256);
    const FtpScript server({{"PASV", "227 Here (127,0,0,1," + port + ")"}, {"SIZE", "213 200"}});
    dl_error_info error;
    EXPECT_EQ(Download(server.Port(), error), -1);
    EXPECT_EQ(error.code, DL_ERR_READ);
}

TEST_F(Ftp, Falls_back_to_PASV_when_the_server_knows_IPv4_only)
{
    SetNumber(DL_OPTIONS_USEIPV6, 1);
    dl_error_info error;
    FtpScript old;
    EXPECT_EQ(Download(old.Port(), error), 0);
    EXPECT_THAT(old.Commands(), Contains("PASV"));
    // Only the answer 522 leads to PASV. Another refusal of EPSV ends the transfer as a bad reply.
    FtpScript broken({{"EPSV", "500 What?"}});
    EXPECT_EQ(Download(broken.Port(), error), -1);
    EXPECT_EQ(error.code, -15);
}

TEST_F(Ftp, Logs_in_as_anonymous_without_a_user_and_refuses_line_breaks)
{
    FtpScript server;
    dl_error_info error;
    EXPECT_EQ(Download(server.Port(), error, ""), 0);
    EXPECT_THAT(server.Commands(), Contains("USER anonymous"));
    EXPECT_THAT(server.Commands(), Contains("RETR dir/hello"));

    // The columns are user, password, remote and local name. In the last row the remote name is
    // empty and the line break is in the local one, which only an upload receives; the download is
    // skipped for it.
    const char* const texts[][4] = {{"ann\r\nDELE a", "secret", "a", "/tmp/a"},
                                    {"ann", "secret\nDELE a", "a", "/tmp/a"},
                                    {"ann", "secret", "a\rDELE a", "/tmp/a"},
                                    {"ann", "secret", "", "/tmp/a\nDELE a"}};
    for (const auto& [user, password, remote, local] : texts) {
        // Any pointer but null will do: it is there to show that a failed open resets the handle.
        dl_ftp_handle* handle = reinterpret_cast<dl_ftp_handle*>(&server);
        EXPECT_EQ(dl_ftp_send_open(&handle, "127.0.0.1", server.Port(), user, password, local, remote, 2, 1, &error),
                  -1);
        EXPECT_EQ(error.code, -6);
        EXPECT_EQ(handle, nullptr);
        if (*remote) {
            EXPECT_EQ(dl_ftp_open(&handle, "127.0.0.1", server.Port(), user, password, remote, &error), -1);
            EXPECT_EQ(error.code, -6);
        }
    }
    // Serve cuts a recorded command at CR only, so text smuggled in after a bare LF would be
    // inside another command; hence the search for a part.
    EXPECT_THAT(server.Commands(), Not(Contains(HasSubstr("DELE"))));
}

TEST_F(Ftp, An_upload_succeeds_only_if_the_server_confirms_it)
{
    WriteText("/tmp/local", "new");
    dl_error_info error;
    // Returns the code from the error record, not the function's result, because the cases differ
    // only there.
    const auto upload = [&](const FtpScript& server) {
        dl_ftp_send_file("127.0.0.1", server.Port(), "ann", "secret", "hello", "/tmp/local", 2, 1, &error);
        return error.code;
    };
    // The script never confirms the data, which is a failure, too.
    EXPECT_EQ(upload(FtpScript()), -4);
    // A refused STOR is reported with the server's own status, not with a DL_RESULT.
    EXPECT_EQ(upload(FtpScript({{"STOR", "553 Not here"}})), 553);
    EXPECT_EQ(upload(FtpScript({{"STOR", "150 Go on\r\n426 Disk full"}})), -4);
    // Both lines go out as one answer to STOR, so the confirmation can arrive together with the
    // permission, and the client must keep it for its next read.
    EXPECT_EQ(upload(FtpScript({{"STOR", "150 Go on\r\n226 Done"}})), 0);
}

TEST_F(Ftp, Uploads_appends_and_downloads_over_IPv4_and_IPv6)
{
    mkdir("/tmp/ftp", 0755);
    const ServerProgram server({"env", "PYTHONPATH=/servers/usr/lib/python3/dist-packages", "python3", "-m",
                                "pyftpdlib", "-i", "::", "-w", "-d", "/tmp/ftp", "-u", "ann", "-P", "secret"},
                               2121);
    SetNumber(DL_OPTIONS_TIMEOUT, 10); // a wrong password is answered late
    dl_error_info error;
    const std::string big(300000, 'b');
    WriteText("/tmp/local", big);
    for (const char* host : {"127.0.0.1", "::1"}) {
        SCOPED_TRACE(host);
        SetNumber(DL_OPTIONS_USEIPV6, host[0] == ':');
        // The previous round left the limit at 400000.
        SetNumber(DL_OPTIONS_MAX_FILESIZE, 2 * 1024 * 1024);
        // Without the old file the first append creates a new one, and two appends give exactly
        // twice the text.
        unlink("/tmp/ftp/log");
        const auto upload = [&](int postMode, int limitMode) {
            return dl_ftp_send_file(host, 2121, "ann", "secret", "/log", "/tmp/local", postMode, limitMode, &error);
        };
        EXPECT_EQ(upload(DL_FTP_APPEND, DL_FTP_STOP), 0);
        EXPECT_EQ(upload(DL_FTP_APPEND, DL_FTP_STOP), 0);
        // Compared with == inside EXPECT_TRUE, so that a failure does not print 600000 characters.
        EXPECT_TRUE(ReadText("/tmp/ftp/log") == big + big);
        EXPECT_EQ(dl_ftp_recv_to_file(host, 2121, "ann", "secret", "/log", "/tmp/received", &error), 0)
            << error.message;
        EXPECT_TRUE(ReadText("/tmp/received") == big + big);
        EXPECT_EQ(upload(DL_FTP_STORE, DL_FTP_STOP), 0);
        EXPECT_TRUE(ReadText("/tmp/ftp/log") == big);

        // The server has 300000 bytes and another 300000 would make 600000, above the limit.
        // DL_FTP_STOP refuses the upload; DL_FTP_REPLACE overwrites the file instead, which leaves
        // 300000.
        SetNumber(DL_OPTIONS_MAX_FILESIZE, 400000);
        EXPECT_EQ(upload(DL_FTP_APPEND, DL_FTP_STOP), -1);
        EXPECT_EQ(error.code, -15);
        EXPECT_THAT(error.message, HasSubstr("exceed max file size,stop"));
        EXPECT_EQ(upload(DL_FTP_APPEND, DL_FTP_REPLACE), 0);
        EXPECT_TRUE(ReadText("/tmp/ftp/log") == big);
    }
    EXPECT_EQ(dl_ftp_recv_to_file("127.0.0.1", 2121, "ann", "wrong", "log", "/tmp/received", &error), -1);
    EXPECT_EQ(error.code, -19);
}
