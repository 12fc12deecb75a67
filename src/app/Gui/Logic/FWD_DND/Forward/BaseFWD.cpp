#include "BaseFWD.h"
#include "trace.h"

static void LogMissing(int line)
{
    app_log(MODULE_AWAY, 6, "Unexpected NULL pointer ! File:[%s] Line:[%d]\n", __FILE__, line);
}

int CBaseFWD::GetForwardType(int account)
{
    const CFWDData* data = GetFwdData(account);
    return data ? data->GetForwardType() : 0;
}

const FWDElem* CBaseFWD::GetFWDELemData(int account, ForwardType type)
{
    const CFWDData* data = GetFwdData(account);
    const FWDElem* element = data ? data->GetForwardElem(type) : nullptr;
    if (!element)
        LogMissing(__LINE__);
    return element;
}

const std::string* CBaseFWD::GetForwardTarget(int account, ForwardType type)
{
    const FWDElem* element = GetFWDELemData(account, type);
    return element ? &element->target : nullptr;
}

bool CBaseFWD::SyncForwardData(int account, ForwardType type, bool on, const std::string& target, int ringCount)
{
    CFWDData* data = GetFwdData(account);
    if (!data)
        return LogMissing(__LINE__), false;
    if (!data->SetForwardElem(type, on, target.c_str(), nullptr, &ringCount))
        return false;
    SaveForwardData(account);
    return true;
}
