#include "absent.h"

#include "DssKeyTypes.h"
#include "awaymode.h"

int fwd_dnd_Init()
{
    Absent(__func__);
    return {};
}

int fwd_IsForwadActive()
{
    Absent(__func__);
    return {};
}

int fwd_IsCustomMode()
{
    Absent(__func__);
    return {};
}

int fwd_IsForwardOn(int account, int type)
{
    Absent(__func__);
    return {};
}

const FWDElem* fwd_GetFWDElemData(int account, ForwardType type)
{
    Absent(__func__);
    return {};
}

int fwd_GetCallForwardTarget(int account, int type, std::string& target)
{
    Absent(__func__);
    return {};
}

int fwd_ForwardIncomingCall(int account, int call, ForwardType type)
{
    Absent(__func__);
    return {};
}

int fwd_BeAllowForwardTo(const char* number)
{
    Absent(__func__);
    return {};
}

int fwd_OnProgrammableKeyPress()
{
    Absent(__func__);
    return {};
}

int fwd_OnDssKeyPress(DSSKEYINFO key, const char* target)
{
    Absent(__func__);
    return {};
}

int fwd_EnabledFWD()
{
    Absent(__func__);
    return {};
}

int fwd_DisabledFWD()
{
    Absent(__func__);
    return {};
}

int fwd_SyncForwardData(int account, ForwardType type, int on, const std::string& target, int ringCount)
{
    Absent(__func__);
    return {};
}

int fwd_IsForwardSync(int account, ForwardType type)
{
    Absent(__func__);
    return {};
}

int fwd_ResetSyncStatus(int account)
{
    Absent(__func__);
    return {};
}

int fwd_UpdateMultiFWD(int keyIndex, const char* target)
{
    Absent(__func__);
    return {};
}

int fwd_IsMultiFWDOn()
{
    Absent(__func__);
    return {};
}

int fwd_MultiFWDOn(DSSKEYINFO key, const char* target)
{
    Absent(__func__);
    return {};
}

void fwd_MultiFWDOff()
{
    Absent(__func__);
}

int dnd_IsDNDActive()
{
    Absent(__func__);
    return {};
}

int dnd_IsCustomMode()
{
    Absent(__func__);
    return {};
}

int dnd_IsDNDOn(int account)
{
    Absent(__func__);
    return {};
}

int dnd_On(int account)
{
    Absent(__func__);
    return {};
}

int dnd_OnAll()
{
    Absent(__func__);
    return {};
}

int dnd_Off(int account)
{
    Absent(__func__);
    return {};
}

int dnd_OffAll()
{
    Absent(__func__);
    return {};
}

int dnd_OnProgrammableKeyPress()
{
    Absent(__func__);
    return {};
}

int dnd_OnDssKeyPress(int key)
{
    Absent(__func__);
    return {};
}

int dnd_EnabledDND()
{
    Absent(__func__);
    return {};
}

int dnd_DisabledDND()
{
    Absent(__func__);
    return {};
}

int dnd_SyncDNDData(int account, int on)
{
    Absent(__func__);
    return {};
}

int dnd_IsDNDSync(int account)
{
    Absent(__func__);
    return {};
}

int dnd_ResetSyncStatus(int account)
{
    Absent(__func__);
    return {};
}
