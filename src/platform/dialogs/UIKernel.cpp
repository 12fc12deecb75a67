#include "UIKernel.h"
#include <QMouseEvent>
#include "BaseDialog.h"
#include "PcKeyboard.h"
#include "StyleUI.h"
#include "UIManager.h"
#include "phonehandlers.h"

// One point is one pixel, whatever the monitor.
static int& WithPhoneResolution(int& argc)
{
    if (!qEnvironmentVariableIsSet("QT_FONT_DPI"))
        qputenv("QT_FONT_DPI", "72");
    return argc;
}

QDSKApplication::QDSKApplication(int& argc, char** argv) : QApplication(WithPhoneResolution(argc), argv)
{
    platform_RegisterHandlers();
}

static bool TopDialogTakes(QObject* receiver, QEvent* press)
{
    CBaseDialog* dialog = UIManager_GetTopWindow();
    return isChildOf(receiver, dialog) && dialog->eventFilter(receiver, press);
}

bool QDSKApplication::notify(QObject* receiver, QEvent* event)
{
    if (!event->spontaneous())
        return QApplication::notify(receiver, event);
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease) {
        pcKeyboard_Send(*static_cast<QKeyEvent*>(event));
        return true;
    }
    if (event->type() == QEvent::MouseButtonPress && TopDialogTakes(receiver, event))
        return true;
    return QApplication::notify(receiver, event);
}
