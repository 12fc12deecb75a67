// The voice engine's operations under their own names, for the message thread.
// They work from ipp_create to ipp_terminate. Results are 0 or an errno value: negative for rings and recordings,
// positive for calls, tones, digits, mode and volume.
#pragma once
#include <string>
#include <vector>
#include "VoiceApi.h"

CVoiceApi& ipp_create(const VoiceConfig& config, CVoiceApi::RtpDetected detected);
void ipp_terminate();
void ipp_config_apply(const VoiceConfig& config);

int ipp_talk_start(int callId, const TalkParam& param);
int ipp_talk_modify(int callId, const TalkParam& param);
int ipp_talk_stop(int callId);
int ipp_talk_hold(int callId, bool hold);
int ipp_talk_conf(const std::vector<int>& callIds);
int ipp_talk_split(const std::vector<int>& callIds);
int ipp_talk_mute(bool mute);

void ipp_tone_parse(const ToneTexts& texts);
int ipp_tone_play(int tone, int directions);
int ipp_tone_stop(int directions);
int ipp_dtmf_play(int digit);
int ipp_dtmf_send(int digit, int directions);
int ipp_dtmf_pause();

int ipp_ring_play(int directions, int loop, const std::string& path);
int ipp_ring_stop(int directions);
int ipp_ring_pause();
int ipp_ring_resume();
int ipp_ring_seek(int seconds);

int ipp_record_start(const std::string& path, int limitKb);
int ipp_record_stop();
int ipp_record_pause();
int ipp_record_resume();

int ipp_set_mode(int ippMode, const PcmParameters* pcm = nullptr);
int ipp_set_volume(int volume);

// ---- Not called in this phone

int ipp_get_mode();
