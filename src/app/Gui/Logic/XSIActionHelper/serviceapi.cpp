/*
 * Plain functions that lead to the one shared CXSIActionHelper, so their callers use the same
 * login and the same list of requests.
 */
#include "serviceapi.h"
#include "XSIActionHelper.h"

XSI_RESULT XSIActionHelper_DoAction(CXSIActionCmdBase* cmd, const std::string& group, int& requestId, int line)
{
    return CXSIActionHelper::GetInstance()->DoAction(cmd, group, requestId, line);
}

void XSIActionHelper_SetUserInfo(const char* userId, const char* password, const char* host, unsigned port)
{
    CXSIActionHelper& helper = *CXSIActionHelper::GetInstance();
    // A std::string cannot be made from a null pointer, so null becomes empty text; DoAction fails
    // while user or host is empty.
    helper.SetUserId(userId ? userId : "");
    helper.SetPassword(password ? password : "");
    helper.SetHost(host ? host : "");
    helper.SetPort(port);
}

void XSIActionHelper_CancelSpecificRequest(int requestId)
{
    CXSIActionHelper::GetInstance()->CancelSpecificRequest(requestId);
}
void XSIActionHelper_CancelGroupRequest(const char* group)
{
    CXSIActionHelper::GetInstance()->CancelGroupRequest(group ? group : "");
}
void XSIActionHelper_CancelAllRequest() { CXSIActionHelper::GetInstance()->CancelAllRequest(); }
