// Drops presses that were meant for what a key did before. If a call ends just before the user presses "End", the press
// must not reject the next caller.
//
//   the key's action has changed              dropped presses               for
//   by itself                                 all                           0.5 s
//   by itself; it ended or now ends a call    all, unless the call is new   2 s
//   by a press                                those of the same key         0.5 s after the last one, 2 s at most
//   by a press; it ended or now ends a call   those of any key              the same
//
// Steps through menus are only dropped in the first case, presses by programs never.
// A new key: call SetAction whenever what it does has changed.
#pragma once
#include <optional>
#include <string>
#include <utility>

constexpr unsigned kReactionTime = 500;         // ms, of the user

// What the next press of a key does.
struct CPressAction {
    enum Kind : int {
        ACTS,
        NAVIGATES,                              // through menus: two quick presses are two steps
        REJECTS_CALL,                           // that rings
        ENDS_CALL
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
    void SetAction(const CPressAction& action); // at each drawing, by the code that carries it out
    bool IgnoresPress();                        // the current CUserPress
    bool HasChanged(unsigned ms) const;         // by itself, during the last `ms`
    bool AcceptPress();                         // for a row: notes that it is pressed; false: ignore it

private:
    CPressAction m_action;
    unsigned m_changedAt = 0;                   // ms, as all times here
    unsigned m_lastIgnored = 0;
    bool m_changedByItself = false;
    const CPressGuard* m_changedBy = nullptr;   // otherwise: the key that was pressed
    bool m_endsCall = false;                    // the former action did, or this one does
    std::optional<unsigned> m_callGoneAt;       // a call has ended by itself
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
