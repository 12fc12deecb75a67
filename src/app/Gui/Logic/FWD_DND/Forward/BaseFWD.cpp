#include "BaseFWD.h"
#include <algorithm>
#include "FWDMng.h"
#include "FindRow.h"
#include "trace.h"

static void LogMissing(int line)
{
    app_log(MODULE_AWAY, 6, "Unexpected NULL pointer ! File:[%s] Line:[%d]\n", __FILE__, line);
}

CFWDData* CBaseFWD::GetFwdData(int account) { return IsAccount(account) ? &m_lines[account] : nullptr; }

bool CBaseFWD::Off(int account, bool save)
{
    const std::vector<int> accounts = AccountsOf(account);
    for (const int each : accounts)
        for (const ForwardSettings& kind : kForwardSettings)
            m_lines[each].SetForwardElem(kind.id, false, nullptr, nullptr, nullptr);
    return !accounts.empty() && (!save || SaveForwardData(account));
}

int CBaseFWD::GetForwardType(int account)
{
    const CFWDData* data = GetFwdData(account);
    return data ? data->GetForwardType() : 0;
}

const FWDElem* CBaseFWD::GetFWDELemData(int account, ForwardType type)
{
    const CFWDData* data = GetFwdData(account);
    const FWDElem* element = data ? data->GetForwardElem(type) : nullptr;
    if (!element)
        LogMissing(__LINE__);
    return element;
}

const std::string* CBaseFWD::GetForwardTarget(int account, ForwardType type)
{
    const FWDElem* element = GetFWDELemData(account, type);
    return element ? &element->target : nullptr;
}

void CBaseFWD::LoadForwardElem(ForwardType type, CFWDData& data, int account)
{
    const ForwardSettings& settings = *FindRow(kForwardSettings, type);
    const auto text = [=](const char* key) { return configParser_GetConfigString(AwaySettingOf(account, key)); };
    const auto number = [=](const char* key) { return configParser_GetConfigInt(AwaySettingOf(account, key)); };
    const Code_Info_s codes{text(settings.onCode), text(settings.offCode)};
    const int rings = settings.rings ? number(settings.rings) : 0;
    data.SetForwardElem(type, number(settings.on) == 1, text(settings.target).c_str(), &codes,
                        settings.rings ? &rings : nullptr, CFWDMng::GetInstance()->IsForwardSync(account, type));
}

void CBaseFWD::SaveForwardElem(ForwardType type, const CFWDData& data, int account)
{
    const ForwardSettings& settings = *FindRow(kForwardSettings, type);
    const FWDElem& element = *data.GetForwardElem(type);
    configParser_SetConfigInt(AwaySettingOf(account, settings.on), element.on);
    configParser_SetConfigString(AwaySettingOf(account, settings.target), element.target);
    configParser_SetConfigString(AwaySettingOf(account, settings.onCode), element.codes.GetOnCode());
    configParser_SetConfigString(AwaySettingOf(account, settings.offCode), element.codes.GetOffCode());
    if (settings.rings)
        configParser_SetConfigInt(AwaySettingOf(account, settings.rings), element.ringCount);
}

bool CBaseFWD::SyncForwardData(int account, ForwardType type, bool on, const std::string& target, int ringCount,
                               bool byServer)
{
    const SettingRange counts = configParser_GetRange("NoAnswerForwardDelayTime").value();
    const int most = std::min(ringCount, counts.last);          // call control never waits longer
    const int* rings = most < counts.first ? nullptr : &most;
    bool changed = false;
    for (const int each : AccountsOf(account))
        changed = m_lines[each].SetForwardElem(type, on, target.c_str(), nullptr, rings, byServer) || changed;
    if (changed)
        SaveForwardData(account);
    return changed;
}
