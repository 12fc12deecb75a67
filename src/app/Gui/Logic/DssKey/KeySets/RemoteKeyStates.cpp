// The states of monitored parties: the SIP client reports those of all keys at once, often several times in a row.
#include <algorithm>
#include <cstring>
#include "BLFList/AutoBLFList.h"
#include "DssKeyManager.h"
#include "messages.h"
#include "trace.h"

void CDssKeyManager::QueryBLFStatus()
{
    // The query is only posted to the SIP server's thread. This call returns without new states,
    // and the keys go on showing what they have.
    msgPostMsgToThread(msgGetThreadByName("app_sipServer"), SIP_REQ_QUERY_KEYS, 0, 0);
}

void CDssKeyManager::SetCableConnected(bool connected)
{
    m_queryBLF = connected;
    if (connected)
        QueryBLFStatus();
    else
        ReSetRemoteStatus();
}

void CDssKeyManager::ProcessRemoteStatus(msgObject& msg)
{
    // A short report is dropped whole: memcpy would otherwise read past its data. The earlier
    // states stay in force; extra bytes in a longer report are ignored.
    if (msg.GetExtraSize() < static_cast<int>(sizeof m_remoteStates)) {
        app_log(MODULE_KEYS, 4, "ignored a report of %d remote key states: it is too short\n", msg.GetExtraSize());
        return;
    }
    memcpy(m_remoteStates, msg.GetExtraData(), sizeof m_remoteStates);
    // Each report starts the 300 ms wait anew, but only the first of a series starts the 1000 ms
    // one. With a report every 200 ms the short wait never ends, yet the keys are updated after
    // about a second.
    m_settleTimer.Start(300);
    if (!m_maxWaitTimer.IsRunning())
        m_maxWaitTimer.Start(1000);
}

bool CDssKeyManager::OnRemoteStatusTimer(uintptr_t timer)
{
    if (!m_settleTimer.Is(timer) && !m_maxWaitTimer.Is(timer))
        return false;
    UpdateRemoteStatus();
    return true;
}

void CDssKeyManager::UpdateRemoteStatus()
{
    // Whichever timer fired, both stop, so a series causes one update and the next report begins a
    // full new wait.
    m_settleTimer.Cancel();
    m_maxWaitTimer.Cancel();
    UpdateRemoteStatusByModule(GetPhoneKeys(), 0, DSSKEYINFO::kPhoneKeys);
    for (int i = 0; i < m_expNum; ++i)
        UpdateRemoteStatusByModule(*GetDssKeyModule(m_expType, i), DSSKEYINFO(m_expType, 0, i).GetAbsoluteIndex(),
                                   DSSKEYINFO::kModuleKeys);
}

// Passes the states from number `first` on to the module's keys.
void CDssKeyManager::UpdateRemoteStatusByModule(const CDssKeyModule& module, int first, int count) const
{
    for (int i = 0; i < count; ++i) {
        CDssKey* key = module.GetDSSKey(i);
        if (key && key->GetDsskeyType() != DSSKEY_BLFLIST)      // their list reports these states
            key->UpdateRemoteStatus(m_remoteStates[first + i]);
    }
}

void CDssKeyManager::ReSetRemoteStatus()
{
    // Unknown states go to the keys at once, without the timers.
    std::fill(std::begin(m_remoteStates), std::end(m_remoteStates), CN_BLF_STATUS_UNKOWN);
    UpdateRemoteStatus();
    m_autoLists->ForgetStates();
}
