/*
 * Serves the page for remote management by TR-069: the address of the server, the logins for both
 * directions and the periodic report. The user name needs care because its stored form can differ
 * from the one shown, so FillPage and ComputeValues both go through UserName.
 */
#include "DeviceLib.h"
#include "PageDevice.h"
#include "WebPage.h"
#include "configParser.h"

class SettingsTr069Servlet final : public WebPage {
public:
    SettingsTr069Servlet()
        : WebPage({"settings-tr069", "settings-tr069",
                   {
                       {"TR069ServerTR069Switch", "PhoneEnableTR069"},
                       {"TR069ServerURL", "PhoneACSURL"},
                       {"TR069ServerUsername", "PhoneACSUsername", PageSetting::SHOWN},
                       {"TR069PeriodicInformSwitch", "PhoneEnablePeriodicInform"},
                       {"TR069PeriodicInformInterval", "PhonePeriodicInformInterval"},
                       {"TR069ConnectionRequestUsername", "PhoneRequestUsername"},
                       {"TR069ServerPassword", "PhoneACSPassword", PageSetting::SECRET},
                       {"TR069ConnectionRequestPassword", "PhoneRequestPassword", PageSetting::SECRET},
                   },
                   ToAll(ST_TR069),
                   {"PhoneTR069Header"}})
    {
    }

private:
    // The factory's user name is a pattern, which the page shows with its parts filled in.
    static std::string UserName()
    {
        const std::string name = configParser_GetConfigString("TR069ServerUsername");
        // The comparison covers the whole text: a name that contains just some of these parts is
        // returned as it stands.
        if (name != "$ManufactureOUI-$ProductClass-$MAC")
            return name;
        return configParser_GetConfigString("TR069DeviceManufacturerOUI") + "-" +
               configParser_GetConfigString("TR069DeviceProductClass") + "-" + std::string(netGetMACText(0));
    }
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override
    {
        // This value is set here and not through the table, so the user's right to see it has to
        // be checked here as well.
        if (PageUser(request).MaySee("PhoneACSUsername"))
            SetVariables(list, {{"TR069ServerUsername", UserName()}});
        GetTR069Supported(list);
        return true;
    }
    NewValues ComputeValues(HttpRequest* request) override
    {
        const auto name = ChangedText(request, "TR069ServerUsername", "PhoneACSUsername");
        // The form sends back the filled-in name even if nobody touched it. Storing that would
        // replace the pattern with fixed text, so a name equal to the one shown counts as
        // unchanged.
        return {{"TR069ServerUsername", name == UserName() ? std::nullopt : name}};
    }
};

extern "C" HttpServlet* createSettingTr069Servlet() { return new SettingsTr069Servlet; }
