#include "absent.h"

#include "RingingRoutine.h"

void CRingingRoutine::OnFocusEvent(bool focused)
{
    Absent(__func__);
}

void CRingingRoutine::RefreshRoutine()
{
    Absent(__func__);
}

void CRingingRoutine::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

void CRingingRoutine::GetIncomingCallRing(const sipua_ext_user_info_t* caller)
{
    Absent(__func__);
}

bool CRingingRoutine::GetRingFromSIPInfo(const sipua_ext_user_info_t* caller)
{
    Absent(__func__);
    return {};
}

void CRingingRoutine::GetRingFileByPath(const std::string& folder, std::vector<std::string>& names)
{
    Absent(__func__);
}

std::string CRingingRoutine::GetRingPathByName(const std::string& name, bool fromRingFolder)
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::IsNeedToPlayRing()
{
    Absent(__func__);
    return {};
}

void CRingingRoutine::PlayRing()
{
    Absent(__func__);
}

void CRingingRoutine::StopRing()
{
    Absent(__func__);
}

void CRingingRoutine::IgnoreCurrentSession()
{
    Absent(__func__);
}

bool CRingingRoutine::BeShowSilence() const
{
    Absent(__func__);
    return {};
}

bool CRingingRoutine::OnVolumeChange(int volume)
{
    Absent(__func__);
    return {};
}

void CRingingRoutine::GetCallWaitingToneType(const sipua_ext_user_info_t* caller)
{
    Absent(__func__);
}

void CRingingRoutine::PlayCallWaitingTone()
{
    Absent(__func__);
}

void CRingingRoutine::StopCallWaitingTone()
{
    Absent(__func__);
}

void CRingingRoutine::SetIntercomToneTimer()
{
    Absent(__func__);
}

void CRingingRoutine::CancelIntercomToneTimer()
{
    Absent(__func__);
}

void CRingingRoutine::GetIncomingCallPic(const sipua_ext_user_info_t* caller)
{
    Absent(__func__);
}

void CRingingRoutine::GetFWDDisplay(const sipua_ext_user_info_t* caller)
{
    Absent(__func__);
}
