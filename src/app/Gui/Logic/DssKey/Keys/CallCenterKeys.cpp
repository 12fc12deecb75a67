#include "absent.h"

#include "CallCenterKeys.h"
#include "DssKeyKinds.h"
#include "KeyMessages.h"

void RegisterAcdMSGHandler()
{
    Absent(__func__);
}

void CDssKeyACD::InitDssKeyImpl(const DssKeyLogicData& record)
{
    Absent(__func__);
}

bool CDssKeyACD::OnKeyPress()
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyACD::GetDataForUI()
{
    Absent(__func__);
    return {};
}

bool CDssKeyACD::OnTimer(uintptr_t timer)
{
    Absent(__func__);
    return {};
}

void CDssKeyACD::ProcessACDStatus(ACD_STATUS status)
{
    Absent(__func__);
}

bool CDssKeyHoteling::OnKeyPress()
{
    Absent(__func__);
    return {};
}

void CDssKeyHoteling::ProcessHotelingStatus(bool loggedIn)
{
    Absent(__func__);
}

bool CDsskeyACDTrace::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDsskeyDispositionCode::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDsskeyEmergencyEscalation::OnKeyPress()
{
    Absent(__func__);
    return {};
}

void FlashACDStatus(int keyIndex, ACD_STATUS status)
{
    Absent(__func__);
}

void FlashHotelingStatus(bool loggedIn)
{
    Absent(__func__);
}

void SetAutoACDAvailTimer()
{
    Absent(__func__);
}

int OnACDMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int OnHotelingMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

const DssKeyKinds& callCenterKeyKinds()
{
    Absent(__func__);
    return Nothing<const DssKeyKinds>();
}
