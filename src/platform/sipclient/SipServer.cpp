#include "SipServer.h"

#include "messages.h"
#include "sipControl.h"

CSipServer::CSipServer() : CSipThread("app_sipServer", m_vTable)
{
    constexpr uint8_t kUnknown = 3;
    m_vKeys.fill(kUnknown);
    for (int line = 0; line < kSipLines; ++line)
        m_vLines.push_back(std::make_unique<CSipLine>(line, m_vTable, *this));
    m_vLines.push_back(std::make_unique<CSipLine>(kPstnLine, m_vTable, *this));
}

int CSipServer::AfterThreadLaunched()
{
    for (const auto& line : m_vLines)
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

int CSipServer::OnQueryKeys(msgObject&)
{
    TellKeys();
    return 1;
}

void CSipServer::TellKeys() { Post(PHONE_MSG_BLF_STATUS_UPDATE, 0, 0, BytesOf(m_vKeys)); }
