#include "DateAndTimeController.h"
#include <cstdlib>
#include "DeviceLib.h"
#include "StoredList.h"

namespace NS_SETTING {

std::string CDateAndTimeModel::GetCurrentTimeZone() const
{
    return ReadText("CurrentTimeZoneTime") + " " + ReadText("CurrentTimeZoneZone");
}

void CDateAndTimeModel::SetCurrentTimeZone(const std::string& timeZone)
{
    const size_t blank = timeZone.find(' ');
    Write("CurrentTimeZoneTime", timeZone.substr(0, blank));
    Write("CurrentTimeZoneZone", blank == std::string::npos ? "" : timeZone.substr(blank + 1));
}

bool CDateAndTimeModel::ReloadTimeZoneList()
{
    MyClearTimeZone();
    return MyLoadXmlFile("AutoDST.xml");
}

bool CDateAndTimeModel::MyLoadXmlFile(const std::string& name)
{
    const std::string path = "/config/data/" + name;
    const LoadedList list = LoadList(ListAt(kTimeZoneList, path));
    for (const pugi::xml_node& node : list.entries.children("DST")) {
        const auto text = [&](const char* attribute) { return std::string(node.attribute(attribute).value()); };
        const TimeZoneData zone{text("szTime"), text("szZone"), text("szStart"), text("szEnd"), text("szOffset"),
                                text("iType").empty() ? -1 : atoi(text("iType").c_str())};
        if (!zone.time.empty() && !zone.zone.empty())
            m_zones.push_back(zone);
    }
    return !m_zones.empty();
}

bool CDateAndTimeController::GetDateAndTimeFormat(DateAndTimeFormatData* data) const
{
    return Fill(data, {m_model.GetDateFormatType(), m_model.GetTimeFormatType()});
}

void CDateAndTimeController::SetDateAndTimeFormat(const DateAndTimeFormatData& data)
{
    m_model.SetDateFormatType(data.dateFormat);
    m_model.SetTimeFormatType(data.timeFormat);
}

bool CDateAndTimeController::GetDHCPData(DateTimeDHCPData* data) const { return Fill(data, {m_model.IsDHCPOn()}); }
void CDateAndTimeController::SetDHCPData(const DateTimeDHCPData& data) { m_model.SetDHCPStatus(data.on); }

bool CDateAndTimeController::GetGeneralData(DateTimeGeneralData* data) const
{
    return Fill(data, {m_model.GetTimeType(), m_model.GetCurrentTimeZone(), m_model.GetNtpServer1(),
                       m_model.GetNtpServer2(), m_model.GetDaylightSavingStatus()});
}

void CDateAndTimeController::SetGeneralData(const DateTimeGeneralData& data)
{
    m_model.SetTimeType(data.timeType);
    m_model.SetCurrentTimeZone(data.timeZone);
    m_model.SetNtpServer1(data.ntpServer1);
    m_model.SetNtpServer2(data.ntpServer2);
    m_model.SetDaylightSavingStatus(data.daylightSaving);
}

bool CDateAndTimeController::GetTimeZoneList(TimeZoneListData* list) const
{
    if (!list)
        return false;
    for (const auto& zone : m_model.GetTimeZones())
        list->push_back(zone.time + " " + zone.zone);
    return true;
}

time_t CDateAndTimeController::GetLocalTime() const { return netGetLocalTime(); }

// Also turns off the time servers, which would set the clock back.
bool CDateAndTimeController::SetLocalTime(const tm& time)
{
    if (netSetLocalTime(time.tm_year, time.tm_mon, time.tm_mday, time.tm_hour, time.tm_min, time.tm_sec) != 0)
        return false;
    m_model.SetTimeType(0);
    return true;
}

}
