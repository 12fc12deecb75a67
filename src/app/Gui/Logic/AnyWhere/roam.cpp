#include "roam.h"
#include "AnywhereModel.h"

static CAnywhereModel& Model() { return *CAnywhereModel::GetInstance(); }

void AnyWhere_SetLineID(int line) { Model().SetLineID(line); }
int AnyWhere_GetLineID() { return Model().GetLineID(); }
void AnyWhere_SetHost(const std::string& host) { Model().SetHost(host); }
void AnyWhere_SetTemporalDirPath(const std::string& path) { Model().SetTemporalDirPath(path); }

void AnyWhere_RequestAllLocationList() { Model().RequestAllLocationList(); }
void AnyWhere_RequestLocationDetail(const std::string& number) { Model().RequestLocationDetail(number); }
void AnyWhere_RequestQueryLocationExist(const std::string& number) { Model().RequestQueryLocationExist(number); }
void AnyWhere_RequestAddLocation(const SAYWLocation& location) { Model().RequestAddLocation(location); }
void AnyWhere_RequestModifyLocation(const std::string& key, const SAYWLocation& location)
{
    Model().RequestModifyLocation(key, location);
}
void AnyWhere_RequestModifyMutilLocations(const std::vector<std::string>& keys, const SAYWLocationArray& locations)
{
    Model().RequestModifyMutilLocations(keys, locations);
}
void AnyWhere_RequestDeleteLocation(const std::string& number) { Model().RequestDeleteLocation(number); }
void AnyWhere_RequestDeleteAllLocation() { Model().RequestDeleteAllLocation(); }
void AnyWhere_CancelLatestRequest() { Model().CancelLatestRequest(); }
void AnyWhere_CancelAllRequest() { Model().CancelAllRequest(); }

void AnyWhere_GetAllLocationsQueryResultList(SAYWLocationArray& out) { Model().GetAllLocationsQueryResultList(out); }
bool AnyWhere_GetLocationDetailQueryResult(SAYWLocation& out) { return Model().GetLocationDetailQueryResult(out); }
int AnyWhere_GetCachedLocationCount() { return Model().GetCachedLocationCount(); }
bool AnyWhere_GetCachedLocationInfoByNumber(const std::string& number, SAYWLocation& out)
{
    return Model().GetCachedLocationInfoByNumber(number, out);
}
bool AnyWhere_CheckNumberExit(const char* number) { return Model().CheckNumberExit(number); }
