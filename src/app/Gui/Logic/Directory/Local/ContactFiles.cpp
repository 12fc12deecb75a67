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

namespace {

constexpr int kSaveAgainMs = 60000;
enum { CONTACTS_MARK = 1, GROUPS_MARK = 2 };

// The files name rings and pictures by aliases.
using Convert = std::string (*)(std::string& path, PHFileType type);
void ConvertPaths(StoredContact& contact, Convert convert)
{
    convert(contact.ring, PH_FILE_RING);
    convert(contact.photo, PH_FILE_CONTACT_IMAGE);
}
void ConvertPaths(StoredGroup& group, Convert convert) { convert(group.ring, PH_FILE_RING); }

template <class Record>
std::vector<Record> Converted(std::vector<Record> records, Convert convert)
{
    for (Record& record : records)
        ConvertPaths(record, convert);
    return records;
}

}

// Reading

bool CContactGeneralModel::Take(std::vector<GroupData> groups, std::vector<ItemData> contacts)
{
    const bool areGroupsMended = SetRecords(std::move(groups), std::move(contacts));
    for (ItemData& contact : m_contacts) {
        contact.nameIndex = CommonUnits_ToKeyString(contact.name);
        if (!MyFindGroupById(contact.groupId))
            contact.groupId = kAllContacts;
    }
    return areGroupsMended;
}

bool CContactGeneralModel::CreateContactGroupList()
{
    m_groupDirty = true;
    return SaveGroupToXml();
}

bool CContactGeneralModel::MyLoadGroupFromXmlFile()
{
    const PhonebookLock lock;
    if (!pathFileExist(m_groupFile.GetPath().c_str()))
        return CreateContactGroupList();
    m_groupDirty = Take(Converted(GroupsOf(m_groupFile.Load()), CommonUnits_Hide2Real), std::move(m_contacts));
    return SaveGroupToXml();
}

bool CContactGeneralModel::MyLoadContactFromXmlFile()
{
    if (!pathFileExist(m_contactFile.GetPath().c_str()))
        return false;
    m_contactDirty = false;
    Take(std::move(m_groups), Converted(ContactsOf(m_contactFile.Load()), CommonUnits_Hide2Real));
    return true;
}

bool CContactGeneralModel::ReloadGroupXml()
{
    const bool isLoaded = MyLoadGroupFromXmlFile();
    OnChanged();
    return isLoaded;
}

bool CContactGeneralModel::ReloadContactXml()
{
    const bool isLoaded = MyLoadContactFromXmlFile();
    OnChanged();
    return isLoaded;
}

// Of several contacts with a number the first counts, as in lookups: it comes last.
void CContactGeneralModel::OnChanged()
{
    const std::vector<GroupData> before = std::exchange(m_formerGroups, m_groups);
    const auto isSame = [](const GroupData& a, const GroupData& b) { return a.id == b.id; };
    if (!before.empty() && !std::equal(before.begin(), before.end(), m_groups.begin(), m_groups.end(), isSame))
        MoveGroupKeys(before, m_groups);
    m_searched.reset();
    std::list<SuperSearchItemData> names;
    for (const ItemData& contact : m_contacts)
        for (const std::string& number : {contact.officeNumber, contact.mobileNumber, contact.otherNumber})
            if (!number.empty())
                names.push_front({contact.name, number});
    CallLog_ResetLogContactName();
    NS_CALLLOG::CCallLogModel::GetInstance()->UpdateDispName(names);
}

bool CContactGeneralModel::ReloadGroupAndItemByHttp()
{
    if (m_reload)
        return m_reloadAgain = true;
    CContactLocalSaveAction* reload = Directory_CreateLocalSaveAction();
    reload->SetGroupFilePath(m_groupFile.GetPath());
    reload->SetItemFilePath(m_contactFile.GetPath());
    reload->SetGroupDirty(true);
    reload->SetItemDirty(true);
    m_reload = NS_TA::StartAction(reload, this);
    if (m_reload)
        EtlMsgHandler_NotifyApp(false, DIRECTORY_MSG_RELOAD, 0, 1);
    return m_reload != nullptr;
}

void CContactGeneralModel::MyLoadGroupFromTaskAction(const CContactLocalSaveAction& action)
{
    Take(Converted(action.GetGroupList(), CommonUnits_Hide2Real), std::move(m_contacts));
    m_groupDirty = false;
    m_groupFile.Forget();                       // it may have changed since
}

void CContactGeneralModel::MyLoadContactFromTaskAction(const CContactLocalSaveAction& action)
{
    Take(std::move(m_groups), Converted(action.GetItemList(), CommonUnits_Hide2Real));
    m_contactDirty = false;
    m_contactFile.Forget();
}

void CContactGeneralModel::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    if (!action || action != m_reload.get())
        return;
    const auto reload = std::move(m_reload);
    if (reload->IsOperationSucceed()) {
        MyLoadGroupFromTaskAction(*reload);
        MyLoadContactFromTaskAction(*reload);
        OnChanged();
        EtlMsgHandler_NotifyApp(false, DIRECTORY_MSG_LOCAL_CHANGED, 0, 0);
    } else {                                    // what is here is more than what is left there
        m_groupDirty = m_contactDirty = true;
        SaveGroupToXml();
        SaveContactToXml();
    }
    EtlMsgHandler_NotifyApp(false, DIRECTORY_MSG_RELOAD, 0, 2);
    if (std::exchange(m_reloadAgain, false))
        ReloadGroupAndItemByHttp();
}

// Writing

template <class Records>
bool CContactGeneralModel::Save(CPhonebookFile& file, const Records& records, bool& dirty, int mark)
{
    if (!dirty)
        return true;
    const PhonebookLock lock;
    if (!file.Save(FileOf(Converted(records, CommonUnits_Real2Hide)))) {
        app_log(MODULE_CONTACTS, 3, "%s cannot be written\n", file.GetPath().c_str());
        m_saveTimer.Start(kSaveAgainMs);
        return false;
    }
    dirty = false;
    SetContactUpdateMark(mark);
    if (!m_groupDirty && !m_contactDirty)
        m_saveTimer.Cancel();
    return true;
}

bool CContactGeneralModel::SaveGroupToXml() { return Save(m_groupFile, m_groups, m_groupDirty, GROUPS_MARK); }
bool CContactGeneralModel::SaveContactToXml()
{
    return Save(m_contactFile, m_contacts, m_contactDirty, CONTACTS_MARK);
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
        const std::pair<const char*, std::string> attributes[] = {
            {"display_name", contact.name},
            {"office_number", contact.officeNumber},
            {"mobile_number", contact.mobileNumber},
            {"other_number", contact.otherNumber},
            {"line", std::to_string(contact.line)},
            {"ring", contact.ring},
            {"group_id_name", MyGId2Name(contact.groupId)},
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
