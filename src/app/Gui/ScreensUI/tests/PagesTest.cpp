/*
 * Checks the phone's pages by pressing keys or touching the screen and then comparing the window
 * on top, the text of a message box, the stored settings and the numbers dialled. The functions in
 * front of the fixture replace the program's own functions for calls, logins, keys, servers and
 * directories: they record into lists or obey flags at file scope. The fixture empties g_dialled
 * and g_logins before a test; the other lists and flags declared here keep their values until a
 * test changes them back. Where a key press opens a question, its answer is given to Meanwhile
 * beforehand, as the press does not return until the box closes. Server answers are delivered by
 * hand, through GuiThread::Hear or AnswerSearch, so that a test chooses their order.
 */
#include <gmock/gmock.h>
#include <QComboBox>
#include <QPainter>
#include <filesystem>
#include <random>
#include "AccountManager.h"
#include "AutoPCodePaser.h"
#include "BaseUI.h"
#include "Bluetooth.h"
#include "CallCenter.h"
#include "CallInfo.h"
#include "CallLog.h"
#include "ContactGeneralModel.h"
#include "ContactRemoteModel.h"
#include "DateAndTimeController.h"
#include "DefaultIcons.h"
#include "DssKeyManager.h"
#include "FeatureUI.h"
#include "Files.h"
#include "GuiThread.h"
#include "KeyGuard.h"
#include "Ldap.h"
#include "LdapAction.h"
#include "LdapClient.h"
#include "Menu.h"
#include "Pages/Icons.h"
#include "Pages/PageTable.h"
#include "PhoneKeys.h"
#include "Recorded.h"
#include "ScreenTest.h"
#include "Servers.h"
#include "SoundController.h"
#include "StatusItems.h"
#include "TalkScreen.h"
#include "TalkScreenData.h"
#include "TalkUI.h"
#include "TextMessageController.h"
#include "VoiceMailController.h"
#include "audiopath.h"
#include "awaymode.h"
#include "callcore.h"
#include "configParser.h"
#include "featuresvc.h"
#include "messages.h"
#include "phonekit.h"
#include "prefs.h"
#include "roam.h"

using testing::ContainsRegex, testing::ElementsAre;

// Filled by the replaced functions below and emptied by SetUp. Tests that check several cases in a
// loop also empty g_dialled between them, mostly with std::exchange.
static std::vector<std::string> g_dialled, g_logins;

static std::string g_hidden;                    // by the user's level
bool Setting_ShouldMenuShow(std::string menu) { return menu != g_hidden; }

static std::string g_readOnly;                  // one setting
static bool g_isClosed, g_isReadOnly;           // apply to all settings
// Finds out whether the name is known by storing "2" and reading it back. This overwrites the
// setting, so the two callers below ask only when a restriction applies.
static bool IsSetting(const std::string& item)  // false for unknown names, which restrict nothing
{
    return !item.empty() && (configParser_SetConfigString(item, "2"), configParser_GetConfigString(item) == "2");
}
// While g_isClosed is off, || stops before IsSetting and no setting is overwritten.
bool Setting_ShouldConfigItemShow(std::string item) { return !g_isClosed || !IsSetting(item); }
bool Setting_ISConfigReadOnly(std::string item)
{
    // IsSetting stands last because it writes: with no flag set and another name in g_readOnly,
    // the setting keeps its value.
    return (g_isClosed || g_isReadOnly || item == g_readOnly) && IsSetting(item);
}
// Records just the number. A test that cares about the line or the name has to check it elsewhere.
bool talkLogic_CallOut(const DialTarget& party)
{
    g_dialled.push_back(party.strNumber);
    return true;
}
// Records words instead of a number, so that a test can tell a voice mail call for a line from an
// ordinary call.
void NS_SETTING::CVoiceMailController::ClickInfoByIndex(int account)
{
    g_dialled.push_back("voice mail of line " + std::to_string(account));
}
// One login becomes one string, such as "susi:1 agent" for an agent with the password 1. Only the
// user susi gets in, whatever the password is.
int CallCenter_Login(const std::string& user, const std::string& password, CALL_CENTER_USER who)
{
    g_logins.push_back(user + ":" + password + (who == CALL_CENTER_AGENT ? " agent" : ""));
    return user == "susi";
}

// Each key of the phone is the fifth line, those of modules call Bert. A module can be unplugged.
static bool g_hasModule;
// The group is stored as iSubIndex. Keys without a group pass -1.
static DssKeyLogicData KeyForBert(DssKey_Type type, const char* number, int group)
{
    DssKeyLogicData key;
    key.eDKType = type;
    key.iLineIndex = 0;
    key.iSubIndex = group;
    key.strValue = number;
    key.strLabel = "Bert";
    return key;
}
// The content of every module key, whichever key or module is asked for. A test that replaces it
// puts the old value back at its end.
static DssKeyLogicData g_moduleKey = KeyForBert(DSSKEY_SPEEDDIAL, "201", -1);
// A negative expIndex means a key of the phone itself, so unplugging the module affects only
// indexes from 0 up. For the phone's keys just the type and the line are written; the other fields
// stay as the caller passed them.
bool CDssKeyManager::GetDssKeyAttrib(DSSKEY_MODULE_TYPE, int, DssKeyLogicData& key, int expIndex) const
{
    if (expIndex >= 0 && !g_hasModule)
        return false;
    if (expIndex >= 0) {
        key = g_moduleKey;
        return true;
    }
    // Line indexes count from 0, so 4 is the fifth line.
    key.eDKType = DSSKEY_LINE;
    key.iLineIndex = 4;
    return true;
}

// Requests to the server succeed. The tests send its answers.
bool RO_QueryRemoteOffice(int) { return true; }
bool CLID_QueryAnonymousCallState(int) { return true; }
bool CLID_QueryAnonymousCallRejectionState(int) { return true; }
// SetUp does not empty this list. The test that reads it compares the whole content, so an entry
// left by an earlier test in the same process would make it fail.
static std::vector<std::string> g_privacy;      // changes sent to the server

bool CLID_SetAnonymousCallState(bool on, int)
{
    g_privacy.push_back(on ? "hide" : "show");
    return true;
}

bool CLID_SetAnonymousCallRejectonState(bool on, int)
{
    g_privacy.push_back(on ? "refuse" : "take");
    return true;
}

// A directory with one person for each number. 0 finds nobody, 99 makes it fail. A search waits until the test answers.
static NS_TA::CTaskActionCallbackBase* g_searching;
// Keeps the receiver and nothing else: the number searched for is passed to AnswerSearch later. A
// newer search replaces the receiver of the one before.
bool Ldap_SearchAsync(const char*, int, int, NS_TA::CTaskActionCallbackBase* receiver, void*)
{
    g_searching = receiver;
    return true;
}

int vantoro_ldap_bind(void** handle)
{
    *handle = &g_searching;
    return 1;
}

int vantoro_ldap_ubind(void**) { return 0; }

// The number itself serves as the id of the search, which is how it reaches vantoro_ldap_result
// without any other state. "34" becomes 34, and "00" becomes 0.
int vantoro_ldap_search(void**, unsigned* searchId, const char* number)
{
    *searchId = atoi(number);
    return 1;
}

// Turns the id back into the number of the person found, so id 34 yields an entry with "34". Id 0
// succeeds with a null list, while id 99 returns 0 for failure. The entry is static: it stays
// valid after the return, but the next call overwrites it.
int vantoro_ldap_result(void**, unsigned searchId, int, int, VantoroLdapEntry** list)
{
    static VantoroLdapEntry person;
    snprintf(person.number, sizeof person.number, "%u", searchId);
    *list = searchId == 0 ? nullptr : &person;
    return searchId != 99;
}
// Nothing to free, because the entry is a static object of vantoro_ldap_result.
void vantoro_ldap_memfree(VantoroLdapEntry*) {}

// Runs a complete search with the directory functions above and hands the result to the latest
// receiver. A page must have started a search before, because g_searching is dereferenced. Calling
// it in another order than the searches were started imitates late answers.
static void AnswerSearch(const char* number)
{
    NS_TA::CLdapAction search;
    search.SetNumber(number);
    search.Exec();
    g_searching->OnTaskActionCallback(&search);
}

class Pages : public ScreenTest {
protected:
    static void SetUpTestSuite()
    {
        ScreenTest::SetUpTestSuite();
        SettingUI_RegisterDlgClass();
        std::filesystem::create_directories("/config/data");            // otherwise nothing can be stored
    }
    // Resets only the two lists. Tests that set g_hidden, g_readOnly, g_isClosed or g_isReadOnly
    // reset them on their own, or the pages of later tests would be restricted, too.
    void SetUp() override
    {
        g_dialled.clear();
        g_logins.clear();
    }

    // Reads the names from the page tables, so that the tests that walk through them cover a newly
    // added page without being changed.
    static std::vector<const char*> Names()
    {
        std::vector<const char*> names;
        for (const auto* part : kParts)
            for (const PageEntry& page : *part)
                names.push_back(page.name);
        return names;
    }

    // Takes several turns because handling one event can post the next, which a single turn might
    // leave waiting.
    static void Settle()                        // waits for the notices of a change
    {
        for (int turn = 0; turn < 10; ++turn)
            ProcessEvents();
    }

    // The name of the window in front, or an empty string if there is none. Comparing it with ""
    // is how the tests check that a page has closed or has not opened.
    static std::string Top()
    {
        const CBaseDialog* top = UIManager_GetTopWindow();
        return top ? top->objectName().toStdString() : "";
    }
};

TEST_F(Pages, Every_menu_entry_has_a_page_and_an_icon)
{
    RegisterMenuDefaultIcons();
    for (const PageEntry& menu : kMenus)
        for (const char* name : std::get<Menu>(menu.content)) {
            // Has to be an ASSERT: the next line dereferences the result and would crash on a name
            // without a page.
            ASSERT_TRUE(FindPage(name)) << name;
            EXPECT_TRUE(Exists(FindPage(name)->icon.File())) << name;
        }
}

// Opens each page with index 0 and no subject. A page that refuses this does not come to the top
// and is collected in a list, which must match the expected names exactly. A new page that needs a
// subject therefore has to be added there.
TEST_F(Pages, Pages_open_and_close_without_data_unless_their_subject_is_missing)
{
    std::vector<std::string> gone;              // pages whose subject does not exist
    for (const char* page : Names()) {
        BaseUI_CreateSubPage(page, 0);
        if (Top() != page)
            gone.push_back(page);
        // The box goes first, otherwise Cancel would answer it and leave the page open.
        MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
        Press(PHONE_KEY_CANCEL);
        EXPECT_EQ(Top(), "") << page;
    }
    EXPECT_THAT(gone, testing::UnorderedElementsAre("contact", "remote_directory", "network_directory",
                                                    "text_message_detail"));
}

// Presses keys also while message boxes wait for an answer.
TEST_F(Pages, Random_key_presses_crash_no_page)
{
    const std::vector<const char*> pages = Names();
    // One of the 16 entries is drawn at a time. OK and Down are listed twice, so they come up
    // twice as often as the others, 2 times in 16.
    const int keys[] = {PHONE_KEY_OK, PHONE_KEY_OK, PHONE_KEY_CANCEL, PHONE_KEY_UP, PHONE_KEY_DOWN, PHONE_KEY_DOWN,
                        PHONE_KEY_LEFT, PHONE_KEY_RIGHT, PHONE_KEY_BACKSPACE, PHONE_KEY_HOTKEY1, PHONE_KEY_HOTKEY1 + 1,
                        PHONE_KEY_HOTKEY1 + 2, PHONE_KEY_HOTKEY4, '1', '*', 'x'};
    // The fixed seed repeats the same sequence of keys and pages in each run, so that a crash can
    // be reproduced.
    std::mt19937 random(1);
    int steps = 600;
    QEventLoop loop;
    // Schedules its successor before it acts. If the action opens a box that runs its own event
    // loop, the timer fires inside that loop and the next key reaches the box. Scheduled
    // afterwards, the steps would stop at the first question.
    std::function<void()> step = [&] {
        // 599 steps act and the 600th ends the test. The boxes are removed first, because
        // loop.exec() cannot return while the loop of a box is still running inside it.
        if (--steps <= 0) {
            MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
            return loop.quit();
        }
        QTimer::singleShot(0, step);
        // One step in eight opens a random page with an index from 0 to 2, on top of whatever is
        // open. The others press a key.
        if (random() % 8 == 0)
            BaseUI_CreateSubPage(pages[random() % pages.size()], int(random() % 3));
        else
            Press(keys[random() % std::size(keys)]);
    };
    step();
    loop.exec();
}

// Down and OK open the second entry. The touch afterwards hits a different entry, so its result
// cannot be a leftover of the key presses.
TEST_F(Pages, A_menu_entry_opens_its_page_by_key_or_touch)
{
    BaseUI_CreateSubPage("main_menu", 0);
    Press(PHONE_KEY_DOWN);
    Press(PHONE_KEY_OK);
    EXPECT_EQ(Top(), "directories");
    Press(PHONE_KEY_CANCEL);
    QWidget* menu = UIManager_GetTopWindow();   // which has just come up
    QTest::mousePress(menu, Qt::LeftButton, {}, {100, 120});
    EXPECT_EQ(Top(), "main_menu");              // the press may become a scroll
    QTest::mouseRelease(menu, Qt::LeftButton, {}, {100, 120});
    EXPECT_EQ(Top(), "call_features");
}

TEST_F(Pages, The_call_log_calls_the_selected_entry_and_asks_before_deleting)
{
    CallLogAddItemData call;
    call.type = 2;
    for (const char* number : {"201", "202", "203"}) {
        call.remoteNumber = number;
        CallLog_AddLog(&call);
    }
    // 202 was logged between the other two, so it is in the second row whichever end of the list
    // comes first.
    BaseUI_CreateSubPage("call_log_1", 0);
    Press(PHONE_KEY_DOWN);
    Press(PHONE_KEY_OK);
    EXPECT_THAT(g_dialled, ElementsAre("202"));

    // Counts anew at each call, as the log changes between the checks.
    const auto calls = [] { return NS_CALLLOG::CCallLogModel::GetInstance()->GetLogs(0).size(); };
    // The answer has to be arranged before the key press, which returns only after the question
    // has been answered.
    Meanwhile([] { Press(PHONE_KEY_CANCEL); });
    Press(PHONE_KEY_HOTKEY1 + 1);               // "Delete All"
    EXPECT_EQ(calls(), 3u);
    // A call arrives while the question is open, and only then comes the OK. The question was
    // about three calls and there are four now, so nothing may be deleted. The inner Meanwhile
    // answers a further question with Cancel, which leaves 3 + 1 = 4 calls.
    Meanwhile([&] {
        call.remoteNumber = "204";
        CallLog_AddLog(&call);
        Press(PHONE_KEY_OK);
        Meanwhile([] { Press(PHONE_KEY_CANCEL); });
    });
    Press(PHONE_KEY_HOTKEY1 + 1);
    EXPECT_EQ(calls(), 4u) << "deletes a call that the question was not about";
    Meanwhile([] { Press(PHONE_KEY_OK); });
    Press(PHONE_KEY_HOTKEY1 + 1);
    EXPECT_EQ(calls(), 0u);
    // With an empty log there is nothing to call, open or delete, so these soft keys must be
    // blank.
    EXPECT_EQ(SoftKey(2) + SoftKey(3) + SoftKey(4), "");
}

TEST_F(Pages, Call_details_open_for_every_type_of_call)
{
    CallLogAddItemData call;
    // Starts one below the first type and ends one above the last, so that the page also has to
    // cope with types it does not know.
    for (call.type = -1; call.type <= CALL_TYPE_PARK_NOTIFY + 1; ++call.type) {
        OpenPage("call_log_detail", 0, call);
        EXPECT_EQ(Top(), "call_log_detail");
        Press(PHONE_KEY_CANCEL);
    }
}

TEST_F(Pages, The_hoteling_login_uses_the_entered_name_and_password)
{
    // The index tells the page who logs in. It comes back as the word "agent" in the recorded
    // login.
    BaseUI_CreateSubPage("hoteling_login", CALL_CENTER_AGENT);
    Type("susi");
    Press(PHONE_KEY_DOWN);
    Press('1');
    Press(PHONE_KEY_OK);
    EXPECT_THAT(g_logins, ElementsAre("susi:1 agent"));
    // The page closes because the login of susi succeeds. With any other name CallCenter_Login
    // returns 0.
    EXPECT_EQ(Top(), "");
}

TEST_F(Pages, Fields_hidden_by_a_choice_are_not_saved)
{
    auto* clock = NS_SETTING::CDateAndTimeController::GetInstance();
    DateTimeGeneralData data;
    clock->GetGeneralData(&data);
    data.timeType = data.daylightSaving = 0;    // set by hand: no time servers
    data.ntpServer1 = "time.example";
    clock->SetGeneralData(data);
    BaseUI_CreateSubPage("date_time", 0);
    // The field of the first server is shown, changed and hidden again.
    Press({PHONE_KEY_RIGHT, PHONE_KEY_DOWN, 'x', PHONE_KEY_UP, PHONE_KEY_LEFT});
    // Changes a second setting before saving. The check of daylightSaving below then proves that
    // the form was saved at all; without it, the old server name would also be found if OK had
    // done nothing.
    Press({PHONE_KEY_DOWN, PHONE_KEY_RIGHT, PHONE_KEY_OK});
    clock->GetGeneralData(&data);
    EXPECT_EQ(data.ntpServer1, "time.example");
    EXPECT_EQ(data.daylightSaving, 1);
}

TEST_F(Pages, A_form_with_an_invalid_value_is_not_saved)
{
    configParser_SetConfigInt("AutoRedialInterval", 30);
    BaseUI_CreateSubPage("redial", 0);
    // The key is appended to the stored 30, which gives 301 and is too much for this field.
    Press(PHONE_KEY_DOWN);
    Press('1');                                 // 301 seconds
    Meanwhile([] { Press(PHONE_KEY_OK); });     // closes the error message
    Press(PHONE_KEY_OK);
    EXPECT_EQ(Top(), "redial");
    EXPECT_EQ(configParser_GetConfigInt("AutoRedialInterval"), 30);
    // Closes what the first half has left open, so that the second half starts without a window.
    // It runs once more at the end of the test.
    TearDown();

    for (const char* setting : {"PhoneLock", "LockEnable", "LockTimeout"})
        configParser_SetConfigInt(setting, 0);
    BaseUI_CreateSubPage("key_lock", 0);
    // The first two fields are valid now and the third, the timeout, is still 0. This shows
    // whether the form checks all its fields before it stores the first one.
    Press({PHONE_KEY_RIGHT, PHONE_KEY_DOWN, PHONE_KEY_RIGHT});  // automatic lock of keys and calls after 0 s
    Press(PHONE_KEY_OK);
    EXPECT_EQ(BoxText(), "Enter the seconds until it locks.");
    EXPECT_EQ(configParser_GetConfigInt("PhoneLock"), 0) << "stores a part of an invalid form";
    // The first OK closes the message, Down goes to the seconds, and the last OK saves the
    // corrected form.
    Press({PHONE_KEY_OK, PHONE_KEY_DOWN, '1', PHONE_KEY_OK});
    // The timeout is 1 second. The 5 seconds are just the limit for a slow machine, as the wait
    // ends as soon as the phone is locked.
    EXPECT_TRUE(QTest::qWaitFor(keyGuard_IsLock, 5000)) << "locks without another key press";
    // Only the first element spells out std::pair. The type of the list is deduced from it, and
    // the bare braces after it are converted to that type.
    for (const auto& [setting, value] : {std::pair("PhoneLock", 1), {"LockEnable", 1}, {"LockTimeout", 1}}) {
        EXPECT_EQ(configParser_GetConfigInt(setting), value) << setting;
        configParser_SetConfigInt(setting, 0);
    }
}

TEST_F(Pages, Entering_a_forward_target_turns_call_forwarding_on)
{
    BaseUI_CreateSubPage("call_forward", 0);
    Press({'3', '0', '5', PHONE_KEY_OK});
    EXPECT_EQ(configParser_GetConfigInt("AlwaysForwardSwitch"), 1);
    EXPECT_EQ(configParser_GetConfigString("AlwaysForwardTarget"), "305");
    configParser_SetConfigInt("AlwaysForwardSwitch", 0);
}

// The form was opened with 201 and the target is 202 when OK is pressed. Saving just the switch
// would forward calls to a number that the user has not seen, so the form must refuse as a whole.
TEST_F(Pages, Forwarding_is_not_switched_on_if_its_target_has_been_changed_elsewhere)
{
    configParser_SetConfigString("AlwaysForwardTarget", "201");
    // Opened with -1 as its subject, the page starts on the switch, so that Right turns it on.
    // Without a subject the digits go into the number, as in the test before.
    OpenPage("call_forward", 0, -1);
    Press(PHONE_KEY_RIGHT);
    configParser_SetConfigString("AlwaysForwardTarget", "202");
    Press(PHONE_KEY_OK);
    EXPECT_EQ(BoxText(), "This has been changed elsewhere. Open it again.");
    EXPECT_EQ(configParser_GetConfigInt("AlwaysForwardSwitch"), 0);
    configParser_SetConfigString("AlwaysForwardTarget", "");
}

TEST_F(Pages, Forms_call_an_emergency_number_instead_of_storing_it)
{
    // isCalled decides what is expected: one call and an empty setting, or no call and the number
    // stored. 110 appears with both results, since the answer depends on the form as well as on
    // the number.
    const struct { const char *page, *setting, *number; bool isCalled; std::any subject; } kForms[] = {
        {"call_forward", "AlwaysForwardTarget", "112", true, {}},
        {"call_forward", "AlwaysForwardTarget", "110", false, {}},          // may be a colleague's extension
        {"voice_mail_number", "AccountVoiceMailNumber#0", "110", true, true},
    };
    for (const auto& [page, setting, number, isCalled, subject] : kForms) {
        // Emptied first, because typed digits are added to the stored ones and would no longer
        // make up the emergency number alone.
        configParser_SetConfigString(setting, "");
        OpenPage(page, 0, subject);
        Type(number);
        Press(PHONE_KEY_OK);
        // The size is compared with a bool, so true stands for exactly one call and false for
        // none. The exchange empties the list for the next form.
        EXPECT_EQ(std::exchange(g_dialled, {}).size(), isCalled) << page << " " << number;
        EXPECT_EQ(configParser_GetConfigString(setting), isCalled ? "" : number) << page;
        EXPECT_EQ(Top(), "") << page;
        configParser_SetConfigString(setting, "");
    }
    // Storing 110 as a target has switched forwarding on.
    configParser_SetConfigInt("AlwaysForwardSwitch", 0);
}

// Defined in another source file of the test program. They hold the forwarding that is in effect,
// apart from the stored setting.
extern int g_forwards;
extern std::string g_forwardTarget;

// A form with 112 in it normally calls that number on OK, as the forms above do. Here only the
// switch is moved, so OK has to save it, or the user could not get rid of the forwarding.
TEST_F(Pages, Forwarding_to_112_can_be_switched_off)            // as a server or an old setting may have switched it on
{
    configParser_SetConfigInt("AlwaysForwardSwitch", 1);
    g_forwards = FORWARD_ALWAYS;
    const std::string usual = std::exchange(g_forwardTarget, "112");
    OpenPage("call_forward", 0, -1);
    Press({PHONE_KEY_LEFT, PHONE_KEY_OK});
    EXPECT_EQ(configParser_GetConfigInt("AlwaysForwardSwitch"), 0);
    g_forwards = 0;
    g_forwardTarget = usual;
    configParser_SetConfigString("AlwaysForwardTarget", "");
}

TEST_F(Pages, A_dialled_provisioning_code_sets_its_server_and_key)
{
    std::filesystem::create_directories("/config/system");
    WriteText("/config/system/autop_code.cfg", "[autoprovision1]\ncode=*11\nserver_address=http://pbx/\nAES=key\n");
    // The order matters: Init reads the file written above, the match selects the entry of the
    // dialled code, and the message makes the phone ask. OK then agrees to the change.
    GetParserInstance()->Init();
    GetParserInstance()->MatchAutoPCodePrefix("*11");
    GuiThread::Hear(AUTOP_CODE_ENTERED);
    Press(PHONE_KEY_OK);
    EXPECT_EQ(configParser_GetConfigString("AutoProvisionServerURL"), "http://pbx/");
    EXPECT_EQ(configParser_GetConfigString("AutoProvisionAESKey16"), "key");
    MsgBox_RemoveAllPopupBox(POPUPBOX_CANCEL);  // "Provisioning is not working."
}

TEST_F(Pages, Scrolling_the_call_log_by_touch_does_not_dial)
{
    CallLogAddItemData call;
    call.type = 2;
    for (int number = 0; number < 30; ++number) {
        call.remoteNumber = std::to_string(number);
        CallLog_AddLog(&call);
    }
    BaseUI_CreateSubPage("call_log_1", 0);
    QWidget* list = UIManager_GetTopWindow();
    QTest::mousePress(list, Qt::LeftButton, {}, {100, 190});
    // Moves in steps of 2 pixels, like a finger. One big jump would not show whether a row is
    // taken as touched on the way.
    for (int y = 180; y >= 34; y -= 2) {
        // Built by hand so that it carries the left button as held down, which makes it a drag. It
        // is marked as spontaneous below, like events that come from the window system.
        QMouseEvent move(QEvent::MouseMove, QPointF(100, y), list->mapToGlobal(QPointF(100, y)), Qt::NoButton,
                         Qt::LeftButton, {});
        QSpontaneKeyEvent::setSpontaneous(&move);
        qApp->notify(list, &move);
    }
    QTest::mouseRelease(list, Qt::LeftButton, {}, {100, 34});
    EXPECT_THAT(g_dialled, ElementsAre());
    Press(PHONE_KEY_OK);                        // the cursor has scrolled, too: 156 pixels are four rows
    // The newest call, 29, is on top. The drag from 190 to 34 covers 156 pixels, 39 for each of
    // four rows, so the cursor is at 29 - 4 = 25.
    EXPECT_THAT(g_dialled, ElementsAre("25"));
    NS_CALLLOG::CCallLogModel::GetInstance()->RemoveAllLogsByClickAction("OpenSubPage(call_log_1)");
}

TEST_F(Pages, An_emergency_number_typed_into_a_list_is_called_only_by_the_second_touch)
{
    const std::string usual = configParser_GetConfigString("EmergencyNumberList");
    // A single digit makes the conflict easy to produce: the same key searches the list and
    // completes an emergency number.
    configParser_SetConfigString("EmergencyNumberList", "8");   // time zones contain it, too
    OpenPage("time_zone");
    Press('8');
    Press(PHONE_KEY_DOWN);
    // The first touch must dial nothing, the second one 8. The list is not emptied in between, so
    // the expected values are the whole content after each touch.
    for (const auto& dialled : {std::vector<std::string>(), {"8"}}) {
        SkipPressGuard();
        QTest::mouseRelease(UIManager_GetTopWindow(), Qt::LeftButton, {}, {100, 20});
        EXPECT_EQ(g_dialled, dialled);
    }
    configParser_SetConfigString("EmergencyNumberList", usual);
}

TEST_F(Pages, Pages_below_a_hidden_menu_do_not_open_except_the_user_level_page)
{
    g_hidden = "settings";
    OpenPage("key_config");
    EXPECT_EQ(Top(), "");
    EXPECT_EQ(BoxText(), "Your user may not open this page.");
    MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    BaseUI_CreateSubPage("main_menu", 0);
    // Up on the first row wraps around to the last one, so the test does not depend on the number
    // of rows.
    Press(PHONE_KEY_UP);                        // the last row
    Press(PHONE_KEY_OK);
    EXPECT_EQ(Top(), "user_level");
    g_hidden.clear();
}

// Finds any new form of settings whose fields name no item: everybody would see them.
TEST_F(Pages, Forms_show_no_setting_that_the_user_may_not_see)
{
    g_isClosed = true;
    std::vector<std::string> open;
    for (const char* name : Names()) {
        // Menus and lists have another kind of content and are passed over.
        if (!std::holds_alternative<Form (*)(CPage&)>(FindPage(name)->content))
            continue;
        OpenPage(name);
        const auto* page = dynamic_cast<CPage*>(UIManager_GetTopWindow());
        // A page that refused to open leaves no CPage on top, so the cast gives null. One that
        // opened without any field to fill in does not count either.
        if (page && page->HasInput())
            open.push_back(name);
        MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
        Press(PHONE_KEY_CANCEL);
    }
    // Not a form but a list, which the loop has left out. It must not even open when its setting
    // is hidden.
    OpenPage("time_zone");
    EXPECT_EQ(Top(), "");
    MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    // Has to be off before the next check, so that the single read-only setting is what keeps the
    // start pages from opening.
    g_isClosed = false;
    for (const char* setting : {"PhoneServerURL", "BasicIpv4config"}) {
        g_readOnly = setting;
        EXPECT_FALSE(NS_MENU::CMenuController::GetInstance()->EnterPageByType(MENU_STARTWISE, 0, true)) << setting;
    }
    g_readOnly.clear();
    // A new form that turns up here either has fields without an item name or contains no
    // settings. In the second case its name belongs in this list.
    EXPECT_THAT(open, testing::UnorderedElementsAre(
                          "group_edit", "contact_edit", "personal_edit", "text_message_new", "anywhere_location",
                          "hoteling_login", "hotdesk_base", "disposition_code", "emergency_escalation", "bluetooth_pin",
                          "password", "user_level", "keyguard_unlock",         // contain no settings
                          "call_settings", "screen", "sound", "video", "camera"));      // have settings without an item
}

// Covers both moments at which a setting can become read-only: while a form with a change is open,
// and before the form is opened.
TEST_F(Pages, Read_only_settings_cannot_be_changed)
{
    configParser_SetConfigInt("LockEnable", 0);
    OpenPage("key_lock");
    Press(PHONE_KEY_RIGHT);                     // still allowed
    g_isReadOnly = true;
    // Closes the message that the refused OK brings up. The form stays open behind it.
    Meanwhile([] { Press(PHONE_KEY_OK); });
    Press(PHONE_KEY_OK);
    EXPECT_EQ(Top(), "key_lock");
    OpenPage("key_lock");
    Press(PHONE_KEY_RIGHT);
    Press(PHONE_KEY_OK);
    EXPECT_EQ(configParser_GetConfigInt("LockEnable"), 0);
    OpenPage("time_zone");
    // A read-only list still opens, unlike a hidden one, but has no key to choose an entry.
    EXPECT_EQ(SoftKey(4), "");
    g_isReadOnly = false;
}

TEST_F(Pages, A_line_key_that_gets_another_type_is_no_longer_tied_to_its_line)
{
    OpenPage("key_config", 0);
    Press(PHONE_KEY_RIGHT);                     // the next type
    Press(PHONE_KEY_OK);
    // [^>]* cannot leave the tag that follows the type, so the line of a different key further
    // down does not satisfy the pattern.
    EXPECT_THAT(ReadText("/config/data/linekey.xml"), ContainsRegex("type=\"13\">[^>]*line=\"-1\""));
}

TEST_F(Pages, The_clock_can_be_set_without_typing_a_colon)
{
    OpenPage("set_clock");
    Press(PHONE_KEY_DOWN);
    // Removes the five characters of a time such as 12:34, colon included.
    for (int i = 0; i < 5; ++i)
        Press(PHONE_KEY_BACKSPACE);
    Type("115");
    // The result is dropped on purpose: it takes away what was recorded so far, so that the count
    // below is about the OK alone.
    Recorded();
    Press(PHONE_KEY_OK);
    const Lines clock = Recorded("clock ");
    ASSERT_EQ(clock.size(), 1u);
    // Skips the six characters of "clock " and takes the rest of the division by the 86400 seconds
    // of a day, which removes the date. 115 must be read as 1:15, that is 75 minutes or 4500
    // seconds.
    EXPECT_EQ(atol(clock[0].c_str() + 6) % 86400, (60 + 15) * 60);
}

TEST_F(Pages, Voice_mail_without_a_number_asks_for_it_and_then_calls)
{
    SettingUI_VoiceMailCallOut(0);
    EXPECT_EQ(Top(), "voice_mail_number");
    Press('7');
    Press(PHONE_KEY_OK);
    // Storing the number has to continue with the call that was asked for. The recorded text names
    // the line because ClickInfoByIndex gets the line, not the number.
    EXPECT_THAT(g_dialled, ElementsAre("voice mail of line 0"));
}

TEST_F(Pages, An_emergency_number_typed_instead_of_the_unlock_PIN_is_called)
{
    configParser_SetConfigInt("PhoneLock", 1);
    // In both rounds the number has to be called and the phone has to stay locked afterwards: an
    // emergency call is not a way to unlock it.
    for (const char* pin : {"", "$1$pin$wrong"}) {
        configParser_SetConfigString("UnlockPIN", pin);
        keyGuard_Lock(true);
        BaseUI_CreateSubPage("keyguard_unlock", 0);
        Press({'1', '1', '2', PHONE_KEY_OK});
        EXPECT_THAT(std::exchange(g_dialled, {}), ElementsAre("112")) << pin;
        EXPECT_TRUE(keyGuard_IsLock()) << pin;
        TearDown();
    }
    configParser_SetConfigString("UnlockPIN", "");
    configParser_SetConfigInt("PhoneLock", 0);
}

TEST_F(Pages, The_right_PIN_unlocks_the_phone_right_after_a_wrong_one)
{
    configParser_SetConfigInt("PhoneLock", 1);
    configParser_SetConfigString("UnlockPIN", CommonUnits_EncryptedText("1234", nullptr));
    keyGuard_Lock(true);
    BaseUI_CreateSubPage("keyguard_unlock", 0);
    // Types 1235 and then 1234. The check at the start of the second round shows that the wrong
    // PIN did not unlock, and the result after the loop that its digits were cleared and not put
    // in front of the right ones.
    for (const int last : {'5', '4'}) {
        EXPECT_TRUE(keyGuard_IsLock());
        Press({'1', '2', '3', last, PHONE_KEY_OK});
    }
    EXPECT_FALSE(keyGuard_IsLock());
    configParser_SetConfigString("UnlockPIN", "");
    configParser_SetConfigInt("PhoneLock", 0);
}

TEST_F(Pages, An_emergency_number_is_called_from_any_screen_unless_typed_into_a_text_field)
{
    phoneKeys_Init();
    const auto type = [] { Press({'1', '1', '2', PHONE_KEY_OK}); };
    BaseUI_CreateSubPage("settings", 0);
    type();
    EXPECT_THAT(std::exchange(g_dialled, {}), ElementsAre("112"));
    EXPECT_EQ(Top(), "settings") << "OK has opened a row";
    Press('1');
    // Moves the phone's clock on by 15 seconds without waiting. The first 1 is then too old to
    // belong to the 12 that follows.
    g_ahead += 15000;
    Press('1');
    Press('2');
    Press(PHONE_KEY_OK);
    EXPECT_THAT(std::exchange(g_dialled, {}), testing::IsEmpty()) << "the first digit was typed long before";

    // With the 1 before them, the keys are 1 12, then 130 pause 112, then 13 pause 1 pause 12. All
    // three end in a fresh 112, although a page change comes after the first digit and, in the
    // last case, a pause falls inside the number.
    for (const std::string late : {"12", "30 112", "3 1 12"}) { // after a 1; the blank is a pause
        BaseUI_CreateSubPage("settings", 0);
        SkipPressGuard();
        QTest::keyClick(GetMainWndInstance(), Qt::Key_1);
        BaseUI_CreateSubPage("call_log_1", 0);  // comes up by itself
        // Both branches of ?: must have the same type. keyClick returns nothing, so the addition
        // is cast to void.
        for (const char key : late)
            key == ' ' ? void(g_ahead += 1100) : QTest::keyClick(GetMainWndInstance(), Qt::Key(key));
        QTest::keyClick(GetMainWndInstance(), Qt::Key_Return);
        EXPECT_THAT(std::exchange(g_dialled, {}), ElementsAre("112")) << late;
    }
    // Types the number while the question below is open. The box must give POPUPBOX_REMOVED, which
    // shows that the OK of the emergency call was not taken as the answer "Delete all".
    Meanwhile([&] {
        type();
        MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    });
    EXPECT_EQ(MsgBox_PopupMessageBox("", "Delete all?", POPUPBOX_WARNING, 0, "OK", "Cancel"), POPUPBOX_REMOVED);
    EXPECT_THAT(std::exchange(g_dialled, {}), ElementsAre("112"));
    BaseUI_CreateSubPage("voice_mail_number", 0);
    type();
    EXPECT_THAT(g_dialled, testing::IsEmpty());
}

// Shows a call screen the way a message from the call logic does. The session is 1 each time, so
// repeated calls concern the same session. The record holds a pointer to the caller's data, which
// therefore has to outlive the use of the screen.
static void ShowCall(const char* dialog, const TalkScreenRecord& record)
{
    CDialogFactory::RegisterDialog("CDlgTalkScreen", CTalkScreen::CreateInstance);
    DataLogic2UI data;
    data.iSessionID = 1;
    data.strDlgName = dialog;
    data.pData = record;
    talkUI_UpdateWnd(data);
}

TEST_F(Pages, An_emergency_number_is_called_even_if_the_dial_screen_missed_its_first_digits)
{
    phoneKeys_Init();
    DataConnect calling;
    DataDial dial;
    dial.strNumber = "12";                      // the call was rejected after the first digit
    ShowCall("CDlgConnectUI", &calling);
    // These digits are typed while the screen does not show them. The dial screen comes up with 12
    // only, and the keys pressed have to supply the leading 1.
    Type("112");
    ShowCall("CDlgDialingUI", &dial);
    Press(PHONE_KEY_OK);
    EXPECT_THAT(std::exchange(g_dialled, {}), ElementsAre("112"));
    dial.strNumber = "0301";
    ShowCall("CDlgDialingUI", &dial);
    Press({'1', '1', '2', PHONE_KEY_OK});
    EXPECT_THAT(g_dialled, testing::IsEmpty()) << "it is the end of another number";
    dial.strNumber = "11";
    ShowCall("CDlgDialingUI", &dial);
    // The cursor goes in front of the two digits, so that 2 makes 211. The keys were typed as 1,
    // 1, 2 in time, but the number on the screen counts.
    Press({PHONE_KEY_LEFT, PHONE_KEY_LEFT, '2', PHONE_KEY_OK});
    EXPECT_EQ(talkUI_GetInputContent(), "211");
    EXPECT_THAT(g_dialled, testing::IsEmpty()) << "it is another number with the same digits";
}

TEST_F(Pages, A_number_that_only_ends_in_112_is_no_emergency_call_even_after_dropped_digits)
{
    phoneKeys_Init();
    BaseUI_CreateSubPage("settings", 0);
    SkipPressGuard();
    QTest::keyClick(GetMainWndInstance(), Qt::Key_1);
    BaseUI_CreateSubPage("call_log_1", 0);      // comes up by itself
    // Comes right after the page change and without SkipPressGuard, so the guard may drop it. The
    // digits before and after it must not be joined as if it had not been pressed.
    QTest::keyClick(GetMainWndInstance(), Qt::Key_5);
    const DataDial dial;
    ShowCall("CDlgDialingUI", &dial);
    // The pauses of 3 seconds must not turn the 112 into a number of its own, because the dial
    // screen still shows 0301 in front of it.
    for (const char* part : {"0301", "112"}) {
        g_ahead += 3000;
        Type(part);
    }
    Press(PHONE_KEY_OK);
    EXPECT_THAT(g_dialled, testing::IsEmpty());
}

TEST_F(Pages, Digits_of_an_ended_call_do_not_count_towards_an_emergency_number)
{
    phoneKeys_Init();
    // In the first two cases the old digits belong to a finished call and the new one shows 0 or
    // nothing, so nobody is called. In the third the same call goes on, and 11 and 2 add up to
    // 112. In the fourth the screen shows 12, but 112 was typed after the old call.
    const struct { const char *first, *next, *shown, *called; } cases[] = {     // null: the first call goes on
        {"11", "0", "0", ""}, {"112", "", "", ""}, {"11", "2", nullptr, "112"}, {"301", "112", "12", "112"}};
    for (const auto& c : cases) {
        g_dialled.clear();
        DataConnect calling;
        DataDial dial;
        ShowCall("CDlgDialingUI", &dial);
        Type(c.first);
        ShowCall("CDlgConnectUI", &calling);    // dials by itself after a pause
        Type(c.next);
        dial.strNumber = c.shown ? c.shown : "";
        if (c.shown)
            ShowCall("CDlgDialingUI", &dial);
        Press(PHONE_KEY_OK);
        // Builds a list with one number or none, depending on whether called is an empty string.
        EXPECT_EQ(g_dialled, std::vector<std::string>(*c.called ? 1 : 0, c.called)) << c.first << " " << c.next;
    }
}

extern bool g_takesDigits;

TEST_F(Pages, An_emergency_number_typed_during_a_call_is_called_unless_sent_as_DTMF)
{
    phoneKeys_Init();
    const DataTalking2UI talk;
    // Digits that were heard have gone to the other party as tones. After 11 was heard, a 2 alone
    // must not complete an emergency number, while 112 after a heard 5 is one.
    const struct { const char *heard, *unheard; size_t calls; } cases[] = {
        {"", "112", 1}, {"112", "", 0}, {"11", "2", 0}, {"5", "112", 1}};
    for (const auto& c : cases) {
        ShowCall("CDlgTalkingUI", &talk);
        for (const auto& [digits, isHeard] : {std::pair(c.heard, true), {c.unheard, false}}) {
            // Set before the digits are typed, since it decides for each key whether the call
            // takes it.
            g_takesDigits = isHeard;
            Type(digits);
        }
        Press(PHONE_KEY_OK);
        EXPECT_EQ(std::exchange(g_dialled, {}).size(), c.calls) << c.heard << " " << c.unheard;
    }
}

extern std::vector<int> g_idleKeys;

TEST_F(Pages, A_digit_typed_in_the_call_log_starts_dialling_unless_sent_as_DTMF)
{
    BaseUI_CreateSubPage("call_log_1", 0);
    g_idleKeys.clear();
    for (const bool isHeard : {true, false}) {
        g_takesDigits = isHeard;
        Press('4');
        // The list is compared with a bool again: no key may arrive while the call takes digits,
        // and exactly one afterwards.
        EXPECT_EQ(g_idleKeys.size(), !isHeard);
    }
}

TEST_F(Pages, Server_settings_cannot_be_saved_for_a_line_without_a_login)
{
    AnyWhere_SetLineID(0);                      // the line whose page was open before
    OpenPage("anywhere", 1);
    EXPECT_EQ(AnyWhere_GetLineID(), 1);
    EXPECT_EQ(SoftKey(4), "");
}

TEST_F(Pages, The_privacy_page_works_with_a_server_that_has_only_one_of_its_services)
{
    OpenPage("server_privacy", 0);
    GuiThread::Hear(XSI_ANONYMOUS_FAILED, 403, 0);
    // One refusal is not the end: the page has to wait for both services before it decides what it
    // can offer.
    EXPECT_EQ(SoftKey(4), "") << "the other service may still answer";
    GuiThread::Hear(XSI_ANONYMOUS_REJECT_GOT, 0, 0);
    EXPECT_EQ(SoftKey(4), "OK");
    Press(PHONE_KEY_RIGHT);
    Press(PHONE_KEY_OK);
    // Only the service that answered may be changed. A "hide" or "show" in this list would mean
    // that the refused one had been sent a value, too.
    EXPECT_THAT(g_privacy, ElementsAre("refuse"));
}

TEST_F(Pages, Answers_for_other_lines_are_ignored_and_a_refused_change_is_reported)
{
    OpenPage("remote_office", 1);
    GuiThread::Hear(XSI_REMOTE_OFFICE_GOT, 1, 0);               // answer to an earlier request
    EXPECT_EQ(SoftKey(4), "");
    GuiThread::Hear(XSI_REMOTE_OFFICE_GOT, 1, 1);
    EXPECT_EQ(SoftKey(4), "OK");
    Press(PHONE_KEY_CANCEL);
    GuiThread::Hear(XSI_REMOTE_OFFICE_FAILED, 403, 1);
    EXPECT_EQ(BoxText(), "");                   // only a query, whose page is closed
    // The text at the end marks the failure as that of a change. It must be reported even though
    // the page has been closed, unlike the failed query before.
    GuiThread::Hear(XSI_REMOTE_OFFICE_FAILED, 403, 1, "RemoteOffice");
    EXPECT_EQ(BoxText(), "The server refused or did not answer.");
    MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    Open<CBaseDialog>("call")->m_windowType = WINDOW_TALK;
    GuiThread::Hear(XSI_REMOTE_OFFICE_FAILED, 403, 1, "RemoteOffice");
    EXPECT_EQ(BoxText(), "") << "a box would block the keys of the call";
}

TEST_F(Pages, The_call_log_marks_missed_calls_as_seen_only_when_it_opens)
{
    // Static, so that the handler can count without capturing it.
    static int notices;
    const CMessageHandlers counter{{PHONESTATE_TOP_LIST_CHANGED, PHONESTATE_TOP_LIST_CHANGED,
                                    [](msgObject&) { ++notices; return 0; }}};
    CommonUnits_TurnOnStatusMgr();
    CommonUnits_AddStatus(STATUS_MISSED_CALL, "Missed calls: 1");
    BaseUI_CreateSubPage("call_log_1", 0);
    Settle();
    // A page that marked the calls as seen on each redraw would cause a notice, a redraw and so
    // on, and the count would grow with the turns of Settle.
    EXPECT_LE(notices, 3);                      // items turned on, call missed, call seen

    for (const char* page : {"call_log_1", "call_log_2"}) {
        OpenPage(page);
        // Arrives while the page is already open. Refreshing the list must leave the status alone,
        // or a new missed call would lose its mark without having been noticed.
        CommonUnits_AddStatus(STATUS_MISSED_CALL, "Missed calls: 2");
        GuiThread::Hear(DIRECTORY_MSG_LOCAL_CHANGED);
        EXPECT_EQ(statusItem_Get(STATUS_MISSED_CALL).text, "Missed calls: 2") << page;
    }
}

static NS_DIRECTORY::CContactGeneralModel* Book() { return NS_DIRECTORY::CContactGeneralModel::GetInstance(); }
// Puts the contact into the first group if none is given. All contacts get the number 201, so
// tests tell them apart by name. The ASSERT leaves just this function when it fails, not the
// calling test.
static void AddContact(const std::string& name, const std::string& group = "")
{
    ContactGeneralItemData contact;
    contact.name = name;
    contact.groupName = group.empty() ? Book()->GetGroups().front().name : group;
    contact.officeNumber = "201";
    contact.line = -1;
    ASSERT_GE(Book()->AddContact(contact), 0);
}

TEST_F(Pages, A_page_closes_when_its_contact_or_group_is_deleted)
{
    Book()->AddGroup({"Choir", ""});
    AddContact("Anna", "Choir");
    OpenPage("local_directory", Book()->MyGName2Id("Choir"));
    OpenPage("contact", 0, std::string("Anna"));
    Book()->RemoveContact("Anna");
    // The page hears of the deletion through an event, so the events have to run before it can
    // close.
    Settle();
    EXPECT_EQ(Top(), "local_directory");
    EXPECT_EQ(BoxText(), "This contact has been deleted.");
    MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    EXPECT_TRUE(Book()->RemoveGroup("Choir"));
    Settle();
    EXPECT_EQ(Top(), "");
}

TEST_F(Pages, A_confirmed_deletion_removes_only_the_row_that_was_asked_about)
{
    for (const char* name : {"Bea", "Carl"})
        AddContact(name);
    OpenPage("local_directory");
    // Bea vanishes while the question about her is open, and Carl moves up to her row. The
    // deletion must go by the contact it asked about and not by the row, or it would hit Carl.
    Meanwhile([] {
        Book()->RemoveContact("Bea");           // on the web page
        ProcessEvents();
        Press(PHONE_KEY_OK);
    });
    UIManager_GetTopWindow()->OnAction("Delete");
    EXPECT_EQ(BoxText(), "\"Bea\" is gone already.");
    EXPECT_TRUE(Book()->MyFindContact("Carl"));
    MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);

    // Starts a search, so that the list shows a part of the contacts.
    Press('c');
    UIManager_GetTopWindow()->OnAction("Delete All");           // must not delete what the search hides
    EXPECT_TRUE(Book()->MyFindContact("Carl"));
    Book()->RemoveContact("Carl");
    UIManager_PutPrivateDlg(UIManager_GetTopWindow());

    const std::filesystem::path first = CommonUnits_GetRingFileByIndex(0);
    // Has the same file name as the first ring tone but another directory. Only the full path
    // tells the two apart, so a deletion by name could pick the wrong one.
    const std::filesystem::path own = "/data/userdata/sound" / first.filename();
    std::filesystem::create_directories(own.parent_path());
    WriteText(own, "");
    CommonUnits_AddRing(own);
    NS_SETTING::CSoundController::GetInstance()->SetCurrentRingPath(first);     // the cursor is there
    BaseUI_CreateSubPage("ring", 0);
    Press(PHONE_KEY_UP);                        // the last one, which is the user's
    Meanwhile([] { Press(PHONE_KEY_OK); });
    UIManager_GetTopWindow()->OnAction("Delete");
    EXPECT_FALSE(CommonUnits_IsRingExist(own)) << BoxText().toStdString();
}

TEST_F(Pages, Leaving_the_ring_tone_page_stops_the_preview)
{
    for (const int key : {PHONE_KEY_CANCEL, PHONE_KEY_OK}) {
        OpenPage("ring");
        UIManager_GetTopWindow()->OnAction("Play");
        // Without this check the one after leaving would also pass if the preview had not started.
        EXPECT_TRUE(voice_IsPlayingRing());
        Press(key);
        EXPECT_EQ(Top(), "");
        EXPECT_FALSE(voice_IsPlayingRing()) << key;
    }
}

TEST_F(Pages, A_menu_is_redrawn_when_the_status_of_an_entry_changes)
{
    CommonUnits_TurnOnStatusMgr();
    BaseUI_CreateSubPage("main_menu", 0);
    // Compares pictures of the whole menu, as the status shows up nowhere else. The second one
    // must wait for Settle, since the notice causes the redrawing.
    const QImage before = UIManager_GetTopWindow()->grab().toImage();
    CommonUnits_AddStatus(STATUS_MISSED_CALL, "3");
    Settle();
    EXPECT_NE(UIManager_GetTopWindow()->grab().toImage(), before);
    CommonUnits_RemoveStatus(STATUS_MISSED_CALL);
}

TEST_F(Pages, A_question_has_the_page_name_without_the_search_hint_as_its_title)
{
    Book()->AddGroup({"Painters", ""});
    // Nine contacts are enough for the title to carry the search hint, which the test needs in
    // order to see it left out of the question.
    for (int i = 0; i < 9; ++i)
        AddContact("Painter " + std::to_string(i), "Painters");
    OpenPage("local_directory", Book()->GetGIdByGName("Painters"));
    ASSERT_EQ(Text("labTitle"), "Painters: type to search");
    Meanwhile([] {
        EXPECT_EQ(CPopupBox::Top()->findChild<QLabel*>("popupTitle")->text(), "Painters");
        Press(PHONE_KEY_OK);
    });
    static_cast<CPage*>(UIManager_GetTopWindow())->OnAction("Delete All");
    // After the deletion the group is empty, so there is nothing to search and the hint is gone.
    EXPECT_EQ(Text("labTitle"), "Painters");
}

TEST_F(Pages, A_group_lists_its_contacts_with_their_pictures)
{
    const std::filesystem::path file = "/data/userdata/contact-image/red.png";
    std::filesystem::create_directories(file.parent_path());
    QImage picture(30, 30, QImage::Format_RGB32);
    picture.fill(Qt::red);
    picture.save(file.c_str());
    CommonUnits_AddContactImage(file);
    Book()->AddGroup({"Painters", ""});
    AddContact("Rita", "Painters");
    ContactGeneralItemData rita;
    Book()->GetContactData(&rita, "Rita");
    rita.photo = file;
    Book()->UpdateContactData("Rita", rita);
    OpenPage("local_directory", Book()->GetGIdByGName("Painters"));
    // Grabs a single pixel inside the picture of the first row. It is red only if the contact's
    // own picture was drawn there.
    EXPECT_EQ(UIManager_GetTopWindow()->grab({27, 20, 1, 1}).toImage().pixelColor(0, 0), QColor(Qt::red));
    Book()->RemoveContact("Rita");
}

static std::list<DeviceInfo> g_headsets;

bool Bluetooth_GetDeviceList(std::list<DeviceInfo>& devices)
{
    devices = g_headsets;
    return true;
}

TEST_F(Pages, A_headset_can_be_disconnected_only_while_connecting_or_connected)
{
    // The label must change as soon as a connection is being set up, so that an attempt that hangs
    // can be ended.
    for (const auto& [state, key] : {std::pair(BT_STATE_INIT, "Connect"), {BT_STATE_CONNECTING, "Disconnect"},
                                     {BT_STATE_CONNECTED, "Disconnect"}}) {
        g_headsets = {{"Anna", "00:11:22:33:44:0A", BT_TYPE_UNKNOWN, state}};
        OpenPage("bluetooth");
        EXPECT_EQ(SoftKey(3), key);
        UIManager_GetTopWindow()->OnAction("Back");
    }
    g_headsets.clear();
}

TEST_F(Pages, An_extremely_narrow_picture_is_cropped_to_fill_its_place)
{
    // To fill a width of 480, the picture has to grow by the factor 480, which would make it
    // 33,600,000 pixels high if it were scaled as a whole. The visible part has to be cut out
    // before that.
    QImage thin(1, 70000, QImage::Format_RGB32), place(480, 480, QImage::Format_RGB32);
    thin.fill(Qt::red);
    thin.save("/tmp/thin.png");
    place.fill(Qt::black);
    QPainter painter(&place);
    DrawIcon(painter, place.rect(), "/tmp/thin.png");
    // The lowest pixel on the left is red only if the picture reaches the edge of its place.
    EXPECT_EQ(place.pixelColor(0, 479), QColor(Qt::red));
}

TEST_F(Pages, Ignores_OK_when_another_contact_has_just_moved_to_the_selected_row)
{
    // Sends the key straight to the main window. The test calls SkipPressGuard on its own, as the
    // guard is what it checks.
    const auto pressOk = [] { QTest::keyClick(GetMainWndInstance(), Qt::Key_Return); };
    for (const char* name : {"Bea", "Carl"})
        AddContact(name);
    OpenPage("local_directory");
    SkipPressGuard();
    Book()->RemoveContact("Bea");               // on the web page
    Settle();
    pressOk();
    // Carl has just moved to the row where Bea was, so this OK was probably meant for her. The
    // same key works once the guard time is over.
    EXPECT_THAT(g_dialled, ElementsAre());
    SkipPressGuard();
    pressOk();
    EXPECT_THAT(g_dialled, ElementsAre("201"));
    Book()->RemoveContact("Carl");
}

TEST_F(Pages, A_remote_phonebook_closes_when_another_one_takes_its_place_in_the_list)
{
    // Makes one phonebook for each letter and ends its URL with it. They share the name Book, so a
    // page can tell them apart by URL only. The notice is handed directly to the page on top,
    // which has to be a CPage or the cast throws.
    const auto configure = [](const std::string& urls) {
        std::string items;
        for (const char url : urls)
            items += std::string("<item name='Book' url='http://127.0.0.1:9/") + url + "'/>";
        WriteText("/config/data/remote_phonebook_list.xml",
                  "<root_remote_phonebook display_name=''>" + items + "</root_remote_phonebook>");
        NS_DIRECTORY::CContactRemoteModel::GetInstance()->ReloadConfigure();
        msgObject changed(BROAD_MSG_CONFIG_CHANGE, ST_REMOTE_PHONEBOOK, 0);
        dynamic_cast<CPage&>(*UIManager_GetTopWindow()).OnNotice(changed);
    };
    OpenPage("remote_phonebooks");
    configure("ab");
    // Opens the second book, b. In "cb" it is still second and the page stays. In "ba" the second
    // one is a, so the page would show another book and has to close. Index 2 is beyond the two
    // books.
    OpenPage("remote_directory", 1);
    configure("cb");
    EXPECT_EQ(Top(), "remote_directory");
    configure("ba");
    EXPECT_EQ(Top(), "remote_phonebooks");
    EXPECT_EQ(BoxText(), "This has been changed elsewhere. Open it again.");
    OpenPage("remote_directory", 2);
    EXPECT_EQ(Top(), "remote_phonebooks");
    EXPECT_EQ(BoxText(), "The phone has no such directory.");
}

TEST_F(Pages, Going_back_in_a_remote_phonebook_selects_the_row_that_was_opened)
{
    // The handler needs the address of the server it is passed to, which does not exist yet. The
    // pointer is set before the first request is made.
    ScriptedServer* self = nullptr;
    ScriptedServer server([&](int client) {
        // The blank after the path ends it in the request line, so that just the exact path of the
        // menu matches.
        const bool isMenu = ScriptedServer::Hear(client, "\r\n\r\n").find("/menu ") != std::string::npos;
        std::string items;
        for (const char* name : {"a", "b", "c"})
            items += isMenu ? "<MenuItem><Name>" + std::string(name) + "</Name><URL>" + self->Url("/") + name +
                                  "</URL></MenuItem>"
                            : "<DirectoryEntry><Name>" + std::string(name) + "</Name></DirectoryEntry>";
        const std::string page = isMenu ? "<IPPhoneMenu>" + items + "</IPPhoneMenu>"
                                        : "<IPPhoneDirectory>" + items + "</IPPhoneDirectory>";
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(page.size()) + "\r\n\r\n" +
                                        page);
    });
    self = &server;
    WriteText("/config/data/remote_phonebook_list.xml",
              "<root_remote_phonebook><item name='Book' url='" + server.Url("/menu") + "'/></root_remote_phonebook>");
    auto& book = *NS_DIRECTORY::CContactRemoteModel::GetInstance();
    book.ReloadConfigure();
    OpenPage("remote_directory", 0);
    const auto shows = [&](const std::string& list) {           // with its rows
        // The URL alone is not enough, as it can change before the rows arrive. A row and its soft
        // key show that the page is ready for a key.
        return Eventually([&] {
            ProcessEvents();
            return book.GetPageUrl() == list && book.MyFindContactByIndex(0) && SoftKey(4) == "Open";
        });
    };
    // The URL of a page below consists of those of the pages that lead to it, joined by blanks.
    const std::string menu = server.Url("/menu"), last = menu + " " + server.Url("/c");
    // Asked twice, so that the menu also has to be in place after another round of events.
    ASSERT_TRUE(shows(menu) && shows(menu));
    Press(PHONE_KEY_UP);                        // to the last one
    ASSERT_TRUE(Eventually([&] { return ProcessEvents(), Press(PHONE_KEY_OK), book.GetPageUrl() == last; }));
    // Moves the cursor inside the opened list. Going back must restore the menu's own row, the
    // last one, and not take over this position.
    Press(PHONE_KEY_DOWN);
    Press(PHONE_KEY_CANCEL);
    EXPECT_TRUE(shows(menu));
    Press(PHONE_KEY_OK);
    EXPECT_EQ(book.GetPageUrl(), last);
}

TEST_F(Pages, Unsaved_input_survives_a_call)
{
    OpenPage("contact_edit");
    // Going idle closes a form in which nothing was typed. The second form below has a J in it and
    // must be kept.
    UIManager_ReturnToIdle(false);
    EXPECT_EQ(Top(), "") << "nothing was typed";

    OpenPage("contact_edit");
    Press('J');
    auto* call = Open<CBaseDialog>("call");
    // The window type is what makes this plain dialog count as a call.
    call->m_windowType = WINDOW_TALK;
    OpenPage("directories");
    UIManager_UpdateWnd(UIManager_GetPrivateDlg("contact_edit"));       // both cover a call when the next one comes in
    UIManager_ReturnToIdle(false);
    EXPECT_EQ(Top(), "call");
    // Ending the call has to bring back the form with its J, while the directories page without
    // input is gone.
    UIManager_PutPrivateDlg(call);
    EXPECT_EQ(Top(), "contact_edit");
    OpenPage("contact_edit");                   // for another contact
    Press('X');
    // Agrees to throw away the X. The first form appears again with its J, and the o makes Jo. If
    // both forms shared one window, the J would be lost.
    Meanwhile([] { Press(PHONE_KEY_OK); });
    Press(PHONE_KEY_CANCEL);
    Press('o');
    Press(PHONE_KEY_OK);
    EXPECT_TRUE(Book()->MyFindContact("Jo"));
    Book()->RemoveContact("Jo");
}

TEST_F(Pages, Leaving_a_form_with_unsaved_input_asks_first)
{
    OpenPage("contact_edit");
    Press(PHONE_KEY_CANCEL);
    EXPECT_EQ(Top(), "") << "nothing was typed";
    OpenPage("intercom");
    Press(PHONE_KEY_RIGHT);
    Meanwhile([] { Press(PHONE_KEY_CANCEL); });
    Press(PHONE_KEY_CANCEL);
    EXPECT_EQ(Top(), "") << "only typed text needs a question";
    // No question came up, so the Cancel prepared above is still waiting. It is used up here,
    // while no page is open, or it would hit the next form.
    ProcessEvents();
    OpenPage("contact_edit");
    Press('J');
    // Cancel keeps the form, which the check at the start of the next round sees. OK then gives up
    // the input.
    for (const int answer : {PHONE_KEY_CANCEL, PHONE_KEY_OK}) {
        EXPECT_EQ(Top(), "contact_edit");
        Meanwhile([=] { Press(answer); });
        Press(PHONE_KEY_HOTKEY1);               // "Back"
    }
    EXPECT_EQ(Top(), "");

    configParser_SetConfigInt("PhoneLock", 1);
    OpenPage("key_lock");
    // Types into the seconds and then sets the first field to lock nothing. "Lock Now" stores the
    // form before it finds that there is nothing to lock.
    Press({PHONE_KEY_DOWN, PHONE_KEY_DOWN, '5', PHONE_KEY_UP, PHONE_KEY_UP, PHONE_KEY_LEFT});
    static_cast<CPage*>(UIManager_GetTopWindow())->OnAction("Lock Now");
    EXPECT_EQ(BoxText(), "First choose what to lock.");
    Press({PHONE_KEY_OK, PHONE_KEY_CANCEL});
    EXPECT_EQ(Top(), "") << "the input is already stored";
}

TEST_F(Pages, Saving_a_contact_writes_only_the_changed_fields)
{
    // The name is not edited here. If the form cut it to a shorter length on saving, the contact
    // would no longer be found under it.
    const std::string longName(71, 'x');
    AddContact(longName);
    OpenPage("contact_edit", 0, longName);
    ContactGeneralItemData contact;
    Book()->GetContactData(&contact, longName);
    // Changed after the form was opened, so the form still holds the old number. Writing the whole
    // contact back would undo this. The result has to combine both changes: 201 with a 9 added,
    // and the new 0171.
    contact.mobileNumber = "0171";              // on the web page
    Book()->UpdateContactData(longName, contact);
    Press(PHONE_KEY_DOWN);
    Press('9');
    Press(PHONE_KEY_OK);
    EXPECT_EQ(Top(), "");
    ASSERT_TRUE(Book()->GetContactData(&contact, longName));
    EXPECT_EQ(contact.officeNumber + " " + contact.mobileNumber, "2019 0171");
    Book()->RemoveContact(longName);
}

// The account is loaded again after the setting is stored, so that the running program takes over
// the new server.
static void SetServer(int line, const char* server)
{
    configParser_SetConfigString(configParser_GetAccountConfigName("AccountSIPServerHost", line), server);
    CAccountManager::GetInstance()->LoadLineAccountById(line);
}

TEST_F(Pages, A_contact_saved_from_a_call_keeps_the_line_or_server_of_its_number)
{
    SetServer(0, "pbx");
    SetServer(1, "branch");
    for (const DialTarget& party : {DialTarget{"302", "Ben", 1}, DialTarget{"303", "Eve", -1, "gone"}}) {
        OpenPage("contact_edit", 0, party);
        Press(PHONE_KEY_OK);
        ContactGeneralItemData contact;
        ASSERT_TRUE(Book()->GetContactData(&contact, party.strName));
        EXPECT_EQ(contact.officeNumber, party.account == 1 ? "302" : "303@gone");
        EXPECT_EQ(contact.line, party.account);
        Book()->RemoveContact(party.strName);
    }
}

TEST_F(Pages, A_new_text_message_shows_when_no_line_can_send_it)
{
    const auto sender = [](int line) {
        OpenPage("text_message_new", 0, TextMsgSendItemData{line, "", "302", 0});
        const QString shown = UIManager_GetTopWindow()->findChild<QComboBox*>()->currentText();
        Press(PHONE_KEY_CANCEL);
        return shown;
    };
    EXPECT_EQ(sender(-1), "No line can call");
    SetServer(1, "branch");
    for (const int line : {-1, 1})
        EXPECT_EQ(sender(line), "No line can call") << line;
}

TEST_F(Pages, A_reply_sent_through_another_line_still_goes_to_the_original_server)
{
    CAccountManager& lines = *CAccountManager::GetInstance();
    SetServer(0, "pbx");
    SetServer(1, "branch");
    lines.GetAccountByAccountId(0)->SetAccountState(LINE_REGISTERED);
    OpenPage("text_message_new", 0, TextMsgSendItemData{1, "Yes", "302", 0});
    Press(PHONE_KEY_OK);
    constexpr char kOutbox[] = "OpenSubPage(text_message_outbox)";
    auto& texts = *NS_SETTING::CTextMessageController::GetInstance();
    TextMsgSimpListData list;
    list.count = 1;
    texts.GetMessageList(&list, kOutbox);
    TextMsgItemDetailData message;
    // The check for an empty list stands first, because front() must not be called on one.
    ASSERT_TRUE(!list.items.empty() && texts.GetMessageDetail(&message, list.items.front().id));
    EXPECT_EQ(message.fromServer + " " + message.toServer, "pbx branch");
    texts.RemoveAllMessage(kOutbox);
    // Loads the account anew, since its state was set by hand.
    lines.LoadLineAccountById(0);
}

TEST_F(Pages, A_key_takes_its_label_from_the_phonebook)
{
    AddContact("Anna");
    OpenPage("key_config", 7);
    Press({PHONE_KEY_RIGHT, PHONE_KEY_DOWN, '2', '0', '1', PHONE_KEY_OK});
    EXPECT_THAT(ReadText("/config/data/linekey.xml"), ContainsRegex("value=\"201\"[^>]*label=\"Anna\""));
    Book()->RemoveContact("Anna");

    g_hasModule = true;
    AddContact("Bert");
    // Here Bert is also a contact with the number 201. The label of the key equals his name, and
    // 2019 is not his number any more, so it has to go. Without such a contact a label is kept, as
    // the test with the reconnected module shows.
    OpenPage("key_config", 0, int(DSSKEYINFO(DMT_KMX3_MODULE, 6, 0)));
    Press({PHONE_KEY_DOWN, '9', PHONE_KEY_OK});
    EXPECT_THAT(ReadText("/config/data/expkey0.xml"), ContainsRegex("value=\"2019\"[^>]*label=\"\""));
    Book()->RemoveContact("Bert");
}

TEST_F(Pages, A_key_that_gets_another_type_keeps_its_label_only_if_it_still_calls)
{
    g_hasModule = true;
    // The keys start as a speed dial labelled Bert. A BLF key still calls, so it keeps the label.
    // A DTMF key does not and loses it, unless the user has edited it: Up goes to the label, where
    // y makes Berty.
    const struct { DssKey_Type type; std::vector<int> input; std::string label; } kCases[] = {
        {DSSKEY_BLF, {}, "Bert"},
        {DSSKEY_DTMF, {}, ""},
        {DSSKEY_DTMF, {PHONE_KEY_UP, 'y'}, "Berty"},
    };
    for (const auto& [type, input, label] : kCases) {
        OpenPage("key_config", 0, int(DSSKEYINFO(DMT_KMX3_MODULE, 0, 0)));
        for (int rights = type == DSSKEY_BLF ? 1 : 7; rights > 0; --rights)
            Press(PHONE_KEY_RIGHT);             // the next type
        Press(input);
        Press(PHONE_KEY_OK);
        EXPECT_THAT(ReadText("/config/data/expkey0.xml"),
                    ContainsRegex("type=\"" + std::to_string(type) + "\">[^>]*label=\"" + label + "\""));
    }
}

TEST_F(Pages, A_label_is_not_stored_if_its_key_has_got_another_number_or_group_meanwhile)
{
    g_hasModule = true;
    const DssKeyLogicData before = g_moduleKey;
    // The first pair differs in its number. In the second the number is the same and just the
    // group changes from 1 to 2, so comparing numbers alone would miss it.
    const struct { DssKeyLogicData shown, now; } kChanges[] = {
        {before, KeyForBert(DSSKEY_SPEEDDIAL, "202", -1)},
        {KeyForBert(DSSKEY_LOCALGROUP, "", 1), KeyForBert(DSSKEY_LOCALGROUP, "", 2)}};
    for (const auto& change : kChanges) {
        g_moduleKey = change.shown;
        OpenPage("key_config", 0, int(DSSKEYINFO(DMT_KMX3_MODULE, 5, 0)));
        Press({PHONE_KEY_UP, 'x'});             // appended to the label
        g_moduleKey = change.now;
        Press(PHONE_KEY_OK);
        EXPECT_EQ(BoxText(), "This has been changed elsewhere. Open it again.");
        EXPECT_THAT(ReadText("/config/data/expkey0.xml"), testing::Not(testing::HasSubstr("Bertx")));
        Press(PHONE_KEY_OK);
    }
    g_moduleKey = before;
}

TEST_F(Pages, Input_for_a_module_key_is_kept_until_the_module_is_reconnected)
{
    g_hasModule = true;
    OpenPage("key_config", 0, int(DSSKEYINFO(DMT_KMX3_MODULE, 4, 1)));
    Press(PHONE_KEY_DOWN);
    Press('9');
    g_hasModule = false;
    Press(PHONE_KEY_OK);
    EXPECT_EQ(BoxText(), "Its module is not connected. Nothing was stored.");
    // No other test here names a key of module 1, so its file can exist only if this OK has
    // written it.
    EXPECT_FALSE(Exists("/config/data/expkey1.xml"));
    MsgBox_RemoveAllPopupBox(POPUPBOX_REMOVED);
    g_hasModule = true;
    Press(PHONE_KEY_OK);
    // The 9 typed before the module was unplugged is still in the form, so the second OK stores
    // 2019.
    EXPECT_THAT(ReadText("/config/data/expkey1.xml"), ContainsRegex("value=\"2019\"[^>]*label=\"Bert\""));
}

// The adapter may be unplugged while the user types the name.
TEST_F(Pages, The_Bluetooth_name_form_stays_open_when_there_is_no_adapter)
{
    OpenPage("bluetooth_name");
    Press('x');
    Press(PHONE_KEY_OK);
    EXPECT_EQ(BoxText(), "Bluetooth cannot be used now. Nothing was stored.");
    // Looks the form up by name, since the message box is in front of it.
    EXPECT_TRUE(UIManager_GetPrivateDlg("bluetooth_name"));
}

TEST_F(Pages, A_directory_search_ignores_late_answers_to_earlier_ones)
{
    // The two Backspaces remove the digits of the search before, so the numbers must have exactly
    // two. In an empty field they do nothing.
    const auto search = [](const char* number) {
        Press(PHONE_KEY_BACKSPACE);
        Press(PHONE_KEY_BACKSPACE);
        Press(number[0]);
        Press(number[1]);
        Press(PHONE_KEY_OK);
    };
    BaseUI_CreateSubPage("ldap_directory", 0);
    search("12");
    search("34");
    AnswerSearch("34");
    // The answer to the first search comes last. If the page took it, OK would call 12.
    AnswerSearch("12");
    Press(PHONE_KEY_OK);                        // calls the person that was found
    EXPECT_THAT(g_dialled, ElementsAre("34"));

    const auto answer = [&](const char* number) {
        search(number);
        AnswerSearch(number);
        return UIManager_GetTopWindow()->grab().toImage();
    };
    // The order in which the two arguments are evaluated is not fixed. Either will do, as each
    // makes a search of its own and waits for its own answer.
    EXPECT_NE(answer("99"), answer("00"));      // an error, and no result
}
