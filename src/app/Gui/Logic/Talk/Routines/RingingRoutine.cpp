#include "absent.h"

#include "RingingRoutine.h"

CRingingRoutine::CRingingRoutine(ROUTINE_STATE state) : CBaseRoutine(state)
{
    Absent(__func__);
}

bool CRingingRoutine::AnswerIncomingCall(bool switchChannel, CALL_AV_TYPE type)
{
    Absent(__func__);
    return {};
}

void CRingingRoutine::RefuseIncomingCall(bool keepLog)
{
    Absent(__func__);
}

bool CRingingRoutine::SetCallCenterInfo(const std::string& xml)
{
    Absent(__func__);
    return {};
}

void CRingingRoutine::EnterCallInfo()
{
    Absent(__func__);
}

void CRingingRoutine::ExitrCallInfo()
{
    Absent(__func__);
}

void CRingingRoutine::AfterRoutineCreate(const RoutineData& data)
{
    Absent(__func__);
}

void CRingingRoutine::BeforeRoutineDestroy(bool changeRoutine)
{
    Absent(__func__);
}

void CRingingRoutine::EndCall()
{
    Absent(__func__);
}

bool CRingingRoutine::OnTimer(uintptr_t timerId, bool& update)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::OnSIPMsg(msgObject& msg, bool& update)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::OnActionEvent(const DataUI2Logic& action, bool& update)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

TalkScreenRecord CRingingRoutine::GetDataToUI()
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::ProcessAutoAnswer(const sipua_ext_user_info_t* caller)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::AutoAnswerBySIPInfo(const sipua_ext_user_info_t* caller)
{
    Absent(__func__);
    return {};
}

void CRingingRoutine::SetAutoAnswerTimer(int ms, bool tone)
{
    Absent(__func__);
}

void CRingingRoutine::CancelAutoAnswerTimer()
{
    Absent(__func__);
}

void CRingingRoutine::SetAutoRefuseCallTimer()
{
    Absent(__func__);
}

void CRingingRoutine::SetAutoIgnoreTimer()
{
    Absent(__func__);
}

void CRingingRoutine::Established(msgObject& msg)
{
    Absent(__func__);
}
