#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include "Contacts/CallPage.h"
#include "CommonAPI.h"
#include "ContactLocalManager.h"
#include "FindRow.h"
#include "PageAccounts.h"
#include "PageMedia.h"
#include "PageTools.h"
#include "PageUploads.h"
#include "PhoneNumber.h"
#include "etlMessage.h"
#include "trace.h"

constexpr int kRows = 10;                       // of a page
static constexpr char kPhotos[] = "/data/userdata/contact-image/";

static NS_DIRECTORY::CContactLocalManager& Contacts() { return *NS_DIRECTORY::CContactLocalManager::GetInstance(); }

class ContactsBasicServlet final : public CallPage {
public:
    ContactsBasicServlet()
        : CallPage({"contactsbasic", "contacts-basic", {}, {},
                    {"LocalContactList", "LocalAllContactsControl", "LocalOptContacts", "LocalImportExportContacts",
                     "LocalbtnImportCSV", "LocalbtnExportCSV", "LocalbtnImportXML", "LocalbtnExportXML",
                     "PhoneCallControl"}},
                   {{"load", &ContactsBasicServlet::loadConfig},
                    {"add", &ContactsBasicServlet::addContact, CHANGES, "LocalOptContacts"},
                    {"edit", &ContactsBasicServlet::editContact, CHANGES, "LocalOptContacts"},
                    {"delete", &ContactsBasicServlet::deleteContact, CHANGES, "LocalOptContacts"},
                    {"moveto", &ContactsBasicServlet::moveInContact, CHANGES, "LocalOptContacts"},
                    {"call", &ContactsBasicServlet::call, CHANGES, "PhoneCallControl"},
                    {"hangup", &ContactsBasicServlet::hangup, OWN_FORM, "PhoneCallControl"},
                    {"addgroup", &ContactsBasicServlet::addGroup, CHANGES, "LocalOptContacts"},
                    {"editgroup", &ContactsBasicServlet::editGroup, CHANGES, "LocalOptContacts"},
                    {"deletegroup", &ContactsBasicServlet::deleteGroup, CHANGES, "LocalOptContacts"},
                    {"deleteallgroup", &ContactsBasicServlet::deleteAllGroup, CHANGES, "LocalOptContacts"},
                    {"uploadphoto", &ContactsBasicServlet::uploadPhoto, CHANGES, "LocalOptContacts"},
                    {"deletephoto", &ContactsBasicServlet::deletePhoto, CHANGES, "LocalOptContacts"}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    int GetCallerCode() const override { return 100; }

    ContactGeneralItemData ContactOf(HttpRequest* request, const ContactGeneralItemData* stored);   // null: a new one
    int addContact(HttpRequest* request, HttpResponse* response);
    int editContact(HttpRequest* request, HttpResponse* response);
    int deleteContact(HttpRequest* request, HttpResponse* response);
    int moveInContact(HttpRequest* request, HttpResponse* response);
    int addGroup(HttpRequest* request, HttpResponse* response);
    int editGroup(HttpRequest* request, HttpResponse* response);
    int deleteGroup(HttpRequest* request, HttpResponse* response);
    int deleteAllGroup(HttpRequest* request, HttpResponse* response);
    int uploadPhoto(HttpRequest* request, HttpResponse* response);
    int deletePhoto(HttpRequest* request, HttpResponse* response);

    enum { GROUPS = 1, CONTACTS = 2 };          // what has changed, for the notice to the phone
    int Finish(HttpResponse* response, int result, int changed, const std::string& page,
               const std::string& group) const;
};

static int Number(HttpRequest* request, const char* name, int least)
{
    return std::max(least, atoi(FieldOf(request, name).c_str()));
}

// The page

static bool IsFound(const ContactGeneralItemData& contact, const std::string& text)
{
    for (const std::string& each : {contact.name, contact.officeNumber, contact.mobileNumber, contact.otherNumber})
        if (CommonAPI_StringMatch(each, text, false, MATCH_ANYWHERE) ||
            SearchedNumber(each).find(DialledNumber(text)) != std::string::npos)
            return true;
    return false;
}

// All contacts of the group with this text in the name or a number, on one page
static ContactGeneralItemListData Find(const std::string& text, int group)
{
    ContactGeneralItemListData all, found;
    Contacts().GetContactListById(&all, group);
    for (const ContactGeneralItemData& contact : all.items)
        if (IsFound(contact, text))
            found.items.push_back(contact);
    return found;
}

static int PagesOf(const ContactGeneralItemListData& contacts)
{
    return std::max(1, (contacts.total + kRows - 1) / kRows);
}

// Limits `page` to the last one, since the list may have become shorter.
static ContactGeneralItemListData ReadPage(int& page, int group)
{
    ContactGeneralItemListData contacts;
    contacts.start = (page - 1) * kRows;
    contacts.count = kRows;
    Contacts().GetContactListById(&contacts, group);
    const int last = PagesOf(contacts);
    return page > last ? ReadPage(page = last, group) : contacts;
}

static TMPL_loop* GetGroupLoop(int shown)
{
    ContactGroupSimpleListData groups;
    Contacts().GetGroupSimpleList(&groups);
    TMPL_loop* loop = nullptr;
    for (const ContactGroupSimpleData& group : groups.items)
        loop = AddRow(loop,
                      {{"groupId", group.id}, {"groupName", group.name}, {"selected", group.id == shown ? "1" : "0"}});
    return loop;
}

static TMPL_loop* GetContactLoop(const ContactGeneralItemListData& contacts)
{
    TMPL_loop* loop = nullptr;
    int row = 0;
    for (const ContactGeneralItemData& contact : contacts.items) {
        ++row;
        loop = AddRow(loop, {{"index", contacts.start + row}, {"classStyle", row % 2 ? "0" : "1"},
                             {"DisplayName", contact.name}, {"OfficeNumber", contact.officeNumber},
                             {"MobilNumber", contact.mobileNumber}, {"OtherNumber", contact.otherNumber},
                             {"Account", contact.line}, {"Group", contact.groupName}, {"Ring", contact.ring},
                             {"Photo", contact.photo}});
    }
    while (++row <= kRows)
        loop = AddRow(loop, {{"index", contacts.start + row}, {"classStyle", row % 2 ? "0" : "1"}});
    return loop;
}

bool ContactsBasicServlet::FillPage(HttpRequest* request, TMPL_varlist* list)
{
    constexpr int kLastPage = 1000000;          // larger numbers would overflow below
    int page = std::min(Number(request, "num", 1), kLastPage);
    const int group = Number(request, "group", 0);
    const std::string find = FieldOf(request, "find");
    const ContactGeneralItemListData contacts = find.empty() ? ReadPage(page, group) : Find(find, group);
    TMPL_loop* pages = nullptr;
    for (int number = 1; number <= PagesOf(contacts); ++number)
        pages = AddRow(pages, {{"index", number}, {"selected", number == page ? "1" : "0"}});
    TMPL_add_loop(list, "pageloop", pages);
    TMPL_add_loop(list, "contactslistloop", GetContactLoop(contacts));
    TMPL_add_loop(list, "grouplistloop", GetGroupLoop(group));
    TMPL_add_loop(list, "ringTypeloop", GetRingToneLoop(nullptr, RING_WITH_AUTO, true));
    TMPL_add_loop(list, "accountLoop", GetAccountLoop("-1", true));
    TMPL_add_loop(list, "photoLoop", GetPhotoLoop());
    ContactGroupData shown;
    Contacts().GetGroupDataByID(&shown, group);
    SetVariables(list, {{"varBlackPage", page}, {"group", group}, {"groupInfo", shown.name}, {"ringInfo", shown.ring},
                        {"find", find}, {"foundNobody", !find.empty() && !contacts.items.size() ? "1" : ""},
                        {"photoEnable", "true"}, {"SelectPhoto", request->getParameter("photo")}});
    return true;
}

// Results of a change

static const char* WhyRefused(int result)
{
    static constexpr struct { int id; const char* reason; } kReasons[] = {
        {DIRECTORY_GROUP_EXISTS, "Error:Group already existed!"},
        {DIRECTORY_CONTACT_EXISTS, "Error:Contact already existed!"},
        {DIRECTORY_BAD_GROUP_ID, "Error:Invalid group id!"},
        {DIRECTORY_NO_GROUP, "Error:Group not existed!"},
        {DIRECTORY_NO_CONTACT, "Error:Contact not existed!"},
        {DIRECTORY_GROUP_FIXED, "Error:Group can not delete!"},
        {DIRECTORY_CONTACTS_FULL, "Error:Contact list is full!"},
        {DIRECTORY_BLACKLIST_FULL, "Error:Black list is full!"},
        {DIRECTORY_GROUPS_FULL, "Error:Group  list is full!"},
        {DIRECTORY_ALREADY_BLACK, "Error:Contact is not local!"},
        {DIRECTORY_NOT_BLACK, "Error:Contact is not black!"},
        {DIRECTORY_RELOADING, "Error:Contact is asyncing!"},
        {DIRECTORY_NO_NETWORK, "Error:Network error!"},
        {DIRECTORY_NOT_WRITTEN, "Error:No space left!"},
        {-15, "Error:Photo name error!"}};
    const auto* row = FindRow(kReasons, result);
    return row ? row->reason : "Error:Other error!";
}

int ContactsBasicServlet::Finish(HttpResponse* response, int result, int changed, const std::string& page,
                                 const std::string& group) const
{
    if (result < 0)
        return Refuse(response, WhyRefused(result));
    for (const int what : {GROUPS, CONTACTS})
        if (changed & what)
            ToPhone(ST_CONTACT, what).Send();
    return ShowAgain(response, {{"num", page}, {"group", group}});
}

// Contacts

// Fields that the user has not changed keep the stored value, since the phone may have changed it meanwhile.
ContactGeneralItemData ContactsBasicServlet::ContactOf(HttpRequest* request, const ContactGeneralItemData* stored)
{
    static constexpr struct {
        const char* field;
        std::string ContactGeneralItemData::*text;
    } kTexts[] = {{"DisplayName", &ContactGeneralItemData::name},
                  {"OfficeNum", &ContactGeneralItemData::officeNumber},
                  {"MobileNumber", &ContactGeneralItemData::mobileNumber},
                  {"OtherNum", &ContactGeneralItemData::otherNumber},
                  {"RingTone", &ContactGeneralItemData::ring},
                  {"Photo", &ContactGeneralItemData::photo}};
    const auto isWanted = [=](const char* field) { return !stored || IsChanged(request, field); };
    ContactGeneralItemData contact = stored ? *stored : ContactGeneralItemData();
    for (const auto& [field, text] : kTexts)
        if (isWanted(field))
            contact.*text = FieldOf(request, field);
    if (isWanted("ConGroup")) {
        ContactGroupData group;
        Contacts().GetGroupDataByID(&group, Number(request, "ConGroup", 0));
        contact.groupName = group.name;
    }
    if (isWanted("varAccount"))
        contact.line = request->getParameter("varAccount") ? atoi(request->getParameter("varAccount")) : -1;
    return contact;
}

int ContactsBasicServlet::addContact(HttpRequest* request, HttpResponse* response)
{
    const ContactGeneralItemData contact = ContactOf(request, nullptr);
    return Finish(response, Contacts().AddContact(contact.groupName, contact), CONTACTS, FieldOf(request, "num"),
                  FieldOf(request, "ConGroup"));
}

int ContactsBasicServlet::editContact(HttpRequest* request, HttpResponse* response)
{
    const PhonebookLock lock = Contacts().Lock();
    const std::string name = FieldOf(request, "OldName");
    ContactGeneralItemData stored;
    const int result = Contacts().GetContactData(&stored, name)
                           ? Contacts().UpdateContactData(name, ContactOf(request, &stored))
                           : DIRECTORY_NO_CONTACT;
    return Finish(response, result, CONTACTS, FieldOf(request, "num"), FieldOf(request, "ConGroup"));
}

// The page sends the names of the marked contacts, a script may send their rows instead. Empty when one of them is no
// longer in the group.
static VNList<std::string> getContactNameList(HttpRequest* request, int group)
{
    ContactGeneralItemListData contacts;
    Contacts().GetContactListById(&contacts, group);
    std::vector<std::string> shown;
    for (const ContactGeneralItemData& contact : contacts.items)
        shown.push_back(contact.name);

    VNList<std::string> marked, rows;
    for (const char** name = request->getParameterValues("contact"); name && *name; ++name) {
        if (std::find(shown.begin(), shown.end(), *name) == shown.end())
            return {};
        marked.push_back(*name);
    }
    if (marked.size())
        return marked;
    String2List(rows, FieldOf(request, "record"), ',');
    for (const std::string& row : rows) {
        const int number = atoi(row.c_str());
        if (number < 1 || number > int(shown.size()))
            return {};
        marked.push_back(shown[number - 1]);
    }
    return marked;
}

// -1, which is no group, if the field is missing or no number: 0 would mean all contacts.
static int GroupIn(HttpRequest* request, const char* field)
{
    const std::string id = FieldOf(request, field);
    return id.empty() || id.find_first_not_of("0123456789") != std::string::npos ? -1 : atoi(id.c_str());
}

int ContactsBasicServlet::deleteContact(HttpRequest* request, HttpResponse* response)
{
    const std::string group = FieldOf(request, "group");
    const int id = GroupIn(request, "group");
    if (FieldOf(request, "record") == "*")
        return Finish(response, Contacts().RemoveAllContacts(id), CONTACTS, "1", group);
    const VNList<std::string> names = getContactNameList(request, id);
    return names.size() ? Finish(response, Contacts().RemoveContactList(names), CONTACTS, "1", group)
                        : Refuse(response, kListChanged);
}

int ContactsBasicServlet::moveInContact(HttpRequest* request, HttpResponse* response)
{
    ContactGroupData target;
    VNList<std::string> names = getContactNameList(request, GroupIn(request, "oldgroup"));
    if (!names.size())
        return Refuse(response, kListChanged);
    if (!Contacts().GetGroupDataByID(&target, GroupIn(request, "newgroup")))
        return Finish(response, DIRECTORY_NO_GROUP, 0, "", "");
    return Finish(response, Contacts().MoveListToGroup(names, target.name), CONTACTS, "1",
                  FieldOf(request, "newgroup"));
}

// Groups

static ContactGroupData GroupOf(HttpRequest* request)
{
    return {FieldOf(request, "GroupInfo"), FieldOf(request, "GroupRing")};
}

int ContactsBasicServlet::addGroup(HttpRequest* request, HttpResponse* response)
{
    return Finish(response, Contacts().AddGroup(GroupOf(request)), GROUPS, "1", "0");
}

int ContactsBasicServlet::editGroup(HttpRequest* request, HttpResponse* response)
{
    const PhonebookLock lock = Contacts().Lock();
    const std::string name = FieldOf(request, "oldGroupName");
    ContactGroupData group = GroupOf(request), stored;
    if (!IsChanged(request, "GroupRing") && Contacts().GetGroupData(&stored, name))
        group.ring = stored.ring;
    const int result = Contacts().UpdateGroupData(name, group);
    if (result == DIRECTORY_GROUP_FIXED)
        return Refuse(response, "Error:This group keeps its name!");
    return Finish(response, result, GROUPS | CONTACTS, "1", "0");
}

int ContactsBasicServlet::deleteGroup(HttpRequest* request, HttpResponse* response)
{
    const std::string shown = FieldOf(request, "oldGroupName");     // the name field may hold a new name already
    return Finish(response, Contacts().RemoveGroup(shown.empty() ? FieldOf(request, "GroupInfo") : shown),
                  GROUPS | CONTACTS, "1", "0");
}

int ContactsBasicServlet::deleteAllGroup(HttpRequest*, HttpResponse* response)
{
    return Finish(response, Contacts().RemoveAllGroup(), GROUPS | CONTACTS, "1", "0");
}

// Photos

static void NotifyPhotoChange(const std::string& path)
{
    msgBroadpostThreadMsgEx(BROAD_MSG_CONFIG_CHANGE, ST_CONTACT_PHOTO, 0, int(path.size()) + 1, path.c_str());
}

int ContactsBasicServlet::uploadPhoto(HttpRequest* request, HttpResponse* response)
{
    const UploadedFile photo(request, "uploadPhoto", "/tmp/fileupload_XXXXXX");
    if (!photo.Exists() || photo.GetName().empty())
        return Refuse(response, WhyRefused(-15));
    const std::string name = PictureName(photo.GetName(), photo.GetPath()), path = kPhotos + name;
    switch (ProcessUserPhoto(photo.GetPath(), path, 110, 110, 5000000, true)) {
        case 1: break;
        case 2: return Refuse(response, "Fail to upload photo ! [The Resolution of the picture is too large]");
        default: return Refuse(response, "Fail to upload photo ! [Can not compress the picture]");
    }
    NotifyPhotoChange(path);
    return ShowAgain(response, {{"num", "1"}, {"group", ""}, {"photo", name}});
}

int ContactsBasicServlet::deletePhoto(HttpRequest* request, HttpResponse* response)
{
    const std::string photo = FieldOf(request, "Photo");
    std::string owner;
    const std::string name = GetRealRingName(photo.c_str(), &owner), path = kPhotos + name;
    if (owner != "Config" || !IsPlainFileName(name))
        return Refuse(response, WhyRefused(-15));
    remove(path.c_str());
    remove((path + ".MD5").c_str());
    Contacts().SetDefaultPhoto(photo.c_str());
    NotifyPhotoChange(path);
    return Finish(response, 0, CONTACTS, "1", "");
}

extern "C" HttpServlet* createContactsBasicServlet() { return new ContactsBasicServlet; }
