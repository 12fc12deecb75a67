#include "absent.h"

#include "XsiLists.h"

namespace NS_DIRECTORY {

CXsiLists::ListItemData* CXsiLists::MyFindItemData(const std::string& url)
{
    Absent(__func__);
    return {};
}

FileDownloadStatus CXsiLists::MyMakeReadyForDownload(const std::string& url)
{
    Absent(__func__);
    return {};
}

FileDownloadStatus CXsiLists::MyExecDownload(const std::string& url, bool notifyUI)
{
    Absent(__func__);
    return {};
}

bool CXsiLists::MyRemoveListByUrl(const std::string& url)
{
    Absent(__func__);
    return {};
}

bool CXsiLists::MyClearMap(bool keepConfigured)
{
    Absent(__func__);
    return {};
}

void CXsiLists::ReCreatAllContactList(const std::list<std::string>& urls)
{
    Absent(__func__);
}

bool CXsiLists::IsOnlySearchEnterprise(const std::string& url)
{
    Absent(__func__);
    return {};
}

bool CXsiLists::MyCopyList(ContactBroadSoftListData* page, const ListItemData* list)
{
    Absent(__func__);
    return {};
}

bool CXsiLists::MyCopyList(ContactBroadSoftListData* page, const std::list<std::string>& urls)
{
    Absent(__func__);
    return {};
}

void CXsiLists::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

}
