#include <gmock/gmock.h>
#include <sys/resource.h>
#include <atomic>
#include "FetchServers.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

namespace {

struct Outcome {
    int code = 0;
    std::string message, body, redirectedTo;
    std::vector<int> reads;
};

// Opens, reads to the end in pieces, closes.
Outcome Fetch(dl_url_info info, unsigned piece = 1000)
{
    dl_http_handle* handle = nullptr;
    dl_error_info error{};
    char url[DL_URL_BUFFER_SIZE];
    Outcome outcome;
    if (dl_http_open(&handle, &info, url, &error) == 0) {
        std::vector<char> buffer(piece);
        int got;
        do {
            got = dl_http_read(handle, buffer.data(), piece, &error);
            outcome.reads.push_back(got);
            outcome.body.append(buffer.data(), size_t(std::max(got, 0)));
        } while (got > 0);
        dl_http_close(handle);
    } else {
        EXPECT_EQ(handle, nullptr);
    }
    outcome.code = error.code;
    outcome.message = error.message;
    outcome.redirectedTo = url;
    return outcome;
}

Outcome Get(const std::string& url, unsigned piece = 1000)
{
    return Fetch({DL_HTTP_GET, url.c_str(), "ann", "secret", nullptr, nullptr, nullptr}, piece);
}

// Answers the requests of successive connections; the last answer serves for all further ones.
class HttpScript {
public:
    enum Ending { CLOSES, STAYS };

    explicit HttpScript(std::vector<std::string> answers, Ending ending = CLOSES)
        : m_answers(std::move(answers)), m_ending(ending), m_server([this](int socket) { Serve(socket); })
    {
    }

    std::string Url(const std::string& path = "/") const { return m_server.Url(path); }

    int Connections() const { return m_connections; }

    std::vector<std::string> Requests()
    {
        std::lock_guard<std::mutex> guard(m_lock);
        return m_requests;
    }

private:
    void Serve(int socket)
    {
        m_connections++;
        while (ServeRequest(socket) && m_ending == STAYS) {
        }
    }

    bool ServeRequest(int socket)
    {
        std::string request = ScriptedServer::Hear(socket, "\r\n\r\n");
        if (request.empty())
            return false;
        const size_t length = request.find("Content-Length: ");
        for (int left = length == request.npos ? 0 : atoi(request.c_str() + length + 16); left > 0; left--)
            request += ScriptedServer::Hear(socket, "");
        std::string answer;
        {
            std::lock_guard<std::mutex> guard(m_lock);
            answer = m_answers[std::min(m_requests.size(), m_answers.size() - 1)];
            m_requests.push_back(request);
        }
        for (size_t self; (self = answer.find("{self}")) != answer.npos;)
            answer.replace(self, 6, Url(""));
        ScriptedServer::Say(socket, answer);
        return true;
    }

    std::mutex m_lock;
    std::vector<std::string> m_answers, m_requests;
    Ending m_ending;
    std::atomic<int> m_connections{0};
    ScriptedServer m_server;
};

class Http : public testing::Test {
protected:
    void SetUp() override
    {
        SetNumber(DL_OPTIONS_TIMEOUT, 1);
        SetNumber(DL_OPTIONS_MAX_REDIRECT, 5);
        SetNumber(DL_OPTIONS_AUTH_TIMES, 2);
        SetNumber(DL_OPTIONS_MAX_FILESIZE, 2 * 1024 * 1024);
        dl_set_option(DL_OPTIONS_USER_AGENT, "Vantoro");
    }
};

}

TEST_F(Http, Every_response_yields_the_matching_code_and_body)
{
    const auto closes = HttpScript::CLOSES, stays = HttpScript::STAYS;
    const struct {
        std::string response;
        HttpScript::Ending server;
        int code;
        std::string body;
    } cases[] = {
        {"HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello and more", stays, 0, "hello"},
        {"HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhel", closes, DL_ERR_READ, ""},
        {"HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhel", stays, DL_ERR_READ, ""},
        {"HTTP/1.1 200 OK\r\nContent-Length: 4294967300\r\n\r\nhello", closes, DL_ERR_READ, ""},
        {"HTTP/1.1 200 OK\r\n\r\nuntil the end", closes, 0, "until the end"},
        {"HTTP/1.1 200 OK\r\n\r\n", closes, 0, ""},
        {"HTTP/1.1 200 OK\r\nContent-Length: -5\r\n\r\nhello", closes, DL_ERR_INVALID_DATA, ""},
        {"HTTP/1.1 200 OK\r\nContent-Length: 99999999999999999999\r\n\r\nhello", closes, DL_ERR_INVALID_DATA, ""},
        {"HTTP/1.1 200 OK\r\nTransfer-Encoding: Chunked\r\n\r\n5;x=y\r\nhello\r\nA\r\n to chunks\r\n0\r\n\r\n", stays,
         0, "hello to chunks"},
        {"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n5\r\nhello\r\n", closes, DL_ERR_READ, ""},
        {"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n5\r\nhello!\r\n0\r\n\r\n", closes, DL_ERR_READ, ""},
        {"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n-5\r\nhello\r\n", closes, DL_ERR_READ, ""},
        {"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\nFFFFFFFFFFFFFFFFF\r\nhello", closes, DL_ERR_READ, ""},
        {"HTTP/1.1 100 Continue\r\n\r\nHTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\nok", stays, 0, "ok"},
        {"HTTP/1.1 204 No Content\r\n\r\n", stays, 0, ""},
        {"HTTP/1.1 404 Not Found\r\nContent-Length: 5\r\n\r\nsorry", stays, 404, ""},
        {"HTTP/1.1 401 Unauthorized\r\nContent-Length: 0\r\n\r\n", stays, 401, ""},
        {"SSH-2.0-OpenSSH_9.2p1\r\n", stays, DL_ERR_INVALID_DATA, ""},
        {"HTTP/1.1 " + std::string(1000, '2'), stays, DL_ERR_READ, ""},
        {"", closes, DL_ERR_READ, ""},
        {"", stays, DL_ERR_READ, ""},
    };
    for (const auto& each : cases) {
        HttpScript server({each.response}, each.server);
        const Outcome outcome = Get(server.Url());
        EXPECT_EQ(outcome.code, each.code) << each.response;
        EXPECT_EQ(each.code ? "" : outcome.body, each.body) << each.response;
    }
}

TEST_F(Http, A_read_continues_across_chunks)
{
    HttpScript server({"HTTP/1.1 200 OK\r\nTransfer-Encoding: chunked\r\n\r\n5\r\nabcde\r\n3\r\nfgh\r\n0\r\n\r\n"},
                      HttpScript::STAYS);
    EXPECT_THAT(Get(server.Url(), 4).reads, ElementsAre(4, 4, 0));
}

TEST_F(Http, A_response_with_endless_headers_is_aborted)
{
    const struct {
        std::string start, repeated;
    } cases[] = {
        {"HTTP/1.1 200 OK\r\n", "X: y\r\n"},
        {"HTTP/1.1 200 OK\r\n", "endless"},
        {"", "HTTP/1.1 100 Continue\r\n\r\n"},
    };
    for (const auto& each : cases) {
        std::string flood;
        while (flood.size() < 1 << 20)
            flood += each.repeated;
        ScriptedServer server([&](int socket) {
            ScriptedServer::Say(socket, each.start);
            ScriptedServer::Say(socket, flood);
            ScriptedServer::WaitForClose(socket);
        });
        EXPECT_EQ(Get(server.Url()).code, DL_ERR_READ) << each.repeated;
    }
}

TEST_F(Http, The_request_contains_host_user_agent_and_content_length)
{
    HttpScript server({"HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"});
    const std::string url = server.Url("/a b?c=\r\nd");
    dl_set_option(DL_OPTIONS_USER_AGENT, "Van\r\ntoro");
    Fetch({DL_HTTP_PUT, url.c_str(), nullptr, nullptr, nullptr, "X-Own: 1\r\n", "<xml/>"});
    const std::string host = url.substr(7, url.find('/', 7) - 7);
    EXPECT_THAT(server.Requests(), ElementsAre("PUT /a%20b?c=%0D%0Ad HTTP/1.1\r\nHost: " + host +
                                               "\r\nUser-Agent: Van  toro\r\nAccept: */*\r\nConnection: Keep-Alive\r\n"
                                               "Content-Length: 6\r\nX-Own: 1\r\n\r\n<xml/>"));
    Fetch({DL_HTTP_PUT, url.c_str(), nullptr, nullptr, nullptr, "Content-Length: 6\r\n", "<xml/>"});
    EXPECT_THAT(server.Requests()[1], EndsWith("Keep-Alive\r\nContent-Length: 6\r\n\r\n<xml/>"));
}

TEST_F(Http, Redirects_keep_the_method_except_for_303)
{
    const struct {
        int status;
        std::string method, body;
    } cases[] = {
        {301, "POST", "body"}, {302, "POST", "body"}, {303, "GET", ""}, {307, "POST", "body"}, {308, "POST", "body"}};
    for (const auto& each : cases) {
        HttpScript target({"HTTP/1.1 200 OK\r\nContent-Length: 4\r\n\r\ndone"}, HttpScript::STAYS);
        const std::string there = target.Url("/new place");
        HttpScript server({"HTTP/1.1 " + std::to_string(each.status) +
                           " Moved\r\nContent-Location: /wrong\r\nLocation: " + there +
                           "\r\nContent-Length: 1000\r\n\r\n"});
        const std::string url = server.Url();
        const Outcome outcome = Fetch({DL_HTTP_POST, url.c_str(), nullptr, nullptr, nullptr,
                                       "Content-Type: text/plain\r\n", "body"});
        EXPECT_EQ(outcome.body, "done");
        EXPECT_EQ(outcome.redirectedTo, there);
        ASSERT_EQ(target.Requests().size(), 1u);
        const std::string request = target.Requests()[0];
        EXPECT_THAT(request, StartsWith(each.method + " /new%20place HTTP/1.1\r\n"));
        EXPECT_EQ(request.substr(request.find("\r\n\r\n") + 4), each.body);
        EXPECT_EQ(request.find("Content-") != request.npos, !each.body.empty()) << request;
    }
}

TEST_F(Http, Redirects_fail_beyond_the_limit_or_without_a_valid_target)
{
    const struct {
        uint32_t limit;
        std::string location;
        int code;
        size_t requests;
    } cases[] = {
        {0, "Location: {self}/\r\n", DL_ERR_REDIRECT, 1},
        {3, "Location: {self}/\r\n", DL_ERR_REDIRECT, 4},
        {5, "X-Location: {self}/\r\n", DL_ERR_REDIRECT, 1},
        {5, "Location: ftp://host/file\r\n", DL_ERR_REDIRECT_URL, 1},
    };
    for (const auto& each : cases) {
        SetNumber(DL_OPTIONS_MAX_REDIRECT, each.limit);
        HttpScript server({"HTTP/1.1 302 Found\r\n" + each.location + "Content-Length: 0\r\n\r\n"});
        EXPECT_EQ(Get(server.Url()).code, each.code) << each.location;
        EXPECT_EQ(server.Requests().size(), each.requests) << each.location;
    }
}

TEST_F(Http, A_relative_redirect_is_resolved_against_the_request_URL)
{
    const struct {
        std::string location, path;
    } cases[] = {
        {"new", "/dir/new"}, {"../new?a=../b", "/new?a=../b"}, {"?q=1", "/dir/page?q=1"}, {"/a/./b/../c/..", "/a/"},
        {"../../../x#top", "/x"}, {"{self}/whole", "/whole"},
    };
    for (const auto& each : cases) {
        HttpScript server({"HTTP/1.1 302 Found\r\nLocation: " + each.location + "\r\nContent-Length: 0\r\n\r\n",
                           "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"});
        EXPECT_EQ(Get(server.Url("/dir/page?old=/1")).code, 0);
        EXPECT_THAT(server.Requests().back(), StartsWith("GET " + each.path + " HTTP")) << each.location;
    }
}

TEST_F(Http, A_download_that_is_too_slow_is_aborted)
{
    ScriptedServer server([](int socket) {
        ScriptedServer::Say(socket, "HTTP/1.1 200 OK\r\nContent-Length: 200\r\n\r\n");
        while (send(socket, "x", 1, MSG_NOSIGNAL) == 1)
            usleep(50000);
    });
    EXPECT_EQ(Get(server.Url()).code, DL_ERR_READ);
}

TEST_F(Http, A_request_can_be_sent_through_another_server)
{
    const std::string chunked = "\r\nTransfer-Encoding: chunked\r\n\r\n4\r\ndone\r\n0\r\n\r\n";
    HttpScript between({"HTTP/1.1 302 Found\r\nLocation: http://elsewhere/b" + chunked, "HTTP/1.1 200 OK" + chunked},
                       HttpScript::STAYS);
    const std::string url = between.Url();
    const Outcome outcome = Fetch({DL_HTTP_GET, "http://target:81/a", nullptr, nullptr, url.c_str(), nullptr, nullptr});
    EXPECT_EQ(outcome.body, "done");
    EXPECT_THAT(between.Requests(), ElementsAre(StartsWith("GET /a HTTP/1.1\r\nHost: target:81\r\n"),
                                                StartsWith("GET /b HTTP/1.1\r\nHost: elsewhere\r\n")));
    EXPECT_EQ(between.Connections(), 1);
}

static const std::string kBasic =
    "HTTP/1.1 401 Unauthorized\r\nWWW-Authenticate: Basic realm=\"x\"\r\nContent-Length: 0\r\n\r\n";

TEST_F(Http, The_number_of_login_attempts_is_limited)
{
    SetNumber(DL_OPTIONS_AUTH_TIMES, 1);
    HttpScript server({kBasic}, HttpScript::STAYS);
    const Outcome outcome = Get(server.Url());
    EXPECT_EQ(outcome.code, DL_ERR_AUTH);
    EXPECT_EQ(outcome.message, "Auth Error");
    EXPECT_THAT(server.Requests(), ElementsAre(Not(HasSubstr("Authorization")),
                                               HasSubstr("\r\nAuthorization: Basic YW5uOnNlY3JldA==\r\n")));
}

TEST_F(Http, Answers_the_strongest_supported_challenge)
{
    const struct {
        std::string algorithm, answer;
    } cases[] = {{"MD5", "Digest"}, {"SHA-256", "Basic"}};
    for (const auto& each : cases) {
        HttpScript server({"HTTP/1.1 401 Unauthorized\r\nWWW-Authenticate: Negotiate\r\nWWW-Authenticate: Basic "
                           "realm=\"x\"\r\nWWW-Authenticate: Digest nonce=\"n\", algorithm=" +
                               each.algorithm + "\r\nContent-Length: 0\r\n\r\n",
                           "HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"});
        EXPECT_EQ(Get(server.Url()).code, 0);
        EXPECT_THAT(server.Requests().back(), HasSubstr("\r\nAuthorization: " + each.answer + " "));
    }
}

TEST_F(Http, The_login_is_not_sent_to_another_server_after_a_redirect)
{
    HttpScript target({kBasic});                // asks for a login of its own
    HttpScript server({kBasic, "HTTP/1.1 302 Found\r\nLocation: {self}/next\r\n\r\n",
                       "HTTP/1.1 302 Found\r\nLocation: " + target.Url() + "\r\n\r\n"});
    EXPECT_EQ(Get(server.Url()).code, DL_ERR_AUTH);
    EXPECT_THAT(server.Requests(),
                ElementsAre(Not(HasSubstr("Authorization")), HasSubstr("Authorization"), HasSubstr("Authorization")));
    EXPECT_THAT(target.Requests(), ElementsAre(Not(HasSubstr("Authorization"))));
}

TEST_F(Http, A_POST_request_tries_several_logins_in_turn)
{
    HttpScript server({kBasic, kBasic, "HTTP/1.1 200 OK\r\nX-Which: Second\r\nContent-Length: 0\r\n\r\n"});
    const std::string url = server.Url();
    dl_url_info info{DL_HTTP_POST, url.c_str(), nullptr, nullptr, nullptr, nullptr, "body"};
    dl_auth_pair pairs[] = {{"a", "1"}, {"b", "2"}};
    dl_http_handle* handle = nullptr;
    dl_error_info error{};
    char redirected[DL_URL_BUFFER_SIZE];
    ASSERT_EQ(dl_http_post_multi_auth(&handle, &info, pairs, 2, redirected, &error), 0);
    EXPECT_STREQ(dl_http_find_header_by_name(handle, "WHICH"), "x-which: Second");
    EXPECT_EQ(dl_http_find_header_by_name(handle, "whose"), nullptr);
    dl_http_close(handle);
    EXPECT_THAT(server.Requests(),
                ElementsAre(Not(HasSubstr("Authorization")), HasSubstr("Basic YTox\r\n"), HasSubstr("Basic Yjoy\r\n")));
    EXPECT_EQ(dl_http_post_multi_auth(&handle, &info, pairs, 0, redirected, &error), -1);
    EXPECT_EQ(error.code, DL_ERR_PARAMETER);
    EXPECT_EQ(handle, nullptr);
}

TEST_F(Http, A_file_is_uploaded_as_multipart_form_data)
{
    const std::string content("a\0b\r\n", 5);
    WriteText("/tmp/log.bin", content);
    HttpScript server({"HTTP/1.1 200 OK\r\nContent-Length: 0\r\n\r\n"});
    const std::string url = server.Url();
    dl_http_handle* handle = nullptr;
    dl_error_info error{};
    char redirected[DL_URL_BUFFER_SIZE];
    const auto post = [&](const char* headers, const char* body, const char* file) {
        dl_url_info info{DL_HTTP_POST, url.c_str(), nullptr, nullptr, nullptr, headers, body};
        const int result = dl_http_post_file(&handle, &info, file, redirected, &error);
        dl_http_close(handle);
        return result == 0 ? 0 : error.code;
    };
    const char* headers = "Content-Type: multipart/form-data; boundary=xyz\r\n";
    EXPECT_EQ(post("Content-Type: text/plain\r\n", nullptr, "/tmp/log.bin"), DL_ERR_PARAMETER);
    EXPECT_EQ(post(nullptr, nullptr, "/tmp/log.bin"), DL_ERR_PARAMETER);
    EXPECT_EQ(post(headers, "text", "/tmp/log.bin"), DL_ERR_PARAMETER);
    EXPECT_EQ(post(headers, nullptr, "/tmp/none"), DL_ERR_PARAMETER);
    EXPECT_TRUE(server.Requests().empty());

    EXPECT_EQ(post(headers, nullptr, "/tmp/log.bin"), 0);
    EXPECT_THAT(server.Requests(),
                ElementsAre(EndsWith(
                    "\r\n\r\n--xyz\r\nContent-Disposition: form-data; name=\"upload\"; filename=\"log.bin\"\r\n"
                    "Content-Type: application/octet-stream\r\nContent-Transfer-Encoding: binary\r\n\r\n" +
                    content + "\r\n--xyz--\r\n")));
}

TEST_F(Http, A_failed_download_keeps_the_old_file)
{
    signal(SIGXFSZ, SIG_IGN); // a file that grows too large is an error like a full disk
    const struct {
        std::string response, path;
        int code;
        std::string message;
        rlim_t room = 2000;
    } cases[] = {
        {"Content-Length: 1000\r\n\r\n" + std::string(1000, 'x'), "/tmp/file", 0, ""},
        {"Content-Length: 2000\r\n\r\n" + std::string(2000, 'x'), "/tmp/file", DL_ERR_READ, "exceed max size 1000"},
        {"Content-Length: 1000\r\n\r\n" + std::string(999, 'x'), "/tmp/file", DL_ERR_READ, "Read Error"},
        {"\r\n" + std::string(2 << 20, 'x'), "/tmp/file", DL_ERR_READ, "exceed max size 1000"},
        {"Content-Length: 5\r\n\r\nhello", "/tmp/file", DL_ERR_READ, "write file err", 4},
        {"Content-Length: 0\r\n\r\n", "/tmp/none/file", DL_ERR_PARAMETER, "Invalid Parameter"},
    };
    SetNumber(DL_OPTIONS_MAX_FILESIZE, 1000);
    SetNumber(DL_OPTIONS_TIMEOUT, 10);          // 2 MB take their time
    for (const auto& each : cases) {
        HttpScript server({"HTTP/1.1 200 OK\r\n" + each.response});
        const std::string url = server.Url();
        dl_url_info info{DL_HTTP_GET, url.c_str(), nullptr, nullptr, nullptr, nullptr, nullptr};
        dl_error_info error{};
        char redirected[DL_URL_BUFFER_SIZE];
        WriteText("/tmp/file", "old");
        const rlimit limit{each.room, RLIM_INFINITY}, none{RLIM_INFINITY, RLIM_INFINITY};
        setrlimit(RLIMIT_FSIZE, &limit);
        EXPECT_EQ(dl_http_recv_to_file(&info, each.path.c_str(), redirected, &error), each.code ? -1 : 0);
        setrlimit(RLIMIT_FSIZE, &none);
        EXPECT_EQ(error.code, each.code);
        EXPECT_EQ(std::string(error.message), each.message);
        EXPECT_EQ(ReadText("/tmp/file"), each.code ? "old" : std::string(1000, 'x'));
    }
    EXPECT_NE(system("ls /tmp/file.*"), 0); // nothing is left beside it
}

TEST_F(Http, A_download_without_a_file_name_takes_it_from_the_URL)
{
    HttpScript server({"HTTP/1.1 200 OK\r\nContent-Length: 5\r\n\r\nhello"});
    const std::string url = server.Url("/dir/phone.cfg");
    dl_url_info info{DL_HTTP_GET, url.c_str(), nullptr, nullptr, nullptr, nullptr, nullptr};
    dl_error_info error{};
    char redirected[DL_URL_BUFFER_SIZE];
    EXPECT_EQ(dl_http_recv_to_file(&info, nullptr, redirected, &error), 0);
    EXPECT_EQ(ReadText("phone.cfg"), "hello");
}
