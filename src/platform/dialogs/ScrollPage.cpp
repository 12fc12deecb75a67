/*
 * Shows a part of a child page by moving the child inside the frame. The child's y is the only
 * record of the position, as the negative offset, and the other methods read it from there. They
 * all go through ScrollTo, which limits the offset, moves the child and updates the mark.
 */
#include <QEvent>
#include <algorithm>
#include "FindRow.h"
#include "InputHook.h"
#include "ScrollMark.h"
#include "StyleUI.h"

CScrollPage::CScrollPage(QWidget* parent) : QFrame(parent), m_mark(new CScrollMark(this)) {}

// A child that has been given another parent no longer counts, so this frame does not move it.
QWidget* CScrollPage::ChildPage() const { return m_child && m_child->parentWidget() == this ? m_child : nullptr; }

void CScrollPage::SetChildPage(QWidget* child, int, bool)
{
    m_child = child;
    if (!child)
        return;
    child->setParent(this);
    child->installEventFilter(this);
    child->show();
    ScrollTo(0);
}

bool CScrollPage::eventFilter(QObject* object, QEvent* event)
{
    // Scrolling to the present position applies the limits again, in case the page has become
    // shorter.
    if (event->type() == QEvent::Resize && object == ChildPage())
        ScrollTo(-ChildPage()->y());
    return false;
}

void CScrollPage::ScrollTo(int y)
{
    QWidget* child = ChildPage();
    if (!child)
        return m_mark->hide();
    // A page of 500 in a frame of 200 allows 0 to 300; a page that fits allows only 0.
    const int offset = std::clamp(y, 0, std::max(0, child->height() - height()));
    child->move(0, -offset);
    m_mark->Show(offset, child->height());
}

void CScrollPage::ScrollBy(int pixels)
{
    if (const QWidget* child = ChildPage())
        ScrollTo(pixels - child->y());
}

void CScrollPage::OnChildPageFocusWgtChange(QRect rect)
{
    const QWidget* child = ChildPage();
    if (!child)
        return;
    const int offset = -child->y();
    // Moves no further than needed. QRect::bottom() is inclusive: at offset 0 and height 200, a
    // bottom of 250 scrolls to 51, which shows pixels 51 to 250.
    if (rect.top() < offset)
        ScrollTo(rect.top());
    else if (rect.bottom() >= offset + height())
        ScrollTo(rect.bottom() + 1 - height());
}

void CScrollPage::resizeEvent(QResizeEvent*)
{
    if (const QWidget* child = ChildPage())
        ScrollTo(-child->y());
}

CR7XScrollPage::CR7XScrollPage(QWidget* parent) : CScrollPage(parent) {}

void CR7XScrollPage::AutoResizeByHeight(int height, int)
{
    // The bottom edge stays in place: at y 100, going from height 50 to 80 moves the top to 70.
    setGeometry(x(), y() + this->height() - height, width(), height);
}

void CR7XScrollPage::SetSingleStep(int pixels) { m_singleStep = pixels; }
void CR7XScrollPage::SetPageStep(int pixels) { m_pageStep = pixels; }

bool CR7XScrollPage::ProcessPhonekey(int key)
{
    const struct { int id, step; } steps[] = {
        {PHONE_KEY_UP, -m_singleStep}, {PHONE_KEY_DOWN, m_singleStep},
        {PHONE_KEY_LEFT, -m_pageStep}, {PHONE_KEY_RIGHT, m_pageStep},
    };
    const auto* row = FindRow(steps, key);
    if (row)
        ScrollBy(row->step);
    // True for the four keys even at the end of the page, where nothing moves.
    return row;
}
