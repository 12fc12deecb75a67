#include "FinishedRoutine.h"
#include <cstdio>
#include "CallFunctions.h"
#include "ConnectingRoutine.h"
#include "DssKeyBindSession.h"
#include "InputHook.h"
#include "RingingRoutine.h"
#include "SessionManager.h"
#include "TalkRoutine.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "configParser.h"

void CFinishedRoutine::AfterRoutineCreate(const RoutineData& data)
{
    if (const auto* text = std::get_if<std::string>(&data))
        ShowText(*text);
    const int seconds = configParser_GetConfigInt("BusytoneDelay");
    SetToneDelay(seconds ? seconds * 1000 : 3000);
    UnmuteWithoutTalk();
    StopTalk(m_pCallInfo, false, false);
    m_pCallInfo->m_bRingbackType2 = false;
}

void CFinishedRoutine::ShowText(const std::string& text)
{
    int hours = 0, minutes = 0, seconds = 0;
    const bool talked = sscanf(text.c_str(), "%2d:%2d:%2d", &hours, &minutes, &seconds) == 3;
    if (talked)
        m_pCallInfo->SetCallDuration((hours * 60 + minutes) * 60 + seconds);
    else
        m_pCallInfo->m_bCallFailed = true;
    m_dataCallFinished.m_bFailed = !talked;
    m_dataCallFinished.m_strInfo = text;
    m_dataCallFinished.m_pCallInfo = m_pCallInfo;
    m_dataCallFinished.m_bInvalidAccount = text == "Invalid account";
    m_dataCallFinished.m_bAllowNewCall = IsNewCallAllowed();
}

bool CFinishedRoutine::IsNewCallAllowed() const
{
    return m_dataCallFinished.m_strInfo != "Share line unavailable" &&
           !Sessions().IsSessionExist<CConnectingRoutine>(nullptr, false) &&
           !Sessions().IsSessionExist<CRingingRoutine>(nullptr, false);
}

void CFinishedRoutine::UnmuteWithoutTalk()
{
    if (Core().GetMuteStatus() && !Sessions().IsSessionExist<CTalkRoutine>(nullptr, false))
        m_pSession->SetMute(0, true);
}

void CFinishedRoutine::BeforeRoutineDestroy(bool changeRoutine)
{
    CBaseRoutine::BeforeRoutineDestroy(changeRoutine);
    voice_StopTone(TONE_BUSY);
}

void CFinishedRoutine::OnFocusEvent(bool focused)
{
    if (!focused)
        voice_StopTone(TONE_BUSY);
    else if (!Sessions().IsTalkingSessionExist())
        voice_PlayTone(TONE_BUSY, 0, CHANNEL_AUTO, 1);
}

bool CFinishedRoutine::OnTimer(uintptr_t timerId, bool&)
{
    if (!m_iToneDelayTimer.Is(timerId))
        return false;
    CancelToneDelay();
    m_pSession->Close();
    return true;
}

bool CFinishedRoutine::OnActionEvent(const DataUI2Logic& action, bool&)
{
    if (action.eAction == TALK_ACTION_NEWCALL)
        return CreateNewDial();
    if (action.eAction != TALK_ACTION_CANCEL)
        return false;
    m_pSession->Close();
    return true;
}

bool CFinishedRoutine::CreateNewDial(bool closeThis)
{
    CSingleSession* const next = m_dataCallFinished.m_bInvalidAccount ? nullptr : Core().OpenSession(GetBindAccount());
    if (!next)
        return false;
    if (Core().IsNetworkAvailable())
        next->EnterRoutine(ROUTINE_DIALING);
    else
        next->EnterRoutine(ROUTINE_FINISHED, "Network Unavailable");
    if (closeThis)
        m_pSession->Close();
    Sessions().SetFocusSession(next);
    return true;
}

bool CFinishedRoutine::ProcessChannelKey(int key, bool&)
{
    if (IsChannelKeyToExit(key)) {
        m_pSession->Close();
        if (Sessions().GetSessionListSize(true) > 0)
            voice_SwitchChannel(CHANNEL_AUTO);
        return true;
    }
    if (voice_IsCallCenterMode() && key == PHONE_KEY_HANDFREE && !voice_GetHandfreeStatus() && voice_GetHandsetStatus())
        voice_SwitchChannel(CHANNEL_TWO_HEADSETS);
    return false;
}

bool CFinishedRoutine::ProcessNoBindDsskey(CDssKey* key, bool&)
{
    const DssKey_Type type = key->GetDsskeyType();
    if (!IsCallKey(type))
        return false;
    if (type != DSSKEY_PAGING)
        m_pSession->MakeRoom();
    return Core().StartByDsskey(key);
}

bool CFinishedRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool&)
{
    if (!IsCallKey(key->GetDsskeyType()))
        return false;
    m_pSession->Close();
    return true;
}
