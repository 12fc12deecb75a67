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

void CHand::Presses(uintptr_t what)
{
    if (CHand* hand = Acting())
        hand->m_pressed = what;
}

void CPlace::Means(const CDeed& deed)
{
    const CDeed former = std::exchange(m_deed, deed);
    if (deed == former)
        return;
    const CHand* hand = CHand::Acting();
    m_since = etlGetTickCount();
    m_isNews = !hand;
    m_pressed = hand ? hand->m_pressed : 0;
    if (hand)
        m_end.reset();
    else if (former.kind == CDeed::ENDS)
        m_end = m_since;
}

// Who presses something else knows what he has done. Who ends a call hears that it has ended by itself, and presses
// even so: nobody else is ended or answered there until he looks.
bool CPlace::IsDeaf() const
{
    constexpr unsigned kAfterEnd = 2000;        // ms
    const CHand* hand = CHand::Acting();
    if (!hand)
        return false;
    const unsigned now = etlGetTickCount();
    const bool steps = m_deed.kind == CDeed::STEPS;
    if (m_isNews)
        return now - m_since < kHandPause || (!steps && m_end && now - *m_end < kAfterEnd);
    return !steps && m_pressed && m_pressed == hand->m_pressed && now - m_since < kHandPause;
}

bool CPlace::HasChanged(unsigned ms) const { return m_isNews && etlGetTickCount() - m_since <= ms; }

bool CPlace::Touch() const
{
    CHand::Presses(reinterpret_cast<uintptr_t>(this));
    return !IsDeaf();
}
