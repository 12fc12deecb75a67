/*
 * Keeps do-not-disturb separately for each line: settings are loaded and saved line by line, and a
 * key press opens the account menu and switches nothing itself.
 */
#include "AccountDND.h"
#include "Menu.h"

bool CAccountDND::ReloadConfig()
{
    for (int account = 0; account < SIP_LINES; ++account)
        LoadDNDData(m_lines[account], account);
    return true;
}

bool CAccountDND::SaveDNDData(int account)
{
    const std::vector<int> accounts = AccountsOf(account);
    for (const int each : accounts)
        StoreDNDData(m_lines[each], each);
    return !accounts.empty();
}

int CAccountDND::ProcessDNDKeyPress()
{
    NS_MENU::CMenuController::GetInstance()->EnterPageByType(MENU_ACCOUNT_DND, 0, true);
    return 2;
}
