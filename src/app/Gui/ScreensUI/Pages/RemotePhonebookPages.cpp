// Remote phonebooks. The model keeps track of the page on screen.
#include "ContactRemoteModel.h"
#include "Menu.h"
#include "PageTable.h"
#include "PersonPages.h"
#include "contacts.h"
#include "messages.h"

using namespace NS_DIRECTORY;

// Shows remote phonebooks, whose menus, pages and soft keys all appear as rows of a single page.
// The position within a phonebook is kept by the model, not by the page: RemotePage asks for the
// current list and draws it, OpenRemote tells the model where to go, and the model's messages
// cause the next redraw. What a row does when opened is decided by the type of its record, so
// RemotePage and OpenRemote must agree on these types.
static CContactRemoteModel* Remote() { return CContactRemoteModel::GetInstance(); }

static ListRows RemotePhonebooks(CPage&)
{
    ListRows rows;
    for (int place = 0; place < Remote()->GetTotalConfigurableItemCount(); ++place)
        if (Remote()->IsItemConfigured(place))
            rows.push_back({Remote()->GetConfiguredItemName(place), "", MENU_ICON_REMOTE_PHONEBOOK, place});
    return rows;
}

// Searches the contacts below the page on screen.
static ListRows FindRemote(const std::string& key)
{
    RemoteSearchListData found;
    found.key = key;
    Remote()->Search(&found, -1, false);
    ListRows rows;
    for (const RemoteSearchItemData& person : found.items)
        rows.push_back(PersonRow(PersonOf(person.name, person.numbers)));
    return rows;
}

static ListRows RemotePage(CPage& page)
{
    // The position outlives the page because the model holds it, so leaving the page has to be
    // reported to the model.
    page.SetCancel([] { Remote()->LeaveOut(); });
    page.SetName(Remote()->GetConfiguredItemName(page.Mode()));         // until the page on screen has a title
    page.SetContentId(Remote()->GetConfiguredItemUrl(page.Mode()), kDirectoryGone);
    const std::string action = "remote_phonebook_" + std::to_string(page.Mode());
    const std::string key = page.SearchText();
    const bool serverSearches = Remote()->IsSearchType(action);
    // A phonebook whose server does not search is searched in the phone. If its current page was
    // cut, people may be missing from the result, which the note then explains.
    if (!key.empty() && !serverSearches) {
        if (Remote()->IsCut(Remote()->GetPageUrl()))
            page.SetNote(ListNote(DIRECTORY_LIST_TOO_LONG));
        return FindRemote(key);
    }

    ContactRemoteListData list;
    // The action is used to enter the phonebook on opening. Later redraws without a server search
    // ask for the model's current page, so a submenu stays on screen.
    const DirectoryListState state =
        page.IsOpening() ? Remote()->GetContactListByClickAction(&list, action)
        : serverSearches ? Remote()->GetSearchListByClickAction(&list, action, key, !key.empty())
                         : Remote()->GetContactList(&list);
    page.SetList(Remote()->GetPageUrl());
    page.SetNote(serverSearches && key.empty() ? "Type a name or number" : ListNote(state));
    if (page.Notice() == DIRECTORY_MSG_REMOTE_PAGE && page.NoticeNumber() == 1 && !list.items.empty())
        WarnIfOutdated(page, Remote()->GetFailure());
    ListRows rows;
    // A menu's record is its index in list.items. It equals rows.size() because each item adds
    // exactly one row and none is added before: after two people, a menu gets 2, which
    // EnterContactByIndex receives.
    for (const ContactRemoteItemData& item : list.items)
        rows.push_back(item.type == REMOTE_MENU ? ListRow{item.name, "", DIRECTORY_ICON_GROUP, int(rows.size())}
                                                : PersonRow(PersonOf(item.name,
                                                                     {item.numbers.begin(), item.numbers.end()})));
    // Read before the rows for paging are added, which would otherwise become the first row of an
    // empty page.
    const std::string first = rows.empty() ? "" : rows.front().text;    // distinguishes the pages
    if (list.hasPreviousPage)
        rows.push_back({"Previous page", "", DIRECTORY_ICON_GROUP, false, false, "before " + first});
    if (list.hasNextPage)
        rows.push_back({"Next page", "", DIRECTORY_ICON_GROUP, true, false, "behind " + first});
    if (list.isCut && !rows.empty())
        rows.push_back({"The list is not complete", "", "", DIRECTORY_LIST_TOO_LONG});
    for (const std::string& name : Remote()->GetSoftkeys())
        rows.push_back({name, "", DIRECTORY_ICON_GROUP, name});
    // During a search the configured name stays, as the rows then are results and not the titled
    // page.
    if (const std::string title = Remote()->GetTitle(); !title.empty() && key.empty())
        page.SetName(title);
    return rows;
}

static void OpenRemote(CPage& page, const ListRow& row)
{
    int state = DIRECTORY_LIST_READY;
    // any_cast matches the exact type: bool is paging (true for the next page), string a soft key,
    // DirectoryListState the notice of a cut list, int a menu. What is left is a Person. A new
    // kind of row needs a type not yet used here.
    if (const auto* next = std::any_cast<bool>(&row.record)) {
        Remote()->ReqPagingList(*next);
    } else if (const auto* softkey = std::any_cast<std::string>(&row.record)) {
        if (!Remote()->OpenSoftkey(*softkey))
            Tell(page, ListNote(DIRECTORY_LIST_NO_URL));
    } else if (const auto* why = std::any_cast<DirectoryListState>(&row.record)) {
        Tell(page, ListNote(*why));
    } else if (const auto* menu = std::any_cast<int>(&row.record)) {
        if (Remote()->EnterContactByIndex(*menu, &state) == REMOTE_NONE)
            Tell(page, ListNote(state));
    } else {
        ShowPerson(page, row);
    }
}

const std::vector<PageEntry> kRemotePhonebookPages = {
    {"remote_phonebooks",
     "Remote phonebooks",
     "",
     RemotePhonebooks,
     {{"Open", [](CPage&, const ListRow& row) { OpenPage("remote_directory", row.As<int>()); }}},
     {DIRECTORY_MSG_REMOTE_CONFIG}},
    {"remote_directory",
     "Remote phonebook",
     "",
     RemotePage,
     {{"Open", OpenRemote},
      {"Refresh",
       [](CPage& page) {
           if (Remote()->Update(false) == DIRECTORY_NO_NETWORK)
               Tell(page, ListNote(DIRECTORY_LIST_NO_NETWORK));
       }},
      {"Back",
       [](CPage& page) {
           // Goes back one step within the phonebook first; the page closes when the model has no
           // step left to take.
           if (!Remote()->LeaveBack(0))
               page.Close();
       }}},
     {DIRECTORY_MSG_REMOTE_PAGE, DIRECTORY_MSG_REMOTE_REFRESH, DIRECTORY_MSG_REMOTE_PAGING},
     nullptr,
     true},
};
