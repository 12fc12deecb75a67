#include "GlobalDND.h"
#include <algorithm>
#include "Common/AwayBridge.h"

constexpr int kPhone = -1;

// An account keeps the state that its server has reported, until the phone's own state changes.
bool CGlobalDND::ReloadConfig()
{
    const bool wasOn = m_phone.IsOn();
    if (!LoadDNDData(m_phone, kPhone))
        return false;
    const CCodeInfo& codes = m_phone.GetCodes();
    for (CDNDData& line : m_lines)
        line.SetDNDData(m_phone.IsOn() == wasOn ? line.IsOn() : !wasOn, codes.GetOnCode().c_str(),
                        codes.GetOffCode().c_str());
    return true;
}

// If all accounts in use have the same state, the phone and the unused ones get it, too.
void CGlobalDND::SyncWithAccounts()
{
    const std::vector<int> used = AccountsInUse();
    const bool on = m_lines[used.front()].IsOn();
    if (!std::all_of(used.begin(), used.end(), [=](int account) { return m_lines[account].IsOn() == on; }))
        return;
    m_phone.SetDNDData(on, nullptr, nullptr);
    for (CDNDData& line : m_lines)
        line.SetDNDData(on, nullptr, nullptr);
}

bool CGlobalDND::SaveDNDData(int)
{
    SyncWithAccounts();
    StoreDNDData(m_phone, kPhone);
    return true;
}

bool CGlobalDND::ApplyPhoneRules(int account, int)
{
    return GetDNDData(account)->SetDNDData(m_phone.IsOn(), nullptr, nullptr);
}

bool CGlobalDND::Switch(int, bool on, bool save)
{
    const bool changed = CBaseDND::Switch(ALL_ACCOUNTS, on, false);
    SyncWithAccounts();
    if (changed && save)
        StoreDNDData(m_phone, kPhone);
    return changed;
}

int CGlobalDND::ProcessDNDKeyPress()
{
    Switch(ALL_ACCOUNTS, !IsDNDOn(NS_FD_EI::DefaultAccountID()), true);
    return 1;
}

CDNDData* CGlobalDND::GetDNDData(int account)
{
    return account >= 0 && account < SIP_LINES ? &m_lines[account] : &m_phone;
}
