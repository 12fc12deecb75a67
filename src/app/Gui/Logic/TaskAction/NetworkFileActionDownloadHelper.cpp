#include "NetworkFileActionDownloadHelper.h"
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <strings.h>
#include "TaskAction.h"
#include "TransferSetup.h"
#include "etlFile.h"
#include "fetch.h"
#include "trace.h"

namespace NS_TA {

constexpr int kLogModule = 58;

NetworkFileProtocol GetNetworkFileProtocolType(const std::string& url)
{
    static const struct { const char* prefix; NetworkFileProtocol protocol; } kPrefixes[] = {
        {"http://", PROTOCOL_HTTP}, {"https://", PROTOCOL_HTTPS}, {"ftp://", PROTOCOL_FTP}, {"tftp://", PROTOCOL_TFTP},
    };
    for (const auto& entry : kPrefixes)
        if (strncasecmp(url.c_str(), entry.prefix, strlen(entry.prefix)) == 0)
            return entry.protocol;
    return PROTOCOL_NONE;
}

// Where the authority begins, and its end.
static std::pair<size_t, size_t> Authority(const std::string& url)
{
    const size_t scheme = url.find("://");
    const size_t begin = scheme == std::string::npos ? 0 : scheme + 3;
    return {begin, std::min(url.find('/', begin), url.size())};
}

bool ParserURLPath(const std::string& url, const std::string& defaultPort, UrlParts& parts)
{
    parts = {};
    if (url.empty())
        return false;
    const auto [begin, end] = Authority(url);
    std::string authority = url.substr(begin, end - begin);
    const size_t at = authority.rfind('@');
    if (at != std::string::npos) {
        const size_t colon = std::min(authority.find(':'), at);
        parts.user = authority.substr(0, colon);
        parts.password = colon < at ? authority.substr(colon + 1, at - colon - 1) : "";
        authority.erase(0, at + 1);
    }
    // "[fe80::1]:69": the port follows the bracket.
    const size_t bracket = authority.find(']');
    const size_t colon = authority.find(':', bracket == std::string::npos ? 0 : bracket);
    parts.host = authority.substr(0, colon);
    if (bracket != std::string::npos && authority.front() == '[')
        parts.host = authority.substr(1, bracket - 1);
    parts.port = colon == std::string::npos ? defaultPort : authority.substr(colon + 1);
    parts.path = end < url.size() ? url.substr(end + 1) : "";
    return true;
}

bool CNetworkFileActionDownloadHelper::ParseUserInfoFromURL()
{
    const auto [begin, end] = Authority(remotePath);
    const std::string authority = remotePath.substr(begin, end - begin);
    const size_t at = authority.rfind('@'), colon = authority.find(':');
    if (at == std::string::npos || colon > at)
        return false;
    user = authority.substr(0, colon);
    password = authority.substr(colon + 1, at - colon - 1);
    remotePath.erase(begin, at + 1);
    return true;
}

// A failure without a code of its own, or a status that is passed through.
static int Mapped(int code) { return code < 0 || code > 501 ? TA_NOT_RUN : code; }

static int MappedError(int code)
{
    switch (code) {
        case DL_ERR_AUTH: case DL_ERR_FTP_PASSWORD: return 401;
        case DL_ERR_REDIRECT_URL: return 302;
        default: return Mapped(code);
    }
}

int CNetworkFileActionDownloadHelper::DownloadFile()
{
    ParseUserInfoFromURL();
    redirectUrl.clear();
    const NetworkFileProtocol protocol = GetNetworkFileProtocolType(remotePath);
    if (protocol == PROTOCOL_NONE) {
        app_log(kLogModule, 3, "DownloadFile: TA_PROTOCOL_NOT_SUPPORTED\n");
        return TA_PROTOCOL_NOT_SUPPORTED;
    }
    if (savedPath.empty())
        return TA_EMPTY_PATH;
    return protocol == PROTOCOL_FTP ? FtpDownload() : protocol == PROTOCOL_TFTP ? TftpDownload() : HttpDownload();
}

int CNetworkFileActionDownloadHelper::Receive(const std::function<int(const char*, dl_error_info*)>& transfer)
{
    const std::string part = savedPath + ".part";
    dl_error_info error{};
    if (transfer(part.c_str(), &error) != 0) {
        app_log(kLogModule, 4, "Download of '%s' failed: %d, %s\n", remotePath.c_str(), error.code, error.message);
        return error.code ? MappedError(error.code) : TA_NOT_RUN;
    }
    if (rename(part.c_str(), savedPath.c_str()) == 0)
        return 0;
    remove(part.c_str());
    return TA_OPEN_FILE;
}

int CNetworkFileActionDownloadHelper::HttpDownload()
{
    app_log(kLogModule, 6, "Http download file: '%s' start.\n", remotePath.c_str());
    TransferSetup::FollowTrustSettings();
    char redirect[DL_URL_BUFFER_SIZE] = "";
    dl_url_info request{};
    request.method = DL_HTTP_GET;
    request.url = remotePath.c_str();
    request.user = user.c_str();
    request.password = password.c_str();
    const int code = Receive([&](const char* path, dl_error_info* error) {
        return dl_http_recv_to_file(&request, path, redirect, error);
    });
    redirectUrl = redirect;
    return code;
}

int CNetworkFileActionDownloadHelper::FtpDownload()
{
    UrlParts parts;
    ParserURLPath(remotePath, "21", parts);
    app_log(kLogModule, 6, "dl_ftp_recv_to_file[RemoteFile[%s], user = %s, port = %s\n", remotePath.c_str(), user.c_str(),
            parts.port.c_str());
    return Receive([&](const char* path, dl_error_info* error) {
        return dl_ftp_recv_to_file(parts.host.c_str(), atoi(parts.port.c_str()), user.c_str(), password.c_str(),
                                   parts.path.c_str(), path, error);
    });
}

int CNetworkFileActionDownloadHelper::TftpDownload()
{
    UrlParts parts;
    ParserURLPath(remotePath, "69", parts);
    app_log(kLogModule, 6, "TftpDownload begin\n");
    return Receive([&](const char* path, dl_error_info* error) {
        return dl_tftp_recv_to_file(parts.host.c_str(), atoi(parts.port.c_str()), parts.path.c_str(), path, error);
    });
}

int CNetworkFileActionDownloadHelper::TA_PostFile(bool put) { return Send(put ? DL_HTTP_PUT : DL_HTTP_POST); }
int CNetworkFileActionDownloadHelper::TA_DeleteFile() { return Send(DL_HTTP_DELETE); }

// The body is text: it ends at a zero byte, and so does the length that is announced.
int CNetworkFileActionDownloadHelper::Send(int method)
{
    app_log(kLogModule, 6, "TA_PostFile(%d)\n", method);
    ParseUserInfoFromURL();
    TransferSetup::FollowTrustSettings();
    ETL_StringHelper::chReferenceStringT<char> body;
    if (method != DL_HTTP_DELETE)
        etlDumpTextFileA(savedPath.c_str(), body);
    const std::string headers = "Content-Type:application/xml;charset=" + charset + "\r\nContent-Length:" +
                                std::to_string(strlen(body)) + "\r\n";
    char redirect[DL_URL_BUFFER_SIZE] = "";
    dl_error_info error{};
    dl_url_info request{};
    request.method = method;
    request.url = remotePath.c_str();
    request.user = user.c_str();
    request.password = password.c_str();
    request.headers = headers.c_str();
    request.body = method == DL_HTTP_DELETE ? nullptr : static_cast<const char*>(body);
    app_log(kLogModule, 6, "PostFile: \n remotePath[%s]\n\n", remotePath.c_str());
    dl_http_handle* handle = nullptr;
    const int result = dl_http_open(&handle, &request, redirect, &error);
    dl_http_close(handle);
    app_log(kLogModule, 6, "IRet = %d\n", result);
    if (result == 0)
        return 0;
    return error.code ? MappedError(error.code) : TA_NOT_RUN;
}

}
