#include "absent.h"

#include "DialRoutine.h"

void CDialRoutine::SetDialedNumber(const std::string& number)
{
    Absent(__func__);
}

void CDialRoutine::SetMSGTone(TONE_TYPE tone)
{
    Absent(__func__);
}

void CDialRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CDialRoutine::BeforeRoutineDestroy(bool changeRoutine)
{
    Absent(__func__);
}

void CDialRoutine::BeforeExit()
{
    Absent(__func__);
}

void CDialRoutine::DestroyCallInfo()
{
    Absent(__func__);
}

void CDialRoutine::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

void CDialRoutine::RefreshRoutine()
{
    Absent(__func__);
}

bool CDialRoutine::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    Absent(__func__);
    return {};
}

TalkScreenRecord CDialRoutine::GetDataToUI()
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::OnTextChange(const std::string& text)
{
    Absent(__func__);
    return {};
}

bool CDialRoutine::PreOnPhoneKeyPress()
{
    Absent(__func__);
    return {};
}

void CDialRoutine::SetAutoDialAndQuitTimer()
{
    Absent(__func__);
}

bool CDialRoutine::CheckBLA()
{
    Absent(__func__);
    return {};
}

void CDialRoutine::SetPickupDialAfterCreate()
{
    Absent(__func__);
}

bool CDialRoutine::DialNow()
{
    Absent(__func__);
    return {};
}

void CDialRoutine::SetAutoDial(bool dialNow)
{
    Absent(__func__);
}

void CDialRoutine::SetAutoQuit()
{
    Absent(__func__);
}

void CDialRoutine::SetHotLine()
{
    Absent(__func__);
}

void CDialRoutine::SetAuthCallTimer()
{
    Absent(__func__);
}

bool CDialRoutine::IsNeedToPlayDialTone() const
{
    Absent(__func__);
    return {};
}

void CDialRoutine::PlayDialTone()
{
    Absent(__func__);
}

void CDialRoutine::StopDialTone()
{
    Absent(__func__);
}

void CDialRoutine::CancelMSGTone()
{
    Absent(__func__);
}
