/*
 * Fits the talk screen's soft keys to the user's layout. ApplyLayout loads the file named in the
 * state, picks the entry of that call state, removes the keys under "Disable" and lets Arrange
 * sort those under "Enable". A key matches by its type alone. A missing entry gives empty nodes in
 * which no key is found, so nothing is removed or moved.
 */
#include "SoftKeyLayout.h"
#include <algorithm>
#include "StoredList.h"
#include "configParser.h"

static pugi::xml_node FindKey(const pugi::xml_node& list, const TalkKey& key)
{
    return list.find_child_by_attribute("Key", "Type", key.type.c_str());
}

static int PlaceOf(const pugi::xml_node& shown, const TalkKey& key)
{
    // The key must be in the list, or the count would run past its end; Arrange filters with
    // FindKey first.
    return static_cast<int>(std::distance(shown.begin(), pugi::xml_node_iterator(FindKey(shown, key))));
}

// Puts the keys that the layout names into its order. Others, such as the keys of a second call, keep their places.
static void Arrange(std::vector<TalkKey>& keys, const pugi::xml_node& shown)
{
    std::vector<TalkKey> chosen;
    std::copy_if(keys.begin(), keys.end(), std::back_inserter(chosen),
                 [&](const TalkKey& key) { return FindKey(shown, key); });
    std::stable_sort(chosen.begin(), chosen.end(),
                     [&](const TalkKey& a, const TalkKey& b) { return PlaceOf(shown, a) < PlaceOf(shown, b); });
    auto next = chosen.begin();
    // Only the places of chosen keys are refilled: A X B with the layout B, A becomes B X A.
    for (TalkKey& key : keys)
        if (FindKey(shown, key))
            key = *next++;
}

void ApplyLayout(std::vector<TalkKey>& keys, const std::string& state)
{
    if (state.empty() || configParser_GetConfigInt("CustomSoftkeySwitch") != 1)
        return;
    const size_t colon = state.find(':');
    const std::string path = "/config/softkey/" + state.substr(0, colon);
    const LoadedList states = LoadList(ListAt(kSoftKeyList, path));
    const pugi::xml_node layout = states.entries.child(state.substr(colon + 1).c_str());
    const pugi::xml_node shown = layout.child("Enable"), hidden = layout.child("Disable");
    const auto isHidden = [&](const TalkKey& key) {             // the key that ends a call stays
        return key.action != TALK_ACTION_CANCEL && FindKey(hidden, key);
    };
    // Hiding comes first, so a key named in both lists is gone before the sorting.
    keys.erase(std::remove_if(keys.begin(), keys.end(), isHidden), keys.end());
    Arrange(keys, shown);
}
