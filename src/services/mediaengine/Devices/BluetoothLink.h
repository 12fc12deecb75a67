// Sound path to a Bluetooth headset, set up by the system's Bluetooth audio service. Each of its answers may take
// seconds, so the link connects on a thread of its own; until then the call stays on its previous device.
#pragma once
#include <atomic>
#include <cstddef>
#include <cstdint>
#include <thread>
#include <vector>

class CVoiceApi;

class CBluetoothLink {
public:
    explicit CBluetoothLink(CVoiceApi& voice) : m_voice(voice) {}
    ~CBluetoothLink() { Close(); }
    CBluetoothLink(const CBluetoothLink&) = delete;

    void Set();
    void Unset();                               // also while connecting

private:
    using Message = std::vector<uint8_t>;

    bool Connect();
    bool ConnectHeadset();
    bool SetUp();
    void StopConnecting();
    void Close();

    // The steps of the set-up: 0, or a negative errno value.
    int GetCapabilities();
    int Open();
    int Configure();
    int StartStream();

    int Send(const Message& message) const;
    int Receive(int name, size_t maximum, Message& message) const;
    int ReceiveStream();

    CVoiceApi& m_voice;
    std::thread m_connectThread;
    std::atomic<bool> m_hasFailed{false};
    int m_service = -1;
    int m_stream = -1;                          // the headset's sound, passed by the service
    int m_mtu = 0;
};
