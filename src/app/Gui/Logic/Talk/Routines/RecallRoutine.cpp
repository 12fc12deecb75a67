#include "absent.h"

#include "RecallRoutine.h"

bool CRecallRoutine::AnswerIncomingCall(bool switchChannel, CALL_AV_TYPE type)
{
    Absent(__func__);
    return {};
}

void CRecallRoutine::RefuseIncomingCall(bool keepLog)
{
    Absent(__func__);
}

void CRecallRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CRecallRoutine::EndCall()
{
    Absent(__func__);
}

bool CRecallRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CRecallRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}
