#include "DssKeyModule.h"
#include <algorithm>
#include "DssKeyLine.h"
#include "KeyGuard.h"
#include "KeypanelUI.h"
#include "Keys/DssKeyKinds.h"
#include "Manager/TalklogicManager.h"
#include "Sessions/SessionManager.h"
#include "callcore.h"
#include "trace.h"

constexpr int kLongPress = 3000;                // ms

// Records

void CDssKeyModule::LoadFromFile()
{
    const std::vector<DssKeyLogicData> records = ReadFile();
    const bool isNew = m_vRecords.empty();      // the screens then read the whole set
    m_vRecords.resize(records.size());
    m_vKeys.resize(records.size());
    for (int i = 0; i < GetAllDsskeyNum(); ++i) {
        if (isNew)
            createDsskey(i, records[i]);
        else
            ModifyDsskey(i, records[i]);
    }
}

bool CDssKeyModule::GetDssKeyAttrib(int keyIndex, DssKeyLogicData& record) const
{
    if (!HasKey(keyIndex))
        return false;
    record = m_vRecords[keyIndex];
    return true;
}

int CDssKeyModule::GetMaxVaildDsskeyIndex() const
{
    if (m_vRecords.empty())
        return 0;
    int last = GetAllDsskeyNum() - 1;
    while (last >= 0 && m_vRecords[last].eDKType == DSSKEY_NA)
        --last;
    return last;
}

// Keys

static bool DiffersBeyondLabel(const DssKeyLogicData& a, const DssKeyLogicData& b)
{
    return a.eDKType != b.eDKType || a.iLineIndex != b.iLineIndex || a.strValue != b.strValue ||
           a.strExtension != b.strExtension;
}

bool CDssKeyModule::ModifyDsskey(int keyIndex, const DssKeyLogicData& record)
{
    CDssKey* key = GetDSSKey(keyIndex);
    DssKeyLogicData& former = m_vRecords[keyIndex];
    if (!key || DiffersBeyondLabel(former, record))
        key = createDsskey(keyIndex, record);
    else if (former.strLabel != record.strLabel)
        key->SetLabel(former.strLabel = record.strLabel);
    else
        return false;
    DssKeyLogicData shown = key->GetDataForUI();
    dsskeyUI_RefreshDsskey(shown);
    return true;
}

CDssKey* CDssKeyModule::createDsskey(int keyIndex, const DssKeyLogicData& record)
{
    m_vRecords[keyIndex] = record;
    m_vKeys[keyIndex].reset();                  // lets go of its call before the new key looks for one
    m_vKeys[keyIndex] = newDssKeyOf(record.eDKType);
    CDssKey* key = GetDSSKey(keyIndex);
    key->InitDssKeyImpl(record);
    if (auto* line = dynamic_cast<CDssKeyLine*>(key))
        CSessionManager::GetInstance()->ReBindLineDsskey(line);
    return key;
}

// Pages

void CDssKeyModule::SetPerPageCount(int count) { m_iPerPage = count < 0 ? GetAllDsskeyNum() : count; }

int CDssKeyModule::GetPerPageCount() const
{
    const bool turnsPages = m_eType == DMT_LINEKEY_MODULE && m_iPerPage > 0 && GetMaxVaildDsskeyIndex() >= m_iPerPage;
    return m_iPerPage - turnsPages;
}

int CDssKeyModule::QueryDsskeyLocalPage(int keyIndex, int* lockMode) const
{
    if (!HasKey(keyIndex))
        return -1;
    if (lockMode)
        *lockMode = m_vRecords[keyIndex].eLockType;
    const int perPage = GetPerPageCount();
    return perPage < 1 ? -1 : keyIndex / perPage + 1;
}

int CDssKeyModule::QueryIsFloatDssKey(int keyIndex, int* lockMode) const
{
    const bool floats = HasKey(keyIndex) && m_vRecords[keyIndex].eLockType == LOCK_FLOATING;
    return floats ? QueryDsskeyLocalPage(keyIndex, lockMode) : -1;
}

int CDssKeyModule::QueryLockDssKey(int keyIndex, int* lockMode) const
{
    const int perPage = GetPerPageCount();
    if (!HasKey(keyIndex))
        return -1;
    if (lockMode)
        *lockMode = m_vRecords[keyIndex].eLockType;
    if (perPage < 1)
        return -1;
    const auto isLocked = [this](int i) { return m_vRecords[i].eLockType == LOCK_ON_EACH_PAGE; };
    for (int i = keyIndex; i >= 0; i -= perPage)                // the same place of this page and those before
        if (isLocked(i))
            return i;
    for (int i = keyIndex + perPage; HasKey(i); i += perPage)
        if (isLocked(i))
            return i;
    return -1;
}

// Events

bool CDssKeyModule::OnKeyPress(int keyIndex)
{
    CDssKey* key = GetDSSKey(keyIndex);
    if (!key)
        return false;
    const DssKey_Type type = key->GetDsskeyType();
    app_log(MODULE_KEYS, 6, "key %d of type %d is pressed\n", keyIndex, type);
    const bool used = key->OnKeyPress();
    if (!used && type != DSSKEY_NA)
        CTalklogicManager::GetInstance()->ShowInfo(-1);         // that it is not possible now
    return used;
}

void CDssKeyModule::HoldKey(int keyIndex)
{
    m_iHeldKey = keyIndex;
    m_vLongPress.Start(kLongPress);
}

bool CDssKeyModule::ReleaseKey(int keyIndex)
{
    return keyIndex == m_iHeldKey && m_vLongPress.Cancel() && OnKeyPress(keyIndex);
}

bool CDssKeyModule::OnTimer(uintptr_t timer)
{
    if (!m_vLongPress.Is(timer))
        return std::any_of(m_vKeys.begin(), m_vKeys.end(), [=](const auto& key) { return key->OnTimer(timer); });
    m_vLongPress.Cancel();
    if (!talkLogic_SessionExist(false) && !keyGuard_IsLock())
        dsskeyUI_EnterDssKeyConfigPage(m_eType, m_iHeldKey, m_iEXPIndex);
    return true;
}
