#include "XsiPage.h"

#include <cstring>
#include "CommonAPI.h"
#include "FindRow.h"

namespace NS_DIRECTORY {

namespace {

constexpr struct {
    const char* element;
    std::string ContactBroadSoftItemBase::*text;
} kTexts[] = {
    {"name",         &ContactBroadSoftItemBase::name},
    {"firstName",    &ContactBroadSoftItemBase::firstName},
    {"lastName",     &ContactBroadSoftItemBase::lastName},
    {"number",       &ContactBroadSoftItemBase::number},
    {"userId",       &ContactBroadSoftItemBase::userId},
    {"groupId",      &ContactBroadSoftItemBase::groupId},
    {"extension",    &ContactBroadSoftItemBase::extension},
    {"mobile",       &ContactBroadSoftItemBase::mobile},
    {"yahooId",      &ContactBroadSoftItemBase::yahooId},
    {"paper",        &ContactBroadSoftItemBase::paper},
    {"emailAddress", &ContactBroadSoftItemBase::emailAddress},
    {"title",        &ContactBroadSoftItemBase::title},
    {"location",     &ContactBroadSoftItemBase::location},
    {"addressLine1", &ContactBroadSoftItemBase::addressLine1},
    {"addressLine2", &ContactBroadSoftItemBase::addressLine2},
    {"city",         &ContactBroadSoftItemBase::city},
    {"state",        &ContactBroadSoftItemBase::state},
    {"zip",          &ContactBroadSoftItemBase::zip},
    {"department",   &ContactBroadSoftItemBase::department},
    {"impId",        &ContactBroadSoftItemBase::impId},
};

void ReadTexts(ContactBroadSoftItemBase& contact, pugi::xml_node node)
{
    for (const pugi::xml_node& child : node.children())
        for (const auto& [element, text] : kTexts)
            if (strcmp(child.name(), element) == 0)
                contact.*text = CommonAPI_CutText(
                    text == &ContactBroadSoftItemBase::name                     // not trimmed: it is the server's key
                        ? child.child_value()
                        : CommonAPI_TrimWhitespaceFromString(child.child_value(), TRIM_BOTH));
}

template <class Kind>
void AddContact(XsiPage& page, pugi::xml_node node)
{
    const auto contact = std::make_shared<Kind>();
    ReadTexts(*contact, node);
    ReadTexts(*contact, node.child("additionalDetails"));
    const std::string &first = contact->firstName, &last = contact->lastName;
    if (!first.empty() || !last.empty())
        contact->name = first.empty() || last.empty() ? first + last : first + "," + last;
    page.contacts.push_back(contact);
}

template <class Kind>
bool AddContacts(XsiPage& page, pugi::xml_node list, const char* element)
{
    for (const pugi::xml_node& node : list.children(element))
        AddContact<Kind>(page, node);
    return true;
}

// Each kind of directory has its contacts in a different element.

template <class Kind>
bool AddDetails(XsiPage& page, pugi::xml_node root, const char* list)
{
    return root.child("entry") ? AddContacts<Kind>(page, root, "entry")
                               : AddContacts<Kind>(page, root.child(list), "directoryDetails");
}

bool MyLoadGroupXml(XsiPage& page, pugi::xml_node root)
{
    return AddDetails<ContactBroadSoftGroup>(page, root, "groupDirectory");
}

bool MyLoadEnterpriseXml(XsiPage& page, pugi::xml_node root)
{
    return AddDetails<ContactBroadSoftEnterprise>(page, root, "enterpriseDirectory");
}

bool MyLoadCommonXml(XsiPage& page, pugi::xml_node root)
{
    return AddContacts<ContactBroadSoftCommon>(page, root, "commonPhoneEntry");
}

bool MyLoadPersonalXml(XsiPage& page, pugi::xml_node root)
{
    return AddContacts<ContactBroadSoftPersonal>(page, root, "entry");
}

bool MyLoadCustomXml(XsiPage& page, pugi::xml_node root)
{
    return root.child("contacts") && AddContacts<ContactBroadSoftCustom>(page, root.child("contacts"), "contact");
}

constexpr struct {
    const char* id;                             // of the root element
    bool (*load)(XsiPage& page, pugi::xml_node root);
} kKinds[] = {
    {"Group",            MyLoadGroupXml},
    {"Enterprise",       MyLoadEnterpriseXml},
    {"GroupCommon",      MyLoadCommonXml},
    {"EnterpriseCommon", MyLoadCommonXml},
    {"Personal",         MyLoadPersonalXml},
    {"Directory",        MyLoadCustomXml},
};

}

bool MyLoadData(const pugi::xml_document& document, XsiPage* page)
{
    const pugi::xml_node root = document.document_element();
    const auto* kind = FindRow(kKinds, root.name());
    page->received = root.child("numberOfRecords").text().as_int();
    page->totalAvailable = root.child("totalAvailableRecords").text().as_int();
    return kind && kind->load(*page, root);
}

bool MyLoadData(const pugi::xml_document& document, XsiCustomList* list)
{
    const pugi::xml_node root = document.child("CustomContact");
    for (const pugi::xml_node& directory : root.children("directory"))
        if (const char* name = directory.child_value("name"); *name)
            list->names.push_back(CommonAPI_CutText(name));
    return !root.empty();
}

}
