/*
 * Paints a mark whose length and place show the visible part of a page, from the numbers last
 * passed to Show.
 */
#include "ScrollMark.h"
#include <QPainter>
#include <algorithm>
#include "Theme.h"

constexpr int kWidth = 4, kShortest = 20;

CScrollMark::CScrollMark(QWidget* parent) : QWidget(parent)
{
    // Touches pass through to what lies below.
    setAttribute(Qt::WA_TransparentForMouseEvents);
    hide();
}

void CScrollMark::Show(int offset, int pageHeight)
{
    m_offset = offset;
    m_pageHeight = pageHeight;
    const QSize view = parentWidget()->size();
    setGeometry(view.width() - kWidth - 2, 2, kWidth, view.height() - 4);
    setVisible(pageHeight > view.height());
    raise();
    update();
}

void CScrollMark::paintEvent(QPaintEvent*)
{
    QPainter painter(this);
    const int view = parentWidget()->height();
    const int length = std::max(kShortest, height() * view / m_pageHeight);
    // Example: view 200, page 800, offset 300. The widget is 196 high, the mark 49, and its top
    // 300 * 147 / 600 = 73.
    const int top = m_offset * (height() - length) / std::max(1, m_pageHeight - view);
    theme::DrawBox(painter, {0, top, kWidth, length}, kWidth / 2, palette().color(theme::kLine));
}
