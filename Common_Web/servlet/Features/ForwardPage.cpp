#include <cstdlib>
#include <cstring>
#include "PageAccounts.h"
#include "PageTools.h"
#include "WebPage.h"
#include "configParser.h"

// The rules of the whole phone are settings, those of an account stand in a section of its own.
struct AwaySetting {
    const char *name, *key, *byDefault;         // setting and form field; key in the account's section
    const char* level;
    bool isCode = false;
};
static constexpr AwaySetting kForward[] = {
    {"AlwaysForwardSwitch", "AF_Enable", "0", "FeaturesAlwaysForwardEnabled"},
    {"AlwaysForwardTarget", "AF_Target", "", "FeaturesAlwaysForwardTarget"},
    {"BusyForwardSwitch", "BF_Enable", "0", "FeaturesBusyForwardEnabled"},
    {"BusyForwardTarget", "BF_Target", "", "FeaturesBusyForwardTarget"},
    {"NoAnswerForwardSwitch", "TF_Enable", "0", "FeaturesNoAnswerForwardEnabled"},
    {"NoAnswerForwardTarget", "TF_Target", "", "FeaturesNoAnswerForwardTarget"},
    {"NoAnswerForwardDelayTime", "Timeout", "5", "FeaturesNoAnswerForwardRingtimes"},
    {"AlwaysForwardOnCode", "AF_On_Code", "", "FeaturesAlwaysForwardOnCode", true},
    {"AlwaysForwardOffCode", "AF_Off_Code", "", "FeaturesAlwaysForwardOffCode", true},
    {"BusyForwardOnCode", "BF_On_Code", "", "FeaturesBusyForwardOnCode", true},
    {"BusyForwardOffCode", "BF_Off_Code", "", "FeaturesBusyForwardOffCode", true},
    {"NoAnswerForwardOnCode", "TF_On_Code", "", "FeaturesNoAnswerForwardOnCode", true},
    {"NoAnswerForwardOffCode", "TF_Off_Code", "", "FeaturesNoAnswerForwardOffCode", true}};
static constexpr AwaySetting kDnd[] = {{"DndStatus", "DND", "0", "FeaturesDNDStatus"},
                                       {"DndOnCode", "DND_On_Code", "", "FeaturesDNDOnCode", true},
                                       {"DndOffCode", "DND_Off_Code", "", "FeaturesDNDOffCode", true}};

struct AwayPart {
    const char *mode, *modeLevel;               // setting: 0 the whole phone, 1 by account
    const char *section, *index, *none;         // sections begin so; variables of the page
    const char *chosen, *account;               // parameter of the address; field of the form
    const AwaySetting *begin, *end;
    Notice changed;
};
static constexpr AwayPart kParts[] = {
    {"ForwardMode", "FeaturesForwardMode", "Account", "FWDIndex", "FWDNoAccount", "fwd", "ForwardAccount",
     std::begin(kForward), std::end(kForward), ToAll(ST_FORWARD)},
    {"DndMode", "FeaturesDNDMode", "DNDAccount", "DNDIndex", "DNDNoAccount", "dnd", "DNDAccount", std::begin(kDnd),
     std::end(kDnd), ToAll(ST_DND)}};

class FeaturesForwardServlet final : public WebPage {
public:
    FeaturesForwardServlet()
        : WebPage({"features-forward", "features-forward",
                   {
                       {"DNDEmergencySwitch", "FeaturesDNDEmergency"},
                       {"DNDEmergencyNumberList", "FeaturesDNDAuthorizedNumbers"},
                   },
                   {},
                   {"FeaturesHeadForward", "FeaturesAlwaysForward", "FeaturesForwardMode", "FeaturesForwardAccount",
                    "FeaturesAlwaysForwardEnabled", "FeaturesAlwaysForwardTarget", "FeaturesAlwaysForwardOnCode",
                    "FeaturesAlwaysForwardOffCode", "FeaturesBusyForward", "FeaturesBusyForwardEnabled",
                    "FeaturesBusyForwardTarget", "FeaturesBusyForwardOnCode", "FeaturesBusyForwardOffCode",
                    "FeaturesNoAnswerForward", "FeaturesNoAnswerForwardEnabled", "FeaturesNoAnswerForwardRingtimes",
                    "FeaturesNoAnswerForwardTarget", "FeaturesNoAnswerForwardOnCode", "FeaturesNoAnswerForwardOffCode",
                    "FeaturesDNDOnCode", "FeaturesDNDOffCode", "FeaturesDNDMode", "FeaturesDNDAccount",
                    "FeaturesDNDStatus", "FeaturesDND"}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    void StoreMore(HttpRequest* request) override;
    int ShowStored(HttpRequest* request, HttpResponse* response) override;

    static TMPL_loop* GetAccountLoop(HttpRequest* request);     // accounts that are on
    static int GetEnableAccountID(TMPL_loop* accounts);         // the first of them, -1 for none
    static TMPL_loop* GetDelayTimeLoop(const std::string& chosen);
};

static std::string ParameterOr(HttpRequest* request, const char* name, const std::string& otherwise)
{
    const char* value = request->getParameter(name);
    return value && *value ? value : otherwise;
}

static _HREGISTRY_* SectionOf(const AwayPart& part, int account)
{
    return registryOpen("/config/user/user.ini", (part.section + std::to_string(account)).c_str());
}

TMPL_loop* FeaturesForwardServlet::GetAccountLoop(HttpRequest* request)
{
    const auto isShown = [&](const AwayPart& part, int account, bool isFirst) {
        const int asked = GetAccountOf(request, part.chosen);
        return asked == account || (asked < 0 && isFirst) ? "1" : "0";
    };
    TMPL_loop* loop = nullptr;
    for (int account = 0; account < GetAccountMax(); ++account)
        if (AccountText("AccountEnable", account) == "1")
            loop = AddRow(loop, {{"selValue", account}, {"selName", AccountText("AccountUserName", account)},
                                 {"fwdSelected", isShown(kParts[0], account, !loop)},
                                 {"dndSelected", isShown(kParts[1], account, !loop)}});
    return loop;
}

int FeaturesForwardServlet::GetEnableAccountID(TMPL_loop* accounts)
{
    const char* first = accounts ? TMPL_get_var(accounts, 0, "selValue") : nullptr;
    return first ? atoi(first) : -1;
}

TMPL_loop* FeaturesForwardServlet::GetDelayTimeLoop(const std::string& chosen)
{
    constexpr int kRings = 20, kRingTime = 6;   // s
    TMPL_loop* loop = nullptr;
    for (int rings = 0; rings <= kRings; ++rings)
        loop = AddRow(loop, {{"selValue", rings}, {"selName", rings * kRingTime},
                             {"selected", std::to_string(rings) == chosen ? "1" : "0"}});
    return loop;
}

bool FeaturesForwardServlet::FillPage(HttpRequest* request, TMPL_varlist* list)
{
    TMPL_loop* accounts = GetAccountLoop(request);
    const int firstAccount = GetEnableAccountID(accounts);
    TMPL_add_loop(list, "AccountLoop", accounts);
    std::string delay;
    for (const AwayPart& part : kParts) {
        const std::string mode = ParameterOr(request, part.mode, configParser_GetConfigString(part.mode));
        int account = GetAccountOf(request, part.chosen);
        if (account < 0)
            account = firstAccount;
        SetVariables(list, {{part.mode, mode}});
        if (mode != "0")
            SetVariables(list, {{part.index, account}, {part.none, account < 0 ? "true" : ""}});
        for (const AwaySetting* setting = part.begin; setting != part.end; ++setting) {
            std::string value;
            if (mode == "0")
                value = configParser_GetConfigString(setting->name);
            else if (account >= 0)
                value = std::string(registryGetString(SectionOf(part, account), setting->key, setting->byDefault));
            SetVariables(list, {{setting->name, value}});
            if (strcmp(setting->key, "Timeout") == 0)
                delay = value;
        }
    }
    TMPL_add_loop(list, "delayTimeLoop", GetDelayTimeLoop(delay));
    return true;
}

static bool StorePart(HttpRequest* request, const AwayPart& part)
{
    const PageUser user(request);
    const bool ownCodes = configParser_GetConfigInt("BSFTActive") == 0;
    const char* mode = request->getParameter(part.mode);
    bool changed = mode && user.MayChange(part.modeLevel) && writeConfigOperate(FILE_GLOBAL, part.mode, mode, -1) == 1;
    const bool byAccount = mode && strcmp(mode, "1") == 0;
    const int account = byAccount ? GetAccountOf(request, part.account) : -1;
    if (!mode || (byAccount && account < 0))
        return changed;
    _HREGISTRY_* section = byAccount ? SectionOf(part, account) : nullptr;
    for (const AwaySetting* setting = part.begin; setting != part.end; ++setting) {
        const char* value = request->getParameter(setting->name);
        if (!value || !user.MayChange(setting->level) || (setting->isCode && !ownCodes))
            continue;
        changed |= section ? RegSetString(section, setting->key, value, false)
                           : writeConfigOperate(FILE_GLOBAL, setting->name, value, -1) == 1;
    }
    if (section)
        registryFlush(section);
    return changed;
}

void FeaturesForwardServlet::StoreMore(HttpRequest* request)
{
    for (const AwayPart& part : kParts)
        if (StorePart(request, part))
            part.changed.Send();
}

int FeaturesForwardServlet::ShowStored(HttpRequest* request, HttpResponse* response)
{
    std::string address = PageAddress(GetName());
    for (const AwayPart& part : kParts)
        if (const int account = GetAccountOf(request, part.account); account >= 0)
            address += std::string("&") + part.chosen + "=" + std::to_string(account);
    response->sendRedirect(address.c_str());
    return 1;
}

extern "C" HttpServlet* createFeaturesForwardServlet() { return new FeaturesForwardServlet; }
