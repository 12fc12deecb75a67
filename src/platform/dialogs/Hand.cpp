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

void CPlace::Means(const std::string& what, unsigned pause, bool isDeed)
{
    if (what == m_meaning)
        return;
    m_meaning = what;
    m_since = etlGetTickCount();
    const CHand* hand = CHand::Acting();
    m_pressed = hand ? hand->m_pressed : 0;
    m_pause = !hand ? pause : m_pressed && isDeed ? kHandPause : 0;
}

// Who presses something else knows what he has done.
bool CPlace::IsDeaf() const
{
    const CHand* hand = CHand::Acting();
    return hand && etlGetTickCount() - m_since < m_pause && (!m_pressed || m_pressed == hand->m_pressed);
}

bool CPlace::HasChanged(unsigned ms) const
{
    return !m_pressed && m_pause > 0 && etlGetTickCount() - m_since <= ms;
}

bool CPlace::Touch() const
{
    CHand::Presses(reinterpret_cast<uintptr_t>(this));
    return !IsDeaf();
}
