/*
 * Turns left mouse presses and releases on a button into key events through an event filter; a
 * click() from a program becomes a press and release in one go.
 */
#include "KeyButton.h"
#include <QAbstractButton>
#include <QMouseEvent>
#include "InputHook.h"

class CKeyMouse : public QObject {
public:
    CKeyMouse(QAbstractButton* button, int key) : QObject(button), m_button(button), m_key(key) {}

    bool eventFilter(QObject*, QEvent* event) override
    {
        const auto type = event->type();
        // Qt sends a double click in place of the second press, so a quick second tap needs it.
        const bool press = type == QEvent::MouseButtonPress || type == QEvent::MouseButtonDblClick;
        if (!press && type != QEvent::MouseButtonRelease)
            return false;
        // Other mouse buttons pass through: CLineKeyPanel gets its right click this way.
        if (static_cast<QMouseEvent*>(event)->button() != Qt::LeftButton)
            return false;
        m_button->setDown(press);
        inputHook_SendKey(m_key, press);
        // The button never sees the event. Otherwise it would also emit clicked() and send the key
        // twice.
        return true;
    }

private:
    QAbstractButton* const m_button;
    const int m_key;
};

void keyButton_Connect(QAbstractButton* button, int key)
{
    button->installEventFilter(new CKeyMouse(button, key));
    QObject::connect(button, &QAbstractButton::clicked, button, [key] {        // only when a program calls click()
        inputHook_SendKey(key, true);
        inputHook_SendKey(key, false);
    });
}
