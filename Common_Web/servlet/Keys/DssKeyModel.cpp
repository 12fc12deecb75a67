#include "Keys/DssKeyModel.h"
#include <cstdlib>
#include "ContactLocalManager.h"
#include "PageAccounts.h"
#include "PageTools.h"
#include "PhoneNotices.h"
#include "RemotePhonebooks.h"
#include "StoredList.h"
#include "WholeFile.h"
#include "configParser.h"
#include "etlMessage.h"

// Which keys

bool DssKey_Model_Base::GetKeyIndexList(Key_Display* keys, DSSK_MODEL_TYPE set, int page)
{
    if (!keys || set < DSSK_MEMORY || set > DSSK_EXP)
        return false;
    int first = 1, last = set == DSSK_MEMORY ? 10 : set == DSSK_LINE ? GetAccountMax() : 14;
    keys->pageCount = 1;
    if (set == DSSK_EXP) {
        const int modules = AskThread(kPhone, PHONE_MSG_ENUM_EXTENSION).value_or(0);
        expKind = (modules >> 4 & 0x3F) == DMT_KMX1_MODULE ? 1 : 2;     // higher bits: a headset adapter
        keys->pageCount = modules & 0xF;
        first = 0;
        last = (expKind == 1 ? DSSKEYINFO::kSmallModuleKeys : DSSKEYINFO::kModuleKeys) - 1;
    }
    keys->page = page;
    keys->kind = set == DSSK_EXP && page > keys->pageCount ? 0 : 1;
    keys->indexList.clear();
    if (keys->kind) {
        keys->indexList.push_back(first);
        keys->indexList.push_back(last);
    }
    return true;
}

std::vector<int> KeysOf(const Key_Display& page)
{
    if (page.kind != 1 || page.indexList.size() != 2)
        return {page.indexList.begin(), page.indexList.end()};
    std::vector<int> keys;
    for (int key = *page.indexList.begin(); key <= page.indexList.back(); ++key)
        keys.push_back(key);
    return keys;
}

bool DssKey_Model_Base::GetDsskeyList(VNList<DssKey>* keys, DSSK_MODEL_TYPE set, Key_Display* which, int page)
{
    if (!keys || !which || which->kind == 0)
        return false;
    for (const int number : KeysOf(*which)) {
        DssKey key;
        key.keyIndex = number;
        if (!GetDsskey(&key, set, page, false))
            return false;
        keys->push_back(key);
    }
    return true;
}

// Types

bool DssKey_Model_Base::CheckSupportDKtype(DSSK_MODEL_TYPE set, DssKey_Type type)
{
    return IsKeyTypeOffered(type, set == DSSK_PROGRAM ? ON_SOFT_KEYS : ON_WEB);
}

bool DssKey_Model_Base::IsBroadsoftDKtype(DssKey_Type type) { return HasTrait(type, OF_SERVER); }

bool DssKey_Model_Base::GetDKtypeList(VNList<DssKey_Type>* types, DSSK_MODEL_TYPE set)
{
    if (!types || set < DSSK_MEMORY || set > DSSK_EXP)
        return false;
    for (const KeyType& type : kKeyTypes)
        if (CheckSupportDKtype(set, type.id))
            types->push_back(type.id);
    return true;
}

// Parameters of a key

bool DssKey_Model_Base::CheckSupportParamer(DSSK_PARA_TYPE attribute, DSSK_MODEL_TYPE set)
{
    return attribute >= DSSK_PARA_VALUE && attribute <= DSSK_PARA_EXTENSION && set >= DSSK_MEMORY && set <= DSSK_EXP &&
           !(attribute == DSSK_PARA_LABEL && set == DSSK_MEMORY);
}

bool DssKey_Model_Base::EnableParamer(DSSK_PARA_TYPE attribute, DSSK_MODEL_TYPE set, DssKey_Type type, int keyIndex)
{
    switch (attribute) {
        case DSSK_PARA_VALUE: return EnableValue(set, type, keyIndex);
        case DSSK_PARA_LINE: return EnableLine(set, type, keyIndex);
        case DSSK_PARA_LABEL: return EnableLabel(set, type, keyIndex);
        case DSSK_PARA_EXTENSION: return EnableExtension(set, type, keyIndex);
        default: return false;
    }
}

bool DssKey_Model_Base::EnableValue(DSSK_MODEL_TYPE set, DssKey_Type type, int)
{
    return HasTrait(type, TAKES_VALUE) && !(type == DSSKEY_FORWARD && set == DSSK_PROGRAM);
}

bool DssKey_Model_Base::EnableLine(DSSK_MODEL_TYPE, DssKey_Type type, int)
{
    return HasTrait(type, TAKES_LINE | TAKES_GROUP);
}

bool DssKey_Model_Base::EnableExtension(DSSK_MODEL_TYPE, DssKey_Type type, int)
{
    return HasTrait(type, TAKES_EXTENSION);
}

bool DssKey_Model_Base::EnableLabel(DSSK_MODEL_TYPE set, DssKey_Type type, int keyIndex)
{
    if (HasTrait(type, LABELS_ITSELF))
        return false;
    switch (set) {
        case DSSK_LINE:
        case DSSK_EXP: return true;
        case DSSK_PROGRAM: return keyIndex != -1 && keyIndex <= 4;
        default: return false;
    }
}

// Choices

bool DssKey_Model_Base::IsAttrWithList(DssKey_Type, DSSK_PARA_TYPE attribute, DSSK_MODEL_TYPE)
{
    return attribute == DSSK_PARA_LINE;
}

bool DssKey_Model_Base::IsLineWithGroupList(DssKey_Type type) { return HasTrait(type, TAKES_GROUP); }

bool DssKey_Model_Base::GetAttrListByDKtype(VNList<KeyValue>* list, DssKey_Type type, DSSK_PARA_TYPE attribute,
                                            bool enabled)
{
    if (attribute == DSSK_PARA_VALUE)
        return GetValueListByDKtype(list, type);
    return attribute == DSSK_PARA_LINE && GetLineListByDKtype(list, type, enabled);
}

bool DssKey_Model_Base::GetValueListByDKtype(VNList<KeyValue>*, DssKey_Type) { return false; }

static bool Append(VNList<KeyValue>* list, const std::vector<std::string>& texts)
{
    if (!list)
        return false;
    int key = 0;
    for (const std::string& text : texts)
        list->push_back({key++, text});
    return true;
}

bool DssKey_Model_Base::GetLineListByDKtype(VNList<KeyValue>* list, DssKey_Type type, bool enabled)
{
    if (!enabled)
        return Append(list, {"N/A"});
    switch (type) {
        case DSSKEY_XMLGROUP: return GetXMLGroupList(list);
        case DSSKEY_HISTORY: return GetHistoryList(list);
        case DSSKEY_LOCALGROUP: return GetLocalGroupList(list);
        case DSSKEY_BROADSOFTGROUP: return GetBsftGroupList(list);
        case DSSKEY_NETWORKCALLLOGGROUP: return GetNetworkCalllogList(list);
        default: return GetAccoutList(list, false);
    }
}

bool DssKey_Model_Base::GetAccoutList(VNList<KeyValue>* list, bool withAuto)
{
    if (!list)
        return false;
    if (withAuto)
        list->push_back({-1, "Auto"});
    for (int account = 0; account < GetAccountMax(); ++account)
        list->push_back({account, "Line " + std::to_string(account + 1)});
    return true;
}

bool DssKey_Model_Base::GetLocalGroupList(VNList<KeyValue>* list)
{
    ContactGroupSimpleListData groups;
    NS_DIRECTORY::CContactLocalManager::GetInstance()->GetGroupSimpleList(&groups);
    std::vector<std::string> names;
    for (const ContactGroupSimpleData& group : groups.items)
        if (group.id != kBlacklist)
            names.push_back(group.name);
    return Append(list, names);
}

bool DssKey_Model_Base::GetXMLGroupList(VNList<KeyValue>* list)
{
    if (!list)
        return false;
    const LoadedList phonebooks = LoadList(kRemoteBookList);
    int row = 0;                                // also counts rows without a phonebook, as the phone does
    for (const pugi::xml_node& phonebook : phonebooks.entries.children("item")) {
        if (const std::string name = phonebook.attribute(kRemoteBookName).value(); !name.empty())
            list->push_back({row, name});
        ++row;
    }
    return list->size() > 0 || Append(list, {"N/A"});
}

static bool IsOn(const char* key) { return configParser_GetConfigString(key) == "1"; }

bool DssKey_Model_Base::GetHistoryList(VNList<KeyValue>* list)
{
    std::vector<std::string> names = {"Local History"};
    if (IsOn("BSFTActive") && IsOn("NetworkCalllogSwitch"))
        names.push_back("Network CallLog");
    return Append(list, names);
}

bool DssKey_Model_Base::GetNetworkCalllogList(VNList<KeyValue>* list) { return Append(list, {"NetCalllog"}); }

bool DssKey_Model_Base::GetBsftGroupList(VNList<KeyValue>* list)
{
    static constexpr struct { const char *isOn, *name; } kDirectories[] = {
        {"BsftGroup", "NetworkDirectoryGroupDisplayname"},
        {"BsftEnterprise", "NetworkDirectoryEnterpriseDisplayname"},
        {"BsftGroupCommon", "NetworkDirectoryGroupCommonDisplayname"},
        {"BsftEnterpriseCommon", "NetworkDirectoryEnterpriseCommonDisplayname"},
        {"BsftPersonal", "NetworkDirectoryPersonalDisplayname"}};
    for (const char* key : {"AccountBroadsoftXSIHostAddr", "AccountBroadsoftXSIPort", "AccountBroadsoftXSIPassword"})
        if (configParser_GetConfigString(configParser_GetAccountConfigName(key, 0)).empty())
            return Append(list, {"N/A"});
    std::vector<std::string> names = {"All Contacts"};
    for (const auto& directory : kDirectories)
        if (IsOn(directory.isOn))
            names.push_back(configParser_GetConfigString(directory.name));
    if (IsOn("BsftCustom")) {
        VNList<std::string> custom;
        String2List(custom, configParser_GetConfigString("BsftCustomListUse"), ',');
        names.insert(names.end(), custom.begin(), custom.end());
    }
    return Append(list, names);
}

// The phone

// Reads the phone's file: "1?=200?=Bob?=*8$2?=201...": the number of the key, value, label and extension.
bool DssKey_Model_Base::GetBlfListDssKey(DssKey* key, DSSK_MODEL_TYPE set)
{
    if (!key)
        return false;
    VNList<std::string> entries;
    String2List(entries, ReadWholeFile("/tmp/tmpBLFListValues").value_or(""), '$');
    const int number = set == DSSK_EXP ? key->keyIndex + 1 : key->keyIndex;
    Dsskey_Attr* const attributes[] = {&key->value, &key->label, &key->extension};
    for (Dsskey_Attr* attribute : attributes)
        attribute->text.clear();
    for (const std::string& entry : entries) {
        if (atoi(entry.c_str()) != number)
            continue;
        VNList<std::string> parts;
        String2List(parts, entry, '?');
        int place = -1;
        for (const std::string& part : parts) {
            if (place >= 0 && place < int(std::size(attributes)) && !part.empty())
                attributes[place]->text = part.substr(1);
            ++place;
        }
        break;
    }
    return true;
}

void DssKey_Model_Base::SendMessage(DSSK_MODEL_TYPE set, const std::string& changedKeys, int page)
{
    if (set == DSSK_PROGRAM)
        return ToAll(ST_PROGRAMKEY).Send();
    ToAll(ST_DSSKEY_CHANGED).Send();
    const bool isModule = set == DSSK_EXP;
    msgBroadpostThreadMsgEx(BROAD_MSG_CONFIG_CHANGE, isModule ? ST_EXPKEY : ST_DSSKEY, isModule ? page - 1 : 0,
                            int(changedKeys.size()) + 1, changedKeys.c_str());
}
