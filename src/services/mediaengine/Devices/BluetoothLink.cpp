/*
 * Connects a headset by talking to the Bluetooth audio service over a local socket. Set opens the
 * socket and starts a thread that runs the steps of SetUp, each a request with its answers, and
 * then switches the voice to the stream descriptor received in the last step. Unset stops that
 * thread, takes the voice off the headset and closes both descriptors. The thread uses m_service
 * and m_stream without a lock, which works because Close joins it before it touches them. Set and
 * Unset have no lock between them either, so they must not overlap.
 */
#include "BluetoothLink.h"
#include <poll.h>
#include <sys/socket.h>
#include <sys/un.h>
#include <unistd.h>
#include <cerrno>
#include <chrono>
#include <cstdio>
#include <cstring>
#include <iterator>
#include <thread>
#include "AudioModes.h"
#include "EngineLog.h"
#include "FindRow.h"
#include "VoiceApi.h"

namespace {
constexpr int kReplyTime = 10000;               // ms
constexpr int kSampleRate = 8000;
constexpr std::chrono::milliseconds kTimeToClose{100};
// The leading zero byte puts the name in Linux's abstract namespace, where no file exists for it.
constexpr char kServicePath[] = "\0/org/bluez/audio";

// Messages begin with type, name and their whole length (16 bits, little-endian).
enum MessageType { BT_REQUEST, BT_RESPONSE, BT_INDICATION, BT_ERROR };
// The values travel as the second byte of a message, so their order is part of the protocol.
enum MessageName {
    GET_CAPABILITIES, OPEN, SET_CONFIGURATION, NEW_STREAM, START_STREAM, STOP_STREAM, SUSPEND_STREAM, RESUME_STREAM,
    CONTROL
};
constexpr struct { MessageName id; const char* name; } kNames[] = {
    {GET_CAPABILITIES, "BT_GET_CAPABILITIES"}, {OPEN,          "BT_OPEN"},
    {SET_CONFIGURATION, "BT_SET_CONFIGURATION"}, {NEW_STREAM,  "BT_NEW_STREAM"},
    {START_STREAM,     "BT_START_STREAM"},     {STOP_STREAM,   "BT_STOP_STREAM"},
    {SUSPEND_STREAM,   "BT_SUSPEND_STREAM"},   {RESUME_STREAM, "BT_RESUME_STREAM"},
    {CONTROL,          "BT_CONTROL"},
};
constexpr size_t kHeader = 4;
constexpr size_t kAddresses = 18 + 18 + 128;    // source, destination and object path; empty lets the service choose
constexpr size_t kReplyMax = 512;

enum { TRANSPORT_SCO = 1, CONNECT_AUTOMATICALLY = 1, ANY_ENDPOINT = 64, LOCK_BOTH_WAYS = 3 };
constexpr uint8_t kCodecLength = 9;

// Builds header, zero bytes and rest, then fills in the length. GET_CAPABILITIES has 4 + 164 + 3 =
// 171 bytes, so its length bytes are 171 and 0.
std::vector<uint8_t> RequestOf(MessageName name, size_t emptyBytes, std::initializer_list<uint8_t> rest)
{
    std::vector<uint8_t> message(kHeader + emptyBytes);
    message.insert(message.end(), rest);
    message[0] = BT_REQUEST;
    message[1] = name;
    message[2] = message.size();
    message[3] = message.size() >> 8;
    return message;
}

int Failure(int error, const char* text)
{
    EngineLog(LOG_IMSC, 3, "%s", text);
    return error;
}

bool WaitReadable(int fd)
{
    pollfd ready{fd, POLLIN, 0};
    // Also true when the connection is closed or shut down; the read that follows then reports it.
    return poll(&ready, 1, kReplyTime) > 0;
}
}

void CBluetoothLink::Set()
{
    EngineLog(LOG_IMSC, 5, "vpm set bt mode\n");
    // A failed attempt leaves its descriptors open and its thread unjoined. Close clears both,
    // since a thread object that is still joinable must not be assigned to.
    if (m_hasFailed)
        Close();
    if (m_service >= 0) {
        EngineLog(LOG_IMSC, 4, "Aready connect %d\n", m_service);
        return;
    }
    if (!Connect()) {
        EngineLog(LOG_IMSC, 3, "Cant connect server\n");
        return;
    }
    m_connectThread = std::thread([this] {
        if (ConnectHeadset())
            return;
        shutdown(m_service, SHUT_RDWR);         // makes the service release the headset
        m_hasFailed = true;                     // set before logging, since a reader of the log may retry at once
        EngineLog(LOG_IMSC, 3, "Setup bt failed\n");
    });
}

bool CBluetoothLink::ConnectHeadset()
{
    if (!SetUp())
        return false;
    // Read after the set-up, which may take seconds, so that a mode chosen meanwhile is the one
    // restored.
    const int before = m_voice.Mode();
    const PcmParameters pcm{m_stream, m_stream, m_mtu, kSampleRate};
    if (m_voice.SetMode(IPP_BLUETOOTH, &pcm) == 0)
        return true;
    // Needed because a failing SetMode has still changed the mode.
    m_voice.SetMode(before);                    // the call continues on its previous device
    return false;
}

void CBluetoothLink::Unset()
{
    EngineLog(LOG_IMSC, 5, "vpm unset bt mode\n");
    if (m_service < 0)
        return;
    // Comes first, because only after the join is it settled whether the headset was reached. An
    // attempt cut short ends with m_hasFailed set, and the voice then keeps its mode.
    StopConnecting();
    if (!m_hasFailed) {
        m_voice.SetMode(IPP_NONE);
        // Still possible after StopConnecting, which shuts down only the reading side. For the
        // same reason no answer is awaited.
        Send(RequestOf(SUSPEND_STREAM, 0, {}));
    }
    Close();
    std::this_thread::sleep_for(kTimeToClose);
}

// Shuts down reading, so that the thread stops waiting for an answer of the service.
void CBluetoothLink::StopConnecting()
{
    if (!m_connectThread.joinable())
        return;
    // Wakes a waiting Receive, which then gets 0 bytes and fails. A change of mode already under
    // way is not interrupted; the join waits for it.
    shutdown(m_service, SHUT_RD);
    m_connectThread.join();
}

void CBluetoothLink::Close()
{
    StopConnecting();
    // Reset only after the join, since the thread may set it until then.
    m_hasFailed = false;
    for (int* fd : {&m_stream, &m_service}) {
        if (*fd >= 0)
            close(*fd);
        *fd = -1;
    }
}

bool CBluetoothLink::Connect()
{
    const int fd = socket(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0);
    if (fd < 0) {
        EngineLog(LOG_IMSC, 3, "Cannot open socket: %s (%d)\n", strerror(errno), errno);
        return false;
    }
    sockaddr_un address{};
    address.sun_family = AF_UNIX;
    // Copies the zero bytes at both ends too. The address is passed at full size, so the zeros
    // that fill sun_path count as part of the abstract name.
    memcpy(address.sun_path, kServicePath, sizeof(kServicePath));
    if (connect(fd, reinterpret_cast<const sockaddr*>(&address), sizeof(address)) != 0) {
        EngineLog(LOG_IMSC, 3, "connect() failed: %s (%d)\n", strerror(errno), errno);
        close(fd);
        return false;
    }
    EngineLog(LOG_IMSC, 5, "Connect success fd %d\n", fd);
    m_service = fd;
    return true;
}

bool CBluetoothLink::SetUp()
{
    // The order is fixed: each step reads its own answers to the end, because Receive takes the
    // next message and rejects one of another name.
    constexpr struct { int (CBluetoothLink::*run)(); const char* error; } kSteps[] = {
        {&CBluetoothLink::GetCapabilities, "get cap failed\n"},
        {&CBluetoothLink::Open,            "open failed\n"},
        {&CBluetoothLink::Configure,       "set conf failed\n"},
        {&CBluetoothLink::StartStream,     "start stream failed\n"},
    };
    for (const auto& step : kSteps) {
        if ((this->*step.run)() == 0)
            continue;
        EngineLog(LOG_IMSC, 3, "%s", step.error);
        return false;
    }
    return true;
}

int CBluetoothLink::GetCapabilities()
{
    Message reply;
    if (const int error = Send(RequestOf(GET_CAPABILITIES, kAddresses, {TRANSPORT_SCO, CONNECT_AUTOMATICALLY, 0})))
        return error;
    if (const int error = Receive(GET_CAPABILITIES, kReplyMax, reply))
        return error;
    // At least 174 bytes are needed, so that the six codec fields at 168 to 173 can be read.
    if (reply.size() <= kHeader + kAddresses + 5)
        return Failure(-EINVAL, "Packet too small to store codec information.\n");
    const uint8_t* codec = &reply[kHeader + kAddresses];        // endpoint, transport, type, length, configured, lock
    if (codec[1] != TRANSPORT_SCO)
        return Failure(-EINVAL, "Got capabilities for wrong codec.\n");
    return codec[3] == kCodecLength ? 0 : -EFAULT;
}

int CBluetoothLink::Open()
{
    Message reply;
    if (const int error = Send(RequestOf(OPEN, kAddresses, {ANY_ENDPOINT, LOCK_BOTH_WAYS})))
        return error;
    return Receive(OPEN, kHeader + kAddresses, reply);
}

int CBluetoothLink::Configure()
{
    Message reply;
    // The six bytes have the same layout as the codec fields that GetCapabilities reads.
    if (const int error = Send(RequestOf(SET_CONFIGURATION, 0, {ANY_ENDPOINT, TRANSPORT_SCO, 0, kCodecLength, 0, 0})))
        return error;
    if (const int error = Receive(SET_CONFIGURATION, kHeader + 2, reply))
        return error;
    if (reply.size() < kHeader + 2)
        return -EINVAL;
    // Little-endian: the bytes 44 and 1 give 44 + 256 = 300.
    m_mtu = reply[kHeader] | reply[kHeader + 1] << 8;
    return 0;
}

int CBluetoothLink::StartStream()
{
    Message reply;
    if (const int error = Send(RequestOf(START_STREAM, 0, {})))
        return error;
    // The socket is a byte stream and more messages follow this one. The limit of exactly one
    // header keeps the read from swallowing the start of NEW_STREAM, and the next read from taking
    // the byte that comes with the descriptor.
    if (const int error = Receive(START_STREAM, kHeader, reply))
        return error;
    if (const int error = Receive(NEW_STREAM, kHeader, reply))
        return error;
    return ReceiveStream();
}

int CBluetoothLink::Send(const Message& message) const
{
    // Without MSG_NOSIGNAL a service that has gone would raise SIGPIPE. A full buffer or a partly
    // sent message counts as failure.
    const ssize_t sent = send(m_service, message.data(), message.size(), MSG_NOSIGNAL | MSG_DONTWAIT);
    if (sent == static_cast<ssize_t>(message.size()))
        return 0;
    EngineLog(LOG_IMSC, 3, "Send service failed %s\n", strerror(errno));
    return -EFAULT;
}

// Reads one message of at most maximum bytes and accepts it only if it bears the expected name.
// Returns 0, or a negative errno value.
int CBluetoothLink::Receive(int name, size_t maximum, Message& message) const
{
    message.resize(maximum);
    const ssize_t size = WaitReadable(m_service) ? recv(m_service, message.data(), maximum, MSG_DONTWAIT) : -1;
    if (size < 0) {
        EngineLog(LOG_IMSC, 3, "Recv service failed %s\n", strerror(errno));
        return Failure(-EFAULT, "Service_recv failed\n");
    }
    message.resize(size);
    if (message.size() < kHeader) {
        EngineLog(LOG_IMSC, 3, "recv length err\n");
        return Failure(-EINVAL, "Service_recv failed\n");
    }
    if (message[0] > BT_ERROR || !FindRow(kNames, message[1]))
        return Failure(-EINVAL, "Service_recv failed\n");
    if (message[1] != name)
        return Failure(-EINVAL, "Err msg expect\n");
    if (message[0] != BT_ERROR)
        return 0;
    // The byte after the header is the service's errno value; 111 becomes -111. When it is zero or
    // absent, as in answers limited to the header, the result is -EFAULT.
    const int error = message.size() > kHeader && message[kHeader] ? message[kHeader] : EFAULT;
    EngineLog(LOG_IMSC, 3, "%s failed : %s(%d)\n", FindRow(kNames, name)->name, strerror(error), error);
    return -error;
}

// The service passes the descriptor with one byte of ordinary data.
int CBluetoothLink::ReceiveStream()
{
    char byte;
    iovec data{&byte, 1};
    alignas(cmsghdr) char control[CMSG_SPACE(sizeof(int))];
    msghdr message{};
    message.msg_iov = &data;
    message.msg_iovlen = 1;
    message.msg_control = control;
    // CMSG_LEN leaves out the padding that CMSG_SPACE includes, so there is room for one
    // descriptor only.
    message.msg_controllen = CMSG_LEN(sizeof(int));
    if (!WaitReadable(m_service) || recvmsg(m_service, &message, MSG_CMSG_CLOEXEC | MSG_DONTWAIT) < 0) {
        fprintf(stderr, "Unable to receive fd: %s (%d)\n", strerror(errno), errno);
        return -EFAULT;
    }
    const cmsghdr* rights = CMSG_FIRSTHDR(&message);
    // Also the way out when the service has closed the connection, as no control data arrives
    // then. m_stream stays -1.
    if (!rights || rights->cmsg_level != SOL_SOCKET || rights->cmsg_type != SCM_RIGHTS ||
        rights->cmsg_len != CMSG_LEN(sizeof(int)))
        return -EFAULT;
    memcpy(&m_stream, CMSG_DATA(rights), sizeof(m_stream));
    return 0;
}
