#include "ContactRemoteModel.h"

#include <algorithm>
#include <climits>
#include <utility>
#include "CommonAPI.h"
#include "ContactGeneralModel.h"
#include "ForeignContact.h"
#include "callcore.h"
#include "configParser.h"
#include "contacts.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "phonekit.h"

namespace NS_DIRECTORY {

static CContactRemoteModel* g_model;

CContactRemoteModel* CContactRemoteModel::GetInstance()
{
    if (!g_model)
        g_model = new CContactRemoteModel(*CContactGeneralModel::GetInstance());
    return g_model;
}

void CContactRemoteModel::ReleaseInstance() { delete std::exchange(g_model, nullptr); }

CContactRemoteModel::CContactRemoteModel(CContactGeneralModel& local)
    : CRemotePages(static_cast<const CRemoteConfig&>(*this)), m_local(local)
{
    MyInit();
}

// Refresh

bool CContactRemoteModel::MyInit()
{
    ProcessAutoUpdate();
    MyLoadDataFromConfigXml("remote_phonebook_list.xml");
    MyInitTopChildren();
    return ReDownload(kAll) == DOWNLOAD_RUNNING;
}

void CContactRemoteModel::MyFinal()
{
    m_updateTimer.KillTimer();
    m_retryTimer.KillTimer();
    m_search.reset();
    m_searchedText.clear();                     // the search results go, too
    LeaveOut();
    MyClearConfigVector();
}

bool CContactRemoteModel::ReloadConfigure()
{
    const std::string shown = MyGetTopChildUrl(m_currentUrl);
    MyFinal();
    MyInit();
    if (Find(shown))
        Show(shown);
    return true;
}

bool CContactRemoteModel::CancelDownload(const std::string& url)
{
    m_paging.reset();
    return MyCancelDownload(url);
}

constexpr int kMinSeconds = 120;

void CContactRemoteModel::ProcessAutoUpdate()
{
    const long long seconds = std::max(configParser_GetConfigInt("SRemoteNameFlashTime"), kMinSeconds);
    m_updateTimer.SetTimer(seconds * 1000, nullptr, this, &CContactRemoteModel::OnTimeout);
}

int CContactRemoteModel::OnTimeout(msgObject&)
{
    if (!talkLogic_SessionExist(false))
        ReDownload(kAll);
    return 1;
}

int CContactRemoteModel::OnRetry(msgObject&)
{
    if (!talkLogic_SessionExist(false))
        RetryFailed();
    return 1;
}

void CContactRemoteModel::OnNetworkBack()
{
    for (int place = 0; place < GetTotalConfigurableItemCount(); ++place) {
        const std::string url = GetConfiguredItemUrl(place);
        const FileDownloadStatus status = MyFindStatusByUrl(url);
        if (status == DOWNLOAD_READY || status == DOWNLOAD_FAILED)
            ReDownload(url);
    }
    RetryFailed();
}

void CContactRemoteModel::OnPage(const std::string& url, FileDownloadStatus status)
{
    const bool isFailed = status == DOWNLOAD_FAILED;
    const bool isNews = std::exchange(Find(url)->GetData().isTold, isFailed) != isFailed;
    // Also redraws for a page above the one on screen, since a book's file contains the pages of its menus, and after
    // the last download, since the page on screen may have been removed.
    if (url == m_currentUrl || Find(url)->IsChild(Find(m_currentUrl)) || !IsBusy())
        EtlMsgHandler_NotifyApp(false, DIRECTORY_MSG_REMOTE_PAGE, 0, url == m_currentUrl && isFailed && isNews);
    if (IsBusy())
        return;
    if (!HasFailed()) {
        MyClearStatusMap();
        m_retryTimer.KillTimer();
        return;
    }
    CommonUnits_AddStatus(STATUS_REMOTE_PHONEBOOK, "");
    if (!m_retryTimer.IsTimerRuning())          // the server may come up later than the phone
        m_retryTimer.SetTimer(kMinSeconds * 1000, nullptr, this, &CContactRemoteModel::OnRetry);
}

// Lists

void CContactRemoteModel::Show(const std::string& url)
{
    m_currentUrl = url;
    m_paging.reset();
    m_part.reset();
    Prioritize(url);
}

const std::string& CContactRemoteModel::MyGetUrl(const std::string& url) const
{
    return url.empty() ? m_currentUrl : url;
}

static bool IsListed(const std::shared_ptr<const ContactRemoteItemBase>& item)
{
    return item && (item->GetType() == REMOTE_MENU || item->GetType() == REMOTE_UNIT);
}

std::vector<CContactRemoteModel::Item> CContactRemoteModel::GetItems(const std::string& url) const
{
    if (m_part && MyGetUrl(url) == m_currentUrl)
        return {m_part->items.begin(), m_part->items.end()};
    std::vector<Item> items;
    if (TinyNode* page = Find(MyGetUrl(url)))
        for (const auto& child : page->GetChildren())
            items.push_back(child->GetData().item);
    return items;
}

static ContactRemoteItemData MyCRM2CRID(const ContactRemoteMenu& menu) { return {REMOTE_MENU, menu.name, {}, ""}; }

static ContactRemoteItemData MyCRU2CRID(const ContactRemoteUnit& unit)
{
    return {REMOTE_UNIT, unit.name, unit.numbers, ""};
}

void CContactRemoteModel::MyCopyItemList(ContactRemoteListData* list, const std::vector<Item>& items)
{
    std::vector<Item> listed;
    std::copy_if(items.begin(), items.end(), std::back_inserter(listed), IsListed);
    const auto has = [&](const char* key) {
        return std::any_of(items.begin(), items.end(),
                           [=](const Item& item) { return Base2PageKey(item.get()) && item->name == key; });
    };
    list->selectedIndex = 0;
    list->total = static_cast<int>(listed.size());
    list->hasNextPage = has("next-page");
    list->hasPreviousPage = has("previous-page");
    FillWindow(list->items, list->fromIndex, list->count, listed, [](const Item& item) {
        const auto* menu = Base2Menu(item.get());
        return menu ? MyCRM2CRID(*menu) : MyCRU2CRID(*Base2Unit(item.get()));
    });
}

DirectoryListState CContactRemoteModel::GetContactList(ContactRemoteListData* list, const std::string& url)
{
    const std::string& wanted = MyGetUrl(url);
    if (!list)
        return DIRECTORY_LIST_ERROR;
    if (wanted.empty())
        return DIRECTORY_LIST_NO_URL;
    if (wanted == m_currentUrl && GetPageListData(list))
        return DIRECTORY_LIST_READY;
    const std::vector<Item> items = GetItems(wanted);
    MyCopyItemList(list, items);
    list->isCut = Find(wanted) && Find(wanted)->GetData().isCut;
    if (!items.empty())                         // also while the page is loaded again, or if that has failed
        return DIRECTORY_LIST_READY;
    if (list->isCut)
        return DIRECTORY_LIST_TOO_LONG;
    const FileDownloadStatus status = MyFindStatusByUrl(wanted);
    if ((status == DOWNLOAD_NONE || status == DOWNLOAD_READY) && IsBusy())      // a refresh has not reached it yet
        return DIRECTORY_LIST_DOWNLOADING;
    return StateOf(wanted);
}

DirectoryListState CContactRemoteModel::StateOf(const std::string& url) const
{
    const FileDownloadStatus status = MyFindStatusByUrl(url);
    return status == DOWNLOAD_FAILED ? GetFailure(url) : FileDownStatus2GetListStatus(status);
}

DirectoryListState CContactRemoteModel::GetFailure(const std::string& url) const
{
    TinyNode* page = Find(MyGetUrl(url));
    return page ? page->GetData().failure : DIRECTORY_LIST_FAILED;
}

DirectoryListState CContactRemoteModel::GetContactListByClickAction(ContactRemoteListData* list,
                                                                    const std::string& clickAction)
{
    const RemoteConfigItem* phonebook = MyGetRemoteConfigDataByClickAction(clickAction);
    if (!phonebook)
        return DIRECTORY_LIST_NO_PHONEBOOK;
    m_searchedText.clear();
    Show(phonebook->url);
    return GetContactList(list);
}

DirectoryListState CContactRemoteModel::GetSearchListByClickAction(ContactRemoteListData* list,
                                                                   const std::string& clickAction,
                                                                   const std::string& key, bool download)
{
    const RemoteConfigItem* phonebook = MyGetRemoteConfigDataByClickAction(clickAction);
    if (!phonebook)
        return DIRECTORY_LIST_NO_PHONEBOOK;
    if (!phonebook->isSearch)
        return DIRECTORY_LIST_ERROR;
    const bool isNew = download && key != m_searchedText;
    m_searchedText = download ? key : "";
    if (isNew || MyGetTopChildUrl(m_currentUrl) != phonebook->url)
        Show(phonebook->url);
    if (isNew) {
        SetSearchKey(key);
        MyReleaseTree(phonebook->url);
        MyExecDownload(phonebook->url);
    }
    return GetContactList(list);
}

DirectoryListState CContactRemoteModel::GetContactListBySoftkey(ContactRemoteListData* list, int keyCode)
{
    for (const std::string& name : GetSoftkeys())
        if (static_cast<unsigned char>(name[0]) == keyCode)
            return OpenSoftkey(name) ? GetContactList(list) : DIRECTORY_LIST_NO_URL;
    return DIRECTORY_LIST_NO_URL;
}

bool CContactRemoteModel::OpenSoftkey(const std::string& name)
{
    TinyNode* page = Find(m_currentUrl);
    for (int i = 0; page && i < page->GetChildCount(); ++i) {
        const auto* key = Base2HotKey(page->GetChild(i)->GetData().item.get());
        if (!key || key->name != name)
            continue;
        Show(page->GetChild(i)->GetKey());
        return true;
    }
    return false;
}

// The page on screen

std::string CContactRemoteModel::GetTitle() const
{
    if (m_part)
        return m_part->title;
    TinyNode* page = Find(m_currentUrl);
    if (!page)
        return "";
    const ItemData& data = page->GetData();
    return data.title.empty() && data.item ? data.item->name : data.title;
}

std::list<std::string> CContactRemoteModel::GetSoftkeys() const
{
    std::list<std::string> names;
    for (const Item& item : GetItems(""))
        if (Base2HotKey(item.get()))
            names.push_back(item->name);
    return names;
}

ContactRemoteType CContactRemoteModel::EnterContactByIndex(int index, int* listStatus, const std::string& url)
{
    const Item item = MyFindContactByIndex(index, url);
    if (!item || item->GetType() != REMOTE_MENU)
        return item ? item->GetType() : REMOTE_NONE;
    TinyNode* menu = MyFindNodeDataByIndex(index, url);
    if (menu && (menu->GetData().status == DOWNLOAD_DONE || menu->GetChildCount() > 0)) {
        Show(menu->GetKey());
        return REMOTE_MENU;
    }
    if (listStatus)
        *listStatus = menu ? StateOf(menu->GetKey()) : DIRECTORY_LIST_NONE;
    if (menu)
        Prioritize(menu->GetKey());
    return REMOTE_NONE;
}

bool CContactRemoteModel::LeaveBack(int all)
{
    if (all) {
        Show(kAll);
        return true;
    }
    if (m_part) {
        Show(m_currentUrl);
        return true;
    }
    TinyNode* page = Find(m_currentUrl);
    if (!page || !page->GetParent() || !page->GetParent()->GetParent())
        return false;
    Show(page->GetParent()->GetKey());
    return true;
}

bool CContactRemoteModel::LeaveOut()
{
    Show("");
    return true;
}

std::shared_ptr<const ContactRemoteItemBase> CContactRemoteModel::MyFindContactByIndex(int index,
                                                                                       const std::string& url) const
{
    for (const Item& item : GetItems(url))
        if (IsListed(item) && index-- == 0)
            return item;
    return nullptr;
}

// Null for an invalid index, and for items of later parts of a long list: they are not in the tree.
CRemotePages::TinyNode* CContactRemoteModel::MyFindNodeDataByIndex(int index, const std::string& url) const
{
    const Item item = MyFindContactByIndex(index, url);
    TinyNode* page = Find(MyGetUrl(url));
    for (int i = 0; item && page && i < page->GetChildCount(); ++i)
        if (page->GetChild(i)->GetData().item == item)
            return page->GetChild(i);
    return nullptr;
}

bool CContactRemoteModel::GetUnitContactByIndex(ContactRemoteItemData* contact, int index) const
{
    const Item item = MyFindContactByIndex(index);
    const auto* unit = Base2Unit(item.get());
    if (!contact || !unit)
        return false;
    contact->name = unit->name;
    contact->numbers = unit->numbers;
    return true;
}

// Long lists

bool CContactRemoteModel::ReqPagingList(bool next)
{
    for (const Item& item : GetItems("")) {
        const auto* key = Base2PageKey(item.get());
        if (key && key->name == (next ? "next-page" : "previous-page") && !key->url.empty())
            return MyExecLoadPaging(key->url) == DOWNLOAD_RUNNING;
    }
    return false;
}

CRemotePages::FileDownloadStatus CContactRemoteModel::MyExecLoadPaging(const std::string& url)
{
    CContactRemoteAction* paging = NewDownload(url, m_currentUrl);
    m_paging = paging ? StartAction(paging, this) : nullptr;
    return m_paging ? DOWNLOAD_RUNNING : DOWNLOAD_FAILED;
}

bool CContactRemoteModel::GetPageListData(ContactRemoteListData* list) const
{
    if (!list || !m_part)
        return false;
    MyCopyItemList(list, {m_part->items.begin(), m_part->items.end()});
    return true;
}

void CContactRemoteModel::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    if (!m_paging || action != m_paging.get())
        return CRemotePages::OnTaskActionCallback(action);
    const auto paging = std::move(m_paging);
    if (paging->IsOperationSucceed())
        m_part = std::make_shared<const ContactRemotePage>(paging->GetPage());
    EtlMsgHandler_NotifyApp(false, DIRECTORY_MSG_REMOTE_PAGING, 0, !paging->IsOperationSucceed());
}

// What to do with a contact

static ContactGeneralItemData LocalOf(const ContactRemoteItemData& contact)
{
    return LocalContactOf(contact.name, {contact.numbers.begin(), contact.numbers.end()});
}

int CContactRemoteModel::Remote2Local(int index)
{
    ContactRemoteItemData contact;
    return GetUnitContactByIndex(&contact, index) ? m_local.AddContactById(kAllContacts, LocalOf(contact)) : -1;
}

int CContactRemoteModel::Remote2Black(int index)
{
    ContactRemoteItemData contact;
    return GetUnitContactByIndex(&contact, index) ? m_local.AddBlackContact(LocalOf(contact)) : -1;
}

bool CContactRemoteModel::CallOut(const std::string& number, const std::string& name, int accountId)
{
    return talkLogic_CallOut(number, name, accountId, nullptr);
}

// Searches

std::string CContactRemoteModel::GetSearchedPage(const std::string& clickAction, bool all) const
{
    const RemoteConfigItem* phonebook = MyGetRemoteConfigDataByClickAction(clickAction);
    return all ? kAll : phonebook ? phonebook->url : m_currentUrl;
}

bool CContactRemoteModel::Search(RemoteSearchListData* list, int index, bool all)
{
    const std::string page = GetSearchedPage("remote_phonebook_" + std::to_string(index), all);
    return m_searchHelper.SearchLocal(list, page, GetUnits(page));
}

bool CContactRemoteModel::SearchAsync(const std::string& key, int from, int count,
                                      NS_TA::CTaskActionCallbackBase* callback, const std::string& clickAction,
                                      bool all)
{
    return MySearchLocal(key, from, count, callback, GetSearchedPage(clickAction, all));
}

bool CContactRemoteModel::MySearchLocal(const std::string& key, int from, int count,
                                        NS_TA::CTaskActionCallbackBase* callback, const std::string& url)
{
    CContactRemoteSearchAction* search = TaskAction_CreateRemoteContactSearchAction();
    search->SetUrl(url);
    search->SetSearchLocal(GetUnits(url));
    search->SetKey(key);
    search->SetFromIndex(from);
    search->SetCountToGet(count);
    m_search = StartAction(search, callback);
    return m_search != nullptr;
}

bool CContactRemoteModel::SearchWithMultNumber(RemoteSearchListData* list)
{
    return m_searchHelper.SearchLocal(list, kAll, GetUnits(kAll));
}

bool CContactRemoteModel::SearchWithOneNumber(RemoteSearchListData* list)
{
    if (!SearchWithMultNumber(list))
        return false;
    const SearchKey key(list->key);
    for (RemoteSearchItemData& hit : list->items) {
        const auto found = std::find_if(hit.numbers.begin(), hit.numbers.end(), [&](const std::string& number) {
            return key.isKeypad && key.IsInNumber(number);
        });
        hit.numbers = {found == hit.numbers.end() ? "" : *found};
    }
    return true;
}

std::string CContactRemoteModel::GetContactNameByNumber(const std::string& number)
{
    if (number.empty() || !IsSearchOn())
        return "";
    const ContactRemoteUnit* unit = FindUnit(number);
    return unit ? unit->name : "";
}

bool CContactRemoteModel::IsSearchOn() const { return configParser_GetConfigInt("SearchNameFromRemoteSwitch") == 1; }

}
