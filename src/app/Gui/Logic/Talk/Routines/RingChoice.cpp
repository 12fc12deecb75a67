// Ring, call-waiting tones and picture of an incoming call.
#include <cstdlib>
#include <cstring>
#include <iterator>
#include <utility>
#include "CommonAPI.h"
#include "RingingRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "configParser.h"
#include "contacts.h"
#include "etlFile.h"
#include "jobrunner.h"
#include "messageData.h"
#include "trace.h"

namespace {

constexpr char kPhoneRings[] = "/phone/resource/sysdata/sound/";
constexpr char kUserRings[] = "/data/userdata/sound/";
constexpr char kDistinctiveRings[] = "/phone/resource/sysdata/ring/";      // if "AlertInfo" is set
constexpr char kFirstRing[] = "Ring1.wav";

std::vector<std::string> GetRingFileByPath(const char* folder)
{
    std::list<std::string> names;
    CommonAPI_FindFilesInDirectory(&names, folder, ".wav,.WAV", false, false);
    return {names.begin(), names.end()};
}

// Prefers the user's own ring of this name.
std::string GetRingPathByName(const std::string& name, const char* folder)
{
    for (const std::string& path : {kUserRings + name, folder + name})
        if (pathFileExist(path.c_str()))
            return path;
    return "";
}

// ("ringtone-3", "ringtone-") gives 3, and 0 for another text.
int NumberAfterPrefix(const std::string& text, const char* prefix)
{
    const size_t length = strlen(prefix);
    const long number = text.compare(0, length, prefix) == 0 ? strtol(text.c_str() + length, nullptr, 10) : 0;
    return number > 0 && number < 1000 ? static_cast<int>(number) : 0;
}

// Numbers the phone's rings from 1, then the user's. The first ring replaces one that no longer exists. 0 is the
// phone's first ring, even if the user has one of the same name.
std::string RingByIndex(int index)
{
    if (index == 0)
        return std::string(kPhoneRings) + kFirstRing;
    std::vector<std::string> names = GetRingFileByPath(kPhoneRings);
    const std::vector<std::string> own = GetRingFileByPath(kUserRings);
    names.insert(names.end(), own.begin(), own.end());
    const bool known = index > 0 && index <= static_cast<int>(names.size());
    return GetRingPathByName(known ? names[index - 1] : kFirstRing, kPhoneRings);
}

}

// Chooses the first one available: the contact's ring, one that the call names, the account's, the phone's.
void CRingingRoutine::GetIncomingCallRing(const sipua_ext_user_info_t* caller)
{
    if (caller) {
        m_strRingPath = voice_FindRing(Directory_GetContactRingByNumber(textOf(caller->user).c_str()));
        if (m_strRingPath.empty())
            m_strRingPath = GetRingFromSIPInfo(*caller);
    }
    if (m_strRingPath.empty())
        m_strRingPath = voice_FindRing(m_pCallInfo->GetAccountRing());
    if (m_strRingPath.empty())
        m_strRingPath = voice_GetDefaultRing();
}

std::string CRingingRoutine::GetRingFromSIPInfo(const sipua_ext_user_info_t& caller)
{
    const std::string ignored =
        configParser_GetAccountConfigName("AccountDisableAlertInfoURL", m_pCallInfo->GetAccountID());
    if (textOf(caller.urlKind) == "Alert-Info" && configParser_GetConfigInt(ignored) == 0)
        DownloadRing(caller);
    const std::string info = textOf(caller.ringInfo);
    const int bellcore = NumberAfterPrefix(info, "Bellcore-dr");
    if (bellcore && configParser_GetConfigInt("AlertInfo")) {
        const std::vector<std::string> names = GetRingFileByPath(kDistinctiveRings);
        if (bellcore <= static_cast<int>(names.size()))
            return GetRingPathByName(names[bellcore - 1], kDistinctiveRings);
    }
    const int number = bellcore + NumberAfterPrefix(info, "ringtone-") + NumberAfterPrefix(info, "MyMelody");
    const std::vector<std::string> names = GetRingFileByPath(kPhoneRings);
    const bool known = number > 0 && number <= static_cast<int>(names.size());
    return known ? GetRingPathByName(names[number - 1], kPhoneRings) : "";
}

// The phone stays silent until the ring has arrived, but for 3 s at most.
void CRingingRoutine::DownloadRing(const sipua_ext_user_info_t& caller)
{
    auto* const action = TaskAction_CreateRingFileAction(textOf(caller.urls).c_str());
    action->SetExtraInfo(textOf(caller.alertText));
    m_pRingFileAction = NS_TA::StartAction(action, this);
    m_bRingDownloading = m_pRingFileAction != nullptr;
    if (m_bRingDownloading)
        m_ringWaitTimer.Start(3000);
}

void CRingingRoutine::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    if (!m_pRingFileAction || action != m_pRingFileAction.get())
        return;
    if (action->IsOperationSucceed()) {
        const std::string& file = m_pRingFileAction->GetLocalSavedPath();
        m_strRingPath = file.empty() ? RingByIndex(m_pRingFileAction->GetRingIndex()) : file;
    }
    m_pRingFileAction.reset();
    EndRingWait();
}

void CRingingRoutine::EndRingWait()
{
    m_bRingDownloading = false;
    m_ringWaitTimer.Cancel();
    if (m_pSession->IsFocusedSession())
        PlayRing();
}

// Playing the ring

bool CRingingRoutine::IsNeedToPlayRing()
{
    const bool waits = m_iAutoAnswerTimer.IsRunning() || m_iIntercomToneTimer.IsRunning() ||
                       m_bRingDownloading || m_bAnswered;
    m_bPlayingRing = !waits && Sessions().IsUserFree();
    return m_bPlayingRing;
}

void CRingingRoutine::PlayRing()
{
    if (!IsNeedToPlayRing() || m_bSilenced)
        return;
    app_log(MODULE_TALK, 6, "CRingingRoutine::PlayRing: %s\n", m_strRingPath.c_str());
    voice_PlayRing(m_strRingPath);
}

void CRingingRoutine::StopRing()
{
    const auto isOther = [](CBaseSession* s) { return !s->IsHide() && !s->IsRingingSession(); };
    if (m_bSilenced || Sessions().GetSessionListSize(true) <= 1 || Sessions().Find(isOther))
        voice_StopRing();
}

void CRingingRoutine::IgnoreCurrentSession()
{
    m_bIgnored = true;
    CancelRingTimer();
    if (!m_bPlayingRing && !Sessions().IsAllSessionRinging())
        return;
    m_bSilenced = true;
    voice_StopRing();
}

void CRingingRoutine::SetAutoIgnoreTimer()
{
    if (IsNeedToAutoIgnore())
        m_iAutoIgnoreTimer.Start(10000);
}

void CRingingRoutine::OnAutoIgnore()
{
    if (IsNeedToAutoIgnore())
        IgnoreCurrentSession();
}

bool CRingingRoutine::ResumeRing()
{
    if (!m_bSilenced || voice_GetVolume(VOLUME_RING) == 0)
        return false;
    m_bSilenced = m_bIgnored = false;
    PlayRing();
    return true;
}

bool CRingingRoutine::OnVolumeChange(int volume)
{
    const int before = std::exchange(m_iRingVolume, volume);
    if (!IsNeedToPlayRing())
        return false;
    if (!m_bSilenced)
        return (before == 0) != (volume == 0);
    m_bSilenced = m_bIgnored = false;
    PlayRing();
    return true;
}

void CRingingRoutine::OnFocusEvent(bool focused)
{
    app_log(MODULE_TALK, 6, "CRingingRoutine::OnFocusEvent[%d]\n", focused);
    if (!focused) {
        if (IsInFWD())
            ExitPreFWD();
        StopRing();
        CancelAutoIgnoreTimer();
        return;
    }
    StopCallWaitingTone();
    if (m_bSilenced)
        StopRing();
    else
        PlayRing();
}

// Call-waiting tones

void CRingingRoutine::GetCallWaitingToneType(const sipua_ext_user_info_t* caller)
{
    const std::string info = caller ? textOf(caller->ringInfo) : "";
    const TONE_TYPE first = configParser_GetConfigInt("AlertInfo") ? TONE_CALLWAITING_ALERTINFO : TONE_CALLWAITING;
    const TONE_TYPE tones[] = {first, first, TONE_CALLWAITING2, TONE_CALLWAITING3, TONE_CALLWAITING4};
    const size_t number = NumberAfterPrefix(info, "ringtone-") + NumberAfterPrefix(info, "Bellcore-dr");
    m_eCallWaitingTone = number < std::size(tones) ? tones[number] : TONE_CALLWAITING;
}

void CRingingRoutine::SetCallWaitingToneTimer()
{
    if (configParser_GetConfigInt("CallWaitingToneSwitch"))
        m_iCallWaitingToneTimer.Start(10000);
}

void CRingingRoutine::BeginWaitingTone()
{
    SetCallWaitingToneTimer();
    if (!Sessions().IsUserFree())
        PlayCallWaitingTone();
}

// Only the first of several waiting calls plays its tone.
void CRingingRoutine::OnCallWaitingTone()
{
    if (!Sessions().IsCallWaitingToneTimerExistBefore(m_pSession))
        PlayCallWaitingTone();
}

void CRingingRoutine::PlayCallWaitingTone()
{
    if (!Sessions().IsNeedPlayCallWaitingTone())
        return;
    voice_StopTone(TONE_ANY);
    voice_PlayTone(m_eCallWaitingTone, 0, CHANNEL_AUTO, 1);
    m_waitingToneEnd.Start(1000);
}

// Restarts the tone that the call-waiting tone has interrupted.
void CRingingRoutine::OnWaitingToneEnd()
{
    if (CBaseSession* inFront = Sessions().GetFocusedSession())
        inFront->RefreshSession();
}

void CRingingRoutine::StopCallWaitingTone()
{
    for (const TONE_TYPE tone : {TONE_CALLWAITING, TONE_CALLWAITING2, TONE_CALLWAITING3, TONE_CALLWAITING4,
                                 TONE_CALLWAITING_ALERTINFO})
        voice_StopTone(tone);
}

void CRingingRoutine::SetIntercomToneTimer()
{
    if (!m_pCallInfo->m_bIntercom || configParser_GetConfigInt("IntercomToneSwitch") == 0 ||
        configParser_GetConfigInt("IntercomBargeSwitch") != 0)
        return;
    m_iIntercomToneTimer.Start(300);
    voice_PlayTone(TONE_INTERCOM, 0, CHANNEL_AUTO, 1);
}

void CRingingRoutine::CancelIntercomToneTimer()
{
    m_iIntercomToneTimer.Cancel();
    voice_StopTone(TONE_INTERCOM);
}

void CRingingRoutine::OnIntercomTone()
{
    CancelIntercomToneTimer();
    PlayRing();
}

// The caller

// `urls` holds the URL of the ring, if any, then that of the picture. Without a NUL at its end the picture is ignored.
void CRingingRoutine::GetIncomingCallPic(const sipua_ext_user_info_t& caller)
{
    if (caller.hasPicture != 1)
        return;
    const std::string urls(caller.urls, sizeof caller.urls);
    const size_t start = textOf(caller.urlKind) == "Alert-Info" ? urls.find('\0') + 1 : 0;
    const size_t end = urls.find('\0', start);
    if (end == std::string::npos || end == start)
        return;
    const std::string url = urls.substr(start, end - start);
    app_log(MODULE_TALK, 6, "CallPic strUrl = %s\n", url.c_str());
    Core().UpdateCallerImage(m_pCallInfo->m_iCallID, url);
}

void CRingingRoutine::GetFWDDisplay(const sipua_ext_user_info_t& caller)
{
    if (configParser_GetConfigInt("DiversionEnable") == 0)
        return;
    const std::string number = textOf(caller.forwarderNumber);
    std::string name = Directory_GetContactNameByNumber(number.c_str());
    if (name.empty() && configParser_GetConfigInt("BSFTActive"))
        name = Directory_GetBstContactNameByNumber(number);
    if (name.empty())
        name = textOf(caller.forwarderDisplay);
    m_dataRing.m_strFWDDisplay = name.empty() ? number : name;
    m_dataRing.m_strFWDNumber = number;
}
