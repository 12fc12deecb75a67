// Hands are slower than the phone: a press right after something has changed was meant for what was there before. So a
// place that has got another meaning by itself is deaf to hands for a moment, and so is one that changed with a press,
// for the second press of a hasty hand on the same key. What programs press acts at once.
#pragma once
#include <optional>
#include <string>
#include <utility>

constexpr unsigned kHandPause = 500;            // ms

// What a press does next.
struct CDeed {
    enum Kind : int {
        ACTS,
        STEPS,                                  // through menus: who presses twice means both
        REFUSES,                                // a caller
        ENDS                                    // a call
    };
    CDeed(std::string does = "", Kind ofKind = ACTS, std::optional<unsigned> whomSince = {})
        : what(std::move(does)), kind(ofKind), since(whomSince) {}

    std::string what;                           // and to whom: the same for the next caller is another deed
    Kind kind;
    std::optional<unsigned> since;              // ms, etlGetTickCount: whom it is done to is known; none: always
};
inline bool operator==(const CDeed& a, const CDeed& b) { return a.what == b.what; }

// What a hand presses: a key, or a row of the screen.
class CPlace {
public:
    void Means(const CDeed& deed);              // told at each drawing, by whoever carries it out
    bool IsDeaf();                              // to the hand that acts now
    bool HasChanged(unsigned ms) const;         // by itself, in the last so many ms
    bool Touch();                               // the hand presses the place itself; false: it is deaf

private:
    CDeed m_deed;
    unsigned m_since = 0;                       // ms
    unsigned m_ignored = 0;                     // ms: the last press that was, since then
    bool m_isNews = false;                      // it has changed by itself
    const CPlace* m_pressed = nullptr;          // else: what was pressed
    bool m_ends = false;                        // somebody, now or before
    std::optional<unsigned> m_gone;             // ms: then somebody had gone by himself
};

// While it lives, a hand acts. What comes in meanwhile, because the act waits for a message box, is not its doing.
class CHand {
public:
    CHand();
    ~CHand();
    CHand(const CHand&) = delete;
    CHand& operator=(const CHand&) = delete;
    static bool Acts() { return Acting(); }
    static void Presses(const CPlace& place);   // what follows comes from it

private:
    friend class CPlace;
    CHand* const m_former;
    const int m_loop;                           // level of the event loop
    const CPlace* m_pressed = nullptr;

    static CHand* Acting();                     // null: nobody does
    static CHand* s_last;
};
