#include "TalklogicManager.h"
#include "AccountManager.h"
#include "AutoPCodePaser.h"
#include "CallCenter.h"
#include "CallInfo.h"
#include "DeviceLib.h"
#include "DialRuleController.h"
#include "DsskeyBindManager.h"
#include "InTalkHelpers.h"
#include "InputHook.h"
#include "KeyGuard.h"
#include "LdapAction.h"
#include "Muting.h"
#include "OrphanedCalls.h"
#include "Routines/AutoRedialManager.h"
#include "Routines/AutoRedialRoutine.h"
#include "Routines/DialRoutine.h"
#include "Routines/FinishedRoutine.h"
#include "Routines/RingingRoutine.h"
#include "SessionManager.h"
#include "Sessions/LocalConfSession.h"
#include "Sessions/MulticastPage.h"
#include "TalkUI.h"
#include "UIManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "etlMsgHandler.h"
#include "messageData.h"
#include "phonekit.h"
#include "trace.h"

CTalklogicManager::CTalklogicManager()
    : m_keys(std::make_unique<CDsskeyBindManager>(*this)), m_paging(std::make_unique<CMulticastPage>(*this)),
      m_dialRules(std::make_unique<CDialRuleController>()), m_autoRedial(std::make_unique<CAutoRedialManager>()),
      m_muting(std::make_unique<CMuting>(*this)), m_pictures(std::make_unique<CHelperImageFromSIP>(*this)),
      m_urlRecords(std::make_unique<CHelperURLRecord>(*this)),
      m_nameSearches(std::make_unique<CHelperLDAPInTalk>(*this)), m_orphanedCalls(std::make_unique<COrphanedCalls>()),
      m_sessions(std::make_unique<CSessionManager>(*this))
{
}

CTalklogicManager::~CTalklogicManager() = default;

CTalklogicManager* CTalklogicManager::GetInstance()
{
    static auto* const core = new CTalklogicManager;            // never destroyed: keys unbind at the very end
    return core;
}

void CTalklogicManager::Init()
{
    m_messages.reset(new CMessageHandlers{
        {TM_TIMER,                      TM_TIMER,                      talk_ProcessTimer},
        {PHONE_MSG_FIRST,               PHONE_MSG_FIRST + 0x49,        talk_ProcessSIPMsg},
        {PHONE_MSG_GET_WORK_STATUS,     PHONE_MSG_GET_WORK_STATUS,     talk_GetWorkStatus},
        {MSG_CABLE_CONNECTED,           MSG_CABLE_DISCONNECTED,        talk_ProcessCableMSG},
        {BROAD_MSG_CONFIG_CHANGE,       BROAD_MSG_CONFIG_CHANGE,       talk_ConfigChangeMSG},
        {BROAD_MSG_AUTOP_SERVER_CHANGED, BROAD_MSG_AUTOP_SERVER_CHANGED, talk_ProcessUpdateMsg},
        {ACCOUNT_STATUS_CHANGED,        ACCOUNT_STATUS_CHANGED,        ToMember<&CTalklogicManager::OnLineState>},
        {CALLPARK_NOTIFY,               CALLPARK_NOTIFY,               talk_ProcessPhoneMsg},
        {CALLPARK_FAILED,               CALLPARK_FAILED,               talk_ProcessPhoneMsg},
        {PHONE_MSG_HANG_UP,             PHONE_MSG_HANG_UP,             talk_ProcessPhoneMsg},
        {PHONE_MSG_BT_REDIAL,           PHONE_MSG_BT_HANG_UP,          talk_ProcessPhoneMsg},
    });
    COrphanedCalls::End();
    m_dialRules->LoadDialRule(DIAL_RULE_ALL);
    GetParserInstance()->Init();
    m_paging->InitInfo();
}

void CTalklogicManager::Uninit()
{
    m_paging->Uninit();
    m_sessions->ExitAllSession();
    m_orphanedCalls->Save(*m_sessions);
    m_messages.reset();
    m_dialRules->UnLoadDialRule();
}

// Events of the SIP client

bool CTalklogicManager::OnSIPMsg(msgObject& msg)
{
    PrintSIPMessage(msg);
    if (!ProcessSIPMsg(msg))
        return false;
    UpdateWnd(UPDATE_ALL);
    return true;
}

// Requests from outside to call, answer, hold or resume. Their senders do not know that the user needs help.
static bool DisturbsEmergencyCall(uint32_t id)
{
    const bool isFromElsewhere =
        id == PHONE_MSG_MAKE_CALL || id == PHONE_MSG_CALL_NUMBER || id == PHONE_MSG_CLICK_TO_DIAL;
    return isFromElsewhere && talkLogic_HasEmergencyCall();
}

bool CTalklogicManager::ProcessSIPMsg(msgObject& msg)
{
    if (DisturbsEmergencyCall(msg.id))
        return false;
    switch (msg.id) {
        case PHONE_MSG_MAKE_CALL:
            return OnMakeCall(msg);
        case PHONE_MSG_CALL_INCOME:
            return OnIncomingCall(msg);
        case PHONE_MSG_NEW_VOICE_MESSAGE:
            if (msg.lParam >= 1)
                PlayNewMailTone(TONE_VOICEMAIL);
            return false;
        case PHONE_MSG_INSTANCE_MESSAGE:
            PlayNewMailTone(TONE_MESSAGE);
            return false;
        case PHONE_MSG_CALL_NUMBER:
            return OnCallNumber(msg);
        case PHONE_MSG_BLA_SEIZE_LINE:
            return OnSeizeLine(msg);
        case PHONE_MSG_CALL_INFORMATION_UPDATE:
            return OnCallInformation(msg);
        case PHONE_MSG_CLICK_TO_DIAL:
            return ProcessClickToDial(msg.wParam, msg.lParam) || DispatchToSession(msg);
        default:
            return DispatchToSession(msg);
    }
}

bool CTalklogicManager::DispatchToSession(msgObject& msg)
{
    CBaseSession* session = m_sessions->GetSessionByCallID(static_cast<int>(msg.wParam));
    return session && session->OnSIPMsg(msg);
}

bool CTalklogicManager::OnMakeCall(msgObject& msg)
{
    if (keyGuard_ProcessMsg(msg))
        return false;
    msg.ReplyMessage(accessCtr_Process(&msg) ? ProcessMakeCallMessage(msg) : 1);
    return true;
}

bool CTalklogicManager::OnIncomingCall(msgObject& msg)
{
    msg.ReplyMessage(ProcessIncomingCall(msg));
    return true;
}

bool CTalklogicManager::OnCallNumber(msgObject& msg)
{
    const std::string number = textOf(msg);
    if (msg.lParam == 1 && !number.empty())
        talkLogic_CallOut(number, number, static_cast<int>(msg.wParam), nullptr);
    return false;
}

// The answer names no call: it goes to the first call that waits for a line.
bool CTalklogicManager::OnSeizeLine(msgObject& msg)
{
    return m_sessions->FindCall([&](CSingleSession* c) { return c->OnSIPMsg(msg); });
}

bool CTalklogicManager::OnCallInformation(msgObject& msg)
{
    enum { CALL_CENTER = 2, PICTURE = 3 };
    const int callId = static_cast<int>(msg.wParam);
    if (msg.lParam == PICTURE)
        UpdateCallerImage(callId, textOf(msg));
    if (msg.lParam != CALL_CENTER || !CallCenter_IsCallInfoOn())
        return false;
    auto* ringing = dynamic_cast<CRingingRoutine*>(m_sessions->FindRoutineByCallID(callId));
    if (!ringing || ringing->GetRoutineState() != ROUTINE_RINGING)
        return false;
    ringing->SetCallCenterInfo(textOf(msg));
    if (!ringing->HasCallInfo() && !ringing->IsInFWD())         // later updates do not change the view
        ringing->EnterCallInfo();
    ringing->SetShowCallInfo(true);
    return true;
}

void CTalklogicManager::PlayNewMailTone(TONE_TYPE tone)
{
    if (CDialRoutine* dial = GetDialRoutineFromCurrentSession())
        dial->SetMSGTone(tone);
}

// Other messages

bool CTalklogicManager::OnTimer(uintptr_t timerId)
{
    if (m_exitAllSessions.Is(timerId)) {
        CancelExistAllSessionTimer();
        m_sessions->ExitAllSession();
    } else if (m_delayUpdate.Is(timerId)) {
        m_delayUpdate.Cancel();
    } else if (m_dialAgain.Is(timerId)) {
        OnDialAgain();
    } else if (m_processWatch.Is(timerId)) {
        CheckProcesses();
        return true;
    } else if (!m_sessions->Find([&](CBaseSession* s) { return s->OnTimer(timerId); })) {
        return m_keys->OnTimer(timerId) || m_paging->OnTimer(timerId);
    }
    UpdateWnd(UPDATE_ALL);
    return true;
}

void CTalklogicManager::OnDialAgain()
{
    m_dialAgain.Cancel();
    if (m_sessions->GetSessionListSize(true) > 0 || !voice_GetHandsetStatus() || voice_IsCallCenterMode() ||
        UIManager_IsInPage())
        return;
    EnterDialUI("", -1, CALLOUT_NORMAL);
    if (CDialRoutine* dialing = GetDialRoutineFromCurrentSession())
        dialing->WaitForUser();
}

bool CTalklogicManager::OnCableMSG(msgObject& msg)
{
    if (msg.id == MSG_CABLE_CONNECTED)
        CancelExistAllSessionTimer();
    else if (msg.id == MSG_CABLE_DISCONNECTED)
        SetExistAllSessionTimer();
    else
        return false;
    UpdateWnd(UPDATE_ALL);
    return true;
}

bool CTalklogicManager::OnConfigChange(msgObject& msg)
{
    static const struct { uintptr_t area; DIAL_RULE rule; } kRules[] = {
        {ST_DIALPLAN, DIAL_RULE_REPLACE},
        {ST_DIALNOW, DIAL_RULE_DIALNOW},
        {ST_AREACODE, DIAL_RULE_AREACODE},
        {ST_BLOCKOUT, DIAL_RULE_BLOCKOUT},
    };
    for (const auto& [area, rule] : kRules) {
        if (msg.wParam == area) {
            m_dialRules->LoadDialRule(rule);
            return true;
        }
    }
    return false;
}

int CTalklogicManager::OnLineState(msgObject&)
{
    CDialRoutine* const dialing = GetDialRoutineFromCurrentSession();
    if (!dialing)
        return 0;
    dialing->SwitchToWorkingLine();
    UpdateWnd(UPDATE_ALL);                      // always: the screen shows whether the line works
    return 0;
}

bool CTalklogicManager::OnUpdateMsg(msgObject& msg)
{
    msgPostMsgToThread(msgGetThreadByName("autoServer"), AUTOP_MSG_START, msg.wParam, msg.lParam);
    return true;
}

bool CTalklogicManager::IsNetworkAvailable() const { return netIsNetworkReady(); }

void CTalklogicManager::StopAutoRedial()
{
    m_sessions->ExitSession<CAutoRedialRoutine>();
    m_autoRedial->StopAutoRedial();
}

void CTalklogicManager::CloseEndedCalls()
{
    m_sessions->ExitSession<CFinishedRoutine>();
    StopAutoRedial();
}

// The media engine and the SIP client may restart at any time. A new engine gets its channel from the voice library and
// its calls from here. A new client knows none of the calls and may reuse their ids, so they are ended.

void CTalklogicManager::WatchProcesses()
{
    m_voiceEngine = msgGetThreadByName("vaServer");
    std::list<CAccount> lines;
    CAccountManager::GetInstance()->GetAccountList(lines, false);
    for (const CAccount& line : lines)
        m_lineThreads[line.GetLineThreadName()] = msgGetThreadByName(line.GetLineThreadName().c_str());
    m_processWatch.Start(1000);
}

void CTalklogicManager::CheckProcesses()
{
    if (m_sessions->GetSessionList().empty()) {
        m_processWatch.Cancel();
        return;
    }
    for (auto& [name, thread] : m_lineThreads)
        if (const unsigned former = std::exchange(thread, msgGetThreadByName(name.c_str())); former != thread)
            EndCallsOf(name);
    const unsigned engine = msgGetThreadByName("vaServer");
    if (!engine || std::exchange(m_voiceEngine, engine) == engine)
        return;
    app_log(MODULE_TALK, 4, "[TALK] the media engine has restarted\n");
    RestoreVoice();
}

void CTalklogicManager::EndCallsOf(const std::string& lineThread)
{
    const auto isLost = [=](const CSingleSession* call) {
        const CCallInfo& info = *call->GetCallInfo();
        return info.m_iCallID != -1 && !info.m_bLost && info.m_pSipAccount &&
               info.m_pSipAccount->GetLineThreadName() == lineThread;
    };
    while (CSingleSession* call = m_sessions->FindCall(isLost))
        OnCallLost(*call);
    UpdateWnd(UPDATE_ALL);
}

void CTalklogicManager::OnCallLost(CSingleSession& call)
{
    CCallInfo& info = *call.GetCallInfo();
    app_log(MODULE_TALK, 4, "[TALK] call %d lost: the SIP client has restarted\n", info.m_iCallID);
    info.m_bLost = true;
    msgObject end(PHONE_MSG_CALL_FINISHED, info.m_iCallID, 0);
    DispatchToSession(end);
}

void CTalklogicManager::RestoreVoice()
{
    for (CSingleSession* call : m_sessions->Calls())
        if (call->GetCallInfo()->m_bTalkStarted && !call->InLocalConf())
            call->ReStartTalk();
    for (CBaseSession* session : m_sessions->GetSessionList())
        if (auto* conference = dynamic_cast<CLocalConfSession*>(session))
            conference->OnSubSessionChanged(conference->GetFirstSub());
    CBaseSession* session = m_sessions->GetFocusedSession();
    if (!session)
        return;
    session->OnFocusEvent(false);               // restarts its ring or tone
    session->OnFocusEvent(true);
    if (const CCallInfo* info = session->GetCallInfoAsSub(); info && GetMuteStatus())
        voice_SetMuteVoice(info->m_iCallID, true);
}

// Requests of other libraries and processes

// Ends the active call, else the one on the screen. False: there was none.
static bool HangUp(bool alsoHeld)
{
    constexpr unsigned kNotWhenHeld = 2;
    auto* core = CTalklogicManager::GetInstance();
    CBaseSession* const heard = core->Sessions().GetActiveSession();
    core->Paging().ForgetInterrupted();
    return core->ProcessDsskeyAction(heard ? heard : core->Sessions().GetFocusedSession(), TALK_ACTION_CANCEL,
                                     alsoHeld ? 0 : kNotWhenHeld, 0, nullptr);
}

static void OnBluetoothKey(uint32_t message)
{
    const CUserPress userPress;
    const bool redials = message == PHONE_MSG_BT_REDIAL;
    if (inputHook_GuardOf(redials ? PHONE_KEY_REDIAL : PHONE_KEY_EHS_CLOSE).AcceptPress("a Bluetooth key")) {
        if (redials)
            talkLogic_Redial();
        else
            HangUp(true);
    }
}

int talk_ProcessPhoneMsg(msgObject& msg)
{
    app_log(MODULE_TALK, 6, "[TALK] request 0x%x (%d, %d)\n", msg.id, static_cast<int>(msg.wParam),
            static_cast<int>(msg.lParam));
    switch (msg.id) {
        case PHONE_MSG_HANG_UP:                 // by a web page
            msg.ReplyMessage(!talkLogic_HasEmergencyCall() && HangUp(false));
            return 1;
        case PHONE_MSG_BT_REDIAL:
        case PHONE_MSG_BT_HANG_UP:
            OnBluetoothKey(msg.id);
            return 0;
        case CALLPARK_NOTIFY:
        case CALLPARK_FAILED:
            return CTalklogicManager::GetInstance()->ProcessCallParkNotifyMsg(msg);
        default:
            return 0;
    }
}

int talk_GetWorkStatus(msgObject& msg)
{
    const int idle = CTalklogicManager::GetInstance()->GetAmountOfSession(true) == 0;
    msg.ReplyMessage(idle);
    return idle;
}

int talk_ProcessTimer(msgObject& msg)
{
    return CDeleteManager::OnTimer(msg.wParam) || CTalklogicManager::GetInstance()->OnTimer(msg.wParam);
}

int talk_ProcessSIPMsg(msgObject& msg) { return CTalklogicManager::GetInstance()->OnSIPMsg(msg); }

int talk_ProcessCableMSG(msgObject& msg) { return CTalklogicManager::GetInstance()->OnCableMSG(msg); }

int talk_ConfigChangeMSG(msgObject& msg) { return CTalklogicManager::GetInstance()->OnConfigChange(msg); }

int talk_ProcessUpdateMsg(msgObject& msg) { return CTalklogicManager::GetInstance()->OnUpdateMsg(msg); }

void PrintSIPMessage(msgObject& msg)
{
    static const char* const kNames[] = {
        "FIRST", "REPORT_LINE_STATE", "MAKE_CALL", "CALL_ESTABLISHED_PREVIEW", "CALL_TRYING", "CALL_RINGBACK",
        "CALL_ESTABLISHED", "CALL_SESSION_PROGRESS", "CALL_REMOTE_HOLD", "CALL_FAIL", "CALL_FORWARDED",
        "CALL_BE_TRANSFERED", "CALL_REPLACED", "CALL_INCOME", "CALL_FINISHED", "NEW_VOICE_MESSAGE", "INSTANCE_MESSAGE",
        "INCOME_RINGTYPE_MESSAGE", "BLF_STATUS_UPDATE", "SMS_RESULT", "COLOR_PICTURE", "CALLEE_ID", "IP_TV",
        "CLICK_TO_DIAL", "VIDEO_REQUEST", "VIDEO_RESPONSE", "I_FRAME_SYNC_REQUEST", "GET_KMX1SN", "BLA_SEIZE_LINE",
        "TRANSFER_RESULT", "BLA_STATUS_UPDATE", "CALL_COMPLETION_SUBSCRIBE_RESULT", "CALL_COMPLETION_STATUS_UPDATE",
        "XML_SIP_NOTIFY", "FEATURE_KEY_SUBSCRIBE_RESULT", "FEATURE_KEY_STATUS_UPDATE", "BLF_LIST_UPDATE",
        "CALL_CONFERENCE_STATUS", "ACD_STATUS_UPDATE", "VOICE_MAIL_CALL", "PBXNSIP_BUTTON_MESSAGE", "LAST"};
    const uint32_t index = msg.id - PHONE_MSG_FIRST;
    app_log(MODULE_TALK, 6, "[TALK] SIP client: 0x%x %s (%d, %d)\n", msg.id,
            index < std::size(kNames) ? kNames[index] : "", static_cast<int>(msg.wParam), static_cast<int>(msg.lParam));
}
