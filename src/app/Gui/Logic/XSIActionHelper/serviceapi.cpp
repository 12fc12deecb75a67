#include "absent.h"

#include "serviceapi.h"

XSI_RESULT XSIActionHelper_DoAction(CXSIActionCmdBase* cmd, const std::string& group, int& requestId, int line)
{
    Absent(__func__);
    return {};
}

void XSIActionHelper_SetUserInfo(const char* userId, const char* password, const char* host, unsigned port)
{
    Absent(__func__);
}

void XSIActionHelper_CancelSpecificRequest(int requestId)
{
    Absent(__func__);
}

void XSIActionHelper_CancelGroupRequest(const char* group)
{
    Absent(__func__);
}

void XSIActionHelper_CancelAllRequest()
{
    Absent(__func__);
}
