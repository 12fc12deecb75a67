// The phonebook, as the web pages read and edit it. The phone reads and writes the same files: each operation sees them
// as they are now, and each change is on disk when it returns. On the thread that serves the requests.
#pragma once
#include <string>
#include "ContactRecords.h"
#include "PhonebookFile.h"
#include "PhonebookRecords.h"

namespace NS_DIRECTORY {

// Results of the operations that change something.
enum CONTACT_RESULT {
    CONTACT_DONE = 0,
    CONTACT_GROUP_EXISTS = -1,                  // case ignored, as in all comparisons for a free name
    CONTACT_EXISTS = -2,
    CONTACT_NO_GROUP = -4,
    CONTACT_NONE = -5,
    CONTACT_GROUP_FIXED = -6,                   // "All Contacts" and "Blacklist" can be neither removed nor renamed
    CONTACT_LIST_FULL = -7,
    CONTACT_BLACKLIST_FULL = -8,
    CONTACT_GROUPS_FULL = -9,
    CONTACT_NOT_WRITTEN = -50,
    CONTACT_NO_NAME = -100,
};

class CContactLocalManager {
public:
    static CContactLocalManager* GetInstance();         // never null

    // Append the window asked for; false for null and an unknown group. Group 0 is everybody outside the blacklist.
    bool GetContactListById(ContactGeneralItemListData* list, int groupId);
    bool GetGroupSimpleList(ContactGroupSimpleListData* list);

    bool GetGroupDataByID(ContactGroupData* group, int id);
    std::string GetContactNameByPhoneNumber(const std::string& number);     // "" when there is none

    // An empty group name is "All Contacts". Names in lists that match no contact are passed over.
    int AddContact(const std::string& groupName, const ContactGeneralItemData& contact);
    int UpdateContactData(const std::string& oldName, const ContactGeneralItemData& contact);
    int RemoveContactList(const VNList<std::string>& names);
    int RemoveAllContacts(int groupId);
    int MoveListToGroup(VNList<std::string>& names, const std::string& groupName);
    int SetDefaultPhoto(const char* photo);             // contacts with this photo have none any more

    int AddGroup(const ContactGroupData& group);
    int UpdateGroupData(const std::string& oldName, const ContactGroupData& group);
    int RemoveGroup(const std::string& name);           // its contacts go to "All Contacts"
    int RemoveAllGroup();

    void ReloadContactXml();
    void ReloadGroupXml();

private:
    CContactLocalManager() = default;

    void Refresh();
    int SaveContacts();
    int SaveGroups();

    const StoredGroup* FindGroup(int id) const;
    StoredGroup* FindGroup(const std::string& name);
    bool IsShownIn(const StoredContact& contact, int groupId) const;
    int CheckRoom(bool blacklist, int more) const;      // CONTACT_DONE when they fit
    template <class Condition> int RemoveContactsIf(Condition condition);
    template <class Condition> int RemoveGroupsIf(Condition condition);

    CPhonebookFile m_vContactFile{"/config/data/contact_list.xml", "root_contact"};
    CPhonebookFile m_vGroupFile{"/config/data/contact_group_list.xml", "root_group"};
    std::vector<StoredContact> m_vContacts;
    std::vector<StoredGroup> m_vGroups;
};

}
