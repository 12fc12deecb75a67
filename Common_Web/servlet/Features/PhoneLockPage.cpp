#include "Features/UnlockPin.h"
#include "WebPage.h"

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
    void StoreMore(HttpRequest* request) override { StoreUnlockPin(request, "PhoneUnlockPIN"); }
};

extern "C" HttpServlet* createFeaturesPhonelockServlet() { return new FeaturesPhonelockServlet; }
