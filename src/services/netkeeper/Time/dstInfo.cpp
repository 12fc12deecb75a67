/*
 * Holds a zone offset and a daylight saving rule, and works out from them when the rule starts and
 * ends in a given year. Each loader first calls Reset and then, if it has a rule, SetRule, so
 * nothing of an earlier zone stays in force. The queries compute the points anew for the year of
 * the time they are given.
 */
#include "dstInfo.h"
#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include "Addresses/DhcpOptions.h"
#include "NetSettings.h"
#include "StoredList.h"

namespace {

constexpr int kLargestRuleOffset = 5 * 3600;

int YearOf(time_t time)
{
    tm date;
    return gmtime_r(&time, &date)->tm_year + 1900;
}

int OneIfOutside(int value, int last)
{
    return value < 1 || value > last ? 1 : value;
}

// Moves the date from the first of a month to the weekday in that week; week 5 is the last one of the month.
void MoveToWeekDay(tm& date, int week, int weekDay)
{
    // timegm is called for its side effect: it fills in tm_wday and carries days over into the
    // next month.
    const int month = date.tm_mon;
    timegm(&date);
    // If the first is a Friday (5) and Sunday (0) is wanted, (0 - 5 + 14) % 7 = 2 leads to the
    // third.
    date.tm_mday += (weekDay % 7 - date.tm_wday + 14) % 7;
    for (; week > 1; --week) {
        tm later = date;
        later.tm_mday += 7;
        timegm(&later);
        // Week 5 of a month with four such days stops here and keeps the fourth.
        if (later.tm_mon != month)
            return;
        date = later;
    }
}
}

int dstInfo::ParseZoneOffset(const std::string& text)
{
    int hours = 0, minutes = 0;
    sscanf(text.c_str(), "%4d:%4d", &hours, &minutes);
    // The sign is taken from the text, since "-0:30" leaves hours at 0. "-3:30" gives -10800 -
    // 1800 = -12600.
    return hours * 3600 + (text[0] == '-' ? -minutes : minutes) * 60;
}

dstInfo::RulePoint dstInfo::ParsePoint(const std::string& text, bool byWeekDay)
{
    // Numbers missing from the text keep the defaults of RulePoint, so a short text still gives a
    // usable point.
    RulePoint point;
    point.byWeekDay = byWeekDay;
    if (byWeekDay)
        sscanf(text.c_str(), "%d/%d/%d/%d", &point.month, &point.day, &point.weekDay, &point.hour);
    else
        sscanf(text.c_str(), "%d/%d/%d", &point.month, &point.day, &point.hour);
    return point;
}

void dstInfo::Reset(int zoneOffset)
{
    m_zoneOffset = zoneOffset;
    m_offset = 0;
    // The old start and end points remain, but GetDSTOffset ignores them until SetRule makes the
    // rule valid again.
    m_valid = false;
}

void dstInfo::SetRule(const std::string& type, const std::string& start, const std::string& end,
                      const std::string& minutes)
{
    if (type.empty() || start.empty() || end.empty() || minutes.empty())
        return;
    m_start = ParsePoint(start, type == "1");
    m_end = ParsePoint(end, type == "1");
    sscanf(minutes.c_str(), "%6d", &m_offset);
    m_offset *= 60;
    m_valid = true;
}

int dstInfo::LoadFromSetting()
{
    Reset(ParseZoneOffset(GetCfgTimeZone()));
    SetRule(GetCfgDSTTimeType(), GetCfgDSTStart(), GetCfgDSTEnd(), GetCfgDSTOffset());
    return 1;
}

int dstInfo::LoadAutoDSTData(const char* file, const std::string& zoneText, const std::string& zoneName)
{
    // Done before the search, so a zone that is not in the list still gets its offset, without a
    // rule.
    Reset(ParseZoneOffset(zoneText));
    const LoadedList zones = LoadList(ListAt(kTimeZoneList, file));
    for (const pugi::xml_node& zone : zones.entries) {
        if (zone.attribute("szTime").value() != zoneText || zone.attribute("szZone").value() != zoneName)
            continue;
        SetRule(zone.attribute("iType").value(), zone.attribute("szStart").value(), zone.attribute("szEnd").value(),
                zone.attribute("szOffset").value());
        // A rule that shifts by more than 300 minutes is kept, but with a shift of 0.
        if (abs(m_offset) > kLargestRuleOffset)
            m_offset = 0;
        return 1;
    }
    return 0;
}

int dstInfo::LoadDHCPOffset()
{
    const auto offset = GetDhcpTimeOffset();
    if (!offset)
        return 0;
    Reset(*offset);
    return 1;
}

time_t dstInfo::PointInYear(const RulePoint& point, int year) const
{
    tm date{};
    date.tm_year = std::max(year, 1900) - 1900;
    date.tm_mon = OneIfOutside(point.month, 12) - 1;
    date.tm_mday = point.byWeekDay ? 1 : OneIfOutside(point.day, 31);
    if (point.byWeekDay)
        MoveToWeekDay(date, point.day, point.weekDay);
    // The point is local standard time: 02:00 on 31 March in a zone of +3600 becomes 01:00 UTC.
    return timegm(&date) + time_t{point.hour} * 3600 - m_zoneOffset;
}

int dstInfo::GetDSTOffset(time_t now) const
{
    const time_t start = GetStartTime(YearOf(now)), end = GetEndTime(YearOf(now));
    const bool northern = start < end;
    // South of the equator the start comes after the end in the same year, so the time before the
    // end and the time from the start on both count. Equal points mean no daylight saving.
    const bool inForce = northern ? start <= now && now < end : start != end && (now < end || now >= start);
    return m_valid && inForce ? m_offset : 0;
}

time_t dstInfo::GetNextChange(time_t now) const
{
    const int year = YearOf(now);
    // Next year's points are needed once both points of this year have passed; the later one is
    // the initial upper bound for the search.
    time_t next = std::max(GetStartTime(year + 1), GetEndTime(year + 1));
    for (const time_t point : {GetStartTime(year), GetEndTime(year), GetStartTime(year + 1), GetEndTime(year + 1)})
        if (point > now)
            next = std::min(next, point);
    return next;
}
