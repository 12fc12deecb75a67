// Transfers of one network action. Each gives 0, or an error type.
#pragma once
#include <functional>
#include <string>

struct dl_error_info;

namespace NS_TA {

enum NetworkFileProtocol { PROTOCOL_NONE, PROTOCOL_HTTP, PROTOCOL_HTTPS, PROTOCOL_FTP, PROTOCOL_TFTP };
NetworkFileProtocol GetNetworkFileProtocolType(const std::string& url);

struct UrlParts {
    std::string user, password, host, path, port;
};
bool ParserURLPath(const std::string& url, const std::string& defaultPort, UrlParts& parts);

class CNetworkFileActionDownloadHelper {
public:
    std::string savedPath, remotePath;
    std::string user, password;                 // replaced by those in the URL, which loses them
    std::string charset;
    std::string redirectUrl;                    // of the last HTTP transfer

    int DownloadFile();
    int TA_PostFile(bool put);
    int TA_DeleteFile();
    bool ParseUserInfoFromURL();

private:
    // Downloads beside the saved path, which is only replaced by a whole file.
    int Receive(const std::function<int(const char* path, dl_error_info* error)>& transfer);
    int HttpDownload();
    int FtpDownload();
    int TftpDownload();
    int Send(int method);
};

}
