#include <algorithm>
#include "PageDevice.h"
#include "PageMedia.h"
#include "PageTools.h"
#include "WebPage.h"
#include "configParser.h"

constexpr int kRows = 10;

// Rings by the text of a call's Alert-Info. A ring is stored as its place in the list, from 1; 0 is the usual one.
class SettingsRingServlet final : public WebPage {
public:
    SettingsRingServlet() : WebPage({"settings-ring", "settings-ring", {}, {}, {"PhonePersonalRing"}}) {}

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    void StoreMore(HttpRequest* request) override;
};

static std::string Key(int row, const char* what) { return "AlertInfo" + std::to_string(row) + what; }

bool SettingsRingServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    TMPL_loop* loop = nullptr;
    for (int row = 0; row < kRows; ++row) {
        const std::string ring = configParser_GetConfigString(Key(row, "Ringer"));
        TMPL_varlist* variables =
            SetVariables(nullptr, {{"row", row + 1}, {"Text", configParser_GetConfigString(Key(row, "Text"))}});
        TMPL_add_loop(variables, "ringTypeLoop", GetRingToneLoop(ring.c_str(), RING_BY_POSITION, true));
        loop = TMPL_add_varlist(loop, variables);
    }
    TMPL_add_loop(list, "TRLoop", loop);
    GetTR069Supported(list);
    return true;
}

static std::vector<std::string> RingValues()
{
    std::vector<std::string> values = {"default-ring.wav"};
    for (const auto& [folder, prefix] : {std::pair("/phone/resource/sysdata/sound/", "Resource:"),
                                         std::pair("/data/userdata/sound/", "Config:")}) {
        std::list<std::string> names;
        ReadFiles::FindFiles(&names, folder, ".wav", false, true);
        sortStringListByName(&names, true);
        for (const std::string& name : names)
            values.push_back(prefix + name);
    }
    return values;
}

void SettingsRingServlet::StoreMore(HttpRequest* request)
{
    const char **texts = request->getParameterValues("Text"), **rings = request->getParameterValues("Ringer");
    if (!texts || !rings || !PageUser(request).MayChange("PhonePersonalRing"))
        return;
    const std::vector<std::string> values = RingValues();
    for (int row = 0; row < kRows && texts[row] && rings[row]; ++row) {
        const auto ring = std::find(values.begin(), values.end(), rings[row]);
        const int place = ring == values.end() ? 0 : int(ring - values.begin());
        writeConfigOperate(FILE_GLOBAL, Key(row, "Text").c_str(), texts[row], -1);
        writeConfigOperate(FILE_GLOBAL, Key(row, "Ringer").c_str(), std::to_string(place).c_str(), -1);
    }
    ToAll(ST_DISTINCTIVE_RING).Send();
}

extern "C" HttpServlet* createSettingsRingServlet() { return new SettingsRingServlet; }
