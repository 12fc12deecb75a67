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
                   },
                   ToAll(ST_ACTION_URL)})
    {
    }

private:
    static bool HasMore() { return configParser_GetConfigString("ISUME") == "1"; }

    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        if (!HasMore())
            return true;
        SetVariables(list, {{"umeactive", "1"}});
        return readConfigOperate(FILE_GLOBAL, kMore, 2, list, -1) != nullptr;
    }
    void StoreMore(HttpRequest* request) override
    {
        if (HasMore() && writeConfigOperate(FILE_GLOBAL, kMore, 2, request, -1) == 1)
            ToAll(ST_ACTION_URL).Send();
    }
    bool Restart() override
    {
        writeConfigOperate(FILE_GLOBAL, "UpdateStatus", "reboot", -1);
        sysReboot(2);
        return true;
    }

    static constexpr const char* kMore[] = {"AUUCServer", "AURemoteIP"};
};

extern "C" HttpServlet* createFeaturesActionurlServlet() { return new FeaturesActionurlServlet; }
