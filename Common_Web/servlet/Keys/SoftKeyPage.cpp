#include <algorithm>
#include <cstring>
#include <tuple>
#include "PageDevice.h"
#include "PageTools.h"
#include "StoredList.h"
#include "WebPage.h"
#include "configParser.h"
#include "trace.h"

static constexpr char kFolder[] = "/config/softkey/", kFirstState[] = "Dialing.xml:Dialing";
static constexpr char kSwitch[] = "CustomSoftkeySwitch";        // setting; the address holds an unsaved choice

class SettingsSoftkeyServlet final : public WebPage {
public:
    SettingsSoftkeyServlet()
        : WebPage({"settings-softkey", "settings-softkey",
                   {{kSwitch, "PhoneCustomSoftKey"}},
                   {},
                   {"PhoneSoftKeyType"}},
                  {{"load", &SettingsSoftkeyServlet::loadConfig},
                   {"write", &SettingsSoftkeyServlet::writeConfig, CHANGES},
                   {"reset", &SettingsSoftkeyServlet::Reset, CHANGES}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    void StoreMore(HttpRequest* request) override;
    int ShowStored(HttpRequest* request, HttpResponse* response) override;
    int Reset(HttpRequest* request, HttpResponse* response);
};

// "FILE.xml:STATE" in its two parts; without a state the first one of the file is meant.
static std::pair<std::string, std::string> getXmlFileNameAndRoot(const std::string& name)
{
    const size_t colon = name.find(':');
    return {name.substr(0, colon), colon == std::string::npos ? "" : name.substr(colon + 1)};
}

static pugi::xml_node getRootNodeByXml(const pugi::xml_node& states, const std::string& state)
{
    return state.empty() ? states.first_child() : states.child(state.c_str());
}

static pugi::xml_node PartOf(pugi::xml_node state, const char* name)       // made when it is missing
{
    const pugi::xml_node part = state.child(name);
    return part ? part : state.append_child(name);
}

// The layout of one call state. Accepts only files of kFolder.
class StateLayout {
public:
    explicit StateLayout(HttpRequest* request)
    {
        const char* text = request->getParameter("callStates");
        m_name = text && *text ? text : kFirstState;
        if (m_name == "Dialing.xml")
            m_name = kFirstState;
        std::string file;
        std::tie(file, m_state) = getXmlFileNameAndRoot(m_name);
        const std::list<std::string> files = Files();
        if (std::find(files.begin(), files.end(), file) == files.end()) {
            log_log(MODULE_WEB, 3, "load %s error!\n", file.c_str());
            return;
        }
        m_path = kFolder + file;
    }

    static std::list<std::string> Files()
    {
        std::list<std::string> files;
        ReadFiles::FindFiles(&files, kFolder, ".xml", false, true);
        return files;
    }
    const std::string& GetName() const { return m_name; }
    bool Exists() const { return !m_path.empty() && getRootNodeByXml(Load().entries, m_state); }
    std::list<std::string> GetKeys(const char* part) const;
    ListChange Change(const std::function<void(pugi::xml_node state)>& change) const
    {
        return ChangeList(ListAt(kSoftKeyList, m_path),
                          [&](pugi::xml_node states) { change(getRootNodeByXml(states, m_state)); });
    }

private:
    LoadedList Load() const { return LoadList(ListAt(kSoftKeyList, m_path)); }

    std::string m_name, m_path, m_state;
};

// Keys of a server's features while these are off, and keys that only older phones support. They are not shown, and
// stay in the file.
static bool IsHidden(const char* type)
{
    static const std::vector<const char*> kServerKeys = {"Gpark", "Park", "Call Info", "Retrieve"},
                                          kUnsupported = {"PriHold", "Emergcy", "Trace", "Disp Code", "Line"};
    const auto isAmong = [=](const std::vector<const char*>& types) {
        return std::any_of(types.begin(), types.end(),
                           [=](const char* each) { return strcasecmp(each, type) == 0; });
    };
    return isAmong(kUnsupported) || (isAmong(kServerKeys) && configParser_GetConfigString("BSFTActive") == "0");
}

std::list<std::string> StateLayout::GetKeys(const char* part) const
{
    const LoadedList states = Load();
    std::list<std::string> types;
    for (const pugi::xml_node& key : getRootNodeByXml(states.entries, m_state).child(part).children("Key"))
        if (const char* type = key.attribute("Type").value(); *type && !IsHidden(type))
            types.push_back(type);
    return types;
}

static TMPL_loop* XMLData2TMPLData(const std::list<std::string>& types)
{
    TMPL_loop* loop = nullptr;
    for (const std::string& type : types)
        loop = AddRow(loop, {{"key", type}, {"displaykey", type}});
    return loop;
}

static TMPL_loop* getCallStatesLoop(const std::string& selected)
{
    TMPL_loop* loop = nullptr;
    for (const std::string& file : StateLayout::Files()) {
        const std::string path = kFolder + file;
        const LoadedList states = LoadList(ListAt(kSoftKeyList, path));
        for (const pugi::xml_node& state : states.entries) {
            const std::string name = file + ":" + state.name();
            loop = AddRow(loop,
                          {{"selValue", name}, {"selName", state.name()}, {"selected", name == selected ? "1" : "0"}});
        }
    }
    return loop;
}

bool SettingsSoftkeyServlet::FillPage(HttpRequest* request, TMPL_varlist* list)
{
    const StateLayout layout(request);
    const std::string chosen = FieldOf(request, kSwitch);
    SetVariables(list, {{"CustomSoftkeySwitchTmp", chosen.empty() ? configParser_GetConfigString(kSwitch) : chosen}});
    TMPL_add_loop(list, "statesLoop", getCallStatesLoop(layout.GetName()));
    if (layout.Exists()) {
        TMPL_add_loop(list, "enabledLoop", XMLData2TMPLData(layout.GetKeys("Enable")));
        TMPL_add_loop(list, "disabledLoop", XMLData2TMPLData(layout.GetKeys("Disable")));
    }
    GetTR069Supported(list);
    return true;
}

static void Replace(pugi::xml_node part, const std::string& types)
{
    VNList<std::string> wanted;
    String2List(wanted, types, ',');
    for (pugi::xml_node key = part.first_child(), next; key; key = next) {
        next = key.next_sibling();
        if (!IsHidden(key.attribute("Type").value()))
            part.remove_child(key);
    }
    for (const std::string& type : wanted)
        if (!type.empty())
            part.append_child("Key").append_attribute("Type") = type.c_str();
}

void SettingsSoftkeyServlet::StoreMore(HttpRequest* request)
{
    const StateLayout layout(request);
    const auto enabled = ChangedText(request, "selectSoftKeys", "PhoneSoftKeyType"),
               disabled = ChangedText(request, "unSelectSoftKeys", "PhoneSoftKeyType");
    const auto store = [&](pugi::xml_node state) {
        Replace(PartOf(state, "Enable"), enabled.value_or(""));
        Replace(PartOf(state, "Disable"), disabled.value_or(""));
    };
    if (layout.Exists() && (enabled || disabled) && layout.Change(store) == LIST_NOT_WRITTEN)
        ReportUnsaved(layout.GetName());
    ToAll(ST_SOFTKEY).Send();
}

int SettingsSoftkeyServlet::ShowStored(HttpRequest* request, HttpResponse* response)
{
    return ShowAgain(response, {{"callStates", StateLayout(request).GetName()}});
}

// Enables the keys of the factory's layout, in "Default", and disables all others.
static void ResetKeys(pugi::xml_node state)
{
    std::vector<std::string> shown, all;
    for (const pugi::xml_node& key : PartOf(state, "Default").children("Key"))
        if (const std::string type = key.attribute("Type").value(); !type.empty() && type != "Empty")
            shown.push_back(type);
    for (const char* part : {"Enable", "Disable"}) {
        for (const pugi::xml_node& key : PartOf(state, part).children("Key"))
            all.push_back(key.attribute("Type").value());
        PartOf(state, part).remove_children();
    }
    for (const std::string& type : shown)
        PartOf(state, "Enable").append_child("Key").append_attribute("Type") = type.c_str();
    for (const std::string& type : all)
        if (!type.empty() && std::find(shown.begin(), shown.end(), type) == shown.end())
            PartOf(state, "Disable").append_child("Key").append_attribute("Type") = type.c_str();
}

int SettingsSoftkeyServlet::Reset(HttpRequest* request, HttpResponse* response)
{
    const StateLayout layout(request);
    if (!layout.Exists() || !PageUser(request).MayChange("PhoneSoftKeyType"))
        return ShowStored(request, response);
    const bool isSaved = layout.Change(ResetKeys) != LIST_NOT_WRITTEN;
    if (isSaved)
        ToAll(ST_SOFTKEY).Send();
    log_log(MODULE_WEB, isSaved ? 6 : 3, "Reset softkey to default %s!\n", isSaved ? "success" : "failed");
    return ShowAgain(response, {{"callStates", layout.GetName()},
                                {"CustomSoftkeySwitch", FieldOf(request, kSwitch)}});
}

extern "C" HttpServlet* createSettingsSoftkeyServlet() { return new SettingsSoftkeyServlet; }
