#include "WebPage.h"
#include "configParser.h"

constexpr int kRows = 10;

static std::string RowKey(int row, const char* what) { return "ListenAddress" + std::to_string(row) + what; }

static std::vector<PageSetting> Settings()
{
    std::vector<PageSetting> settings = {{"ReceiveActive", "MulticastIPPagePriorityActive"},
                                         {"ReceivePriority", "MulticastIPReceivePriority"}};
    for (int row = 1; row <= kRows; ++row)
        for (const char* what : {"IPAddress", "Label"})
            settings.push_back({RowKey(row, what), "MulticastIPConfig", PageSetting::STORED});
    return settings;
}

static FieldGroups Rows()
{
    FieldGroups rows;
    for (int row = 1; row <= kRows; ++row)
        rows.push_back({RowKey(row, "IPAddress"), RowKey(row, "Label")});
    return rows;
}

class ContactsMulticastIPServlet final : public WebPage {
public:
    ContactsMulticastIPServlet()
        : WebPage({"contacts-multicastIP", "contacts-multicastIP", Settings(), ToAll(ST_PAGING), {}, Rows()})
    {
    }

private:
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        TMPL_loop* loop = nullptr;
        for (int row = 1; row <= kRows; ++row)
            loop = AddRow(loop, {{"index", row}, {"section", RowKey(row, "")},
                                 {"IPAddress", configParser_GetConfigString(RowKey(row, "IPAddress"))},
                                 {"Label", configParser_GetConfigString(RowKey(row, "Label"))},
                                 {"classStyle", row % 2 ? "0" : "1"}});
        TMPL_add_loop(list, "multicastIPloop", loop);
        return true;
    }
};

extern "C" HttpServlet* createContactsMulticastIPServlet() { return new ContactsMulticastIPServlet; }
