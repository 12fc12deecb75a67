/*
 * Moves a label's text sideways in a loop if it is too wide, and leaves it to QLabel otherwise.
 * Painting starts and stops the timer, whose ticks advance m_offset; negative values count the
 * pause.
 */
#include <QPainter>
#include <QTimerEvent>
#include "StyleUI.h"

constexpr int kStepMs = 30;
constexpr int kPause = 50;                      // steps to wait before the text begins to move
constexpr int kGap = 40;                        // pixels between the end of the text and its repetition

qScrollTextLabel::qScrollTextLabel(QWidget* parent) : QLabel(parent) {}

void qScrollTextLabel::paintEvent(QPaintEvent* event)
{
    const QRect area = contentsRect();
    const int width = fontMetrics().horizontalAdvance(text());
    if (m_movingText != text()) {
        m_movingText = text();
        m_offset = -kPause;
    }
    if (width <= area.width()) {
        m_timer.stop();
        return QLabel::paintEvent(event);
    }
    if (!m_timer.isActive())
        m_timer.start(kStepMs, this);
    // At this offset the second copy stands where the first one began, so the restart is not
    // visible. With a width of 300, that is at 340.
    if (m_offset >= width + kGap)
        m_offset = -kPause;

    QPainter painter(this);
    painter.setClipRect(area);
    painter.setPen(palette().color(foregroundRole()));
    for (const int x : {0, width + kGap})
        painter.drawText(area.adjusted(x - qMax(m_offset, 0), 0, x + width, 0), Qt::AlignVCenter, text());
}

void qScrollTextLabel::timerEvent(QTimerEvent* event)
{
    if (event->timerId() != m_timer.timerId())
        return QLabel::timerEvent(event);
    ++m_offset;
    // Nothing moves during the pause, so nothing is repainted.
    if (m_offset > 0)
        update();
}

// The next painting starts it again.
void qScrollTextLabel::hideEvent(QHideEvent*) { m_timer.stop(); }
