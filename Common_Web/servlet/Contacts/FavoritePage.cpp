#include <algorithm>
#include <cstdlib>
#include "FindRow.h"
#include "StoredList.h"
#include "WebPage.h"
#include "configParser.h"

struct _contactGroup {                          // a directory
    std::string displayName;
    bool enable = false;
    std::string priority;                       // from 1; "" while it is off
    std::string id;
};
using Groups = std::vector<_contactGroup>;

struct FavoriteFile {
    const StoredList& list;
    const char* level;
    const char *enabledLoop, *disabledLoop, *enabled, *disabled;        // loops of the template; form fields
};
static constexpr FavoriteFile kFiles[] = {
    {kFavoriteList, "SettingFavoriteTable", "enabledLoop", "disabledLoop", "enabled", "disabled"},
    {kSearchList, "SettingSearchTable", "enabledSearchLoop", "disabledSearchLoop", "searchenabled", "searchdisabled"}};

class ContactsFavoriteServlet final : public WebPage {
public:
    ContactsFavoriteServlet()
        : WebPage({"contacts-favorite", "contacts-favorite",
                   {{"FeaturesRecentCallEnable"}},
                   {},
                   {"SettingFavoriteTable", "SettingSearchTable"}},
                  {{"load", &ContactsFavoriteServlet::loadConfig},
                   {"write", &ContactsFavoriteServlet::writeConfig, CHANGES}})
    {
    }

private:
    bool FillPage(HttpRequest* request, TMPL_varlist* list) override;
    void StoreMore(HttpRequest* request) override;
};

static std::string GetDisplayNameByID(const std::string& id)
{
    static constexpr struct { const char *id, *name; } kNames[] = {
        {"history", "History"},
        {"networkcalllog", "Network Calllog"},
        {"broadsoftcalllog", "Network Calllog"},
        {"localdirectory", "Local Contacts"},
        {"remotedirectory", "Remote Phone Book"},
        {"ldap", "LDAP"},
        {"broadsoftdirectory", "Network Directories"},
        {"local_directory_search", "Local Contacts"},
        {"calllog_search", "History"},
        {"remote_directory_search", "Remote Phonebook"},
        {"ldap_search", "LDAP"}};
    const auto* row = FindRow(kNames, id);
    return row ? row->name : "";
}

// Directories of a server whose features are off are not shown, and stay unchanged in the file.
static bool IsHidden(const std::string& id)
{
    static constexpr const char* kIds[] = {"broadsoftcalllog", "broadsoftdirectory", "networkcalllog",
                                           "BroadSoft_directory_search"};
    return configParser_GetConfigInt("BSFTActive") == 0 &&
           std::find(std::begin(kIds), std::end(kIds), id) != std::end(kIds);
}

static Groups getContactGroupLists(const pugi::xml_node& list)
{
    Groups groups;
    for (const pugi::xml_node& item : list.children("item")) {
        const auto text = [&](const char* name) { return std::string(item.attribute(name).value()); };
        const std::string name = text("display_name"), id = text("id_name");
        groups.push_back({name.empty() ? GetDisplayNameByID(id) : name, text("enable") == "1", text("priority"), id});
    }
    return groups;
}

static void getLoops(Groups groups, TMPL_loop*& enabled, TMPL_loop*& disabled)
{
    const auto place = [](const _contactGroup& group) { return group.enable ? atoi(group.priority.c_str()) : 0; };
    std::stable_sort(groups.begin(), groups.end(),
                     [=](const _contactGroup& a, const _contactGroup& b) { return place(a) < place(b); });
    for (const _contactGroup& group : groups) {
        TMPL_loop*& loop = group.enable ? enabled : disabled;
        if (!IsHidden(group.id))
            loop = AddRow(loop, {{"selValue", group.id}, {"selName", group.displayName}});
    }
}

bool ContactsFavoriteServlet::FillPage(HttpRequest*, TMPL_varlist* list)
{
    for (const FavoriteFile& file : kFiles) {
        TMPL_loop *enabled = nullptr, *disabled = nullptr;
        getLoops(getContactGroupLists(LoadList(file.list).entries), enabled, disabled);
        TMPL_add_loop(list, file.enabledLoop, enabled);
        TMPL_add_loop(list, file.disabledLoop, disabled);
    }
    return true;
}

// Returns the directories in the order of the form, followed by those that it did not show.
static Groups getListFromPage(HttpRequest* request, const FavoriteFile& file, Groups stored)
{
    Groups groups;
    for (const bool enable : {false, true}) {
        const char** ids = request->getParameterValues(enable ? file.enabled : file.disabled);
        int place = 0;
        for (; ids && *ids; ++ids) {
            const auto known =
                std::find_if(stored.begin(), stored.end(), [=](const auto& group) { return group.id == *ids; });
            if (known == stored.end())
                continue;
            groups.push_back({known->displayName, enable, enable ? std::to_string(++place) : "", known->id});
            stored.erase(known);
        }
    }
    groups.insert(groups.end(), stored.begin(), stored.end());
    return groups;
}

static void setContactGroupLists(pugi::xml_node list, const Groups& groups)
{
    list.remove_children();
    for (const _contactGroup& group : groups) {
        pugi::xml_node item = list.append_child("item");
        item.append_attribute("id_name") = group.id.c_str();
        item.append_attribute("display_name") = group.displayName.c_str();
        item.append_attribute("priority") = group.priority.c_str();
        item.append_attribute("enable") = group.enable ? "1" : "0";
    }
}

void ContactsFavoriteServlet::StoreMore(HttpRequest* request)
{
    for (const FavoriteFile& file : kFiles) {
        const auto isChanged = [&](const char* list) { return ChangedText(request, list, file.level).has_value(); };
        const auto store = [&](pugi::xml_node list) {
            setContactGroupLists(list, getListFromPage(request, file, getContactGroupLists(list)));
        };
        if ((isChanged(file.enabled) || isChanged(file.disabled)) && ChangeList(file.list, store) == LIST_NOT_WRITTEN)
            ReportUnsaved(file.list.path);
    }
    ToAll(ST_FAVORITE_CONFIG).Send();
    ToAll(ST_SUPERSEARCH).Send();
}

extern "C" HttpServlet* createContactsFavoriteServlet() { return new ContactsFavoriteServlet; }
