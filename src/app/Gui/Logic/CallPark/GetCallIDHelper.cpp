#include "GetCallIDHelper.h"
#include <algorithm>
#include "CallParkManager.h"
#include "CommonAPI.h"
#include "XSIDocument.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "serviceapi.h"
#include "trace.h"
#include "XSIActionCmdBase.h"

void NotifyParkFailed(int localCallId, NS_TA::TaskActionErrorType error)
{
    std::string text;
    CXSIActionCmdBase::GetFailCodeString(text, error);
    text = "Park Failed:" + text;
    app_log(MODULE_PARKING, 6, "strFail = %s\n", text.c_str());
    EtlMsgHandler_NotifyAppEx(false, CALLPARK_FAILED, localCallId, 0, static_cast<int>(text.size()) + 1, text.c_str());
}

namespace {

// Both ask and send nothing.
class CSearchCmd : public CXSIActionCmdBase {
public:
    explicit CSearchCmd(GetCallIDHelper& search) : CXSIActionCmdBase(ACTION_GET), m_search(search) {}
    bool SaveRequestCmdToFile(const std::string&) override { return true; }
    void OnRequestError(NS_TA::TaskActionErrorType error) override { m_search.OnRequestError(error); }

protected:
    GetCallIDHelper& m_search;
};

class CAllCallsSummaryActionCmd : public CSearchCmd {
public:
    using CSearchCmd::CSearchCmd;
    std::string GetURISuffix() const override { return "calls"; }
    void OnXSIActionResponse(const std::string& path) override
    {
        pugi::xml_document document;
        std::list<std::string> callIds;
        LoadXSIDocument(document, path);
        for (const pugi::xml_node& call : document.child("Calls").children("call"))
            if (*call.child_value("callId"))
                callIds.push_back(call.child_value("callId"));
        m_search.OnCallsSummaryCallBack(callIds);
    }
};

class CCallsDetialActionCmd : public CSearchCmd {
public:
    CCallsDetialActionCmd(GetCallIDHelper& search, const std::string& callId) : CSearchCmd(search), m_callId(callId) {}
    std::string GetURISuffix() const override { return "calls/" + CommonAPI_EscapeUrl(m_callId); }
    void OnXSIActionResponse(const std::string& path) override
    {
        pugi::xml_document document;
        LoadXSIDocument(document, path);
        const pugi::xml_node call = document.document_element();
        m_search.OnCallsDetialCallBark({call.child_value("callId"), call.child("remoteParty").child_value("userDN")});
    }

private:
    const std::string m_callId;
};

std::string DigitsOf(std::string number)
{
    number.erase(std::remove_if(number.begin(), number.end(), [](char c) { return c < '0' || c > '9'; }), number.end());
    return number;
}

}

void GetCallIDHelper::GetCallID(CCallParkHelperBase* requester, const std::string& farEndNumber, int accountId)
{
    m_requester = requester;
    m_farEndNumber = farEndNumber;
    m_accountId = accountId;
    int requestId;
    XSIActionHelper_DoAction(new CAllCallsSummaryActionCmd(*this), "", requestId, accountId);
}

void GetCallIDHelper::OnCallsSummaryCallBack(const std::list<std::string>& callIds)
{
    m_firstCallId.clear();
    m_callIds = callIds;
    if (callIds.size() == 1)
        m_requester->ProcessCallIDCallBack(callIds.front());
    else
        GetCallsDetial();
}

// When no number fits it is the first call that has a far end.
void GetCallIDHelper::GetCallsDetial()
{
    if (m_callIds.empty()) {
        if (m_firstCallId.empty())
            NotifyParkFailed(m_localCallId, NS_TA::TA_NOT_RUN);
        m_requester->ProcessCallIDCallBack(m_firstCallId);
        return;
    }
    const std::string next = m_callIds.front();
    m_callIds.pop_front();
    int requestId;
    XSIActionHelper_DoAction(new CCallsDetialActionCmd(*this, next), "", requestId, m_accountId);
}

bool GetCallIDHelper::IsValidCalls(const CallsDetial& detail) const
{
    const std::string number = DigitsOf(detail.userDN), farEnd = DigitsOf(m_farEndNumber);
    return !number.empty() && !farEnd.empty() &&
           (CommonAPI_EndsWith(number, farEnd) || CommonAPI_EndsWith(farEnd, number));
}

void GetCallIDHelper::OnCallsDetialCallBark(const CallsDetial& detail)
{
    if (!detail.callId.empty() && IsValidCalls(detail))
        return m_requester->ProcessCallIDCallBack(detail.callId);
    if (m_firstCallId.empty() && !detail.userDN.empty())
        m_firstCallId = detail.callId;
    GetCallsDetial();
}

void GetCallIDHelper::OnRequestError(NS_TA::TaskActionErrorType error)
{
    NotifyParkFailed(m_localCallId, error);
    m_requester->ProcessCallIDCallBack("");
}
