#include "FeatureSyncManager.h"
#include <pugixml.hpp>
#include "AccountManager.h"
#include "SyncProcess.h"
#include "configParser.h"
#include "lines.h"
#include "messageData.h"
#include "messages.h"
#include "trace.h"

namespace NS_CU {

static bool IsOn() { return configParser_GetConfigInt("BroadsoftFeatureKeySync") == 1; }

CFeatureSyncManager::CFeatureSyncManager()
    : m_messages{{PHONE_MSG_FEATURE_KEY_SUBSCRIBE_RESULT, PHONE_MSG_FEATURE_KEY_STATUS_UPDATE,
                  ToMember<&CFeatureSyncManager::OnSipMessage>}}
{
}

// Null if there is no such account, or if its features are not kept in step with the server.
static CAccount* SyncedAccount(uintptr_t id)
{
    CAccount* account = IsOn() ? acc_GetAccountByAccountID(int(id)) : nullptr;
    return account && account->IsAccountEnable() && account->IsAccountUsable() ? account : nullptr;
}

void CFeatureSyncManager::OnSipMessage(msgObject& msg)
{
    CAccount* account = SyncedAccount(msg.wParam);
    if (!account)
        return;
    if (msg.id == PHONE_MSG_FEATURE_KEY_SUBSCRIBE_RESULT)
        account->SetSyncSubscribeResult(msg.lParam == 1);
    else
        MyParseSyncFromXmlData(msg);
}

void CFeatureSyncManager::MyParseSyncFromXmlData(msgObject& msg)
{
    const std::string body = textOf(msg);
    if (body.empty()) {
        app_log(MODULE_PHONEKIT, 6, "[ForwardSync] Ignore empty sync data.\n");
        return;
    }
    app_log(MODULE_PHONEKIT, 6, "[ForwardSync] Parse Sync XML Data: [%s]\n", body.c_str());
    pugi::xml_document document;
    if (!document.load_buffer(body.data(), body.size())) {
        app_log(MODULE_PHONEKIT, 4, "[ForwardSync] Ignore sync data that is not valid XML.\n");
        return;
    }
    for (const pugi::xml_node& event : document)
        if (const auto process = CSyncProcessFactory::ConstructByString(event.name()))
            process->ProcessXmlInfo(event, int(msg.wParam));
}

bool CFeatureSyncManager::PostSyncMessageToServer(int syncType, int accountId, const ForwardType* forward)
{
    if (!IsOn()) {
        app_log(MODULE_PHONEKIT, 6, "Not allow to feature sync.\n");
        return false;
    }
    return MySyncAccount(accountId == -1 ? CAccountManager::GetInstance()->GetDefaultAccount()
                                         : acc_GetAccountByAccountID(accountId), syncType, forward);
}

bool CFeatureSyncManager::MySyncAccount(const CAccount* account, int syncType, const ForwardType* forward)
{
    if (!account || !account->GetSyncSubscribeResult()) {
        app_log(MODULE_PHONEKIT, 6, "Account not exist or not receive subscribe result.\n");
        return false;
    }
    const auto process = CSyncProcessFactory::ConstructByEume(syncType, forward);
    const std::string text = process ? process->GetXmlSyncData(account->GetAccountId()) : "";
    const int size = int(text.size());
    return size > 0 && account->PostSIPClientThreadMsgEx(SIP_REQ_FEATURE_SYNC, account->GetAccountId(), size, size,
                                                         text.data());
}

void CFeatureSyncManager::OnConfigChange()
{
    if (configParser_GetConfigInt("BroadsoftFeatureKeySync") != 0)
        return;
    for (int id = 0; id < acc_AccountNum(); ++id) {
        CAccount* account = acc_GetAccountByAccountID(id);
        if (!account)
            continue;
        account->SetSyncSubscribeResult(false);
        dnd_ResetSyncStatus(id);
        fwd_ResetSyncStatus(id);
    }
}

}
