// The commands of sipctl, with which a person or a test plays the far end.
#include <algorithm>
#include <cstdint>
#include <cstdlib>
#include <fstream>
#include <iterator>
#include "CommonAPI.h"
#include "LineServers.h"
#include "PhoneRecords.h"
#include "SipServer.h"
#include "messageData.h"
#include "messages.h"
#include "standin.h"

namespace {

constexpr size_t kAnyNumber = SIZE_MAX;

// Decimal or 0x….
std::optional<int> NumberOf(const std::string& word)
{
    char* end = nullptr;
    const long long number = strtoll(word.c_str(), &end, 0);
    return word.empty() || *end ? std::nullopt : std::optional(static_cast<int>(number));
}

// Accepts "ring=Bellcore-dr2", but no name that happens to contain "=".
bool ParseDetail(const std::string& word, CallerDetails& details)
{
    static const std::pair<std::string, std::string CallerDetails::*> kDetails[] = {
        {"ring=",          &CallerDetails::ring},          {"ringurl=",   &CallerDetails::ringUrl},
        {"alert=",         &CallerDetails::alertText},     {"picture=",   &CallerDetails::picture},
        {"forwarder=",     &CallerDetails::forwarder},     {"noforward=", &CallerDetails::skipsForward},
        {"forwardername=", &CallerDetails::forwarderName},
    };
    for (const auto& [key, detail] : kDetails)
        if (word.compare(0, key.size(), key) == 0) {
            details.*detail = word.substr(key.size());
            return true;
        }
    return false;
}

std::string Optional(const std::vector<std::string>& words, size_t at) { return at < words.size() ? words[at] : ""; }

// The lines of a text arrive as separate words.
std::string TextFrom(const std::vector<std::string>& words, size_t at)
{
    std::string text = words[at];
    while (++at < words.size())
        text += "\n" + words[at];
    return text;
}

std::optional<std::string> ReadFile(const std::string& path)
{
    std::ifstream file(path, std::ios::binary);
    if (!file)
        return std::nullopt;
    return std::string(std::istreambuf_iterator<char>(file), {});
}

}

void CSipServer::OnControl(msgObject& msg)
{
    std::list<std::string> words;
    CommonAPI_ParseStringBySeparator(textOf(msg), '\n', words);
    msg.ReplyMessage(Answer({words.begin(), words.end()}));
}

int CSipServer::Answer(const Words& words)
{
    static const struct {
        const char* name;
        size_t least, most;                     // words after the name
        int (CSipServer::*run)(const Words&);
    } kCommands[] = {
        {"in",     2, kAnyNumber, &CSipServer::SimulateIncomingCall},
        {"answer", 1, 1,          &CSipServer::PickUp},
        {"fail",   2, 3,          &CSipServer::Refuse},
        {"hangup", 1, 2,          &CSipServer::HangUp},
        {"hold",   2, 2,          &CSipServer::Hold},
        {"refer",  2, 3,          &CSipServer::Refer},
        {"sms",    3, kAnyNumber, &CSipServer::SendText},
        {"mwi",    3, 3,          &CSipServer::TellVoiceMail},
        {"key",    2, 2,          &CSipServer::SetKey},
        {"event",  3, kAnyNumber, &CSipServer::TellEvent},
        {"set",    2, 2,          &CSipServer::Set},
        {"reg",    1, 1,          &CSipServer::Register},
        {"late",   2, 2,          &CSipServer::DelayAnswers},
    };
    const size_t given = words.size() - 1;
    for (const auto& command : kCommands)
        if (words[0] == command.name && command.least <= given && given <= command.most)
            return (this->*command.run)(words);
    return 0;
}

CSipLine* CSipServer::FindLine(const std::string& word) const
{
    for (const auto& line : m_lines)
        if (NumberOf(word) == line->Line())
            return line.get();
    return nullptr;
}

std::optional<Call> CSipServer::FindCall(const std::string& word) const
{
    if (word == "last")
        return m_calls.Newest();
    const auto id = NumberOf(word);
    return id ? m_calls.Find(*id) : std::nullopt;
}

// The call is in the table before the phone knows of it: the phone may answer it at once.
int CSipServer::SimulateIncomingCall(const Words& words)
{
    CallerDetails details;
    Words others;                               // name and answer info
    std::copy_if(words.begin() + 3, words.end(), std::back_inserter(others),
                 [&](const std::string& word) { return !ParseDetail(word, details); });
    const CSipLine* line = FindLine(words[1]);
    if (!line || others.size() > 2)
        return 0;
    details.answerInfo = Optional(others, 1);
    const Party caller = {words[2], ServersOf(line->Line()).Main().host, Optional(others, 0)};
    const Call call = m_calls.EnterNew(line->Line(), caller, CallState::RINGING);
    const int answer = Send(PHONE_MSG_CALL_INCOME, call.id, call.line, CallerRecord(call.farEnd, details));
    if (answer == 1)
        return call.id;
    if (answer == 0)                            // a phone that was too slow to answer may still see the call
        Finish(call);
    m_calls.Drop(call.id);
    return -std::abs(answer);
}

int CSipServer::PickUp(const Words& words)
{
    const auto call = FindCall(words[1]);
    if (!call)
        return 0;
    m_calls.Talk(call->id);
    Establish(*call);
    return 1;
}

int CSipServer::Refuse(const Words& words)
{
    const auto call = FindCall(words[1]);
    const auto status = NumberOf(words[2]);
    if (!call || !status)
        return 0;
    Fail(*call, *status, Optional(words, 3));
    return 1;
}

int CSipServer::HangUp(const Words& words)
{
    const auto call = FindCall(words[1]);
    if (call)
        Finish(*call, Optional(words, 2));
    return call.has_value();
}

int CSipServer::Hold(const Words& words)
{
    const auto call = FindCall(words[1]);
    const auto on = NumberOf(words[2]);
    if (!call || !on)
        return 0;
    Post(PHONE_MSG_CALL_REMOTE_HOLD, call->id, *on);
    return 1;
}

int CSipServer::Refer(const Words& words)
{
    const auto call = FindCall(words[1]);
    if (!call)
        return 0;
    const Call target = m_calls.EnterNew(call->line, {words[2], call->farEnd.host, Optional(words, 3)},
                                         CallState::CALLING);
    Post(PHONE_MSG_CALL_BE_TRANSFERED, call->id, target.id, UserRecord(target.farEnd));
    Post(PHONE_MSG_CALL_RINGBACK, target.id, 0);
    return target.id;
}

int CSipServer::SendText(const Words& words)
{
    const CSipLine* line = FindLine(words[1]);
    if (!line)
        return 0;
    const std::string text = TextFrom(words, 3);
    Post(PHONE_MSG_INSTANCE_MESSAGE, line->Line(), static_cast<int>(text.size()),
         text + CallerRecord({words[2], ServersOf(line->Line()).Main().host, ""}));
    return 1;
}

int CSipServer::TellVoiceMail(const Words& words)
{
    const CSipLine* line = FindLine(words[1]);
    const auto unread = NumberOf(words[2]), read = NumberOf(words[3]);
    if (!line || !unread || !read)
        return 0;
    Post(PHONE_MSG_NEW_VOICE_MESSAGE, line->Line(), *unread, BytesOf(SIP_VOICE_MESSAGE{0, *read}));
    return 1;
}

int CSipServer::SetKey(const Words& words)
{
    const auto key = NumberOf(words[1]), state = NumberOf(words[2]);
    if (!key || !state || *key < 0 || *key >= static_cast<int>(m_keys.size()) || *state < 0 || *state > UINT8_MAX)
        return 0;
    m_keys[*key] = static_cast<uint8_t>(*state);
    TellKeys();
    return 1;
}

int CSipServer::TellEvent(const Words& words)
{
    const auto id = NumberOf(words[1]), wParam = NumberOf(words[2]), lParam = NumberOf(words[3]);
    if (!id || !wParam || !lParam)
        return 0;
    if (words.size() == 4) {
        Post(*id, *wParam, *lParam);
        return 1;
    }
    const auto data = words[4][0] == '@' ? ReadFile(words[4].substr(1)) : TextFrom(words, 4);
    if (data)
        Post(*id, *wParam, *lParam, WithNul(*data));
    return data.has_value();
}

int CSipServer::Set(const Words& words)
{
    standin_set("sip", words[1].c_str(), words[2].c_str());
    return 1;
}

int CSipServer::Register(const Words& words)
{
    CSipLine* line = FindLine(words[1]);
    if (!line || line->Line() == kPstnLine)
        return 0;
    line->Register();
    return 1;
}

int CSipServer::DelayAnswers(const Words& words)
{
    char* end = nullptr;
    const double seconds = strtod(words[2].c_str(), &end);
    if (words[2] == "never")
        return CSipLine::DelayAnswers(words[1], CSipLine::kNever);
    return !*end && seconds >= 0 && CSipLine::DelayAnswers(words[1], static_cast<int>(seconds * 1000));
}
