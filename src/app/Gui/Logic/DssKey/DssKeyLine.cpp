#include "absent.h"

#include "DssKeyLine.h"

void CDssKeyLine::InitDssKeyImpl(const DssKeyLogicData& record)
{
    Absent(__func__);
}

bool CDssKeyLine::OnKeyPress()
{
    Absent(__func__);
    return {};
}

DssKeyLogicData CDssKeyLine::GetDataForUI()
{
    Absent(__func__);
    return {};
}

void CDssKeyLine::LightCtrl(int light, bool pageFlash)
{
    Absent(__func__);
}

bool CDssKeyLine::IsStatusCtrlByRemote() const
{
    Absent(__func__);
    return {};
}

std::string CDssKeyLine::GetCallOutNumber() const
{
    Absent(__func__);
    return {};
}

void CDssKeyLine::ProcessUnbindDsskey()
{
    Absent(__func__);
}

std::string CDssKeyLine::GetLabelOfRealAccount() const
{
    Absent(__func__);
    return {};
}

int CDssKeyLine::GetStatus() const
{
    Absent(__func__);
    return {};
}

void CDssKeyLine::UpdateLineInfo()
{
    Absent(__func__);
}

void CDssKeyLine::UpdateLineDsskeyStatus()
{
    Absent(__func__);
}

void CDssKeyLine::UpdateLineStatus(LINE_STATE state)
{
    Absent(__func__);
}

void CDssKeyLine::SetLightStatus(BLF_STATUS_CODE status, bool on)
{
    Absent(__func__);
}

void CDssKeyLine::ProcessSCALight()
{
    Absent(__func__);
}

void CDssKeyLine::CorrectRealBindAccount()
{
    Absent(__func__);
}

int CDssKeyLine::MapLineState(LINE_STATE state) const
{
    Absent(__func__);
    return {};
}

std::string CDssKeyLine::GetLabelFromAccount(const CAccount* account)
{
    Absent(__func__);
    return {};
}

bool CDssKeyLine::ProcessBSBlaKeyPress()
{
    Absent(__func__);
    return {};
}

void CDssKeyLine::UpdateScaLight()
{
    Absent(__func__);
}
