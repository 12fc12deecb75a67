/*
 * Moves key sets between their files and the records the key objects are made from. ReadFile loads
 * the file, lets CorrectDsskeyType repair entries that do not fit this phone, writes the repairs
 * back and builds a record for each key with MakeRecord. ChangeKeys goes the other way: it lets a
 * function edit a copy of each record, applies what differs through ModifyDsskey and saves the
 * file once at the end.
 */
#include <algorithm>
#include <cstdlib>
#include "DssKeyModule.h"
#include "KeyStore.h"
#include "configParser.h"

static KeySet SetOf(DSSKEY_MODULE_TYPE type) { return DSSKEYINFO::IsEXPModule(type) ? KEYS_OF_MODULE : KEYS_OF_LINES; }

CKeyStore CDssKeyModule::OpenStore() const { return CKeyStore(SetOf(m_type), m_expIndex); }
std::string CDssKeyModule::GetFullPath() const { return CKeyStore::GetConfigFilePath(SetOf(m_type), m_expIndex); }

// Number of keys in the set; for line keys as many as in the file, within limits.
int CDssKeyModule::CountKeys(int inFile) const
{
    // A short file still gives the full number of line key pages, and a long one is cut at the
    // phone's limit.
    if (m_type == DMT_LINEKEY_MODULE)
        return std::clamp(inFile, kLineKeyPages * kLineKeysOfPage, DSSKEYINFO::kPhoneKeys);
    return m_type == DMT_KMX1_MODULE ? DSSKEYINFO::kSmallModuleKeys : DSSKEYINFO::kModuleKeys;
}

std::vector<DssKeyLogicData> CDssKeyModule::ReadFile() const
{
    std::vector<DssKeyLogicData> records;
    CKeyStore store = OpenStore();
    store.Load();
    bool corrected = false;
    for (int i = 0; i < CountKeys(store.GetCount()); ++i) {
        StoredKey key = store.GetKey(i);
        if (CorrectDsskeyType(i, key))
            corrected |= store.SetKey(i, key);
        records.push_back(MakeRecord(i, key));
    }
    if (corrected)
        store.Save();
    // Comes after the loop, so that the corrections are already in the store.
    store.CopyToIni();
    return records;
}

bool CDssKeyModule::CorrectDsskeyType(int keyIndex, StoredKey& key) const
{
    const StoredKey before = key;
    const bool ofServer = key.type == DSSKEY_NETWORKDIRECTORY || key.type == DSSKEY_BROADSOFTGROUP;
    // DSSKEY_REDIAL is dropped even if the table of types lists it. The server's two types are
    // dropped only while BSFTActive is off.
    const bool unknown = !FindRow(kKeyTypes, key.type) || key.type == DSSKEY_REDIAL;
    if (unknown || (ofServer && !configParser_GetConfigInt("BSFTActive"))) {
        key.type = DSSKEY_NA;
        key.line = "-1";
    }
    if (key.type == DSSKEY_SHARELINE) {
        key.type = DSSKEY_LINE;
        key.line = std::to_string(atoi(key.line.c_str()) + 1);
    }
    // Only line keys of the first page may be locked on each page, which is where IsHidden looks
    // for them. This comes after the step above, so that former shared line keys are checked as
    // well.
    const bool mayBeLocked = m_type == DMT_LINEKEY_MODULE && keyIndex < kLineKeysOfPage;
    if (key.type == DSSKEY_LINE && atoi(key.value.c_str()) == LOCK_ON_EACH_PAGE && !mayBeLocked)
        key.value = std::to_string(LOCK_NONE);
    // Compares the whole key, so an entry that was already cleared does not cause another save.
    return !(key == before);
}

DssKeyLogicData CDssKeyModule::MakeRecord(int keyIndex, const StoredKey& key) const
{
    DssKeyLogicData record;
    record.dsskeyInfo = DSSKEYINFO(m_type, keyIndex, m_expIndex);
    record.eModuleType = m_type;
    record.iEXPIndex = m_expIndex;
    record.iDsskeyID = keyIndex;
    record.eDKType = static_cast<DssKey_Type>(key.type);
    // The place of the key is set for every type; a key without a function keeps the defaults in
    // the other fields, whatever its entry still contains.
    if (record.eDKType == DSSKEY_NA)
        return record;
    record.iLineIndex = record.iSubIndex = atoi(key.line.c_str());
    if (record.eDKType == DSSKEY_BLFLIST)       // its label and number come with the list
        return record;
    record.strLabel = key.label;
    record.strExtension = key.extension;
    record.strValue = key.value;
    if (record.eDKType == DSSKEY_LINE) {
        record.eLockType = atoi(key.value.c_str());
        // Written back from the number, so that 01 and 1 give the same text and ModifyDsskey does
        // not see a change between them.
        record.strValue = std::to_string(record.eLockType);
    }
    return record;
}

void CDssKeyModule::ChangeKeys(const std::function<void(DssKeyLogicData&)>& change)
{
    CKeyStore store = OpenStore();              // locks the file; LoadFromFile may lock it again
    // Takes in what has changed in the file before editing it. It may save corrections through a
    // store of its own, so this store is loaded only afterwards, or it would write the old entries
    // back.
    LoadFromFile();
    store.Load();
    bool changed = false;
    for (int i = 0; i < GetAllDsskeyNum(); ++i) {
        // The function gets a copy, as ModifyDsskey has to compare the edited record with the one
        // still in the key.
        DssKeyLogicData record = m_keys[i]->GetRecord();
        change(record);
        // What ModifyDsskey does not count as a change is not stored either.
        if (!ModifyDsskey(i, record))
            continue;
        store.SetKey(i, {record.eDKType, record.strValue, std::to_string(record.iLineIndex), record.strLabel,
                         record.strExtension});
        changed = true;
    }
    if (changed)
        store.Save();
}
