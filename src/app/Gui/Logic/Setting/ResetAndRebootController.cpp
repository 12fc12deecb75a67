#include "ResetAndRebootController.h"
#include <utility>
#include "AccountManager.h"
#include "CommonAPI.h"
#include "DeviceLib.h"
#include "SessionManager.h"
#include "callcore.h"
#include "etlIni.h"
#include "trace.h"

namespace NS_SETTING {

bool CResetAndRebootController::GetResetData(ResetToFactoryData* data) const
{
    return Fill(data, {m_model.GetResetOption()});
}

void CResetAndRebootController::SetResetData(const ResetToFactoryData& data) { m_model.SetResetOption(data.option); }

bool CResetAndRebootController::RebootNow(int mode)
{
    if (talkLogic_IsInTalk()) {
        app_log(MODULE_SETTINGS, 4, "Warming : Talking now, can't reboot!\n");
        return false;
    }
    if (m_rebootTimer.IsRunning())
        return true;
    m_mode = mode;
    UnregisterLines();
    return true;
}

void CResetAndRebootController::UnregisterLines()
{
    constexpr int kSeconds = 3;
    const int seconds =
        etlGetRegistryInt("/config/system/system.ini", "sipServerOptions", "UnregisterOnReboot", kSeconds);
    if (seconds > 0)
        msgBroadpostThreadMsg(BROAD_MSG_BEFORE_REBOOT, 0, 0);
    m_waitsForCall = false;
    m_rebootTimer.Start(seconds * 1000);
}

int CResetAndRebootController::OnTimer(msgObject& msg)
{
    constexpr int kCallPollMs = 1000;           // interval for checking whether the call has ended
    if (!m_rebootTimer.Is(msg.wParam))
        return 0;
    if (CSessionManager::GetInstance()->IsInUse()) {            // a call has begun since
        if (!std::exchange(m_waitsForCall, true))
            CAccountManager::GetInstance()->RefreshAllLineState();
        m_rebootTimer.Start(kCallPollMs);
        return 1;
    }
    if (m_waitsForCall) {
        UnregisterLines();
        return 1;
    }
    m_rebootTimer.Cancel();
    if (m_resetOption)
        ResetNow(*m_resetOption);
    sysreboot(m_mode);
    return 1;
}

bool CResetAndRebootController::ResetNow(int option)
{
    CommonAPI_ResetToFatory(option);
    return true;
}

}
