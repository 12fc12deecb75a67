#include "SingleSession.h"
#include "Account.h"
#include "ActionUR.h"
#include "Bluetooth.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "CallLog.h"
#include "Routines/BaseRoutine.h"
#include "trace.h"

// The number that a call was placed to stays in the log when the far end is known by nothing better.
static const SipUserInfo& LoggedParty(const CCallInfo& info)
{
    const bool keepOriginal = !info.m_tOriginalRemoteInfo.m_strNumber.empty() &&
                              info.m_tRemoteInfo.m_strDisplayName.empty() && info.m_eCallOutType != CALLOUT_PICKUP;
    return keepOriginal ? info.m_tOriginalRemoteInfo : info.m_tRemoteInfo;
}

// A call that was picked up is one that came in.
static CALL_TYPE LoggedType(const CCallInfo& info)
{
    const std::string& number = info.m_tRemoteInfo.m_strNumber;
    const bool answered = info.m_eCallOutType == CALLOUT_PICKUP && info.m_eCallType == CALL_TYPE_OUT &&
                          !number.empty() && number != info.m_tOriginalRemoteInfo.m_strNumber;
    return answered ? CALL_TYPE_IN : info.m_eCallType;
}

void CSingleSession::SaveCallLog(CCallInfo* info, const std::string& forwardName, const std::string& forwardNumber)
{
    if (!info || !info->m_bSaveCallLog || !info->m_pSipAccount || info->m_eCallType == CALL_TYPE_NONE)
        return;
    if (info->m_eCallType == CALL_TYPE_MISSED)
        info->SendActionURL(AU_MISSED_CALL, this);
    if (info->m_eCallOutType == CALLOUT_PICKUP && info->m_bCallFailed) {
        app_log(MODULE_TALK, 6, "[TALK] nothing was picked up: no call log entry\n");
        return;
    }

    const CAccount& account = info->m_pChosenAccount ? *info->m_pChosenAccount : *info->m_pSipAccount;
    const SipUserInfo& remote = LoggedParty(*info);
    CallLogAddItemData log;
    log.type = LoggedType(*info);
    log.startTime = info->m_tStartTime;
    log.duration = info->m_iCallDuration;
    log.localUser = account.GetUserName();
    log.localServer = account.GetServerName();
    log.remoteName = remote.m_strDisplayName;
    log.remoteNumber = remote.m_strNumber;
    log.remoteServer = remote.m_strServer;
    if (log.type == CALL_TYPE_FORWARDED) {
        log.forwardName = forwardName;
        log.forwardNumber = forwardNumber;
        log.accountServer = info->m_pSipAccount->GetServerName();
    }
    SaveCallLogEntry(log);
}

void CSingleSession::BeforeDelSession()
{
    if (CCallInfo* info = GetCallInfo(); info->m_bSaveCallLog) {
        info->SetCallDuration(GetTalkDurationSec());
        SaveCallLog(info, "", "");
    }
    if (CBaseRoutine* routine = GetRoutine()) {
        routine->StopTalkBeforeDelete();
        if (routine->GetRoutineState() != ROUTINE_DIALING)
            Bluetooth_EndCall();
    }
    CBaseSession::BeforeDelSession();
}
