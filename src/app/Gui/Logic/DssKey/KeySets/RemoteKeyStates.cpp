// The states of watched parties: the SIP client reports those of all keys at once, often several times in a row.
#include <algorithm>
#include <cstring>
#include "DssKeyBLF.h"
#include "DssKeyManager.h"
#include "messages.h"
#include "trace.h"

void CDssKeyManager::QueryBLFStatus()
{
    msgPostMsgToThread(msgGetThreadByName("app_sipServer"), SIP_REQ_QUERY_KEYS, 0, 0);
}

void CDssKeyManager::SetCableConnected(bool connected)
{
    m_bQueryBLF = connected;
    if (connected)
        QueryBLFStatus();
    else
        ReSetRemoteStatus();
}

void CDssKeyManager::ProcessRemoteStatus(msgObject& msg)
{
    if (msg.GetExtraSize() < static_cast<int>(sizeof m_vRemoteStates)) {
        app_log(MODULE_KEYS, 4, "only %d key states\n", msg.GetExtraSize());
        return;
    }
    memcpy(m_vRemoteStates, msg.GetExtraData(), sizeof m_vRemoteStates);
    m_vSettle.Start(300);
    if (!m_vLongWait.IsRunning())
        m_vLongWait.Start(1000);
}

bool CDssKeyManager::OnRemoteStatusTimer(uintptr_t timer)
{
    if (!m_vSettle.Is(timer) && !m_vLongWait.Is(timer))
        return false;
    UpdateRemoteStatus();
    return true;
}

void CDssKeyManager::UpdateRemoteStatus()
{
    m_vSettle.Cancel();
    m_vLongWait.Cancel();
    UpdateRemoteStatusByModule(GetPhoneKeys(), 0, DSSKEYINFO::kPhoneKeys);
    for (int i = 0; i < m_iEXPNum; ++i)
        UpdateRemoteStatusByModule(*GetDssKeyModule(m_eEXPType, i), DSSKEYINFO(m_eEXPType, 0, i).GetAbsoluteIndex(),
                                   DSSKEYINFO::kModuleKeys);
}

// The keys have these states: so many, from the first.
void CDssKeyManager::UpdateRemoteStatusByModule(const CDssKeyModule& module, int first, int count) const
{
    for (int i = 0; i < count; ++i) {
        CDssKey* key = module.GetDSSKey(i);
        if (key && key->GetDsskeyType() != DSSKEY_BLFLIST)      // these follow their list
            key->UpdateRemoteStatus(m_vRemoteStates[first + i]);
    }
}

void CDssKeyManager::ReSetRemoteStatus()
{
    std::fill(std::begin(m_vRemoteStates), std::end(m_vRemoteStates), CN_BLF_STATUS_UNKOWN);
    UpdateRemoteStatus();
    for (CDssKeyBLFList* key : GetKeys<CDssKeyBLFList>())
        key->ResetDsskeyInfo();
}
