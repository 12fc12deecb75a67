#pragma once
#include <cstddef>
#include <cstdint>
#include <vector>

// Sound path to a Bluetooth headset, asked for at the system's Bluetooth audio service.
class CBluetoothLink {
public:
    CBluetoothLink() = default;
    ~CBluetoothLink() { Close(); }
    CBluetoothLink(const CBluetoothLink&) = delete;

    void Set();
    void Unset();

private:
    using Message = std::vector<uint8_t>;

    bool Connect();
    bool SetUp();
    void Close();

    // The steps of the set-up: 0, or an errno value.
    int GetCapabilities();
    int Open();
    int Configure();
    int StartStream();

    int Send(const Message& message) const;
    int Receive(int name, size_t maximum, Message& message) const;
    int ReceiveStream();

    int m_service = -1;
    int m_stream = -1;     // the headset's sound, passed by the service
    int m_mtu = 0;
};
