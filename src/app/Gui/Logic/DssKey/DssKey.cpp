#include "absent.h"

#include "DssKey.h"

CDssKey::~CDssKey()
{
    Absent(__func__);
}

void CDssKey::InitDssKey(int keyIndex, const CDssKeyModule* module)
{
    Absent(__func__);
}

DssKeyLogicData CDssKey::GetDataForUI()
{
    Absent(__func__);
    return {};
}

void CDssKey::LightCtrl(int light, bool pageFlash)
{
    Absent(__func__);
}

void CDssKey::UpdateStatus(int status)
{
    Absent(__func__);
}

void CDssKey::SetLight(int light, int level)
{
    Absent(__func__);
}

void CDssKey::ReturnToCalls()
{
    Absent(__func__);
}
