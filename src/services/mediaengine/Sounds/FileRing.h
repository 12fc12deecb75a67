// Plays a ring file on a DSP stream of its own. Results are 0 or a negative errno value.
#pragma once
#include <string>
#include "RingPlayer.h"
#include "Streams/CallControl.h"
#include "Streams/TalkChannels.h"

class CFileRing {
public:
    CFileRing(CCallControl& ccu, CTalkChannels& talks);
    ~CFileRing();
    CFileRing(const CFileRing&) = delete;

    // Loop -1: until stopped. If a ring is already playing, only stops it and returns 0.
    int Play(int directions, int loop, const std::string& path);
    int Stop(int directions);
    int Pause();
    int Resume();
    int Seek(int seconds);

private:
    int OnPlayerEvent(int event, const void* data, int size);
    int StartStream();
    bool IsActive() const;
    void Release();

    CCallControl& m_ccu;
    CTalkChannels& m_talks;
    int m_stream = -1;                          // set before the player's thread starts to use it
    CRingPlayer m_player;
};
