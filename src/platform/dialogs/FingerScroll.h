// Scrolling by finger and wheel, the same on all screens. A movement of more than 8 pixels scrolls; a row acts when the
// finger is lifted.
#pragma once

class QEvent;
class QObject;

// Base of widgets whose content may be taller than they are.
class CScrollable {
public:
    virtual void ScrollBy(int pixels) = 0;      // down, or up when negative; stops at the ends
    virtual void EndScroll() {}                 // the finger is lifted: rows may snap into place
protected:
    ~CScrollable() = default;
};

// How far to scroll from this offset until a row begins at the upper edge.
inline int scroll_ToNearestRow(int offset, int rowHeight)
{
    return (offset + rowHeight / 2) / rowHeight * rowHeight - offset;
}

// Gets each event before its receiver. True: used for scrolling, the receiver must not see it.
bool fingerScroll_Uses(QObject* receiver, QEvent* event);
