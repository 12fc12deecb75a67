// Checks a phonebook file before it is imported. There are three generations of such files.
#include <cstring>
#include <set>
#include "CommonAPI.h"
#include "FindRow.h"
#include "XmlFile.h"

namespace {

enum Generation { NO_PHONEBOOK = -1, OLDEST = 0, OLDER = 1, CURRENT = 2 };

// What the phonebook will hold after the import. Names that differ only in case are one group.
class CContent {
public:
    void AddGroup(const char* name)
    {
        if (*name)
            m_groups.insert(CommonAPI_StringConvert(name, CONVERT_LOWER));
    }

    // Contacts without a name are skipped by the import.
    void AddContact(const char* name, bool blacklisted)
    {
        if (*name)
            ++(blacklisted ? m_blacklisted : m_contacts);
    }

    int Exceeds(int maxGroups, int maxContacts, int maxBlacklisted) const
    {
        if (static_cast<int>(m_groups.size()) > maxGroups)
            return 4;
        if (m_contacts > maxContacts)
            return 5;
        return m_blacklisted > maxBlacklisted ? 6 : 0;
    }

private:
    std::set<std::string> m_groups = {"all contacts", "blacklist"};
    int m_contacts = 0, m_blacklisted = 0;
};

bool Is(const char* name, const char* expected) { return strcmp(name, expected) == 0; }

// Adds contacts that name their group in an attribute. The import creates missing groups.
void AddContacts(CContent& content, const pugi::xml_node& list, const char* nameKey, const char* groupKey)
{
    for (const pugi::xml_node& contact : list.children("contact")) {
        const char* group = contact.attribute(groupKey).value();
        content.AddContact(contact.attribute(nameKey).value(), Is(group, "Blacklist"));
        content.AddGroup(group);
    }
}

void AddGroups(CContent& content, const pugi::xml_node& list, const char* nameKey)
{
    for (const pugi::xml_node& group : list.children("group"))
        content.AddGroup(group.attribute(nameKey).value());
}

CContent ReadOldest(const pugi::xml_document& file)
{
    CContent content;
    const pugi::xml_node root = file.child("contactData");
    AddGroups(content, root.child("groupinfo"), "name");
    AddContacts(content, root.child("group"), "sDisplayName", "group");
    return content;
}

CContent ReadOlder(const pugi::xml_document& file)
{
    CContent content;
    for (const pugi::xml_node& group : file.child("contactData").children("group")) {
        const char* name = group.attribute("sGroupName").value();
        const bool blacklist = Is(name, "Black List");
        if (!blacklist && !Is(name, "Anonymous"))       // names of the built-in groups in such files
            content.AddGroup(name);
        for (const pugi::xml_node& contact : group.children("contact"))
            content.AddContact(contact.attribute("sLocalRename").value(), blacklist);
    }
    return content;
}

CContent ReadCurrent(const pugi::xml_document& file)
{
    CContent content;
    const auto list = [&](const char* name) {
        return file.child(name) ? file.child(name) : file.child("vp_contact").child(name);
    };
    AddGroups(content, list("root_group"), "display_name");
    AddContacts(content, list("root_contact"), "display_name", "group_id_name");
    return content;
}

constexpr struct {
    Generation id;
    CContent (*read)(const pugi::xml_document&);
} kReaders[] = {{OLDEST, ReadOldest}, {OLDER, ReadOlder}, {CURRENT, ReadCurrent}};

Generation Load(pugi::xml_document& file, const char* path)
{
    if (!ReadXmlFile(file, path))
        return NO_PHONEBOOK;
    if (file.child("root_group") || file.child("root_contact") || file.child("vp_contact"))
        return CURRENT;
    const pugi::xml_node old = file.child("contactData");
    if (!old)
        return NO_PHONEBOOK;
    return old.child("groupinfo") ? OLDEST : OLDER;
}

}

int CommonAPI_ParseContactFileType(const char* path)
{
    pugi::xml_document file;
    return Load(file, path);
}

int CommonAPI_CanContactFileImported(const char* path, int maxGroups, int maxContacts, int maxBlacklisted)
{
    pugi::xml_document file;
    const Generation generation = Load(file, path);
    if (generation == NO_PHONEBOOK)
        return 1;
    return FindRow(kReaders, generation)->read(file).Exceeds(maxGroups, maxContacts, maxBlacklisted);
}
