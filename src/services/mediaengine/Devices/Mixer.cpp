#include "Mixer.h"
#include <fcntl.h>
#include <cerrno>
#include "AudioModes.h"
#include "Streams/DriverAccess.h"
#include "kdev.h"

namespace {
constexpr int kConnectFlags = 4112;
constexpr int kModeNone = 7;

enum { PAIR_HANDSFREE, PAIR_HANDSET, PAIR_HEADSET, PAIR_BLUETOOTH };
constexpr const char* kEndpointPorts[] = {"ept.bind0", "ept.bind1", "ept.bind1", "ept.bind_nb0"};

struct Paths {
    int both[2];                                // port pairs connected both ways, -1 for none
    int toHandsfree;                            // port pair whose voice is also heard hands-free, -1 for none
};
constexpr Paths kPaths[] = {                    // by mixer mode
    {{PAIR_HANDSFREE, -1},         -1},
    {{PAIR_HANDSET, -1},           -1},
    {{PAIR_HEADSET, -1},           -1},
    {{PAIR_BLUETOOTH, -1},         -1},
    {{PAIR_HANDSET, -1},           PAIR_HANDSET},
    {{PAIR_HEADSET, -1},           PAIR_HEADSET},
    {{PAIR_HEADSET, PAIR_HANDSET}, -1},
    {{-1, -1},                     -1},
};
}

CMixer::CMixer(const CBoardInfo& board) : m_device(g_kdev.open("/dev/amxr", O_RDWR)), m_mode(kModeNone)
{
    EngineLog(LOG_IMIX, 6, "mixer init\n");
    Require(m_device >= 0, "mixer.c");
    for (const AudioMode& mode : kAudioModes)
        if (mode.board >= 0)
            m_ports[mode.board] = {PortId(kEndpointPorts[mode.board]), PortId(board.Record(mode.ipp).port)};
    DisconnectLeftovers();
}

CMixer::~CMixer()
{
    EngineLog(LOG_IMIX, 6, "mixer exited\n");
    DisconnectAll();
    g_kdev.close(m_device);
}

int CMixer::SetMode(int ippMode)
{
    EngineLog(LOG_IMIX, 6, "mixer set ipp mode %d\n", ippMode);
    const AudioMode* mode = FindMode(&AudioMode::ipp, ippMode);
    if (!mode) {
        EngineLog(LOG_IMIX, 3, "Unkwon IPP_MODE %d \n", ippMode);
        return -EINVAL;
    }
    std::lock_guard<std::mutex> guard(m_mutex);
    if (mode->mixer == m_mode)
        return 0;
    DisconnectAll();
    const Paths& paths = kPaths[mode->mixer];
    for (int pair : paths.both)
        if (pair >= 0)
            ConnectBothWays(m_ports[pair]);
    if (paths.toHandsfree >= 0)
        Connect(m_ports[paths.toHandsfree].endpoint, m_ports[PAIR_HANDSFREE].audio);
    m_mode = mode->mixer;
    return 0;
}

int CMixer::GetMode()
{
    std::lock_guard<std::mutex> guard(m_mutex);
    return m_mode;
}

int CMixer::GetIppMode() { return FindMode(&AudioMode::mixer, GetMode())->ipp; }

int32_t CMixer::PortId(const char* name) const
{
    int32_t id = 0;
    Require(FindByName(m_device, AMXR_PORT_ID, name, id), "mixer.c");
    return id;
}

bool CMixer::Request(unsigned long request, const Link& link) const
{
    return request == AMXR_CONNECT ? RequestWords(m_device, request, link.source, link.destination, kConnectFlags) >= 0
                                   : RequestWords(m_device, request, link.source, link.destination) >= 0;
}

void CMixer::Connect(int32_t source, int32_t destination)
{
    Require(Request(AMXR_CONNECT, {source, destination}), "mixer.c");
    m_links.push_back({source, destination});
}

void CMixer::ConnectBothWays(const PortPair& pair)
{
    Connect(pair.endpoint, pair.audio);
    Connect(pair.audio, pair.endpoint);
}

void CMixer::DisconnectAll()
{
    for (const Link& link : m_links)
        Require(Request(AMXR_DISCONNECT, link), "mixer.c");
    m_links.clear();
}

// An engine that ended without warning leaves its links in the driver.
void CMixer::DisconnectLeftovers() const
{
    for (const PortPair& pair : m_ports) {
        if (!Request(AMXR_DISCONNECT, {pair.endpoint, pair.audio}))
            EngineLog(LOG_IMIX, 4, "Disconnect portid ept 0x%x audio 0x%x err 0x%x\n", pair.endpoint, pair.audio,
                      errno);
        if (!Request(AMXR_DISCONNECT, {pair.audio, pair.endpoint}))
            EngineLog(LOG_IMIX, 4, "Disconnect portid audio 0x%x ept 0x%x err 0x%x\n", pair.audio, pair.endpoint,
                      errno);
    }
    Request(AMXR_DISCONNECT, {m_ports[PAIR_HANDSET].endpoint, m_ports[PAIR_HANDSFREE].audio});
    Request(AMXR_DISCONNECT, {m_ports[PAIR_HEADSET].endpoint, m_ports[PAIR_HANDSFREE].audio});
}
