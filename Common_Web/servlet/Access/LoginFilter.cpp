#include <cstring>
#include <list>
#include "Access/Logins.h"
#include "DeviceLib.h"
#include "PageText.h"
#include "PageTools.h"
#include "PageUser.h"
#include "RemoteActions.h"
#include "configParser.h"
#include "trace.h"

// Runs before every page, and lets nobody pass who has not logged in.
class LoginListener final : public HttpListener {
public:
    int init() override { return 1; }
    int destory() override { return 1; }
    int onRequest(HttpRequest* request, HttpResponse* response) override;

};

static void SetLogLevel()
{
    const int level = configParser_GetConfigInt("ServerLogLevel");
    const std::string text = "ANY =" + std::to_string(level);
    RunCmdRecord record{};
    record.level = text.c_str();
    run_cmd_log_apply(&record);
    WebDebug::getInstance()->setDebugLevel(level <= 3 ? 2 : level <= 5 ? 1 : 0);
}

static std::string Language()
{
    std::list<std::string> names;
    ReadFiles::FindFiles(&names, "/phone/www/htdocs/language", ".js", false, false);
    const std::string wanted = configParser_GetConfigString("LanguageWebLang");
    for (const std::string& name : names)
        if (name.substr(name.find('.') + 1) == wanted)
            return name;
    return names.empty() ? "" : names.front();
}

struct Credentials {
    std::string user, password;
    bool isInAddress = false;
};

static Credentials SplitLogin(const std::string& text)
{
    const size_t colon = text.find(':');
    return {text.substr(0, colon), colon == std::string::npos ? "" : text.substr(colon + 1)};
}

// Takes the login from the end of the address, "...&@admin:secret", and removes it there; else from the "Basic" header.
static Credentials ExtractCredentials(std::string& query, const char* authorization)
{
    if (const size_t at = query.find("&@"); at != std::string::npos) {
        Credentials login = SplitLogin(query.substr(at + 2));
        login.isInAddress = true;
        query.resize(at);
        return login;
    }
    if (strncasecmp(authorization, "Basic ", 6) != 0)
        return {};
    const std::string text = authorization + 6;
    std::string plain(text.size() / 4 * 3 + 3, 0);
    const int length = Base64Dec(reinterpret_cast<unsigned char*>(plain.data()),
                                 reinterpret_cast<const unsigned char*>(text.data()), int(text.size()));
    plain.resize(std::max(0, length));
    return SplitLogin(plain);
}

static bool IsLoggedIn(HttpRequest* request) { return PageUser(request).IsLoggedIn(); }

static std::string LoginForm(HttpRequest* request, const std::string& query)
{
    const std::string page = FieldOf(request, "p");
    if (page.empty())
        return LoginAddress({{"jumpto", "URI"}}) + "&" + query;
    std::string place = page == "contacts-preview" ? "contactsbasic" : page;
    const bool ofAccount = page.compare(0, 8, "account-") == 0 || page == "phone-features-line";
    if (ofAccount)
        return LoginAddress({{"jumpto", place}, {"acc", FieldOf(request, "acc")}});
    if (page == "dsskey")
        return LoginAddress({{"jumpto", place}, {"model", FieldOf(request, "model")}});
    return LoginAddress({{"jumpto", place}});
}

// Any website can make a browser open a link to the phone. So a link with a login has the rights of that login alone,
// whichever site it comes from. A link without one uses the browser's session, but only if the user or one of our pages
// has opened it. False: the request is answered.
static bool AuthorizeAction(HttpRequest* request, HttpResponse* response, const Credentials& login,
                            const std::string& query)
{
    if (!login.isInAddress && request->isFromOtherSite()) {
        response->sendError(403);
        return false;
    }
    if (request->isByBrowser() && (login.isInAddress || request->isEmbeddedInUnknownPage()))
        request->detachSession();
    const LoginWay way = request->isByBrowser() ? LOGIN_BY_LINK : LOGIN_BY_PROGRAM;
    if (IsLoggedIn(request) || (!login.user.empty() && LogIn(request, way, login.user, login.password) == LOGIN_DONE))
        return true;
    if (request->isPageView()) {                // no "Basic" login: browsers send it with other sites' links, too
        response->sendRedirect(LoginForm(request, query).c_str());
        return false;
    }
    response->addHeader("WWW-Authenticate", "Basic realm=\"VOIP PHONE\"");
    response->sendError(401);
    return false;
}

// Pushed pages and CSTA need no login. So they must come from a program, not from a browser at an allowed address.
static bool IsServerRequest(HttpRequest* request) { return request->isOwnForm() && !request->isByPage(); }

// True if the request is answered; otherwise it continues as a request for a page.
static bool RunAction(HttpRequest* request, HttpResponse* response, const std::string& kind, const std::string& query)
{
    if (proccessActionURI(request, response, kind, query) == 0)
        return false;
    if (kind != "csta" || configParser_GetConfigString("EnableCSTA") != "1")
        return kind == "command";
    if (IsServerRequest(request))
        doProcessCSTA(request, response);
    else
        response->sendError(403);
    return true;
}

int LoginListener::onRequest(HttpRequest* request, HttpResponse* response)
{
    std::string query = request->getRequestURI() + strlen("/servlet?"), action;
    const Credentials login = ExtractCredentials(query, request->getAuthorization());
    getURIType(query.c_str(), action);
    SetLogLevel();
    EndOutdatedSession(request);
    WebDebug::getInstance()->setUser(PageUser(request).GetIdentity().c_str());
    response->setDeviceType(std::to_string(GetPhoneType()).c_str());
    request->setLanguage(Language().c_str());

    const char* page = request->getParameter("p");
    const auto showsPage = [&] { return !page || IsLoggedIn(request); };        // a page after an action needs a login
    if (page && (strcmp(page, "login") == 0 || strcmp(page, "command") == 0))
        return 1;
    if (query.compare(0, 4, "push") == 0) {
        if (IsServerRequest(request) && ProcessPushXml(request, false) == 1)
            return showsPage();
        response->sendError(403);
        return 0;
    }
    const bool isDownload = query.compare(0, 8, "download") == 0;
    if (!isDownload && action.empty()) {
        if (IsLoggedIn(request))
            return 1;
        response->sendRedirect(LoginForm(request, query).c_str());
        return 0;
    }
    if (!MayAct(request, action, PageUser("")) && !AuthorizeAction(request, response, login, query))
        return 0;
    return isDownload || (!RunAction(request, response, action, query) && showsPage());
}

extern "C" HttpListener* createLoginListener() { return new LoginListener; }
