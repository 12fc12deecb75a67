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
    if (!m_bGroupDirty)
        return false;
    if (!file.load_file(m_sGroupFilePath.c_str()) || !file.child("root_group"))
        return Fail(NS_TA::TA_EMPTY_FILE);
    m_vGroups = GroupsOf(file);
    return true;
}

bool CContactLocalSaveAction::LoadItem()
{
    pugi::xml_document file;
    if (!m_bItemDirty)
        return false;
    if (!file.load_file(m_sItemFilePath.c_str()) || !file.child("root_contact"))
        return Fail(NS_TA::TA_EMPTY_FILE);
    m_vItems = ContactsOf(file);
    return true;
}

bool CContactLocalSaveAction::SaveGroup()
{
    return m_bGroupDirty && (SaveXmlFile(FileOf(m_vGroups), m_sGroupFilePath) || Fail(NS_TA::TA_OPEN_FILE));
}

bool CContactLocalSaveAction::SaveItem()
{
    return m_bItemDirty && (SaveXmlFile(FileOf(m_vItems), m_sItemFilePath) || Fail(NS_TA::TA_OPEN_FILE));
}

}
