#include "RemoteActions.h"
#include <syslog.h>
#include <algorithm>
#include <cstring>
#include <fstream>
#include "FindRow.h"
#include "PageDownloads.h"
#include "PageSettings.h"
#include "PageTools.h"
#include "PageUser.h"
#include "PhoneNotices.h"
#include "configParser.h"
#include "machine.h"
#include "trace.h"

constexpr int kLongestBody = 500 * 1024;

// Permissions

// "192.168.1.*": a "*" stands for one to three digits.
static bool MatchesPattern(const char* address, const char* pattern)
{
    if (*pattern != '*')
        return *pattern == *address && (!*pattern || MatchesPattern(address + 1, pattern + 1));
    for (int digits = 1; digits <= 3 && isdigit(static_cast<unsigned char>(address[digits - 1])); ++digits)
        if (MatchesPattern(address + digits, pattern + 1))
            return true;
    return false;
}

bool IsTrustIP(const char* address)
{
    if (!address) {
        log_log(MODULE_WEB, 4, "remote ip is null.\n");
        return false;
    }
    const std::string trusted = configParser_GetConfigString("AURILimitIP");
    if (strcasecmp(trusted.c_str(), "any") == 0)
        return true;
    if (trusted.empty())
        log_log(MODULE_WEB, 4, "Proccess action URI: Error, URI Limit All IP!\n");
    VNList<std::string> patterns;
    String2List(patterns, trusted, ',');
    for (std::string& pattern : patterns) {
        removeSpace(pattern);
        if (!pattern.empty() && MatchesPattern(address, pattern.c_str()))
            return true;
    }
    log_log(MODULE_WEB, 4, "ip is not trust.\n");
    return false;
}

bool IsTrustServerIP(const char* address, const char* list)
{
    if (!address || !list) {
        log_log(MODULE_WEB, 3, "IsTrustServerIP() para error\n");
        return false;
    }
    VNList<std::string> servers;
    String2List(servers, list, ',');
    return std::any_of(servers.begin(), servers.end(), [=](std::string server) {
        removeSpace(server);
        return server == address;
    });
}

// Actions

void AddIPtoURI(std::string& text, const char* address)
{
    if (address)
        text += std::string("&RIP=") + address;
    else
        log_log(MODULE_WEB, 3, "AddIPtoURI para error.\n");
}

void ActionURISyslog(const char* action, const char* address)
{
    if (configParser_GetConfigInt("ServerLogLevel") > 2)
        syslog(LOG_INFO, "Action URI: IP(%s) Action(%.400s)", address, action);
}

bool sendMakeCallMsg(unsigned wParam, int lParam, const char* number, bool wait)
{
    if (wait)
        return AskThread(kPhone, PHONE_MSG_MAKE_CALL, wParam, lParam, std::string(number)) == 1;
    msgPostMsgToThreadEx(msgGetThreadByName(kPhone), PHONE_MSG_MAKE_CALL, wParam, lParam, int(strlen(number)) + 1,
                         number);
    return true;
}

// The "name=value" parts of the query, from number `first` up to the tenth part.
static std::string Parameters(const std::string& query, int first)
{
    constexpr int kParts = 10;
    constexpr size_t kLongest = 127;
    VNList<std::string> parts;
    String2List(parts, query, '&');
    std::string text;
    int place = 0;
    for (const std::string& part : parts) {
        if (place >= first && place < kParts && part.find('=') != std::string::npos)
            text += (text.empty() ? "" : "&") + part.substr(0, kLongest);
        ++place;
    }
    return text;
}

struct RemoteAction {
    HttpRequest* request;
    HttpResponse* response;
    const char* address;
    std::string query;
};

// Logs the action to syslog, and returns its text with the sender's address and login for the phone.
static std::string LogAndAddSender(const RemoteAction& action, std::string text)
{
    ActionURISyslog(text.c_str(), action.address);
    AddIPtoURI(text, action.address);
    return text + "&Login=" + PageUser(action.request).GetIdentity();
}

static int TellPhone(const RemoteAction& action, uint32_t id, const std::string& text)
{
    const int answer = AskThread(kPhone, id, 0, 0, LogAndAddSender(action, text)).value_or(1);
    if (answer == 1)
        return 1;
    action.response->sendError(answer == 403 ? 403 : 400);      // 403: not for this user or not now; 400: unknown key
    return 0;
}

static int Redirect(const RemoteAction& action)
{
    return TellPhone(action, PHONE_MSG_REDIRECT_CALL, Parameters(action.query, 0));
}
static int Forward(const RemoteAction& action)
{
    return TellPhone(action, PHONE_MSG_SETPHONE_CFG, Parameters(action.query, 0));
}

static int Command(const RemoteAction& action)
{
    std::string text = action.query;
    if (configParser_GetConfigString("ISUME") == "1" && text.compare(0, 7, "key=IP:") == 0)
        text = std::string("key=IP:") + action.address + text.substr(text.rfind(':'));
    return TellPhone(action, PHONE_MSG_ACTION_URI, text);
}

// Only logs the request: the login filter passes its document to the phone.
static int Csta(const RemoteAction& action)
{
    ActionURISyslog(action.query.c_str(), action.address);
    return 1;
}

static int PhoneSettings(const RemoteAction& action)
{
    constexpr char kFile[] = "/tmp/phonecfg.ini";
    if (AskThread(kPhone, PHONE_MSG_EXPORT_PHONECFG, 0, 0, LogAndAddSender(action, Parameters(action.query, 1))) != 1)
        return 1;
    SetDownload(action.response, "text/xml", "phonecfg.ini");
    const bool isSent = SendFile(action.response, kFile);
    remove(kFile);
    if (!isSent)
        log_log(MODULE_WEB, 3, "export phonecfg.ini End. failed to open file\n");
    return isSent;
}

static int Provision(const RemoteAction& action)
{
    const char* server = action.request->getParameter("Server");
    const char* user = action.request->getParameter("UserName");
    const auto password = ChangedField(action.request, "Password", "PhoneAutoProvisionPassword");
    if (!server)
        return 0;
    writeConfigOperate(FILE_GLOBAL, "AutoProvisionServerURL", server, -1);
    if (user) {
        writeConfigOperate(FILE_GLOBAL, "AutoProvisionUser", user, -1);
        if (password)
            writeConfigOperate(FILE_GLOBAL, "AutoProvisionPassword", password->c_str(), -1);
    }
    Notice{BROAD_MSG_AUTOP_SERVER_CHANGED, 0, 0, false}.Send();
    return 1;
}

static int Screenshot(const RemoteAction& action)
{
    constexpr char kPicture[] = "/tmp/screen.jpg";
    const char* command = action.request->getParameter("command");
    const char* type = action.request->getParameter("type");
    if (!command || strcmp(command, "screenshot") != 0)
        return 1;
    remove(kPicture);
    const char* const draw[] = {"/boot/bin/utrac", "-s", kPicture, nullptr};
    g_machine.run(draw, nullptr, true);
    SetDownload(action.response, "image/jpeg", "screen.jpg",
                type && strcmp(type, "download") == 0 ? "attachment" : "inline");
    const bool isSent = SendFile(action.response, kPicture);
    log_log(MODULE_WEB, isSent ? 6 : 3, isSent ? "show screenshot Success!\n" : " failed to open screenshot file\n");
    return isSent;
}

// Each parameter needs the right to change its item.
struct ActionItem {
    const char *parameter, *level;
};
static constexpr ActionItem kForwardItems[] = {{"Forward_always_enable", "FeaturesAlwaysForwardEnabled"},
                                               {"Forward_always_target", "FeaturesAlwaysForwardTarget"},
                                               {"Forward_busy_enable", "FeaturesBusyForwardEnabled"},
                                               {"Forward_busy_target", "FeaturesBusyForwardTarget"},
                                               {"Forward_noanswer_enable", "FeaturesNoAnswerForwardEnabled"},
                                               {"Forward_noanswer_target", "FeaturesNoAnswerForwardTarget"},
                                               {"Forward_noanswer_ringtimes", "FeaturesNoAnswerForwardRingtimes"}};
static constexpr ActionItem kServerItems[] = {{"Server", "PhoneServerURL"},
                                              {"UserName", "PhoneAutoProvisionAccount"},
                                              {"Password", "PhoneAutoProvisionPassword"}};

template <size_t Count>
static bool MayChange(HttpRequest* request, const PageUser& user, const char* page, const ActionItem (&items)[Count])
{
    return user.MayChange(page) && std::all_of(std::begin(items), std::end(items), [&](const ActionItem& item) {
               return !request->getParameter(item.parameter) || user.MayChange(item.level);
           });
}

static bool MayControlCalls(HttpRequest*, const PageUser& user) { return user.MayChange("PhoneCallControl"); }
static bool MayPressKey(HttpRequest* request, const PageUser& user)
{
    const std::string key = FieldOf(request, "key");
    return key == "DNDOn" || key == "DNDOff" ? user.MayChange("features-forward") && user.MayChange("FeaturesDNDStatus")
                                             : MayControlCalls(request, user);
}
static bool MayForward(HttpRequest* request, const PageUser& user)
{
    return MayChange(request, user, "features-forward", kForwardItems);
}
static bool MaySeeForwards(HttpRequest*, const PageUser& user)
{
    return user.MaySee("features-forward") &&
           std::all_of(std::begin(kForwardItems), std::end(kForwardItems),
                       [&](const ActionItem& item) { return user.MaySee(item.level); });
}
static bool MayProvision(HttpRequest* request, const PageUser& user)
{
    return MayChange(request, user, "settings-autop", kServerItems);
}
static bool MaySeeScreen(HttpRequest* request, const PageUser& user)
{
    const bool isPicture = FieldOf(request, "command") == "screenshot";
    return user.IsLoggedIn() || (isPicture && !request->isAddressedByName());
}
static bool AlwaysAllowed(HttpRequest*, const PageUser&) { return true; }

// Chosen by the beginning of the query. An action needs the same rights as the page with its settings.
static constexpr struct {
    const char* id;
    int (*run)(const RemoteAction& action);
    bool (*isAllowed)(HttpRequest* request, const PageUser& user);
} kActions[] = {{"key", Command, MayPressKey},
                {"number", Command, MayControlCalls},
                {"phonecfg", PhoneSettings, MaySeeForwards},
                {"redirectcall", Redirect, MayControlCalls},
                {"forward", Forward, MayForward},
                {"Server", Provision, MayProvision},
                {"command", Screenshot, MaySeeScreen},
                {"csta", Csta, AlwaysAllowed}};

void getURIType(const char* query, std::string& kind)
{
    kind.clear();
    for (const auto& action : kActions)
        if (query && kind.empty() && strncmp(query, action.id, strlen(action.id)) == 0)
            kind = action.id;
}

bool MayAct(HttpRequest* request, const std::string& kind, const PageUser& user)
{
    const auto* action = FindRow(kActions, kind);
    return action && action->isAllowed(request, user);
}

int proccessActionURI(HttpRequest* request, HttpResponse* response, const std::string& kind, const std::string& query)
{
    const auto* action = FindRow(kActions, kind);
    if (!action) {
        log_log(MODULE_WEB, 3, "proccessActionURI para error.\n");
        response->sendError(404);
        return 0;
    }
    const char* address = request->getRemoteAddr();
    if (!IsTrustIP(address)) {
        log_log(MODULE_WEB, 4, "proccessActionURI() limitip action not send\n");
        ActionURISyslog("Permission Denied !", address ? address : "");
        response->sendError(401);
        return 0;
    }
    if (!MayAct(request, kind, PageUser(request))) {
        ActionURISyslog("Permission Denied !", address);
        response->sendError(403);
        return 0;
    }
    return action->run({request, response, address, query.substr(0, 1023)});
}

// Documents for the phone

static std::string ReadBody(HttpRequest* request)
{
    const int length = request->getContentLength();
    std::string body(length > 0 && length <= kLongestBody ? length : 0, 0);
    size_t read = 0;
    while (read < body.size()) {
        const int got = request->read(&body[read], int(body.size() - read));
        if (got <= 0)
            break;
        read += got;
    }
    body.resize(read);
    return body;
}

int doProcessCSTA(HttpRequest* request, HttpResponse* response)
{
    constexpr int kPatience = 10000;            // ms; the phone answers after executing the request
    const std::string body = ReadBody(request);
    if (body.empty()) {
        log_log(MODULE_WEB, 3, "doProcessCSTA: No content on request\n");
        response->sendError(400);
        return 0;
    }
    if (msgSendMsgToThreadTimeoutEx(msgGetThreadByName(kPhone), BROAD_MSG_CSTA_REQUEST, 0, 0, int(body.size()),
                                    body.data(), kPatience) == 0) {
        response->sendError(400);
        return 0;
    }
    if (SendFile(response, "/tmp/CSTAResponseXml.xml"))
        return 1;
    log_log(MODULE_WEB, 3, "doProcessCSTA: failed to open file\n");
    response->sendError(500);
    return 0;
}

int ProcessPushXml(HttpRequest* request, bool fromForm)
{
    const char* address = request->getRemoteAddr();
    std::string document;
    if (IsTrustServerIP(address, configParser_GetConfigString("PushXMLServerIP").c_str())) {
        if (fromForm) {
            const char* text = request->getParameter("editPushXML");
            document = text ? text : "";
        } else if (const std::string body = ReadBody(request); body.compare(0, 4, "xml=") == 0) {
            document = body.substr(4);
        }
    }
    if (document.empty()) {
        log_log(MODULE_WEB, 4, "pushXML() don't have remoteIP, or ip don't match, or xmlvalue is error.\n");
        return 0;
    }
    std::ofstream file("/tmp/XmlBrowserFile.xml", std::ios::binary);
    if (!(file << document).flush()) {
        log_log(MODULE_WEB, 3, "pushXML() End. failed to open file\n");
        return 0;
    }
    return AskThread(kPhone, PHONE_MSG_XML_PUSH_FILE) == 1;     // the phone has read it; the next file may replace it
}
