// Programmable keys.
#include <algorithm>
#include <utility>
#include "DssKeyController.h"
#include "KeyStore.h"
#include "Language.h"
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
    for (const DssKeyLogicData& key : keys)
        rows.push_back({"Key " + std::to_string(key.iDsskeyID + 1), KeyLabel(key), MENU_ICON_KEYS, key.iDsskeyID});
    return rows;
}

namespace {
struct KeyEdit : DssKeyData {
    int keyType;                                // DssKey_Type
    int ownLine;                                // of a line key; other types use `line`, which may be "Any line"
    int localGroup, phonebook, directory;       // a group key stores one of these in m_iIndex
};
}

static Choices KeyTypes(int present)
{
    Choices types;
    for (const KeyType& type : kKeyTypes)
        if (IsKeyTypeOffered(type.id, ON_PHONE) || type.id == present)
            types.emplace_back(GetLanguageHelper()->TranslateKeyLabel(type.caption).toStdString(),
                               std::to_string(type.id));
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

namespace {
struct GroupKind {                              // a kind of contact group that a key can open
    DssKey_Type id;
    int KeyEdit::*group;
    std::string (*name)(int place);             // "": this place is empty, but later ones may not be
};
}
static constexpr GroupKind kGroupKinds[] = {
    {DSSKEY_LOCALGROUP, &KeyEdit::localGroup, Directory_GetGroupNameByIndex},
    {DSSKEY_XMLGROUP, &KeyEdit::phonebook, Directory_GetRemoteGroupName},
    {DSSKEY_BROADSOFTGROUP, &KeyEdit::directory, Directory_GetBroadSoftConfiguredItemNameInConfigured},
};

// Groups that have a name. If the key's own group no longer exists, adds it as "N/A".
static Choices Groups(const GroupKind& kind, const KeyEdit& data)
{
    const int count = kind.id == DSSKEY_LOCALGROUP ? Directory_GetLocalGroupCount() - 1 : 100;
    Choices groups;
    for (int place = 0; place < count; ++place)
        if (const std::string name = kind.name(place); !name.empty())
            groups.emplace_back(name, std::to_string(place));
    const std::string present = std::to_string(data.m_iIndex);
    const bool isKnown = std::any_of(groups.begin(), groups.end(), [&](const auto& group) {
        return group.second == present;
    });
    if (groups.empty() || (data.keyType == kind.id && !isKnown))
        groups.emplace(groups.begin(), "N/A", present);
    return groups;
}

static std::vector<FieldOf<KeyEdit>> KeyFields(const KeyEdit& data, DSSKEYINFO key)
{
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
        {"Label", &KeyEdit::label, EDIT_TYPE_NAME, KeyTypesWith(ON_KEYS, LABELS_ITSELF)}};
    for (const GroupKind& kind : kGroupKinds)
        fields.insert(fields.end() - 1, {"Group", kind.group, Groups(kind, data), {kind.id}});
    Choices places = Numbered({"On its own page", "Also when it flashes"});
    if (key.KeyIndex() < kLineKeysOfPage)
        places.emplace_back("On every page", std::to_string(LOCK_ON_EACH_PAGE));
    if (key.ModuleType() == DMT_LINEKEY_MODULE)
        fields.push_back({"Shown", &KeyEdit::lockValue, places, {DSSKEY_LINE}});
    return fields;
}

// Returns the key's label. For a new number it is the contact's name, unless the user has entered a label. A label from
// before is also replaced if the key no longer calls: a label like "Emergency" would be wrong then.
static std::string LabelOf(const KeyEdit& edited, const KeyEdit& before)
{
    const auto nameIn = [](const KeyEdit& key) {
        const bool hasParty = HasTrait(DssKey_Type(key.keyType), NAMES_PARTY) && !key.value.empty();
        return hasParty ? Directory_GetContactNameByNumber(key.value.c_str()) : "";
    };
    const bool isSameType = edited.keyType == before.keyType, isSameParty = isSameType && edited.value == before.value;
    const bool stillFits = isSameType || HasTrait(DssKey_Type(edited.keyType), CALLS);
    const bool isChosen =
        !edited.label.empty() && (edited.label != before.label || (stillFits && edited.label != nameIn(before)));
    return isSameParty || isChosen ? edited.label : nameIn(edited);
}

static Form KeyConfig(CPage& page)
{
    const CDssKeyController& keys = *CDssKeyController::GetInstance();
    const DSSKEYINFO key = page.Subject<int>(DSSKEYINFO(DMT_LINEKEY_MODULE, page.Mode(), -1));
    const std::string module = key.ExpIndex() < 0 ? "" : " of module " + std::to_string(key.ExpIndex() + 1);
    page.SetName("Key " + std::to_string(key.KeyIndex() + 1) + module);
    KeyEdit data;
    const bool isThere = keys.GetDssKeyDataById(&data, key.KeyIndex(), key.ModuleType(), key.ExpIndex());
    data.keyType = keys.GetType(data);
    if (isThere)                                // a label entered for one party or group must not go to the next
        page.SetContentId(std::to_string(data.keyType) + " " + std::to_string(data.line) + " " +
                          std::to_string(data.m_iIndex) + " " + data.value, "");
    data.ownLine = data.keyType == DSSKEY_LINE ? std::exchange(data.line, -1) : data.line;
    for (const GroupKind& kind : kGroupKinds)
        data.*kind.group = data.keyType == kind.id ? data.m_iIndex : atoi(Groups(kind, data).front().second.c_str());
    const auto save = [=](const KeyEdit& edited, bool changed) -> std::string {
        if (!isThere)                           // the form keeps the input until the module is plugged in again
            return "Its module is not connected. Nothing was stored.";
        if (!changed)
            return "";
        DssKeyData stored = edited;
        if (edited.keyType == DSSKEY_LINE)
            stored.line = edited.ownLine;
        if (const GroupKind* kind = FindRow(kGroupKinds, DssKey_Type(edited.keyType)))
            stored.m_iIndex = edited.*kind->group;
        stored.label = LabelOf(edited, data);
        CDssKeyController::GetInstance()->SetType(&stored, edited.keyType);
        CDssKeyController::GetInstance()->SetDssKeyDataById(stored, key.KeyIndex(), key.ModuleType(), key.ExpIndex());
        return "";
    };
    const char* const item = key.ModuleType() == DMT_LINEKEY_MODULE ? "DSSKeyLineKey" : "DSSKeyExtKey";
    return OfItem(item, MakeForm<KeyEdit>(data, KeyFields(data, key), save));
}

const std::vector<PageEntry> kKeyPages = {
    {"key_list",
     "Line keys",
     MENU_ICON_KEYS,
     LineKeys,
     {{"Edit", [](CPage&, const ListRow& row) { OpenPage("key_config", row.As<int>()); }}}},
    {"key_config", "Key", "", KeyConfig},
};
