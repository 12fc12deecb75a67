// Microphone mute. It applies to all calls, until the last one ends. Emergency calls suspend it, unless the user mutes
// during that very call.
#pragma once

class CBaseSession;
class CTalklogicManager;

class CMuting {
public:
    explicit CMuting(CTalklogicManager& core) : m_core(core) {}
    bool IsMuted() const { return m_isRequested && !m_isSuspended; }
    void Set(bool mute, CBaseSession* session); // by the user; session: the call in which he has done so, or null
    void Start(CBaseSession& session);          // mutes an intercom call from its start until its end
    // Derives the state from the calls. Call it after each event, and when a session has `ended`.
    void Update(CBaseSession* ended = nullptr);

private:
    void Tell(CBaseSession* session) const;     // updates media engine and lamp, sends the action URL

    CTalklogicManager& m_core;
    bool m_isRequested = false;
    bool m_isSuspended = false;                 // for an emergency call
    int m_startedBy = -1;                       // session id
};
