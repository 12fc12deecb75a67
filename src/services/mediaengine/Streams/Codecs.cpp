/*
 * Holds the codec tables and answers lookups by name or payload type. A stream's row is found
 * first, then PayloadOf and PacketTimeOf turn the requested values into ones that the row permits.
 * Both tables are searched from the top, so where rows share a payload type the first one wins.
 * Results point into the constant tables and stay valid while the program runs.
 */
#include "Codecs.h"
#include <strings.h>
#include <algorithm>
#include <iterator>
#include "EngineLog.h"

namespace {
// Row order matters: payload 9 finds G722 with id 41, and payload 4 finds G723 with id 9. The
// other rows with those types are reached by name.
constexpr Codec kStaticCodecs[] = {
    {"PCMU",       0,   0, 20, 30, 3, NARROWBAND},
    {"PCMA",       1,   8, 20, 30, 3, NARROWBAND},
    {"G722",      41,   9, 20, 30, 6, WIDEBAND},
    {"G722_56",   42,   9, 20, 30, 6, WIDEBAND},
    {"G722_48",   43,   9, 20, 30, 6, WIDEBAND},
    {"G723",       9,   4, 30, 60, 4, NARROWBAND},
    {"G723_53",    9,   4, 30, 60, 4, NARROWBAND},
    {"G723_63",   10,   4, 30, 60, 4, NARROWBAND},
    {"G729",       6,  18, 20, 80, 4, NARROWBAND},
};
constexpr Codec kDynamicCodecs[] = {
    {"G726-16",    2, 103, 20, 30, 6, NARROWBAND},
    {"G726-24",    3, 104, 20, 30, 6, NARROWBAND},
    {"G726-32",    4, 102, 20, 30, 6, NARROWBAND},
    {"G726-40",    5, 105, 20, 30, 6, NARROWBAND},
    {"iLBC",      34, 106, 20, 30, 4, NARROWBAND},
    {"iLBC_15_2", 34, 106, 20, 30, 4, NARROWBAND},
    {"iLBC_13_3", 35, 106, 30, 30, 4, NARROWBAND},
    {"AMR-WB",    55,  97, 20, 20, 12, WIDEBAND},
    {"AMR",       22,  97, 20, 20, 12, NARROWBAND},
    {"GSM",       22,  97, 20, 20, 12, NARROWBAND},
    {"L16PCM",    46, 111, 10, 20, 3, WIDEBAND},
    {"L8",        13, 112, 10, 20, 3, WIDEBAND},
};

template <class Table, class Match> const Codec* FindCodec(const Table& table, Match match)
{
    const auto found = std::find_if(std::begin(table), std::end(table), match);
    return found == std::end(table) ? nullptr : found;
}
}

const Codec* FindCodec(const std::string& name, int payload)
{
    const auto named = [&](const Codec& codec) { return strcasecmp(codec.name, name.c_str()) == 0; };
    if (const Codec* codec = FindCodec(kStaticCodecs, named))
        return codec;
    if (const Codec* codec = FindCodec(kDynamicCodecs, named))
        return codec;
    // The name counts first: "pcma" with payload 0 is PCMA. The payload decides for an unknown
    // name, as 18 does for G729.
    if (const Codec* codec = FindStaticCodec(payload))
        return codec;
    EngineLog(LOG_IIPP, 4, "UNKNOW CODEC %s\n", name.c_str());
    return nullptr;
}

const Codec* FindStaticCodec(int payload)
{
    return FindCodec(kStaticCodecs, [=](const Codec& codec) { return codec.payload == payload; });
}

int CodecIdOfPayload(int payload)
{
    const Codec* codec = FindStaticCodec(payload);
    if (!codec)
        codec = FindCodec(kDynamicCodecs, [=](const Codec& dynamic) { return dynamic.payload == payload; });
    return codec ? codec->id : kNoCodec;
}

int PayloadOf(const Codec& codec, int payload)
{
    // A fixed type overrides the request, so PCMA asked for with 0 still yields 8.
    if (codec.payload <= 95) {
        if (payload != codec.payload)
            EngineLog(LOG_IIPP, 4, "codec %s ERROR static payload %d use defualt %d\n", codec.name, payload,
                      codec.payload);
        return codec.payload;
    }
    if (payload >= 0 && payload < 128)
        return payload;
    EngineLog(LOG_IIPP, 4, "codec %s ERROR unknow payload %d\n", codec.name, payload);
    return -1;
}

int PacketTimeOf(const Codec& codec, int packetTime)
{
    // G723 asked for 20 ms gets 30, and PCMU asked for 40 ms gets its minimum of 20.
    if (packetTime >= codec.minPacketTime && packetTime <= codec.maxPacketTime)
        return packetTime;
    EngineLog(LOG_IIPP, 4, "invalid ptime=%d. Use default ptime=%d\n", packetTime, codec.minPacketTime);
    return codec.minPacketTime;
}
