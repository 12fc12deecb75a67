// Receives the messages of other processes for one thread. A sleeping thread reads them itself, so that a message wakes
// one thread and not two. Once the thread has been busy for a moment, the reader thread of the process does, so that no
// sender has to wait.
#pragma once
#include <memory>
#include <mutex>
#include <unordered_map>
#include "Descriptor.h"
#include "Mailbox.h"

namespace ETL_MsgQueueHelper {

struct Packet {
    uint32_t id;
    uint32_t serial;                                    // 0: nobody waits for a reply
    uint64_t wParam;
    int64_t lParam;
    Clock::time_point until;                            // the sender's timeout; all processes have the same clock
};
struct ReplyPacket {
    uint32_t serial;
    int32_t value;
};
constexpr int kMaxDataSize = 200000;                    // bytes that may follow a packet

class Inlet {
public:
    Inlet(int reader, uint64_t key);                    // the reader's epoll set, and this inlet's key in it
    bool IsOpen() const { return m_connections && m_wake && m_busy; }
    void Add(CDescriptor connection);
    void Close();
    void ReadAll(Mailbox& mailbox);                     // any thread
    void ReadForThread(Mailbox& mailbox);               // when the reader's epoll set reports this inlet

    // Only on the thread itself. Sleeps until a message arrives, Wake is called or the time is up. Then call OnWake.
    void Sleep(Clock::time_point until);
    void OnWake(Mailbox& mailbox);
    void Wake();                                        // any thread

private:
    struct Connection;
    class WireReply;

    void Read(Mailbox& mailbox);                        // this and the next two: m_reading is locked
    bool ReadMessages(const std::shared_ptr<Connection>& from, Mailbox& mailbox);
    void SetBusy(bool on);

    const int m_reader;
    const uint64_t m_key;
    const CDescriptor m_connections, m_wake;            // an epoll set, an eventfd
    const CDescriptor m_busy;                           // a timer that wakes the reader
    bool m_hasMessages = false;                         // when the thread last woke up

    std::mutex m_reading;                               // messages of one sender stay in order
    bool m_isBusy = false, m_isReadByReader = false;
    std::unordered_map<uint64_t, std::shared_ptr<Connection>> m_open;
    uint64_t m_lastConnection = 0;
    const std::unique_ptr<char[]> m_buffer;
};

}
