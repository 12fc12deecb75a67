#include "XsiLists.h"

#include <algorithm>
#include "BaseHelper.h"
#include "CommonAPI.h"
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

void CXsiLists::MyClearMap()
{
    for (auto list = lists.begin(); list != lists.end();)
        list = m_directories.IsItemConfigured(list->first) ? std::next(list) : lists.erase(list);
    m_downloads.Drop([this](const auto& download) { return !MyFindItemData(ListOf(download)); });
    m_downloads.Continue();
    OnListChanged();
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

// The server chooses the size of the first page, and the others are as large.
void CXsiLists::AddPage(const std::string& url, ListItemData& list, const XsiPage& page, bool isFirst)
{
    if (isFirst)
        list.contacts.clear();
    list.contacts.insert(list.contacts.end(), page.contacts.begin(), page.contacts.end());
    OnListChanged();
    const size_t count = list.contacts.size(), total = std::max(page.totalAvailableRecords, 0);
    if (page.contacts.empty() || page.numberOfRecords <= 0 || count >= std::min(total, kMaxContacts))
        return;
    std::string next = url;
    CXsiDirectories::AddUrlParameter(next, "start", std::to_string(count + 1), false, true);
    CXsiDirectories::AddUrlParameter(next, "results", std::to_string(page.numberOfRecords), false, true);
    Download(next);
}

// All of them

BroadSoftContacts CXsiLists::ReCreatAllContactList(const std::list<std::string>& urls)
{
    const std::string group = m_directories.GetBaseUrl() + "Group";
    const ListItemData* enterprise = MyFindItemData(m_directories.GetBaseUrl() + "Enterprise");
    const bool isEnough = enterprise && enterprise->status == DOWNLOAD_DONE;
    std::vector<std::pair<std::string, BroadSoftContacts::value_type>> all;
    for (const std::string& url : urls) {
        const ListItemData* list = MyFindItemData(url);
        if (!list || (isEnough && url.substr(0, url.find('?')) == group))
            continue;
        for (const auto& contact : list->contacts) {
            const std::string name = contact->lastName + contact->firstName;
            all.emplace_back(CommonAPI_StringConvert(name.empty() ? contact->name : name, CONVERT_LOWER), contact);
        }
    }
    std::stable_sort(all.begin(), all.end(), [](const auto& a, const auto& b) { return a.first < b.first; });
    BroadSoftContacts contacts;
    for (const auto& [name, contact] : all)
        contacts.push_back(contact);
    return contacts;
}

}
