#include "LoadURL.h"
#include <chrono>
#include <cstring>
#include <strings.h>
#include <sys/socket.h>
#include <unistd.h>
#include "CommonAPI.h"
#include "NetworkFileActionDownloadHelper.h"
#include "fetch.h"
#include "trace.h"

namespace NS_TA {
namespace {

constexpr int kConnectTries = 5;
constexpr int kConnectSeconds = 5, kLineSeconds = 15, kBodySeconds = 5;
constexpr size_t kLongestLine = 4096;
constexpr long kLongestBody = 64 * 1024;        // the expected answer is a single word
constexpr int kMaxHeaders = 100;

struct Socket {
    Socket(const std::string& host, int port)
    {
        for (int i = 0; i < kConnectTries && fd == DL_ERR_CONNECT; ++i)
            fd = dl_connect(host.c_str(), port, 1, kConnectSeconds);
    }
    Socket(const Socket&) = delete;
    Socket& operator=(const Socket&) = delete;
    ~Socket()
    {
        if (fd >= 0)
            close(fd);
    }
    int fd = DL_ERR_CONNECT;
};

int Warn(const char* text)
{
    app_log(MODULE_TASKS, 4, "%s", text);
    return -1;
}

// A deadline by which something must be complete, however slowly it arrives.
class Deadline {
public:
    explicit Deadline(int seconds) : m_end(Clock::now() + std::chrono::seconds(seconds)) {}
    bool WaitFor(int socket) const
    {
        const auto left = std::chrono::ceil<std::chrono::seconds>(m_end - Clock::now()).count();
        return left > 0 && dl_select(socket, 1, static_cast<int>(left)) > 0;
    }

private:
    using Clock = std::chrono::steady_clock;
    const Clock::time_point m_end;
};

}

// Splits "http://host:port/file", whose scheme must be in lower case.
bool Load_URL::http_parse_url(const std::string& url)
{
    if (url.compare(0, 7, "http://") != 0) {
        Warn("Invalid url - must start with 'http://'\n");
        return false;
    }
    const UrlParts parts = ParserURLPath(dl_encode_url(url.c_str()), 80);
    if (parts.port < 1 || parts.port > 65535) {
        Warn("Invalid port in url\n");
        return false;
    }
    m_host = parts.host;
    m_port = parts.port;
    m_file = parts.path;
    app_log(MODULE_TASKS, 6, "Ask %s\n", CommonAPI_PublicUrl(url).c_str());
    return true;
}

int Load_URL::http_query(int socket) const
{
    const std::string header = "GET /" + m_file + " HTTP/1.0\r\nUser-Agent: \r\nHost: " + m_host +
                               "\r\nAccept: */*\r\nConnection: Keep-Alive\r\n\r\n";
    if (send(socket, header.data(), header.size(), MSG_NOSIGNAL) != static_cast<ssize_t>(header.size()))
        return Warn("Write error on socket while writing header\n");
    std::string line;
    if (!http_read_line(socket, line))
        return Warn("Read error on socket while reading result\n");
    int status = 0;
    if (sscanf(line.c_str(), "HTTP/1.%*d %03d", &status) != 1)
        return Warn("Invalid answer from data server\n");
    return status;
}

bool Load_URL::http_read_line(int socket, std::string& line)
{
    const Deadline deadline(kLineSeconds);
    line.clear();
    for (char c; line.size() < kLongestLine && deadline.WaitFor(socket) && recv(socket, &c, 1, 0) == 1;) {
        if (c == '\n')
            return true;
        if (c != '\r')
            line += c;
    }
    return false;
}

bool Load_URL::http_read_buffer(int socket, std::string& body, size_t length)
{
    const Deadline deadline(kBodySeconds);
    body.resize(length);
    for (size_t done = 0; done < length;) {
        m_timedOut = !deadline.WaitFor(socket);
        const ssize_t size = m_timedOut ? 0 : recv(socket, &body[done], length - done, 0);
        if (size <= 0)
            return false;
        done += size;
    }
    return true;
}

int Load_URL::http_get(std::string& body)
{
    const Socket socket(m_host, m_port);
    if (socket.fd < 0)
        return Warn(socket.fd == DL_ERR_HOST ? "No such host\n" : "Can't connect to host\n");
    const int status = http_query(socket.fd);
    if (status != 200) {
        app_log(MODULE_TASKS, 4, "Return Not 200OK, ret = %d\n", status);
        return status;
    }
    long length = 0;
    std::string line;
    for (int i = 0; i < kMaxHeaders; ++i) {
        if (!http_read_line(socket.fd, line))
            return Warn("Read error on socket while reading result\n");
        if (line.empty())
            break;
        if (strncasecmp(line.c_str(), "content-length:", 15) == 0)
            length = strtol(line.c_str() + 15, nullptr, 10);
    }
    if (!line.empty() || length <= 0 || length > kLongestBody)
        return Warn("No/Bad length in header\n");
    return http_read_buffer(socket.fd, body, length) ? status : Warn("Read error while reading data\n");
}

int Load_URL::http_receive(const std::string& url)
{
    std::string body;
    m_timedOut = false;
    if (!http_parse_url(url) || http_get(body) != 200)
        return m_timedOut ? ANSWER_TIMEOUT : ANSWER_FAILED;
    if (body.compare(0, 3, "\xEF\xBB\xBF") == 0)
        body.erase(0, 3);
    return body == "OK" ? ANSWER_OK : body == "NOK" ? ANSWER_NOK : ANSWER_OTHER;
}

}
