#include "AutoBLFList.h"
#include <algorithm>
#include "AccountManager.h"
#include "DssKeyBLF.h"
#include "DssKeyManager.h"
#include "callcore.h"
#include "configParser.h"

bool CAutoBLFList::IsOn() { return configParser_GetConfigInt("AutoBlfListEnable") != 0; }

// Members

static bool IsSameMember(const BLF_DATE& a, const BLF_DATE& b)
{
    return a.strUser == b.strUser && a.strName == b.strName;
}

void CAutoBLFList::AutoSetBLFList(int accountId, const CBLFListParse& list)
{
    std::vector<BLF_DATE>& members = m_listBlfData[accountId];
    const std::vector<BLF_DATE> former = members;
    if (list.IfFullList()) {
        members.clear();
        for (const BLF_DATE& entry : list.GetList())
            if (list.GetElement(entry.strUser) == &entry)       // not a further call of a member
                members.push_back(entry);
    }
    for (BLF_DATE& member : members)
        if (const BLF_DATE* told = list.GetElement(member.strUser)) {
            member = *told;
            member.cStatus = list.GetStatus(member.strUser);
        }
    if (!std::equal(members.begin(), members.end(), former.begin(), former.end(), IsSameMember))
        UpdateBlfListDsskey();
}

void CAutoBLFList::Clear(int accountId)
{
    if (m_listBlfData.erase(accountId) > 0)
        UpdateBlfListDsskey();
}

std::vector<CAutoBLFList::Member> CAutoBLFList::AllMembers() const
{
    std::vector<Member> all;
    if (IsOn())
        for (const auto& [accountId, members] : m_listBlfData)
            for (const BLF_DATE& member : members)
                all.push_back({accountId, member});
    return all;
}

// Keys

std::vector<CDssKeyModule*> CAutoBLFList::ModulesInOrder() const
{
    std::vector<CDssKeyModule*> modules;
    for (int i = 0; CDssKeyModule* module = m_vKeys.GetDssKeyModule(m_vKeys.GetEXPType(), i); ++i)
        modules.push_back(module);
    const bool modulesFirst = configParser_GetConfigInt("AutoBlfListSequenceType") != 0;
    modules.insert(modulesFirst ? modules.end() : modules.begin(), &m_vKeys.GetPhoneKeys());
    return modules;
}

// What a member's key is when it has none: a line key where the phone has its lines, else without function.
static DssKeyLogicData WithoutMember(DssKeyLogicData record)
{
    if (record.eDKType != DSSKEY_BLFLIST)
        return record;
    const bool isLine = record.eModuleType == DMT_LINEKEY_MODULE &&
                        record.iDsskeyID < CAccountManager::GetInstance()->GetMaxAccountNum(true);
    record.eDKType = isLine ? DSSKEY_LINE : DSSKEY_NA;
    record.iLineIndex = record.iSubIndex = isLine ? record.iDsskeyID : -1;
    record.strValue = isLine ? "0" : "";
    record.strLabel = record.strExtension = "";
    return record;
}

// The key of a line that is off is free; one that only fails to register keeps its key.
static bool IsFree(const DssKeyLogicData& record)
{
    if (record.eDKType != DSSKEY_LINE)
        return record.eDKType == DSSKEY_NA;
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(record.iLineIndex);
    return record.iLineIndex >= 0 && (!account || !account->IsAccountEnable());
}

void CAutoBLFList::UpdateBlfListDsskey()
{
    m_bUpdateLater = talkLogic_SessionExist(false);
    if (m_bUpdateLater)
        return;
    const std::vector<Member> members = AllMembers();
    auto next = members.begin();
    for (CDssKeyModule* module : ModulesInOrder())
        module->ChangeKeys([&](DssKeyLogicData& record) {
            record = WithoutMember(record);
            if (next == members.end() || !IsFree(record))
                return;
            record.eDKType = DSSKEY_BLFLIST;
            record.iLineIndex = record.iSubIndex = next->accountId;
            record.strValue = next->data.strUser;
            record.strLabel = next->data.strName;
            record.eLockType = 0;
            ++next;
        });
    for (CDssKeyBLFList* key : m_vKeys.GetKeys<CDssKeyBLFList>())
        for (const Member& member : members)
            if (member.accountId == key->GetLineID() && member.data.strUser == key->GetValue()) {
                key->SetExt(member.data.strExtension);
                key->UpdateRemoteStatus(member.data.cStatus);
            }
}

bool CAutoBLFList::OnTimer(uintptr_t timer)
{
    if (!m_vUpdate.Is(timer))
        return false;
    m_vUpdate.Cancel();
    UpdateBlfListDsskey();
    return true;
}
