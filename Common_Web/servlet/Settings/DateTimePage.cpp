/*
 * Shows and stores the time zone, daylight saving, time servers, formats and a clock set by hand.
 * WebPage handles the plain settings of the table; those marked COMPUTED are derived from several
 * fields in ComputeValues, after the same helpers have served WhyFormRefused to judge the form.
 * StoreMore then sets the clock if needed and sends the notices. Daylight rules travel as texts
 * with slashes: PartNames fixes the order of their parts, NewRule joins them from the form and
 * Part splits them for the page. onTimeZoneChanged answers with the rule of a newly selected zone.
 */
#include <charconv>
#include <cstdio>
#include "DeviceLib.h"
#include "PageDevice.h"
#include "PageTools.h"
#include "StoredList.h"
#include "WebPage.h"
#include "configParser.h"

// The order is that of the arguments of netSetLocalTime, to which SetManualTime passes the values
// by index.
static const std::vector<std::string> kClockFields = {"ManualYear", "ManualMonth",  "ManualDay",
                                                      "ManualHour", "ManualMinute", "ManualSecond"};
static const std::vector<std::string> kDaylightFields = {
    "LocalTimeDaylightSaving", "DSTTimeType", "DSTOffSetTime",
    "sDateSMonth", "sDateSDay", "sDateSHour", "sDateEMonth", "sDateEDay", "sDateEHour",
    "sWeekSMonth", "sWeekSWeek", "sWeekSDay", "sWeekSHour", "sWeekEMonth", "sWeekEWeek", "sWeekEDay", "sWeekEHour"};

class SettingsDateTimeServlet final : public WebPage {
public:
    SettingsDateTimeServlet()
        : WebPage({"settings-datetime", "settings-datetime",
                   {
                       {"LocalTimeDhcpTimeSwitch", "SettingsDHCPTime"},
                       {"LocalTimeType", "rowTimeType"},
                       {"LocalTimeTimeFormatType", "SettingsTimeFormatSetting", PageSetting::BOTH, kFormat},
                       {"LocalTimeDateFormatType", "SettingsDateFormatSetting", PageSetting::BOTH, kFormat},
                       {"LocalTimeServer1", "SettingsPrimServer"},
                       {"LocalTimeServer2", "SettingsSecServer"},
                       {"TimeInterval", "SettingsUpdateInterval"},
                       {"LocalTimeDaylightSaving", "SettingsDaylightTime"},
                       {"DSTTimeType", "SettingsDaylightTime", PageSetting::COMPUTED},
                       {"DSTStartTime", "SettingsDaylightTime", PageSetting::COMPUTED},
                       {"DSTEndTime", "SettingsDaylightTime", PageSetting::COMPUTED},
                       {"DSTOffSetTime", "offset", PageSetting::COMPUTED},
                       {"CurrentTimeZoneTime", "SettingsTimeZone", PageSetting::COMPUTED},
                       {"CurrentTimeZoneZone", "SettingsTimeZone", PageSetting::COMPUTED},
                   },
                   {},
                   {"SettingsManualTime", "daylight-week", "daylight-day"},
                   {kClockFields, kDaylightFields}},
                  {{"load", &SettingsDateTimeServlet::loadConfig},
                   {"write", &SettingsDateTimeServlet::writeConfig, CHANGES},
                   {"TimeZoneChanged", &SettingsDateTimeServlet::onTimeZoneChanged}})
    {
    }

private:
    static constexpr Notice kFormat = ToAll(ST_TIMEFORMAT, 2);

    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    NewValues ComputeValues(HttpRequest* request) override;
    std::optional<std::string> NewRule(HttpRequest* request, char end) const;
    std::string WhyFormRefused(HttpRequest* request) override;
    void StoreMore(HttpRequest* request) override;
    bool SetManualTime(HttpRequest* request) const;
    int onTimeZoneChanged(HttpRequest* request, HttpResponse* response);
};

// Rules of daylight saving: "3/2/7/2" is month, week, day and hour, "3/28/2" month, day and hour.

static int CheckDSTTime(const std::string& type, const std::string& text)
{
    int month, second, third, hour;
    // The count tells the two forms apart: "3/28/2" gives 3 and "3/2/7/2" gives 4. hour is set
    // only in the second case, so it may be read only after count == 4 has been tested.
    const int count = sscanf(text.c_str(), "%d/%d/%d/%d", &month, &second, &third, &hour);
    if (count < 3 || month < 1 || month > 12)
        return 0;
    if (type == "1")
        return count == 4 && second >= 1 && second <= 5 && third >= 1 && third <= 7 && hour >= 0 && hour <= 23;
    // February has 29 days because a rule names no year. Here second is the day and third the
    // hour: "2/29/2" passes and "4/31/2" does not.
    static constexpr int kDays[] = {31, 29, 31, 30, 31, 30, 31, 31, 30, 31, 30, 31};
    return type == "0" && count == 3 && second >= 1 && second <= kDays[month - 1] && third >= 0 && third <= 23;
}

struct DaylightRule {
    std::string type, start, end, offset;       // type: 0 by date, 1 by week
};

// Returns the text unchanged if its number is within five hours either way, else "": "60" stays
// "60", while "400" becomes "".
static std::string Offset(const std::string& minutes)
{
    const int value = atoi(minutes.c_str());
    return value >= -300 && value <= 300 ? minutes : "";
}

// place counts from 0: place 2 of "3/2/7/2" is "7". A place beyond the last part gives "".
static std::string Part(const std::string& rule, int place)
{
    VNList<std::string> parts;
    String2List(parts, rule, '/');
    for (const std::string& part : parts)
        if (place-- == 0)
            return part;
    return "";
}

// The names of the parts in the order of a rule
static std::vector<const char*> PartNames(const std::string& type)
{
    // Callers number these names from 0 to find the matching part of a rule, and add a prefix to
    // form variable or field names.
    return type == "1" ? std::vector<const char*>{"Month", "Week", "Day", "Hour"}
                       : std::vector<const char*>{"Month", "Day", "Hour"};
}

// Time zones

static pugi::xml_node FindZone(const LoadedList& zones, const std::string& name)
{
    // The result is a null node if no zone has this name; callers test for that.
    return zones.entries.find_child_by_attribute("szZone", name.c_str());
}

static DaylightRule RuleOf(const pugi::xml_node& zone)
{
    // A missing attribute is read as "", so a zone without iType gives an empty type, which
    // callers take as having no daylight saving.
    const auto text = [&](const char* name) { return std::string(zone.attribute(name).value()); };
    return {text("iType"), text("szStart"), text("szEnd"), Offset(text("szOffset"))};
}

// If the file no longer has the zone, selects the first one with the same offset.
static TMPL_loop* getTimeZoneAndName(const std::string& time, const std::string& zone)
{
    constexpr int kMostRows = 300;
    const LoadedList zones = LoadList(kTimeZoneList);
    const auto isChosen = [&](const pugi::xml_node& node, bool exactly) {
        return time == node.attribute("szTime").value() && (!exactly || zone == node.attribute("szZone").value());
    };
    // The first pass only finds out whether offset and name both match somewhere. If not, the
    // second pass compares offsets alone: a stored "+1 A" marks "+1 B" if A is not in the file.
    bool exactly = false, isMarked = false;
    for (const pugi::xml_node& node : zones.entries)
        exactly |= isChosen(node, true);
    TMPL_loop* loop = nullptr;
    int rows = 0;
    for (const pugi::xml_node& node : zones.entries) {
        const std::string offset = node.attribute("szTime").value(), name = node.attribute("szZone").value();
        // Incomplete entries are rejected before rows is increased, so they do not count towards
        // the limit.
        if (offset.empty() || name.empty() || ++rows > kMostRows)
            continue;
        // isMarked keeps the selection to one row even if several zones match.
        const bool isMark = !isMarked && isChosen(node, exactly);
        isMarked |= isMark;
        // The offset comes first, then one blank. ComputeValues and onTimeZoneChanged split at the
        // first blank, so a zone name may contain blanks but an offset may not.
        loop = AddRow(loop, {{"selValue", offset + " " + name}, {"selName", offset + " " + name},
                             {"selected", isMark ? "selected" : ""}});
    }
    return loop;
}

static DaylightRule GetDaylightTimeByZone(const std::string& zone)
{
    DaylightRule rule = {configParser_GetConfigString("DSTTimeType"), configParser_GetConfigString("DSTStartTime"),
                         configParser_GetConfigString("DSTEndTime"), configParser_GetConfigString("DSTOffSetTime")};
    // With "2" the rule comes from the zone file. If the zone is not found there, the stored rule
    // read above remains.
    if (configParser_GetConfigString("LocalTimeDaylightSaving") == "2") {
        const LoadedList zones = LoadList(kTimeZoneList);
        if (const pugi::xml_node node = FindZone(zones, zone))
            rule = RuleOf(node);
        // An empty type becomes "0", so that a zone without a rule is shown as blank fields by
        // date.
        if (rule.type.empty())
            rule = {"0", "", "", ""};
    }
    // A rule that fails the check is replaced by a placeholder: by week, month, week and day
    // become 0 and the hour is blank; by date, all parts are blank.
    for (std::string* time : {&rule.start, &rule.end})
        if (!CheckDSTTime(rule.type, *time))
            *time = rule.type == "1" ? "0/0/0/" : "//";
    return rule;
}

static void GetLocalTimeList(TMPL_varlist* list)
{
    const time_t seconds = netGetLocalTime();
    tm now{};
    localtime_r(&seconds, &now);
    // tm counts years from 1900 and months from 0, so 124 and 0 are shown as 2024 and 1.
    SetVariables(list, {{"ManualYear", now.tm_year + 1900}, {"ManualMonth", now.tm_mon + 1},
                        {"ManualDay", now.tm_mday}, {"ManualHour", now.tm_hour},
                        {"ManualMinute", now.tm_min}, {"ManualSecond", now.tm_sec}});
}

bool SettingsDateTimeServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    const std::string zone = configParser_GetConfigString("CurrentTimeZoneZone");
    TMPL_add_loop(list, "timezoneLoop", getTimeZoneAndName(configParser_GetConfigString("CurrentTimeZoneTime"), zone));
    GetLocalTimeList(list);
    const DaylightRule rule = GetDaylightTimeByZone(zone);
    int place = 0;
    // The same variables serve both types: for the start, by week fills sSMonth, sSWeek, sSDay and
    // sSHour, and by date leaves out sSWeek.
    for (const char* part : PartNames(rule.type)) {
        SetVariables(list, {{(std::string("sS") + part).c_str(), Part(rule.start, place)},
                            {(std::string("sE") + part).c_str(), Part(rule.end, place)}});
        ++place;
    }
    SetVariables(list,
                 {{"DSTTimeType", rule.type == "1" ? "byWeek" : "byDate"}, {"DSTOffSetTime", Offset(rule.offset)}});
    GetTR069Supported(list);
    return true;
}

int SettingsDateTimeServlet::onTimeZoneChanged(HttpRequest* request, HttpResponse* response)
{
    const std::string text = FieldOf(request, "z");
    const size_t blank = text.find(' ');
    const LoadedList zones = LoadList(kTimeZoneList);
    // "z" has the form of selValue, so the zone's name is everything after the first blank.
    const pugi::xml_node node = FindZone(zones, blank == std::string::npos ? "" : text.substr(blank + 1));
    if (!node)
        return 0;
    const DaylightRule rule = RuleOf(node);
    if (rule.type.empty())
        return response->print("{Type:3}");
    // Must be checked before PartNames, which treats every type other than "1" as by date.
    if (rule.type != "0" && rule.type != "1")
        return 1;
    std::string answer = "{Type:'" + rule.type + "'";
    // By date, the rule "3/28/2" as start adds ,sMonth:'3',sDay:'28',sHour:'2' to the answer; the
    // end follows with the letter e.
    for (const auto& [letter, time] : {std::pair("s", rule.start), std::pair("e", rule.end)}) {
        int place = 0;
        for (const char* part : PartNames(rule.type))
            answer += std::string(",") + letter + part + ":'" + Part(time, place++) + "'";
    }
    return response->print((answer + ",offset:'" + rule.offset + "'}").c_str());
}

// Storing

// The form lacks this field if the user may not change it: use the stored value.
static std::string TimeType(HttpRequest* request)
{
    const char* type = request->getParameter("LocalTimeType");
    return type ? type : configParser_GetConfigString("LocalTimeType");
}

// end: 'S' for the beginning of daylight saving, 'E' for its end. "" if nothing was entered: a month alone does not
// count, since its list always shows one.
std::optional<std::string> SettingsDateTimeServlet::NewRule(HttpRequest* request, char end) const
{
    const std::string type = FieldOf(request, "DSTTimeType");
    const bool byWeek = type == "1";
    std::string rule;
    for (const char* part : PartNames(type)) {
        // The field name is put together from type, end and part: by week, 'S' and "Week" give
        // "sWeekSWeek".
        const auto text = ChangedText(request, (byWeek ? "sWeek" : "sDate") + std::string(1, end) + part,
                                      byWeek ? "daylight-week" : "daylight-day");
        // nullopt means that ChangedText gave no text for a part. Callers rely on its being
        // different from "", which means a rule left blank.
        if (!text)
            return std::nullopt;
        rule += (rule.empty() ? "" : "/") + *text;
    }
    // "1//" is a rule by date with month 1 and neither day nor hour. "3//" is kept as it is, and
    // CheckDSTTime then rejects it.
    return rule == "//" || rule == "1//" ? "" : rule;
}

static bool IsOwnRule(HttpRequest* request)
{
    // Only with both values at "1" is the rule in the form checked and stored.
    return TimeType(request) == "1" && FieldOf(request, "LocalTimeDaylightSaving") == "1";
}

// A form without any rule is accepted, since new phones have none.
std::string SettingsDateTimeServlet::WhyFormRefused(HttpRequest* request)
{
    if (!IsOwnRule(request))
        return "";
    const std::string type = FieldOf(request, "DSTTimeType");
    const auto start = NewRule(request, 'S'), end = NewRule(request, 'E');
    const auto offset = ChangedText(request, "DSTOffSetTime", "offset");
    // If a rule could not be read from the form, there is nothing to judge. Two blank rules pass
    // only if the offset is blank or absent as well.
    if (!start || !end || (start->empty() && end->empty() && (!offset || offset->empty())))
        return "";
    // An empty rule fails the check, so a start of "3/28/2" with a blank end is refused, and so is
    // an offset of "60" without rules.
    if (!CheckDSTTime(type, *start) || !CheckDSTTime(type, *end))
        return "Daylight saving needs a day and an hour to begin and to end.";
    // An offset that is absent passes; one that was sent blank does not.
    return offset && offset->empty() ? "Daylight saving needs the minutes by which the clock goes forward." : "";
}

WebPage::NewValues SettingsDateTimeServlet::ComputeValues(HttpRequest* request)
{
    NewValues values;
    // With another time type the result stays empty, so no new zone or daylight rule is computed.
    if (TimeType(request) != "1")
        return values;
    if (const auto zone = ChangedText(request, "TimeZoneAndName", "SettingsTimeZone")) {
        // Splits at the first blank: "+8 A B" gives "+8" and "A B". Without a blank both settings
        // become empty.
        const size_t blank = zone->find(' ');
        values["CurrentTimeZoneTime"] = blank == std::string::npos ? "" : zone->substr(0, blank);
        values["CurrentTimeZoneZone"] = blank == std::string::npos ? "" : zone->substr(blank + 1);
    }
    if (IsOwnRule(request)) {
        const auto start = NewRule(request, 'S'), end = NewRule(request, 'E');
        // Start, end and type are set together, because the type decides how the two texts are
        // read. The offset has a control of its own and is handled apart.
        if (start && end) {
            values["DSTStartTime"] = start;
            values["DSTEndTime"] = end;
            values["DSTTimeType"] = ChangedText(request, "DSTTimeType", "SettingsDaylightTime");
        }
        values["DSTOffSetTime"] = ChangedText(request, "DSTOffSetTime", "offset");
    }
    return values;
}

// Sets the clock only by a complete date and time that the user has edited, not by the time of opening the page.
bool SettingsDateTimeServlet::SetManualTime(HttpRequest* request) const
{
    std::vector<int> values;
    for (const std::string& field : kClockFields) {
        const std::string text = ChangedText(request, field, "SettingsManualTime").value_or("");
        // Empty text makes from_chars fail, so a single blank field ends the attempt before the
        // clock is touched.
        if (std::from_chars(text.data(), text.data() + text.size(), values.emplace_back()).ec != std::errc())
            return false;
    }
    return netSetLocalTime(values[0], values[1], values[2], values[3], values[4], values[5]) == 0;
}

void SettingsDateTimeServlet::StoreMore(HttpRequest* request)
{
    const std::string type = TimeType(request);
    if (type == "1")
        ToAll(ST_DATETIME).Send();
    // SetManualTime is called only for type "0"; the short-circuit keeps other types from setting
    // the clock.
    const bool byHand = type == "0" && SetManualTime(request);
    // This notice is sent for every type. Its value is 0 only if the clock has just been set by
    // hand, else 1.
    ToAll(ST_TIMEFORMAT, byHand ? 0 : 1).Send();
}

extern "C" HttpServlet* createSettingsDateTimeServlet() { return new SettingsDateTimeServlet; }
