#include "Hand.h"
#include <QThread>
#include "etlBase.h"

CHand* CHand::s_last = nullptr;

CHand::CHand() : m_former(s_last), m_loop(QThread::currentThread()->loopLevel()) { s_last = this; }
CHand::~CHand() { s_last = m_former; }

CHand* CHand::Acting()
{
    return s_last && s_last->m_loop == QThread::currentThread()->loopLevel() ? s_last : nullptr;
}

void CPlace::Means(const std::string& what, unsigned pause)
{
    if (what == m_meaning)
        return;
    m_meaning = what;
    m_since = etlGetTickCount();
    const CHand* hand = CHand::Acting();
    const bool again = hand && hand->m_place == this;
    m_pause = !hand ? pause : again ? kHandPause : 0;           // who changes other places knows what he does
}

bool CPlace::IsDeaf() const { return CHand::Acting() && etlGetTickCount() - m_since < m_pause; }

bool CPlace::HasChanged(unsigned ms) const { return m_pause > 0 && etlGetTickCount() - m_since <= ms; }

void CPlace::Press() const
{
    if (CHand* hand = CHand::Acting())
        hand->m_place = this;
}
