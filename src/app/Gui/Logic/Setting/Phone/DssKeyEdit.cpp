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
    DssKeyLogicData key;                        // as stored, without the default label that the key shows
    const bool found = GetDsskeyManagerInstance()->GetDssKeyAttrib(DSSKEY_MODULE_TYPE(module), index, key, expIndex);
    app_log(MODULE_SETTINGS, 6, "CDssKeyController::GetDssKeyDataById %d %d %d %s\n", index, module, expIndex,
            found ? "sucess" : "failed");
    // The stored value of a line key is its lock type.
    const std::string value = key.eDKType == DSSKEY_LINE ? "" : key.strValue;
    const bool hasGroup = HasTrait(key.eDKType, TAKES_GROUP);   // stored in place of the line
    DssKeyData read{0, hasGroup ? -1 : key.iLineIndex, hasGroup ? key.iSubIndex : 0, 0, value,
                    key.strExtension, key.strLabel, key.eLockType};
    SetType(&read, found ? key.eDKType : DSSKEY_NA);
    return Fill(data, read) && found;
}

void CDssKeyController::SetDssKeyDataByClickAction(const DssKeyData& data, const std::string& action, int expIndex)
{
    int module;
    const int index = KeyOf(action, module);
    if (index == -1)
        return;
    DssKeyData stored;
    GetDssKeyDataById(&stored, index, module, expIndex);
    if (!BeSameDsskeyData(stored, data))
        SetDssKeyDataById(data, index, module, expIndex);
}

// Keeps only what the key's type uses
static StoredKey ToStore(const DssKeyData& data, DssKey_Type type)
{
    StoredKey key;
    key.type = type;
    if (type == DSSKEY_LINE)
        key.value = std::to_string(data.lockValue);
    if (HasTrait(type, TAKES_VALUE))
        key.value = data.value;
    if (HasTrait(type, TAKES_GROUP))
        key.line = std::to_string(data.m_iIndex);
    if (HasTrait(type, TAKES_LINE))
        key.line = std::to_string(data.line);
    if (type == DSSKEY_BLFLIST && data.line < 0)                // a BLF list always belongs to one line
        key.line = std::to_string(CDssKeyController::GetInstance()->GetUsableAccountId());
    if (HasTrait(type, TAKES_EXTENSION))
        key.extension = data.extension;
    if (!HasTrait(type, LABELS_ITSELF))
        key.label = data.label;
    return key;
}

static KeySet SetOf(int module)
{
    return module == DMT_LINEKEY_MODULE ? KEYS_OF_LINES : module == DMT_MEMKEY_MODULE ? KEYS_OF_MEMORY : KEYS_OF_MODULE;
}

static void Announce(int index, int module, int expIndex)
{
    const bool onModule = SetOf(module) == KEYS_OF_MODULE;
    const char changed[] = {char(index + 1), 0};
    msgPostMsgToThreadEx(msgGetThreadByName("app_phoneui"), BROAD_MSG_CONFIG_CHANGE, onModule ? ST_EXPKEY : ST_DSSKEY,
                         onModule ? expIndex : module, sizeof changed, changed);
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_DSSKEY_CHANGED,
                          DSSKEYINFO(DSSKEY_MODULE_TYPE(module), index, onModule ? expIndex : -1).GetAbsoluteIndex());
}

void CDssKeyController::SetDssKeyDataById(const DssKeyData& data, int index, int module, int expIndex)
{
    app_log(MODULE_SETTINGS, 6, " CDssKeyController::SetDssKeyDataById : dsskeyId = %d,\n", index);
    const int type = GetType(data);
    if (index < 0 || type == DSSKEY_UNSET || (SetOf(module) == KEYS_OF_MODULE && expIndex < 0))
        return;                                 // keeps the stored key if its type is in neither list
    {
        CKeyStore store(SetOf(module), expIndex);
        store.Load();
        if (!store.SetKey(index, ToStore(data, DssKey_Type(type))))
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
    store.Load();
    store.CopyToIni();
}

}
