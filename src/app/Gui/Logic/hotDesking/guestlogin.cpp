/*
 * Offers the single CHotDesking object as plain functions, so callers need not know its class.
 */
#include "guestlogin.h"
#include "HotDesking.h"

static CHotDesking& Guests() { return *CHotDesking::GetInstance(); }

int hotDesking_Init() { return Guests().Init(); }
int hotDesking_IsLogonWizard() { return Guests().IsLogonWizard(); }
bool hotDesking_AsksPassword() { return Guests().AsksPassword(); }
// Only a null text opens the base message; a string, even an empty one, does nothing.
void hotDesking_Enter(const char* text, int)
{
    if (!text)
        Guests().StartLocalHotDesking();
}
void HotDesk_ClearAccount() { Guests().ProcessLocalHotDesking(); }
void HotDesk_Save(const HotDeskBaseData& data) { Guests().SetHotDesk(data); }
