#include "absent.h"

#include "ContactGeneralModel.h"
#include "ContactLocalSaveAction.h"
#include "ContactSearch.h"
#include "Menu.h"

namespace NS_DIRECTORY {

bool CContactGeneralModel::SaveContactToXml()
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::SaveGroupToXml()
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::OnTimeoutSaveContact(unsigned timerId)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::OnTimeoutSaveGroup(unsigned timerId)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::ReloadContactXml()
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::ReloadGroupXml()
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::ReloadGroupAndItemByHttp()
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::CreateContactGroupList(const std::string& path)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::ExportContactAndGroup(const std::string& path) const
{
    Absent(__func__);
    return {};
}

void CContactGeneralModel::SetContactUpdateMark(int mark)
{
    Absent(__func__);
}

void CContactGeneralModel::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    Absent(__func__);
}

}
