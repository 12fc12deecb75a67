// Hands are slower than the phone: a press right after something has changed was meant for what was there before. So a
// place that has got another meaning by itself is deaf to hands for a moment, and so is one that changed with a press,
// for the second press of a hasty hand on the same key. What programs press acts at once.
#pragma once
#include <optional>
#include <string>
#include <utility>

constexpr unsigned kReactionTime = 500;         // ms

// What a press does next.
struct CPressAction {
    enum Kind : int {
        ACTS,
        NAVIGATES,                              // through menus: who presses twice means both
        REJECTS_CALL,                           // a caller
        ENDS_CALL                               // a call
    };
    CPressAction(std::string does = "", Kind ofKind = ACTS, std::optional<unsigned> whomSince = {})
        : what(std::move(does)), kind(ofKind), since(whomSince) {}

    std::string what;                           // and to whom: the same for the next caller is another action
    Kind kind;
    std::optional<unsigned> since;              // ms, etlGetTickCount: whom it is done to is known; none: always
};
inline bool operator==(const CPressAction& a, const CPressAction& b) { return a.what == b.what; }

// What a hand presses: a key, or a row of the screen.
class CPressGuard {
public:
    void SetAction(const CPressAction& action); // told at each drawing, by whoever carries it out
    bool IgnoresPress();                        // to the hand that acts now
    bool HasChanged(unsigned ms) const;         // by itself, in the last so many ms
    bool AcceptPress();                         // the hand presses the place itself; false: it is deaf

private:
    CPressAction m_action;
    unsigned m_changedAt = 0;                   // ms
    unsigned m_lastIgnored = 0;                 // ms: the last press that was, since then
    bool m_changedByItself = false;             // it has changed by itself
    const CPressGuard* m_changedBy = nullptr;   // else: what was pressed
    bool m_endsCall = false;                    // somebody, now or before
    std::optional<unsigned> m_callGoneAt;       // ms: then somebody had gone by himself
};

// While it lives, a hand acts. What comes in meanwhile, because the act waits for a message box, is not its doing.
class CUserPress {
public:
    CUserPress();
    ~CUserPress();
    CUserPress(const CUserPress&) = delete;
    CUserPress& operator=(const CUserPress&) = delete;
    static bool IsActive() { return Current(); }
    static void SetPressed(const CPressGuard& guard);           // what follows comes from it

private:
    friend class CPressGuard;
    CUserPress* const m_outer;
    const int m_loopLevel;                      // level of the event loop
    const CPressGuard* m_pressed = nullptr;

    static CUserPress* Current();               // null: nobody does
    static CUserPress* s_latest;
};
