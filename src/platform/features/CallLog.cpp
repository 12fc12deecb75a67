/*
 * Provides the call log's functions without keeping a log: apart from the two GetInstance methods,
 * each passes its own name to Absent and uses none of its arguments. Those with a result then
 * return an empty one.
 */
#include "absent.h"

#include "CallLog.h"

void CallLog_RegisterMessage()
{
    Absent(__func__);
}

void CallLog_SetDefaultIcon(ECallLogDefaultIconType type, const std::string& path)
{
    Absent(__func__);
}

void CallLog_AddLog(const CallLogAddItemData* data)
{
    Absent(__func__);
}

std::string CallLog_GetLastOutCall()
{
    Absent(__func__);
    return {};
}

int CallLog_GetLastOutCallAccountID()
{
    Absent(__func__);
    return {};
}

void CallLog_UpdateLog(const CallLogUpdateData* data)
{
    Absent(__func__);
}

void CallLog_ResetLogContactName()
{
    Absent(__func__);
}

namespace NS_CALLLOG {

CCallLogModel* CCallLogModel::GetInstance()
{
    // Created on the first call and never deleted, so the pointer stays valid even while the
    // program exits.
    static auto* const instance = new CCallLogModel;
    return instance;
}

void CCallLogModel::UpdateDispName(std::list<SuperSearchItemData>& list)
{
    Absent(__func__);
}

bool CCallLogModel::RemoveAllLogsByClickAction(const std::string& action)
{
    Absent(__func__);
    return {};
}

std::list<CallLogAddItemData> CCallLogModel::GetLogs(int type)
{
    Absent(__func__);
    return {};
}

CBSCallLogModel* CBSCallLogModel::GetInstance()
{
    static auto* const instance = new CBSCallLogModel;
    return instance;
}

BroadSoftConfigItem* CBSCallLogModel::GetConfigDataByIndex(int index)
{
    Absent(__func__);
    // An empty pointer is null, so callers must check the result before they use it.
    return {};
}

void CBSCallLogModel::SetConfigDataByIndex(int index, const BroadSoftConfigItem& item)
{
    Absent(__func__);
}

}
