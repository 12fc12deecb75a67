#include "DNDData.h"
#include "ActionUR.h"
#include "AwayBridge.h"
#include "phonekit.h"

bool CDNDData::SetDNDData(bool on, const char* onCode, const char* offCode)
{
    bool changed = on != m_bOn;
    if (changed) {
        m_bOn = on;
        m_vCodes.SetSendFlag(on);
        AddSyncSendTypes(SYNC_SEND_ALL);
    }
    changed = m_vCodes.SetOnCode(onCode) || changed;
    changed = m_vCodes.SetOffCode(offCode) || changed;
    if (changed)
        AddSyncSendTypes(SYNC_SEND_CODE);
    return changed;
}

void CDNDData::SyncToServer(int account) { NS_FD_EI::SyncToServer(FEATURE_SYNC_DND, account, nullptr); }

void CDNDData::SendFeatureCode(int account)
{
    if (m_bOn)
        CFeatureCode::GetInstance()->SendOnCode(account, m_vCodes.Of(account));
    else
        CFeatureCode::GetInstance()->SendOffCode(account, m_vCodes.Of(account));
}

void CDNDData::SendActionURL(int account)
{
    ActionUR_SendUrlAndData(m_bOn ? AU_OPEN_DND : AU_CLOSE_DND, GetAccountUrlData(account));
}
