#include "absent.h"

#include <utility>
#include "ContactGeneralModel.h"
#include "ContactRemoteModel.h"

namespace NS_DIRECTORY {

static CContactRemoteModel* g_model;

CContactRemoteModel* CContactRemoteModel::GetInstance()
{
    if (!g_model)
        g_model = new CContactRemoteModel(*CContactGeneralModel::GetInstance());
    return g_model;
}

void CContactRemoteModel::ReleaseInstance() { delete std::exchange(g_model, nullptr); }

}

namespace NS_DIRECTORY {

CContactRemoteModel::CContactRemoteModel(CContactGeneralModel& local)
    : CRemotePages(Nothing<const CRemoteConfig>()), m_vLocal(local)
{
    Absent(__func__);
}

bool CContactRemoteModel::ReloadConfigure()
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::CancelDownload(const std::string& url)
{
    Absent(__func__);
    return {};
}

void CContactRemoteModel::ProcessAutoUpdate()
{
    Absent(__func__);
}

int CContactRemoteModel::OnTimeout(msgObject& msg)
{
    Absent(__func__);
    return {};
}

DirectoryListState CContactRemoteModel::GetContactListByClickAction(ContactRemoteListData* list,
                                                                    const std::string& clickAction, const std::string&,
                                                                    bool)
{
    Absent(__func__);
    return {};
}

DirectoryListState CContactRemoteModel::GetSearchListByClickAction(ContactRemoteListData* list,
                                                                   const std::string& clickAction,
                                                                   const std::string& key, bool download)
{
    Absent(__func__);
    return {};
}

DirectoryListState CContactRemoteModel::GetContactListBySoftkey(ContactRemoteListData* list, int keyCode)
{
    Absent(__func__);
    return {};
}

DirectoryListState CContactRemoteModel::GetContactList(ContactRemoteListData* list, const std::string& url)
{
    Absent(__func__);
    return {};
}

std::string CContactRemoteModel::GetTitle() const
{
    Absent(__func__);
    return {};
}

ContactRemoteType CContactRemoteModel::EnterContactByIndex(int index, int* listStatus, const std::string& url)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::LeaveBack(int all)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::LeaveOut()
{
    Absent(__func__);
    return {};
}

std::shared_ptr<const ContactRemoteItemBase> CContactRemoteModel::MyFindContactByIndex(int index,
                                                                                       const std::string& url) const
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::GetUnitContactByIndex(ContactRemoteUnit* unit, int index, const std::string& url) const
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::GetUnitContactByIndex(ContactRemoteItemData* contact, int index) const
{
    Absent(__func__);
    return {};
}

CContactRemoteModel::FileDownloadStatus CContactRemoteModel::MyExecLoadPaging(const std::string& url)
{
    Absent(__func__);
    return {};
}

int CContactRemoteModel::ReqPagingList(bool next)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::GetPageListData(ContactRemoteListData* list) const
{
    Absent(__func__);
    return {};
}

int CContactRemoteModel::Remote2Local(int index)
{
    Absent(__func__);
    return {};
}

int CContactRemoteModel::Remote2Black(int index)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::CallOut(const std::string& number, const std::string& name, int accountId)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::Search(RemoteSearchListData* list, int index, bool all)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::SearchAsync(const std::string& key, int from, int count,
                                      NS_TA::CTaskActionCallbackBase* callback, const std::string& clickAction,
                                      bool all)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::SearchWithOneNumber(RemoteSearchListData* list)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::SearchWithMultNumber(RemoteSearchListData* list)
{
    Absent(__func__);
    return {};
}

std::string CContactRemoteModel::GetContactNameByNumber(const std::string& number)
{
    Absent(__func__);
    return {};
}

bool CContactRemoteModel::IsSearchOn() const
{
    Absent(__func__);
    return {};
}

void CContactRemoteModel::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

void CContactRemoteModel::OnPage(const std::string& url, FileDownloadStatus status)
{
    Absent(__func__);
}

}
