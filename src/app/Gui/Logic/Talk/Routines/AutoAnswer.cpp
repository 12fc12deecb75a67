// Auto answer: set for the line, for intercom calls, or requested by the caller.
#include <climits>
#include <cstdio>
#include <map>
#include <optional>
#include "Account.h"
#include "CommonAPI.h"
#include "Manager/Muting.h"
#include "RingingRoutine.h"
#include "SessionManager.h"
#include "Sessions/MulticastPage.h"
#include "TalklogicManager.h"
#include "configParser.h"
#include "messageData.h"
#include "trace.h"

bool CRingingRoutine::ProcessAutoAnswer(const sipua_ext_user_info_t* caller)
{
    if (!caller)
        return false;
    const int calls = Sessions().GetCallCount();
    const CAccount* account = GetBindAccount();
    if (account && account->IsAutoAnswerEnable() && calls == 1) {
        if (configParser_GetConfigInt("SpecialAutoAnswerTone") == 0)
            return SetAutoAnswerTimer(account->GetAutoAnswerTime(), true);
        const int delay = configParser_GetConfigInt("AutoAnswerDelay");
        return SetAutoAnswerTimer(932 * (delay >= 1 && delay <= 4 ? delay : 3), true);      // steps of about 1 s
    }
    if (!m_pCallInfo->m_bIntercom)
        return AutoAnswerBySIPInfo(caller);
    if (calls == 1 || configParser_GetConfigInt("IntercomBargeSwitch"))
        return SetAutoAnswerTimer(300, true);
    if (calls == 2)
        return false;
    SetRefuseCallTimer();
    return true;
}

namespace {

struct AutoAnswerRequest {                      // of the caller
    int ms = 300;
    bool tone = true;
    int maxCalls = 1;                           // with more calls, no auto answer
    bool inSeconds = false, byDevice = false;
    CHANNEL_MODE channel = CHANNEL_AUTO;
};

CHANNEL_MODE ChannelOf(const std::string& device)
{
    const bool handset = device == "active" || device == "handset";
    if (handset && voice_GetHandsetStatus())
        return CHANNEL_HANDSET;
    if (handset || device == "headset")
        return voice_GetHeadsetStatus() ? CHANNEL_HEADSET : CHANNEL_HANDFREE;
    return device == "speaker" ? CHANNEL_HANDFREE : CHANNEL_AUTO;
}

// `info`: one of kWords, "SECONDS", "SECONDS;force", or "SECONDS;device=NAME;force=true".
std::optional<AutoAnswerRequest> ParseAutoAnswerRequest(const std::string& info)
{
    static const std::map<std::string, AutoAnswerRequest> kWords = {
        {"urgent", {300, true, 2}}, {"imperious", {300, true, INT_MAX}}, {"silent", {100, false}}, {"normal", {300}}};
    const auto word = kWords.find(info);
    if (word != kWords.end())
        return word->second;

    int seconds = 0;
    char device[100] = "", force[100] = "";
    AutoAnswerRequest request;
    request.byDevice = info.find(";device=") != std::string::npos;
    request.inSeconds = !request.byDevice;
    const int read = request.byDevice ? sscanf(info.c_str(), "%6d;device=%99[^;];force=%99s", &seconds, device, force)
                                   : sscanf(info.c_str(), "%6d;%99s", &seconds, force);
    if (read < (request.byDevice ? 3 : 1))
        return std::nullopt;
    if (seconds > 0)
        request.ms = seconds * 1000;
    if (force == std::string(request.byDevice ? "true" : "force"))
        request.maxCalls = INT_MAX;
    request.channel = ChannelOf(device);
    return request;
}

}

bool CRingingRoutine::AutoAnswerBySIPInfo(const sipua_ext_user_info_t* caller)
{
    const std::string info = CommonAPI_TrimWhitespaceFromString(textOf(caller->answerInfo), TRIM_BOTH);
    const int calls = Sessions().GetCallCount();
    app_log(MODULE_TALK, 6, "[TALK]AutoAnswerBySIPInfo: Info(%s), Session Number(%d)\n", info.c_str(), calls);
    const auto request = ParseAutoAnswerRequest(info);
    if (!request)
        return false;
    if (calls > request->maxCalls) {
        m_bAllowRemoteAnswer = !(request->inSeconds && calls == 2);
        if (calls > 2 && !request->byDevice)
            SetRefuseCallTimer();
        return false;
    }
    m_pCallInfo->m_bAutoAnswerBySIPInfo = !request->tone;
    m_eAnswerChannel = request->channel;
    return SetAutoAnswerTimer(request->ms, request->tone);
}

bool CRingingRoutine::SetAutoAnswerTimer(int ms, bool tone)
{
    m_iAutoAnswerTimer.Start(ms);
    if (tone && !(m_pCallInfo->m_bIntercom && configParser_GetConfigInt("IntercomToneSwitch") == 0))
        voice_PlayTone(TONE_INTERCOM, 0, CHANNEL_AUTO, 1);
    return true;
}

void CRingingRoutine::CancelAutoAnswerTimer()
{
    m_iAutoAnswerTimer.Cancel();
    voice_StopTone(TONE_INTERCOM);
}

void CRingingRoutine::OnAutoAnswer()
{
    if (IsInFWD() || !Sessions().MayInterrupt(m_pSession)) {
        BeginRing(nullptr);
        if (m_pSession->IsFocusedSession())     // the call keeps the focus, so no focus event starts its ring
            PlayRing();
        return;
    }
    Core().Paging().Interrupt();
    m_pCallInfo->m_isMutedInCall = true;        // stays muted, since the user did not answer this call himself
    AnswerIncomingCall(true, CALL_AV_DEFAULT);
    if (m_pCallInfo->m_bIntercom && configParser_GetConfigInt("IntercomMuteSwitch"))
        Core().Muting().Start(*m_pSession);
}
