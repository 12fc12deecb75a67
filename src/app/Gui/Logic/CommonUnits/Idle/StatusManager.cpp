#include "StatusManager.h"
#include <algorithm>
#include "ActionUR.h"
#include "DeviceLib.h"
#include "FindRow.h"
#include "IdleScreenUI.h"
#include "StoredList.h"
#include "TestMode.h"
#include "UIManager.h"
#include "configParser.h"
#include "etlIni.h"
#include "lamps.h"
#include "messages.h"
#include "screenglow.h"
#include "trace.h"

namespace NS_CU {

// Null while the network is ready.
static const char* NetworkFault()
{
    if (!netIsCableConnected())
        return "Cable Disconnect";
    if (netIsIPConflictting())
        return "IP conflict";
    return netIsNetworkReady() ? nullptr : "Network Unavailable";
}

static POPUP_STATE PopupIf(bool wanted) { return wanted ? POPUP_WAITING : POPUP_DONE; }

static bool ArePopupsOn() { return configParser_GetConfigInt("StatusChangeIsNotPopWind") == 0; }

CStatusManager::CStatusManager()
    : m_messages{
          {MSG_NETWORK_WAIT,         MSG_NETWORK_CHANGED,      ToMember<&CStatusManager::OnNetworkState>},
          {MSG_CABLE_CONNECTED,      MSG_CABLE_DISCONNECTED,   ToMember<&CStatusManager::OnCable>},
          {MSG_IP_CONFLICT,          MSG_IP_CONFLICT,          ToMember<&CStatusManager::OnConflict>},
          {PHONE_MSG_STATUS_5,       PHONE_MSG_STATUS_5,       ToMember<&CStatusManager::OnStatus5>},
          {PHONE_MSG_LIST_DAMAGED,   PHONE_MSG_LIST_DAMAGED,   ToMember<&CStatusManager::OnDamagedList>},
          {BROAD_MSG_OPENVPN_STATUS, BROAD_MSG_OPENVPN_STATUS, ToMember<&CStatusManager::OnVpn>},
          {BROAD_MSG_CONFIG_CHANGE,  BROAD_MSG_CONFIG_CHANGE,  ToMember<&CStatusManager::OnConfigChange>},
      }
{
    for (const int silent : {STATUS_DND, STATUS_AUTO_ANSWER, STATUS_FORWARD, STATUS_5, STATUS_6, STATUS_7, STATUS_VPN,
                             STATUS_HEADSET, STATUS_REMOTE_PHONEBOOK, STATUS_BLUETOOTH})
        m_config[silent] = {silent, POPUP_DONE};
    m_config[STATUS_BLUETOOTH_HEADSET] = {STATUS_BLUETOOTH, POPUP_DONE};
    for (const int fault : {STATUS_NETWORK_FAULT, STATUS_DAMAGED_LIST, STATUS_RESTART})
        m_config[fault] = {fault, POPUP_WAITING};
    for (const int event : {STATUS_MISSED_CALL, STATUS_TEXT_MESSAGE, STATUS_FORWARDED_CALL})
        m_config[event] = {event, PopupIf(ArePopupsOn())};
    FlushVoiceMailPopConfig();

    if (const char* fault = NetworkFault())
        SetNetworkFault(true, fault);
    for (const std::string& content : DamagedContents())
        AddDamagedList(content);
    // The file name ends with a blank.
    Show(STATUS_VPN, etlGetProfileInt("/tmp/openvpn_status ", "link_status", "link", 0) != 0);
}

void CStatusManager::FlushVoiceMailPopConfig()
{
    app_log(MODULE_PHONEKIT, 6, "Flush Voice Mail Pop Config\n");
    const std::string own = configParser_GetConfigString("EnableNewVoiceMailPopWind");
    const bool wanted = ArePopupsOn() && (own.empty() || atoi(own.c_str()) != 0);
    m_config[STATUS_VOICE_MAIL] = {STATUS_VOICE_MAIL, PopupIf(wanted)};
}

// The list

const StatusConfigItem* CStatusManager::FindConfig(int id) const
{
    const auto config = m_config.find(id);
    return config == m_config.end() ? nullptr : &config->second;
}

const StatusItem* CStatusManager::Find(int id) const
{
    for (const StatusItem& item : m_listItem)
        if (item.id == id)
            return &item;
    return nullptr;
}

bool CStatusManager::Erase(int id)
{
    const StatusConfigItem* config = FindConfig(id);
    const size_t before = m_listItem.size();
    if (config)
        m_listItem.remove_if([=](const StatusItem& item) { return FindConfig(item.id)->group == config->group; });
    return m_listItem.size() < before;
}

void CStatusManager::AddStatus(int id, const std::string& text)
{
    const StatusItem* old = Find(id);
    if (id == STATUS_NETWORK_FAULT && old && old->text == text) {           // each retry reports the conflict again
        app_log(MODULE_PHONEKIT, 6, "Status manager: skip duplicated ip-conflicated message!\n");
        return;
    }
    app_log(MODULE_PHONEKIT, 6, "CStatusManager: add %d, %s\n", id, text.c_str());
    const StatusConfigItem* config = FindConfig(id);
    if (!config)
        return;
    const bool isNews = !old || old->popupState == POPUP_DONE || old->text != text;
    Erase(id);
    m_listItem.push_front({id, text, config->popupState});
    if (isNews)
        Announce();
}

void CStatusManager::RemoveStatus(int id)
{
    if (Erase(id))                              // otherwise pages that remove seen items would reload endlessly
        Announce();
}

void CStatusManager::Show(int id, bool on)
{
    if (on)
        AddStatus(id, "");
    else
        RemoveStatus(id);
}

void CStatusManager::RefreshStatus(int id, const std::string& text)
{
    app_log(MODULE_PHONEKIT, 6, "CStatusManager: Refresh %d, %s\n", id, text.c_str());
    if (StatusItem* item = Find(id))
        item->text = text;
}

bool CStatusManager::GetTopStateList(TopPhoneStateList* list) const
{
    if (!list)
        return false;
    const size_t wanted = list->count < 1 ? 5 : std::min<size_t>(list->count, std::size(list->items));
    PhoneStateData* entry = list->items;
    for (const StatusItem& item : m_listItem) {
        if (entry == list->items + wanted)
            break;
        *entry++ = {item.id, item.text, item.popupState};
    }
    return true;
}

void CStatusManager::Announce() const
{
    if (!m_on)
        return;
    app_log(MODULE_PHONEKIT, 6, "CStatusManager: post PHONESTATE_TOP_LIST_CHANGED\n");
    EtlMsgHandler_NotifyApp(false, PHONESTATE_TOP_LIST_CHANGED, 0, 0);
}

void CStatusManager::TurnOn()
{
    if (m_on)
        return;
    m_on = true;
    RefreshNetStatus();                         // the lamps were not ready when this object was created
    Announce();
}

// Boxes

int CStatusManager::GetPopupStatus(int id) const
{
    const StatusItem* item = Find(id);
    return item ? item->popupState : POPUP_NO_ITEM;
}

void CStatusManager::SetPopupStatus(int id, int state)
{
    if (state < POPUP_WAITING || state > POPUP_DONE)
        return;
    app_log(MODULE_PHONEKIT, 6, "Status manager: SetPopupStatus(%d)->Status(%d)\n", id, state);
    if (StatusItem* item = Find(id))
        item->popupState = POPUP_STATE(state);
}

static const struct { int id; void (*popUp)(); } kPopups[] = {
    {STATUS_NETWORK_FAULT,    IdleScreenUI_PopupNetWorkMessage},
    {STATUS_MISSED_CALL,      IdleScreenUI_PopupMissCall},
    {STATUS_VOICE_MAIL,       IdleScreenUI_PopupVoiceMailMessageBox},
    {STATUS_TEXT_MESSAGE,     IdleScreenUI_PopupNewMessage},
    {STATUS_FORWARDED_CALL,   IdleScreenUI_PopupCallForward},
    {STATUS_REMOTE_PHONEBOOK, IdleScreenUI_PopupRemoteFailedMissionMessage},
    {STATUS_DAMAGED_LIST,     IdleScreenUI_PopupDamagedList},
    {STATUS_RESTART,          IdleScreenUI_PopupRestart},
};

void CStatusManagerHelper::PopupStatus(int id)
{
    if (const auto* box = FindRow(kPopups, id))
        box->popUp();
}

void CStatusManager::PopupStatus(int id)
{
    if (!LogicUIManager_IsTopWndIdle())
        return;
    SetPopupStatus(id, POPUP_SHOWN);
    CStatusManagerHelper::PopupStatus(id);
}

// Messages

void CStatusManager::SetNetworkFault(bool fault, const std::string& text)
{
    if (fault)
        AddStatus(STATUS_NETWORK_FAULT, text);
    else
        RemoveStatus(STATUS_NETWORK_FAULT);
    backlight_RegisterEvent(BACKLIGHT_NETWORK, fault);
    if (!TestMode_IsTestRunning())
        ledlamp::ledlamp_PostEvent(ledlamp::LAMP_ABNORMALNETWORK, fault);
}

void CStatusManager::RefreshNetStatus()
{
    if (NetworkFault())
        ledlamp::ledlamp_PostEvent(ledlamp::LAMP_ABNORMALNETWORK, true);
}

void CStatusManager::OnNetworkState(msgObject& msg)
{
    app_log(MODULE_PHONEKIT, 6, "StatusManager: Receive MSG=[%d] IPV4Status=[%d] IPV6Status=[%d]\n", int(msg.id),
            netGetNetworkSta(), netGetIPv6Status());
    const bool ready = netIsNetworkReady();
    SetNetworkFault(!ready, "Network Unavailable");
    if (!ready || msg.id != MSG_NETWORK_CHANGED)
        return;
    app_log(MODULE_PHONEKIT, 6, "StatusManager: SendURL ACTION_URL_IP_CHANGED\n");
    ActionUR_SendUrl(AU_IP_CHANGED);
}

void CStatusManager::OnCable(msgObject&)
{
    if (!netIsCableConnected())
        SetNetworkFault(true, "Cable Disconnect");
}

void CStatusManager::OnConflict(msgObject& msg)
{
    if (msg.wParam == 0 && netIsCableConnected())
        SetNetworkFault(false);
    else if (msg.wParam != 0 && msg.lParam == 0)
        SetNetworkFault(true, "IP conflict");
    else if (msg.wParam != 0)
        AddStatus(STATUS_NETWORK_FAULT, "IP Conflicted");
}

void CStatusManager::OnStatus5(msgObject& msg) { Show(STATUS_5, msg.wParam == 1); }

void CStatusManager::OnVpn(msgObject& msg)
{
    app_log(MODULE_PHONEKIT, 6, "VPN OnMessageProcess: BROAD_MSG_OPENVPN_STATUS (wParam = %d)\n", int(msg.wParam));
    Show(STATUS_VPN, msg.wParam == 1);
}

void CStatusManager::OnDamagedList(msgObject& msg) { AddDamagedList(static_cast<const char*>(msg.GetExtraData())); }

void CStatusManager::AddDamagedList(const std::string& content)
{
    const StatusItem* old = Find(STATUS_DAMAGED_LIST);
    if (!old || old->text.find(content) == std::string::npos)
        AddStatus(STATUS_DAMAGED_LIST, (old ? old->text + ", " : "Please check: ") + content);
}

void CStatusManager::OnConfigChange(msgObject& msg)
{
    if (msg.wParam == ST_VOICEMAIL_POPUP)
        FlushVoiceMailPopConfig();
}

}
