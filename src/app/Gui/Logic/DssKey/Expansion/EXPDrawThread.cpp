#include "absent.h"

#include "EXPDrawThread.h"

int CEXPDrawThread::TryThreadMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int CEXPDrawThread::OnIdle(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int CEXPDrawThread::OnEXPMsgCtrl(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int CEXPDrawThread::MapGradMode(int gradient)
{
    Absent(__func__);
    return {};
}

int CEXPDrawThread::MapDisplayPosition(int position)
{
    Absent(__func__);
    return {};
}
