// The voice channel: audio devices, voice streams of calls, tones, rings, key tones and volumes. Each request becomes a
// message to the media engine. GUI thread, except voice_EHSOnKeyPressed.
#pragma once
#include <string>
#include "etlBase.h"
#include "messages.h"

enum CHANNEL_MODE : int {
    CHANNEL_AUTO = 0,                           // CHANNEL_TALK while there is a call, else CHANNEL_IDLE
    CHANNEL_IDLE = 1, CHANNEL_RING = 2, CHANNEL_HANDSET = 4, CHANNEL_HANDFREE = 5, CHANNEL_HEADSET = 6,
    CHANNEL_GROUP = 7,                          // the speaker with handset or headset
    CHANNEL_TALK = 8,                           // ring, headset, handset or hands-free, by what is in use
    CHANNEL_TWO_HEADSETS = 9, CHANNEL_HANDFREE_MUTED = 10, CHANNEL_HANDFREE_ONLYMIC = 11
};

enum TONE_TYPE : int {
    TONE_ANY = -1, TONE_DIAL = 0, TONE_RINGBACK, TONE_INTERCOM, TONE_BUSY, TONE_CALLWAITING, TONE_CALLWAITING2,
    TONE_CALLWAITING3, TONE_CALLWAITING4, TONE_UNUSED, TONE_VOICEMAIL, TONE_MESSAGE, TONE_TRANSFERFAIL, TONE_PARK,
    TONE_DIAL_PARTITION, TONE_RINGBACK_ALTERNATIVE, TONE_CALLWAITING_ALERTINFO
};

enum VOLUME_TYPE : int {
    VOLUME_CURRENT = 0,                         // the one that applies now
    VOLUME_RING, VOLUME_COLOR_RINGBACK, VOLUME_TALK_HANDFREE, VOLUME_TALK_HANDSET, VOLUME_TALK_HEADSET,
    VOLUME_TONE_HANDFREE, VOLUME_TONE_HANDSET, VOLUME_TONE_HEADSET, VOLUME_GROUP
};

enum MUTE_TYPE : int;

void voice_Init();
void voice_EndAllTalks();                       // also those of a phoneui that has crashed

void voice_SwitchChannel(CHANNEL_MODE mode);
CHANNEL_MODE voice_GetCurrentChannel();
bool voice_GetHandsetStatus();                  // lifted
bool voice_GetHandfreeStatus();
bool voice_GetHeadsetStatus();                  // the headset is the chosen device
bool voice_IsChannelKey(int key);
bool voice_OnChannelKeyPress(int key);          // false for keys that do not choose a channel
bool voice_IsCallCenterMode();
bool voice_IsBluetoothMode();
bool voice_OpenBluetoothChannel();
bool voice_CloseBluetoothChannel();

// The audio of calls. voiceParam is the call's VOICE_PARAM.
void voice_StartTalk(int callId, void* voiceParam, bool, int);
void voice_StopTalk(int callId);
void voice_ResetTalk(void* voiceParam, int callId);
bool voice_SetupNetwork(int callId, void* voiceParam);
bool voice_SetdownNetwork(int callId);
void voice_SetFarMute(int callId, void* voiceParam, bool farMute);
void voice_Hold(int callId);
void voice_StartConf(int count, int* callIds, int, bool);
void voice_StopConf(int count, int* callIds, int);
void voice_SetMuteVoice(int callId, bool mute);

void voice_SendRemoteDTMF(int callId, int digit, DTMF_DIR direction);
void voice_PlayDTMF(int key, bool force);       // the sound of a key
void voice_PlayTone(TONE_TYPE tone, int durationMs, CHANNEL_MODE channel, int strategy);     // 0 ms: until stopped
void voice_StopTone(TONE_TYPE tone);
void voice_PlayRing(const std::string& path);
std::string voice_GetDefaultRing();             // the file of the user's ring; if it is missing, the factory one
std::string voice_FindRing(const std::string& name);   // the file of a ring as settings name it; "" when there is none
void voice_StopRing();
void voice_StopRingInMenu();                    // leaves the ring of an incoming call alone
bool voice_IsPlayingRing();

void voice_SetVolume(int volume, VOLUME_TYPE type, bool save);      // 0 to 15
int voice_GetVolume(VOLUME_TYPE type);

// The wireless headset adapter on the expansion port.
void voice_EHSInsert(int index);
void voice_EHSRemove(int index);
int voice_GetEHSIndex();                        // -1 without an adapter
void voice_CloseEHS();
void voice_SwitchEHSStatus();
void voice_EHSOnKeyPressed();                   // its talk key was pressed; for the expansion port's thread

// This telephone has neither video nor a PSTN line of its own: these only warn, or do nothing.
bool voice_ResizeVideoRect(int callId, void* rect);
void voice_SetMuteVideo(int callId, bool mute);
void voice_ResendIFrame(int callId);

// ---- Not called in this phone

void voice_SetMute(MUTE_TYPE type, int value);
bool voice_GetMute(MUTE_TYPE type);
void voice_PlayToneInTalk(TONE_TYPE tone, int durationMs, CHANNEL_MODE channel);
void voice_StopToneInTalk(TONE_TYPE tone);
void voice_PlayDefaultRing();
bool voiceIsRingHeadset();
void voice_EnterEchoTest();
void voice_ExitEchoTest();
void voice_RecordEchoTest();
void voice_PlayEchoTest();
void voice_SetPSTNMode(bool on);
void voice_SetPSTNBusy(bool on);
void voice_PlayVideo(const std::string& path);
void voice_PauseVideo();
void voice_StopVideo();
bool voice_PreviewVideo(int preview, chRect rect);
void voice_SetConfMode(bool on);
