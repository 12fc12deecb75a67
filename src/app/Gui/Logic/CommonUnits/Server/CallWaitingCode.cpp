#include "absent.h"

#include "CallWaitingCode.h"

namespace NS_CU {

void CCallWaitingCode::OnConfigChange()
{
    Absent(__func__);
}

void CCallWaitingCode::OnAccountStatus(int accountId, LINE_STATE old)
{
    Absent(__func__);
}

void CCallWaitingCode::Send(int accountId)
{
    Absent(__func__);
}

}
