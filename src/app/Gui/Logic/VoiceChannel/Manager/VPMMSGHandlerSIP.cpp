/*
 * Turns requests for devices, volume, tones, rings and call audio into messages posted to the
 * media engine's thread. They all pass through PostMSGToVPMEx, which drops them until start-up is
 * finished and notices when the engine has a new thread. In that case it first sends the last
 * channel and volume again, so m_realChannel and m_volume must always describe what the engine
 * should be using. Results tell only whether a message could be posted, not what the engine made
 * of it.
 */
#include "VPMMSGHandlerSIP.h"
#include <algorithm>
#include <cstring>
#include <utility>
#include "DigitMessages.h"
#include "FindRow.h"
#include "VoiceManager.h"
#include "etlMessage.h"
#include "startup.h"
#include "trace.h"

bool CVPMMSGHandlerSIP::PostMSGToVPM(uint32_t id, int wParam, int lParam)
{
    return PostMSGToVPMEx(id, wParam, lParam, 0, nullptr);
}

bool CVPMMSGHandlerSIP::PostMSGToVPMEx(uint32_t id, int wParam, int lParam, int size, const void* data)
{
    if (!g_bAfterInit)
        return false;
    // Looked up for each message, because a restarted engine runs under another thread id.
    const unsigned engine = msgGetThreadByName("vaServer");
    // The new id is stored before SetUpEngine runs, since its messages come back through this
    // method and would otherwise start the setup again without end. The setup is posted ahead of
    // the message that triggered it.
    if (engine && std::exchange(m_engine, engine) != engine)
        SetUpEngine();
    // Where IsDigitMessage recognises the id, 0 is logged instead of lParam, which keeps digits
    // out of the log.
    app_log(MODULE_VOICE, 6, "PostMSGToVPM%s: Post Msg[%x] to VPM[%d][%d]!\n", data ? "Ex" : "", id, wParam,
            IsDigitMessage(id) ? 0 : lParam);
    return msgPostMsgToThreadEx(engine, id, wParam, lParam, size, data) != 0;
}

// Sends channel and volume again, since a restarted media engine does not know them.
void CVPMMSGHandlerSIP::SetUpEngine()
{
    // Setting the path to REAL_NONE first makes OpenChannel see a change. With the old value still
    // in place it would return without posting.
    OpenChannel(std::exchange(m_realChannel, REAL_NONE));
    if (m_volume >= 0)
        SetVolumeToVPM(m_volume);
}

void CVPMMSGHandlerSIP::OpenChannel(REAL_CHANNEL channel)
{
    if (channel == m_realChannel)
        return;
    // The muted speaker is opened with the same message as the normal one. The mute is a message
    // of its own and has to be taken back when this path is left.
    if (m_realChannel == REAL_HANDFREE_MUTED)
        SetMuteVoice(1, false);
    if (PostOpen(channel))
        m_realChannel = channel;
    if (channel == REAL_HANDFREE_MUTED)
        SetMuteVoice(1, true);
}

bool CVPMMSGHandlerSIP::PostOpen(REAL_CHANNEL channel)
{
    static const struct { REAL_CHANNEL id; uint32_t message; int lParam; } kOpen[] = {
        {REAL_HANDSET,        OPEN_HANDSET_MODE,  0}, {REAL_HEADSET,        OPEN_HEADSET_MODE,  0},
        {REAL_HANDFREE,       OPEN_HANDFREE_MODE, 0}, {REAL_HANDFREE_MUTED, OPEN_HANDFREE_MODE, 0},
        {REAL_GROUP_HANDSET,  OPEN_GROUP_MODE,    0}, {REAL_GROUP_HEADSET,  OPEN_GROUP_MODE,    1},
        {REAL_TWO_HEADSETS,   OPEN_GROUP_MODE,    2}, {REAL_ONLYMIC,        OPEN_ONLYMIC_MODE,  0},
    };
    // A usable Bluetooth headset takes the place of the wired one, while the path is still
    // recorded as REAL_HEADSET. It is checked before the table, which knows only the wired one.
    if (channel == REAL_HEADSET && m_voice.IsBTHSChannelAvailable())
        return PostMSGToVPM(OPEN_BT_HEADSET_MODE, 1, 0);
    const auto* row = FindRow(kOpen, channel);
    return !row || PostMSGToVPM(row->message, 1, row->lParam);              // REAL_NONE opens nothing
}

void CVPMMSGHandlerSIP::CloseBluetoothChannel() { PostMSGToVPM(OPEN_BT_HEADSET_MODE, 0, 0); }

// Several phone tones share one engine tone, so the mapping cannot be reversed. A type without a
// row gives -1.
int CVPMMSGHandlerSIP::MapToneType(TONE_TYPE tone)
{
    static const struct { TONE_TYPE id; ENGINE_TONE tone; } kTones[] = {
        {TONE_DIAL,         ENGINE_TONE_DIAL},         {TONE_DIAL_PARTITION,        ENGINE_TONE_SECOND_DIAL},
        {TONE_RINGBACK,     ENGINE_TONE_RING},         {TONE_RINGBACK_ALTERNATIVE,  ENGINE_TONE_RING_ALTERNATIVE},
        {TONE_BUSY,         ENGINE_TONE_BUSY},         {TONE_INTERCOM,              ENGINE_TONE_AUTO_ANSWER},
        {TONE_CALLWAITING,  ENGINE_TONE_CALLWAITING},  {TONE_CALLWAITING_ALERTINFO, ENGINE_TONE_CALLWAITING},
        {TONE_CALLWAITING2, ENGINE_TONE_CALLWAITING2}, {TONE_CALLWAITING3,          ENGINE_TONE_CALLWAITING3},
        {TONE_CALLWAITING4, ENGINE_TONE_CALLWAITING4}, {TONE_MESSAGE,               ENGINE_TONE_MESSAGE},
        {TONE_VOICEMAIL,    ENGINE_TONE_STUTTER},      {TONE_TRANSFERFAIL,          ENGINE_TONE_STUTTER},
        {TONE_PARK,         ENGINE_TONE_STUTTER},      {TONE_UNUSED,                ENGINE_TONE_STUTTER},
    };
    const auto* row = FindRow(kTones, tone);
    return row ? static_cast<int>(row->tone) : -1;
}

void CVPMMSGHandlerSIP::PlayTone(TONE_TYPE tone, int strategy)
{
    app_log(MODULE_VOICE, 6, "CVPMMSGHandlerSIP::PlayTone(%d)\n", tone);
    PostMSGToVPM(PLAY_TONE, MapToneType(tone), strategy);
}

// Starting and stopping use the same message; wParam 0 stops.
void CVPMMSGHandlerSIP::StopTone() { PostMSGToVPM(PLAY_TONE, 0, 0); }

void CVPMMSGHandlerSIP::PlayRing(const std::string& path)
{
    // The size includes the terminating zero, so the engine receives a complete C string. The flag
    // is set only if the message was posted.
    if (!path.empty())
        m_realPlayRing = PostMSGToVPMEx(PLAY_FILE, 1, 1, static_cast<int>(path.size()) + 1, path.c_str());
}

void CVPMMSGHandlerSIP::StopRing()
{
    // Clears the flag while reading it, so a second stop, or one after the volume code has stopped
    // the file, posts nothing.
    if (std::exchange(m_realPlayRing, false))
        PostMSGToVPM(PLAY_FILE, 0, 0);
}

static int DigitCode(int key)                   // -1 for other keys
{
    constexpr char kDigits[] = "0123456789ABCD*#";
    // Key 0 must be excluded, as strchr would find the string's terminator and give 16. Examples:
    // '7' gives 7, 'A' gives 10, '*' 14 and '#' 15; a lower-case 'a' gives -1.
    const char* found = key > 0 && key < 128 ? strchr(kDigits, key) : nullptr;
    return found ? static_cast<int>(found - kDigits) : -1;
}

void CVPMMSGHandlerSIP::PlayDTMF(int key)
{
    constexpr int kOtherKey = 10;
    const int code = DigitCode(key);
    // Keys without a code of their own share 10, which is also the code of 'A'.
    PostMSGToVPM(PLAY_LOCAL_DTMF, 0, code < 0 ? kOtherKey : code);
}

void CVPMMSGHandlerSIP::SendRemoteDTMF(int callId, int digit, DTMF_DIR direction)
{
    const int code = DigitCode(digit);
    // '5' is sent as ENGINE_TONE_DIGITS + 5, any other character as 0. The direction travels as
    // the attached data, since both parameters are taken.
    PostMSGToVPMEx(SEND_REMOTE_DTMF, callId, code < 0 ? 0 : ENGINE_TONE_DIGITS + code, sizeof direction, &direction);
}

void CVPMMSGHandlerSIP::StartTalk(int callId, const VOICE_PARAM* param)
{
    if (param)
        PostMSGToVPMEx(TALK_START, callId, 1, sizeof *param, param);
}

void CVPMMSGHandlerSIP::StopTalk(int callId) { PostMSGToVPM(TALK_START, callId, 0); }
void CVPMMSGHandlerSIP::ResetVPM() { PostMSGToVPM(TALK_START, -2, 0); }
void CVPMMSGHandlerSIP::SetCallHold(int callId) { PostMSGToVPM(TALK_HOLD, callId, 1); }
void CVPMMSGHandlerSIP::SetMuteVoice(int callId, bool mute) { PostMSGToVPM(TALK_MUTE, callId, mute); }
void CVPMMSGHandlerSIP::EchoTest(ECHO_STEP step) { PostMSGToVPM(ECHO_TEST, step, 0); }

// Returns false only for missing parameters; a message that could not be posted is not reported.
bool CVPMMSGHandlerSIP::SetupNetwork(int callId, const VOICE_PARAM* param)
{
    if (!param)
        return false;
    PostMSGToVPMEx(TALK_RESET, callId, 1, sizeof *param, param);
    return true;
}

void CVPMMSGHandlerSIP::SetFarMute(int callId, const VOICE_PARAM* param, bool farMute)
{
    if (callId == -1 || !param)
        return;
    // Works on a copy, so the caller's parameters keep their direction. Calling again with farMute
    // false sends them unchanged and so ends the mute.
    VOICE_PARAM changed = *param;
    if (farMute)
        changed.audioDirection |= 1;            // both ways becomes send only; receive only becomes none
    SetupNetwork(callId, &changed);
}

void CVPMMSGHandlerSIP::StartConf(int count, const int* callIds)
{
    // The size is in bytes: with 4-byte ints, three call ids make 12.
    PostMSGToVPMEx(TALK_CONFERECE, count, 1, count * static_cast<int>(sizeof *callIds), callIds);
}

void CVPMMSGHandlerSIP::StopConf(int count, const int* callIds)
{
    PostMSGToVPMEx(TALK_CONFERECE, count, 0, count * static_cast<int>(sizeof *callIds), callIds);
}

bool CVPMMSGHandlerSIP::SetVolumeToVPM(int volume)
{
    // Limits the value, so 20 becomes 15, and stores it before posting. If this very message finds
    // a restarted engine, SetUpEngine already sends the new volume.
    m_volume = std::clamp(volume, kMinVolume, kMaxVolume);
    return PostMSGToVPM(SET_VOLUNE, 1, m_volume);
}
