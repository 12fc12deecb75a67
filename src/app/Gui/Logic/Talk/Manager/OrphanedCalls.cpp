/*
 * Keeps a record of open and answered calls outside the process, for the next start. Save writes
 * it while calls change; after a restart End sends the hang-up requests, and Log moves the
 * answered calls to the call log. Both must run before the first Save of the new process, which
 * would replace the record.
 */
#include "OrphanedCalls.h"
#include <cstdio>
#include <sstream>
#include "Account.h"
#include "CallFunctions.h"
#include "CallInfo.h"
#include "CallLog.h"
#include "Routines/FinishedRoutine.h"
#include "SessionManager.h"
#include "WholeFile.h"
#include "etlFile.h"
#include "messages.h"
#include "trace.h"

constexpr char kFile[] = "/tmp/openCalls";      // per line: thread, request that ends the call, call id

static std::string ListHangUpRequests(const CSessionManager& sessions)
{
    std::ostringstream lines;
    for (CSingleSession* call : sessions.Calls()) {
        if (call->BeMulticastPage() || routineOf<CFinishedRoutine>(call))
            continue;
        const CCallInfo& info = *call->GetCallInfo();
        // A ringing call has to be refused, an answered or outgoing one hung up, so the request is
        // chosen now, while the state is known.
        const bool rings = call->GetSessionState() == SESSION_RINGING;
        if (info.m_pSipAccount && info.m_iCallID != -1 && !info.m_bLost)
            lines << info.m_pSipAccount->GetLineThreadName() << ' ' << (rings ? SIP_REQ_REFUSE : SIP_REQ_HANG_UP) << ' '
                  << info.m_iCallID << '\n';
    }
    return lines.str();
}

void COrphanedCalls::End()
{
    std::istringstream lines(ReadWholeFile(kFile).value_or(""));
    std::string thread;
    unsigned request;
    int callId;
    // A missing file reads as empty text, and the loop does not run. It stops at the first line
    // that does not parse.
    while (lines >> thread >> request >> callId) {
        app_log(MODULE_TALK, 4, "[TALK] end call %d of the previous phoneui\n", callId);
        msgPostMsgToThread(msgGetThreadByName(thread.c_str()), request, callId, 0);
    }
    // Otherwise another start would send the same requests again, perhaps to newer calls.
    remove(kFile);
}

void COrphanedCalls::Log()
{
    const std::list<CallLogAddItemData> talks = CallLog_GetTalks();
    if (talks.empty())
        return;
    for (const CallLogAddItemData& talk : talks)
        SaveCallLogEntry(talk);
    CallLog_SetTalks({});
}

// Each change costs a write to disk, so a display name that arrives later does not count as a change.
void COrphanedCalls::SaveAnswered(const CSessionManager& sessions)
{
    std::list<CallLogAddItemData> talks;
    std::string now;
    for (CSingleSession* call : sessions.Calls()) {
        // The duration also catches a call that was answered but has left the talk state.
        const bool isAnswered = call->IsTalkSession() || call->GetTalkDurationSec() > 0;
        if (!isAnswered || !call->GetCallInfo()->IsLogged())
            continue;
        talks.push_back(call->GetCallInfo()->GetLogEntry());
        now += std::to_string(talks.back().startTime) + ' ' + talks.back().remoteNumber + '\n';
    }
    if (now != m_savedAnswered)
        CallLog_SetTalks(talks);
    m_savedAnswered = now;
}

void COrphanedCalls::Save(const CSessionManager& sessions)
{
    SaveAnswered(sessions);
    const std::string now = ListHangUpRequests(sessions);
    // The text is remembered only after a successful write, so the next Save tries again after a
    // failure.
    if (now != m_savedCalls && etlWriteBinFile(kFile, now.data(), static_cast<int>(now.size())))
        m_savedCalls = now;
}
