#include "absent.h"

#include "DssKeyModel.h"

DssKey_Model_Base::DssKey_Model_Base()
{
    Absent(__func__);
}

bool DssKey_Model_Base::GetKeyIndexList(Key_Display* keys, DSSK_MODEL_TYPE set, int page)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetDsskeyList(VNList<DssKey>* keys, DSSK_MODEL_TYPE set, Key_Display* which, int page)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::CheckSupportDKtype(DSSK_MODEL_TYPE set, DssKey_Type type)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetDKtypeList(VNList<DssKey_Type>* types, DSSK_MODEL_TYPE set)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::IsBroadsoftDKtype(DssKey_Type type)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::CheckSupportParamer(DSSK_PARA_TYPE attribute, DSSK_MODEL_TYPE set)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::EnableParamer(DSSK_PARA_TYPE attribute, DSSK_MODEL_TYPE set, DssKey_Type type, int keyIndex)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::EnableValue(DSSK_MODEL_TYPE set, DssKey_Type type, int keyIndex)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::EnableLabel(DSSK_MODEL_TYPE set, DssKey_Type type, int keyIndex)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::EnableLine(DSSK_MODEL_TYPE set, DssKey_Type type, int keyIndex)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::EnableExtension(DSSK_MODEL_TYPE set, DssKey_Type type, int keyIndex)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::IsAttrWithList(DssKey_Type type, DSSK_PARA_TYPE attribute, DSSK_MODEL_TYPE set)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::IsLineWithGroupList(DssKey_Type type)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetAttrListByDKtype(VNList<KeyValue>* list, DssKey_Type type, DSSK_PARA_TYPE attribute,
                                            bool enabled)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetLineListByDKtype(VNList<KeyValue>* list, DssKey_Type type, bool enabled)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetValueListByDKtype(VNList<KeyValue>* list, DssKey_Type type)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetBsftGroupList(VNList<KeyValue>* list)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetXMLGroupList(VNList<KeyValue>* list)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetLocalGroupList(VNList<KeyValue>* list)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetHistoryList(VNList<KeyValue>* list)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetNetworkCalllogList(VNList<KeyValue>* list)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetAccoutList(VNList<KeyValue>* list, bool withAuto)
{
    Absent(__func__);
    return {};
}

bool DssKey_Model_Base::GetBlfListDssKey(DssKey* key, DSSK_MODEL_TYPE set)
{
    Absent(__func__);
    return {};
}

void DssKey_Model_Base::SendMessage(DSSK_MODEL_TYPE set, const std::string& changedKeys, int page)
{
    Absent(__func__);
}

bool Dsskey_M5X_Model::GetDsskey(DssKey* key, DSSK_MODEL_TYPE set, int page, bool keepType)
{
    Absent(__func__);
    return {};
}

bool Dsskey_M5X_Model::SetDsskeyList(DSSK_MODEL_TYPE set, VNList<DssKey>* keys, int page, bool notify)
{
    Absent(__func__);
    return {};
}

bool Dsskey_M5X_Model::SetFactoryDsskeyList(DSSK_MODEL_TYPE set)
{
    Absent(__func__);
    return {};
}

bool Dsskey_M5X_Model::GetKeyIndexList(Key_Display* keys, DSSK_MODEL_TYPE set, int page)
{
    Absent(__func__);
    return {};
}

bool Dsskey_M5X_Model::CheckSupportDKtype(DSSK_MODEL_TYPE set, DssKey_Type type)
{
    Absent(__func__);
    return {};
}

bool Dsskey_M5X_Model::EnableValue(DSSK_MODEL_TYPE set, DssKey_Type type, int keyIndex)
{
    Absent(__func__);
    return {};
}

bool Dsskey_M5X_Model::IsAttrWithList(DssKey_Type type, DSSK_PARA_TYPE attribute, DSSK_MODEL_TYPE set)
{
    Absent(__func__);
    return {};
}

bool Dsskey_M5X_Model::GetValueListByDKtype(VNList<KeyValue>* list, DssKey_Type type)
{
    Absent(__func__);
    return {};
}

bool Dsskey_M5X_Model::IsLineKeyLocked(DSSK_MODEL_TYPE set, const DssKey* key, int keyIndex)
{
    Absent(__func__);
    return {};
}

DssKey_Model_Base* GetModelInitObj()
{
    Absent(__func__);
    return {};
}
