#include "StoredList.h"

#include <unistd.h>
#include <cstring>
#include <string>
#include <vector>
#include "ProcessLock.h"
#include "XmlFile.h"
#include "etlMessage.h"
#include "messages.h"
#include "trace.h"

namespace {

constexpr char kUnreadable[] = "unreadable";    // stands in the place of an entry that is

// The element around the entries; makes it when `create` is set.
pugi::xml_node Around(pugi::xml_node node, const StoredList& list, bool create = false)
{
    const char* name = list.entry;
    for (const char* end; (end = strchr(name, '/')); name = end + 1) {
        const std::string element(name, end);
        const pugi::xml_node child = element == "*" ? node.first_child() : node.child(element.c_str());
        node = child || !create ? child : node.append_child(element.c_str());
    }
    return node;
}

// That of a new phone, which may be empty.
LoadedList FreshList(const StoredList& list)
{
    LoadedList fresh;
    if (!ReadXmlFile(fresh.document, std::string("/phone/factory") + (list.path + strlen("/config"))))
        fresh.document = NewXmlFile();
    fresh.entries = Around(fresh.document, list, true);
    return fresh;
}

// Reading what is damaged

// How its entries are called.
std::vector<std::string> NamesOf(const StoredList& list, const LoadedList& fresh)
{
    const std::string name = strrchr(list.entry, '/') + 1;
    if (name != "*")
        return {name};
    std::vector<std::string> names;
    for (const pugi::xml_node& entry : fresh.entries.children())
        names.push_back(entry.name());
    return names;
}

// Where an element of this name begins.
size_t FindElement(const std::string& text, const std::string& name, size_t from = 0)
{
    size_t at = text.find("<" + name, from);
    while (at != std::string::npos && !strchr(" \t\n/>", text[at + 1 + name.size()]))
        at = text.find("<" + name, at + 1);
    return at;
}

// Whether an entry whose own name is damaged stands between two others.
bool HidesEntry(const std::string& text, size_t from, size_t to)
{
    const size_t at = text.find('<', from);
    return at < to && !strchr("/!", text[at + 1]);
}

// Adds all entries, each read by itself.
void Salvage(pugi::xml_node entries, const std::string& text, const std::string& name)
{
    const std::string closing = "</" + name + ">";
    const size_t list = FindElement(text, entries.name());
    size_t at = FindElement(text, name);
    if (list < at && HidesEntry(text, text.find('>', list), at))
        entries.append_child(kUnreadable);
    for (size_t next; at != std::string::npos; at = next) {
        next = FindElement(text, name, at + 1);
        const std::string part = text.substr(at, next - at);
        size_t end = part.find(closing);
        end = end == std::string::npos ? part.find("/>") + strlen("/>") : end + closing.size();
        pugi::xml_document entry;
        if (!entry.load_buffer(part.data(), end, pugi::parse_default, pugi::encoding_utf8)) {
            entries.append_child(kUnreadable);
            continue;
        }
        entries.append_copy(entry.first_child());
        if (HidesEntry(part, end, part.size()))
            entries.append_child(kUnreadable);
    }
}

// Each unreadable entry becomes the new phone's own in its place, or an empty one.
void FillPlaces(pugi::xml_node entries, pugi::xml_node fresh, const char* name)
{
    pugi::xml_node own = fresh.first_child();
    for (pugi::xml_node entry = entries.first_child(); entry; entry = entry.next_sibling(), own = own.next_sibling()) {
        if (entry.name() != std::string(kUnreadable))
            continue;
        const pugi::xml_node unreadable = entry;
        entry = own ? entries.insert_copy_before(own, entry) : entries.insert_child_before(name, entry);
        entries.remove_child(unreadable);
    }
    for (; own; own = own.next_sibling())
        entries.append_copy(own);
}

void AddNames(pugi::xml_node entries, pugi::xml_node fresh)
{
    constexpr char kName[] = "id_name";
    for (const pugi::xml_node& own : fresh.children())
        if (const pugi::xml_attribute name = own.attribute(kName);
            !(name ? entries.find_child_by_attribute(kName, name.value()) : entries.child(own.name())))
            entries.append_copy(own);
}

LoadedList Mended(const StoredList& list, const std::string& text, pugi::xml_node damaged)
{
    const LoadedList fresh = FreshList(list);
    LoadedList mended = FreshList(list);
    mended.entries.remove_children();
    for (pugi::xml_node from = damaged, to = mended.entries; from.parent(); from = from.parent(), to = to.parent()) {
        if (from.first_attribute())
            to.remove_attributes();
        for (const pugi::xml_attribute& attribute : from.attributes())
            to.append_copy(attribute);
    }
    const std::string root = mended.document.document_element().name();
    if (FindElement(text, root) != std::string::npos || text.find("</" + root) != std::string::npos)
        for (const std::string& name : NamesOf(list, fresh))
            Salvage(mended.entries, text, name);
    if (list.kind == LIST_OF_PLACES)
        FillPlaces(mended.entries, fresh.entries, strrchr(list.entry, '/') + 1);
    while (mended.entries.remove_child(kUnreadable)) {}
    if (!mended.entries.first_child())
        for (const pugi::xml_node& own : fresh.entries.children())
            mended.entries.append_copy(own);
    return mended;
}

// False when the file is damaged: the list is mended then, but not the file.
bool Read(const StoredList& list, LoadedList& loaded)
{
    if (access(list.path, F_OK) != 0) {
        loaded = FreshList(list);
        return true;
    }
    const std::string text = ReadXmlText(list.path);
    const bool isXml = loaded.document.load_buffer(text.data(), text.size(), pugi::parse_default, pugi::encoding_utf8);
    loaded.entries = Around(loaded.document, list);
    const bool isWhole = isXml && loaded.entries && (list.kind != LIST_OF_PLACES || loaded.entries.first_child());
    if (!isWhole)
        loaded = Mended(list, text, loaded.entries);
    if (list.kind == LIST_OF_NAMES)
        AddNames(loaded.entries, FreshList(list).entries);
    return isWhole;
}

bool KeepAside(const std::string& path)
{
    const std::string aside = path + ".bad";
    unlink(aside.c_str());
    return link(path.c_str(), aside.c_str()) == 0;
}

}

LoadedList LoadList(const StoredList& list)
{
    LoadedList loaded;
    if (Read(list, loaded))
        return loaded;
    const ProcessLock lock("XmlFile");          // nobody else writes the file now
    if (Read(list, loaded))
        return loaded;
    const bool isMended = KeepAside(list.path) && SaveXmlFile(loaded.document, list.path);
    log_log(MODULE_SETTINGS, 3, "%s is damaged, %s\n", list.path,
            isMended ? "it is kept with the ending .bad" : "and it cannot be replaced");
    if (isMended)
        msgPostMsgToThreadEx(msgGetThreadByName("app_phoneui"), PHONE_MSG_LIST_DAMAGED, 0, 0,
                             static_cast<int>(strlen(list.content)) + 1, list.content);
    loaded.isWhole = false;
    return loaded;
}
