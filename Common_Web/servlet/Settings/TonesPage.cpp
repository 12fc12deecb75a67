/*
 * Serves the page for the tones of the phone, such as those for dialling or a busy line. The base
 * class stores the settings, and one notice for the whole page goes out after a change; FillPage
 * adds the list of countries, which it reads from a configuration file for each request.
 */
#include "PageDevice.h"
#include "WebPage.h"
#include "configParser.h"
#include "etlIni.h"

class SettingsTonesServlet final : public WebPage {
public:
    SettingsTonesServlet()
        : WebPage({"settings-tones", "settings-tones",
                   {
                       {"ToneDial", "PhoneToneItems"},
                       {"ToneRing", "PhoneToneItems"},
                       {"ToneBusy", "PhoneToneItems"},
                       {"ToneCongestion", "PhoneToneItems"},
                       {"ToneCallwaiting", "PhoneToneItems"},
                       {"ToneDialrecall", "PhoneToneItems"},
                       {"ToneRecord", "PhoneToneItems"},
                       {"ToneInfo", "PhoneToneItems"},
                       {"ToneStutter", "PhoneToneItems"},
                       {"ToneMessage", "PhoneToneItems"},
                       {"ToneAutoanswer", "PhoneToneItems"},
                       {"ToneCountry", "PhoneToneItems"},
                   },
                   ToAll(ST_TONES)})
    {
    }

private:
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        const std::string chosen = configParser_GetConfigString("ToneCountry");
        // "Custom" is no section of the file, so it is put in front by hand.
        std::vector<std::string> countries = {"Custom"};
        ETL_FileHelper::iniFile file("/config/tone/CptToneCountry.cfg");
        file.LoadFromFile();
        // A section "[Finland]" adds Finland; entries of other types are passed over. Without any
        // section "Custom" remains the one choice.
        for (const ETL_FileHelper::iniObject& object : file)
            if (object.type() == ETL_FileHelper::INI_SECTION)
                countries.push_back(object.key());
        TMPL_loop* loop = nullptr;
        // A stored country that is not in the list leaves every row at "false".
        for (const std::string& country : countries)
            loop = AddRow(loop, {{"selValue", country}, {"selName", country},
                                 {"selected", country == chosen ? "true" : "false"}});
        TMPL_add_loop(list, "countryLoop", loop);
        GetTR069Supported(list);
        return true;
    }
};

extern "C" HttpServlet* createSettingsTonesServlet() { return new SettingsTonesServlet; }
