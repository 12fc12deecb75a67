// Contacts of other directories as the phonebook takes them. Any line calls them.
#pragma once
#include <string>
#include <vector>
#include "ContactRecords.h"

struct ContactBroadSoftItemData;

namespace NS_DIRECTORY {

// Of a remote phonebook or an LDAP directory, where nobody says what the numbers are: mobile, office, other.
ContactGeneralItemData LocalContactOf(const std::string& name, std::vector<std::string> numbers);
ContactGeneralItemData LocalContactOf(const ContactBroadSoftItemData& contact);       // its last name goes first

}
