#include <cstring>
#include "Access/Logins.h"
#include "PageDevice.h"
#include "PageText.h"
#include "PageTools.h"
#include "RemoteActions.h"
#include "trace.h"

class LoginServlet final : public HttpServlet {
public:
    int init() override { return 1; }
    int destory() override { return 1; }
    int onRequest(HttpRequest* request, HttpResponse* response) override;

private:
    static int loginForm(HttpRequest* request, HttpResponse* response, LoginResult result);
    static int login(HttpRequest* request, HttpResponse* response);
    static int logout(HttpRequest* request, HttpResponse* response);
};

int LoginServlet::onRequest(HttpRequest* request, HttpResponse* response)
{
    response->setContentType("text/html");
    const std::string q = FieldOf(request, "q");
    if (q == "logout")                          // works also while this address is locked
        return logout(request, response);
    if (IsAddressLocked(request, LOGIN_BY_FORM)) {
        PrintLocked(response);
        return 1;
    }
    if (q == "loginForm" || q == "load")
        return loginForm(request, response, LOGIN_DONE);
    if (q == "login")
        return login(request, response);
    response->sendError(404);
    return 1;
}

// The query that needed the login: all that follows "jumpto=URI&".
static std::string SavedQuery(HttpRequest* request)
{
    const std::string address = request->getRequestURI();
    const size_t at = address.find("jumpto=URI&");
    return at == std::string::npos ? "" : address.substr(at + strlen("jumpto=URI&"));
}

int LoginServlet::loginForm(HttpRequest* request, HttpResponse* response, LoginResult result)
{
    const bool hasFailed = result != LOGIN_DONE;
    std::string place = FieldOf(request, "jumpto"), account = FieldOf(request, place == "dsskey" ? "model" : "acc");
    if (place == "URI" && !hasFailed)
        account = SavedQuery(request);
    if (hasFailed)
        account = FieldOf(request, "acc");
    TMPL_varlist* list = AddDevType(SetVariables(nullptr, {{"jumpto", place}, {"acc", account}}));
    if (hasFailed) {
        SetVariables(list, {{"notice", "The username or password is error!"},
                            {"isKnownToAll", result == LOGIN_DEFAULT_PASSWORD ? "1" : ""},
                            {"username", FieldOf(request, "username")}});
        response->sendError(401);
    }
    return response->render("/phone/www/WEB-INFO/template/loginForm.htm", list);
}

// Leads only to pages of this phone, never to a remote action: otherwise a link could run one with the user's login.
static std::string RedirectTarget(const std::string& place, const std::string& account)
{
    if (place == "URI") {
        std::string action;
        getURIType(account.c_str(), action);
        const bool isPage = action.empty() && ("&" + account).find("&p=") != std::string::npos;
        return isPage ? "/servlet?" + account.substr(0, account.find_first_of("\r\n")) : PageAddress("status");
    }
    if (place.empty() || place == "status")
        return PageAddress("status");
    if (place.compare(0, 8, "account-") == 0 || place == "phone-features-line")
        return PageAddress(place, {{"acc", account.empty() ? "0" : account}});
    if (place == "contactsbasic")
        return PageAddress(place, {{"num", "1"}, {"group", ""}});
    if (place == "dsskey")
        return PageAddress(place, {{"model", account}});
    return PageAddress(place);
}

int LoginServlet::login(HttpRequest* request, HttpResponse* response)
{
    if (!request->isOwnForm()) {                // three links of another site would lock the user out
        response->sendError(403);
        return 1;
    }
    if (!request->getParameter("username") || !request->getParameter("pwd")) {
        log_log(MODULE_WEB, 4, "user or password is null!\n");
        return loginForm(request, response, LOGIN_DONE);
    }
    const LoginResult result = LogIn(request, LOGIN_BY_FORM, FieldOf(request, "username"), FieldOf(request, "pwd"));
    switch (result) {
        case LOGIN_DONE:
            response->sendRedirect(RedirectTarget(FieldOf(request, "jumpto"), FieldOf(request, "acc")).c_str());
            return 1;
        case LOGIN_LOCKED:
            PrintLocked(response);
            return 1;
        default:
            return loginForm(request, response, result);
    }
}

int LoginServlet::logout(HttpRequest* request, HttpResponse* response)
{
    if (request->isFromOtherSite()) {
        response->sendError(403);
        return 1;
    }
    WebDebug::getInstance()->info("ip:%s Login out!\n", request->getRemoteAddr());
    if (HttpSession* session = request->getSession(0))
        session->invalidate();
    response->sendRedirect(LoginAddress({{"jumpto", "status"}}).c_str());
    WebDebug::getInstance()->setUser(nullptr);
    return 1;
}

extern "C" HttpServlet* createLoginServlet() { return new LoginServlet; }
