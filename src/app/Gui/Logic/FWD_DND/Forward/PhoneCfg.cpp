#include <algorithm>
#include <cstdio>
#include <optional>
#include "CommonAPI.h"
#include "FWDMng.h"
#include "trace.h"

// The value of one item "KEY=VALUE" of a command; "&" separates the items. Only values are unescaped, since the web
// pages have checked the sender's rights by the names as they were sent.
static std::optional<std::string> GetStringValue(const std::string& text, const std::string& key)
{
    const std::string start = key + "=";
    for (size_t at = 0; at < text.size();) {
        const size_t end = std::min(text.find('&', at), text.size());
        if (text.compare(at, start.size(), start) == 0)
            return CommonAPI_UnescapeUrl(text.substr(at + start.size(), end - at - start.size()));
        at = end + 1;
    }
    return std::nullopt;
}

static std::optional<int> GetIntValue(const std::string& text, const std::string& key)
{
    const std::optional<std::string> value = GetStringValue(text, key);
    int number;
    if (!value || sscanf(value->c_str(), "%9d", &number) != 1)
        return std::nullopt;
    return number;
}

// Rounds up to whole rings. A negative time stays negative, and is refused.
static int RingsOf(int seconds)
{
    return seconds > 0 ? (seconds + kRingSeconds - 1) / kRingSeconds : seconds;
}

int fwd_SetPhoneCfg(const char* given)
{
    static constexpr struct { ForwardType kind; const char *on, *target, *seconds; } kItems[] = {
        {FORWARD_ALWAYS,    "Forward_always_enable",   "Forward_always_target",   nullptr},
        {FORWARD_BUSY,      "Forward_busy_enable",     "Forward_busy_target",     nullptr},
        {FORWARD_NO_ANSWER, "Forward_noanswer_enable", "Forward_noanswer_target", "Forward_noanswer_ringtimes"},
    };
    if (!given) {
        app_log(MODULE_AWAY, 6, "Unexpected NULL pointer ! File:[%s] Line:[%d]\n", __FILE__, __LINE__);
        return 0;
    }
    app_log(MODULE_AWAY, 6, "FWD: PHONE_MSG_SETPHONE_CFG [%s]\n", given);
    const std::string text = given;
    const int account = GetIntValue(text, "account").value_or(-1);
    if (fwd_IsCustomMode() && (account < 0 || account >= SIP_LINES)) {
        app_log(MODULE_AWAY, 6, "SetPhoneCfg Account info error!\n");
        return 0;
    }
    CFWDMng& forwarding = *CFWDMng::GetInstance();
    for (const auto& item : kItems) {
        const FWDElem* rule = forwarding.GetFWDElemData(fwd_IsCustomMode() ? account : -1, item.kind);
        const auto on = GetIntValue(text, item.on);
        const auto target = GetStringValue(text, item.target);
        const auto seconds = item.seconds ? GetIntValue(text, item.seconds) : std::nullopt;
        if (rule && (on || target || seconds))
            forwarding.SyncForwardData(account, item.kind, on ? *on != 0 : rule->on, target.value_or(rule->target),
                                       seconds ? RingsOf(*seconds) : rule->ringCount, false);
    }
    return 1;
}

int fwd_GetFwdInfo(ETL_StringHelper::chReferenceStringT<char>& text, int account)
{
    static constexpr struct { ForwardType kind; const char* title; } kSections[] = {
        {FORWARD_ALWAYS, "[Forward_always]"},
        {FORWARD_BUSY, "[Forward_busy]"},
        {FORWARD_NO_ANSWER, "[Forward_noanswer]"},
    };
    if (!CAwayScope::IsAccount(account))
        return 0;
    std::string report;
    for (const auto& section : kSections) {
        const FWDElem* rule = fwd_GetFWDElemData(account, section.kind);
        if (!rule)
            return 0;
        report += std::string(section.title) + "\n";
        if (section.kind == FORWARD_NO_ANSWER)
            report += "Ringtimes=" + std::to_string(rule->ringCount * kRingSeconds) + "\n";
        report += std::string("State=") + (rule->on ? "On" : "Off") + "\nTarget=" + rule->target + "\n";
    }
    text += report;
    return 1;
}
