#include "standinMessages.h"

#include <algorithm>
#include <cstring>
#include "messages.h"
#include "standin.h"

namespace {

constexpr char kPhone[] = "app_phoneui";

// Removes logins from URLs. A text that begins with a URL is one URL, since a password may contain any character.
std::string WithoutLogins(std::string text)
{
    constexpr char kEnds[] = " \t\r\n\"'<>";
    const bool isUrl = text.find("://") < text.find_first_of(kEnds);
    for (size_t at = 0; (at = text.find("://", at)) != std::string::npos;) {
        at += strlen("://");
        const size_t end = isUrl ? text.size() : std::min(text.find_first_of(kEnds, at), text.size());
        const size_t login = text.substr(at, end - at).rfind('@');
        if (login != std::string::npos)
            text.erase(at, login + 1);
    }
    return text;
}

// A text in quotes, other data as its size.
std::string Printable(std::string data)
{
    if (data.empty())
        return "";
    const std::string size = " [" + std::to_string(data.size()) + "]";
    if (data.back() == '\0')
        data.pop_back();
    const auto isText = [](unsigned char letter) { return letter >= ' ' || (letter && strchr("\t\r\n", letter)); };
    return std::all_of(data.begin(), data.end(), isText) ? " \"" + WithoutLogins(data) + "\"" : size;
}

std::string Printable(msgObject& msg)
{
    const size_t size = msg.GetExtraSize();
    return size == 0 ? "" : Printable(std::string(static_cast<const char*>(msg.GetExtraData()), size));
}

bool IsFromRuntime(uint32_t id) { return id == TM_INIT || id == TM_TIMER; }

}

int CStandinThread::TryThreadMessage(msgObject& msg)
{
    if (!IsFromRuntime(msg.id))
        standin_record("%s < %s 0x%X %d %d%s", m_program.c_str(), m_name.c_str(), msg.id,
                       static_cast<int>(msg.wParam), static_cast<int>(msg.lParam), Printable(msg).c_str());
    return Handle(msg);
}

void CStandinThread::RunOnThisThread()
{
    chProcessLocal* process = uCSystemShareHelpergetGlobalObject();
    if (!process->CreateLocalThread(this))
        return;
    AfterThreadLaunched();
    Run();
    process->DestroyLocalThread(this);
}

void CStandinThread::Post(uint32_t id, int wParam, int lParam, const std::string& data) const
{
    standin_record("%s > 0x%X %d %d%s", m_program.c_str(), id, wParam, lParam, Printable(data).c_str());
    msgPostMsgToThreadEx(msgGetThreadByName(kPhone), id, wParam, lParam, static_cast<int>(data.size()), data.data());
}

int CStandinThread::Send(uint32_t id, int wParam, int lParam, const std::string& data) const
{
    const int reply = msgSendMsgToThreadTimeoutEx(msgGetThreadByName(kPhone), id, wParam, lParam,
                                                  static_cast<int>(data.size()), data.data(), -1);
    standin_record("%s > 0x%X %d %d%s = %d", m_program.c_str(), id, wParam, lParam, Printable(data).c_str(), reply);
    return reply;
}
