#include "absent.h"

#include "CallParkKey.h"
#include "DssKeyKinds.h"

bool CDssKeyCallPark::OnKeyPress()
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyCallPark::GetDataForUI()
{
    Absent(__func__);
    return {};
}

CallOut_Param CDssKeyCallPark::GetCallOutParam() const
{
    Absent(__func__);
    return {};
}

void CDssKeyCallPark::UpdateRemoteStatus(uint8_t status)
{
    Absent(__func__);
}

void CDssKeyCallPark::ForceUpdate()
{
    Absent(__func__);
}

bool CDssKeyCallPark::IsCallParkUsable() const
{
    Absent(__func__);
    return {};
}

void CDssKeyCallPark::SetCallPark()
{
    Absent(__func__);
}

void CDssKeyCallPark::BlindTransferForCallpark(CSingleSession* session, const std::string& number)
{
    Absent(__func__);
}

bool CDssKeyCallPark::CanFetchPark() const
{
    Absent(__func__);
    return {};
}

bool CDssKeyCallPark::ParkInTalking()
{
    Absent(__func__);
    return {};
}

const DssKeyKinds& callParkKeyKinds()
{
    Absent(__func__);
    return Nothing<const DssKeyKinds>();
}
