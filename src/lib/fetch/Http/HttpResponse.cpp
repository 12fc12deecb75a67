#include "HttpResponse.h"
#include <strings.h>
#include <algorithm>
#include <cerrno>
#include <charconv>
#include <cstring>
#include "TransferResult.h"

static const size_t kLongestLine = 124; // of a status or chunk size
static const size_t kLongestHead = 64 * 1024;
static const size_t kLongestSkip = 64 * 1024;

static void LogFailure(ssize_t failure)
{
    const char* format = failure == CConnection::TIMED_OUT ? "Select error! errno %d\n" : "read error, errno %d\n";
    libd_log(LIBD_HTTP, LIBD_ERROR, format, errno);
}

// 0, or DL_ERR_READ once the reason is logged.
static int ReadLine(CConnection& connection, std::string& line, size_t limit)
{
    const int result = connection.ReadLine(line, limit);
    if (result == 0)
        return DL_OK;
    if (result == CConnection::TOO_LONG)
        libd_log(LIBD_HTTP, LIBD_ERROR, "Buffer not enough! buffer len %zu\n", limit);
    else
        LogFailure(result);
    return DL_ERR_READ;
}

// A number that ends with the text, a blank or a ";". Refuses signs and numbers that are too large.
static bool ParseSize(const std::string& text, int base, uint64_t& size)
{
    const char* end = text.data() + text.size();
    const auto [rest, problem] = std::from_chars(text.data(), end, size, base);
    return problem == std::errc() && (rest == end || strchr(" \t;", *rest));
}

int CHttpResponse::ReadHead(CConnection& connection)
{
    libd_log(LIBD_HTTP, LIBD_NOTICE, "process response\n");
    m_headSize = 0;
    int status;
    do {
        m_lines.clear();
        status = ReadStatus(connection);
        const int code = status < 0 ? status : ReadLines(connection);
        if (code < 0)
            return code;
    } while (status < 200); // an interim response: the real one follows
    const int code = SetFraming(status);
    libd_log(LIBD_HTTP, LIBD_NOTICE, "response process finish!\n");
    return code < 0 ? code : status;
}

// Reads a line of the head, whose total size is limited.
int CHttpResponse::ReadHeadLine(CConnection& connection, std::string& line, size_t limit)
{
    const int code = ReadLine(connection, line, std::min(limit, kLongestHead - m_headSize));
    m_headSize = std::min(m_headSize + line.size() + 2, kLongestHead);
    return code;
}

int CHttpResponse::ReadStatus(CConnection& connection)
{
    std::string line;
    if (const int code = ReadHeadLine(connection, line, kLongestLine))
        return code;
    int status = 0;
    if (sscanf(line.c_str(), "HTTP/1.%*d %3d", &status) != 1 || status < 100)
        return DL_ERR_INVALID_DATA;
    libd_log(LIBD_HTTP, LIBD_NOTICE, "response code: %d\n", status);
    return status;
}

int CHttpResponse::ReadLines(CConnection& connection)
{
    std::string line;
    for (;;) {
        if (const int code = ReadHeadLine(connection, line, kLongestHead))
            return code;
        if (line.empty())
            return DL_OK;
        str2lower(line.data(), int(line.size()), ':');
        m_lines.push_back(line);
    }
}

int CHttpResponse::SetFraming(int status)
{
    m_framing = BY_LENGTH;
    m_left = 0;
    m_insideChunks = m_lastChunk = false;
    if (status == 204 || status == 304)
        return DL_OK;
    const char* coding = Find("transfer-encoding");
    if (coding && strcasestr(coding, "chunked")) {
        libd_log(LIBD_HTTP, LIBD_INFO, "Chunked Encoding\n");
        m_framing = CHUNKED;
        return DL_OK;
    }
    const char* length = Find("content-length");
    if (!length) {
        m_framing = UNTIL_CLOSE;
        m_left = UINT64_MAX;
        return DL_OK;
    }
    libd_log(LIBD_HTTP, LIBD_INFO, "Content-Length: %s\n", length);
    return ParseSize(length, 10, m_left) ? DL_OK : DL_ERR_INVALID_DATA;
}

const char* CHttpResponse::Find(const std::string& name, int index) const
{
    for (const std::string& line : m_lines) {
        if (line.compare(0, name.size() + 1, name + ":") == 0 && index-- == 0)
            return line.c_str() + std::min(line.find_first_not_of(" \t", name.size() + 1), line.size());
    }
    return nullptr;
}

const char* CHttpResponse::FindLine(const std::string& text) const
{
    for (const std::string& line : m_lines) {
        if (line.find(text) != line.npos)
            return line.c_str();
    }
    return nullptr;
}

// Reads the size line of the next chunk and, for the last one, the line after it.
bool CHttpResponse::NextChunk(CConnection& connection)
{
    std::string line;
    if (m_insideChunks && ReadLine(connection, line, 0) != DL_OK)
        return Refuse(LIBD_HTTP, false, "read chunked error\n");
    if (ReadLine(connection, line, kLongestLine) != DL_OK || !ParseSize(line, 16, m_left))
        return Refuse(LIBD_HTTP, false, "read chunked len error\n");
    m_insideChunks = true;
    if (m_left > 0)
        return true;
    m_lastChunk = true;
    return ReadLine(connection, line, kLongestHead) == DL_OK || Refuse(LIBD_HTTP, false, "read last EOL error\n");
}

ssize_t CHttpResponse::ReadBody(CConnection& connection, char* buffer, size_t length)
{
    size_t filled = 0;
    while (filled < length) {
        if (m_left == 0 && m_framing == CHUNKED && !m_lastChunk && !NextChunk(connection))
            return -1;
        if (m_left == 0)
            break;
        const size_t wanted = size_t(std::min<uint64_t>(length - filled, m_left));
        const ssize_t got = connection.Read(buffer + filled, wanted);
        const bool closed = got >= 0 && size_t(got) < wanted;
        if (got < 0 || (closed && m_framing != UNTIL_CLOSE)) {
            LogFailure(got);
            Refuse(LIBD_HTTP, false, m_framing == CHUNKED ? "read chunked error\n" : "read error\n");
            return -1;
        }
        m_left = closed ? 0 : m_left - size_t(got);
        filled += size_t(got);
    }
    return ssize_t(filled);
}

bool CHttpResponse::SkipBody(CConnection& connection)
{
    const char* intent = Find("connection");
    if (m_framing == UNTIL_CLOSE || (intent && strcasestr(intent, "close")))
        return false;
    std::vector<char> rest(kLongestSkip);
    const ssize_t got = ReadBody(connection, rest.data(), rest.size());
    return got >= 0 && size_t(got) < rest.size();
}
