#include "Account/AccountPage.h"
#include "WebPage.h"

class AccountAdvServlet final : public AccountPage {
public:
    AccountAdvServlet()
        : AccountPage({"account-adv", "account-adv",
                   {
                       {"AccountExpire"},
                       {"AccountPrecondition", "AdvEnablePrecondition"},
                       {"AccountSubsribeRegister", "AdvSubscribeRegister"},
                       {"AccountSubsribeMWI", "AdvMWIItems"},
                       {"AccountSubscribeMWIExpire", "AdvMWIItems"},
                       {"AccountCIDSource", "AdvCallerIDHeader"},
                       {"AccountEnableSessionTimer", "AdvUseSessionTimer"},
                       {"AccountSessionExpires", "AdvSessionTimer"},
                       {"AccountSessionRefresher", "AdvSessionRefresher"},
                       {"AccountEnableUserEqualPhone", "AdvUserEqualPhone"},
                       {"AccountSrtpEncryption", "AdvVoiceEncryption"},
                       {"AccountPtime", "AdvPtimeItem"},
                       {"AccountBLFListBargeInCode", "AdvBLFListBargeInCode"},
                       {"AccountBLAType", "AdvShareLine"},
                       {"AccountDialogPickup", "AdvDialogInfoCallPickup"},
                       {"AccountBLANumber", "AdvBLANumber"},
                       {"AccountBLASubscribePeriod", "AdvBLASubscriptionPeriod"},
                       {"AccountRegisterMAC", "AdvSIPSendMAC"},
                       {"AccountRegisterLine", "AdvSIPSendLine"},
                       {"AccountRegFailRetryInterval", "AdvSIPRegRetryTimer"},
                       {"AccountSignalEncode", "AdvEnableSignalEncode"},
                       {"AccountConfType", "AdvConferenceType"},
                       {"AccountConfURI", "AdvConferenceUri"},
                       {"AccountSubscribeACDExpire", "AdvACDSubscripPeriod"},
                       {"Accountearlymedia", "AdvEarlymedia"},
                       {"AccountSIPServerType", "AdvSIPServerType"},
                       {"AccountMusicServerUri", "AdvMusicServerURI"},
                       {"AccountDefaultT1", "AdvSipSessionTimer"},
                       {"AccountDefaultT2", "AdvSipSessionTimer"},
                       {"AccountDefaultT4", "AdvSipSessionTimer"},
                       {"AccountSubscribePeriod", "AdvSubscribePeriod"},
                       {"AccountDTMFType", "AdvDTMFItems"},
                       {"AccountDTMFInfoType", "AdvDTMFItems"},
                       {"AccountDTMFPayload", "AdvDTMFItems"},
                       {"AccountNATEnableUDPUpdate", "AdvUDPKeepAlive"},
                       {"AccountNATUDPUpdateTime", "AdvUDPKeepAlive"},
                       {"AccountMinRTPPort"},
                       {"AccountMaxRTPPort"},
                       {"AccountNATRport", "AdvRport"},
                       {"AccountBLFListURL", "AdvBLFListURI"},
                       {"AccountSIPListenPort", "AdvLocalSIPPort"},
                       {"AccountEnable100Rel", "AdvReliableRetransmission"},
                       {"AccountSubscribeMWIToVM", "AdvMWIItems"},
                       {"AccountBLFListCode", "AdvBlfListCode"},
                       {"AccountDPickupCode", "AdvDirectCallPickupCode"},
                       {"AccountGPickupCode", "AdvGroupCallPickupCode"},
                       {"AccountDisableAlertInfoURL", "AdvDistinctiveRingTones"},
                       {"AccountUnRegisterOnReboot", "AdvUnregisterOnReboot"},
                       {"AccountEnableOutDialogBLF", "AdvOutDialogBLF"},
                       {"AccountVoiceMailNumber", "AdvVoiceMail", PageSetting::COMPUTED},
                   },
                   {},
                   {"SwitchAccount"}},
                  {{"load", &AccountAdvServlet::loadConfig}, {"write", &AccountAdvServlet::writeConfig, CHANGES}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override
    {
        std::string number;
        readConfigOperate(FILE_ACCOUNT, "AccountVoiceMailNumber", number, GetAccountId(request));
        SetVariables(list, {{"MessageVoiceNumber", number}});
        readConfigOperate(FILE_GLOBAL, "SipVoiceEncryptType", list, -1);
        return AccountPage::FillPage(request, list);
    }
    NewValues ComputeValues(HttpRequest* request) override
    {
        const std::string field = "MessageVoiceNumber" + std::to_string(GetAccountId(request));
        return {{"AccountVoiceMailNumber", ChangedText(request, field, "AdvVoiceMail")}};
    }
    void StoreMore(HttpRequest* request) override
    {
        ToAll(ST_DSSKEY).Send();
        AccountPage::StoreMore(request);
    }
};

extern "C" HttpServlet* createAccountAdvServlet() { return new AccountAdvServlet; }
