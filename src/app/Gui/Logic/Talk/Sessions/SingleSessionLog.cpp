#include "SingleSession.h"
#include "Account.h"
#include "ActionUR.h"
#include "Bluetooth.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "CallLog.h"
#include "Routines/BaseRoutine.h"
#include "trace.h"

void CSingleSession::SaveCallLog(const std::string& forwardName, const std::string& forwardNumber)
{
    CCallInfo* const info = GetCallInfo();
    if (!info->IsLogged())
        return;
    if (info->m_eCallType == CALL_TYPE_MISSED)
        info->SendActionURL(AU_MISSED_CALL, this);
    if (info->m_eCallType == CALL_TYPE_MISSED && !info->m_pSipAccount->IsSaveMissCallLog())
        return;
    if (info->m_eCallOutType == CALLOUT_PICKUP && info->m_bCallFailed) {
        app_log(MODULE_TALK, 6, "[TALK] nothing was picked up: no call log entry\n");
        return;
    }

    CallLogAddItemData log = info->GetLogEntry();
    if (log.type == CALL_TYPE_FORWARDED) {
        log.forwardName = forwardName;
        log.forwardNumber = forwardNumber;
    }
    SaveCallLogEntry(log);
}

void CSingleSession::BeforeDelSession()
{
    if (CCallInfo* info = GetCallInfo(); info->m_bSaveCallLog) {
        info->SetCallDuration(GetTalkDurationSec());
        SaveCallLog("", "");
    }
    if (CBaseRoutine* routine = GetRoutine()) {
        routine->StopTalkBeforeDelete();
        if (routine->GetRoutineState() != ROUTINE_DIALING)
            Bluetooth_EndCall();
    }
    CBaseSession::BeforeDelSession();
}
