// Date and time.
#include <algorithm>
#include <ctime>
#include "CommonAPI.h"
#include "DateAndTimeController.h"
#include "FormPage.h"
#include "ListPage.h"
#include "PageTable.h"

using namespace NS_SETTING;

static Form DateAndTime(CPage&)
{
    using Page = CDateAndTimeController;
    return Join(
        {SettingsForm<&Page::GetGeneralData, &Page::SetGeneralData>({
             {"Set the time", &DateTimeGeneralData::timeType, "rowTimeType", Numbered({"Manually", "Automatically"})},
             {"First server", &DateTimeGeneralData::ntpServer1, "SettingsPrimServer", EDIT_TYPE_NAME, {1}},
             {"Second server", &DateTimeGeneralData::ntpServer2, "SettingsSecServer", EDIT_TYPE_NAME, {1}},
             {"Daylight saving", &DateTimeGeneralData::daylightSaving, "SettingsDaylightTime",
              Numbered({"Off", "By own rule", "By time zone"})},
         }),
         SettingsForm<&Page::GetDateAndTimeFormat, &Page::SetDateAndTimeFormat>({
             {"Time shown as", &DateAndTimeFormatData::timeFormat, "SettingsTimeFormatSetting",
              Numbered({"02:30 PM", "14:30"})},
             {"Date shown as", &DateAndTimeFormatData::dateFormat, "SettingsDateFormatSetting",
              Numbered(
                  {"Thu Dec 31", "31-Dec-2026", "2026-12-31", "31/12/2026", "12/31/26", "31 Dec 2026", "Thu 31 Dec"})},
         }),
         SettingsForm<&Page::GetDHCPData, &Page::SetDHCPData>({
             {"Zone from DHCP", &DateTimeDHCPData::on, "SettingsDHCPTime"},
         })});
}

static ListRows TimeZones(CPage& page)
{
    TimeZoneListData all, found;
    CDateAndTimeController::GetInstance()->GetTimeZoneList(&all);
    for (const std::string& zone : all)
        if (CommonAPI_StringMatch(zone, page.SearchText(), false, MATCH_ANYWHERE))
            found.push_back(zone);
    return ChoicesOf(found, CDateAndTimeController::GetInstance()->GetCurrentTimeZone());
}

namespace {
struct Clock {
    std::string date, time;
};
}

// The phone has no keys for "-" and ":", so they may be missing. "115" is a quarter past one.
static bool ParseClock(const Clock& clock, tm& when)
{
    static const char* const kForms[] = {"%Y-%m-%d %H:%M", "%Y-%m-%d %H%M", "%Y%m%d %H:%M", "%Y%m%d %H%M"};
    const std::string text = clock.date + (clock.time.size() == 3 ? " 0" : " ") + clock.time;
    const bool isWhole = clock.date.size() >= 8;                // "2027111" is ambiguous
    return isWhole && std::any_of(std::begin(kForms), std::end(kForms), [&](const char* form) {
        const char* end = strptime(text.c_str(), form, &when);
        return end && !*end;
    });
}

static Form SetClock(CPage&)
{
    const time_t now = CDateAndTimeController::GetInstance()->GetLocalTime();
    char date[16] = "", time[16] = "";
    strftime(date, sizeof date, "%Y-%m-%d", gmtime(&now));
    strftime(time, sizeof time, "%H:%M", gmtime(&now));
    return MakeForm<Clock>(
        {date, time},
        {{"Date", &Clock::date, "SettingsManualTime"}, {"Time (24 h)", &Clock::time, "SettingsManualTime"}},
        [](const Clock& clock, bool changed) {
            tm when{};
            if (!ParseClock(clock, when))
                return "Enter the date as 20261231 and the time as 1430.";
            const int day = when.tm_mday;
            timegm(&when);
            if (when.tm_mday != day)
                return "This date does not exist.";
            const bool isSet = !changed || CDateAndTimeController::GetInstance()->SetLocalTime(when);
            return isSet ? "" : "The clock cannot be set.";
        });
}

const std::vector<PageEntry> kClockPages = {
    {"date_time", "Time servers and format", "menu/date_time", DateAndTime},
    {"time_zone",
     "Time zone",
     "menu/date_time",
     TimeZones,
     {OfItem("SettingsTimeZone",
             {"Select", Choose<CDateAndTimeController, &CDateAndTimeController::SetCurrentTimeZone>})},
     {},
     [] { return CDateAndTimeController::GetInstance()->GetCurrentTimeZone(); },
     true},
    {"set_clock", "Set the clock", "menu/date_time", SetClock},
};
