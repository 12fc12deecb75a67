#include "ipp.h"
#include <utility>

static CVoiceApi* s_pVoice;

void ipp_create(const VoiceConfig& config, CVoiceApi::RtpDetected detected)
{
    s_pVoice = new CVoiceApi(config, std::move(detected));
}

// Events may still come until the end of the destructor.
void ipp_terminate()
{
    delete s_pVoice;
    s_pVoice = nullptr;
}

void ipp_config_apply(const VoiceConfig& config) { s_pVoice->Configure(config); }

int ipp_talk_start(int callId, const TalkParam& param) { return s_pVoice->TalkStart(callId, param); }
int ipp_talk_modify(int callId, const TalkParam& param) { return s_pVoice->TalkModify(callId, param); }
int ipp_talk_stop(int callId) { return s_pVoice->TalkStop(callId); }
int ipp_talk_hold(int callId, bool hold) { return s_pVoice->TalkHold(callId, hold); }
int ipp_talk_conf(const std::vector<int>& callIds) { return s_pVoice->TalkJoin(callIds); }
int ipp_talk_split(const std::vector<int>& callIds) { return s_pVoice->TalkSplit(callIds); }
int ipp_talk_mute(bool mute) { return s_pVoice->TalkMute(mute); }

void ipp_tone_parse(const ToneTexts& texts) { s_pVoice->ToneLoad(texts); }
int ipp_tone_play(int tone, int directions) { return s_pVoice->TonePlay(tone, directions); }
int ipp_tone_stop(int directions) { return s_pVoice->ToneStop(directions); }
int ipp_dtmf_play(int digit) { return s_pVoice->DigitPlay(digit); }
int ipp_dtmf_send(int digit, int directions) { return s_pVoice->DigitSend(digit, directions); }

int ipp_ring_play(int directions, int loop, const std::string& path)
{
    return s_pVoice->RingPlay(directions, loop, path);
}
int ipp_ring_stop(int directions) { return s_pVoice->RingStop(directions); }
int ipp_ring_pause() { return s_pVoice->RingPause(); }
int ipp_ring_resume() { return s_pVoice->RingResume(); }
int ipp_ring_seek(int seconds) { return s_pVoice->RingSeek(seconds); }

int ipp_record_start(const std::string& path, int limitKb) { return s_pVoice->RecordStart(path, limitKb); }
int ipp_record_stop() { return s_pVoice->RecordStop(); }
int ipp_record_pause() { return s_pVoice->RecordPause(); }
int ipp_record_resume() { return s_pVoice->RecordResume(); }

int ipp_set_mode(int ippMode, const PcmParameters* pcm) { return s_pVoice->SetMode(ippMode, pcm); }
int ipp_get_mode() { return s_pVoice->Mode(); }
int ipp_set_volume(int volume) { return s_pVoice->SetVolume(volume); }
