#include <algorithm>
#include <cstring>
#include <iterator>
#include "AwaySettings.h"
#include "PageAccounts.h"
#include "SettingRules.h"
#include "WebPage.h"

// Forwarding and do not disturb each apply to the phone or to one account, and have one notice for all their settings.
struct FeatureFields {
    Notice changed;
    const char* mode;                           // setting: 0 the whole phone, 1 by account
    const char *index, *none;                   // page variables: the account; "true" if there is none
    const char *chosen, *account;               // the account's parameter in the address, and its form field
};
static constexpr FeatureFields kFeatures[] = {
    {ToAll(ST_FORWARD), "ForwardMode", "FWDIndex", "FWDNoAccount", "fwd", "ForwardAccount"},
    {ToAll(ST_DND), "DndMode", "DNDIndex", "DNDNoAccount", "dnd", "DNDAccount"},
};

static const std::vector<PageSetting> kSettings = {
    {"ForwardMode", "FeaturesForwardMode", PageSetting::SHOWN, ToAll(ST_FORWARD)},
    {"AlwaysForwardSwitch", "FeaturesAlwaysForwardEnabled", PageSetting::BOTH, ToAll(ST_FORWARD)},
    {"AlwaysForwardTarget", "FeaturesAlwaysForwardTarget", PageSetting::BOTH, ToAll(ST_FORWARD)},
    {"AlwaysForwardOnCode", "FeaturesAlwaysForwardOnCode", PageSetting::OWN_CODE, ToAll(ST_FORWARD)},
    {"AlwaysForwardOffCode", "FeaturesAlwaysForwardOffCode", PageSetting::OWN_CODE, ToAll(ST_FORWARD)},
    {"BusyForwardSwitch", "FeaturesBusyForwardEnabled", PageSetting::BOTH, ToAll(ST_FORWARD)},
    {"BusyForwardTarget", "FeaturesBusyForwardTarget", PageSetting::BOTH, ToAll(ST_FORWARD)},
    {"BusyForwardOnCode", "FeaturesBusyForwardOnCode", PageSetting::OWN_CODE, ToAll(ST_FORWARD)},
    {"BusyForwardOffCode", "FeaturesBusyForwardOffCode", PageSetting::OWN_CODE, ToAll(ST_FORWARD)},
    {"NoAnswerForwardSwitch", "FeaturesNoAnswerForwardEnabled", PageSetting::BOTH, ToAll(ST_FORWARD)},
    {"NoAnswerForwardTarget", "FeaturesNoAnswerForwardTarget", PageSetting::BOTH, ToAll(ST_FORWARD)},
    {"NoAnswerForwardDelayTime", "FeaturesNoAnswerForwardRingtimes", PageSetting::BOTH,
     ToAll(ST_FORWARD)},
    {"NoAnswerForwardOnCode", "FeaturesNoAnswerForwardOnCode", PageSetting::OWN_CODE,
     ToAll(ST_FORWARD)},
    {"NoAnswerForwardOffCode", "FeaturesNoAnswerForwardOffCode", PageSetting::OWN_CODE,
     ToAll(ST_FORWARD)},
    {"DndMode", "FeaturesDNDMode", PageSetting::SHOWN, ToAll(ST_DND)},
    {"DndStatus", "FeaturesDNDStatus", PageSetting::BOTH, ToAll(ST_DND)},
    {"DndOnCode", "FeaturesDNDOnCode", PageSetting::OWN_CODE, ToAll(ST_DND)},
    {"DndOffCode", "FeaturesDNDOffCode", PageSetting::OWN_CODE, ToAll(ST_DND)},
    {"DNDEmergencySwitch", "FeaturesDNDEmergency"},
    {"DNDEmergencyNumberList", "FeaturesDNDAuthorizedNumbers"},
};

class FeaturesForwardServlet final : public WebPage {
public:
    FeaturesForwardServlet();

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    std::string StoredName(const PageSetting& setting, HttpRequest* request) override;
    NewValues ComputeValues(HttpRequest* request) override;
    int ShowStored(HttpRequest* request, HttpResponse* response) override;

    static std::optional<int> GetAccount(const FeatureFields& part, HttpRequest* request);  // -1: the whole phone
    static int GetEnableAccountID();            // the first account that is on, -1 for none
    static TMPL_loop* GetAccountLoop(HttpRequest* request);     // those in use
    static TMPL_loop* GetDelayTimeLoop();
};

FeaturesForwardServlet::FeaturesForwardServlet()
    : WebPage({"features-forward", "features-forward",
               kSettings,
               {},
               {"FeaturesHeadForward", "FeaturesAlwaysForward", "FeaturesForwardAccount", "FeaturesBusyForward",
                "FeaturesNoAnswerForward", "FeaturesDNDAccount", "FeaturesDND"},
               {{"AlwaysForwardSwitch", "AlwaysForwardTarget"},
                {"BusyForwardSwitch", "BusyForwardTarget"},
                {"NoAnswerForwardSwitch", "NoAnswerForwardTarget"}}})
{
}

static std::string ModeOf(const FeatureFields& part, HttpRequest* request)
{
    const char* asked = request->getParameter(part.mode);
    return asked && *asked ? asked : configParser_GetConfigString(part.mode);
}

// A form has to name its account; an address without one gets the first account in use.
std::optional<int> FeaturesForwardServlet::GetAccount(const FeatureFields& part, HttpRequest* request)
{
    if (ModeOf(part, request) == "0")
        return -1;
    const char* operation = request->getParameter("q");
    const bool isForm = operation && strcmp(operation, "write") == 0;
    int account = GetAccountOf(request, isForm ? part.account : part.chosen);
    if (account < 0 && !isForm)
        account = GetEnableAccountID();
    return account < 0 ? std::nullopt : std::optional(account);
}

std::string FeaturesForwardServlet::StoredName(const PageSetting& setting, HttpRequest* request)
{
    for (const FeatureFields& part : kFeatures) {
        if (!(setting.changed == part.changed) || setting.key == part.mode)
            continue;
        const std::optional<int> account = GetAccount(part, request);
        return account ? AwaySettingOf(*account, setting.key.c_str()) : "";
    }
    return setting.key;
}

// Stores a new mode only together with settings of its feature, or alone. Otherwise a user who only looks at the
// accounts' settings and then changes something else would switch the mode, too.
WebPage::NewValues FeaturesForwardServlet::ComputeValues(HttpRequest* request)
{
    const auto isChanged = [=](const PageSetting& setting) {
        return setting.use != PageSetting::SHOWN && ChangedText(request, setting.key, setting.level);
    };
    const bool isOtherChanged = std::any_of(kSettings.begin(), kSettings.end(), isChanged);
    NewValues modes;
    for (const FeatureFields& part : kFeatures) {
        const bool isPartChanged = std::any_of(kSettings.begin(), kSettings.end(), [&](const PageSetting& setting) {
            return setting.changed == part.changed && isChanged(setting);
        });
        if (isPartChanged || !isOtherChanged || !request->getParameter("unchanged"))
            modes[part.mode] = ChangedText(request, part.mode, nullptr);
    }
    return modes;
}

static bool IsOn(int account) { return AccountText("AccountEnable", account) == "1"; }

int FeaturesForwardServlet::GetEnableAccountID()
{
    for (int account = 0; account < GetAccountMax(); ++account)
        if (IsOn(account))
            return account;
    return -1;
}

TMPL_loop* FeaturesForwardServlet::GetAccountLoop(HttpRequest* request)
{
    const std::optional<int> forward = GetAccount(kFeatures[0], request), dnd = GetAccount(kFeatures[1], request);
    TMPL_loop* loop = nullptr;
    for (int account = 0; account < GetAccountMax(); ++account)
        if (IsOn(account))
            loop = AddRow(loop, {{"selValue", account}, {"selName", AccountText("AccountUserName", account)},
                                 {"fwdSelected", account == forward}, {"dndSelected", account == dnd}});
    return loop;
}

TMPL_loop* FeaturesForwardServlet::GetDelayTimeLoop()
{
    const SettingRange range = *configParser_GetRange("NoAnswerForwardDelayTime");
    TMPL_loop* loop = nullptr;
    for (int rings = range.first; rings <= range.last; ++rings)
        loop = AddRow(loop, {{"selValue", rings}, {"selName", SecondsBeforeForward(rings)}});
    return loop;
}

// Why the phone ignores the stored settings, which the page still shows. They apply again once forwarding is allowed.
static std::string WhyNoForward(int account)
{
    if (configParser_GetConfigInt("ForwardForbidden") != 0)
        return "Call forwarding is not allowed.";
    const auto isForbidden = [=](const ForwardSettings& kind) {
        return configParser_GetConfigInt(AwaySettingOf(account, kind.on)) == 1 &&
               !MayForwardTo(configParser_GetConfigString(AwaySettingOf(account, kind.target)));
    };
    const bool isAny = std::any_of(std::begin(kForwardSettings), std::end(kForwardSettings), isForbidden);
    return isAny ? "Calls cannot be forwarded abroad." : "";
}

static const char* WhyNoDnd()
{
    return configParser_GetConfigInt("DndForbidden") != 0 ? "Do not disturb is not allowed." : "";
}

bool FeaturesForwardServlet::FillPage(HttpRequest* request, TMPL_varlist* list)
{
    for (const FeatureFields& part : kFeatures) {
        const std::string mode = ModeOf(part, request);
        SetVariables(list, {{part.mode, mode}});
        const int account = GetAccount(part, request).value_or(-1);
        if (mode != "0")
            SetVariables(list, {{part.index, account}, {part.none, account < 0 ? "true" : ""}});
    }
    SetVariables(list, {{"WhyNoForward", WhyNoForward(GetAccount(kFeatures[0], request).value_or(-1))},
                        {"WhyNoDnd", WhyNoDnd()}});
    TMPL_add_loop(list, "AccountLoop", GetAccountLoop(request));
    TMPL_add_loop(list, "delayTimeLoop", GetDelayTimeLoop());
    return true;
}

int FeaturesForwardServlet::ShowStored(HttpRequest* request, HttpResponse* response)
{
    std::string address = PageAddress(GetName());
    for (const FeatureFields& part : kFeatures)
        if (const int account = GetAccountOf(request, part.account); account >= 0)
            address += std::string("&") + part.chosen + "=" + std::to_string(account);
    response->sendRedirect(address.c_str());
    return 1;
}

extern "C" HttpServlet* createFeaturesForwardServlet() { return new FeaturesForwardServlet; }
