/*
 * Writes and reads single parameters of a stream by element number. kElements ties each number to
 * a setter, its refusal text and the driver's query; SetElement finds the row and lets the setter
 * change a stream_parm in memory, while QueryElement asks the driver. DefaultStreamParm gives the
 * starting values, and CheckedStreamParm tests a finished record. The setters do not know the
 * length of the value, so the caller must pass as many words as the element has.
 */
#include "StreamElements.h"
#include <algorithm>
#include <cstddef>
#include <cstring>
#include <iterator>
#include "FindRow.h"

namespace {
using Value = const int32_t*;

bool SetCodec(stream_parm& parm, Value value)
{
    // 76 is kNoCodec, which may be stored here, but CheckedStreamParm accepts no more than 75.
    if (*value < 0 || *value > 76)
        return false;
    parm.codec = *value;
    return true;
}

bool SetVad(stream_parm& parm, Value value)
{
    parm.vadMode = value[0];
    parm.vadLevel = value[1];
    return true;
}

bool SetCng(stream_parm& parm, Value value)
{
    if (*value < 0 || *value > 3)
        return false;
    parm.cng = *value;
    return true;
}

bool SetJitter(stream_parm& parm, Value value)
{
    parm.jitter[0] = value[0];
    // With 1 in the first word the other three keep their values, so the caller need not supply
    // them.
    if (value[0] != 1)
        std::copy(value + 1, value + 4, parm.jitter + 1);
    return true;
}

bool SetAgc(stream_parm& parm, Value value)
{
    parm.agc[0] = value[0];
    // The condition differs from the jitter one: here it is 0 that brings the remaining words.
    if (value[0] == 0)
        std::copy(value + 1, value + std::size(parm.agc), parm.agc + 1);
    return true;
}

// Stores the value for the driver, but returns an error, so that no caller relies on it.
bool SetEgress(stream_parm& parm, Value value)
{
    parm.egress = *value;
    return false;
}

bool SetRedundancy(stream_parm& parm, Value value)
{
    parm.redundancy = *value;
    parm.redundancyOn = *value != 0;
    parm.redundancyWords[2] = parm.redundancyWords[3] = 101;
    return true;
}

bool SetRtcpXr(stream_parm& parm, Value value)
{
    constexpr int32_t kOn[] = {8, 8, 8, 1, 1, 1, 1};
    parm.rtcpXr[0] = *value;
    // Switching off leaves the seven detail words as they are; switching on overwrites them with
    // kOn.
    if (*value)
        std::copy(std::begin(kOn), std::end(kOn), parm.rtcpXr + 1);
    return true;
}

template <int Direction>
bool SetSrtp(stream_parm& parm, Value value)
{
    EptSrtp& srtp = parm.srtp[Direction];
    srtp.enable = *value;
    // The key follows the enable word and is copied at its full field size, so an enabling caller
    // must supply that many bytes, and a disabling one just the first word.
    if (srtp.enable)
        memcpy(srtp.key, value + 1, sizeof(srtp.key));
    return true;
}

template <int32_t stream_parm::*Word>
bool SetWord(stream_parm& parm, Value value)
{
    parm.*Word = *value;
    return true;
}

// Copies a block over neighbouring fields, so it depends on the layout of stream_parm.
// ELEMENT_VOICE takes the first 100 bytes, or 25 words; ELEMENT_RTP takes 3420 bytes from
// rtcpInterval on, the word that ELEMENT_RTCP sets alone.
template <size_t Offset, size_t Size>
bool SetBytes(stream_parm& parm, Value value)
{
    static_assert(Offset + Size <= sizeof(stream_parm));
    memcpy(reinterpret_cast<char*>(&parm) + Offset, value, Size);
    return true;
}

bool Refuse(stream_parm&, Value) { return false; }

struct Element {
    StreamElement id;
    bool (*set)(stream_parm&, Value);
    const char* refusal;
    int query;                                  // number of the driver's stream query, 0 when it has none
    const char* queryError;
};
// A setter that can return false needs a refusal text, because SetElement passes it to the log
// without a test; null is for setters that return true in every case.
constexpr Element kElements[] = {
    {ELEMENT_CODEC,        SetCodec,                           "invalid codec param.\n", 30, "query codec fail\n"},
    {ELEMENT_PACKET_TIME,  SetWord<&stream_parm::packetTime>,  nullptr, 31, "get ptime fail\n"},
    {ELEMENT_VAD,          SetVad,                             nullptr, 32, "get vad fail\n"},
    {ELEMENT_PLC,          Refuse,                             "invalid plcMode param.\n", 33, "get plc fail\n"},
    {ELEMENT_CNG,          SetCng,                             "invalid cngMode param.\n", 0, nullptr},
    {ELEMENT_JITTER,       SetJitter,                          nullptr, 47, "get jib fail\n"},
    {ELEMENT_AGC,          SetAgc,                             nullptr, 35, "get agc fail\n"},
    {ELEMENT_AJC,          Refuse,                             "invalid ajc_evt_enable param.\n", 36, "get ajc fail\n"},
    {ELEMENT_EGRESS,       SetEgress,
     "invalid egress param.\n", 0, " do not get EGRESSVOICE mode=%d\n"},
    {ELEMENT_VOICE,        SetBytes<0, 100>,                   nullptr, 0, nullptr},
    {ELEMENT_TONE_RELAY,   SetWord<&stream_parm::toneRelay>,   nullptr, 0, nullptr},
    {ELEMENT_RTP,          SetBytes<offsetof(stream_parm, rtcpInterval), 3420>, nullptr, 0, nullptr},
    {ELEMENT_REDUNDANCY,   SetRedundancy,                      nullptr, 0, "invalid mode=%d\n"},
    {ELEMENT_RTCP,         SetWord<&stream_parm::rtcpInterval>, nullptr, 0, "invalid mode=%d\n"},
    {ELEMENT_RTCP_XR,      SetRtcpXr,                          nullptr, 0, "invalid mode=%d\n"},
    {ELEMENT_SRTP_SEND,    SetSrtp<0>,                         nullptr, 0, "invalid mode=%d\n"},
    {ELEMENT_SRTP_RECEIVE, SetSrtp<1>,                         nullptr, 0, "invalid mode=%d\n"},
    {ELEMENT_NETWORK,      Refuse,
     " do not set NETWORK mode=%d\n", 0, " do not get NETWORK mode=%d\n"},
};

const Element* FindElement(int element)
{
    if (const Element* found = FindRow(kElements, element))
        return found;
    EngineLog(LOG_ICCU, 3, "invalid mode=%d\n", element);
    return nullptr;
}
}

int SetElement(stream_parm& parm, int element, const int32_t* value)
{
    const Element* found = FindElement(element);
    if (!found)
        return -1;
    if (found->set(parm, value))
        return 0;
    EngineLog(LOG_ICCU, 3, found->refusal, element);
    return -1;
}

int QueryElement(const CEndpoint& endpoint, int stream, int element, int32_t* value)
{
    const Element* found = FindElement(element);
    if (!found)
        return -1;
    if (element == ELEMENT_TONE_RELAY || element == ELEMENT_RTP)
        return 0;                               // nothing to read
    // A row with query number 0 skips the request and ends in -1. ELEMENT_CNG does so without a
    // log line, since it has no text either.
    if (found->query && endpoint.Request(EPT_QUERY_STREAM, stream, found->query, value))
        return 0;
    if (found->queryError)
        EngineLog(LOG_ICCU, 4, found->queryError, element);
    return -1;
}

stream_parm DefaultStreamParm()
{
    // Zeroing sets codec 0, which is PCMU, so the record passes CheckedStreamParm as it stands.
    stream_parm parm{};
    parm.packetTime = 20;
    parm.jitter[0] = 1;
    parm.agc[0] = 1;
    parm.toneRelay = 3;
    parm.cnxMode = 3;
    parm.rtcpInterval = 5000;
    parm.direction[0].dtmfMode = parm.direction[1].dtmfMode = 1;
    parm.redundancyWords[0] = parm.redundancyWords[1] = 1;
    return parm;
}

std::optional<stream_parm> CheckedStreamParm(stream_parm parm)
{
    const bool isValid = parm.codec >= 0 && parm.codec <= 75 && parm.toneRelay >= 0 && parm.toneRelay <= 7 &&
                         parm.cnxMode >= 0 && parm.cnxMode <= 3;
    if (!isValid)
        return std::nullopt;
    // With either G723 id a nonzero VAD mode becomes 1: mode 2 with codec 9 is returned as 1, but
    // with codec 0 it stays 2.
    const bool isG723 = parm.codec == 9 || parm.codec == 10;
    if (isG723 && parm.vadMode)
        parm.vadMode = 1;
    return parm;
}
