/*
 * Translates between ring names and the numbers stored for each kind of call. Every lookup lists
 * the folders anew, so CAlertRingKeeper can note names under the old numbering and store them
 * under the new one.
 */
#include "AlertRings.h"
#include <algorithm>
#include "CommonAPI.h"
#include "configParser.h"
#include "etlMessage.h"
#include "messages.h"

// In the order in which the phone numbers them when a call asks for a ring
static std::vector<std::string> RingValues()
{
    // The default ring takes place 0; with two resource rings, the first "Config:" ring gets 3.
    std::vector<std::string> values = {"default-ring.wav"};
    for (const auto& [folder, prefix] : {std::pair("/phone/resource/sysdata/sound/", "Resource:"),
                                         std::pair("/data/userdata/sound/", "Config:")}) {
        std::list<std::string> names;
        CommonAPI_FindFilesInDirectory(&names, folder, ".wav,.WAV", false, false);
        for (const std::string& name : names)
            values.push_back(prefix + name);
    }
    return values;
}

std::string AlertKey(int kind, const char* what) { return "AlertInfo" + std::to_string(kind) + what; }

std::string AlertRingValue(const std::string& ring)
{
    const std::vector<std::string> values = RingValues();
    const auto found = std::find(values.begin(), values.end(), ring);
    return std::to_string(found == values.end() ? 0 : found - values.begin());
}

CAlertRingKeeper::CAlertRingKeeper()
{
    const std::vector<std::string> values = RingValues();
    for (int kind = 0; kind < kAlertRings; ++kind) {
        // A negative number turns into a huge size_t and so counts as out of range.
        const size_t place = configParser_GetConfigInt(AlertKey(kind, "Ringer"));
        m_rings.push_back(place < values.size() ? values[place] : "");
    }
}

CAlertRingKeeper::~CAlertRingKeeper()
{
    bool hasMoved = false;
    // A ring deleted meanwhile is not found and becomes 0, the default ring.
    for (int kind = 0; kind < kAlertRings; ++kind)
        hasMoved |= configParser_SetConfigString(AlertKey(kind, "Ringer"), AlertRingValue(m_rings[kind])) == 1;
    if (hasMoved)
        msgBroadpostThreadMsg(BROAD_MSG_CONFIG_CHANGE, ST_DISTINCTIVE_RING, 0);
}
