#include "FingerScroll.h"
#include <QApplication>
#include <QMouseEvent>
#include <QPointer>
#include <cstdlib>

constexpr int kTolerance = 8;                   // pixels that a finger may move during a tap
constexpr int kWheelStep = 99;                  // pixels for one notch

static CScrollable* ScrollableAt(QObject* object)
{
    for (; object; object = object->parent())
        if (auto* view = dynamic_cast<CScrollable*>(object))
            return view;
    return nullptr;
}

static struct {
    QPointer<QObject> receiver;
    int y = 0;                                  // where the finger was at the last scroll step, or at the press
    bool scrolls = false;
} g_touch;

static void Begin(QObject* receiver, const QMouseEvent& press)
{
    g_touch = {receiver, int(press.globalPosition().y()), false};
}

static bool Move(const QMouseEvent& move)
{
    CScrollable* view = move.buttons() & Qt::LeftButton ? ScrollableAt(g_touch.receiver) : nullptr;
    const int y = int(move.globalPosition().y());
    if (!view || (!g_touch.scrolls && std::abs(y - g_touch.y) <= kTolerance))
        return view;                            // otherwise an edit would select text
    g_touch.scrolls = true;
    view->ScrollBy(g_touch.y - y);
    g_touch.y = y;
    return true;
}

// Sends the pressed widget a release outside itself, so that it is no click.
static bool End(const QMouseEvent& release)
{
    if (!g_touch.scrolls)
        return false;
    g_touch.scrolls = false;
    const QPointF outside(-1, -1);
    QMouseEvent event(QEvent::MouseButtonRelease, outside, release.globalPosition(), release.button(),
                      release.buttons(), release.modifiers());
    if (CScrollable* view = ScrollableAt(g_touch.receiver))
        view->EndScroll();
    if (g_touch.receiver)
        QCoreApplication::sendEvent(g_touch.receiver, &event);
    return true;
}

static bool Turn(QObject* receiver, const QWheelEvent& wheel)
{
    CScrollable* view = ScrollableAt(receiver);
    if (!view)
        return false;
    view->ScrollBy(-wheel.angleDelta().y() * kWheelStep / 120);
    view->EndScroll();
    return true;                                // otherwise a combo box would change its value
}

bool fingerScroll_Uses(QObject* receiver, QEvent* event)
{
    if (!receiver->isWidgetType())
        return false;
    switch (event->type()) {
        case QEvent::MouseButtonPress: Begin(receiver, *static_cast<QMouseEvent*>(event)); return false;
        case QEvent::MouseMove: return Move(*static_cast<QMouseEvent*>(event));
        case QEvent::MouseButtonRelease: return End(*static_cast<QMouseEvent*>(event));
        case QEvent::Wheel: return Turn(receiver, *static_cast<QWheelEvent*>(event));
        default: return false;
    }
}
