#include "XsiLists.h"

#include <algorithm>
#include "BaseHelper.h"
#include "CommonAPI.h"
#include "Common/SearchMemory.h"
#include "etlMsgHandler.h"
#include "messages.h"

namespace NS_DIRECTORY {

static std::string ListOf(const NS_TA::CNetworkFileAction& download)
{
    std::string url = download.GetFilePathRemote();
    CXsiDirectories::FilterParameters(url);
    return url;
}

CXsiLists::ListItemData* CXsiLists::MyFindItemData(const std::string& url)
{
    const auto list = lists.find(url);
    return list == lists.end() ? nullptr : &list->second;
}

// Downloads

FileDownloadStatus CXsiLists::MyMakeReadyForDownload(const std::string& url)
{
    ListItemData& list = lists[url];
    if (list.status != DOWNLOAD_RUNNING && list.status != DOWNLOAD_DONE)
        list.status = DOWNLOAD_READY;
    return list.status;
}

FileDownloadStatus CXsiLists::MyExecDownload(const std::string& url)
{
    ListItemData* list = MyFindItemData(url);
    if (!list || list->status != DOWNLOAD_READY)
        return DOWNLOAD_FAILED;
    DropDownloads(url);
    list->status = DOWNLOAD_RUNNING;
    Download(url);
    return DOWNLOAD_RUNNING;
}

void CXsiLists::Download(const std::string& url)
{
    auto* download = NS_TA::CreateObject<CPageAction<XsiPage>>(NewPageFile("BroadSoftDirectory"), url);
    m_directories.SetLogin(*download);
    m_downloads.Add(download);
}

void CXsiLists::MyReload(const std::string& url)
{
    lists[url].status = DOWNLOAD_READY;
    MyExecDownload(url);
}

void CXsiLists::SetFailed(const std::string& url) { lists[url].status = DOWNLOAD_FAILED; }

bool CXsiLists::HasFailed(const std::string& url)
{
    const ListItemData* list = MyFindItemData(url);
    return list && list->status == DOWNLOAD_FAILED;
}

void CXsiLists::MyClearMap()
{
    std::vector<std::string> unwanted;
    for (const auto& [url, list] : lists)
        if (!m_directories.IsItemConfigured(url))
            unwanted.push_back(url);
    for (const std::string& url : unwanted)
        MyRemoveListByUrl(url);
}

bool CXsiLists::MyRemoveListByUrl(const std::string& url)
{
    if (lists.erase(url) == 0)
        return false;
    DropDownloads(url);
    OnListChanged();
    return true;
}

bool CXsiLists::CancelDownload(const std::string& url)
{
    ListItemData* list = MyFindItemData(url);
    if (!list)
        return false;
    list->status = DOWNLOAD_CANCELLED;
    DropDownloads(url);
    return true;
}

void CXsiLists::DropDownloads(const std::string& url)
{
    m_downloads.Drop([&](const auto& download) { return ListOf(download) == url; });
    m_downloads.Continue();
}

void CXsiLists::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    const auto download = m_downloads.Take(action);
    if (!download)
        return;
    CBaseHelper::ProcessCallback(action, 0);
    const std::string url = ListOf(*download);
    if (IsBeingChanged(url))
        return m_downloads.Continue();
    ListItemData& list = lists[url];
    list.status = download->IsOperationSucceed() ? DOWNLOAD_DONE : DOWNLOAD_FAILED;
    if (list.status == DOWNLOAD_DONE)
        AddPage(url, list, download->GetPage(), url == download->GetFilePathRemote());
    m_downloads.Continue();
    NotifyPage(download->GetFilePathRemote(), download->GetTaskActionErrorType());
}

void CXsiLists::NotifyPage(const std::string& address, NS_TA::TaskActionErrorType error) const
{
    const int result = error == NS_TA::TA_SUCCESS ? 1 : error == kLoginRefused ? kLoginRefused : 0;
    EtlMsgHandler_NotifyAppEx(false, DIRECTORY_MSG_BSFT_PAGE, m_directories.GetCofigIndexByFullUrl(address), result,
                              static_cast<int>(address.size()) + 1, address.c_str());
}

// The server chooses the size of the first page, and the phone asks for others of the same size. Until a list has been
// complete once, it shows each page that arrives, unless that would make it shorter.
void CXsiLists::AddPage(const std::string& url, ListItemData& list, const XsiPage& page, bool isFirst)
{
    if (isFirst)
        list.coming.clear();
    list.coming.insert(list.coming.end(), page.contacts.begin(), page.contacts.end());
    const size_t count = list.coming.size(), total = std::max(page.totalAvailable, 0);
    const bool isLast = page.contacts.empty() || page.received <= 0 || count >= std::min(total, kMaxContacts);
    if (isLast || (!list.isWhole && count >= list.contacts.size())) {
        list.contacts = list.coming;
        OnListChanged();
    }
    list.isWhole |= isLast;
    if (isLast)
        return list.coming.clear();
    std::string next = url;
    CXsiDirectories::AddUrlParameter(next, "start", std::to_string(count + 1), false, true);
    CXsiDirectories::AddUrlParameter(next, "results", std::to_string(page.received), false, true);
    Download(next);
}

// All directories together

bool CXsiLists::IsOnlySearchEnterprise(const std::string& url)
{
    const ListItemData* enterprise = MyFindItemData(m_directories.GetBaseUrl() + "Enterprise");
    return enterprise && enterprise->isWhole &&
           url.substr(0, url.find('?')) == m_directories.GetBaseUrl() + "Group";
}

namespace {

struct SortedContact {
    std::string key;                            // last name, then first name
    BroadSoftContacts::value_type contact;
};

bool Comp(const SortedContact& a, const SortedContact& b) { return a.key < b.key; }

}

// Merges the contacts by name. Those already in the list come before others of the same name.
static void mergeList(std::vector<SortedContact>& all, const BroadSoftContacts& contacts)
{
    const auto before = static_cast<std::ptrdiff_t>(all.size());
    for (const auto& contact : contacts) {
        const std::string name = contact->lastName + contact->firstName;
        all.push_back({CommonAPI_StringConvert(name.empty() ? contact->name : name, CONVERT_LOWER), contact});
    }
    std::stable_sort(all.begin() + before, all.end(), Comp);
    std::inplace_merge(all.begin(), all.begin() + before, all.end(), Comp);
}

BroadSoftContacts CXsiLists::ReCreatAllContactList(const std::list<std::string>& urls, bool withDoubles)
{
    std::vector<SortedContact> all;
    for (const std::string& url : urls)
        if (const ListItemData* list = MyFindItemData(url); list && (withDoubles || !IsOnlySearchEnterprise(url)))
            mergeList(all, list->contacts);
    BroadSoftContacts contacts;
    for (const SortedContact& each : all)
        contacts.push_back(each.contact);
    return contacts;
}

void CXsiLists::MyCopyList(ContactBroadSoftListData* page, const BroadSoftContacts& contacts)
{
    page->total = static_cast<int>(contacts.size());
    FillWindow(page->items, page->fromIndex, page->count, contacts,
               [](const auto& contact) -> const ContactBroadSoftItemData& { return *contact; });
}

}
