#include "DNDData.h"
#include "ActionUR.h"
#include "Common/AwayBridge.h"
#include "DNDMng.h"
#include "phonekit.h"

bool CDNDData::SetDNDData(bool on, const char* onCode, const char* offCode)
{
    bool changed = on != m_on;
    if (changed) {
        m_on = on;
        m_codes.SetSendFlag(on);
        AddSyncSendTypes(SYNC_SEND_ALL);
    }
    changed = m_codes.SetOnCode(onCode) || changed;
    changed = m_codes.SetOffCode(offCode) || changed;
    if (changed)
        AddSyncSendTypes(SYNC_SEND_CODE);
    return changed;
}

void CDNDData::SyncToServer(int account)
{
    CDNDMng::GetInstance()->SetSyncStatus(account, false);      // the phone rejects calls until the server confirms
    NS_FD_EI::SyncToServer(FEATURE_SYNC_DND, account, nullptr);
}

void CDNDData::SendFeatureCode(int account)
{
    if (m_on)
        CFeatureCode::GetInstance()->SendOnCode(account, m_codes);
    else
        CFeatureCode::GetInstance()->SendOffCode(account, m_codes);
}

void CDNDData::SendActionURL(int account)
{
    ActionUR_SendUrlAndData(m_on ? AU_OPEN_DND : AU_CLOSE_DND, GetAccountUrlData(account));
}
