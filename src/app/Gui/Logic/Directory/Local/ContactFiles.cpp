/*
 * Loads, reloads, saves and exports the phonebook, and updates what depends on it. A reload reads
 * both files in a task action; OnTaskActionCallback then takes the lists, writes back those that
 * could not be read, and starts another reload if one was requested meanwhile. The dirty flags
 * decide which list a save writes, and a failed save starts a timer for the next attempt.
 */
#include "CallLog.h"
#include "ContactGeneralModel.h"
#include "ContactLocalSaveAction.h"
#include "ContactSearch.h"
#include "GroupKeys.h"
#include "XmlFile.h"
#include "contacts.h"
#include "etlFile.h"
#include "etlIni.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "phonekit.h"
#include "trace.h"

namespace NS_DIRECTORY {

constexpr int kSaveRetryMs = 60000;
// Bits, so that one number can name both lists: 1 | 2 is 3.
enum { CONTACTS_MARK = 1, GROUPS_MARK = 2 };

// Reading

void CContactGeneralModel::FromFile(GroupData& group) const { CommonUnits_Hide2Real(group.ring, PH_FILE_RING); }
void CContactGeneralModel::ToFile(GroupData& group) const { CommonUnits_Real2Hide(group.ring, PH_FILE_RING); }

void CContactGeneralModel::FromFile(ItemData& contact) const
{
    CommonUnits_Hide2Real(contact.ring, PH_FILE_RING);
    CommonUnits_Hide2Real(contact.photo, PH_FILE_CONTACT_IMAGE);
    // Derived from the name for searches on the keypad, so ToFile has nothing to convert back for
    // it.
    contact.nameIndex = CommonUnits_ToKeyString(contact.name);
}

void CContactGeneralModel::ToFile(ItemData& contact) const
{
    CommonUnits_Real2Hide(contact.ring, PH_FILE_RING);
    CommonUnits_Real2Hide(contact.photo, PH_FILE_CONTACT_IMAGE);
}

bool CContactGeneralModel::MyLoadGroupFromXmlFile()
{
    const PhonebookLock lock;
    // If loading fails, the flag makes the save below write the groups held in memory. After a
    // good load with nothing dirty, that save returns true without writing.
    if (!LoadGroups())                          // a new phone has no such file
        m_groupDirty = true;
    return SaveGroupToXml();
}

bool CContactGeneralModel::MyLoadContactFromXmlFile() { return LoadContacts(); }

bool CContactGeneralModel::ReloadGroupXml()
{
    const bool isLoaded = MyLoadGroupFromXmlFile();
    UpdateDependents();
    return isLoaded;
}

bool CContactGeneralModel::ReloadContactXml()
{
    const bool isLoaded = MyLoadContactFromXmlFile();
    UpdateDependents();
    return isLoaded;
}

void CContactGeneralModel::OnChanged()
{
    UpdateDependents();
    EtlMsgHandler_NotifyApp(false, DIRECTORY_MSG_LOCAL_CHANGED, 0, 0);
}

// If several contacts have the same number, the first one counts, as in lookups. The call log uses the last one that it
// gets, so it gets them in reverse order.
void CContactGeneralModel::UpdateDependents()
{
    // Keeps the present groups for the next comparison and gets those of the last one.
    const std::vector<GroupData> before = std::exchange(m_formerGroups, m_groups);
    const auto isSame = [](const GroupData& a, const GroupData& b) { return a.id == b.id; };
    // Keys refer to a group by its place, so they need moving only if the ids or their order
    // changed, not after a mere change of name. An empty former list has no places to translate.
    if (!before.empty() && !std::equal(before.begin(), before.end(), m_groups.begin(), m_groups.end(), isSame))
        MoveGroupKeys(before, m_groups);
    m_searched.reset();
    std::list<SuperSearchItemData> names;
    // If Ann comes before Bob and both have number 100, the list holds Bob, then Ann, so the call
    // log ends up with Ann.
    for (const ItemData& contact : m_contacts)
        for (const std::string& number : {contact.officeNumber, contact.mobileNumber, contact.otherNumber})
            if (!number.empty())
                names.push_front({contact.name, number});
    CallLog_ResetLogContactName();
    NS_CALLLOG::CCallLogModel::GetInstance()->UpdateDispName(names);
}

bool CContactGeneralModel::ReloadGroupAndItemByHttp()
{
    // The running reload may have read the files before the latest change, so one more follows it.
    // Further requests meanwhile merge into that one, and the assignment makes the result true.
    if (m_reload)
        return m_reloadAgain = true;
    CContactLocalSaveAction* reload = Directory_CreateLocalSaveAction();
    reload->SetGroupFilePath(m_groupFile.GetPath());
    reload->SetItemFilePath(m_contactFile.GetPath());
    // For a reload, dirty means wanted: CContactLocalSaveAction skips a list whose flag is not
    // set.
    reload->SetGroupDirty(true);
    reload->SetItemDirty(true);
    m_reload = NS_TA::StartAction(reload, this);
    if (m_reload)
        EtlMsgHandler_NotifyApp(false, DIRECTORY_MSG_RELOAD, 0, 1);
    return m_reload != nullptr;
}

void CContactGeneralModel::MyLoadGroupFromTaskAction(const CContactLocalSaveAction& action)
{
    // Groups that could not be read leave those in memory in place and mark them dirty, so the
    // save that follows restores the file. Groups that were read replace the ones in memory,
    // including unsaved changes.
    if (action.HasReadGroups())
        TakeGroups(action.GetGroupList());
    m_groupDirty = !action.HasReadGroups();
    m_groupFile.Forget();                       // it may have changed since
}

void CContactGeneralModel::MyLoadContactFromTaskAction(const CContactLocalSaveAction& action)
{
    if (action.HasReadItems())
        TakeContacts(action.GetItemList());
    m_contactDirty = !action.HasReadItems();
    m_contactFile.Forget();
}

void CContactGeneralModel::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    // Ignores an action that WriteBack has dropped, whose lists may come from damaged files.
    if (!action || action != m_reload.get())
        return;
    // Empties m_reload, without which the call at the end would only queue a reload instead of
    // starting it. The local pointer keeps the action alive while its lists are taken.
    const auto reload = std::move(m_reload);
    MyLoadGroupFromTaskAction(*reload);
    MyLoadContactFromTaskAction(*reload);
    SaveGroupToXml();
    SaveContactToXml();
    OnChanged();
    EtlMsgHandler_NotifyApp(false, DIRECTORY_MSG_RELOAD, 0, 2);
    if (std::exchange(m_reloadAgain, false))
        ReloadGroupAndItemByHttp();
}

// Writing

bool CContactGeneralModel::FinishSaving(bool isSaved, const CPhonebookFile& file, int mark)
{
    if (isSaved) {
        SetContactUpdateMark(mark);
        // The timer serves both lists, so it goes on while the other one still waits to be
        // written.
        if (!m_groupDirty && !m_contactDirty)
            m_saveTimer.Cancel();
        return true;
    }
    app_log(MODULE_CONTACTS, 3, "%s cannot be written\n", file.GetPath().c_str());
    m_saveTimer.Start(kSaveRetryMs);
    return false;
}

bool CContactGeneralModel::SaveGroupToXml()
{
    // Groups without changes count as saved, and the file is not touched.
    return !m_groupDirty || FinishSaving(CPhonebookStore::SaveGroupToXml(), m_groupFile, GROUPS_MARK);
}

bool CContactGeneralModel::SaveContactToXml()
{
    return !m_contactDirty || FinishSaving(CPhonebookStore::SaveContactToXml(), m_contactFile, CONTACTS_MARK);
}

bool CContactGeneralModel::WriteBack(int lost)
{
    // Adds to the flags, so changes that were already waiting are written too.
    m_groupDirty |= (lost & LOST_GROUPS) != 0;
    m_contactDirty |= (lost & LOST_CONTACTS) != 0;
    if (std::exchange(m_reload, nullptr))       // it may have read the damaged files
        m_reloadAgain = true;
    // If the groups fail, contacts are not tried here; the timer started by FinishSaving gives
    // both another attempt. A reload must wait until after this, or it could read the files that
    // are being replaced.
    const bool isSaved = SaveGroupToXml() && SaveContactToXml();
    if (std::exchange(m_reloadAgain, false))
        ReloadGroupAndItemByHttp();
    return isSaved;
}

bool CContactGeneralModel::OnTimeoutSaveContact(uintptr_t timerId)
{
    return m_saveTimer.Is(timerId) && SaveContactToXml();
}

bool CContactGeneralModel::OnTimeoutSaveGroup(uintptr_t timerId)
{
    return m_saveTimer.Is(timerId) && SaveGroupToXml();
}

void CContactGeneralModel::SetContactUpdateMark(int mark)
{
    constexpr char kFile[] = "/tmp/contact_update_mark.ini", kSection[] = "update", kKey[] = "type";
    // Adds the mark to those already there: 1 in the file and a new 2 give 3. A missing entry
    // counts as 0.
    etlSetRegistryInt(kFile, kSection, kKey, etlGetRegistryInt(kFile, kSection, kKey, 0) | mark);
}

bool CContactGeneralModel::ExportContactAndGroup(const std::string& path) const
{
    pugi::xml_document file = NewXmlFile();
    pugi::xml_node groups = file.append_child("root_group"), contacts = file.append_child("root_contact");
    for (const GroupData& group : m_groups) {
        pugi::xml_node node = groups.append_child("group");
        node.append_attribute("display_name") = group.name.c_str();
        node.append_attribute("ring") = group.ring.c_str();
    }
    for (const ItemData& contact : m_contacts) {
        // The pairs own their strings, since the text of the line number is a temporary. The group
        // is written by name, because an import changes ids.
        const std::pair<const char*, std::string> attributes[] = {
            {"display_name", contact.name},
            {"office_number", contact.officeNumber},
            {"mobile_number", contact.mobileNumber},
            {"other_number", contact.otherNumber},
            {"line", std::to_string(contact.line)},
            {"ring", contact.ring},
            {"group_id_name", GroupOf(contact).name},
            {"default_photo", contact.photo},
            {"is_favorate", contact.favourite ? "1" : "0"},
        };
        pugi::xml_node node = contacts.append_child("contact");
        for (const auto& [name, value] : attributes)
            node.append_attribute(name) = value.c_str();
    }
    return SaveXmlFile(file, path);
}

}
