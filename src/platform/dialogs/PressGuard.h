// Drops presses that came too late for what the user meant:
//
// 1. For 0.5 s after a key has got another action, by itself or by its own press, it does nothing.
// 2. For 2 s after a call has ended, a key that now ends or rejects an older one does nothing, nor does one that now
//    turns on "Do not disturb". If the call ended by itself, neither does a key that would have ended it, and "Do not
//    disturb" waits for 5 s, since nobody would notice it.
//
// Harmless presses and those by programs always count. A new key: call SetAction whenever what it does has changed.
#pragma once
#include <optional>
#include <string>
#include <utility>

constexpr unsigned kReactionTime = 500;         // ms, of the user

// What the next press of a key does.
struct CPressAction {
    enum Kind {
        ACTS,
        HARMLESS,                               // leads through menus, closes a box, mutes
        ENDS_CALL                               // or rejects it; without `since`: all that will come
    };
    CPressAction(std::string does = "", Kind ofKind = ACTS, std::optional<unsigned> callSince = {})
        : what(std::move(does)), kind(ofKind), since(callSince) {}

    std::string what;                           // "end 3": the same for another call is another action
    Kind kind;
    std::optional<unsigned> since;              // etlGetTickCount: age of the call's state; none: not about a call
};
inline bool operator==(const CPressAction& a, const CPressAction& b) { return a.what == b.what; }

// One for each key, for each row that can be touched, and one for the characters typed on a screen.
class CPressGuard {
public:
    static void OnCallEnd();                    // of any call, also one that rang or was being dialled
    void SetAction(const CPressAction& action); // at each drawing, by the code that carries it out
    bool IgnoresPress() const;                  // the current CUserPress
    bool HasChanged(unsigned ms) const;         // by itself, during the last `ms`
    bool AcceptPress() const;                   // for a row: notes that it is pressed; false: ignore it

private:
    bool IsMeantForEndedCall() const;

    CPressAction m_action;
    unsigned m_changedAt = 0;                   // ms
    bool m_changedByItself = false;
    const CPressGuard* m_changedBy = nullptr;   // otherwise: the key that was pressed
    bool m_endedCall = false;                   // before it changed by itself
};

// The user's press, while it is being handled. Changes that come in while it waits for a message box are not its doing.
class CUserPress {
public:
    CUserPress();
    ~CUserPress();
    CUserPress(const CUserPress&) = delete;
    CUserPress& operator=(const CUserPress&) = delete;
    static bool IsActive() { return Current(); }
    static void SetPressed(const CPressGuard& guard);           // the changes that follow are its doing

private:
    friend class CPressGuard;
    CUserPress* const m_outer;
    const int m_loopLevel;                      // of Qt's event loop
    const CPressGuard* m_pressed = nullptr;

    static CUserPress* Current();               // or null
    static CUserPress* s_latest;
};
