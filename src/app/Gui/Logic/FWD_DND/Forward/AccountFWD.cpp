#include "AccountFWD.h"
#include "Menu.h"

bool CAccountFWD::ReloadConfig()
{
    for (int account = 0; account < SIP_LINES; ++account) {
        m_lines[account].RemainFwdType();
        for (const ForwardSettings& kind : kForwardSettings)
            LoadForwardElem(kind.id, m_lines[account], account);
    }
    return true;
}

bool CAccountFWD::SaveForwardData(int account)
{
    const std::vector<int> accounts = AccountsOf(account);
    for (const int each : accounts)
        for (const ForwardSettings& kind : kForwardSettings)
            if (m_lines[each].GetChangedType() & kind.id)
                SaveForwardElem(kind.id, m_lines[each], each);
    return !accounts.empty();
}

int CAccountFWD::ProcessFWDKeyPress()
{
    NS_MENU::CMenuController::GetInstance()->EnterPageByType(MENU_ACCOUNT_FORWARD, 0, true);
    return 2;
}

std::string CAccountFWD::GetFWDKeyName(ForwardType type, FWD_KEY_TYPE word)
{
    if (type == FORWARD_NO_ANSWER && word == FWD_KEY_TIMEOUT)
        return GetFWDComKeyName(word);
    switch (type) {
        case FORWARD_ALWAYS: return "AF_" + GetFWDComKeyName(word);
        case FORWARD_BUSY: return "BF_" + GetFWDComKeyName(word);
        case FORWARD_NO_ANSWER: return "TF_" + GetFWDComKeyName(word);
        default: return GetFWDComKeyName(word);
    }
}

std::string CAccountFWD::GetFWDComKeyName(FWD_KEY_TYPE word)
{
    switch (word) {
        case FWD_KEY_ENABLE: return "Enable";
        case FWD_KEY_TARGET: return "Target";
        case FWD_KEY_ON_CODE: return "On_Code";
        case FWD_KEY_OFF_CODE: return "Off_Code";
        case FWD_KEY_TIMEOUT: return "Timeout";
    }
    return "";
}
