#include "Connection.h"
#include <fcntl.h>
#include <netdb.h>
#include <openssl/err.h>
#include <openssl/ssl.h>
#include <sys/socket.h>
#include <unistd.h>
#include <algorithm>
#include <cerrno>
#include <cstring>
#include "Tls/Tls.h"

static const size_t kBufferSize = 16 * 1024;
static const size_t kLongestTlsWrite = 1024 * 1024;

CConnection::CConnection(int socket, int timeoutSeconds)
    : m_socket(socket), m_timeout(timeoutSeconds), m_rateCheck(timeoutSeconds)
{
}

int CConnection::Open(const std::string& host, int port, const TransferSettings& settings)
{
    Close();
    m_timeout = int(settings.timeout);
    m_rateCheck = CRateCheck(m_timeout);
    const int result = dl_connect(host.c_str(), port, int(settings.useIPv6), m_timeout);
    if (result < 0)
        return result;
    m_socket = result;
    return 0;
}

int CConnection::StartTls(const std::string& host, const TransferSettings& settings)
{
    const int result = dl_do_SSL_connect(m_socket, settings.serverFileInUse.c_str(), settings.trustPathInUse.c_str(),
                                         int(settings.tlsMethod), int(settings.checkTrust), int(settings.checkName),
                                         host.c_str(), &m_session, &m_context);
    if (result < 0)
        return result;
    fcntl(m_socket, F_SETFL, fcntl(m_socket, F_GETFL) | O_NONBLOCK);
    return 0;
}

void CConnection::Close()
{
    if (m_session) {
        ERR_clear_error();
        if (!m_sessionBroken)
            SSL_shutdown(m_session);
        SSL_free(m_session);
        SSL_CTX_free(m_context);
        m_session = nullptr;
        m_context = nullptr;
        m_sessionBroken = false;
    }
    if (m_socket >= 0)
        close(m_socket);
    m_socket = -1;
    m_begin = m_end = 0;
}

std::string CConnection::PeerAddress() const
{
    sockaddr_storage peer{};
    socklen_t size = sizeof peer;
    char text[NI_MAXHOST] = "";
    if (getpeername(m_socket, reinterpret_cast<sockaddr*>(&peer), &size) == 0)
        getnameinfo(reinterpret_cast<sockaddr*>(&peer), size, text, sizeof text, nullptr, 0, NI_NUMERICHOST);
    return text;
}

// Tries without waiting; while the connection is not ready, waits for it and tries again.
template <class Attempt>
ssize_t CConnection::RetryUntilReady(Attempt attempt)
{
    for (;;) {
        const ssize_t result = attempt();
        if (result != WANTS_READ && result != WANTS_WRITE) {
            m_rateCheck.Count(size_t(std::max<ssize_t>(result, 0)));
            return result;
        }
        const auto start = PeerClock::now();
        const int ready = dl_select(m_socket, result == WANTS_READ ? 1 : 2, m_timeout);
        if (ready < 0)
            return BROKEN;
        if (ready == 0 || m_rateCheck.IsTooSlow(PeerClock::now() - start))
            return TIMED_OUT;
    }
}

ssize_t CConnection::PlainResult(ssize_t result, int wanted) const
{
    if (result >= 0)
        return result;
    return errno == EAGAIN || errno == EINTR ? wanted : BROKEN;
}

// If the peer closes without a TLS closing alert, the connection counts as broken: the data may be truncated.
ssize_t CConnection::TlsResult(int result)
{
    if (result > 0)
        return result;
    switch (SSL_get_error(m_session, result)) {
        case SSL_ERROR_ZERO_RETURN:
            return 0;
        case SSL_ERROR_WANT_READ:
            return WANTS_READ;
        case SSL_ERROR_WANT_WRITE:
            return WANTS_WRITE;
    }
    m_sessionBroken = true;
    return BROKEN;
}

ssize_t CConnection::Receive(char* buffer, size_t length)
{
    return RetryUntilReady([&]() -> ssize_t {
        if (!m_session)
            return PlainResult(recv(m_socket, buffer, length, MSG_DONTWAIT), WANTS_READ);
        ERR_clear_error();
        return TlsResult(SSL_read(m_session, buffer, int(std::min<size_t>(length, INT32_MAX))));
    });
}

int CConnection::Write(std::string_view data)
{
    m_rateCheck.Restart();  // the peer may need time for a new request
    while (!data.empty()) {
        const ssize_t sent = RetryUntilReady([&]() -> ssize_t {
            if (!m_session)
                return PlainResult(send(m_socket, data.data(), data.size(), MSG_DONTWAIT | MSG_NOSIGNAL), WANTS_WRITE);
            ERR_clear_error();
            return TlsResult(SSL_write(m_session, data.data(), int(std::min(data.size(), kLongestTlsWrite))));
        });
        if (sent <= 0)
            return sent == 0 ? BROKEN : int(sent);
        data.remove_prefix(size_t(sent));
    }
    return 0;
}

ssize_t CConnection::FillBuffer()
{
    m_buffer.resize(kBufferSize);
    const ssize_t got = Receive(m_buffer.data(), m_buffer.size());
    m_begin = 0;
    m_end = size_t(std::max<ssize_t>(got, 0));
    return got;
}

size_t CConnection::TakeBuffered(char* buffer, size_t length)
{
    const size_t taken = std::min(length, m_end - m_begin);
    std::copy_n(m_buffer.data() + m_begin, taken, buffer);
    m_begin += taken;
    return taken;
}

ssize_t CConnection::Read(char* buffer, size_t length)
{
    size_t filled = TakeBuffered(buffer, length);
    while (filled < length) {
        const bool direct = length - filled >= kBufferSize;
        const ssize_t got = direct ? Receive(buffer + filled, length - filled) : FillBuffer();
        if (got < 0)
            return got;
        if (got == 0)
            break;
        filled += direct ? size_t(got) : TakeBuffered(buffer + filled, length - filled);
    }
    return ssize_t(filled);
}

int CConnection::ReadLine(std::string& line, size_t limit)
{
    line.clear();
    // The timeout is for the whole line. Otherwise a byte now and then would keep the caller waiting for ever.
    const auto end = PeerClock::now() + std::chrono::seconds(m_timeout);
    for (;;) {
        if (m_begin == m_end) {
            if (PeerClock::now() > end)
                return TIMED_OUT;
            const ssize_t got = FillBuffer();
            if (got <= 0)
                return got == 0 ? BROKEN : int(got);
        }
        const char* begin = m_buffer.data() + m_begin;
        const auto* feed = static_cast<const char*>(memchr(begin, '\n', m_end - m_begin));
        const size_t taken = feed ? size_t(feed + 1 - begin) : m_end - m_begin;
        line.append(begin, taken);
        m_begin += taken;
        const bool complete = line.size() >= 2 && line.compare(line.size() - 2, 2, "\r\n") == 0;
        if (complete)
            line.resize(line.size() - 2);
        if (complete && line.size() <= limit)
            return 0;
        if (complete || line.size() > limit + 1)
            return TOO_LONG;
    }
}
