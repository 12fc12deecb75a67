#include "absent.h"

#include "WatchDog.h"

void CWatchDog::CreateWatchDogThread()
{
    Absent(__func__);
}

void CWatchDog::DestoryWatchDogThread()
{
    Absent(__func__);
}

int CWatchDog::AfterThreadLaunched()
{
    Absent(__func__);
    return {};
}

int CWatchDog::TryThreadMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

CWatchDog::CWatchDog() : chThreadLocal(nullptr)
{
    Absent(__func__);
}

int CWatchDog::OnConfigChange(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CWatchDog::Update()
{
    Absent(__func__);
}

int CWatchDog::OnTimerOut(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int CWatchDog::OnIdle(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CWatchDog::CloseWatchDog()
{
    Absent(__func__);
}

CWatchDog* CWatchDog::s_pWatchDog{};
