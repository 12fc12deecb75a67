#include "BaseRoutine.h"
#include <algorithm>
#include <iterator>
#include <utility>
#include "Account.h"
#include "ActionUR.h"
#include "AutoRedialManager.h"
#include "CallFunctions.h"
#include "DssKeyBindSession.h"
#include "DsskeyBindManager.h"
#include "InputHook.h"
#include "Manager/InTalkHelpers.h"
#include "RingingRoutine.h"
#include "SessionManager.h"
#include "Sessions/BeTransferredSession.h"
#include "Sessions/MulticastPage.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "configParser.h"
#include "keypanel.h"
#include "messageData.h"
#include "sharedline.h"
#include "trace.h"

CTalklogicManager& CBaseRoutine::Core() const { return m_pSession->Core(); }
CSessionManager& CBaseRoutine::Sessions() const { return Core().Sessions(); }

void CBaseRoutine::SetCallInfo(CCallInfo* info)
{
    m_pCallInfo = info;
    info->m_eRoutineState = m_eRoutineState;
    info->m_pSession = m_pSession;
}

void CBaseRoutine::EndCall()
{
    if (GetBindAccount() && m_pCallInfo->m_iCallID != -1)
        GetBindAccount()->CallHangUp(m_pCallInfo->m_iCallID);
}

void CBaseRoutine::DestroyCallInfo() { ReleaseCall(configParser_GetConfigInt("AutoReleaseLineBySrv") == 0); }

void CBaseRoutine::ReleaseCall(bool releaseLine)
{
    if (releaseLine)
        bsSCA_SeizeLine(m_pCallInfo, false);
    Core().NameSearches().RemoveCallInfo(m_pCallInfo);
    Core().Pictures().OnCallEnd();
}

bool CBaseRoutine::ProcessChannelKey(int key)
{
    if (IsChannelKeyToExit(key)) {
        m_pSession->HangUp();
        KeepChannelForOthers();
        return true;
    }
    if (voice_IsCallCenterMode() && key == PHONE_KEY_HANDFREE && !voice_GetHandfreeStatus())
        voice_SwitchChannel(voice_GetHandsetStatus() ? CHANNEL_TWO_HEADSETS : CHANNEL_HEADSET);
    return false;
}

bool CBaseRoutine::ProcessUnFocusSessionInDsskey(CDssKeyBindSession* key)
{
    return m_pSession->CBaseSession::ProcessUnFocusSessionInDsskey(key);
}

// Audio

void CBaseRoutine::StartTalk()
{
    Sessions().HoldAllSession(m_pSession);
    if (m_pCallInfo->HasMedia())                // else the audio starts once media parameters arrive
        StartVoice();
    if (!m_pCallInfo->m_bEarlyMedia)
        Core().ProcessBeforeAnswerCall(m_pSession);
}

void CBaseRoutine::StartVoice()
{
    CCallInfo& info = *m_pCallInfo;
    const int callId = info.m_iCallID;
    VOICE_PARAM* const param = &info.m_tVPMParam;
    const bool inConference = m_pSession->InLocalConf();
    info.m_iVideoCall = param->videoLocalPort != 0 || param->videoRemotePort != 0;
    if (info.m_bTalkStarted && !inConference) {
        voice_ResetTalk(param, callId);
    } else {
        if (info.m_bTalkStarted)
            voice_StopTalk(callId);
        voice_StartTalk(callId, param, !info.m_bLocalVideoOn, info.GetAccountID());
    }
    info.m_bTalkStarted = true;
    info.m_bFarMute = info.m_bFarMute && inConference;
    if (info.m_bFarMute)
        voice_SetFarMute(callId, param, true);
}

bool CBaseRoutine::ReplaceRemoteInfo(msgObject& msg)
{
    m_pCallInfo->m_isForwarded = m_pCallInfo->m_isForwarded || msg.id == PHONE_MSG_CALL_FORWARDED;
    return m_pCallInfo->SetRemoteInfo(recordOf<sipua_user_info_t>(msg));
}

bool CBaseRoutine::ReplaceCall(msgObject& msg)
{
    ReplaceRemoteInfo(msg);
    const int callId = static_cast<int>(msg.lParam);
    if (callId == m_pCallInfo->m_iCallID)
        return false;
    StopTalk();
    m_pCallInfo->m_isReplaced = true;
    m_pCallInfo->m_iCallID = callId;
    if (m_pCallInfo->m_bRecording)              // the server records each call separately: ask again
        GetBindAccount()->PostSIPClientThreadMsg(SIP_REQ_RECORD, callId, 1);
    m_pCallInfo->SetRemoteHold(false, nullptr);
    return true;
}

bool CBaseRoutine::OnForwarded(msgObject& msg)
{
    const bool changed = ReplaceRemoteInfo(msg);
    m_pCallInfo->SendActionURL(AU_REMOTE_FORWARD, nullptr);
    return changed;
}

void CBaseRoutine::StartTalkBySIPMsgParam(msgObject& msg)
{
    if (const auto* param = recordOf<VOICE_PARAM>(msg)) {
        m_pCallInfo->SetMedia(*param);
        StartTalk();
    }
}

void CBaseRoutine::StopTalk(bool holdOnly)
{
    CCallInfo& info = *m_pCallInfo;
    if (!info.m_bTalkStarted)
        return;
    app_log(MODULE_TALK, 6, "void CBaseRoutine::StopTalk [%d]\n", holdOnly);
    Core().Paging().PagingTalkSwitch(info.m_iCallID, false);
    if (holdOnly && Sessions().GetSessionListSize(false) == 1 && !m_pSession->BeMulticastPage()) {
        info.m_bEngineHold = true;
        voice_Hold(info.m_iCallID);
        return;
    }
    info.m_bEngineHold = info.m_bTalkStarted = false;
    voice_StopTalk(info.m_iCallID);
}

void CBaseRoutine::StopTalkBeforeDelete()
{
    if (std::exchange(m_pCallInfo->m_bNetworkSetUp, false))
        voice_SetdownNetwork(m_pCallInfo->m_iCallID);
    StopTalk();
}

// Numbers of keys

std::string CBaseRoutine::GetKeyNumber(const CDssKey* key) const
{
    std::string number;
    dsskey_GetDsskeyValue(key, number);
    const auto* callKey = dynamic_cast<const CDssKeyBindSession*>(key);
    return Core().NumberToCall(GetBindAccount(), {number, "", callKey ? callKey->GetRealAccount() : -1});
}

// Digits to the far end

void CBaseRoutine::SendDTMF(int key)
{
    const CAccount* account = GetBindAccount();
    if (!IsDigitKey(key) || !account || m_pCallInfo->m_iVideoCall < 0)
        return;
    const int callId = m_pCallInfo->m_iCallID;
    const DTMF_TYPE type = account->GetDTMFType();
    const bool onlyInfo = type == DTMF_SIP_INFO || m_pCallInfo->m_iDoorPhoneType != 0;
    if (onlyInfo || type == DTMF_RTP_EVENTS_AND_SIP_INFO)
        account->SendDTMF(callId, key);
    if (onlyInfo)
        return;
    if (m_pCallInfo->m_bLocalHold || m_pCallInfo->m_bRemoteHold)
        voice_PlayDTMF(key, true);
    else
        voice_SendRemoteDTMF(callId, key, configParser_GetConfigInt("LocalDtmfTone") ? DTMF_BOTH : DTMF_REMOTE);
}

void CBaseRoutine::SendDTMF(const std::string& digits, int pause)
{
    const auto isDigit = [](char character) { return IsDigitKey(character); };
    if (!std::all_of(digits.begin(), digits.end(), isDigit))
        app_log(MODULE_TALK, 3, "SendDTMF: some of %zu characters are no digits\n", digits.size());
    std::copy_if(digits.begin(), digits.end(), std::back_inserter(m_dtmf), isDigit);
    if (m_dtmfTimer.IsRunning())                // the new digits follow those being sent
        return;
    m_dtmfTimer.Start(pause);
    SendNextDTMF();
}

void CBaseRoutine::SendNextDTMF()
{
    if (m_dtmf.empty()) {
        m_dtmfTimer.Cancel();
        return;
    }
    const char digit = m_dtmf.front();
    m_dtmf.erase(0, 1);
    SendDTMF(digit);
}

// The end of a call

void CBaseRoutine::ProcessAfterCallFinished(const CallEnd& reason, bool allowAutoRedial, bool forceBusyTone,
                                            bool endCall)
{
    const bool busyTone = configParser_GetConfigInt("BusytoneDelay") != 0 ||
                          (forceBusyTone && configParser_GetConfigInt("ForceToPlayBusytone") != 0);
    const bool part = m_pSession->GetHostSession() != nullptr;              // of a group that goes on without this call
    const bool otherRings = Sessions().IsSessionExist<CRingingRoutine>(m_pSession, false);
    const bool leave = !busyTone || m_pCallInfo->m_bAutoAnswerBySIPInfo || m_pCallInfo->m_bInNetworkConf || part ||
                       otherRings;
    if (otherRings && !reason.text.empty())
        talkUI_Tell(m_pCallInfo->m_tRemoteInfo.GetName() + ": " + reason.text);
    m_pSession->CancelSponsor();
    StopTalk();
    const auto end = [=] { endCall ? m_pSession->HangUp() : m_pSession->Close(); };
    CAutoRedialManager& redial = Core().AutoRedial();
    if (allowAutoRedial && !part && redial.BeAllowAutoRedial() && Sessions().GetSessionListSize(true) <= 1) {
        if (redial.BeCountDownFinished())
            end();
        else
            m_pSession->EnterRoutine(ROUTINE_AUTO_REDIAL, reason);
    } else if (leave) {
        end();
    } else {
        m_pSession->EnterRoutine(ROUTINE_FINISHED, reason);
    }
}

// After hanging up, an interrupted call or page does not resume by itself.
void CBaseRoutine::KeepChannelForOthers()
{
    Core().Paging().ForgetInterrupted();
    if (Sessions().GetSessionListSize(true) > 0)
        voice_SwitchChannel(CHANNEL_AUTO);
}

void CBaseRoutine::TakeChannelFromRing()
{
    if (voice_GetCurrentChannel() != CHANNEL_RING) {
        voice_SwitchEHSStatus();
    } else if (!m_pCallInfo->m_bLocalHold) {    // a held call that the far end transfers stays silent
        voice_StopRing();
        voice_SwitchChannel(CHANNEL_AUTO);
    }
}

// Plays what the user hears before the answer: the phone's ring-back tone, or early media from the far end. If the far
// end sends both, settings decide.
void CBaseRoutine::ProcessRingbackSIPMsg(msgObject& msg)
{
    const auto playTone = [this] {
        if (std::exchange(m_pCallInfo->m_bEarlyMedia, false))
            StopTalk();
        voice_PlayTone(m_pCallInfo->m_bRingbackType2 ? TONE_RINGBACK_ALTERNATIVE : TONE_RINGBACK, 0, CHANNEL_AUTO, 1);
    };
    const bool heard = m_pCallInfo->m_bEarlyMedia;
    if (msg.lParam == 0 || msg.lParam == 2) {
        m_pCallInfo->m_bRingbackType2 = msg.lParam == 2;
        if (!heard || configParser_GetConfigInt("Deal180After183") != 0)
            playTone();
        return;
    }
    if (heard && configParser_GetConfigInt("BeChangeSec183to180") != 0) {
        m_pCallInfo->m_bRingbackType2 = false;
        playTone();
        return;
    }
    const bool same = heard && VoiceParamCompare(recordOf<VOICE_PARAM>(msg), &m_pCallInfo->m_tVPMParam);
    if (!heard)
        voice_StopTone(TONE_ANY);
    m_pCallInfo->m_bEarlyMedia = true;
    if (!same)
        StartTalkBySIPMsgParam(msg);
}

void CBaseRoutine::BeTransferred(msgObject& msg)
{
    const int callId = static_cast<int>(msg.lParam);
    const bool twice = dynamic_cast<CBeTransferredSession*>(m_pSession->GetHostSession());
    CSingleSession* const next = twice ? nullptr : Sessions().NewSession(m_pSession);
    if (!next) {
        if (GetBindAccount())
            GetBindAccount()->CallHangUp(callId);
        return;
    }
    CCallInfo* const info = next->GetCallInfo();
    info->m_pSipAccount = GetBindAccount();
    info->SetLocalHold(m_pCallInfo->m_bLocalHold);
    info->m_bLocalVideoOn = m_pCallInfo->m_bLocalVideoOn;
    info->m_iCallID = callId;
    info->m_bSaveCallLog = false;
    info->m_emergencyNumber = m_pCallInfo->m_emergencyNumber;
    info->m_mayBeCallback = m_pCallInfo->m_mayBeCallback;
    info->m_colleaguesLine = m_pCallInfo->m_colleaguesLine;
    info->m_isMutedInCall = m_pCallInfo->m_isMutedInCall;
    info->SetRemoteInfo(recordOf<sipua_user_info_t>(msg));
    next->EnterRoutine(ROUTINE_CONNECTING, nullptr, false);

    auto* const pair = new CBeTransferredSession(Core());
    if (!Sessions().AddSession(pair, next))
        return;
    pair->AddTalkSession(m_pSession);
    pair->AddRingbackSession(next);
    pair->SetHostSession(m_pSession->GetHostSession());
    const bool focused = m_pSession->IsFocusedSession() || !Sessions().GetFocusedSession();
    m_pSession->SetHostSession(pair);
    next->SetHostSession(pair);
    if (focused)
        Sessions().SetFocusSession(pair);
    Core().Keys().ModifySession(m_pSession, pair);
    Core().Keys().ProcessAfterBind(pair);
}

// The shared line is not available. A timer ends the routine a moment later, since it is still being created.

void CBaseRoutine::SetInvalidBLATimer() { m_iInvalidBLATimer.Start(1); }

void CBaseRoutine::ShowInvalidBLA()
{
    CancelInvalidBLATimer();
    m_pSession->EnterRoutine(ROUTINE_FINISHED, CallEnd{CALL_END_NO_SHARED_LINE});
}
