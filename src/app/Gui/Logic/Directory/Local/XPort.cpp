#include "XPort.h"

#include <algorithm>
#include "CommonAPI.h"
#include "ContactGeneralModel.h"
#include "phonekit.h"
#include "trace.h"

namespace NS_DIRECTORY {

namespace {

enum { XPORT_DONE = 0, XPORT_FAILED = 1 };

std::string PathOf(const char* path) { return path && *path ? path : "/config/data/contact_xported.xml"; }

std::string Ring(std::string path) { return CommonUnits_Hide2Real(path, PH_FILE_RING); }
std::string Image(std::string path) { return CommonUnits_Hide2Real(path, PH_FILE_CONTACT_IMAGE); }

// What does not fit is left out. The reason stays for the user.
bool Add(int result)
{
    if (result < 0)
        CommonUnits_SetErrorId(result);
    return result >= 0;
}

// "All Contacts" when there is no such group, and no room for it.
int FindOrAddGroup(CPhonebookDraft& phonebook, const std::string& name, const std::string& ring = "")
{
    const int id = phonebook.MyGName2Id(name);
    if (id >= 0 || name.empty() || !Add(phonebook.MyInsertGroup({-1, name, Ring(ring), false})))
        return std::max(id, kAllContacts);
    return phonebook.MyGName2Id(name);
}

void AddContact(CPhonebookDraft& phonebook, StoredContact contact, int groupId)
{
    if (contact.name.empty())
        return;
    contact.groupId = groupId;
    contact.nameIndex = CommonUnits_ToKeyString(contact.name);
    Add(phonebook.MyInsertContact(contact));
}

// The attributes of its name and three numbers; the rest differs more.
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

// "Config:a.wav" is one of the user's own rings, any other "NAME:a.wav" one of the phone's.
std::string RingOfOldest(const std::string& text)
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

bool AddCurrent(CPhonebookDraft& phonebook, const pugi::xml_document& file)
{
    const auto list = [&](const char* name) {
        return file.child(name) ? file.child(name) : file.child("vp_contact").child(name);
    };
    for (const pugi::xml_node& group : list("root_group").children("group"))
        FindOrAddGroup(phonebook, group.attribute("display_name").value(), group.attribute("ring").value());
    for (const pugi::xml_node& node : list("root_contact").children("contact")) {
        StoredContact contact = ContactOf(node, "display_name", "office_number", "mobile_number", "other_number");
        contact.ring = Ring(node.attribute("ring").value());
        contact.line = node.attribute("line").as_int(-1);
        contact.photo = Image(node.attribute("default_photo").value());
        if (contact.photo.empty())
            contact.photo = CommonUnits_GetImagePathByIndex(node.attribute("selected_photo").as_int());
        AddContact(phonebook, contact, FindOrAddGroup(phonebook, node.attribute("group_id_name").value()));
    }
    return true;
}

bool AddOlder(CPhonebookDraft& phonebook, const pugi::xml_document& file)
{
    const pugi::xml_node root = file.child("contactData");
    for (const pugi::xml_node& group : root.children("group")) {
        const std::string name = group.attribute("sGroupName").value();
        const int id = name == "Anonymous"    ? kAllContacts
                       : name == "Black List" ? kBlacklist
                                              : FindOrAddGroup(phonebook, name, group.attribute("sGroupRing").value());
        for (const pugi::xml_node& node : group.children("contact")) {
            StoredContact contact = ContactOf(node, "sLocalRename", "sOfficeNumber", "sMobilNumber", "sOtherNumber");
            contact.ring = Ring(node.attribute("sRingFile").value());
            contact.photo = Image(node.attribute("sImagePath").value());
            AddContact(phonebook, contact, id);
        }
    }
    return !root.empty();
}

bool AddOldest(CPhonebookDraft& phonebook, const pugi::xml_document& file)
{
    const pugi::xml_node root = file.child("contactData");
    for (const pugi::xml_node& group : root.child("groupinfo").children("group"))
        FindOrAddGroup(phonebook, group.attribute("name").value(), group.attribute("Ring").value());
    for (const pugi::xml_node& node : root.child("group").children("contact")) {
        StoredContact contact = ContactOf(node, "sDisplayName", "sOfficeNumber", "sMobilNumber", "sOtherNumber");
        contact.ring = Ring(RingOfOldest(node.attribute("sRing").value()));
        contact.photo = Image(CommonUnits_GetImagePathByIndex(node.attribute("photoSelect").as_int()));
        if (contact.photo.empty())
            contact.photo = CommonUnits_GetDefaultContactImage();
        AddContact(phonebook, contact, FindOrAddGroup(phonebook, node.attribute("group").value()));
    }
    return !root.empty();
}

}

bool AddPhonebook(CPhonebookDraft& phonebook, const pugi::xml_document& file, int generation)
{
    constexpr bool (*kReaders[])(CPhonebookDraft&, const pugi::xml_document&) = {AddOldest, AddOlder, AddCurrent};
    return generation >= 0 && generation < static_cast<int>(std::size(kReaders)) &&
           kReaders[generation](phonebook, file);
}

int XPortFactory::ExportToPath(const char* path)
{
    return CContactGeneralModel::GetInstance()->ExportContactAndGroup(PathOf(path)) ? XPORT_DONE : XPORT_FAILED;
}

int XPortFactory::ImportByPath(const char* path, bool keepContacts, bool keepGroups, bool checkFirst)
{
    CContactGeneralModel& model = *CContactGeneralModel::GetInstance();
    const std::string name = PathOf(path);
    if (checkFirst)
        if (const int misfit = CommonAPI_CanContactFileImported(
                name.c_str(), model.GetMaxGroupCount(), model.GetMaxContactCount(), model.GetMaxBlackCount()))
            return misfit;
    pugi::xml_document file;
    file.load_file(name.c_str());
    const int result = model.Edit([&](CPhonebookDraft& phonebook) {
        if (!keepContacts)
            phonebook.MyClearContactList();
        if (!keepGroups)
            phonebook.MyClearGroupList();
        return AddPhonebook(phonebook, file, CommonAPI_ParseContactFileType(name.c_str())) ? 0 : -1;
    });
    if (result == 0)
        return XPORT_DONE;
    app_log(MODULE_CONTACTS, 4, "%s is not imported\n", name.c_str());
    return XPORT_FAILED;
}

}
