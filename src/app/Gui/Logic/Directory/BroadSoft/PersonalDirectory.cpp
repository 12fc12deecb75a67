/*
 * Changes the personal directory on the phone at once and sends each change to the server
 * afterwards. A public method checks the change, writes the entry to a file if there is one to
 * send, alters the list and queues a CEntryAction. OnTaskActionCallback receives the results: it
 * lets the next request go, or has OnRefused drop the waiting ones and put a replaced entry back.
 * When the queue is empty, the list is loaded again, so the server has the last word.
 */
#include "PersonalDirectory.h"

#include <algorithm>
#include <utility>
#include "BaseHelper.h"
#include "CommonAPI.h"
#include "ContactGeneralModel.h"
#include "ForeignContact.h"
#include "XSIDocument.h"
#include "contacts.h"
#include "phonekit.h"

namespace NS_DIRECTORY {

static std::string LowerCase(const std::string& name) { return CommonAPI_StringConvert(name, CONVERT_LOWER); }

// Writes the entry to a file, as the server expects it. Returns the path, or "" when it cannot be written.
static std::string SaveToFile(const ContactBroadSoftPersonal& entry)
{
    pugi::xml_document document;
    pugi::xml_node root = NewXSIDocument(document, "Personal", "utf-8");
    // The document describes a list that consists of just this one entry, hence 1 for the start
    // and both counts.
    for (const char* count : {"startIndex", "numberOfRecords", "totalAvailableRecords"})
        AddXSIText(root, count, "1");
    pugi::xml_node node = root.append_child("entry");
    AddXSIText(node, "name", entry.name);
    AddXSIText(node, "number", entry.number);
    const std::string file = NewPageFile("Personal");
    return SaveXSIDocument(document, file) ? file : "";
}

// Always returns false, so a check can end with "|| Refuse(...)" and set the error only when it
// fails.
bool CPersonalDirectory::Refuse(int error) const
{
    CommonUnits_SetErrorId(error);
    return false;
}

bool CPersonalDirectory::CanChange(const std::string& url) const
{
    if (!CXsiDirectories::IsPersonal(url))
        return Refuse(DIRECTORY_NO_GROUP);
    return IsNetworkConnected() || Refuse(DIRECTORY_NO_NETWORK);
}

bool CPersonalDirectory::CanAdd(const std::string& url, const ContactBroadSoftPersonal& entry,
                                const std::string& replaced)
{
    if (entry.name.empty() || entry.number.empty())
        return Refuse(DIRECTORY_NO_NAME);
    if (!CanChange(url))
        return false;
    // If the list is not loaded, no name counts as taken, and the decision is left to the server.
    const ListItemData* list = MyFindItemData(url);
    const bool isTaken =
        list && std::any_of(list->contacts.begin(), list->contacts.end(), [&](const auto& contact) {
            // Case is ignored, so "anna" is refused beside "Anna". The entry being edited is left
            // out by its exact name, which allows changing "Anna" to "anna".
            return contact->name != replaced && LowerCase(contact->name) == LowerCase(entry.name);
        });
    return !isTaken || Refuse(DIRECTORY_CONTACT_EXISTS);
}

// Changes

bool CPersonalDirectory::AddContact2Personal(const ContactBroadSoftPersonal* entry)
{
    const std::list<std::string> urls = m_directories.GetConfigureUrlList();
    const auto url = std::find_if(urls.begin(), urls.end(), CXsiDirectories::IsPersonal);
    if (!entry || url == urls.end())
        return Refuse(DIRECTORY_NO_GROUP);
    if (!CanAdd(*url, *entry, ""))
        return false;
    // The file is written before the list is touched, so a failure here leaves nothing to undo.
    const std::string request = SaveToFile(*entry);
    if (request.empty())
        return Refuse(DIRECTORY_NOT_WRITTEN);
    AddPersonal(*url, *entry, request, nullptr);
    return true;
}

bool CPersonalDirectory::EditPersonalContact(const std::string& clickAction, const std::string& oldName,
                                             const ContactBroadSoftPersonal& entry)
{
    const std::string url = m_directories.GetCofigUrl(clickAction);
    if (!CanAdd(url, entry, oldName))
        return false;
    const std::string request = SaveToFile(entry);
    if (request.empty())
        return Refuse(DIRECTORY_NOT_WRITTEN);
    // An edit is a deletion followed by an addition, queued in this order. The deleted entry goes
    // along with both requests, so that it can be restored if the server refuses the new version.
    const Entry replaced = DeletePersonal(url, oldName, true);
    if (!replaced) {
        // No request was queued that would use the file, so it is removed here.
        remove(request.c_str());
        return Refuse(DIRECTORY_NO_CONTACT);
    }
    AddPersonal(url, entry, request, replaced);
    return true;
}

bool CPersonalDirectory::DeleteContactsInPersonal(const std::list<std::string>& names, const std::string& clickAction)
{
    const std::string url = m_directories.GetCofigUrl(clickAction);
    if (!CanChange(url))
        return false;
    int removed = 0;
    for (const std::string& name : names)
        removed += DeletePersonal(url, name, false) != nullptr;
    // One deletion is enough for success: of three names with one in the list, that one is deleted
    // and the others are passed over.
    return removed > 0 || Refuse(DIRECTORY_NO_CONTACT);
}

// Deletes the entry on the phone at once, and queues the request to the server. Refuses "." and "..", which servers
// would take for other directories.

CPersonalDirectory::Entry CPersonalDirectory::DeletePersonal(const std::string& url, const std::string& name,
                                                             bool isChanged)
{
    ListItemData* list = MyFindItemData(url);
    if (!list || name == "." || name == "..")
        return nullptr;
    const auto contact = std::find_if(list->contacts.begin(), list->contacts.end(),
                                      [&](const auto& each) { return each->name == name; });
    if (contact == list->contacts.end())
        return nullptr;
    // Erasing makes the iterator invalid, so the pointer is copied first. It also keeps the entry
    // alive for the requests.
    const Entry deleted = *contact;
    list->contacts.erase(contact);
    OnListChanged();
    // Only an edit hands over the entry. A plain deletion has no new version that would have to
    // follow it.
    MyExecDelete(url, name, isChanged ? deleted : nullptr);
    return deleted;
}

void CPersonalDirectory::AddPersonal(const std::string& url, const ContactBroadSoftPersonal& entry,
                                     const std::string& request, const Entry& replaced)
{
    if (ListItemData* list = MyFindItemData(url)) {
        // Inserts before the first name that is greater without regard to case: "bob" goes between
        // "Anna" and "Carl". Equal names go behind those already there.
        const auto isBehind = [&](const auto& each) { return LowerCase(each->name) > LowerCase(entry.name); };
        list->contacts.insert(std::find_if(list->contacts.begin(), list->contacts.end(), isBehind),
                              std::make_shared<ContactBroadSoftPersonal>(entry));
        OnListChanged();
    }
    MyExecPost(url, request, entry.name, replaced);
}

void CPersonalDirectory::MyExecDelete(const std::string& url, const std::string& name, const Entry& changed)
{
    // The name becomes the last part of the address and may contain characters with a meaning
    // there, so it is escaped.
    auto* request = NS_TA::CreateObject<CEntryAction>("", url + "/" + CommonAPI_EscapeUrl(name));
    request->SetDelete(true);
    request->name = name;
    request->changed = changed;
    Send(url, request);
}

// isRestored marks an old entry that is sent back after a refusal. OnRefused needs it to avoid
// trying the same restoration again.
void CPersonalDirectory::MyExecPost(const std::string& url, const std::string& file, const std::string& name,
                                    const Entry& replaced, bool isRestored)
{
    auto* request = NS_TA::CreateObject<CEntryAction>(file, url);
    request->name = name;
    request->replaced = replaced;
    request->isRestored = isRestored;
    Send(url, request);
}

void CPersonalDirectory::Send(const std::string& url, CEntryAction* request)
{
    request->SetRead(false);
    m_directories.SetLogin(*request);
    // Remembers the directory for the reload and for a restoration, which both come later, in the
    // callback.
    m_url = url;
    m_requests.Add(request);
    NotifyPage(url);
}

// Clears the text while returning it, so a refusal is reported once.
std::string CPersonalDirectory::TakeRefusal() { return std::exchange(m_refusal, ""); }

constexpr int kHttpNotFound = 404, kHttpConflict = 409;

// True if the entry may be gone although its deletion has failed: TA_NOT_RUN may mean that only the answer was lost.
static bool MayBeGone(int error) { return error == NS_TA::TA_NOT_RUN || error == kHttpNotFound; }

void CPersonalDirectory::OnRefused(const CEntryAction& request)
{
    // The waiting requests build on the one that failed. After a refused deletion, for example,
    // the new version would otherwise be added beside the old one.
    m_requests.Drop([](const auto&) { return true; });
    const Entry& before = request.replaced;
    // Compares pointers, not contents: true only if the deletion of this very entry ended without
    // a clear answer.
    const bool isUnsure = before && before == m_uncertainEntry;
    // A conflict means that the name exists on the server. If the deletion was in doubt, it did
    // not take place, so nothing is lost and nothing is reported.
    if (request.isRestored && isUnsure && int(request.GetTaskActionErrorType()) == kHttpConflict)
        return;                                 // the server still has it
    if (request.isRestored) {
        // The restoration has failed as well, so the entry is saved in the phone's own phonebook.
        // A negative result means that this failed too, and the text then asks the user to add the
        // contact again.
        const bool isKept = m_local.AddContactById(kAllContacts, LocalContactOf(*before)) >= 0;
        m_refusal = before->name + " " + before->number + ": The server " + (isUnsure ? "may have" : "has") +
                    " lost this contact. " + (isKept ? "The phonebook has it now." : "Please add it again.");
        return;
    }
    m_refusal = request.name + ": The server refuses this change, or does not answer.";
    // Only the addition of an edited entry carries an old version. A new contact or a deletion has
    // nothing to send back.
    if (before)
        MyExecPost(m_url, SaveToFile({before->name, before->number}), before->name, before, true);
}

void CPersonalDirectory::OnTaskActionCallback(NS_TA::CTaskAction* action)
{
    // Actions that are not from this queue, such as loading a list, belong to the base class.
    const auto request = m_requests.Take(action);
    if (!request)
        return CXsiLists::OnTaskActionCallback(action);
    CBaseHelper::ProcessCallback(action, 0);
    // With 404 or a lost answer the old entry may be gone already. Stopping here could lose both
    // versions, so the queued addition still goes out.
    if (request->changed && MayBeGone(request->GetTaskActionErrorType()))
        m_uncertainEntry = request->changed;    // still adds the new version: at worst there are two entries
    else if (!request->IsOperationSucceed())
        OnRefused(*request);
    // Comes after OnRefused, so that a restoration queued there is started as well.
    m_requests.Continue();
    // Loading earlier would bring a list without the changes that are still waiting, and they
    // would vanish from the screen.
    if (m_requests.IsEmpty())
        MyReload(m_url);
}

}
