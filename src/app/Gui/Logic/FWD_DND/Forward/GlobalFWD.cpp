#include "GlobalFWD.h"
#include "Common/AwayBridge.h"
#include "Menu.h"
#include "configParser.h"
#include "trace.h"

constexpr int kPhone = -1;

// For the next On().
static void RememberKinds(int kinds)
{
    if (kinds)
        configParser_SetConfigInt("ForwardTypeLastSaved", kinds);
}

bool CGlobalFWD::ReloadConfig()
{
    const int before = m_data.GetForwardType();
    m_data.RemainFwdType();
    for (const ForwardSettings& kind : kForwardSettings)
        LoadForwardElem(kind.id, m_data, kPhone);
    const int now = m_data.GetForwardType();
    RememberKinds(now ? now : before);
    return true;
}

bool CGlobalFWD::SaveForwardData(int)
{
    for (const ForwardSettings& kind : kForwardSettings)
        if (m_data.GetChangedType() & kind.id)
            SaveForwardElem(kind.id, m_data, kPhone);
    RememberKinds(m_data.GetForwardType());
    return true;
}

bool CGlobalFWD::Off(int, bool save)
{
    m_data.RemainFwdType();
    bool changed = false;
    for (const ForwardSettings& kind : kForwardSettings)
        changed = m_data.SetForwardElem(kind.id, false, nullptr, nullptr, nullptr) || changed;
    if (changed && save)
        SaveForwardData(ALL_ACCOUNTS);
    return true;
}

bool CGlobalFWD::On()
{
    if (m_data.GetForwardType()) {
        app_log(MODULE_AWAY, 6, "FWD: Global FWD has been ON !\n");
        return false;
    }
    int kinds = configParser_GetConfigInt("ForwardTypeLastSaved");
    if (kinds < 1 || kinds > FORWARD_ALL)
        kinds = FORWARD_ALWAYS;
    m_data.RemainFwdType();
    bool changed = false;
    const ForwardSettings* incomplete = nullptr;        // the first without a target
    for (const ForwardSettings& kind : kForwardSettings) {
        if (!(kinds & kind.id))
            continue;
        if (!m_data.GetForwardElem(kind.id)->target.empty())
            changed = m_data.SetForwardElem(kind.id, true, nullptr, nullptr, nullptr) || changed;
        else if (!incomplete)
            incomplete = &kind;
    }
    if (changed)
        SaveForwardData(ALL_ACCOUNTS);
    if (!incomplete) {
        app_log(MODULE_AWAY, 6, "FWD: Restore Success !\n");
        return true;
    }
    app_log(MODULE_AWAY, 6, "FWD: FWDType[%d] Need Set Target !\n", incomplete->id);
    NS_MENU::CMenuController::GetInstance()->EnterPageByType(MENU_FORWARD, int(incomplete - kForwardSettings), true);
    return true;
}

int CGlobalFWD::ProcessFWDKeyPress()
{
    if (GetForwardType(NS_FD_EI::DefaultAccountID()))
        Off(ALL_ACCOUNTS, true);
    else
        On();
    return 1;
}
