/*
 * Turns the XML that a remote phonebook sends into a page of items. MyLoadDataFromFile reads the
 * file, and MyLoadData picks a parser by the name of the root element. The parser walks the root's
 * children in document order and hands each known element to Add with a parse function for its
 * kind. Nothing here clears the page, so items are appended to what it already holds. A page is
 * written to only once a known root has been found.
 */
#include "RemoteParsers.h"

#include "CommonAPI.h"
#include "XmlFile.h"
#include "trace.h"

namespace NS_DIRECTORY {

namespace {

// Items. The parsers return false for an item without a name, which is skipped.

std::string TextOf(pugi::xml_node node, const char* name = "")
{
    // With no name the node's own text is read, otherwise that of its first child of that name. A
    // missing child gives an empty string, not null.
    return CommonAPI_TrimString(*name ? node.child_value(name) : node.child_value(), " ", TRIM_BOTH);
}

template <class Link>
bool ParseLink(Link& link, pugi::xml_node node, const char* name)
{
    link.name = TextOf(node, name);
    link.url = TextOf(node, "URL");
    return !link.name.empty();
}

bool MyParseMenuChildren(ContactRemoteMenu& menu, pugi::xml_node node) { return ParseLink(menu, node, "Name"); }
bool ParseSoftKeyNode(ContactRemoteHotKey& key, pugi::xml_node node) { return ParseLink(key, node, "Name"); }
bool ParsePageKeyNode(ContactRemotePageKey& key, pugi::xml_node node) { return ParseLink(key, node, "Item"); }

bool MyParseUnitChildren(ContactRemoteUnit& unit, pugi::xml_node node)
{
    unit.name = TextOf(node, "Name");
    // An entry may repeat Telephone; blank ones are skipped, so the numbers close up.
    for (const pugi::xml_node& telephone : node.children("Telephone"))
        if (const std::string number = TextOf(telephone); !number.empty())
            unit.numbers.push_back(number);
    return !unit.name.empty();
}

bool MyParseMenuNode(ContactRemoteMenu& menu, pugi::xml_node node)
{
    // A menu without the attribute is accepted with an empty name, whereas Name="" rejects it. The
    // two cases differ only in whether the attribute exists.
    const pugi::xml_attribute name = node.attribute("Name");
    menu.name = name.value();
    return !name || !menu.name.empty();
}

bool MyParseUnitNode(ContactRemoteUnit& unit, pugi::xml_node node)      // of a book, where it may have only numbers
{
    unit.name = node.attribute("Name").value();
    // Gaps are not kept: Phone1="12" and Phone3="14" give the numbers 12 and 14. A missing
    // attribute reads as "", so the test of the first character also covers it.
    for (const char* phone : {"Phone1", "Phone2", "Phone3"})
        if (const char* number = node.attribute(phone).value(); *number)
            unit.numbers.push_back(number);
    return true;
}

template <class Kind>
bool Add(ContactRemotePage& page, pugi::xml_node node, bool (*parse)(Kind& item, pugi::xml_node node))
{
    // The item is created as its own kind and stored as a shared pointer, so that one list can
    // hold menus, units and keys in order.
    const auto item = std::make_shared<Kind>();
    const bool counts = parse(*item, node);
    // The name is cut after the parse function has judged it, so acceptance depends on the full
    // name.
    item->name = CommonAPI_CutText(item->name);
    if (counts)
        page.items.push_back(item);
    return counts;
}

// Pages

class CContactRemoteParserBase {
public:
    virtual ~CContactRemoteParserBase() = default;
    virtual void Parse(ContactRemotePage& page, pugi::xml_node root) const = 0;
};

class CContactRemoteMenuParser : public CContactRemoteParserBase {
    void Parse(ContactRemotePage& page, pugi::xml_node root) const override
    {
        for (const pugi::xml_node& node : root.children()) {
            const std::string element = node.name();
            if (element == "MenuItem")
                Add(page, node, MyParseMenuChildren);
            else if (element == "SoftKeyItem")
                Add(page, node, ParseSoftKeyNode);
        }
    }
};

class CContactRemoteUnitParser : public CContactRemoteParserBase {
    void Parse(ContactRemotePage& page, pugi::xml_node root) const override
    {
        for (const pugi::xml_node& node : root.children()) {
            const std::string element = node.name();
            // The order of the items follows the file, whichever of the three elements comes next.
            // A MenuItem here is a page key, named by its Item child, and not a menu as in the
            // menu parser.
            if (element == "DirectoryEntry")
                Add(page, node, MyParseUnitChildren);
            else if (element == "SoftKeyItem")
                Add(page, node, ParseSoftKeyNode);
            else if (element == "MenuItem")
                Add(page, node, ParsePageKeyNode);
        }
    }
};

class CContactRemoteMixedParser : public CContactRemoteParserBase {
    void Parse(ContactRemotePage& page, pugi::xml_node root) const override
    {
        page.isBook = true;
        // The book is flattened: a menu is followed by its units, and a unit belongs to the last
        // menu before it. A rejected menu takes its units with it, as they would otherwise fall
        // under the menu before.
        for (const pugi::xml_node& menu : root.children("Menu"))
            if (Add(page, menu, MyParseMenuNode))
                for (const pugi::xml_node& unit : menu.children("Unit"))
                    Add(page, unit, MyParseUnitNode);
    }
};

// Parses a page by the parser that was chosen last.
class CContactRemoteParserDelegator {
public:
    void ToMenuParser() { m_parser = std::make_unique<CContactRemoteMenuParser>(); }
    void ToUnitParser() { m_parser = std::make_unique<CContactRemoteUnitParser>(); }
    void ToMixedParser() { m_parser = std::make_unique<CContactRemoteMixedParser>(); }
    void Parse(ContactRemotePage& page, pugi::xml_node root) const
    {
        page.title = CommonAPI_CutText(root.child_value("Title"));
        m_parser->Parse(page, root);
    }

private:
    // Empty until one of the To methods has run, so one of them must be called before Parse.
    std::unique_ptr<const CContactRemoteParserBase> m_parser;
};

}

pugi::xml_node FindRootNodeByMask(const pugi::xml_document& document, const std::string& mask)
{
    // Compares the end of the name, so "MyIPPhoneMenu" matches "IPPhoneMenu" whatever its prefix.
    // The size check comes first because the subtraction would wrap around for a shorter name.
    // Without a match the node returned is null.
    return document.find_child([&](const pugi::xml_node& root) {
        const std::string name = root.name();
        return name.size() >= mask.size() && name.compare(name.size() - mask.size(), mask.size(), mask) == 0;
    });
}

bool MyLoadData(const pugi::xml_document& document, ContactRemotePage* page)
{
    const struct {
        pugi::xml_node root;
        void (CContactRemoteParserDelegator::*choose)();
    } kinds[] = {
        {FindRootNodeByMask(document, "IPPhoneMenu"),      &CContactRemoteParserDelegator::ToMenuParser},
        {FindRootNodeByMask(document, "IPPhoneDirectory"), &CContactRemoteParserDelegator::ToUnitParser},
        {FindRootNodeByMask(document, "IPPhoneBook"),      &CContactRemoteParserDelegator::ToMixedParser},
    };
    CContactRemoteParserDelegator parser;
    for (const pugi::xml_node& node : document.children())              // the first root of a known kind counts
        for (const auto& [root, choose] : kinds)
            if (node == root) {
                (parser.*choose)();
                parser.Parse(*page, root);
                return true;
            }
    return false;
}

bool MyLoadDataFromFile(const std::string& localFile, ContactRemotePage* page)
{
    pugi::xml_document document;
    const pugi::xml_parse_result result = ReadXmlFile(document, localFile);
    if (result && MyLoadData(document, page))
        return true;
    // Reached both when the file cannot be parsed and when it is sound XML without a known root.
    app_log(MODULE_CONTACTS, 4, "a remote phonebook has sent no phonebook page: %s\n", result.description());
    return false;
}

}
