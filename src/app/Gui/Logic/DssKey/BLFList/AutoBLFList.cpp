#include "absent.h"

#include "AutoBLFList.h"
#include "DssKeyManager.h"

CAutoBLFList* CAutoBLFList::GetInstance()
{
    static auto* const lists = new CAutoBLFList(*GetDsskeyManagerInstance());
    return lists;
}

void CAutoBLFList::Init()
{
    Absent(__func__);
}

void CAutoBLFList::AutoSetBLFList(int accountId, const CBLFListParse* list)
{
    Absent(__func__);
}

void CAutoBLFList::Clear(int accountId)
{
    Absent(__func__);
}

void CAutoBLFList::UpdateBlfListDsskey(bool force)
{
    Absent(__func__);
}

void CAutoBLFList::UnboundBLFlist(bool force)
{
    Absent(__func__);
}

bool CAutoBLFList::OnTimer(uintptr_t timer)
{
    Absent(__func__);
    return {};
}

const BLF_DATE* CAutoBLFList::GetBlfListInfo(int index, int& accountId) const
{
    Absent(__func__);
    return {};
}

bool CAutoBLFList::IsNumberExist(const std::string& user, int accountId) const
{
    Absent(__func__);
    return {};
}

void CAutoBLFList::AutoUpdateBLFList(CDssKeyModule* module, int& next)
{
    Absent(__func__);
}

void CAutoBLFList::ResetBlflistLineKey(bool force)
{
    Absent(__func__);
}

void CAutoBLFList::ResetBlflistDssKey(CDssKeyModule* module, bool force)
{
    Absent(__func__);
}

void AutoBLFList_Init()
{
    Absent(__func__);
}

void AutoBLFList_AutoSetBLFList(int accountId, const CBLFListParse* list)
{
    Absent(__func__);
}

void AutoBLFList_Clear(int accountId)
{
    Absent(__func__);
}

void AutoBLFList_UpdateBlfListDsskey(bool force)
{
    Absent(__func__);
}

void AutoBLFList_UnboundBLFlist(bool force)
{
    Absent(__func__);
}

void AutoBLFList_SetUpdateLaterFlag(bool later)
{
    Absent(__func__);
}

bool AutoBLFList_IsNeedUpdate()
{
    Absent(__func__);
    return {};
}
