#include "WebPage.h"

class FeaturesAudioServlet final : public WebPage {
public:
    FeaturesAudioServlet()
        : WebPage({"features-audio", "features-audio",
                   {
                       {"CallWaitingToneSwitch", "FeaturesCallWaitingTone"},
                       {"VolumeButtonSoundOn", "FeaturesButtonSound"},
                       {"VolumeSendKeySoundOn", "FeaturesSendSound"},
                       {"ReDialtoneNumber", "FeaturesRedialTone"},
                       {"RingerDevice", "FeaturesRingerDev"},
                   },
                   ToAll(ST_CALLWAITING),
                   {"FeaturesHeadsetSendVolume", "FeaturesHandsetSendVolume", "FeaturesHandfreeSendVolume"}})
    {
    }

private:
    bool Restart() override
    {
        sysReboot(2);
        return true;
    }
};

extern "C" HttpServlet* createFeaturesAudioServlet() { return new FeaturesAudioServlet; }
