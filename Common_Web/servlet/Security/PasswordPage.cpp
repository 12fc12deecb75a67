#include "Access/Logins.h"
#include "PageTools.h"
#include "WebPage.h"
#include "configParser.h"
#include "filePassword.h"
#include "trace.h"

class SecurityServlet final : public WebPage {
public:
    SecurityServlet()
        : WebPage({"security", "password", {}},
                  {{"load", &SecurityServlet::loadConfig}, {"write", &SecurityServlet::writeConfig, CHANGES}})
    {
    }
    int writeConfig(HttpRequest* request, HttpResponse* response) override;

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
};

static bool CanSetPasswordOf(const std::string& identity, const std::string& other)
{
    if (other == "var" && configParser_GetConfigString("AdvancedVarEnabled") == "0")
        return false;
    if (identity == "admin")
        return other == "admin" || other == "var" || other == "user";
    return (identity == "var" && (other == "var" || other == "user")) || (identity == "user" && other == "user");
}

bool SecurityServlet::FillPage(HttpRequest* request, TMPL_varlist* list)
{
    const std::string me = PageUser(request).GetIdentity();
    TMPL_loop* loop = nullptr;
    for (const char* identity : {"admin", "var", "user"}) {
        std::string name;
        GetNameByIdentity(name, identity);
        if (CanSetPasswordOf(me, identity))
            loop = AddRow(loop, {{"typeName", name}, {"typeValue", identity},
                                 {"selected", identity == me ? "selected" : ""}});
    }
    TMPL_add_loop(list, "userTypeLoop", loop);
    return true;
}

int SecurityServlet::writeConfig(HttpRequest* request, HttpResponse* response)
{
    const std::string me = PageUser(request).GetIdentity();
    const std::string who = FieldOf(request, "mode"), password = FieldOf(request, "editNewPassword");
    const auto refuse = [=](const char* reason) { return SetNoticePage(response, false, GetName(), reason); };
    if (me.empty() || who.empty() || password.empty()) {
        log_log(MODULE_WEB, 3, "SecurityServlet::writeConfig para error\n");
        return refuse("Error:The password is error!");
    }
    if (!CanBeTyped(password))
        return refuse("Error:Only letters without accents, digits and signs, up to 63.");
    if (!CanSetPasswordOf(me, who))
        return refuse("Error:You don't have enough jurisdiction!");
    std::string loginName;
    GetNameByIdentity(loginName, who.c_str());
    filePassword file;
    file.MoveToOldName(loginName, who);
    if (who == me && !file.IsRightUserPassword(who.c_str(), FieldOf(request, "editOldPassword").c_str())) {
        log_log(MODULE_WEB, 4, "%s password is error!\n", who.c_str());
        return refuse("Error:The password is error!");
    }
    if (!file.SetUserPassword(who.c_str(), password.c_str()) || !file.SaveToFile())
        return refuse("Error:The password was not changed!");
    if (who == me)
        KeepSession(request, me);               // the user's other sessions end
    log_log(MODULE_WEB, 6, "%s Password has been changed!\n", who.c_str());
    return SetNoticePage(response, false, "Password", "You have changed the password!");
}

extern "C" HttpServlet* createSecurityServlet() { return new SecurityServlet; }
