#include "UrlKeys.h"
#include "DssKeyKinds.h"
#include "callcore.h"
#include "jobrunner.h"
#include "trace.h"

constexpr int kResultTime = 5000, kFlashTime = 300;             // ms

const DssKeyKinds& urlKeyKinds()
{
    static const DssKeyKinds kinds = {
        {DSSKEY_URL,       "URL",        newDssKey<CDssKeyURL>},
        {DSSKEY_URLRECORD, "URL Record", newDssKey<CDssKeyURLRecord>},
    };
    return kinds;
}

bool CDssKeyURL::OnKeyPress()
{
    if (GetValue().empty() || m_result.IsRunning())
        return false;
    auto* request = TaskAction_CreateNetworkFileAction("/tmp/DsskeyURL.txt", TaskAction_WholeUrl(GetValue()).c_str());
    if (!request)
        return false;
    request->SetCheckUrl(true);
    m_request = NS_TA::StartAction<NS_TA::CTaskAction>(request, this);
    return m_request != nullptr;
}

void CDssKeyURL::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    const NS_TA::TaskActionErrorType answer = action->GetTaskActionErrorType();
    app_log(MODULE_KEYS, 6, "URL key %d: answer %d\n", GetDsskeyID(), answer);
    m_request.reset();
    m_result.Start(kResultTime);
    SetURLState(answer == NS_TA::TA_SUCCESS);
    if (!m_green && answer != NS_TA::TA_URL_NOT_OK)
        m_flash.Start(kFlashTime);
}

void CDssKeyURL::SetURLState(bool green)
{
    m_green = green;
    SetLight(green ? KEY_LIGHT_GREEN_FLASH2 : KEY_LIGHT_RED_FLASH2, kFeatureLevel);
}

bool CDssKeyURL::OnTimer(uintptr_t timer)
{
    if (m_flash.Is(timer)) {
        SetURLState(!m_green);
        return true;
    }
    if (!m_result.Is(timer))
        return false;
    m_result.Cancel();
    m_flash.Cancel();
    SetLight(KEY_LIGHT_OFF);
    return true;
}

bool CDssKeyURLRecord::OnKeyPress()
{
    return !GetValue().empty() && talkLogic_Record(GetKeyInfo().GetAbsoluteIndex(), DSSKEY_URLRECORD);
}
