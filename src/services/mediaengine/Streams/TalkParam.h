// What a call has negotiated for its voice.
#pragma once
#include <optional>
#include <string>
#include "ept.h"
#include "messages.h"

enum TalkDirection { TALK_RECEIVE = 1, TALK_SEND = 2 };

struct TalkParam {
    int direction = TALK_RECEIVE | TALK_SEND;
    EptAddress rtp{};
    EptAddress rtcp{};
    bool rtcpOn = false;
    std::string encoder, decoder;               // codec names
    int encoderPayload = 0;
    int decoderPayload = 0;
    std::string encoderSrtp, decoderSrtp;       // secret; both empty: no SRTP
    int dtmfPayload = 0;                        // 0: no telephone events
    int packetTime = 20;                        // ms
};

bool operator==(const EptAddress& a, const EptAddress& b);
bool operator==(const TalkParam& a, const TalkParam& b);

std::optional<TalkParam> TalkParamOf(const VOICE_PARAM& record);        // empty if an address is invalid
bool FillAddress(EptAddress& address, const std::string& localIP, int localPort, const std::string& remoteIP,
                 int remotePort);
bool HasSameSource(const EptAddress& a, const EptAddress& b);   // address and port of the phone
int LocalPort(const EptAddress& address);
void LogTalkParam(const TalkParam& param);
