#include "absent.h"

#include "DssKeyBLF.h"
#include "Keys/DssKeyKinds.h"

bool CDssKeyBLFBase::OnKeyPress()
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyBLFBase::GetDataForUI()
{
    Absent(__func__);
    return {};
}

void CDssKeyBLFBase::UpdateRemoteStatus(uint8_t status)
{
    Absent(__func__);
}

void CDssKeyBLFBase::ForceUpdate()
{
    Absent(__func__);
}

int CDssKeyBLFBase::MapStatusToUI(int status)
{
    Absent(__func__);
    return {};
}

bool CDssKeyBLF::OnKeyPress()
{
    Absent(__func__);
    return {};
}

std::string CDssKeyBLF::GetCallOutNumber() const
{
    Absent(__func__);
    return {};
}

CallOut_Param CDssKeyBLF::GetCallOutParam() const
{
    Absent(__func__);
    return {};
}

bool CDssKeyBLFList::OnKeyPress()
{
    Absent(__func__);
    return {};
}

std::string CDssKeyBLFList::GetCallOutNumber() const
{
    Absent(__func__);
    return {};
}

CallOut_Param CDssKeyBLFList::GetCallOutParam() const
{
    Absent(__func__);
    return {};
}

void CDssKeyBLFList::ResetDsskeyInfo()
{
    Absent(__func__);
}

bool CDssKeyIntercom::OnKeyPress()
{
    Absent(__func__);
    return {};
}

std::string CDssKeyIntercom::GetCallOutNumber() const
{
    Absent(__func__);
    return {};
}

CallOut_Param CDssKeyIntercom::GetCallOutParam() const
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyIntercom::GetDataForUI()
{
    Absent(__func__);
    return {};
}

bool CDssKeyIntercom::IsStatusCtrlByRemote() const
{
    Absent(__func__);
    return {};
}

const DssKeyKinds& blfKeyKinds()
{
    Absent(__func__);
    return Nothing<const DssKeyKinds>();
}
