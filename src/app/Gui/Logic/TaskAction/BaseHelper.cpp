/*
 * Remembers for each line whether its last action was refused with 401, counting a line without a
 * result as available, and broadcasts a change when an action succeeds while a notice is
 * requested.
 */
#include "BaseHelper.h"
#include "TaskAction.h"
#include "etlMsgHandler.h"
#include "messages.h"

std::map<int, bool> CBaseHelper::m_map;
bool CBaseHelper::m_bNotifXSIChange = false;

bool CBaseHelper::IsXsiAvailable(int line)
{
    const auto known = m_map.find(line);
    return known == m_map.end() || known->second;
}

void CBaseHelper::ProcessCallback(NS_TA::CTaskAction* action, int line)
{
    constexpr int kRefused = 401;
    if (!action)
        return;
    m_map[line] = action->GetTaskActionErrorType() != kRefused;
    const bool notice = m_bNotifXSIChange && action->IsOperationSucceed();
    // Cleared after a failure too, so a request covers only the next action, whichever line that
    // is for.
    SetXSINotif(false);
    if (notice)
        EtlMsgHandler_NotifyApp(false, BROAD_MSG_CONFIG_CHANGE, ST_XSI, 0);
}

void CBaseHelper::SetXSINotif(bool on)
{
    m_bNotifXSIChange = on;
    if (const auto first = m_map.find(0); on && first != m_map.end())
        first->second = true;
}
