// phoneui: starts the user interface and all feature logic on one thread, runs the event loop, and ends them in order.
#include <QMetaType>
#include "BaseDialog.h"
#include "BaseUI.h"
#include "DeviceLib.h"
#include "InputHook.h"
#include "Language.h"
#include "MainWnd.h"
#include "RunningPage.h"
#include "StyleUI.h"
#include "TestMode.h"
#include "UIKernel.h"
#include "UIManager.h"
#include "configParser.h"
#include "powerled.h"
#include "startup.h"
#include "trace.h"

bool g_bAfterInit = false;

// Each part joins with one line. The order matters: settings first, windows before the keys that appear in them.
static void StartParts()
{
    configParser_Init();
    GetLanguageHelper()->InitializeLangHelper("English");
    GetThemeManager()->LoadTheme("/phone/resource/theme/M52Image/");
    inputHook_EnableHook(0);
    TestMode_Init();
    BaseUI_RegisterDlgClass();
    CDialogFactory::RegisterDialog("CRunningPage", CRunningPage::CreateInstance);
    UIManager_Init();
    UIManager_SetMainWnd(GetMainWndInstance());
}

static void StopParts()
{
    configParser_Uninit();
}

static void ShowFirstScreen()
{
    CBaseDialog* first = UIManager_CreatePrivateDlg("CRunningPage", "");
    powerled_Init();
    UIManager_UpdateWnd(first);
}

static void ChooseStartMode()
{
    if (netGetMACText('-') == "02-A7-3C-00-00-00")          // a phone that was never given its own address
        TestMode_TestBegin();
}

// The command line ("-l ANY=7") goes before the setting.
static void ApplyLogLevel(int argc, char** argv)
{
    RunCmdRecord record = {};
    run_cmd_parse(&record, argc, argv, 0);
    const std::string level = "ANY =" + std::to_string(configParser_GetConfigInt("ServerLogLevel"));
    if (!record.given)
        record.level = level.c_str();
    run_cmd_log_apply(&record);
}

int main(int argc, char** argv)
{
    QApplication::setStyle(new qM5XStyle);
    static QDSKApplication application(argc, argv);
    QApplication::setFont(MakeUIFont(18, 75));
    qRegisterMetaType<std::string>("std::string");          // may travel in queued signals

    StartParts();
    ShowFirstScreen();
    ChooseStartMode();
    ApplyLogLevel(argc, argv);
    g_bAfterInit = true;

    QApplication::exec();
    StopParts();
    return 0;
}
