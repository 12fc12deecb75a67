#include "DssKeyController.h"
#include "AccountManager.h"
#include "SettingAccess.h"
#include "keypanel.h"
#include "trace.h"

namespace NS_SETTING {

// The two lists of the page. Place 1 of the first one leads to the second.
static constexpr const char* kTypes[] = {
    "N/A", "", "SpeedDial", "Intercom", "Line", "BLF", "BLFList", "URL", "ShareLine", "URLRecord", "ACD", "Meet-me",
    "Hoteling", "Trace", "DispCode", "Emergency", "RetrievePark",
};
static constexpr const char* kEvents[] = {
    "Conference", "Forward", "Transfer", "Hold", "DND", "Redial", "CallReturn", "SMS", "PickUp", "CallPark", "DTMF",
    "VoiceMail", "GroupListen", "Startwise", "Prefix", "PublicHold", "PrivateHold", "XMLGroup", "GroupPickUp", "Paging",
    "Record", "LDAP", "LocalGroup", "BroadSoftGroup", "Directories", "XMLBrowser", "KeyGuard", "HotDesking",
};

std::string CDssKeyController::GetDssKeyNameByType(int position, bool keyEvent) const
{
    if (keyEvent)
        return position >= 0 && position < int(std::size(kEvents)) ? kEvents[position] : "N/A";
    return position >= 0 && position < int(std::size(kTypes)) ? kTypes[position] : "";
}

int CDssKeyController::GetDssKeyType(const std::string& name) const { return dsskey_GetTypeByName(name); }

template <size_t Count>
static int PlaceOf(int type, const char* const (&names)[Count])
{
    for (size_t i = 0; i < Count; ++i)
        if (*names[i] && dsskey_GetTypeByName(names[i]) == type)
            return static_cast<int>(i);
    return -1;
}

bool CDssKeyController::MapDssKeyTypeToUI(int type, int& position) const
{
    position = PlaceOf(type, kTypes);
    if (position != -1)
        return false;
    position = PlaceOf(type, kEvents);
    return true;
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
