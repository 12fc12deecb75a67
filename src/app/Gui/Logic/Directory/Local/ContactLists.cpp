#include "absent.h"

#include "ContactGeneralModel.h"
#include "ContactLocalSaveAction.h"
#include "ContactSearch.h"
#include "Menu.h"

namespace NS_DIRECTORY {

bool CContactGeneralModel::GetGroupDataById(ContactGroupData* group, int id) const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::GetGroupList(ContactGroupListData* list, bool withBlacklist) const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::GetGroupSimpleList(ContactGroupSimpleListData* list) const
{
    Absent(__func__);
    return {};
}

std::list<MenuItemData> CContactGeneralModel::MyGenLocalMenuList() const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::GetContactData(ContactGeneralItemData* contact, const std::string& name) const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::GetContactList(ContactGeneralItemListData* list, const std::string& groupName) const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::GetContactListById(ContactGeneralItemListData* list, int groupId) const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::GetContactListByClickAction(ContactGeneralItemListData* list,
                                                       const std::string& clickAction) const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::GetFavorateList(ContactGeneralItemListData* list) const
{
    Absent(__func__);
    return {};
}

std::string CContactGeneralModel::GetContactNameByPhoneNumber(const char* number) const
{
    Absent(__func__);
    return {};
}

std::string CContactGeneralModel::GetContactImageByNumber(const char* number, const char*) const
{
    Absent(__func__);
    return {};
}

std::string CContactGeneralModel::GetContactRingByNumber(const char* number, const char*) const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::GetContactDataByNumber(ContactGeneralItemData* contact, const char* number) const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::MyCGID2ID(ItemData* out, int groupId, const ContactGeneralItemData& in, bool favourite) const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::MyID2CGID(ContactGeneralItemData* out, const ItemData& in) const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::MyCGD2GD(GroupData* out, int id, const ContactGroupData& in) const
{
    Absent(__func__);
    return {};
}

bool CContactGeneralModel::MyGD2CGD(ContactGroupData* out, const GroupData& in) const
{
    Absent(__func__);
    return {};
}

}
