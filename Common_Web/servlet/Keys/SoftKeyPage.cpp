#include <algorithm>
#include <cstring>
#include "PageDevice.h"
#include "PageTools.h"
#include "StoredList.h"
#include "WebPage.h"
#include "XmlFile.h"
#include "configParser.h"
#include "trace.h"

static constexpr char kFolder[] = "/config/softkey/", kFirstState[] = "Dialing.xml:Dialing";

class SettingsSoftkeyServlet final : public WebPage {
public:
    SettingsSoftkeyServlet()
        : WebPage({"settings-softkey", "settings-softkey",
                   {{"CustomSoftkeySwitch", "PhoneCustomSoftKey"}},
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

static pugi::xml_node getRootNodeByXml(const LoadedList& states, const std::string& state)
{
    return state.empty() ? states.entries.first_child() : states.entries.child(state.c_str());
}

// The layout of one call state. Only files of the folder count.
class StateLayout {
public:
    explicit StateLayout(HttpRequest* request)
    {
        const char* text = request->getParameter("callStates");
        m_name = text && *text ? text : kFirstState;
        if (m_name == "Dialing.xml")
            m_name = kFirstState;
        const auto [file, state] = getXmlFileNameAndRoot(m_name);
        const std::list<std::string> files = Files();
        if (std::find(files.begin(), files.end(), file) == files.end()) {
            log_log(MODULE_WEB, 3, "load %s error!\n", file.c_str());
            return;
        }
        m_path = kFolder + file;
        m_file = LoadList(ListAt(kSoftKeyList, m_path));
        m_state = getRootNodeByXml(m_file, state);
    }

    static std::list<std::string> Files()
    {
        std::list<std::string> files;
        ReadFiles::FindFiles(&files, kFolder, ".xml", false, true);
        return files;
    }
    const std::string& GetName() const { return m_name; }
    pugi::xml_node Part(const char* name)       // made when it is missing
    {
        const pugi::xml_node part = m_state.child(name);
        return part ? part : m_state.append_child(name);
    }
    bool Exists() const { return !m_state.empty(); }
    bool Save() const { return SaveXmlFile(m_file.document, m_path); }

private:
    std::string m_name, m_path;
    LoadedList m_file;
    pugi::xml_node m_state;
};

// Keys of a server's features while these are off, and keys that only layouts of older phones name. They are not shown,
// and stay where they are.
static bool IsHidden(const char* type)
{
    static const std::vector<const char*> kOfServer = {"Gpark", "Park", "Call Info", "Retrieve"},
                                          kFormer = {"PriHold", "Emergcy", "Trace", "Disp Code"};
    const auto isAmong = [=](const std::vector<const char*>& types) {
        return std::any_of(types.begin(), types.end(),
                           [=](const char* each) { return strcasecmp(each, type) == 0; });
    };
    return isAmong(kFormer) || (isAmong(kOfServer) && configParser_GetConfigString("BSFTActive") == "0");
}

static std::list<std::string> getDataByNode(const pugi::xml_node& part)
{
    std::list<std::string> types;
    for (const pugi::xml_node& key : part.children("Key"))
        if (const char* type = key.attribute("Type").value(); *type && !IsHidden(type))
            types.push_back(type);
    return types;
}

static TMPL_loop* XMLData2TMPLData(const std::list<std::string>& types)
{
    TMPL_loop* loop = nullptr;
    for (const std::string& type : types)
        loop = AddRow(loop, {{"key", type}, {"displaykey", type == "Line" ? "Line Selection" : type}});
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
    StateLayout layout(request);
    const char* chosen = request->getParameter("CustomSoftkeySwitch");
    SetVariables(list, {{"CustomSoftkeySwitchTmp",
                         chosen ? std::string(chosen) : configParser_GetConfigString("CustomSoftkeySwitch")}});
    TMPL_add_loop(list, "statesLoop", getCallStatesLoop(layout.GetName()));
    if (layout.Exists()) {
        TMPL_add_loop(list, "enabledLoop", XMLData2TMPLData(getDataByNode(layout.Part("Enable"))));
        TMPL_add_loop(list, "disabledLoop", XMLData2TMPLData(getDataByNode(layout.Part("Disable"))));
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
    StateLayout layout(request);
    const auto enabled = ChangedText(request, "selectSoftKeys", "PhoneSoftKeyType"),
               disabled = ChangedText(request, "unSelectSoftKeys", "PhoneSoftKeyType");
    if (layout.Exists() && (enabled || disabled)) {
        Replace(layout.Part("Enable"), enabled.value_or(""));
        Replace(layout.Part("Disable"), disabled.value_or(""));
        if (!layout.Save())
            ReportUnsaved(layout.GetName());
    }
    ToAll(ST_SOFTKEY).Send();
}

int SettingsSoftkeyServlet::ShowStored(HttpRequest* request, HttpResponse* response)
{
    response->sendRedirect(PageAddress(GetName(), {{"callStates", StateLayout(request).GetName()}}).c_str());
    return 1;
}

// The factory's layout names the keys that are shown; all others are offered.
int SettingsSoftkeyServlet::Reset(HttpRequest* request, HttpResponse* response)
{
    StateLayout layout(request);
    if (!layout.Exists() || !PageUser(request).MayChange("PhoneSoftKeyType"))
        return ShowStored(request, response);
    std::vector<std::string> shown, all;
    for (const pugi::xml_node& key : layout.Part("Default").children("Key"))
        if (const std::string type = key.attribute("Type").value(); !type.empty() && type != "Empty")
            shown.push_back(type);
    for (const char* part : {"Enable", "Disable"}) {
        for (const pugi::xml_node& key : layout.Part(part).children("Key"))
            all.push_back(key.attribute("Type").value());
        layout.Part(part).remove_children();
    }
    for (const std::string& type : shown)
        layout.Part("Enable").append_child("Key").append_attribute("Type") = type.c_str();
    for (const std::string& type : all)
        if (!type.empty() && std::find(shown.begin(), shown.end(), type) == shown.end())
            layout.Part("Disable").append_child("Key").append_attribute("Type") = type.c_str();
    const bool isSaved = layout.Save();
    if (isSaved)
        ToAll(ST_SOFTKEY).Send();
    log_log(MODULE_WEB, isSaved ? 6 : 3, "Reset softkey to default %s!\n", isSaved ? "success" : "failed");
    return ShowStored(request, response);
}

extern "C" HttpServlet* createSettingsSoftkeyServlet() { return new SettingsSoftkeyServlet; }
