#include <algorithm>
#include <cstdlib>
#include "CallServers.h"
#include "StoredList.h"
#include "WebPage.h"

static constexpr struct { const char *attribute, *field; bool isShown; } kTexts[] = {
    {kCallServerName, "DisplayName", true}, {kCallServer, "Server", true},
    {kCallServerPort, "Port", true},        {kCallServerUser, "UserName", true},
    {kCallServerPassword, "PassWord", false}};

// Settings of one server of the network call log. The parameter "z" is its index, from 0.
class ContactsCalllogServlet final : public WebPage {
public:
    ContactsCalllogServlet()
        : WebPage({"contacts-calllog", "contacts-broadsoft", {}},
                  {{"load", &ContactsCalllogServlet::loadConfig},
                   {"write", &ContactsCalllogServlet::writeConfig, CHANGES}})
    {
    }
    int writeConfig(HttpRequest* request, HttpResponse* response) override;

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
};

static int NumberOf(HttpRequest* request)
{
    const char* text = request->getParameter("z");
    return text ? std::max(0, atoi(text)) : 0;
}

bool ContactsCalllogServlet::FillPage(HttpRequest* request, TMPL_varlist* list)
{
    const LoadedList servers = LoadList(kCallServerList);
    const int number = NumberOf(request);
    const pugi::xml_node server = ItemAt(servers.entries, number);
    for (const auto& text : kTexts)
        if (text.isShown)
            SetVariables(list, {{text.field, server.attribute(text.attribute).value()}});
    SetVariables(list, {{"var_calllogAccount", number}});
    return true;
}

int ContactsCalllogServlet::writeConfig(HttpRequest* request, HttpResponse* response)
{
    bool isWhole = request->getParameter("z");
    for (const auto& text : kTexts)
        isWhole = isWhole && request->getParameter(text.field);
    std::string refused;
    const auto store = [&](pugi::xml_node servers) {
        const pugi::xml_node server = ItemAt(servers, NumberOf(request));
        const auto isOther = [&](const char* attribute, const char* field) {
            const std::string value = ChangedText(request, field, nullptr).value_or("");
            return !value.empty() && value != server.attribute(attribute).value();
        };
        refused = WhyLoginRefused(server.attribute(kCallServerPassword).value(),
                                  ChangedText(request, "PassWord", nullptr).has_value(),
                                  isOther(kCallServer, "Server") || isOther(kCallServerPort, "Port"));
        if (!refused.empty())
            return;
        for (const auto& text : kTexts)
            if (const auto value = ChangedText(request, text.field, nullptr))
                SetAttribute(server, text.attribute, value->c_str());
        isWhole = !server.empty();
    };
    if (!isWhole || ChangeList(kCallServerList, store) == LIST_NOT_WRITTEN || !isWhole)
        return SetNoticePage(response, false, GetName(), "Error:Item is wrong!");
    if (!refused.empty())
        return SetNoticePage(response, false, GetName(), ("Error:" + refused).c_str());
    ToPhone(ST_BSFT_CALLLOG).Send();
    return ShowAgain(response, {{"z", std::to_string(NumberOf(request))}});
}

extern "C" HttpServlet* createContactsCalllogServlet() { return new ContactsCalllogServlet; }
