// "/dev/ept0": the requests of the DSP endpoint. Each open descriptor has an endpoint of its own.
#include "DeviceFile.h"
#include "SoftEndpoint.h"
#include "WordRequests.h"
#include "standin.h"

namespace {

using Endpoint = CSoftEndpoint;

int CreateStream(Endpoint& endpoint, Words w)
{
    const int id = endpoint.CreateStream(*At<stream_parm>(w[1]));
    if (id < 0)
        return id;
    *At<int32_t>(w[0]) = id;
    return 0;
}

int SetCallback(Endpoint& endpoint, Words w)
{
    endpoint.Events().SetCallback(reinterpret_cast<EptCallback>(w[1]));
    return 0;
}

int PlayRing(Endpoint& endpoint, Words w, bool first)
{
    return endpoint.PlayRingPacket(Int(w[0]), At<uint8_t>(w[1]), w[2], first, w[3] != 0);
}

int ReadEvent(Endpoint& endpoint, Words w)
{
    return endpoint.Events().Wait(const_cast<uintptr_t*>(w)) ? 0 : -ESHUTDOWN;
}

// Requests 0xc0044500 + number. The letters of addresses say what is recorded of them: 'v' the first value, 's' codec,
// packet time and mode of a stream block, 't' direction and duration of a tone, 'a' nothing.
const WordRequest<Endpoint> kRequests[] = {
    {0x00, "nnn",   [](Endpoint& e, Words)   { return e.Start(); }},
    {0x01, "nnv",   [](Endpoint& e, Words w) { return e.SetParameter(Int(w[0]), Int(w[1]), At<int32_t>(w[2])); }},
    {0x05, "vsn",   CreateStream},
    {0x06, "ns",    [](Endpoint& e, Words w) { return e.ModifyStream(Int(w[0]), *At<stream_parm>(w[1])); }},
    {0x07, "=",     [](Endpoint& e, Words w) { return e.DeleteStream(Int(w[0])); }},
    {0x08, "nn",    [](Endpoint& e, Words w) { return e.Attach(Int(w[0]), Int(w[1]), true); }},
    {0x09, "nn",    [](Endpoint& e, Words w) { return e.Attach(Int(w[0]), Int(w[1]), false); }},
    {0x0a, "nnnnn", [](Endpoint& e, Words w) { return e.Join(Int(w[0]), Int(w[1]), w[4] != 0); }},
    {0x0b, "nnt",   [](Endpoint& e, Words w) { return e.PlayTone(Int(w[0]), Int(w[1]), *At<EptTone>(w[2])); }},
    {0x0c, "n.",    SetCallback},
    {0x12, "na",    [](Endpoint& e, Words w) { return e.ConfigureTone(Int(w[0]), *At<EptToneProfile>(w[1])); }},
    {0x1b, "=",     [](Endpoint& e, Words)   { return e.Stop(); }},
};
const WordRequest<Endpoint> kUnrecorded[] = {
    {0x03, "nna",   [](Endpoint& e, Words w) { return e.QueryParameter(Int(w[0]), Int(w[1]), At<int32_t>(w[2])); }},
    {0x04, "nna",   [](Endpoint& e, Words w) { return e.QueryStream(Int(w[0]), Int(w[1]), At<void>(w[2])); }},
    {0x15, ".",     ReadEvent},
    {0x16, "nann",  [](Endpoint& e, Words w) { return PlayRing(e, w, true); }},
    {0x17, "nann",  [](Endpoint& e, Words w) { return PlayRing(e, w, false); }},
};

std::vector<int> RecordedNumbers(char letter, uintptr_t word)
{
    const auto* parm = At<stream_parm>(word);
    const auto* tone = At<EptTone>(word);
    switch (letter) {
        case '=':
        case 'n': return {Int(word)};
        case 'v': return {*At<int32_t>(word)};
        case 's': return {parm->codec, parm->packetTime, parm->cnxMode};
        case 't': return {tone->direction, tone->duration};
        default: return {};
    }
}

class CEndpointDevice : public CDeviceFile {
public:
    int Ioctl(unsigned long request, uintptr_t argument) override
    {
        if ((request & 0xFF00) != 0x4500)
            return CDeviceFile::Ioctl(request, argument);
        const auto number = static_cast<uint8_t>(request);
        if (const auto* known = FindRequest(kUnrecorded, number))
            return Answer(*known, m_endpoint, argument);
        const auto* known = FindRequest(kRequests, number);
        const int result = known ? Answer(*known, m_endpoint, argument) : 0;
        const int error = errno;
        Record(number, known, argument);
        errno = error;
        return result;
    }

    void Close() override { m_endpoint.Stop(); }

private:
    static void Record(uint8_t number, const WordRequest<Endpoint>* request, const uintptr_t& argument)
    {
        std::string text;
        if (const Words words = request ? WordsOf(*request, argument) : nullptr)
            for (int i = 0; request->words[i]; ++i)
                for (const int number : RecordedNumbers(request->words[i], words[i]))
                    text += " " + std::to_string(number);
        standin_record("ept0 %02x%s", number, text.c_str());
    }

    Endpoint m_endpoint;
};

const DeviceRegistration kEndpoint("/dev/ept0", OpenDeviceFile<CEndpointDevice>);

}
