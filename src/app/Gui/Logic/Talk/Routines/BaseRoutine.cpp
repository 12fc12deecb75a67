#include "absent.h"

#include "BaseRoutine.h"
#include "Manager/TalklogicManager.h"

CSessionManager& CBaseRoutine::Sessions() const { return Core().Sessions(); }

void CBaseRoutine::SetSession(CSingleSession* session)
{
    Absent(__func__);
}

void CBaseRoutine::SetCallInfo(CCallInfo* info)
{
    Absent(__func__);
}

void CBaseRoutine::BeforeRoutineDestroy(bool changeRoutine)
{
    Absent(__func__);
}

void CBaseRoutine::BeforeExit()
{
    Absent(__func__);
}

void CBaseRoutine::EndCall()
{
    Absent(__func__);
}

void CBaseRoutine::DestroyCallInfo()
{
    Absent(__func__);
}

void CBaseRoutine::RefreshRoutine()
{
    Absent(__func__);
}

bool CBaseRoutine::ProcessChannelKey(int key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CBaseRoutine::ProcessFuncKey(int key, const std::string& softkey, bool& update, bool& passOn)
{
    Absent(__func__);
    return {};
}

bool CBaseRoutine::ProcessUnFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CBaseRoutine::DialByCurrentRoutine(const std::string& number, const std::string& name, int accountId)
{
    Absent(__func__);
    return {};
}

bool CBaseRoutine::CanBeSetAsNoFocused()
{
    Absent(__func__);
    return {};
}

bool CBaseRoutine::BeAllowTransferTo()
{
    Absent(__func__);
    return {};
}

void CBaseRoutine::StartTalk(CCallInfo* info)
{
    Absent(__func__);
}

void CBaseRoutine::StopTalk(CCallInfo* info, bool holdOnly, bool stopVoice)
{
    Absent(__func__);
}

void CBaseRoutine::StopTalk(int callId)
{
    Absent(__func__);
}

void CBaseRoutine::StopTalkBeforeDelete()
{
    Absent(__func__);
}

bool CBaseRoutine::StartTalkBySIPMsgParam(msgObject& msg, CCallInfo* info)
{
    Absent(__func__);
    return {};
}

void CBaseRoutine::SendDTMF(int key, bool)
{
    Absent(__func__);
}

void CBaseRoutine::SendDTMF(const std::string& digits, bool)
{
    Absent(__func__);
}

void CBaseRoutine::ProcessAfterCallFinished(const std::string& text, bool allowAutoRedial, bool forceBusyTone,
                                            bool endCall)
{
    Absent(__func__);
}

void CBaseRoutine::ProcessRingbackSIPMsg(msgObject& msg)
{
    Absent(__func__);
}

void CBaseRoutine::BeTransferred(msgObject& msg)
{
    Absent(__func__);
}

bool CBaseRoutine::ReplaceRemoteInfo(CCallInfo* info, const sipua_user_info_t* remote)
{
    Absent(__func__);
    return {};
}

void CBaseRoutine::DeleteCallInfo(bool releaseLine)
{
    Absent(__func__);
}

void CBaseRoutine::SetInvalidBLATimer()
{
    Absent(__func__);
}

void CBaseRoutine::ShowInvalidBLA()
{
    Absent(__func__);
}
