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
                   },
                   {},
                   {"PhoneUnlockPIN"}})
    {
    }

private:
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        return SetVariables(list, {{"hasPin", configParser_GetConfigString("UnlockPIN").empty() ? "" : "1"}});
    }
    void StoreMore(HttpRequest* request) override { StoreUnlockPin(request, "PhoneUnlockPIN"); }
};

extern "C" HttpServlet* createFeaturesPhonelockServlet() { return new FeaturesPhonelockServlet; }
