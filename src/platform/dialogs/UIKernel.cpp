#include "UIKernel.h"
#include <QMouseEvent>
#include <QScreen>
#include <algorithm>
#include "BaseDialog.h"
#include "FingerScroll.h"
#include "Hand.h"
#include "PcKeyboard.h"
#include "StyleUI.h"
#include "UIManager.h"
#include "phonehandlers.h"

// The largest whole factor with which the window fits two thirds of the monitor. Qt takes it only before there is an
// application object, and only such an object knows the monitor.
static void ChooseWindowSize(int argc, char** argv)
{
    if (qEnvironmentVariableIsSet("QT_SCALE_FACTOR"))
        return;
    const QSize monitor = QGuiApplication(argc, argv).primaryScreen()->size() * 2 / 3;
    const int factor = std::min(monitor.width() / 480, monitor.height() / 340);
    qputenv("QT_SCALE_FACTOR", QByteArray::number(std::max(1, factor)));
}

static int& WithPhoneSurroundings(int& argc, char** argv)
{
    if (!qEnvironmentVariableIsSet("QT_FONT_DPI"))
        qputenv("QT_FONT_DPI", "72");           // one point is one pixel, whatever the monitor
    qputenv("QT_IM_MODULE", "none");            // the desktop's input method would keep keys for itself
    ChooseWindowSize(argc, argv);
    return argc;
}

QDSKApplication::QDSKApplication(int& argc, char** argv) : QApplication(WithPhoneSurroundings(argc, argv), argv)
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
    const CHand hand;
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease) {
        pcKeyboard_Send(*static_cast<QKeyEvent*>(event));
        return true;
    }
    if (fingerScroll_Uses(receiver, event))
        return true;
    if (event->type() == QEvent::MouseButtonPress && TopDialogTakes(receiver, event))
        return true;
    return QApplication::notify(receiver, event);
}
