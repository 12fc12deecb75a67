// Actions that read or write a file: a local one, or one on a server.
#pragma once
#include <memory>
#include <string>
#include "TaskAction.h"

namespace NS_TA {

class CNetworkFileActionDownloadHelper;

class CFileAction : public CTaskAction {
public:
    CFileAction(int requestType, const std::string& path) : CTaskAction(requestType), m_filePath(path) {}
    bool Exec() override { return IsRead() ? Read() : Write(); }
    virtual bool Read() = 0;
    virtual bool Write() = 0;

    const std::string& GetFilePath() const { return m_filePath; }
    void SetFilePath(const std::string& path) { m_filePath = path; }
    const std::string& GetFileContent() const { return m_fileContent; }
    void SetFileContent(const std::string& content) { m_fileContent = content; }

protected:
    bool LoadContent();                         // text up to the first zero byte

private:
    std::string m_filePath, m_fileContent;
};

class CLocalFileAction : public CFileAction {
public:
    explicit CLocalFileAction(const std::string& path) : CFileAction(TA_LOCAL_FILE, path) {}
    bool Read() override;
    bool Write() override;                      // a synchronous action also calls the receiver
};

// Reading stores the URL's content at the local path, writing sends the local file to the URL.
class CNetworkFileAction : public CFileAction {
public:
    CNetworkFileAction(const std::string& path, const std::string& url, int requestType = TA_NETWORK_FILE);
    ~CNetworkFileAction() override;
    bool Read() override;
    bool Write() override;
    bool CheckUrl();                            // whether the server answers "OK"; see the error type

    const std::string& GetFilePathRemote() const { return m_url; }
    void SetUsername(const std::string& name) { m_user = name; }
    void SetPassword(const std::string& password) { m_password = password; }
    void SetCharset(const std::string& charset) { m_charset = charset; }
    void SetCheckUrl(bool check) { m_checkUrl = check; }
    void SetDelete(bool isDelete) { m_delete = isDelete; }
    void SetPut(bool put) { m_put = put; }
    void SetTemporary(bool temporary) { m_temporary = temporary; }      // the destructor deletes the file
    void SetLargestFile(uint32_t bytes) { m_largestFile = bytes; }      // HTTP only; default: 1 MiB

    // A value for the creator's own use
    void SetExtraParam(int param) { m_extraParam = param; }
    int GetExtraParam() const { return m_extraParam; }

    // Login and redirect of the last transfer. A login in the URL takes precedence over the one that was set.
    std::string GetUserName() const;
    std::string GetPassword() const;
    void GetRedirectURL(std::string& url) const;

    // ---- Not called in this phone

    bool IsDelete() const { return m_delete; }
    bool IsPut() const { return m_put; }
    void SetSendMess2UI(bool send) { m_sendToUI = send; }
    bool IsSendMess2UI() const { return m_sendToUI; }

private:
    void Prepare();

    std::string m_url, m_user, m_password, m_charset = "UTF-8";
    bool m_checkUrl = false, m_delete = false, m_put = false, m_sendToUI = true, m_temporary = false;
    int m_extraParam = -1;
    uint32_t m_largestFile = 0;
    std::unique_ptr<CNetworkFileActionDownloadHelper> m_downloader;
};

// The ring that a call's Alert-Info asks for: a file, or the number of a ring of the phone.
class CRingFileAction : public CTaskAction {
public:
    explicit CRingFileAction(const std::string& url) : CTaskAction(TA_RING_FILE), m_url(url) {}
    bool Exec() override { return IsRead() ? Download() : Upload(); }
    bool Download();
    bool Upload() { return Fail(TA_NO_UPLOAD); }

    void SetExtraInfo(const std::string& info) { m_extraInfo = info; }
    const std::string& GetLocalSavedPath() const { return m_savedPath; }
    int GetRingIndex() const { return m_ringIndex; }

private:
    std::string m_extraInfo, m_url, m_savedPath;
    int m_ringIndex = -1;
};

}
