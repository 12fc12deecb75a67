/*
 * Converts the phonebook's contacts and groups between XML and records. One table for each kind of
 * record ties attribute names to members; RecordsOf reads by it and FileOf writes by it, so a new
 * row serves both directions. Loaded lists are sorted before they are returned, and groups are
 * first completed, so that callers can count on the built-in ones.
 */
#include "PhonebookRecords.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <set>
#include <strings.h>
#include <variant>
#include "XmlFile.h"

namespace {

template <class Record>
struct Attribute {
    const char* name;
    // The type of the member selects the FromText or ToText that std::visit calls; another type
    // needs an entry here and both functions.
    std::variant<std::string Record::*, int Record::*, bool Record::*> member;
};

// The names must match existing files to the letter, "is_favorate" included: a renamed attribute
// would be taken for absent. The group's name has no row, because the file holds only its id.
const Attribute<StoredContact> kContactAttributes[] = {
    {"display_name",   &StoredContact::name},
    {"office_number",  &StoredContact::officeNumber},
    {"mobile_number",  &StoredContact::mobileNumber},
    {"other_number",   &StoredContact::otherNumber},
    {"line",           &StoredContact::line},
    {"ring",           &StoredContact::ring},
    {"group_id_name",  &StoredContact::groupId},
    {"default_photo",  &StoredContact::photo},
    {"selected_photo", &StoredContact::selectedPhoto},
    {"is_favorate",    &StoredContact::favourite},
    {"name_index",     &StoredContact::nameIndex},
};

const Attribute<StoredGroup> kGroupAttributes[] = {
    {"id_name",      &StoredGroup::id},
    {"display_name", &StoredGroup::name},
    {"ring",         &StoredGroup::ring},
    {"read_only",    &StoredGroup::readOnly},
};

void FromText(const char* text, std::string& value) { value = text; }
// Text that does not start with a number gives 0.
void FromText(const char* text, int& value) { value = atoi(text); }
void FromText(const char* text, bool& value) { value = strcmp(text, "1") == 0; }

std::string ToText(const std::string& value) { return value; }
std::string ToText(int value) { return std::to_string(value); }
std::string ToText(bool value) { return value ? "1" : "0"; }

template <class Record, size_t Count>
std::vector<Record> RecordsOf(const pugi::xml_node& list, const char* element,
                              const Attribute<Record> (&attributes)[Count])
{
    std::vector<Record> records;
    for (const pugi::xml_node& node : list.children(element)) {
        Record record;
        // An attribute that is absent leaves the member at its default.
        for (const auto& [name, member] : attributes)
            if (const pugi::xml_attribute attribute = node.attribute(name))
                std::visit([&](auto field) { FromText(attribute.value(), record.*field); }, member);
        // A record without a name is dropped here, and so is gone from the file after the next
        // save.
        if (!record.name.empty())
            records.push_back(record);
    }
    return records;
}

template <class Record, size_t Count>
pugi::xml_document FileOf(const std::vector<Record>& records, const char* root, const char* element,
                          const Attribute<Record> (&attributes)[Count])
{
    pugi::xml_document file = NewXmlFile();
    pugi::xml_node list = file.append_child(root);
    for (const Record& record : records) {
        pugi::xml_node node = list.append_child(element);
        // Every attribute is written, even an empty one.
        for (const auto& [name, member] : attributes)
            node.append_attribute(name) =
                std::visit([&](auto field) { return ToText(record.*field); }, member).c_str();
    }
    return file;
}

// "All Contacts" comes first, which FindGroup relies on for an empty name, and the blacklist last.
int Rank(const StoredGroup& group) { return group.id == kAllContacts ? 0 : group.id == kBlacklist ? 2 : 1; }

// One group for each id, the two built-in ones under their own names.
void Complete(std::vector<StoredGroup>& groups)
{
    std::set<int> ids;
    // Inserting an id fails if it was seen before, so of several groups with one id the first in
    // the file stays. Negative ids are dropped.
    groups.erase(std::remove_if(groups.begin(), groups.end(),
                                [&](const StoredGroup& group) { return group.id < 0 || !ids.insert(group.id).second; }),
                 groups.end());
    const StoredGroup kFixed[] = {{kAllContacts, "All Contacts", "", true}, {kBlacklist, "Blacklist", "", true}};
    for (const StoredGroup& fixed : kFixed) {
        const auto found = std::find_if(groups.begin(), groups.end(), [&](const auto& g) { return g.id == fixed.id; });
        if (found == groups.end())
            groups.push_back(fixed);
        else
            found->name = fixed.name;
    }
}

}

void Arrange(std::vector<StoredContact>& contacts)
{
    // Stable, so that names differing only in case keep their order from one save to the next.
    std::stable_sort(contacts.begin(), contacts.end(), [](const StoredContact& a, const StoredContact& b) {
        return strcasecmp(a.name.c_str(), b.name.c_str()) < 0;
    });
}

void Arrange(std::vector<StoredGroup>& groups)
{
    std::stable_sort(groups.begin(), groups.end(), [](const StoredGroup& a, const StoredGroup& b) {
        // The rank decides before the name: a group "Zoo" still comes before "Blacklist".
        return Rank(a) != Rank(b) ? Rank(a) < Rank(b) : strcasecmp(a.name.c_str(), b.name.c_str()) < 0;
    });
}

std::vector<StoredContact> ContactsOf(const pugi::xml_document& file)
{
    auto contacts = RecordsOf(file.child("root_contact"), "contact", kContactAttributes);
    Arrange(contacts);
    return contacts;
}

std::vector<StoredGroup> GroupsOf(const pugi::xml_document& file)
{
    // These three are used only if the file has no "root_group". If that element is there but
    // empty, they have been removed and must not come back.
    std::vector<StoredGroup> groups = {{2, "Company", "", false}, {3, "Family", "", false}, {4, "Friend", "", false}};
    if (const pugi::xml_node list = file.child("root_group"))
        groups = RecordsOf(list, "group", kGroupAttributes);
    Complete(groups);
    Arrange(groups);
    return groups;
}

pugi::xml_document FileOf(const std::vector<StoredContact>& contacts)
{
    return FileOf(contacts, "root_contact", "contact", kContactAttributes);
}

pugi::xml_document FileOf(const std::vector<StoredGroup>& groups)
{
    // Root and element must be those that GroupsOf looks for; under another root, the next load
    // would bring back the three default groups instead of the saved ones.
    return FileOf(groups, "root_group", "group", kGroupAttributes);
}
