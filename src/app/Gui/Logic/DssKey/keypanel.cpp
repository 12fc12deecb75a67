/*
 * Connects the rest of the program with the programmable keys, through plain functions that mostly
 * pass a request on to the one key manager, the expansion port helper or the pick-up menu.
 * dsskey_Init sets these up and then registers the message handlers. Messages go from its table
 * through small static functions to ProcessMessage and OnSIPMSG, which pick the action by message
 * id. The functions for clicks and for expansion keys check the phone's lock before the manager or
 * the helper hears of the key.
 */
#include "keypanel.h"
#include <optional>
#include "BLFList/AutoBLFList.h"
#include "BLFList/PickupMenu.h"
#include "DssKeyLine.h"
#include "DssKeyManager.h"
#include "EXPHelper.h"
#include "InputHook.h"
#include "KeyGuard.h"
#include "KeypanelUI.h"
#include "Keys/MenuKeys.h"
#include "PressGuard.h"
#include "TalkUI.h"
#include "audiopath.h"
#include "callcore.h"
#include "etlMsgHandler.h"
#include "sharedline.h"
#include "trace.h"

static CDssKeyManager& Keys() { return *GetDsskeyManagerInstance(); }

bool dsskey_IsEmergencyKey(DSSKEYINFO key)
{
    // A key without an action, or with another kind of action, makes the cast null and the answer
    // false.
    const auto* call = dynamic_cast<const CDssKeyBindSession*>(Keys().GetDsskeyAction(key));
    return call && call->IsEmergencyKey();
}

// While the phone is locked, a line key can still answer its call or return to it.
static bool IsUnlocked(DSSKEYINFO key)
{
    const auto* line = dynamic_cast<const CDssKeyLine*>(Keys().GetDsskeyAction(key));
    // The cast gives null for a key that is no line key, so while the phone is locked such a key
    // passes only as an emergency key.
    return !keyGuard_IsLock() || (line && line->IsBound()) || dsskey_IsEmergencyKey(key);
}

static bool MayPress(DSSKEYINFO key)            // if not, tells the user why
{
    const bool may = IsUnlocked(key);
    if (!may)
        talkUI_Tell("The phone is locked");     // a message box would catch the digits of an emergency call
    return may;
}

// Messages

static int ReplyModuleInfo(msgObject& msg)
{
    constexpr int kHeadsetAdapter = 1 << 10;
    // Without a module the type is reported as 0, whatever dsskey_GetEXPType returns.
    const int count = dsskey_GetEXPNum(), type = count > 0 ? dsskey_GetEXPType() : 0;
    // Packs three facts into one number: the count in bits 0 to 3, the type from bit 4 and the
    // headset adapter in bit 10. Three modules of a type numbered 5 would give 3 | 80 = 83, and
    // 1107 with an adapter. The fields stay apart as long as the count is below 16 and the type
    // below 64.
    return msg.ReplyMessage(count | type << 4 | (voice_GetEHSIndex() != -1 ? kHeadsetAdapter : 0));
}

// Keys that arrive in messages are pressed by programs, except those of modules and headsets.
static void SendKey(int key, bool pressed)
{
    // Filled for the keys named below and destroyed when the function returns, so it exists during
    // inputHook_SendKey and no longer. Declared inside the if, it would be gone before the key is
    // sent.
    std::optional<CUserPress> userPress;
    if (dsskey_IsEXPKey(key) || key == PHONE_KEY_EHS_OPEN || key == PHONE_KEY_EHS_CLOSE)
        userPress.emplace();
    inputHook_SendKey(key, pressed);
}

int CDssKeyManager::ProcessMessage(msgObject& msg)
{
    const int module = static_cast<int>(msg.wParam);            // for PHONE_MSG_EXP_KEY the address of the key
    switch (msg.id) {
        case MSG_CABLE_CONNECTED:
        case MSG_CABLE_DISCONNECTED:
            SetCableConnected(msg.id == MSG_CABLE_CONNECTED);
            break;
        case ACCOUNT_STATUS_CHANGED:
            OnLineStateChange(msg);
            break;
        case BROAD_MSG_CONFIG_CHANGE:
            if (msg.wParam == ST_BACKLIGHT)
                GetEXPHelperInstance()->SetLevels();
            // Runs for a backlight change too, since the test above adds a step and does not
            // replace this one.
            OnConfigChange(msg);
            break;
        case PHONE_MSG_EXP_READY:
            GetEXPHelperInstance()->OnExpInsert(module, static_cast<DSSKEY_MODULE_TYPE>(msg.lParam));
            break;
        case PHONE_MSG_EXP_REMOVED:
            GetEXPHelperInstance()->OnExpRemove(module);
            break;
        case PHONE_MSG_EXP_KEY:
            // An lParam of 0 means that the key went down, any other value that it was released.
            SendKey(module, msg.lParam == 0);
            break;
        case PHONE_MSG_ENUM_EXTENSION:
            // The one message here whose sender gets a result; the other cases end in the 0 below.
            return ReplyModuleInfo(msg);
    }
    return 0;
}

int CDssKeyManager::OnSIPMSG(msgObject& msg)
{
    switch (msg.id) {
        case PHONE_MSG_BLF_STATUS_UPDATE:
            ProcessRemoteStatus(msg);
            break;
        case PHONE_MSG_BLF_LIST_UPDATE:
            OnBlfListUpdate(msg);
            break;
        case PHONE_MSG_GET_KMX1SN:
            // The count travels to the SIP thread as a message of its own; the value returned here
            // is just the result of posting it.
            return msgPostMsgToThread(msgGetThreadByName("app_sipServer"), SIP_REQ_EXP_NUM, dsskey_GetEXPNum(), 0);
    }
    return 0;
}

// Redraws the keys whose labels are the names of contact groups.
static int ShowGroupKeys(msgObject&)
{
    for (CDssKeyGroup* key : Keys().GetKeys<CDssKeyGroup>())
        key->UpdateStatus(0);
    return 0;
}

static int dsskey_ManagerMSG(msgObject& msg) { return Keys().ProcessMessage(msg); }
static int dsskey_ProcessSIPMSG(msgObject& msg) { return Keys().OnSIPMSG(msg); }
static int dsskey_ProcessTimer(msgObject& msg)
{
    // The manager is asked only if the helper does not claim the timer. The result is 1 when
    // either of them has handled it, otherwise 0.
    return GetEXPHelperInstance()->OnTimer(msg.wParam) || Keys().OnTimer(msg.wParam);
}

// The handlers are registered last, so that none of them runs before the modules, the keys and the
// menu have been initialised.
void dsskey_Init()
{
    GetEXPHelperInstance()->InitEXP();
    Keys().Init();
    dsskeyUI_RefreshEXP();
    CPickupMenu::GetInstance()->Init();
    // Each row holds a first and a last message id with their handler, so a range such as
    // MSG_CABLE_CONNECTED to MSG_CABLE_DISCONNECTED depends on the order of the ids. A new case in
    // ProcessMessage or OnSIPMSG needs a row here as well, or it is not reached from this table.
    // Being static, the table outlives the function and is built once.
    static const CMessageHandlers messages{
        {TM_TIMER,                    TM_TIMER,                    dsskey_ProcessTimer},
        {MSG_CABLE_CONNECTED,         MSG_CABLE_DISCONNECTED,      dsskey_ManagerMSG},
        {ACCOUNT_STATUS_CHANGED,      ACCOUNT_STATUS_CHANGED,      dsskey_ManagerMSG},
        {BROAD_MSG_CONFIG_CHANGE,     BROAD_MSG_CONFIG_CHANGE,     dsskey_ManagerMSG},
        {PHONE_MSG_EXP_READY,         PHONE_MSG_EXP_REMOVED,       dsskey_ManagerMSG},
        {PHONE_MSG_EXP_KEY,           PHONE_MSG_EXP_KEY,           dsskey_ManagerMSG},
        {PHONE_MSG_ENUM_EXTENSION,    PHONE_MSG_ENUM_EXTENSION,    dsskey_ManagerMSG},
        {PHONE_MSG_BLF_STATUS_UPDATE, PHONE_MSG_BLF_STATUS_UPDATE, dsskey_ProcessSIPMSG},
        {PHONE_MSG_BLF_LIST_UPDATE,   PHONE_MSG_BLF_LIST_UPDATE,   dsskey_ProcessSIPMSG},
        {PHONE_MSG_GET_KMX1SN,        PHONE_MSG_GET_KMX1SN,        dsskey_ProcessSIPMSG},
        {DIRECTORY_MSG_LOCAL_CHANGED, DIRECTORY_MSG_REMOTE_CONFIG, ShowGroupKeys},
        {DIRECTORY_MSG_BSFT_PAGE,     DIRECTORY_MSG_BSFT_PAGE,     ShowGroupKeys},
    };
}

// Presses

bool dsskey_OnDssKeyClick(DSSKEYINFO key) { return MayPress(key) && Keys().OnDsskeyClick(key); }

bool dsskey_OnDssKeyLongClick(DSSKEYINFO key)
{
    // Unlike MayPress, this turns the user away without a message, and it makes no exception for
    // bound line keys or emergency keys.
    if (keyGuard_IsLock())
        return false;
    const auto* line = dynamic_cast<CDssKeyLine*>(Keys().GetDsskeyAction(key));
    // Comes before the test for sessions, so the status of a shared line can be shown during a
    // call too.
    if (line && bsSCA_ShowSCAStatus(line->GetRealBindAccount()))
        return true;
    // The settings page does not open while there is a session; false tells the caller that
    // nothing was done.
    if (talkLogic_SessionExist(false))
        return false;
    dsskeyUI_EnterDssKeyConfigPage(key.ModuleType(), key.KeyIndex(), key.ExpIndex());
    return true;
}

bool dsskey_IsEXPKey(int key)
{
    const DSSKEY_MODULE_TYPE type = DSSKEYINFO(key).ModuleType();
    // Being a module's key is not enough: its type must be that of the modules now attached, so a
    // code of another module type is refused.
    return DSSKEYINFO::IsEXPModule(type) && type == dsskey_GetEXPType();
}

bool dsskey_OnEXPKeyPress(DSSKEYINFO key)
{
    if (!MayPress(key))
        return false;
    GetEXPHelperInstance()->On_EXPKeyPress(key);
    return true;
}

bool dsskey_OnEXPKeyRelease(DSSKEYINFO key)
{
    // IsUnlocked instead of MayPress, since the press has already told the user about the lock and
    // the release should not repeat it.
    if (!IsUnlocked(key))
        return false;
    GetEXPHelperInstance()->On_EXPKeyRelease(key);
    return true;
}

// Keys

CDssKey* dsskey_GetDsskeyAction(DSSKEYINFO key) { return Keys().GetDsskeyAction(key); }

bool dsskey_GetDsskeyValue(const CDssKey* key, std::string& value)
{
    // On false the caller's value is left as it was. Besides the types that name a party,
    // DSSKEY_MEETME is let through.
    if (!key || (!HasTrait(key->GetDsskeyType(), NAMES_PARTY) && key->GetDsskeyType() != DSSKEY_MEETME))
        return false;
    value = key->GetValue();
    return true;
}

std::string dsskey_GetNameOfParty(const std::string& number) { return Keys().GetNameOfParty(number); }

bool dsskey_GetDataForUI(DSSKEY_MODULE_TYPE module, int keyIndex, DssKeyLogicData& record, int expIndex)
{
    return Keys().GetDataForUI(module, keyIndex, record, expIndex);
}

bool dsskey_GetDataForUI(DSSKEY_MODULE_TYPE module, int first, int count, VNList<DssKeyLogicData>& records,
                         int expIndex)
{
    return Keys().GetDataForUI(module, first, count, records, expIndex);
}

void dsskey_UpdateStatus(DSSKEYINFO key, int status)
{
    if (CDssKey* found = Keys().GetDsskeyAction(key))
        found->UpdateStatus(status);
}

static void SetLight(DSSKEY_MODULE_TYPE type, int expIndex, int keyIndex, int light)
{
    const CDssKeyModule* module = Keys().GetDssKeyModule(type, expIndex);
    // A missing module and a missing key both end in the log line below, so an index without a key
    // does no harm to the caller.
    if (CDssKey* key = module ? module->GetDSSKey(keyIndex) : nullptr)
        key->LightCtrl(light, false);
    else
        app_log(MODULE_KEYS, 4, "no key %d of module %d to light\n", keyIndex, expIndex);
}

// The -1 stands for no expansion module, as line keys belong to the phone itself.
void dsskey_LightCtrl(int lineKey, int light) { SetLight(DMT_LINEKEY_MODULE, -1, lineKey, light); }
void dsskey_EXPLightCtrl(int expIndex, int keyIndex, int light)
{
    // The caller gives no type, because the modules in use share the one that the port reports.
    SetLight(dsskey_GetEXPType(), expIndex, keyIndex, light);
}

DssKey_Type dsskey_GetTypeByName(const std::string& name)
{
    const KeyType* type = FindKeyTypeByName(name);
    // An unknown name is an ordinary result here and gives DSSKEY_NA.
    return type ? type->id : DSSKEY_NA;
}

// Forwarding, do-not-disturb, parked calls

void dsskey_SetCurrentFWDKeyIndex(DSSKEYINFO key) { Keys().SetCurrentFWDKeyIndex(key); }
void dsskey_UpdateFWDLight() { Keys().UpdateFWDLight(); }
void dsskey_UpDataCustomFWDLight() { Keys().UpdateFWDLight(); }
void dsskey_UpdateDNDLight() { Keys().UpdateDNDLight(); }

bool dsskey_UpdateStatusByDNDOrFWDChanged(int accountId)
{
    // The true that follows does not depend on this call, so callers cannot learn from it whether
    // a label changed.
    Keys().UpdateLinekeyLable(accountId);
    return true;
}

void dsskey_ProcessCallParkNotif(int accountId, bool parked) { Keys().ProcessCallParkNotif(accountId, parked); }

// Pages of line keys

static CDssKeyModule& PhoneKeys() { return Keys().GetPhoneKeys(); }

int dsskey_GetPerPageCount() { return PhoneKeys().GetPerPageCount(); }
int dsskey_GetMaxVaildDsskeyIndex() { return PhoneKeys().GetMaxVaildDsskeyIndex(); }
int dsskey_QueryDsskeyLocalPage(int keyIndex, int* lock) { return PhoneKeys().QueryDsskeyLocalPage(keyIndex, lock); }
int dsskey_QueryIsFloatDssKey(int keyIndex, int* lock) { return PhoneKeys().QueryIsFloatDssKey(keyIndex, lock); }
int dsskey_QueryLockDssKey(int keyIndex, int* lock) { return PhoneKeys().QueryLockDssKey(keyIndex, lock); }

void dsskey_SetPerPageCount(DSSKEY_MODULE_TYPE module, int count)
{
    if (module == DMT_LINEKEY_MODULE)           // modules have pages of a fixed size
        PhoneKeys().SetPerPageCount(count);
}

// The expansion port

DSSKEY_MODULE_TYPE dsskey_GetEXPType() { return CEXPHelper::GetCurrentEXPType(); }
int dsskey_GetEXPNum() { return GetEXPHelperInstance()->GetEXPModuleNum(); }
int dsskey_EHSCtrl(int index, int command) { return GetEXPHelperInstance()->EHSCtrl(index, command); }

// The pick-up menu and BLF lists

static CPickupMenu& Menu() { return *CPickupMenu::GetInstance(); }

bool dsskey_BeNeedShowPickupMenu() { return Menu().BeNeedShowPickupMenu(); }
bool dsskey_GetPickupMenuList(VNList<std::string>& lines) { return Menu().GetMenuList(lines); }
bool dsskey_GetPickupMenuItem(key_status& item, int line) { return Menu().GetKeyStatusByIndex(item, line); }
bool dsskey_CancelPickupMenuShow(int) { return Menu().CancelPickupMenuShow(); }
bool dsskey_IsNeedUpdateBlfList() { return AutoBLFList_IsNeedUpdate(); }

bool dsskey_QueryBlfList()
{
    // The answer comes later if at all: the true below says that the request was passed on, not
    // that a list has arrived.
    Keys().GetAutoLists().QueryBlfList();
    return true;
}
