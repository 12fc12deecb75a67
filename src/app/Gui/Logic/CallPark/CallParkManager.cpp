/*
 * Parks and retrieves calls through XSI actions. For each request the manager creates a helper and
 * owns it in m_helpers. A park helper first has m_search look up the server's id of the call,
 * which arrives in ProcessCallIDCallBack, and then sends an action command; a retrieve helper
 * sends its command at once. Then the helper posts CALLPARK_HELPER_DONE with its id, and the
 * manager deletes it. The command reports the server's answer itself, so it carries copies of what
 * it needs.
 */
#include "CallParkManager.h"
#include "CommonAPI.h"
#include "ParkSIPMSGHelper.h"
#include "TalkUI.h"
#include "XSIActionCmdBase.h"
#include "XSIDocument.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "serviceapi.h"
#include "trace.h"

namespace {

// With extension 701, "calls/parkretrieve" becomes "calls/parkretrieve?address=701"; without an
// extension no address is added.
std::string WithAddress(const std::string& url, const std::string& extension)
{
    return extension.empty() ? url : url + "?address=" + CommonAPI_EscapeUrl(extension);
}

class CCallParkActionCmd : public CXSIActionCmdBase {
public:
    CCallParkActionCmd(int localCallId, const std::string& callId, const std::string& parkTo)
        : CXSIActionCmdBase(ACTION_PUT), m_localCallId(localCallId), m_callId(callId), m_parkTo(parkTo)
    {
    }
    std::string GetURISuffix() const override
    {
        return WithAddress("calls/" + CommonAPI_EscapeUrl(m_callId) + "/Park", m_parkTo);
    }
    // Writes no file, since the URL already holds the call and the target.
    bool SaveRequestCmdToFile(const std::string&) override { return true; }
    // Failures go out under the local call id, which the rest of the phone knows, rather than the
    // server's id.
    void OnRequestError(NS_TA::TaskActionErrorType error) override { NotifyParkFailed(m_localCallId, error); }
    void OnXSIActionResponse(const std::string&) override
    {
        talkUI_Tell(m_parkTo.empty() ? "Parked" : "Parked at " + m_parkTo);
    }

protected:
    // Copies rather than references to the helper, which may be deleted before the server answers.
    const int m_localCallId;
    const std::string m_callId, m_parkTo;
};

// Differs from a normal park in its URL only. The empty target makes the inherited answer say just
// "Parked".
class CGroupCallParkActionCmd : public CCallParkActionCmd {
public:
    CGroupCallParkActionCmd(int localCallId, const std::string& callId) : CCallParkActionCmd(localCallId, callId, "") {}
    std::string GetURISuffix() const override { return "calls/" + CommonAPI_EscapeUrl(m_callId) + "/GroupCallPark"; }
};

class CRetrieveParkActionCmd : public CXSIActionCmdBase {
public:
    explicit CRetrieveParkActionCmd(const std::string& extension)
        : CXSIActionCmdBase(ACTION_POST), m_extension(extension) {}
    std::string GetURISuffix() const override { return WithAddress("calls/parkretrieve", m_extension); }
    // Writes the request body as XML. The element callid holds the extension, and the tracking id
    // stays empty.
    bool SaveRequestCmdToFile(const std::string& path) override
    {
        pugi::xml_document document;
        pugi::xml_node root = NewXSIDocument(document, "CallStartInfo", GetCharset());
        AddXSIText(root, "callid", m_extension);
        AddXSIText(root, "externalTrackingId", "");
        return SaveXSIDocument(document, path);
    }
    void OnRequestError(NS_TA::TaskActionErrorType) override
    {
        constexpr char kText[] = "Retrieve Failed.";
        // The size from sizeof includes the terminating null.
        EtlMsgHandler_NotifyAppEx(false, CALLPARK_RETRIEVE_FAILED, 0, 0, sizeof kText, kText);
    }
    void OnXSIActionResponse(const std::string&) override {}

private:
    const std::string m_extension;
};

// Keeps neither the command nor the request id, so an action cannot be followed or cancelled from
// here. The outcome reaches the command's own virtual methods.
void Send(CXSIActionCmdBase* cmd, int accountId)
{
    int requestId;
    XSIActionHelper_DoAction(cmd, "", requestId, accountId);
}

}

// Counts up from 1 without reuse, so a late message cannot hit a newer helper.
static long NextId()
{
    static long last = 0;
    return ++last;
}

CCallParkHelperBase::CCallParkHelperBase() : m_id(NextId()) {}

CCallParkManager* GetCallParkManager()
{
    // Never deleted, so the message handlers can reach the manager until the program ends.
    static auto* const manager = new CCallParkManager;
    return manager;
}

// Helpers

void CCallParkHelperBase::ProcessCallIDCallBack(const std::string&) {}

// Asks for deletion by message instead of deleting, because the helper is still inside its own
// method at this point.
void CCallParkHelperBase::OnProcessCmdFinish() const { EtlMsgHandler_NotifyApp(false, CALLPARK_HELPER_DONE, m_id, 0); }

void CCallParkCmdHelper::DoCallPark(int localCallId, const std::string& parkTo, const std::string& farEndNumber,
                                    int accountId)
{
    // Everything the callback reads has to be stored before GetCallID, which may call back before
    // it returns.
    m_parkTo = parkTo;
    m_localCallId = localCallId;
    m_accountId = accountId;
    m_search.SetLocalCallerId(localCallId);
    m_search.GetCallID(this, farEndNumber, accountId);
}

void CCallParkCmdHelper::ProcessCallIDCallBack(const std::string& callId)
{
    app_log(MODULE_PARKING, 6, "CCallParkCmdHelper Do Call Park CallID=%s, Extension=%s, AccountID=%d\n",
            callId.c_str(), m_parkTo.c_str(), m_accountId);
    // An empty id means that the call was not found. Then nothing is sent, but the helper must
    // still finish or it would stay in the list.
    if (!callId.empty())
        Send(new CCallParkActionCmd(m_localCallId, callId, m_parkTo), m_accountId);
    OnProcessCmdFinish();
}

// Follows the same steps as DoCallPark without a target: store first, then search.
void CGroupCallParkCmdHelper::DoGroupCallPark(int localCallId, const std::string& farEndNumber, int accountId)
{
    m_localCallId = localCallId;
    m_accountId = accountId;
    m_search.SetLocalCallerId(localCallId);
    m_search.GetCallID(this, farEndNumber, accountId);
}

void CGroupCallParkCmdHelper::ProcessCallIDCallBack(const std::string& callId)
{
    app_log(MODULE_PARKING, 6, "CGroupCallParkCmdHelper Do Call Park CallID=%s, AccountID=%d\n", callId.c_str(),
            m_accountId);
    if (!callId.empty())
        Send(new CGroupCallParkActionCmd(m_localCallId, callId), m_accountId);
    // Needed on both paths, with or without a call id.
    OnProcessCmdFinish();
}

// The extension is all it needs, so there is no search and the helper is finished as soon as the
// command is sent.
void CRetrieveParkCmdHelper::DoRetrieveParkPark(const std::string& extension, int accountId)
{
    app_log(MODULE_PARKING, 6, "CRetrieveParkCmdHelper Do Retrieve Park Extension=%s, AccountID=%d\n",
            extension.c_str(), accountId);
    Send(new CRetrieveParkActionCmd(extension), accountId);
    OnProcessCmdFinish();
}

// The manager

static int callParkProcessMSG(msgObject& msg)
{
    GetCallParkManager()->ProcessCallParkMSG(msg);
    return 0;
}

// Park notices are handled only from the time the manager exists, so GetCallParkManager has to be
// called once before they can arrive.
CCallParkManager::CCallParkManager()
{
    static const CMessageHandlers messages{
        {PHONE_MSG_PARK_NOTIFY, PHONE_MSG_PARK_NOTIFY, callParkProcessMSG},
        {CALLPARK_HELPER_DONE,  CALLPARK_HELPER_DONE,  callParkProcessMSG},
    };
}

// Adds the helper to the list before its search starts, since the search may end at once.
template <class Helper>
static Helper& Add(std::list<std::unique_ptr<CCallParkHelperBase>>& helpers)
{
    // The list holds pointers, so the returned reference stays valid while other helpers come and
    // go, until this one is removed.
    auto* helper = new Helper;
    helpers.emplace_back(helper);
    return *helper;
}

void CCallParkManager::CallPark(int localCallId, const std::string& parkTo, const std::string& farEndNumber,
                                int accountId)
{
    Add<CCallParkCmdHelper>(m_helpers).DoCallPark(localCallId, parkTo, farEndNumber, accountId);
}

void CCallParkManager::GroupCallPark(int localCallId, const std::string& farEndNumber, int accountId)
{
    Add<CGroupCallParkCmdHelper>(m_helpers).DoGroupCallPark(localCallId, farEndNumber, accountId);
}

void CCallParkManager::RetrieveCallPark(const std::string& extension, int accountId)
{
    Add<CRetrieveParkCmdHelper>(m_helpers).DoRetrieveParkPark(extension, accountId);
}

// Park notices go to ParkSIPMSGHelper; a finished helper is found by the id in wParam.
void CCallParkManager::ProcessCallParkMSG(msgObject& msg)
{
    if (msg.id == PHONE_MSG_PARK_NOTIFY)
        ParkSIPMSGHelper::ProcessParkSIPMsg(msg);
    else if (msg.id == CALLPARK_HELPER_DONE)
        ClearCmdHelperByID(static_cast<long>(msg.wParam));
}

void CCallParkManager::ClearCmdHelperByID(long id)
{
    // Ids are unique, so at most one helper goes, and an unknown id changes nothing. Removing it
    // from the list also deletes it.
    m_helpers.remove_if([=](const auto& helper) { return helper->GetID() == id; });
}
