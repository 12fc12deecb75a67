#include "ContactLocalSaveAction.h"

#include "XmlFile.h"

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
    pugi::xml_document file;
    if (!m_groupDirty)
        return false;
    if (!file.load_file(m_groupFilePath.c_str()) || !file.child("root_group"))
        return Fail(NS_TA::TA_EMPTY_FILE);
    m_groups = GroupsOf(file);
    return true;
}

bool CContactLocalSaveAction::LoadItem()
{
    pugi::xml_document file;
    if (!m_itemDirty)
        return false;
    if (!file.load_file(m_itemFilePath.c_str()) || !file.child("root_contact"))
        return Fail(NS_TA::TA_EMPTY_FILE);
    m_items = ContactsOf(file);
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
