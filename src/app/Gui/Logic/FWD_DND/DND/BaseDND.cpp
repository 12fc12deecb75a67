/*
 * Holds the do-not-disturb state of the lines and moves it between memory and settings. Switch
 * changes one account or all and saves if asked to; SyncDNDData changes a single account and saves
 * whenever the state is new. Neither sends anything from here.
 */
#include "BaseDND.h"
#include "AwaySettings.h"
#include "trace.h"

CDNDData* CBaseDND::GetDNDData(int account) { return IsAccount(account) ? &m_lines[account] : nullptr; }

bool CBaseDND::Switch(int account, bool on, bool save)
{
    bool changed = false;
    // The call stands before the ||, so it is made for every account even after one has changed.
    for (const int each : AccountsOf(account))
        changed = m_lines[each].SetDNDData(on, nullptr, nullptr) || changed;
    if (changed && save)
        SaveDNDData(account);
    return changed;
}

bool CBaseDND::IsDNDOn(int account)
{
    const CDNDData* data = GetDNDData(account);
    // An invalid account counts as off.
    return data && data->IsOn();
}

bool CBaseDND::LoadDNDData(CDNDData& data, int account)
{
    // Reads the same three settings that StoreDNDData writes; any status other than 0 means on.
    return data.SetDNDData(configParser_GetConfigInt(AwaySettingOf(account, "DndStatus")) != 0,
                           configParser_GetConfigString(AwaySettingOf(account, "DndOnCode")).c_str(),
                           configParser_GetConfigString(AwaySettingOf(account, "DndOffCode")).c_str());
}

void CBaseDND::StoreDNDData(const CDNDData& data, int account)
{
    configParser_SetConfigInt(AwaySettingOf(account, "DndStatus"), data.IsOn());
    configParser_SetConfigString(AwaySettingOf(account, "DndOnCode"), data.GetCodes().GetOnCode());
    configParser_SetConfigString(AwaySettingOf(account, "DndOffCode"), data.GetCodes().GetOffCode());
}

bool CBaseDND::SyncDNDData(int account, bool on)
{
    CDNDData* data = GetDNDData(account);
    if (!data) {
        app_log(MODULE_AWAY, 6, "Unexpected NULL pointer ! File:[%s] Line:[%d]\n", __FILE__, __LINE__);
        return false;
    }
    // An unchanged state is not written again, and false tells the caller so.
    if (!data->SetDNDData(on, nullptr, nullptr))
        return false;
    SaveDNDData(account);
    return true;
}
