/*
 * Carries out one transfer per call: it fetches remotePath into the file savedPath over HTTP,
 * HTTPS, FTP or TFTP, or sends an HTTP POST, PUT or DELETE. Both directions first move a
 * "user:password@" login out of the URL, so the request and the log lines after that use
 * remotePath without it. A download picks its method from kProtocols by the URL's scheme. Failures
 * of the transfer library pass through ErrorType, which turns them into the error types of the
 * actions.
 */
#include "NetworkFileActionDownloadHelper.h"
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <strings.h>
#include "CommonAPI.h"
#include "TaskAction.h"
#include "Transfers/TransferSetup.h"
#include "etlFile.h"
#include "fetch.h"
#include "trace.h"

namespace NS_TA {

// Begin and end of the part between "://" and the path, query or fragment.
static std::pair<size_t, size_t> Authority(const std::string& url)
{
    const size_t scheme = url.find("://");
    const size_t begin = scheme == std::string::npos ? 0 : scheme + 3;
    return {begin, std::min(url.find_first_of("/?#", begin), url.size())};
}

UrlParts ParserURLPath(const std::string& url, int defaultPort)
{
    const auto [begin, end] = Authority(url);
    std::string host = url.substr(begin, end - begin);
    // The last '@' ends the login, so a password may contain one. Without any, npos + 1 wraps to 0
    // and nothing is erased.
    host.erase(0, host.rfind('@') + 1);
    const size_t bracket = host.find(']');      // "[fe80::1]:69"
    // The colon before the port is looked for from the bracket on, since the address has colons of
    // its own: "[fe80::1]:69" has bracket 8 and colon 9, which gives host "fe80::1" and port 69.
    const size_t colon = host.find(':', bracket == std::string::npos ? 0 : bracket);
    const int port = colon == std::string::npos ? defaultPort : atoi(host.c_str() + colon + 1);
    host = bracket == std::string::npos ? host.substr(0, colon) : host.substr(1, bracket - 1);
    // Skips one slash. When the URL ends with the host, url[end] is the terminating zero and the
    // path is empty; a '?' or '#' stays in the path.
    return {host, port, url.substr(end + (url[end] == '/'))};
}

bool TakeLogin(std::string& url, std::string& user, std::string& password)
{
    const auto [begin, end] = Authority(url);
    const std::string authority = url.substr(begin, end - begin);
    const size_t at = authority.rfind('@'), colon = authority.find(':');
    // npos is the largest value, so the second test covers both "user@host", which has no colon,
    // and "user@host:21", whose colon belongs to the port.
    if (at == std::string::npos || colon > at)
        return false;
    // Unescaped only after the split, so that an escaped ':' or '@' in the login is not taken for
    // a separator.
    user = CommonAPI_UnescapeUrl(authority.substr(0, colon));
    password = CommonAPI_UnescapeUrl(authority.substr(colon + 1, at - colon - 1));
    url.erase(begin, at + 1);
    return true;
}

static int ErrorType(const dl_error_info& error)
{
    switch (error.code) {
        case DL_ERR_AUTH: case DL_ERR_FTP_PASSWORD: return 401;
        case DL_ERR_REDIRECT_URL: return 302;
        case DL_ERR_CERTIFICATE: return TA_SERVER_NOT_TRUSTED;
        case DL_ERR_HOST: case DL_ERR_SOCKET: case DL_ERR_CONNECT: return TA_NOT_CONNECTED;
        // The message only has to begin with DL_TOO_LARGE; strncmp gives 0, and so TA_TOO_LARGE,
        // when it does.
        case DL_ERR_READ: return strncmp(error.message, DL_TOO_LARGE, strlen(DL_TOO_LARGE)) ? TA_NOT_RUN : TA_TOO_LARGE;
    }
    // Codes from 1 to 501 pass unchanged, so a 404 stays 404. The rest, 0 included, become
    // TA_NOT_RUN, so that a failure is not taken for TA_SUCCESS.
    return error.code < 1 || error.code > 501 ? TA_NOT_RUN : error.code;
}

// One row per scheme. `receive` returns 0 on success; `failure` starts the log line when it does
// not.
struct CNetworkFileActionDownloadHelper::Protocol {
    const char* scheme;
    int (CNetworkFileActionDownloadHelper::*receive)(const char* path, dl_error_info* error);
    const char* failure;
};
const CNetworkFileActionDownloadHelper::Protocol CNetworkFileActionDownloadHelper::kProtocols[] = {
    {"http://",  &CNetworkFileActionDownloadHelper::HttpDownload, "dl_http_recv_to_file err! ret_response"},
    {"https://", &CNetworkFileActionDownloadHelper::HttpDownload, "dl_http_recv_to_file err! ret_response"},
    {"ftp://",   &CNetworkFileActionDownloadHelper::FtpDownload,  "FtpDownload err! res"},
    {"tftp://",  &CNetworkFileActionDownloadHelper::TftpDownload, "TftpDownload err! res"},
};

int CNetworkFileActionDownloadHelper::DownloadFile()
{
    ParseUserInfoFromURL();
    redirectUrl.clear();
    const auto protocol = std::find_if(std::begin(kProtocols), std::end(kProtocols), [&](const Protocol& each) {
        return strncasecmp(remotePath.c_str(), each.scheme, strlen(each.scheme)) == 0;
    });
    // Tested before the path, so an unknown scheme is reported even if savedPath is empty too.
    if (protocol == std::end(kProtocols)) {
        app_log(MODULE_TASKS, 3, "DownloadFile: TA_PROTOCOL_NOT_SUPPORTED\n");
        return TA_PROTOCOL_NOT_SUPPORTED;
    }
    if (savedPath.empty())
        return TA_EMPTY_PATH;
    // Starts zeroed: if a transfer fails without filling it in, code 0 ends as TA_NOT_RUN.
    dl_error_info error{};
    if ((this->*protocol->receive)(savedPath.c_str(), &error) == 0)
        return TA_SUCCESS;
    app_log(MODULE_TASKS, 4, "%s = %d, %s: %s\n", protocol->failure, error.code, error.message,
            CommonAPI_PublicUrl(remotePath).c_str());
    return ErrorType(error);
}

// The request only points into remotePath, user and password, so these must not change until the
// transfer is over.
dl_url_info CNetworkFileActionDownloadHelper::HttpRequest(int method) const
{
    TransferSetup::FollowTrustSettings();
    dl_url_info request{};
    request.method = method;
    request.url = remotePath.c_str();
    request.user = user.c_str();
    request.password = password.c_str();
    return request;
}

int CNetworkFileActionDownloadHelper::HttpDownload(const char* path, dl_error_info* error)
{
    app_log(MODULE_TASKS, 6, "Http download file: '%s' start.\n", CommonAPI_PublicUrl(remotePath).c_str());
    dl_url_info request = HttpRequest(DL_HTTP_GET);
    request.largest_file = largestFile;
    // Starts empty, so redirectUrl is empty after a transfer that reports no redirect.
    char redirect[DL_URL_BUFFER_SIZE] = "";
    const int result = dl_http_recv_to_file(&request, path, redirect, error);
    redirectUrl = redirect;
    return result;
}

int CNetworkFileActionDownloadHelper::FtpDownload(const char* path, dl_error_info* error)
{
    const UrlParts url = ParserURLPath(remotePath, 21);
    app_log(MODULE_TASKS, 6, "dl_ftp_recv_to_file[RemoteFile[%s], user = %s, port = %d\n",
            CommonAPI_PublicUrl(remotePath).c_str(), user.c_str(), url.port);
    // The unescaped path is a temporary that lives until the call has returned.
    return dl_ftp_recv_to_file(url.host.c_str(), url.port, user.c_str(), password.c_str(),
                               CommonAPI_UnescapeUrl(url.path).c_str(), path, error);
}

int CNetworkFileActionDownloadHelper::TftpDownload(const char* path, dl_error_info* error)
{
    // TFTP knows no login, so user and password are not passed on. 69 applies when the URL names
    // no port.
    const UrlParts url = ParserURLPath(remotePath, 69);
    app_log(MODULE_TASKS, 6, "TftpDownload begin\n");
    return dl_tftp_recv_to_file(url.host.c_str(), url.port, CommonAPI_UnescapeUrl(url.path).c_str(), path, error);
}

int CNetworkFileActionDownloadHelper::TA_PostFile(bool put) { return Send(put ? DL_HTTP_PUT : DL_HTTP_POST); }
int CNetworkFileActionDownloadHelper::TA_DeleteFile() { return Send(DL_HTTP_DELETE); }

// The body is text: it ends at the first zero byte, and so Content-Length counts only up to there.
int CNetworkFileActionDownloadHelper::Send(int method)
{
    app_log(MODULE_TASKS, 6, "TA_PostFile(%d)\n", method);
    ParseUserInfoFromURL();
    ETL_StringHelper::chReferenceStringT<char> body;
    // A DELETE loads no file, so its body stays empty.
    if (method != DL_HTTP_DELETE)
        etlDumpTextFileA(savedPath.c_str(), body);
    const std::string headers = "Content-Type:application/xml;charset=" + charset + "\r\nContent-Length:" +
                                std::to_string(strlen(body)) + "\r\n";
    dl_url_info request = HttpRequest(method);
    // Only the pointer is stored, so the string has to be a named local that outlives
    // dl_http_open.
    request.headers = headers.c_str();
    request.body = body;
    app_log(MODULE_TASKS, 6, "PostFile: \n remotePath[%s]\n\n", CommonAPI_PublicUrl(remotePath).c_str());
    char redirect[DL_URL_BUFFER_SIZE] = "";
    dl_error_info error{};
    dl_http_handle* handle = nullptr;
    const int result = dl_http_open(&handle, &request, redirect, &error);
    // Closed before the result is looked at, so both ways out release the handle. The body of the
    // server's answer is not read here.
    dl_http_close(handle);
    redirectUrl = redirect;
    if (result == 0)
        return TA_SUCCESS;
    app_log(MODULE_TASKS, 4, "IRet = %d, %s: %s\n", error.code, error.message,
            CommonAPI_PublicUrl(remotePath).c_str());
    return ErrorType(error);
}

}
