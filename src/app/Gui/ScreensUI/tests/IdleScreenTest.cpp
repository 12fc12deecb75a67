#include <gmock/gmock.h>
#include <QRegularExpression>
#include "AccountManager.h"
#include "BaseUI.h"
#include "FeatureUI.h"
#include "GuiThread.h"
#include "Idle/ProgrammableKeyManager.h"
#include "IdleScreenUI.h"
#include "KeyGuard.h"
#include "KeyStore.h"
#include "PopupBox.h"
#include "Pages/PageTable.h"
#include "ScreenTest.h"
#include "awaymode.h"
#include "callcore.h"
#include "configParser.h"
#include "etlFile.h"
#include "keypanel.h"
#include "messages.h"
#include "phonekit.h"

std::vector<int> g_idleKeys;
void talkLogic_EnterPredialUI(int key, int) { g_idleKeys.push_back(key); }

constexpr int kEmergencyKey = PHONE_KEY_HOTKEY1 + 1;
bool CommonUnits_IsEmergencyKey(int key) { return key == kEmergencyKey; }

bool CommonUnits_OnProgramablekeyProcess(int key)
{
    g_idleKeys.push_back(key);
    return true;
}

int g_forwards = 0;                             // the ForwardTypes that are on
std::string g_forwardTarget = "204";            // of all of them
int fwd_IsForwardOn(int, int type) { return (g_forwards & type) != 0; }
const FWDElem* fwd_GetFWDElemData(int, ForwardType type)
{
    static FWDElem rule;
    rule = {(g_forwards & type) != 0, g_forwardTarget, {}};
    return &rule;
}

class IdleScreen : public ScreenTest {
protected:
    void SetUp() override
    {
        g_idleKeys.clear();
        RegisterPages();
        Idle_RegisterDlgClass();
        UIManager_UpdateWnd(UIManager_CreatePrivateDlg("CDlgIdleScreen", ""));
    }
};

TEST_F(IdleScreen, Shows_a_default_text_for_status_items_without_one)
{
    CommonUnits_TurnOnStatusMgr();
    CommonUnits_AddStatus(STATUS_DND, "");
    CommonUnits_AddStatus(STATUS_FORWARD, "Forward to 204");
    ProcessEvents();
    EXPECT_TRUE(Text("labStates").startsWith("Forward to 204\nDo not disturb")) << Text("labStates").toStdString();
    CommonUnits_RemoveStatus(STATUS_DND);
    ProcessEvents();
    EXPECT_FALSE(Text("labStates").contains("Do not disturb"));
}

TEST_F(IdleScreen, Shows_each_active_call_forwarding_rule)
{
    CommonUnits_TurnOnStatusMgr();
    for (const auto& [rules, text] : std::map<int, const char*>{
             {FORWARD_BUSY | FORWARD_NO_ANSWER, "When busy to 204\nUnanswered to 204"},
             {FORWARD_ALL, "Forward to 204"}}) {
        g_forwards = rules;
        CommonUnits_AddStatus(STATUS_FORWARD, "");
        ProcessEvents();
        EXPECT_EQ(Text("labStates"), text);
        CommonUnits_RemoveStatus(STATUS_FORWARD);
    }
    g_forwards = 0;
}

TEST_F(IdleScreen, The_title_shows_the_default_line_and_its_registration_state)
{
    CAccountManager& lines = *CAccountManager::GetInstance();
    const auto title = [&](const char* label, const char* display) {
        for (const auto& [key, value] : std::map<std::string, std::string>{
                 {"AccountEnable", "1"}, {"AccountUserName", "301"}, {"AccountLabel", label},
                 {"AccountDisplayName", display}})
            configParser_SetConfigString(configParser_GetAccountConfigName(key, 0), value);
        lines.LoadLineAccountById(0);
        lines.GetAccountByAccountId(0)->SetAccountState(LINE_REGISTERED);
        lines.SetDefaultAccount(lines.GetAccountByAccountId(0));
        GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_LOGO);
        return Text("labTitle");
    };
    EXPECT_EQ(title("Support", "Alice Weber"), "301  Alice Weber");
    EXPECT_EQ(title("Support", ""), "301  Support");
    EXPECT_EQ(title("", ""), "301");
    CAccount& line = *lines.GetAccountByAccountId(0);
    for (const auto& [state, shown] : std::map<LINE_STATE, const char*>{
             {LINE_REGISTERING, "301 · Registering"}, {LINE_FAILED, "301 · Not registered"}}) {
        line.SetAccountState(state);
        lines.SetDefaultAccount(nullptr);
        ProcessEvents();
        EXPECT_EQ(Text("labTitle"), shown);
    }
    configParser_SetConfigInt(configParser_GetAccountConfigName("AccountEnable", 0), 0);
    GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_LOGO);
    EXPECT_EQ(Text("labTitle"), "No line");
}

TEST_F(IdleScreen, Soft_keys_without_a_label_get_a_readable_name_that_fits)
{
    static const QRegularExpression kIdentifier("_|[a-z][A-Z]");
    const QFontMetrics letters(MakeUIFont(14, 75));
    for (const KeyType& type : kKeyTypes) {
        if (!(type.traits & ON_SOFT_KEYS))
            continue;
        {
            CKeyStore keys(KEYS_OF_IDLE_SCREEN);
            keys.Load();
            keys.SetKey(0, {type.id, "", "-1", "", ""});
            keys.Save();
        }
        NS_CU::CProgrammableKeyManager::GetInstance()->LoadProgramablekeysInfo();
        GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_PROGRAMKEY);
        const QString label = SoftKey(1);
        EXPECT_EQ(label.isEmpty(), type.id == DSSKEY_NA) << type.caption;
        EXPECT_FALSE(label.contains(kIdentifier)) << label.toStdString();
        EXPECT_LE(letters.horizontalAdvance(label), 104) << label.toStdString();
    }
}

TEST_F(IdleScreen, Shows_the_logo_that_the_user_has_chosen)
{
    const auto look = [](int logo) {
        configParser_SetConfigInt("LCDLogo", logo);
        GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_LOGO);
        return UIManager_GetTopWindow()->grab({0, 140, 480, 100}).toImage();    // without the clock
    };
    const QImage none = look(0);
    configParser_SetConfigString("TextLogo", "Weber");
    EXPECT_NE(look(1), none);
    EXPECT_EQ(look(2), none) << "the picture is missing";
    pathCreateDirectory("/config/Pics");
    QImage picture(30, 20, QImage::Format_RGB32);
    picture.fill(Qt::red);
    picture.save("/config/Pics/logo.dob", "PNG");
    EXPECT_NE(look(2), none);
    configParser_SetConfigInt("LCDLogo", 0);
}

TEST_F(IdleScreen, Pops_up_the_newest_notification_until_it_is_dismissed_or_resolved)
{
    const auto box = [] {
        ProcessEvents();
        return CPopupBox::Top() ? BoxText() + "|" + SoftKey(1) : "";
    };
    CommonUnits_TurnOnStatusMgr();
    CommonUnits_RemoveStatus(STATUS_NETWORK_FAULT);
    EXPECT_EQ(box(), "");
    CommonUnits_AddStatus(STATUS_MISSED_CALL, "Missed calls: 1");
    CommonUnits_AddStatus(STATUS_TEXT_MESSAGE, "2");
    EXPECT_EQ(box(), "New messages: 2|Read");
    CBaseDialog* call = Open<CBaseDialog>("call");
    CommonUnits_AddStatus(STATUS_TEXT_MESSAGE, "3");
    EXPECT_EQ(box(), "");
    UIManager_PutPrivateDlg(call);
    EXPECT_EQ(box(), "New messages: 3|Read");
    CommonUnits_RemoveStatus(STATUS_TEXT_MESSAGE);
    EXPECT_EQ(box(), "Missed calls: 1|View");
    Press(PHONE_KEY_CANCEL);
    UIManager_PutPrivateDlg(Open<CBaseDialog>("call"));
    EXPECT_EQ(box(), "");
    SettingUI_OfferRestart();
    EXPECT_EQ(box(), "The new settings need a restart.|Restart");
    CommonUnits_RemoveStatus(STATUS_RESTART);
    CommonUnits_RemoveStatus(STATUS_MISSED_CALL);
}

TEST_F(IdleScreen, A_repeated_network_fault_pops_up_only_once)
{
    CommonUnits_TurnOnStatusMgr();
    CommonUnits_AddStatus(STATUS_NETWORK_FAULT, "IP conflict");
    ProcessEvents();
    ASSERT_TRUE(CPopupBox::Top());
    Press(PHONE_KEY_CANCEL);
    CommonUnits_AddStatus(STATUS_NETWORK_FAULT, "IP conflict");
    ProcessEvents();
    EXPECT_FALSE(CPopupBox::Top());
    EXPECT_TRUE(Text("labStates").contains("IP conflict")) << Text("labStates").toStdString();
    CommonUnits_RemoveStatus(STATUS_NETWORK_FAULT);
}

TEST_F(IdleScreen, Touching_a_status_line_opens_its_page)
{
    CommonUnits_TurnOnStatusMgr();
    CommonUnits_AddStatus(STATUS_DND, "");
    ProcessEvents();
    QTest::mouseClick(GetMainWndInstance()->findChild<QWidget*>("labStates"), Qt::LeftButton, {}, {30, 10});
    EXPECT_EQ(UIManager_GetTopWindow()->objectName(), "account_dnd");
    CommonUnits_RemoveStatus(STATUS_DND);
}

TEST_F(IdleScreen, Touching_the_last_line_lists_the_status_items_that_do_not_fit)
{
    const int items[] = {STATUS_AUTO_ANSWER, STATUS_VPN, STATUS_HEADSET, STATUS_BLUETOOTH, STATUS_DND};
    CommonUnits_TurnOnStatusMgr();
    for (int item : items)
        CommonUnits_AddStatus(item, "");
    CommonUnits_AddStatus(STATUS_FORWARD, "When busy to 204\nUnanswered to 204");
    ProcessEvents();
    EXPECT_TRUE(Text("labStates").endsWith("\nHeadset\n2 more")) << Text("labStates").toStdString();
    auto* states = GetMainWndInstance()->findChild<QWidget*>("labStates");
    QTest::mouseClick(states, Qt::LeftButton, {}, {30, states->height() - 10});
    for (int i = 0; i < 5; ++i)
        Press(PHONE_KEY_DOWN);
    Press(PHONE_KEY_OK);
    EXPECT_EQ(UIManager_GetTopWindow()->objectName(), "vpn");
    for (int item : items)
        CommonUnits_RemoveStatus(item);
    CommonUnits_RemoveStatus(STATUS_FORWARD);
}

TEST_F(IdleScreen, The_screen_saver_ends_on_a_touch_without_pressing_keys_and_on_a_new_page_or_box)
{
    auto* window = GetMainWndInstance();
    const auto sleep = [=] {
        configParser_SetConfigInt("ScreenSaverTimeout", 1);
        const bool begins = QTest::qWaitFor([=] { return window->childAt(240, 100)->objectName() == "screenSaver"; });
        configParser_SetConfigInt("ScreenSaverTimeout", 0);
        return begins;
    };
    SkipPressGuard();
    ASSERT_TRUE(sleep());
    for (int i = 0; i < 2; ++i)                 // a double tap
        QTest::mouseClick(window->windowHandle(), Qt::LeftButton, {}, {300, 250});
    EXPECT_EQ(g_idleKeys, std::vector<int>());
    QTest::qWait(kReactionTime + 100);
    QTest::mouseClick(window->windowHandle(), Qt::LeftButton, {}, {300, 250});
    EXPECT_EQ(g_idleKeys, std::vector<int>{PHONE_KEY_HOTKEY1 + 2});

    BaseUI_CreateSubPage("local_directory", 0);
    ASSERT_TRUE(sleep());
    BaseUI_CreateSubPage("directories", 0);
    EXPECT_NE(window->childAt(240, 100)->objectName(), "screenSaver");
    ASSERT_TRUE(sleep());
    Meanwhile([=] {
        EXPECT_NE(window->childAt(60, 250)->objectName(), "screenSaver") << "it hides the keys of a message box";
        MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    });
    MsgBox_PopupMessageBox("", "Restart now?", POPUPBOX_WARNING, 0, "OK", "Cancel");
}

TEST_F(IdleScreen, While_locked_allows_only_unlocking_and_emergency_calls)
{
    configParser_SetConfigInt("PhoneLock", 2);
    keyGuard_Lock(true);
    Press(kEmergencyKey);
    Press(PHONE_KEY_HOTKEY4);
    EXPECT_EQ(UIManager_GetTopWindow()->objectName(), "keyguard_unlock");
    Press(PHONE_KEY_CANCEL);
    BaseUI_CreateSubPage("local_directory", 0);
    EXPECT_EQ(UIManager_GetTopWindow()->objectName(), "keyguard_unlock");
    Press(PHONE_KEY_CANCEL);
    CommonUnits_AddStatus(STATUS_TEXT_MESSAGE, "1");
    ProcessEvents();
    EXPECT_EQ(BoxText() + SoftKey(1) + SoftKey(4), "New messages: 1Close");
    Press(PHONE_KEY_CANCEL);
    Press('1');                                 // for emergency calls
    EXPECT_EQ(g_idleKeys, (std::vector<int>{kEmergencyKey, '1'}));
    configParser_SetConfigInt("PhoneLock", 1);
    dsskey_OnDssKeyClick(DSSKEYINFO(DMT_LINEKEY_MODULE, 0, -1));
    EXPECT_EQ(Text("labStatus"), "The phone is locked");
    keyGuard_Lock(false);
    configParser_SetConfigInt("PhoneLock", 0);
}
