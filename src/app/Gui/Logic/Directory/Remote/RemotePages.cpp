#include "RemotePages.h"

#include <algorithm>
#include <map>
#include <strings.h>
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

// Whether the page lies on the server, which is known by what stands before the path. Nothing is understood here that
// the transfer could understand otherwise.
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
    std::vector<std::string> phonebooks;
    if (url != kAll)
        phonebooks.push_back(MyGetTopChildUrl(url));
    else if (TinyNode* root = Find(kAll))
        for (const auto& phonebook : root->GetChildren())
            if (!m_config.IsSearchContact(phonebook->GetKey()))
                phonebooks.push_back(phonebook->GetKey());

    FileDownloadStatus result = DOWNLOAD_FAILED;
    for (const std::string& phonebook : phonebooks)
        if (MyReleaseTree(phonebook) && MyExecDownload(phonebook) == DOWNLOAD_RUNNING)
            result = DOWNLOAD_RUNNING;
    CommonUnits_RemoveStatus(STATUS_REMOTE_PHONEBOOK);
    const bool isRunning = result == DOWNLOAD_RUNNING;
    EtlMsgHandler_NotifyApp(false, isRunning ? DIRECTORY_MSG_REMOTE_REFRESH : DIRECTORY_MSG_REMOTE_PAGE, 0, 0);
    return result;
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
    std::string address = url;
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

void CRemotePages::Hurry(const std::string& url)
{
    m_downloads.Hurry([&](const CContactRemoteAction& download) { return download.GetPageUrl() == url; });
}

void CRemotePages::DropUnwanted()
{
    m_downloads.Drop([this](const CContactRemoteAction& download) {
        return MyFindStatusByUrl(download.GetPageUrl()) != DOWNLOAD_RUNNING;
    });
    m_downloads.Continue();
}

bool CRemotePages::CancelDownload(const std::string& url)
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
    DropUnwanted();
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

void CRemotePages::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    const auto download = m_downloads.Take(action);
    if (!download)
        return;
    const std::string& url = download->GetPageUrl();
    const FileDownloadStatus status = download->IsOperationSucceed() ? DOWNLOAD_DONE : DOWNLOAD_FAILED;
    app_log(MODULE_CONTACTS, 6, "%s: %d\n", WithoutLogin(url).c_str(), download->GetTaskActionErrorType());
    TinyNode* page = Find(url);
    page->GetData().status = status;
    if (status == DOWNLOAD_DONE)
        File(*page, download->GetPage());
    m_downloads.Continue();
    OnPage(url, status);
}

// Pages

void CRemotePages::MyInitTopChildren()
{
    m_units.reset();
    m_tree.SetRoot({"", DOWNLOAD_DONE, nullptr, 0}, kAll);
    for (int i = 0; i < m_config.GetTotalConfigurableItemCount(); ++i) {
        const CRemoteConfig::RemoteConfigItem& item = *m_config.MyGetRemoteConfigDataByIndex(i);
        if (!item.url.empty())
            m_tree.GetRoot()->AddChild({item.name, item.isSearch ? DOWNLOAD_NOTHING : DOWNLOAD_READY, nullptr, 1},
                                       item.url);
    }
    DropUnwanted();
}

std::string CRemotePages::MyGetTopChildUrl(const std::string& url) const
{
    TinyNode* page = Find(url);
    while (page && page->GetParent() && page->GetParent() != m_tree.GetRoot())
        page = page->GetParent();
    return page ? page->GetKey() : url;
}

bool CRemotePages::MyReleaseTree(const std::string& url)
{
    TinyNode* page = Find(url);
    if (!page)
        return false;
    m_units.reset();
    page->RemoveChildren();
    page->GetData().status = DOWNLOAD_READY;
    page->GetData().units = page->GetData().others = 0;
    DropUnwanted();
    return true;
}

static const std::string* LinkOf(const ContactRemoteItemBase& item)
{
    if (const auto* menu = Base2Menu(&item))
        return &menu->url;
    const auto* key = Base2HotKey(&item);
    return key ? &key->url : nullptr;
}

CRemotePages::TinyNode* CRemotePages::AddBookMenu(TinyNode& page, const std::shared_ptr<ContactRemoteItemBase>& menu,
                                                  int& times)
{
    const std::string name = menu->name;
    while (Find(menu->name))
        menu->name = name + "(" + std::to_string(++times) + ")";
    return page.AddChild({"", DOWNLOAD_DONE, menu, page.GetData().level + 1}, menu->name);
}

// Null when the tree has the page that it leads to.
CRemotePages::TinyNode* CRemotePages::Add(TinyNode& page, const std::shared_ptr<ContactRemoteItemBase>& item)
{
    ItemData data{"", DOWNLOAD_DONE, item, page.GetData().level + 1};
    if (auto* unit = dynamic_cast<ContactRemoteUnit*>(item.get()))
        unit->nameIndex = CommonUnits_ToKeyString(unit->name);
    if (const std::string* url = LinkOf(*item)) {
        data.status = CanFollow(*url) ? DOWNLOAD_READY : DOWNLOAD_NOTHING;
        if (data.status == DOWNLOAD_READY)
            return page.AddChild(std::move(data), *url);
    }
    std::string number;
    do
        number = "<Index>" + std::to_string(++m_lastNumber);
    while (Find(number));
    return page.AddChild(std::move(data), number);
}

// What is beyond the limits is left out.
void CRemotePages::File(TinyNode& page, const ContactRemotePage& content)
{
    ItemData& phonebook = Find(MyGetTopChildUrl(page.GetKey()))->GetData();
    m_units.reset();
    page.GetData().title = content.title;
    TinyNode* parent = &page;                   // null for the units of a menu that is left out
    std::map<std::string, int> times;
    std::vector<std::string> links;
    for (const auto& item : content.items) {
        const bool isBookMenu = content.isBook && item->GetType() == REMOTE_MENU;
        int& count = item->GetType() == REMOTE_UNIT ? phonebook.units : phonebook.others;
        TinyNode* added = nullptr;
        if (count < kMaxUnits && isBookMenu)
            added = AddBookMenu(page, item, times[item->name]);
        else if (count < kMaxUnits && parent)
            added = Add(*parent, item);
        if (isBookMenu)
            parent = added;
        if (!added)
            continue;
        ++count;
        if (added->GetData().status == DOWNLOAD_READY)
            links.push_back(added->GetKey());
    }
    for (const std::string& link : links)
        MyExecDownload(link);
}

static void Collect(RemoteUnits& units, const CRemotePages::TinyNode& page)
{
    for (int i = 0; i < page.GetChildCount(); ++i) {
        CRemotePages::TinyNode& child = *page.GetChild(i);
        const auto& item = child.GetData().item;
        if (!item || item->GetType() == REMOTE_MENU)
            Collect(units, child);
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
        Collect(*units, *page);
    m_unitsUrl = url;
    m_units = units;
    return units;
}

}
