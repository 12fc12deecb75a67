// Programmable keys.
#include <algorithm>
#include <utility>
#include "DssKeyController.h"
#include "KeyStore.h"
#include "Menu.h"
#include "PageHelp.h"
#include "PageTable.h"
#include "contacts.h"
#include "keypanel.h"

using namespace NS_SETTING;

static ListRows LineKeys(CPage&)
{
    VNList<DssKeyLogicData> keys;
    dsskey_GetDataForUI(DMT_LINEKEY_MODULE, 0, dsskey_GetMaxVaildDsskeyIndex() + 2, keys, -1);
    ListRows rows;
    for (const DssKeyLogicData& key : ToVector(keys))
        rows.push_back({"Key " + std::to_string(key.iDsskeyID + 1), key.strLabel, MENU_ICON_KEYS, key.iDsskeyID});
    return rows;
}

namespace {
struct KeyEdit : DssKeyData {
    int keyType;                                // DssKey_Type
    int ownLine;                                // of a line key; the line of other types may be any
};
}

static Choices KeyTypes(int present)
{
    Choices types;
    for (const KeyType& type : kKeyTypes)
        if (IsKeyTypeOffered(type.id, ON_PHONE) || type.id == present)
            types.emplace_back(type.caption, std::to_string(type.id));
    return types;
}

static std::vector<int> KeyTypesWith(unsigned traits, unsigned without = 0)
{
    std::vector<int> types;
    for (const KeyType& type : kKeyTypes)
        if ((type.traits & traits) && !(type.traits & without))
            types.push_back(type.id);
    return types;
}

// Those that have a name, from the first
static Choices Groups(std::string (*name)(int place), int count)
{
    Choices groups;
    for (int place = 0; place < count && !name(place).empty(); ++place)
        groups.emplace_back(name(place), std::to_string(place));
    return groups.empty() ? Choices{{"N/A", "0"}} : groups;
}

static std::vector<FieldOf<KeyEdit>> KeyFields(const KeyEdit& data, DSSKEYINFO key)
{
    constexpr int kMany = 100;
    const bool isPin = data.keyType == DSSKEY_MEETME;
    std::vector<int> otherTypesWithLine = KeyTypesWith(TAKES_LINE);
    otherTypesWithLine.erase(std::find(otherTypesWithLine.begin(), otherTypesWithLine.end(), DSSKEY_LINE));
    std::vector<FieldOf<KeyEdit>> fields = {
        {"Type", &KeyEdit::keyType, KeyTypes(data.keyType)},
        {"Number", &KeyEdit::value, EDIT_TYPE_LONG_NAME, KeyTypesWith(TAKES_VALUE, TAKES_ADDRESS)},
        {"Address", &KeyEdit::value, EDIT_TYPE_LONG_NAME, KeyTypesWith(TAKES_ADDRESS)},
        {"Extension", &KeyEdit::extension, isPin ? EDIT_TYPE_PASSWORD : EDIT_TYPE_NAME, KeyTypesWith(TAKES_EXTENSION)},
        {"Line", &KeyEdit::ownLine, LineChoices(), {DSSKEY_LINE}},
        {"Line", &KeyEdit::line, LineChoices(), otherTypesWithLine},
        {"Group", &KeyEdit::m_iIndex, Groups(Directory_GetGroupNameByIndex, Directory_GetLocalGroupCount() - 1),
         {DSSKEY_LOCALGROUP}},
        {"Group", &KeyEdit::m_iIndex, Groups(Directory_GetRemoteGroupName, kMany), {DSSKEY_XMLGROUP}},
        {"Group", &KeyEdit::m_iIndex, Groups(Directory_GetBroadSoftConfiguredItemNameInConfigured, kMany),
         {DSSKEY_BROADSOFTGROUP}},
        {"Label", &KeyEdit::label, EDIT_TYPE_NAME, KeyTypesWith(ON_KEYS, LABELS_ITSELF)}};
    Choices places = Numbered({"On its page", "Also when it flashes"});
    if (key.KeyIndex() < kLineKeysOfPage)
        places.emplace_back("On each page", std::to_string(LOCK_ON_EACH_PAGE));
    if (key.ModuleType() == DMT_LINEKEY_MODULE)
        fields.push_back({"Shown", &KeyEdit::lockValue, places, {DSSKEY_LINE}});
    return fields;
}

static Form KeyConfig(CPage& page)
{
    const CDssKeyController& keys = *CDssKeyController::GetInstance();
    const DSSKEYINFO key = page.Subject<int>(DSSKEYINFO(DMT_LINEKEY_MODULE, page.Mode(), -1));
    const std::string module = key.ExpIndex() < 0 ? "" : " of module " + std::to_string(key.ExpIndex() + 1);
    page.SetName("Key " + std::to_string(key.KeyIndex() + 1) + module);
    KeyEdit data;
    keys.GetDssKeyDataById(&data, key.KeyIndex(), key.ModuleType(), key.ExpIndex());
    data.keyType = keys.GetType(data);
    data.ownLine = data.keyType == DSSKEY_LINE ? std::exchange(data.line, -1) : data.line;
    const char* const item = key.ModuleType() == DMT_LINEKEY_MODULE ? "DSSKeyLineKey" : "DSSKeyExtKey";
    return OfItem(item, MakeForm<KeyEdit>(data, KeyFields(data, key), [=](const KeyEdit& edited) {
        DssKeyData stored = edited;
        if (edited.keyType == DSSKEY_LINE)
            stored.line = edited.ownLine;
        if (edited.label.empty() && edited.value != data.value && HasTrait(DssKey_Type(edited.keyType), NAMES_PARTY))
            stored.label = Directory_GetContactNameByNumber(edited.value.c_str());
        CDssKeyController::GetInstance()->SetType(&stored, edited.keyType);
        CDssKeyController::GetInstance()->SetDssKeyDataById(stored, key.KeyIndex(), key.ModuleType(), key.ExpIndex());
    }));
}

const std::vector<PageEntry> kKeyPages = {
    {"key_list",
     "Line keys",
     MENU_ICON_KEYS,
     LineKeys,
     {{"Change", [](CPage&, const ListRow& row) { OpenPage("key_config", row.As<int>()); }}}},
    {"key_config", "Key", "", KeyConfig},
};
