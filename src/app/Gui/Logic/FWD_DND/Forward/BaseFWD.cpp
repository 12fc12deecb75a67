#include "absent.h"

#include "BaseFWD.h"

int CBaseFWD::GetForwardType(int account)
{
    Absent(__func__);
    return {};
}

const FWDElem* CBaseFWD::GetFWDELemData(int account, ForwardType type)
{
    Absent(__func__);
    return {};
}

const std::string* CBaseFWD::GetForwardTarget(int account, ForwardType type)
{
    Absent(__func__);
    return {};
}

bool CBaseFWD::SyncForwardData(int account, ForwardType type, bool on, const std::string& target, int ringCount)
{
    Absent(__func__);
    return {};
}
