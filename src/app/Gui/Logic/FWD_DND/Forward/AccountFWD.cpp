#include "AccountFWD.h"
#include "Menu.h"
#include "etlIni.h"

static constexpr char kFile[] = "/config/user/user.ini";
static constexpr ForwardType kKinds[] = {FORWARD_ALWAYS, FORWARD_BUSY, FORWARD_NO_ANSWER};
static constexpr int kRingCount = 5;

static _HREGISTRY_* SectionOf(int account)
{
    return registryOpen(kFile, ("Account" + std::to_string(account)).c_str());
}

bool CAccountFWD::ReloadConfig()
{
    for (int account = 0; account < SIP_LINES; ++account) {
        CFWDData& data = m_data[account];
        _HREGISTRY_* section = SectionOf(account);
        data.RemainFwdType();
        for (const ForwardType kind : kKinds)
            LoadForwardElem(kind, data, section);
    }
    return true;
}

// Without the section the functions of the registry give the defaults.
void CAccountFWD::LoadForwardElem(ForwardType type, CFWDData& data, _HREGISTRY_* section)
{
    const auto text = [=](FWD_KEY_TYPE word) {
        return std::string(registryGetString(section, GetFWDKeyName(type, word).c_str(), ""));
    };
    const Code_Info_s codes{text(FWD_KEY_ON_CODE), text(FWD_KEY_OFF_CODE)};
    const int ringCount = type == FORWARD_NO_ANSWER
        ? registryGetInt(section, GetFWDKeyName(type, FWD_KEY_TIMEOUT).c_str(), kRingCount) : kRingCount;
    const bool on = registryGetInt(section, GetFWDKeyName(type, FWD_KEY_ENABLE).c_str(), 0) == 1;
    data.SetForwardElem(type, on, text(FWD_KEY_TARGET).c_str(), &codes, &ringCount);
}

bool CAccountFWD::SaveForwardData(int account)
{
    const std::vector<int> accounts = AccountsOf(account);
    bool saved = !accounts.empty();
    for (const int each : accounts) {
        const CFWDData& data = m_data[each];
        if (!data.GetChangedType())
            continue;
        _HREGISTRY_* section = SectionOf(each);
        for (const ForwardType kind : kKinds)
            if (data.GetChangedType() & kind)
                SaveForwardElem(kind, data, section);
        saved = registryFlush(section) && saved;
    }
    return saved;
}

void CAccountFWD::SaveForwardElem(ForwardType type, const CFWDData& data, _HREGISTRY_* section)
{
    const FWDElem& element = *data.GetForwardElem(type);
    const auto name = [=](FWD_KEY_TYPE word) { return GetFWDKeyName(type, word); };
    registrySetInt(section, name(FWD_KEY_ENABLE).c_str(), element.on);
    registrySetString(section, name(FWD_KEY_TARGET).c_str(), element.target.c_str());
    registrySetString(section, name(FWD_KEY_ON_CODE).c_str(), element.codes.GetOnCode().c_str());
    registrySetString(section, name(FWD_KEY_OFF_CODE).c_str(), element.codes.GetOffCode().c_str());
    if (type == FORWARD_NO_ANSWER)
        registrySetInt(section, name(FWD_KEY_TIMEOUT).c_str(), element.ringCount);
}

bool CAccountFWD::Off(int account, bool save)
{
    const std::vector<int> accounts = AccountsOf(account);
    for (const int each : accounts)
        for (const ForwardType kind : kKinds)
            m_data[each].SetForwardElem(kind, false, nullptr, nullptr, nullptr);
    return !accounts.empty() && (!save || SaveForwardData(account));
}

int CAccountFWD::ProcessFWDKeyPress()
{
    NS_MENU::CMenuController::GetInstance()->EnterPageByType(MENU_ACCOUNT_FORWARD, 0, true);
    return 2;
}

CFWDData* CAccountFWD::GetFwdData(int account) { return IsAccount(account) ? &m_data[account] : nullptr; }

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
