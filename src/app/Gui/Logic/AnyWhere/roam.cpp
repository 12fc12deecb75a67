#include "roam.h"
#include "AnywhereModel.h"

static CAnywhereModel& model() { return *CAnywhereModel::GetInstance(); }

void AnyWhere_SetLineID(int line) { model().SetLineID(line); }
int AnyWhere_GetLineID() { return model().GetLineID(); }
void AnyWhere_SetHost(const std::string& host) { model().SetHost(host); }
void AnyWhere_SetTemporalDirPath(const std::string& path) { model().SetTemporalDirPath(path); }

void AnyWhere_RequestAllLocationList() { model().RequestAllLocationList(); }
void AnyWhere_RequestLocationDetail(const std::string& number) { model().RequestLocationDetail(number); }
void AnyWhere_RequestQueryLocationExist(const std::string& number) { model().RequestQueryLocationExist(number); }
void AnyWhere_RequestAddLocation(const SAYWLocation& location) { model().RequestAddLocation(location); }
void AnyWhere_RequestModifyLocation(const std::string& key, const SAYWLocation& location)
{
    model().RequestModifyLocation(key, location);
}
void AnyWhere_RequestModifyMutilLocations(const std::vector<std::string>& keys, const SAYWLocationArray& locations)
{
    model().RequestModifyMutilLocations(keys, locations);
}
void AnyWhere_RequestDeleteLocation(const std::string& number) { model().RequestDeleteLocation(number); }
void AnyWhere_RequestDeleteAllLocation() { model().RequestDeleteAllLocation(); }
void AnyWhere_CancelLatestRequest() { model().CancelLatestRequest(); }
void AnyWhere_CancelAllRequest() { model().CancelAllRequest(); }

void AnyWhere_GetAllLocationsQueryResultList(SAYWLocationArray& out) { model().GetAllLocationsQueryResultList(out); }
bool AnyWhere_GetLocationDetailQueryResult(SAYWLocation& out) { return model().GetLocationDetailQueryResult(out); }
int AnyWhere_GetCachedLocationCount() { return model().GetCachedLocationCount(); }
bool AnyWhere_GetCachedLocationInfoByNumber(const std::string& number, SAYWLocation& out)
{
    return model().GetCachedLocationInfoByNumber(number, out);
}
bool AnyWhere_CheckNumberExit(const char* number) { return model().CheckNumberExit(number); }
