// Connects the ports of the DSP endpoint with the audio ports of the current mode.
#pragma once
#include <array>
#include <mutex>
#include <vector>
#include "BoardInfo.h"

class CMixer {
public:
    explicit CMixer(const CBoardInfo& board);
    ~CMixer();
    CMixer(const CMixer&) = delete;

    int SetMode(int ippMode);                   // 0, or -EINVAL for an unknown mode

    // ---- Not called in this phone

    int GetMode();                              // the mixer's own number
    int GetIppMode();

private:
    struct PortPair { int32_t endpoint, audio; };
    struct Link { int32_t source, destination; };

    int32_t PortId(const char* name) const;
    bool Request(unsigned long request, const Link& link) const;
    void Connect(int32_t source, int32_t destination);
    void ConnectBothWays(const PortPair& pair);
    void DisconnectAll();
    void DisconnectLeftovers() const;

    std::mutex m_mutex;
    int m_device;
    int m_mode;
    std::array<PortPair, 4> m_ports{};
    std::vector<Link> m_links;                  // live ones
};
