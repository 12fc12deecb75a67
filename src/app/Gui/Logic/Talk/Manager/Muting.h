// Whether the microphone is muted. Muting holds for all calls until the user is in none. Only an emergency call hears
// him meanwhile, unless he has muted himself in it.
#pragma once

class CBaseSession;
class CTalklogicManager;

class CMuting {
public:
    explicit CMuting(CTalklogicManager& core) : m_core(core) {}
    bool IsMuted() const { return m_isWanted && !m_pauses; }
    void Set(bool mute, CBaseSession* session); // by the user in this talk, or null
    void Start(CBaseSession& session);          // it begins muted by itself: that ends with it
    // It follows from the calls, and is worked out anew after each event, and when a call has `ended`.
    void Follow(CBaseSession* ended = nullptr);

private:
    void Tell(CBaseSession* session) const;     // the media engine, the lamp and the action URLs

    CTalklogicManager& m_core;
    bool m_isWanted = false;
    bool m_pauses = false;                      // for an emergency call
    int m_startedBy = -1;                       // session id
};
