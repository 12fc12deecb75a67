#include "WebPage.h"

class FeaturesTransferServlet final : public WebPage {
public:
    FeaturesTransferServlet()
        : WebPage({"features-transfer", "features-transfer",
                   {
                       {"SemiAttendedTranSwitch", "FeaturesSemiAttendTransfer", PageSetting::BOTH,
                        ToAll(ST_ADVANCED)},
                       {"OnhookBlindTranSwitch", "FeaturesBlindTranOnhook", PageSetting::BOTH,
                        ToAll(ST_ADVANCED)},
                       {"OnhookAttendTranSwitch", "FeaturesSemiAttendTransOnHook"},
                       {"TranAfterConfExitSwitch", "FeaturesTransferonConferenceHangup", PageSetting::BOTH,
                        ToAll(ST_ADVANCED)},
                       {"TransferModeViaDsskey", "FeaturesTransferModeViaDsskey"},
                   },
                   {},
                   {"FeaturesDsskeyBlindTran"}})
    {
    }
};

extern "C" HttpServlet* createFeaturesTransferServlet() { return new FeaturesTransferServlet; }
