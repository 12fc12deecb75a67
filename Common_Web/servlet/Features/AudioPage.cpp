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
                   {"FeaturesHeadsetSendVolume", "FeaturesHandsetSendVolume", "FeaturesHandfreeSendVolume"}},
                  {{"load", &FeaturesAudioServlet::loadConfig, BY_DEFAULT},
                   {"write", &FeaturesAudioServlet::writeConfig, CHANGES | RESTARTS}})
    {
    }
};

extern "C" HttpServlet* createFeaturesAudioServlet() { return new FeaturesAudioServlet; }
