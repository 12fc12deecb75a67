#include "absent.h"

#include "TalkRoutine.h"

bool CTalkRoutine::HoldRoutine(bool hold, HOLD_TYPE type, bool inConf, bool stopVoice)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::IsAllowSwap()
{
    Absent(__func__);
    return {};
}

void CTalkRoutine::SwapToAnother()
{
    Absent(__func__);
}

bool CTalkRoutine::ReStartTalk(const VOICE_PARAM* param)
{
    Absent(__func__);
    return {};
}

void CTalkRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CTalkRoutine::BeforeRoutineDestroy(bool changeRoutine)
{
    Absent(__func__);
}

void CTalkRoutine::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

bool CTalkRoutine::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::ProcessFuncKey(int key, const std::string& softkey, bool& update, bool& passOn)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::ProcessBeforeCallOut(const std::string& number, CAccount* account)
{
    Absent(__func__);
    return {};
}

TalkScreenRecord CTalkRoutine::GetDataToUI()
{
    Absent(__func__);
    return {};
}

SESSION_STATE CTalkRoutine::GetHostSessionState()
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::BeAllowTransferTo()
{
    Absent(__func__);
    return {};
}

void CTalkRoutine::SetTalkState()
{
    Absent(__func__);
}

bool CTalkRoutine::OnKeyPress(int key)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::OnTextChange(const std::string& text)
{
    Absent(__func__);
    return {};
}

void CTalkRoutine::SetHoldAlertTimer()
{
    Absent(__func__);
}

bool CTalkRoutine::IsPlayHoldAlert() const
{
    Absent(__func__);
    return {};
}
