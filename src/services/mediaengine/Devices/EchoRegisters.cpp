/*
 * Reads and writes the registers of a device's echo canceller as a flat array of whole numbers.
 * Query and Set both go through ForEachGroup, which asks the device for its format, picks the
 * matching register table and visits the groups in the caller's range. For each group they
 * exchange one Block with the driver and convert between its 1/256 units and the caller's whole
 * units. The tables hold no register numbers: a group's place follows from the sizes before it, so
 * order and sizes must match the driver.
 */
#include "EchoRegisters.h"
#include <algorithm>
#include <cerrno>
#include <iterator>
#include "Acoustics.h"

namespace {
// A run of consecutive registers that is read and written in one request. The name serves only for
// the log.
struct RegisterGroup {
    const char* name;
    int size = 1;
    // Counted from the start of the group; the registers after them are passed on unchanged.
    int q8 = 0;                                 // how many of its registers have units of 1/256
};
// 17 registers, as many as CBoardParameters::handsetTuning has values. volCompressordB, for
// example, follows four single registers and so takes 4 to 8.
constexpr RegisterGroup kHandsetEcho[] = {
    {"options"}, {"eventMask"}, {"volumedB", 1, 1}, {"gaindB", 1, 1}, {"volCompressordB", 5, 5},
    {"gainCompressordB", 5, 5}, {"minmaxERLdB", 2, 2}, {"bulkDelayDefault"},
};
// The first 19 groups fill registers 0 to 30, so hpfr takes 31 to 34. A wrong size anywhere would
// shift each group after it.
constexpr RegisterGroup kAcousticEcho[] = {
    {"options"}, {"eventMask"}, {"volumedB", 1, 1}, {"gaindB", 1, 1}, {"volCompressordB", 5, 5},
    {"gainCompressordB", 5, 5}, {"minmaxERLdB", 2, 2}, {"minmaxERLEdB", 2, 2}, {"rOutMaxSuppdB", 2, 2},
    {"sOutMaxSuppdB", 2, 2}, {"receiveBiasdB", 1, 1}, {"hlLimit", 1, 1}, {"nlWhite", 1, 1}, {"nlWhiteHl", 1, 1},
    {"nlpHl", 1, 1}, {"minSindB", 1, 1}, {"minRoutdB", 1, 1}, {"activeSindB", 1, 1}, {"activeRoutdB", 1, 1},
    {"hpfr", 4}, {"hangCountNearNLP", 2}, {"hangCountNearAdapt", 2}, {"hangCountFar", 2}, {"nlpLowLevel", 3, 3},
    {"nlpERLEbrk", 2, 2}, {"nlpAcomBrk", 2, 2}, {"nlpERLEdbltk", 2, 2}, {"nlpAcomDbltk", 2, 2},
    {"decayProfiles", 12, 12}, {"sbErl", 8, 8}, {"sbHl", 8, 8}, {"sbNl", 8, 8}, {"sbNlUpper", 8, 8}, {"sbNlHl", 8, 8},
    {"sbNlHlUpper", 8, 8}, {"erlOffset", 3, 3}, {"erlMv", 5, 5}, {"mvThresh", 5}, {"convergedThresh", 2, 2},
    {"stateInterval"}, {"toneIndex"}, {"dbg"},
};
// The sizes add up to 932, the length of CBoardParameters::handsfreeTuning. In ndm only the first
// 42 of the 50 registers have units of 1/256.
constexpr RegisterGroup kSubBandEcho[] = {
    {"options"}, {"eventMask"}, {"volumedB", 1, 1}, {"nominalVolumedB", 1, 1}, {"externalVolumedB", 1, 1},
    {"otherVolumedB", 1, 1}, {"gaindB", 1, 1}, {"nsLossdB", 4, 4}, {"extraLossdB", 1, 1}, {"bulkDelayMs"},
    {"agcr", 10, 10}, {"agcr2", 10, 10}, {"agcs", 10, 10}, {"avb", 10, 10}, {"rShaping", 10, 10}, {"asp", 10, 10},
    {"minErldB", 24, 24}, {"maxAcom_st", 24, 24}, {"maxAcom_dt", 24, 24}, {"sEqualizer", 24, 24}, {"tailLength", 24},
    {"maxDispersion", 24}, {"thrNonHarmonic", 2, 2}, {"thrAdjacent", 1, 1}, {"thrHarmonicIndices", 20},
    {"thrHarmonic", 20}, {"smootherL0", 4}, {"smootherL1", 4}, {"gen"}, {"level", 1, 1}, {"freq"}, {"dFreq"},
    {"superband"}, {"tune"}, {"suppDelta", 2, 2}, {"targetRsupp", 1, 1}, {"targetSsupp", 1, 1}, {"maxRsupp", 1, 1},
    {"maxSsupp", 1, 1}, {"speedSsupp", 3, 3}, {"speedRsupp", 3, 3}, {"serThreshold", 3, 3}, {"offsetMin", 8, 8},
    {"smootherNlp", 5}, {"smootherM", 4}, {"smootherL", 4}, {"LminInit", 1, 1}, {"LminAdapt", 1, 1},
    {"hearingThresh", 1, 1}, {"maxBackgroundNoiseLevel", 1, 1}, {"burstCount"}, {"hangCount"}, {"pushCount"},
    {"toneRcount"}, {"dbltkRcount"}, {"dbltkScount"}, {"mintrackRcount"}, {"mintrackScount"}, {"smootherErl", 2},
    {"smootherErle", 2}, {"erlActiveThresh", 1, 1}, {"erleActiveThresh", 1, 1}, {"dbltkAbsThresh", 1, 1},
    {"AcomThresh", 1, 1}, {"options2"}, {"vadThresh", 2, 2}, {"toneThresh", 2, 2}, {"logMask", 4}, {"ioMask", 4},
    {"bf_numMics"}, {"bf_mode"}, {"bf_numLookDirs"}, {"bf_numLegalLookDirs"}, {"bf_scalingExp"},
    {"bf_calibrationPad", 4, 4}, {"bf_micTailLength"}, {"bf_numBackups"}, {"bf_maxBackupTailLength"},
    {"bf_backupTrackingLevel"}, {"bf_ITcalOptions"}, {"bf_ITcalSpMask"}, {"bf_ITcalAdaptStep"},
    {"bf_ITcalAdaptCount"}, {"bf_ITcalTol", 1, 1}, {"bf_ITcalTolCount"}, {"bf_loc_options"}, {"bf_loc_spMask"},
    {"bf_loc_precEffThresh", 1, 1}, {"bf_loc_lSrpSnrThresh", 1, 1}, {"bf_loc_highSnrThresh", 1, 1},
    {"bf_loc_numSpThresh"}, {"bf_loc_numSpMaskThresh"}, {"bf_loc_fullbandLevThresh", 1, 1},
    {"bf_loc_lSrpMic1Thresh", 1, 1}, {"bf_loc_imaxHistLength"}, {"bf_loc_imaxHistThresh"}, {"bf_loc_lSrpHyst", 1, 1},
    {"bf_loc_lSrpHystIllegal", 1, 1}, {"bf_loc_fbackThresh", 1, 1}, {"bf_loc_fbackThreshIllegal", 1, 1},
    {"bf_loc_fbackCountThresh"}, {"bf_loc_gbackCountThresh"}, {"bf_loc_smootherSrp", 4},
    {"bf_loc_smootherPrecEff", 4}, {"bf_reserved", 3}, {"bf_filterCoeffs", 378}, {"infoSend"}, {"infoRecv"},
    {"extBulkDelayMs"}, {"wnr_options"}, {"wnr_ab_knob"}, {"wnr_sp_knob"}, {"wnr_thresh_ar_for_windy_ch_lo"},
    {"wnr_thresh_ar_for_windy_ch_hi"}, {"wnr_hi_pass", 50}, {"wnr_gain_boost", 10}, {"wnr_glin_limits"},
    {"nb_strong_bands"}, {"total_bands_limit_noise"}, {"bands_div"}, {"thr_det_strong_low_bands_snr3med"},
    {"thr_det_strong_hig_bands_snr3med"}, {"thr_det_strong_hig_bands_snrinst"}, {"thr_det_strong_hig_bands_snrsmo"},
    {"cnt_low_bands_sp_3med"}, {"cnt_hig_bands_sp_3med"}, {"curve_fit_error"}, {"spect_slope"}, {"spect_slope_2"},
    {"max_snr_index"}, {"snr_slope_thr"}, {"stationarity_thresh"}, {"stationarity_derivative"}, {"zero_cross"},
    {"delta_dev_thresh"}, {"wind_hangover"}, {"sd_count_down"}, {"periodicity_meas"}, {"sd_count_down_limit_1"},
    {"sd_count_down_limit_2"}, {"aec_evt_options"}, {"gain_upper_limit_lo"}, {"gain_upper_limit_hi"},
    {"frame_erle_lower_limit"}, {"frame_erle_improvement"}, {"min_frame_erle_improvement"}, {"marg_erle_improv"},
    {"significant_erle_improv"}, {"min_r_s_energ_scale_thresh"}, {"evt_adaptation"}, {"energ_above_noise_thresh"},
    {"gain_delta_thresh"}, {"ar_avg"}, {"good_bad_bands_thresh"}, {"gain_divisor_margin"}, {"ndm", 50, 42},
    {"qrx", 3}, {"fasterMinTrackers_options"}, {"fasterMinTrackers_maxSpeed"},
    {"fasterMinTrackers_fluctThresh", 1, 1}, {"check"},
};

struct RegisterMap {
    const RegisterGroup* groups;
    size_t count;
};
// The format reported by the device is the index, so the order of the rows matters.
constexpr RegisterMap kMaps[] = {               // by format of the echo canceller
    {kHandsetEcho, std::size(kHandsetEcho)},
    {kAcousticEcho, std::size(kAcousticEcho)},
    {kSubBandEcho, std::size(kSubBandEcho)},
};
// The size of bf_filterCoeffs. A larger group in a table needs a larger value here, or it would
// overrun Block::values.
constexpr int kLargestGroup = 378;

// Rounds to the nearest whole unit, halves upwards: 384, which is 1.5, gives 2, and -384 gives -1.
// The fraction is lost, so a value of 300 that is queried and set again becomes 256.
int32_t FromQ8(int32_t value) { return (value + 128) >> 8; }
// Shifts as unsigned, so that negative values and overflow do not meet the rules for signed
// shifts: -3 becomes -768.
int32_t ToQ8(int32_t value) { return static_cast<int32_t>(static_cast<uint32_t>(value) << 8); }
}

// Handed to the driver as it is. first and last are register numbers, both included, and values[0]
// belongs to first.
struct CEchoRegisters::Block {
    int32_t first, last;
    int32_t values[kLargestGroup];
};

// Calls visit(group, block, offset in the caller's data, number of its values in the caller's range).
template <class Visit>
int CEchoRegisters::ForEachGroup(int device, int count, int start, Visit visit) const
{
    int32_t format = -1;
    if (!m_endpoint.Request(EPT_QUERY_PARAMETER, device, EPTPARM_EC_FORMAT, &format)) {
        EngineLog(LOG_ICCU, 3, "query device EPTPARM_EC_FORMAT error\n");
        return -EINVAL;
    }
    // Keeps an unknown format from indexing past kMaps.
    if (format < 0 || format >= static_cast<int>(std::size(kMaps))) {
        EngineLog(LOG_ICCU, 4, "no this aec type\n");
        return -EINVAL;
    }
    const RegisterMap& map = kMaps[format];
    int first = 0;
    // The step adds the size of the group just passed before moving on, also after continue, so
    // first stays right for skipped groups.
    for (const RegisterGroup* group = map.groups; group != map.groups + map.count; first += group++->size) {
        const int offset = first - start;
        // A group that begins before start is passed over entirely, even if it reaches into the
        // range. start should therefore be the first register of a group.
        if (offset < 0)
            continue;
        if (offset >= count)
            break;
        Block block{first, first + group->size - 1, {}};
        // With the handset table, start 4 and count 7, volCompressordB has offset 0 and 5 values,
        // gainCompressordB offset 5 and min(5, 2) = 2 values, and minmaxERLdB at offset 10 ends
        // the loop. A failed visit stops the walk with -1; groups already visited keep their
        // effect.
        if (!visit(*group, block, offset, std::min(group->size, count - offset)))
            return -1;
    }
    return 0;
}

// Reads whole groups but copies only the registers in the caller's range, so data needs room for
// count values and no more. After a failure it holds the groups read so far.
int CEchoRegisters::Query(int device, int32_t* data, int count, int start) const
{
    return ForEachGroup(device, count, start, [&](const RegisterGroup& group, Block& block, int offset, int used) {
        if (!m_endpoint.Request(EPT_QUERY_PARAMETER, device, EPTPARM_EC_REGISTERS, &block)) {
            EngineLog(LOG_ICCU, 3, "query reg %s error\n", group.name);
            return false;
        }
        for (int i = 0; i < used; ++i)
            data[offset + i] = i < group.q8 ? FromQ8(block.values[i]) : block.values[i];
        return true;
    });
}

// Writes group by group, so after a failure the earlier groups have their new values already.
int CEchoRegisters::Set(int device, const int32_t* data, int count, int start) const
{
    return ForEachGroup(device, count, start, [&](const RegisterGroup& group, Block& block, int offset, int used) {
        // The driver writes whole groups, so registers outside the caller's range are read first and written back.
        const bool isWhole =
            used == group.size || m_endpoint.Request(EPT_QUERY_PARAMETER, device, EPTPARM_EC_REGISTERS, &block);
        // Converts only the caller's values. The others stay as the driver gave them, so their
        // fractions survive.
        for (int i = 0; i < used; ++i)
            block.values[i] = i < group.q8 ? ToQ8(data[offset + i]) : data[offset + i];
        if (isWhole && m_endpoint.Request(EPT_SET_PARAMETER, device, EPTPARM_EC_REGISTERS, &block))
            return true;
        EngineLog(LOG_ICCU, 3, "set reg %s error\n", group.name);
        return false;
    });
}
