#include "Account/AccountPage.h"
#include "LineServers.h"
#include "PageAccounts.h"
#include "WebPage.h"

static constexpr struct {
    const char* field;                          // of the form, followed by the server's number
    std::string LineServer::*value;
} kServerFields[] = {
    {"server", &LineServer::host}, {"port", &LineServer::port}, {"expires", &LineServer::expire},
    {"RetryCounts", &LineServer::retries},
};
static constexpr struct {
    const char *number, *level;
    LineServer LineServers::*server;
} kServers[] = {
    {"1", "RegisterSipServer", &LineServers::first}, {"2", "RegisterBackupOutboundProxyServer", &LineServers::second},
};

static std::vector<PageSetting> Settings()
{
    std::vector<PageSetting> settings = {
        {"AccountEnable", "RegisterLineActive"},
        {"AccountLabel", "RegisterAccountLabel"},
        {"AccountDisplayName", "RegisterDisplayName"},
        {"AccountRegisterName", "RegisterName"},
        {"AccountUserName", "RegisterUserName"},
        {"AccountPassword", "RegisterAccountPassword", PageSetting::SECRET},
        {"AccountOutboundSwitch", "RegisterEnabledOutboundProxyServer"},
        {"AccountStunSwitch", "RegisterNATTraversal"},
        {"AccountStunServerHost", "RegisterSTUNServer"},
        {"AccountSTUNPort", "RegisterSTUNServer"},
        {"AccountOutboundProxy", "RegisterOutboundProxyServer"},
        {"AccountOutboundPort", "RegisterOutboundProxyServer"},
    };
    for (const auto& [setting, value] : SettingsOf(LineServers()))      // stored together; ComputeValues checks rights
        settings.push_back({setting, nullptr, PageSetting::COMPUTED});
    return settings;
}

class AccountRegisterServlet final : public AccountPage {
public:
    AccountRegisterServlet()
        : AccountPage({"account-register", "account-register", Settings(), {},
                       {"SwitchAccount", "RegisterSipServer", "RegisterTransportItem",
                        "RegisterBackupOutboundProxyServer", "RegisterAccountStatus"},
                       {{"server1", "port1", "expires1", "RetryCounts1", "AccountTransport"},
                        {"server2", "port2", "expires2", "RetryCounts2", "AccountTransport"}}},
                  {{"load", &AccountRegisterServlet::loadConfig},
                   {"write", &AccountRegisterServlet::writeConfig, CHANGES},
                   {"askstatus", &AccountRegisterServlet::askStatus}})
    {
    }

    // Sends the line's state as a number. The page below uses it, too.
    static int PrintStatus(int account, HttpResponse* response)
    {
        const bool isOn = account >= 0 && AccountText("AccountEnable", account) == "1";
        return response->print(std::to_string(isOn ? GetLineState(account) : 0).c_str());
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    NewValues ComputeValues(HttpRequest* request) override;
    int askStatus(HttpRequest* request, HttpResponse* response)
    {
        return PrintStatus(GetAccountId(request), response);
    }
};

bool AccountRegisterServlet::FillPage(HttpRequest* request, TMPL_varlist* list)
{
    const int account = GetAccountId(request);
    std::string status;
    MapAccountStatusToString(status, GetLineState(account));
    SetVariables(list, {{"AccountStatus", status},
                        {"failure", GetLineFailure(account)},
                        {"hasPassword", AccountText("AccountPassword", account).empty() ? "" : "1"}});
    const LineServers servers = ServersOf(account);
    SetVariables(list, {{"AccountTransport", servers.Main().transport}});
    for (const auto& [number, level, server] : kServers)
        for (const auto& [field, value] : kServerFields)
            SetVariables(list, {{(std::string(field) + number).c_str(), servers.*server.*value}});
    return AccountPage::FillPage(request, list);
}

WebPage::NewValues AccountRegisterServlet::ComputeValues(HttpRequest* request)
{
    const LineServers before = ServersOf(GetAccountId(request));
    LineServers servers = before;
    const auto take = [=](const std::string& field, const char* level, std::string& value) {
        value = ChangedText(request, field, level).value_or(value);
    };
    for (const auto& [number, level, server] : kServers) {
        for (const auto& [field, value] : kServerFields)
            take(std::string(field) + number, level, servers.*server.*value);
        take("AccountTransport", "RegisterTransportItem", (servers.*server).transport);
    }
    const auto settings = SettingsOf(servers);
    return servers == before ? NewValues() : NewValues(settings.begin(), settings.end());
}

// This phone has no settings for unified communication servers: the page only answers requests for a line's state.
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
