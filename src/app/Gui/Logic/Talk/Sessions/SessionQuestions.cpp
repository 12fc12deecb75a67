#include "absent.h"

#include "SessionManager.h"

bool CSessionManager::IsMaxSessionNum() const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsAllowCreateLocalConf() const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsAllowCreateNewCall() const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsAllowTranTo(CBaseSession* a, CBaseSession* b)
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsTalkingSessionExist() const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsAllSessionHold() const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsAllOtherSessionHold(int id) const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsAllSessionRinging() const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsUnignoredRingSessionExist(const CSingleSession* except) const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsExistRingSessionInVideoConf() const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsIntercomCallExist() const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsNeedPlayCallWaitingTone() const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsCallWaitingToneTimerExistBefore(const CSingleSession* session) const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsOnlyBeTransferInRingback(const CBaseSession* session) const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::IsAnotherSessionParkNotify(int id) const
{
    Absent(__func__);
    return {};
}

bool CSessionManager::BeHavePageOutCall() const
{
    Absent(__func__);
    return {};
}

int CSessionManager::GetConferenceErrorCode() const
{
    Absent(__func__);
    return {};
}
