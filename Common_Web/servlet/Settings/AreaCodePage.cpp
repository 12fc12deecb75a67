/*
 * Offers four area code settings by giving WebPage a table that pairs each with the name of its
 * control, together with the phone notice ST_AREACODE; FillPage adds only what GetTR069Supported
 * puts in the list.
 */
#include "PageDevice.h"
#include "WebPage.h"

class SettingsAreacodeServlet final : public WebPage {
public:
    SettingsAreacodeServlet()
        : WebPage({"settings-areacode", "area-code",
                   {
                       {"AreaCode", "PhoneAreacodeControl"},
                       {"AreaCodeMinLen", "PhoneAreacodeControl"},
                       {"AreaCodeMaxLen", "PhoneAreacodeControl"},
                       {"AreaCodeAccount", "PhoneAreacodeControl"},
                   },
                   ToPhone(ST_AREACODE)})
    {
    }

private:
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        GetTR069Supported(list);
        return true;
    }
};

extern "C" HttpServlet* createSettingsAreacodeServlet() { return new SettingsAreacodeServlet; }
