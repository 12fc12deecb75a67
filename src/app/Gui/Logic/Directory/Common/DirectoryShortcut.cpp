#include "DirectoryShortcut.h"

#include <algorithm>
#include "Common/SearchMemory.h"
#include "LocalRecords.h"
#include "StoredList.h"
#include "configParser.h"
#include "contacts.h"

namespace NS_DIRECTORY {

constexpr int kSwitchedOff = 65535;

std::vector<CDirectoryShortcut::ItemData> CDirectoryShortcut::ReadChoice(const StoredList& choice)
{
    std::vector<ItemData> items;
    const LoadedList list = LoadList(choice);
    for (const pugi::xml_node& node : list.entries.children("item")) {
        const bool enable = node.attribute("enable").as_int() == 1;
        items.push_back({node.attribute("id_name").value(), node.attribute("display_name").value(),
                         enable ? node.attribute("priority").as_int() : kSwitchedOff, enable});
    }
    std::stable_sort(items.begin(), items.end(), ItemData::CompareVal);
    return items;
}

bool CDirectoryShortcut::LoadConfigure()
{
    m_items = ReadChoice(kFavoriteList);
    return !m_items.empty();
}

static bool IsAllowed(const std::string& directory)
{
    if (directory == "broadsoftdirectory" || directory == "networkcalllog")
        return configParser_GetConfigInt("BSFTActive") == 1;
    if (directory == "ldap")
        return configParser_GetConfigInt("LDAPSwitch") == 1;
    return directory != "remotedirectory" || Directory_IsRemoteContactConfigured();
}

bool CDirectoryShortcut::GetShortcutList(DirShortcutListData* list)
{
    if (!list)
        return false;
    ReloadConfigure();
    std::vector<DirShortcutData> shown;
    for (const ItemData& item : m_items)
        if (item.priority != kSwitchedOff && IsAllowed(item.idName))
            shown.push_back({item.idName});
    list->total = static_cast<int>(shown.size());
    return FillWindow(list->items, list->start, list->count, shown, [](const DirShortcutData& item) { return item; });
}

}
