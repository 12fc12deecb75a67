#include "RemotePhonebooks.h"
#include "StoredList.h"
#include "WebPage.h"

static std::string Field(int phonebook, const char* what)
{
    return "RemotePhoneBook" + std::to_string(phonebook) + what;
}

static FieldGroups Rows()
{
    FieldGroups rows;
    for (int phonebook = 0; phonebook < kRemoteBooks; ++phonebook)
        rows.push_back({Field(phonebook, "Name"), Field(phonebook, "URL")});
    return rows;
}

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
                   {"RemotePhonebookList"},
                   Rows()})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    std::string WhyFormRefused(HttpRequest* request) override;
    void StoreMore(HttpRequest* request) override;
};

static constexpr struct { const char *attribute, *field; } kTexts[] = {
    {kRemoteBookName, "Name"}, {kRemoteBookUrl, "URL"}};

bool ContactsRemoteServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    const LoadedList phonebooks = LoadList(kRemoteBookList);
    pugi::xml_node item = phonebooks.entries.child("item");
    for (int phonebook = 0; phonebook < kRemoteBooks; ++phonebook, item = item.next_sibling("item"))
        for (const auto& text : kTexts)
            SetVariables(list, {{Field(phonebook, text.field).c_str(),
                                 ShownAddress(item.attribute(text.attribute).value())}});
    return true;
}

std::string ContactsRemoteServlet::WhyFormRefused(HttpRequest* request)
{
    const LoadedList phonebooks = LoadList(kRemoteBookList);
    pugi::xml_node item = phonebooks.entries.child("item");
    for (int phonebook = 0; phonebook < kRemoteBooks; ++phonebook, item = item.next_sibling("item")) {
        const auto address = ChangedText(request, Field(phonebook, "URL"), "RemotePhonebookList");
        const bool isAsShown = address == ShownAddress(item.attribute(kRemoteBookUrl).value());
        if (address && !isAsShown && HasMaskedPassword(*address))
            return "Enter the password again, too.";
    }
    return "";
}

void ContactsRemoteServlet::StoreMore(HttpRequest* request)
{
    const ListChange change = ChangeList(kRemoteBookList, [&](pugi::xml_node phonebooks) {
        pugi::xml_node item = phonebooks.child("item");
        for (int phonebook = 0; phonebook < kRemoteBooks; ++phonebook, item = item.next_sibling("item")) {
            if (!item)                          // the file contains fewer phonebooks than the page
                item = phonebooks.append_child("item");
            for (const auto& text : kTexts)
                if (const auto value = ChangedText(request, Field(phonebook, text.field), "RemotePhonebookList");
                    value && !HasMaskedPassword(*value))
                    SetAttribute(item, text.attribute, value->c_str());
        }
    });
    if (change == LIST_NOT_WRITTEN)
        ReportUnsaved(kRemoteBookList.path);
    if (change == LIST_STORED)
        ToPhone(ST_REMOTE_PHONEBOOK, 0).Send();
}

extern "C" HttpServlet* createContactsRemoteServlet() { return new ContactsRemoteServlet; }
