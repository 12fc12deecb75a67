// Sends the user's own voice back: a call to the engine itself, whose packets return some time later.
#pragma once
#include <atomic>
#include <cstdint>
#include <deque>
#include <thread>
#include <vector>

class CVoiceApi;

enum EchoMode { ECHO_RETURN = 1, ECHO_RECORD = 2, ECHO_PLAY = 3 };

class CEchoTest {
public:
    explicit CEchoTest(CVoiceApi& voice) : m_voice(voice) {}
    ~CEchoTest();
    CEchoTest(const CEchoTest&) = delete;

    int Start(int mode, int depth = -1);        // depth: packets held back, 0 or less for the usual 64
    int Stop();

private:
    using Packet = std::vector<uint8_t>;

    int Begin(int mode, int depth);
    bool OpenSocket();
    void End();
    void Run();
    void OnPacket(Packet packet);
    void ReturnOldest();

    CVoiceApi& m_voice;
    int m_socket = -1;
    std::atomic<bool> m_isRunning{false};
    std::atomic<int> m_mode{0};
    size_t m_depth = 0;
    std::deque<Packet> m_held;                  // only the thread uses it while it runs
    std::thread m_thread;
};
