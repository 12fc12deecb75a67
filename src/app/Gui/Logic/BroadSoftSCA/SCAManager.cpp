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
    static auto* const instance = new CSCAManager;
    return instance;
}

void CSCAManager::Init()
{
    ReleaseScaMap();
    static const CMessageHandlers messages{
        {ACCOUNT_STATUS_CHANGED,        ACCOUNT_STATUS_CHANGED,        ToMember<&CSCAManager::OnAccountChange>},
        {PHONE_MSG_SCA_CALLSTATUS_INFO, PHONE_MSG_SCA_CALLSTATUS_INFO, ToMember<&CSCAManager::OnStatusInfo>},
        {CALLPARK_NOTIFY,               CALLPARK_NOTIFY,               ToMember<&CSCAManager::OnStatusInfo>},
    };
}

// The account's table is made when it is first asked for, so that also accounts of a later time have one.
CSCAStatusManager* CSCAManager::GetManagerByAccount(int accountId)
{
    if (!CAccountManager::GetInstance()->GetAccountByAccountId(accountId)) {
        app_log(MODULE_SHARED_LINES, 6, "[SCA] Can't get SCA Manager By Account[%d]\n", accountId);
        return nullptr;
    }
    const auto [entry, isNew] = m_managers.try_emplace(accountId);
    if (isNew)
        entry->second.InitBSSCAManager(accountId);
    return &entry->second;
}

// Seizing

void CSCAManager::SeizeLine(CCallInfo* call, bool seize)
{
    const CAccount* account = call ? call->m_pSipAccount : nullptr;
    if (!account || !call->m_bCheckBLA || call->m_bBLASeized == seize)
        return;
    const BLA_TYPE type = account->GetBLAType();
    std::string content;
    if (type == BLA_APPEARANCES && call->m_iBLAIndex != 0)
        content = "appearance-index=" + std::to_string(call->m_iBLAIndex);
    else if (type != BLA_ONE_NUMBER || account->GetBLANumber().empty())
        return;
    app_log(MODULE_SHARED_LINES, 6, "SeizeLine [seize:%d][type:%d][content:%s]\n", seize, type, content.c_str());
    if (!account->PostSIPClientThreadMsgEx(SIP_REQ_SEIZE_LINE, call->m_iCallID, seize, int(content.size()) + 1,
                                           content.c_str()))
        return;
    if (!seize && type == BLA_APPEARANCES)
        SetFreeIndex(std::exchange(call->m_iBLAIndex, 0), account->GetAccountId());
    call->m_bBLASeized = seize;
}

bool CSCAManager::BeNeedToSeizeLine(int accountId, int index)
{
    const BLF_STATUS_CODE status = GetStatusByIndex(index, accountId);
    const bool need = status < CN_BLF_STATUS_SCA_ACTIVE || status > CN_BLF_STATUS_SCA_BRIDGE_HELD;
    app_log(MODULE_SHARED_LINES, 6, "SCA eStatus (%d) Need Seize Line [%d] !\n", status, need);
    return need;
}

int CSCAManager::GetFirstFreeIndex(int accountId)
{
    CSCAStatusManager* table = GetManagerByAccount(accountId);
    return table ? table->GetFirstFreeIndex() : 0;
}

int CSCAManager::GetIndexOfCaller(const CCallInfo& call)
{
    CSCAStatusManager* table = GetManagerByAccount(call.GetAccountID());
    return table ? table->GetIndexOfCaller(call) : 0;
}

void CSCAManager::SetFreeIndex(int index, int accountId)
{
    if (CSCAStatusManager* table = GetManagerByAccount(accountId))
        table->SetFreeIndex(index);
}

// What there is

BLF_STATUS_CODE CSCAManager::GetStatusByIndex(int index, int accountId)
{
    const CSCAStatusManager* table = GetManagerByAccount(accountId);
    return table ? table->GetStatusByIndex(index) : CN_BLF_STATUS_SCA_UNKNOWN;
}

BLF_STATUS_CODE CSCAManager::GetCurrentSCAStatus(int accountId)
{
    const CSCAStatusManager* table = GetManagerByAccount(accountId);
    return table ? table->GetCurrentSCAStatus() : CN_BLF_STATUS_SCA_UNKNOWN;
}

int CSCAManager::GetFirstIndexByStatus(BLF_STATUS_CODE status, int accountId)
{
    const CSCAStatusManager* table = GetManagerByAccount(accountId);
    const SCA_Info* info = table ? table->GetFirstInfoByStatus(status) : nullptr;
    return info ? info->index : 0;
}

bool CSCAManager::GetLineIndexCallInfo(int accountId, int index, std::string& displayName, std::string& uri)
{
    const CSCAStatusManager* table = GetManagerByAccount(accountId);
    const SCA_Info* info = table ? table->GetScaInfoByIndex(index) : nullptr;
    if (!info)
        return false;
    const SCA_CallIn_Info* caller = table->GetCallInInfoByIndex(index);
    displayName = caller ? caller->displayName : info->displayName;
    uri = caller ? caller->uri : info->uri;
    return true;
}

const SCA_CallIn_Info* CSCAManager::GetCallInData(int accountId, int index)
{
    const CSCAStatusManager* table = GetManagerByAccount(accountId);
    return table ? table->GetCallInInfoByIndex(index) : nullptr;
}

CBaseSession* CSCAManager::GetSessionBySCAStatus(BLF_STATUS_CODE status, int accountId)
{
    const CSCAStatusManager* table = GetManagerByAccount(accountId);
    return table ? table->GetSessionBySCAStatus(status) : nullptr;
}

void CSCAManager::UpdateLightInfo(int accountId)
{
    if (CSCAStatusManager* table = GetManagerByAccount(accountId))
        table->UpDateLightInfo();
}

// The menu

bool CSCAManager::ShowSCAStatus(int accountId)
{
    app_log(MODULE_SHARED_LINES, 6, "[SCA] Try to show SCA MenuUI. AccountID[%d]\n", accountId);
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(accountId);
    const CSCAStatusManager* table = account ? GetManagerByAccount(accountId) : nullptr;
    if (!table || account->GetBLAType() != BLA_APPEARANCES || !table->BeShowSharedCalls())
        return false;
    const int seconds = configParser_GetConfigInt(configParser_GetAccountConfigName("AccountSCAShowTime", accountId));
    ScaMenuData menu{table->GetList(), accountId, static_cast<unsigned>(seconds) * 1000};
    m_menuAccountId = accountId;
    talkUI_EnterSCAMenu(menu);
    app_log(MODULE_SHARED_LINES, 6, "[SCA] Enter SCA MenuUI Done.\n");
    return true;
}

void CSCAManager::FlashShowMenu(int accountId)
{
    if (accountId != m_menuAccountId || !talkUI_IsExistSCAMenu())
        return;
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
    CSCAStatusManager* table = GetManagerByAccount(accountId);
    if (!table || !table->ParseSCANotify(text))
        return false;
    FlashShowMenu(accountId);
    return true;
}

int CSCAManager::OnStatusInfo(msgObject& msg)
{
    const int accountId = static_cast<int>(msg.wParam);
    if (msg.id == PHONE_MSG_SCA_CALLSTATUS_INFO) {
        const std::string text = textOf(msg);
        app_log(MODULE_SHARED_LINES, 6, "PHONE_MSG_SCA_CALLSTATUS_INFO=%s\n", text.c_str());
        ParseSCANotify(text, accountId);
    } else if (const CSCAStatusManager* table = GetManagerByAccount(accountId)) {
        table->ProcessCallParkNotif(msg.lParam != 0);
    }
    return 0;
}

// What a server said is not true any more when its line is lost.
int CSCAManager::OnAccountChange(msgObject& msg)
{
    const int accountId = static_cast<int>(msg.wParam);
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(accountId);
    if (account && !account->IsAccountUsable()) {
        app_log(MODULE_SHARED_LINES, 6, "[SCA] Init BS SCA Manager[%d].\n", accountId);
        CSCAStatusManager& table = *GetManagerByAccount(accountId);
        table.InitBSSCAManager(accountId);
        if (!table.IsSessionExistBySCAAccount())                // whose lamp stays
            table.UpDateLightInfo();
    }
    return 0;
}
