#include "absent.h"

#include "MulticastPage.h"

bool CMulticastPage::BeMulticastIP(const std::string& text)
{
    Absent(__func__);
    return {};
}

void CMulticastPage::InitListenInfo()
{
    Absent(__func__);
}

void CMulticastPage::ChangeListen(int slot)
{
    Absent(__func__);
}

void CMulticastPage::OnNetworkChange(bool ready)
{
    Absent(__func__);
}

int CMulticastPage::GetPriorityByIP(const char* ip, int port) const
{
    Absent(__func__);
    return {};
}

const RECPage_Info* CMulticastPage::GetPageById(int id) const
{
    Absent(__func__);
    return {};
}

RECPage_Info* CMulticastPage::ExistInList(const std::string& address)
{
    Absent(__func__);
    return {};
}

PAGING_PARAM_T CMulticastPage::GetPageInfo(const RECPage_Info& info)
{
    Absent(__func__);
    return {};
}
