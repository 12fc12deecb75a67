/*
 * Keeps the ring chosen for each kind of call attached to its sound file, although the setting
 * stores just a position in the sorted list of sounds. KeptKindRings notes the file names on
 * construction, its owner then adds or removes files, and the destructor turns the names into new
 * positions, stores them and sends the notice.
 */
#include "Settings/KindRings.h"
#include <algorithm>
#include "PageMedia.h"
#include "PageSettings.h"
#include "PageTools.h"
#include "PhoneNotices.h"
#include "configParser.h"

static std::vector<std::string> RingValues()
{
    // Position 0 is the default ring, so the folders' sounds count from 1.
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

std::string KindKey(int kind, const char* what) { return "AlertInfo" + std::to_string(kind) + what; }

std::string KindRingOf(const std::string& ring)
{
    const std::vector<std::string> values = RingValues();
    const auto found = std::find(values.begin(), values.end(), ring);
    // A name that is no longer in the list gives "0".
    return std::to_string(found == values.end() ? 0 : found - values.begin());
}

KeptKindRings::KeptKindRings()
{
    const std::vector<std::string> values = RingValues();
    for (int kind = 0; kind < kRingKinds; ++kind) {
        // A negative number turns huge as size_t and so fails the range test too.
        const size_t place = configParser_GetConfigInt(KindKey(kind, "Ringer"));
        m_rings.push_back(place < values.size() ? values[place] : "");
    }
}

KeptKindRings::~KeptKindRings()
{
    for (int kind = 0; kind < kRingKinds; ++kind)
        writeConfigOperate(FILE_GLOBAL, KindKey(kind, "Ringer").c_str(), KindRingOf(m_rings[kind]).c_str(), -1);
    ToAll(ST_DISTINCTIVE_RING).Send();
}
