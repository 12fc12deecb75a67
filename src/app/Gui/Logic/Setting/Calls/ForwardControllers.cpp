#include "ForwardControllers.h"
#include "awaymode.h"
#include "etlIni.h"
#include "etlMessage.h"
#include "messages.h"

namespace NS_SETTING {

// One kind of forwarding: its settings for the phone, and those in an account's section
static constexpr struct ForwardKeys {
    ForwardType type;
    const char *on, *target, *onCode, *offCode, *delay;
    const char *accountOn, *accountTarget, *accountOnCode, *accountOffCode, *accountDelay;
} kKeys[] = {
    {FORWARD_ALWAYS, "AlwaysForwardSwitch", "AlwaysForwardTarget", "AlwaysForwardOnCode", "AlwaysForwardOffCode",
     nullptr, "AF_Enable", "AF_Target", "AF_On_Code", "AF_Off_Code", nullptr},
    {FORWARD_BUSY, "BusyForwardSwitch", "BusyForwardTarget", "BusyForwardOnCode", "BusyForwardOffCode", nullptr,
     "BF_Enable", "BF_Target", "BF_On_Code", "BF_Off_Code", nullptr},
    {FORWARD_NO_ANSWER, "NoAnswerForwardSwitch", "NoAnswerForwardTarget", "NoAnswerForwardOnCode",
     "NoAnswerForwardOffCode", "NoAnswerForwardDelayTime",
     "TF_Enable", "TF_Target", "TF_On_Code", "TF_Off_Code", "Timeout"},
};

static const ForwardKeys* KeysOf(ForwardType type)
{
    for (const ForwardKeys& keys : kKeys)
        if (keys.type == type)
            return &keys;
    return nullptr;
}

static _HREGISTRY_* SectionOf(const char* name, int accountId)
{
    return registryOpen("/config/user/user.ini", (name + std::to_string(accountId)).c_str());
}
static std::string Text(_HREGISTRY_* section, const char* key)
{
    return std::string(registryGetString(section, key, ""));
}

bool CCallForwardController::GetForwardDataByType(ForwardData* data, ForwardType type, int accountId) const
{
    return accountId == -1 ? GetPhoneForwardDataByType(data, type) : GetCustomForwardDataByType(data, type, accountId);
}

bool CCallForwardController::SetForwardDataByType(ForwardType type, const ForwardData& data, int accountId)
{
    const bool written = accountId == -1 ? SetPhoneForwardDataByType(type, data)
                                         : SetCustomForwardDataByType(type, data, accountId);
    if (written)
        msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_FORWARD, 0);
    return written;
}

bool CCallForwardController::IsForwardEnable(ForwardType type, int accountId) const
{
    if (type == FORWARD_ALL)
        return IsAlwaysForwardEnable(accountId) || IsBusyForwardEnable(accountId) || IsNoAnswerForwardEnable(accountId);
    ForwardData data;
    return GetForwardDataByType(&data, type, accountId) && data.on;
}
bool CCallForwardController::IsAlwaysForwardEnable(int accountId) const
{
    return IsForwardEnable(FORWARD_ALWAYS, accountId);
}
bool CCallForwardController::IsBusyForwardEnable(int accountId) const
{
    return IsForwardEnable(FORWARD_BUSY, accountId);
}
bool CCallForwardController::IsNoAnswerForwardEnable(int accountId) const
{
    return IsForwardEnable(FORWARD_NO_ANSWER, accountId);
}

bool CCallForwardController::GetPhoneForwardDataByType(ForwardData* data, ForwardType type) const
{
    const ForwardKeys* keys = KeysOf(type);
    return keys && Fill(data, {ReadNumber(keys->on) != 0, ReadText(keys->target), ReadText(keys->onCode),
                               ReadText(keys->offCode), keys->delay ? ReadNumber(keys->delay) : -1});
}

// Done is what was stored; whether it differed from before does not matter.
bool CCallForwardController::SetPhoneForwardDataByType(ForwardType type, const ForwardData& data)
{
    const ForwardKeys* keys = KeysOf(type);
    if (!keys)
        return false;
    Write(keys->on, data.on);
    Write(keys->target, data.target);
    if (keys->delay)
        Write(keys->delay, data.delay);
    Write(keys->onCode, data.onCode);
    Write(keys->offCode, data.offCode);
    return true;
}

bool CCallForwardController::GetCustomForwardDataByType(ForwardData* data, ForwardType type, int accountId) const
{
    constexpr int kDelay = 5;
    const ForwardKeys* keys = KeysOf(type);
    _HREGISTRY_* section = keys ? SectionOf("Account", accountId) : nullptr;
    return section && Fill(data, {registryGetInt(section, keys->accountOn, 0) == 1, Text(section, keys->accountTarget),
                                  Text(section, keys->accountOnCode), Text(section, keys->accountOffCode),
                                  keys->accountDelay ? registryGetInt(section, keys->accountDelay, kDelay) : -1});
}

bool CCallForwardController::SetCustomForwardDataByType(ForwardType type, const ForwardData& data, int accountId)
{
    const ForwardKeys* keys = KeysOf(type);
    _HREGISTRY_* section = keys ? SectionOf("Account", accountId) : nullptr;
    if (!section)
        return false;
    registrySetInt(section, keys->accountOn, data.on);
    registrySetString(section, keys->accountTarget, data.target.c_str());
    if (keys->accountDelay)
        registrySetInt(section, keys->accountDelay, data.delay);
    registrySetString(section, keys->accountOnCode, data.onCode.c_str());
    registrySetString(section, keys->accountOffCode, data.offCode.c_str());
    return registryFlush(section);
}

bool CDndController::GetDndData(DndData* data, int accountId) const
{
    if (accountId == -1)
        return Fill(data, {ReadNumber("DndStatus") != 0, ReadText("DndOnCode"), ReadText("DndOffCode")});
    _HREGISTRY_* section = SectionOf("DNDAccount", accountId);
    return section && Fill(data, {registryGetInt(section, "DND", 0) != 0, Text(section, "DND_On_Code"),
                                  Text(section, "DND_Off_Code")});
}

static bool StoreDnd(const DndData& data, _HREGISTRY_* section)
{
    registrySetInt(section, "DND", data.on);
    registrySetString(section, "DND_On_Code", data.onCode.c_str());
    registrySetString(section, "DND_Off_Code", data.offCode.c_str());
    return section && registryFlush(section);
}

bool CDndController::SetDndData(const DndData& data, int accountId)
{
    if (accountId == -1) {
        Write("DndStatus", data.on);
        Write("DndOnCode", data.onCode);
        Write("DndOffCode", data.offCode);
    } else if (!StoreDnd(data, SectionOf("DNDAccount", accountId))) {
        return false;
    }
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_DND, 0);
    return true;
}

bool CFWDInternationalController::GetFWDInternationalData(FWDInternationalData* data) const
{
    return Fill(data, {m_model.GetFWDInternationalEnabled()});
}

void CFWDInternationalController::SetFWDInternationalData(const FWDInternationalData& data)
{
    if (m_model.GetFWDInternationalEnabled() == data.allowed)
        return;
    m_model.SetFWDInternationalEnabled(data.allowed);
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_FORWARD, 0);
}

}
