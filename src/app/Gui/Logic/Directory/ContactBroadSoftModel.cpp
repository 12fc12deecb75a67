#include "absent.h"

#include <utility>
#include "ContactBroadSoftModel.h"
#include "ContactGeneralModel.h"

namespace NS_DIRECTORY {

static CContactBroadSoftModel* g_model;

CContactBroadSoftModel::CContactBroadSoftModel(CContactGeneralModel& local)
    : CPersonalDirectory(static_cast<const CXsiDirectories&>(*this)), m_vLocal(local)
{
}

CContactBroadSoftModel* CContactBroadSoftModel::GetInstance()
{
    if (!g_model)
        g_model = new CContactBroadSoftModel(*CContactGeneralModel::GetInstance());
    return g_model;
}

void CContactBroadSoftModel::ReleaseInstance() { delete std::exchange(g_model, nullptr); }

}

namespace NS_DIRECTORY {

int CContactBroadSoftModel::ReloadConfigure(bool preloadPersonal)
{
    Absent(__func__);
    return {};
}

void CContactBroadSoftModel::PreLoad(bool preloadPersonal)
{
    Absent(__func__);
}

bool CContactBroadSoftModel::MyInit()
{
    Absent(__func__);
    return {};
}

bool CContactBroadSoftModel::MyFinal()
{
    Absent(__func__);
    return {};
}

bool CContactBroadSoftModel::Update()
{
    Absent(__func__);
    return {};
}

int CContactBroadSoftModel::OnTimeoutMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

DirectoryListState CContactBroadSoftModel::GetContactListByClickAction(ContactBroadSoftListData* page,
                                                                       const std::string& clickAction,
                                                                       const ContactBroadSoftItemData& searchData,
                                                                       bool refresh, bool search)
{
    Absent(__func__);
    return {};
}

bool CContactBroadSoftModel::CancelDownload()
{
    Absent(__func__);
    return {};
}

std::shared_ptr<const ContactBroadSoftItemBase> CContactBroadSoftModel::GetBroadSoftContactByName(
    const std::string& name)
{
    Absent(__func__);
    return {};
}

bool CContactBroadSoftModel::PreSearchProcess(std::string& url, const ContactBroadSoftItemData& terms)
{
    Absent(__func__);
    return {};
}

void CContactBroadSoftModel::AddParameters(std::string& url, const ContactBroadSoftItemData& terms) const
{
    Absent(__func__);
}

bool CContactBroadSoftModel::Search(ContactBroadSoftListData* page, const std::string& listKey, const std::string& text)
{
    Absent(__func__);
    return {};
}

bool CContactBroadSoftModel::SearchLocal(ContactBroadSoftListData* page, const std::string& clickAction,
                                         const std::string& text)
{
    Absent(__func__);
    return {};
}

std::string CContactBroadSoftModel::GetContactNameByNumber(const std::string& number)
{
    Absent(__func__);
    return {};
}

int CContactBroadSoftModel::BroadSoft2Local(const std::string& name)
{
    Absent(__func__);
    return {};
}

int CContactBroadSoftModel::BroadSoft2Black(const std::string& name)
{
    Absent(__func__);
    return {};
}

bool CContactBroadSoftModel::CallOut(const std::string& number, const std::string& name)
{
    Absent(__func__);
    return {};
}

void CContactBroadSoftModel::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

}
