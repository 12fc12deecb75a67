// Directories on servers: those of the XSI server, and LDAP.
#include <algorithm>
#include "CommonAPI.h"
#include "ContactBroadSoftModel.h"
#include "ForeignContact.h"
#include "Ldap.h"
#include "LdapAction.h"
#include "Menu.h"
#include "PageTable.h"
#include "PersonPages.h"
#include "UIManager.h"
#include "configParser.h"
#include "contacts.h"
#include "messages.h"

using namespace NS_DIRECTORY;

// Builds the pages for directories that live on servers, and turns their entries into the Person
// rows that the other people pages also use, so that calling and showing details need no code of
// their own. The list of XSI directories opens one by its place, which becomes the mode of the
// directory page; name, action string and address are all found from that mode. Changes go through
// a small form and are let through for the personal directory alone. LDAP works apart from this:
// one shared search object holds text, note and rows, its callback fills them and reloads the
// page, and the page shows what the object holds.
static CContactBroadSoftModel* Network() { return CContactBroadSoftModel::GetInstance(); }

// ---- Directories of the XSI server

static ListRows NetworkDirectories(CPage&)
{
    // The record is the place among the configurable ones, not the position in the list. If places
    // 0 and 2 are configured, the second row carries 2, and that is what the directory page gets
    // as its mode.
    ListRows rows;
    for (int place = 0; place < Network()->GetTotalConfigurableItemCount(); ++place)
        if (Network()->IsItemConfigured(place))
            rows.push_back(
                {Network()->GetConfiguredItemName(place, nullptr), "", MENU_ICON_NETWORK_DIRECTORY, place});
    return rows;
}

static Person PersonOf(const ContactBroadSoftItemData& item)
{
    Person person{item.name, {}, LocalContactOf(item), {}};
    // The order matters: PersonRow shows the first number and CallPerson dials it. Empty ones are
    // left out, so someone with just an extension 204 and a mobile number is called at 204.
    for (const std::string& number : {item.number, item.extension, item.mobile})
        if (!number.empty())
            person.numbers.push_back(number);
    std::string address;
    // A comma is put only between two parts that have text. "1 High Street", "", "12345", "Town",
    // "" becomes "1 High Street, 12345, Town".
    for (const std::string& line : {item.addressLine1, item.addressLine2, item.zip, item.city, item.state})
        address += (address.empty() || line.empty() ? "" : ", ") + line;
    person.details = {{"Title", item.title}, {"Department", item.department}, {"E-mail", item.emailAddress},
                      {"Location", item.location}, {"Address", address}};
    // The details page makes one row of each pair, so pairs without a text would appear there as
    // bare labels.
    person.details.erase(std::remove_if(person.details.begin(), person.details.end(),
                                        [](const auto& detail) { return detail.second.empty(); }),
                         person.details.end());
    return person;
}

// The model's calls name a directory by this string, for example "broadsoft_phonebook_2" for mode
// 2. Listing, editing and deleting must all build it here to reach the same directory.
static std::string NetworkAction(CPage& page) { return "broadsoft_phonebook_" + std::to_string(page.Mode()); }

static ListRows NetworkPage(CPage& page)
{
    page.SetName(Network()->GetConfiguredItemName(page.Mode(), nullptr));
    const std::string action = NetworkAction(page);
    page.SetContentId(Network()->GetCofigUrl(action), kDirectoryGone);
    ContactBroadSoftListData list;
    const std::string& text = page.SearchText();
    ContactBroadSoftItemData wanted;
    // The typed text is passed on as a name; the other fields of the item are left as they were
    // constructed.
    wanted.name = text;
    if (CommonAPI_IsSearchByT9(text))           // digits may stand for letters, which the server cannot search
        Network()->SearchLocal(&list, action, text);
    else
        page.SetNote(ListNote(Network()->GetContactListByClickAction(&list, action, wanted, false, !text.empty())));
    ListRows rows;
    for (const ContactBroadSoftItemData& item : list.items)
        rows.push_back(PersonRow(PersonOf(item)));
    Tell(page, Network()->TakeRefusal());
    // TakeFailure comes last so that it is called just when the server's message caused this
    // redraw and there are rows to warn about. With an empty list the failure is not taken.
    if (page.Notice() == DIRECTORY_MSG_BSFT_PAGE && !rows.empty() && Network()->TakeFailure())
        WarnIfOutdated(page, Network()->GetFailure());
    return rows;
}

// Only the user's own directory can be changed.
static bool CanChange(CPage& page)
{
    const bool own = Directory_IsBroadSoftPersonal(NetworkAction(page));
    // The user is told here, so New, Edit and Delete need only test the result.
    if (!own)
        Tell(page, "Only your own directory can be changed.");
    return own;
}

static Form EditPersonal(CPage& page) // the contact that is the subject, or a new one
{
    const auto before = page.Subject<Person>();
    const std::string action = NetworkAction(page);
    ContactBroadSoftPersonal entry;
    entry.name = before.name;
    entry.number = before.numbers.empty() ? "" : before.numbers.front();
    // The form is saved after this function has returned, so the lambda holds copies. The old name
    // finds the entry to change: renaming "Ann" to "Anna" passes "Ann" along with the new data. An
    // empty old name means that the page was opened by New, and adds a contact.
    return MakeForm<ContactBroadSoftPersonal>(
        entry, {{"Name", &ContactBroadSoftPersonal::name}, {"Number", &ContactBroadSoftPersonal::number}},
        [=](const ContactBroadSoftPersonal& edited, bool) {
            return EditError(!(before.name.empty() ? Network()->AddContact2Personal(&edited)
                                                    : Network()->EditPersonalContact(action, before.name, edited)));
        });
}

// ---- LDAP: people by name or number

namespace {
// Receives the results of LDAP searches and keeps them between redraws. Only the result for the
// text in m_text is accepted.
class CLdapSearch : public NS_TA::CTaskActionCallbackBase {
public:
    // Forgetting the text also disowns a search that is still running: its result no longer
    // matches and is dropped.
    void Reset()
    {
        m_text.clear();
        m_found.clear();
        m_note = "Type a name or number, then Search";
    }
    void Start(const std::string& text)
    {
        Reset();
        // If the search cannot be started, the text stays empty and the note still invites the
        // user to type.
        if (!Ldap_SearchAsync(text.c_str(), configParser_GetConfigInt("LDAPSort"), 0, this, nullptr))
            return;
        m_text = text;
        m_note = "Searching…";
    }
    void OnTaskActionCallback(NS_TA::CTaskAction* action) override
    {
        const auto* search = static_cast<NS_TA::CLdapAction*>(action);
        if (search->GetNumber() != m_text)      // result of an earlier search
            return;
        m_found.clear();
        // This is set even if people are found, since the note matters only while there are no
        // rows.
        m_note = search->IsOperationSucceed() ? "No contacts found" : "The directory refused or did not answer";
        for (const auto& entry : search->GetDataList())
            m_found.push_back(PersonRow(PersonOf(entry.name, {entry.number})));
        // The page is looked up by its name, because it may have been closed during the search. In
        // that case the rows are stored and nothing is redrawn.
        if (CPage* page = static_cast<CPage*>(UIManager_GetPrivateDlg("ldap_directory")))
            page->Reload();
    }
    ListRows m_found;
    std::string m_note;                         // shown while nobody is found
    std::string m_text;                         // of the last search
};
}
static CLdapSearch& LdapSearch()
{
    // Never deleted, so a late callback cannot meet a destroyed object.
    static auto* const search = new CLdapSearch;
    return *search;
}
static ListRows LdapPage(CPage& page)
{
    // Must come before the note and rows are read below. Typing on after a search for "Mei" clears
    // its rows, while the reload from the callback finds the same text and keeps them.
    if (page.IsOpening() || page.SearchText() != LdapSearch().m_text)
        LdapSearch().Reset();
    page.SetCancel([] { LdapSearch().Reset(); });
    page.SetNote(LdapSearch().m_note);
    return LdapSearch().m_found;
}

const std::vector<PageEntry> kNetworkDirectoryPages = {
    {"network_directories",
     "Network directories",
     "",
     NetworkDirectories,
     {{"Open", [](CPage&, const ListRow& row) { OpenPage("network_directory", row.As<int>()); }}},
     {DIRECTORY_MSG_BSFT_PAGE}},
    {"network_directory",
     "Network directory",
     "",
     NetworkPage,
     {{"Call", CallPerson, nullptr, SOFTKEY_GOOD},
      {"Details", ShowPerson},
      {"Refresh",
       [](CPage& page) {
           if (Network()->ReloadConfigure(true) == DIRECTORY_NO_NETWORK)
               Tell(page, ListNote(DIRECTORY_LIST_NO_NETWORK));
       }},
      {"New",
       [](CPage& page) {
           // No record is passed, so the form starts blank and saves a new contact.
           if (CanChange(page))
               OpenPage("personal_edit", page.Mode());
       }},
      {"Edit",
       [](CPage& page, const ListRow& row) {
           if (CanChange(page))
               OpenPage("personal_edit", page.Mode(), row.record);
       }},
      {"Delete",
       [](CPage& page, const ListRow& row) {
           // The row's text is the person's name, which is how the server's entry is identified
           // here.
           if (CanChange(page))
               Tell(page, EditError(!Network()->DeleteContactsInPersonal({row.text}, NetworkAction(page))));
       },
       "Delete %1?"}},
     {DIRECTORY_MSG_BSFT_PAGE, DIRECTORY_MSG_BSFT_RELOAD_FAILED},
     nullptr,
     true},
    {"personal_edit", "Contact", "", EditPersonal},
    {"ldap_directory",
     "LDAP",
     "",
     LdapPage,
     {{"Search", [](CPage& page) { LdapSearch().Start(page.SearchText()); }, nullptr, SOFTKEY_PLAIN,
       [](CPage&, const ListRow&) { return LdapSearch().m_found.empty(); }},
      {"Call", CallPerson, nullptr, SOFTKEY_GOOD},
      {"Details", ShowPerson}},
     {},
     nullptr,
     true},
};
