/*
 * Asks a URL with a plain HTTP GET and sorts the short answer into OK, NOK, another answer, a
 * failure or a timeout. http_receive is the way in: it parses the URL into host, port and file,
 * which Connect and http_query then read from the members. http_get takes one socket through
 * connect, query, header lines and body, in that order, because each step reads on from where the
 * last one stopped. Only the body step sets m_bTimedOut, so a server that is silent earlier counts
 * as a failure.
 */
#include "LoadURL.h"
#include <algorithm>
#include <cerrno>
#include <chrono>
#include <cstring>
#include <fcntl.h>
#include <memory>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include "etlSocket.h"
#include "trace.h"

namespace NS_TA {
namespace {

constexpr int kLogModule = 58;
constexpr int kConnectTries = 5, kConnectMs = 5000;
constexpr int kLineMs = 15000, kBodyMs = 5000;
constexpr size_t kLongestLine = 4096, kLongestBody = 64 * 1024;        // the answer is a word
constexpr int kMostHeaders = 100;

using Clock = std::chrono::steady_clock;

struct Socket {
    explicit Socket(int fd) : fd(fd) {}
    Socket(const Socket&) = delete;
    Socket& operator=(const Socket&) = delete;
    ~Socket()
    {
        if (fd >= 0)
            close(fd);
    }
    const int fd;
};

// Gives -1, which the int functions return as it is. The bool functions add ", false", because -1
// would convert to true.
int Warn(const char* text) { return app_log(kLogModule, 4, "%s", text), -1; }

// A deadline that has passed gives 0, so poll returns at once. A negative value would make it wait
// without limit.
int LeftMs(Clock::time_point until)
{
    return static_cast<int>(std::max<long long>(
        0, std::chrono::duration_cast<std::chrono::milliseconds>(until - Clock::now()).count()));
}

// Bytes received, 0 at the end, -1 when none came in time.
ssize_t Receive(int socket, char* buffer, size_t size, Clock::time_point until)
{
    pollfd state{socket, POLLIN, 0};
    return poll(&state, 1, LeftMs(until)) > 0 ? recv(socket, buffer, size, 0) : -1;
}

}

// "http://host:port/file", in small letters.
bool Load_URL::http_parse_url(const std::string& url)
{
    constexpr char kScheme[] = "http://";
    if (url.compare(0, strlen(kScheme), kScheme) != 0)
        return Warn("Invalid url - must start with 'http://'\n"), false;
    const std::string rest = url.substr(strlen(kScheme));
    // Both positions fall back to the end of the host part. "host:8080/a:b" has slash 9 and colon
    // 4; a colon behind the slash belongs to the file, so "host/a:b" keeps port 80.
    const size_t slash = std::min(rest.find('/'), rest.size()), colon = std::min(rest.find(':'), slash);
    m_sHost = rest.substr(0, colon);
    m_sFile = slash < rest.size() ? rest.substr(slash + 1) : "";
    m_iPort = 80;
    if (colon < slash) {
        char* end = nullptr;
        const long port = strtol(rest.c_str() + colon + 1, &end, 10);
        // The number must reach right up to the slash, so "80x" is refused. An empty port reads as
        // 0 and fails the range check.
        if (end != rest.c_str() + slash || port < 1 || port > 65535)
            return Warn("Invalid port in url\n"), false;
        m_iPort = static_cast<int>(port);
    }
    app_log(kLogModule, 6, "host=(%s), port=%d, filename=(%s)\n\n", m_sHost.c_str(), m_iPort, m_sFile.c_str());
    return true;
}

static bool sockAsyncConnect(int fd, const addrinfo& address)
{
    // On a repeated call for the same socket, EISCONN means that the earlier attempt has succeeded
    // and EALREADY that it is still under way, so a retry goes on waiting for it.
    if (connect(fd, address.ai_addr, address.ai_addrlen) == 0 || errno == EISCONN)
        return true;
    if ((errno != EINPROGRESS && errno != EALREADY) || chFD_SET(fd).writeSelect(kConnectMs) <= 0)
        return false;
    // A socket also becomes writable when connecting has failed; SO_ERROR tells the two apart.
    int error = 0;
    socklen_t size = sizeof error;
    return getsockopt(fd, SOL_SOCKET, SO_ERROR, &error, &size) == 0 && error == 0;
}

// The caller owns the returned descriptor; http_get closes it through Socket.
int Load_URL::Connect() const
{
    addrinfo hints{}, *found = nullptr;
    hints.ai_socktype = SOCK_STREAM;
    if (getaddrinfo(m_sHost.c_str(), std::to_string(m_iPort).c_str(), &hints, &found) != 0)
        return Warn("No such host\n");
    const std::unique_ptr<addrinfo, decltype(&freeaddrinfo)> addresses(found, freeaddrinfo);
    const int fd = socket(found->ai_family, SOCK_STREAM | SOCK_CLOEXEC | SOCK_NONBLOCK, 0);
    if (fd < 0)
        return Warn("Can't create socket\n");
    for (int i = 0; i < kConnectTries; ++i)
        if (sockAsyncConnect(fd, *found)) {
            // Back to blocking mode, since http_query sends its header in one call and takes a
            // short count for an error.
            fcntl(fd, F_SETFL, fcntl(fd, F_GETFL) & ~O_NONBLOCK);
            return fd;
        }
    close(fd);
    return Warn("Can't connect to host\n");
}

int Load_URL::http_query(int socket) const
{
    const std::string header = "GET /" + m_sFile.substr(0, 256) + " HTTP/1.0\r\nUser-Agent: \r\nHost: " + m_sHost +
                               "\r\nAccept: */*\r\nConnection: Keep-Alive\r\n\r\n";
    app_log(kLogModule, 6, "query header:\n%s \n\n", header.c_str());
    // Without MSG_NOSIGNAL, a connection closed by the server would raise SIGPIPE, which ends the
    // process by default.
    if (send(socket, header.data(), header.size(), MSG_NOSIGNAL) != static_cast<ssize_t>(header.size()))
        return Warn("Write error on socket while writing header\n");
    std::string line;
    if (!http_read_line(socket, line))
        return Warn("Read error on socket while reading result\n");
    int status = 0;
    // The minor version is skipped and not counted, so "HTTP/1.1 404 Not Found" gives one match
    // and status 404.
    if (sscanf(line.c_str(), "HTTP/1.%*d %03d", &status) != 1)
        return Warn("Invalid answer from data server\n");
    return status;
}

// Takes single bytes, so that nothing behind the line break is lost to the next read, which may be
// for the body. A closed connection, a timeout or a line of 4096 characters gives false.
bool Load_URL::http_read_line(int socket, std::string& line)
{
    // One deadline serves the whole line: each byte gets the time that is left, not a fresh 15
    // seconds.
    const auto until = Clock::now() + std::chrono::milliseconds(kLineMs);
    line.clear();
    for (char c; Receive(socket, &c, 1, until) == 1 && line.size() < kLongestLine;) {
        if (c == '\n')
            return true;
        if (c != '\r')
            line += c;
    }
    return false;
}

bool Load_URL::http_read_buffer(int socket, std::string& body, size_t length)
{
    const auto until = Clock::now() + std::chrono::milliseconds(kBodyMs);
    body.resize(length);
    for (size_t done = 0; done < length;) {
        const ssize_t size = Receive(socket, &body[done], length - done, until);
        // Negative means that nothing came in time or that receiving failed; 0 means that the
        // server closed early, which is no timeout.
        m_bTimedOut = size < 0;
        if (size <= 0)
            return false;
        done += size;
    }
    return true;
}

int Load_URL::http_get(std::string& body)
{
    const Socket socket(Connect());
    if (socket.fd < 0)
        return -1;
    const int status = http_query(socket.fd);
    if (status != 200) {
        app_log(kLogModule, 4, "Return Not 200OK, ret = %d\n", status);
        return status;
    }
    long length = 0;
    std::string line;
    for (int i = 0; i < kMostHeaders; ++i) {
        if (!http_read_line(socket.fd, line))
            return Warn("Read error on socket while reading result\n");
        if (line.empty())
            break;
        if (strncasecmp(line.c_str(), "content-length:", 15) == 0)
            length = strtol(line.c_str() + 15, nullptr, 10);
    }
    // A line that is not empty here means that 100 headers went by without the blank line that
    // ends them. The length is checked before http_read_buffer sizes the body by it.
    if (!line.empty() || length <= 0 || length > static_cast<long>(kLongestBody))
        return Warn("No/Bad length in header\n");
    return http_read_buffer(socket.fd, body, length) ? status : Warn("Read error while reading data\n");
}

int Load_URL::http_receive(const std::string& url)
{
    std::string body;
    // Cleared here because a call that fails before the body would otherwise report the timeout of
    // the call before.
    m_bTimedOut = false;
    if (!http_parse_url(url) || http_get(body) != 200)
        return m_bTimedOut ? ANSWER_TIMEOUT : ANSWER_FAILED;
    // A UTF-8 byte order mark would spoil the comparisons below, which are exact: "OK" with a line
    // break after it is ANSWER_OTHER.
    if (body.compare(0, 3, "\xEF\xBB\xBF") == 0)
        body.erase(0, 3);
    return body == "OK" ? ANSWER_OK : body == "NOK" ? ANSWER_NOK : ANSWER_OTHER;
}

}
