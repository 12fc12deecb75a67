#include "GlobalFWD.h"
#include "AwayBridge.h"
#include "Menu.h"
#include "configParser.h"
#include "trace.h"

// The settings of one kind
struct Keys {
    ForwardType kind;
    const char *on, *target, *onCode, *offCode;
    const char* ringCount;                      // only of no answer
    int page;                                   // where its target is entered, in MENU_FORWARD
};
static constexpr Keys kKeys[] = {
    {FORWARD_ALWAYS, "AlwaysForwardSwitch", "AlwaysForwardTarget", "AlwaysForwardOnCode", "AlwaysForwardOffCode",
     nullptr, 0},
    {FORWARD_BUSY, "BusyForwardSwitch", "BusyForwardTarget", "BusyForwardOnCode", "BusyForwardOffCode", nullptr, 1},
    {FORWARD_NO_ANSWER, "NoAnswerForwardSwitch", "NoAnswerForwardTarget", "NoAnswerForwardOnCode",
     "NoAnswerForwardOffCode", "NoAnswerForwardDelayTime", 2},
};

static const Keys& KeysOf(ForwardType kind) { return kKeys[kind == FORWARD_ALWAYS ? 0 : kind == FORWARD_BUSY ? 1 : 2]; }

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
    for (const Keys& keys : kKeys)
        LoadForwardElem(keys.kind, m_data);
    const int now = m_data.GetForwardType();
    RememberKinds(now ? now : before);
    return true;
}

void CGlobalFWD::LoadForwardElem(ForwardType type, CFWDData& data)
{
    const Keys& keys = KeysOf(type);
    const Code_Info_s codes{configParser_GetConfigString(keys.onCode), configParser_GetConfigString(keys.offCode)};
    const int ringCount = keys.ringCount ? configParser_GetConfigInt(keys.ringCount) : 0;
    data.SetForwardElem(type, configParser_GetConfigInt(keys.on) == 1,
                        configParser_GetConfigString(keys.target).c_str(), &codes,
                        keys.ringCount ? &ringCount : nullptr);
}

bool CGlobalFWD::SaveForwardData(int)
{
    for (const Keys& keys : kKeys)
        if (m_data.GetChangedType() & keys.kind)
            SaveForwardElem(keys.kind, m_data);
    RememberKinds(m_data.GetForwardType());
    return true;
}

void CGlobalFWD::SaveForwardElem(ForwardType type, const CFWDData& data)
{
    const Keys& keys = KeysOf(type);
    const FWDElem& element = *data.GetForwardElem(type);
    configParser_SetConfigInt(keys.on, element.on);
    configParser_SetConfigString(keys.target, element.target.c_str());
    configParser_SetConfigString(keys.onCode, element.codes.GetOnCode().c_str());
    configParser_SetConfigString(keys.offCode, element.codes.GetOffCode().c_str());
    if (keys.ringCount)
        configParser_SetConfigInt(keys.ringCount, element.ringCount);
}

bool CGlobalFWD::Off(int, bool save)
{
    m_data.RemainFwdType();
    bool changed = false;
    for (const Keys& keys : kKeys)
        changed = m_data.SetForwardElem(keys.kind, false, nullptr, nullptr, nullptr) || changed;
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
    const Keys* incomplete = nullptr;           // the first without a target
    for (const Keys& keys : kKeys) {
        if (!(kinds & keys.kind))
            continue;
        if (!m_data.GetForwardElem(keys.kind)->target.empty())
            changed = m_data.SetForwardElem(keys.kind, true, nullptr, nullptr, nullptr) || changed;
        else if (!incomplete)
            incomplete = &keys;
    }
    if (changed)
        SaveForwardData(ALL_ACCOUNTS);
    if (!incomplete) {
        app_log(MODULE_AWAY, 6, "FWD: Restore Success !\n");
        return true;
    }
    app_log(MODULE_AWAY, 6, "FWD: FWDType[%d] Need Set Target !\n", incomplete->kind);
    NS_MENU::CMenuController::GetInstance()->EnterPageByType(MENU_FORWARD, incomplete->page, true);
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
