#include <cstring>
#include "DeviceLib.h"
#include "PageAccounts.h"
#include "PageTools.h"
#include "PhoneNumber.h"
#include "StoredList.h"
#include "TextMessages.h"
#include "WebPage.h"
#include "etlMessage.h"
#include "trace.h"

class FeaturesSMSServlet final : public WebPage {
public:
    FeaturesSMSServlet()
        : WebPage({"features-sms", "features-sms", {}},
                  {{"load", &FeaturesSMSServlet::loadConfig, BY_DEFAULT}, {"send", &FeaturesSMSServlet::send, CHANGES}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    int send(HttpRequest* request, HttpResponse* response);
};

bool FeaturesSMSServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    TMPL_loop* loop = nullptr;
    for (int account = 0; account < GetAccountMax(); ++account) {
        const std::string user = AccountText("AccountUserName", account);
        if (AccountText("AccountEnable", account) != "1" || user.empty() || !IsRegistered(GetLineState(account)))
            continue;
        std::string host, port;
        GetSipServerHost(host, port, account);
        loop = AddRow(loop, {{"selValue", account}, {"selName", user + "@" + host}});
    }
    TMPL_add_loop(list, "selectAccount", loop);
    return true;
}

struct TextMessage {
    int account;
    std::string server, text, toUser, toServer;
};

// Adds the message to the phone's outbox. The phone has saved its list before and reloads it afterwards.
static bool ToOutbox(const TextMessage& message)
{
    const StoredMessage stored = {
        AccountText("AccountDisplayName", message.account), AccountText("AccountUserName", message.account),
        message.server, message.toUser, message.toUser, message.toServer, message.text, netGetLocalTime(),
        BOX_OUTBOX, MESSAGE_READ};
    return ChangeList(kMessageList, [&](pugi::xml_node messages) { AppendMessage(messages, stored); }) == LIST_STORED;
}

int FeaturesSMSServlet::send(HttpRequest* request, HttpResponse* response)
{
    const char *target = request->getParameter("editMsgTarget"), *text = request->getParameter("editMsgTxt");
    TextMessage message = {GetAccountOf(request, "acc"), "", text ? text : "", "", ""};
    if (target && strncmp(target, "sip:", 4) == 0)
        target += 4;
    if (message.account < 0 || !target || !*target)
        return 0;
    ToAll(ST_SMS, 0).Send();
    AskThread(kPhone, PHONE_MSG_GET_WORK_STATUS, 0, 1);         // the phone answers once it has saved its list

    std::string port;
    GetSipServerHost(message.server, port, message.account);
    VNList<std::string> parts;
    String2List(parts, target, '@');
    message.toUser = *parts.begin();
    message.toServer = parts.size() == 2 ? parts.back() : message.server;
    const std::string address = "sip:" + DialledNumber(message.toUser) + "@" + message.toServer;
    const std::string data = message.text + address;
    const unsigned client = msgGetThreadByName(("app_sipClient" + std::to_string(message.account)).c_str());
    if (!ToOutbox(message) || !msgPostMsgToThreadEx(client, SIP_REQ_TEXT_MESSAGE, message.text.size(), address.size(),
                                                     int(data.size()) + 1, data.c_str())) {
        log_log(MODULE_WEB, 3, "Send_Message_Failed\n");
        return SetNoticePage(response, false, GetName(), "Error:The message was not sent!");
    }
    ToAll(ST_SMS, 1).Send();
    return ShowAgain(response);
}

extern "C" HttpServlet* createFeaturesSMSServlet() { return new FeaturesSMSServlet; }

// This phone has no settings for unified communication servers.
extern "C" HttpServlet* createFeaturesUCServlet() { return nullptr; }
