/*
 * Reads and writes the settings for call forwarding, do not disturb and international forwarding.
 * A forwarding type selects a row of kForwardSettings, and AwaySettingOf takes the setting names
 * in that row together with an account ID, so one pair of methods serves both the phone and its
 * accounts. SetForwardDataByType and the setters of the other two controllers broadcast
 * BROAD_MSG_CONFIG_CHANGE after a write, whereas the phone and custom variants only write.
 */
#include "ForwardControllers.h"
#include "AwaySettings.h"
#include "FindRow.h"
#include "etlMessage.h"
#include "messages.h"

namespace NS_SETTING {

// Takes the place of an account ID in AwaySettingOf for phone-wide settings, and equals the -1
// that callers pass.
constexpr int kPhone = -1;

bool CCallForwardController::GetForwardDataByType(ForwardData* data, ForwardType type, int accountId) const
{
    return accountId == -1 ? GetPhoneForwardDataByType(data, type) : GetCustomForwardDataByType(data, type, accountId);
}

bool CCallForwardController::SetForwardDataByType(ForwardType type, const ForwardData& data, int accountId)
{
    const bool written = accountId == -1 ? SetPhoneForwardDataByType(type, data)
                                         : SetCustomForwardDataByType(type, data, accountId);
    // Sent after the writes, so that a listener that rereads the settings finds the new values.
    // For an unknown type nothing was written, so nothing is announced.
    if (written)
        msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_FORWARD, 0);
    return written;
}

bool CCallForwardController::IsForwardEnable(ForwardType type, int accountId) const
{
    // FORWARD_ALL asks whether at least one type is on. The three calls come back here with a
    // single type, so the recursion goes one level deep.
    if (type == FORWARD_ALL)
        return IsAlwaysForwardEnable(accountId) || IsBusyForwardEnable(accountId) || IsNoAnswerForwardEnable(accountId);
    ForwardData data;
    // data.on counts only after a successful read, so an unknown type is reported as off.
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
    return GetCustomForwardDataByType(data, type, kPhone);
}

bool CCallForwardController::SetPhoneForwardDataByType(ForwardType type, const ForwardData& data)
{
    return SetCustomForwardDataByType(type, data, kPhone);
}

bool CCallForwardController::GetCustomForwardDataByType(ForwardData* data, ForwardType type, int accountId) const
{
    const auto* settings = FindRow(kForwardSettings, type);
    if (!settings)
        return false;
    const auto text = [=](const char* setting) { return ReadText(AwaySettingOf(accountId, setting)); };
    // The values go in by position: switch, target, on code, off code, delay. A type whose row has
    // no rings setting gets the delay -1.
    return Fill(data, {ReadSwitch(AwaySettingOf(accountId, settings->on)), text(settings->target),
                       text(settings->onCode), text(settings->offCode),
                       settings->rings ? ReadNumber(AwaySettingOf(accountId, settings->rings)) : -1});
}

// True once the settings are stored, even if nothing has changed.
bool CCallForwardController::SetCustomForwardDataByType(ForwardType type, const ForwardData& data, int accountId)
{
    const auto* settings = FindRow(kForwardSettings, type);
    if (!settings)
        return false;
    Write(AwaySettingOf(accountId, settings->on), data.on);
    Write(AwaySettingOf(accountId, settings->target), data.target);
    // If the row has no rings setting, data.delay is ignored.
    if (settings->rings)
        Write(AwaySettingOf(accountId, settings->rings), data.delay);
    Write(AwaySettingOf(accountId, settings->onCode), data.onCode);
    Write(AwaySettingOf(accountId, settings->offCode), data.offCode);
    return true;
}

bool CDndController::GetDndData(DndData* data, int accountId) const
{
    // DndStatus is read as a number, so 2 counts as on just like 1.
    return Fill(data, {ReadNumber(AwaySettingOf(accountId, "DndStatus")) != 0,
                       ReadText(AwaySettingOf(accountId, "DndOnCode")),
                       ReadText(AwaySettingOf(accountId, "DndOffCode"))});
}

bool CDndController::SetDndData(const DndData& data, int accountId)
{
    Write(AwaySettingOf(accountId, "DndStatus"), data.on);
    Write(AwaySettingOf(accountId, "DndOnCode"), data.onCode);
    Write(AwaySettingOf(accountId, "DndOffCode"), data.offCode);
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_DND, 0);
    return true;
}

bool CFWDInternationalController::GetFWDInternationalData(FWDInternationalData* data) const
{
    return Fill(data, {m_model.GetFWDInternationalEnabled()});
}

void CFWDInternationalController::SetFWDInternationalData(const FWDInternationalData& data)
{
    // An unchanged value ends here without a broadcast, unlike in SetDndData, which announces each
    // call.
    if (m_model.GetFWDInternationalEnabled() == data.allowed)
        return;
    m_model.SetFWDInternationalEnabled(data.allowed);
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_FORWARD, 0);
}

}
