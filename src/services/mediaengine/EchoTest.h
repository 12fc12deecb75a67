#pragma once
class CVoiceApi;

enum EchoMode { ECHO_RETURN = 1, ECHO_RECORD = 2, ECHO_PLAY = 3 };

// Sends the user's own voice back after some packets, or records it and plays it later.
class CEchoTest {
public:
    explicit CEchoTest(CVoiceApi& voice) : m_vVoice(voice) {}
    ~CEchoTest();
    CEchoTest(const CEchoTest&) = delete;

    int Start(int mode, int depth = -1);    // packets held back; 0 or less: 64
    int Stop();

private:
    CVoiceApi& m_vVoice;
};
