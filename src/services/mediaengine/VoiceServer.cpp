#include "VoiceServer.h"
#include <algorithm>
#include "Devices/AudioModes.h"
#include "DigitMessages.h"
#include "EngineLog.h"
#include "MessageTable.h"
#include "Sounds/ToneTable.h"
#include "Streams/Codecs.h"
#include "messageData.h"
#include "messages.h"

namespace {
constexpr int kNoCall = -1;
constexpr int kAllCalls = -2;
constexpr int kFirstDigit = 16;                 // follows the tones
constexpr int kDigits = 16;
constexpr const char* kDefaultRing = "/phone/resource/sysdata/sound/Ring1.wav";

enum ToneState { TONE_STOP, TONE_PLAY, TONE_IN_TALK, TONE_UNTIL_RTP };
enum FileState { FILE_STOP, FILE_PLAY, FILE_PAUSE, FILE_RESUME, FILE_SEEK };

CVoiceServer* s_server;

int vpm_msg_callback(msgObject& msg) { return s_server->OnMessage(msg); }

int ToneOf(int id)                              // ENGINE_TONE
{
    if (id >= ENGINE_TONE_DIGITS && id < ENGINE_TONE_DIGITS + kDigits)
        return id - ENGINE_TONE_DIGITS + kFirstDigit;
    for (int tone = 0; tone < kTones; ++tone) {
        const auto& ids = kToneKinds[tone].ids;
        if (id && std::find(std::begin(ids), std::end(ids), id) != std::end(ids))
            return tone;
    }
    EngineLog(LOG_IMSC, 3, "invalid tone id %d!\n", id);
    return -1;
}
}

const CVoiceServer::Handler CVoiceServer::kHandlers[] = {
    {TALK_START,           "TALK_START",           &CVoiceServer::OnTalkStart},
    {TALK_MUTE,            "TALK_MUTE",            &CVoiceServer::OnTalkMute},
    {TALK_HOLD,            "TALK_HOLD",            &CVoiceServer::OnTalkHold},
    {TALK_CONFERECE,       "TALK_CONFERECE",       &CVoiceServer::OnTalkConference},
    {SEND_REMOTE_DTMF,     "SEND_REMOTE_DTMF",     &CVoiceServer::OnSendDigit},
    {PLAY_LOCAL_DTMF,      "PLAY_LOCAL_DTMF",      &CVoiceServer::OnPlayDigit},
    {PLAY_TONE,            "PLAY_TONE",            &CVoiceServer::OnPlayTone},
    {PLAY_FILE,            "PLAY_FILE",            &CVoiceServer::OnPlayFile},
    {SET_HANDSET_VOLUME,   "SET_HANDSET_VOLUME",   &CVoiceServer::OnObsoleteVolume},
    {SET_HANDFREE_VOLUME,  "SET_HANDFREE_VOLUME",  &CVoiceServer::OnObsoleteVolume},
    {SET_HEADSET_VOLUME,   "SET_HEADSET_VOLUME",   &CVoiceServer::OnObsoleteVolume},
    {OPEN_HANDSET_MODE,    "OPEN_HANDSET_MODE",    &CVoiceServer::OnOpenMode},
    {OPEN_HANDFREE_MODE,   "OPEN_HANDFREE_MODE",   &CVoiceServer::OnOpenMode},
    {OPEN_HEADSET_MODE,    "OPEN_HEADSET_MODE",    &CVoiceServer::OnOpenMode},
    {ECHO_TEST,            "ECHO_TEST",            &CVoiceServer::OnEchoTest},
    {SET_GROUP_VOLUME,     "SET_GROUP_VOLUME",     &CVoiceServer::OnObsoleteVolume},
    {OPEN_GROUP_MODE,      "OPEN_GROUP_MODE",      &CVoiceServer::OnOpenGroupMode},
    {HEADSET_GROUP_VOLUME, "HEADSET_GROUP_VOLUME", &CVoiceServer::OnObsoleteVolume},
    {SET_VOLUNE,           "SET_VOLUNE",           &CVoiceServer::OnSetVolume},
    {OPEN_ONLYMIC_MODE,    "OPEN_ONLYMIC_MODE",    &CVoiceServer::OnOpenMicrophoneMode},
    {TALK_RESET,           "TALK_RESET",           &CVoiceServer::OnTalkReset},
    {OPEN_BT_HEADSET_MODE, "OPEN_BT_HEADSET_MODE", &CVoiceServer::OnOpenBluetoothMode},
    {RECORD_FILE,          "RECORD_FILE",          &CVoiceServer::OnRecordFile},
    {LOOP_TEST,            "LOOP_TEST",            &CVoiceServer::OnLoopTest},
};

std::optional<TalkParam> CVoiceServer::Request::Param() const
{
    const auto* record = recordOf<VOICE_PARAM>(message);
    return record ? TalkParamOf(*record) : std::nullopt;
}

CVoiceServer::CVoiceServer(VoiceConfig& config)
    : m_config(config),
      m_adaptsToRtp(config.adaptToRtp != 0),
      m_voice(config, [this](int callId, int payload) { OnRtpDetected(callId, payload); })
{
    s_server = this;
}

CVoiceServer::~CVoiceServer()
{
    {
        std::lock_guard<std::mutex> guard(m_mutex);
        m_adaptsToRtp = false;                  // events arrive until the voice API is destroyed
    }
    WaitForAdaptation();
}

void CVoiceServer::StartEchoTest()
{
    Require(ipp_set_mode(IPP_HANDSFREE) == 0, "main.c");
    Require(ipp_set_volume(15) == 0, "main.c");
    m_echo.Start(ECHO_RETURN);
}

void CVoiceServer::Run()
{
    Require(msgRegistWorkThread("vaServer", vpm_msg_callback), "msg.c");
    msgDefaultThreadRun();
    msgUnregistWorkThread();
}

int CVoiceServer::OnMessage(msgObject& msg)
{
    const Request request{msg.id, static_cast<int>(msg.wParam), static_cast<int>(msg.lParam), msg};
    switch (msg.id) {
        case TM_IDLE:
        case TM_QUIT: return 0;
        case TM_TIMER: {
            std::lock_guard<std::mutex> guard(m_mutex);
            SendNextDigit();
            return 1;
        }
        case BROAD_MSG_CONFIG_CHANGE:
        case RELOAD_CONFIG: Reload(request); return 1;
        default: msg_process(request); return 1;
    }
}

void CVoiceServer::Reload(const Request& request)
{
    EngineLog(LOG_IMSC, 5, "config change by msg:0x%08x\n", request.id);
    const bool isOnlyTones = request.id == RELOAD_CONFIG || request.wParam == ST_TONES;
    if (!isOnlyTones && request.wParam != ST_VOICE) {
        EngineLog(LOG_IMSC, 5, "config NOT ours\n");
        return;
    }
    EngineLog(LOG_IMSC, 5, isOnlyTones ? "config tone only\n" : "config all stuff\n");
    std::lock_guard<std::mutex> guard(m_mutex);
    if (!vpm_load_profile(m_config)) {
        EngineLog(LOG_IMSC, 3, "Load config file err\n");
        return;
    }
    if (isOnlyTones) {
        ipp_tone_parse(m_config.tones);
        return;
    }
    m_config.applyMask = APPLY_ALL;
    m_adaptsToRtp = m_config.adaptToRtp != 0;
    ipp_config_apply(m_config);
}

void CVoiceServer::msg_process(const Request& request)
{
    const int shown = IsDigitMessage(request.id) ? 0 : request.lParam;
    EngineLog(LOG_IMSC, 6, "vpm receive msg,%08x,%08x,%08x\n", request.id, request.wParam, shown);
    const Handler* handler = FindRow(kHandlers, request.id);
    if (!handler) {
        EngineLog(LOG_IMSC, 4, "unknown msg,%08x,%08x,%08x\n", request.id, request.wParam, request.lParam);
        return;
    }
    std::lock_guard<std::mutex> guard(m_mutex);
    EngineLog(LOG_IMSC, 5, "%s,%08x %08x\n", handler->name, request.wParam, shown);
    (this->*handler->handle)(request);
}

void CVoiceServer::OnTalkStart(const Request& request)
{
    if (request.lParam == 1)
        StartTalk(request);
    else if (request.lParam == 0)
        StopTalks(request.wParam);
    else
        EngineLog(LOG_IMSC, 3, "ERR %s %d\n", "TALK_START", request.lParam);
    m_isRtpDetected = false;
}

void CVoiceServer::StartTalk(const Request& request)
{
    const int callId = request.wParam;
    const std::optional<TalkParam> param = request.Param();
    if (callId == kNoCall || callId == kAllCalls || !param) {
        EngineLog(LOG_IMSC, 3, "ERR %s %d\n", "TALK_START", callId);
        return;
    }
    if (ipp_talk_start(callId, *param) != 0)
        return;
    m_talks.push_back({callId, *param});
    if (m_isConference)
        JoinTalks();
}

void CVoiceServer::StopTalks(int callId)
{
    WaitForAdaptation();
    if (callId != kAllCalls && !FindTalk(callId)) {
        EngineLog(LOG_IMSC, 3, "Unknow callid 0x%x\n", callId);
        return;
    }
    if (m_isConference)
        SplitTalks();
    const auto isMeant = [=](const Talk& talk) { return callId == kAllCalls || talk.callId == callId; };
    for (const Talk& talk : m_talks) {
        if (isMeant(talk))
            ipp_talk_stop(talk.callId);
    }
    m_talks.erase(std::remove_if(m_talks.begin(), m_talks.end(), isMeant), m_talks.end());
    if (callId == kAllCalls)
        m_isConference = false;                 // or the next two callers would hear each other
    if (m_isConference)
        JoinTalks();
}

void CVoiceServer::JoinTalks()
{
    if (m_talks.size() > 1)
        ipp_talk_conf(CallIds());
}

bool CVoiceServer::SplitTalks()
{
    if (m_talks.size() < 2 || ipp_talk_split(CallIds()) == 0)
        return true;
    EngineLog(LOG_IMSC, 4, "No conf, maybe splited\n");
    return false;
}

std::vector<int> CVoiceServer::CallIds() const
{
    std::vector<int> callIds;
    for (const Talk& talk : m_talks)
        callIds.push_back(talk.callId);
    return callIds;
}

CVoiceServer::Talk* CVoiceServer::FindTalk(int callId)
{
    const auto found =
        std::find_if(m_talks.begin(), m_talks.end(), [=](const Talk& talk) { return talk.callId == callId; });
    return found == m_talks.end() ? nullptr : &*found;
}

void CVoiceServer::OnTalkMute(const Request& request) { ipp_talk_mute(request.lParam != 0); }

void CVoiceServer::OnTalkHold(const Request& request)
{
    const bool hold = request.lParam != 0;
    WaitForAdaptation();                        // a running codec change would undo the new direction
    Talk* talk = FindTalk(request.wParam);
    if (ipp_talk_hold(request.wParam, hold) == 0 && talk)
        talk->param.direction = hold ? 0 : TALK_SEND | TALK_RECEIVE;
}

void CVoiceServer::OnTalkConference(const Request& request)
{
    const bool start = request.lParam == 1;
    if (!start && request.lParam != 0) {
        EngineLog(LOG_IMSC, 3, "MSG>>invalid param,%d\n", request.lParam);
        return;
    }
    if (start == m_isConference) {
        EngineLog(LOG_IMSC, 4, "MSG>>conf NOT %s yet!\n", start ? "stop" : "start");
        return;
    }
    if (start) {
        m_isConference = true;
        JoinTalks();
        return;
    }
    StopTalks(kAllCalls);
}

void CVoiceServer::OnTalkReset(const Request& request)
{
    Talk* talk = FindTalk(request.wParam);
    if (!talk) {
        EngineLog(LOG_IMSC, 3, "MSG>>invalid callid ro reset,%d\n", request.wParam);
        return;
    }
    const std::optional<TalkParam> param = request.Param();
    if (!param) {
        EngineLog(LOG_IMSC, 3, "ERR %s %d\n", "TALK_RESET", request.wParam);
        return;
    }
    WaitForAdaptation();
    if (ipp_talk_modify(talk->callId, *param) == 0)
        *talk = {talk->callId, *param};
    m_isRtpDetected = false;
}

void CVoiceServer::OnSendDigit(const Request& request)
{
    if (request.lParam < ENGINE_TONE_DIGITS || request.lParam >= ENGINE_TONE_DIGITS + kDigits) {
        EngineLog(LOG_IMSC, 3, "MSG>>invalid tone ,%d\n", request.lParam);
        return;
    }
    const int digit = ToneOf(request.lParam);
    const auto* given = recordOf<int32_t>(request.message);
    const int directions = given ? *given : SOUND_BOTH;
    if (directions != SOUND_REMOTE && ipp_dtmf_send(digit, directions == SOUND_BOTH ? SOUND_LOCAL : directions) != 0)
        return;
    if (directions == SOUND_LOCAL)
        return;
    m_digits.push_back({request.wParam, digit});
    if (!m_digitTimer.IsRunning())
        SendNextDigit();
}

// Sends one digit and sets a timer for the next, so that other messages are handled in between. Drops the digits of a
// call that has ended or is on hold: later the far end would take them for the answer to another prompt.
void CVoiceServer::SendNextDigit()
{
    m_digitTimer.Cancel();
    while (!m_digits.empty()) {
        const Digit next = m_digits.front();
        m_digits.pop_front();
        const Talk* talk = FindTalk(next.callId);
        if (!talk || !(talk->param.direction & TALK_SEND)) {
            EngineLog(LOG_IMSC, 4, "no talk for a digit of callid 0x%x\n", next.callId);
        } else if (ipp_dtmf_send(next.digit, SOUND_REMOTE) == 0) {
            m_digitTimer.Start(ipp_dtmf_pause());
            return;
        }
    }
}

void CVoiceServer::OnPlayDigit(const Request& request)
{
    if (request.lParam < 0 || request.lParam >= kDigits)
        EngineLog(LOG_IMSC, 3, "INVAL digit %d\n", request.lParam);
    else
        ipp_dtmf_play(request.lParam + kFirstDigit);
}

void CVoiceServer::OnPlayTone(const Request& request)
{
    StopTone();
    if (request.lParam == TONE_STOP)
        return;
    const int tone = ToneOf(request.wParam);
    if (tone < 0 || request.lParam < TONE_PLAY || request.lParam > TONE_UNTIL_RTP) {
        EngineLog(LOG_IMSC, 3, "MSG>>invalid tone id,%d\n", request.wParam);
        return;
    }
    m_toneState = request.lParam;
    if (m_toneState == TONE_UNTIL_RTP && m_isRtpDetected) {
        EngineLog(LOG_IMSC, 4, "Can't play tone, RTP first!\n");
        return;
    }
    if (m_toneState == TONE_IN_TALK)
        MuteReceivedAudio();
    if (tone >= kFirstDigit)
        ipp_dtmf_play(tone);
    else
        ipp_tone_play(tone, SOUND_LOCAL);
}

// Mutes received audio until the tone stops.
void CVoiceServer::MuteReceivedAudio()
{
    WaitForAdaptation();
    for (Talk& talk : m_talks) {
        TalkParam silenced = talk.param;
        silenced.direction &= ~TALK_RECEIVE;
        talk.isSilenced = ipp_talk_modify(talk.callId, silenced) == 0;
    }
}

void CVoiceServer::StopTone()
{
    m_toneState = TONE_PLAY;
    ipp_tone_stop(SOUND_BOTH);
    for (Talk& talk : m_talks) {
        if (talk.isSilenced)
            ipp_talk_modify(talk.callId, talk.param);
        talk.isSilenced = false;
    }
}

void CVoiceServer::OnPlayFile(const Request& request)
{
    switch (request.wParam) {
        case FILE_STOP: ipp_ring_stop(SOUND_LOCAL); break;
        case FILE_PAUSE: ipp_ring_pause(); break;
        case FILE_RESUME: ipp_ring_resume(); break;
        case FILE_SEEK: ipp_ring_seek(request.lParam); break;
        case FILE_PLAY:
            ipp_ring_stop(SOUND_LOCAL);
            if (m_config.files.silence) {
                ipp_ring_play(SOUND_LOCAL, 1, m_config.files.silence);
                ipp_ring_stop(SOUND_LOCAL);
            }
            if (ipp_ring_play(SOUND_LOCAL, -1, textOf(request.message)) != 0)
                ipp_ring_play(SOUND_LOCAL, -1, kDefaultRing);
            break;
        default: EngineLog(LOG_IMSC, 3, "MSG>>invalid play param,%d\n", request.wParam);
    }
}

void CVoiceServer::OnRecordFile(const Request& request)
{
    switch (request.wParam) {
        case FILE_STOP: ipp_record_stop(); break;
        case FILE_PAUSE: ipp_record_pause(); break;
        case FILE_RESUME: ipp_record_resume(); break;
        case FILE_PLAY:
            ipp_record_stop();
            ipp_record_start(textOf(request.message), request.lParam);
            break;
        default: EngineLog(LOG_IMSC, 3, "MSG>>invalid record param,%d\n", request.wParam);
    }
}

void CVoiceServer::OnOpenMode(const Request& request)
{
    if (!request.wParam) {
        EngineLog(LOG_IMSC, 3, "MSG>>invalid param,%d\n", request.wParam);
        return;
    }
    OpenMode(request.id == OPEN_HANDSET_MODE    ? IPP_HANDSET
             : request.id == OPEN_HANDFREE_MODE ? IPP_HANDSFREE
                                                : IPP_HEADSET);
}

void CVoiceServer::OnOpenGroupMode(const Request& request)
{
    if (!request.wParam)
        EngineLog(LOG_IMSC, 3, "MSG>>invalid param,%d\n", request.wParam);
    else if (request.lParam < 0 || request.lParam > 2)
        EngineLog(LOG_IMSC, 3, "MSG>>invalid group param,%d\n", request.lParam);
    else
        OpenMode(IPP_GROUP_HANDSET + request.lParam);
}

void CVoiceServer::OpenMode(int ippMode)
{
    m_bluetooth.Unset();
    ipp_set_mode(ippMode);
}

void CVoiceServer::OnOpenBluetoothMode(const Request& request)
{
    if (request.wParam)
        m_bluetooth.Set();
    else
        m_bluetooth.Unset();
}

void CVoiceServer::OnOpenMicrophoneMode(const Request& request)
{
    if (!request.wParam)
        EngineLog(LOG_IMSC, 3, "MSG>>invalid param,%d\n", request.wParam);
}

void CVoiceServer::OnSetVolume(const Request& request)
{
    if (!request.wParam)
        EngineLog(LOG_IMSC, 3, "MSG>>invalid param,%d\n", request.wParam);
    else
        ipp_set_volume(request.lParam);
}

void CVoiceServer::OnEchoTest(const Request& request)
{
    if (request.wParam)
        m_echo.Start(request.wParam);
    else
        m_echo.Stop();
}

// The loop test of the factory has nothing to do on this phone.
void CVoiceServer::OnLoopTest(const Request&) {}

void CVoiceServer::OnObsoleteVolume(const Request&) { EngineLog(LOG_IMSC, 4, "MSG>>this msg should be removed!\n"); }

void CVoiceServer::OnRtpDetected(int callId, int payload)
{
    std::lock_guard<std::mutex> guard(m_mutex);
    m_isRtpDetected = true;
    if (m_toneState == TONE_UNTIL_RTP) {
        EngineLog(LOG_IMSC, 5, "tone play last stop tone\n");
        StopTone();
    }
    Talk* talk = FindTalk(callId);
    if (!talk) {
        EngineLog(LOG_IMSC, 4, "rtp_detected invalid param\n");
        return;
    }
    if (!m_adaptsToRtp)
        return;
    EngineLog(LOG_IMSC, 5, "vpm rtp detect cid 0x%x payload %d\n", callId, payload);
    if (payload != talk->param.decoderPayload)
        AdaptCodec(*talk, payload);
}

// Switches to the codec that the far end sends instead of the negotiated one. This runs on a thread of its own, so that
// the endpoint's next events are handled without delay.
void CVoiceServer::AdaptCodec(Talk& talk, int payload)
{
    if (payload >= 96) {
        EngineLog(LOG_IMSC, 4, "rtp_detected dy_codec != sip, payload %d\n", payload);
        return;
    }
    EngineLog(LOG_IMSC, 5, "codec adapt from payload %d to payload %d\n", talk.param.decoderPayload, payload);
    const Codec* codec = FindStaticCodec(payload);
    if (!codec) {
        EngineLog(LOG_IMSC, 4, "Unknow payload %d\n", payload);
        return;
    }
    if (m_isAdapting) {
        EngineLog(LOG_IMSC, 4, "callback delay too much\n");
        return;
    }
    WaitForAdaptation();
    talk.param.encoder = talk.param.decoder = codec->name;
    talk.param.encoderPayload = talk.param.decoderPayload = payload;
    talk.param.packetTime = codec->minPacketTime;
    m_isAdapting = true;
    m_adaptation = std::thread([this, callId = talk.callId, param = talk.param] {
        if (ipp_talk_modify(callId, param) != 0)
            EngineLog(LOG_IMSC, 3, "codec adapt th modify talk err\n");
        m_isAdapting = false;
    });
}

void CVoiceServer::WaitForAdaptation()
{
    if (m_adaptation.joinable())
        m_adaptation.join();
}
