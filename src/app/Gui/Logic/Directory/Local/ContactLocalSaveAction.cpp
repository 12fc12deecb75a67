/*
 * Reads or writes the group and contact files as a task, for the lists whose dirty flag is set.
 * Success is reported only if both parts worked, but each list that was read can be used on its
 * own.
 */
#include "ContactLocalSaveAction.h"

#include "StoredList.h"
#include "XmlFile.h"

namespace NS_DIRECTORY {

bool CContactLocalSaveAction::Load()
{
    // Both are read before the results are combined, so a damaged group file does not keep the
    // contacts from being read.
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
    // Tells the receiver whether m_groups may replace its own groups; a list that is not whole is
    // not taken.
    m_hasGroups = list.isWhole;
    if (!m_hasGroups)
        return Fail(NS_TA::TA_EMPTY_FILE);
    m_groups = GroupsOf(list.document);
    return true;
}

bool CContactLocalSaveAction::LoadItem()
{
    if (!m_itemDirty)
        return false;
    const LoadedList list = LoadList(ListAt(kContactList, m_itemFilePath));
    m_hasItems = list.isWhole;
    if (!m_hasItems)
        return Fail(NS_TA::TA_EMPTY_FILE);
    m_items = ContactsOf(list.document);
    return true;
}

bool CContactLocalSaveAction::SaveGroup()
{
    // An unwanted list gives false without setting an error.
    return m_groupDirty && (SaveXmlFile(FileOf(m_groups), m_groupFilePath) || Fail(NS_TA::TA_OPEN_FILE));
}

bool CContactLocalSaveAction::SaveItem()
{
    return m_itemDirty && (SaveXmlFile(FileOf(m_items), m_itemFilePath) || Fail(NS_TA::TA_OPEN_FILE));
}

}
