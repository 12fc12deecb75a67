/*
 * Builds the numbered lines and the PSTN line around one shared call table, registers those that
 * want it once the thread starts, and passes key queries and sipctl's commands to their handlers.
 */
#include "SipServer.h"

#include "messages.h"
#include "sipControl.h"

// The base class only binds its reference here; m_table itself is constructed afterwards, before
// the lines.
CSipServer::CSipServer() : CSipThread("app_sipServer", m_table)
{
    constexpr uint8_t kUnknown = 3;
    m_keys.fill(kUnknown);
    for (int line = 0; line < kSipLines; ++line)
        m_lines.push_back(std::make_unique<CSipLine>(line, m_table, *this));
    m_lines.push_back(std::make_unique<CSipLine>(kPstnLine, m_table, *this));
}

int CSipServer::AfterThreadLaunched()
{
    for (const auto& line : m_lines)
        if (line->ShouldRegister())
            line->Register();
    return 1;
}

int CSipServer::Handle(msgObject& msg)
{
    static constexpr MessageHandler<CSipServer> kHandlers[] = {
        {SIP_REQ_QUERY_KEYS, &CSipServer::OnQueryKeys},
        {SIP_REQ_CONTROL,    &CSipServer::OnControl},
    };
    return HandleByTable(*this, kHandlers, msg);
}

void CSipServer::OnQueryKeys(msgObject&) { TellKeys(); }

void CSipServer::TellKeys() { Post(PHONE_MSG_BLF_STATUS_UPDATE, 0, 0, BytesOf(m_keys)); }
