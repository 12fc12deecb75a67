#include <algorithm>
#include <cstdlib>
#include <cstring>
#include "StoredList.h"
#include "WebPage.h"
#include "XmlFile.h"

static constexpr struct { const char *attribute, *field; } kTexts[] = {
    {"name", "DisplayName"}, {"server", "Server"}, {"port", "Port"}, {"user_name", "UserName"}};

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
        SetVariables(list, {{text.field, server.attribute(text.attribute).value()}});
    SetVariables(list, {{"var_calllogAccount", number}});
    return true;
}

int ContactsCalllogServlet::writeConfig(HttpRequest* request, HttpResponse* response)
{
    const LoadedList servers = LoadList(kCallServerList);
    pugi::xml_node server = ServerOf(servers, NumberOf(request));
    const char* password = request->getParameter("PassWord");
    bool isWhole = server && password && request->getParameter("z");
    for (const auto& text : kTexts)
        isWhole = isWhole && request->getParameter(text.field);
    const auto set = [&](const char* name, const char* value) {
        pugi::xml_attribute stored = server.attribute(name);
        (stored ? stored : server.append_attribute(name)) = value;
    };
    if (isWhole) {
        for (const auto& text : kTexts)
            set(text.attribute, request->getParameter(text.field));
        if (strcmp(password, kMask) != 0)
            set("password", password);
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
