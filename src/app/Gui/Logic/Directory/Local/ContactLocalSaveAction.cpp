#include "ContactLocalSaveAction.h"

#include "StoredList.h"
#include "XmlFile.h"
#include "etlFile.h"

namespace NS_DIRECTORY {

bool CContactLocalSaveAction::Load()
{
    const bool groups = LoadGroup(), items = LoadItem();
    if (groups && items)
        SetTaskActionErrorType(NS_TA::TA_SUCCESS);
    return groups && items;
}

bool CContactLocalSaveAction::Save()
{
    const bool groups = SaveGroup(), items = SaveItem();
    if (groups && items)
        SetTaskActionErrorType(NS_TA::TA_SUCCESS);
    return groups && items;
}

bool CContactLocalSaveAction::LoadGroup()
{
    if (!m_groupDirty)
        return false;
    const LoadedList list = LoadList(ListAt(kGroupList, m_groupFilePath));
    if (!list.isWhole || !pathFileExist(m_groupFilePath.c_str()))
        return Fail(NS_TA::TA_EMPTY_FILE);
    m_groups = GroupsOf(list.document);
    return true;
}

bool CContactLocalSaveAction::LoadItem()
{
    if (!m_itemDirty)
        return false;
    const LoadedList list = LoadList(ListAt(kContactList, m_itemFilePath));
    if (!list.isWhole || !pathFileExist(m_itemFilePath.c_str()))
        return Fail(NS_TA::TA_EMPTY_FILE);
    m_items = ContactsOf(list.document);
    return true;
}

bool CContactLocalSaveAction::SaveGroup()
{
    return m_groupDirty && (SaveXmlFile(FileOf(m_groups), m_groupFilePath) || Fail(NS_TA::TA_OPEN_FILE));
}

bool CContactLocalSaveAction::SaveItem()
{
    return m_itemDirty && (SaveXmlFile(FileOf(m_items), m_itemFilePath) || Fail(NS_TA::TA_OPEN_FILE));
}

}
