// Hands are slower than the phone: a press right after something has changed was meant for what was there before. So a
// place that has got another meaning by itself is deaf to hands for a moment, and so is one that was pressed and means
// something else since, for the second press of a hasty hand. What programs press acts at once.
#pragma once
#include <string>

constexpr unsigned kHandPause = 500;            // ms

// A place of the screen that can be pressed.
class CPlace {
public:
    // At each drawing. `pause`: how long it is deaf when it changes by itself, in ms.
    void Means(const std::string& what, unsigned pause = kHandPause);
    bool IsDeaf() const;                        // to the hand that acts now
    bool HasChanged(unsigned ms) const;         // by itself, in the last so many ms
    void Press() const;                         // what follows comes from a press on this place

private:
    std::string m_meaning;
    unsigned m_since = 0, m_pause = 0;          // ms: it is deaf for so long
};

// While it lives, a hand acts. What comes in meanwhile, because the act waits for a message box, is not its doing.
class CHand {
public:
    CHand();
    ~CHand();
    CHand(const CHand&) = delete;
    CHand& operator=(const CHand&) = delete;
    static bool Acts() { return Acting(); }

private:
    friend class CPlace;
    CHand* const m_former;
    const int m_loop;                           // level of the event loop
    const CPlace* m_place = nullptr;            // that it has pressed

    static CHand* Acting();                     // null: nobody does
    static CHand* s_last;
};
