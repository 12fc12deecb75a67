#include "absent.h"

#include "guestlogin.h"

int hotDesking_Init()
{
    Absent(__func__);
    return {};
}

int hotDesking_IsLogonWizard()
{
    Absent(__func__);
    return {};
}

void hotDesking_Enter(const char* text, int value)
{
    Absent(__func__);
}

void HotDesk_ClearAccount()
{
    Absent(__func__);
}

void HotDesk_Save(const HotDeskBaseData& data)
{
    Absent(__func__);
}
