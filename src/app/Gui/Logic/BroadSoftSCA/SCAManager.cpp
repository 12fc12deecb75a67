/*
 * Holds a table of appearances for each account and links it with the server's messages, the
 * requests to seize a line and the menu of shared calls. A report runs from OnStatusInfo through
 * ParseSCANotify into the account's table, after which an open menu of that account is shown anew
 * or closed. Init sets up the message handlers, so nothing arrives before it has run. Tables are
 * reached through GetManagerByAccount, which copes with unknown accounts.
 */
#include "SCAManager.h"
#include <utility>
#include "AccountManager.h"
#include "CallInfo.h"
#include "CommonAPI.h"
#include "TalkUI.h"
#include "configParser.h"
#include "etlMsgHandler.h"
#include "messageData.h"
#include "messages.h"
#include "trace.h"

CSCAManager* CSCAManager::GetInstance()
{
    // Never deleted, so it remains usable while other static objects are destroyed at exit.
    static auto* const instance = new CSCAManager;
    return instance;
}

void CSCAManager::Init()
{
    ReleaseScaMap();
    // Being static, the handlers are set up by the first call only; a later Init just releases the
    // tables.
    static const CMessageHandlers messages{
        {ACCOUNT_STATUS_CHANGED,        ACCOUNT_STATUS_CHANGED,        ToMember<&CSCAManager::OnAccountChange>},
        {PHONE_MSG_SCA_CALLSTATUS_INFO, PHONE_MSG_SCA_CALLSTATUS_INFO, ToMember<&CSCAManager::OnStatusInfo>},
        {CALLPARK_NOTIFY,               CALLPARK_NOTIFY,               ToMember<&CSCAManager::OnStatusInfo>},
    };
}

// Creates the account's table on first use, so that accounts added later have one, too.
CSCAStatusManager& CSCAManager::GetManagerByAccount(int accountId)
{
    if (!CAccountManager::GetInstance()->GetAccountByAccountId(accountId)) {
        app_log(MODULE_SHARED_LINES, 6, "[SCA] Can't get SCA Manager By Account[%d]\n", accountId);
        return m_none = {};
    }
    const auto [entry, isNew] = m_managers.try_emplace(accountId);
    if (isNew)
        entry->second.InitBSSCAManager(accountId);
    return entry->second;
}

// Seizing

void CSCAManager::SeizeLine(CCallInfo* call, bool seize)
{
    const CAccount* account = call ? call->m_pSipAccount : nullptr;
    // Also returns if the line is already in the wanted state, so repeated calls send no second
    // request.
    if (!account || !call->m_bCheckBLA || call->m_bBLASeized == seize)
        return;
    const BLA_TYPE type = account->GetBLAType();
    std::string content;
    // An appearance line names its index, such as appearance-index=2, and sends nothing while the
    // call has none. A line with one shared number sends an empty text, but only if that number is
    // known.
    if (type == BLA_APPEARANCES && call->m_iBLAIndex != 0)
        content = "appearance-index=" + std::to_string(call->m_iBLAIndex);
    else if (type != BLA_ONE_NUMBER || account->GetBLANumber().empty())
        return;
    app_log(MODULE_SHARED_LINES, 6, "SeizeLine [seize:%d][type:%d][content:%s]\n", seize, type, content.c_str());
    // The size includes the terminating zero. If posting fails, the call's state stays as it was,
    // so a later call can try again.
    if (!account->PostSIPClientThreadMsgEx(SIP_REQ_SEIZE_LINE, call->m_iCallID, seize, int(content.size()) + 1,
                                           content.c_str()))
        return;
    // The index is given back only now, because the request above still had to name it. The
    // exchange also clears it in the call, which then no longer claims the appearance.
    if (!seize && type == BLA_APPEARANCES)
        SetFreeIndex(std::exchange(call->m_iBLAIndex, 0), account->GetAccountId());
    call->m_bBLASeized = seize;
}

// The menu

bool CSCAManager::ShowSCAStatus(int accountId)
{
    app_log(MODULE_SHARED_LINES, 6, "[SCA] Try to show SCA MenuUI. AccountID[%d]\n", accountId);
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(accountId);
    const CSCAStatusManager& table = GetManagerByAccount(accountId);
    if (!account || account->GetBLAType() != BLA_APPEARANCES || !table.BeShowSharedCalls())
        return false;
    const int seconds = configParser_GetConfigInt(configParser_GetAccountConfigName("AccountSCAShowTime", accountId));
    // The menu takes milliseconds: a setting of 10 seconds becomes 10000.
    ScaMenuData menu{table.GetList(), accountId, static_cast<unsigned>(seconds) * 1000};
    // Tells FlashShowMenu later whose reports concern the open menu.
    m_menuAccountId = accountId;
    talkUI_EnterSCAMenu(menu);
    app_log(MODULE_SHARED_LINES, 6, "[SCA] Enter SCA MenuUI Done.\n");
    return true;
}

void CSCAManager::FlashShowMenu(int accountId)
{
    // A report never opens the menu by itself; it only updates one that is open for the same
    // account.
    if (accountId != m_menuAccountId || !talkUI_IsExistSCAMenu())
        return;
    // Entering the menu again gives it the new list. If there is nothing left to show, it is
    // closed instead.
    if (ShowSCAStatus(accountId)) {
        app_log(MODULE_SHARED_LINES, 6, "Flash SCA Status MenuUI !\n");
    } else {
        app_log(MODULE_SHARED_LINES, 6, "Exit SCA Status MenuUI !\n");
        talkUI_ExitSCAMenu();
    }
}

// Messages

bool CSCAManager::ParseSCANotify(const std::string& text, int accountId)
{
    // A text that the table rejects leaves the menu as it is.
    if (!GetManagerByAccount(accountId).ParseSCANotify(text))
        return false;
    FlashShowMenu(accountId);
    return true;
}

int CSCAManager::OnStatusInfo(msgObject& msg)
{
    const int accountId = static_cast<int>(msg.wParam);
    if (!CAccountManager::GetInstance()->GetAccountByAccountId(accountId))
        return 0;
    if (msg.id == PHONE_MSG_SCA_CALLSTATUS_INFO) {
        const std::string text = textOf(msg);
        app_log(MODULE_SHARED_LINES, 6, "PHONE_MSG_SCA_CALLSTATUS_INFO=%s\n", text.c_str());
        ParseSCANotify(text, accountId);
    } else {
        GetManagerByAccount(accountId).ProcessCallParkNotif(msg.lParam != 0);
    }
    return 0;
}

// When a line has failed, its server's reports are no longer valid.
int CSCAManager::OnAccountChange(msgObject& msg)
{
    const int accountId = static_cast<int>(msg.wParam);
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(accountId);
    if (account && !account->IsAccountUsable()) {
        app_log(MODULE_SHARED_LINES, 6, "[SCA] Init BS SCA Manager[%d].\n", accountId);
        CSCAStatusManager& table = GetManagerByAccount(accountId);
        // Reset before the lamps are updated, so that they no longer follow the last report.
        table.InitBSSCAManager(accountId);
        if (!table.IsSessionExistBySCAAccount())                // calls in progress keep their lamps
            table.UpDateLightInfo();
    }
    return 0;
}
