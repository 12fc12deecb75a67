/*
 * Tests dl_do_SSL_connect against `openssl s_server` and against scripted servers that break off
 * or delay the handshake. TlsServer writes a generated certificate to a file and starts the
 * program with it; Connect plays the phone, makes one connection with the settings in Phone and
 * returns the result. The test authority signs most of the certificates, and Connect puts it into
 * the phone's default trusted folder. The servers share one port, so one has to end before the
 * next starts.
 */
#include <gmock/gmock.h>
#include <fcntl.h>
#include <chrono>
#include "FetchServers.h"
#include "TestCertificates.h"
#include "fetch.h"

using testing::HasSubstr;

namespace {

const int kPort = 4433;

const TestCertificate& Authority()
{
    // Made once per run, so the certificates it signs and the file in the trusted folder belong to
    // the same key.
    static const TestCertificate authority({"Test authority"});
    return authority;
}

// Runs `openssl s_server` with this certificate. The phone below trusts the test's authority.
class TlsServer {
public:
    explicit TlsServer(const TestCertificate& certificate, std::vector<std::string> more = {})
    {
        // Holds the certificate and its key, because without a -key option s_server reads the key
        // from the -cert file. The certificate object is not needed after this.
        WriteText("/tmp/server.pem", certificate.Pem() + certificate.Key());
        std::vector<std::string> command{"openssl", "s_server", "-accept", std::to_string(kPort), "-cert",
                                         "/tmp/server.pem", "-www", "-quiet"};
        command.insert(command.end(), more.begin(), more.end());
        m_program = std::make_unique<ServerProgram>(command, kPort);
    }

private:
    std::unique_ptr<ServerProgram> m_program;
};

struct Phone {
    int method = 0, trust = 0, checkName = 0;
    const char* host = "my.phone.test";
    const char* certificate = "";
    const char* trusted = "/tmp/trusted";
};

int Connect(const Phone& phone, int port = kPort, std::string* page = nullptr)
{
    mkdir("/tmp/trusted", 0755);
    // Written each time because the authority has a new key in every run.
    WriteText("/tmp/trusted/" + Authority().Hash() + ".0", Authority().Pem());
    const int socket = dl_connect("127.0.0.1", port, 0, 1);
    SSL* session = nullptr;
    SSL_CTX* context = nullptr;
    const int result = dl_do_SSL_connect(socket, phone.certificate, phone.trusted, phone.method, phone.trust,
                                         phone.checkName, phone.host, &session, &context);
    // The session can be null after a failed handshake. With -www the server answers a GET with a
    // page about the connection, then closes it, which ends the loop.
    if (session && page) {
        SSL_write(session, "GET / HTTP/1.0\r\n\r\n", 18);
        char text[512];
        for (int got; (got = SSL_read(session, text, sizeof text)) > 0;)
            page->append(text, size_t(got));
    }
    // OpenSSL does not keep a session for reuse if it is freed without a shutdown, and one test
    // needs a resumed session.
    if (session)
        SSL_shutdown(session);
    SSL_free(session);
    SSL_CTX_free(context);
    close(socket);
    return result;
}

}

TEST(Tls, Only_a_trusted_valid_certificate_for_the_host_passes_the_checks)
{
    const Phone unchecked, trusting{0, 1, 0}, strict{0, 1, 1};
    // A star stands for one label, so *.phone.test fits my.phone.test but *.test does not. "name
    // in a name" hides the host in the organisation, where a subject printed as one line would
    // seem to contain a second CN. "name before a NUL" has 20 bytes, but a C string comparison
    // would stop after 13 and see the right host.
    const struct {
        const char* server;
        TestCertificate certificate;
        int unchecked, trusting, strict;
    } cases[] = {
        {"common name",       TestCertificate({"My.Phone.Test"}, &Authority()), 0, 0, 0},
        {"alternative name",  TestCertificate({"other.test", "DNS:a.test,DNS:my.phone.test"}, &Authority()), 0, 0, 0},
        {"whole domain",      TestCertificate({"*.phone.test"}, &Authority()), 0, 0, 0},
        {"domain above",      TestCertificate({"*.test", "DNS:*.a.test"}, &Authority()), 0, 0, -20},
        {"other name",        TestCertificate({"other.test", "DNS:a.test"}, &Authority()), 0, 0, -20},
        {"name in a name",    TestCertificate({"other.test", nullptr, "20491231235959Z", "x/CN=my.phone.test"},
                                              &Authority()),
         0, 0, -20},
        {"name before a NUL", TestCertificate({std::string("my.phone.test\0.other", 20)}, &Authority()), 0, 0, -20},
        {"expired",           TestCertificate({"my.phone.test", nullptr, "20200101000000Z"}, &Authority()),
         0, -20, -20},
        {"unknown authority", TestCertificate({"my.phone.test"}), 0, -20, -20},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.server);
        const TlsServer server(each.certificate);
        EXPECT_EQ(Connect(unchecked), each.unchecked);
        EXPECT_EQ(Connect(trusting), each.trusting);
        EXPECT_EQ(Connect(strict), each.strict);
    }
}

TEST(Tls, A_certificate_must_name_an_IP_address_in_full)
{
    const Phone byAddress{0, 1, 1, "127.0.0.1"};
    const struct {
        TestCertificate certificate;
        int result;
    } cases[] = {
        {TestCertificate({"127.0.0.1"}, &Authority()), 0},
        {TestCertificate({"phone", "IP:127.0.0.1"}, &Authority()), 0},
        {TestCertificate({"*.0.0.1", "IP:127.0.0.2"}, &Authority()), -20},
    };
    for (const auto& each : cases) {
        const TlsServer server(each.certificate);
        EXPECT_EQ(Connect(byAddress), each.result);
    }
}

TEST(Tls, A_resumed_session_is_checked_like_a_new_one)
{
    // It must be allowed to sign, or the chain from the server to the authority would not be
    // valid.
    const TestCertificate between({"Authority between", nullptr, "20491231235959Z", "Testers", true}, &Authority());
    WriteText("/tmp/between.pem", between.Pem());
    const TlsServer server(TestCertificate({"my.phone.test"}, &between), {"-cert_chain", "/tmp/between.pem"});
    std::string first, second;
    // Reading the page matters here: TLS 1.3 sends the tickets for a later resumption after the
    // handshake, so they are taken in by SSL_read.
    EXPECT_EQ(Connect({}, kPort, &first), 0);
    EXPECT_THAT(first, HasSubstr("New, TLSv1.3"));
    // A resumed handshake carries no certificates, so the checks must rely on what was kept from
    // the first connection, which was itself made without checks.
    EXPECT_EQ(Connect({0, 1, 1}, kPort, &second), 0);
    EXPECT_THAT(second, HasSubstr("Reused, TLSv1.3"));
    EXPECT_EQ(Connect({0, 1, 1, "my.phone.test", "", "/tmp"}), -20); // a folder without the authority
}

TEST(Tls, A_deleted_authority_is_no_longer_trusted)
{
    const TlsServer server(TestCertificate({"my.phone.test"}, &Authority()));
    const std::string file = "/tmp/other/" + Authority().Hash() + ".0";
    mkdir("/tmp/other", 0755);
    WriteText(file, Authority().Pem());
    const timespec longAgo[2] = {};
    // Comes after the file is written, as that changes the folder's time too. With the time set to
    // 1970, the unlink below is certain to change it, even within the same clock tick.
    utimensat(AT_FDCWD, "/tmp/other", longAgo, 0);
    const Phone phone{0, 1, 0, "my.phone.test", "", "/tmp/other"};
    EXPECT_EQ(Connect(phone), 0);
    unlink(file.c_str());
    EXPECT_EQ(Connect(phone), -20);
}

TEST(Tls, Connects_to_old_and_new_TLS_versions_and_sends_the_host_name)
{
    const TestCertificate certificate({"my.phone.test"}, &Authority());
    // OpenSSL 3 refuses TLS 1.0 at its default security level, so that server is started with
    // level 0.
    const std::vector<std::string> servers[] = {{"-tls1", "-cipher", "DEFAULT:@SECLEVEL=0"}, {"-tls1_2"}, {"-tls1_3"}};
    for (const auto& options : servers) {
        SCOPED_TRACE(options[0]);
        const TlsServer server(certificate, options);
        std::string page;
        EXPECT_EQ(Connect({}, kPort, &page), 0);
        EXPECT_THAT(page, HasSubstr("s_server"));
    }

    WriteText("/tmp/named.pem", certificate.Pem() + certificate.Key());
    // The default certificate is for another host. The strict check passes only if the client has
    // sent the host name, which makes the server present the second one.
    const TlsServer named(TestCertificate({"other.test"}, &Authority()),
                          {"-servername", "my.phone.test", "-cert2", "/tmp/named.pem", "-key2", "/tmp/named.pem"});
    EXPECT_EQ(Connect({0, 1, 1}), 0);
}

TEST(Tls, Presents_the_device_certificate_if_the_server_requests_it)
{
    const TestCertificate device({"device"}, &Authority()), server({"my.phone.test"}, &Authority());
    WriteText("/tmp/device.pem", device.Key() + device.Pem());
    WriteText("/tmp/authority.pem", Authority().Pem());
    WriteText("/tmp/no-key.pem", device.Pem());
    // With -Verify the server insists on a client certificate. TLS 1.2 is chosen because there the
    // server checks it before the client's handshake ends, so 0 means accepted; a TLS 1.3 client
    // can finish earlier.
    const TlsServer asking(server,
                           {"-Verify", "3", "-verify_return_error", "-CAfile", "/tmp/authority.pem", "-tls1_2"});
    EXPECT_EQ(Connect({0, 0, 0, "my.phone.test", "/tmp/device.pem"}), 0);
    EXPECT_EQ(Connect({0, 0, 0, "my.phone.test", "/tmp/missing.pem"}), -3);
    EXPECT_EQ(Connect({0, 0, 0, "my.phone.test", "/tmp/no-key.pem"}), -3);
}

TEST(Tls, SSL_2_and_3_are_refused)
{
    // Self-signed, which does not matter because the connections below check nothing.
    const TlsServer server(TestCertificate({"my.phone.test"}));
    EXPECT_EQ(Connect({1}), -3);
    EXPECT_EQ(Connect({2}), -3);
    EXPECT_EQ(Connect({3}), 0);
}

TEST(Tls, The_handshake_with_a_silent_slow_or_non_TLS_server_fails_in_time)
{
    const std::function<void(int)> servers[] = {
        [](int socket) { ScriptedServer::WaitForClose(socket); },
        [](int socket) { ScriptedServer::Say(socket, "HTTP/1.1 400 Bad Request\r\n\r\n"); },
        [](int) {},
        [](int socket) { // the head of a long record, then a byte now and then
            // Announces a record of 0x4000, or 16384, bytes. One byte every 100 ms keeps each
            // single read within the timeout of 1 second, so the handshake needs a limit as a
            // whole. The loop ends when the client closes the connection.
            ScriptedServer::Say(socket, std::string("\x16\x03\x03\x40\x00\x02\x00\x3f\xff", 9));
            for (int i = 0; i < 100 && send(socket, "x", 1, MSG_NOSIGNAL) == 1; i++)
                usleep(100000);
        },
    };
    const uint32_t second = 1;
    dl_set_option(DL_OPTIONS_TIMEOUT, &second);
    for (const auto& serve : servers) {
        const ScriptedServer server(serve);
        const auto start = std::chrono::steady_clock::now();
        EXPECT_EQ(Connect({}, server.Port()), -3);
        EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));
    }
}
