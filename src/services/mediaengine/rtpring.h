#pragma once

// Plays a WAVE file as evenly spaced RTP packets, each handed to a callback on the player's thread.
// Results are 0 or a negative errno value.

enum RtpRingEvent {
    RTPRING_CLOSED = 0xAA01,
    RTPRING_START  = 0xAB00,  // a negative result cancels the start
    RTPRING_STOP   = 0xAB01,  // stopped, or at the end of the last loop
    RTPRING_PAUSE  = 0xAB02,
    RTPRING_RESUME = 0xAB03,  // a negative result cancels it
    RTPRING_PACKET = 0xAC00,  // data and length: one packet with its RTP header
};
typedef int (*RtpRingCallback)(void* user, int event, const void* data, int length);

class RtpRing;

int rtpring_create(RtpRing** ring, void* buffer, int length, void* user, RtpRingCallback callback);
int rtpring_free(RtpRing* ring);
int rtpring_config(RtpRing* ring, int priority, int leadMs, int latenessMs);
int rtpring_open(RtpRing* ring, const char* path, int payloadType, int packetTime, int payloadSize);  // 0: as the file says
int rtpring_play(RtpRing* ring, int loops);
int rtpring_stop(RtpRing* ring);
int rtpring_pause(RtpRing* ring);
int rtpring_resume(RtpRing* ring, bool fromStart);
int rtpring_seek(RtpRing* ring, int seconds);  // takes effect with the next resume

int rtpring_get_payload_type(RtpRing* ring);
int rtpring_get_packet_time(RtpRing* ring);
int rtpring_get_sample_rate(RtpRing* ring);
int rtpring_is_playing(RtpRing* ring);
int rtpring_is_open(RtpRing* ring);

const char* rtpring_version();
const char* rtpring_build_time();
void rtpring_set_log(void (*hook)(void* context, const char* line), void* context);
