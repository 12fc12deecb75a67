#include "absent.h"

#include "AnywhereModel.h"

CAnywhereModel* CAnywhereModel::GetInstance()
{
    static auto* const instance = new CAnywhereModel;
    return instance;
}

void CAnywhereModel::RequestAllLocationList()
{
    Absent(__func__);
}

void CAnywhereModel::RequestLocationDetail(const std::string& number)
{
    Absent(__func__);
}

void CAnywhereModel::RequestQueryLocationExist(const std::string& number)
{
    Absent(__func__);
}

void CAnywhereModel::RequestAddLocation(const SAYWLocation& location)
{
    Absent(__func__);
}

void CAnywhereModel::RequestModifyLocation(const std::string& key, const SAYWLocation& location)
{
    Absent(__func__);
}

void CAnywhereModel::RequestModifyMutilLocations(const std::vector<std::string>& keys,
                                                 const SAYWLocationArray& locations)
{
    Absent(__func__);
}

void CAnywhereModel::RequestDeleteLocation(const std::string& number)
{
    Absent(__func__);
}

void CAnywhereModel::RequestDeleteAllLocation()
{
    Absent(__func__);
}

bool CAnywhereModel::GetLocationDetailQueryResult(SAYWLocation& out) const
{
    Absent(__func__);
    return {};
}

bool CAnywhereModel::GetCachedLocationInfoByNumber(const std::string& number, SAYWLocation& out) const
{
    Absent(__func__);
    return {};
}

bool CAnywhereModel::CheckNumberExit(const char* number) const
{
    Absent(__func__);
    return {};
}

void CAnywhereModel::RemoveCachedLocation(const std::string& number)
{
    Absent(__func__);
}

bool CAnywhereModel::DoAction(IAnywhereCmdParser* cmd)
{
    Absent(__func__);
    return {};
}

void CAnywhereModel::OnBroadWorksCommandResponse(IAnywhereCmdParser* cmd, NS_TA::TaskActionErrorType error)
{
    Absent(__func__);
}
