/*
 * Sends commands to the XSI server as network file actions and passes the answer or the error back
 * to the command. DoAction builds the URL from the login, writes any body to a temporary file,
 * starts the action and keeps the request in m_actions, where OnTaskActionCallback later finds it
 * by its action. The login and the URL prefix made from it are shared by all requests of a helper,
 * so they are set for a request's line before its URL is built.
 */
#include "XSIActionHelper.h"
#include <cstdlib>
#include <set>
#include <unistd.h>
#include "BaseHelper.h"
#include "CommonAPI.h"
#include "DeviceLib.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "trace.h"

static std::set<CXSIActionHelper*>& Helpers()
{
    // Never deleted, so a helper destroyed while the program exits can still erase itself.
    static auto* const helpers = new std::set<CXSIActionHelper*>;
    return *helpers;
}

static int OnProcessNetworkMsg(msgObject& msg)
{
    if (msg.wParam == 0)
        for (CXSIActionHelper* helper : Helpers())
            helper->OnNetworkException();
    return 0;
}

CXSIActionHelper* CXSIActionHelper::GetInstance()
{
    static auto* const instance = new CXSIActionHelper;
    return instance;
}

CXSIActionHelper::CXSIActionHelper(const std::string& fileName) : m_fileName(fileName)
{
    // Static, so the handler is registered once however many helpers are made; OnProcessNetworkMsg
    // passes the message on to each of them.
    static const CMessageHandlers messages{{BROAD_MSG_NETWORK_STATE, BROAD_MSG_NETWORK_STATE, OnProcessNetworkMsg}};
    Helpers().insert(this);
}

CXSIActionHelper::~CXSIActionHelper() { Helpers().erase(this); }

CXSIActionHelper::SActionMeta::~SActionMeta()
{
    // Covers requests that DoAction gives up after creating the file, for example when the body
    // cannot be saved or the action does not start.
    if (!path.empty() && !action)               // otherwise the action deletes the file
        unlink(path.c_str());
}

// The login

bool CXSIActionHelper::GetUserInfo(int line)
{
    // -1 keeps the login that the setters, or the last request for a real line, left behind.
    if (line == -1)
        return false;
    const auto text = [=](const char* key) {
        return configParser_GetConfigString(configParser_GetAccountConfigName(key, line));
    };
    m_userId = text("AccountBroadsoftXSIUserID");
    m_strPassword = text("AccountBroadsoftXSIPassword");
    // An empty address leaves a text ending in "://", by which DoAction recognises that no host is
    // configured.
    m_host = text("AccountBroadsoftXSIServerType") + "://" + text("AccountBroadsoftXSIHostAddr");
    m_port = strtoul(text("AccountBroadsoftXSIPort").c_str(), nullptr, 10);
    UpdateCmdURLPrefix();
    return true;
}

void CXSIActionHelper::SetUserId(const std::string& userId)
{
    m_userId = userId;
    UpdateCmdURLPrefix();
}

void CXSIActionHelper::SetHost(const std::string& host)
{
    m_host = host;
    UpdateCmdURLPrefix();
}

void CXSIActionHelper::SetPort(unsigned port)
{
    m_port = port;
    UpdateCmdURLPrefix();
}

void CXSIActionHelper::RemoveEndSlash(std::string& url)
{
    if (!url.empty() && (url.back() == '/' || url.back() == '\\'))
        url.pop_back();
}

void CXSIActionHelper::CheckAddEndSlash(std::string& url)
{
    if (!url.empty() && url.back() != '/')
        url += '/';
}

void CXSIActionHelper::UpdateCmdURLPrefix()
{
    m_cmdURLPrefix = m_host;
    RemoveEndSlash(m_cmdURLPrefix);
    if (m_port)
        m_cmdURLPrefix += ":" + std::to_string(m_port);
    m_cmdURLPrefix += "/com.broadsoft.xsi-actions/v2.0/user/" + CommonAPI_EscapeUrl(m_userId);
    CheckAddEndSlash(m_cmdURLPrefix);
}

std::string CXSIActionHelper::GetFullURL(const CXSIActionCmdBase* cmd) const
{
    return m_cmdURLPrefix + cmd->GetURISuffix();
}

// Requests

std::string CXSIActionHelper::GetUniqueTmpFileName() const
{
    std::string path = m_temporalDir + m_fileName + "XXXXXX";
    // Replaces the X's in place and creates the file, so the name is taken from here on.
    const int file = mkstemp(path.data());
    if (file < 0)
        return "";
    close(file);
    return path;
}

// Takes ownership of cmd whatever the outcome. On failure the command hears OnRequestError before
// this returns and is then deleted with the local list; requestId is written only on success.
XSI_RESULT CXSIActionHelper::DoAction(CXSIActionCmdBase* cmd, const std::string& group, int& requestId, int line)
{
    if (!cmd)
        return XSI_REFUSED;
    std::list<SActionMeta> started(1);
    SActionMeta& request = started.front();
    request.command.reset(cmd);
    request.group = group;
    request.line = line;
    const auto fail = [=](NS_TA::TaskActionErrorType error, XSI_RESULT result) {
        cmd->OnRequestError(error);
        return result;
    };
    const EActionMethod method = cmd->GetActionMethod();
    if (method < ACTION_POST || method > ACTION_DELETE)
        return fail(NS_TA::TA_NOT_RUN, XSI_REFUSED);
    GetUserInfo(line);
    const std::string url = GetFullURL(cmd);
    app_log(MODULE_XSI, 6, "CXSIActionHelper::DoAction: uri(%s), method(%d)\n", url.c_str(), method);
    if (m_userId.empty() || m_host.empty() || CommonAPI_EndsWith(m_host, "://"))
        return fail(NS_TA::TA_NOT_RUN, XSI_FAILED);
    if (!cmd->GetServiceName().empty()) {
        // Remembers whose settings were last asked for, by line and service. After a request as
        // Ann, a change as Carl is refused until a GET as Carl makes him the owner. An empty owner
        // lets the first change through.
        std::string& owner = m_owners[{line, cmd->GetServiceName()}];
        if (method != ACTION_GET && !owner.empty() && owner != m_userId)
            return fail(NS_TA::TA_NOT_RUN, XSI_FAILED);         // the settings were read for another user
        owner = m_userId;
    }
    if (!netIsNetworkReady())
        return fail(XSI_NO_NETWORK, XSI_FAILED);
    // The file carries the body of a POST or PUT, and its path is what OnXSIActionResponse
    // receives. A DELETE has no file, so its command gets an empty path.
    if (method != ACTION_DELETE) {
        request.path = GetUniqueTmpFileName();
        const bool hasBody = method == ACTION_POST || method == ACTION_PUT;
        if (request.path.empty() || (hasBody && !cmd->SaveRequestCmdToFile(request.path))) {
            app_log(MODULE_XSI, 4, "CXSIActionHelper(SaveRequestCmdToFile) failed(%s).\n", request.path.c_str());
            return fail(NS_TA::TA_NOT_RUN, XSI_FAILED);
        }
    }
    NS_TA::CNetworkFileAction* action = TaskAction_CreateNetworkFileAction(
        request.path.empty() ? "null" : request.path.c_str(), url.c_str());
    if (!action)
        return fail(NS_TA::TA_NOT_RUN, XSI_FAILED);
    action->SetTemporary(!request.path.empty());
    action->SetUsername(m_userId);
    action->SetPassword(m_strPassword);
    action->SetCharset(cmd->GetCharset());
    action->SetRead(method == ACTION_GET);
    action->SetPut(method == ACTION_PUT);
    action->SetDelete(method == ACTION_DELETE);
    request.action = NS_TA::StartAction(action, this);
    if (!request.action)
        return fail(NS_TA::TA_NOT_RUN, XSI_FAILED);
    requestId = request.requestId = ++m_lastRequestId;
    // Moves the list node itself, so nothing is copied and the local list has nothing left to
    // destroy.
    m_actions.splice(m_actions.end(), started);
    return XSI_STARTED;
}

std::list<CXSIActionHelper::SActionMeta>::iterator CXSIActionHelper::FindAction(const NS_TA::CTaskAction* action)
{
    auto request = m_actions.begin();
    while (request != m_actions.end() && request->action.get() != action)
        ++request;
    return request;
}

void CXSIActionHelper::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    const auto found = FindAction(action);
    if (found == m_actions.end())
        return;
    // Taken out first, so that the command can start or cancel requests, even all of them, without
    // destroying the entry in use here.
    std::list<SActionMeta> ended;
    ended.splice(ended.end(), m_actions, found);
    const SActionMeta& request = ended.front();
    CBaseHelper::ProcessCallback(action, request.line);
    if (action->IsOperationSucceed())
        request.command->OnXSIActionResponse(request.path);
    else
        request.command->OnRequestError(action->GetTaskActionErrorType());
}

void CXSIActionHelper::OnNetworkException()
{
    // With the list swapped out, a request that a command starts in reply joins the new m_actions
    // and is not ended by this loop.
    std::list<SActionMeta> ended;
    ended.swap(m_actions);
    for (const SActionMeta& request : ended)
        request.command->OnRequestError(XSI_NO_NETWORK);
}

void CXSIActionHelper::CancelSpecificRequest(int requestId)
{
    // Destroys the command without calling it; a callback that still arrives for its action is
    // ignored, as FindAction no longer finds it.
    m_actions.remove_if([=](const SActionMeta& request) { return request.requestId == requestId; });
}

void CXSIActionHelper::CancelGroupRequest(const std::string& group)
{
    m_actions.remove_if([&](const SActionMeta& request) { return request.group == group; });
}

void CXSIActionHelper::CancelAllRequest() { m_actions.clear(); }
