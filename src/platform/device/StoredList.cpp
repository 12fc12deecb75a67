#include "StoredList.h"

#include <unistd.h>
#include <algorithm>
#include <cctype>
#include <cstring>
#include <filesystem>
#include <set>
#include "ProcessLock.h"
#include "WholeFile.h"
#include "XmlFile.h"
#include "etlMessage.h"
#include "messages.h"
#include "trace.h"

namespace fs = std::filesystem;

namespace {

constexpr char kUnreadable[] = "unreadable";    // placeholder for an unreadable entry

// The element around the entries; makes it when `create` is set.
pugi::xml_node FindEntriesParent(pugi::xml_node node, const StoredList& list, bool create = false)
{
    const char* name = list.entry;
    for (const char* end; (end = strchr(name, '/')); name = end + 1) {
        const std::string element(name, end);
        const pugi::xml_node child = element == "*" ? node.first_child() : node.child(element.c_str());
        node = child || !create ? child : node.append_child(element.c_str());
    }
    return node;
}

// The list of a new phone, which may be empty.
LoadedList FreshList(const StoredList& list)
{
    LoadedList fresh;
    if (!ReadXmlFile(fresh.document, std::string("/phone/factory") + (list.path + strlen("/config"))))
        fresh.document = NewXmlFile();
    fresh.entries = FindEntriesParent(fresh.document, list, true);
    return fresh;
}

// Reading what is damaged

// The element names of the list's entries.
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

// Whether there is an entry between `from` and `to` whose element name is damaged.
bool HasDamagedEntry(const std::string& text, size_t from, size_t to)
{
    const size_t at = text.find('<', from);
    return at < to && !strchr("/!", text[at + 1]);
}

// Adds all entries, parsing each one separately.
void RecoverEntries(pugi::xml_node entries, const std::string& text, const std::string& name)
{
    const std::string closing = "</" + name + ">";
    const size_t list = FindElement(text, entries.name());
    size_t at = FindElement(text, name);
    if (list < at && HasDamagedEntry(text, text.find('>', list), at))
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
        if (HasDamagedEntry(part, end, part.size()))
            entries.append_child(kUnreadable);
    }
}

// Replaces each unreadable entry by the new phone's in the same place, or by an empty one. Appends missing ones.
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

// Adds missing entries, and the content of empty ones, such as the keys of a call state.
void AddNames(pugi::xml_node entries, pugi::xml_node fresh)
{
    constexpr char kName[] = "id_name";
    for (const pugi::xml_node& own : fresh.children()) {
        const pugi::xml_attribute id = own.attribute(kName);
        pugi::xml_node entry = id ? entries.find_child_by_attribute(kName, id.value()) : entries.child(own.name());
        if (!entry)
            entries.append_copy(own);
        else if (!entry.first_child())
            for (const pugi::xml_node& part : own.children())
                entry.append_copy(part);
    }
}

// Adds what a new phone has and the file lacks.
void AddMissingEntries(const StoredList& list, pugi::xml_node entries)
{
    const LoadedList fresh = list.kind == LIST_OF_USER ? LoadedList() : FreshList(list);
    if (list.kind == LIST_OF_PLACES || list.kind == LIST_OF_ANY_LENGTH)
        FillPlaces(entries, fresh.entries, strrchr(list.entry, '/') + 1);
    while (entries.remove_child(kUnreadable)) {}
    if (list.kind == LIST_OF_NAMES)
        AddNames(entries, fresh.entries);
}

LoadedList RecoverList(const StoredList& list, const std::string& text, pugi::xml_node damaged)
{
    LoadedList recovered = FreshList(list);
    const std::vector<std::string> names = NamesOf(list, recovered);
    recovered.entries.remove_children();
    for (pugi::xml_node from = damaged, to = recovered.entries; from.parent(); from = from.parent(), to = to.parent()) {
        if (from.first_attribute())
            to.remove_attributes();
        for (const pugi::xml_attribute& attribute : from.attributes())
            to.append_copy(attribute);
    }
    const std::string root = recovered.document.document_element().name();
    if (FindElement(text, root) != std::string::npos || text.find("</" + root) != std::string::npos)
        for (const std::string& name : names)
            RecoverEntries(recovered.entries, text, name);
    return recovered;
}

// `loaded` keeps the text, since its document points into it.
bool ParseList(const StoredList& list, std::string text, LoadedList& loaded)
{
    loaded.text = std::make_unique<std::string>(std::move(text));
    const bool isXml = loaded.document.load_buffer_inplace(loaded.text->data(), loaded.text->size(),
                                                           pugi::parse_default, pugi::encoding_utf8);
    loaded.entries = FindEntriesParent(loaded.document, list);
    return isXml && loaded.entries;
}

// False if the file is damaged: then `loaded` is repaired, but not the file.
bool Read(const StoredList& list, LoadedList& loaded)
{
    if (access(list.path, F_OK) != 0) {
        loaded = FreshList(list);
        loaded.isWhole = false;
        return true;
    }
    const bool isWhole = ParseList(list, ReadXmlText(list.path), loaded);
    if (!isWhole)
        loaded = RecoverList(list, ReadXmlText(list.path), loaded.entries);
    if (!isWhole || list.kind != LIST_OF_ANY_LENGTH)
        AddMissingEntries(list, loaded.entries);
    if (!isWhole && !loaded.entries.first_child())
        loaded = FreshList(list);
    return isWhole;
}

constexpr char kDamagedEnding[] = ".bad";

// Renames the copy of an earlier damage instead of replacing it: it may hold entries that have been missing since.
void NumberDamagedCopy(const std::string& aside)
{
    constexpr int kMaxCopies = 9;               // a server may send the same damaged file each day
    int number = 1;
    while (number < kMaxCopies && access((aside + std::to_string(number)).c_str(), F_OK) == 0)
        ++number;
    PutInPlace(aside, aside + std::to_string(number));
}

bool KeepDamagedCopy(const std::string& path)
{
    const std::string aside = path + kDamagedEnding;
    std::error_code error;
    if (fs::equivalent(path, aside, error))     // the last repair failed and left this link
        return true;
    NumberDamagedCopy(aside);
    return link(path.c_str(), aside.c_str()) == 0;
}

void ReportDamage(const StoredList& list)
{
    msgPostMsgToThreadEx(msgGetThreadByName("app_phoneui"), PHONE_MSG_LIST_DAMAGED, 0, 0,
                         static_cast<int>(strlen(list.content)) + 1, list.content);
}

std::vector<fs::path> FindDamagedCopies()
{
    static constexpr const char* kFolders[] = {"/config/data", "/config/softkey", "/config/user", "/config/user/voip",
                                               "/config/system"};
    std::vector<fs::path> files;
    std::error_code error;
    for (const char* folder : kFolders)
        for (const fs::directory_entry& entry : fs::directory_iterator(folder, error))
            if (entry.path().extension() == kDamagedEnding)
                files.push_back(entry.path());
    return files;
}

// The list in this file. Each expansion module has a file of its own, and each group of call states.
const StoredList* ListOf(const fs::path& file)
{
    std::string name = file.filename();
    std::replace_if(name.begin(), name.end(), [](unsigned char c) { return std::isdigit(c); }, '0');
    const auto isIts = [&](const StoredList* list) {
        const fs::path path = list->path;
        return path.parent_path().filename() == file.parent_path().filename() &&
               (path.filename() == name || list == &kSoftKeyList);
    };
    const auto* const list = std::find_if(std::begin(kStoredLists), std::end(kStoredLists), isIts);
    return list == std::end(kStoredLists) ? nullptr : *list;
}

}

LoadedList LoadList(const StoredList& list)
{
    LoadedList loaded;
    if (Read(list, loaded))
        return loaded;
    const ProcessLock lock("XmlFile");          // no other process writes the file now
    if (Read(list, loaded))
        return loaded;
    loaded.isWhole = false;
    static std::set<std::string> told;          // files that could not be repaired: reported only once
    const bool isMended = KeepDamagedCopy(list.path) && SaveXmlFile(loaded.document, list.path);
    if (!isMended && !told.insert(list.path).second)
        return loaded;
    log_log(MODULE_SETTINGS, 3, "%s is damaged, %s\n", list.path,
            isMended ? "it is kept with the ending .bad" : "and it cannot be replaced");
    ReportDamage(list);
    return loaded;
}

ListChange ChangeList(const StoredList& list, const std::function<void(pugi::xml_node entries)>& change)
{
    const ProcessLock lock(list.path);
    const LoadedList loaded = LoadList(list);
    const std::string before = access(list.path, F_OK) == 0 ? XmlTextOf(loaded.document) : "";
    change(loaded.entries);
    if (XmlTextOf(loaded.document) == before)
        return LIST_UNCHANGED;
    return SaveXmlFile(loaded.document, list.path) ? LIST_STORED : LIST_NOT_WRITTEN;
}

pugi::xml_node ItemAt(pugi::xml_node entries, int place)
{
    for (const pugi::xml_node& item : entries.children("item"))
        if (place-- == 0)
            return item;
    return {};
}

bool IsUsableXml(const std::string& file)
{
    const StoredList* list = ListOf(file);
    LoadedList loaded;
    return list ? ParseList(*list, ReadXmlText(file), loaded) : bool(ReadXmlFile(loaded.document, file));
}

std::vector<std::string> DamagedContents()
{
    std::vector<std::string> contents;
    for (const fs::path& file : FindDamagedCopies()) {
        const StoredList* list = ListOf(fs::path(file).replace_extension());
        const bool isPasswords = file.stem() == "htpasswd";
        contents.push_back(list ? list->content : isPasswords ? "passwords" : "settings");
    }
    return contents;
}

void SetDamageSeen()
{
    for (const fs::path& file : FindDamagedCopies())
        NumberDamagedCopy(file);
}
