/*
 * Passes the auto-provisioning settings and the AES keys between the setting pages and their
 * models. Storing the settings does not start provisioning; that takes a call of
 * BeginAutoProvision.
 */
#include "AutoProvisionController.h"
#include "etlMessage.h"
#include "messages.h"

namespace NS_SETTING {

bool CAutoProvisionController::GetAutoProvisionData(AutoProvisionData* data) const
{
    // The values go in by position and must keep the order of the record's fields.
    return Fill(data, {m_model.GetUrl(), m_model.GetPUserName(), m_model.GetPassword()});
}

void CAutoProvisionController::SetAutoProvisionData(const AutoProvisionData& data)
{
    m_model.SetUrl(data.serverUrl);
    m_model.SetUserName(data.userName);
    m_model.SetPassword(data.password);
}

bool CAutoProvisionController::BeginAutoProvision()
{
    // The result tells only whether the message was posted, not how provisioning went.
    return msgPostMsgToThread(msgGetThreadByName("autoServer"), AUTOP_MSG_START, 0, 0);
}

bool CSetAesKeyController::GetAesKeyData(AesKeyData* data) const
{
    return Fill(data, {m_model.GetAesKey(), m_model.GetAesMacKey()});
}

void CSetAesKeyController::SetAesKeyData(const AesKeyData& data)
{
    m_model.SetAesKey(data.aesKey);
    m_model.SetAesMacKey(data.macAesKey);
}

}
