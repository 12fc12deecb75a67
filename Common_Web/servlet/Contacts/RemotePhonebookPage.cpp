#include "RemotePhonebooks.h"
#include "StoredList.h"
#include "WebPage.h"
#include "XmlFile.h"

class ContactsRemoteServlet final : public WebPage {
public:
    ContactsRemoteServlet()
        : WebPage({"contacts-remote", "contacts-remote",
                   {
                       {"SearchNameFromRemoteSwitch", "CoantactsSRemoteNameEnable"},
                       {"SRemoteNameFlashTime", "CoantactsSRemoteNameFlashTime", PageSetting::BOTH,
                        ToPhone(ST_REMOTE_PHONEBOOK, 1)},
                   },
                   {},
                   {"RemotePhonebookList"}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    void StoreMore(HttpRequest* request) override;
};

static std::string Field(int phonebook, const char* what)
{
    return "RemotePhoneBook" + std::to_string(phonebook) + what;
}

static constexpr struct { const char *attribute, *field; } kTexts[] = {
    {kRemoteBookName, "Name"}, {kRemoteBookUrl, "URL"}};

bool ContactsRemoteServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    const LoadedList phonebooks = LoadList(kRemoteBookList);
    pugi::xml_node item = phonebooks.entries.child("item");
    for (int phonebook = 0; phonebook < kRemoteBooks; ++phonebook, item = item.next_sibling("item"))
        for (const auto& text : kTexts)
            SetVariables(list, {{Field(phonebook, text.field).c_str(), item.attribute(text.attribute).value()}});
    return true;
}

void ContactsRemoteServlet::StoreMore(HttpRequest* request)
{
    LoadedList phonebooks = LoadList(kRemoteBookList);
    bool changed = false;
    pugi::xml_node item = phonebooks.entries.child("item");
    for (int phonebook = 0; phonebook < kRemoteBooks; ++phonebook, item = item.next_sibling("item")) {
        if (!item)                              // the file has fewer
            item = phonebooks.entries.append_child("item");
        for (const auto& text : kTexts) {
            const auto value = ChangedText(request, Field(phonebook, text.field), "RemotePhonebookList");
            if (!value || *value == item.attribute(text.attribute).value())
                continue;
            pugi::xml_attribute stored = item.attribute(text.attribute);
            (stored ? stored : item.append_attribute(text.attribute)) = value->c_str();
            changed = true;
        }
    }
    if (!changed)
        return;
    if (!SaveXmlFile(phonebooks.document, kRemoteBookList.path))
        return ReportUnsaved(kRemoteBookList.path);
    ToPhone(ST_REMOTE_PHONEBOOK, 0).Send();
}

extern "C" HttpServlet* createContactsRemoteServlet() { return new ContactsRemoteServlet; }
