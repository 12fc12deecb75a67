#include "absent.h"

#include "ContactGeneralModel.h"
#include "Local/ContactLocalSaveAction.h"
#include "Local/ContactSearch.h"
#include "Menu.h"

namespace NS_DIRECTORY {

CContactGeneralModel::CContactGeneralModel()
{
    Absent(__func__);
}

CContactGeneralModel::~CContactGeneralModel()
{
    Absent(__func__);
}

void CContactGeneralModel::SetPhonebook(const CPhonebook& phonebook)
{
    Absent(__func__);
}

int CContactGeneralModel::AddGroup(const ContactGroupData& group)
{
    Absent(__func__);
    return {};
}

int CContactGeneralModel::UpdateGroupData(const std::string& oldName, const ContactGroupData& group)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::RemoveGroup(const std::string& name)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::RemoveAllGroup()
{
    Absent(__func__);
    return {};
}

int CContactGeneralModel::AddContact(const ContactGeneralItemData& contact)
{
    Absent(__func__);
    return {};
}

int CContactGeneralModel::AddContactById(int groupId, const ContactGeneralItemData& contact)
{
    Absent(__func__);
    return {};
}

int CContactGeneralModel::AddBlackContact(const ContactGeneralItemData& contact)
{
    Absent(__func__);
    return {};
}

int CContactGeneralModel::UpdateContactData(const std::string& oldName, const ContactGeneralItemData& contact)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::RemoveContact(const std::string& name)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::RemoveContactList(const std::list<std::string>& names)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::RemoveAllContactsByClickAction(const std::string& clickAction)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::CallOut(const std::string& number, const std::string& name, int accountId)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::SetContactGroupId(const std::string& name, int groupId)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::Local2Black(const std::string& name)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::Black2Local(const std::string& name)
{
    Absent(__func__);
    return {};
}

int CContactGeneralModel::IsListCanMove(const std::list<std::string>& names, const std::string& groupName) const
{
    Absent(__func__);
    return {};
}

int CContactGeneralModel::MoveListToGroup(const std::list<std::string>& names, const std::string& groupName)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::ToFavorateList(const std::list<std::string>& names)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::RemoveFavorateList(const std::list<std::string>& names)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::RemoveAllFavorates()
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::Search(ContactGeneralSearchItemListData* list, const std::string& clickAction,
                                  const std::string& key)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::SearchWithMutlNumber(ContactGeneralSearchItemListData* list, const std::string& clickAction,
                                                const std::string& key)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::SearchAsync(const std::string& clickAction, const std::string& key, int beginIndex,
                                       int count, NS_TA::CTaskActionCallbackBase* callback)
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::SearchWithMutlNumberAsync(ContactGeneralSearchItemListData* list,
                                                     const std::string& groupName, const std::string& key,
                                                     NS_TA::CTaskActionCallbackBase* callback)
{
    Absent(__func__);
    return {};
}

}
