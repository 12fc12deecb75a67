#include "absent.h"

#include "PreRetrieveParkRoutine.h"

void CPreRetrieveParkRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CPreRetrieveParkRoutine::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CPreRetrieveParkRoutine::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CPreRetrieveParkRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CPreRetrieveParkRoutine::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CPreRetrieveParkRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CPreRetrieveParkRoutine::DialByCurrentRoutine(const std::string& number, const std::string& name, int accountId)
{
    Absent(__func__);
    return {};
}

TalkScreenRecord CPreRetrieveParkRoutine::GetDataToUI()
{
    Absent(__func__);
    return {};
}

bool CPreRetrieveParkRoutine::CallOut(const std::string& number, const std::string& name, bool noDialPlan)
{
    Absent(__func__);
    return {};
}

bool CPreRetrieveParkRoutine::OnKeyPress(int key)
{
    Absent(__func__);
    return {};
}
