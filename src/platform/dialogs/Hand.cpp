#include "Hand.h"
#include <QThread>
#include "etlBase.h"

CHand* CHand::s_last = nullptr;

CHand::CHand() : m_former(s_last), m_loop(QThread::currentThread()->loopLevel()) { s_last = this; }

CHand::~CHand()
{
    s_last = m_former;
    if (m_former && m_pressed)                  // its act goes on with the answer to its message box
        m_former->m_pressed = m_pressed;
}

CHand* CHand::Acting()
{
    return s_last && s_last->m_loop == QThread::currentThread()->loopLevel() ? s_last : nullptr;
}

void CHand::Presses(const CPlace& place)
{
    if (CHand* hand = Acting())
        hand->m_pressed = &place;
}

void CPlace::Means(const CDeed& deed)
{
    const CDeed former = std::exchange(m_deed, deed);
    if (deed == former)
        return;
    const CHand* hand = CHand::Acting();
    const unsigned now = etlGetTickCount();
    const bool goesOn = hand && m_pressed == hand->m_pressed && now - m_since < kHandPause;     // in several steps
    m_ends = former.kind == CDeed::ENDS || deed.kind >= CDeed::REFUSES || (goesOn && m_ends);
    m_since = m_ignored = now;
    m_isNews = !hand;
    m_pressed = hand ? hand->m_pressed : nullptr;
    if (hand)
        m_gone.reset();
    else if (m_ends)
        m_gone = m_since;
}

// Who presses something else knows what he has done, but also hangs up with two keys. Who ends a call hears that it has
// ended by itself, and presses even so: only who has come since is ended or answered there before he looks.
bool CPlace::IsDeaf()
{
    constexpr unsigned kAfterEnd = 2000;        // ms
    const CHand* hand = CHand::Acting();
    if (!hand)
        return false;
    const unsigned now = etlGetTickCount();
    const bool steps = m_deed.kind == CDeed::STEPS;
    if (m_isNews) {
        const bool isLate = m_gone && !steps && now - *m_gone < kAfterEnd;
        const bool isNew = m_gone && m_deed.since && int(*m_gone - *m_deed.since) < int(kHandPause);
        return now - m_since < kHandPause || (isLate && !isNew);
    }
    const bool rests = now - m_ignored >= kHandPause || now - m_since >= kAfterEnd;
    if (rests || steps || !(m_ends || (m_pressed && m_pressed == hand->m_pressed)))
        return false;
    m_ignored = now;
    return true;
}

bool CPlace::HasChanged(unsigned ms) const { return m_isNews && etlGetTickCount() - m_since <= ms; }

bool CPlace::Touch()
{
    CHand::Presses(*this);
    return !IsDeaf();
}
