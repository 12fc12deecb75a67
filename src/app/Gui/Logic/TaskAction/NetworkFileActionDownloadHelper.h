// Transfers of one network action. Each gives 0, or an error type.
#pragma once
#include <cstdint>
#include <string>

struct dl_error_info;
struct dl_url_info;

namespace NS_TA {

struct UrlParts {
    std::string host;                           // an IPv6 one without brackets
    int port;                                   // 0 when it is no number
    std::string path;                           // without the first "/"
};
UrlParts ParserURLPath(const std::string& url, int defaultPort);

// Takes "user:password@" out of the address. False, and all stays as it is, when there is none.
bool TakeLogin(std::string& url, std::string& user, std::string& password);

class CNetworkFileActionDownloadHelper {
public:
    std::string savedPath, remotePath;
    std::string user, password;                 // replaced by those in the URL, which are removed there
    std::string charset;
    std::string redirectUrl;                    // of the last HTTP transfer
    uint32_t largestFile = 0;                   // bytes, HTTP only; 0: the limit of all transfers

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
