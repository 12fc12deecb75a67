/*
 * Tests how the fetch library parses URLs, connects, waits for sockets and handles files. The
 * socket tests need no network, because they talk to listeners on the loopback address or to a
 * socket pair. They do replace /etc/hosts, so they need the right to write there. The IPv6 option
 * and the ban on own hosts outlive a test, so the tests that change them set them back.
 */
#include <gtest/gtest.h>
#include <netdb.h>
#include <memory>
#include "FetchServers.h"

TEST(Url, Parses_a_URL_or_returns_an_error_code)
{
    // The last field joins all parsed parts, so that one comparison covers them; a refused URL
    // leaves it empty. Port 4294967376 is 2^32 + 80 and would pass as 80 if the number wrapped at
    // 32 bits. Blanks and control characters in a path are escaped, so a line break in a URL
    // cannot start a new header line. The fragment after "#" is dropped.
    const struct {
        const char* text;
        int code;
        std::string parsed; // scheme host port path
    } cases[] = {
        {"http://host", 0, "0 host 80 /"},
        {"HTTP://host/File?a=b:c", 0, "0 host 80 /File?a=b:c"},
        {"HTTPS://host/", 0, "1 host 443 /"},
        {"http://host:8080", 0, "0 host 8080 /"},
        {"http://host:/x", 0, "0 host 80 /x"},
        {"http://host/a b\r\nX: y\x7f", 0, "0 host 80 /a%20b%0D%0AX:%20y%7F"},
        {"http://host/x?y#z", 0, "0 host 80 /x?y"},
        {"http://host#z", 0, "0 host 80 /"},
        {"http://[::1]:81/x", 0, "0 ::1 81 /x"},
        {"http://[::1/x", DL_ERR_URL, ""},
        {"http://[]/x", DL_ERR_URL, ""},
        {"http://host:99999", DL_ERR_URL, ""},
        {"http://host:4294967376", DL_ERR_URL, ""},
        {"http://host:8o/", DL_ERR_URL, ""},
        {"http://host?x", DL_ERR_URL, ""},
        {"http://", DL_ERR_URL, ""},
        {"http:///x", DL_ERR_URL, ""},
        {"ftp://host/x", DL_ERR_URL, ""},
        {"", DL_ERR_URL, ""},
    };
    // The row with [::1] needs IPv6. With the option off, the same kind of host gives DL_ERR_IPV6
    // below.
    SetNumber(DL_OPTIONS_USEIPV6, 1);
    for (const auto& each : cases) {
        // Starts at a value other than 0, so a successful parse has to write the 0 itself.
        int code = 1;
        dl_url* url = dl_url_parse(each.text, "ann", nullptr, &code);
        EXPECT_EQ(code, each.code) << each.text;
        EXPECT_EQ(
            url ? std::to_string(url->scheme) + " " + url->host + " " + std::to_string(url->port) + " " + url->path
                : "",
            each.parsed);
        dl_url_free(url);
    }
    SetNumber(DL_OPTIONS_USEIPV6, 0);
    int code = 0;
    EXPECT_EQ(dl_url_parse("http://[::1]/", nullptr, nullptr, &code), nullptr);
    EXPECT_EQ(code, DL_ERR_IPV6);
}

TEST(Sockets, The_next_address_is_tried_when_one_refuses)
{
    unlink("/etc/hosts");
    // Gives "twin" two addresses, of which only the IPv4 one has a listener. A connection shows
    // that a refusal by ::1 does not end the attempt.
    WriteText("/etc/hosts", "127.0.0.1 localhost\n::1 twin\n127.0.0.1 twin\n");
    ScriptedServer server([](int) {}); // on 127.0.0.1 only
    const int socket = dl_connect("twin", server.Port(), 1, 5);
    EXPECT_GE(socket, 0);
    close(socket);
    // With 1 as the third argument ::1 is tried and refuses. With 0, as in the last check, an IPv6
    // address does not even count as a host.
    EXPECT_EQ(dl_connect("::1", server.Port(), 1, 5), DL_ERR_CONNECT);
    EXPECT_EQ(dl_connect("nowhere.invalid", 80, 0, 5), DL_ERR_HOST);
    EXPECT_EQ(dl_connect("::1", server.Port(), 0, 5), DL_ERR_HOST);
}

TEST(Sockets, Connections_to_the_phone_itself_can_be_forbidden)
{
    ScriptedServer server([](int) {});
    const auto connects = [&](const char* host) {
        const int socket = dl_connect(host, server.Port(), 1, 5);
        close(socket);
        return socket >= 0;
    };
    // The call returns the previous state: false here, and true when the ban is lifted below.
    EXPECT_FALSE(dl_forbid_own_hosts(true));
    for (const char* host : {"127.0.0.1", "localhost", "127.1", "2130706433", "0", "::1", "::ffff:127.0.0.1"})
        EXPECT_FALSE(connects(host)) << host;
    EXPECT_TRUE(dl_is_own_host("localhost"));
    EXPECT_FALSE(dl_is_own_host("192.0.2.77"));
    EXPECT_TRUE(dl_forbid_own_hosts(false));
    // Shows that the server could be reached all along, so the ban caused the failures above.
    EXPECT_TRUE(connects("localhost"));
}

TEST(Sockets, Connecting_to_a_server_that_does_not_accept_times_out)
{
    const int listener = socket(AF_INET, SOCK_STREAM, 0);
    // Port 0 lets the kernel choose a free port, which getsockname reads back.
    sockaddr_in address{AF_INET, 0, {htonl(INADDR_LOOPBACK)}, {}};
    socklen_t size = sizeof address;
    bind(listener, reinterpret_cast<sockaddr*>(&address), size);
    // With a backlog of 0 Linux still completes one connection without an accept. The next one
    // gets no answer, so only the limit of one second ends it.
    listen(listener, 0);
    getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size);
    const int waiting = dl_connect("127.0.0.1", ntohs(address.sin_port), 0, 5); // fills the queue
    EXPECT_GE(waiting, 0);
    EXPECT_EQ(dl_connect("127.0.0.1", ntohs(address.sin_port), 0, 1), DL_ERR_CONNECT);
    close(waiting);
    close(listener);
}

TEST(Sockets, Select_distinguishes_readable_from_writable)
{
    int ends[2];
    ASSERT_EQ(socketpair(AF_UNIX, SOCK_STREAM, 0, ends), 0);
    // The second argument selects reading (1) or writing (2). A new pair has nothing to read but
    // has room to write, so only the second call reports it ready.
    EXPECT_EQ(dl_select(ends[0], 1, 0), 0);
    EXPECT_GT(dl_select(ends[0], 2, 1), 0);
    ScriptedServer::Say(ends[1], "x");
    EXPECT_GT(dl_select(ends[0], 1, 1), 0);
    close(ends[0]);
    close(ends[1]);
}

TEST(Files, Copies_files_and_computes_their_MD5_sum)
{
    const std::string content(1500000, 'a');
    WriteText("/tmp/from", content);
    EXPECT_EQ(dl_copy_file("/tmp/from", "/tmp/to"), 0);
    // Compares outside the macro, so that a failure does not print 1.5 million characters twice.
    EXPECT_TRUE(ReadText("/tmp/to") == content);
    EXPECT_EQ(dl_get_file_size("/tmp/to"), 1500000);
    EXPECT_EQ(dl_copy_file("/tmp/none", "/tmp/to2"), -1);
    // A copy without a source must not leave an empty target behind.
    EXPECT_FALSE(Exists("/tmp/to2"));
    EXPECT_EQ(dl_get_file_size("/tmp/none"), -1);
    EXPECT_EQ(dl_path_is_directory("/tmp"), 1);
    EXPECT_EQ(dl_path_is_directory("/tmp/to"), 0);
    WriteText("/tmp/abc", "abc");
    // 32 hexadecimal digits and the terminator.
    char sum[33];
    EXPECT_EQ(dl_get_file_md5("/tmp/abc", sum), 0);
    EXPECT_STREQ(sum, "900150983cd24fb0d6963f7d28e17f72");
}
