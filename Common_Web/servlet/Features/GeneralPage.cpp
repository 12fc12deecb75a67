#include <filesystem>
#include "PageMedia.h"
#include "PageUploads.h"
#include "WebPage.h"
#include "configParser.h"

static constexpr char kLogos[] = "/config/Pics/", kLogo[] = "/config/Pics/logo.dob";
constexpr int kDirectCalls = 6;                 // the account for calls to IP addresses

class FeaturesGeneralServlet final : public WebPage {
public:
    FeaturesGeneralServlet()
        : WebPage({"features-general", "features-general",
                   {
                       {"CallWaitingSwitch", "FeaturesCallWaiting", PageSetting::BOTH, ToPhone(ST_CALLWAITING)},
                       {"HotlineNumber", "FeaturesHotlineNumber"},
                       {"HotlineDelay", "FeaturesHotlineDelay"},
                       {"BusytoneDelay", "FeaturesBusytoneDelay"},
                       {"NormalRefuseCode", "FeaturesReturnCodeRefuse"},
                       {"DNDRefuseCode", "FeaturesReturnCodeDND"},
                       {"CallCompletionSwitch", "FeaturesCallCompletion", PageSetting::BOTH,
                        ToPhone(ST_CALLCOMPLETION)},
                       {"BroadsoftFeatureKeySync", "FeatureKeySynchronisation", PageSetting::BOTH,
                        ToAll(ST_FEATURE_SYNC)},
                       {"SaveCallLogSwitch", "FeaturesSaveCallHistory", PageSetting::BOTH, ToPhone(ST_SAVE_CALLLOG)},
                       {"EnableHideDTMF", "FeaturesSuppressDTMFDisplay"},
                       {"EnableDTMFDelay", "FeaturesSuppressDTMFDisplayDelay"},
                       {"ClosePowerLight", "FeaturesClosePowerLight", PageSetting::BOTH, ToPhone(ST_POWER_LIGHT)},
                       {"LocalDtmfTone", "FeaturesPlayLocalDTMFTone"},
                       {"PlayHoldToneSwitch", "FeaturesPlayHoldTone"},
                       {"PlayHoldToneDelay", "FeaturesPlayHoldToneDelay"},
                       {"SpecialAutoAnswerTone", "FeaturesAutoAnswerDelay"},
                       {"AutoAnswerDelay", "FeaturesAutoAnswerDelay"},
                       {"HeadsetPriorSwitch", "FeaturesHeadsetPrior"},
                       {"EnableDTMFReplaceTran", "FeaturesDTMFReplaceTran"},
                       {"TransferDTMF", "FeaturesTranSendDTMF"},
                       {"ReLogOffTime", "FeaturesReLogOffTime"},
                       {"LCDLogo", "FeaturesUseLogo", PageSetting::BOTH, ToPhone(ST_LOGO)},
                       {"PSWDialPrefix", "FeaturesPswPrefix"},
                       {"PSWDialLength", "FeaturesPswLength"},
                       {"EnablePSWDial", "FeaturesPswDial"},
                       {"AutoRedialSwitch", "FeaturesAutoRedial", PageSetting::BOTH, ToPhone(ST_AUTO_REDIAL)},
                       {"AutoRedialInterval", "FeaturesAutoRedialInterval", PageSetting::BOTH, ToPhone(ST_AUTO_REDIAL)},
                       {"AutoRedialTimes", "FeaturesAutoRedialTimes", PageSetting::BOTH, ToPhone(ST_AUTO_REDIAL)},
                       {"PayloadType", "FeaturesMulticastCodec", PageSetting::BOTH, ToAll(ST_PAGING)},
                       {"EnableSendPoundKey", "FeaturesSendPoundKey"},
                       {"AllowMute", "FeaturesAllowMute"},
                       {"Deal180After183", "FeaturesIsDeal180", PageSetting::BOTH, ToAll(ST_ADVANCED)},
                       {"LogonWizard", "FeaturesLogonWizard", PageSetting::BOTH, ToAll(ST_ADVANCED)},
                       {"HeadsetTrainingSwitch", "FeaturesDualHeadset"},
                       {"KeyAsSendSwitch", "FeaturesKeyasSend"},
                       {"DialNowDelay", "FeaturesTimeOutforDialNow"},
                       {"SipReservePound", "FeaturesReservePound", PageSetting::BOTH, ToAll(ST_ADVANCED)},
                       {"SipRFC2543Hold", "FeaturesRFC2543Hold", PageSetting::BOTH, ToAll(ST_ADVANCED)},
                       {"SipUseOutBoundInDialog", "FeaturesUseOutboundinDialog", PageSetting::BOTH, ToAll(ST_ADVANCED)},
                       {"Dtmfrep", "FeaturesDTMFRepetition", PageSetting::BOTH, ToAll(ST_VOICE)},
                       {"ForwardInternationalEnable", "FeaturesFwdInternational", PageSetting::BOTH, ToAll(ST_FORWARD)},
                       {"CallWaitingOnCode", "FeaturesCallWaiting", PageSetting::BOTH, ToPhone(ST_CALLWAITING)},
                       {"CallWaitingOffCode", "FeaturesCallWaiting", PageSetting::BOTH, ToPhone(ST_CALLWAITING)},
                       {"DiversionEnable", "FeaturesDiversionHistoryInfo"},
                       {"AllowTransExistCall"},
                       {"BLFLedOffInIdle", "FeaturesBLFLedOffInIdle", PageSetting::BOTH,
                        {PHONE_MSG_WEB_BLFLISTCONFIG_CHANGE}},
                       {"EnableDirectIPCall", "FeaturesDirectIPCall"},
                       {"CallNumFilter", "FeaturesCallNumFilter"},
                       {"TextLogo", "FeaturesUseLogo", PageSetting::BOTH, ToPhone(ST_LOGO)},
                       {"EnableVoiceMailTone", "FeaturesVoiceMailTone"},
                       {"DhcpHostnameValue", "FeaturesDhcpHostname"},
                       {"AccountAutoAnswerSwitch", "FeaturesAutoAnswer"},      // of the account kDirectCalls
                       {"CalllogShowNumEnable", "FeaturesCalllogShowNum"},
                   }},
                  {{"load", &FeaturesGeneralServlet::loadConfig, BY_DEFAULT},
                   {"write", &FeaturesGeneralServlet::writeConfig, CHANGES | RESTARTS},
                   {"uploadLogo", &FeaturesGeneralServlet::UploadLogoFile, OWN_FORM, "FeaturesUseLogo"},
                   {"delete", &FeaturesGeneralServlet::DeleteLogoFile, CHANGES, "FeaturesUseLogo"}})
    {
    }

private:
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        SetVariables(list, {{"userLogoHide", "true"}, {"ColorfulScreen", "true"}, {"REBOOT_IN_TALKING", "false"},
                            {"hideLogoSwitch", "false"},
                            {"existLogo", std::filesystem::exists(kLogo) ? "true" : "false"}});
        return true;
    }
    std::string StoredName(const PageSetting& setting, HttpRequest*) override
    {
        const bool isOfAccount = setting.key == "AccountAutoAnswerSwitch";
        return isOfAccount ? configParser_GetAccountConfigName(setting.key, kDirectCalls) : setting.key;
    }
    void StoreMore(HttpRequest* request) override
    {
        if (HasStored("ReLogOffTime"))
            request->getSession(1)->setMaxInactiveInterval(configParser_GetConfigInt("ReLogOffTime") * 60);
    }

    int UploadLogoFile(HttpRequest* request, HttpResponse* response);
    int DeleteLogoFile(HttpRequest* request, HttpResponse* response);
};

int FeaturesGeneralServlet::UploadLogoFile(HttpRequest* request, HttpResponse* response)
{
    if (AskThread(kPhone, PHONE_MSG_GET_WORK_STATUS, 0, 1) != 1)
        return ShowUploadResult(response, "talking");
    const UploadedFile logo(request, "logoFile", "/tmp/logofile_XXXXXX");
    if (!logo.Exists())
        return ShowUploadResult(response, "");
    std::error_code error;
    std::filesystem::create_directories(kLogos, error);
    if (GetFileSize(logo.GetPath().c_str()) >= GetPartionFreeSize(kLogos))
        return ShowUploadResult(response, "big");
    constexpr int kWidth = 904, kHeight = 112;  // twice the logo's size on the idle screen, for high-DPI monitors
    const int answer = ProcessUserPhoto(logo.GetPath(), kLogo, kWidth, kHeight, 5242880, true);
    if (answer != 1)
        return ShowUploadResult(response, answer == 2 ? "big" : "fail");
    writeConfigOperate(FILE_GLOBAL, "LCDLogo", "2", -1);
    ToPhone(ST_LOGO).Send();
    return ShowUploadResult(response, "success");
}

int FeaturesGeneralServlet::DeleteLogoFile(HttpRequest*, HttpResponse* response)
{
    std::error_code error;
    for (const auto& file : std::filesystem::directory_iterator(kLogos, error))
        std::filesystem::remove(file, error);
    ToPhone(ST_LOGO).Send();
    return ShowAgain(response);
}

extern "C" HttpServlet* createFeaturesGeneralServlet() { return new FeaturesGeneralServlet; }
