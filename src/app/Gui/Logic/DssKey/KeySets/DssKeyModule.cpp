#include "absent.h"

#include "DssKeyModule.h"

CDssKeyModule::CDssKeyModule(DSSKEY_MODULE_TYPE type, int expIndex)
    : m_tLongPressKey(expIndex), m_eType(type), m_iEXPIndex(expIndex)
{
    Absent(__func__);
}

CDssKeyModule::~CDssKeyModule()
{
    Absent(__func__);
}

bool CDssKeyModule::GetDssKeyAttrib(int keyIndex, DssKeyLogicData& record) const
{
    Absent(__func__);
    return {};
}

bool CDssKeyModule::GetDssKeyAttrib(int first, int count, VNList<DssKeyLogicData>& records) const
{
    Absent(__func__);
    return {};
}

int CDssKeyModule::GetValidDssKeyNum() const
{
    Absent(__func__);
    return {};
}

int CDssKeyModule::GetMaxVaildDsskeyIndex() const
{
    Absent(__func__);
    return {};
}

bool CDssKeyModule::IsValidDsskeyType(DssKey_Type type)
{
    Absent(__func__);
    return {};
}

CDssKey* CDssKeyModule::GetDSSKey(int keyIndex, bool create)
{
    Absent(__func__);
    return {};
}

CDssKey* CDssKeyModule::createDsskey(DSSKEYINFO key)
{
    Absent(__func__);
    return {};
}

CDssKey* CDssKeyModule::ModifyDsskey(DSSKEYINFO key, const DssKeyLogicData& record)
{
    Absent(__func__);
    return {};
}

void CDssKeyModule::DestoryDSSKey(int keyIndex)
{
    Absent(__func__);
}

void CDssKeyModule::DestoryDSSKey(CDssKey* key)
{
    Absent(__func__);
}

void CDssKeyModule::ShowDsskey(DssKeyLogicData& record)
{
    Absent(__func__);
}

void CDssKeyModule::SetPerPageCount(int count)
{
    Absent(__func__);
}

int CDssKeyModule::QueryDsskeyLocalPage(int keyIndex, int* lockMode) const
{
    Absent(__func__);
    return {};
}

int CDssKeyModule::QueryIsFloatDssKey(int keyIndex, int* lockMode) const
{
    Absent(__func__);
    return {};
}

int CDssKeyModule::QueryLockDssKey(int keyIndex, int* lockMode) const
{
    Absent(__func__);
    return {};
}

bool CDssKeyModule::OnKeyPress(int keyIndex)
{
    Absent(__func__);
    return {};
}

bool CDssKeyModule::OnTimer(uintptr_t timer)
{
    Absent(__func__);
    return {};
}

bool CDssKeyModule::OnLineStateChange(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CDssKeyModule::UpdateLinekeyLable(int accountId)
{
    Absent(__func__);
}

void CDssKeyModule::UpdateLinekey(int accountId)
{
    Absent(__func__);
}

void CDssKeyModule::UpdateFWDLight()
{
    Absent(__func__);
}

void CDssKeyModule::UpdateDNDLight()
{
    Absent(__func__);
}

void CDssKeyModule::TurnLightOff(DssKey_Type type)
{
    Absent(__func__);
}

void CDssKeyModule::ResetBLFListDsskeyByLineId(int accountId)
{
    Absent(__func__);
}

CDssKeyLine* CDssKeyModule::GetUnboundLineDsskey(const CAccount* account) const
{
    Absent(__func__);
    return {};
}

void CDssKeyModule::SetEXPLPTimerStatus(bool running)
{
    Absent(__func__);
}

void CDssKeyModule::CorrectActualPagePageCount()
{
    Absent(__func__);
}

int CDssKeyModule::queryDssKeyLockTypeByIndex(int lockMode, int keyIndex) const
{
    Absent(__func__);
    return {};
}
