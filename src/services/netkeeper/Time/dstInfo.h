// One time zone: its offset from UTC and the yearly daylight saving rule.
#pragma once
#include <ctime>
#include <string>

class dstInfo {
public:
    static int ParseZoneOffset(const std::string& text); // "+8", "5:45": seconds east of UTC, 0 for anything else

    int LoadFromSetting(); // the rule set by hand
    int LoadAutoDSTData(const char* file, const std::string& zoneText, const std::string& zoneName); // 0: not there
    int LoadDHCPOffset(); // 0: the lease names none

    bool IsValid() const { return m_valid; }
    int GetZoneOffset() const { return m_zoneOffset; }
    int GetDSTOffset(time_t now) const;
    time_t GetNextChange(time_t now) const; // the next start or end of daylight saving after now

    time_t GetStartTime(int year) const { return PointInYear(m_start, year); } // UTC
    time_t GetEndTime(int year) const { return PointInYear(m_end, year); }

private:
    // Local standard time. The hour may lie outside the day: -1 is the last hour of the day before.
    struct RulePoint {
        int month = 1;
        bool byWeekDay = false;
        int day = 1;     // by week day: the week, 5 is the last
        int weekDay = 0; // 0 or 7 is Sunday
        int hour = 0;
    };
    static RulePoint ParsePoint(const std::string& text, bool byWeekDay);
    time_t PointInYear(const RulePoint& point, int year) const;
    void Reset(int zoneOffset);
    void SetRule(const std::string& type, const std::string& start, const std::string& end, const std::string& minutes);

    RulePoint m_start, m_end;
    int m_offset = 0; // seconds
    int m_zoneOffset = 0;
    bool m_valid = false;
};
