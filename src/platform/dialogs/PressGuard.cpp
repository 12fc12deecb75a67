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

static unsigned g_callEnd = 0;                  // ms: the last one

void CPressGuard::OnCallEnd() { g_callEnd = etlGetTickCount(); }

void CPressGuard::SetAction(const CPressAction& action)
{
    const CPressAction former = std::exchange(m_action, action);
    if (action == former)
        return;
    const CUserPress* press = CUserPress::Current();
    const unsigned now = etlGetTickCount();
    const bool goesOn = m_endedCall && now - m_changedAt < kReactionTime;       // it changes in several steps
    m_endedCall = !press && (former.kind == CPressAction::ENDS_CALL || goesOn);
    m_changedAt = now;
    m_changedByItself = !press;
    m_changedBy = press ? press->m_pressed : nullptr;
}

bool CPressGuard::IgnoresPress() const
{
    const CUserPress* press = CUserPress::Current();
    if (!press || m_action.kind == CPressAction::HARMLESS)
        return false;
    const bool isOwnChange = m_changedByItself || m_changedBy == press->m_pressed;
    return (isOwnChange && etlGetTickCount() - m_changedAt < kReactionTime) || IsMeantForEndedCall();
}

bool CPressGuard::IsMeantForEndedCall() const
{
    const bool endsCall = m_action.kind == CPressAction::ENDS_CALL, rejectsAll = endsCall && !m_action.since;
    const bool isForNewCall = m_action.since && int(g_callEnd - *m_action.since) < int(kReactionTime);
    const bool hasChanged = int(m_changedAt - g_callEnd) >= 0;
    return (endsCall || m_endedCall) && hasChanged && !isForNewCall &&
           etlGetTickCount() - g_callEnd < (rejectsAll && m_changedByItself ? 5000 : 2000);
}

bool CPressGuard::HasChanged(unsigned ms) const { return m_changedByItself && etlGetTickCount() - m_changedAt <= ms; }

bool CPressGuard::AcceptPress() const
{
    CUserPress::SetPressed(*this);
    return !IgnoresPress();
}
