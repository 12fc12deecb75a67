#include "ProgrammableKeyManager.h"
#include <algorithm>
#include <cstdlib>
#include "InputHook.h"
#include "KeyStore.h"
#include "callcore.h"
#include "trace.h"

namespace NS_CU {

constexpr int kSoftKeys = 4;

// Key codes by position in the key file. The last position of the file belongs to no key.
static const int kKeyCodes[] = {
    PHONE_KEY_HOTKEY1, PHONE_KEY_HOTKEY1 + 1, PHONE_KEY_HOTKEY1 + 2, PHONE_KEY_HOTKEY4,
    PHONE_KEY_UP, PHONE_KEY_DOWN, PHONE_KEY_LEFT, PHONE_KEY_RIGHT, PHONE_KEY_OK, PHONE_KEY_CANCEL,
    PHONE_KEY_CONFERENCE, PHONE_KEY_HOLD, PHONE_KEY_MUTE, PHONE_KEY_TRANSFER,
};

static ProgrammableKey KeyOf(const StoredKey& stored, bool hasLabel)
{
    return {DssKey_Type(stored.type), atoi(stored.line.c_str()), hasLabel ? stored.label : "", stored.value,
            stored.extension};
}

bool CProgrammableKeyManager::LoadProgramablekeysInfo()
{
    m_keys.fill({});
    CKeyStore store(KEYS_OF_IDLE_SCREEN);
    store.Load();
    const int count = std::min(store.GetCount(), static_cast<int>(m_keys.size()));
    for (int place = 0; place < count; ++place)
        m_keys[place] = KeyOf(store.GetKey(place), place < kSoftKeys);
    return count > 0;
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
    if (!type || type->id == DSSKEY_NA)
        return false;
    if (!type->press(*key))
        talkLogic_ShowImpossible();
    return true;
}

}
