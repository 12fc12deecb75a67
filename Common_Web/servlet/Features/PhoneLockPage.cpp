#include "Features/UnlockPin.h"
#include "WebPage.h"
#include "configParser.h"

class FeaturesPhonelockServlet final : public WebPage {
public:
    FeaturesPhonelockServlet()
        : WebPage({"features-phonelock", "features-phonelock",
                   {
                       {"LockEnable", "PhoneLockEnable", PageSetting::BOTH, ToPhone(ST_PHONELOCK)},
                       {"PhoneLock", "PhoneKeyboardLock", PageSetting::BOTH, ToPhone(ST_PHONELOCK)},
                       {"LockTimeout", "PhoneLockTimeout", PageSetting::BOTH, ToPhone(ST_PHONELOCK)},
                       {"EmergencyNumberList", "PhoneEmergencySetting"},
                       {"UnlockPIN", "PhoneUnlockPIN", PageSetting::COMPUTED, ToPhone(ST_PHONELOCK)},
                   }})
    {
    }

private:
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        return SetVariables(list, {{"hasPin", configParser_GetConfigString("UnlockPIN").empty() ? "" : "1"}});
    }
    NewValues ComputeValues(HttpRequest* request) override
    {
        return {{"UnlockPIN", StoredPin(ChangedText(request, "UnlockPIN", "PhoneUnlockPIN"))}};
    }
    std::string WhyFormRefused(HttpRequest* request) override
    {
        return WhyPinRefused(ChangedText(request, "UnlockPIN", "PhoneUnlockPIN"));
    }
};

extern "C" HttpServlet* createFeaturesPhonelockServlet() { return new FeaturesPhonelockServlet; }
