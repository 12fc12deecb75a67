// For tests of screens: the application object, keys, and what the phone shows. Link Qt6::Test.
#pragma once
#include <QApplication>
#include <QLabel>
#include <QTest>
#include <QTimer>
#include <chrono>
#include <fstream>
#include <functional>
#include <gtest/gtest.h>
#include <string>
#include <vector>
#include "BaseDialog.h"
#include "InputHook.h"
#include "MainWnd.h"
#include "MsgBox.h"
#include "PopupBox.h"
#include "StyleUI.h"
#include "UIKernel.h"
#include "UIManager.h"
#include "etlBase.h"

extern "C" [[gnu::used]] inline const char* __lsan_default_suppressions() { return "leak:libfontconfig"; }

// The runtime's clock in these tests. g_ahead lets time pass for the press guard.
inline unsigned g_ahead = 0;
[[gnu::used]] inline unsigned etlGetTickCount()
{
    using namespace std::chrono;
    return g_ahead + static_cast<unsigned>(duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count());
}

// The application that all screens of a test program share.
inline void StartScreens()
{
    static int argc = 1;
    static char name[] = "test";
    static char* argv[] = {name, nullptr};
    if (qApp)
        return;
    qputenv("QT_QPA_PLATFORM", "offscreen");
    QApplication::setStyle(new qM5XStyle);
    new QDSKApplication(argc, argv);
    UIManager_Init();
    UIManager_SetMainWnd(GetMainWndInstance());
}

class ScreenTest : public testing::Test {
protected:
    static void SetUpTestSuite() { StartScreens(); }
    void TearDown() override
    {
        while (CBaseDialog* dialog = UIManager_GetTopWindow())
            UIManager_PutPrivateDlg(dialog);
        inputHook_SetPhoneKeyProc(nullptr);
        ProcessEvents();
        MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);             // also one from a late notice
    }

    static void Press(int key) { inputHook_SendKey(key, true); }
    static void Press(const std::vector<int>& keys)
    {
        for (const int key : keys)
            Press(key);
    }
    static void Type(const std::string& text) { Press({text.begin(), text.end()}); }
    static void SkipPressGuard() { g_ahead += 3000; }   // so that the next press is not ignored

    // Runs the event loop once: handles waiting events and deletes closed dialogs.
    static void ProcessEvents()
    {
        QEventLoop loop;
        QTimer::singleShot(0, &loop, &QEventLoop::quit);
        loop.exec();
    }

    // Calls `act` while the next message box waits for the user.
    static void Meanwhile(std::function<void()> act) { QTimer::singleShot(0, act); }

    static QString Text(const char* name) { return GetMainWndInstance()->findChild<QLabel*>(name)->text(); }
    static QString BoxText()                    // of the newest message box, "" without one
    {
        const CPopupBox* box = CPopupBox::Top();
        return box ? box->findChild<QLabel*>("popupText")->text() : QString();
    }
    static QString SoftKey(int place)
    {
        return GetMainWndInstance()->findChild<QPushButton*>(QString("softkey%1").arg(place))->text();
    }

    template <class Dialog>
    static Dialog* Open(const char* name)
    {
        CDialogFactory::RegisterDialog(name, []() -> CBaseDialog* { return new Dialog; });
        auto* dialog = static_cast<Dialog*>(UIManager_CreatePrivateDlg(name, ""));
        UIManager_UpdateWnd(dialog);
        return dialog;
    }
};
