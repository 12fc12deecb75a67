#include "RunningPage.h"
#include "ScreenTest.h"
#include "configParser.h"

static bool g_asked = false;
static int PlaySipClient(msgObject& msg)
{
    if (msg.id == SIP_REQ_REGISTER)
        g_asked = msgPostMsgToThread(msgGetThreadByName("app_phoneui"), PHONE_MSG_LINE_STATE, msg.wParam, LINE_REGISTERED);
    return 1;
}

class RunningPage : public ScreenTest {
protected:
    // The rows as the page shows them.
    static QStringList Shown()
    {
        QStringList texts;
        for (const QLabel* label : UIManager_GetTopWindow()->findChildren<QLabel*>())
            texts += label->text();
        return texts;
    }
};

TEST_F(RunningPage, Says_what_runs_and_keeps_up)
{
    configParser_Init();
    configParser_SetConfigInt(configParser_GetAccountConfigName("AccountEnable", 1), 1);
    auto* page = Open<CRunningPage>("running");
    EXPECT_EQ(Shown().filter("Not running").size(), 2);
    EXPECT_FALSE(Shown().contains("Registered"));

    auto* line = msgLaunchCallbackWorkThread("app_sipClient1", PlaySipClient);
    auto* client = msgLaunchCallbackWorkThread("app_sipServer", PlaySipClient);
    EXPECT_TRUE(QTest::qWaitFor([] { return Shown().contains("Registered"); }));
    EXPECT_TRUE(g_asked);
    EXPECT_EQ(Shown().filter("Not running").size(), 1);

    Press(PHONE_KEY_LINE1 + 1);
    EXPECT_EQ(page->m_pFrame->GetCurrentIndex(), 4);
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(client);
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(line);
}
