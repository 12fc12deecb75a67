#include "ForeignContact.h"

#include "DirectoryRecords.h"

namespace NS_DIRECTORY {

static ContactGeneralItemData LocalContact(const std::string& name, const std::string& office,
                                           const std::string& mobile, const std::string& other)
{
    ContactGeneralItemData local;
    local.name = name;
    local.officeNumber = office;
    local.mobileNumber = mobile;
    local.otherNumber = other;
    local.line = -1;
    return local;
}

ContactGeneralItemData LocalContactOf(const std::string& name, std::vector<std::string> numbers)
{
    numbers.resize(3);
    return LocalContact(name, numbers[1], numbers[0], numbers[2]);
}

ContactGeneralItemData LocalContactOf(const ContactBroadSoftItemData& contact)
{
    return LocalContact(contact.name, contact.number, contact.mobile, contact.extension);
}

}
