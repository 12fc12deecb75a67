#include "ScrollMark.h"
#include <QPainter>
#include "Theme.h"

constexpr int kWidth = 4;

CScrollMark::CScrollMark(QWidget* parent) : QWidget(parent)
{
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
    const int top = m_offset * height() / m_pageHeight;
    const int length = height() * parentWidget()->height() / m_pageHeight;
    theme::DrawBox(painter, {0, top, kWidth, length}, kWidth / 2, palette().color(theme::kLine));
}
