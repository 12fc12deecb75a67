/*
 * Serves the page for automatic provisioning: it stores where and when the phone fetches its
 * settings and can start a fetch at once. A write passes the check in writeConfig, is stored by
 * the base class and ends in ShowStored, which either wakes the thread "autoServer" or shows the
 * page again. PrintState asks the same thread whether it is at work.
 */
#include "PageDevice.h"
#include "PageTools.h"
#include "WebPage.h"
#include "etlMessage.h"
#include "trace.h"

class SettingsAutoProvisionServlet final : public WebPage {
public:
    // The names that begin with "Phone" are the items for which PageUser checks a user's rights.
    // The begin and the end of the weekly time share one item, so they can be changed together or
    // not at all.
    SettingsAutoProvisionServlet()
        : WebPage({"settings-autop", "settings-autop",
                   {
                       {"AutoProvisionEnablePNP", "PhonePNPActive"},
                       {"AutoProvisionEnableDHCPOption", "PhonedhcpActive"},
                       {"AutoProvisionOptionType", "PhoneCustomOption"},
                       {"DhcpOptionValue", "PhoneDHCPOptionValue"},
                       {"AutoProvisionServerURL", "PhoneServerURL"},
                       {"AutoProvisionUser", "PhoneAutoProvisionAccount"},
                       {"AutoProvisionRepeatMinutes", "PhoneRepeatInterval"},
                       {"AutoProvisionWeeklyBeginTime", "PhoneAutopTime"},
                       {"AutoProvisionWeeklyEndTime", "PhoneAutopTime"},
                       {"AutoProvisionWeeklyMask", "PhoneDayofWeek"},
                       {"ForbidZeroSwitch", "PhoneZeroSwitch"},
                       {"ZeroWaitTime", "PhoneWaitTime"},
                       {"AutoProvisionEnableWeekly", "PhoneWeeklyActive"},
                       {"AutoProvisionPowerOn", "PhonePoweronActive"},
                       {"AutoProvisionRepeat", "PhoneRepeatlyActive"},
                       {"AutoProvisionPassword", "PhoneAutoProvisionPassword", PageSetting::SECRET},
                       {"AutoProvisionAESKey16", "PhoneCommonAESkey", PageSetting::SECRET},
                       {"AutoProvisionAESKey16MAC", "PhoneMACOrientedAESkey", PageSetting::SECRET},
                       {"AutoProvisionZIZOptionPNP", nullptr, PageSetting::SHOWN},
                   },
                   {},
                   {"PhonebtnAutopNow"}},
                  {{"load", &SettingsAutoProvisionServlet::loadConfig},
                   {"write", &SettingsAutoProvisionServlet::writeConfig, CHANGES},
                   {"result", &SettingsAutoProvisionServlet::PrintState}})
    {
    }

private:
    // A request without the field gets status 400 and stores nothing. Any value will do for
    // saving; what it says matters later, in ShowStored.
    int writeConfig(HttpRequest* request, HttpResponse* response) override
    {
        if (request->getParameter("now"))       // in every form of the page: "true" fetches the settings at once
            return WebPage::writeConfig(request, response);
        log_log(MODULE_WEB, 4, "SettingsAutoProvisionServlet::writeConfig() para error\n");
        response->sendError(400);
        return 0;
    }
    int ShowStored(HttpRequest* request, HttpResponse* response) override
    {
        // A user without the right to the button still gets the form saved, but "now=true" then
        // has no further effect.
        if (FieldOf(request, "now") != "true" || !PageUser(request).MayChange("PhonebtnAutopNow"))
            return WebPage::ShowStored(request, response);
        // Posting does not wait for the fetch. The result tells whether the message could be
        // delivered, not whether the provisioning succeeds, and by now the settings are stored in
        // both cases.
        if (msgPostMsgToThread(msgGetThreadByName("autoServer"), AUTOP_MSG_START, 0, 0))
            return SetNoticePage(response, true, GetName(), "Configuration updating ...");
        return SetNoticePage(response, false, GetName(), "Error:Saved, but the provisioning program does not run!");
    }
    bool FillPage(HttpRequest*, TMPL_varlist* list) override
    {
        GetTR069Supported(list);
        return true;
    }
    int PrintState(HttpRequest*, HttpResponse* response)
    {
        constexpr int kPatience = 1000;         // ms
        // Every result other than 1 is reported as idle. The limit of one second keeps a busy
        // thread from holding up the request for long.
        const bool isRunning = AskThread("autoServer", AUTOP_MSG_GET_STATE, 0, 0, kPatience) == 1;
        return response->print(isRunning ? "autoprovision" : "idle");
    }
};

extern "C" HttpServlet* createSettingsAutoProvisionServlet() { return new SettingsAutoProvisionServlet; }
