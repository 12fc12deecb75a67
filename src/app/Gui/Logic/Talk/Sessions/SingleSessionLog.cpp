#include "absent.h"

#include "SingleSession.h"

void CSingleSession::SaveCallLog(CCallInfo* info, const std::string& forwardName, const std::string& forwardNumber)
{
    Absent(__func__);
}

void CSingleSession::BeforeDelSession()
{
    Absent(__func__);
}
