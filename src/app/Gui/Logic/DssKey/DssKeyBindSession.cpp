#include "absent.h"

#include "DssKeyBindSession.h"

CDssKeyBindSession::~CDssKeyBindSession()
{
    Absent(__func__);
}

void CDssKeyBindSession::ProcessUnbindDsskey()
{
    Absent(__func__);
}

void CDssKeyBindSession::SetLineStatus(Dsskey_Status status, Dsskey_Status low, Dsskey_Status high)
{
    Absent(__func__);
}

void CDssKeyBindSession::RemoveLineStatus(Dsskey_Status low, Dsskey_Status high)
{
    Absent(__func__);
}

bool CDssKeyBindSession::CallOutByDsskey()
{
    Absent(__func__);
    return {};
}
