#include "absent.h"

#include "TalkRoutine.h"

bool CTalkRoutine::ProcessNoBindDsskey(CDssKey* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::ProcessFocusSessionInDsskey(CDssKeyBindSession* key, bool& update)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::IsAllowTran()
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::IsAllowConf()
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::IsAllowAddToConf()
{
    Absent(__func__);
    return {};
}

void CTalkRoutine::EstablishTran()
{
    Absent(__func__);
}

void CTalkRoutine::EstablishAttendedSession(const std::string& number)
{
    Absent(__func__);
}

void CTalkRoutine::AttendedTransfer(CSingleSession* target)
{
    Absent(__func__);
}

void CTalkRoutine::SemiAttendedTransfer(CSingleSession* target)
{
    Absent(__func__);
}

void CTalkRoutine::BlindTransfer(const std::string& number)
{
    Absent(__func__);
}

bool CTalkRoutine::TransferToSession(int sessionId)
{
    Absent(__func__);
    return {};
}

bool CTalkRoutine::TransferViaDSSkey(CDssKey* key)
{
    Absent(__func__);
    return {};
}

void CTalkRoutine::AlertForTransFailed(bool shortAlert)
{
    Absent(__func__);
}

void CTalkRoutine::ExitTransFailedAlert()
{
    Absent(__func__);
}

void CTalkRoutine::EstablishNewDial(bool conf)
{
    Absent(__func__);
}

void CTalkRoutine::EstablishConf()
{
    Absent(__func__);
}

void CTalkRoutine::ParkFailed(const std::string& reason)
{
    Absent(__func__);
}

bool CTalkRoutine::ExitParkFailed()
{
    Absent(__func__);
    return {};
}

void CTalkRoutine::EnterPreTran()
{
    Absent(__func__);
}

void CTalkRoutine::EnterRecall()
{
    Absent(__func__);
}

void CTalkRoutine::EstablishNetworkConf(CSingleSession* other)
{
    Absent(__func__);
}

void CTalkRoutine::EstablishPark()
{
    Absent(__func__);
}

void CTalkRoutine::ExitPrePark()
{
    Absent(__func__);
}
