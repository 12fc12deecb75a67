#include "ipp.h"
#include <utility>

static CVoiceApi* s_voice;

CVoiceApi& ipp_create(const VoiceConfig& config, CVoiceApi::RtpDetected detected)
{
    s_voice = new CVoiceApi(config, std::move(detected));
    return *s_voice;
}

// Events may still come until the end of the destructor.
void ipp_terminate()
{
    delete s_voice;
    s_voice = nullptr;
}

void ipp_config_apply(const VoiceConfig& config) { s_voice->Configure(config); }

int ipp_talk_start(int callId, const TalkParam& param) { return -s_voice->TalkStart(callId, param); }
int ipp_talk_modify(int callId, const TalkParam& param) { return -s_voice->TalkModify(callId, param); }
int ipp_talk_stop(int callId) { return -s_voice->TalkStop(callId); }
int ipp_talk_hold(int callId, bool hold) { return -s_voice->TalkHold(callId, hold); }
int ipp_talk_conf(const std::vector<int>& callIds) { return -s_voice->TalkJoin(callIds); }
int ipp_talk_split(const std::vector<int>& callIds) { return -s_voice->TalkSplit(callIds); }
int ipp_talk_mute(bool mute) { return -s_voice->TalkMute(mute); }

void ipp_tone_parse(const ToneTexts& texts) { s_voice->ToneLoad(texts); }
int ipp_tone_play(int tone, int directions) { return -s_voice->TonePlay(tone, directions); }
int ipp_tone_stop(int directions) { return -s_voice->ToneStop(directions); }
int ipp_dtmf_play(int digit) { return -s_voice->DigitPlay(digit); }
int ipp_dtmf_send(int digit, int directions) { return -s_voice->DigitSend(digit, directions); }
int ipp_dtmf_pause() { return s_voice->DigitPause(); }

int ipp_ring_play(int directions, int loop, const std::string& path)
{
    return s_voice->RingPlay(directions, loop, path);
}
int ipp_ring_stop(int directions) { return s_voice->RingStop(directions); }
int ipp_ring_pause() { return s_voice->RingPause(); }
int ipp_ring_resume() { return s_voice->RingResume(); }
int ipp_ring_seek(int seconds) { return s_voice->RingSeek(seconds); }

int ipp_record_start(const std::string& path, int limitKb) { return s_voice->RecordStart(path, limitKb); }
int ipp_record_stop() { return s_voice->RecordStop(); }
int ipp_record_pause() { return s_voice->RecordPause(); }
int ipp_record_resume() { return s_voice->RecordResume(); }

int ipp_set_mode(int ippMode, const PcmParameters* pcm) { return -s_voice->SetMode(ippMode, pcm); }
int ipp_get_mode() { return s_voice->Mode(); }
int ipp_set_volume(int volume) { return -s_voice->SetVolume(volume); }
