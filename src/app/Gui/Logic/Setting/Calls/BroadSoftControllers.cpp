#include "absent.h"

#include "BroadSoftControllers.h"

namespace NS_SETTING {

bool CBroadSoftCallLogModel::GetBroadSoftDataById(BroadSoftDirectoryData* data, int index) const
{
    Absent(__func__);
    return {};
}

void CBroadSoftCallLogModel::SetBroadSoftDataById(int index, const BroadSoftDirectoryData& data)
{
    Absent(__func__);
}

void CBroadSoftCallLogModel::SetDisplayNameById(int index, const std::string& name)
{
    Absent(__func__);
}

void CBroadSoftCallLogModel::SetServerById(int index, const std::string& server)
{
    Absent(__func__);
}

void CBroadSoftCallLogModel::SetPortById(int index, const std::string& port)
{
    Absent(__func__);
}

void CBroadSoftCallLogModel::SetUserNameById(int index, const std::string& user)
{
    Absent(__func__);
}

void CBroadSoftCallLogModel::SetPasswordById(int index, const std::string& password)
{
    Absent(__func__);
}

bool CBroadSoftCallLogController::GetCallLogByClickAction(BroadSoftDirectoryData* data,
                                                          const std::string& clickAction) const
{
    Absent(__func__);
    return {};
}

void CBroadSoftCallLogController::SetCallLogByClickAction(const BroadSoftDirectoryData& data,
                                                          const std::string& clickAction)
{
    Absent(__func__);
}

bool CBroadSoftCallLogController::GetCallLogById(BroadSoftDirectoryData* data, int index) const
{
    Absent(__func__);
    return {};
}

void CBroadSoftCallLogController::SetCallLogById(const BroadSoftDirectoryData& data, int index)
{
    Absent(__func__);
}

bool CBroadSoftDirectoryModel::GetBroadSoftDataByIndex(BroadSoftDirectoryData* data, int index) const
{
    Absent(__func__);
    return {};
}

void CBroadSoftDirectoryModel::SetBroadSoftDataByIndex(int index, const BroadSoftDirectoryData& data)
{
    Absent(__func__);
}

void CBroadSoftDirectoryModel::SetDisplayNameByIndex(int index, const std::string& name)
{
    Absent(__func__);
}

void CBroadSoftDirectoryModel::SetServerByIndex(int index, const std::string& server)
{
    Absent(__func__);
}

void CBroadSoftDirectoryModel::SetPortByIndex(int index, const std::string& port)
{
    Absent(__func__);
}

void CBroadSoftDirectoryModel::SetUserNameByIndex(int index, const std::string& user)
{
    Absent(__func__);
}

void CBroadSoftDirectoryModel::SetPasswordByIndex(int index, const std::string& password)
{
    Absent(__func__);
}

bool CBroadSoftDirectoryController::GetBroadSoftDataByClickAction(BroadSoftDirectoryData* data,
                                                                  const std::string& clickAction) const
{
    Absent(__func__);
    return {};
}

void CBroadSoftDirectoryController::SetBroadSoftDataByClickAction(const std::string& clickAction,
                                                                  const BroadSoftDirectoryData& data)
{
    Absent(__func__);
}

bool CBroadSoftDirectoryController::GetBroadSoftDataByAccountId(BroadSoftDirectoryData* data, int index) const
{
    Absent(__func__);
    return {};
}

void CBroadSoftDirectoryController::SetBroadSoftDataByAccountId(int index, const BroadSoftDirectoryData& data)
{
    Absent(__func__);
}

}
