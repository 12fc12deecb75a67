#include "PageDevice.h"
#include "PageMedia.h"
#include "Settings/KindRings.h"
#include "WebPage.h"
#include "configParser.h"

class SettingsRingServlet final : public WebPage {
public:
    SettingsRingServlet() : WebPage({"settings-ring", "settings-ring", {}, {}, {"PhonePersonalRing"}}) {}

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    void StoreMore(HttpRequest* request) override;
};

bool SettingsRingServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    TMPL_loop* loop = nullptr;
    for (int row = 0; row < kRingKinds; ++row) {
        const std::string ring = configParser_GetConfigString(KindKey(row, "Ringer"));
        TMPL_varlist* variables =
            SetVariables(nullptr, {{"row", row + 1}, {"Text", configParser_GetConfigString(KindKey(row, "Text"))}});
        TMPL_add_loop(variables, "ringTypeLoop", GetRingToneLoop(ring.c_str(), RING_BY_POSITION, true));
        loop = TMPL_add_varlist(loop, variables);
    }
    TMPL_add_loop(list, "TRLoop", loop);
    GetTR069Supported(list);
    return true;
}

void SettingsRingServlet::StoreMore(HttpRequest* request)
{
    const char **texts = request->getParameterValues("Text"), **rings = request->getParameterValues("Ringer");
    if (!texts || !rings || !PageUser(request).MayChange("PhonePersonalRing"))
        return;
    for (int row = 0; row < kRingKinds && texts[row] && rings[row]; ++row) {
        writeConfigOperate(FILE_GLOBAL, KindKey(row, "Text").c_str(), texts[row], -1);
        SetKindRing(row, rings[row]);
    }
    ToAll(ST_DISTINCTIVE_RING).Send();
}

extern "C" HttpServlet* createSettingsRingServlet() { return new SettingsRingServlet; }
