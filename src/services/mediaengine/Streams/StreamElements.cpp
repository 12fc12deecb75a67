#include "StreamElements.h"
#include <algorithm>
#include <cstddef>
#include <cstring>
#include <iterator>
#include "FindRow.h"

namespace {
using Value = const int32_t*;

bool setCodec(stream_parm& parm, Value value)
{
    if (*value < 0 || *value > 76)
        return false;
    parm.codec = *value;
    return true;
}

bool setVad(stream_parm& parm, Value value)
{
    parm.vadMode = value[0];
    parm.vadLevel = value[1];
    return true;
}

bool setCng(stream_parm& parm, Value value)
{
    if (*value < 0 || *value > 3)
        return false;
    parm.cng = *value;
    return true;
}

bool setJitter(stream_parm& parm, Value value)
{
    parm.jitter[0] = value[0];
    if (value[0] != 1)
        std::copy(value + 1, value + 4, parm.jitter + 1);
    return true;
}

bool setAgc(stream_parm& parm, Value value)
{
    parm.agc[0] = value[0];
    if (value[0] == 0)
        std::copy(value + 1, value + std::size(parm.agc), parm.agc + 1);
    return true;
}

// The driver takes the word, but nothing may rely on it.
bool setEgress(stream_parm& parm, Value value)
{
    parm.egress = *value;
    return false;
}

bool setRedundancy(stream_parm& parm, Value value)
{
    parm.redundancy = *value;
    parm.redundancyOn = *value != 0;
    parm.redundancyWords[2] = parm.redundancyWords[3] = 101;
    return true;
}

bool setRtcpXr(stream_parm& parm, Value value)
{
    constexpr int32_t kOn[] = {8, 8, 8, 1, 1, 1, 1};
    parm.rtcpXr[0] = *value;
    if (*value)
        std::copy(std::begin(kOn), std::end(kOn), parm.rtcpXr + 1);
    return true;
}

template <int Direction>
bool setSrtp(stream_parm& parm, Value value)
{
    EptSrtp& srtp = parm.srtp[Direction];
    srtp.enable = *value;
    if (srtp.enable)
        memcpy(srtp.key, value + 1, sizeof(srtp.key));
    return true;
}

template <int32_t stream_parm::*Word>
bool setWord(stream_parm& parm, Value value)
{
    parm.*Word = *value;
    return true;
}

template <size_t Offset, size_t Size>
bool setBytes(stream_parm& parm, Value value)
{
    static_assert(Offset + Size <= sizeof(stream_parm));
    memcpy(reinterpret_cast<char*>(&parm) + Offset, value, Size);
    return true;
}

bool refuse(stream_parm&, Value) { return false; }

struct Element {
    StreamElement id;
    bool (*set)(stream_parm&, Value);
    const char* refusal;
    int query;                  // number of the driver's stream query, 0 when it has none
    const char* queryError;
};
constexpr Element kElements[] = {
    {ELEMENT_CODEC,        setCodec,                           "invalid codec param.\n", 30, "query codec fail\n"},
    {ELEMENT_PACKET_TIME,  setWord<&stream_parm::packetTime>,  nullptr, 31, "get ptime fail\n"},
    {ELEMENT_VAD,          setVad,                             nullptr, 32, "get vad fail\n"},
    {ELEMENT_PLC,          refuse,                             "invalid plcMode param.\n", 33, "get plc fail\n"},
    {ELEMENT_CNG,          setCng,                             "invalid cngMode param.\n", 0, nullptr},
    {ELEMENT_JITTER,       setJitter,                          nullptr, 47, "get jib fail\n"},
    {ELEMENT_AGC,          setAgc,                             nullptr, 35, "get agc fail\n"},
    {ELEMENT_AJC,          refuse,                             "invalid ajc_evt_enable param.\n", 36, "get ajc fail\n"},
    {ELEMENT_EGRESS,       setEgress,
     "invalid egress param.\n", 0, " do not get EGRESSVOICE mode=%d\n"},
    {ELEMENT_VOICE,        setBytes<0, 100>,                   nullptr, 0, nullptr},
    {ELEMENT_TONE_RELAY,   setWord<&stream_parm::toneRelay>,   nullptr, 0, nullptr},
    {ELEMENT_RTP,          setBytes<offsetof(stream_parm, rtcpInterval), 3420>, nullptr, 0, nullptr},
    {ELEMENT_REDUNDANCY,   setRedundancy,                      nullptr, 0, "invalid mode=%d\n"},
    {ELEMENT_RTCP,         setWord<&stream_parm::rtcpInterval>, nullptr, 0, "invalid mode=%d\n"},
    {ELEMENT_RTCP_XR,      setRtcpXr,                          nullptr, 0, "invalid mode=%d\n"},
    {ELEMENT_SRTP_SEND,    setSrtp<0>,                         nullptr, 0, "invalid mode=%d\n"},
    {ELEMENT_SRTP_RECEIVE, setSrtp<1>,                         nullptr, 0, "invalid mode=%d\n"},
    {ELEMENT_NETWORK,      refuse,
     " do not set NETWORK mode=%d\n", 0, " do not get NETWORK mode=%d\n"},
};

const Element* findElement(int element)
{
    if (const Element* found = FindRow(kElements, element))
        return found;
    engineLog(LOG_ICCU, 3, "invalid mode=%d\n", element);
    return nullptr;
}
}

int setElement(stream_parm& parm, int element, const int32_t* value)
{
    const Element* found = findElement(element);
    if (!found)
        return -1;
    if (found->set(parm, value))
        return 0;
    engineLog(LOG_ICCU, 3, found->refusal, element);
    return -1;
}

int getElement(const CEndpoint& endpoint, int stream, int element, int32_t* value)
{
    const Element* found = findElement(element);
    if (!found)
        return -1;
    if (element == ELEMENT_TONE_RELAY || element == ELEMENT_RTP)
        return 0;    // nothing to read
    if (found->query && endpoint.Request(EPT_QUERY_STREAM, stream, found->query, value))
        return 0;
    if (found->queryError)
        engineLog(LOG_ICCU, 4, found->queryError, element);
    return -1;
}

stream_parm defaultStreamParm()
{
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

std::optional<stream_parm> checkedStreamParm(stream_parm parm)
{
    const bool isValid = parm.codec >= 0 && parm.codec <= 75 && parm.toneRelay >= 0 && parm.toneRelay <= 7 &&
                         parm.cnxMode >= 0 && parm.cnxMode <= 3;
    if (!isValid)
        return std::nullopt;
    const bool isG723 = parm.codec == 9 || parm.codec == 10;
    if (isG723 && parm.vadMode)
        parm.vadMode = 1;
    return parm;
}
