#include "AnywhereHttpActionHelper.h"
#include "AnywhereCmdParser.h"

XSI_RESULT CAnywhereHttpActionHelper::DoAction(IAnywhereCmdParser* cmd, int line)
{
    int requestId;
    return CXSIActionHelper::DoAction(cmd, "", requestId, line);
}

int CAnywhereHttpActionHelper::CancelLatestRequest()
{
    if (m_actions.empty())
        return 0;
    const int type = static_cast<const IAnywhereCmdParser&>(*m_actions.back().command).GetActionType();
    m_actions.pop_back();
    return type;
}
