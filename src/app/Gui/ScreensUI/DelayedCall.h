// Calls a function some time after the last Start.
#pragma once
#include <QBasicTimer>
#include <QObject>

class CDelayedCall : public QObject {
public:
    explicit CDelayedCall(void (*act)()) : m_act(act) {}
    void Start(int ms) { m_timer.start(ms, this); }
    bool IsRunning() const { return m_timer.isActive(); }

protected:
    void timerEvent(QTimerEvent*) override
    {
        m_timer.stop();
        m_act();
    }

private:
    void (*const m_act)();
    QBasicTimer m_timer;
};
