/*
 * Serves the page for echo cancellation, silence handling and the jitter buffer, leaving loading
 * and storing to the base class.
 */
#include "PageDevice.h"
#include "WebPage.h"

class SettingsVoiceServlet final : public WebPage {
public:
    // JitterAdaptive has a second name, "JitterType". The empty braces before it mean no notice of
    // its own, since ST_VOICE covers the whole page.
    SettingsVoiceServlet()
        : WebPage({"settings-voice", "settings-voice",
                   {
                       {"VPMECHO", "PhoneEchoCancellation"},
                       {"VPMVAD", "PhoneEchoCancellation"},
                       {"VPMCNG", "PhoneEchoCancellation"},
                       {"JitterAdaptive", "PhoneJitterBuffer", PageSetting::BOTH, {}, "JitterType"},
                       {"JitterMin", "PhoneJitterBuffer"},
                       {"JitterMax", "PhoneJitterBuffer"},
                       {"JitterNominal", "PhoneJitterBuffer"},
                   },
                   ToAll(ST_VOICE)})
    {
    }

private:
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        GetTR069Supported(list);
        return true;
    }
};

extern "C" HttpServlet* createSettingsVoiceServlet() { return new SettingsVoiceServlet; }
