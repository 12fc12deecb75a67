/*
 * Holds the lines in fixed slots indexed by account id and keeps one usable line as the default.
 * InitializeObject loads the slots and asks for registration; after that the message handlers
 * drive everything: a line report updates its line and chooses the default anew, and a changed
 * setting reloads its slot. Lookups see only listed slots, and the line for IP calls only while
 * such calls are allowed. m_default points into the slots, so records are overwritten in place and
 * Unlist clears the pointer before it hides a line. Other parts of the phone learn of changes
 * through application messages.
 */
#include "AccountManager.h"
#include "DeviceLib.h"
#include "AwaySettings.h"
#include "LineServers.h"
#include "configParser.h"
#include "etlFile.h"
#include "etlIni.h"
#include "etlMsgHandler.h"
#include "messageData.h"
#include "screenglow.h"
#include "trace.h"

// The slash at the end is needed, since AccountFile appends the name directly: id 3 gives
// /config/user/voip/sipAccount3.cfg.
constexpr char kAccountFolder[] = "/config/user/voip/";

static std::string AccountFile(int id) { return kAccountFolder + ("sipAccount" + std::to_string(id) + ".cfg"); }

// Skips values that have not changed, since each write waits for the disk.
static void Store(const std::string& setting, const std::string& value)
{
    if (configParser_GetConfigString(setting) != value)
        configParser_SetConfigString(setting, value);
}

// The manager is built on the first call and stays at one address until the process ends, which is
// what keeps pointers into its slots valid.
CAccountManager* CAccountManager::GetInstance()
{
    static CAccountManager manager;
    return &manager;
}

bool CAccountManager::InitializeObject()
{
    // Each row names the first and last message of a range and its handler. The first row covers a
    // real range, so a message numbered between its two ends also arrives in OnNetworkEvent. Being
    // static, the table outlives this function.
    static const CMessageHandlers messages{
        {MSG_NETWORK_WAIT,             MSG_CABLE_DISCONNECTED,       ToMember<&CAccountManager::OnNetworkEvent>},
        {PHONE_MSG_LINE_STATE,         PHONE_MSG_LINE_STATE,         ToMember<&CAccountManager::OnLineState>},
        {BROAD_MSG_CONFIG_CHANGE,      BROAD_MSG_CONFIG_CHANGE,      ToMember<&CAccountManager::OnConfigChange>},
        {PHONE_MSG_SAVE_LINE_STATES,   PHONE_MSG_SAVE_LINE_STATES,   ToMember<&CAccountManager::OnSaveStates>},
        {PHONE_MSG_GET_LINE_STATE,     PHONE_MSG_GET_LINE_STATE,     ToMember<&CAccountManager::OnGetState>},
        {PHONE_MSG_NEW_VOICE_MESSAGE,  PHONE_MSG_NEW_VOICE_MESSAGE,  ToMember<&CAccountManager::OnNewVoiceMessage>},
        {PHONE_MSG_SIP_SERVER_CHANGED, PHONE_MSG_SIP_SERVER_CHANGED, ToMember<&CAccountManager::OnServerChanged>},
    };
    m_defaultId = configParser_GetConfigInt("DefaultAccountID");
    app_log(MODULE_LINES, 6, "Default Account(%d), Max Account Count(%d)\n", m_defaultId, kSlots);
    AutoSetAccount();
    LoadAllLineAccount();
    RefreshAllLineState();
    return true;
}

// Loading

void CAccountManager::LoadAllLineAccount()
{
    app_log(MODULE_LINES, 6, "CAccountManager::LoadAllLineAccount\n");
    // Unlisting first makes a line disappear whose file is gone. The records themselves stay in
    // their slots for calls that still point to them. If the default was listed, m_default is null
    // from here until a line is chosen again.
    for (int id = 0; id < kSlots; ++id)
        Unlist(id);
    ETL_ListHelper::chObjList_dynamic<EtlText, 16> names;
    if (!etlFindFile(kAccountFolder, "sipAccount*.cfg", names, 0)) {
        etlWarningMessage(false, __FILE__, __LINE__, "Can't find any account file, please check it!");
        return;
    }
    for (const EtlText& name : names) {
        CAccount account;
        // The -1 makes the account take its id from the file name; a name without an id is
        // skipped.
        if (!account.LoadAccountFromConfig(pathJoin(kAccountFolder, name), -1))
            continue;
        const int id = account.GetAccountId();
        if (!IsSlot(id)) {
            app_log(MODULE_LINES, 6, "[Account] Ignore the account. Id[%d]\n", id);
            continue;
        }
        // Overwrites the record in place, so a pointer to this line now shows the new data. Unlike
        // LoadLineAccountById, this does not carry over the voice mail counts.
        m_slots[id] = {account, true};
        account.NotifyAccountStatusChanged(account.GetAccountState());
    }
    app_log(MODULE_LINES, 6, "Account List Size(%d)\n", GetAccountNum(false));
    PrintAllAccountInfo();
    ProcessAccountDeviceTip();
}

// Keeps the message counts, since the server reports them only when they change.
static void KeepVoiceMail(CAccount& account, const CAccount& former)
{
    // A disabled line or another mailbox leaves the new record at zero. With 3 unread messages for
    // 200@a, a reload as 200@a keeps the 3, while a reload as 201@a starts at 0.
    if (!account.IsAccountEnable() || !account.HasMailboxOf(former))
        return;
    account.SetReadedVoiceMailCount(former.GetReadedVoiceMailCount());
    account.SetUnReadVoiceMailCount(former.GetUnReadVoiceMailCount());
}

void CAccountManager::LoadLineAccountById(int id)
{
    if (!IsSlot(id))
        return;
    app_log(MODULE_LINES, 6, "LoadLineAccountById(%d)\n", id);
    CAccount account;
    account.LoadAccountFromConfig(AccountFile(id).c_str(), id);
    // Must be read before the slot is overwritten. An unlisted slot still holds its old record,
    // whose count no longer matters, hence the 0. If 3 unread messages become 0 through a new
    // mailbox, the difference is announced below; if the 3 are kept, nothing is sent.
    const unsigned unread = m_slots[id].listed ? m_slots[id].account.GetUnReadVoiceMailCount() : 0;
    if (m_slots[id].listed)
        KeepVoiceMail(account, m_slots[id].account);
    m_slots[id] = {account, true};
    if (account.GetUnReadVoiceMailCount() != unread)
        EtlMsgHandler_NotifyApp(false, ACCOUNT_VOICEMAIL_CHANGED, 0, 0);
    // Tests the id and not m_default, which Unlist may have cleared: m_defaultId survives that, so
    // reloading the line makes it the default again.
    if (id == m_defaultId) {
        m_default = GetAccountByAccountId(id);          // stays the default until the next line report
        // m_default is now this disabled line, so GetUsableAccount passes over it and takes the
        // first usable SIP line. If there is none, SetDefaultAccount gets null and drops the
        // default.
        if (account.GetAccountState() == LINE_DISABLED)
            SetDefaultAccount(GetUsableAccount(false)); // a disabled line might send no further report
    }
    account.PrintAccoutInfo();
    account.NotifyAccountStatusChanged(account.GetAccountState());
}

// Only hides the line: its record stays for holders of a pointer. The default is cleared without
// an announcement, and m_defaultId is left as it was.
void CAccountManager::Unlist(int id)
{
    if (m_default == &m_slots[id].account)
        m_default = nullptr;
    m_slots[id].listed = false;
}

void CAccountManager::RefreshAllLineState()
{
    for (const CAccount* account : GetListedAccounts())
        account->RefreshAccountState();
}

void CAccountManager::RefreshLineStateById(int id)
{
    if (IsSlot(id) && m_slots[id].listed)
        m_slots[id].account.RefreshAccountState();
}

void CAccountManager::PrintAllAccountInfo()
{
    for (const CAccount* account : GetListedAccounts())
        account->PrintAccoutInfo();
}

// Looking up

std::vector<CAccount*> CAccountManager::GetListedAccounts()
{
    // Reads the setting once for the whole list. The result follows the slots and is therefore in
    // order of id, and its pointers lead to the slots themselves, so changes through them are
    // lasting.
    const bool allowsIPCall = IsAllowIPCall();
    std::vector<CAccount*> accounts;
    for (Slot& slot : m_slots)
        if (slot.listed && (allowsIPCall || !slot.account.IsDirectIPAccount()))
            accounts.push_back(&slot.account);
    return accounts;
}

// The lowest id wins when several lines meet the condition, and the lines after it are not tested.
template <class Condition>
CAccount* CAccountManager::FindFirst(Condition condition)
{
    for (CAccount* account : GetListedAccounts())
        if (condition(*account))
            return account;
    return nullptr;
}

CAccount* CAccountManager::GetAccountByAccountId(int id)
{
    if (!IsSlot(id) || !m_slots[id].listed)
        return nullptr;
    CAccount* account = &m_slots[id].account;
    // Applies the same rule as GetListedAccounts, so the line for IP calls is hidden here too
    // while such calls are off.
    return account->IsDirectIPAccount() && !IsAllowIPCall() ? nullptr : account;
}

CAccount* CAccountManager::GetAccountBySIPName(const char* user, const char* server)
{
    if (!user || !*user)
        return nullptr;
    // The comparison is exact, including upper and lower case. A null server matches any line of
    // that user, but an empty string matches only a line that has no server name.
    return FindFirst([=](const CAccount& a) {
        return a.GetUserName() == user && (!server || a.GetServerName() == server);
    });
}

CAccount* CAccountManager::GetAccountByServerName(const char* server)
{
    if (!server || !*server)
        return nullptr;
    const auto isOnServer = [=](const CAccount& a) { return a.GetServerName() == server; };
    CAccount* const usable = FindFirst([=](const CAccount& a) { return a.IsAccountUsable() && isOnServer(a); });
    return usable ? usable : FindFirst(isOnServer);
}

CAccount* CAccountManager::GetAccountByFullName(const char* name)
{
    if (!name || !*name)
        return nullptr;
    return FindFirst([=](const CAccount& a) { return a.GetUserName() + "@" + a.GetServerName() == name; });
}

// Checks all servers of the line, since a past call may not have used the current one.
static bool HasServer(const CAccount& line, const std::string& server)
{
    const LineServers servers = ServersOf(line.GetAccountId());
    return line.GetServerName() == server || servers.first.host == server || servers.second.host == server;
}

CAccount* CAccountManager::GetAccountOfCall(const std::string& user, const std::string& server)
{
    // Without a server the user name alone decides. With one, a line of the same user is
    // preferred, and then any line whose current server name matches; this fallback does not look
    // at the other servers of a line.
    if (server.empty())
        return GetAccountBySIPName(user.c_str(), nullptr);
    CAccount* own = FindFirst([&](const CAccount& a) { return a.GetUserName() == user && HasServer(a, server); });
    return own ? own : GetAccountByServerName(server.c_str());
}

std::string CAccountManager::GetCurrentOrLastServer(int id)
{
    const CAccount* const line = GetAccountByAccountId(id);
    // A last server is looked up only for SIP lines, so the line for IP calls and ids out of range
    // get the current name or "". A SIP line that is not listed at present still falls through to
    // the stored server.
    if (id < 0 || id >= SIP_LINES || (line && !line->GetServerName().empty()))
        return line ? line->GetServerName() : "";
    return configParser_GetConfigString(configParser_GetAccountConfigName("AccountLastServer", id));
}

CAccount* CAccountManager::GetAccountByUserInfo(const sipua_user_info_t* info)
{
    if (!info)
        return nullptr;
    // An empty server in the record is passed on as "" and not as null, so it matches only a line
    // without a server name.
    return GetAccountBySIPName(textOf(info->user).c_str(), textOf(info->server).c_str());
}

CAccount* CAccountManager::GetDirectIPAccount()
{
    return FindFirst([](const CAccount& a) { return a.IsDirectIPAccount(); });
}

CAccount* CAccountManager::GetNoEmptyServerAccount()
{
    return FindFirst([](const CAccount& a) { return !a.IsSpecialAccount() && !a.GetServerName().empty(); });
}

int CAccountManager::GetHotelingAccountId()
{
    const CAccount* account = FindFirst([](const CAccount& a) { return a.IsAccountUsable() && a.GetHotelingSwitch(); });
    return account ? account->GetAccountId() : -1;
}

int CAccountManager::GetACDAccountId()
{
    const CAccount* account = FindFirst([](const CAccount& a) {
        app_log(MODULE_LINES, 6, "accountId = %d,IsAccountUsable : %d, acd:%d\n", a.GetAccountId(), a.IsAccountUsable(),
                a.GetACDSwitch());
        return a.IsAccountUsable() && a.GetACDSwitch();
    });
    return account ? account->GetAccountId() : -1;
}

// Appends copies to out without clearing it first.
void CAccountManager::GetAccountList(std::list<CAccount>& out, bool skipSpecial)
{
    for (const CAccount* account : GetListedAccounts())
        if (!skipSpecial || !account->IsSpecialAccount())
            out.push_back(*account);
}

// The result tells whether out holds anything at all, including what was in it before. Pass an
// empty list if it is to mean that a usable line was found.
bool CAccountManager::GetValidAccountList(std::list<CAccount>& out)
{
    for (const CAccount* account : GetListedAccounts())
        if (account->IsAccountUsable() && !account->IsSpecialAccount())
            out.push_back(*account);
    return !out.empty();
}

int CAccountManager::GetAccountNum(bool skipSpecial)
{
    std::list<CAccount> accounts;
    GetAccountList(accounts, skipSpecial);
    return static_cast<int>(accounts.size());
}

int CAccountManager::GetUsableAccountCount()
{
    std::list<CAccount> accounts;
    GetValidAccountList(accounts);
    return static_cast<int>(accounts.size());
}

// Goes by the setting and not by the state, so an enabled line that failed to register still
// counts as enabled. True as well when no line is listed.
bool CAccountManager::IsAllAccountDisable()
{
    return !FindFirst([](const CAccount& a) { return a.IsAccountEnable() && !a.IsDirectIPAccount(); });
}

bool CAccountManager::HasSeveralServers()
{
    const CAccount* const first = GetNoEmptyServerAccount();
    // Comparing with the first line is enough: if no other server name differs from it, all of
    // them are equal. Lines without a server name are left out.
    return first && FindFirst([&](const CAccount& a) {
        return !a.IsSpecialAccount() && !a.GetServerName().empty() && a.GetServerName() != first->GetServerName();
    });
}

bool CAccountManager::IsAllowIPCall() const { return configParser_GetConfigInt("EnableDirectIPCall") != 0; }

// The default account

CAccount* CAccountManager::GetUsableAccount(bool skipDefault)
{
    // skipDefault only takes away the default's precedence. The search below can still return it,
    // if it is the usable SIP line with the lowest id.
    if (!skipDefault && m_default && m_default->IsAccountUsable())
        return m_default;
    return FindFirst([](const CAccount& a) { return a.IsAccountUsable() && !a.IsSpecialAccount(); });
}

bool CAccountManager::SetDefaultAccount(CAccount* account)
{
    // Null is the way to drop the default. The announcement is sent only if there was one, so
    // repeated failures do not repeat it.
    if (!account || !account->IsAccountUsable()) {
        if (m_default) {
            m_default = nullptr;
            NotifyDefaultAccountChanged();
        }
        return false;
    }
    // A report may have set the default line back to LINE_REGISTERED, so the mark is renewed. The
    // default itself is the same, so nothing is announced.
    if (account == m_default) {
        account->SetAccountState(LINE_DEFAULT);
        return true;
    }
    // Only a line that still carries the mark is put back to registered; a default that has failed
    // in the meantime must keep its failure.
    if (m_default && m_default->GetAccountState() == LINE_DEFAULT)
        m_default->SetAccountState(LINE_REGISTERED);
    account->SetAccountState(LINE_DEFAULT);
    m_default = account;
    NotifyDefaultAccountChanged();
    return true;
}

void CAccountManager::NotifyDefaultAccountChanged()
{
    // With no default the id becomes 0, which is also the id of the first line, so check
    // GetDefaultAccount for null to tell them apart. The DefaultAccountID setting is not touched:
    // it keeps the user's choice, to which OnLineState can return later.
    m_defaultId = m_default ? m_default->GetAccountId() : 0;
    app_log(MODULE_LINES, 6, "Save default account id [%d]\n", m_defaultId);
    EtlMsgHandler_NotifyApp(false, DEFAULT_ACCOUNT_CHANGED, 0, 0);
}

void CAccountManager::SaveDefaultAccount(int id)
{
    configParser_SetConfigInt("DefaultAccountID", id);
    if (id == m_defaultId)
        return;
    // If the line is not usable now, this drops the default and may set m_defaultId to 0. The next
    // line puts the chosen id back, so that a reload of that line is recognised as one of the
    // default. Once the line registers, OnLineState finds it through the setting.
    SetDefaultAccount(id);
    m_defaultId = id;
}

void CAccountManager::ProcessAccountDeviceTip()
{
    backlight_RegisterEvent(BACKLIGHT_ACCOUNT, !GetUsableAccount(false));
}

// Messages

int CAccountManager::OnNetworkEvent(msgObject&)
{
    if (netIsNetworkReady()) {
        RefreshAllLineState();
        // Special lines send no registration and so cannot wait for a report; they are set to
        // registered here. The SIP lines follow when their reports arrive.
        for (CAccount* account : GetListedAccounts())
            if (account->IsSpecialAccount() && account->IsAccountEnable())
                account->SetAccountState(LINE_REGISTERED);
        return 1;
    }
    // Disabled lines keep their state, since RefreshAccountState relies on it to leave them alone.
    // All this comes before the default is dropped, so that no line is left marked LINE_DEFAULT.
    for (CAccount* account : GetListedAccounts())
        if (account->GetAccountState() != LINE_DISABLED)
            account->SetAccountState(LINE_FAILED);
    SetDefaultAccount(nullptr);
    backlight_RegisterEvent(BACKLIGHT_ACCOUNT, true);
    EtlMsgHandler_NotifyApp(false, ACCOUNT_VOICEMAIL_CHANGED, 0, 0);
    return 1;
}

int CAccountManager::OnLineState(msgObject& msg)
{
    const int id = static_cast<int>(msg.wParam);
    auto state = static_cast<LINE_STATE>(static_cast<int32_t>(msg.lParam));
    app_log(MODULE_LINES, 6, "OnLineStateChange(ServerId:%d, State:%d)\n", id, state);
    // A report can arrive after the connection is lost. Without this, a late "registered" would
    // make the line usable again.
    if (!netIsNetworkReady() || !netIsCableConnected())
        state = LINE_FAILED;
    CAccount* account = GetAccountByAccountId(id);
    if (!account)
        return 0;
    account->LineStateChange(state, textOf(msg));
    // Kept only while the line can be used, so the stored server is one that accepted it.
    // GetCurrentOrLastServer falls back on it.
    if (account->IsAccountUsable() && !account->GetServerName().empty())
        Store(configParser_GetAccountConfigName("AccountLastServer", id), account->GetServerName());
    CAccount* chosen = GetAccountByAccountId(configParser_GetConfigInt("DefaultAccountID"));
    SetDefaultAccount(chosen && chosen->IsAccountUsable() ? chosen : GetUsableAccount(false));
    ProcessAccountDeviceTip();
    app_log(MODULE_LINES, 6, "Usable Account Number:(%d)\n", GetUsableAccountCount());
    // Read anew, because the network check, LineStateChange and the choice of the default may each
    // have led to another state than the reported one.
    state = account->GetAccountState();
    if (state == LINE_DISABLED || state == LINE_FAILED || state == LINE_ENDED)
        EtlMsgHandler_NotifyApp(false, ACCOUNT_VOICEMAIL_CHANGED, 0, 0);
    return 1;
}

int CAccountManager::OnConfigChange(msgObject& msg)
{
    const int id = static_cast<int>(msg.lParam);
    // wParam is the area of the settings and lParam the account. An id of -1, as sent for settings
    // of the whole phone, is no slot and is ignored.
    if (msg.wParam != ST_ACCOUNT || !IsSlot(id))
        return 0;
    // Loading comes first, since the refresh depends on the new state and the new thread name.
    LoadLineAccountById(id);
    RefreshLineStateById(id);
    return 1;
}

int CAccountManager::OnSaveStates(msgObject&)
{
    std::string states;
    for (int id = 0, count = GetAccountNum(true); id < count; ++id) {
        const CAccount* account = GetAccountByAccountId(id);
        states += (id ? "," : "") + (account ? std::to_string(account->GetAccountState()) : "");
    }
    etlSetProfileString("/tmp/tmpAllAccountState", "Account", "strAllState", states.c_str());
    return 1;
}

int CAccountManager::OnGetState(msgObject& msg)
{
    const CAccount* account = GetAccountByAccountId(static_cast<int>(msg.wParam));
    const bool asksForFailure = msg.lParam == 1;
    // Answers -1 for a line that cannot be found, the failure number if lParam is 1, and the state
    // otherwise.
    msg.ReplyMessage(!account ? -1 : asksForFailure ? account->GetRegisterFailId() : account->GetAccountState());
    return 0;
}

int CAccountManager::OnNewVoiceMessage(msgObject& msg)
{
    const int id = static_cast<int>(msg.wParam);
    CAccount* reporting = GetAccountByAccountId(id);
    if (!reporting || !reporting->IsAccountEnable())
        return 0;
    const auto* record = recordOf<SIP_VOICE_MESSAGE>(msg);
    reporting->SetReadedVoiceMailCount(record ? record->read : 0);
    reporting->SetUnReadVoiceMailCount(static_cast<unsigned>(msg.lParam));
    if (msg.lParam != 0)
        m_lastVoiceMailId = id;
    const CAccount* unread = msg.lParam != 0
        ? reporting : FindFirst([](const CAccount& a) { return a.GetUnReadVoiceMailCount() != 0; });
    EtlMsgHandler_NotifyApp(false, ACCOUNT_VOICEMAIL_CHANGED, unread != nullptr, unread == reporting);
    return 1;
}

int CAccountManager::OnServerChanged(msgObject& msg)
{
    CAccount* account = GetAccountByAccountId(static_cast<int>(msg.wParam));
    const std::string server = textOf(msg);
    if (account && !server.empty()) {
        app_log(MODULE_LINES, 6, "Change Account[%d] SIP Server to %s\n", account->GetAccountId(), server.c_str());
        account->SetServerName(server.c_str());
    }
    return 0;
}

// Automatic set-up and hot desking

void CAccountManager::AutoSetAccount()
{
    if (configParser_GetConfigInt("EnableAutoSetAccount") == 0)
        return;
    // Only the prefix is cut to 256 characters; the MAC text is always appended whole, as it tells
    // phones with the same prefix apart.
    const std::string name = configParser_GetConfigString("AutoConfigAccountPrefix").substr(0, 256) +
                             std::string(netGetMACText(0));
    for (const char* key : {"AccountUserName", "AccountRegisterName"})
        configParser_SetConfigString(configParser_GetAccountConfigName(key, 0), name);
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, 0);
    app_log(MODULE_LINES, 6, "Account Name:%s\n", name.c_str());
    // Turns the set-up off once it is done, so the next start does not overwrite names changed
    // since.
    configParser_SetConfigInt("EnableAutoSetAccount", 0);
}

// Otherwise calls would still be forwarded to the last user's targets. Account -1: the phone's settings.
static void DisableForwardingAndDnd(int account)
{
    Store(AwaySettingOf(account, "DndStatus"), "0");
    for (const ForwardSettings& kind : kForwardSettings) {
        Store(AwaySettingOf(account, kind.on), "0");
        Store(AwaySettingOf(account, kind.target), "");
    }
}

void CAccountManager::EmptyAccountById(int id)
{
    if (!IsSlot(id))
        return;
    const auto key = [=](const char* name) { return configParser_GetAccountConfigName(name, id); };
    const auto empty = [=](const char* name) { Store(key(name), ""); };
    const auto asked = [](const char* name) { return configParser_GetConfigInt(name) != 0; };

    if (id == 0)
        Store(key("AccountIsHotDeskAccount"), "0");
    // Has to be read before the next line clears it; it decides on the message at the end.
    const bool wasEnabled = configParser_GetConfigInt(key("AccountEnable")) == 1;
    Store(key("AccountEnable"), "0");
    empty("AccountLabel");
    empty("AccountDisplayName");
    // Servers, outbound proxy, names and password are cleared only if their own hot desking
    // setting asks for it. The switch, labels, XSI login, forwarding and DND are cleared in any
    // case.
    if (asked("HotDeskingSipServer"))
        StoreServers(id, "", "");
    if (asked("HotDeskingOutbound")) {
        Store(key("AccountOutboundSwitch"), "0");
        empty("AccountOutboundProxy");
    }
    // Either setting clears both names, so no half of the former login is left.
    if (asked("HotDeskingUserName") || asked("HotDeskingRegisterName")) {
        empty("AccountUserName");
        empty("AccountRegisterName");
    }
    if (asked("HotDeskingPassword"))
        empty("AccountPassword");
    empty("AccountBroadsoftXSIUserID");
    empty("AccountBroadsoftXSIPassword");
    DisableForwardingAndDnd(id);
    // A line that was already disabled is not announced and hence not reloaded.
    if (wasEnabled)
        msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, id);
}

void CAccountManager::EmptyAllAccount()
{
    // Covers the SIP lines only; the slot for IP calls lies behind them and keeps its settings.
    for (int id = 0; id < SIP_LINES; ++id)
        EmptyAccountById(id);
    DisableForwardingAndDnd(-1);
    // The -1 stands for the phone's own settings, cleared just above. The messages for single
    // lines were sent by EmptyAccountById.
    for (const uint32_t area : {ST_FORWARD, ST_DND, ST_XSI})
        msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, area, -1);
}

void CAccountManager::EraseAccountById(int id)
{
    if (IsSlot(id))
        Unlist(id);
}

void CAccountManager::EraseAllAccount()
{
    // Leaves the line for IP calls listed. If the default was among the erased lines, m_default is
    // null afterwards.
    for (int id = 0; id < SIP_LINES; ++id)
        EraseAccountById(id);
}
