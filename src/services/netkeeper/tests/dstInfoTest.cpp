/*
 * Checks the rules for daylight saving time: those delivered with the phone against the system's
 * time zone data, and single rules against dates worked out by hand. RuleOf() writes a rule to a
 * file of its own and loads it, while the last test takes its rule from the settings. Expected
 * times are built in UTC, so the zone that SystemZone sets for the process does not affect them.
 */
#include <gmock/gmock.h>
#include <cstdlib>
#include <fstream>
#include "NetSettings.h"
#include "Time/dstInfo.h"
#include "etlFile.h"
#include "etlIni.h"

namespace {

constexpr const char *kDelivered = "/phone/factory/data/AutoDST.xml", *kOwn = "/tmp/AutoDST.xml";

time_t Utc(int year, int month, int day, int hour = 0)
{
    tm date{};
    date.tm_year = year - 1900;
    date.tm_mon = month - 1;
    date.tm_mday = day;
    date.tm_hour = hour;
    return timegm(&date);
}

// Sets the time zone of the system's own functions while the object exists.
class SystemZone {
public:
    explicit SystemZone(const char* name)
    {
        // localtime_r() need not read TZ again by itself, so tzset() must follow each change.
        setenv("TZ", name, 1);
        tzset();
    }
    ~SystemZone()
    {
        setenv("TZ", "UTC", 1);
        tzset();
    }
    int OffsetAt(time_t time) const
    {
        tm date;
        return static_cast<int>(localtime_r(&time, &date)->tm_gmtoff);
    }
};

dstInfo RuleOf(const std::string& attributes)
{
    // The first entry is there to be passed over: the loader has to match both time and zone. The
    // stream is a temporary that closes at the end of the statement, so the file is complete
    // before it is loaded.
    std::ofstream(kOwn) << "<DSTData><DST szTime=\"+9\"/><DST szTime=\"+1\" szZone=\"Here\" " << attributes
                        << "/></DSTData>";
    dstInfo zone;
    EXPECT_EQ(zone.LoadAutoDSTData(kOwn, "+1", "Here"), 1);
    return zone;
}
}

TEST(ZoneRules, The_built_in_rules_agree_with_the_time_zone_data_of_the_system)
{
    const struct {
        const char *time, *zone, *name;
    } cities[] = {
        {"+1", "Germany(Berlin)", "Europe/Berlin"},       {"-5", "United States(New York)", "America/New_York"},
        {"+10", "Australia(Sydney)", "Australia/Sydney"}, {"+3:30", "Iran(Tehran)", "Asia/Tehran"},
        {"+5:45", "Nepal(Kathmandu)", "Asia/Kathmandu"},  {"+8", "China(Beijing)", "Asia/Shanghai"},
        {"0", "Ireland(Dublin)", "Europe/Dublin"},        {"+2", "Israel(Jerusalem)", "Asia/Jerusalem"},
        {"-4", "Chile(Santiago)", "America/Santiago"},    {"-2", "Greenland(Nuuk)", "America/Nuuk"},
    };
    for (const auto& city : cities) {
        dstInfo zone;
        ASSERT_EQ(zone.LoadAutoDSTData(kDelivered, city.time, city.zone), 1) << city.zone;
        const SystemZone system(city.name);
        // The change that is expected next; it is compared when the system's offset really changes
        // and then moved on.
        time_t change = zone.GetNextChange(Utc(2026, 1, 1));
        // Goes through two years and tests the last second before each full hour and the first
        // second of it, so a change that is one second off is found.
        for (time_t hour = Utc(2026, 1, 1); hour < Utc(2028, 1, 1); hour += 3600)
            for (const time_t now : {hour - 1, hour}) {
                ASSERT_EQ(zone.GetZoneOffset() + zone.GetDSTOffset(now), system.OffsetAt(now))
                    << city.zone << " at " << now;
                if (system.OffsetAt(now) == system.OffsetAt(now - 1))
                    continue;
                // This is the first second with the new offset, such as 01:00 UTC on 29 March 2026
                // for Berlin. The next call starts from that very second and must return a later
                // change.
                EXPECT_EQ(change, now) << city.zone;
                change = zone.GetNextChange(now);
            }
    }
}

TEST(ZoneRules, Parses_time_zone_offsets)
{
    // The sign also covers the minutes and is kept when the hour is 0, as in "-0:30". Text without
    // a number gives 0.
    const struct {
        const char* text;
        int seconds;
    } cases[] = {
        {"+8", 28800},    {"8", 28800}, {"-5:30", -19800}, {"5:45", 20700},
        {"-0:30", -1800}, {"0", 0},     {"Berlin", 0},     {"", 0},
    };
    for (const auto& each : cases)
        EXPECT_EQ(dstInfo::ParseZoneOffset(each.text), each.seconds) << each.text;
}

TEST(ZoneRules, Computes_the_start_of_daylight_saving_time)
{
    // Type 1 is month/week/weekday/hour, where 0 and 7 are both Sunday, week 5 is the last one and
    // month 13 counts as January. Type 0 is month/day/hour, where a day outside the month becomes
    // the 1st. The hour is local standard time, so 3 o'clock is 02:00 UTC.
    const struct {
        const char *type, *point;
        time_t inUtc;
    } cases[] = {
        // one hour east of UTC
        {"1", "2/5/7/3", Utc(2026, 2, 22, 2)}, // four Sundays
        {"1", "3/5/0/2", Utc(2026, 3, 29, 1)}, // five
        {"1", "13/1/4/1", Utc(2026, 1, 1, 0)}, {"0", "6/0/5", Utc(2026, 6, 1, 4)},
        {"0", "6/32/5", Utc(2026, 6, 1, 4)},   {"0", "6/30/23", Utc(2026, 6, 30, 22)},
    };
    for (const auto& each : cases) {
        const dstInfo zone =
            RuleOf("iType='" + std::string(each.type) + "' szStart='" + each.point + "' szEnd='1/1/1/1' szOffset='60'");
        EXPECT_EQ(zone.GetStartTime(2026), each.inUtc) << each.point;
    }
}

TEST(ZoneRules, Incomplete_rules_and_impossible_offsets_are_ignored)
{
    // Inside the rules below, so an offset of 0 can only mean that the rule's own offset was
    // refused: 300 minutes are accepted, 360 are not.
    const time_t july = Utc(2026, 7, 1);
    EXPECT_EQ(RuleOf("iType='0' szStart='6/1/0' szEnd='9/1/0' szOffset='300'").GetDSTOffset(july), 18000);
    EXPECT_EQ(RuleOf("iType='0' szStart='6/1/0' szEnd='9/1/0' szOffset='360'").GetDSTOffset(july), 0);
    EXPECT_FALSE(RuleOf("iType='0' szStart='6/1/0' szEnd='' szOffset='60'").IsValid());

    dstInfo zone;
    // Reads the file that the last RuleOf() left behind, which has no zone "there".
    EXPECT_EQ(zone.LoadAutoDSTData(kOwn, "+1", "there"), 0);
    EXPECT_EQ(zone.LoadAutoDSTData("/tmp/missing.xml", "+1", "Here"), 0);
    // The offset from UTC is taken from the text "+1" even though no rule was found.
    EXPECT_EQ(zone.GetZoneOffset(), 3600);
}

TEST(ZoneRules, A_custom_rule_can_span_the_new_year)
{
    configLayout = 2;
    pathCreateDirectory("/config/system");
    // The start in October lies after the end in April, so daylight saving covers January but not
    // June.
    const struct {
        const char *key, *value;
    } settings[] = {{"strTimeName", "+10"},
                    {"iDSTTimeType", "1"},
                    {"StartTime", "10/1/7/2"},
                    {"EndTime", "4/1/7/2"},
                    {"OffSetTime", "60"}};
    for (const auto& setting : settings)
        etlSetRegistryString(layoutTable::settingsFile, layoutTable::timeSection, setting.key, setting.value);
    dstInfo zone;
    zone.LoadFromSetting();
    EXPECT_EQ(zone.GetDSTOffset(Utc(2026, 1, 1)), 3600);
    EXPECT_EQ(zone.GetDSTOffset(Utc(2026, 6, 1)), 0);
    // Keeps these settings from later tests in the same process.
    unlink(layoutTable::settingsFile);
}
