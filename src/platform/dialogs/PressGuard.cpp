/*
 * Decides whether a press still means what the key offered when the user reached for it. SetAction
 * notes when an action changed and what caused it, and WhyIgnored compares this with the press
 * being handled. Presses form a chain through s_latest, because one may wait in a message box
 * while another is handled. OnCallEnd must run before the SetAction calls that follow the end of a
 * call, since these take over its time.
 */
#include "PressGuard.h"
#include <QThread>
#include "etlBase.h"
#include "standin.h"
#include "trace.h"

CUserPress* CUserPress::s_latest = nullptr;

CUserPress::CUserPress() : m_outer(s_latest), m_loopLevel(QThread::currentThread()->loopLevel()) { s_latest = this; }

CUserPress::~CUserPress()
{
    s_latest = m_outer;
    // The outer press waited in a message box. What it does now was caused by this key.
    if (m_outer && m_pressed)
        m_outer->m_pressed = m_pressed;
}

CUserPress* CUserPress::Current()
{
    // A message box runs a nested event loop, which raises the level. Changes made there are
    // therefore not blamed on the press that waits outside.
    return s_latest && s_latest->m_loopLevel == QThread::currentThread()->loopLevel() ? s_latest : nullptr;
}

void CUserPress::SetPressed(const CPressGuard& guard)
{
    if (CUserPress* press = Current())
        press->m_pressed = &guard;
}

static std::optional<unsigned> g_lastCallEnd;   // ms; none: no call has ended yet

// Unsigned subtraction survives the wrap of the clock: with 32 bits, a time of 4294967290 and a
// clock at 10 give 16 ms.
static unsigned AgeOf(unsigned time) { return etlGetTickCount() - time; }

void CPressGuard::OnCallEnd() { g_lastCallEnd = etlGetTickCount(); }

void CPressGuard::LogIgnored(const std::string& pressed, const char* reason)
{
    app_log(MODULE_KEYS, 7, "press ignored: %s, %s\n", pressed.c_str(), reason);
    standin_record("press ignored: %s, %s", pressed.c_str(), reason);
}

void CPressGuard::SetAction(const CPressAction& action)
{
    // Stored even if equal, since only `what` is compared and the kind or start time may differ.
    const CPressAction former = std::exchange(m_action, action);
    if (action == former)
        return;
    if (std::exchange(m_callEnd, g_lastCallEnd) != g_lastCallEnd)   // only at the first change after a call has ended
        m_endedCall = former.kind == CPressAction::ENDS_CALL;
    const CUserPress* press = CUserPress::Current();
    m_changedAt = etlGetTickCount();
    m_changedByItself = !press;
    m_changedBy = press ? press->m_pressed : nullptr;
}

const char* CPressGuard::WhyIgnored() const
{
    const CUserPress* press = CUserPress::Current();
    if (!press || m_action.kind == CPressAction::HARMLESS)
        return nullptr;
    // A change caused by another key does not delay this one, so two keys can be pressed in quick
    // succession.
    const bool isOwnChange = m_changedByItself || m_changedBy == press->m_pressed;
    if (isOwnChange && AgeOf(m_changedAt) < (m_action.kind == CPressAction::REJECTS_ALL ? 3000 : kReactionTime))
        return "its action has just changed";
    return IsMeantForEndedCall() ? "a call has just ended" : nullptr;
}

bool CPressGuard::IsMeantForEndedCall() const
{
    // Uses the end noted at this key's last change. A key that has not changed since the call
    // ended is not held back.
    if (!m_callEnd || AgeOf(*m_callEnd) >= 2000)
        return false;
    const bool endsCall = m_action.kind >= CPressAction::ENDS_CALL;
    // Example: a call ended 1000 ms ago. A state that began 1400 ms ago is below 1500 and counts
    // as new; one of 1600 ms does not.
    const bool isForNewCall = m_action.since && AgeOf(*m_action.since) < AgeOf(*m_callEnd) + kReactionTime;
    return (endsCall || (m_endedCall && m_changedByItself)) && !isForNewCall;
}

bool CPressGuard::HasChangedSince(unsigned time) const
{
    const unsigned now = etlGetTickCount();     // compares ages, since the clock wraps around
    return m_changedByItself && now - m_changedAt <= now - time;
}

bool CPressGuard::AcceptPress(const std::string& name) const
{
    // Must come first, since WhyIgnored compares the pressed key with the one that caused the
    // change.
    CUserPress::SetPressed(*this);
    const char* const reason = WhyIgnored();
    if (reason)
        LogIgnored(name, reason);
    return !reason;
}
