#include "CommonAPI.h"
#include "DssKeyController.h"
#include "DssKeyManager.h"
#include "KeyStore.h"
#include "etlFile.h"
#include "etlMessage.h"
#include "keypanel.h"
#include "messages.h"
#include "trace.h"

namespace NS_SETTING {

constexpr int kLine = 4;                        // place in the list of types
constexpr int kOnEachPage = 2;                  // lock value of a line key
constexpr int kKeysOfAPage = 9;

static bool IsOnEachPage(const DssKeyData& data) { return data.type == kLine && data.lockValue == kOnEachPage; }

// -1 for an action that names no key.
static int KeyOf(const std::string& action, int& module)
{
    static constexpr struct { const char* form; int module; } kForms[] = {
        {"memory_key_item_x", DMT_MEMKEY_MODULE}, {"line_key_item_x", DMT_LINEKEY_MODULE}, {"expand_key_item_x", -1},
    };
    for (const auto& row : kForms) {
        const int index = CommonAPI_ParseIdByClickAction(action, row.form);
        module = row.module == -1 ? dsskey_GetEXPType() : row.module;
        if (index != -1)
            return index;
    }
    return -1;
}

bool CDssKeyController::GetDssKeyDataByClickAction(DssKeyData* data, const std::string& action, int expIndex) const
{
    int module;
    const int index = KeyOf(action, module);
    return index != -1 && GetDssKeyDataById(data, index, module, expIndex);
}

bool CDssKeyController::GetDssKeyDataById(DssKeyData* data, int index, int module, int expIndex) const
{
    DssKeyLogicData key;                        // as it is stored: a key that has no label of its own shows one
    const bool found = GetDsskeyManagerInstance()->GetDssKeyAttrib(DSSKEY_MODULE_TYPE(module), index, key, expIndex);
    app_log(MODULE_SETTINGS, 6, "CDssKeyController::GetDssKeyDataById %d %d %d %s\n", index, module, expIndex,
            found ? "sucess" : "failed");
    DssKeyData read{0, key.iLineIndex, key.iSubIndex, 0, key.strValue, key.strExtension, key.strLabel, key.eLockType};
    SetType(&read, found ? key.eDKType : DSSKEY_NA);
    return Fill(data, read);
}

void CDssKeyController::SetDssKeyDataByClickAction(const DssKeyData& data, const std::string& action, int expIndex)
{
    int module;
    const int index = KeyOf(action, module);
    DssKeyData stored;
    if (index == -1 || !GetDssKeyDataById(&stored, index, module, expIndex) || BeSameDsskeyData(stored, data))
        return;
    SetDssKeyDataById(data, index, module, expIndex);
    if (module != DMT_LINEKEY_MODULE || index >= kKeysOfAPage)
        return;
    // A line at the same place of each page has a key on each of them.
    DssKeyData copy = data;
    if (!IsOnEachPage(data)) {
        if (!IsOnEachPage(stored))
            return;
        copy = DssKeyData();
    }
    for (const int other : {index + kKeysOfAPage, index + 2 * kKeysOfAPage})
        SetDssKeyDataById(copy, other, module, expIndex);
}

static StoredKey ToStore(const DssKeyData& data, int type)
{
    StoredKey key;
    key.type = type;
    if (type == DSSKEY_NA)
        return key;
    key.value = data.type == kLine ? std::to_string(data.lockValue) : data.value;
    key.line = std::to_string(HasTrait(DssKey_Type(type), TAKES_GROUP) ? data.m_iIndex : data.line);
    key.label = data.label;
    key.extension = data.extension;
    return key;
}

static KeySet SetOf(int module)
{
    return module == DMT_LINEKEY_MODULE ? KEYS_OF_LINES : module == DMT_MEMKEY_MODULE ? KEYS_OF_MEMORY : KEYS_OF_MODULE;
}

static void Announce(int index, int module, int expIndex)
{
    const bool onModule = SetOf(module) == KEYS_OF_MODULE;
    const char key[] = {static_cast<char>(index + 1), 0};
    msgPostMsgToThreadEx(msgGetThreadByName("app_phoneui"), BROAD_MSG_CONFIG_CHANGE, onModule ? ST_EXPKEY : ST_DSSKEY,
                         onModule ? expIndex : module, sizeof key, key);
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_DSSKEY_CHANGED,
                          DSSKEYINFO(DSSKEY_MODULE_TYPE(module), index, onModule ? expIndex : -1).GetAbsoluteIndex());
}

void CDssKeyController::SetDssKeyDataById(const DssKeyData& data, int index, int module, int expIndex)
{
    app_log(MODULE_SETTINGS, 6, " CDssKeyController::SetDssKeyDataById : dsskeyId = %d,\n", index);
    const int type = GetType(data);
    if (index < 0 || type == DSSKEY_UNSET || (SetOf(module) == KEYS_OF_MODULE && expIndex < 0))
        return;                                 // what the lists do not have stays as it is stored
    {
        CKeyStore store(SetOf(module), expIndex);
        if (!store.Load()) {
            app_log(MODULE_SETTINGS, 3, "load dsskey file fail!\n");
            return;
        }
        if (!store.SetKey(index, ToStore(data, type)))
            return;
        if (!store.Save()) {
            app_log(MODULE_SETTINGS, 3, "save dsskey [%d] failed\n", index);
            return;
        }
        app_log(MODULE_SETTINGS, 6, "save dsskey [%d] successful\n", index);
    }
    Announce(index, module, expIndex);
}

void CDssKeyController::CopyXMLConfigToINI(int module, int expIndex)
{
    CKeyStore store(SetOf(module), expIndex);
    if (store.Load())
        store.CopyToIni();
}

}
