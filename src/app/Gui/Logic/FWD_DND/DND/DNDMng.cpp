#include "absent.h"

#include "DNDMng.h"

CBaseDND& CDNDMng::GetDNDObject()
{
    return IsCustomMode() ? static_cast<CBaseDND&>(m_vAccounts) : m_vGlobal;
}

CDNDMng::CDNDMng() : CAwayFeature(nullptr, CODE_SEND_TYPE{})
{
    Absent(__func__);
}

CDNDMng* CDNDMng::GetInstance()
{
    static auto* const instance = new CDNDMng;
    return instance;
}

bool CDNDMng::ReloadFeatureConfig()
{
    Absent(__func__);
    return {};
}

void CDNDMng::OnConfigChange(const msgObject& msg)
{
    Absent(__func__);
}

bool CDNDMng::IsDNDOn()
{
    Absent(__func__);
    return {};
}

bool CDNDMng::IsDNDOn(int account)
{
    Absent(__func__);
    return {};
}

bool CDNDMng::On(int account)
{
    Absent(__func__);
    return {};
}

bool CDNDMng::Off(int account, bool save)
{
    Absent(__func__);
    return {};
}

int CDNDMng::ProcessDNDKeyPress()
{
    Absent(__func__);
    return {};
}

bool CDNDMng::SyncDNDData(int account, bool on)
{
    Absent(__func__);
    return {};
}

bool CDNDMng::SetSyncStatus(int account, bool on)
{
    Absent(__func__);
    return {};
}

bool CDNDMng::IsDNDSync(int account) const
{
    Absent(__func__);
    return {};
}

void CDNDMng::OnDefaultAccountChanged()
{
    Absent(__func__);
}

void CDNDMng::OnDNDDataChanged(bool uiChanged, bool modeChanged, int types, int account)
{
    Absent(__func__);
}

void CDNDMng::SetUiSatus(bool on)
{
    Absent(__func__);
}
