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
    m_since = etlGetTickCount();
    m_isNews = !hand;
    m_pressed = hand ? hand->m_pressed : nullptr;
    if (hand)
        m_gone.reset();
    else if (former.kind == CDeed::ENDS || (former.since && deed.kind == CDeed::ENDS))
        m_gone = m_since;
}

// Who presses something else knows what he has done. Who ends a call hears that it has ended by itself, and presses
// even so: of those who were there already nobody else is ended or answered there until he looks.
bool CPlace::IsDeaf() const
{
    constexpr unsigned kAfterEnd = 2000;        // ms
    constexpr int kUntilTold = 100;             // ms in which the screen hears of a new call
    const CHand* hand = CHand::Acting();
    if (!hand)
        return false;
    const unsigned now = etlGetTickCount();
    if (now - m_since < kHandPause)
        return m_isNews || (m_deed.kind != CDeed::STEPS && m_pressed && m_pressed == hand->m_pressed);
    const bool wasThere = m_gone && m_deed.since && int(*m_gone - *m_deed.since) > kUntilTold;
    return wasThere && now - *m_gone < kAfterEnd;
}

bool CPlace::HasChanged(unsigned ms) const { return m_isNews && etlGetTickCount() - m_since <= ms; }

bool CPlace::Touch() const
{
    CHand::Presses(*this);
    return !IsDeaf();
}
