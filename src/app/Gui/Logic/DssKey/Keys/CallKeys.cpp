#include "CallKeys.h"
#include "AccountManager.h"
#include "DssKeyKinds.h"
#include "FeatureUI.h"
#include "callcore.h"
#include "configParser.h"
#include "lines.h"

const DssKeyKinds& callKeyKinds()
{
    static const DssKeyKinds kinds = {
        {DSSKEY_SPEEDDIAL,   "",              newDssKey<CDssKeySpeedDial>},
        {DSSKEY_PICKUP,      "Pick Up",       newDssKey<CDssKeyPickUp>},
        {DSSKEY_GROUPPICKUP, "Group Pick Up", newDssKey<CDssKeyGroupPickUp>},
        {DSSKEY_PAGING,      "",              newDssKey<CDssKeyPaging>},
        {DSSKEY_VOICEMAIL,   "Voice Mail",    newDssKey<CDssKeyVoiceMail>},
        {DSSKEY_MEETME,      "Meet-me",       newDssKey<CDssKeyMeetMeConference>},
    };
    return kinds;
}

bool CDssKeyPickUp::OnKeyPress()
{
    if (!GetValue().empty() || talkLogic_SessionExist(false))
        return CallOutByDsskey();
    talkLogic_EnterDialUI(this);
    talkLogic_ShowCalls();
    return true;
}

std::string CDssKeyPickUp::GetCallOutNumber() const
{
    return GetValue().empty() ? ""
                              : acc_PutCode(acc_GetPickupCodeByType(GetRealAccount(), DIRECTED_PICKUP), GetValue());
}

std::string CDssKeyGroupPickUp::GetCallOutNumber() const
{
    return GetValue().empty() ? acc_GetPickupCodeByType(GetRealAccount(), GROUP_PICKUP) : GetValue();
}

bool CDssKeyPaging::OnKeyPress()
{
    return talkLogic_SessionExist(false) ? talkLogic_OfferKey(this)
                                         : talkLogic_CallPagingOut(GetLabel(), GetValue(), this);
}

const CAccount* CDssKeyVoiceMail::GetAccount() const
{
    CAccountManager& accounts = *CAccountManager::GetInstance();
    return GetRealAccount() == -1 ? accounts.GetUsableAccount(false) : accounts.GetAccountByAccountId(GetRealAccount());
}

std::string CDssKeyVoiceMail::GetCallOutNumber() const
{
    const CAccount* account = GetAccount();
    return !GetValue().empty() ? GetValue() : account ? account->GetVoiceMailNumber() : "";
}

bool CDssKeyVoiceMail::OnKeyPress()
{
    const CAccount* account = GetAccount();
    if (!account || talkLogic_SessionExist(false) || !GetCallOutNumber().empty())
        return CDssKeyCall::OnKeyPress();
    SettingUI_VoiceMailCallOut(account->GetAccountId());        // where the user enters it
    return true;
}

bool CDssKeyMeetMeConference::OnKeyPress()
{
    return configParser_GetConfigInt("BSFTActive") && CDssKeyCall::OnKeyPress();
}

CallOut_Param CDssKeyMeetMeConference::GetCallOutParam() const
{
    CallOut_Param param = m_tCallOutParam;
    param.m_strExtra = GetAutoDTMF();
    return param;
}
