// Actions that read or write a file: a local one, or one on a server.
#pragma once
#include <memory>
#include <string>
#include "TaskAction.h"

namespace NS_TA {

class CNetworkFileActionDownloadHelper;

class CFileAction : public CTaskAction {
public:
    CFileAction(int requestType, const std::string& path) : CTaskAction(requestType), m_sFilePath(path) {}
    bool Exec() override { return IsRead() ? Read() : Write(); }
    virtual bool Read() = 0;
    virtual bool Write() = 0;

    const std::string& GetFilePath() const { return m_sFilePath; }
    void SetFilePath(const std::string& path) { m_sFilePath = path; }
    const std::string& GetFileContent() const { return m_sFileContent; }
    void SetFileContent(const std::string& content) { m_sFileContent = content; }

protected:
    bool LoadContent();                         // text up to the first zero byte

private:
    std::string m_sFilePath, m_sFileContent;
};

class CLocalFileAction : public CFileAction {
public:
    explicit CLocalFileAction(const std::string& path) : CFileAction(TA_LOCAL_FILE, path) {}
    bool Read() override;
    bool Write() override;                      // a synchronous one tells the receiver, too
};

// Reading stores the URL's content at the local path, writing sends the local file there.
class CNetworkFileAction : public CFileAction {
public:
    CNetworkFileAction(const std::string& path, const std::string& url, int requestType = TA_NETWORK_FILE);
    ~CNetworkFileAction() override;
    bool Read() override;
    bool Write() override;
    bool CheckUrl();                            // asks whether the server answers "OK"; the error type tells

    const std::string& GetFilePathRemote() const { return m_sUrl; }
    void SetUsername(const std::string& name) { m_sUser = name; }
    void SetPassword(const std::string& password) { m_sPassword = password; }
    void SetCharset(const std::string& charset) { m_sCharset = charset; }
    void SetCheckUrl(bool check) { m_bCheckUrl = check; }
    void SetDelete(bool isDelete) { m_bDelete = isDelete; }
    bool IsDelete() const { return m_bDelete; }
    void SetPut(bool put) { m_bPut = put; }
    bool IsPut() const { return m_bPut; }

    // Kept for the creator.
    void SetSendMess2UI(bool send) { m_bSendToUI = send; }
    bool IsSendMess2UI() const { return m_bSendToUI; }
    void SetExtraParam(int param) { m_iExtraParam = param; }
    int GetExtraParam() const { return m_iExtraParam; }

    // As used by the last transfer: those in the URL come first.
    std::string GetUserName() const;
    std::string GetPassword() const;
    void GetRedirectURL(std::string& url) const;

private:
    void Prepare();

    std::string m_sUrl, m_sUser, m_sPassword, m_sCharset = "UTF-8";
    bool m_bCheckUrl = false, m_bDelete = false, m_bPut = false, m_bSendToUI = true;
    int m_iExtraParam = -1;
    std::unique_ptr<CNetworkFileActionDownloadHelper> m_pDownloader;
};

// The ring that a call's Alert-Info asks for: a file, or the number of a ring of the phone.
class CRingFileAction : public CTaskAction {
public:
    explicit CRingFileAction(const std::string& url) : CTaskAction(TA_RING_FILE), m_sUrl(url) {}
    bool Exec() override { return IsRead() ? Download() : Upload(); }
    bool Download();
    bool Upload() { return Fail(TA_NO_UPLOAD); }

    void SetExtraInfo(const std::string& info) { m_sExtraInfo = info; }
    const std::string& GetLocalSavedPath() const { return m_sSavedPath; }
    int GetRingIndex() const { return m_iRingIndex; }

private:
    std::string m_sExtraInfo, m_sUrl, m_sSavedPath;
    int m_iRingIndex = -1;
};

}
