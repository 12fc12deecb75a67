/*
 * Links the pages for call completion, redial, hotline and general call features with their
 * settings, and offers the accounts to choose a default from. The feature settings go through
 * m_model, one getter and setter per page record. The accounts come from the account manager
 * instead, which also keeps the default one.
 */
#include "AdvancedCallFeatureController.h"
#include "AccountManager.h"

namespace NS_SETTING {

bool CAdvancedCallFeatureController::GetCallCompletionData(AdvancedCallFeatureCallCompletionData* data) const
{
    return Fill(data, {m_model.IsCallCompletionOn()});
}

void CAdvancedCallFeatureController::SetCallCompletionData(const AdvancedCallFeatureCallCompletionData& data)
{
    m_model.SetCallCompletion(data.on);
}

bool CAdvancedCallFeatureController::GetAutoRedialData(AdvancedCallFeatureAutoRedialData* data) const
{
    // Matched by position: switch, interval, times. Two numbers in the wrong order would still
    // compile.
    return Fill(data, {m_model.IsAutoRedialOn(), m_model.GetAutoRedialInterval(), m_model.GetAutoRedialTimes()});
}

void CAdvancedCallFeatureController::SetAutoRedialData(const AdvancedCallFeatureAutoRedialData& data)
{
    m_model.SetAutoRedial(data.on);
    m_model.SetAutoRedialInterval(data.interval);
    m_model.SetAutoRedialTimes(data.times);
}

bool CAdvancedCallFeatureController::GetHotlineData(AdvancedCallFeatureHotlineData* data) const
{
    return Fill(data, {m_model.GetHotlineNumber(), m_model.GetHotlineDelay()});
}

void CAdvancedCallFeatureController::SetHotlineData(const AdvancedCallFeatureHotlineData& data)
{
    m_model.SetHotlineNumber(data.number);
    m_model.SetHotlineDelay(data.delay);
}

bool CAdvancedCallFeatureController::GetGeneralData(AdvancedCallFeatureGeneralData* data) const
{
    return Fill(data, {m_model.GetKeyAsSend(), m_model.IsHistorySaved()});
}

void CAdvancedCallFeatureController::SetGeneralData(const AdvancedCallFeatureGeneralData& data)
{
    m_model.SetKeyAsSend(data.keyAsSend);
    m_model.SetHistorySaved(data.historySaved);
}

int CAdvancedCallFeatureController::GetDefaultAccountID() const
{
    const CAccount* account = CAccountManager::GetInstance()->GetDefaultAccount();
    // -1 stands for no default account, so callers must check for it before they use the id.
    return account ? account->GetAccountId() : -1;
}

void CAdvancedCallFeatureController::SetDefaultAccount(const int& accountId)
{
    CAccountManager::GetInstance()->SaveDefaultAccount(accountId);
}

bool CAdvancedCallFeatureController::GetValidAccountList(AccountItemListData* list) const
{
    // The manager fills this list with its valid accounts; the loop below narrows it to the usable
    // ones.
    std::list<CAccount> accounts;
    if (!list || !CAccountManager::GetInstance()->GetValidAccountList(accounts))
        return false;
    // User 101 on server pbx is listed as "101@pbx", together with the id that SetDefaultAccount
    // takes.
    for (const CAccount& account : accounts)
        if (account.IsAccountUsable())
            list->push_back({account.GetUserName() + "@" + account.GetServerName(), account.GetAccountId()});
    // Entries are appended and the list is not cleared first, so pass an empty one: the result is
    // true if it holds anything at the end.
    return !list->empty();
}

}
