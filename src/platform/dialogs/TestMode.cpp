#include "TestMode.h"
#include <atomic>
#include "BaseUI.h"
#include "PlainPage.h"

static std::atomic<bool> g_running{false};

// The test runs as long as its page is open.
class CTestModePage : public CPlainPage {
public:
    static CBaseDialog* CreateInstance() { return new CTestModePage; }
    void SetData(void*) override
    {
        SetTitle("Test mode");
        ShowText("The phone is being tested.");
    }
    void Init() override { g_running = true; }
    void Uninit() override { g_running = false; }
};

void TestMode_Init() { CDialogFactory::RegisterDialog("test_mode", CTestModePage::CreateInstance); }
void TestMode_TestBegin() { BaseUI_CreateSubPage("test_mode", 0); }
bool TestMode_IsTestRunning() { return g_running; }
