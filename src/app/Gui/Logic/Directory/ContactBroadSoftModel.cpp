#include "ContactBroadSoftModel.h"

#include <algorithm>
#include <utility>
#include "BaseHelper.h"
#include "CommonAPI.h"
#include "ContactGeneralModel.h"
#include "ForeignContact.h"
#include "callcore.h"
#include "configParser.h"
#include "contacts.h"
#include "phonekit.h"

namespace NS_DIRECTORY {

static CContactBroadSoftModel* g_model;

CContactBroadSoftModel* CContactBroadSoftModel::GetInstance()
{
    if (!g_model)
        g_model = new CContactBroadSoftModel(*CContactGeneralModel::GetInstance());
    return g_model;
}

void CContactBroadSoftModel::ReleaseInstance() { delete std::exchange(g_model, nullptr); }

CContactBroadSoftModel::CContactBroadSoftModel(CContactGeneralModel& local)
    : CPersonalDirectory(static_cast<const CXsiDirectories&>(*this), local)
{
    PreLoad(true);
}

// Start and refresh

int CContactBroadSoftModel::ReloadConfigure(bool preloadPersonal)
{
    if (!IsNetworkConnected())
        return DIRECTORY_NO_NETWORK;
    ClearCustomList(false);
    ResetCustomListStatus();
    PreLoad(preloadPersonal);
    return 0;
}

// Tests the login by a request for the user's own directory, whether that is shown or not.
void CContactBroadSoftModel::PreLoad(bool preloadPersonal)
{
    MyFinal();
    m_isLoggedIn = false;
    m_isFailureUnreported = true;
    MyLoadDataFromConfig();
    MyClearMap();
    if (GetBaseUrl().empty())
        return;
    if (const long long minutes = configParser_GetConfigInt("BstDirUpdateInterVal"); minutes > 0)
        updateTimer.SetTimer(minutes * 60000, nullptr, this, &CContactBroadSoftModel::OnTimeoutMessage);
    if (!preloadPersonal || !IsNetworkConnected())
        return;
    auto* login = NS_TA::CreateObject<CPageFileAction>(NewPageFile("BroadSoftDirectory"), GetBaseUrl() + "Personal");
    SetLogin(*login);
    m_login = StartAction(login, this);
}

void CContactBroadSoftModel::MyFinal()
{
    m_login.reset();
    m_customList.reset();
    updateTimer.KillTimer();
    m_retryTimer.KillTimer();
}

bool CContactBroadSoftModel::MyInit()
{
    if (!IsCustomListWanted())
        return Update();
    auto* download = NS_TA::CreateObject<CPageAction<XsiCustomList>>(NewPageFile("BroadSoftDirectory"),
                                                                     GetBaseUrl() + "CustomContact");
    SetLogin(*download);
    m_customList = StartAction(download, this);
    SetCustomListStatus(m_customList ? CUSTOM_LIST_LOADING : CUSTOM_LIST_FAILED);
    return m_customList || Update();
}

bool CContactBroadSoftModel::Update()
{
    if (!IsNetworkConnected()) {
        CommonUnits_SetErrorId(DIRECTORY_NO_NETWORK);
        return false;
    }
    for (const std::string& url : GetConfigureUrlList())
        MyReload(url);
    return true;
}

int CContactBroadSoftModel::OnTimeoutMessage(msgObject&)
{
    if (!talkLogic_SessionExist(false) && CBaseHelper::IsXsiAvailable(0))
        ReloadConfigure(true);
    return 1;
}

int CContactBroadSoftModel::OnRetry(msgObject&)
{
    if (talkLogic_SessionExist(false) || !CBaseHelper::IsXsiAvailable(0) || !IsNetworkConnected())
        return 1;
    if (!m_isLoggedIn)
        PreLoad(true);
    else
        for (const std::string& url : GetConfigureUrlList())
            if (HasFailed(url))
                MyReload(url);
    m_isFailureUnreported = false;
    return 1;
}

bool CContactBroadSoftModel::TakeFailure()
{
    return std::any_of(m_shown.begin(), m_shown.end(), [this](const std::string& url) { return HasFailed(url); }) &&
           std::exchange(m_isFailureUnreported, false);
}

DirectoryListState CContactBroadSoftModel::GetFailure()
{
    return CBaseHelper::IsXsiAvailable(0) ? DIRECTORY_LIST_FAILED : DIRECTORY_LIST_NO_LOGIN;
}

void CContactBroadSoftModel::OnNetworkBack()
{
    if (!m_login && GetContacts(GetConfigureUrlList()).empty())
        ReloadConfigure(true);
}

// Stores the reason for the web page that waits for the custom directories.
void CContactBroadSoftModel::SetCustomListFailed(int error)
{
    SetCustomListStatus(CUSTOM_LIST_FAILED, error == kLoginRefused       ? "auth error"
                                            : error == NS_TA::TA_EMPTY_FILE ? "Prase Fail"
                                                                            : "Load Fail");
}

void CContactBroadSoftModel::OnCustomList(const CPageAction<XsiCustomList>& download)
{
    if (download.IsOperationSucceed()) {
        SetCustomList(download.GetPage().names);
        SetCustomListStatus(CUSTOM_LIST_READ);
        MyLoadDataFromConfig();
    } else {
        SetCustomListFailed(download.GetTaskActionErrorType());
    }
    Update();
}

void CContactBroadSoftModel::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    if (m_login && action == m_login.get()) {
        const auto login = std::move(m_login);
        CBaseHelper::ProcessCallback(action, 0);
        m_isLoggedIn = login->IsOperationSucceed();
        if (m_isLoggedIn) {
            MyInit();
        } else {
            SetCustomListFailed(login->GetTaskActionErrorType());
            for (const std::string& url : GetConfigureUrlList())
                SetFailed(url);
            NotifyPage(login->GetFilePathRemote(), login->GetTaskActionErrorType());
        }
    } else if (m_customList && action == m_customList.get()) {
        const auto download = std::move(m_customList);
        CBaseHelper::ProcessCallback(action, 0);
        OnCustomList(*download);
    } else {
        CPersonalDirectory::OnTaskActionCallback(action);
    }
    RetryLater();
}

// The server may come up later than the phone.
void CContactBroadSoftModel::RetryLater()
{
    constexpr int kRetryMs = 120000;
    const std::list<std::string> urls = GetConfigureUrlList();
    if (std::none_of(urls.begin(), urls.end(), [this](const std::string& url) { return HasFailed(url); }))
        m_retryTimer.KillTimer();
    else if (!m_retryTimer.IsTimerRuning())
        m_retryTimer.SetTimer(kRetryMs, nullptr, this, &CContactBroadSoftModel::OnRetry);
}

// The list on screen

BroadSoftContacts CContactBroadSoftModel::GetContacts(const std::list<std::string>& urls)
{
    const ListItemData* list = urls.size() == 1 ? MyFindItemData(urls.front()) : nullptr;
    return list ? list->contacts : ReCreatAllContactList(urls);
}

DirectoryListState CContactBroadSoftModel::GetContactListByClickAction(ContactBroadSoftListData* page,
                                                                       const std::string& clickAction,
                                                                       const ContactBroadSoftItemData& searchData,
                                                                       bool refresh, bool search)
{
    const std::string directory = GetCofigUrl(clickAction);
    if (!page)
        return DIRECTORY_LIST_ERROR;
    if (directory.empty())
        return DIRECTORY_LIST_NO_DIRECTORY;
    if (refresh)
        MyClearMap();
    std::list<std::string> urls;
    for (std::string url : GetUrls(directory))
        if (!search || PreSearchProcess(url, searchData))
            urls.push_back(url);
    const bool isOpening = std::exchange(m_shown, urls) != urls;
    if (isOpening)
        MyClearMap();                           // nobody waits for an earlier search any more

    int running = 0, failed = 0;
    for (const std::string& url : urls) {
        if (refresh || isOpening || !MyFindItemData(url))       // otherwise a failed list is not loaded again
            MyMakeReadyForDownload(url);
        if (IsNetworkConnected())
            MyExecDownload(url);
        ListItemData& list = *MyFindItemData(url);
        running += list.status == DOWNLOAD_RUNNING;
        failed += list.status == DOWNLOAD_FAILED;
        const ListItemData* all = search ? MyFindItemData(url.substr(0, url.find('?'))) : nullptr;
        if (all && list.status != DOWNLOAD_DONE && list.coming.empty())         // no answer of the server yet
            list.contacts = FindContacts(all->contacts, searchData.name, kMaxContacts);
    }
    MyCopyList(page, GetContacts(urls));
    const DirectoryListState state = running > 0              ? DIRECTORY_LIST_DOWNLOADING
                                     : !IsNetworkConnected() ? DIRECTORY_LIST_NO_NETWORK
                                     : failed > 0            ? GetFailure()
                                     : urls.empty()          ? DIRECTORY_LIST_NONE
                                                             : DIRECTORY_LIST_READY;
    return page->total > 0 ? DIRECTORY_LIST_READY : state;
}

std::list<std::string> CContactBroadSoftModel::GetUrls(const std::string& listKey) const
{
    return listKey == kAll ? GetConfigureUrlList() : std::list<std::string>{listKey};
}

bool CContactBroadSoftModel::CancelDownload()
{
    int cancelled = 0;
    for (const std::string& url : m_shown)
        cancelled += CXsiLists::CancelDownload(url);
    return cancelled > 0;
}

// Searches

bool CContactBroadSoftModel::PreSearchProcess(std::string& url, const ContactBroadSoftItemData& terms)
{
    const ListItemData* list = MyFindItemData(url);
    const std::string directory = url;
    if (list && (list->status != DOWNLOAD_FAILED || !list->contacts.empty()))
        AddParameters(url, terms);
    return url != directory;
}

void CContactBroadSoftModel::AddParameters(std::string& url, const ContactBroadSoftItemData& terms)
{
    enum { SHORT = 1, CUSTOM = 2, FULL = 4 };   // kinds of directories, by the terms that they can be searched for
    const int kind = IsPersonal(url) || IsCommonDir(url)                  ? SHORT
                     : url.find("/CustomContact/") != std::string::npos ? CUSTOM
                                                                          : FULL;
    const size_t comma = std::min(terms.name.find(','), terms.name.size());
    const bool isOneName = !terms.name.empty() && comma == terms.name.size();          // a first or a last name
    const struct {
        const char* name;
        std::string value;
        int kinds;
        bool wildcard = true, caseSensitive = false;
    } parameters[] = {
        {"name", CommonAPI_TrimString(terms.name, ",", TRIM_BOTH), SHORT},
        {"firstName", terms.name.substr(0, comma), CUSTOM | FULL},
        {"lastName", isOneName ? terms.name : terms.name.substr(std::min(comma + 1, terms.name.size())), CUSTOM | FULL},
        {"number", terms.number, SHORT | CUSTOM | FULL},
        {"mobile", terms.mobile, CUSTOM | FULL, false},
        {"extension", terms.extension, CUSTOM | FULL},
        {"department", terms.department, FULL, false, true},
        {"emailAddress", terms.emailAddress, FULL},
    };
    for (const auto& parameter : parameters)
        if ((parameter.kinds & kind) && !parameter.value.empty())
            AddUrlParameter(url, parameter.name, parameter.value, parameter.wildcard, parameter.caseSensitive);
    SetSearchCriteriaModeOr(url, isOneName && kind != SHORT);
}

bool CContactBroadSoftModel::Search(ContactBroadSoftListData* page, const std::string& listKey, const std::string& text)
{
    return searchHelper.Search(page, listKey + " " + std::to_string(GetVersion()), text, GetContacts(GetUrls(listKey)));
}

bool CContactBroadSoftModel::SearchLocal(ContactBroadSoftListData* page, const std::string& clickAction,
                                         const std::string& text)
{
    const std::string directory = GetCofigUrl(clickAction);
    if (directory.empty())
        return false;
    m_shown = GetUrls(directory);
    return Search(page, directory, text);
}

bool CContactBroadSoftModel::SearchAsync(const std::string& text, int count, NS_TA::CTaskActionCallbackBase* callback)
{
    BroadSoftContacts all;
    for (const std::string& url : GetConfigureUrlList())
        if (const ListItemData* list = MyFindItemData(url); list && !IsOnlySearchEnterprise(url))
            all.insert(all.end(), list->contacts.begin(), list->contacts.end());
    m_search = StartAction(NS_TA::CreateObject<CContactBSTSearchAction>(std::move(all), text, count), callback);
    return m_search != nullptr;
}

std::string CContactBroadSoftModel::GetContactNameByNumber(const std::string& number)
{
    if (std::exchange(m_namesVersion, GetVersion()) != GetVersion()) {
        BroadSoftContacts all = ReCreatAllContactList(GetConfigureUrlList(), true);
        const auto isPersonal = [](const auto& contact) { return contact->type == BROADSOFT_PERSONAL; };
        const auto others = std::stable_partition(all.begin(), all.end(), isPersonal);
        std::reverse(others, all.end());
        m_names = {};
        for (const auto& contact : all)
            for (const std::string* each : {&contact->number, &contact->extension, &contact->mobile})
                m_names.Add(*each, contact->name);
    }
    const std::string* name = m_names.Find(number);
    return name ? *name : "";
}

// What to do with a contact

BroadSoftContacts::value_type CContactBroadSoftModel::GetBroadSoftContactByName(const std::string& name)
{
    for (const auto& contact : GetContacts(m_shown))
        if (contact->name == name)
            return contact;
    return nullptr;
}

int CContactBroadSoftModel::BroadSoft2Local(const std::string& name)
{
    const auto contact = GetBroadSoftContactByName(name);
    return contact ? m_local.AddContactById(kAllContacts, LocalContactOf(*contact)) : -1;
}

int CContactBroadSoftModel::BroadSoft2Black(const std::string& name)
{
    const auto contact = GetBroadSoftContactByName(name);
    return contact ? m_local.AddBlackContact(LocalContactOf(*contact)) : -1;
}

bool CContactBroadSoftModel::CallOut(const std::string& number, const std::string& name)
{
    return talkLogic_CallOut(number, name, -1, nullptr);
}

}
