/*
 * Reads the four board records at construction and finds them by IPP mode; a failed read or a mode
 * without a record ends the process.
 */
#include "BoardInfo.h"
#include <string>
#include "AudioModes.h"
#include "Streams/DriverAccess.h"

CBoardInfo::CBoardInfo()
{
    // The order must match AudioMode::board: IPP_BLUETOOTH has board 3, hence "pcm_hook".
    constexpr const char* kNames[] = {"speakerphone", "handset", "headset", "pcm_hook"};
    for (size_t i = 0; i < m_records.size(); ++i) {
        Require(bsc_query(kNames[i], &m_records[i], sizeof(BoardRecord)) == 0, "bsc_info.c");
        m_records[i].port[sizeof(BoardRecord::port) - 1] = '\0';
        m_records[i].codec[sizeof(BoardRecord::codec) - 1] = '\0';
    }
}

const BoardRecord& CBoardInfo::Record(int ippMode) const
{
    const AudioMode* mode = FindMode(&AudioMode::ipp, ippMode);
    if (!mode || mode->board < 0) {
        EngineLog(LOG_IBSC, 3, "Unknow ipp_mod %d\n", ippMode);
        Panic("bsc_info.c", ("error ipp_mode " + std::to_string(ippMode)).c_str());
    }
    return m_records[mode->board];
}
