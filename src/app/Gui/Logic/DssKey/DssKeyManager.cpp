/*
 * Owns the modules of programmable keys, on the phone and on expansion modules, and passes
 * presses, timers, account changes and setting changes on to them. m_modules is indexed by a
 * number made of module type and expansion index, while settings and the pickup menu name a key by
 * one flat number over all modules. Whenever keys are loaded, FillNewKeys gives them list members,
 * calls and lamps. Pointers to keys are therefore best looked up anew after a load or a change of
 * modules.
 */
#include "DssKeyManager.h"
#include <algorithm>
#include "AccountManager.h"
#include "BLFList/AutoBLFList.h"
#include "DssKeyLine.h"
#include "KeySets/KeyMessages.h"
#include "KeypanelUI.h"
#include "PhoneNumber.h"
#include "TalklogicManager.h"
#include "awaymode.h"
#include "callcore.h"
#include "configParser.h"
#include "keypanel.h"
#include "trace.h"

constexpr int kLineKeysPerPage = 10;

CDssKeyManager* GetDsskeyManagerInstance()
{
    static auto* const manager = new CDssKeyManager;            // never deleted: key destructors use screens and calls
    return manager;
}

CDssKeyManager::CDssKeyManager()
    : m_currentFWDKey(configParser_GetConfigInt("MemoryLightFWD")),
      m_currentDNDKey(configParser_GetConfigInt("MemoryLightDND")), m_autoLists(std::make_unique<CAutoBLFList>(*this))
{
    // The phone's own module exists from the start, though its keys are loaded only in Init.
    m_modules[GetPrimaryKey(DMT_LINEKEY_MODULE, -1)] = std::make_unique<CDssKeyModule>(DMT_LINEKEY_MODULE);
    std::fill(std::begin(m_remoteStates), std::end(m_remoteStates), CN_BLF_STATUS_UNKOWN);
}

CDssKeyManager::~CDssKeyManager() = default;

// Start

void CDssKeyManager::Init()
{
    // Loads the keys first, since the list and message handlers that follow work on them.
    InitModuleKeys();
    RegisterAcdMSGHandler();
    m_autoLists->Init();
    BLFList_RegisterMSGHandler();
    // Posted with 0 and no data; UpdateKeysInfo ignores such a message, so it causes no second
    // load here.
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_DSSKEY, 0);
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_DSSKEY_CHANGED, 0);
    dsskey_SwitchPageTip(configParser_GetConfigInt("EnablePageTips") != 0);
}

void CDssKeyManager::InitModuleKeys()
{
    RefeshDssKeyCache(DMT_LINEKEY_MODULE, -1);
    GetPhoneKeys().SetPerPageCount(kLineKeysPerPage);
    SetEXPModules(m_expType, m_expNum);
}

int CDssKeyManager::GetPrimaryKey(DSSKEY_MODULE_TYPE type, int expIndex)
{
    // Type 2 with index 1 would give 2 * 65536 + 1 = 131073. The phone has no expansion index, so
    // its -1 becomes 0; for an expansion module a negative index is an error and gives -1.
    return DSSKEYINFO::IsEXPModule(type) && expIndex < 0 ? -1 : type << 16 | std::max(expIndex, 0);
}

void CDssKeyManager::RefeshDssKeyCache(DSSKEY_MODULE_TYPE type, int expIndex)
{
    const int number = GetPrimaryKey(type, expIndex);
    // Has to come before the lookup, because operator[] would create an entry for the bad number.
    if (number < 0)
        return;
    std::unique_ptr<CDssKeyModule>& module = m_modules[number];
    if (!module)
        module = std::make_unique<CDssKeyModule>(type, expIndex);
    // An existing module is loaded again and not replaced, so that LoadFromFile can compare with
    // the keys it has.
    module->LoadFromFile();
}

// Also serves to reload modules that stay. Going from 3 modules to 1 of the same type removes
// indexes 1 and 2 and loads 0 again; a new type removes all former expansion modules. The phone's
// module is never removed.
void CDssKeyManager::SetEXPModules(DSSKEY_MODULE_TYPE type, int count)
{
    for (auto entry = m_modules.begin(); entry != m_modules.end();) {
        const DSSKEY_MODULE_TYPE oldType = GetTypeByPrimaryKey(entry->first);
        const bool isLeft = oldType == type && entry->second->GetEXPModuleIndex() < count;
        const bool isGone = DSSKEYINFO::IsEXPModule(oldType) && !isLeft;
        // erase returns the next entry; stepping on from an erased one would be invalid.
        entry = isGone ? m_modules.erase(entry) : std::next(entry);
    }
    // Set before the loading, since flat key numbers are resolved with the current type.
    m_expType = type;
    m_expNum = count;
    for (int i = 0; i < count; ++i)
        RefeshDssKeyCache(type, i);
    FillNewKeys();
    UpdateRemoteStatus();
}

void CDssKeyManager::FillNewKeys()
{
    // List members are placed first because they can cover line keys; GetFreeLineKeys then offers
    // only the line keys still visible.
    m_autoLists->UpdateBlfListDsskey();
    for (CDssKeyLine* key : GetFreeLineKeys(-1))
        talkLogic_BindLineKey(key);
    UpdateDNDLight();
    UpdateFWDLight();
    QueryBLFStatus();
}

// Keys

CDssKeyModule* CDssKeyManager::GetDssKeyModule(DSSKEY_MODULE_TYPE type, int expIndex) const
{
    // A negative number is never stored, so an invalid index simply finds nothing.
    const auto found = m_modules.find(GetPrimaryKey(type, expIndex));
    return found == m_modules.end() ? nullptr : found->second.get();
}

CDssKey* CDssKeyManager::GetDsskeyAction(DSSKEYINFO key) const
{
    const CDssKeyModule* module = GetDssKeyModule(key.ModuleType(), key.ExpIndex());
    return module ? module->GetDSSKey(key.KeyIndex()) : nullptr;
}

CDssKey* CDssKeyManager::GetDsskeyInfoByKeyIndex(int flatNumber) const
{
    if (flatNumber < 0)
        return nullptr;
    if (flatNumber < DSSKEYINFO::kPhoneKeys)
        return GetDsskeyAction({DMT_LINEKEY_MODULE, flatNumber, -1});
    // Flat numbers count the phone's keys first, then kModuleKeys for each expansion module. With
    // kPhoneKeys + kModuleKeys + 3 the quotient is 1 and the remainder 3: key 3 of the second
    // module.
    const auto place = std::div(flatNumber - DSSKEYINFO::kPhoneKeys, DSSKEYINFO::kModuleKeys);
    return GetDsskeyAction({m_expType, place.rem, place.quot});
}

std::vector<CDssKeyLine*> CDssKeyManager::GetLineKeys(int accountId) const
{
    std::vector<CDssKeyLine*> found;
    for (CDssKeyLine* key : GetKeys<CDssKeyLine>())
        if (accountId == -1 || accountId == key->GetRealBindAccount())
            found.push_back(key);
    return found;
}

std::vector<CDssKeyLine*> CDssKeyManager::GetFreeLineKeys(int accountId) const
{
    std::vector<CDssKeyLine*> free;
    for (CDssKeyLine* key : GetLineKeys(accountId)) {
        // The module is there for certain, since the key was just found in one.
        const CDssKeyModule& module = *GetDssKeyModule(key->GetMouleType(), key->GetEXPModuleIndex());
        const int shown = module.QueryLockDssKey(key->GetDsskeyID(), nullptr);
        // A key is free if it has no call and no other key is shown in its place. A negative
        // result means that there is no such key.
        if (!key->IsBound() && (shown < 0 || shown == key->GetDsskeyID()))
            free.push_back(key);
    }
    return free;
}

CDssKeyLine* CDssKeyManager::GetUnboundLineDsskey(const CAccount* account) const
{
    const auto keys = account ? GetFreeLineKeys(account->GetAccountId()) : std::vector<CDssKeyLine*>();
    return keys.empty() ? nullptr : keys.front();
}

bool CDssKeyManager::GetDssKeyAttrib(DSSKEY_MODULE_TYPE type, int keyIndex, DssKeyLogicData& record, int expIndex) const
{
    const CDssKeyModule* module = GetDssKeyModule(type, expIndex);
    return module && module->GetDssKeyAttrib(keyIndex, record);
}

bool CDssKeyManager::GetDataForUI(DSSKEY_MODULE_TYPE type, int keyIndex, DssKeyLogicData& record, int expIndex) const
{
    const CDssKeyModule* module = GetDssKeyModule(type, expIndex);
    CDssKey* key = module ? module->GetDSSKey(keyIndex) : nullptr;
    if (!key)
        return false;
    // Gives what the key shows at present, with status and made-up label, whereas GetDssKeyAttrib
    // gives the module's record.
    record = key->GetDataForUI();
    return true;
}

bool CDssKeyManager::GetDataForUI(DSSKEY_MODULE_TYPE type, int first, int count, VNList<DssKeyLogicData>& records,
                                  int expIndex) const
{
    DssKeyLogicData record;
    // Missing keys are skipped and the records appended, so a record's position does not tell its
    // key index. The result is true if the module exists, even if nothing was added.
    for (int i = first; i < first + count; ++i)
        if (GetDataForUI(type, i, record, expIndex))
            records.push_back(record);
    return GetDssKeyModule(type, expIndex) != nullptr;
}

int CDssKeyManager::GetAllDsskeyNum() const { return DSSKEYINFO::kPhoneKeys + DSSKEYINFO::kModuleKeys * m_expNum; }

std::string CDssKeyManager::GetNameOfParty(const std::string& number) const
{
    for (const CDssKey* key : GetKeys()) {
        const DssKey_Type type = key->GetDsskeyType();
        const bool isParty = HasTrait(type, CALLS) && HasTrait(type, NAMES_PARTY);  // other labels name a function
        const std::string party = CTalklogicManager::WithoutOwnServer(key->GetValue());
        // The server part is cut off before the comparison. The first labelled key that matches
        // gives the name.
        if (isParty && !key->GetLabel().empty() && IsSameNumber(party, number))
            return key->GetLabel();
    }
    return "";
}

// Events

bool CDssKeyManager::OnDsskeyClick(DSSKEYINFO key)
{
    CDssKeyModule* module = GetDssKeyModule(key.ModuleType(), key.ExpIndex());
    return module && module->OnKeyPress(key.KeyIndex());
}

bool CDssKeyManager::OnTimer(uintptr_t timer)
{
    // The first one to recognise the timer ends the search, so each must answer true only for its
    // own.
    return OnRemoteStatusTimer(timer) || m_autoLists->OnTimer(timer) ||
           std::any_of(m_modules.begin(), m_modules.end(), [=](const auto& entry) {
               return entry.second->OnTimer(timer);
           });
}

static bool IsInUse(int state) { return state == LINE_REGISTERED || state == LINE_DEFAULT; }

void CDssKeyManager::OnLineStateChange(msgObject& msg)
{
    const int accountId = static_cast<int>(msg.wParam);
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(accountId);
    // wParam is the account, lParam its former state. A change from one usable state to another
    // needs no work on the keys.
    if (!account || (account->IsAccountUsable() && IsInUse(static_cast<int>(msg.lParam))))
        return;                                 // was usable before, too: only the default account may have changed
    if (!account->IsAccountUsable())
        ResetBlfListByLineId(accountId);
    else if (CAutoBLFList::IsOn())
        m_autoLists->UpdateBlfListDsskey();     // a list member may occupy this line's key
    if (m_queryBLF)
        QueryBLFStatus();
    for (CDssKeyLine* key : GetKeys<CDssKeyLine>())
        if (key->GetRealBindAccount() == accountId || key->IsAutomatic())
            key->UpdateLineInfo();
}

void CDssKeyManager::OnConfigChange(msgObject& msg)
{
    switch (msg.wParam) {
        case ST_DSSKEY:
            // -1 reloads everything, including the expansion modules; any other value is the type
            // of the module to reload.
            if (msg.lParam == -1)
                InitModuleKeys();
            else
                UpdateKeysInfo(static_cast<DSSKEY_MODULE_TYPE>(msg.lParam), -1, msg);
            break;
        case ST_EXPKEY:
            UpdateKeysInfo(m_expType, static_cast<int>(msg.lParam), msg);
            break;
        case ST_ACD:
            SetAutoACDAvailTimer();
            break;
        case ST_PAGE_TIPS:
            dsskey_SwitchPageTip(configParser_GetConfigInt("EnablePageTips") != 0);
            break;
        case ST_AUTO_BLFLIST:
            // When the lists are switched off their keys are only released; when switched on, the
            // status is queried and the keys are filled.
            if (!CAutoBLFList::IsOn()) {
                m_autoLists->UnboundBLFlist();
                break;
            }
            QueryBLFStatus();
            m_autoLists->UpdateBlfListDsskey();
            break;
    }
}

// The message's data lists the changed keys; without data the message is for other libraries. The list is not read,
// since LoadFromFile finds the changes.
void CDssKeyManager::UpdateKeysInfo(DSSKEY_MODULE_TYPE type, int expIndex, msgObject& msg)
{
    CDssKeyModule* module = GetDssKeyModule(type, expIndex);
    if (msg.GetExtraSize() == 0 || !module)
        return;
    module->LoadFromFile();
    // The load may have created keys, which still lack members, calls and lamps.
    FillNewKeys();
}

// Lamps and labels

void CDssKeyManager::UpdateFWDLight()
{
    const bool on = fwd_IsForwardOn(-1, FORWARD_ANY);
    const CDssKey* current = GetDsskeyInfoByKeyIndex(m_currentFWDKey);
    // The remembered key is dropped when forwarding ends or the key has got another function. A
    // number whose key does not exist at the moment is kept, for instance that of a removed
    // module.
    if (current && (!on || current->GetDsskeyType() != DSSKEY_FORWARD))
        SetCurrentFWDKeyIndex({});
    for (CDssKey* key : GetKeys())
        if (key->GetDsskeyType() == DSSKEY_FORWARD)
            key->LightCtrl(on ? KEY_LIGHT_GREEN : KEY_LIGHT_OFF, false);
}

void CDssKeyManager::UpdateDNDLight()
{
    for (CDssKey* key : GetKeys())
        if (key->GetDsskeyType() == DSSKEY_DND)
            key->LightCtrl(dnd_IsDNDOn(-1) ? KEY_LIGHT_GREEN : KEY_LIGHT_OFF, false);
}

void CDssKeyManager::TurnLightOff(DssKey_Type type)
{
    // DSSKEY_UNSET stands for all types. Going through LightCtrl also puts out the page button
    // light of line keys.
    for (CDssKey* key : GetKeys())
        if (type == DSSKEY_UNSET || type == key->GetDsskeyType())
            key->LightCtrl(KEY_LIGHT_OFF, false);
}

void CDssKeyManager::UpdateLinekeyLable(int accountId)
{
    // Redraws with the account the keys have; UpdateLinekey lets unbound keys choose their account
    // again first.
    for (CDssKeyLine* key : GetLineKeys(accountId))
        key->UpdateLineDsskeyStatus();
}

void CDssKeyManager::UpdateLinekey(int accountId)
{
    for (CDssKeyLine* key : GetLineKeys(accountId))
        key->UpdateLineInfo();
}

void CDssKeyManager::ProcessCallParkNotif(int accountId, bool parked)
{
    // One account may have several line keys, and each shows the parked call.
    for (CDssKeyLine* key : GetLineKeys(accountId))
        key->SetLightStatus(CN_BLF_STATUS_PARKED, parked);
}

void CDssKeyManager::SaveKeyNumber(DSSKEYINFO key, int& number, const char* setting)
{
    const int flat = key.valid() ? key.GetAbsoluteIndex() : -1;
    // exchange stores the new number and returns the old one, so the setting is written only on a
    // real change. An invalid key is saved as -1, which GetDsskeyInfoByKeyIndex resolves to no
    // key.
    if (std::exchange(number, flat) != flat)
        configParser_SetConfigInt(setting, flat);
}

void CDssKeyManager::SetCurrentFWDKeyIndex(DSSKEYINFO key) { SaveKeyNumber(key, m_currentFWDKey, "MemoryLightFWD"); }
void CDssKeyManager::SetCurrentDNDKeyIndex(DSSKEYINFO key) { SaveKeyNumber(key, m_currentDNDKey, "MemoryLightDND"); }
