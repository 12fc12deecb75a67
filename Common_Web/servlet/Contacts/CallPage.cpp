#include "Contacts/CallPage.h"
#include <cstring>
#include "PageAccounts.h"
#include "RemoteActions.h"
#include "SettingRules.h"
#include "trace.h"

int CallPage::call(HttpRequest* request, HttpResponse* response)
{
    const char* number = request->getParameter("num");
    const char* account = request->getParameter("acc");
    if (!number || !account)
        log_log(MODULE_WEB, 4, "number or account is null\n");
    std::string called = number ? number : "";
    int line = GetAccountOf(request, "acc");
    if (account && strchr(account, '@')) {
        called += "&specify_number=" + std::string(account);
        line = -1;
    }
    const bool isCalling = number && account && IsTrustIP(request->getRemoteAddr()) &&
                           sendMakeCallMsg(GetCallerCode() + line, 0, called.c_str(), true);
    return response->print(!isCalling                  ? "call failed"
                           : AsksBeforeRemoteControl() ? "The phone asks its user first."
                                                       : "call success");
}

int CallPage::hangup(HttpRequest* request, HttpResponse* response)
{
    const bool hasEnded = IsTrustIP(request->getRemoteAddr()) && AskThread(kPhone, PHONE_MSG_HANG_UP) == 1;
    return response->print(hasEnded ? "hangup success" : "hangup failed");
}
