// Transfers of one network action. Each returns 0 or an error type.
#pragma once
#include <cstdint>
#include <string>

struct dl_error_info;
struct dl_url_info;

namespace NS_TA {

struct UrlParts {
    std::string host;                           // IPv6 address without brackets
    int port;                                   // 0 when it is no number
    std::string path;                           // without the first "/"
};
UrlParts ParserURLPath(const std::string& url, int defaultPort);

// Moves "user:password@" from the URL to `user` and `password`. False if there is none: nothing changes.
bool TakeLogin(std::string& url, std::string& user, std::string& password);

class CNetworkFileActionDownloadHelper {
public:
    std::string savedPath, remotePath;
    std::string user, password;                 // a login in the URL replaces them and is removed from it
    std::string charset;
    std::string redirectUrl;                    // of the last HTTP transfer
    uint32_t largestFile = 0;                   // bytes, HTTP only; 0: the general limit

    int DownloadFile();
    int TA_PostFile(bool put);
    int TA_DeleteFile();
    bool ParseUserInfoFromURL() { return TakeLogin(remotePath, user, password); }

private:
    struct Protocol;
    static const Protocol kProtocols[];

    int HttpDownload(const char* path, dl_error_info* error);
    int FtpDownload(const char* path, dl_error_info* error);
    int TftpDownload(const char* path, dl_error_info* error);
    int Send(int method);
    dl_url_info HttpRequest(int method) const;
};

}
