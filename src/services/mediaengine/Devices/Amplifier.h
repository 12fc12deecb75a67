// The loudspeaker's amplifier switch, on the phones that have one.
#pragma once

class CAmplifier {
public:
    explicit CAmplifier(int hardwareVersion);
    ~CAmplifier();
    CAmplifier(const CAmplifier&) = delete;

    int Get() const;                            // 0, 1, or -EFAULT

    // ---- Not called in this phone

    int Set(bool on);                           // 0, or -EFAULT without a switch

private:
    int m_device = -1;
    unsigned long m_request = 0;
    int m_on = 0;
};
