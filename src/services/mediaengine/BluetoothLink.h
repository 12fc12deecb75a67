#pragma once
class CVoiceApi;

// Sound path to a Bluetooth headset, asked for at the system's Bluetooth audio service.
class CBluetoothLink {
public:
    explicit CBluetoothLink(CVoiceApi& voice) : m_vVoice(voice) {}
    ~CBluetoothLink();
    CBluetoothLink(const CBluetoothLink&) = delete;

    void Set();
    void Unset();

private:
    CVoiceApi& m_vVoice;
    int m_vService = -1;
    int m_vStream = -1;
};
