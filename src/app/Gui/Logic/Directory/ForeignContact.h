// Converts contacts of other directories for the phonebook. They can be called on any line.
#pragma once
#include <string>
#include <vector>
#include "ContactRecords.h"

struct ContactBroadSoftItemData;

namespace NS_DIRECTORY {

// For remote phonebooks and LDAP directories, whose numbers have no type: they become mobile, office and other.
ContactGeneralItemData LocalContactOf(const std::string& name, std::vector<std::string> numbers);
ContactGeneralItemData LocalContactOf(const ContactBroadSoftItemData& contact);       // its last name goes first

}
