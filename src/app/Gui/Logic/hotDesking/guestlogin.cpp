#include "guestlogin.h"
#include "HotDesking.h"

static CHotDesking& hotDesking() { return *CHotDesking::GetInstance(); }

int hotDesking_Init() { return hotDesking().Init(); }
int hotDesking_IsLogonWizard() { return hotDesking().IsLogonWizard(); }
bool hotDesking_AsksPassword() { return hotDesking().AsksPassword(); }
void hotDesking_Enter(const char* text, int)
{
    if (!text)
        hotDesking().StartLocalHotDesking();
}
void HotDesk_ClearAccount() { hotDesking().ProcessLocalHotDesking(); }
void HotDesk_Save(const HotDeskBaseData& data) { hotDesking().SetHotDesk(data); }
