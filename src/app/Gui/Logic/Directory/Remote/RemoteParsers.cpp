#include "RemoteParsers.h"

#include <algorithm>
#include <cstring>
#include "CommonAPI.h"
#include "trace.h"

namespace NS_DIRECTORY {

namespace {

using Items = std::vector<std::shared_ptr<ContactRemoteItemBase>>;

std::string TextOf(pugi::xml_node node, const char* name)
{
    return CommonAPI_TrimString(node.child_value(name), " ", TRIM_BOTH);
}

void Add(Items& items, std::shared_ptr<ContactRemoteItemBase> item)
{
    if (!item->name.empty())
        items.push_back(std::move(item));
}

template <class Link>
void AddLink(Items& items, pugi::xml_node node, const char* name)
{
    const auto link = std::make_shared<Link>();
    link->name = TextOf(node, name);
    link->url = TextOf(node, "URL");
    Add(items, link);
}

void AddUnit(Items& items, pugi::xml_node node)
{
    const auto unit = std::make_shared<ContactRemoteUnit>();
    unit->name = TextOf(node, "Name");
    for (const pugi::xml_node& telephone : node.children("Telephone"))
        if (const std::string number = CommonAPI_TrimString(telephone.child_value(), " ", TRIM_BOTH); !number.empty())
            unit->numbers.push_back(number);
    Add(items, unit);
}

// Menus and units by name, then the keys in the order of the page.
void Sort(Items::iterator first, Items::iterator last)
{
    const auto keys = std::stable_partition(
        first, last, [](const auto& item) { return item->GetType() == REMOTE_MENU || item->GetType() == REMOTE_UNIT; });
    std::stable_sort(first, keys, [](const auto& a, const auto& b) { return a->name < b->name; });
}

void ParseMenuPage(ContactRemotePage& page, pugi::xml_node root)
{
    for (const pugi::xml_node& node : root.children()) {
        const std::string element = node.name();
        if (element == "MenuItem")
            AddLink<ContactRemoteMenu>(page.items, node, "Name");
        else if (element == "SoftKeyItem")
            AddLink<ContactRemoteHotKey>(page.items, node, "Name");
    }
    Sort(page.items.begin(), page.items.end());
}

void ParseUnitPage(ContactRemotePage& page, pugi::xml_node root)
{
    for (const pugi::xml_node& node : root.children()) {
        const std::string element = node.name();
        if (element == "DirectoryEntry")
            AddUnit(page.items, node);
        else if (element == "SoftKeyItem")
            AddLink<ContactRemoteHotKey>(page.items, node, "Name");
        else if (element == "MenuItem")
            AddLink<ContactRemotePageKey>(page.items, node, "Item");
    }
    Sort(page.items.begin(), page.items.end());
}

void ParseBook(ContactRemotePage& page, pugi::xml_node root)
{
    page.isBook = true;
    for (const pugi::xml_node& node : root.children("Menu")) {
        const auto menu = std::make_shared<ContactRemoteMenu>();
        menu->name = node.attribute("Name").value();
        if (menu->name.empty())
            continue;
        page.items.push_back(menu);
        const size_t first = page.items.size();
        for (const pugi::xml_node& entry : node.children("Unit")) {
            const auto unit = std::make_shared<ContactRemoteUnit>();
            unit->name = entry.attribute("Name").value();
            for (const char* phone : {"Phone1", "Phone2", "Phone3"})
                if (const char* number = entry.attribute(phone).value(); *number)
                    unit->numbers.push_back(number);
            page.items.push_back(unit);
        }
        Sort(page.items.begin() + first, page.items.end());
    }
}

constexpr struct {
    const char* rootEnd;
    void (*parse)(ContactRemotePage& page, pugi::xml_node root);
} kKinds[] = {{"IPPhoneMenu", ParseMenuPage}, {"IPPhoneDirectory", ParseUnitPage}, {"IPPhoneBook", ParseBook}};

bool EndsWith(const char* text, const char* end)
{
    const size_t length = strlen(text), endLength = strlen(end);
    return length >= endLength && strcmp(text + length - endLength, end) == 0;
}

}

bool MyLoadData(const pugi::xml_document& document, ContactRemotePage* page)
{
    for (const pugi::xml_node& root : document.children())
        for (const auto& [rootEnd, parse] : kKinds)
            if (EndsWith(root.name(), rootEnd)) {
                page->title = root.child_value("Title");
                parse(*page, root);
                return true;
            }
    return false;
}

bool MyLoadDataFromFile(const std::string& localFile, ContactRemotePage* page)
{
    pugi::xml_document document;
    const pugi::xml_parse_result result = document.load_file(localFile.c_str());
    if (result && MyLoadData(document, page))
        return true;
    app_log(MODULE_CONTACTS, 4, "a remote phonebook sends another page: %s\n", result.description());
    return false;
}

}
