// "/dev/ept0", the DSP endpoint, and the thread "eptMsg" that hands its events to the registered callbacks.
// Any thread may send requests.
#pragma once
#include <thread>
#include "DriverAccess.h"

class CEndpoint {
public:
    CEndpoint() = default;
    ~CEndpoint() { Close(); }
    CEndpoint(const CEndpoint&) = delete;

    bool Open();                                // a second call changes nothing
    bool Close();

    template <class... Value>
    bool Request(EndpointRequest request, Value... values) const
    {
        return RequestWords(m_device, request, values...) == 0;
    }
    bool DeleteStream(int id) const { return DeviceRequest(m_device, EPT_DELETE_STREAM, id) == 0; }

private:
    void ept_event_thread() const;

    int m_device = -1;
    std::thread m_events;
};
