/*
 * Plain functions through which the rest of the program reaches the voice manager, with no state
 * of their own. Most pass their arguments straight on: device, talk and ring requests to
 * CVoiceManager, call and conference messages to its handler, volumes to its volume manager.
 * Parameters without a name are ignored. Requests that this telephone cannot carry out do nothing
 * or log a warning, and those with a result return false.
 */
#include "audiopath.h"
#include "Manager/VoiceManager.h"
#include "configParser.h"
#include "trace.h"

static CVoiceManager& Voice() { return *CVoiceManager::GetInstance(); }
// The cast is unchecked, so callers must really pass a VOICE_PARAM. Null stays null.
static const VOICE_PARAM* Param(void* voiceParam) { return static_cast<const VOICE_PARAM*>(voiceParam); }

// Returns false so that a function with a bool result can warn and fail in one statement; void
// callers drop the result.
static bool WarnUnsupported(const char* operation)
{
    etlWarningMessage(false, __FILE__, __LINE__, "[VOICE] %s can not used for SIP Phone!", operation);
    return false;
}

void voice_Init() { Voice().Init(); }

void voice_SwitchChannel(CHANNEL_MODE mode) { Voice().SwitchChannel(mode); }
CHANNEL_MODE voice_GetCurrentChannel() { return Voice().GetCurrentChannel(); }
bool voice_GetHandsetStatus() { return Voice().GetHandsetStatus(); }
bool voice_GetHandfreeStatus() { return Voice().GetHandfreeStatus(); }
bool voice_GetHeadsetStatus() { return Voice().GetHeadsetStatus(); }
bool voice_IsChannelKey(int key) { return CVoiceManager::IsChannelKey(key); }
bool voice_OnChannelKeyPress(int key) { return Voice().OnChannelKeyPress(key); }
// Read from the configuration on each call, so a changed setting counts from the next key or
// channel request that asks. Any value other than 0 means on.
bool voice_IsCallCenterMode() { return configParser_GetConfigInt("HeadsetTrainingSwitch") != 0; }
bool voice_IsBluetoothMode() { return Voice().IsBluetoothMode(); }
bool voice_OpenBluetoothChannel() { return Voice().OpenBluetoothChannel(); }
bool voice_CloseBluetoothChannel() { return Voice().CloseBluetoothChannel(); }

// The last two arguments have no effect; the talk depends on the call id and its parameters alone.
void voice_StartTalk(int callId, void* voiceParam, bool, int) { Voice().StartTalk(callId, Param(voiceParam)); }
void voice_StopTalk(int callId) { Voice().StopTalk(callId); }

void voice_ResetTalk(void* voiceParam, int callId)
{
    app_log(MODULE_VOICE, 6, "[voice_ResetTalk] iCallID=%d\n", callId);
    Voice().ResetTalk(Param(voiceParam), callId);
}

bool voice_SetupNetwork(int callId, void* param) { return Voice().Handler().SetupNetwork(callId, Param(param)); }
// Sends nothing and reports false for whatever call is given. The stream of a call is ended by
// voice_StopTalk.
bool voice_SetdownNetwork(int) { return false; }

void voice_SetFarMute(int callId, void* voiceParam, bool farMute)
{
    app_log(MODULE_VOICE, 6, "[voice_SetFarMute] iCallID=%d bFarMute=%d\n", callId, farMute);
    Voice().Handler().SetFarMute(callId, Param(voiceParam), farMute);
}

void voice_EndAllTalks() { Voice().ResetVPM(); }
void voice_Hold(int callId) { Voice().Handler().SetCallHold(callId); }
// count must be the number of ids in callIds, since the array itself carries no length.
void voice_StartConf(int count, int* callIds, int, bool) { Voice().Handler().StartConf(count, callIds); }
void voice_StopConf(int count, int* callIds, int) { Voice().Handler().StopConf(count, callIds); }
void voice_SetMuteVoice(int callId, bool mute) { Voice().SetMuteVoice(callId, mute); }
void voice_SetMute(MUTE_TYPE, int) {}
// Does not reflect voice_SetMute or voice_SetMuteVoice: the answer is false even after a call has
// been muted.
bool voice_GetMute(MUTE_TYPE) { return false; }

void voice_SendRemoteDTMF(int callId, int digit, DTMF_DIR direction)
{
    Voice().Handler().SendRemoteDTMF(callId, digit, direction);
}

void voice_PlayDTMF(int key, bool force) { Voice().PlayDTMF(key, force); }

void voice_PlayTone(TONE_TYPE tone, int durationMs, CHANNEL_MODE channel, int strategy)
{
    Voice().PlayTone(tone, durationMs, channel, strategy);
}

void voice_StopTone(TONE_TYPE tone) { Voice().StopTone(tone); }
// The same player as voice_PlayTone, with the strategy fixed at 1. It does not check that there is
// a talk.
void voice_PlayToneInTalk(TONE_TYPE tone, int ms, CHANNEL_MODE channel) { Voice().PlayTone(tone, ms, channel, 1); }
void voice_StopToneInTalk(TONE_TYPE tone) { Voice().StopTone(tone); }
void voice_PlayRing(const std::string& path) { Voice().PlayRing(path); }
void voice_PlayDefaultRing() { Voice().PlayDefaultRing(); }
std::string voice_GetDefaultRing() { return CVoiceManager::DefaultRingFile(); }
std::string voice_FindRing(const std::string& name) { return CVoiceManager::FindRingFile(name); }
void voice_StopRing() { Voice().StopRing(false); }
// The true restricts the stop to a ring played as a preview, whereas voice_StopRing passes false
// and ends any ring.
void voice_StopRingInMenu() { Voice().StopRing(true); }
bool voice_IsPlayingRing() { return Voice().IsPlayingRing(); }
bool voiceIsRingHeadset() { return Voice().IsRingHeadset(); }

void voice_SetVolume(int volume, VOLUME_TYPE type, bool save) { Voice().Volume().SetVolume(volume, type, save); }
int voice_GetVolume(VOLUME_TYPE type) { return Voice().Volume().GetVolume(type); }

void voice_EnterEchoTest() { Voice().Handler().EchoTest(CVPMMSGHandlerSIP::ECHO_ENTER); }
// Unlike the other three steps of the echo test, leaving it goes through CVoiceManager and not
// directly to the handler.
void voice_ExitEchoTest() { Voice().ExitEchoTest(); }
void voice_RecordEchoTest() { Voice().Handler().EchoTest(CVPMMSGHandlerSIP::ECHO_RECORD); }
void voice_PlayEchoTest() { Voice().Handler().EchoTest(CVPMMSGHandlerSIP::ECHO_PLAY); }

void voice_EHSInsert(int index) { Voice().EHSInsert(index); }
// The index is not compared with that of the present adapter: the manager holds only one, and that
// one is removed.
void voice_EHSRemove(int) { Voice().EHSRemove(); }
int voice_GetEHSIndex() { return Voice().GetEHSIndex(); }
void voice_CloseEHS() { Voice().CloseEHS(); }
void voice_SwitchEHSStatus() { Voice().SwitchEHSStatus(); }
// Called on the expansion port's thread, so nothing that belongs to the GUI thread alone may be
// added here.
void voice_EHSOnKeyPressed() { Voice().EHSOnKeyPressed(); }

void voice_SetPSTNMode(bool) {}
void voice_SetPSTNBusy(bool) {}
void voice_PlayVideo(const std::string&) {}
void voice_PauseVideo() {}
void voice_StopVideo() {}
// The rectangle is dropped; only the preview argument reaches the manager.
bool voice_PreviewVideo(int preview, chRect) { return Voice().PreviewVideo(preview); }
bool voice_ResizeVideoRect(int, void*) { return WarnUnsupported("ResizeVideoRect"); }
void voice_SetMuteVideo(int, bool) { WarnUnsupported("SetMuteVideo"); }
void voice_SetConfMode(bool) { WarnUnsupported("SetConfMode"); }
void voice_ResendIFrame(int) { WarnUnsupported("ResendIFrame"); }
