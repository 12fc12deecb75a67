#include "absent.h"

#include "RingingRoutine.h"

bool CRingingRoutine::ForwardIncomingCall(const char* target)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::ProcessBLF(CDssKeyBLFBase* key)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::ProcessFuncKey(int key, const std::string& softkey, bool& update, bool& passOn)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::ProcessUnFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::DialByCurrentRoutine(const std::string& number, const std::string& name, int accountId)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::OnTextChange(const std::string& text)
{
    Absent(__func__);
    return {};
}

void CRingingRoutine::EnterPreFWD()
{
    Absent(__func__);
}

void CRingingRoutine::ExitPreFWD()
{
    Absent(__func__);
}

bool CRingingRoutine::OnKeyPress(int key)
{
    Absent(__func__);
    return {};
}

void CRingingRoutine::SetFWDTimer()
{
    Absent(__func__);
}
