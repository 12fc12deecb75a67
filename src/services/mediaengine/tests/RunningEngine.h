// For tests: an engine that runs, and the far end of its calls.
#pragma once
#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>
#include <algorithm>
#include <cstring>
#include <fstream>
#include <optional>
#include <string>
#include <thread>
#include <vector>
#include "EngineLog.h"
#include "Files.h"
#include "Peer.h"
#include "VoiceServer.h"
#include "etlBase.h"
#include "messages.h"

constexpr uint8_t kLoud[] = {0x00, 0x80};       // G.711 mu-law: the lowest and the highest sample
constexpr uint8_t kSilence = 0xff;

struct HeardPacket {
    int payload, sequence;
    uint32_t ssrc;
    std::string sound, sender;                  // the engine's address
    // Mu-law stores its bits inverted, so a small value below the sign bit means a large
    // amplitude. Both bytes of kLoud give 0 here and count as loud; kSilence gives 0x7f. One loud
    // sample is enough.
    bool IsLoud() const { return std::any_of(sound.begin(), sound.end(), [](char c) { return (c & 0x7f) < 0x40; }); }
};

// The other party of a call.
class FarEnd {
public:
    explicit FarEnd(int localPort) : m_localPort(localPort), m_socket(socket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0))
    {
        // Port 0 lets the system choose a free port, which getsockname then reads back for Call().
        sockaddr_in address = Loopback(0);
        socklen_t size = sizeof(address);
        bind(m_socket, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(m_socket, reinterpret_cast<sockaddr*>(&address), &size);
        m_port = ntohs(address.sin_port);
    }
    ~FarEnd() { close(m_socket); }
    // A copy would close the same socket a second time.
    FarEnd(const FarEnd&) = delete;

    // Describes the call from the engine's side: its local port is where Speak sends to, and its
    // remote port is this socket.
    VOICE_PARAM Call() const
    {
        VOICE_PARAM call{};
        strcpy(call.localIP, "127.0.0.1");
        strcpy(call.audioRemoteIP, "127.0.0.1");
        strcpy(call.audioEncCodec, "PCMU");
        strcpy(call.audioDecCodec, "PCMU");
        call.audioLocalPort = m_localPort;
        call.audioRemotePort = m_port;
        call.audioRate = 20;
        return call;
    }

    // Returns nothing when the time is up, and also for a datagram shorter than the 12 bytes of an
    // RTP header; a failed recvfrom with -1 falls under the same check.
    std::optional<HeardPacket> Receive(int milliseconds = 5000) const
    {
        pollfd waiting{m_socket, POLLIN, 0};
        if (poll(&waiting, 1, milliseconds) != 1)
            return std::nullopt;
        uint8_t data[1500];
        sockaddr_in sender{};
        socklen_t length = sizeof(sender);
        const ssize_t size = recvfrom(m_socket, data, sizeof(data), 0, reinterpret_cast<sockaddr*>(&sender), &length);
        if (size < 12)
            return std::nullopt;
        // The mask removes the marker bit from the payload type. The casts keep the top byte of
        // the identifier from being shifted into a sign bit.
        return HeardPacket{data[1] & 0x7f, data[2] << 8 | data[3],
                         uint32_t(data[8]) << 24 | uint32_t(data[9]) << 16 | uint32_t(data[10]) << 8 | data[11],
                         std::string(data + 12, data + size), inet_ntoa(sender.sin_addr)};
    }

    void Drain() const
    {
        // With a wait of 0 this takes just the packets that have already arrived.
        while (Receive(0)) {
        }
    }

    // Sends one packet of noise or of silence.
    void Speak(bool loud = true, int payload = 0)
    {
        // The values in braces are evaluated from left to right, so the increment happens before
        // the low byte is taken; the first packet has number 1. Bytes not listed are zero.
        uint8_t data[172] = {0x80, static_cast<uint8_t>(payload), static_cast<uint8_t>(++m_sequence >> 8),
                             static_cast<uint8_t>(m_sequence)};
        for (int i = 12; i < 172; ++i)
            data[i] = loud ? kLoud[i / 4 % 2] : kSilence;
        // A packet holds 172 - 12 = 160 samples, so the timestamp advances by 160 with each
        // number.
        const uint32_t time = htonl(m_sequence * 160);
        memcpy(data + 4, &time, 4);
        const sockaddr_in engine = Loopback(m_localPort);
        sendto(m_socket, data, sizeof(data), 0, reinterpret_cast<const sockaddr*>(&engine), sizeof(engine));
    }

    // Skips packets of the other kind until one fits. Packets that arrived earlier count as well,
    // so call Drain first if only new sound matters.
    bool Hears(bool loud)
    {
        return Eventually([&] {
            const auto packet = Receive();
            return packet && packet->IsLoud() == loud;
        }, 5);
    }

private:
    static sockaddr_in Loopback(int port)
    {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(port);
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        return address;
    }

    int m_localPort;
    int m_socket;
    int m_port = 0;
    uint16_t m_sequence = 0;
};

// The whole engine on a thread of this process. Each message is handled when Tell returns.
class RunningEngine {
public:
    RunningEngine()
    {
        // Makes the engine's pauses take no time. It is set before the thread starts, so the
        // engine sees it from the beginning.
        g_etlSleep = [](int) {};
        // Removed before the log is opened, so that Log() shows messages of this engine alone.
        unlink("/tmp/engine.log");
        EngineLogInit("ipp ", SINK_FILE, 0, "/tmp/engine.log");
        EngineLogSetLevel(LOG_ANY, 7);
        m_thread = std::thread([] {
            VoiceConfig config;
            config.hardware = ReadHardwareVersion();
            config.files = FilesOfModel(config.hardware.version);
            // Without a profile the engine still runs, but with APPLY_NO_PROFILE as its mask.
            config.applyMask = vpm_load_profile(config) ? APPLY_ALL : APPLY_NO_PROFILE;
            CVoiceServer(config).Run();
        });
        // The thread can receive messages only once it is known by name. Waiting here gives Tell
        // and the destructor a valid id.
        Eventually([this] { return (m_id = msgGetThreadByName("vaServer")) != 0; });
    }
    ~RunningEngine()
    {
        // The quit message has to come first, since join waits until Run returns.
        msgPostMsgToThread(m_id, TM_QUIT, 0, 0);
        m_thread.join();
    }

    void Tell(uint32_t id, uintptr_t wParam = 0, intptr_t lParam = 0, const std::string& data = "") const
    {
        // Waits for the engine to handle the message, for at most 10000 ms, so a test can check
        // the effects right away.
        msgSendMsgToThreadTimeoutEx(m_id, id, wParam, lParam, data.size(), data.data(), 10000);
    }
    void Tell(uint32_t id, int callId, const VOICE_PARAM& call) const
    {
        // The structure travels as its plain bytes, with the call's id in wParam.
        Tell(id, callId, 1, std::string(reinterpret_cast<const char*>(&call), sizeof(call)));
    }
    static std::string Log() { return ReadText("/tmp/engine.log"); }

private:
    std::thread m_thread;
    unsigned m_id = 0;
};
