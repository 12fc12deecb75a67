#include "absent.h"

#include "KeyMessages.h"
#include "keypanel.h"

int dsskey_ProcessSIPMSG(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int dsskey_ManagerMSG(msgObject& msg)
{
    Absent(__func__);
    return {};
}

int dsskey_ProcessTimer(msgObject& msg)
{
    Absent(__func__);
    return {};
}

void dsskey_Init()
{
    Absent(__func__);
}

bool dsskey_OnDssKeyClick(DSSKEYINFO key)
{
    Absent(__func__);
    return {};
}

bool dsskey_OnDssKeyLongClick(DSSKEYINFO key)
{
    Absent(__func__);
    return {};
}

bool dsskey_IsEXPKey(int key)
{
    Absent(__func__);
    return {};
}

bool dsskey_OnEXPKeyPress(DSSKEYINFO key)
{
    Absent(__func__);
    return {};
}

bool dsskey_OnEXPKeyRelease(DSSKEYINFO key)
{
    Absent(__func__);
    return {};
}

CDssKey* dsskey_GetDsskeyAction(DSSKEYINFO key)
{
    Absent(__func__);
    return {};
}

bool dsskey_GetDsskeyValue(const CDssKey* key, std::string& value)
{
    Absent(__func__);
    return {};
}

bool dsskey_GetDataForUI(DSSKEY_MODULE_TYPE module, int keyIndex, DssKeyLogicData& record, int expIndex)
{
    Absent(__func__);
    return {};
}

bool dsskey_GetDataForUI(DSSKEY_MODULE_TYPE module, int first, int count, VNList<DssKeyLogicData>& records,
                         int expIndex)
{
    Absent(__func__);
    return {};
}

void dsskey_UpdateStatus(DSSKEYINFO key, int status)
{
    Absent(__func__);
}

void dsskey_LightCtrl(int lineKey, int light)
{
    Absent(__func__);
}

void dsskey_EXPLightCtrl(int expIndex, int keyIndex, int light)
{
    Absent(__func__);
}

DssKey_Type dsskey_GetTypeByName(const std::string& name)
{
    Absent(__func__);
    return {};
}

void dsskey_SetCurrentFWDKeyIndex(DSSKEYINFO key)
{
    Absent(__func__);
}

void dsskey_SetCurrentDNDKeyIndex(DSSKEYINFO key)
{
    Absent(__func__);
}

void dsskey_UpdateFWDLight()
{
    Absent(__func__);
}

void dsskey_UpDataCustomFWDLight()
{
    Absent(__func__);
}

void dsskey_UpdateDNDLight()
{
    Absent(__func__);
}

bool dsskey_UpdateStatusByDNDOrFWDChanged(int accountId)
{
    Absent(__func__);
    return {};
}

void dsskey_ProcessCallParkNotif(int accountId, bool parked)
{
    Absent(__func__);
}

int dsskey_GetPerPageCount()
{
    Absent(__func__);
    return {};
}

void dsskey_SetPerPageCount(DSSKEY_MODULE_TYPE module, int count)
{
    Absent(__func__);
}

int dsskey_GetMaxVaildDsskeyIndex()
{
    Absent(__func__);
    return {};
}

int dsskey_QueryDsskeyLocalPage(int keyIndex, int* lockMode)
{
    Absent(__func__);
    return {};
}

int dsskey_QueryIsFloatDssKey(int keyIndex, int* lockMode)
{
    Absent(__func__);
    return {};
}

int dsskey_QueryLockDssKey(int keyIndex, int* lockMode)
{
    Absent(__func__);
    return {};
}

DSSKEY_MODULE_TYPE dsskey_GetEXPType()
{
    Absent(__func__);
    return {};
}

int dsskey_GetEXPNum()
{
    Absent(__func__);
    return {};
}

int dsskey_EHSCtrl(int index, int command)
{
    Absent(__func__);
    return {};
}

bool dsskey_BeNeedShowPickupMenu()
{
    Absent(__func__);
    return {};
}

bool dsskey_GetPickupMenuList(VNList<std::string>& lines)
{
    Absent(__func__);
    return {};
}

bool dsskey_GetPickupMenuItem(key_status& item, int line)
{
    Absent(__func__);
    return {};
}

bool dsskey_CancelPickupMenuShow(int)
{
    Absent(__func__);
    return {};
}

bool dsskey_IsNeedUpdateBlfList()
{
    Absent(__func__);
    return {};
}

bool dsskey_QueryBlfList()
{
    Absent(__func__);
    return {};
}
