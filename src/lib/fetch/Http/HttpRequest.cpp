#include "HttpRequest.h"
#include <strings.h>
#include <algorithm>
#include <cstring>
#include <fstream>
#include "TransferFile.h"
#include "TransferResult.h"

const char* CHttpRequest::Method() const
{
    static const char* const kNames[] = {"GET", "POST", "PUT", "DELETE"};
    return size_t(m_method) < std::size(kNames) ? kNames[m_method] : nullptr;
}

std::string HostAndPort(const dl_url& url)
{
    const std::string host = strchr(url.host, ':') ? "[" + std::string(url.host) + "]" : url.host;
    return url.port == scheme_default_port(url.scheme) ? host : host + ":" + std::to_string(url.port);
}

int CHttpRequest::SetTarget(const dl_url& url)
{
    if (!Method())
        return DL_ERR_URL;
    m_path = url.path;
    m_line = Method() + (" " + m_path) + " HTTP/1.1\r\n";
    libd_log(LIBD_HTTP, LIBD_INFO, "Request Line: %s %s\n", Method(), m_path.substr(0, m_path.find('?')).c_str());
    SetHeader("Host", HostAndPort(url));
    return DL_OK;
}

void CHttpRequest::AddOwnHeaders(const dl_url& url, const std::string& userAgent)
{
    SetHeader("User-Agent", userAgent);
    SetHeader("Accept", "*/*");
    if (url.scheme == 0)
        SetHeader("Connection", "Keep-Alive");
    if (!m_body.empty() && !strcasestr(m_furtherHeaders.c_str(), "Content-Length"))
        SetHeader("Content-Length", std::to_string(m_body.size()));
}

void CHttpRequest::SetHeader(const std::string& name, const std::string& value)
{
    // A line break in a text from outside would add a header.
    std::string line = value;
    std::replace_if(
        line.begin(), line.end(), [](unsigned char letter) { return letter < ' '; }, ' ');
    const auto found = std::find_if(m_headers.begin(), m_headers.end(), [&](auto& each) { return each.first == name; });
    if (found == m_headers.end())
        m_headers.emplace_back(name, line);
    else
        found->second = line;
    if (name != "Authorization")
        libd_log(LIBD_HTTP, LIBD_INFO, "%s: %s\n", name.c_str(), line.c_str());
}

void CHttpRequest::RemoveHeader(const std::string& name)
{
    m_headers.erase(std::remove_if(m_headers.begin(), m_headers.end(), [&](auto& each) { return each.first == name; }),
                    m_headers.end());
}

// Drops the body and the headers that describe it.
void CHttpRequest::ChangeToGet()
{
    m_method = DL_HTTP_GET;
    m_body.clear();
    RemoveHeader("Content-Length");
    std::string kept;
    for (size_t begin = 0, end; begin < m_furtherHeaders.size(); begin = end) {
        end = std::min(m_furtherHeaders.find('\n', begin), m_furtherHeaders.size() - 1) + 1;
        const std::string line = m_furtherHeaders.substr(begin, end - begin);
        if (strncasecmp(line.c_str(), "Content-", 8) != 0)
            kept += line;
    }
    m_furtherHeaders = kept;
}

std::string CHttpRequest::Text() const
{
    std::string text = m_line;
    for (const auto& [name, value] : m_headers)
        text.append(name).append(": ").append(value).append("\r\n");
    return text.append(m_furtherHeaders).append("\r\n").append(m_body);
}

static int ReadFile(const std::string& path, std::string& content)
{
    std::ifstream file(path, std::ios::binary);
    if (!file) {
        libd_log(LIBD_HTTP, LIBD_ERROR, "Can't open %s\n", path.c_str());
        return DL_ERR_PARAMETER;
    }
    std::vector<char> piece(64 * 1024);
    while (file.read(piece.data(), std::streamsize(piece.size())) || file.gcount() > 0)
        content.append(piece.data(), size_t(file.gcount()));
    return file.bad() ? Refuse(LIBD_HTTP, DL_ERR_READ, "read file err\n") : DL_OK;
}

int CHttpRequest::SetFile(const std::string& path)
{
    if (!m_body.empty() || m_furtherHeaders.empty())
        return Refuse(LIBD_HTTP, DL_ERR_PARAMETER, "body & post file or without addtion header\n");
    static const std::string key = "boundary=";
    const size_t found = m_furtherHeaders.find(key);
    if (found == std::string::npos)
        return Refuse(LIBD_HTTP, DL_ERR_PARAMETER, "post file without boundary\n");
    const size_t begin = found + key.size();
    const size_t end = m_furtherHeaders.find("\r\n", begin);
    if (end == std::string::npos)
        return Refuse(LIBD_HTTP, DL_ERR_PARAMETER, "header without CRLF\n");

    const std::string boundary = "--" + m_furtherHeaders.substr(begin, end - begin);
    std::string body = boundary + "\r\nContent-Disposition: form-data; name=\"upload\"; filename=\"" + BaseName(path) +
                       "\"\r\nContent-Type: application/octet-stream\r\nContent-Transfer-Encoding: binary\r\n\r\n";
    if (const int code = ReadFile(path, body))
        return code;
    m_body = body + "\r\n" + boundary + "--\r\n";
    return DL_OK;
}
