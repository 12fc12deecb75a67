#include "AnywhereHttpActionHelper.h"
#include "AnywhereCmdParser.h"

XSI_RESULT CAnywhereHttpActionHelper::DoAction(IAnywhereCmdParser* cmd, int line)
{
    int requestId;
    return CXSIActionHelper::DoAction(cmd, "", requestId, line);
}

void CAnywhereHttpActionHelper::CancelLatestRequest()
{
    if (!m_actions.empty())
        m_actions.pop_back();
}
