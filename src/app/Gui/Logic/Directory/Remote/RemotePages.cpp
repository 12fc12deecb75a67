#include "RemotePages.h"

#include <algorithm>
#include <map>
#include <strings.h>
#include <utility>
#include "CommonAPI.h"
#include "ContactRecords.h"
#include "NetworkFileActionDownloadHelper.h"
#include "RemoteConfig.h"
#include "contacts.h"
#include "etlMsgHandler.h"
#include "fetch.h"
#include "messages.h"
#include "phonekit.h"
#include "trace.h"

namespace NS_DIRECTORY {

// Downloads

// True if both URLs have the same text before the path. It is compared, not parsed, since the transfer might parse it
// differently.
static bool IsOnServerOf(const std::string& page, const std::string& phonebook)
{
    const size_t path = phonebook.find('/', phonebook.find("://") + 3);
    const std::string server = phonebook.substr(0, path) + "/";
    return (page + "/").compare(0, server.size(), server) == 0;
}

bool CContactRemoteAction::Read()
{
    const std::string& page = GetFilePathRemote();
    NS_TA::CNetworkFileActionDownloadHelper phonebook;
    phonebook.remotePath = m_phonebookUrl;
    phonebook.ParseUserInfoFromURL();
    const bool isTrusted = IsOnServerOf(page, m_phonebookUrl) || IsOnServerOf(page, phonebook.remotePath);
    if (isTrusted) {
        SetUsername(phonebook.user);
        SetPassword(phonebook.password);
    }
    const std::string host = NS_TA::ParserURLPath(phonebook.remotePath, 0).host;
    dl_forbid_own_hosts(!isTrusted || !dl_is_own_host(host.c_str()));
    const bool result = CPageAction::Read();
    dl_forbid_own_hosts(false);
    return result;
}

int CRemotePages::ReDownload(const std::string& url)
{
    if (url.empty())
        return DOWNLOAD_FAILED;
    if (!IsNetworkConnected())
        return DIRECTORY_NO_NETWORK;
    int result = DOWNLOAD_FAILED;
    if (url == kAll) {
        MyClear1stLevelChildren();
        result = MyExecDownloadTopChildren() ? DOWNLOAD_RUNNING : DOWNLOAD_FAILED;
    } else {
        const std::string phonebook = MyGetTopChildUrl(url);
        if (TinyNode* page = Find(phonebook))
            page->GetData().isTold = false;
        MarkForDownload(phonebook);
        result = MyExecDownload(phonebook);
    }
    MyClearStatusMap();
    const bool isRunning = result == DOWNLOAD_RUNNING;
    EtlMsgHandler_NotifyApp(false, isRunning ? DIRECTORY_MSG_REMOTE_REFRESH : DIRECTORY_MSG_REMOTE_PAGE, 0, 0);
    return result;
}

void CRemotePages::MyClearStatusMap() { CommonUnits_RemoveStatus(STATUS_REMOTE_PHONEBOOK); }

// URLs of the phonebooks, without those that answer searches.
std::vector<std::string> CRemotePages::GetLoadedPhonebooks() const
{
    std::vector<std::string> urls;
    if (TinyNode* root = Find(kAll))
        for (const auto& phonebook : root->GetChildren())
            if (!m_config.IsSearchContact(phonebook->GetKey()))
                urls.push_back(phonebook->GetKey());
    return urls;
}

void CRemotePages::MyClear1stLevelChildren()
{
    for (const std::string& phonebook : GetLoadedPhonebooks())
        MarkForDownload(phonebook);
}

bool CRemotePages::MyExecDownloadTopChildren()
{
    int running = 0;
    for (const std::string& phonebook : GetLoadedPhonebooks())
        running += MyExecDownload(phonebook) == DOWNLOAD_RUNNING;
    return running > 0;
}

static std::string AddressOf(CRemotePages::TinyNode& page)
{
    const auto* item = page.GetData().item.get();
    const auto* menu = Base2Menu(item);
    const auto* key = Base2HotKey(item);
    return menu ? menu->url : key ? key->url : page.GetKey();
}

CRemotePages::FileDownloadStatus CRemotePages::MyExecDownload(const std::string& url)
{
    TinyNode* page = Find(url);
    if (!page)
        return url.empty() ? DOWNLOAD_NOTHING : DOWNLOAD_FAILED;
    ItemData& data = page->GetData();
    if (data.status != DOWNLOAD_READY)
        return data.status;
    if (data.level > kMaxLevel)
        return data.status = DOWNLOAD_TOO_DEEP;
    std::string address = AddressOf(*page);
    if (m_config.IsSearchContact(url))
        m_config.RepalceUrl(address);
    CContactRemoteAction* download = NewDownload(address, url);
    if (!download)
        return data.status = DOWNLOAD_FAILED;
    data.status = DOWNLOAD_RUNNING;
    m_downloads.Add(download);
    return data.status;
}

static bool CanFollow(const std::string& url)
{
    const std::string schemes[] = {"http://", "https://", "ftp://", "tftp://"};
    return std::any_of(std::begin(schemes), std::end(schemes), [&](const std::string& scheme) {
        return strncasecmp(url.c_str(), scheme.c_str(), scheme.size()) == 0;
    });
}

CContactRemoteAction* CRemotePages::NewDownload(const std::string& url, const std::string& pageUrl) const
{
    if (!CanFollow(url))
        return nullptr;
    const std::string file = NewPageFile("RemoteDirectory");
    CContactRemoteAction* download = Directory_CreateContactRemoteAction(file.c_str(), url.c_str());
    download->SetPageUrl(pageUrl);
    download->SetPhonebook(m_config.GetFulUrl(MyGetTopChildUrl(pageUrl)));
    return download;
}

bool CRemotePages::HasFailed() const
{
    std::list<std::string> urls;
    GetFailedMissonList(&urls);
    return std::any_of(urls.begin(), urls.end(), [this](const std::string& url) { return IsRetryable(url); });
}

// Searches are not retried: nobody waits for their results any more.
bool CRemotePages::IsRetryable(const std::string& url) const
{
    return MyFindStatusByUrl(url) == DOWNLOAD_FAILED && !m_config.IsSearchContact(MyGetTopChildUrl(url));
}

// Does not retry after a wrong password, or if a page is too long: these errors are permanent.
void CRemotePages::RetryFailed()
{
    std::list<std::string> urls;
    GetFailedMissonList(&urls);
    for (const std::string& url : urls)
        if (Find(url)->GetData().failure == DIRECTORY_LIST_FAILED)
            Retry(url, false);
}

void CRemotePages::Retry(const std::string& url, bool isAsked)
{
    if (!IsRetryable(url))
        return;
    if (isAsked)
        Find(url)->GetData().isTold = false;
    MarkForDownload(url);
    MyExecDownload(url);
}

void CRemotePages::Prioritize(const std::string& url)
{
    Retry(url, true);
    m_downloads.Prioritize([&](const CContactRemoteAction& download) { return download.GetPageUrl() == url; });
}

void CRemotePages::DropObsoleteDownloads()
{
    m_downloads.Drop([this](const CContactRemoteAction& download) {
        return MyFindStatusByUrl(download.GetPageUrl()) != DOWNLOAD_RUNNING;
    });
    m_downloads.Continue();
}

bool CRemotePages::MyCancelDownload(const std::string& url)
{
    TinyNode* page = Find(url.empty() ? kAll : url);
    if (!page)
        return false;
    for (auto node = m_tree.begin(); node != m_tree.end(); ++node) {
        ItemData& data = *node;
        const bool isMenu = data.item && data.item->GetType() == REMOTE_MENU;
        if (isMenu && (data.status == DOWNLOAD_READY || data.status == DOWNLOAD_RUNNING) &&
            page->IsChild(node->GetSelf()))
            data.status = DOWNLOAD_CANCELLED;
    }
    DropObsoleteDownloads();
    return true;
}

bool CRemotePages::GetFailedMissonList(std::list<std::string>* urls) const
{
    if (!urls)
        return false;
    for (auto node = m_tree.begin(); node != m_tree.end(); ++node)
        if ((*node).status == DOWNLOAD_FAILED)
            urls->push_back(node->GetKey());
    return true;
}

CRemotePages::FileDownloadStatus CRemotePages::MyFindStatusByUrl(const std::string& url) const
{
    TinyNode* page = Find(url);
    return page ? page->GetData().status : DOWNLOAD_NONE;
}

bool CRemotePages::MySetStatusByUrl(const std::string& url, FileDownloadStatus status)
{
    TinyNode* page = Find(url);
    return page && std::exchange(page->GetData().status, status) != status;
}

DirectoryListState CRemotePages::FileDownStatus2GetListStatus(FileDownloadStatus status)
{
    switch (status) {
        case DOWNLOAD_RUNNING:   return DIRECTORY_LIST_DOWNLOADING;
        case DOWNLOAD_DONE:      return DIRECTORY_LIST_READY;
        case DOWNLOAD_FAILED:    return DIRECTORY_LIST_FAILED;
        case DOWNLOAD_CANCELLED: return DIRECTORY_LIST_CANCELLED;
        case DOWNLOAD_TOO_DEEP:  return DIRECTORY_LIST_TOO_DEEP;
        case DOWNLOAD_NOTHING:   return DIRECTORY_LIST_NONE;
        default:                 return DIRECTORY_LIST_ERROR;
    }
}

static DirectoryListState ToFailureState(int error)
{
    return error == NS_TA::TA_SERVER_NOT_TRUSTED ? DIRECTORY_LIST_UNTRUSTED
           : error == NS_TA::TA_TOO_LARGE        ? DIRECTORY_LIST_TOO_LONG
           : error == kLoginRefused              ? DIRECTORY_LIST_NO_LOGIN
                                                 : DIRECTORY_LIST_FAILED;
}

void CRemotePages::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    const auto download = m_downloads.Take(action);
    if (!download)
        return;
    const std::string& url = download->GetPageUrl();
    const FileDownloadStatus status = download->IsOperationSucceed() ? DOWNLOAD_DONE : DOWNLOAD_FAILED;
    app_log(MODULE_CONTACTS, 6, "%s: %d\n", CommonAPI_PublicUrl(download->GetFilePathRemote()).c_str(),
            download->GetTaskActionErrorType());
    MySetStatusByUrl(url, status);
    Find(url)->GetData().failure = ToFailureState(download->GetTaskActionErrorType());
    if (status == DOWNLOAD_DONE)
        AddPageItems(*Find(url), download->GetPage());
    m_downloads.Continue();
    OnPage(url, status);
}

// Pages

void CRemotePages::MyInitTopChildren()
{
    MyClearStatusMap();
    OnChanged();
    m_tree.SetRoot({"", DOWNLOAD_DONE, nullptr, 0}, kAll);
    for (int i = 0; i < m_config.GetTotalConfigurableItemCount(); ++i) {
        const CRemoteConfig::RemoteConfigItem& item = *m_config.MyGetRemoteConfigDataByIndex(i);
        if (!item.url.empty())
            m_tree.GetRoot()->AddChild({item.name, item.isSearch ? DOWNLOAD_NOTHING : DOWNLOAD_READY, nullptr, 1},
                                       item.url);
    }
    DropObsoleteDownloads();
}

std::string CRemotePages::MyGetTopChildUrl(const std::string& url) const
{
    TinyNode* page = Find(url);
    if (!page)                                  // it is no longer on the server
        page = Find(url.substr(0, url.find(' ')));
    while (page && page->GetParent() && page->GetParent() != m_tree.GetRoot())
        page = page->GetParent();
    return page ? page->GetKey() : url;
}

bool CRemotePages::MyReleaseTree(const std::string& url)
{
    TinyNode* page = Find(url);
    if (!page)
        return false;
    OnChanged();
    page->RemoveChildren();
    page->GetData().units = page->GetData().others = 0;
    MarkForDownload(url);
    return true;
}

void CRemotePages::MarkForDownload(const std::string& url)
{
    MySetStatusByUrl(url, DOWNLOAD_READY);
    DropObsoleteDownloads();
}

// How a page is put into the tree

bool CRemotePages::MySetTitle(const std::string& title, const std::string& url)
{
    TinyNode* page = Find(url);
    if (page)
        page->GetData().title = title;
    return page != nullptr;
}

// The key contains the phonebook's URL, since several phonebooks may have the same page.
std::string CRemotePages::KeyOf(const TinyNode& page, const std::string& url) const
{
    const std::string phonebook = MyGetTopChildUrl(page.GetKey());
    return url == phonebook ? url : phonebook + " " + url;
}

// A node that is already in the tree keeps its children.
CRemotePages::TinyNode* CRemotePages::AddOrUpdate(const Item& item, FileDownloadStatus status, TinyNode& page,
                                                  const std::string& key)
{
    TinyNode* const before = Find(key);
    TinyNode* const node = before ? before : page.AddChild({}, key);
    ItemData& data = node->GetData();
    data.item = item;
    data.status = status;
    data.level = page.GetData().level + 1;
    data.pageNumber = m_pageNumber;
    return node;
}

// An item that leads to no page gets a number as its key. Returns null if another item already leads to the same page:
// an item of this page, or of another one that has arrived since the phonebook was reloaded.
CRemotePages::TinyNode* CRemotePages::MyAddNodeByUrl(TinyNode& page, const Item& item, const std::string& url)
{
    if (!CanFollow(url)) {
        std::string number;
        do
            number = "<Index>" + std::to_string(++m_lastNumber);
        while (Find(number));
        return AddOrUpdate(item, DOWNLOAD_NOTHING, page, number);
    }
    const std::string key = KeyOf(page, url);
    if (TinyNode* before = Find(key)) {
        const bool isOwn = before->GetParent() == &page;
        const int last = isOwn ? m_pageNumber : Find(MyGetTopChildUrl(key))->GetData().pageNumber;
        if (before == &page || before->IsChild(&page) || before->GetData().pageNumber >= last)
            return nullptr;
        if (!isOwn)
            before->MoveTo(page);
    }
    return AddOrUpdate(item, DOWNLOAD_READY, page, key);
}

CRemotePages::TinyNode* CRemotePages::MyAddMenuContact(TinyNode& page, const Item& menu)
{
    return MyAddNodeByUrl(page, menu, Base2Menu(menu.get())->url);
}

CRemotePages::TinyNode* CRemotePages::MyAddHotKeyContact(TinyNode& page, const Item& key)
{
    return MyAddNodeByUrl(page, key, Base2HotKey(key.get())->url);
}

// A page key leads to another part of the same page, which does not belong in the tree.
CRemotePages::TinyNode* CRemotePages::MyAddPageKeyContact(TinyNode& page, const Item& key)
{
    return MyAddNodeByUrl(page, key, "");
}

CRemotePages::TinyNode* CRemotePages::MyAddUnitContact(TinyNode& page, const Item& unit)
{
    static_cast<ContactRemoteUnit&>(*unit).nameIndex = CommonUnits_ToKeyString(unit->name);
    return MyAddNodeByUrl(page, unit, "");
}

static std::string NumberedName(const std::string& name, int times)
{
    return times == 0 ? name : name + "(" + std::to_string(times) + ")";
}

int CRemotePages::MyFindMixedUrlTimes(const TinyNode& page, const std::string& name, int times) const
{
    while (Find(KeyOf(page, NumberedName(name, times))))
        ++times;
    return times;
}

CRemotePages::TinyNode* CRemotePages::AddBookMenu(TinyNode& page, const Item& menu, int& times)
{
    times = MyFindMixedUrlTimes(page, menu->name, times);
    menu->name = NumberedName(menu->name, times);
    return AddOrUpdate(menu, DOWNLOAD_DONE, page, KeyOf(page, menu->name));
}

// Sorts menus and units by name; then come the soft keys and page keys in the order of the page.
void CRemotePages::MySortChildrenByUrl(const std::string& url)
{
    using Child = std::unique_ptr<TinyNode>;
    auto& children = Find(url)->GetChildren();
    const auto keys = std::stable_partition(children.begin(), children.end(), [](const Child& child) {
        const ContactRemoteType type = child->GetData().item->GetType();
        return type == REMOTE_MENU || type == REMOTE_UNIT;
    });
    std::stable_sort(children.begin(), keys, [](const Child& a, const Child& b) {
        return a->GetData().item->name < b->GetData().item->name;
    });
}

// Adds the items of a downloaded page to the tree, up to the limits.
void CRemotePages::AddPageItems(TinyNode& page, const ContactRemotePage& content)
{
    static const std::map<ContactRemoteType, TinyNode* (CRemotePages::*)(TinyNode&, const Item&)> add = {
        {REMOTE_MENU,   &CRemotePages::MyAddMenuContact},
        {REMOTE_UNIT,   &CRemotePages::MyAddUnitContact},
        {REMOTE_HOTKEY, &CRemotePages::MyAddHotKeyContact},
        {REMOTE_NONE,   &CRemotePages::MyAddPageKeyContact},
    };
    ItemData& phonebook = Find(MyGetTopChildUrl(page.GetKey()))->GetData();
    ++m_pageNumber;
    OnChanged();
    if (&phonebook == &page.GetData()) {
        phonebook.units = phonebook.others = 0;
        phonebook.pageNumber = m_pageNumber;
        for (auto node = m_tree.begin(); node != m_tree.end(); ++node)
            if ((*node).status == DOWNLOAD_RUNNING && page.IsChild(node->GetSelf()))
                (*node).status = DOWNLOAD_FAILED;       // until the page that links to it is reloaded
    }
    page.GetData().isCut = false;
    if (content.isBook)                         // a book contains the pages of its menus
        page.RemoveChildren();
    if (!content.title.empty())
        MySetTitle(content.title, page.GetKey());
    TinyNode* parent = &page;                   // null for the units of a menu that is left out
    std::map<std::string, int> times;
    std::vector<std::string> links;
    for (const Item& item : content.items) {
        const bool isBookMenu = content.isBook && item->GetType() == REMOTE_MENU;
        int& count = item->GetType() == REMOTE_UNIT ? phonebook.units : phonebook.others;
        const bool fits = count < kMaxUnits && (isBookMenu || parent);
        TinyNode* added = nullptr;
        if (!fits)
            (parent && !isBookMenu ? parent : &page)->GetData().isCut = true;
        else if (isBookMenu)
            added = AddBookMenu(page, item, times[item->name]);
        else
            added = (this->*add.at(item->GetType()))(*parent, item);
        if (isBookMenu)
            parent = added;
        if (!added)
            continue;
        ++count;
        if (added->GetData().status == DOWNLOAD_READY)
            links.push_back(added->GetKey());
    }
    auto& children = page.GetChildren();
    children.erase(std::remove_if(children.begin(), children.end(),
                                  [this](const auto& child) { return child->GetData().pageNumber != m_pageNumber; }),
                   children.end());
    DropObsoleteDownloads();
    if (!content.isBook)
        MySortChildrenByUrl(page.GetKey());
    for (int i = 0; content.isBook && i < page.GetChildCount(); ++i)
        MySortChildrenByUrl(page.GetChild(i)->GetKey());
    for (const std::string& link : links)
        MyExecDownload(link);
}

// Searches

void CRemotePages::OnChanged()
{
    m_units.reset();
    m_numbers.reset();
}

void CRemotePages::SearchNode(RemoteUnits& units, const TinyNode& page, bool withSoftkeys)
{
    for (int i = 0; i < page.GetChildCount(); ++i) {
        TinyNode& child = *page.GetChild(i);
        const auto& item = child.GetData().item;
        if (!item || item->GetType() == REMOTE_MENU || (withSoftkeys && item->GetType() == REMOTE_HOTKEY))
            SearchNode(units, child, withSoftkeys);
        else if (item->GetType() == REMOTE_UNIT)
            units.push_back(std::static_pointer_cast<const ContactRemoteUnit>(item));
    }
}

std::shared_ptr<const RemoteUnits> CRemotePages::GetUnits(const std::string& url)
{
    if (m_units && m_unitsUrl == url)
        return m_units;
    const auto units = std::make_shared<RemoteUnits>();
    if (const TinyNode* page = Find(url))
        SearchNode(*units, *page, false);
    m_unitsUrl = url;
    m_units = units;
    return units;
}

const ContactRemoteUnit* CRemotePages::FindUnit(const std::string& number)
{
    if (!m_numbers) {
        RemoteUnits units;
        SearchNode(units, *m_tree.GetRoot(), true);
        m_numbers.emplace();
        for (const auto& unit : units)
            for (const std::string& each : unit->numbers)
                if (!unit->name.empty())
                    m_numbers->Add(each, unit);
    }
    const auto* unit = m_numbers->Find(number);
    return unit ? unit->get() : nullptr;
}

bool CRemotePages::IsCut(const std::string& url) const
{
    TinyNode* page = Find(url);
    for (auto node = m_tree.begin(); page && node != m_tree.end(); ++node)
        if ((*node).isCut && (node->GetSelf() == page || page->IsChild(node->GetSelf())))
            return true;
    return false;
}

}
