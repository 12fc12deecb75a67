#include "absent.h"

#include "PhoneCommands.h"

bool talklogic_CallOut(const char* number, const char* name, int accountId)
{
    Absent(__func__);
    return {};
}

bool talklogic_SessionExist()
{
    Absent(__func__);
    return {};
}

int dsskey_GetDsskeyType(int key, int unused)
{
    Absent(__func__);
    return {};
}

int dsskey_GetDsskeyLine(int key, int unused)
{
    Absent(__func__);
    return {};
}

void keyPadLock_LockAndNotify()
{
    Absent(__func__);
}

void keyPadLock_UnLock()
{
    Absent(__func__);
}

void xmlBrowser_Reboot()
{
    Absent(__func__);
}

void commonAPI_ResetFactory()
{
    Absent(__func__);
}

void xmlBrowser_RemoveAllHistory()
{
    Absent(__func__);
}

void xmlBrowser_RemoveDailHistory()
{
    Absent(__func__);
}

void xmlBrowser_ClearDirectory()
{
    Absent(__func__);
}
