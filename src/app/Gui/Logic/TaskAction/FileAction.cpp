/*
 * Reads and writes files, either locally or through a download helper, and fetches ring tones.
 * Methods report success as a bool and leave the detail in the action's error type. A network read
 * first downloads to the action's path and then loads that file just as a local read does. Prepare
 * has to fill the helper before each transfer, and the getters for user, password and redirect
 * answer from the helper, not from the action's own fields.
 */
#include "FileAction.h"
#include <unistd.h>
#include "FindRow.h"
#include "NetworkFileActionDownloadHelper.h"
#include "Transfers/LoadURL.h"
#include "Transfers/TransferSetup.h"
#include "WholeFile.h"
#include "etlFile.h"
#include "fetch.h"
#include "trace.h"

namespace NS_TA {

bool CFileAction::LoadContent()
{
    ETL_StringHelper::chReferenceStringT<char> content;
    if (!etlDumpTextFileA(m_filePath.c_str(), content))
        return Fail(TA_OPEN_FILE);
    // An empty file counts as a failure, so after success the content is not empty.
    if (content.GetLength() == 0)
        return Fail(TA_EMPTY_FILE);
    m_fileContent = content;
    SetTaskActionErrorType(TA_SUCCESS);
    return true;
}

bool CLocalFileAction::Read() { return GetFilePath().empty() ? Fail(TA_EMPTY_PATH) : LoadContent(); }

bool CLocalFileAction::Write()
{
    if (GetFilePath().empty())
        return Fail(TA_EMPTY_PATH);
    if (GetFileContent().empty())
        return Fail(TA_NOTHING_TO_WRITE);
    if (!ReplaceFile(GetFilePath(), GetFileContent()))
        return Fail(TA_OPEN_FILE);
    SetTaskActionErrorType(TA_SUCCESS);
    // Only a synchronous write calls the receiver here. The result is set first, so the receiver
    // sees TA_SUCCESS; failures have returned earlier without a call.
    CTaskActionCallbackBase* receiver = IsSync() ? GetCallback() : nullptr;
    if (!receiver)
        return true;
    const chReferObject held(this);             // the receiver may release the action
    receiver->OnTaskActionCallback(this);
    return true;
}

CNetworkFileAction::CNetworkFileAction(const std::string& path, const std::string& url, int requestType)
    : CFileAction(requestType, path), m_url(url), m_downloader(std::make_unique<CNetworkFileActionDownloadHelper>())
{
}

// Deletes a temporary file. No worker can be using it any more, since each one holds a reference to its action.
CNetworkFileAction::~CNetworkFileAction()
{
    if (m_temporary)
        unlink(GetFilePath().c_str());
}

// Replaces the helper as a whole, so nothing from an earlier transfer, such as its redirect,
// remains when the action runs again.
void CNetworkFileAction::Prepare()
{
    *m_downloader = {GetFilePath(), m_url, m_user, m_password, m_charset, "", m_largestFile};
}

bool CNetworkFileAction::Read()
{
    if (m_checkUrl)
        return CheckUrl();
    Prepare();
    // Any code but 0 is a failure and becomes the error type as it is. After 0 the result still
    // depends on loading, so an empty download ends as TA_EMPTY_FILE.
    if (const int code = m_downloader->DownloadFile()) {
        app_log(MODULE_TASKS, 6, "download Fail\n");
        return Fail(TaskActionErrorType(code));
    }
    return LoadContent();
}

bool CNetworkFileAction::Write()
{
    if (m_checkUrl)
        return CheckUrl();
    Prepare();
    // Deleting takes precedence: with m_delete set, m_put has no effect.
    const int code = m_delete ? m_downloader->TA_DeleteFile() : m_downloader->TA_PostFile(m_put);
    SetTaskActionErrorType(TaskActionErrorType(code));
    return code == 0;
}

// Returns true whatever the server answers, even on a timeout, so a caller has to read the error
// type to learn the outcome.
bool CNetworkFileAction::CheckUrl()
{
    static const struct { Load_URL::ANSWER id; TaskActionErrorType result; } kAnswers[] = {
        {Load_URL::ANSWER_OK,    TA_SUCCESS},          {Load_URL::ANSWER_NOK,     TA_URL_NOT_OK},
        {Load_URL::ANSWER_OTHER, TA_URL_OTHER_ANSWER}, {Load_URL::ANSWER_TIMEOUT, TA_URL_TIMEOUT},
    };
    const auto* answer = FindRow(kAnswers, Load_URL().http_receive(m_url));
    SetTaskActionErrorType(answer ? answer->result : TA_URL_NO_ANSWER);
    return true;
}

std::string CNetworkFileAction::GetUserName() const { return m_downloader->user; }
std::string CNetworkFileAction::GetPassword() const { return m_downloader->password; }
void CNetworkFileAction::GetRedirectURL(std::string& url) const { url = m_downloader->redirectUrl; }

bool CRingFileAction::Download()
{
    char path[500] = "";
    m_ringIndex = -1;
    m_savedPath.clear();
    int ring = -1;
    TransferSetup::FollowTrustSettings();
    dl_forbid_own_hosts(true);                  // a URL from the calling party must not lead to the phone itself
    const int result = dl_distinctive_ringtone_download(m_url.c_str(), m_extraInfo.c_str(), &ring, path, sizeof path);
    dl_forbid_own_hosts(false);
    app_log(MODULE_TASKS, 6, "distinctive_ringtone_download: return %d\n", result);
    // A saved file wins over a ring index, even if the result is 1. At most one of m_savedPath and
    // m_ringIndex is therefore set, and the other keeps the empty value given above.
    if (*path)
        m_savedPath = path;
    else if (result == 1)
        m_ringIndex = ring;
    else
        return Fail(TA_NOT_RUN);
    SetTaskActionErrorType(TA_SUCCESS);
    return true;
}

}
