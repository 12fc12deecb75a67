#include "DssKeyController.h"
#include <algorithm>
#include <vector>
#include "AccountManager.h"
#include "SettingAccess.h"
#include "keypanel.h"
#include "trace.h"

namespace NS_SETTING {

// The two lists of the page. The entry kEvent of the first list leads to the second one. Types that are in neither
// table are appended to the second list.
static constexpr int kEvent = 1;
static constexpr DssKey_Type kTypes[] = {
    DSSKEY_NA, DSSKEY_UNSET, DSSKEY_SPEEDDIAL, DSSKEY_INTERCOM, DSSKEY_LINE, DSSKEY_BLF, DSSKEY_BLFLIST, DSSKEY_URL,
    DSSKEY_SHARELINE, DSSKEY_URLRECORD, DSSKEY_ACD, DSSKEY_MEETME, DSSKEY_HOTELING, DSSKEY_TRACE, DSSKEY_DISPCODE,
    DSSKEY_EMERGENCY, DSSKEY_RETRIEVEPARK,
};
static constexpr DssKey_Type kEvents[] = {
    DSSKEY_CONFERENCE, DSSKEY_FORWARD, DSSKEY_TRANSFER, DSSKEY_HOLD, DSSKEY_DND, DSSKEY_REDIAL, DSSKEY_CALLRETURN,
    DSSKEY_SMS, DSSKEY_PICKUP, DSSKEY_CALLPARK, DSSKEY_DTMF, DSSKEY_VOICEMAIL, DSSKEY_GROUPLISTEN, DSSKEY_STARTWISE,
    DSSKEY_PREFIX, DSSKEY_PUBLICHOLD, DSSKEY_PRIVATEHOLD, DSSKEY_XMLGROUP, DSSKEY_GROUPPICKUP, DSSKEY_PAGING,
    DSSKEY_RECORD, DSSKEY_LDAP, DSSKEY_LOCALGROUP, DSSKEY_BROADSOFTGROUP, DSSKEY_DIRECTORIES, DSSKEY_XMLBROWSER,
    DSSKEY_KEYGUARD, DSSKEY_HOTDESKING,
};

template <class Types>
static int PlaceOf(int type, const Types& types)
{
    const auto found = std::find(std::begin(types), std::end(types), type);
    return found == std::end(types) || type < 0 ? -1 : int(found - std::begin(types));
}

static const std::vector<DssKey_Type>& Events()
{
    static const std::vector<DssKey_Type> events = [] {
        std::vector<DssKey_Type> all(std::begin(kEvents), std::end(kEvents));
        for (const KeyType& type : kKeyTypes)
            if ((type.traits & ON_PHONE) && PlaceOf(type.id, kTypes) == -1 && PlaceOf(type.id, all) == -1)
                all.push_back(type.id);
        return all;
    }();
    return events;
}

template <class Types>
static std::string NameAt(int position, const Types& types, const char* otherwise)
{
    const bool isThere = position >= 0 && position < int(std::size(types)) && types[position] != DSSKEY_UNSET;
    return isThere ? FindRow(kKeyTypes, types[position])->name : otherwise;
}

std::string CDssKeyController::GetDssKeyNameByType(int position, bool keyEvent) const
{
    return keyEvent ? NameAt(position, Events(), "N/A") : NameAt(position, kTypes, "");
}

int CDssKeyController::GetDssKeyType(const std::string& name) const { return dsskey_GetTypeByName(name); }

bool CDssKeyController::MapDssKeyTypeToUI(int type, int& position) const
{
    position = PlaceOf(type, kTypes);
    if (position != -1)
        return false;
    position = PlaceOf(type, Events());
    return true;
}

int CDssKeyController::GetType(const DssKeyData& key) const
{
    const std::string name = GetDssKeyNameByType(key.type == kEvent ? key.keyEvent : key.type, key.type == kEvent);
    return name.empty() ? int(DSSKEY_UNSET) : GetDssKeyType(name);
}

void CDssKeyController::SetType(DssKeyData* key, int type) const
{
    key->keyEvent = 0;
    if (MapDssKeyTypeToUI(type, key->type))
        key->keyEvent = std::exchange(key->type, kEvent);
}

bool CDssKeyController::BeSameDsskeyData(const DssKeyData& a, const DssKeyData& b) const
{
    const bool same = a.type == b.type && a.keyEvent == b.keyEvent && a.m_iIndex == b.m_iIndex &&
                      a.extension == b.extension && a.value == b.value && a.label == b.label && a.line == b.line &&
                      a.lockValue == b.lockValue;
    app_log(MODULE_SETTINGS, 6, same ? "dsskey data need not save\n" : "dsskey data need save\n");
    return same;
}

bool CDssKeyController::IsAutoBlfListEnable() const { return ReadNumber("AutoBlfListEnable") == 1; }

int CDssKeyController::GetUsableAccountId() const
{
    const CAccount* account = CAccountManager::GetInstance()->GetUsableAccount(false);
    return account ? account->GetAccountId() : -1;
}

int CDssKeyController::GetAccountNum() const { return CAccountManager::GetInstance()->GetAccountNum(true); }

}
