#include "absent.h"

#include "AnywhereHttpActionHelper.h"

XSI_RESULT CAnywhereHttpActionHelper::DoAction(IAnywhereCmdParser* cmd, int line)
{
    Absent(__func__);
    return {};
}

void CAnywhereHttpActionHelper::CancelLatestRequest()
{
    Absent(__func__);
}
