#include "WebPage.h"
#include "configParser.h"

class FeaturesActionurlServlet final : public WebPage {
public:
    FeaturesActionurlServlet()
        : WebPage({"features-actionurl", "features-actionurl",
                   {
                       {"AUSetupCompleted", "FeaturesSetupComplete"},
                       {"AULogOn", "FeaturesLogOn"},
                       {"AULogOff", "FeaturesLogOff"},
                       {"AURegisterFailed", "FeaturesRegisterFail"},
                       {"AUOffHook", "FeaturesOffHook"},
                       {"AUOnHook", "FeaturesOnHook"},
                       {"AUIncomingCall", "FeaturesIncomingCall"},
                       {"AUCallOut", "FeaturesOutgoingCall"},
                       {"AUEstablished", "FeaturesCallEstablish"},
                       {"AUTerminated", "FeaturesCallTerminated"},
                       {"AUOpenDnd", "FeaturesDNDOn"},
                       {"AUCloseDnd", "FeaturesDNDOff"},
                       {"AUOpenAlwaysForward", "FeaturesForwardOnCode"},
                       {"AUCloseAlwaysForward", "FeaturesForwardOffCode"},
                       {"AUOpenBusyForward", "FeaturesBusyForwardOn"},
                       {"AUCloseBusyForward", "FeaturesBusyForwardOff"},
                       {"AUOpenNoAnswerForward", "FeaturesNoAnswerForwardOn"},
                       {"AUTransferCall", "FeaturesTransferCall"},
                       {"AUBlindTransfer", "FeaturesBlindTransferCall"},
                       {"AUAttendedTransfer", "FeaturesAttendedTransferCall"},
                       {"AUHold", "FeaturesHold"},
                       {"AUUnHold", "FeaturesUnhold"},
                       {"AUMute", "FeaturesMute"},
                       {"AUUnMute", "FeaturesUnmute"},
                       {"AUMissedCall", "FeaturesMissedCall"},
                       {"AUIpChanged", "FeaturesIPChange"},
                       {"AUIdleToBusy", "FeaturesIdletoBusy"},
                       {"AUBusyToIdle", "FeaturesBusytoIdle"},
                       {"AUCloseNoAnswerForward", "FeaturesNoAnswerForwardOff"},
                       {"AUAnswerNewInCall", "FeaturesAnswerNewInCall"},
                       {"AURejectIncomingCall", "FeaturesRejectIncomingCall"},
                       {"AUTransferFinished", "FeaturesTransferFinished"},
                       {"AUTransferFailed", "FeaturesTransferFailed"},
                       {"AUForwardIncomingCall", "FeaturesForwardIncomingCall"},
                       {"AUUCServer"},
                       {"AURemoteIP"},
                   },
                   ToAll(ST_ACTION_URL)})
    {
    }

private:
    static bool HasUmeSettings() { return configParser_GetConfigString("ISUME") == "1"; }

    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        return SetVariables(list, {{"umeactive", HasUmeSettings() ? "1" : ""}});
    }
    std::string StoredName(const PageSetting& setting, HttpRequest*) override
    {
        const bool isMore = setting.key == "AUUCServer" || setting.key == "AURemoteIP";
        return isMore && !HasUmeSettings() ? "" : setting.key;
    }
    bool Restart() override
    {
        writeConfigOperate(FILE_GLOBAL, "UpdateStatus", "reboot", -1);
        sysReboot(2);
        return true;
    }
};

extern "C" HttpServlet* createFeaturesActionurlServlet() { return new FeaturesActionurlServlet; }
