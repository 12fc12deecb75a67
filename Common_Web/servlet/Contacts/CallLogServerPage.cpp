#include <algorithm>
#include <cstdlib>
#include <cstring>
#include "StoredList.h"
#include "WebPage.h"
#include "XmlFile.h"

static constexpr struct { const char *attribute, *field; bool isShown; } kTexts[] = {
    {"name", "DisplayName", true}, {"server", "Server", true}, {"port", "Port", true},
    {"user_name", "UserName", true}, {"password", "PassWord", false}};

// One server of the network call log: "z" in the address, from 0.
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

static pugi::xml_node ServerOf(const LoadedList& list, int number)
{
    pugi::xml_node server = list.entries.first_child();
    while (server && number-- > 0)
        server = server.next_sibling();
    return strcmp(server.name(), "item") == 0 ? server : pugi::xml_node();
}

bool ContactsCalllogServlet::FillPage(HttpRequest* request, TMPL_varlist* list)
{
    const LoadedList servers = LoadList(kCallServerList);
    const int number = NumberOf(request);
    const pugi::xml_node server = ServerOf(servers, number);
    for (const auto& text : kTexts)
        if (text.isShown)
            SetVariables(list, {{text.field, server.attribute(text.attribute).value()}});
    SetVariables(list, {{"var_calllogAccount", number}});
    return true;
}

int ContactsCalllogServlet::writeConfig(HttpRequest* request, HttpResponse* response)
{
    const LoadedList servers = LoadList(kCallServerList);
    pugi::xml_node server = ServerOf(servers, NumberOf(request));
    bool isWhole = server && request->getParameter("z");
    for (const auto& text : kTexts)
        isWhole = isWhole && request->getParameter(text.field);
    for (const auto& text : kTexts)
        if (const auto value = ChangedText(request, text.field, nullptr); value && isWhole) {
            pugi::xml_attribute stored = server.attribute(text.attribute);
            (stored ? stored : server.append_attribute(text.attribute)) = value->c_str();
        }
    if (!isWhole || !SaveXmlFile(servers.document, kCallServerList.path)) {
        SetNoticePage(response, false, GetName(), "Error:Item is wrong!");
        return 0;
    }
    ToPhone(ST_BSFT_CALLLOG).Send();
    response->sendRedirect(PageAddress(GetName(), {{"z", std::to_string(NumberOf(request))}}).c_str());
    return 1;
}

extern "C" HttpServlet* createContactsCalllogServlet() { return new ContactsCalllogServlet; }
