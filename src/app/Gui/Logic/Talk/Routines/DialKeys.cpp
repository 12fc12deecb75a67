#include "absent.h"

#include "DialRoutine.h"

bool CDialRoutine::IsPlayKeyDTMF(int key) const
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::Redial()
{
    Absent(__func__);
    return {};
}

void CDialRoutine::ChangeAccount(int accountId)
{
    Absent(__func__);
}

bool CDialRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::ProcessFuncKey(int key, const std::string& softkey, bool& update, bool& passOn)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::ProcessUnFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::DialByCurrentRoutine(const std::string& number, const std::string& name, int accountId)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::CallOut(const std::string& number, const std::string& name, bool noDialPlan)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::OnKeyPress(int key)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::IsSendDigitKey(int key) const
{
    Absent(__func__);
    return {};
}

void CDialRoutine::PlaySoftkeyDTMF(int key, const std::string& text)
{
    Absent(__func__);
}

bool CDialRoutine::CallOutInput()
{
    Absent(__func__);
    return {};
}
