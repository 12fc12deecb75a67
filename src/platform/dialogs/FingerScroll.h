// Scrolling by finger and wheel, the same on all screens. More than 8 pixels of movement scroll; a row acts when it is
// let go.
#pragma once

class QEvent;
class QObject;

// Base of widgets whose content may be taller than they are.
class CScrollable {
public:
    virtual void ScrollBy(int pixels) = 0;      // down, or up when negative; stops at the ends
protected:
    ~CScrollable() = default;
};

// For events of mouse and touch, before the receiver sees them: true when they scrolled.
bool fingerScroll_Uses(QObject* receiver, QEvent* event);
