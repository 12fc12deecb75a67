// Keys that call a number of their own.
#include "AccountManager.h"
#include "DssKeyBindSession.h"
#include "DssKeyKinds.h"
#include "FeatureUI.h"
#include "callcore.h"
#include "configParser.h"
#include "lines.h"

class CDssKeyCall : public CDssKeyBindSession {             // speed dial, and base class of the keys below
public:
    bool OnKeyPress() override { return !GetCallOutNumber().empty() && CallOutByDsskey(); }
    std::string GetCallOutNumber() const override { return GetValue(); }
};

using CDssKeySpeedDial = CDssKeyCall;

class CDssKeyPickUp : public CDssKeyCall {                  // picks up a call that rings at another phone
public:
    CDssKeyPickUp() { m_tCallOutParam.m_eCallOutType = CALLOUT_PICKUP; }
    bool OnKeyPress() override                              // without a number it opens the dial screen
    {
        if (!GetValue().empty() || talkLogic_SessionExist(false))
            return CallOutByDsskey();
        talkLogic_EnterDialUI(this);
        talkLogic_ShowCalls();
        return true;
    }
    std::string GetCallOutNumber() const override
    {
        if (GetValue().empty())
            return "";
        return acc_PutCode(acc_GetPickupCodeByType(GetRealAccount(), DIRECTED_PICKUP), GetValue());
    }
};

class CDssKeyGroupPickUp : public CDssKeyCall {
public:
    CDssKeyGroupPickUp() { m_tCallOutParam.m_eCallOutType = CALLOUT_PICKUP; }
    std::string GetCallOutNumber() const override           // the line's own code when the key has none
    {
        return GetValue().empty() ? acc_GetPickupCodeByType(GetRealAccount(), GROUP_PICKUP) : GetValue();
    }
};

class CDssKeyPaging : public CDssKeyCall {                  // its number is a multicast address
public:
    bool OnKeyPress() override
    {
        return talkLogic_SessionExist(false) ? talkLogic_OfferKey(this)
                                             : talkLogic_CallPagingOut(GetLabel(), GetValue(), this);
    }
};

class CDssKeyVoiceMail : public CDssKeyCall {
public:
    bool OnKeyPress() override
    {
        const CAccount* account = GetAccount();
        if (!account || talkLogic_SessionExist(false) || !GetCallOutNumber().empty())
            return CDssKeyCall::OnKeyPress();
        SettingUI_VoiceMailCallOut(account->GetAccountId());    // asks for the number
        return true;
    }
    std::string GetCallOutNumber() const override           // the line's own voice mail when the key names none
    {
        const CAccount* account = GetAccount();
        return !GetValue().empty() ? GetValue() : account ? account->GetVoiceMailNumber() : "";
    }

private:
    const CAccount* GetAccount() const
    {
        CAccountManager& accounts = *CAccountManager::GetInstance();
        const int id = GetRealAccount();
        return id == -1 ? accounts.GetUsableAccount(false) : accounts.GetAccountByAccountId(id);
    }
};

class CDssKeyMeetMeConference : public CDssKeyCall {
public:
    bool OnKeyPress() override { return configParser_GetConfigInt("BSFTActive") && CDssKeyCall::OnKeyPress(); }
    CallOut_Param GetCallOutParam() const override
    {
        CallOut_Param param = m_tCallOutParam;
        param.m_strExtra = GetAutoDTMF();
        return param;
    }
    const std::string& GetAutoDTMF() const { return m_tRecord.strExtension; }       // sent once the call is answered
};

DssKeyKinds callKeyKinds()
{
    return {
        {DSSKEY_SPEEDDIAL,   "",              newDssKey<CDssKeySpeedDial>},
        {DSSKEY_PICKUP,      "Pick Up",       newDssKey<CDssKeyPickUp>},
        {DSSKEY_GROUPPICKUP, "Group Pick Up", newDssKey<CDssKeyGroupPickUp>},
        {DSSKEY_PAGING,      "",              newDssKey<CDssKeyPaging>},
        {DSSKEY_VOICEMAIL,   "Voice Mail",    newDssKey<CDssKeyVoiceMail>},
        {DSSKEY_MEETME,      "Meet-me",       newDssKey<CDssKeyMeetMeConference>},
    };
}
