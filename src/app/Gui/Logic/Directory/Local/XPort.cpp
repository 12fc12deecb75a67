#include "XPort.h"

#include <algorithm>
#include "CommonAPI.h"
#include "ContactGeneralModel.h"
#include "XmlFile.h"
#include "phonekit.h"
#include "trace.h"

namespace NS_DIRECTORY {

namespace {

enum { XPORT_DONE = 0, XPORT_FAILED = 1 };

std::string PathOf(const char* path) { return path && *path ? path : "/config/data/contact_xported.xml"; }

std::string Ring(std::string path) { return CommonUnits_Hide2Real(path, PH_FILE_RING); }
std::string Image(std::string path) { return CommonUnits_Hide2Real(path, PH_FILE_CONTACT_IMAGE); }

// False if an entry was refused: it is skipped, and the reason is kept for the user.
bool Add(int result)
{
    if (result < 0)
        CommonUnits_SetErrorId(result);
    return result >= 0;
}

// Returns "All Contacts" if there is no such group and it cannot be added.
int FindOrAddGroup(CPhonebookDraft& phonebook, const std::string& name, const std::string& ring = "")
{
    const int id = phonebook.MyGName2Id(name);
    if (id >= 0 || name.empty() || !Add(phonebook.MyAddGroup({name, Ring(ring)})))
        return std::max(id, kAllContacts);
    return phonebook.MyGName2Id(name);
}

void AddContact(CPhonebookDraft& phonebook, StoredContact contact, int groupId)
{
    if (contact.name.empty())
        return;
    contact.groupId = groupId;
    contact.nameIndex = CommonUnits_ToKeyString(contact.name);
    Add(phonebook.MyInsertContactNoCheckGroup(contact));
}

// Reads name and numbers from these attributes. All else differs more between the formats.
StoredContact ContactOf(pugi::xml_node node, const char* name, const char* office, const char* mobile,
                        const char* other)
{
    StoredContact contact;
    contact.name = node.attribute(name).value();
    contact.officeNumber = node.attribute(office).value();
    contact.mobileNumber = node.attribute(mobile).value();
    contact.otherNumber = node.attribute(other).value();
    return contact;
}

// The format that the phone writes.
class CXPortV50 final : public CXPortBase {
public:
    bool Import(CPhonebookDraft& phonebook, const pugi::xml_document& file) const override
    {
        for (const pugi::xml_node& group : ListOf(file, "root_group").children("group"))
            MyImportGroup(phonebook, group);
        for (const pugi::xml_node& contact : ListOf(file, "root_contact").children("contact"))
            MyImportContact(phonebook, contact);
        return true;
    }

private:
    static pugi::xml_node ListOf(const pugi::xml_document& file, const char* name)
    {
        return file.child(name) ? file.child(name) : file.child("vp_contact").child(name);
    }

    static void MyImportGroup(CPhonebookDraft& phonebook, pugi::xml_node node)
    {
        FindOrAddGroup(phonebook, node.attribute("display_name").value(), node.attribute("ring").value());
    }

    static void MyImportContact(CPhonebookDraft& phonebook, pugi::xml_node node)
    {
        const pugi::xml_attribute line = node.attribute("line");
        StoredContact contact = ContactOf(node, "display_name", "office_number", "mobile_number", "other_number");
        contact.ring = Ring(node.attribute("ring").value());
        contact.line = *line.value() ? line.as_int() : -1;
        contact.photo = Image(node.attribute("default_photo").value());
        if (contact.photo.empty())
            contact.photo = CommonUnits_GetImagePathByIndex(node.attribute("selected_photo").as_int());
        AddContact(phonebook, contact, FindOrAddGroup(phonebook, node.attribute("group_id_name").value()));
    }
};

// Groups with their contacts in them.
class CXPortV40 final : public CXPortBase {
public:
    bool Import(CPhonebookDraft& phonebook, const pugi::xml_document& file) const override
    {
        const pugi::xml_node root = file.child("contactData");
        for (const pugi::xml_node& group : root.children("group")) {
            const std::string name = group.attribute("sGroupName").value();
            const std::string ring = group.attribute("sGroupRing").value();
            const int id = name == "Anonymous"    ? kAllContacts
                           : name == "Black List" ? kBlacklist
                                                  : FindOrAddGroup(phonebook, name, ring);
            for (const pugi::xml_node& contact : group.children("contact"))
                MyImportContacct(phonebook, contact, id);
        }
        return !root.empty();
    }

private:
    static void MyImportContacct(CPhonebookDraft& phonebook, pugi::xml_node node, int groupId)
    {
        StoredContact contact = ContactOf(node, "sLocalRename", "sOfficeNumber", "sMobilNumber", "sOtherNumber");
        contact.ring = Ring(node.attribute("sRingFile").value());
        contact.photo = Image(node.attribute("sImagePath").value());
        AddContact(phonebook, contact, groupId);
    }
};

// The oldest: one list of groups, and one of contacts.
class CXPortR7X final : public CXPortBase {
public:
    bool Import(CPhonebookDraft& phonebook, const pugi::xml_document& file) const override
    {
        const pugi::xml_node root = file.child("contactData");
        for (const pugi::xml_node& group : root.child("groupinfo").children("group"))
            MyImportGroup(phonebook, group);
        for (const pugi::xml_node& contact : root.child("group").children("contact"))
            MyImportContact(phonebook, contact);
        return !root.empty();
    }

private:
    static void MyImportGroup(CPhonebookDraft& phonebook, pugi::xml_node node)
    {
        FindOrAddGroup(phonebook, node.attribute("name").value(), node.attribute("Ring").value());
    }

    static void MyImportContact(CPhonebookDraft& phonebook, pugi::xml_node node)
    {
        StoredContact contact = ContactOf(node, "sDisplayName", "sOfficeNumber", "sMobilNumber", "sOtherNumber");
        contact.ring = Ring(RingOf(node.attribute("sRing").value()));
        contact.photo = Image(CommonUnits_GetImagePathByIndex(node.attribute("photoSelect").as_int()));
        if (contact.photo.empty())
            contact.photo = CommonUnits_GetDefaultContactImage();
        AddContact(phonebook, contact, FindOrAddGroup(phonebook, node.attribute("group").value()));
    }

    // "Config:a.wav" is one of the user's own rings, any other "NAME:a.wav" one of the phone's.
    static std::string RingOf(const std::string& text)
    {
        const size_t colon = text.find(':');
        if (colon == std::string::npos || colon == 0 || colon + 1 == text.size())
            return CommonUnits_IsRingExist(text) ? text : "";
        std::string folder = text.compare(0, colon, "Config") == 0 ? CommonUnits_GetUserUploadRingFolder()
                                                                   : CommonUnits_GetDefaultRingFolder();
        if (!folder.empty() && folder.back() != '/')
            folder += '/';
        return folder + text.substr(colon + 1, text.find_first_of(" \t\r\n", colon + 1) - colon - 1);
    }
};

}

const CXPortBase* GetXPort(int generation)
{
    static const CXPortR7X oldest;
    static const CXPortV40 older;
    static const CXPortV50 current;
    const CXPortBase* const all[] = {&oldest, &older, &current};
    return generation >= 0 && generation < static_cast<int>(std::size(all)) ? all[generation] : nullptr;
}

void CXPortBase::BeforeImport(CPhonebookDraft& phonebook, bool keepContacts, bool keepGroups)
{
    if (!keepContacts)
        phonebook.MyClearContactList();
    if (!keepGroups)
        phonebook.MyClearGroupList();
}

// Makes screens and web pages reload the phonebook, even if nothing has changed.
void CXPortBase::AfterImport(CPhonebookDraft& phonebook)
{
    phonebook.MySetGroupDirty(true);
    phonebook.MySetContactDirty(true);
}

int CXPortBase::Import(CContactGeneralModel& model, const std::string& path, bool keepContacts, bool keepGroups,
                       bool checkFirst) const
{
    if (checkFirst)
        if (const int misfit = CommonAPI_CanContactFileImported(path.c_str(), model.GetMaxGroupCount(),
                                                                model.GetMaxContactCount(), model.GetMaxBlackCount()))
            return misfit;
    pugi::xml_document file;
    ReadXmlFile(file, path);
    const int result = model.Edit([&](CPhonebookDraft& phonebook) {
        BeforeImport(phonebook, keepContacts, keepGroups);
        if (!Import(phonebook, file))
            return -1;
        AfterImport(phonebook);
        return 0;
    });
    return result == 0 ? XPORT_DONE : XPORT_FAILED;
}

int CXPortBase::Export(const CContactGeneralModel& model, const std::string& path)
{
    return model.ExportContactAndGroup(path) ? XPORT_DONE : XPORT_FAILED;
}

int XPortFactory::ExportToPath(const CContactGeneralModel& model, const char* path)
{
    return CXPortBase::Export(model, PathOf(path));
}

int XPortFactory::ImportByPath(CContactGeneralModel& model, const char* path, bool keepContacts, bool keepGroups,
                               bool checkFirst)
{
    const std::string name = PathOf(path);
    const CXPortBase* format = GetXPort(CommonAPI_ParseContactFileType(name.c_str()));
    const int result = format ? format->Import(model, name, keepContacts, keepGroups, checkFirst) : XPORT_FAILED;
    if (result != XPORT_DONE)
        app_log(MODULE_CONTACTS, 4, "%s is not imported: %d\n", name.c_str(), result);
    return result;
}

}
