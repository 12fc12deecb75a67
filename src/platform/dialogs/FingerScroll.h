// Scrolling by finger and wheel, the same on all screens. More than 8 pixels of movement scroll; a row acts when it is
// let go.
#pragma once

class QEvent;
class QObject;

// Base of widgets whose content may be taller than they are.
class CScrollable {
public:
    virtual void ScrollBy(int pixels) = 0;      // down, or up when negative; stops at the ends
    virtual void EndScroll() {}                 // the finger has let go: rows may settle
protected:
    ~CScrollable() = default;
};

// How far to scroll from this offset until a row begins at the upper edge.
inline int scroll_ToNearestRow(int offset, int rowHeight)
{
    return (offset + rowHeight / 2) / rowHeight * rowHeight - offset;
}

// For events of mouse and touch, before the receiver sees them: true when they scrolled.
bool fingerScroll_Uses(QObject* receiver, QEvent* event);
