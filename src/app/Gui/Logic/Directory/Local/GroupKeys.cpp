/*
 * Keeps keys for local groups on their group when the group list changes. A key stores the group's
 * place in the list, so MoveKeys looks up the old place in before and lets PlaceOf find it in now.
 * This is done for the line keys, the idle screen and each module.
 */
#include "GroupKeys.h"

#include <algorithm>
#include <cstdlib>
#include "DssKeyTypes.h"
#include "KeyStore.h"
#include "etlMessage.h"
#include "messages.h"

namespace NS_DIRECTORY {

using Groups = std::vector<StoredGroup>;

// Finds the group by its name, since an import changes ids, else by its id, since it may have been renamed.
static int PlaceOf(const StoredGroup& group, const Groups& groups)
{
    auto found = std::find_if(groups.begin(), groups.end(), [&](auto& other) { return other.name == group.name; });
    if (found == groups.end())
        found = std::find_if(groups.begin(), groups.end(), [&](auto& other) { return other.id == group.id; });
    // -1 marks a group that no longer exists.
    return found == groups.end() ? -1 : static_cast<int>(found - groups.begin());
}

static void MoveKeys(KeySet set, int module, uint32_t area, const Groups& before, const Groups& now)
{
    std::string changed;                        // a byte for each key, its index from 1
    CKeyStore keys(set, module);
    keys.Load();
    for (int i = 0; i < keys.GetCount(); ++i) {
        StoredKey key = keys.GetKey(i);
        // With All, Friends, Work before and All, Work now, "2" becomes "1" and "1" becomes "-1".
        // A stored -1 turns into a huge number here, so the check below skips that key from then
        // on.
        const size_t place = static_cast<size_t>(atoi(key.line.c_str()));
        if (key.type != DSSKEY_LOCALGROUP || place >= before.size())
            continue;
        key.line = std::to_string(PlaceOf(before[place], now));
        if (keys.SetKey(i, key))
            changed += static_cast<char>(i + 1);
    }
    // Sent only after the keys are saved, so a receiver that reads them again finds the new
    // places. Module -1 is sent as 0.
    if (!changed.empty() && keys.Save())
        msgBroadpostThreadMsgEx(BROAD_MSG_CONFIG_CHANGE, area, std::max(module, 0), static_cast<int>(changed.size()),
                                changed.data());
}

void MoveGroupKeys(const Groups& before, const Groups& now)
{
    constexpr int kModules = 6;
    MoveKeys(KEYS_OF_LINES, -1, ST_DSSKEY, before, now);
    MoveKeys(KEYS_OF_IDLE_SCREEN, -1, ST_PROGRAMKEY, before, now);
    for (int module = 0; module < kModules; ++module)
        MoveKeys(KEYS_OF_MODULE, module, ST_EXPKEY, before, now);
}

}
