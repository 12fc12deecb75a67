// A TCP connection, plain or with TLS. No wait for the peer exceeds the timeout, and a peer that stays too slow is
// dropped (CRateCheck). The caller logs failures of an open connection.
#pragma once
#include <openssl/types.h>
#include <sys/types.h>
#include <string>
#include <string_view>
#include <vector>
#include "PeerWait.h"
#include "TransferSettings.h"

class CConnection {
public:
    enum Failure { BROKEN = -1, TIMED_OUT = -2, TOO_LONG = -3 }; // errno tells more about the first

    CConnection() = default;
    CConnection(int socket, int timeoutSeconds); // takes ownership of a connected socket
    ~CConnection() { Close(); }
    CConnection(const CConnection&) = delete;
    CConnection& operator=(const CConnection&) = delete;

    int Open(const std::string& host, int port, const TransferSettings& settings); // 0 or a DL_RESULT
    int StartTls(const std::string& host, const TransferSettings& settings);       // 0 or a DL_RESULT
    void Close();
    bool IsOpen() const { return m_socket >= 0; }
    std::string PeerAddress() const; // numeric

    // Writes all of it: 0 or a Failure.
    int Write(std::string_view data);

    // Fills the buffer and returns its length, fewer bytes after a proper close by the peer, or a Failure.
    ssize_t Read(char* buffer, size_t length);

    // Takes the next line, without its CR LF, of at most `limit` characters: 0 or a Failure, also when the peer closes.
    int ReadLine(std::string& line, size_t limit);

private:
    enum { WANTS_READ = -11, WANTS_WRITE = -12 };

    template <class Attempt>
    ssize_t RetryUntilReady(Attempt attempt);
    ssize_t Receive(char* buffer, size_t length);
    ssize_t FillBuffer();
    size_t TakeBuffered(char* buffer, size_t length);
    ssize_t PlainResult(ssize_t result, int wanted) const;
    ssize_t TlsResult(int result);

    int m_socket = -1;
    int m_timeout = 1;
    CRateCheck m_rateCheck;
    SSL* m_session = nullptr;
    SSL_CTX* m_context = nullptr;
    bool m_sessionBroken = false;
    std::vector<char> m_buffer; // received and not yet taken: m_begin to m_end
    size_t m_begin = 0, m_end = 0;
};
