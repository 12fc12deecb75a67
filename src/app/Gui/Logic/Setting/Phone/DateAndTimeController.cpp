#include "absent.h"

#include "DateAndTimeController.h"

namespace NS_SETTING {

std::string CDateAndTimeModel::GetCurrentTimeZone() const
{
    Absent(__func__);
    return {};
}

void CDateAndTimeModel::SetCurrentTimeZone(const std::string& timeZone)
{
    Absent(__func__);
}

bool CDateAndTimeModel::ReloadTimeZoneList()
{
    Absent(__func__);
    return {};
}

bool CDateAndTimeModel::MyLoadXmlFile(const std::string& name)
{
    Absent(__func__);
    return {};
}

bool CDateAndTimeController::GetDateAndTimeFormat(DateAndTimeFormatData* data) const
{
    Absent(__func__);
    return {};
}

void CDateAndTimeController::SetDateAndTimeFormat(const DateAndTimeFormatData& data)
{
    Absent(__func__);
}

bool CDateAndTimeController::GetDHCPData(DateTimeDHCPData* data) const
{
    Absent(__func__);
    return {};
}

void CDateAndTimeController::SetDHCPData(const DateTimeDHCPData& data)
{
    Absent(__func__);
}

bool CDateAndTimeController::GetGeneralData(DateTimeGeneralData* data) const
{
    Absent(__func__);
    return {};
}

void CDateAndTimeController::SetGeneralData(const DateTimeGeneralData& data)
{
    Absent(__func__);
}

bool CDateAndTimeController::GetTimeZoneList(TimeZoneListData* list) const
{
    Absent(__func__);
    return {};
}

time_t CDateAndTimeController::GetLocalTime() const
{
    Absent(__func__);
    return {};
}

bool CDateAndTimeController::SetLocalTime(const tm& time)
{
    Absent(__func__);
    return {};
}

}
