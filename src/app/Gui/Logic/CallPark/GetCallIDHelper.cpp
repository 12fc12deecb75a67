#include "GetCallIDHelper.h"
#include <algorithm>
#include "CallParkManager.h"
#include "CommonAPI.h"
#include "XSIDocument.h"
#include "callcore.h"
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

// Base of both queries, which have no request body.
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

// Digits without leading zeros, since the server may write the country code instead: 030… is +4930….
std::string DigitsOf(std::string number)
{
    number.erase(std::remove_if(number.begin(), number.end(), [](char c) { return c < '0' || c > '9'; }), number.end());
    return number.erase(0, number.find_first_not_of('0'));
}

// How well two numbers match; 0: they belong to different parties.
size_t Similarity(const std::string& one, const std::string& other)
{
    const std::string a = DigitsOf(one), b = DigitsOf(other);
    const bool fit = CommonAPI_EndsWith(a, b) || CommonAPI_EndsWith(b, a);
    return fit ? 2 * std::min(a.size(), b.size()) + (a == b && !a.empty()) : 0;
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

void GetCallIDHelper::Answer(const std::string& callId)
{
    m_requester->ProcessCallIDCallBack(talkLogic_IsExistThisCall(m_localCallId) ? callId : "");
}

void GetCallIDHelper::OnCallsSummaryCallBack(const std::list<std::string>& callIds)
{
    m_matches.clear();
    m_candidates.clear();
    m_callIds = callIds;
    if (callIds.size() == 1 && talkLogic_GetFarEndsBeside(m_localCallId).empty())
        Answer(callIds.front());
    else
        GetCallsDetial();
}

// Asks for the details of the next call; after the last one, answers. If no number matches, the answer is the only call
// whose far end is not that of another call of the phone.
void GetCallIDHelper::GetCallsDetial()
{
    if (m_callIds.empty()) {
        const std::list<std::string>& found = m_matches.empty() ? m_candidates : m_matches;
        const bool isClear = found.size() == 1;
        if (!isClear)
            NotifyParkFailed(m_localCallId, NS_TA::TA_NOT_RUN);
        Answer(isClear ? found.front() : "");
        return;
    }
    const std::string next = m_callIds.front();
    m_callIds.pop_front();
    int requestId;
    XSIActionHelper_DoAction(new CCallsDetialActionCmd(*this, next), "", requestId, m_accountId);
}

bool GetCallIDHelper::IsValidCalls(const CallsDetial& detail) const
{
    return Similarity(detail.userDN, m_farEndNumber) > MaxSimilarity(detail);
}

size_t GetCallIDHelper::MaxSimilarity(const CallsDetial& detail) const
{
    size_t most = 0;
    for (const std::string& number : talkLogic_GetFarEndsBeside(m_localCallId))
        most = std::max(most, Similarity(detail.userDN, number));
    return most;
}

void GetCallIDHelper::OnCallsDetialCallBark(const CallsDetial& detail)
{
    const bool hidesNumber = DigitsOf(m_farEndNumber).empty();
    const bool hasFarEnd = !detail.userDN.empty() || hidesNumber;
    if (!detail.callId.empty() && IsValidCalls(detail))
        m_matches.push_back(detail.callId);
    else if (!detail.callId.empty() && hasFarEnd && Similarity(detail.userDN, m_farEndNumber) == MaxSimilarity(detail))
        m_candidates.push_back(detail.callId);
    GetCallsDetial();
}

void GetCallIDHelper::OnRequestError(NS_TA::TaskActionErrorType error)
{
    NotifyParkFailed(m_localCallId, error);
    m_requester->ProcessCallIDCallBack("");
}
