/*
 * Holds the key objects of one set, either the line keys or those of one expansion module, and
 * runs their functions. LoadFromFile turns the stored records into keys through ModifyDsskey,
 * which replaces a key object only if more than its label has changed. The page queries work on
 * the position of a key in m_keys and on the lock type in its record. On expansion modules HoldKey
 * starts the long press timer, and either ReleaseKey runs the key through OnKeyPress or OnTimer
 * opens its settings, whichever comes first.
 */
#include "DssKeyModule.h"
#include <algorithm>
#include "DssKeyBindSession.h"
#include "KeyGuard.h"
#include "KeyStore.h"
#include "KeypanelUI.h"
#include "Keys/DssKeyKinds.h"
#include "callcore.h"
#include "trace.h"

constexpr int kLongPress = 3000;                // ms

// Records

void CDssKeyModule::LoadFromFile()
{
    const std::vector<DssKeyLogicData> records = ReadFile();
    // The places must exist before ModifyDsskey fills them. A new place is empty and gets a key
    // there, while a key whose record is unchanged keeps its object and its state.
    m_keys.resize(records.size());
    for (int i = 0; i < GetAllDsskeyNum(); ++i)
        ModifyDsskey(i, records[i]);
}

bool CDssKeyModule::ReloadDssKeyAttrib(int keyIndex)
{
    // Reads the whole set again, not just this key; the index only decides the result.
    LoadFromFile();
    return HasKey(keyIndex);
}

bool CDssKeyModule::GetDssKeyAttrib(int keyIndex, DssKeyLogicData& record) const
{
    const DssKeyLogicData* found = findDssKeyData(keyIndex);
    if (found)
        record = *found;
    return found != nullptr;
}

int CDssKeyModule::GetValidDssKeyNum() const
{
    return static_cast<int>(std::count_if(m_keys.begin(), m_keys.end(), [](const auto& key) {
        return key && key->GetDsskeyType() != DSSKEY_NA;
    }));
}

bool CDssKeyModule::IsValidDsskeyType(DssKey_Type type) { return findDssKeyKind(type) != nullptr; }

int CDssKeyModule::GetMaxVaildDsskeyIndex() const
{
    // Without keys the result is 0, but if there are keys and none has a function, it is -1. Of 30
    // keys with functions on 0 and 12, the last is 12.
    if (m_keys.empty())
        return 0;
    int last = GetAllDsskeyNum() - 1;
    while (last >= 0 && (!HasKey(last) || m_keys[last]->GetDsskeyType() == DSSKEY_NA))
        --last;
    return last;
}

// Keys

// A BLF list key shows a member of the list, which is not in the key file.
static bool IsBlfListKey(const DssKeyLogicData& record) { return record.eDKType == DSSKEY_BLFLIST; }

static bool HasSameParty(const DssKeyLogicData& a, const DssKeyLogicData& b)
{
    return a.strValue == b.strValue && a.strExtension == b.strExtension;
}

static bool DiffersBeyondLabel(const DssKeyLogicData& a, const DssKeyLogicData& b)
{
    // The number of a BLF list key is left out, because MakeRecord does not fill it in; comparing
    // it would build the key anew at every reload.
    return a.eDKType != b.eDKType || a.iLineIndex != b.iLineIndex || (!IsBlfListKey(a) && !HasSameParty(a, b));
}

static void ShowDsskey(DssKeyLogicData shown) { dsskeyUI_RefreshDsskey(shown); }

bool CDssKeyModule::ModifyDsskey(int keyIndex, const DssKeyLogicData& record)
{
    // Returns whether anything changed, which ChangeKeys uses to decide what to store. A new lock
    // type is noticed only through strValue, where MakeRecord puts it for line keys; a change of
    // eLockType alone has no effect.
    CDssKey* key = GetDSSKey(keyIndex);
    if (!key || DiffersBeyondLabel(key->GetRecord(), record))
        key = createDsskey(keyIndex, record);
    else if (key->GetLabel() != record.strLabel && !IsBlfListKey(record))
        key->SetLabel(record.strLabel);
    else
        return false;
    ShowDsskey(key->GetDataForUI());
    return true;
}

CDssKey* CDssKeyModule::createDsskey(int keyIndex, const DssKeyLogicData& record)
{
    // An unknown type is only logged, and the place still gets a key object.
    if (!IsValidDsskeyType(record.eDKType))
        app_log(MODULE_KEYS, 4, "key %d has no function: type %d\n", keyIndex, record.eDKType);
    // The old key is gone before the record is used, so the record must not be a reference into
    // that key.
    DestoryDSSKey(keyIndex);
    m_keys[keyIndex] = newDssKeyOf(record.eDKType);
    CDssKey* key = GetDSSKey(keyIndex);
    key->InitDssKeyImpl(record);
    return key;
}

// Pages

void CDssKeyModule::SetPerPageCount(int count) { m_perPage = count < 0 ? GetAllDsskeyNum() : count; }

int CDssKeyModule::CorrectActualPagePageCount(int perPage) const
{
    // One place on the page is given up for turning pages as soon as the keys do not fit. With 10
    // places and the last used key at 12 the result is 9; with the last at 9 all 10 remain.
    const bool turnsPages = m_type == DMT_LINEKEY_MODULE && perPage > 0 && GetMaxVaildDsskeyIndex() >= perPage;
    return perPage - turnsPages;
}

int CDssKeyModule::QueryDsskeyLocalPage(int keyIndex, int* lockMode) const
{
    const DssKeyLogicData* key = findDssKeyData(keyIndex);
    if (!key)
        return -1;
    if (lockMode)
        *lockMode = key->eLockType;
    const int perPage = GetPerPageCount();
    // Pages count from 1: with 10 keys to a page, key 23 is on page 3. The lock mode has been
    // written by now, even if the page size is unusable and the result is -1.
    return perPage < 1 ? -1 : keyIndex / perPage + 1;
}

int CDssKeyModule::QueryIsFloatDssKey(int keyIndex, int* lockMode) const
{
    const DssKeyLogicData* key = findDssKeyData(keyIndex);
    // For a key that is not floating, the result is -1 and lockMode is left untouched.
    return key && key->eLockType == LOCK_FLOATING ? QueryDsskeyLocalPage(keyIndex, lockMode) : -1;
}

int CDssKeyModule::QueryLockDssKey(int keyIndex, int* lockMode) const
{
    const DssKeyLogicData* key = findDssKeyData(keyIndex);
    if (!key)
        return -1;
    if (lockMode)
        *lockMode = key->eLockType;
    // The two results are about different keys: lockMode is that of the key asked for, while the
    // index is that of a key in the same position that is locked on each page.
    return queryDssKeyLockTypeByIndex(LOCK_ON_EACH_PAGE, keyIndex);
}

int CDssKeyModule::queryDssKeyLockTypeByIndex(int lockMode, int keyIndex) const
{
    // A step of 0 would keep the loops below on the same key forever.
    const int perPage = GetPerPageCount();
    if (perPage < 1)
        return -1;
    // Looks at the same position on other pages, with the nearest earlier page first. For key 23
    // and 10 keys to a page the order is 23, 13, 3, then 33, 43, until there is no such key.
    for (int i = keyIndex; HasKey(i); i -= perPage)             // this page and those before
        if (findDssKeyData(i)->eLockType == lockMode)
            return i;
    for (int i = keyIndex + perPage; HasKey(i); i += perPage)
        if (findDssKeyData(i)->eLockType == lockMode)
            return i;
    return -1;
}

bool CDssKeyModule::IsHidden(int keyIndex) const
{
    // A key on a later page is covered by the first page's key in the same position if that one is
    // locked on each page. With pages of 10, key 3 would hide 13 and 23. The fixed page size
    // counts here, not GetPerPageCount, and keys of the first page are not hidden.
    const DssKeyLogicData* shown = keyIndex < kLineKeysOfPage ? nullptr : findDssKeyData(keyIndex % kLineKeysOfPage);
    return m_type == DMT_LINEKEY_MODULE && shown && shown->eLockType == LOCK_ON_EACH_PAGE;
}

// Events

bool CDssKeyModule::OnKeyPress(int keyIndex)
{
    CDssKey* key = GetDSSKey(keyIndex);
    if (!key)
        return false;
    const DssKey_Type type = key->GetDsskeyType();
    app_log(MODULE_KEYS, 6, "key %d of type %d is pressed\n", keyIndex, type);
    auto* const call = dynamic_cast<CDssKeyBindSession*>(key);
    if (call && call->IsEmergencyKey()) {       // in every state of the phone
        talkLogic_PlaceEmergencyCall(call);
        return true;
    }
    const bool used = key->OnKeyPress();
    // A key without a function stays silent; the message is for a function that cannot be used
    // now.
    if (!used && type != DSSKEY_NA)
        talkLogic_ShowImpossible();
    return used;
}

void CDssKeyModule::SetEXPLPTimerStatus(bool running)
{
    if (running)
        m_longPress.Start(kLongPress);
    else
        m_longPress.Cancel();
}

void CDssKeyModule::HoldKey(int keyIndex)
{
    if (!HasKey(keyIndex))
        return;
    // One key is held at a time. If key 5 goes down while 3 is held, 5 takes over and the release
    // of 3 does nothing.
    m_heldKey = keyIndex;
    // A copy, because the key may be replaced or changed before it is released.
    m_held = m_keys[keyIndex]->GetRecord();
    SetEXPLPTimerStatus(true);
}

bool CDssKeyModule::ReleaseKey(int keyIndex)
{
    // The timer no longer runs once the long press has been handled, so the release after it does
    // not run the key as well.
    if (keyIndex != m_heldKey || !GetEXPLPTimerStatus())
        return false;
    SetEXPLPTimerStatus(false);
    const DssKeyLogicData* now = findDssKeyData(keyIndex);
    // The press counts only if the key still does what it did when it went down; a new label does
    // not matter. The party is compared separately because DiffersBeyondLabel skips it for BLF
    // list keys.
    return now && !DiffersBeyondLabel(m_held, *now) && HasSameParty(m_held, *now) && OnKeyPress(keyIndex);
}

bool CDssKeyModule::OnTimer(uintptr_t timer)
{
    // A timer that is not the long press is offered to the keys in turn until one of them takes
    // it.
    if (!m_longPress.Is(timer))
        return std::any_of(m_keys.begin(), m_keys.end(), [=](const auto& key) { return key->OnTimer(timer); });
    // Stopped before anything else, as ReleaseKey goes by the timer to tell a short press from a
    // long one.
    SetEXPLPTimerStatus(false);
    // With a call present or the keypad locked the long press has no effect, but the timer still
    // counts as handled.
    if (!talkLogic_SessionExist(false) && !keyGuard_IsLock())
        dsskeyUI_EnterDssKeyConfigPage(m_type, m_heldKey, m_expIndex);
    return true;
}
