// Recording, DTMF, video and door phones during an answered call. Also holds and resumes pages.
#include <algorithm>
#include <cstdio>
#include <utility>
#include "Account.h"
#include "ActionUR.h"
#include "DssKeyManager.h"
#include "DsskeyBindManager.h"
#include "Features.h"
#include "FindRow.h"
#include "KeypanelUI.h"
#include "Manager/InTalkHelpers.h"
#include "Sessions/MulticastPage.h"
#include "Sessions/SingleSession.h"
#include "TalkRoutine.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "configParser.h"
#include "jobrunner.h"
#include "trace.h"

// Recording: done by a server, which is asked by SIP or by the URL of a key.

void CTalkRoutine::SetRecord(int keyIndex, DssKey_Type type)
{
    // Flips m_bRecording and posts the new value to the SIP thread at once, without waiting for an
    // answer. Pages and calls without a bound account are left out, because the request goes
    // through that account.
    app_log(MODULE_TALK, 6, "CTalkRoutine::SetRecord[%d][%d]\n", keyIndex, type);
    if (keyIndex < 0 || m_pSession->BeMulticastPage() || !GetBindAccount())
        return;
    if (type == DSSKEY_URLRECORD) {
        SetURLRecord(keyIndex);
        return;
    }
    if (type != DSSKEY_RECORD)
        return;
    const bool on = m_pCallInfo->m_bRecording = !m_pCallInfo->m_bRecording;
    GetBindAccount()->PostSIPClientThreadMsg(SIP_REQ_RECORD, m_pCallInfo->m_iCallID, on);
    // If key 3 started the recording and key 5 stops it, on is false and the light of key 3 goes
    // out. This has to come before the next line, which resets the stored index to -1.
    ShowRecording(on ? keyIndex : m_pCallInfo->m_iRecordKeyIndex, on);      // another key may have started it
    m_pCallInfo->m_iRecordKeyIndex = on ? keyIndex : -1;
}

// The same URL starts and stops the recording. The server's answer says which.
void CTalkRoutine::SetURLRecord(int keyIndex)
{
    const CDssKey* key = GetDsskeyManagerInstance()->GetDsskeyInfoByKeyIndex(keyIndex);
    // Since one URL both starts and stops, a second press before the answer could undo the first.
    // It is ignored until ProcessURLRecord clears the pending flag.
    if (m_pCallInfo->m_bURLRecordPending || !key || key->GetDsskeyType() != DSSKEY_URLRECORD)
        return;
    const int callId = m_pCallInfo->m_iCallID;
    auto* const action = TaskAction_CreateNetworkFileAction(CHelperURLRecord::GetAnswerFile(callId).c_str(),
                                                            TaskAction_WholeUrl(key->GetValue()).c_str());
    // The request runs in the background. The callback object is told which call the action
    // belongs to before the action is executed, so the link exists by the time an answer can come.
    action->SetSync(false);
    action->SetCallback(&Core().URLRecords());
    Core().URLRecords().SetRecordCallID(action, callId);
    m_pCallInfo->m_bURLRecordPending = TaskAction_ExecAction(action);
    // An action that could not be started has to be destroyed here. Otherwise the key is
    // remembered only while nothing is being recorded, so that a stop from another key still
    // switches off the light of the key that started it.
    if (!m_pCallInfo->m_bURLRecordPending)
        TaskAction_DestroyNetworkFileAction(action);
    else if (!m_pCallInfo->m_bURLRecording)
        m_pCallInfo->m_iURLRecordKeyIndex = keyIndex;
}

// Searches the answer text for a known phrase and takes the first row that matches. The recording
// flag follows what the server reports, not what the user asked for: "cannot be stopped" leaves it
// true and gives result 2.
bool CTalkRoutine::ProcessURLRecord(bool succeeded, const std::string& text)
{
    constexpr int kNoClearAnswer = 5;
    static const struct {
        const char* phrase;
        bool recording;                         // afterwards
        int result;                             // CCallInfo::m_iRecordResult
    } kAnswers[] = {
        {"cannot be stopped",         true,  2},
        {"successfully started",      true,  0},
        {"successfully stopped",      false, 0},
        {"cannot be started",         false, 3},
        {"recording box is full",     false, 4},
        {"cannot be recorded",        false, 1},
    };
    m_pCallInfo->m_bURLRecordPending = false;
    const bool focused = m_pSession->IsThisOrTopestHostSesssionFocused();
    const auto* answer = std::find_if(std::begin(kAnswers), std::end(kAnswers),
                                      [&](auto& row) { return text.find(row.phrase) != std::string::npos; });
    // After a failed request or an unknown text the recording flag, the light and the stored key
    // stay as they were, since nothing is known about the server's state.
    if (!succeeded || answer == std::end(kAnswers)) {
        if (focused)
            ShowRecordResult(kNoClearAnswer);
        return true;
    }

    // The light is touched only on a real change and only for the call in focus. For a call in the
    // background the flag alone is kept, and UpdateRecordStatus shows it when the focus returns.
    const bool changed = m_pCallInfo->m_bURLRecording != answer->recording;
    m_pCallInfo->m_bURLRecording = answer->recording;
    if (changed && focused)
        ShowRecording(m_pCallInfo->m_iURLRecordKeyIndex, answer->recording);
    // Forgets the key only after ShowRecording has used its index to switch the light off.
    if (!answer->recording)
        m_pCallInfo->m_iURLRecordKeyIndex = -1;
    if (focused)
        ShowRecordResult(answer->result);
    return true;
}

// Result 0 means success and starts no timer; the others run one of three seconds.
void CTalkRoutine::ShowRecordResult(int result)
{
    m_pCallInfo->m_iRecordResult = result;
    if (result != 0)
        m_iRecordResultTimer.Start(3000);
}

// Key lights are shared by all calls, so they show the recording of the focused call only. Losing
// the focus switches them off but leaves the recording flags alone.
void CTalkRoutine::UpdateRecordStatus(bool focused)
{
    if (m_pCallInfo->m_bRecording)
        ShowRecording(m_pCallInfo->m_iRecordKeyIndex, focused);
    if (m_pCallInfo->m_bURLRecording)
        ShowRecording(m_pCallInfo->m_iURLRecordKeyIndex, focused);
}

void CTalkRoutine::ShowRecording(int keyIndex, bool on)
{
    CDssKey* const key = GetDsskeyManagerInstance()->GetDsskeyInfoByKeyIndex(keyIndex);
    if (!key)
        return;
    key->UpdateStatus(on);
    SetRecordLight(key, on);
}

void CTalkRoutine::SetRecordLight(CDssKey* key, bool on)
{
    // Switched off in both cases, so that turning on starts from a dark key whatever it showed
    // before.
    dsskeyUI_TurnOffLight(key->GetDsskeyID(), key->GetEXPModuleIndex());
    if (on)
        dsskeyUI_TurnOnLight(key->GetDsskeyID(), DSS_KEY_COLOR_GREEN, DSS_KEY_FLUSH_2, 4, key->GetEXPModuleIndex());
}

// DTMF

void CTalkRoutine::SendAutoDTMF()
{
    // Taking the digits out of the call info while reading them makes sure they are sent once,
    // even if this runs again. The timer is cancelled first for the same reason.
    CancelPreDTMFDelayTimer();
    const std::string digits = std::exchange(m_pCallInfo->m_strPreDTMF, "");
    if (digits.empty())
        return;
    app_log(MODULE_TALK, 6, "SendPreDTMF: %zu digits\n", digits.size());
    const CAccount* account = GetBindAccount();
    // The second argument is 10 only if an account is bound and its type is not DTMF_IN_VOICE;
    // in-voice digits and calls without an account get 200.
    SendDTMF(digits, account && account->GetDTMFType() != DTMF_IN_VOICE ? 10 : 200);
}

// Returns whether any digits were configured. TransferByKey ignores that and treats its key as
// handled either way.
bool CTalkRoutine::SendTranDTMF()
{
    const std::string digits = configParser_GetConfigString("TransferDTMF");
    app_log(MODULE_TALK, 6, "Send DTMF: %zu digits\n", digits.size());
    SendDTMF(digits, 80);
    return !digits.empty();
}

// Doors

void CTalkRoutine::OpenDoor()
{
    // Only type 2 is looked up, by the number of the far end. Without an entry or an open code
    // nothing is sent and the user is told nothing.
    const DoorPhoneEntry* door = m_pCallInfo->m_iDoorPhoneType == 2
                                     ? application_FindDoorPhoneByNumber(m_pCallInfo->m_tRemoteInfo.m_strNumber.c_str())
                                     : nullptr;
    if (!door || door->openCode.empty())
        return;
    SendDTMFString(door->openCode);
    talkUI_Tell("Door code sent");
}

void CTalkRoutine::SetMobotixControl(MOBOTIX_DEVICE_CTRL_TYPE key)
{
    static const struct { MOBOTIX_DEVICE_CTRL_TYPE id; const char* text; } kSignals[] = {
        {MOBOTIX_LEFT, "Signal=LEFT"}, {MOBOTIX_RIGHT, "Signal=RIGHT"}, {MOBOTIX_UP, "Signal=UP"},
        {MOBOTIX_DOWN, "Signal=DOWN"}, {MOBOTIX_OK, "Signal=OK"},
    };
    // A key that has no row in the table sends nothing, like a call that is not with a door phone
    // or has no bound account.
    const auto* signal = FindRow(kSignals, key);
    if (m_pCallInfo->m_iDoorPhoneType == 0 || !GetBindAccount() || !signal)
        return;
    // The whole structure is passed by size, so it is zeroed first and both texts are cut to their
    // fields by snprintf.
    SIP_INFO info{};
    snprintf(info.contentType, sizeof info.contentType, "application/gs-key-event");
    snprintf(info.body, sizeof info.body, "%s", signal->text);
    GetBindAccount()->SendInfoRequest(m_pCallInfo->m_iCallID, sizeof info, &info);
}

// Video

bool CTalkRoutine::ControlLocalVideo(bool mute)
{
    if (m_pCallInfo->m_bLocalHold || m_pCallInfo->m_bRemoteHold) {
        app_log(MODULE_TALK, 4, "[TALK] Current Routine is at hold or held status, can't control local video!\n");
        return false;
    }
    // The flag says "on" while the argument says "mute", hence the negation: with mute true and
    // the video already off, both sides are false and nothing is left to do.
    if (m_pCallInfo->m_bLocalVideoOn == !mute) {
        app_log(MODULE_TALK, 4, "[TALK] Current Routine is already %s local video!\n", mute ? "stop" : "start");
        return false;
    }
    m_pCallInfo->m_bLocalVideoOn = !mute;
    voice_SetMuteVideo(m_pCallInfo->m_iCallID, mute);
    return true;
}

bool CTalkRoutine::ReseizeVideo(chRect remote, chRect local)
{
    // Does nothing unless m_iVideoCall is 1 and at least one rectangle differs, which spares the
    // engine a resize on every repeated layout.
    if (m_pCallInfo->m_iVideoCall != 1 ||
        (remote == m_pCallInfo->m_rcRemoteVideo && local == m_pCallInfo->m_rcLocalVideo))
        return false;
    app_log(MODULE_TALK, 6, "Video Rect isn't same!\n");
    m_pCallInfo->m_rcRemoteVideo = remote;
    m_pCallInfo->m_rcLocalVideo = local;
    // Runs after the rectangles are stored and before m_tVPMParam goes to the engine, which gets
    // that structure and not the two arguments.
    m_pCallInfo->SetVPMParam();
    voice_ResizeVideoRect(m_pCallInfo->m_iCallID, &m_pCallInfo->m_tVPMParam);
    return true;
}

// Pages

bool CTalkRoutine::HoldPagingTalk(bool hold)
{
    // HoldRoutine comes here after its own checks and returns the result, so a page skips
    // SendHold: no hold request goes out for it.
    if (!m_pSession->BeMulticastPage()) {
        app_log(MODULE_TALK, 4, "[TALK] Not Paging Talking !\n");
        return false;
    }
    m_pCallInfo->SetLocalHold(hold);
    SetTalkState();
    if (hold) {
        // The paging state is STOPPAGE_HELD only while StopTalk runs, which lets that call tell a
        // hold from the end of the page. It must go back to the default right afterwards.
        m_pCallInfo->m_iPagingState = STOPPAGE_HELD;
        StopTalk();
        m_pCallInfo->m_iPagingState = STOPPAGE_DEFAULT;
        SetHoldAlertTimer();
    } else {
        Core().Paging().PagingTalkSwitch(m_pCallInfo->m_iCallID, true);
        CancelHoldAlertTimer();
    }
    m_pCallInfo->SendActionURL(hold ? AU_HOLD : AU_UNHOLD, m_pSession);
    Core().Keys().ProcessAfterBind(m_pSession);
    return true;
}
