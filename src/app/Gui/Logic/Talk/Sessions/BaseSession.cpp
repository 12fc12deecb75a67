#include "BaseSession.h"
#include <bitset>
#include <cstdio>
#include "Account.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DssKeyBindSession.h"
#include "DsskeyBindManager.h"
#include "Manager/InTalkHelpers.h"
#include "Manager/Muting.h"
#include "Routines/ConnectingRoutine.h"
#include "Routines/DialRoutine.h"
#include "Routines/RingingRoutine.h"
#include "SessionManager.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "XmlFile.h"
#include "audiopath.h"
#include "configParser.h"

constexpr int kLastId = 300;
static int g_lastId = 0;
static std::bitset<kLastId + 1> g_idsInUse;

CBaseSession::CBaseSession(CTalklogicManager& core)
    : m_core(core), m_sessionID(MyGetSessionID()), m_since(etlGetTickCount())
{
    g_idsInUse.set(m_sessionID);
}

void CBaseSession::ReleaseResources()
{
    Core().Keys().DeleteBindBySession(this);
    g_idsInUse.reset(m_sessionID);
}

int CBaseSession::MyGetSessionID()
{
    do
        g_lastId = g_lastId == kLastId ? 0 : g_lastId + 1;
    while (g_idsInUse.test(g_lastId) && !g_idsInUse.all());
    return g_lastId;
}

void CBaseSession::MyResetSessionID() { g_lastId = 0; }

// Events

static std::string ShownText(const std::string& answerFile)
{
    pugi::xml_document answer;
    ReadXmlFile(answer, answerFile);
    for (const pugi::xml_node& node : answer.children())
        if (std::string(node.name()).find("IPPhoneText") != std::string::npos)
            return node.child_value("Text");
    return {};
}

bool CBaseSession::OnURLRecrdMsg(msgObject& msg)
{
    const int callId = static_cast<int>(msg.lParam);
    const std::string text = msg.wParam ? ShownText(CHelperURLRecord::GetAnswerFile(callId)) : "";
    if (!ProcessURLRecord(callId, msg.wParam != 0, text))
        return false;
    Core().UpdateWnd(UPDATE_ALL);
    return true;
}

bool CBaseSession::ProcessUnFocusSessionInDsskey(CDssKeyBindSession* key)
{
    if (!key || !IsCallKey(key->GetDsskeyType()))
        return false;
    Core().Sessions().SetFocusSession(this);
    return true;
}

bool CBaseSession::ProcessIncomingCall(bool answer)
{
    CSingleSession* call = Core().Sessions().GetFirstIncomingCallSession();
    if (!call)
        return false;
    auto* ringing = routineOf<CRingingRoutine>(call);
    if (answer)                                 // opens a voice channel, unless a key has chosen one
        ringing->AnswerIncomingCall(voice_GetCurrentChannel() == CHANNEL_RING, CALL_AV_DEFAULT);
    else
        ringing->RefuseIncomingCall();
    return true;
}

bool CBaseSession::SetMute(int mode, bool force)
{
    const bool muted = Core().GetMuteStatus(), mute = mode == -1 ? !muted : mode != 0;
    const bool mayChange = !IsInHold() && !IsInHeld() && (!mute || configParser_GetConfigInt("AllowMute") == 1);
    if (mute == muted || (!force && !mayChange))
        return false;
    Core().Muting().Set(mute, this);
    return true;
}

bool CBaseSession::OnMuteKey()
{
    constexpr int kToggle = -1;
    if (!SetMute(kToggle, false))
        Core().ShowInfo(-1);
    return true;
}

// Keeps the session's age, so that the press guard protects it from a late press that was meant for the ended call.
void CBaseSession::ResumeByItself()
{
    const unsigned since = m_since;
    HoldSession(false);
    m_since = since;
}

// State

bool CBaseSession::IsDialSession() { return routineOf<CDialRoutine>(this) != nullptr; }

bool CBaseSession::IsConnectSession() { return routineOf<CConnectingRoutine>(this) != nullptr; }

bool CBaseSession::IsRingingSession() { return routineOf<CRingingRoutine>(this) != nullptr; }

bool CBaseSession::TakesDigits()
{
    const CCallInfo* const call = GetCallInfoAsSub();
    const auto* const routine = routineOf<CBaseRoutine>(call ? call->m_pSession : nullptr);
    return routine && routine->TakesDigits();
}

bool CBaseSession::WaitsForAnswer()
{
    const auto* ringing = routineOf<CRingingRoutine>(this);
    return ringing && !ringing->IsAnswered();
}

// Host and parts

CBaseSession* CBaseSession::GetTopestHostSession() const
{
    CBaseSession* top = m_hostSession;
    while (top && top->m_hostSession)
        top = top->m_hostSession;
    return top;
}

void CBaseSession::SetHostSession(CBaseSession* host)
{
    m_hostSession = host;
    SetHide(host != nullptr);
}

void CBaseSession::OnSubSessionChanged(CBaseSession* part)
{
    if (m_hostSession)
        m_hostSession->OnSubSessionChanged(part);
}

void CBaseSession::BeforeDelSession()
{
    if (m_hostSession)
        m_hostSession->OnSubSessionExit(this);
    talkUI_DestroyUI(m_sessionID);
}

CBaseSession* CBaseSession::GetAnotherSession()
{
    const std::vector<CBaseSession*> calls = Core().Sessions().VisibleCalls();
    if (calls.size() != 2)
        return nullptr;
    return calls[0] == this ? calls[1] : calls[0];
}

void CBaseSession::ResetSince() { m_since = etlGetTickCount(); }

void CBaseSession::SetHide(bool hide)
{
    if (hide == m_hide)
        return;
    m_hide = hide;
    m_since = etlGetTickCount();
    Core().Keys().ProcessAfterBind(this);
}

// Focus

bool CBaseSession::IsFocusedSession() { return Core().Sessions().GetFocusedSession() == this; }

bool CBaseSession::IsTopestHostSessionFocused()
{
    return Core().Sessions().GetFocusedSession() == GetTopestHostSession();
}

bool CBaseSession::IsThisOrTopestHostSesssionFocused() { return IsFocusedSession() || IsTopestHostSessionFocused(); }

void CBaseSession::SetLastSessionID(const CBaseSession* session)
{
    if (session)
        m_lastSessionID = session->m_sessionID;
}

// Talk screen

void CBaseSession::SetDataLogicToUI(DataLogic2UI& data)
{
    data.iSessionID = m_sessionID;
    data.strDlgName = m_dlgName;
    data.waitsForAnswer = WaitsForAnswer();
    const CBaseSession* const heard = Core().Sessions().GetActiveSession();
    const CBaseSession* const caller = data.waitsForAnswer ? this : Core().Sessions().GetFirstIncomingCallSession();
    data.heard = heard ? heard->m_sessionID : -1;
    data.caller = caller ? caller->m_sessionID : -1;
    data.pData = GetDataToUI();
}

void CBaseSession::ChangeUI(const std::string& dialog)
{
    if (dialog == m_dlgName)
        return;
    if (!m_dlgName.empty())
        talkUI_ChangeUI(m_sessionID);
    m_dlgName = dialog;
}

// Talk time

void CBaseSession::SetTalking(bool talks)
{
    m_since = etlGetTickCount();
    if (talks == m_talks)
        return;
    m_talks = talks;
    if (!talks)
        m_talkEnds = etlGetTickCount();
    else if (!m_talkBegins)
        m_talkBegins = etlGetTickCount();
}

int CBaseSession::GetTalkDurationSec() const
{
    const unsigned end = m_talks ? etlGetTickCount() : m_talkEnds;
    return m_talkBegins ? static_cast<int>((end - *m_talkBegins) / 1000) : 0;
}

std::string CBaseSession::GetTalkDuration() const
{
    const int seconds = GetTalkDurationSec();
    char text[32];
    snprintf(text, sizeof text, "%02d:%02d:%02d", seconds / 3600, seconds / 60 % 60, seconds % 60);
    return text;
}
