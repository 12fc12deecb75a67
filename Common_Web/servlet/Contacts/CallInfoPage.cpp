#include "Contacts/CallPage.h"
#include "ContactLocalManager.h"
#include "PageAccounts.h"
#include "PageTools.h"
#include "PhoneNumber.h"
#include "StoredList.h"
#include "configParser.h"

class ContactsCallInfoServlet final : public CallPage {
public:
    ContactsCallInfoServlet()
        : CallPage({"contacts-callinfo", "contacts-callinfo", {}, {},
                    {"PhoneCallControl", "CallDialedListTitle", "CallDialedListContent", "CallMissedListTitle",
                     "CallMissedListContent", "CallReceivedListTitle", "CallReceivedListContent",
                     "CallForwardedListTitle", "CallForwardedListContent"}},
                   {{"load", &ContactsCallInfoServlet::loadConfig},
                    {"call", &ContactsCallInfoServlet::call, OWN_FORM, "PhoneCallControl"},
                    {"hangup", &ContactsCallInfoServlet::hangup, OWN_FORM, "PhoneCallControl"}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    int GetCallerCode() const override { return 1100; }
};

static TMPL_loop* GetCallingAccounts()
{
    TMPL_loop* loop = nullptr;
    for (int account = 0; account < GetAccountMax(); ++account) {
        if (!IsRegistered(GetLineState(account)))
            continue;
        std::string host, port;
        GetSipServerHost(host, port, account);
        loop = AddRow(loop, {{"index", account}, {"value", AccountText("AccountUserName", account) + "@" + host}});
    }
    return loop;
}

static std::string Address(const pugi::xml_node& call, const char* name, const char* server)
{
    const std::string user = call.attribute(name).value(), host = call.attribute(server).value();
    return host.empty() || user.find('@') != std::string::npos ? user : user + "@" + host;
}

static TMPL_loop* AddCall(TMPL_loop* loop, const pugi::xml_node& call, int number)
{
    std::string first, second, third, separator, clock;
    LocalTime2StrTime(call.attribute("born_tick").as_llong(), first, second, third, separator, clock,
                      configParser_GetConfigInt("LocalTimeDateFormatType"),
                      configParser_GetConfigInt("LocalTimeTimeFormatType"));
    const std::string remote = call.attribute("remote_sip_name").value();
    std::string name = NS_DIRECTORY::CContactLocalManager::GetInstance()->GetContactNameByPhoneNumber(remote);
    if (name.empty())
        name = call.attribute("display_name").value();          // as sent by the caller
    if (!remote.empty() && configParser_GetConfigInt("CalllogShowNumEnable") == 1)
        name.clear();
    const std::string line = Address(call, "local_sip_name", "local_sip_server");
    const std::string address = Address(call, "remote_sip_name", "remote_sip_server");
    const bool hasLine = line.find('@') != std::string::npos;   // then the number needs no server
    return AddRow(loop, {{"index", number},
                         {"LocalIdentity", line}, {"Line", hasLine ? line : ""},
                         {"Number", address}, {"Dialled", IsWithheld(remote) ? "" : hasLine ? remote : address},
                         {"Name", name.empty() ? remote : name},
                         {"First", first}, {"Second", second}, {"Third", third}, {"Sep", separator}, {"Time", clock}});
}

bool ContactsCallInfoServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    static constexpr const char* kLoops[] = {"callloop", "receiveloop", "missloop", "forwardloop"};     // type 1, 2...
    AskThread(kPhone, PHONE_MSG_SAVE_CALLLOG);
    TMPL_add_loop(list, "accountloop", GetCallingAccounts());
    const LoadedList calls = LoadList(kCallList);
    TMPL_loop* loops[std::size(kLoops)] = {};
    int counts[std::size(kLoops)] = {};
    for (const pugi::xml_node& call : calls.entries.children("item")) {
        const int type = call.attribute("type").as_int() - 1;
        if (type >= 0 && type < int(std::size(kLoops)))
            loops[type] = AddCall(loops[type], call, ++counts[type]);
    }
    for (size_t type = 0; type < std::size(kLoops); ++type)
        TMPL_add_loop(list, kLoops[type], loops[type]);
    return true;
}

extern "C" HttpServlet* createContactsCallInfoServlet() { return new ContactsCallInfoServlet; }

// The enterprise directory is set up on the page in BroadSoftPage.cpp.
extern "C" HttpServlet* createContactsEnterpriseServlet() { return nullptr; }
