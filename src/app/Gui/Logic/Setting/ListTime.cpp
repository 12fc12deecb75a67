#include "absent.h"

#include "prefs.h"

int Setting_GetCurDateFormatType()
{
    Absent(__func__);
    return {};
}

int Setting_GetCurTimeFormatType()
{
    Absent(__func__);
    return {};
}

std::string Setting_CallLogTime2String(long time, const std::string& unused)
{
    Absent(__func__);
    return {};
}

std::string GetHourMinute(int hour, int minute)
{
    Absent(__func__);
    return {};
}

std::string GetWeeday(const int& day)
{
    Absent(__func__);
    return {};
}

const char* GetWeedayFull(int day)
{
    Absent(__func__);
    return {};
}

std::string GetMonth(const int& month)
{
    Absent(__func__);
    return {};
}
