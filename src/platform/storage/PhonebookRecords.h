// What the phonebook's two files hold. Each record is an element whose data are all in attributes.
#pragma once
#include <string>
#include <vector>
#include <pugixml.hpp>
#include "ContactRecords.h"

constexpr int kAllContacts = 0, kBlacklist = 1;

// Ring and photo are path aliases: "Config:" and a file name. The group is known by its id, not by groupName.
struct StoredContact : ContactGeneralItemData {
    int groupId = -1;
    bool favourite = false;
    std::string nameIndex;                      // the keys that type the name, from the phone
};

struct StoredGroup {
    int id = -1;
    std::string name, ring;
    bool readOnly = false;
};

// In the order of the phone's lists: by name, "All Contacts" first and "Blacklist" last.
void Arrange(std::vector<StoredContact>& contacts);
void Arrange(std::vector<StoredGroup>& groups);

// A file without the right root has no contacts, but the groups that a new phone has.
std::vector<StoredContact> ContactsOf(const pugi::xml_document& file);
std::vector<StoredGroup> GroupsOf(const pugi::xml_document& file);
pugi::xml_document FileOf(const std::vector<StoredContact>& contacts);
pugi::xml_document FileOf(const std::vector<StoredGroup>& groups);
