#include "ProvisioningService.h"

#include <filesystem>
#include <sstream>
#include "messageData.h"
#include "messages.h"
#include "standin.h"

int CProvisioningService::Handle(msgObject& msg)
{
    static constexpr MessageHandler<CProvisioningService> kHandlers[] = {
        {AUTOP_MSG_START,      &CProvisioningService::OnStart},
        {AUTOP_MSG_RUN,        &CProvisioningService::OnRun},
        {AUTOP_MSG_GET_STATE,  &CProvisioningService::OnGetState},
        {AUTOP_MSG_APPLY_FILE, &CProvisioningService::OnApplyFile},
    };
    return HandleByTable(*this, kHandlers, msg);
}

void CProvisioningService::OnStart(msgObject&) { Begin(false); }

void CProvisioningService::OnRun(msgObject&) { Begin(true); }

void CProvisioningService::OnGetState(msgObject& msg) { msg.ReplyMessage(!m_runs.empty()); }

int CProvisioningService::OnApplyFile(msgObject& msg)
{
    std::error_code error;
    std::filesystem::copy_file(textOf(msg), "/tmp/standin/provision.cfg",
                               std::filesystem::copy_options::overwrite_existing, error);
    return !error;
}

void CProvisioningService::Begin(bool answer)
{
    m_runs.push_back(answer);
    if (m_runs.size() == 1)
        m_runTime.SetTimer(1000, nullptr, this, &CProvisioningService::OnRunEnded);
}

int CProvisioningService::OnRunEnded(int)
{
    if (m_runs.front()) {
        int success = 0, reboot = 0;
        std::istringstream(standin_get("autop", "result", "1 0")) >> success >> reboot;
        Post(BROAD_MSG_AUTOP_RESULT, success, reboot);
    }
    m_runs.pop_front();
    if (m_runs.empty())
        m_runTime.KillTimer();
    return 1;
}
