#include "absent.h"

#include "LocalConfSession.h"

bool CLocalConfSession::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

void CLocalConfSession::SplitConf()
{
    Absent(__func__);
}

void CLocalConfSession::ExitSessionAndSub()
{
    Absent(__func__);
}

bool CLocalConfSession::IsAllowTranOthersAfterExit() const
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::TranAfterConfExit()
{
    Absent(__func__);
    return {};
}

bool CLocalConfSession::RemoveConfParty(int callId)
{
    Absent(__func__);
    return {};
}

void CLocalConfSession::EstablishNewDial()
{
    Absent(__func__);
}
