/*
 * Turns a configuration page into settings for the provisioning service. ParseConfiguration picks
 * one of three layouts by the first child and reduces it to a list of items. Once the element is
 * created, and only if a server pushed the page, FileText makes one text of the items, which is
 * written to a file. The service's thread is then sent the name of that file.
 */
#include <pugixml.hpp>
#include <cstdio>
#include <cstring>
#include "CommonAPI.h"
#include "DssKeyTypes.h"
#include "ElementKinds.h"
#include "Elements.h"
#include "FindRow.h"
#include "Manager/XMLBrowserManager.h"
#include "ObjectReader.h"
#include "WholeFile.h"
#include "etlMessage.h"
#include "messages.h"
#include "screenscriptui.h"
#include "trace.h"

// An array and not a pointer, because ModifyConfig uses sizeof to send the name with its closing
// zero.
constexpr char kFile[] = "/tmp/xml_browser_config.cfg";

// Whole lines of a configuration file
static void ParseConfigV7(const pugi::xml_node& object, ItemList<ConfigItem>& items)
{
    // The whole line goes into the value; the other fields stay empty because FileText ignores
    // them for this layout.
    for (const pugi::xml_node& node : object.children("Item"))
        items.Add({"", "", "", node.text().get()});
}

// Values by path, section and parameter
static void ParseConfigV1(const pugi::xml_node& object, ItemList<ConfigItem>& items)
{
    for (const pugi::xml_node& node : object.children("ConfigurationItem"))
        items.Add({NS_XB::ReadChild(node, "Path"), NS_XB::ReadChild(node, "Session"),
                   NS_XB::ReadChild(node, "Parameter"), NS_XB::ReadChild(node, "Value")});
}

// Programmable keys, in groups: "linekey3.DKtype = BLF"

static std::string Trimmed(const std::string& text) { return CommonAPI_TrimString(text, " ", TRIM_BOTH); }

// The name of the key in configuration files, "" for an unknown section.
static std::string KeyOf(const std::string& section, const std::string& group)
{
    int key, module;
    if (sscanf(section.c_str(), "memory%d", &key) == 1)
        return "memorykey." + std::to_string(key);
    if (sscanf(section.c_str(), "linekey%d", &key) == 1)
        return "linekey." + std::to_string(key);
    // A key on an expansion module needs both numbers: "expkey5" in group "EXP2" becomes
    // "expansion_module.2.key.5". Without a number in the group the section counts as unknown.
    if (sscanf(section.c_str(), "expkey%d", &key) == 1 && sscanf(group.c_str(), "EXP%d", &module) == 1)
        return "expansion_module." + std::to_string(module) + ".key." + std::to_string(key);
    return "";
}

static std::string ParameterOf(const std::string& name)
{
    static constexpr struct { const char *id, *parameter; } kParameters[] = {
        {"DKtype", "type"}, {"Line", "line"}, {"Value", "value"}, {"Label", "label"}, {"PickupValue", "pickup_value"}};
    const auto* row = FindRow(kParameters, name);
    return row ? row->parameter : "";
}

// Other names, and numbers, are left to the provisioning service.
static std::string TypeOf(const std::string& name)
{
    static constexpr struct { const char* id; DssKey_Type type; } kTypes[] = {
        {"N/A", DSSKEY_NA},             {"Line", DSSKEY_LINE},           {"SpeedDial", DSSKEY_SPEEDDIAL},
        {"BLF", DSSKEY_BLF},            {"BLFList", DSSKEY_BLFLIST},     {"VoiceMail", DSSKEY_VOICEMAIL},
        {"PickUp", DSSKEY_PICKUP},      {"GroupPickUp", DSSKEY_GROUPPICKUP}, {"CallPark", DSSKEY_CALLPARK},
        {"Intercom", DSSKEY_INTERCOM}};
    const auto* row = FindRow(kTypes, name);
    // The file takes the number of the key type, so a known name is replaced by its enum value as
    // text.
    return row ? std::to_string(row->type) : name;
}

static void AddKeySetting(const std::string& line, const std::string& group, ItemList<ConfigItem>& items)
{
    const size_t dot = line.find('.');
    // Searched from the dot onwards, so an equals sign inside the section name is not taken for
    // the separator. Only the first one counts: "linekey3.Value = a=b" keeps "a=b" as its value.
    const size_t equals = line.find('=', dot == std::string::npos ? 0 : dot);
    if (line.empty() || dot == std::string::npos || equals == std::string::npos)
        return;
    // In "linekey3.DKtype = BLF" the dot is at 8 and the equals sign at 16, so the name is the 7
    // characters from 9, trimmed to "DKtype".
    ConfigItem item = {"", Trimmed(line.substr(0, dot)), Trimmed(line.substr(dot + 1, equals - dot - 1)),
                       Trimmed(line.substr(equals + 1))};
    const std::string key = KeyOf(item.section, group);
    if (key.empty()) {
        app_log(MODULE_XML_BROWSER, 6, "Unknown section name [%s]\n", item.section.c_str());
        return;
    }
    // Translated before the comparison below, which looks for the new name "type" and not for
    // "DKtype".
    item.parameter = ParameterOf(item.parameter);
    const std::string value = item.parameter == "type" ? TypeOf(item.value) : item.value;
    // The value now holds the complete line, since FileText writes nothing but the value when
    // there are no sections.
    item.value = key + "." + item.parameter + " = " + value;
    items.Add(item);
}

static void ParseConfigV2(const pugi::xml_node& object, ItemList<ConfigItem>& items)
{
    // Steps through all following siblings, whatever their name; those without a config attribute
    // are skipped.
    for (pugi::xml_node group = object.child("Path"); group; group = group.next_sibling()) {
        const std::string config = NS_XB::ReadAttribute(group, "config");
        if (config.empty())
            continue;
        for (const pugi::xml_node& node : group.children("Item"))
            AddKeySetting(node.text().get(), config, items);
    }
}

static std::unique_ptr<XBData> ParseConfiguration(const pugi::xml_node& object, XML_PARSE_ERROR&)
{
    static constexpr struct {
        const char* firstChild;
        void (*read)(const pugi::xml_node& object, ItemList<ConfigItem>& items);
        bool sections;
    } kLayouts[] = {
        {"Item", ParseConfigV7, false}, {"ConfigurationItem", ParseConfigV1, true}, {"Path", ParseConfigV2, false}};
    constexpr int kMaxItems = 1000;
    auto configuration = std::make_unique<XBConfigData>();
    configuration->attr.beep = NS_XB::ReadSwitch(object, "Beep", true);
    for (const auto& layout : kLayouts) {
        // The first child alone decides the layout. An empty object has no child, its name reads
        // as empty text, and the page is rejected at the end.
        if (strcmp(object.first_child().name(), layout.firstChild) != 0)
            continue;
        layout.read(object, configuration->items);
        configuration->sections = layout.sections;
        // 1000 items are still accepted; with 1001 the whole page is dropped rather than cut
        // short.
        if (configuration->items.size() > kMaxItems)
            return nullptr;
        return configuration;
    }
    return nullptr;
}

const ElementKind kConfigurationKind{XML_CONFIGURATION, "Configuration", ParseConfiguration,
                                     newElement<CElementConfig>};

bool CElementConfig::AfterCreate()
{
    if (!IsPushed()) {                          // a page opened by a key may come from anybody
        app_log(MODULE_XML_BROWSER, 4, "Settings are only taken when a server pushes them.\n");
        Browser().ShowMessageBox(XB_TIP_LOADING_ERROR, 3000);
        // True here too: the refusal is shown as a message, and nothing has been written.
        return true;
    }
    Announce();
    ModifyConfig();
    return true;
}

// The settings as text, "" when there are none.
static std::string FileText(const XBConfigData& configuration)
{
    std::string text, section;
    bool isFirst = true;
    for (const ConfigItem& item : configuration.items) {
        if (item.value.empty())
            continue;
        if (!configuration.sections) {
            text += item.value + "\n";
            continue;
        }
        // A header is written whenever the section changes, so items of A, A and B give two
        // headers. isFirst is needed because a first section with an empty name equals the initial
        // text and would otherwise get none.
        if (isFirst || item.section != section)
            text += "[ " + item.section + " ]\npath = " + item.path + "\n";
        text += item.parameter + " = " + item.value + "\n";
        section = item.section;
        isFirst = false;
    }
    // Reads as (sections or empty) ? text : version line plus text. Empty text stays empty so that
    // ModifyConfig can tell that there is nothing to apply.
    return configuration.sections || text.empty() ? text : "#!version:1.0.0.1\n\n" + text;
}

void CElementConfig::ModifyConfig()
{
    const std::string text = FileText(GetXData());
    if (text.empty())
        return;
    // The file has to be complete before the message goes out, because the receiver is given only
    // its name.
    if (!ReplaceFile(kFile, text)) {
        app_log(MODULE_XML_BROWSER, 6, "open failed. [%s]\n", kFile);
        return;
    }
    app_log(MODULE_XML_BROWSER, 6, "post message to autop for config updating !\n");
    msgPostMsgToThreadEx(msgGetThreadByName("autoServer"), AUTOP_MSG_APPLY_FILE, 0, 0, sizeof kFile, kFile);
}
