#include "CaptureService.h"

#include <filesystem>
#include "etlFile.h"
#include "messageData.h"
#include "messages.h"

int CCaptureService::Handle(msgObject& msg)
{
    static constexpr MessageHandler<CCaptureService> kHandlers[] = {
        {PCAP_MSG_START,     &CCaptureService::OnStart},
        {PCAP_MSG_STOP,      &CCaptureService::OnStop},
        {PCAP_MSG_GET_STATE, &CCaptureService::OnGetState},
        {PCAP_MSG_SAVE,      &CCaptureService::OnSave},
    };
    return HandleByTable(*this, kHandlers, msg);
}

void CCaptureService::OnStart(msgObject&) { m_capturing = true; }

void CCaptureService::OnStop(msgObject&) { m_capturing = false; }

void CCaptureService::OnGetState(msgObject& msg) { msg.ReplyMessage(m_capturing); }

// Resolves links and ".." first, so that nothing outside "/tmp/" is written.
int CCaptureService::OnSave(msgObject& msg)
{
    static constexpr uint32_t kFileHeader[] = {0xA1B2C3D4, 0x00040002, 0, 0, 65535, 1};
    std::error_code error;
    const std::string path = std::filesystem::weakly_canonical(textOf(msg), error);
    return !error && path.rfind("/tmp/", 0) == 0 && etlWriteBinFile(path.c_str(), kFileHeader, sizeof kFileHeader);
}
