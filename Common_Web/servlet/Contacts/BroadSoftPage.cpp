#include <algorithm>
#include <cstring>
#include "PageTools.h"
#include "WebPage.h"
#include "configParser.h"

constexpr int kAccount = 0;                     // whose server has the directories
constexpr Notice kDirectories = ToPhone(ST_BSFT_DIRECTORY);

class ContactsBroadsoftServlet final : public WebPage {
public:
    ContactsBroadsoftServlet()
        : WebPage({"contacts-broadsoft", "contacts-broadsoft",
                   {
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
                   },
                   kDirectories,
                   {"BroadsoftXSI"}},
                  {{"load", &ContactsBroadsoftServlet::loadConfig},
                   {"write", &ContactsBroadsoftServlet::writeConfig, CHANGES},
                   {"askstatus", &ContactsBroadsoftServlet::PrintStatus}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    void StoreMore(HttpRequest* request) override;
    int ShowStored(HttpRequest*, HttpResponse* response) override
    {
        response->sendRedirect(PageAddress(GetName(), {{"ask", "1"}}).c_str());
        return 1;
    }
    int PrintStatus(HttpRequest* request, HttpResponse* response);
};

static constexpr const char* kXsiKeys[] = {"AccountBroadsoftXSIUserID", "AccountBroadsoftXSIHostAddr",
                                           "AccountBroadsoftXSIServerType", "AccountBroadsoftXSIPort"};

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
    if (PageUser(request).MaySee("BroadsoftXSI"))
        readConfigOperate(FILE_ACCOUNT, kXsiKeys, int(std::size(kXsiKeys)), list, kAccount);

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

void ContactsBroadsoftServlet::StoreMore(HttpRequest* request)
{
    const PageUser user(request);
    if (user.MayChange("BroadsoftXSI")) {
        int changed = writeConfigOperate(FILE_ACCOUNT, kXsiKeys, int(std::size(kXsiKeys)), request, kAccount) == 1;
        const char* password = ChangedField(request, "AccountBroadsoftXSIPassword");
        if (password && strcmp(password, kMask) != 0)
            changed |= writeConfigOperate(FILE_ACCOUNT, "AccountBroadsoftXSIPassword", password, kAccount) == 1;
        if (changed)
            ToPhone(ST_XSI).Send();
    }
    const char* shown = request->getParameter("z");
    if (shown && strcmp(shown, "yes") == 0 && user.MayChange("BroadsoftDirectotries")) {
        const char* names = request->getParameter("activeCustomList");
        std::string list = names ? names : "";
        if (!list.empty() && list.back() == ',')
            list.pop_back();
        writeConfigOperate(FILE_GLOBAL, "BsftCustomListUse", list.c_str(), -1);
    }
    ToPhone(ST_BSFT_DIRECTORY_SWITCH).Send();
}

int ContactsBroadsoftServlet::PrintStatus(HttpRequest*, HttpResponse* response)
{
    std::string answer = configParser_GetConfigString("BsftCustomListStatus");
    if (answer == "4")
        answer += "," + configParser_GetConfigString("BsftCustomListFailReason");
    return response->print(answer.c_str());
}

extern "C" HttpServlet* createContactsBroadsoftServlet() { return new ContactsBroadsoftServlet; }
