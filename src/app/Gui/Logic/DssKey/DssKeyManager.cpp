#include "absent.h"

#include "DssKeyManager.h"
#include "KeySets/DssKeyModule.h"

CDssKeyManager::CDssKeyManager() = default;
CDssKeyManager::~CDssKeyManager() = default;

CDssKeyManager* GetDsskeyManagerInstance()
{
    static auto* const manager = new CDssKeyManager;            // never destroyed: a key's end calls screens and calls
    return manager;
}

void CDssKeyManager::Init()
{
    Absent(__func__);
}

void CDssKeyManager::InitModuleKeys()
{
    Absent(__func__);
}

void CDssKeyManager::RefeshDssKeyCache(DSSKEY_MODULE_TYPE type, int expIndex)
{
    Absent(__func__);
}

void CDssKeyManager::SetEXPModules(DSSKEY_MODULE_TYPE type, int count)
{
    Absent(__func__);
}

std::string CDssKeyManager::GetConfigFilePath(DSSKEY_MODULE_TYPE type, int expIndex)
{
    Absent(__func__);
    return {};
}

void CDssKeyManager::CopyXMLConfigToINI(DSSKEY_MODULE_TYPE type, int expIndex)
{
    Absent(__func__);
}

bool CDssKeyManager::SaveConfigToINI(DSSKEY_MODULE_TYPE type, int keyIndex, int expIndex)
{
    Absent(__func__);
    return {};
}

CDssKeyModule* CDssKeyManager::GetDssKeyModule(DSSKEY_MODULE_TYPE type, int expIndex) const
{
    Absent(__func__);
    return {};
}

CDssKey* CDssKeyManager::GetDsskeyAction(DSSKEYINFO key) const
{
    Absent(__func__);
    return {};
}

CDssKey* CDssKeyManager::GetDsskeyInfoByKeyIndex(int flatNumber) const
{
    Absent(__func__);
    return {};
}

CDssKeyLine* CDssKeyManager::GetUnboundLineDsskey(const CAccount* account) const
{
    Absent(__func__);
    return {};
}

bool CDssKeyManager::GetDssKeyAttrib(DSSKEY_MODULE_TYPE type, int keyIndex, DssKeyLogicData& record, int expIndex) const
{
    Absent(__func__);
    return {};
}

bool CDssKeyManager::GetDataForUI(DSSKEY_MODULE_TYPE type, int keyIndex, DssKeyLogicData& record, int expIndex) const
{
    Absent(__func__);
    return {};
}

bool CDssKeyManager::GetDataForUI(DSSKEY_MODULE_TYPE type, int first, int count, VNList<DssKeyLogicData>& records,
                                  int expIndex) const
{
    Absent(__func__);
    return {};
}

int CDssKeyManager::GetAllDsskeyNum() const
{
    Absent(__func__);
    return {};
}

int CDssKeyManager::GetAllDsskeyNum(DSSKEY_MODULE_TYPE type, int expIndex) const
{
    Absent(__func__);
    return {};
}

int CDssKeyManager::GetValidDssKeyNum(DSSKEY_MODULE_TYPE type) const
{
    Absent(__func__);
    return {};
}

int CDssKeyManager::GetMaxVaildDsskeyIndex(DSSKEY_MODULE_TYPE type) const
{
    Absent(__func__);
    return {};
}

DssKey_Type CDssKeyManager::GetDssKeyType(const std::string& name)
{
    Absent(__func__);
    return {};
}

void CDssKeyManager::SetPerPageCount(DSSKEY_MODULE_TYPE type, int count)
{
    Absent(__func__);
}

int CDssKeyManager::GetPerPageCount(DSSKEY_MODULE_TYPE type) const
{
    Absent(__func__);
    return {};
}

int CDssKeyManager::QueryDsskeyLocalPage(DSSKEY_MODULE_TYPE type, int keyIndex, int* lockMode) const
{
    Absent(__func__);
    return {};
}

int CDssKeyManager::QueryIsFloatDssKey(DSSKEY_MODULE_TYPE type, int keyIndex, int* lockMode) const
{
    Absent(__func__);
    return {};
}

int CDssKeyManager::QueryLockDssKey(DSSKEY_MODULE_TYPE type, int keyIndex, int* lockMode) const
{
    Absent(__func__);
    return {};
}

bool CDssKeyManager::OnDsskeyClick(DSSKEYINFO key)
{
    Absent(__func__);
    return {};
}

bool CDssKeyManager::OnTimer(uintptr_t timer)
{
    Absent(__func__);
    return {};
}

bool CDssKeyManager::OnSIPMSG(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool CDssKeyManager::ProcessMessage(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool CDssKeyManager::OnLineStateChange(msgObject& msg)
{
    Absent(__func__);
    return {};
}

bool CDssKeyManager::OnConfigChange(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void CDssKeyManager::UpdateKeysInfo(DSSKEY_MODULE_TYPE type, const std::string& keys, int expIndex)
{
    Absent(__func__);
}

void CDssKeyManager::UpdateFWDLight()
{
    Absent(__func__);
}

void CDssKeyManager::UpdateDNDLight()
{
    Absent(__func__);
}

void CDssKeyManager::TurnLightOff(DssKey_Type type)
{
    Absent(__func__);
}

void CDssKeyManager::UpdateLinekeyLable(int accountId)
{
    Absent(__func__);
}

void CDssKeyManager::UpdateLinekey(int accountId)
{
    Absent(__func__);
}

void CDssKeyManager::ProcessCallParkNotif(int accountId, bool parked)
{
    Absent(__func__);
}

void CDssKeyManager::SetCurrentFWDKeyIndex(DSSKEYINFO key)
{
    Absent(__func__);
}

void CDssKeyManager::SetCurrentDNDKeyIndex(DSSKEYINFO key)
{
    Absent(__func__);
}

int CDssKeyManager::GetPrimaryKey(DSSKEY_MODULE_TYPE type, int expIndex)
{
    Absent(__func__);
    return {};
}

DSSKEY_MODULE_TYPE CDssKeyManager::GetTypeByPrimaryKey(int primaryKey)
{
    Absent(__func__);
    return {};
}

std::vector<CDssKey*> CDssKeyManager::AllKeys() const
{
    Absent(__func__);
    return {};
}

void CDssKeyManager::UpdateRemoteStatusByModule(CDssKeyModule& module, int keyIndex, uint8_t status)
{
    Absent(__func__);
}
