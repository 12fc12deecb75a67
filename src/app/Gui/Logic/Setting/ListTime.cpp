/*
 * Turns times into display texts in the user's date and time formats, which are read from the date
 * and time controller whenever a text is made. Setting_DateAndTime gives date and clock time,
 * while Setting_CallLogTime2String uses a day name with the clock time for recent times and the
 * date alone for others. Both split the seconds with gmtime_r, which applies no time zone, so the
 * seconds are taken as local time already.
 */
#include <ctime>
#include "CommonAPI.h"
#include "DateAndTimeController.h"
#include "DeviceLib.h"
#include "prefs.h"
#include "trace.h"

constexpr long kDay = 86400;

// Count comes from the array itself, so the range check follows when names are added. An index
// outside the array gives nullptr, which callers must handle.
template <size_t Count>
static const char* NameOf(const char* const (&names)[Count], int index)
{
    return index >= 0 && index < static_cast<int>(Count) ? names[index] : nullptr;
}

std::string GetWeeday(const int& day)
{
    static constexpr const char* kNames[] = {"Sun", "Mon", "Tue", "Wed", "Thu", "Fri", "Sat"};
    const char* name = NameOf(kNames, day);
    return name ? name : "";
}

// Unlike GetWeeday, returns nullptr for a day outside 0 to 6, so the result must not go unchecked
// into a std::string.
const char* GetWeedayFull(int day)
{
    static constexpr const char* kNames[] = {"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday",
                                             "Saturday"};
    return NameOf(kNames, day);
}

// Months count from 1 here but from 0 in tm, hence the + 1 in DateText. Month 0 becomes index -1
// and gives an empty text.
std::string GetMonth(const int& month)
{
    static constexpr const char* kNames[] = {"Jan", "Feb", "Mar", "Apr", "May", "Jun",
                                             "Jul", "Aug", "Sep", "Oct", "Nov", "Dec"};
    const char* name = NameOf(kNames, month - 1);
    return name ? name : "";
}

static DateAndTimeFormatData Formats()
{
    DateAndTimeFormatData formats;
    NS_SETTING::CDateAndTimeController::GetInstance()->GetDateAndTimeFormat(&formats);
    return formats;
}

extern "C" int Setting_GetCurDateFormatType() { return Formats().dateFormat; }
extern "C" int Setting_GetCurTimeFormatType() { return Formats().timeFormat; }

std::string GetHourMinute(int hour, int minute)
{
    if (Setting_GetCurTimeFormatType() != 0)
        return CommonAPI_FormatString("%02d:%02d", hour, minute);
    // Hours 0 and 12 both show as 12: 0:05 becomes "12:05 AM" and 13:05 becomes "01:05 PM".
    const int shown = hour % 12 == 0 ? 12 : hour % 12;
    return CommonAPI_FormatString("%02d:%02d %s", shown, minute, hour >= 12 ? "PM" : "AM");
}

static std::string DateText(const tm& time)
{
    const std::string weekday = GetWeeday(time.tm_wday), monthName = GetMonth(time.tm_mon + 1);
    const int day = time.tm_mday, month = time.tm_mon + 1, year = time.tm_year + 1900;
    switch (Setting_GetCurDateFormatType()) {
        case 0: return CommonAPI_FormatString("%s %s %02d", weekday.c_str(), monthName.c_str(), day);
        case 1: return CommonAPI_FormatString("%02d-%s-%d", day, monthName.c_str(), year);
        case 2: return CommonAPI_FormatString("%d-%02d-%02d", year, month, day);
        case 3: return CommonAPI_FormatString("%02d/%02d/%d", day, month, year);
        case 4: return CommonAPI_FormatString("%02d/%02d/%02d", month, day, year % 100);
        case 5: return CommonAPI_FormatString("%02d %s %d", day, monthName.c_str(), year);
        case 6: return CommonAPI_FormatString("%s %02d %s", weekday.c_str(), day, monthName.c_str());
        default: return "";
    }
}

std::string Setting_DateAndTime(long seconds)
{
    const time_t given = seconds;
    tm time{};
    gmtime_r(&given, &time);
    return DateText(time) + " " + GetHourMinute(time.tm_hour, time.tm_min);
}

// `seconds` is in local time, so a day begins at the user's midnight.
std::string Setting_CallLogTime2String(long seconds, const std::string&)
{
    const time_t given = seconds;
    tm time;
    // gmtime_r fails if the year does not fit into tm_year.
    if (!gmtime_r(&given, &time)) {
        app_log(MODULE_SETTINGS, 4, "Setting_CallLogTime2String tmLocal == NULL\n");
        return "XXXX-XX-XX XX:XX:XX";
    }
    // The integer division drops the time of day: 200000 / 86400 is 2, so the day began at 172800.
    const long today = netGetLocalTime() / kDay * kDay;
    std::string day;
    // Day names cover today and the seven days before it. If today begins at 864000, they apply
    // from 259200 to 950399; other times show the date without the clock time.
    if (seconds >= today + kDay || seconds < today - 7 * kDay)
        return DateText(time);
    if (seconds >= today)
        day = "Today";
    else if (seconds >= today - kDay)
        day = "Yesterday";
    else
        day = GetWeedayFull(time.tm_wday);
    return day + " " + GetHourMinute(time.tm_hour, time.tm_min);
}
