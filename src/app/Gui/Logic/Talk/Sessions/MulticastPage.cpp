/*
 * Sends and receives multicast pages as call sessions, where the call ID is 0 for the page sent
 * and the slot number of the listen address for a page received. The paging library reports pages
 * on its own thread; OnPage posts them to phoneui's thread, where OnListenMsg opens or closes the
 * session. Talk serves both directions: it holds the other sessions, fills in the stream
 * parameters, then starts the library's stream and the talk routine. A page that cannot be heard
 * yet stays in m_waiting until the timer that RestartWaitPage starts tries it again.
 */
#include "MulticastPage.h"
#include <cstdlib>
#include <utility>
#include <netinet/in.h>
#include <sys/socket.h>
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DeviceLib.h"
#include "DsskeyBindManager.h"
#include "FindRow.h"
#include "Routines/FinishedRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "awaymode.h"
#include "configParser.h"
#include "etlSocket.h"
#include "messageData.h"
#include "trace.h"

CMulticastPage* CMulticastPage::GetInstance() { return &CTalklogicManager::GetInstance()->Paging(); }
CMulticastPage::~CMulticastPage() { Uninit(); }

// Tells phoneui's thread that a page begins or ends. Called on the paging library's thread.
template <int Begins>
static void OnPage(PAGING_PARAM_T* page)
{
    msgPostMsgToThreadEx(msgGetThreadByName("app_phoneui"), PHONE_MSG_LISTEN_MULTICAST, Begins, 0, sizeof(*page), page);
}

void CMulticastPage::InitInfo()
{
    m_nextPort = m_minPort = configParser_GetConfigInt("MinRTPPort");
    m_maxPort = configParser_GetConfigInt("MaxRTPPort");
    m_dtmfPayload = configParser_GetConfigInt("DTMFPayload");
    // m_messages stays empty after a failure, which tells Uninit that there is nothing to undo.
    if (paging_init() != 0) {
        app_log(MODULE_TALK, 3, "[TALK] Paging cannot start\n");
        return;
    }
    m_messages.reset(new CMessageHandlers{
        {PHONE_MSG_LISTEN_MULTICAST, PHONE_MSG_LISTEN_MULTICAST, ToMember<&CMulticastPage::OnListenMsg>},
        {BROAD_MSG_CONFIG_CHANGE,    BROAD_MSG_CONFIG_CHANGE,    ToMember<&CMulticastPage::OnConfigChange>},
        {MSG_NETWORK_WAIT,           MSG_NETWORK_CHANGED,        ToMember<&CMulticastPage::OnNetworkEvent>},
    });
    paging_set_debug_level(configParser_GetConfigInt("TraceLevel"));
    paging_set_event_callback(1, OnPage<1>);
    paging_set_event_callback(2, OnPage<0>);
    // Without a network this does nothing yet, and OnNetworkEvent leads to it again.
    InitListenInfo();
}

void CMulticastPage::Uninit()
{
    // A second call, such as the destructor's after an explicit one, ends here.
    if (!m_messages)
        return;
    m_messages.reset();
    paging_exit();
    m_listened.clear();
    m_waiting.clear();
}

bool CMulticastPage::OnConfigChange(msgObject& msg)
{
    if (msg.wParam == ST_PAGING)
        InitListenInfo();
    return msg.wParam == ST_PAGING;
}

bool CMulticastPage::OnNetworkEvent(msgObject&)
{
    OnNetworkChange(netIsNetworkReady());
    return true;
}

// Incoming pages

bool CMulticastPage::OnListenMsg(msgObject& msg)
{
    const auto* page = recordOf<PAGING_PARAM_T>(msg);
    if (!page)
        return false;
    if (!msg.wParam)
        return BreakOffCallInPage(*page);
    ReceiveCallInPage(*page);
    return true;
}

static std::string AddressOf(const PAGING_PARAM_T& page)
{
    return textOf(page.remoteIP) + ":" + std::to_string(page.remotePort);
}

static std::string OwnIP(const char* unknown)
{
    EtlText ip;
    return netGetWanIP(ip) ? std::string(ip) : unknown;
}

// The phone also receives its own pages. The sender's IP address alone is no proof: two phones may run on one PC.
bool CMulticastPage::IsOwnPage(const PAGING_PARAM_T& page) const
{
    // remoteIP is the multicast address of the page and senderIP the phone it comes from; both
    // must match the page being sent.
    const CSingleSession* sent = FindPage(0);
    return sent && sent->GetCallInfo()->m_tRemoteInfo.m_strNumber == AddressOf(page) &&
           textOf(page.senderIP) == OwnIP("0.0.0.0");
}

void CMulticastPage::ReceiveCallInPage(const PAGING_PARAM_T& page)
{
    const int priority = GetPriorityByIP(textOf(page.remoteIP), page.remotePort);
    if (priority == 0 || IsOwnPage(page))
        return;
    const int refusal = CheckRecvCondition(priority);
    app_log(MODULE_TALK, 6, "[TALK] Page %d of %s: %s\n", priority, textOf(page.senderIP).c_str(),
            refusal == 0 ? "heard" : refusal == 1 ? "waits" : "lost");
    if (refusal == 1)
        m_waiting.push_back(page);
    if (refusal != 0)
        return;
    CSingleSession* session = m_core.Sessions().NewSession();
    if (!session)
        return;
    // Must precede Talk, which holds the active session: GetActiveSession does not find held ones,
    // so its ID could no longer be noted for resuming.
    Interrupt();
    Talk(session, priority, AddressOf(page), GetPageById(priority)->strLabel, &page);
}

// Returns 0 to hear the page now, 1 to let it wait and 2 to drop it. A smaller slot number is the
// higher priority.
int CMulticastPage::CheckRecvCondition(int priority)
{
    if (!netIsNetworkReady())
        return 2;
    if (!dnd_IsCustomMode() && dnd_IsDNDOn(-1))
        return 1;
    CSessionManager& sessions = m_core.Sessions();
    if (sessions.GetSessionListSize(true) == 0)
        return 0;
    if (!sessions.MayInterrupt(nullptr))
        return 1;
    const auto* focused = dynamic_cast<CSingleSession*>(sessions.GetFocusedSession());
    // With a page in focus, slot 2 interrupts slot 5 if m_receiveActive is set, but no slot
    // interrupts the page sent, whose priority is 0. With another call, an m_receivePriority of 3
    // lets slots 1 to 3 through, while 0 lets none.
    const bool mayInterrupt = focused && focused->BeMulticastPage()
                                  ? m_receiveActive && priority <= focused->GetMulticastPriority()
                                  : priority <= m_receivePriority;
    if (!mayInterrupt || configParser_GetConfigInt("CallWaitingSwitch") == 0)
        return 1;
    sessions.ExitSession<CFinishedRoutine>();
    return 0;
}

void CMulticastPage::Interrupt()
{
    // Keeps IDs instead of pointers, so RestartWaitPage can tell by GetSession whether the session
    // still exists.
    if (const CBaseSession* heard = m_core.Sessions().GetActiveSession())
        m_interrupted.insert(heard->GetSessionID());
}

bool CMulticastPage::BreakOffCallInPage(const PAGING_PARAM_T& page)
{
    const std::string address = AddressOf(page);
    // A waiting page that has ended must go, or the timer would open a session for it later and no
    // further end would be reported.
    m_waiting.remove_if([&](const PAGING_PARAM_T& waiting) { return AddressOf(waiting) == address; });
    const int priority = GetPriorityByIP(textOf(page.remoteIP), page.remotePort);
    // Priority 0 must not reach FindPage, where it would find the page being sent.
    CSingleSession* session = priority ? FindPage(priority) : nullptr;
    if (!session)
        return false;
    // PagingTalkSwitch hands this state to the library as the reason for the stop, so it is set
    // before the session closes.
    session->GetCallInfo()->m_iPagingState = STOPPAGE_ENDED;
    session->Close();
    m_core.UpdateWnd(UPDATE_ALL);
    return true;
}

// Waits a moment, since a call may end just to make room for another.
bool CMulticastPage::RestartWaitPage()
{
    for (auto id = m_interrupted.begin(); id != m_interrupted.end();)
        id = m_core.Sessions().GetSession(*id) ? std::next(id) : m_interrupted.erase(id);
    if (!m_waiting.empty() || !m_interrupted.empty())
        m_restart.Start(1);
    return true;
}

bool CMulticastPage::OnTimer(uintptr_t timerId)
{
    if (!m_restart.Is(timerId))
        return false;
    m_restart.Cancel();
    // Empties m_waiting first, because ReceiveCallInPage puts a page that must still wait back
    // into it. Looping over the member itself would meet that page again and again.
    for (const PAGING_PARAM_T& page : std::exchange(m_waiting, {}))
        ReceiveCallInPage(page);
    // Comes after the pages, so that a page just opened keeps the interrupted session on hold.
    ResumeInterrupted();
    return true;
}

// Resumes an interrupted session once it is in focus again, unless another call is active.
void CMulticastPage::ResumeInterrupted()
{
    CSessionManager& sessions = m_core.Sessions();
    const int focused = sessions.GetFocusedSessionID();
    // erase comes first, so the ID is forgotten even if another active call prevents the resume.
    if (m_interrupted.erase(focused) > 0 && !sessions.GetActiveSession() && sessions.UnHoldSessionByID(focused))
        m_core.UpdateWnd(UPDATE_ALL);
}

CSingleSession* CMulticastPage::FindPage(int callId) const
{
    return m_core.Sessions().FindCall([=](CSingleSession* call) {
        return call->BeMulticastPage() && call->GetMulticastPriority() == callId;
    });
}

// Outgoing pages

bool CMulticastPage::CallPageOut(const std::string& label, const std::string& address, CDssKeyBindSession* key)
{
    if (!BeMulticastIP(address) || !netIsNetworkReady()) {
        app_log(MODULE_TALK, 4, "[TALK] Cannot page to \"%s\"\n", address.c_str());
        return false;
    }
    if (CSingleSession* former = FindPage(0))               // the media engine can send only one page
        former->CloseForNextCall();
    CSingleSession* session = m_core.Sessions().NewSession();
    if (!session)
        return false;
    if (key)
        m_core.Keys().AddBinder(session, key, false);
    Talk(session, 0, address, label, nullptr);
    return true;
}

void CMulticastPage::Talk(CSingleSession* session, int callId, const std::string& address, const std::string& label,
                          const PAGING_PARAM_T* received)
{
    m_core.Sessions().HoldAllSession(session);
    CCallInfo* info = session->GetCallInfo();
    info->m_iCallID = callId;
    info->m_eCallType = CALL_TYPE_PAGE;
    info->m_tStartTime = netGetLocalTime();
    info->m_tRemoteInfo = {address, label.empty() ? address : label, ""};
    // Reads the address from m_tRemoteInfo, which must be filled in before.
    SetPageVoiceParam(*info, received);

    session->EnterRoutine(ROUTINE_TALKING);
    m_core.Sessions().SetFocusSession(session);
    if (CBaseRoutine* talk = session->GetRoutine()) {
        StartPagingTalk(info->m_pPagingParam.get());
        talk->StartTalk();
        voice_PlayTone(TONE_CALLWAITING2, 500, CHANNEL_AUTO, 1);
    }
    m_core.UpdateWnd(UPDATE_ALL);
}

// The stream of a page runs between the paging library and the media engine: each has a port of this phone.
void CMulticastPage::SetPageVoiceParam(CCallInfo& info, const PAGING_PARAM_T* received)
{
    // SetMultiPageParam copies the ports and the codec chosen here, hence the order.
    SetVoiceParam(info.m_tVPMParam, received);
    SetMultiPageParam(info, received);
    PrintVoice(&info.m_tVPMParam);
}

void CMulticastPage::SetVoiceParam(VOICE_PARAM& voice, const PAGING_PARAM_T* received)
{
    // A received page names its own codec, and a sent one uses the configured codec. If the name
    // is empty, the payload type decides: 18 gives G729, while the -1 of a sent page ends at G722.
    std::string codec = received ? textOf(received->codec) : m_codec;
    if (codec.empty())
        codec = GetCodecNameByID(received ? received->payloadType : -1);
    voice = {};
    setText(voice.localIP, OwnIP("0.0.0.0"));
    // The peer of the media engine is the paging library on the same phone, not the remote phone.
    setText(voice.audioRemoteIP, "127.0.0.1");
    voice.audioLocalPort = GetRtpPort();
    voice.audioLocalRtcpPort = voice.audioLocalPort + 1;
    voice.audioRemotePort = GetRtpPort();
    voice.audioRemoteRtcpPort = voice.audioRemotePort + 1;
    voice.audioEncPayload = voice.audioDecPayload = GetCodecIDByName(codec);
    setText(voice.audioEncCodec, codec);
    setText(voice.audioDecCodec, codec);
    voice.dtmfPayload = m_dtmfPayload;
}

void CMulticastPage::SetMultiPageParam(CCallInfo& info, const PAGING_PARAM_T* received)
{
    const VOICE_PARAM& voice = info.m_tVPMParam;
    const std::string& address = info.m_tRemoteInfo.m_strNumber;
    auto page = std::make_unique<PAGING_PARAM_T>(received ? *received : PAGING_PARAM_T{});
    page->direction = received ? 1 : 0;
    // If GetRtpPort gave 12000 and then 12002, a received page has local port 12000 and second
    // port 12002, and a sent page has local port 12002 and no second port.
    page->localPort = received ? voice.audioLocalPort : voice.audioRemotePort;
    page->secondPort = received ? voice.audioRemotePort : 0;
    page->payloadType = voice.audioEncPayload;
    setText(page->codec, textOf(voice.audioEncCodec));
    setText(page->localIP, OwnIP("127.0.0.1"));
    setText(page->remoteIP, address.substr(0, address.find(':')));
    page->remotePort = atoi(address.c_str() + address.find(':') + 1);
    info.m_pPagingParam = std::move(page);
}

static bool IsPortFree(int port)
{
    chSocketUDP socket;
    sockaddr_in address{};
    // The IP address stays zero, so bind tests the port on all local interfaces.
    address.sin_family = AF_INET;
    address.sin_port = htons(static_cast<uint16_t>(port));
    return socket.CreateSocket(AF_INET, SOCK_DGRAM | SOCK_CLOEXEC, 0) &&
           bind(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0;
}

int CMulticastPage::GetRtpPort()
{
    int port = m_nextPort;
    // Ports advance by 2, as the next one up serves RTCP. With a range of 12000 to 12010 there are
    // 10 / 2 + 1 = 6 tries; after 12010 it goes on at 12000. If no port is free, the last one
    // tried is returned.
    for (int tries = (m_maxPort - m_minPort) / 2; tries >= 0; --tries) {
        port = m_nextPort;
        m_nextPort = port + 2 > m_maxPort ? m_minPort : port + 2;
        if (IsPortFree(port))
            break;
    }
    return port;
}

// The stream of a page

bool CMulticastPage::PagingTalkSwitch(int callId, bool start)
{
    CSingleSession* session = FindPage(callId);
    CCallInfo* info = session ? session->GetCallInfo() : nullptr;
    if (!info || !info->m_pPagingParam)
        return false;
    if (start) {
        StartPagingTalk(info->m_pPagingParam.get());
        return true;
    }
    // A sent page ends with its stop; a received page keeps the state that BreakOffCallInPage may
    // have set.
    if (session->BePageOut())
        info->m_iPagingState = STOPPAGE_ENDED;
    StopPagingTalk(info->m_pPagingParam.get(), info->m_iPagingState);
    m_core.Sessions().RestartOtherTalkPaging(session->GetSessionID());
    return true;
}

bool CMulticastPage::StartPagingTalk(PAGING_PARAM_T* param) { return param && paging_start(param) == 0; }

bool CMulticastPage::StopPagingTalk(PAGING_PARAM_T* param, STOPPAGE reason)
{
    return param && paging_stop(param, reason) == 0;
}

struct CodecRow {
    const char* id;                             // name of the codec
    int payloadType;
};
static const CodecRow kCodecs[] = {
    {"PCMU", 0},      {"PCMA", 8},      {"G729", 18},     {"G722", 9},     {"G726-16", 112},
    {"G726-24", 102}, {"G726-32", 2},   {"G726-40", 104}, {"G723_53", 4}, {"iLBC_13_3", 97},
};

int CMulticastPage::GetCodecIDByName(const std::string& name)
{
    const CodecRow* codec = FindRow(kCodecs, name);
    // An unknown name gets 9, the number of G722, which matches the fallback of GetCodecNameByID.
    return codec ? codec->payloadType : 9;
}

const char* CMulticastPage::GetCodecNameByID(int payloadType)
{
    for (const CodecRow& codec : kCodecs)
        if (payloadType == codec.payloadType)
            return codec.id;
    return "G722";
}
