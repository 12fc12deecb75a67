/*
 * Stores auto answer for each account and shows a status icon for it. The icon stands for the
 * default account alone, so it is updated when that account is switched and recomputed by
 * OnMyMessage. The controller turns the page's click action into an account id and leaves the
 * storing to the model.
 */
#include "AutoAnswerController.h"
#include "AccountManager.h"
#include "CommonAPI.h"
#include "SettingAccess.h"
#include "phonekit.h"

namespace NS_SETTING {

static void ShowStatus(bool on)
{
    if (on)
        CommonUnits_AddStatus(STATUS_AUTO_ANSWER, "");
    else
        CommonUnits_RemoveStatus(STATUS_AUTO_ANSWER);
}

bool CAutoAnswerModel::GetStatusByLineId(int accountId) const
{
    return ReadSwitch(KeyOf("AccountAutoAnswerSwitch", accountId));
}

void CAutoAnswerModel::SetStatusByLineId(int accountId, bool on)
{
    const CAccount* account = CAccountManager::GetInstance()->GetDefaultAccount();
    // Switching another account must not touch the icon.
    if (account && account->GetAccountId() == accountId)
        ShowStatus(on);
    Write(KeyOf("AccountAutoAnswerSwitch", accountId), on);
}

void CAutoAnswerModel::RefreshStatusIcon() const
{
    const CAccount* account = CAccountManager::GetInstance()->GetDefaultAccount();
    // Without a default account the icon is removed; the && also keeps the null pointer from being
    // used.
    ShowStatus(account && GetStatusByLineId(account->GetAccountId()));
}

bool CAutoAnswerController::GetAutoAnswerDataByClickAction(AutoAnswerData* data, const std::string& clickAction) const
{
    const int id = CommonAPI_ParseIdByClickAction(clickAction, "line_x");
    if (!data || id == -1)
        return false;
    data->line = id;
    // The place in the array is the account id. The page gets the state of all of them, with line
    // marking the one that was clicked.
    for (size_t account = 0; account < data->on.size(); ++account)
        data->on[account] = m_model.GetStatusByLineId(static_cast<int>(account));
    return true;
}

void CAutoAnswerController::SetAutoAnswerDataByClickAction(const std::string& clickAction, const AutoAnswerData& data)
{
    const int id = CommonAPI_ParseIdByClickAction(clickAction, "line_x");
    // The action names the account to change, and line picks the value: with both at 2, on[2] is
    // stored for account 2. The range check guards the array access.
    if (id != -1 && data.line >= 0 && data.line < static_cast<int>(data.on.size()))
        m_model.SetStatusByLineId(id, data.on[data.line]);
}

bool CAutoAnswerController::OnMyMessage(msgObject& msg)
{
    // Only a configuration change is filtered by its area; any other message that arrives here
    // refreshes the icon.
    if (msg.id == BROAD_MSG_CONFIG_CHANGE && msg.wParam != ST_AUTO_ANSWER)
        return false;
    m_model.RefreshStatusIcon();
    return true;
}

}
