#include "absent.h"

#include "CallFeatureKeys.h"
#include "DssKeyKinds.h"

bool CDssKeyHold::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyPublicHold::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyPrivateHold::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyGroupListen::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyTransfer::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyConf::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyRecord::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyForward::OnKeyPress()
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyForward::GetDataForUI()
{
    Absent(__func__);
    return {};
}

bool CDssKeyDND::OnKeyPress()
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyDND::GetDataForUI()
{
    Absent(__func__);
    return {};
}

bool CDssKeyCallReturn::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyPrefix::OnKeyPress()
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyPrefix::GetDataForUI()
{
    Absent(__func__);
    return {};
}

bool CDssKeyRetrievePark::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyCustom::OnKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDssKeyCustom::OnTimer(uintptr_t timer)
{
    Absent(__func__);
    return {};
}

int CDssKeyCustom::GetCustomStatus()
{
    Absent(__func__);
    return {};
}

const DssKeyKinds& callFeatureKeyKinds()
{
    Absent(__func__);
    return Nothing<const DssKeyKinds>();
}
