#include "SipLine.h"

#include <algorithm>
#include <sstream>
#include <pugixml.hpp>
#include "configParser.h"
#include "etlFile.h"
#include "messageData.h"
#include "messages.h"
#include "standin.h"

static std::string ThreadName(int line)
{
    return line == kPstnLine ? "app_PSTN" : "app_sipClient" + std::to_string(line);
}

CSipLine::CSipLine(int line, CCallTable& calls, chThreadLocal& server)
    : CSipThread(ThreadName(line), calls), m_line(line), m_server(server)
{
    uCSystemShareHelpergetGlobalObject()->LaunchLocalThread(this);
}
CSipLine::~CSipLine() { uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(this); }

// Requests that the far end answers.
static const struct {
    uint32_t id;
    const char* name;
} kAnswered[] = {
    {SIP_REQ_INVITE,       "call"},     {SIP_REQ_ACCEPT,     "answer"},     {SIP_REQ_HOLD,           "hold"},
    {SIP_REQ_TRANSFER,     "transfer"}, {SIP_REQ_CONFERENCE, "conference"}, {SIP_REQ_CONFERENCE_ADD, "conference"},
    {SIP_REQ_TEXT_MESSAGE, "sms"},      {SIP_REQ_SEIZE_LINE, "seize"},      {SIP_REQ_REGISTER,       "register"},
    {SIP_REQ_ACD,          "agent"},    {SIP_REQ_HOTELING,   "guest"},
};

static std::string DelaySetting(const std::string& request) { return "late-" + request; }

bool CSipLine::DelayAnswers(const std::string& request, int ms)
{
    bool known = false;
    for (const auto& row : kAnswered) {
        if (request != row.name && request != "all")
            continue;
        standin_set("sip", DelaySetting(row.name).c_str(), std::to_string(ms).c_str());
        known = true;
    }
    return known;
}

// True if the far end answers the request later or never. Until then the request has no effect.
bool CSipLine::IsDelayed(msgObject& msg)
{
    const auto* row = FindRow(kAnswered, msg.id);
    const int ms = row ? atoi(SipSetting(DelaySetting(row->name).c_str(), "0").c_str()) : 0;
    if (ms > 0) {
        m_delayedRequests.emplace_back(msg);
        m_delayedRequests.back().timer.Start(ms);
    }
    return ms != 0;
}

int CSipLine::Handle(msgObject& msg) { return IsDelayed(msg) ? 1 : Answer(msg); }

int CSipLine::Answer(msgObject& msg)
{
    static constexpr MessageHandler<CSipLine> kHandlers[] = {
        {SIP_REQ_REGISTER,         &CSipLine::OnRegister},
        {BROAD_MSG_CONFIG_CHANGE,  &CSipLine::OnConfigChange},
        {BROAD_MSG_BEFORE_REBOOT,  &CSipLine::OnBeforeReboot},
        {TM_TIMER,                 &CSipLine::OnTimer},
        {SIP_REQ_INVITE,           &CSipLine::OnInvite},
        {SIP_REQ_ACCEPT,           &CSipLine::OnAccept},
        {SIP_REQ_REFUSE,           &CSipLine::OnEndCall},
        {SIP_REQ_HANG_UP,          &CSipLine::OnEndCall},
        {SIP_REQ_FORWARD,          &CSipLine::OnEndCall},
        {SIP_REQ_HOLD,             &CSipLine::OnHold},
        {SIP_REQ_TRANSFER,         &CSipLine::OnTransfer},
        {SIP_REQ_CONFERENCE,       &CSipLine::OnConference},
        {SIP_REQ_CONFERENCE_ADD,   &CSipLine::OnConferenceAdd},
        {SIP_REQ_TEXT_MESSAGE,     &CSipLine::OnTextMessage},
        {SIP_REQ_SEIZE_LINE,       &CSipLine::OnSeizeLine},
        {SIP_REQ_ACD,              &CSipLine::OnAgent},
        {SIP_REQ_HOTELING,         &CSipLine::OnHoteling},
        {TM_QUIT,                  &CSipLine::OnQuit},
    };
    return HandleByTable(*this, kHandlers, msg);
}

// Registration

int CSipLine::Setting(const char* accountKey) const
{
    return configParser_GetConfigInt(configParser_GetAccountConfigName(accountKey, m_line));
}

bool CSipLine::ShouldRegister() const
{
    const std::string file = "/config/user/voip/sipAccount" + std::to_string(m_line) + ".cfg";
    return pathFileExist(file.c_str()) && Setting("AccountEnable") != 0 && Setting("AccountDirectIP") == 0;
}

void CSipLine::TellState(int state, const std::string& info)
{
    m_registered = state == LINE_REGISTERED;
    Post(PHONE_MSG_LINE_STATE, m_line, state, info);
}

static std::string FailureInfo(const SipStatus& failure)
{
    pugi::xml_document document;
    pugi::xml_node info = document.append_child("info");
    info.append_attribute("failid") = failure.code;
    info.append_attribute("failreason") = failure.reason.c_str();
    std::ostringstream text;
    document.save(text, "", pugi::format_raw | pugi::format_no_declaration);
    return WithNul(text.str());
}

// The state comes from the setting "lineN". State 3, failed, may have a reason: "3 403 Forbidden".
void CSipLine::Register()
{
    const SipStatus result(SipSetting(("line" + std::to_string(m_line)).c_str(), "2"));
    TellState(LINE_REGISTERING);
    TellState(result.code, result.reason.empty() ? "" : FailureInfo(SipStatus(result.reason)));
    if (result.code != LINE_REGISTERED)
        return;
    if (Setting("AccountBLAType") == 1)
        Post(PHONE_MSG_SCA_CALLSTATUS_INFO, m_line, 0, WithNul("appearance-index=1;appearance-state=idle"));
    if (m_agentState)                           // the phone may have restarted, the server has not
        Post(PHONE_MSG_ACD_STATUS_UPDATE, -1, m_agentState);
    if (m_hasGuest)
        Post(HOTELING_STATUS_CHANGED, m_line, 1);
}

void CSipLine::OnRegister(msgObject&) { Register(); }

int CSipLine::OnConfigChange(msgObject& msg)
{
    const bool isMine = msg.wParam == ST_ACCOUNT && static_cast<int>(msg.lParam) == m_line && m_line != kPstnLine;
    if (isMine && Setting("AccountEnable") == 0)
        TellState(LINE_DISABLED);
    return isMine;
}

void CSipLine::OnBeforeReboot(msgObject&)
{
    constexpr int kRebootMs = 10000;
    if (m_registered) {
        TellState(LINE_UNREGISTERED);
        m_reboot.Start(kRebootMs);
    }
}

// The restart is only simulated and the phone's programs keep running, so the line registers again by itself.
int CSipLine::OnTimer(msgObject& msg)
{
    if (m_reboot.Is(msg.wParam)) {
        m_reboot.Cancel();
        Register();
        return 1;
    }
    std::list<DelayedRequest> due;
    const auto late = std::find_if(m_delayedRequests.begin(), m_delayedRequests.end(),
                                   [&](const DelayedRequest& request) { return request.timer.Is(msg.wParam); });
    if (late == m_delayedRequests.end())
        return 0;
    due.splice(due.begin(), m_delayedRequests, late);   // the answer may change the list
    return Answer(due.front().msg);
}

// Calls

// "sip:200@pbx;appearance-index=1"
static Party PartyOf(std::string target)
{
    target.resize(std::min(target.find(';'), target.size()));
    if (target.rfind("sip:", 0) == 0)
        target.erase(0, 4);
    const size_t at = target.find('@');
    return {target.substr(0, at), at == std::string::npos ? "" : target.substr(at + 1), ""};
}

void CSipLine::OnInvite(msgObject& msg)
{
    const Call call = m_calls.Enter(static_cast<int>(msg.wParam), m_line, PartyOf(textOf(msg)), CallState::CALLING);
    const std::string meets = SipSetting("out", "ring");
    if (meets != "ring" && meets != "answer") {
        const SipStatus refusal(meets);
        Fail(call, refusal.code, refusal.reason);
        return;
    }
    Post(PHONE_MSG_CALL_RINGBACK, call.id, 0);
    if (meets == "answer" && m_calls.Talk(call.id))
        Establish(call);
}

void CSipLine::OnAccept(msgObject& msg)
{
    const auto call = m_calls.Find(static_cast<int>(msg.wParam));
    if (call && m_calls.Talk(call->id))
        Establish(*call);
}

int CSipLine::OnEndCall(msgObject& msg)
{
    m_delayedRequests.remove_if([&](const DelayedRequest& late) {
        return late.msg.wParam == msg.wParam && late.msg.id == SIP_REQ_INVITE;
    });
    return m_calls.Drop(static_cast<int>(msg.wParam));
}

// When a call is resumed, the far end sends its media parameters again.
int CSipLine::OnHold(msgObject& msg)
{
    const auto call = m_calls.Find(static_cast<int>(msg.wParam));
    if (call && call->state == CallState::TALKING && msg.lParam == 0)
        Establish(*call);
    return call.has_value();
}

int CSipLine::OnTransfer(msgObject& msg)
{
    const int id = static_cast<int>(msg.wParam);
    if (!m_calls.Find(id))
        return 0;
    const bool isThere = msg.lParam == -1 || m_calls.Find(static_cast<int>(msg.lParam));     // the consultation call
    const bool works = isThere && SipSetting("transfer", "1") != "0";
    if (works) {
        m_calls.Drop(id);
        m_calls.Drop(static_cast<int>(msg.lParam));
    }
    Post(PHONE_MSG_TRANSFER_RESULT, id, works ? 0 : 1);
    return 1;
}

int CSipLine::OnConference(msgObject& msg)
{
    const auto* joined = recordOf<int32_t[2]>(msg);
    if (!joined)
        return 0;
    Establish(m_calls.Enter(static_cast<int>(msg.wParam), m_line, {}, CallState::TALKING));
    for (const int id : *joined)
        if (const auto call = m_calls.Find(id))
            Finish(*call);
    return 1;
}

int CSipLine::OnConferenceAdd(msgObject& msg)
{
    const auto added = m_calls.Find(static_cast<int>(msg.lParam));
    if (added)
        Finish(*added);
    return added.has_value();
}

void CSipLine::OnSeizeLine(msgObject& msg)
{
    if (msg.lParam == 1)
        Post(PHONE_MSG_BLA_SEIZE_LINE, static_cast<int>(msg.wParam), SipSetting("seize", "1") != "0");
}

// Messages, agents, guests

void CSipLine::OnTextMessage(msgObject&) { Post(PHONE_MSG_SMS_RESULT, m_line, SipSetting("sms", "1") != "0" ? 0 : 1); }

void CSipLine::OnAgent(msgObject& msg)
{
    static constexpr int kStateAfter[] = {2, 1, 2, 0, 3};       // log in, ready, not ready, log off, wrap up
    const auto action = static_cast<uint32_t>(msg.lParam);
    if (action < std::size(kStateAfter))
        Post(PHONE_MSG_ACD_STATUS_UPDATE, -1, m_agentState = kStateAfter[action]);
}

void CSipLine::OnHoteling(msgObject& msg)
{
    const auto* login = recordOf<SIP_LOGIN>(msg);
    m_hasGuest = login && *login->user;
    Post(HOTELING_STATUS_CHANGED, m_line, m_hasGuest);
}

// The threads end together.
void CSipLine::OnQuit(msgObject&) { m_server.PostThreadMsg(TM_QUIT, 0, 0); }
