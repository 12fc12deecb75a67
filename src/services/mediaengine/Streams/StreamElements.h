// The parameters of a stream by the element numbers that settings and the driver's records use.
#pragma once
#include <optional>
#include "Endpoint.h"
#include "ept.h"

enum StreamElement {
    ELEMENT_CODEC, ELEMENT_PACKET_TIME, ELEMENT_VAD, ELEMENT_PLC, ELEMENT_CNG, ELEMENT_JITTER, ELEMENT_AGC, ELEMENT_AJC,
    ELEMENT_EGRESS, ELEMENT_VOICE, ELEMENT_TONE_RELAY, ELEMENT_RTP, ELEMENT_REDUNDANCY, ELEMENT_RTCP, ELEMENT_RTCP_XR,
    ELEMENT_SRTP_SEND, ELEMENT_SRTP_RECEIVE, ELEMENT_NETWORK,
};

// `value` has the words of the element. 0, or -1 for an element or value that is refused.
int SetElement(stream_parm& parm, int element, const int32_t* value);

stream_parm DefaultStreamParm();
std::optional<stream_parm> CheckedStreamParm(stream_parm parm); // as the driver takes it; empty if it is invalid

// ---- Not called in this phone

int QueryElement(const CEndpoint& endpoint, int stream, int element, int32_t* value);
