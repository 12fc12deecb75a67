/*
 * Supplies volume gains and audio parameters from the stored send gains and side tone.
 */
#include "BoardParameters.h"

namespace {
constexpr int kSideToneGain = 4;                // place among a device's five gains
}

bool CBoardParameters::Volume(int ippMode, int band, int step, VolumeGains& gains) const
{
    if (step < 0 || step >= kVolumeSteps)
        return false;
    // Step 15 gives 0 dB, step 0 gives -30. Only step is checked; band and ippMode must be valid
    // indexes.
    gains.rx = 2 * (step - (kVolumeSteps - 1)); // dB
    gains.tx = m_sendGains[band][ippMode];
    return true;
}

void CBoardParameters::Audio(AudioParameters& parameters) const
{
    parameters = {};
    for (auto& device : parameters.gain)
        device[kSideToneGain] = m_sideTone;
}
