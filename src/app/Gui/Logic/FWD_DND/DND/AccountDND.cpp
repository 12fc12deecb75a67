#include "AccountDND.h"
#include "Menu.h"
#include "etlIni.h"

static _HREGISTRY_* SectionOf(int account)
{
    return registryOpen("/config/user/user.ini", ("DNDAccount" + std::to_string(account)).c_str());
}

bool CAccountDND::ReloadConfig()
{
    for (int account = 0; account < SIP_LINES; ++account)
        if (_HREGISTRY_* section = SectionOf(account))
            m_data[account].SetDNDData(registryGetInt(section, "DND", 0) != 0,
                                       registryGetString(section, "DND_On_Code", ""),
                                       registryGetString(section, "DND_Off_Code", ""));
    return true;
}

bool CAccountDND::SaveDNDData(int account)
{
    const std::vector<int> accounts = AccountsOf(account);
    bool saved = !accounts.empty();
    for (const int each : accounts) {
        const CDNDData& data = m_data[each];
        _HREGISTRY_* section = SectionOf(each);
        registrySetInt(section, "DND", data.IsOn());
        registrySetString(section, "DND_On_Code", data.GetCodes().GetOnCode().c_str());
        registrySetString(section, "DND_Off_Code", data.GetCodes().GetOffCode().c_str());
        saved = registryFlush(section) && saved;
    }
    return saved;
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
