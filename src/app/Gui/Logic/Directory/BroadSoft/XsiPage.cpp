#include "XsiPage.h"

#include <algorithm>
#include <cstring>
#include "CommonAPI.h"

namespace NS_DIRECTORY {

namespace {

constexpr struct {
    const char* element;
    std::string BroadSoftContact::*text;
} kTexts[] = {
    {"name",         &BroadSoftContact::name},
    {"firstName",    &BroadSoftContact::firstName},
    {"lastName",     &BroadSoftContact::lastName},
    {"number",       &BroadSoftContact::number},
    {"userId",       &BroadSoftContact::userId},
    {"groupId",      &BroadSoftContact::groupId},
    {"extension",    &BroadSoftContact::extension},
    {"mobile",       &BroadSoftContact::mobile},
    {"yahooId",      &BroadSoftContact::yahooId},
    {"paper",        &BroadSoftContact::paper},
    {"emailAddress", &BroadSoftContact::emailAddress},
    {"title",        &BroadSoftContact::title},
    {"location",     &BroadSoftContact::location},
    {"addressLine1", &BroadSoftContact::addressLine1},
    {"addressLine2", &BroadSoftContact::addressLine2},
    {"city",         &BroadSoftContact::city},
    {"state",        &BroadSoftContact::state},
    {"zip",          &BroadSoftContact::zip},
    {"department",   &BroadSoftContact::department},
    {"impId",        &BroadSoftContact::impId},
};

// The root element of each directory's page, and where its contacts are: below the list, or else below the root.
constexpr struct {
    const char* root;
    ContactBroadSoftType type;
    const char *list, *inList, *inRoot;
} kKinds[] = {
    {"Group",            BROADSOFT_GROUP,      "groupDirectory",      "directoryDetails", "entry"},
    {"Enterprise",       BROADSOFT_ENTERPRISE, "enterpriseDirectory", "directoryDetails", "entry"},
    {"GroupCommon",      BROADSOFT_COMMON,     "",                    "",                 "commonPhoneEntry"},
    {"EnterpriseCommon", BROADSOFT_COMMON,     "",                    "",                 "commonPhoneEntry"},
    {"Personal",         BROADSOFT_PERSONAL,   "",                    "",                 "entry"},
    {"Directory",        BROADSOFT_CUSTOM,     "contacts",            "contact",          ""},
};

void ReadTexts(BroadSoftContact& contact, pugi::xml_node node)
{
    for (const pugi::xml_node& child : node.children())
        for (const auto& [element, text] : kTexts)
            if (strcmp(child.name(), element) == 0)
                contact.*text = CommonAPI_TrimWhitespaceFromString(child.child_value(), TRIM_BOTH);
}

std::shared_ptr<const BroadSoftContact> ContactOf(pugi::xml_node node, ContactBroadSoftType type)
{
    const auto contact = std::make_shared<BroadSoftContact>();
    contact->type = type;
    ReadTexts(*contact, node);
    ReadTexts(*contact, node.child("additionalDetails"));
    const std::string &first = contact->firstName, &last = contact->lastName;
    if (!first.empty() || !last.empty())
        contact->name = first.empty() || last.empty() ? first + last : first + "," + last;
    return contact;
}

}

bool MyLoadData(const pugi::xml_document& document, XsiPage* page)
{
    const pugi::xml_node root = document.document_element();
    const auto kind = std::find_if(std::begin(kKinds), std::end(kKinds),
                                   [&](const auto& each) { return strcmp(root.name(), each.root) == 0; });
    if (kind == std::end(kKinds))
        return false;
    const bool isBelowRoot = root.child(kind->inRoot) || !root.child(kind->list);
    const pugi::xml_node list = isBelowRoot ? root : root.child(kind->list);
    for (const pugi::xml_node& node : list.children(isBelowRoot ? kind->inRoot : kind->inList))
        page->contacts.push_back(ContactOf(node, kind->type));
    page->numberOfRecords = root.child("numberOfRecords").text().as_int();
    page->totalAvailableRecords = root.child("totalAvailableRecords").text().as_int();
    return true;
}

bool MyLoadData(const pugi::xml_document& document, XsiCustomList* list)
{
    const pugi::xml_node root = document.child("CustomContact");
    for (const pugi::xml_node& directory : root.children("directory"))
        if (const char* name = directory.child_value("name"); *name)
            list->names.push_back(name);
    return !root.empty();
}

}
