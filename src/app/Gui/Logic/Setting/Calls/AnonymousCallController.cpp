/*
 * Keeps the settings for anonymous calls and for rejecting them per line, and tells the server
 * about them with feature codes. Saving stores both groups, sends a code for each, records whether
 * the server has been told and then broadcasts the change. MyHandleAccountStatusMessage sends the
 * codes again later, when CFeatureCode says that the server needs them.
 */
#include "AnonymousCallController.h"
#include "AccountManager.h"
#include "CommonAPI.h"
#include "FeatureCode.h"
#include "etlMessage.h"
#include "trace.h"

namespace NS_SETTING {

bool CAnonymousCallController::GetAnonymousCallDataByLineId(AnonymousCallData* data, int id) const
{
    // The inner braces are the code pairs, each with the on code first. SendCode picks by these
    // names, so a swapped pair would send the opposite of what is meant.
    return Fill(data, {m_model.IsAnonymousOn(id), m_model.GetAnonymousSendCode(id), m_model.IsRejectionOn(id),
                       m_model.GetRejectSendCode(id), {m_model.GetAnonymousOnCode(id), m_model.GetAnonymousOffCode(id)},
                       {m_model.GetRejectionOnCode(id), m_model.GetRejectionOffCode(id)}});
}

static bool SendCode(int id, bool on, const CodeInfo& codes)
{
    return CFeatureCode::GetInstance()->SendCodeToServer(id, on ? codes.onCode : codes.offCode);
}

void CAnonymousCallController::SetAnonymousCallDataByLineId(int id, const AnonymousCallData& data)
{
    m_model.SetAnonymousStatus(id, data.anonymousOn);
    m_model.SetAnonymousSendCode(id, data.sendAnonymousOnCode);
    m_model.SetAnonymousOnCode(id, data.anonymousCodes.onCode);
    m_model.SetAnonymousOffCode(id, data.anonymousCodes.offCode);
    const bool isSent = SendCode(id, data.sendAnonymousOnCode, data.anonymousCodes);

    m_model.SetRejectionStatus(id, data.rejectionOn);
    m_model.SetRejectSendCode(id, data.sendRejectionOnCode);
    m_model.SetRejectionOnCode(id, data.rejectionCodes.onCode);
    m_model.SetRejectionOffCode(id, data.rejectionCodes.offCode);
    // SendCode stands before the || so that the second code goes out even if the first was sent.
    // One success is enough: if the first is sent and the second fails, isTold is still true.
    const bool isTold = SendCode(id, data.sendRejectionOnCode, data.rejectionCodes) || isSent;

    // The broadcast makes the line register again, which would send the codes a second time.
    CFeatureCode::GetInstance()->SetServerNotified(CODE_SEND_ANONYMOUS, id, isTold);
    // Must follow SetServerNotified, as its listeners may cause the status change that asks for
    // that mark.
    msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_ACCOUNT, id);
}

bool CAnonymousCallController::GetAnonymousCallDataByClickAction(AnonymousCallData* data,
                                                                 const std::string& clickAction) const
{
    const int id = CommonAPI_ParseIdByClickAction(clickAction, "line_x");
    // An action without a line gives -1, and the record stays as it was.
    return id != -1 && GetAnonymousCallDataByLineId(data, id);
}

void CAnonymousCallController::SetAnonymousCallDataByClickAction(const std::string& clickAction,
                                                                 const AnonymousCallData& data)
{
    const int id = CommonAPI_ParseIdByClickAction(clickAction, "line_x");
    if (id != -1)
        SetAnonymousCallDataByLineId(id, data);
}

// Sends the current state to the server when a line becomes usable again, except for the first time after the start.
int CAnonymousCallController::MyHandleAccountStatusMessage(msgObject& msg)
{
    const int id = static_cast<int>(msg.wParam);
    const CAccount* account = CAccountManager::GetInstance()->GetAccountByAccountId(id);
    // The id comes from the message and may have no account; special accounts are not synchronized
    // either.
    if (!account || account->IsSpecialAccount()) {
        app_log(MODULE_SETTINGS, 6, "anoymous config sync, but account(%d) is error!\n", id);
        return 0;
    }
    app_log(MODULE_SETTINGS, 6, "Handle Account(%d) Status(%d-->%d) Change anoymous sync\n", id,
            static_cast<int>(msg.lParam), account->GetAccountState());
    if (!CFeatureCode::GetInstance()->ShouldNotifyServer(CODE_SEND_ANONYMOUS, id))
        return 0;
    // The account id serves as line id here, and the state comes from the stored settings, not
    // from the message.
    AnonymousCallData data;
    GetAnonymousCallDataByLineId(&data, id);
    // A feature that is off is sent too, with its off code, so the server learns of both states.
    SendCode(id, data.anonymousOn, data.anonymousCodes);
    SendCode(id, data.rejectionOn, data.rejectionCodes);
    return 0;
}

}
