// The audio board: "/dev/bsc" knows how it is wired, "/dev/amxr" joins its ports with those of the endpoint.
#include <algorithm>
#include <mutex>
#include <set>
#include <vector>
#include "DeviceFile.h"
#include "FindRow.h"
#include "WordRequests.h"
#include "ept.h"
#include "messageData.h"
#include "standin.h"

namespace {

// Each row leads from the name of a part to its mixer port and its codec. The codec names must
// stay among those that CAudioHal::FindCodec accepts.
const struct { const char *id, *port, *codec; } kBoard[] = {
    {"speakerphone", "audio.hf",  "codec1"},
    {"handset",      "audio.hs",  "codec2"},
    {"headset",      "audio.hd",  "codec3"},
    {"pcm_hook",     "audio.pcm", "codec4"},
};

// Answers from kBoard alone and keeps no state, so it needs no lock. A query for "handset" yields
// port "audio.hs" and codec "codec2".
class CBoardDriver : public CDeviceFile {
public:
    int Query(const BoardRequest& request)
    {
        const auto* part = FindRow(kBoard, textOf(request.name));
        // A negative length must stop here: as a size_t it would be huge, and the whole record
        // would be copied.
        if (!part || request.length <= 0)
            return -EINVAL;
        BoardRecord record = {};
        // The record starts zeroed and the last byte is left out of each copy, so both names end
        // in a NUL.
        strncpy(record.port, part->port, sizeof record.port - 1);
        strncpy(record.codec, part->codec, sizeof record.codec - 1);
        record.inputBits = record.outputBits = 1;
        // A shorter buffer gets only the start of the record; in a longer one the rest stays as it
        // was.
        memcpy(request.data, &record, std::min<size_t>(request.length, sizeof record));
        return 0;
    }
};

// The name takes up the first four words, the address follows.
const WordRequest<CBoardDriver> kBoardRequests[] = {
    {0xc0244282, "....a", [](CBoardDriver& driver, Words w) { return driver.Query(RecordAt<BoardRequest>(w)); }},
};

// Ports live in m_ports and their number is the position plus 1. Entries are never removed or
// moved, so a number stays valid as long as the object. Links have a direction: 1 to 2 is not 2 to
// 1.
class CMixerDriver : public CDeviceFile {
public:
    // Ports are numbered from 1 on as they are asked for.
    int FindPort(const DeviceName& port)
    {
        std::lock_guard lock(m_mutex);
        const std::string name = textOf(port.name);
        // A known name gets its old number again. For a new one the search ends at the end of the
        // list, so with two ports known the answer is 3. The number is worked out before
        // push_back, which may invalidate the iterator.
        const auto found = std::find(m_ports.begin(), m_ports.end(), name);
        *port.id = static_cast<int32_t>(found - m_ports.begin()) + 1;
        if (found == m_ports.end())
            m_ports.push_back(name);
        return 0;
    }

    int Connect(int source, int destination)
    {
        std::lock_guard lock(m_mutex);
        // Record also checks both numbers, so a bad one leaves neither a line nor a link.
        if (!Record("connect", source, destination))
            return -EINVAL;
        // Connecting the same pair again succeeds but adds nothing to the set, so a single
        // Disconnect undoes both.
        m_links.insert({source, destination});
        return 0;
    }

    int Disconnect(int source, int destination)
    {
        std::lock_guard lock(m_mutex);
        if (!Record("disconnect", source, destination))
            return -EINVAL;
        // The attempt has been recorded by now, even if the two ports were not linked and the
        // answer is -ENOENT.
        return m_links.erase({source, destination}) == 1 ? 0 : -ENOENT;
    }

private:
    // The caller must hold m_mutex, since this reads m_ports.
    bool Record(const char* action, int source, int destination) const
    {
        const auto isPort = [this](int id) { return id >= 1 && id <= static_cast<int>(m_ports.size()); };
        if (!isPort(source) || !isPort(destination))
            return false;
        // Names are recorded instead of numbers, so the line does not depend on the order in which
        // the ports were asked for.
        standin_record("amxr %s %s %s", action, m_ports[source - 1].c_str(), m_ports[destination - 1].c_str());
        return true;
    }

    std::mutex m_mutex;
    std::vector<std::string> m_ports;
    std::set<std::pair<int, int>> m_links;
};

// Connect gets three words, but the third is not used.
const WordRequest<CMixerDriver> kMixerRequests[] = {
    {0x80244d30, "....a", [](CMixerDriver& driver, Words w) { return driver.FindPort(RecordAt<DeviceName>(w)); }},
    {0x800c4d35, "nnn",   [](CMixerDriver& driver, Words w) { return driver.Connect(Int(w[0]), Int(w[1])); }},
    {0x80084d36, "nn",    [](CMixerDriver& driver, Words w) { return driver.Disconnect(Int(w[0]), Int(w[1])); }},
};

const DeviceRegistration kDrivers[] = {
    {"/dev/bsc", OpenDeviceFile<CWordDevice<CBoardDriver, kBoardRequests>>},
    {"/dev/amxr", OpenDeviceFile<CWordDevice<CMixerDriver, kMixerRequests>>},
};

}
