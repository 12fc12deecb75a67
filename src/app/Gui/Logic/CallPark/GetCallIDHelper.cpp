#include "absent.h"

#include "GetCallIDHelper.h"

void NotifyParkFailed(int localCallId, NS_TA::TaskActionErrorType error)
{
    Absent(__func__);
}

void GetCallIDHelper::GetCallID(CCallParkHelperBase* requester, const std::string& farEndNumber, int accountId)
{
    Absent(__func__);
}

void GetCallIDHelper::OnCallsSummaryCallBack(const std::list<std::string>& callIds)
{
    Absent(__func__);
}

void GetCallIDHelper::OnCallsDetialCallBark(const CallsDetial& detail)
{
    Absent(__func__);
}

void GetCallIDHelper::OnRequestError(NS_TA::TaskActionErrorType error)
{
    Absent(__func__);
}

void GetCallIDHelper::GetCallsDetial()
{
    Absent(__func__);
}

bool GetCallIDHelper::IsValidCalls(const CallsDetial& detail) const
{
    Absent(__func__);
    return {};
}
