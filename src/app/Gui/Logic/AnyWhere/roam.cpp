#include "absent.h"

#include "roam.h"

void AnyWhere_SetLineID(int line)
{
    Absent(__func__);
}

int AnyWhere_GetLineID()
{
    Absent(__func__);
    return {};
}

void AnyWhere_SetHost(const std::string& host)
{
    Absent(__func__);
}

void AnyWhere_SetTemporalDirPath(const std::string& path)
{
    Absent(__func__);
}

void AnyWhere_RequestAllLocationList()
{
    Absent(__func__);
}

void AnyWhere_RequestLocationDetail(const std::string& number)
{
    Absent(__func__);
}

void AnyWhere_RequestQueryLocationExist(const std::string& number)
{
    Absent(__func__);
}

void AnyWhere_RequestAddLocation(const SAYWLocation& location)
{
    Absent(__func__);
}

void AnyWhere_RequestModifyLocation(const std::string& key, const SAYWLocation& location)
{
    Absent(__func__);
}

void AnyWhere_RequestModifyMutilLocations(const std::vector<std::string>& keys, const SAYWLocationArray& locations)
{
    Absent(__func__);
}

void AnyWhere_RequestDeleteLocation(const std::string& number)
{
    Absent(__func__);
}

void AnyWhere_RequestDeleteAllLocation()
{
    Absent(__func__);
}

void AnyWhere_CancelLatestRequest()
{
    Absent(__func__);
}

void AnyWhere_CancelAllRequest()
{
    Absent(__func__);
}

void AnyWhere_GetAllLocationsQueryResultList(SAYWLocationArray& out)
{
    Absent(__func__);
}

bool AnyWhere_GetLocationDetailQueryResult(SAYWLocation& out)
{
    Absent(__func__);
    return {};
}

int AnyWhere_GetCachedLocationCount()
{
    Absent(__func__);
    return {};
}

bool AnyWhere_GetCachedLocationInfoByNumber(const std::string& number, SAYWLocation& out)
{
    Absent(__func__);
    return {};
}

bool AnyWhere_CheckNumberExit(const char* number)
{
    Absent(__func__);
    return {};
}
