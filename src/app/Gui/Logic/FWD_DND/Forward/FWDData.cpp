#include "absent.h"

#include "FWDData.h"

bool CFWDData::IsValidFWDType(int type)
{
    Absent(__func__);
    return {};
}

bool CFWDData::SetForwardElem(ForwardType type, bool on, const char* target, const Code_Info_s* codes,
                              const int* ringCount)
{
    Absent(__func__);
    return {};
}

const FWDElem* CFWDData::GetForwardElem(ForwardType type) const
{
    Absent(__func__);
    return {};
}

FWDElem* CFWDData::GetForwardElemW(ForwardType type)
{
    Absent(__func__);
    return {};
}

int CFWDData::GetForwardType() const
{
    Absent(__func__);
    return {};
}

void CFWDData::RemainFwdType()
{
    Absent(__func__);
}

void CFWDData::RemoveSyncSendTypes(int types)
{
    Absent(__func__);
}

void CFWDData::SyncToServer(int account)
{
    Absent(__func__);
}

void CFWDData::SendFeatureCode(int account)
{
    Absent(__func__);
}

void CFWDData::SendActionURL(int account)
{
    Absent(__func__);
}
