#include "ProgrammableKeyManager.h"
#include "InputHook.h"
#include "StoredList.h"
#include "trace.h"

namespace NS_CU {

constexpr int kSoftKeys = 4;

// By their place in the file; the last one belongs to no key.
static const int kKeyCodes[] = {
    PHONE_KEY_HOTKEY1, PHONE_KEY_HOTKEY1 + 1, PHONE_KEY_HOTKEY1 + 2, PHONE_KEY_HOTKEY4,
    PHONE_KEY_UP, PHONE_KEY_DOWN, PHONE_KEY_LEFT, PHONE_KEY_RIGHT, PHONE_KEY_OK, PHONE_KEY_CANCEL,
    PHONE_KEY_CONFERENCE, PHONE_KEY_HOLD, PHONE_KEY_MUTE, PHONE_KEY_TRANSFER,
};

static ProgrammableKey ReadKey(const pugi::xml_node& item, bool hasLabel)
{
    ProgrammableKey key;
    const pugi::xml_node data = item.child("itemdata");
    key.type = DssKey_Type(item.attribute("type").as_int(DSSKEY_UNSET));
    key.line = data.attribute("line").as_int(-1);
    key.value = data.attribute("value").as_string();
    key.extension = data.attribute("extension").as_string();
    if (hasLabel)
        key.label = data.attribute("label").as_string();
    return key;
}

bool CProgrammableKeyManager::LoadProgramablekeysInfo()
{
    m_keys.fill({});
    const LoadedList keys = LoadList(kIdleKeyList);
    size_t place = 0;
    for (const pugi::xml_node& item : keys.entries.children("item")) {
        if (place == m_keys.size())
            break;
        m_keys[place] = ReadKey(item, place < kSoftKeys);
        ++place;
    }
    return place > 0;
}

const ProgrammableKey* CProgrammableKeyManager::GetProgramableKeyInfo(int keyCode) const
{
    for (size_t place = 0; place < std::size(kKeyCodes); ++place)
        if (kKeyCodes[place] == keyCode)
            return &m_keys[place];
    return nullptr;
}

static std::string GetTypeAction(DssKey_Type type)
{
    const ProgrammableKeyType* row = FindKeyType(type);
    return row && row->action ? row->action : "";
}

bool CProgrammableKeyManager::GetSoftkeyInfo(int keyCode, std::string& label, std::string& action,
                                             bool& isDefaultLabel) const
{
    const ProgrammableKey* key = GetProgramableKeyInfo(keyCode);
    if (!key)
        return false;
    action = GetTypeAction(key->type);
    isDefaultLabel = key->label.empty() || key->type == DSSKEY_NA;
    const ProgrammableKeyType* type = FindKeyType(key->type);
    if (!isDefaultLabel)
        label = key->label;
    else if (type && type->label)
        label = type->label;
    else
        return false;
    return true;
}

bool CProgrammableKeyManager::ProcessProgramableKey(int keyCode) const
{
    const ProgrammableKey* key = GetProgramableKeyInfo(keyCode);
    if (!key)
        return false;
    app_log(MODULE_PHONEKIT, 6, "pKeyInfo->m_nDssKeyType=[%d] label=[%s] LineId[%d]\n", key->type, key->label.c_str(),
            key->line);
    const ProgrammableKeyType* type = FindKeyType(key->type);
    return type && type->press(*key);
}

}
