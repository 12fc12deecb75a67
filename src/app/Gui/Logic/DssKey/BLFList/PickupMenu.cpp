/*
 * Keeps the list of ringing calls that can be picked up through BLF keys, and opens, refreshes or
 * closes the menu that shows them. A key status message either replaces m_listKeyStatus or changes
 * it; if that had an effect, the screen follows. Calls are told apart by key, line, remote and
 * local party. Cancelling empties the list and holds the menu back until a later message brings a
 * change.
 */
#include "PickupMenu.h"
#include <algorithm>
#include "BLFList.h"
#include "DssKeyBLF.h"
#include "DssKeyManager.h"
#include "TalkUI.h"
#include "UIManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messageData.h"
#include "screenglow.h"
#include "trace.h"

CPickupMenu* CPickupMenu::GetInstance()
{
    static auto* const menu = new CPickupMenu(*GetDsskeyManagerInstance());
    return menu;
}

void CPickupMenu::Init()
{
    // Static, so the handler table outlives this call and a second Init creates no further one.
    static const CMessageHandlers messages{
        {PHONE_MSG_KEY_STATUS_UPDATE, PHONE_MSG_KEY_STATUS_UPDATE, ToMember<&CPickupMenu::OnPickupUpdateMsg>},
    };
}

// The list

static bool IsRinging(const key_status& item) { return (item.status & 0x7F) == CN_BLF_STATUS_RINGING; }

// The status is left out on purpose of the comparison, so the report that a call has ended still
// matches the entry made while it rang.
static bool BeKeyDataEqual(const key_status& a, const key_status& b)
{
    return a.key == b.key && a.line_id == b.line_id && textOf(a.remote) == textOf(b.remote) &&
           textOf(a.localn) == textOf(b.localn);
}

static bool IsNoneData(const key_status& item) { return BeKeyDataEqual(item, key_status()); }

static void PrintKeyStatusData(const key_status& item)
{
    app_log(MODULE_KEYS, 6, "key %d of line %d: state %d, %s <- %s\n", item.key, item.line_id, item.status,
            textOf(item.localn).c_str(), textOf(item.remote).c_str());
}

static bool IsExistInList(const key_status& item, const std::vector<key_status>& list)
{
    return std::any_of(list.begin(), list.end(), [&](const key_status& other) { return BeKeyDataEqual(other, item); });
}

static bool AddToKeyStatusList(const key_status& item, std::vector<key_status>& list)
{
    if (IsExistInList(item, list))
        return false;
    list.push_back(item);
    return true;
}

void CPickupMenu::OnPickupUpdateMsg(msgObject& msg)
{
    if (!ProcessMsgData(msg))
        return;
    // Must come before PopupPickupMenu, which refuses to open a cancelled menu.
    m_bCanceled = false;
    if (m_listKeyStatus.empty()) {
        talkUI_ExitPickupMenu();
        return;
    }
    backlight_RegisterEvent(BACKLIGHT_RESET, true);
    if (LogicUIManager_IsTopWndIdle())
        PopupPickupMenu();
    else
        talkUI_UpdatePickupMenu();              // the idle screen opens the menu when it comes back
}

bool CPickupMenu::ProcessMsgData(msgObject& msg)
{
    const auto* items = static_cast<const key_status*>(msg.GetExtraData());
    // The extra data is an array of key_status; its length follows from the size in bytes.
    const Calls reported(items, items + msg.GetExtraSize() / sizeof *items);
    Calls ringing, ended;
    for (const key_status& item : reported) {
        PrintKeyStatusData(item);
        // Items equal to a default key_status are blanks and are dropped. Whatever else does not
        // ring counts as ended.
        if (!IsNoneData(item))
            (IsRinging(item) ? ringing : ended).push_back(item);
    }
    const bool isUpdate = msg.lParam != 0;
    return isUpdate ? UpdateList(ringing, ended) : ReplaceList(ringing);
}

// Ended calls need no handling here, since the list is rebuilt from the ringing ones alone. Calls
// that were listed before give no new tone. The result is false only if the list was empty and
// stays so.
bool CPickupMenu::ReplaceList(const Calls& ringing)
{
    const Calls former = std::exchange(m_listKeyStatus, {});
    bool isNew = false;
    for (const key_status& item : ringing) {
        AddToKeyStatusList(item, m_listKeyStatus);
        isNew |= !IsExistInList(item, former);
    }
    if (isNew)
        PlayTone();
    return !former.empty() || !ringing.empty();
}

// Removes the ended calls first, then adds the new ones. If key 5 lists calls A and B, and A is
// reported ended and B ringing on the same line, A goes, B stays, and no tone is played because B
// was already there.
bool CPickupMenu::UpdateList(const Calls& ringing, const Calls& ended)
{
    bool removed = false, added = false;
    for (const key_status& item : ended)
        removed |= RemoveLineStatusExceptKept(item.key, item.line_id, ringing);
    for (const key_status& item : ringing)
        added |= !IsExistInList(item, ended) && AddToKeyStatusList(item, m_listKeyStatus);
    if (added)
        PlayTone();
    return removed || added;
}

template <class Condition> bool CPickupMenu::Remove(Condition condition)
{
    const auto gone = std::remove_if(m_listKeyStatus.begin(), m_listKeyStatus.end(), condition);
    // Has to be read before erase, which invalidates the iterator.
    const bool removed = gone != m_listKeyStatus.end();
    m_listKeyStatus.erase(gone, m_listKeyStatus.end());
    return removed;
}

bool CPickupMenu::RemoveLineStatusExceptKept(int key, int accountId, const Calls& kept)
{
    return Remove([&](const key_status& item) {
        return item.key == key && item.line_id == accountId && !IsExistInList(item, kept);
    });
}

bool CPickupMenu::RemoveFromKeyStatusList(const key_status& item)
{
    return Remove([&](const key_status& other) { return BeKeyDataEqual(other, item); });
}

// Removes the calls of this key from the menu, since picking one up would now reach another party.
void CPickupMenu::ForgetKey(int key)
{
    // If the key had no call in the list, the menu is left alone.
    if (!Remove([=](const key_status& item) { return item.key == key; }))
        return;
    if (m_listKeyStatus.empty())
        talkUI_ExitPickupMenu();
    else
        talkUI_UpdatePickupMenu();
}

void CPickupMenu::PlayTone()
{
    // No tone during a call, even if the setting allows it.
    if (configParser_GetConfigInt("PickupAllowBlfRing") && !talkLogic_SessionExist(false))
        voice_PlayTone(TONE_MESSAGE, 300, CHANNEL_AUTO, 1);
}

// What the menu shows

bool CPickupMenu::PopupPickupMenu()
{
    if (!BeNeedShowPickupMenu())
        return false;
    talkUI_EnterPickupMenu();
    return true;
}

bool CPickupMenu::BeNeedShowPickupMenu() const
{
    return !m_listKeyStatus.empty() && !m_bCanceled && configParser_GetConfigInt("IndicationBLFPickup");
}

bool CPickupMenu::CancelPickupMenuShow()
{
    // Stays set until OnPickupUpdateMsg takes in the next change.
    m_bCanceled = true;
    ClearList();
    return true;
}

static std::string GetShowContent(const std::string& caller, const std::string& watched)
{
    // The watched party stands on the left: "201 <- 305" means that 305 calls 201.
    return watched + " <- " + caller;
}

bool CPickupMenu::GetMenuList(VNList<std::string>& lines) const
{
    // Lines are in the order of m_listKeyStatus, so GetKeyStatusByIndex can turn a chosen line
    // number back into its call.
    lines.clear();
    for (const key_status& item : m_listKeyStatus)
        lines.push_back(GetShowContent(GetDisplayName(textOf(item.remote)), GetDisplayName(GetListenedNumber(item))));
    return true;
}

bool CPickupMenu::GetKeyStatusByIndex(key_status& item, int line) const
{
    if (line < 0 || line >= static_cast<int>(m_listKeyStatus.size()))
        return false;
    item = m_listKeyStatus[line];
    return true;
}

std::string CPickupMenu::GetListenedNumber(const key_status& item) const
{
    const std::string name = textOf(item.localn);
    const auto* key = dynamic_cast<CDssKeyBLFBase*>(m_keys.GetDsskeyInfoByKeyIndex(item.key));
    // A report without a local party falls back on the number set on the BLF key; other kinds of
    // keys leave it empty, which GetDisplayName shows as "Unknown".
    return name.empty() && key ? key->GetValue() : name;
}

std::string CPickupMenu::GetDisplayName(const std::string& number)
{
    if (number.empty())
        return "Unknown";
    const std::string name = BLFList_GetNameFromContact(number);
    return name.empty() ? number : name;
}
