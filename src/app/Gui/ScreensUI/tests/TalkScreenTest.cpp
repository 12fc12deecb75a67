/*
 * Drives the call screens with hand-made call records and checks the labels, soft keys, redraws
 * and notices that result, as well as what reaches call control. A test fills a record, passes it
 * with a session number to Update, sends keys with Press and then reads the log with Heard. The
 * functions of call control defined here only log or return values from globals, so no real call
 * is needed. Later tests add real sessions, the clock offset g_ahead and the press guard to check
 * when a late key press is ignored. SetUp resets only some of the globals, so tests that change
 * the others or the configuration switches set them back themselves.
 */
#include <gmock/gmock.h>
#include <QLabel>
#include <QLineEdit>
#include <QTest>
#include <algorithm>
#include <functional>
#include "AccountManager.h"
#include "BaseSession.h"
#include "CallInfo.h"
#include "Files.h"
#include "PhoneKeys.h"
#include "PressGuard.h"
#include "ScreenTest.h"
#include "SessionManager.h"
#include "Sessions/SingleSession.h"
#include "TalkFace.h"
#include "TalkScreen.h"
#include "TalkScreenData.h"
#include "TalkUI.h"
#include "TalklogicManager.h"
#include "audiopath.h"
#include "callcore.h"
#include "configParser.h"
#include "etlFile.h"
#include "keypanel.h"
#include "startup.h"

using testing::ElementsAre;

static std::vector<std::string> g_actions;      // actions that call control got
static int g_caller = -1;                       // session that rings while another one is in front
static std::function<void()> g_onKey;           // runs when call control gets a key, before it is handled

// Writes an entry as "session: action", followed by the text or else by a wParam other than 0. "1:
// 2 30" is session 1, action 2 with the text "30"; "7: 12" had neither text nor a wParam.
bool talkLogic_UIEvent(int session, TALK_ACTION_TYPE action, unsigned wParam, int, TalkActionData data)
{
    // The hook has to run before the filter below, which returns early for this same action.
    if (action == TALK_ACTION_PRE_KEYPRESS && g_onKey)
        g_onKey();
    // Both of these would add entries beside the ones a test is about, and the exact lists in
    // ElementsAre would no longer match.
    if (action == TALK_ACTION_PRE_KEYPRESS || action == TALK_ACTION_UI_FOCUS)
        return false;
    const auto* text = data.As<std::string>();
    // Text wins over wParam. A wParam of 0 can't be told from a missing one in the log.
    g_actions.push_back(std::to_string(session) + ": " + std::to_string(action) +
                        (text ? " " + *text : wParam ? " " + std::to_string(wParam) : ""));
    return false;
}
static bool g_wasThere = false;                 // the call in front is older than the last change
// A call counts as started just now, or 60000 ticks ago when g_wasThere is set. The result is
// unsigned, so even if it wraps shortly after the start, an unsigned difference to the present
// count is still 60000.
unsigned talkLogic_GetSince(int) { return etlGetTickCount() - (g_wasThere ? 60000 : 0); }
bool g_takesDigits = false;                     // the far end takes DTMF
bool talkLogic_TakesDigits() { return g_takesDigits; }
bool talkLogic_SetFocusSessionByID(int session)
{
    g_actions.push_back("shows " + std::to_string(session));
    return true;
}
// Both entries contain the word "call", which the arrow key test searches for to prove that no
// switch took place.
void talkLogic_SwitchFocusSession(bool next) { g_actions.push_back(next ? "next call" : "previous call"); }

// Entries hold pointers to records that belong to a test, so a test has to empty the list before
// its records go out of scope.
static std::list<DataLogic2UI> g_sessions;
std::list<DataLogic2UI> CTalklogicManager::GetSessionData(int, int) { return g_sessions; }

// GoogleTest builds a new fixture for each test, so call and talk start fresh, while the globals
// above carry over. Since talk points to call, a change to call shows up with the next Update that
// passes talk.
class TalkScreen : public ScreenTest {
protected:
    void SetUp() override
    {
        CDialogFactory::RegisterDialog("CDlgTalkScreen", CTalkScreen::CreateInstance);
        call.m_tRemoteInfo.m_strDisplayName = "Anna";
        call.m_tRemoteInfo.m_strNumber = "200";
        talk.m_pCallInfo = &call;
        // -1 stands for no caller. Without these resets, a hook or log entries from the previous
        // test would leak into this one; the hook may even refer to a fixture that is gone.
        g_caller = -1;
        g_onKey = nullptr;
        g_actions.clear();
    }

    // The type of the record, not the dialog name, decides whether the session waits for an
    // answer. A DataRing for session 2 makes 2 its own caller; a talk record for session 1 with
    // g_caller at 7 reports 7 as the caller.
    template <class Record>
    static void Update(int session, const char* dialog, const Record& record)
    {
        DataLogic2UI data;
        data.iSessionID = session;
        data.strDlgName = dialog;
        data.waitsForAnswer = std::is_same_v<Record, DataRing>;
        data.caller = data.waitsForAnswer ? session : g_caller;
        // Only the address is passed on. Several tests hand over a temporary, which lives just
        // until Update returns.
        data.pData = &record;
        talkUI_UpdateWnd(data);
    }

    // An empty place keeps its separator, so "Answer|Reject||" means that places 3 and 4 have no
    // label.
    static std::string SoftKeys()
    {
        QStringList keys;
        for (int place = 1; place <= 4; ++place)
            keys += SoftKey(place);
        return keys.join("|").toStdString();
    }

    // Empties the log as it returns it, so an expectation sees only what was logged since the last
    // call. Tests also call it just to drop earlier entries.
    static std::vector<std::string> Heard() { return std::exchange(g_actions, {}); }

    CCallInfo call;
    DataTalking2UI talk;                        // the call's record for the screen
};

TEST_F(TalkScreen, Offers_the_soft_keys_that_the_call_state_allows)
{
    DataRing ring;
    ring.m_pCallInfo = &call;
    Update(1, "CDlgRingingUI", ring);
    EXPECT_EQ(SoftKeys(), "Answer|Reject|Silence|Forward");
    EXPECT_EQ(Text("labName"), "Anna");
    ring.m_bRecall = true;
    Update(1, "CDlgRingingUI", ring);
    EXPECT_EQ(SoftKeys(), "Answer|Reject||");

    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(SoftKeys(), "Hold|Transfer|End Call|More");
    // The fourth key is "More" here and turns to the second page of soft keys.
    Press(PHONE_KEY_HOTKEY4);
    EXPECT_EQ(SoftKeys(), "Conference|New Call|Save Contact|More") << "Anna is no contact";
    // Without Transfer, the remaining four keys fit on one page and "More" is not needed.
    call.m_bLocalHold = true;
    talk.m_bAllowTran = false;
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(SoftKeys(), "Resume|Conference|End Call|New Call");
    // "Answer" takes the second place and pushes Conference and New Call behind "More", while End
    // Call stays in the third.
    g_caller = 7;                               // the present call can still be ended at once
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(SoftKeys(), "Resume|Answer|End Call|More");
    // Leaves session 1 on its second page, so the next check also shows that another session
    // begins with the first page.
    Press(PHONE_KEY_HOTKEY4);
    Update(2, "CDlgTalkingUI", talk);           // another call can be ended at once, too
    EXPECT_EQ(SoftKeys(), "Resume|Answer|End Call|More");
    talk.m_bAllowSwap = true;
    Update(2, "CDlgTalkingUI", talk);
    EXPECT_EQ(SoftKeys(), "Conference|Swap|End Call|More") << "with two calls, joining or swapping is the next step";
    DataCallFinished finished;
    finished.m_bAllowNewCall = true;
    Update(2, "CDlgFinishedUI", finished);
    EXPECT_EQ(SoftKeys(), "Answer|Reject|Cancel|New Call");
}

TEST_F(TalkScreen, Shows_Connecting_or_Transferring_until_the_server_has_answered)
{
    const auto title = [] { return Text("labState"); };
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(title(), "Connecting") << "there is no voice yet";
    call.m_bTalkStarted = true;
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(title(), "Talking");
    call.m_bLocalHold = true;
    // The call is on hold as well, yet the running transfer must win the title. "Take Back" then
    // stands in the second place, where "Transfer" is on the talking screen.
    talk.m_bAllowTran = talk.m_bAllowConf = false;
    talk.m_eTranStatus = TRAN_REQUESTED;
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(title(), "Transferring");
    EXPECT_EQ(SoftKeys(), "New Call|Take Back|End Call|") << "a second press of Transfer takes the call back";
    // The status is still TRAN_REQUESTED, so the failure flag has to outrank it. The title falls
    // back to the hold state, and "OK" moves the other keys along by one place.
    talk.m_bTranFailed = true;
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(title(), "On hold");
    EXPECT_EQ(SoftKeys(), "OK|Resume|End Call|New Call");
}

TEST_F(TalkScreen, A_soft_key_does_what_its_label_says_even_if_the_press_closes_an_alert)
{
    talk.m_bTranFailed = true;
    // Closes the alert in the middle of the key press. The labels then change from "OK|Hold|..."
    // to "Hold|Transfer|...", so the second key has a new meaning by the time it is handled.
    g_onKey = [&] {
        talk.m_bTranFailed = false;
        Update(1, "CDlgTalkingUI", talk);
    };
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(SoftKeys(), "OK|Hold|End Call|More");
    // The second place said "Hold" when it was pressed. The log must therefore show Hold and its
    // action 12, although that place belongs to Transfer after the redraw.
    Press(PHONE_KEY_HOTKEY1 + 1);
    EXPECT_THAT(Heard(), ElementsAre("1: 1 Hold", "1: 12"));
}

TEST_F(TalkScreen, An_incoming_call_can_be_answered_from_every_call_screen)
{
    g_caller = 7;
    DataDial dial;
    // No number has been typed, so there is nothing to send and "Answer" gets the first place,
    // which OK follows.
    Update(1, "CDlgDialingUI", dial);
    EXPECT_EQ(SoftKeys(), "Answer|Send|Cancel|More");
    Press(PHONE_KEY_OK);
    EXPECT_EQ(Heard().back(), "1: " + std::to_string(TALK_ACTION_ANSWER));
    dial.strNumber = "4";                       // OK calls
    Update(1, "CDlgDialingUI", dial);
    EXPECT_EQ(SoftKeys(), "Send|Answer|Cancel|More");
    pathCreateDirectory("/config/softkey");
    // The file enables only Send and Cancel, so the "Answer" expected below has to be added by the
    // screen itself.
    WriteText("/config/softkey/Dialing.xml",
              R"(<SoftKeys><Dialing><Enable><Key Type="Send"/><Key Type="Cancel"/></Enable></Dialing></SoftKeys>)");
    configParser_SetConfigInt("CustomSoftkeySwitch", 1);
    Update(2, "CDlgDialingUI", dial);
    EXPECT_EQ(SoftKeys(), "Send|Answer|Cancel|More") << "also with soft keys that the user has chosen";
    configParser_SetConfigInt("CustomSoftkeySwitch", 0);
    dial.eDialType = DIAL_TYPE_TRANSFER;
    dial.listTranTarget = {&call};
    Update(3, "CDlgDialingUI", dial);
    EXPECT_EQ(SoftKeys(), "Transfer|Answer|Cancel|More");
    // The list of targets is still filled. It is the empty number alone that brings "Answer" back
    // to the first place.
    dial.strNumber.clear();
    Update(3, "CDlgDialingUI", dial);
    EXPECT_EQ(SoftKeys(), "Answer|Transfer|Cancel|More");
    dial.eDialType = DIAL_TYPE_FORWARD;         // of the ringing call itself
    dial.listTranTarget.clear();
    Update(4, "CDlgDialingUI", dial);
    EXPECT_EQ(SoftKeys(), "Forward|Answer|Cancel|More");
    // "Answer" stays in the second place, where it was while a number stood on the dial screen.
    Update(1, "CDlgConnectUI", DataConnect());
    EXPECT_EQ(SoftKeys(), "|Answer|Cancel|Reject");
    Update(1, "CDlgParkNotifyUI", DataParkNotify());
    EXPECT_EQ(SoftKeys(), "Answer|Retrieve|Cancel|");
    DataLocalConf conference;
    conference.m_callInfo = {&call};
    Update(1, "CDlgConfManagerUI", conference);
    EXPECT_EQ(SoftKeys(), "Mute|Remove|Back|Answer");
}

// Switching to another call would discard the number.
TEST_F(TalkScreen, The_arrow_keys_do_not_switch_calls_while_a_number_is_typed)
{
    DataDial dial;
    dial.strNumber = "30";
    Update(1, "CDlgDialingUI", dial);
    Press({PHONE_KEY_UP, PHONE_KEY_DOWN});
    // Typing and key presses may be logged, but neither "next call" nor "previous call" may
    // appear.
    EXPECT_THAT(Heard(), Not(testing::Contains(testing::HasSubstr("call"))));
    // The counter-check: without a number being typed, the same arrow key does switch, so the
    // check above could have failed.
    Update(1, "CDlgConnectUI", DataConnect());
    Press(PHONE_KEY_DOWN);
    EXPECT_EQ(Heard().back(), "next call");
}

// "Transfer" and the key that ends the call keep their places while the target is dialled, rings and answers.
TEST_F(TalkScreen, The_Transfer_key_keeps_its_place_throughout_a_transfer)
{
    DataDial dial;
    dial.eDialType = DIAL_TYPE_TRANSFER;
    Update(1, "CDlgDialingUI", dial);
    EXPECT_EQ(SoftKeys(), "Transfer|Call|Cancel|Delete");
    DataConnect target;
    target.m_bTransfer = true;
    Update(1, "CDlgConnectUI", target);
    EXPECT_EQ(SoftKeys(), "Transfer||Cancel|");
    Press(PHONE_KEY_HOTKEY1 + 1);               // "Call" a moment late
    // Exactly one entry is allowed, the report of the key itself. The empty second place must not
    // start an action.
    EXPECT_THAT(Heard(), ElementsAre(testing::HasSubstr("1: 1 ")));
    // While the user talks to the target, "Transfer" still has the first place and Hold goes to
    // the second, unlike in an ordinary call.
    talk.m_eTranStatus = TRAN_SETUP;
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(SoftKeys(), "Transfer|Hold|End Call|More");
}

// People may press "Answer" twice.
TEST_F(TalkScreen, Open_Door_never_takes_the_place_of_Answer)
{
    // "Answer" has the first place while the phone rings, so a second press lands there once the
    // call has begun. The door key therefore goes to the second place.
    call.m_opensDoor = true;
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(SoftKeys(), "Hold|Open Door|End Call|More");
    pathCreateDirectory("/config/softkey");
    // With Hold as the only enabled key there is little to fill the places with. Just the first
    // one is checked; the test leaves open where the door key goes.
    WriteText("/config/softkey/Talking.xml",
              R"(<SoftKeys><Talking><Enable><Key Type="Hold"/></Enable><Disable/></Talking></SoftKeys>)");
    configParser_SetConfigInt("CustomSoftkeySwitch", 1);
    Update(2, "CDlgTalkingUI", talk);
    configParser_SetConfigInt("CustomSoftkeySwitch", 0);
    EXPECT_NE(SoftKey(1), "Open Door");
}

TEST_F(TalkScreen, Shows_the_soft_keys_that_the_user_has_configured)
{
    pathCreateDirectory("/config/softkey");
    // End Call is listed under Disable on purpose, to show that the screen adds it anyway. Gpark
    // appears only while GroupCallParkSwitch is on.
    WriteText("/config/softkey/Talking.xml",
              R"(<SoftKeys><Talking><Enable><Key Type="New Call"/><Key Type="Gpark"/><Key Type="Hold"/></Enable>
                 <Disable><Key Type="Transfer"/><Key Type="End Call"/></Disable></Talking></SoftKeys>)");
    talk.m_bAllowConf = false;
    configParser_SetConfigInt("CustomSoftkeySwitch", 1);
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(SoftKeys(), "New Call|End Call|Hold|");           // "End Call" is always there
    configParser_SetConfigInt("GroupCallParkSwitch", 1);
    Update(1, "CDlgTalkingUI", talk);
    // End Call holds the third place, so Hold, the third enabled key, moves on to the fourth.
    EXPECT_EQ(SoftKeys(), "New Call|Group Park|End Call|Hold");
    // A caller overrides the chosen layout: "Answer" and "Reject" take the first two places and
    // the user's own keys go behind "More".
    g_caller = 7;
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_EQ(SoftKeys(), "Answer|Reject|End Call|More");
    configParser_SetConfigInt("CustomSoftkeySwitch", 0);
    configParser_SetConfigInt("GroupCallParkSwitch", 0);
}

TEST_F(TalkScreen, Shows_the_DTMF_digits_that_are_typed_during_a_call)
{
    Update(1, "CDlgTalkingUI", talk);
    const QString before = Text("labInfo");
    Press('3');                                 // not sent to the far end
    g_takesDigits = true;
    Press('4');
    // Hiding affects only the digits typed while it is on: 3 was never sent, 4 stays readable and
    // 2 becomes a star, which gives "4*".
    configParser_SetConfigInt("EnableHideDTMF", 1);
    Press('2');
    configParser_SetConfigInt("EnableHideDTMF", 0);
    g_takesDigits = false;
    EXPECT_EQ(Text("labInfo"), "4*");
    // The digits belong to the session they were typed in, so another call shows the usual text
    // again.
    Update(2, "CDlgTalkingUI", talk);
    EXPECT_EQ(Text("labInfo"), before);
}

TEST_F(TalkScreen, Passes_key_presses_to_call_control)
{
    Update(7, "CDlgTalkingUI", talk);
    Press(PHONE_KEY_HOTKEY1);
    // Action 1 reports the key, by its label for a soft key and by its code for others. What the
    // key does follows as a second entry.
    EXPECT_THAT(Heard(), ElementsAre("7: 1 Hold", "7: 12"));
    Press(PHONE_KEY_CANCEL);
    EXPECT_THAT(Heard(), ElementsAre("7: 1 16777276", "7: 6"));
    Press(PHONE_KEY_OK);                        // must not hold the call by mistake
    EXPECT_THAT(Heard(), ElementsAre("7: 1 16777220"));
    // With a caller waiting, OK gets an action, 8. It must stay the same one below, where
    // "Transfer" has the first place.
    g_caller = 7;
    Update(7, "CDlgTalkingUI", talk);
    Press(PHONE_KEY_OK);
    EXPECT_THAT(Heard(), ElementsAre("7: 1 16777220", "7: 8"));
    DataConnect target;
    target.m_bTransfer = true;
    Update(7, "CDlgConnectUI", target);
    Press(PHONE_KEY_OK);                        // "Answer" is green, "Transfer" in the first place is not
    EXPECT_THAT(Heard(), ElementsAre("7: 1 16777220", "7: 8"));
    g_caller = -1;
    Update(7, "CDlgConnectUI", DataConnect());
    Press(PHONE_KEY_OK);                        // must not end the dialled call either
    EXPECT_THAT(Heard(), ElementsAre("7: 1 16777220"));
}

TEST_F(TalkScreen, Reports_typed_digits_and_keeps_them_until_call_control_changes_the_number)
{
    DataDial dial;
    dial.strNumber = "3";
    Update(1, "CDlgDialingUI", dial);
    Press('0');
    // 48 is the character code of '0'. The second entry carries the whole content of the field,
    // "30", and not just the new digit.
    EXPECT_THAT(Heard(), ElementsAre("1: 1 48", "1: 2 30"));
    // The record still says "3", as it did the last time, so this is no change of the number and
    // the typed "30" must survive.
    Update(1, "CDlgDialingUI", dial);           // drawn for another reason
    EXPECT_EQ(talkUI_GetInputContent(), "30");
    // This number differs from the one in the previous record, so it replaces what was typed.
    // Delete then takes off the last digit: "4711" becomes "471".
    dial.strNumber = "4711";
    Update(1, "CDlgDialingUI", dial);
    Press(PHONE_KEY_HOTKEY1 + 1);               // "Delete"
    EXPECT_EQ(talkUI_GetInputContent(), "471");
    Update(2, "CDlgTalkingUI", DataTalking2UI());
    EXPECT_EQ(talkUI_GetInputContent(), "");
}

TEST_F(TalkScreen, Shows_that_a_line_is_off_before_a_number_is_typed)
{
    CAccountManager& lines = *CAccountManager::GetInstance();
    lines.LoadLineAccountById(2);
    call.m_pSipAccount = lines.GetAccountByAccountId(2);
    DataDial dial;
    dial.pCallInfo = &call;
    Update(1, "CDlgDialingUI", dial);
    EXPECT_EQ(Text("labInfo"), "From Line 3");
    dial.canLineCall = false;
    Update(1, "CDlgDialingUI", dial);
    EXPECT_EQ(Text("labInfo"), "Line 3 is off");
}

TEST_F(TalkScreen, Is_not_redrawn_when_nothing_has_changed)
{
    // Counts the paint events sent to the watched window. It returns false so that the window
    // still gets them and paints as usual.
    struct : QObject {
        int paints = 0;

        bool eventFilter(QObject*, QEvent* event) override
        {
            paints += event->type() == QEvent::Paint;
            return false;
        }
    } watch;
    Update(1, "CDlgTalkingUI", talk);
    // Lets the first drawing finish before the filter is installed; otherwise its paint event
    // would be counted as an unwanted redraw.
    ProcessEvents();
    UIManager_GetTopWindow()->installEventFilter(&watch);
    Update(1, "CDlgTalkingUI", talk);
    ProcessEvents();
    EXPECT_EQ(watch.paints, 0);
    // Changes the record behind talk. The count must now rise, which also proves that the filter
    // works and the 0 above means something.
    call.m_tRemoteInfo.m_strDisplayName = "Berta";
    Update(1, "CDlgTalkingUI", talk);
    ProcessEvents();
    EXPECT_GT(watch.paints, 0);
    EXPECT_EQ(Text("labName"), "Berta");
}

TEST_F(TalkScreen, Lists_the_active_call_first_then_ringing_then_held_ones)
{
    CCallInfo held, talking, caller;
    held.m_iCallID = 12;
    held.m_bLocalHold = true;
    DataTalking2UI waits, hears;
    waits.m_pCallInfo = &held;
    hears.m_pCallInfo = &talking;
    DataRing ring;
    ring.m_pCallInfo = &caller;
    // Stores the address of the record, so the record has to live as long as the entry stays in
    // g_sessions.
    const auto session = [](int id, auto& record) {
        DataLogic2UI data;
        data.iSessionID = id;
        data.pData = &record;
        return data;
    };
    // Taps a row counted from the bottom edge: rows are 39 pixels high and the click lands 20
    // above the edge for row 0, so row 1 is hit at 59. Skipping the guard keeps the tap from being
    // ignored because the screen has just changed.
    const auto tap = [](int fromBelow) {
        SkipPressGuard();
        QWidget* screen = UIManager_GetTopWindow();
        QTest::mouseClick(screen, Qt::LeftButton, {}, {200, screen->height() - 20 - 39 * fromBelow});
        return Heard();
    };
    // The sessions are given as held, ringing, active, but the bottom rows must be 4 above 3. The
    // list is thus sorted by state and not by the order it came in.
    g_sessions = {session(2, waits), session(3, ring), session(4, hears)};
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_THAT(tap(1), ElementsAre("shows 4"));
    EXPECT_THAT(tap(0), ElementsAre("shows 3"));
    // Two calls ring now, and the held one must still have the bottom row.
    g_sessions = {session(2, waits), session(3, ring), session(6, ring)};
    Update(1, "CDlgTalkingUI", talk);
    EXPECT_THAT(tap(0), ElementsAre("shows 2")) << "ringing calls hide a held one";

    call.m_iCallID = 11;
    call.m_bLocalHold = true;
    // Session 1 is the call being transferred. A tap has to pick the other one, so the log must
    // carry 12, the id of held, and not 11 or "shows 2".
    g_sessions = {session(2, waits), session(1, talk)};
    DataDial dial;
    dial.eDialType = DIAL_TYPE_TRANSFER;
    dial.pTransferred = &call;
    dial.listTranTarget = {&held};
    Update(5, "CDlgDialingUI", dial);
    EXPECT_EQ(Text("labTitle"), "Transfer Anna to");
    EXPECT_THAT(tap(0), ElementsAre("5: 16 12"));               // transfers there instead of leaving this page
    // The entries point to local records of this test, and the list outlives them.
    g_sessions.clear();
}

TEST_F(TalkScreen, Shows_the_caller_and_not_the_queue_of_a_call_centre_call)
{
    CallCenterInfo queue;
    queue.m_strCCUserId = "help@pbx";
    // Both the queue and the caller are known, and the caller's name must win. TalkFaceOf is
    // called directly, so no window is needed.
    queue.m_pCallInfo = &call;
    DataLogic2UI data;
    data.pData = &queue;
    const TalkFace face = TalkFaceOf(data);
    EXPECT_EQ(face.rows.front().text, "Anna");
    EXPECT_EQ(ShortForm(face).text, "Anna");    // as shown during another call
}

TEST_F(TalkScreen, The_cancel_key_does_not_end_a_held_call)
{
    Update(1, "CDlgTalkingUI", talk);
    Press(PHONE_KEY_HOTKEY4);
    Press(PHONE_KEY_CANCEL);                    // back from "More"
    EXPECT_EQ(SoftKeys(), "Hold|Transfer|End Call|More");
    call.m_bLocalHold = true;
    Update(1, "CDlgTalkingUI", talk);
    Heard();
    Press(PHONE_KEY_CANCEL);
    // Only the report of the key is logged. For a call that is not on hold, the same key also ends
    // it.
    EXPECT_THAT(Heard(), ElementsAre("1: 1 16777276"));
}

// A press counts if its key has done the same, to the same party, for as long as the user needs to react.
TEST_F(TalkScreen, Ignores_a_press_that_was_meant_for_another_call)
{
    DataRing ring;
    ring.m_pCallInfo = &call;
    DataConnect calling;
    calling.m_pCallInfo = &call;
    const auto dials = [&] { Update(1, "CDlgDialingUI", DataDial()); };
    const auto calls = [&] { Update(1, "CDlgConnectUI", calling); };
    const auto talks = [&] { Update(1, "CDlgTalkingUI", talk); };
    const auto rings = [&] { Update(2, "CDlgRingingUI", ring); };
    const auto waits = [&](int caller) {
        // The returned function runs after waits has returned, so caller must be copied; a
        // reference to the parameter would dangle.
        return [&, caller] {
            g_caller = caller;
            talks();
        };
    };
    const auto isAnswered = [&] {               // but not connected yet
        // Built by hand because Update marks any DataRing as waiting for an answer, which this
        // call no longer does.
        DataLogic2UI data;
        data.iSessionID = 1;
        data.strDlgName = "CDlgRingingUI";
        data.pData = &ring;
        talkUI_UpdateWnd(data);
    };
    const auto isHeld = [&] {
        call.m_bLocalHold = true;
        talks();
    };
    // The loop below resets the hold state but not this status. The row that ends with leaves is
    // followed by one that starts there and ends with stays, so the order of the rows matters.
    const auto leaves = [&] {
        talk.m_eTranStatus = TRAN_REQUESTED;
        talks();
    };
    const auto stays = [&] {                    // the server has refused the transfer
        talk.m_eTranStatus = TRAN_NONE;
        talks();
    };
    const auto asks = [&] {                     // the target, before a transfer
        talk.m_eTranStatus = TRAN_SETUP;
        talks();
    };
    const auto isBesideOther = [&] {
        talk.m_bAllowSwap = true;
        talks();
        // Taken back at once, so that a later talks shows a single call again.
        talk.m_bAllowSwap = false;
    };
    const auto parks = [&] {
        DataDial entry;
        entry.eDialType = DIAL_TYPE_PARK;
        Update(1, "CDlgDialingUI", entry);
    };
    // These are the first three soft key places. What a place does depends on the screen: in the
    // row where a caller has given up, reject is the key for Transfer.
    const int first = PHONE_KEY_HOTKEY1, reject = PHONE_KEY_HOTKEY1 + 1, end = PHONE_KEY_HOTKEY1 + 2;
    // Each row shows one screen, changes to another and then presses a key; counts tells whether
    // that press may have an effect. The last two rows differ only in wasThere: one second after a
    // call has ended, a press is still ignored for an old caller but accepted for a new one.
    const struct {
        const char* what;
        std::function<void()> before, after;
        int key;
        bool twice;                             // the change comes from the same key
        bool counts;
        unsigned pause = 0;                     // ms, since a call has ended
        bool wasThere = false;
    } kRows[] = {
        {"a second End rejects a caller",    talks,     rings,     PHONE_KEY_CANCEL, true,  false},
        {"a call ends, then another rings",  talks,     rings,     PHONE_KEY_CANCEL, false, false},
        {"second Reject hits a new caller",  waits(11), waits(12), reject,           true,  false},
        {"OK answers a new caller",          waits(11), waits(12), PHONE_KEY_OK,     false, false},
        {"a second Hold resumes the call",   talks,     isHeld,    PHONE_KEY_HOLD,   true,  false},
        {"Hold when the far end answers",    calls,     talks,     PHONE_KEY_HOLD,   false, false},
        {"Cancel when the phone dials",      dials,     calls,     end,              false, true},
        {"Cancel when the far end answers",  calls,     talks,     PHONE_KEY_CANCEL, false, true},
        {"Hold when another call comes in",  talks,     waits(11), PHONE_KEY_HOLD,   false, true},
        {"End Call, 1 s after a transfer",   asks,      leaves,    end,              false, true, 1000, true},
        {"End when a transfer has failed",   leaves,    stays,     end,              false, false},
        {"a second Cancel ends the call",    parks,     talks,     PHONE_KEY_CANCEL, true,  false},
        {"OK as its caller comes to front",  waits(2),  rings,     PHONE_KEY_OK,     false, true},
        {"the same with its soft key",       waits(2),  rings,     first,            false, true},
        {"Hold as an answered call starts",  isAnswered, talks,    PHONE_KEY_HOLD,   false, true},
        {"Hold as a transfer is cancelled",  asks,      stays,     PHONE_KEY_HOLD,   false, true},
        {"Conference when one of two ends",  isBesideOther, talks, PHONE_KEY_CONFERENCE, false, false},
        {"Transfer, a caller has given up",  waits(11), waits(-1), reject,           false, true, 1000, true},
        {"an old caller, 1 s after the end", talks,     rings,     PHONE_KEY_CANCEL, false, false, 1000, true},
        {"a new caller, 1 s after the end",  talks,     rings,     PHONE_KEY_CANCEL, false, true, 1000},
    };
    for (const auto& row : kRows) {
        g_caller = -1;
        call.m_bLocalHold = false;
        // Has to be set before the first screen is shown, because it decides how old
        // talkLogic_GetSince says the call is.
        g_wasThere = row.wasThere;
        row.before();
        // Makes the first screen count as seen long enough, so only the change that follows can
        // cause the press to be ignored.
        SkipPressGuard();
        if (row.pause)
            CPressGuard::OnCallEnd();
        if (row.twice) {
            // Lives until the end of this block, so the screen changes while the first press is
            // still in progress. The press that is tested gets its own object further down.
            const CUserPress userPress;
            Press(row.key);
            row.after();
        } else {
            row.after();
        }
        // Moves the clock ahead instead of really waiting.
        g_ahead += row.pause;
        Heard();
        const CUserPress userPress;
        Press(row.key);
        // An ignored press must not even log its key, so an empty log is enough to tell the two
        // cases apart.
        EXPECT_EQ(!Heard().empty(), row.counts) << row.what;
    }
    call.m_bLocalHold = false;
    talks();
    SkipPressGuard();
    const auto isIgnored = [] {                 // the button of a headset
        const CUserPress userPress;
        // Asks the guard only and presses nothing, so the screen and the log stay as they are.
        return inputHook_GuardOf(PHONE_KEY_EHS_OPEN).IgnoresPress();
    };
    EXPECT_FALSE(isIgnored());
    rings();
    EXPECT_TRUE(isIgnored());
}

TEST_F(TalkScreen, End_Call_works_right_after_a_dial_screen_or_a_notice_has_closed)
{
    constexpr int kEndCall = PHONE_KEY_HOTKEY1 + 2, kOlderCall = 299;
    auto* const core = CTalklogicManager::GetInstance();
    // The call that comes to the front is old, so its age alone gives no reason to accept the
    // press.
    g_wasThere = true;
    for (const ROUTINE_STATE closed : {ROUTINE_DIALING, ROUTINE_PARK_NOTIFY, ROUTINE_FINISHED}) {
        auto* const session = new CSingleSession(*core);
        core->Sessions().AddSession(session, nullptr);
        session->EnterRoutine(closed);
        // The same screen is used in all three rounds, so the routine of the closed session is the
        // only difference.
        Update(session->GetSessionID(), "CDlgFinishedUI", DataCallFinished());
        SkipPressGuard();
        session->Close();
        Update(kOlderCall, "CDlgTalkingUI", talk);
        g_ahead += 1000;
        const CUserPress userPress;
        // One second later, End Call must still be ignored after a finished call, but it counts if
        // only a dial screen or a notice has closed.
        EXPECT_EQ(inputHook_GuardOf(kEndCall).IgnoresPress(), closed == ROUTINE_FINISHED) << closed;
    }
    // SetUp does not reset this one.
    g_wasThere = false;
}

static std::vector<int> g_link;                 // commands to a wireless headset

int dsskey_EHSCtrl(int, int command)
{
    g_link.push_back(command);
    return 0;
}

// The headset has already opened or closed its link itself.
TEST_F(TalkScreen, Restores_the_headset_link_after_ignoring_a_late_button_press)
{
    phoneKeys_Init();
    g_bAfterInit = true;
    voice_EHSInsert(0);
    const auto press = [](int key) {
        // The headset acts before the phone hears of the button. The commands up to that point are
        // dropped, so the result holds just what the ignored press has caused.
        voice_EHSOnKeyPressed();
        g_link.clear();
        Heard();
        const CUserPress userPress;
        Press(key);
        EXPECT_THAT(Heard(), testing::IsEmpty());
        return g_link;
    };
    auto* const core = CTalklogicManager::GetInstance();
    auto* const session = new CSingleSession(*core);
    core->Sessions().AddSession(session, nullptr);
    Update(session->GetSessionID(), "CDlgRingingUI", DataRing());
    SkipPressGuard();
    voice_SwitchChannel(CHANNEL_HEADSET);
    voice_SwitchEHSStatus();
    // The screen changes without any key, so a button press right after it was still meant for the
    // ringing call.
    Update(session->GetSessionID(), "CDlgTalkingUI", talk);     // the phone has answered by itself
    // Closing is ignored, so the phone must send the opposite command to bring the link back.
    EXPECT_THAT(press(PHONE_KEY_EHS_CLOSE), ElementsAre(EHS_OPEN));
    SkipPressGuard();
    session->Close();
    voice_CloseEHS();
    // A record without a session tells the screens that no call is left. The late button would
    // open the link for nothing, so EHS_CLOSE must follow.
    DataLogic2UI none;
    talkUI_UpdateWnd(none);
    EXPECT_THAT(press(PHONE_KEY_EHS_OPEN), ElementsAre(EHS_CLOSE));
    voice_EHSRemove(0);
}

TEST_F(TalkScreen, Mutes_the_selected_party_of_a_conference)
{
    CCallInfo other;
    other.m_tRemoteInfo.m_strNumber = "300";
    call.m_iCallID = 31;
    other.m_iCallID = 32;
    DataLocalConf conference;
    conference.m_callInfo = {&call, &other};
    Update(1, "CDlgConfManagerUI", conference);
    Press(PHONE_KEY_DOWN);
    Heard();
    Press(PHONE_KEY_HOTKEY1);
    // 32 is the id of the second party, which the Down key has selected; 31 would mean that the
    // selection had not moved.
    EXPECT_THAT(Heard(), ElementsAre("1: 1 Mute", "1: 38 32"));
    other.m_bFarMute = true;
    Update(1, "CDlgConfManagerUI", conference);
    // Only the second party is muted, so this label also shows that the selection survived the
    // update.
    EXPECT_EQ(SoftKey(1), "Unmute");
}

TEST_F(TalkScreen, Shows_when_an_unknown_conference_party_is_both_on_hold_and_muted)
{
    CCallInfo stranger;
    // This party has neither name nor number, hence "Unknown". Both states must be listed, as
    // neither may hide the other.
    stranger.m_bLocalHold = stranger.m_bFarMute = true;
    DataLocalConf conference;
    conference.m_callInfo = {&stranger};
    DataLogic2UI data;
    data.pData = &conference;
    const TalkFace face = TalkFaceOf(data);
    // Has to stop the test on failure, since the next line reads the first row.
    ASSERT_EQ(face.rows.size(), 1u);
    EXPECT_EQ(face.rows[0].text + ": " + face.rows[0].detail, "Unknown: on hold · muted");
}

TEST_F(TalkScreen, Shows_Recording_when_any_party_of_a_conference_is_recorded)
{
    CCallInfo other;
    DataLocalConf conference;
    conference.m_callInfo = {&call, &other};
    // Leaves the recording as the state to report, and it is set for the second party only.
    conference.m_bEncrypted = false;
    other.m_bRecording = true;
    Update(1, "CDlgConferenceUI", conference);
    EXPECT_EQ(Text("labInfo"), "Recording");
}

TEST_F(TalkScreen, A_new_call_covers_the_open_page_but_the_end_of_a_call_does_not)
{
    CTalklogicManager* core = CTalklogicManager::GetInstance();
    const auto open = [=] {
        auto* session = new CSingleSession(*core);
        core->Sessions().AddSession(session, nullptr);
        return session->GetSessionID();
    };
    const int held = open(), leaving = open(), other = open();
    // Opens a page, updates the call and tells whether the page lost the front. The comparison
    // must come before the page is put away, or it would always report a change. The call has to
    // be active underneath in either case.
    const auto isInFront = [](int session, const char* dialog, const auto& record) {
        auto* page = Open<CBaseDialog>("contact_edit");
        Update(session, dialog, record);
        const bool covered = UIManager_GetTopWindow() != page;
        UIManager_PutPrivateDlg(page);
        EXPECT_TRUE(UIManager_IsInTalk()) << "it stays below the page";
        return covered;
    };
    Update(other, "CDlgTalkingUI", DataTalking2UI());
    EXPECT_FALSE(isInFront(other, "CDlgFinishedUI", DataCallFinished()));
    core->Sessions().GetSession(other)->Close();
    EXPECT_FALSE(isInFront(held, "CDlgTalkingUI", DataTalking2UI()));
    Update(leaving, "CDlgTalkingUI", DataTalking2UI());
    // Dismissed rather than closed, because its transfer is still running. The held call that then
    // comes to the front must not cover the page either.
    core->Sessions().DismissSession(static_cast<CSingleSession*>(core->Sessions().GetSession(leaving)));
    EXPECT_FALSE(isInFront(held, "CDlgTalkingUI", DataTalking2UI())) << "the other one is still being transferred";
    // A session that has just been created and rings is the one case here that may cover the page.
    EXPECT_TRUE(isInFront(open(), "CDlgRingingUI", DataRing()));
}

TEST_F(TalkScreen, Feedback_to_a_key_press_disappears_with_its_screen_but_other_notices_stay)
{
    const auto isTold = [](const QString& news) {
        // Hidden labels are found too, so a notice counts as gone only when no label in the window
        // has its text any more.
        const auto labels = GetMainWndInstance()->findChildren<QLabel*>();
        return std::any_of(labels.begin(), labels.end(), [&](const QLabel* label) { return label->text() == news; });
    };
    int session = 1;
    for (void (*tell)(const std::string&) : {talkUI_TellHere, talkUI_Tell}) {
        // Each update uses a new session number, so the screen changes both before and after the
        // notice.
        Update(session++, "CDlgTalkingUI", DataTalking2UI());
        tell("Volume 8");
        Update(session++, "CDlgTalkingUI", DataTalking2UI());
        EXPECT_TRUE(isTold("Volume 8")) << "shown for at least 1 s";
        // Waits just past the minimum of 1 s. Only then may the feedback of talkUI_TellHere go,
        // while the notice of talkUI_Tell must remain.
        QTest::qWait(1100);
        EXPECT_EQ(isTold("Volume 8"), tell == talkUI_Tell);
    }
}

TEST_F(TalkScreen, Closes_when_there_is_no_call)
{
    Update(1, "CDlgConnectUI", DataConnect());
    EXPECT_TRUE(UIManager_IsInTalk());
    DataLogic2UI none;
    talkUI_UpdateWnd(none);
    EXPECT_FALSE(UIManager_GetTopWindow());
}
