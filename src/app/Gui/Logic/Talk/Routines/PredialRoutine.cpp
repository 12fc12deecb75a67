#include "absent.h"

#include "PredialRoutine.h"

bool CPredialRoutine::IsTestModePrefix(const std::string& text)
{
    Absent(__func__);
    return {};
}

void CPredialRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

bool CPredialRoutine::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

TalkScreenRecord CPredialRoutine::GetDataToUI()
{
    Absent(__func__);
    return {};
}

bool CPredialRoutine::OnKeyPress(int key)
{
    Absent(__func__);
    return {};
}

bool CPredialRoutine::OnTextChange(const std::string& text)
{
    Absent(__func__);
    return {};
}

bool CPredialRoutine::PreOnPhoneKeyPress()
{
    Absent(__func__);
    return {};
}

void CPredialRoutine::SetAutoDialAndQuitTimer()
{
    Absent(__func__);
}
