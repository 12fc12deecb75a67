// Drops presses that came too late for what the user meant:
//
// 1. For 0.5 s after a key has got another action, by itself or by its own press, it does nothing. "Do not disturb"
//    waits for 3 s, since nobody would notice that it is on.
// 2. For 2 s after a call has ended, people still press keys to end it. So no key ends or rejects an older call, or
//    turns on "Do not disturb", unless it did so before.
// 3. If the call has ended by itself, the keys that would have ended it do nothing for 2 s, unless somebody calls anew.
//    This does not apply to "Reject", since the user hears at once that the ringing stops.
//
// Harmless presses and those by programs always count. For a new key, call SetAction whenever its action has changed.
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
        ENDS_CALL,                              // this kind and those below end or reject calls
        REJECTS_CALL,                           // that rings
        REJECTS_ALL                             // future calls, like "Do not disturb"
    };
    CPressAction(std::string does = "", Kind ofKind = ACTS, std::optional<unsigned> callSince = {})
        : what(std::move(does)), kind(ofKind), since(callSince) {}

    std::string what;                           // "end 3": names the call, since ending another call is another action
    Kind kind;
    std::optional<unsigned> since;              // etlGetTickCount when the call's state began; none: not about a call
};
inline bool operator==(const CPressAction& a, const CPressAction& b) { return a.what == b.what; }

// One for each key, for each row that can be touched, and one for the characters typed on a screen.
class CPressGuard {
public:
    static void OnCallEnd();                    // also of a call that nobody has answered
    static void LogIgnored(const std::string& pressed, const char* reason);

    void SetAction(const CPressAction& action); // at each drawing, by the code that carries it out
    const char* WhyIgnored() const;             // reason to ignore the current CUserPress; null: the press counts
    bool IgnoresPress() const { return WhyIgnored(); }
    bool HasChangedSince(unsigned time) const;  // by itself; time: ms of etlGetTickCount
    // For presses that do not go through inputHook_SendKey. False: ignore this one. `name` is for the log.
    bool AcceptPress(const std::string& name = "a touched row") const;

private:
    bool IsMeantForEndedCall() const;

    CPressAction m_action;
    unsigned m_changedAt = 0;                   // ms
    bool m_changedByItself = false;
    const CPressGuard* m_changedBy = nullptr;   // if not by itself: the key whose press changed it
    std::optional<unsigned> m_callEnd;          // ms: last end of a call before the change; none: there was none
    bool m_endedCall = false;                   // the key would have ended that call
};

// The user's press, while it is being handled. Changes during a message box that it waits for are not its own.
class CUserPress {
public:
    CUserPress();
    ~CUserPress();
    CUserPress(const CUserPress&) = delete;
    CUserPress& operator=(const CUserPress&) = delete;
    static bool IsActive() { return Current(); }
    static void SetPressed(const CPressGuard& guard);           // this key causes the changes that follow

private:
    friend class CPressGuard;
    CUserPress* const m_outer;
    const int m_loopLevel;                      // of Qt's event loop
    const CPressGuard* m_pressed = nullptr;

    static CUserPress* Current();               // or null
    static CUserPress* s_latest;
};
