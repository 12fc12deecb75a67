#include "GlobalFWD.h"
#include <algorithm>
#include "Common/AwayBridge.h"
#include "Menu.h"
#include "SettingRules.h"
#include "configParser.h"
#include "trace.h"

constexpr int kPhone = -1;

// Stores the kinds that the next On() switches on.
static void SaveLastForwardTypes(int kinds)
{
    if (kinds)
        configParser_SetConfigInt("ForwardTypeLastSaved", kinds);
}

void CGlobalFWD::RemainFwdType()
{
    m_phone.RemainFwdType();
    for (CFWDData& line : m_lines)
        line.RemainFwdType();
}

// An account keeps the rules that its server has reported, until the phone's rule is switched or, while on, changed.
bool CGlobalFWD::ReloadConfig()
{
    const int before = m_phone.GetForwardType();
    RemainFwdType();
    for (const ForwardSettings& kind : kForwardSettings) {
        const FWDElem& rule = *m_phone.GetForwardElem(kind.id);
        const bool wasOn = rule.on;
        LoadForwardElem(kind.id, m_phone, kPhone);
        for (CFWDData& line : m_lines)
            if ((m_phone.GetChangedType() & kind.id) && (wasOn || rule.on || !line.GetForwardElem(kind.id)->on))
                LoadForwardElem(kind.id, line, kPhone);
    }
    const int now = m_phone.GetForwardType();
    SaveLastForwardTypes(now ? now : before);
    return true;
}

// Copies what all accounts in use have in common to the phone, and from there to the unused ones.
void CGlobalFWD::SyncWithAccounts()
{
    const std::vector<int> used = AccountsInUse();
    for (const ForwardSettings& kind : kForwardSettings) {
        const FWDElem& first = *m_lines[used.front()].GetForwardElem(kind.id);
        const auto isSame = [&](auto part) {
            return std::all_of(used.begin(), used.end(), [&](int account) {
                return m_lines[account].GetForwardElem(kind.id)->*part == first.*part;
            });
        };
        const FWDElem& phone = *m_phone.GetForwardElem(kind.id);
        m_phone.SetForwardElem(kind.id, isSame(&FWDElem::on) ? first.on : phone.on,
                               isSame(&FWDElem::target) ? first.target.c_str() : nullptr, nullptr,
                               isSame(&FWDElem::ringCount) ? &first.ringCount : nullptr);
    }
    for (const int account : AccountsOf(ALL_ACCOUNTS))
        if (std::find(used.begin(), used.end(), account) == used.end())
            ApplyPhoneRules(account, FORWARD_ALL);
}

bool CGlobalFWD::ApplyPhoneRules(int account, int kinds)
{
    bool changed = false;
    for (const ForwardSettings& kind : kForwardSettings) {
        if (!(kinds & kind.id))
            continue;
        const FWDElem rule = *m_phone.GetForwardElem(kind.id);
        CFWDData& line = *GetFwdData(account);
        changed = line.SetForwardElem(kind.id, rule.on, rule.target.c_str(), nullptr, &rule.ringCount) || changed;
    }
    return changed;
}

bool CGlobalFWD::SaveForwardData(int)
{
    m_phone.RemainFwdType();
    SyncWithAccounts();
    for (const ForwardSettings& kind : kForwardSettings)
        if (m_phone.GetChangedType() & kind.id)
            SaveForwardElem(kind.id, m_phone, kPhone);
    SaveLastForwardTypes(m_phone.GetForwardType());
    return true;
}

bool CGlobalFWD::Off(int, bool save)
{
    RemainFwdType();
    CBaseFWD::Off(ALL_ACCOUNTS, false);
    if (save)
        SaveForwardData(ALL_ACCOUNTS);
    else
        SyncWithAccounts();
    return true;
}

bool CGlobalFWD::On()
{
    int kinds = configParser_GetConfigInt("ForwardTypeLastSaved");
    if (kinds < 1 || kinds > FORWARD_ALL)
        kinds = FORWARD_ALWAYS;
    RemainFwdType();
    const int defaultLine = NS_FD_EI::DefaultAccountID();
    bool changed = false;
    const ForwardSettings* incomplete = nullptr;        // the first kind without a target
    for (const ForwardSettings& kind : kForwardSettings) {
        const std::string& own = m_phone.GetForwardElem(kind.id)->target;
        const std::string target = own.empty() ? GetFWDELemData(defaultLine, kind.id)->target : own;
        if (!(kinds & kind.id))
            continue;
        if (target.empty())
            incomplete = incomplete ? incomplete : &kind;
        else if (MayForwardTo(target))
            for (CFWDData& line : m_lines)
                changed = line.SetForwardElem(kind.id, true, target.c_str(), nullptr, nullptr) || changed;
    }
    if (changed)
        SaveForwardData(ALL_ACCOUNTS);
    if (!incomplete) {
        app_log(MODULE_AWAY, 6, "FWD: Restore Success !\n");
        return changed;                         // false if all targets are forbidden
    }
    app_log(MODULE_AWAY, 6, "FWD: FWDType[%d] Need Set Target !\n", incomplete->id);
    NS_MENU::CMenuController::GetInstance()->EnterPageByType(MENU_FORWARD, int(incomplete - kForwardSettings), true);
    return true;
}

int CGlobalFWD::ProcessFWDKeyPress()
{
    return GetForwardType(NS_FD_EI::DefaultAccountID()) ? Off(ALL_ACCOUNTS, true) : On();
}

CFWDData* CGlobalFWD::GetFwdData(int account)
{
    return account >= 0 && account < SIP_LINES ? &m_lines[account] : &m_phone;
}
