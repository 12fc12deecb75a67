#include "AccountDND.h"
#include "Menu.h"

bool CAccountDND::ReloadConfig()
{
    for (int account = 0; account < SIP_LINES; ++account)
        LoadDNDData(m_data[account], account);
    return true;
}

bool CAccountDND::SaveDNDData(int account)
{
    const std::vector<int> accounts = AccountsOf(account);
    for (const int each : accounts)
        StoreDNDData(m_data[each], each);
    return !accounts.empty();
}

bool CAccountDND::Switch(int account, bool on, bool save)
{
    bool changed = false;
    for (const int each : AccountsOf(account))
        changed = m_data[each].SetDNDData(on, nullptr, nullptr) || changed;
    if (changed && save)
        SaveDNDData(account);
    return changed;
}

int CAccountDND::ProcessDNDKeyPress()
{
    NS_MENU::CMenuController::GetInstance()->EnterPageByType(MENU_ACCOUNT_DND, 0, true);
    return 2;
}

CDNDData* CAccountDND::GetDNDData(int account) { return IsAccount(account) ? &m_data[account] : nullptr; }
