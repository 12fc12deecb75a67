/*
 * Spreads the members of the accounts' BLF lists over the keys that are free. AutoSetBLFList()
 * stores an account's list, UpdateBlfListDsskey() then frees and assigns keys module by module,
 * and ShowMembers() finally gives each key object its member. While a call exists the keys keep
 * their assignment; flags record the postponed work and OnTimer() does it later. Keys receive
 * pointers into m_listBlfData, so each change of the lists ends in ShowMembers().
 */
#include "AutoBLFList.h"
#include <algorithm>
#include "AccountManager.h"
#include "DssKeyBLF.h"
#include "DssKeyManager.h"
#include "callcore.h"
#include "configParser.h"

bool CAutoBLFList::IsOn() { return configParser_GetConfigInt("AutoBlfListEnable") != 0; }

void CAutoBLFList::Init()
{
    if (IsOn())
        UnboundBLFlist();
}

// Members

bool CAutoBLFList::IsNumberExist(const std::string& user, int accountId) const
{
    const auto found = m_listBlfData.find(accountId);
    return found != m_listBlfData.end() &&
           std::any_of(found->second.begin(), found->second.end(),
                       [&](const BLF_DATE& member) { return member.strUser == user; });
}

void CAutoBLFList::AutoSetBLFList(int accountId, const CBLFListParse& list)
{
    // Creates an empty list for an account that has none yet.
    std::vector<BLF_DATE>& members = m_listBlfData[accountId];
    // Only a full list decides who is a member. A partial one updates members that are already
    // known, and its other entries are ignored.
    if (list.IfFullList()) {
        members.clear();
        for (const BLF_DATE& entry : list.GetList())
            if (&entry == list.GetElement(entry.strUser))       // skips further calls of a member
                members.push_back(entry);
    }
    for (BLF_DATE& member : members)
        if (const BLF_DATE* told = list.GetElement(member.strUser)) {
            // Taken before the next line overwrites the member.
            const std::string name = list.IfFullList() ? told->strName : member.strName;    // partial lists may lack it
            member = *told;
            member.strName = name;
            // Asks for the status by number, because a member with several calls has several
            // entries and told is just one of them.
            member.cStatus = list.GetStatus(member.strUser);
        }
    UpdateBlfListDsskey();
}

// Members and their keys stay; only the states become unknown until the next notice.
void CAutoBLFList::ForgetStates()
{
    for (auto& [line, members] : m_listBlfData)
        for (BLF_DATE& member : members)
            member.cStatus = CN_BLF_STATUS_UNKOWN;
    ShowMembers();
}

void CAutoBLFList::Clear(int accountId)
{
    if (m_listBlfData.erase(accountId) > 0)
        UpdateBlfListDsskey();
}

// Counts n through the lists of all accounts as if they were one. With lists of 3 and 2 members, n
// = 4 becomes 1 after the first list and gives the second member of the second. accountId is set
// only if a member is found.
const BLF_DATE* CAutoBLFList::GetBlfListInfo(int n, int& accountId) const
{
    if (IsOn())
        for (const auto& [line, members] : m_listBlfData) {
            const int count = static_cast<int>(members.size());
            if (n < count) {
                accountId = line;
                return &members[n];
            }
            n -= count;
        }
    return nullptr;
}

// Keys

std::vector<CDssKeyModule*> CAutoBLFList::ModulesInOrder() const
{
    std::vector<CDssKeyModule*> modules;
    // The expansion modules end at the first index that has none.
    for (int i = 0; CDssKeyModule* module = m_keys.GetDssKeyModule(m_keys.GetEXPType(), i); ++i)
        modules.push_back(module);
    const bool modulesFirst = IsOn() && configParser_GetConfigInt("AutoBlfListSequenceType") != 0;
    // The phone's own keys go last if the modules are to be filled first, otherwise they go to the
    // front.
    modules.insert(modulesFirst ? modules.end() : modules.begin(), &m_keys.GetPhoneKeys());
    return modules;
}

static void ResetBlflistDssKey(DssKeyLogicData& record)
{
    record.eDKType = DSSKEY_NA;
    record.iLineIndex = record.iSubIndex = -1;
    record.strValue = record.strLabel = record.strExtension = "";
}

// The key's own index is also its line, so key index 2 gets line index 2.
static void ResetBlflistLineKey(DssKeyLogicData& record)
{
    ResetBlflistDssKey(record);
    record.eDKType = DSSKEY_LINE;
    record.iLineIndex = record.iSubIndex = record.iDsskeyID;
    record.strValue = "0";
}

// Frees a list member's key: key 3 becomes the key of line 3 again, or has no function if there is no such line.
static void ReleaseMemberKey(DssKeyLogicData& record)
{
    // Indexes start at 0: with 6 possible accounts, line keys 0 to 5 become line keys again and
    // key 6 gets no function.
    const bool isLine = record.eModuleType == DMT_LINEKEY_MODULE &&
                        record.iDsskeyID < CAccountManager::GetInstance()->GetMaxAccountNum(true);
    if (record.eDKType == DSSKEY_BLFLIST)
        (isLine ? ResetBlflistLineKey : ResetBlflistDssKey)(record);
}

// The key of a disabled line is free. A line that only fails to register keeps its key.
static bool IsFree(const DssKeyLogicData& record)
{
    if (record.eDKType != DSSKEY_LINE)
        return record.eDKType == DSSKEY_NA;
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(record.iLineIndex);
    // A line key without a valid line index is not free. One whose account does not exist is.
    return record.iLineIndex >= 0 && (!account || !account->IsAccountEnable());
}

void CAutoBLFList::UnboundBLFlist()
{
    // During a call only the flag is set, and OnTimer() tries again.
    SetUnboundLaterFlag(talkLogic_SessionExist(false));
    if (IsNeedUnbound())
        return;
    for (CDssKeyModule* module : ModulesInOrder())
        module->ChangeKeys(ReleaseMemberKey);
}

// Assigns the members from next onwards to this module's free keys. next carries over between
// modules: if the first takes members 0 and 1, the second begins with 2.
void CAutoBLFList::AutoUpdateBLFList(CDssKeyModule& module, int& next) const
{
    module.ChangeKeys([&](DssKeyLogicData& record) {
        // Keys of members are freed first, so they are handed out again in order and a shorter
        // list leaves the surplus keys free. This includes hidden keys, which then get no member.
        ReleaseMemberKey(record);
        int accountId = -1;
        const bool isFree = IsFree(record) && !module.IsHidden(record.iDsskeyID);
        const BLF_DATE* member = isFree ? GetBlfListInfo(next, accountId) : nullptr;
        if (!member)
            return;
        ResetBlflistDssKey(record);
        record.eDKType = DSSKEY_BLFLIST;
        record.iLineIndex = record.iSubIndex = accountId;
        record.eLockType = 0;
        ++next;
    });
}

void CAutoBLFList::UpdateBlfListDsskey()
{
    // With the function off nothing is postponed, so the flag is cleared.
    SetUpdateLaterFlag(IsOn() && talkLogic_SessionExist(false));
    int next = 0;
    if (IsOn() && !m_iUpdateLater)
        for (CDssKeyModule* module : ModulesInOrder())
            AutoUpdateBLFList(*module, next);
    // Also needed when the assignment is postponed, so that the keys show new states during a
    // call.
    ShowMembers();
}

const BLF_DATE* CAutoBLFList::FindMember(const CDssKeyBLFList& key, size_t place) const
{
    const auto list = m_listBlfData.find(key.GetLineID());
    if (list == m_listBlfData.end())
        return nullptr;
    const std::vector<BLF_DATE>& members = list->second;
    // Normally the nth key of a line shows its nth member. While the assignment is postponed the
    // list may have changed: if A, B, C becomes A, C, the place of B's key would give C, so the
    // number decides and B's key gets no member.
    if (!m_iUpdateLater || key.GetValue().empty())
        return place < members.size() ? &members[place] : nullptr;
    const auto own = std::find_if(members.begin(), members.end(),
                                  [&](const BLF_DATE& member) { return member.strUser == key.GetValue(); });
    return own == members.end() ? nullptr : &*own;
}

void CAutoBLFList::ShowMembers() const
{
    std::map<int, size_t> places;               // next position in each line's list
    // The modules must be visited in the same order as for the assignment, or the places would not
    // match. A new line starts at place 0.
    for (const CDssKeyModule* module : ModulesInOrder())
        for (const auto& key : module->GetKeys())
            if (auto* shown = dynamic_cast<CDssKeyBLFList*>(key.get()))
                shown->SetMember(FindMember(*shown, places[shown->GetLineID()]++));
}

bool CAutoBLFList::OnTimer(uintptr_t timer)
{
    if (!m_update.Is(timer))
        return false;
    // Cancelled before the calls below, as each of them sets its flag again if a call still
    // exists.
    m_update.Cancel();
    // Freeing comes first, since afterwards it would take away the keys that the update assigns.
    if (IsNeedUnbound())
        UnboundBLFlist();
    if (IsNeedUpdate())
        UpdateBlfListDsskey();
    return true;
}

// The same functions, called on GetInstance()

CAutoBLFList* CAutoBLFList::GetInstance() { return &GetDsskeyManagerInstance()->GetAutoLists(); }

// The object belongs to the key manager, so these functions need the manager to exist.
void AutoBLFList_Init() { CAutoBLFList::GetInstance()->Init(); }
void AutoBLFList_AutoSetBLFList(int accountId, const CBLFListParse& list)
{
    CAutoBLFList::GetInstance()->AutoSetBLFList(accountId, list);
}
void AutoBLFList_Clear(int accountId) { CAutoBLFList::GetInstance()->Clear(accountId); }
void AutoBLFList_UpdateBlfListDsskey() { CAutoBLFList::GetInstance()->UpdateBlfListDsskey(); }
void AutoBLFList_UnboundBLFlist() { CAutoBLFList::GetInstance()->UnboundBLFlist(); }
void AutoBLFList_SetUpdateLaterFlag(bool later) { CAutoBLFList::GetInstance()->SetUpdateLaterFlag(later); }
bool AutoBLFList_IsNeedUpdate() { return CAutoBLFList::GetInstance()->IsNeedUpdate(); }
