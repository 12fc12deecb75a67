#include "TalkParam.h"
#include <arpa/inet.h>
#include <netinet/in.h>
#include <cstring>
#include <tuple>
#include "EngineLog.h"
#include "messageData.h"

namespace {

bool FillSocket(uint8_t (&out)[28], int family, const std::string& ip, int port)
{
    sockaddr_in6 ipv6{};
    sockaddr_in ipv4{};
    ipv6.sin6_family = AF_INET6;
    ipv4.sin_family = AF_INET;
    ipv6.sin6_port = ipv4.sin_port = htons(port);
    if (family == AF_INET6) {
        memcpy(out, &ipv6, sizeof(ipv6));
        return inet_pton(AF_INET6, ip.c_str(), out + offsetof(sockaddr_in6, sin6_addr)) == 1;
    }
    memcpy(out, &ipv4, sizeof(ipv4));
    return inet_pton(AF_INET, ip.c_str(), out + offsetof(sockaddr_in, sin_addr)) == 1;
}

// Family and port lie at the same place for both families.
int PortOf(const uint8_t (&socket)[28])
{
    return socket[offsetof(sockaddr_in, sin_port)] << 8 | socket[offsetof(sockaddr_in, sin_port) + 1];
}

std::string IpOf(const EptAddress& address, const uint8_t (&socket)[28])
{
    char text[INET6_ADDRSTRLEN] = "";
    const size_t offset =
        address.family == AF_INET6 ? offsetof(sockaddr_in6, sin6_addr) : offsetof(sockaddr_in, sin_addr);
    inet_ntop(address.family, socket + offset, text, sizeof(text));
    return text;
}

int DirectionOf(int audioDirection)
{
    switch (audioDirection) {
        case 1: return TALK_SEND;
        case 2: return TALK_RECEIVE;
        case 3: return 0;
        default: return TALK_SEND | TALK_RECEIVE;
    }
}

const char* OrNull(const std::string& text) { return text.empty() ? "NULL" : text.c_str(); }
const char* SetOrNull(const std::string& secret) { return secret.empty() ? "NULL" : "set"; }
}

bool operator==(const EptAddress& a, const EptAddress& b) { return memcmp(&a, &b, sizeof(a)) == 0; }

bool operator==(const TalkParam& a, const TalkParam& b)
{
    const auto values = [](const TalkParam& p) {
        return std::tie(p.direction, p.rtp, p.rtcp, p.rtcpOn, p.encoder, p.decoder, p.encoderPayload, p.decoderPayload,
                        p.encoderSrtp, p.decoderSrtp, p.dtmfPayload, p.packetTime);
    };
    return values(a) == values(b);
}

bool FillAddress(EptAddress& address, const std::string& localIP, int localPort, const std::string& remoteIP,
                 int remotePort)
{
    const bool ipv6 = localIP.find(':') != std::string::npos;
    address = {};
    address.family = ipv6 ? AF_INET6 : AF_INET;
    address.length = ipv6 ? sizeof(sockaddr_in6) : sizeof(sockaddr_in);
    return FillSocket(address.source, address.family, localIP, localPort) &&
           FillSocket(address.destination, address.family, remoteIP, remotePort);
}

std::optional<TalkParam> TalkParamOf(const VOICE_PARAM& record)
{
    TalkParam param;
    const std::string localIP = textOf(record.localIP);
    const std::string remoteIP = textOf(record.audioRemoteIP);
    if (!FillAddress(param.rtp, localIP, record.audioLocalPort & 0xffff, remoteIP, record.audioRemotePort & 0xffff) ||
        !FillAddress(param.rtcp, localIP, record.audioLocalRtcpPort & 0xffff, remoteIP,
                     record.audioRemoteRtcpPort & 0xffff))
        return std::nullopt;
    param.rtcpOn = param.rtp.family == AF_INET && record.audioRemoteRtcpPort != 0;
    param.direction = DirectionOf(record.audioDirection);
    param.encoder = textOf(record.audioEncCodec);
    param.decoder = textOf(record.audioDecCodec);
    param.encoderPayload = record.audioEncPayload;
    param.decoderPayload = record.audioDecPayload;
    param.encoderSrtp = textOf(record.audioSrtpEnc);
    param.decoderSrtp = textOf(record.audioSrtpDec);
    param.dtmfPayload = record.dtmfPayload;
    param.packetTime = record.audioRate;
    return param;
}

bool HasSameSource(const EptAddress& a, const EptAddress& b)
{
    return a.family == b.family && memcmp(a.source, b.source, sizeof(a.source)) == 0;
}

int LocalPort(const EptAddress& address) { return PortOf(address.source); }

void LogTalkParam(const TalkParam& param)
{
    const auto print = [](const char* name, const std::string& value) {
        EngineLog(LOG_IIPP, 5, "Chan %s:%s\n", name, value.c_str());
    };
    const auto rtcp = [&](const uint8_t (&socket)[28]) {
        return std::to_string(PortOf(socket)) + ",en=" + std::to_string(param.rtcpOn);
    };
    EngineLog(LOG_IIPP, 5, "\n");
    EngineLog(LOG_IIPP, 5, "Chan flag    :0x%08x\n", LocalPort(param.rtcp) ? 3 : 1);
    print("AF      ", param.rtp.family == AF_INET6 ? "IPv6" : "IPv4");
    print("lo-IP   ", IpOf(param.rtp, param.rtp.source));
    print("lo-RTP  ", std::to_string(PortOf(param.rtp.source)));
    print("lo-RTCP ", rtcp(param.rtcp.source));
    print("re-IP   ", IpOf(param.rtp, param.rtp.destination));
    print("re-RTP  ", std::to_string(PortOf(param.rtp.destination)));
    print("re-RTCP ", rtcp(param.rtcp.destination));
    print("enc-name   ", OrNull(param.encoder));
    print("enc-payload", std::to_string(param.encoderPayload));
    print("dec-name   ", OrNull(param.decoder));
    print("dec-payload", std::to_string(param.decoderPayload));
    print("enc-SRTP   ", SetOrNull(param.encoderSrtp));
    print("dec-SRTP   ", SetOrNull(param.decoderSrtp));
    print("DTMF     ", std::to_string(param.dtmfPayload));
    EngineLog(LOG_IIPP, 5, "\n");
}
