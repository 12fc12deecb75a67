#include "PressGuard.h"
#include <QThread>
#include "etlBase.h"

CUserPress* CUserPress::s_latest = nullptr;

CUserPress::CUserPress() : m_outer(s_latest), m_loopLevel(QThread::currentThread()->loopLevel()) { s_latest = this; }

CUserPress::~CUserPress()
{
    s_latest = m_outer;
    if (m_outer && m_pressed)                   // it waited for this answer to its message box, and goes on
        m_outer->m_pressed = m_pressed;
}

CUserPress* CUserPress::Current()
{
    return s_latest && s_latest->m_loopLevel == QThread::currentThread()->loopLevel() ? s_latest : nullptr;
}

void CUserPress::SetPressed(const CPressGuard& guard)
{
    if (CUserPress* press = Current())
        press->m_pressed = &guard;
}

void CPressGuard::SetAction(const CPressAction& action)
{
    const CPressAction former = std::exchange(m_action, action);
    if (action == former)
        return;
    const CUserPress* press = CUserPress::Current();
    const unsigned now = etlGetTickCount();
    const bool isSamePress = press && m_changedBy == press->m_pressed && now - m_changedAt < kReactionTime;
    m_endsCall = former.kind == CPressAction::ENDS_CALL || action.kind >= CPressAction::REJECTS_CALL ||
                 (isSamePress && m_endsCall);
    m_changedAt = m_lastIgnored = now;
    m_changedByItself = !press;
    m_changedBy = press ? press->m_pressed : nullptr;
    if (press)
        m_callGoneAt.reset();
    else if (m_endsCall)
        m_callGoneAt = m_changedAt;
}

// A press on another key is usually meant, but people also hang up with two different keys. And they still press "End"
// when they hear that the call has ended by itself: only a call that is newer can be what they mean.
bool CPressGuard::IgnoresPress()
{
    constexpr unsigned kAfterEnd = 2000;        // ms
    const CUserPress* press = CUserPress::Current();
    if (!press)
        return false;
    const unsigned now = etlGetTickCount();
    const bool steps = m_action.kind == CPressAction::NAVIGATES;
    if (m_changedByItself) {
        const bool isLate = m_callGoneAt && !steps && now - *m_callGoneAt < kAfterEnd;
        const bool isNew = m_callGoneAt && m_action.since && int(*m_callGoneAt - *m_action.since) < int(kReactionTime);
        return now - m_changedAt < kReactionTime || (isLate && !isNew);
    }
    const bool rests = now - m_lastIgnored >= kReactionTime || now - m_changedAt >= kAfterEnd;
    if (rests || steps || !(m_endsCall || (m_changedBy && m_changedBy == press->m_pressed)))
        return false;
    m_lastIgnored = now;
    return true;
}

bool CPressGuard::HasChanged(unsigned ms) const { return m_changedByItself && etlGetTickCount() - m_changedAt <= ms; }

bool CPressGuard::AcceptPress()
{
    CUserPress::SetPressed(*this);
    return !IgnoresPress();
}
