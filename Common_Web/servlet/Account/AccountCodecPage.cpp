#include <algorithm>
#include <cstdlib>
#include "Account/AccountPage.h"
#include "PageTools.h"
#include "WebPage.h"
#include "configParser.h"

struct Codec_Info {                             // a codec of the account
    int index = 0;                              // its slot
    bool enabled = false;
    std::string type;
    int priority = 0;                           // smaller comes first
};
constexpr int kSlots = 19;

static std::string SlotKey(int slot, const char* what)
{
    return "AccountAudio" + std::to_string(slot) + what;
}

static std::vector<PageSetting> SlotSettings()
{
    std::vector<PageSetting> settings;
    for (int slot = 0; slot < kSlots; ++slot)
        for (const char* what : {"Switch", "Priority"})
            settings.push_back({SlotKey(slot, what), "AccountCodecsGroup", PageSetting::COMPUTED});
    return settings;
}

class AccountCodecServlet final : public AccountPage {
public:
    AccountCodecServlet()
        : AccountPage({"account-codec", "account-codec", SlotSettings(), {}, {"SwitchAccount"}},
                  {{"load", &AccountCodecServlet::loadConfig}, {"write", &AccountCodecServlet::writeConfig, CHANGES}})
    {
    }

private:
    static int GetCodecConfigData(VNList<Codec_Info>* codecs, int account);
    static int SortAudioByPriority(VNList<Codec_Info>* codecs);
    static int PutCodecData2List(VNList<Codec_Info>& codecs, VNList<std::string>& items, bool enabled);
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    NewValues ComputeValues(HttpRequest* request) override;
};

int AccountCodecServlet::GetCodecConfigData(VNList<Codec_Info>* codecs, int account)
{
    if (!codecs || account < 0)
        return 0;
    const bool hasIlbc = configParser_GetConfigInt("ILBCEnable") != 0;
    for (int slot = 0; slot < kSlots; ++slot) {
        const auto read = [=](const char* what) {
            std::string text;
            readConfigOperate(FILE_ACCOUNT, SlotKey(slot, what).c_str(), text, account);
            return text;
        };
        const std::string type = read("Type");
        if (!type.empty() && (hasIlbc || type.compare(0, 4, "iLBC") != 0))
            codecs->push_back({slot, read("Switch") == "1", type, atoi(read("Priority").c_str())});
    }
    return 1;
}

int AccountCodecServlet::SortAudioByPriority(VNList<Codec_Info>* codecs)
{
    if (!codecs)
        return 0;
    std::vector<Codec_Info> sorted(codecs->begin(), codecs->end());
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const auto& a, const auto& b) { return a.priority < b.priority; });
    std::copy(sorted.begin(), sorted.end(), codecs->begin());
    return 1;
}

bool AccountCodecServlet::FillPage(HttpRequest* request, TMPL_varlist* list)
{
    VNList<Codec_Info> codecs;
    GetCodecConfigData(&codecs, GetAccountId(request));
    SortAudioByPriority(&codecs);
    TMPL_loop *enabled = nullptr, *disabled = nullptr;
    for (const Codec_Info& codec : codecs) {
        TMPL_loop*& loop = codec.enabled ? enabled : disabled;
        loop = AddRow(loop, {{"selValue", codec.index}, {"selName", codec.type}});
    }
    TMPL_add_loop(list, "enabledLoop", enabled);
    TMPL_add_loop(list, "disabledLoop", disabled);
    return AccountPage::FillPage(request, list);
}

// "PCMU:0,PCMA:1": a name and its slot, in the order of priority.
int AccountCodecServlet::PutCodecData2List(VNList<Codec_Info>& codecs, VNList<std::string>& items, bool enabled)
{
    int place = 0;
    for (const std::string& item : items) {
        ++place;
        const size_t colon = item.find(':');
        const int slot = colon == std::string::npos ? -1 : atoi(item.c_str() + colon + 1);
        if (colon != 0 && slot >= 0 && slot < kSlots)
            codecs.push_back({slot, enabled, item.substr(0, colon), enabled ? place : 0});
    }
    return 1;
}

WebPage::NewValues AccountCodecServlet::ComputeValues(HttpRequest* request)
{
    VNList<Codec_Info> codecs;
    for (const bool enabled : {false, true}) {
        VNList<std::string> items;
        const auto text = ChangedText(request, enabled ? "enabled" : "disabled", "AccountCodecsGroup");
        String2List(items, text.value_or(""), ',');
        PutCodecData2List(codecs, items, enabled);
    }
    NewValues values;
    for (const Codec_Info& codec : codecs) {
        values[SlotKey(codec.index, "Switch")] = codec.enabled ? "1" : "0";
        if (codec.enabled)
            values[SlotKey(codec.index, "Priority")] = std::to_string(codec.priority);
    }
    return values;
}

extern "C" HttpServlet* createAccountCodecServlet() { return new AccountCodecServlet; }
