#include <algorithm>
#include <charconv>
#include <optional>
#include "ContactLocalManager.h"
#include "KeyStore.h"
#include "Keys/DssKeyModel.h"
#include "PageAccounts.h"
#include "PageSettings.h"
#include "PhoneNotices.h"
#include "WholeFile.h"
#include "configParser.h"
#include "trace.h"

DssKey_Model_Base* GetModelInitObj()
{
    static Dsskey_M5X_Model model;
    return &model;
}

static KeySet SetOf(DSSK_MODEL_TYPE set)
{
    return set == DSSK_EXP ? KEYS_OF_MODULE : set == DSSK_PROGRAM ? KEYS_OF_IDLE_SCREEN : KEYS_OF_LINES;
}

static int PlaceOf(DSSK_MODEL_TYPE set, int keyIndex) { return set == DSSK_EXP ? keyIndex : keyIndex - 1; }

// Which keys and types

bool Dsskey_M5X_Model::GetKeyIndexList(Key_Display* keys, DSSK_MODEL_TYPE set, int page)
{
    constexpr int kMissingKey = 11;
    if (!DssKey_Model_Base::GetKeyIndexList(keys, set, page) || set == DSSK_EXP)
        return keys != nullptr;
    keys->indexList.clear();
    if (set == DSSK_MEMORY) {
        keys->kind = keys->pageCount = 0;
        keys->page = -1;
    } else if (set == DSSK_LINE) {
        keys->page = std::clamp(page, 1, kLineKeyPages);
        keys->pageCount = kLineKeyPages;
        keys->indexList.push_back((keys->page - 1) * kLineKeysOfPage + 1);
        keys->indexList.push_back(keys->page * kLineKeysOfPage);
    } else {
        keys->kind = 2;
        for (int key = 1; key <= 14; ++key)
            if (key != kMissingKey)
                keys->indexList.push_back(key);
    }
    return true;
}

static bool CanBeLocked(DSSK_MODEL_TYPE set, int type)
{
    return set == DSSK_LINE && (type == DSSKEY_LINE || type == DSSKEY_SHARELINE);
}

bool Dsskey_M5X_Model::EnableValue(DSSK_MODEL_TYPE set, DssKey_Type type, int keyIndex)
{
    return CanBeLocked(set, type) || DssKey_Model_Base::EnableValue(set, type, keyIndex);
}

bool Dsskey_M5X_Model::IsAttrWithList(DssKey_Type type, DSSK_PARA_TYPE attribute, DSSK_MODEL_TYPE set)
{
    return attribute == DSSK_PARA_LINE || (attribute == DSSK_PARA_VALUE && CanBeLocked(set, type));
}

bool Dsskey_M5X_Model::GetValueListByDKtype(VNList<KeyValue>* list, DssKey_Type type)
{
    if (!list || !CanBeLocked(DSSK_LINE, type))
        return false;
    int key = 0;
    for (const char* text : {"default", "float", "lock"})
        list->push_back({key++, text});
    return true;
}

static bool IsLocked(const std::string& value) { return value == std::to_string(LOCK_ON_EACH_PAGE); }

bool Dsskey_M5X_Model::IsLineKeyLocked(DSSK_MODEL_TYPE set, const DssKey* key, int keyIndex)
{
    if (set != DSSK_LINE || (!key && keyIndex < 0))
        return false;
    if (key)
        return CanBeLocked(set, key->type) && IsLocked(key->value.text);
    CKeyStore store(KEYS_OF_LINES);
    store.Load();
    const StoredKey first = store.GetKey((keyIndex - 1) % kLineKeysOfPage);
    return CanBeLocked(set, first.type) && IsLocked(first.value);
}

// Reading and writing

struct Attribute {
    DSSK_PARA_TYPE type;
    Dsskey_Attr DssKey::*shown;
    std::string StoredKey::*stored;
};
static constexpr Attribute kAttributes[] = {{DSSK_PARA_VALUE, &DssKey::value, &StoredKey::value},
                                            {DSSK_PARA_LINE, &DssKey::line, &StoredKey::line},
                                            {DSSK_PARA_LABEL, &DssKey::label, &StoredKey::label},
                                            {DSSK_PARA_EXTENSION, &DssKey::extension, &StoredKey::extension}};

void Dsskey_M5X_Model::GetAttrValueList(Dsskey_Attr* shown, DssKey_Type type, DSSK_PARA_TYPE attribute,
                                        DSSK_MODEL_TYPE set, const std::string* text, int keyIndex)
{
    const bool hasList = IsAttrWithList(type, attribute, set);
    shown->enabled = EnableParamer(attribute, set, type, keyIndex);
    if (text && (shown->enabled || hasList))
        shown->text = *text;
    if (hasList)
        GetAttrListByDKtype(&shown->options, type, attribute, shown->enabled);
}

// Adds a deleted group as "N/A". Otherwise the page would select the first group.
static void AddDeletedGroup(Dsskey_Attr& group)
{
    const auto isChosen = [&](const KeyValue& option) { return std::to_string(option.key) == group.text; };
    if (atoi(group.text.c_str()) >= 0 && std::none_of(group.options.begin(), group.options.end(), isChosen))
        group.options.push_back({atoi(group.text.c_str()), "N/A"});
}

bool Dsskey_M5X_Model::GetDsskey(DssKey* key, DSSK_MODEL_TYPE set, int page, bool keepType)
{
    if (!key || set < DSSK_LINE || set > DSSK_EXP)
        return false;
    CKeyStore store(SetOf(set), set == DSSK_EXP ? page - 1 : -1);
    store.Load();
    const bool isOnLaterPage = set == DSSK_LINE && key->keyIndex > kLineKeysOfPage;
    const bool isHeld = isOnLaterPage && IsLineKeyLocked(set, nullptr, key->keyIndex);  // by a locked key of page 1
    const int place = PlaceOf(set, key->keyIndex);
    StoredKey stored = store.GetKey(isHeld ? place % kLineKeysOfPage : place);          // what the phone shows there
    if (!keepType || isHeld)
        key->type = CheckSupportDKtype(set, static_cast<DssKey_Type>(stored.type)) ? stored.type : int(DSSKEY_NA);
    const auto type = static_cast<DssKey_Type>(key->type);
    if (CanBeLocked(set, stored.type) != CanBeLocked(set, type)) {
        stored.value.clear();                   // the value of a line key is its lock mode
        stored.line = StoredKey().line;         // and its line may be one that the phone does not use
    }
    const bool hasGroup = HasTrait(static_cast<DssKey_Type>(stored.type), TAKES_GROUP) || HasTrait(type, TAKES_GROUP);
    if (stored.type != type && hasGroup)
        stored.line = StoredKey().line;         // the number refers to the list of the old type
    const bool hasFirst =
        HasTrait(type, TAKES_GROUP) || type == DSSKEY_LINE || type == DSSKEY_SHARELINE || type == DSSKEY_BLFLIST;
    if (stored.type != type && hasFirst && stored.line == StoredKey().line)
        stored.line = "0";                      // other types begin with "-1", any line
    const bool isFromServer = !keepType && type == DSSKEY_BLFLIST && configParser_GetConfigString("BSFTActive") == "1";
    if (isFromServer)
        GetBlfListDssKey(key, set);
    for (const Attribute& attribute : kAttributes) {
        const bool isStored = !isFromServer || attribute.type == DSSK_PARA_LINE;
        GetAttrValueList(&(key->*attribute.shown), type, attribute.type, set,
                         isStored ? &(stored.*attribute.stored) : nullptr, key->keyIndex);
    }
    if (stored.type == type && HasTrait(type, TAKES_GROUP))
        AddDeletedGroup(key->line);
    if (isOnLaterPage && !isHeld && CanBeLocked(set, type)) {
        key->value.options.pop_back();          // only keys of the first page can be locked
        if (IsLocked(key->value.text))
            key->value.text = "0";
    }
    for (const Attribute& attribute : kAttributes)
        (key->*attribute.shown).enabled &= !isHeld;
    key->value.text = ShownAddress(key->value.text);
    if (stored.type == DSSKEY_MEETME && !key->extension.text.empty())
        key->extension.text = type == DSSKEY_MEETME ? kMaskedPin : "";
    return true;
}

// An account, or a group of contacts; "-1": any line, "": not given.
static bool IsValidLine(const std::string& text, int type)
{
    int line = -1;
    const char* const end = text.c_str() + text.size();
    const bool isNumber = text.empty() || std::from_chars(text.c_str(), end, line).ptr == end;
    return isNumber && line >= -1 && (line < GetAccountMax() || HasTrait(DssKey_Type(type), TAKES_GROUP));
}

void Dsskey_M5X_Model::SetDsskey(DSSK_MODEL_TYPE set, const DssKey& key, StoredKey& stored)
{
    const bool isOther = stored.type != key.type;
    if (isOther)                                // drops parameters of the old type that the page does not show
        stored = StoredKey();
    stored.type = key.type;
    for (const Attribute& attribute : kAttributes) {
        const std::string& text = (key.*attribute.shown).text;
        if (!isOther && !(key.*attribute.shown).enabled)
            continue;
        const bool isMask = key.type == DSSKEY_MEETME && attribute.type == DSSK_PARA_EXTENSION && text == kMaskedPin;
        const bool isMissing = attribute.type == DSSK_PARA_LINE && text.empty();
        const bool isShown = attribute.type == DSSK_PARA_VALUE && text == ShownAddress(stored.*attribute.stored);
        if (!isMask && !isMissing && !isShown && CheckSupportParamer(attribute.type, set) &&
            EnableParamer(attribute.type, set, static_cast<DssKey_Type>(key.type), key.keyIndex))
            stored.*attribute.stored = text;
    }
}

static std::string NameOfParty(const StoredKey& key)
{
    const bool hasParty = HasTrait(static_cast<DssKey_Type>(key.type), NAMES_PARTY) && !key.value.empty();
    return hasParty ? NS_DIRECTORY::CContactLocalManager::GetInstance()->GetContactNameByPhoneNumber(key.value) : "";
}

// The phone labels a key with the name of its party. Such a label changes with the number, others stay. But none stays
// if the key no longer calls: a label like "Emergency" would be wrong then.
static void UpdateLabel(const StoredKey& before, StoredKey& now)
{
    const bool isTyped = now.label.empty() || now.label != before.label;
    const bool stillFits = now.type == before.type || HasTrait(static_cast<DssKey_Type>(now.type), CALLS);
    if (!isTyped && (!stillFits || (now.value != before.value && now.label == NameOfParty(before))))
        now.label = NameOfParty(now);
}

bool Dsskey_M5X_Model::SetDsskeyList(DSSK_MODEL_TYPE set, VNList<DssKey>* keys, int page, bool notify)
{
    if (!keys || set < DSSK_LINE || set > DSSK_EXP) {
        log_log(MODULE_WEB, 3, "paramer data error!\n");
        return false;
    }
    CKeyStore store(SetOf(set), set == DSSK_EXP ? page - 1 : -1);
    store.Load();
    std::string changed;                        // the numbers of the keys, from 1
    for (const DssKey& key : *keys) {
        const int place = PlaceOf(set, key.keyIndex);
        if (key.type == DSSKEY_UNSET) {
            log_log(MODULE_WEB, 4, "keyIndex = %d, dktype = -1\n", key.keyIndex);
            continue;
        }
        if (!IsValidLine(key.line.text, key.type)) {
            log_log(MODULE_WEB, 4, "key %d: there is no line %s\n", key.keyIndex, key.line.text.c_str());
            return false;
        }
        const StoredKey before = store.GetKey(place);
        if (key.type == DSSKEY_NA && !CheckSupportDKtype(set, static_cast<DssKey_Type>(before.type)))
            continue;                           // the page shows types that it does not offer as N/A
        StoredKey now = before;
        SetDsskey(set, key, now);
        UpdateLabel(before, now);
        if (store.SetKey(place, now))
            changed += static_cast<char>(place + 1);
    }
    if (changed.empty())
        return true;
    if (!store.Save())
        return false;
    if (notify)
        SendMessage(set, changed, page);
    return true;
}

bool Dsskey_M5X_Model::SetFactoryDsskeyList(DSSK_MODEL_TYPE set)
{
    if (set != DSSK_PROGRAM)
        return false;
    CKeyStore store(KEYS_OF_IDLE_SCREEN);       // locks the file meanwhile
    const std::optional<std::string> factory = ReadWholeFile("/phone/factory/data/programkey.xml");
    if (!factory || !ReplaceFile(kIdleKeyList.path, *factory))
        return false;
    store.Load();
    store.CopyToIni();
    SendMessage(set, "", 1);
    return true;
}
