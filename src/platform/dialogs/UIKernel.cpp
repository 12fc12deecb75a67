#include "UIKernel.h"
#include <QMouseEvent>
#include "BaseDialog.h"
#include "PcKeyboard.h"
#include "StyleUI.h"
#include "UIManager.h"
#include "phonehandlers.h"

static int& WithPhoneSurroundings(int& argc)
{
    if (!qEnvironmentVariableIsSet("QT_FONT_DPI"))
        qputenv("QT_FONT_DPI", "72");           // one point is one pixel, whatever the monitor
    qputenv("QT_IM_MODULE", "none");            // the desktop's input method would keep keys for itself
    return argc;
}

QDSKApplication::QDSKApplication(int& argc, char** argv) : QApplication(WithPhoneSurroundings(argc), argv)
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
    if (event->type() == QEvent::ContextMenu)
        return true;                            // an edit would open a menu that no phone key can close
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
