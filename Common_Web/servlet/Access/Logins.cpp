#include "Access/Logins.h"
#include <algorithm>
#include <chrono>
#include <cstring>
#include <vector>
#include "PageUser.h"
#include "VNHashMap.h"
#include "configParser.h"
#include "filePassword.h"

using Clock = std::chrono::steady_clock;

struct FailedLogins {
    std::vector<std::string> identities;        // the user of each failed login; "" for an unknown name
    Clock::time_point last;
};
static VNHashMap<std::string, FailedLogins, STRING_HASH> g_failed(false, 10, 100);             // by FailureKey
constexpr size_t kAllowed = 3;
constexpr std::chrono::seconds kLocked(180);

static bool HasExpired(const FailedLogins& failed) { return Clock::now() - failed.last >= kLocked; }

static std::string AddressOf(HttpRequest* request)
{
    const char* address = request->getRemoteAddr();
    return address ? address : "";
}

static std::string FailureKey(HttpRequest* request, LoginWay way)
{
    return AddressOf(request) + " " + std::to_string(way);
}

bool IsAddressLocked(HttpRequest* request, LoginWay way)
{
    const auto failed = g_failed.find(FailureKey(request, way));
    return failed != g_failed.end() && failed->value.identities.size() >= kAllowed && !HasExpired(failed->value);
}

static void ForgetOldFailures()
{
    for (auto failed = g_failed.begin(); failed != g_failed.end();)
        failed = HasExpired(failed->value) ? g_failed.erase(failed) : ++failed;
}

// Keeps failures for other users: otherwise somebody could guess their passwords between logins with his own.
static void ForgetFailuresOf(const std::string& identity, std::vector<std::string>& identities)
{
    const auto isForgiven = [&](const std::string& each) { return each.empty() || each == identity; };
    identities.erase(std::remove_if(identities.begin(), identities.end(), isForgiven), identities.end());
}

void PrintLocked(HttpResponse* response)
{
    response->setContentType("text/plain");
    response->sendError(401);
    response->print("Too many wrong passwords. Try again in 3 minutes.");
}

// "" for a wrong password or an unknown name.
static std::string IdentityOf(const std::string& user, const std::string& password)
{
    std::string identity;
    GetIdentityByName(user.c_str(), identity);
    const filePassword file;
    const bool isRight =
        !identity.empty() && file.IsRightUserPassword(file.GetNameInFile(user, identity).c_str(), password.c_str());
    const bool isOff = identity == "var" && configParser_GetConfigString("AdvancedVarEnabled") == "0";
    return isRight && !isOff ? identity : "";
}

// True if the password equals the name, as on a new phone, and another site may have sent the login.
static bool IsUntrustedDefaultPassword(HttpRequest* request, LoginWay way, const std::string& user)
{
    return (way == LOGIN_BY_LINK || request->isAddressedByName()) && !IdentityOf(user, user).empty();
}

static std::string EncryptedPasswordOf(const char* identity)
{
    std::string name;
    GetNameByIdentity(name, identity);
    const filePassword file;
    return file.GetEncrypted(file.GetNameInFile(name, identity).c_str());
}

void KeepSession(HttpRequest* request, const std::string& identity)
{
    HttpSession* session = request->getSession(1);
    session->setAttribute("user", strdup(identity.c_str()));
    session->setAttribute("password", strdup(EncryptedPasswordOf(identity.c_str()).c_str()));
}

void EndOutdatedSession(HttpRequest* request)
{
    HttpSession* session = request->getSession(0);
    const char* user = session ? session->getAttribute("user") : nullptr;
    const char* password = session ? session->getAttribute("password") : nullptr;
    if (user && password && EncryptedPasswordOf(user) != password)
        session->invalidate();
}

LoginResult LogIn(HttpRequest* request, LoginWay way, const std::string& user, const std::string& password)
{
    const std::string address = AddressOf(request);
    ForgetOldFailures();
    if (IsAddressLocked(request, way))
        return LOGIN_LOCKED;
    const std::string identity = IdentityOf(user, password);
    if (identity.empty()) {
        WebDebug::getInstance()->error("ip:%s The password is error!\n", address.c_str());
        FailedLogins& failed = g_failed[FailureKey(request, way)];
        failed.last = Clock::now();
        GetIdentityByName(user.c_str(), failed.identities.emplace_back());
        if (failed.identities.size() < kAllowed)
            return LOGIN_REFUSED;
        WebDebug::getInstance()->error("Web system has locked.\n");
        return LOGIN_LOCKED;
    }
    if (IsUntrustedDefaultPassword(request, way, user))
        return LOGIN_DEFAULT_PASSWORD;
    if (const auto failed = g_failed.find(FailureKey(request, way)); failed != g_failed.end())
        ForgetFailuresOf(identity, failed->value.identities);
    KeepSession(request, identity);
    if (const int minutes = configParser_GetConfigInt("ReLogOffTime"); minutes > 0)
        request->getSession(1)->setMaxInactiveInterval(minutes * 60);
    WebDebug::getInstance()->setUser(identity.c_str());
    WebDebug::getInstance()->info("ip:%s Login in success!\n", address.c_str());
    return LOGIN_DONE;
}

std::string LoginAddress(const std::initializer_list<UrlParameter>& parameters)
{
    return PageAddress("login", parameters, "loginForm");
}
