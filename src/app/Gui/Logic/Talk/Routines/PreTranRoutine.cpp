#include "absent.h"

#include "PreTranRoutine.h"

void CPreTranRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CPreTranRoutine::RefreshRoutine()
{
    Absent(__func__);
}

bool CPreTranRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CPreTranRoutine::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CPreTranRoutine::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CPreTranRoutine::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    Absent(__func__);
    return {};
}

bool CPreTranRoutine::DialByCurrentRoutine(const std::string& number, const std::string& name, int accountId)
{
    Absent(__func__);
    return {};
}

TalkScreenRecord CPreTranRoutine::GetDataToUI()
{
    Absent(__func__);
    return {};
}

bool CPreTranRoutine::BlindTransfer(const std::string& number)
{
    Absent(__func__);
    return {};
}

bool CPreTranRoutine::TransferViaDSSkey(CDssKey* key)
{
    Absent(__func__);
    return {};
}

bool CPreTranRoutine::ProcessTranAction(int callId, const std::string& text)
{
    Absent(__func__);
    return {};
}

void CPreTranRoutine::AddTransferToTarget(std::list<const CCallInfo*>& targets)
{
    Absent(__func__);
}
