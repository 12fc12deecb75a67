#include "WatchDog.h"
#include <algorithm>
#include <utility>
#include "DeviceLib.h"
#include "MessageTable.h"
#include "configParser.h"
#include "messages.h"
#include "trace.h"

CWatchDog* CWatchDog::s_pWatchDog = nullptr;

void CWatchDog::CreateWatchDogThread()
{
    if (s_pWatchDog)
        return;
    s_pWatchDog = new CWatchDog;
    uCSystemShareHelpergetGlobalObject()->LaunchLocalThread(s_pWatchDog);
}

void CWatchDog::DestoryWatchDogThread()
{
    if (!s_pWatchDog)
        return;
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(s_pWatchDog);
    delete std::exchange(s_pWatchDog, nullptr);
}

int CWatchDog::AfterThreadLaunched()
{
    m_monitor.MonitorSection("/config/system/system.ini", "WatchDog", this, &CWatchDog::OnConfigChange);
    Update();
    return 0;
}

int CWatchDog::TryThreadMessage(msgObject& msg)
{
    static constexpr MessageHandler<CWatchDog> kHandlers[] = {
        {MSG_CLOSE_WATCHDOG, &CWatchDog::OnClose},
        {TM_IDLE,            &CWatchDog::OnIdle},
    };
    return HandleByTable(*this, kHandlers, msg);
}

int CWatchDog::OnConfigChange(msgObject&)
{
    Update();
    return 1;
}

void CWatchDog::Update()
{
    const bool enabled = configParser_GetConfigInt("EnableWatchDog") != 0;
    m_iInterval = enabled ? std::clamp(configParser_GetConfigInt("WatchDogTime"), 0, 15) : 0;
    app_log(MODULE_PHONEKIT, 6, "Update WatchDog Interval(%d).\n", m_iInterval);
    if (m_iInterval == 0)
        CloseWatchDog();
    else
        m_timer.SetTimer(m_iInterval * 100, nullptr, this, &CWatchDog::OnTimerOut);
}

int CWatchDog::OnTimerOut(msgObject&)
{
    feed_watch_dog(m_iInterval);
    return 1;
}

// Replies how long the thread may be idle, in ms.
int CWatchDog::OnIdle(msgObject& msg) { return msg.ReplyMessage(m_iInterval > 0 ? m_iInterval * 250 : 1000); }

void CWatchDog::OnClose(msgObject&) { CloseWatchDog(); }

void CWatchDog::CloseWatchDog()
{
    m_iInterval = 0;
    m_timer.KillTimer();
    close_watch_dog();
}
