#include "absent.h"

#include "HotDesking.h"

CHotDesking* CHotDesking::GetInstance()
{
    static auto* const instance = new CHotDesking;
    return instance;
}

int CHotDesking::Init()
{
    Absent(__func__);
    return {};
}

void CHotDesking::StartLocalHotDesking()
{
    Absent(__func__);
}

void CHotDesking::ProcessLocalHotDesking()
{
    Absent(__func__);
}

void CHotDesking::SetHotDesk(const HotDeskBaseData& data)
{
    Absent(__func__);
}

bool CHotDesking::OnTimer(uintptr_t timer)
{
    Absent(__func__);
    return {};
}
