#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include "FindRow.h"
#include "KeyStore.h"
#include "Keys/DssKeyModel.h"
#include "WebPage.h"
#include "configParser.h"
#include "trace.h"

struct KeyPage {
    DSSK_MODEL_TYPE id;
    const char *templateName, *tab, *level, *pageParameter;
};
static constexpr KeyPage kPages[] = {
    {DSSK_MEMORY,  nullptr,             nullptr,             nullptr,                 nullptr},     // has no page
    {DSSK_LINE,    "dsskey-linekey",    "dsskey-linekey",    "DSSKeyLineKey",         "linepage"},
    {DSSK_PROGRAM, "dsskey-programkey", "dsskey-programkey", "DSSKeyProgrammableKey", nullptr},
    {DSSK_EXP,     "dsskey-ext",        "dsskey-extkey",     "DSSKeyExtKey",          "extno"},
};
static const KeyPage& PageOf(DSSK_MODEL_TYPE set) { return *FindRow(kPages, set); }

class DssKeyServlet final : public WebPage {
public:
    DssKeyServlet()
        : WebPage({"dsskey", nullptr, {}, {}, {"DSSKeyLineKey", "DSSKeyProgrammableKey", "DSSKeyExtKey"}},
                  {{"load", &DssKeyServlet::loadConfig},
                   {"write", &DssKeyServlet::writeConfig, CHANGES},
                   {"typeChanged", &DssKeyServlet::typeChanged},
                   {"reset", &DssKeyServlet::reset, CHANGES}})
    {
    }
    int loadConfig(HttpRequest* request, HttpResponse* response) override;
    int writeConfig(HttpRequest* request, HttpResponse* response) override;

private:
    int typeChanged(HttpRequest* request, HttpResponse* response);
    int reset(HttpRequest* request, HttpResponse* response);
};

static DssKey_Model_Base& Model() { return *GetModelInitObj(); }

static int Number(HttpRequest* request, const std::string& name, int otherwise)
{
    const char* text = request->getParameter(name.c_str());
    return text && *text ? atoi(text) : otherwise;
}

static DSSK_MODEL_TYPE SetOf(HttpRequest* request)
{
    const int set = Number(request, "model", DSSK_LINE);
    return set >= DSSK_MEMORY && set <= DSSK_EXP ? static_cast<DSSK_MODEL_TYPE>(set) : DSSK_LINE;
}

static int PageNumberOf(HttpRequest* request, DSSK_MODEL_TYPE set)
{
    const char* parameter = PageOf(set).pageParameter;
    return parameter ? std::max(1, Number(request, parameter, 1)) : 1;
}

static const char* NameOf(int type, DSSK_MODEL_TYPE set)
{
    return type == DSSKEY_PREFIX && set == DSSK_PROGRAM ? "PTT" : FindRow(kKeyTypes, type)->caption;
}

// The page

static TMPL_loop* GetOptionLoop(const VNList<KeyValue>& options)
{
    TMPL_loop* loop = nullptr;
    for (const KeyValue& option : options)
        loop = AddRow(loop, {{"selName", option.value}, {"selValue", option.key}});
    return loop;
}

static TMPL_varlist* GetRow(const DssKey& key, DSSK_MODEL_TYPE set, int half)
{
    static constexpr const char* kSoftKeys[] = {
        "", "SoftKey1", "SoftKey2", "SoftKey3", "SoftKey4", "Up", "Down", "Left", "Right", "OK", "Cancel", "CONF",
        "HOLD", "MUTE", "TRAN", "Redial",
    };
    static constexpr struct {
        DSSK_PARA_TYPE type;
        Dsskey_Attr DssKey::*attribute;
        const char *text, *enabled, *options;
    } kAttributes[] = {{DSSK_PARA_LINE, &DssKey::line, "selLine", "lineEnable", "LineLoop"},
                       {DSSK_PARA_LABEL, &DssKey::label, "memLabel", "labelEnable", "LabelLoop"},
                       {DSSK_PARA_VALUE, &DssKey::value, "memValue", "valueEnable", "ValueLoop"},
                       {DSSK_PARA_EXTENSION, &DssKey::extension, "memExt", "extEnable", "ExtensionLoop"}};
    auto& model = static_cast<Dsskey_M5X_Model&>(Model());
    const bool isLocked = set == DSSK_LINE && model.IsLineKeyLocked(set, nullptr, key.keyIndex);
    const bool isHeld = isLocked && key.keyIndex > kLineKeysOfPage;
    TMPL_varlist* row = SetVariables(nullptr, {{"row", key.keyIndex}, {"selType", key.type},
                                               {"number", key.keyIndex + (set == DSSK_EXP)},
                                               {"linelock", isLocked ? "true" : "false"},
                                               {"held", isHeld ? "true" : "false"}});
    if (set == DSSK_PROGRAM)
        SetVariables(row, {{"ProgramKeyName", kSoftKeys[key.keyIndex]}});
    if (set == DSSK_EXP)
        SetVariables(row, {{"middle", key.keyIndex == half ? "true" : "false"}});
    for (const auto& each : kAttributes) {
        const Dsskey_Attr& attribute = key.*each.attribute;
        if (!DssKey_Model_Base::CheckSupportParamer(each.type, set))
            continue;
        SetVariables(row, {{each.text, attribute.text}, {each.enabled, attribute.enabled ? "true" : "false"}});
        if (attribute.options.size())
            TMPL_add_loop(row, each.options, GetOptionLoop(attribute.options));
    }
    if (key.value.options.size())
        SetVariables(row, {{"withvaluelist", "true"}});
    return row;
}

// Makes the phone write its BLF list to a file, from which the model reads the keys that the server has set.
static void AskForBlfList(DSSK_MODEL_TYPE set, int page)
{
    if (configParser_GetConfigString("BSFTActive") == "1")
        AskThread(kPhone, PHONE_MSG_WEB_QUERY_BLFLIST, set == DSSK_EXP ? 2 : 0, set == DSSK_EXP ? page : 0);
}

int DssKeyServlet::loadConfig(HttpRequest* request, HttpResponse* response)
{
    const DSSK_MODEL_TYPE set = SetOf(request);
    const int page = PageNumberOf(request, set);
    if (set == DSSK_MEMORY) {
        response->sendError(404);
        return 1;
    }
    if (!PageUser(request).MaySee(PageOf(set).tab)) {
        response->sendError(403);
        return 1;
    }
    AskForBlfList(set, page);
    VNList<DssKey_Type> types;
    Key_Display which;
    VNList<DssKey> keys;
    Model().GetDKtypeList(&types, set);
    Model().GetKeyIndexList(&which, set, page);
    Model().GetDsskeyList(&keys, set, &which, page);
    remove("/tmp/tmpBLFListValues");

    TMPL_loop *typeLoop = nullptr, *rows = nullptr, *modules = nullptr;
    for (const DssKey_Type type : types)
        typeLoop = AddRow(typeLoop, {{"selValue", type}, {"selName", NameOf(type, set)}});
    for (const DssKey& key : keys)
        rows = TMPL_add_varlist(rows, GetRow(key, set, keys.size() / 2));
    for (int module = 1; set == DSSK_EXP && module <= which.pageCount; ++module)
        modules =
            AddRow(modules, {{"devIndex", module}, {"devValue", module}, {"selected", module == page ? "1" : "0"}});
    TMPL_varlist* list = SetVariables(nullptr, {{"linepage", page}});
    TMPL_add_loop(list, "TypeLoop", typeLoop);
    TMPL_add_loop(list, "TRLoop", rows);
    TMPL_add_loop(list, "extLoop", modules);
    for (const char* key : {"AutoBlfListEnable", "EnablePageTips", "DsskeyLength"})
        readConfigOperate(FILE_GLOBAL, key, list, -1);
    return ShowTemplate(request, response, list, PageOf(set).templateName);
}

static constexpr struct { const char* field; Dsskey_Attr DssKey::*attribute; } kFields[] = {
    {"memValue_", &DssKey::value}, {"memLabel_", &DssKey::label}, {"selLine_", &DssKey::line},
    {"memExt_", &DssKey::extension}};

static DssKey KeyOf(HttpRequest* request, int number)
{
    DssKey key;
    key.keyIndex = number;
    key.type = Number(request, "selType_" + std::to_string(number), DSSKEY_UNSET);
    for (const auto& each : kFields) {
        const std::string field = each.field + std::to_string(number);
        const char* text = request->getParameter(field.c_str());
        (key.*each.attribute).enabled = text;
        (key.*each.attribute).text = text ? text : "";
    }
    return key;
}

// Pages of an XML browser can place calls and reset the phone. So choosing their server needs the same right as
// choosing the servers that push pages. Null: the key can be stored.
static const char* WhyKeyRefused(const DssKey& key, const DssKey& stored, const PageUser& user)
{
    if (key.type == stored.type && (!key.value.enabled || key.value.text == stored.value.text))
        return nullptr;
    if (key.type == DSSKEY_XMLBROWSER && !user.MayChange("FeaturesPushxmlServerAddr"))
        return "Error:Only an administrator names the server of an XML browser.";
    // The mask hides the PIN of the previous conference.
    const bool lacksPin = key.type == DSSKEY_MEETME && key.extension.text == kMaskedPin;
    return lacksPin || HasMaskedPassword(key.value.text) ? "Error:Enter the password again, too." : nullptr;
}

int DssKeyServlet::writeConfig(HttpRequest* request, HttpResponse* response)
{
    const DSSK_MODEL_TYPE set = SetOf(request);
    const int page = PageNumberOf(request, set);
    const PageUser user(request);
    if (set == DSSK_MEMORY || !user.MayChange(PageOf(set).tab) || !user.MayChange(PageOf(set).level)) {
        response->sendError(set == DSSK_MEMORY ? 404 : 403);
        return 1;
    }
    for (const auto& [setting, area] :
         {std::pair("EnablePageTips", ST_PAGE_TIPS), std::pair("DsskeyLength", ST_DSSKEY_LENGTH)}) {
        const auto value = ChangedText(request, setting, PageOf(DSSK_LINE).level);
        if (value && writeConfigOperate(FILE_GLOBAL, setting, value->c_str(), -1) == 1)
            ToAll(area).Send();
    }

    const auto isChanged = [=](int key) {       // parameters that the type lacks are not sent
        const auto hasChanged = [=](const std::string& name) { return IsChanged(request, name + std::to_string(key)); };
        return hasChanged("selType_") || std::any_of(std::begin(kFields), std::end(kFields),
                                                     [&](const auto& each) { return hasChanged(each.field); });
    };
    Key_Display which;
    Model().GetKeyIndexList(&which, set, page);
    VNList<DssKey> keys;
    for (const int number : KeysOf(which)) {
        if (!isChanged(number))
            continue;
        const DssKey key = KeyOf(request, number);
        DssKey stored;
        stored.keyIndex = number;
        Model().GetDsskey(&stored, set, page, false);
        if (const char* reason = WhyKeyRefused(key, stored, user))
            return SetNoticePage(response, false, GetName(), reason);
        if (key.type == DSSKEY_UNSET || Model().CheckSupportDKtype(set, static_cast<DssKey_Type>(key.type)))
            keys.push_back(key);
    }
    if (which.kind == 0 || !Model().SetDsskeyList(set, &keys, page, true)) {
        log_log(MODULE_WEB, 3, "Dsskey model write config data error!\n");
        return SetNoticePage(response, false, GetName(), "Error: Write dsskey config error!");
    }
    std::string address = PageAddress(GetName(), {{"model", std::to_string(set)}});
    if (PageOf(set).pageParameter)
        address += std::string("&") + PageOf(set).pageParameter + "=" + std::to_string(page);
    response->sendRedirect(address.c_str());
    return 1;
}

// The parameters of a newly selected key type, as a script literal

static std::string Quoted(const std::string& text)
{
    std::string quoted = "\"";
    for (const char c : text) {
        char code[8];
        snprintf(code, sizeof code, "\\u%04x", static_cast<unsigned char>(c));
        quoted += c == '"' || c == '\\'                   ? std::string("\\") + c
                  : static_cast<unsigned char>(c) < ' ' ? code
                                                        : std::string(1, c);
    }
    return quoted + "\"";
}

static std::string ListText(const VNList<KeyValue>& options)
{
    std::string keys, values;
    for (const KeyValue& option : options) {
        keys += (keys.empty() ? "" : ",") + Quoted(std::to_string(option.key));
        values += (values.empty() ? "" : ",") + Quoted(option.value);
    }
    return "{keys:[" + keys + "],values:[" + values + "]}";
}

int DssKeyServlet::typeChanged(HttpRequest* request, HttpResponse* response)
{
    const DSSK_MODEL_TYPE set = SetOf(request);
    const PageUser user(request);
    if (!user.MaySee(PageOf(set).tab) || !user.MaySee(PageOf(set).level)) {
        response->sendError(403);
        return 1;
    }
    DssKey key;
    key.type = Number(request, "dktype", DSSKEY_UNSET);
    key.keyIndex = Number(request, "keyindex", -1);
    response->setContentType("text/json");
    if (!FindRow(kKeyTypes, key.type) || key.keyIndex < 0 ||
        !Model().GetDsskey(&key, set, PageNumberOf(request, set), true)) {
        log_log(MODULE_WEB, 4, "Get type change data error!\n");
        return 0;
    }
    char head[160];
    snprintf(head, sizeof head, "{controller:{keyindex:%d,dktype:%d,bValue:%d,bLine:%d,bLabel:%d,bExt:%d}",
             key.keyIndex, key.type, key.value.enabled, key.line.enabled, key.label.enabled, key.extension.enabled);
    std::string answer = std::string(head) + ",attrvalue:{strvalue:" + Quoted(key.value.text) + ",strline:" +
                         Quoted(key.line.text) + ",strlabel:" + Quoted(key.label.text) + ",strext:" +
                         Quoted(key.extension.text) + "}";
    for (const auto& [name, attribute] : {std::pair("valuelist", &key.value), std::pair("labellist", &key.label),
                                          std::pair("linelist", &key.line), std::pair("extlist", &key.extension)})
        if (attribute->options.size())
            answer += std::string(",") + name + ":" + ListText(attribute->options);
    std::string doubled;                        // the page's script reads "%%" as "%"
    for (const char c : answer + "}")
        doubled += c == '%' ? std::string("%%") : std::string(1, c);
    return response->print(doubled.c_str());
}

int DssKeyServlet::reset(HttpRequest* request, HttpResponse* response)
{
    const PageUser user(request);
    const KeyPage& page = PageOf(DSSK_PROGRAM);
    if (user.MayChange(page.tab) && user.MayChange(page.level) &&
        Model().SetFactoryDsskeyList(static_cast<DSSK_MODEL_TYPE>(Number(request, "model", -1)))) {
        return ShowAgain(response, {{"model", "2"}});
    }
    return SetNoticePage(response, false, GetName(), "Error: Write dsskey config error!");
}

extern "C" HttpServlet* createDssKeyServlet() { return new DssKeyServlet; }
