#include <algorithm>
#include <cstring>
#include "PageTools.h"
#include "WebPage.h"
#include "configParser.h"

constexpr int kAccount = 0;                     // its server provides the directories
constexpr Notice kDirectories = ToPhone(ST_BSFT_DIRECTORY);
constexpr char kXsi[] = "BroadsoftXSI";

class ContactsBroadsoftServlet final : public WebPage {
public:
    ContactsBroadsoftServlet()
        : WebPage({"contacts-broadsoft", "contacts-broadsoft",
                   {
                       {"NetworkCalllogSwitch", "BroadsoftDirectotries", PageSetting::BOTH, ToPhone(ST_BSFT_CALLLOG)},
                       {"BsftGroup", "BroadsoftDirectotries"},
                       {"BsftEnterprise", "BroadsoftDirectotries"},
                       {"BsftPersonal", "BroadsoftDirectotries"},
                       {"BsftCustom", "BroadsoftDirectotries"},
                       {"BsftGroupCommon", "BroadsoftDirectotries"},
                       {"BsftEnterpriseCommon", "BroadsoftDirectotries"},
                       {"NetworkDirectoryGroupDisplayname", "BroadsoftDirectotries"},
                       {"NetworkDirectoryEnterpriseDisplayname", "BroadsoftDirectotries"},
                       {"NetworkDirectoryGroupCommonDisplayname", "BroadsoftDirectotries"},
                       {"NetworkDirectoryEnterpriseCommonDisplayname", "BroadsoftDirectotries"},
                       {"NetworkDirectoryPersonalDisplayname", "BroadsoftDirectotries"},
                       {"BsftCustomListUse", "BroadsoftDirectotries", PageSetting::COMPUTED},
                       {"AccountBroadsoftXSIUserID", kXsi, PageSetting::BOTH, ToPhone(ST_XSI)},
                       {"AccountBroadsoftXSIHostAddr", kXsi, PageSetting::BOTH, ToPhone(ST_XSI)},
                       {"AccountBroadsoftXSIServerType", kXsi, PageSetting::BOTH, ToPhone(ST_XSI)},
                       {"AccountBroadsoftXSIPort", kXsi, PageSetting::BOTH, ToPhone(ST_XSI)},
                       {"AccountBroadsoftXSIPassword", kXsi, PageSetting::SECRET, ToPhone(ST_XSI)},
                   },
                   kDirectories,
                   {},
                   {},
                   {{"AccountBroadsoftXSIPassword",
                     {"AccountBroadsoftXSIHostAddr", "AccountBroadsoftXSIServerType", "AccountBroadsoftXSIPort"}}}},
                  {{"load", &ContactsBroadsoftServlet::loadConfig},
                   {"write", &ContactsBroadsoftServlet::writeConfig, CHANGES},
                   {"askstatus", &ContactsBroadsoftServlet::PrintStatus}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    std::string StoredName(const PageSetting& setting, HttpRequest*) override
    {
        return setting.level == kXsi ? configParser_GetAccountConfigName(setting.key, kAccount) : setting.key;
    }
    NewValues ComputeValues(HttpRequest* request) override;
    void StoreMore(HttpRequest*) override { ToPhone(ST_BSFT_DIRECTORY_SWITCH).Send(); }
    int ShowStored(HttpRequest*, HttpResponse* response) override
    {
        return ShowAgain(response, {{"ask", "1"}});
    }
    int PrintStatus(HttpRequest* request, HttpResponse* response);
};

static VNList<std::string> NamesOf(const char* key)
{
    VNList<std::string> names;
    String2List(names, configParser_GetConfigString(key), ',');
    return names;
}

bool ContactsBroadsoftServlet::FillPage(HttpRequest* request, TMPL_varlist* list)
{
    const std::string status = configParser_GetConfigString("BsftCustomListStatus");
    const bool hasCustom = configParser_GetConfigString("BsftCustom") != "0";
    const char* asks = request->getParameter("ask");

    TMPL_loop* loop = nullptr;
    int count = 0;
    if (!asks && hasCustom && status == "3") {
        const VNList<std::string> used = NamesOf("BsftCustomListUse");
        for (const std::string& name : NamesOf("BsftCustomListAll")) {
            const bool isUsed = std::find(used.begin(), used.end(), name) != used.end();
            loop = AddRow(loop, {{"row", count++}, {"selname", name}, {"checked", isUsed ? "1" : "0"}});
        }
    }
    TMPL_add_loop(list, "CustomLoop", loop);
    const char* ask = !hasCustom || status == "3" ? "false" : status == "4" ? "fail" : "true";
    SetVariables(list, {{"customcount", count},
                        {"bNeedtoAskStatus", hasCustom && asks && strcmp(asks, "1") == 0 ? "true" : ask}});
    return true;
}

WebPage::NewValues ContactsBroadsoftServlet::ComputeValues(HttpRequest* request)
{
    auto names = ChangedText(request, "activeCustomList", "BroadsoftDirectotries");
    if (names && !names->empty() && names->back() == ',')
        names->pop_back();
    return {{"BsftCustomListUse", FieldOf(request, "z") == "yes" ? names : std::nullopt}};
}

int ContactsBroadsoftServlet::PrintStatus(HttpRequest*, HttpResponse* response)
{
    std::string answer = configParser_GetConfigString("BsftCustomListStatus");
    if (answer == "4")
        answer += "," + configParser_GetConfigString("BsftCustomListFailReason");
    return response->print(answer.c_str());
}

extern "C" HttpServlet* createContactsBroadsoftServlet() { return new ContactsBroadsoftServlet; }
