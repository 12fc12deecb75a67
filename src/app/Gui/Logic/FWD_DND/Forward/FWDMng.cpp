#include "absent.h"

#include "FWDMng.h"

CBaseFWD& CFWDMng::GetFWDObject()
{
    return IsCustomMode() ? static_cast<CBaseFWD&>(m_vAccounts) : m_vGlobal;
}

CFWDMng::CFWDMng() : CAwayFeature(nullptr, CODE_SEND_TYPE{})
{
    Absent(__func__);
}

CFWDMng* CFWDMng::GetInstance()
{
    static auto* const instance = new CFWDMng;
    return instance;
}

bool CFWDMng::ReloadFeatureConfig()
{
    Absent(__func__);
    return {};
}

void CFWDMng::OnConfigChange(const msgObject& msg)
{
    Absent(__func__);
}

bool CFWDMng::IsForwardOn()
{
    Absent(__func__);
    return {};
}

bool CFWDMng::IsForwardOn(int account, int type)
{
    Absent(__func__);
    return {};
}

const FWDElem* CFWDMng::GetFWDElemData(int account, ForwardType type)
{
    Absent(__func__);
    return {};
}

bool CFWDMng::GetCallForwardTarget(int account, int type, std::string& target)
{
    Absent(__func__);
    return {};
}

bool CFWDMng::ForwardIncomingCall(int account, int call, ForwardType type)
{
    Absent(__func__);
    return {};
}

bool CFWDMng::BeAllowFwdTo(const char* number) const
{
    Absent(__func__);
    return {};
}

bool CFWDMng::Off(int account, bool save)
{
    Absent(__func__);
    return {};
}

int CFWDMng::ProcessFWDKeyPress()
{
    Absent(__func__);
    return {};
}

bool CFWDMng::SyncForwardData(int account, int type, bool on, const std::string& target, int ringCount, bool byServer)
{
    Absent(__func__);
    return {};
}

bool CFWDMng::SetSyncStatus(int account, int type, bool on)
{
    Absent(__func__);
    return {};
}

bool CFWDMng::IsForwardSync(int account, ForwardType type) const
{
    Absent(__func__);
    return {};
}

void CFWDMng::OnDefaultAccountChanged()
{
    Absent(__func__);
}

void CFWDMng::OnFWDDataChanged(bool uiChanged, bool modeChanged, int types, bool updateKeys)
{
    Absent(__func__);
}

void CFWDMng::SetUiSatus(bool on)
{
    Absent(__func__);
}
