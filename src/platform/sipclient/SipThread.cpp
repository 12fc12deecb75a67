/*
 * Reports to the phone how a call went on, and splits the SIP statuses that settings and commands
 * give as text.
 */
#include "SipThread.h"

#include <sstream>
#include "PhoneRecords.h"
#include "messages.h"
#include "standin.h"

static std::string TextOrNothing(const std::string& text) { return text.empty() ? text : WithNul(text); }

void CSipThread::Establish(const Call& call) { Post(PHONE_MSG_CALL_ESTABLISHED, call.id, 0, VoiceParameters(call)); }

void CSipThread::Fail(const Call& call, int status, const std::string& reason)
{
    // The call leaves the table first, so whoever reacts to the report no longer finds it.
    m_calls.Drop(call.id);
    Post(PHONE_MSG_CALL_FAIL, call.id, status, TextOrNothing(reason));
}

void CSipThread::Finish(const Call& call, const std::string& reason)
{
    m_calls.Drop(call.id);
    Post(PHONE_MSG_CALL_FINISHED, call.id, 0, TextOrNothing(reason));
}

std::string SipSetting(const char* key, const char* fallback) { return standin_get("sip", key, fallback); }

SipStatus::SipStatus(const std::string& text)
{
    std::istringstream words(text);
    // "480" alone leaves the reason empty.
    words >> code >> std::ws;
    std::getline(words, reason);
}
