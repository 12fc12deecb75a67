#include <cstring>
#include "Account/AccountPage.h"
#include "PageAccounts.h"
#include "PageTools.h"
#include "WebPage.h"
#include "configParser.h"

struct ServerField {
    const char *key, *field;                    // of the account's file; variable and form field with its number
    const char* byDefault;
};
static constexpr ServerField kServerFields[] = {
    {"server", "server", ""}, {"port", "port", "5060"}, {"expires", "expires", "3600"},
    {"RetryCounts", "RetryCounts", "3"},
};

static std::string FileOf(int account) { return "/config/user/voip/sipAccount" + std::to_string(account) + ".cfg"; }

static _HREGISTRY_* SectionOf(int account, const std::string& section)
{
    return registryOpen(FileOf(account).c_str(), section.c_str());
}

class AccountRegisterServlet final : public AccountPage {
public:
    AccountRegisterServlet()
        : AccountPage({"account-register", "account-register",
                   {
                       {"AccountEnable", "RegisterLineActive"},
                       {"AccountLabel", "RegisterAccountLabel"},
                       {"AccountDisplayName", "RegisterDisplayName"},
                       {"AccountRegisterName", "RegisterName"},
                       {"AccountUserName", "RegisterUserName"},
                       {"AccountOutboundSwitch", "RegisterEnabledOutboundProxyServer"},
                       {"AccountTransport", "RegisterTransportItem"},
                       {"AccountStunSwitch", "RegisterNATTraversal"},
                       {"AccountStunServerHost", "RegisterSTUNServer"},
                       {"AccountSTUNPort", "RegisterSTUNServer"},
                       {"AccountOutboundProxy", "RegisterOutboundProxyServer"},
                       {"AccountOutboundPort", "RegisterOutboundProxyServer"},
                   },
                   {},
                   {"SwitchAccount", "RegisterSipServer", "RegisterAccountPassword",
                    "RegisterBackupOutboundProxyServer", "RegisterAccountStatus"}},
                  {{"load", &AccountRegisterServlet::loadConfig},
                   {"write", &AccountRegisterServlet::writeConfig, CHANGES},
                   {"askstatus", &AccountRegisterServlet::askStatus}})
    {
    }

    // The number of the line's state; also for the page of other servers.
    static int PrintStatus(int account, HttpResponse* response)
    {
        const bool isOn = account >= 0 && AccountText("AccountEnable", account) == "1";
        return response->print(std::to_string(isOn ? GetLineState(account) : 0).c_str());
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    void StoreMore(HttpRequest* request) override;
    int askStatus(HttpRequest* request, HttpResponse* response)
    {
        return PrintStatus(GetAccountId(request), response);
    }
};

// An account of older settings has one server, outside the two sections.
static bool HasOldServer(int account)
{
    const auto isEmpty = [=](const char* section) {
        return std::string(registryGetString(SectionOf(account, section), "server", "")).empty();
    };
    return isEmpty("sipserver1") && isEmpty("sipserver2") && !AccountText("AccountSIPServerHost", account).empty();
}

bool AccountRegisterServlet::FillPage(HttpRequest* request, TMPL_varlist* list)
{
    const int account = GetAccountId(request);
    std::string status;
    MapAccountStatusToString(status, GetLineState(account));
    SetVariables(list, {{"AccountStatus", status},
                        {"failure", GetLineFailure(account)},
                        {"hasPassword", AccountText("AccountPassword", account).empty() ? "" : "1"}});
    for (const char* number : {"1", "2"}) {
        _HREGISTRY_* section = SectionOf(account, std::string("sipserver") + number);
        for (const ServerField& field : kServerFields)
            SetVariables(list, {{(std::string(field.field) + number).c_str(),
                                 GetStringAndReplaceChar(section, field.key, field.byDefault)}});
    }
    if (HasOldServer(account))
        SetVariables(list, {{"server1", AccountText("AccountSIPServerHost", account)},
                            {"port1", AccountText("AccountSIPServerPort", account)},
                            {"expires1", AccountText("AccountExpire", account)}});
    else
        SetVariables(list, {{"AccountTransport",
                             GetStringAndReplaceChar(SectionOf(account, "sipserver1"), "transport", "0")}});
    return AccountPage::FillPage(request, list);
}

static void StoreField(HttpRequest* request, const std::string& field, _HREGISTRY_* section, const char* key)
{
    if (const char* value = ChangedField(request, field))
        RegSetString(section, key, value, false);
}

void AccountRegisterServlet::StoreMore(HttpRequest* request)
{
    const int account = GetAccountId(request);
    const PageUser user(request);
    const char* password = ChangedField(request, "AccountPassword");
    if (password && strcmp(password, kMask) != 0 && user.MayChange("RegisterAccountPassword"))
        writeConfigOperate(FILE_ACCOUNT, "AccountPassword", password, account);
    if (user.MayChange("RegisterOutboundProxyServer")) {
        _HREGISTRY_* proxy = SectionOf(account, "outboundProxy1");
        StoreField(request, "AccountOutboundProxy", proxy, "server");
        StoreField(request, "AccountOutboundPort", proxy, "port");
        registryFlush(proxy);
    }
    if (user.MayChange("RegisterSipServer")) {
        if (const char* server = ChangedField(request, "server1"))
            writeConfigOperate(FILE_ACCOUNT, "AccountSIPServerHost", server, account);
        if (const char* port = ChangedField(request, "port1"))
            writeConfigOperate(FILE_ACCOUNT, "AccountSIPServerPort", port, account);
    }
    for (const auto& [number, level] :
         {std::pair("1", "RegisterSipServer"), std::pair("2", "RegisterBackupOutboundProxyServer")}) {
        _HREGISTRY_* section = SectionOf(account, std::string("sipserver") + number);
        for (const ServerField& field : kServerFields)
            if (user.MayChange(level))
                StoreField(request, std::string(field.field) + number, section, field.key);
        if (user.MayChange("RegisterTransportItem"))
            StoreField(request, "AccountTransport", section, "transport");
        registryFlush(section);
    }
    AccountPage::StoreMore(request);
}

// Accounts of the other kind of server have only the state.
class AccountRegisterLyncServlet final : public AccountPage {
public:
    AccountRegisterLyncServlet()
        : AccountPage({"account-register-lync", "account-register", {}},
                      {{"load", &AccountRegisterLyncServlet::ShowNothing},
                       {"write", &AccountRegisterLyncServlet::ShowNothing, CHANGES},
                       {"askstatus", &AccountRegisterLyncServlet::askStatus}})
    {
    }

private:
    int ShowNothing(HttpRequest*, HttpResponse*) { return 1; }
    int askStatus(HttpRequest* request, HttpResponse* response)
    {
        return AccountRegisterServlet::PrintStatus(GetAccountId(request), response);
    }
};

extern "C" HttpServlet* createAccountRegisterLyncServlet() { return new AccountRegisterLyncServlet; }
extern "C" HttpServlet* createAccountRegisterServlet() { return new AccountRegisterServlet; }
