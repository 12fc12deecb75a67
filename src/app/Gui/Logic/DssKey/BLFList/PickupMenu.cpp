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

CPickupMenu* CPickupMenu::GetInstance()
{
    static auto* const menu = new CPickupMenu(*GetDsskeyManagerInstance());
    return menu;
}

void CPickupMenu::Init()
{
    static const CMessageHandlers messages{
        {PHONE_MSG_KEY_STATUS_UPDATE, PHONE_MSG_KEY_STATUS_UPDATE, ToMember<&CPickupMenu::OnPickupUpdateMsg>},
    };
}

// The list

static bool IsRinging(const key_status& item) { return (item.status & 0x7F) == CN_BLF_STATUS_RINGING; }

static bool IsSameParty(const key_status& a, const key_status& b) { return a.key == b.key && a.line_id == b.line_id; }

static bool IsSameCall(const key_status& a, const key_status& b)
{
    return IsSameParty(a, b) && textOf(a.remote) == textOf(b.remote) && textOf(a.localn) == textOf(b.localn);
}

static bool Contains(const std::vector<key_status>& list, const key_status& item)
{
    return std::any_of(list.begin(), list.end(), [&](const key_status& other) { return IsSameCall(other, item); });
}

void CPickupMenu::OnPickupUpdateMsg(msgObject& msg)
{
    const auto* items = static_cast<const key_status*>(msg.GetExtraData());
    const Calls reported(items, items + msg.GetExtraSize() / sizeof *items);
    Calls ringing, ended;
    for (const key_status& item : reported)
        (IsRinging(item) ? ringing : ended).push_back(item);

    const bool isUpdate = msg.lParam != 0;
    if (!(isUpdate ? UpdateList(ringing, ended) : ReplaceList(ringing)))
        return;
    m_bCanceled = false;
    if (m_listKeyStatus.empty()) {
        talkUI_ExitPickupMenu();
        return;
    }
    backlight_RegisterEvent(BACKLIGHT_RESET, true);
    if (!LogicUIManager_IsTopWndIdle())
        talkUI_UpdatePickupMenu();              // the idle screen opens it when it comes back
    else if (BeNeedShowPickupMenu())
        talkUI_EnterPickupMenu();
}

bool CPickupMenu::ReplaceList(const Calls& ringing)
{
    const Calls former = std::exchange(m_listKeyStatus, {});
    for (const key_status& item : ringing)
        if (!Contains(m_listKeyStatus, item))
            m_listKeyStatus.push_back(item);
    if (std::any_of(ringing.begin(), ringing.end(), [&](const key_status& item) { return !Contains(former, item); }))
        PlayTone();
    return !former.empty() || !ringing.empty();
}

bool CPickupMenu::UpdateList(const Calls& ringing, const Calls& ended)
{
    const auto hasEnded = [&](const key_status& item) {
        return !Contains(ringing, item) && std::any_of(ended.begin(), ended.end(), [&](const key_status& other) {
            return IsSameParty(other, item);
        });
    };
    const auto gone = std::remove_if(m_listKeyStatus.begin(), m_listKeyStatus.end(), hasEnded);
    const bool removed = gone != m_listKeyStatus.end();
    m_listKeyStatus.erase(gone, m_listKeyStatus.end());

    const size_t left = m_listKeyStatus.size();
    for (const key_status& item : ringing)
        if (!Contains(m_listKeyStatus, item) && !Contains(ended, item))
            m_listKeyStatus.push_back(item);
    const bool added = m_listKeyStatus.size() > left;
    if (added)
        PlayTone();
    return removed || added;
}

void CPickupMenu::PlayTone()
{
    if (configParser_GetConfigInt("PickupAllowBlfRing") && !talkLogic_SessionExist(false))
        voice_PlayTone(TONE_MESSAGE, 300, CHANNEL_AUTO, 1);
}

// What the menu shows

bool CPickupMenu::BeNeedShowPickupMenu() const
{
    return !m_listKeyStatus.empty() && !m_bCanceled && configParser_GetConfigInt("IndicationBLFPickup");
}

bool CPickupMenu::CancelPickupMenuShow()
{
    m_bCanceled = true;
    m_listKeyStatus.clear();
    return true;
}

bool CPickupMenu::GetMenuList(VNList<std::string>& lines) const
{
    lines.clear();
    for (const key_status& item : m_listKeyStatus)
        lines.push_back(GetDisplayName(GetListenedNumber(item)) + " <- " + GetDisplayName(textOf(item.remote)));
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
    const auto* key = dynamic_cast<CDssKeyBLFBase*>(m_vKeys.GetDsskeyInfoByKeyIndex(item.key));
    return name.empty() && key ? key->GetValue() : name;
}

std::string CPickupMenu::GetDisplayName(const std::string& number)
{
    if (number.empty())
        return "Unknown";
    const std::string name = BLFList_GetNameFromContact(number);
    return name.empty() ? number : name;
}
