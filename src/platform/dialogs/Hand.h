// Hands are slower than the phone: a press right after something has changed was meant for what was there before. So a
// place that has got another meaning by itself is deaf to hands for a moment, and so is one that changed with a press,
// for the second press of a hasty hand on the same key. What programs press acts at once.
#pragma once
#include <cstdint>
#include <string>

constexpr unsigned kHandPause = 500;            // ms

// What a press acts on: a key or row of the screen, what is in front, the call that is shown.
class CPlace {
public:
    // At each drawing. `pause`: how long it is deaf when it changes by itself, in ms. `isDeed`: also when a key that is
    // pressed twice has changed it.
    void Means(const std::string& what, unsigned pause = kHandPause, bool isDeed = true);
    bool IsDeaf() const;                        // to the hand that acts now
    bool HasChanged(unsigned ms) const;         // by itself, in the last so many ms
    bool Touch() const;                         // the hand presses the place itself; false: it is deaf

private:
    std::string m_meaning;
    unsigned m_since = 0, m_pause = 0;          // ms: it is deaf for so long
    uintptr_t m_pressed = 0;                    // what was pressed when it changed; 0: it did so by itself
};

// While it lives, a hand acts. What comes in meanwhile, because the act waits for a message box, is not its doing.
class CHand {
public:
    CHand();
    ~CHand();
    CHand(const CHand&) = delete;
    CHand& operator=(const CHand&) = delete;
    static bool Acts() { return Acting(); }
    static void Presses(uintptr_t what);        // a key's code or a place's address: what follows comes from it

private:
    friend class CPlace;
    CHand* const m_former;
    const int m_loop;                           // level of the event loop
    uintptr_t m_pressed = 0;

    static CHand* Acting();                     // null: nobody does
    static CHand* s_last;
};
