// The lists that the phone keeps in XML files, and the one way to read and to change them. Any thread of any process.
//
// A file may be damaged by a power cut, an editor or another version. Then its readable entries are recovered, and the
// rest comes from a new phone's file. The repaired file replaces the damaged one, which is kept as PATH.bad. The idle
// screen reports the damage until the user has seen the report; then the copy becomes PATH.bad1, PATH.bad2 and so on.
// So a reader always gets a list, and a change writes back all entries that could be read.
#pragma once
#include <functional>
#include <memory>
#include <string>
#include <vector>
#include <pugixml.hpp>

// LIST_OF_PLACES and LIST_OF_NAMES have at least the entries of a new phone.
enum ListKind : int {
    LIST_OF_USER,                               // any number of entries
    LIST_OF_PLACES,                             // the place of an entry says which key or row it is for
    LIST_OF_ANY_LENGTH,                         // like LIST_OF_PLACES, but may be shorter, such as a list of keys
    LIST_OF_NAMES,                              // "id_name", or else the element's name, says what an entry is for
};

struct StoredList {
    const char* path;                           // below "/config/"; a new phone's file is in "/phone/factory/"
    const char* entry;                          // path of an entry's element in the file; "*": any name
    ListKind kind;
    const char* content;                        // what the user calls it
};

struct LoadedList {
    std::unique_ptr<std::string> text;          // the document points into it
    pugi::xml_document document;
    pugi::xml_node entries;                     // their parent element, never null
    bool isWhole = true;                        // false: the file is missing, or was damaged until now
};
LoadedList LoadList(const StoredList& list);    // only for reading; ChangeList changes a list

// Phone and web pages change the same lists. `change` gets the current entries, and the list is locked until they are
// stored. So no change is lost, and of two changes to the same thing the later one wins. A missing file is always
// created.
enum ListChange : int { LIST_UNCHANGED, LIST_STORED, LIST_NOT_WRITTEN };
ListChange ChangeList(const StoredList& list, const std::function<void(pugi::xml_node entries)>& change);

// The entry at this index, from 0, of a list whose entries are called "item"; an empty one when there is none.
pugi::xml_node ItemAt(pugi::xml_node entries, int place);

// Sets the attribute. A new one comes behind the others.
template <class Value>
void SetAttribute(pugi::xml_node entry, const char* name, const Value& value)
{
    pugi::xml_attribute attribute = entry.attribute(name);
    (attribute ? attribute : entry.append_attribute(name)) = value;
}

// Whether an XML file from elsewhere could take the place of the phone's own with the same name.
bool IsUsableXml(const std::string& file);

std::vector<std::string> DamagedContents();     // not yet seen by the user
void SetDamageSeen();

constexpr StoredList
    kContactList{"/config/data/contact_list.xml", "root_contact/contact", LIST_OF_USER, "contacts"},
    kGroupList{"/config/data/contact_group_list.xml", "root_group/group", LIST_OF_USER, "contact groups"},
    kMessageList{"/config/data/text_message_list.xml", "root_message/item", LIST_OF_USER, "text messages"},
    kCallList{"/config/data/call_data.xml", "call_data/list/item", LIST_OF_USER, "call history"},
    kCallServerList{"/config/data/broadsoft_calllog_list.xml", "*/*/item", LIST_OF_PLACES, "call log servers"},
    kHeadsetList{"/config/data/bluetoothconfig.xml", "bluetooth/device", LIST_OF_USER, "headsets"},
    kDoorPhoneList{"/config/data/doorphone_list.xml", "doorphone/item", LIST_OF_USER, "door phones"},
    kCameraList{"/config/data/ipcameradata.xml", "IPCamera/item", LIST_OF_NAMES, "cameras"},
    kFavoriteList{"/config/data/favorite_setting.xml", "root_favorite_set/item", LIST_OF_NAMES, "shown directories"},
    kSearchList{"/config/data/super_search.xml", "root_super_search/item", LIST_OF_NAMES, "searched directories"},
    kTimeZoneList{"/config/data/AutoDST.xml", "DSTData/DST", LIST_OF_ANY_LENGTH, "time zones"},
    kLineKeyList{"/config/data/linekey.xml", "dsskey/item", LIST_OF_ANY_LENGTH, "line keys"},
    kMemoryKeyList{"/config/data/memkey.xml", "dsskey/item", LIST_OF_ANY_LENGTH, "memory keys"},
    kModuleKeyList{"/config/data/expkey0.xml", "dsskey/item", LIST_OF_ANY_LENGTH, "keys of a module"},
    kRemoteBookList{"/config/data/remote_phonebook_list.xml", "root_remote_phonebook/item", LIST_OF_PLACES,
                    "remote phonebooks"},
    kReplaceRuleList{"/config/data/DialPlan.xml", "dialrule/Data", LIST_OF_USER, "replace rules"},
    kDialNowList{"/config/data/DialNow.xml", "dialnow/Data", LIST_OF_USER, "dial-now rules"},
    kBlockedList{"/config/data/DialBlock.xml", "dialblock/data", LIST_OF_USER, "blocked numbers"},
    kIdleKeyList{"/config/data/programkey.xml", "programkey/item", LIST_OF_PLACES, "programmable keys"},
    kSoftKeyList{"/config/softkey/Talking.xml", "*/*", LIST_OF_NAMES, "soft keys"};

inline constexpr const StoredList* kStoredLists[] = {
    &kContactList,  &kGroupList,  &kMessageList,  &kCallList,       &kCallServerList,  &kHeadsetList, &kDoorPhoneList,
    &kCameraList,   &kFavoriteList, &kSearchList, &kTimeZoneList,   &kLineKeyList,     &kMemoryKeyList,
    &kModuleKeyList, &kRemoteBookList, &kReplaceRuleList, &kDialNowList, &kBlockedList, &kIdleKeyList, &kSoftKeyList};

// For lists that have several files, such as one for each module: the list in the file `path`.
inline StoredList ListAt(StoredList list, const std::string& path)
{
    list.path = path.c_str();
    return list;
}
