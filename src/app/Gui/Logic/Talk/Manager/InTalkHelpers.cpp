/*
 * Fetches extras for calls in the background: the caller's picture, a recording server's answer
 * and a name found by LDAP. The picture and recording helpers note a call id per action, take it
 * back in OnTaskActionCallback and look the call up again, since it may have changed or ended
 * meanwhile. The LDAP helper keeps its searches by CCallInfo and matches answers by number.
 * Pictures are loaded one after another: m_callIds holds the running download, m_waiting the later
 * ones, and FetchNext moves on when a download or a call ends.
 */
#include "InTalkHelpers.h"
#include <strings.h>
#include <unistd.h>
#include "CallInfo.h"
#include "ImageScale.h"
#include "LdapAction.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "fetch.h"
#include "jobrunner.h"

CHelperImageFromSIP* CHelperImageFromSIP::GetInstance() { return &CTalklogicManager::GetInstance()->Pictures(); }
CHelperURLRecord* CHelperURLRecord::GetInstance() { return &CTalklogicManager::GetInstance()->URLRecords(); }
CHelperLDAPInTalk* CHelperLDAPInTalk::GetInstance() { return &CTalklogicManager::GetInstance()->NameSearches(); }

// Removes the action. Returns its call id, -1 for an unknown one.
static int TakeCallId(std::map<NS_TA::CTaskAction*, int>& callIds, NS_TA::CTaskAction* action)
{
    const auto found = callIds.find(action);
    if (found == callIds.end())
        return -1;
    const int callId = found->second;
    callIds.erase(found);
    return callId;
}

// The picture of the caller

bool CSipPicAction::Exec()
{
    constexpr int kSize = 252, kMostBytes = 1 << 20;            // three times its size on the screen, for high-DPI PCs
    const std::string file = GetFilePath();
    dl_forbid_own_hosts(true);                  // the URL comes from the caller
    // The chain stops at the first failure, and the ban on own hosts is lifted after it in either
    // case. Don't return between the two calls, or the ban would outlast this download.
    const bool isHere = IsRead() && CNetworkFileAction::Exec() && IsOperationSucceed();
    dl_forbid_own_hosts(false);
    // Scales in place, source and target being the same file. A picture that cannot be scaled
    // counts as a failed download.
    const bool succeeded = isHere && ScaleImage(file, file, kSize, kSize, kMostBytes) == SCALE_DONE;
    SetTaskActionErrorType(succeeded ? NS_TA::TA_SUCCESS : NS_TA::TA_NOT_RUN);
    return succeeded;
}

CSipPicAction* talklogic_CreateSipPicAction(const std::string& path, const std::string& url)
{
    return NS_TA::CreateObject<CSipPicAction>(path, url);
}

void talklogic_DestroySipPicAction(CSipPicAction* action)
{
    if (action)
        action->Release();
}

void CHelperImageFromSIP::SetCallID(CSipPicAction* action, int callId)
{
    if (action && callId != -1)
        m_callIds[action] = callId;
}

// ".png" and the like; empty for formats that the screens cannot show.
static std::string PictureEnding(const std::string& url)
{
    // "/a/me.PNG" gives ".PNG", in its own case, as the comparison ignores case. "/a/me.png?x=1"
    // gives ".png?x=1", which matches nothing, so the result is empty. Only a listed ending gets
    // from the URL into the local path.
    const size_t point = url.rfind('.');
    if (point == std::string::npos)
        return "";
    const std::string ending = url.substr(point);
    for (const char* known : {".png", ".jpg", ".jpeg", ".bmp", ".gif"})
        if (strcasecmp(ending.c_str(), known) == 0)
            return ending;
    return "";
}

void CHelperImageFromSIP::Fetch(int callId, const std::string& url)
{
    // An entry in m_callIds means that a download is running. The request then waits until
    // FetchNext calls this method again.
    if (!m_callIds.empty()) {
        m_waiting.emplace_back(callId, url);
        return;
    }
    static int pictures = 0;
    // The counter gives each download its own file, so a new picture does not overwrite one that a
    // call still shows.
    const std::string path = "/tmp/SIPPic" + std::to_string(++pictures) + PictureEnding(url);
    CSipPicAction* action = talklogic_CreateSipPicAction(path, url);
    action->SetRead(true);
    action->SetSync(false);
    action->SetCallback(this);
    SetCallID(action, callId);
    // A failed start takes the same way as a failed download: the callback cleans up and starts
    // the next one. It also releases the action, so don't use it after this line.
    if (!TaskAction_ExecAction(action))
        OnTaskActionCallback(action);
}

CCallInfo* CHelperImageFromSIP::CallThatShows(int callId, const std::string& url) const
{
    const CSessionManager& sessions = m_core.Sessions();
    CCallInfo* info = sessions.GetBaseSessionCallInfo(sessions.GetSessionByCallID(callId));
    // The URL is compared too, because the call may have got another picture since the request.
    return info && info->GetCallerImageURL() == url ? info : nullptr;
}

void CHelperImageFromSIP::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    auto* picture = dynamic_cast<CSipPicAction*>(action);
    if (!picture)
        return;
    // Taking the id also empties the place of the running download. Without that, FetchNext below
    // would start nothing.
    CCallInfo* const info = CallThatShows(TakeCallId(m_callIds, action), picture->GetFilePathRemote());
    if (info && picture->IsOperationSucceed()) {
        info->SetReceivedPicture(picture->GetFilePath());
        m_core.UpdateWnd(UPDATE_ALL);
    } else {
        unlink(picture->GetFilePath().c_str());
    }
    talklogic_DestroySipPicAction(picture);
    FetchNext();
}

void CHelperImageFromSIP::OnCallEnd()
{
    // Cancels downloads whose call is gone or shows another picture; the others go on.
    for (auto running = m_callIds.begin(); running != m_callIds.end();) {
        // The cast holds because SetCallID, which fills the map, accepts only CSipPicAction.
        auto* const picture = static_cast<CSipPicAction*>(running->first);
        if (CallThatShows(running->second, picture->GetFilePathRemote())) {
            ++running;
            continue;
        }
        // erase returns the next entry, which keeps the loop valid. The entry goes before the
        // action is released, so the map holds no dead pointer.
        running = m_callIds.erase(running);
        picture->SetTemporary(true);
        picture->Cancel();
        talklogic_DestroySipPicAction(picture);
    }
    FetchNext();
}

void CHelperImageFromSIP::FetchNext()
{
    while (!m_waiting.empty() && m_callIds.empty()) {
        // A copy, not a reference: pop_front destroys the element, and Fetch still needs the URL.
        const auto [callId, url] = m_waiting.front();
        m_waiting.pop_front();
        // Requests whose call no longer wants the picture are dropped, and the loop tries the
        // next. It ends once Fetch has registered a download.
        if (CallThatShows(callId, url))
            Fetch(callId, url);
    }
}

// The answer of a recording server

std::string CHelperURLRecord::GetAnswerFile(int callId)
{
    return "/tmp/XmlURLRecordFile" + std::to_string(callId) + ".xml";
}

void CHelperURLRecord::SetRecordCallID(NS_TA::CNetworkFileAction* action, int callId)
{
    if (action && callId != -1)
        m_callIds[action] = callId;
}

void CHelperURLRecord::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    if (!action || action->GetRequestType() != NS_TA::TA_NETWORK_FILE)
        return;
    const int callId = TakeCallId(m_callIds, action);
    if (CBaseSession* session = m_core.Sessions().GetSessionByCallID(callId)) {
        msgObject answer(0, action->IsOperationSucceed(), callId);
        session->OnURLRecrdMsg(answer);
    }
    // Only after the session has had its message, as the file holds the answer that the message
    // announces.
    unlink(GetAnswerFile(callId).c_str());
    TaskAction_DestroyNetworkFileAction(static_cast<NS_TA::CNetworkFileAction*>(action));
}

// The name of the caller

void CHelperLDAPInTalk::SetSearchCallInfo(CCallInfo* info, const LDAPSearchInfo& search)
{
    if (info)
        m_searches[info] = search;
}

bool CHelperLDAPInTalk::RemoveCallInfo(CCallInfo* info)
{
    const int before = m_searches.size();
    m_searches.erase(m_searches.find(info));
    return m_searches.size() < before;
}

void CHelperLDAPInTalk::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    const auto* answer = dynamic_cast<NS_TA::CLdapAction*>(action);
    if (!answer || answer->GetNumber().empty())
        return;
    bool changed = false;
    for (auto search = m_searches.begin(); search != m_searches.end();) {
        CCallInfo* info = search->key;
        const LDAPSearchInfo& wanted = search->value;
        // One answer can serve several calls from the same number, so the loop goes on after a
        // match.
        if (wanted.strKey != answer->GetNumber()) {
            ++search;
            continue;
        }
        if (answer->IsOperationSucceed() && m_core.Sessions().FindRoutineByCallInfo(info))
            changed |= CTalklogicManager::ProcessLdap(&wanted, info, &answer->GetDataList());
        // Erased after success and failure alike, and only now, because `wanted` refers to the
        // entry.
        search = m_searches.erase(search);
    }
    if (changed)
        m_core.UpdateWnd(UPDATE_ALL);
}
