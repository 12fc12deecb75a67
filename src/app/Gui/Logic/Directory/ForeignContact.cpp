/*
 * Builds phonebook records from contacts of other directories. Each LocalContactOf overload
 * arranges the name and numbers for its source, and LocalContact fills the record.
 */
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
    // Pads with empty strings or cuts to three, so the indexes below exist. A single number
    // becomes the mobile number.
    numbers.resize(3);
    return LocalContact(name, numbers[1], numbers[0], numbers[2]);
}

ContactGeneralItemData LocalContactOf(const ContactBroadSoftItemData& contact)
{
    const size_t comma = contact.name.find(',');
    const bool isFirstName = contact.type == BROADSOFT_GROUP || contact.type == BROADSOFT_ENTERPRISE;
    // Splits at the first comma: "Ann,Lee" becomes "Lee,Ann". Names without a comma and contacts
    // of other types stay as they are.
    const std::string name = comma == std::string::npos || !isFirstName
                                 ? contact.name
                                 : contact.name.substr(comma + 1) + "," + contact.name.substr(0, comma);
    return LocalContact(name, contact.number, contact.mobile, contact.extension);
}

}
