/*
 * Serves the page that gives each kind of alert a text and a ring. All rows use the same two field
 * names, so a row is known by its place alone: FillPage writes the rows in the order of the kinds,
 * and ComputeValues gives the nth pair of fields back to the nth kind. Both loops must keep that
 * order.
 */
#include "AlertRings.h"
#include "PageDevice.h"
#include "PageMedia.h"
#include "WebPage.h"
#include "configParser.h"

// The settings are COMPUTED because no form field bears their names.
static std::vector<PageSetting> Settings()
{
    std::vector<PageSetting> settings;
    for (int kind = 0; kind < kAlertRings; ++kind)
        for (const char* what : {"Text", "Ringer"})
            settings.push_back({AlertKey(kind, what), "PhonePersonalRing", PageSetting::COMPUTED});
    return settings;
}

class SettingsRingServlet final : public WebPage {
public:
    SettingsRingServlet()
        : WebPage({"settings-ring", "settings-ring", Settings(), ToAll(ST_DISTINCTIVE_RING), {}, {{"Text", "Ringer"}}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    NewValues ComputeValues(HttpRequest* request) override;
};

bool SettingsRingServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    TMPL_loop* loop = nullptr;
    for (int row = 0; row < kAlertRings; ++row) {
        const std::string ring = configParser_GetConfigString(AlertKey(row, "Ringer"));
        // The row shown counts from 1, the key from 0: row 1 holds kind 0.
        TMPL_varlist* variables =
            SetVariables(nullptr, {{"row", row + 1}, {"Text", configParser_GetConfigString(AlertKey(row, "Text"))}});
        TMPL_add_loop(variables, "ringTypeLoop", GetRingToneLoop(ring.c_str(), RING_BY_POSITION, true));
        loop = TMPL_add_varlist(loop, variables);
    }
    TMPL_add_loop(list, "TRLoop", loop);
    GetTR069Supported(list);
    return true;
}

// The form repeats the same two fields for each kind of call.
WebPage::NewValues SettingsRingServlet::ComputeValues(HttpRequest* request)
{
    NewValues values;
    const char **texts = request->getParameterValues("Text"), **rings = request->getParameterValues("Ringer");
    // Testing "Text" is enough for both fields, since all settings here share one item. An empty
    // result changes nothing.
    if (!texts || !rings || !ChangedText(request, "Text", "PhonePersonalRing"))
        return values;
    // The arrays end with a null pointer. A form with three rows sets kinds 0 to 2 and leaves the
    // others alone.
    for (int kind = 0; kind < kAlertRings && texts[kind] && rings[kind]; ++kind) {
        values[AlertKey(kind, "Text")] = texts[kind];
        values[AlertKey(kind, "Ringer")] = AlertRingValue(rings[kind]);
    }
    return values;
}

extern "C" HttpServlet* createSettingsRingServlet() { return new SettingsRingServlet; }
