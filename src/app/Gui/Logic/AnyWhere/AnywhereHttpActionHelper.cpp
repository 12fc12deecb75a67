#include "AnywhereHttpActionHelper.h"
#include "AnywhereCmdParser.h"

XSI_RESULT CAnywhereHttpActionHelper::DoAction(IAnywhereCmdParser* cmd, int line)
{
    const ANYWHERE_ACTION type = cmd->GetActionType();
    const std::string group = std::to_string(type);
    if (type == ANYWHERE_GET_LIST || type == ANYWHERE_GET_DETAIL)
        CancelGroupRequest(group);
    int requestId;
    return CXSIActionHelper::DoAction(cmd, group, requestId, line);
}

int CAnywhereHttpActionHelper::CancelLatestRequest()
{
    if (m_actions.empty())
        return 0;
    const int type = static_cast<const IAnywhereCmdParser&>(*m_actions.back().command).GetActionType();
    m_actions.pop_back();
    return type;
}
