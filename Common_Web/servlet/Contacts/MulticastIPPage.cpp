#include "WebPage.h"
#include "configParser.h"

constexpr int kRows = 10;

class ContactsMulticastIPServlet final : public WebPage {
public:
    ContactsMulticastIPServlet()
        : WebPage({"contacts-multicastIP", "contacts-multicastIP",
                   {
                       {"ReceiveActive", "MulticastIPPagePriorityActive"},
                       {"ReceivePriority", "MulticastIPReceivePriority"},
                   },
                   ToAll(ST_PAGING),
                   {"MulticastIPConfig"}})
    {
    }

private:
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        TMPL_loop* loop = nullptr;
        for (int row = 1; row <= kRows; ++row) {
            const std::string section = "ListenAddress" + std::to_string(row);
            loop = AddRow(loop, {{"index", row}, {"section", section},
                                 {"IPAddress", configParser_GetConfigString(section + "IPAddress")},
                                 {"Label", configParser_GetConfigString(section + "Label")},
                                 {"classStyle", row % 2 ? "0" : "1"}});
        }
        TMPL_add_loop(list, "multicastIPloop", loop);
        return true;
    }
    void StoreMore(HttpRequest* request) override
    {
        if (!PageUser(request).MayChange("MulticastIPConfig"))
            return;
        int changed = 0;
        for (int row = 1; row <= kRows; ++row)
            for (const char* field : {"IPAddress", "Label"}) {
                const std::string key = "ListenAddress" + std::to_string(row) + field;
                changed |= writeConfigOperate(FILE_GLOBAL, key.c_str(), request, -1) == 1;
            }
        if (changed)
            ToAll(ST_PAGING).Send();
    }
};

extern "C" HttpServlet* createContactsMulticastIPServlet() { return new ContactsMulticastIPServlet; }
