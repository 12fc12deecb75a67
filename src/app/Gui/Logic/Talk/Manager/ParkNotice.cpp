// Parked calls: notices of calls that are parked on a line, and failures to park.
#include "AccountManager.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "DeviceLib.h"
#include "Routines/ParkNotifyRoutine.h"
#include "Routines/TalkRoutine.h"
#include "SessionManager.h"
#include "TalklogicManager.h"
#include "configParser.h"
#include "messageData.h"

// A line has one notice at most.
static CSingleSession* FindNotice(const CSessionManager& sessions, int accountId)
{
    return sessions.FindCall([=](CSingleSession* session) {
        const auto* routine = routineOf<CParkNotifyRoutine>(session);
        return routine && routine->GetBindAccount() && routine->GetBindAccount()->GetAccountId() == accountId;
    });
}

// wParam is the call id for a failed parking, else the account id. An lParam of 1 announces a
// parked call, other values end the notice. The reply is 1 in every case; the screen is redrawn
// only if something changed.
int CTalklogicManager::ProcessCallParkNotifyMsg(msgObject& msg)
{
    if (msg.id == CALLPARK_FAILED) {
        auto* talk = dynamic_cast<CTalkRoutine*>(Sessions().FindRoutineByCallID(static_cast<int>(msg.wParam)));
        if (!talk)
            return 1;
        talk->ParkFailed(textOf(msg));
    } else if (msg.lParam == 1) {
        if (EnterCallParkNotify(msg) != 1)
            return 1;
    } else if (CBaseSession* notice = FindNotice(Sessions(), static_cast<int>(msg.wParam))) {
        notice->HangUp();
    } else {
        return 1;
    }
    UpdateWnd(UPDATE_ALL);
    return 1;
}

// "number", NUL, "name", NUL
static DataParkNotify ParkedCall(msgObject& msg)
{
    DataParkNotify parked;
    parked.m_strNumber = textOf(msg);
    // Example: "701", NUL, "Bob", NUL has 8 bytes. The name starts at 3 + 1 = 4 and 4 bytes are
    // left, of which strnlen counts 3. If nothing is left the name stays empty, and a missing last
    // NUL does no harm.
    const int after = static_cast<int>(parked.m_strNumber.size()) + 1;
    const int rest = msg.GetExtraSize() - after;
    if (rest > 0) {
        const char* name = static_cast<const char*>(msg.GetExtraData()) + after;
        parked.m_strDisplayName.assign(name, strnlen(name, rest));
    }
    return parked;
}

int CTalklogicManager::EnterCallParkNotify(msgObject& msg)
{
    if (!msg.GetExtraData())
        return 0;
    CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(static_cast<int>(msg.wParam));
    if (!account)
        return 404;
    // Looked up before the new session exists, as a later search could find the new notice
    // instead.
    CSingleSession* const former = FindNotice(Sessions(), account->GetAccountId());
    const DataParkNotify parked = ParkedCall(msg);
    if (former && routineOf<CParkNotifyRoutine>(former)->Shows(parked))
        return 0;                               // the server has repeated the message
    CloseEndedCalls();
    CSingleSession* session = Sessions().NewSession();
    if (!session)
        return GetRefuseCode("NormalRefuseCode");
    CCallInfo* info = session->GetCallInfo();
    info->m_eCallType = CALL_TYPE_PARK_NOTIFY;
    info->m_tStartTime = netGetLocalTime();
    info->m_pSipAccount = account;
    info->m_tRemoteInfo = {parked.m_strNumber, parked.m_strDisplayName, ""};
    session->EnterRoutine(ROUTINE_PARK_NOTIFY, parked);
    m_callInIntercom = false;
    // The old notice goes only once the new one is up. If NewSession fails, the old one stays.
    if (former)
        former->HangUp();
    // The notice takes the focus only when it is alone, so it does not push aside a call in
    // progress.
    if (Sessions().GetSessionListSize(true) == 1)
        Sessions().SetFocusSession(session);
    ExitOtherModule();
    return 1;
}
