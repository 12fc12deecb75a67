#include "UIKernel.h"
#include <QMouseEvent>
#include <QScreen>
#include <QTimer>
#include <algorithm>
#include <utility>
#include "BaseDialog.h"
#include "FingerScroll.h"
#include "Language.h"
#include "MsgBox.h"
#include "PcKeyboard.h"
#include "PopupBox.h"
#include "PressGuard.h"
#include "StyleUI.h"
#include "UIManager.h"
#include "WholeFile.h"
#include "phonehandlers.h"

// Scales the window by the largest whole factor with which it fits two thirds of the monitor. Qt reads the factor
// before the application object exists, but only such an object knows the monitor: hence a temporary one.
static void ChooseWindowSize(int argc, char** argv)
{
    if (qEnvironmentVariableIsSet("QT_SCALE_FACTOR"))
        return;
    const QSize monitor = QGuiApplication(argc, argv).primaryScreen()->size() * 2 / 3;
    const int factor = std::min(monitor.width() / 480, monitor.height() / 340);
    qputenv("QT_SCALE_FACTOR", QByteArray::number(std::max(1, factor)));
}

static int& SetUpEnvironment(int& argc, char** argv)
{
    if (!qEnvironmentVariableIsSet("QT_FONT_DPI"))
        qputenv("QT_FONT_DPI", "72");           // one point is one pixel, whatever the monitor
    qputenv("QT_IM_MODULE", "none");            // the desktop's input method would intercept keys
    ChooseWindowSize(argc, argv);
    return argc;
}

QDSKApplication::QDSKApplication(int& argc, char** argv) : QApplication(SetUpEnvironment(argc, argv), argv)
{
    platform_RegisterHandlers();
}

static bool TopDialogHandles(QObject* receiver, QEvent* press)
{
    CBaseDialog* dialog = UIManager_GetTopWindow();
    return isChildOf(receiver, dialog) && dialog->eventFilter(receiver, press);
}

// Tells the user that a file could not be written, so that the many places that store settings and lists need not
// (though some do). Not during a call, since the message box would block its keys.
static void ReportWriteError()
{
    const QString text = GetLanguageHelper()->TranslateText("No space left!");
    const CPopupBox* box = CPopupBox::Top();
    if (!UIManager_IsOpen(WINDOW_TALK) && !(box && box->Text() == text))
        MsgBox_Tell("Not stored", text);
}

bool QDSKApplication::notify(QObject* receiver, QEvent* event)
{
    static int told = 0;
    const bool isUsed = Deliver(receiver, event);
    const int failed = FailedReplacements();
    if (std::exchange(told, failed) != failed)
        QTimer::singleShot(0, this, ReportWriteError);          // later, since this event may be nested in another one
    return isUsed;
}

bool QDSKApplication::Deliver(QObject* receiver, QEvent* event)
{
    if (event->type() == QEvent::ContextMenu)
        return true;                            // an edit would open a menu that no phone key can close
    if (!event->spontaneous())
        return QApplication::notify(receiver, event);
    const CUserPress userPress;
    if (event->type() == QEvent::KeyPress || event->type() == QEvent::KeyRelease) {
        pcKeyboard_Send(*static_cast<QKeyEvent*>(event));
        return true;
    }
    if (fingerScroll_Uses(receiver, event))
        return true;
    if (event->type() == QEvent::MouseButtonPress && TopDialogHandles(receiver, event))
        return true;
    return QApplication::notify(receiver, event);
}
