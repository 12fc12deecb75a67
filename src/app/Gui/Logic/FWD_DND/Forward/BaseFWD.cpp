#include "BaseFWD.h"
#include "FindRow.h"
#include "trace.h"

static void LogMissing(int line)
{
    app_log(MODULE_AWAY, 6, "Unexpected NULL pointer ! File:[%s] Line:[%d]\n", __FILE__, line);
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
                        settings.rings ? &rings : nullptr);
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

bool CBaseFWD::SyncForwardData(int account, ForwardType type, bool on, const std::string& target, int ringCount)
{
    CFWDData* data = GetFwdData(account);
    if (!data)
        return LogMissing(__LINE__), false;
    const bool isCount = configParser_Allows("NoAnswerForwardDelayTime", std::to_string(ringCount));
    if (!data->SetForwardElem(type, on, target.c_str(), nullptr, isCount ? &ringCount : nullptr))
        return false;
    SaveForwardData(account);
    return true;
}
