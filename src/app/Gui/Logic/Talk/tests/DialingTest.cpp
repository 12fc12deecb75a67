/*
 * Checks when the dial, transfer and idle screens turn typed digits, a selected contact or a key
 * into a call, and when they must not. Typically a test opens a call in some state, enters text,
 * empties the log with Told(), then presses a key or lets the clock run, and compares what the SIP
 * client was asked since. Emptying the log just before the step under test matters, because
 * opening a screen and typing leave entries too. The answers in neighbours (handset, covering
 * page, selected contact) are set by the test and read by the code under test. A loop that opens a
 * call per round ends it with ExitAllSession, so the next round starts with an empty list.
 */
#include "AccountManager.h"
#include "CallTest.h"
#include "Files.h"
#include "InputHook.h"
#include "Manager/DialRuleController.h"
#include "Routines/DialRoutine.h"
#include "Routines/TalkRoutine.h"
#include "messages.h"
#include "parking.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

void callPark_RetrieveCallPark(const std::string& extension, int accountId)
{
    // Only records the request, so that the park key test at the end can read which account was
    // used.
    CallTest::Tell("fetch " + extension + " on " + std::to_string(accountId));
}

// Adds the steps that the tests of number entry share. Text goes in through Enter, a pending
// transfer is built by EnterTarget, and Invites reads the result.
class Dialing : public CallTest {
protected:
    // Sets the input line, as the user does.
    void Enter(CSingleSession* call, const std::string& text)
    {
        // The input line belongs to a double, so it doesn't follow the action by itself. Both are
        // set, or the code under test could see one text in the action and another on the screen.
        neighbours.input = text;
        Act(call, TALK_ACTION_TEXT_CHANGE, 0, &text);
    }
    // Opens the transfer screen of this call, and enters the target.
    CSingleSession* EnterTarget(CSingleSession* talk, const std::string& number)
    {
        // The transfer screen is a second session. Its sponsor, the call to be transferred, is set
        // before the routine starts, so that the screen does not begin without it.
        CSingleSession* entry = Call(ROUTINE_CONNECTING);
        entry->SetSponsorSession(SPONSOR_TRAN, talk);
        entry->EnterRoutine(ROUTINE_PRETRAN);
        Enter(entry, number);
        return entry;
    }
    static List Invites() { return Told({"sip0 invite"}); }
};

TEST_F(Dialing, A_typed_number_and_the_hotline_are_dialled_after_their_delay)
{
    // The delays are settings in seconds, and `after` is one millisecond more than the delay that
    // applies. With "200" typed, InterDigitTime 4 gives 4001; with nothing typed, HotlineDelay 2
    // gives 2001.
    const struct {
        const char *hotLine, *delay, *text;
        int after;
        const char* called;
    } kRows[] = {
        {"", "4", "200", 4001, "sip:200@pbx"},
        {"911", "2", "", 2001, "sip:911@pbx"},
    };
    for (const auto& row : kRows) {
        Set("HotlineNumber", row.hotLine);
        Set("HotlineDelay", row.delay);
        Set("InterDigitTime", "4");
        CSingleSession* call = Call(ROUTINE_DIALING);
        Enter(call, row.text);
        Told();
        // Checks both sides of the limit: for "200" there is no invite after 4000 ms, and exactly
        // one after 4001 ms.
        Pass(row.after - 1);
        EXPECT_THAT(Invites(), IsEmpty()) << row.called;
        Pass(1);
        EXPECT_THAT(Invites(), ElementsAre(HasSubstr(row.called)));
        core.Sessions().ExitAllSession();
    }
}

TEST_F(Dialing, A_number_typed_on_the_idle_screen_is_auto_dialled_only_with_the_handset_lifted)
{
    for (const bool lifted : {true, false}) {
        neighbours.lifted = lifted;
        // The screen is opened by the digit '2', as on the idle screen, and then holds the whole
        // number.
        Enter(Call(ROUTINE_PREDIAL, int('2')), "200");
        Told();
        Pass(4001);
        // The bool serves as the expected count: one invite with the handset lifted, none without.
        EXPECT_EQ(Invites().size(), lifted);
        core.Sessions().ExitAllSession();
    }
}

TEST_F(Dialing, Every_way_to_dial_calls_the_selected_contact_instead_of_the_typed_number)
{
    const struct {
        const char* way;
        std::function<void(CSingleSession*)> act;
    } kWays[] = {
        {"Send", [this](auto* call) { Act(call, TALK_ACTION_SEND); }},
        {"Pickup", [this](auto* call) { const DialTarget none; Act(call, TALK_ACTION_DPICKUP, 0, &none); }},
        {"#", [](auto* call) { bool passOn = true; call->ProcessFuncKey('#', "", passOn); }},
        {"handset", [](auto* call) { call->ProcessChannelKey(PHONE_KEY_OFF_HOOK); }},
        {"by itself", [this](auto*) { Pass(4001); }},
    };
    for (const auto& [way, act] : kWays) {
        CSingleSession* call = Call(ROUTINE_DIALING);
        Enter(call, "5652");
        neighbours.marked = {"20001", "Lokal Anna", 1};         // on the other line
        Told();
        act(call);
        EXPECT_THAT(Told({"sip1 invite"}), ElementsAre(HasSubstr("sip:20001@pbx"))) << way;
        core.Sessions().ExitAllSession();
        // The neighbours are reset between tests, not between rounds. Without this, the contact
        // would already be selected while the next round types its number.
        neighbours.marked = {};
    }
}

TEST_F(Dialing, A_selected_entry_is_not_auto_dialled_without_typed_digits)
{
    Call(ROUTINE_DIALING);
    neighbours.marked = {"20001", "Lokal Anna", 1};             // one of the recent calls
    Told();
    // This wait is long enough to dial a typed number in the tests above. Afterwards no SIP
    // request of either line may appear, hence the wider filter "sip".
    Pass(4001);
    EXPECT_EQ(Told({"sip"}), List{});
}

TEST_F(Dialing, A_complete_number_is_dialled_early_unless_it_may_begin_an_emergency_number)
{
    // The rule 'xx' matches any two digits, so both numbers are complete by the rule. The file has
    // to be written before the rules are loaded from it.
    WriteText("/config/data/DialNow.xml", "<dialnow><Data DialNowRule='xx'/></dialnow>");
    core.DialRules().LoadDialRule(DIAL_RULE_DIALNOW);
    for (const char* number : {"30", "11"}) {
        CSingleSession* call = Call(ROUTINE_DIALING);
        Enter(call, number);
        Told();
        // Stays below the four seconds of the ordinary delay, so an invite can only come from the
        // rule. "30" is dialled; "11" has to wait, as 110 or 112 may follow.
        Pass(3000);
        EXPECT_EQ(Invites().size(), *number == '3') << number;
        core.Sessions().ExitAllSession();
    }
    // The file outlives the test, so it is left without rules for the tests that follow.
    WriteText("/config/data/DialNow.xml", "<dialnow/>");
}

TEST_F(Dialing, The_dial_screen_leaves_a_failed_line_unless_the_user_chose_it)
{
    CAccount& first = *CAccountManager::GetInstance()->GetAccountByAccountId(0);
    for (const bool isChosen : {false, true}) {
        CSingleSession* call = Call(ROUTINE_DIALING);
        call->GetCallInfo()->m_bLineChosen = isChosen;
        // The failure comes first and the recovery second, which also leaves the line registered
        // for the next round.
        for (const LINE_STATE state : {LINE_FAILED, LINE_REGISTERED}) {
            first.SetAccountState(state);
            msgObject changed(ACCOUNT_STATUS_CHANGED, 0, 0);
            core.OnLineState(changed);
            // The comparison yields the expected account. An unchosen line moves to account 1 on
            // failure and back to 0 on recovery; a chosen line stays at 0 both times.
            EXPECT_EQ(call->GetCallInfo()->GetAccountID(), !isChosen && state == LINE_FAILED) << isChosen << state;
        }
        core.Sessions().ExitAllSession();
    }
}

TEST_F(Dialing, A_typed_number_stays_when_the_chosen_line_cannot_call)
{
    Set("EnableDirectIPCall", "0");
    CAccount& first = *CAccountManager::GetInstance()->GetAccountByAccountId(0);
    CSingleSession* call = Call(ROUTINE_DIALING);
    call->GetCallInfo()->m_bLineChosen = true;
    // Both rounds use the same session: the refused Send must leave it in a state from which a
    // second Send succeeds once the line is registered.
    for (const LINE_STATE state : {LINE_DISABLED, LINE_REGISTERED}) {
        first.SetAccountState(state);
        Enter(call, "200");
        Act(call, TALK_ACTION_SEND);
        EXPECT_EQ(StateOf(call), state == LINE_DISABLED ? ROUTINE_DIALING : ROUTINE_CONNECTING);
    }
}

TEST_F(Dialing, The_screen_is_redrawn_when_the_input_begins_or_becomes_empty)
{
    for (const ROUTINE_STATE state : {ROUTINE_DIALING, ROUTINE_PREDIAL}) {
        CSingleSession* call = Call(state);
        // "4" is the change from empty to filled, "" the change back. Both must cause exactly one
        // redraw.
        for (const char* text : {"4", ""}) {
            Told();
            Enter(call, text);
            EXPECT_THAT(Told({"screen"}), ElementsAre("screen CDlgDialingUI")) << state << text;
        }
        core.Sessions().ExitAllSession();
    }
}

TEST_F(Dialing, A_second_outgoing_call_is_refused_with_an_error_message)
{
    Call(ROUTINE_CONNECTING);
    Told();
    // Line -1 leaves the choice of the line to the phone. The refused call may not leave a session
    // behind, so the list still has one entry.
    core.EnterCallOut({"300", "", -1}, false, nullptr);
    EXPECT_EQ(Told({"screen error"}).size(), 1u);
    EXPECT_EQ(core.Sessions().GetSessionListSize(false), 1);
}

TEST_F(Dialing, An_unused_dial_screen_closes_after_a_timeout)
{
    Call(ROUTINE_DIALING);
    // The tone is started by a timer and not by opening the screen, so it is missing until the
    // clock has moved by a millisecond.
    EXPECT_EQ(Told({"tone"}), (List{}));
    Pass(1);
    EXPECT_EQ(Told({"tone"}), (List{"tone 0"}));
    Pass(15000);
    EXPECT_TRUE(core.Sessions().GetSessionList().empty());
}

TEST_F(Dialing, The_configured_send_key_dials_the_number)
{
    // Send key "1" stands for '#', "2" for '*' and "0" for neither. If '#' is also a digit, a
    // second '#' after "#" does not dial, but '#' after "#1" does. An empty input is not sent.
    const struct {
        const char *sendKey, *poundIsDigit;
        const char* text;
        int key;
        bool sends;
    } kRows[] = {
        {"1", "0", "200", '#', true}, {"1", "0", "200", '*', false}, {"2", "0", "200", '*', true},
        {"0", "0", "200", '#', false}, {"1", "1", "#", '#', false},  {"1", "1", "#1", '#', true},
        {"1", "0", "", '#', false},
    };
    for (const auto& row : kRows) {
        Set("KeyAsSendSwitch", row.sendKey);
        Set("EnableSendPoundKey", row.poundIsDigit);
        CSingleSession* call = Call(ROUTINE_DIALING);
        Enter(call, row.text);
        Told();
        Act(call, TALK_ACTION_KEYPRESS, row.key);
        EXPECT_EQ(Invites().size(), row.sends) << row.sendKey << row.text << char(row.key);
        core.Sessions().ExitAllSession();
    }
}

TEST_F(Dialing, Only_emergency_calls_go_out_when_a_shared_line_cannot_be_seized)
{
    SetLine("AccountBLAType", 0, "1");
    // The line counts as not seized in both cases: when the server answers with 0, and when no
    // answer has come by the time the user presses Send.
    for (const bool answered : {true, false}) {
        for (const char* number : {"200", "110"}) {
            CSingleSession* call = Call(ROUTINE_DIALING);
            if (answered)
                Sip(PHONE_MSG_BLA_SEIZE_LINE, call, 0);
            Enter(call, number);
            Told();
            Act(call, TALK_ACTION_SEND);
            // Kept in a variable because reading the log empties it. "200" leaves the list empty,
            // so the loop below then checks nothing.
            const List invites = Invites();
            EXPECT_EQ(invites.size(), *number == '1') << number;
            for (const std::string& invite : invites)
                EXPECT_THAT(invite, testing::EndsWith("sip:110@pbx"));          // and no appearance
            core.Sessions().ExitAllSession();
        }
    }
}

TEST_F(Dialing, Pickup_uses_the_typed_number_or_asks_for_one)
{
    SetLine("AccountDPickupCode", 0, "*97");
    const DialTarget none;
    // The number is cleaned before the code is put in front: "+49 (0)30-1" loses its spaces, the
    // "(0)" and the hyphen, which gives sip:*97+49301@pbx. A host that was typed along is cut off,
    // so it does not appear twice.
    for (const auto& [before, called] : {std::pair("", "202"), {"202", "202"}, {"+49 (0)30-1", "+49301"},
                                        {"+49 (0)30-1@pbx", "+49301"}}) {
        CSingleSession* call = Call(ROUTINE_PREDIAL, int('2'));
        Enter(call, before);
        Told();
        Act(call, TALK_ACTION_DPICKUP, 0, &none);
        // Without a number there is nothing to pick up yet. The screen changes to the pickup type
        // and stays open, and the later Send adds the code to what is typed then.
        if (!*before) {
            EXPECT_EQ(call->GetDataToUI().As<DataDial>()->eDialType, DIAL_TYPE_DPICKUP);
            Enter(call, "202");
            Act(call, TALK_ACTION_SEND);
        }
        EXPECT_THAT(Invites(), ElementsAre(HasSubstr(std::string("sip:*97") + called + "@pbx")));
        core.Sessions().ExitAllSession();
    }
}

TEST_F(Dialing, Lifting_the_handset_over_a_park_notice_opens_the_dial_screen)
{
    CSingleSession* notice = Call(ROUTINE_PARK_NOTIFY, DataParkNotify());
    Told();
    Act(notice, TALK_ACTION_KEYPRESS, PHONE_KEY_OFF_HOOK);
    // Other screens may be reported as well, so the list is searched and not compared as a whole.
    EXPECT_THAT(Told({"screen"}), testing::Contains("screen CDlgDialingUI"));
}

TEST_F(Dialing, The_pound_key_does_not_dial_while_it_may_belong_to_the_test_mode_code)
{
    // After "*", a '#' gives "*#", which still begins "*#4", so the screen waits. After "*1" the
    // code can no longer follow, and '#' works as the send key.
    Set("TestModeCode", "*#4");
    Set("KeyAsSendSwitch", "1");
    CSingleSession* call = Call(ROUTINE_PREDIAL, int('*'));
    neighbours.input = "*";
    Act(call, TALK_ACTION_KEYPRESS, '#');
    EXPECT_EQ(StateOf(call), ROUTINE_PREDIAL);
    Enter(call, "*1");
    Act(call, TALK_ACTION_KEYPRESS, '#');
    EXPECT_EQ(StateOf(call), ROUTINE_CONNECTING);
}

TEST_F(Dialing, The_transfer_screen_becomes_a_dial_screen_when_its_call_ends)
{
    CSingleSession* talk = Call(ROUTINE_TALKING);
    CSingleSession* target = EnterTarget(talk, "200");
    talk->HangUp();
    EXPECT_EQ(StateOf(target), ROUTINE_DIALING);
    // The number entered for the transfer must survive the change of the screen, so that the user
    // can still call it.
    EXPECT_EQ(target->GetDataToUI().As<DataDial>()->strNumber, "200");
}

TEST_F(Dialing, Digits_typed_on_a_menu_page_go_to_the_open_transfer_screen)
{
    CSingleSession* talk = Call(ROUTINE_TALKING);
    CSingleSession* target = EnterTarget(talk, "30");
    core.EnterPredialUI('4', -1);
    EXPECT_EQ(core.Sessions().GetFocusedSession(), target);
    // The new digit replaces the "30" entered before; it is not appended.
    EXPECT_EQ(target->GetDataToUI().As<DataDial>()->strNumber, "4");
}

TEST_F(Dialing, Digits_typed_on_a_menu_page_are_ignored_while_calling_out)
{
    CSingleSession* const call = Call(ROUTINE_CONNECTING);
    core.EnterPredialUI('4', -1);
    EXPECT_THAT(core.Sessions().GetSessionList(), ElementsAre(call));
}

TEST_F(Dialing, A_BLF_key_transfers_to_its_own_number_whatever_was_typed)
{
    Set("TransferModeViaDsskey", "2");
    CSingleSession* talk = Call(ROUTINE_TALKING);
    CSingleSession* target = EnterTarget(talk, "30");
    BLFKey key("555");
    Told();
    target->ProcessNoBindDsskey(&key);
    // The transfer is decided at once, but its request reaches the SIP client later, hence the
    // wait before the log is read. The id 100 belongs to the first call, the one transferred.
    EXPECT_TRUE(routineOf<CTalkRoutine>(talk)->IsBeingTransferredTo("555"));
    Pass(1000);
    EXPECT_EQ(Told({"sip0 transfer"}), List{"sip0 transfer(100,-1)sip:555@pbx"});
}

TEST_F(Dialing, Typed_digits_are_prefixed_to_the_number_of_a_BLF_key)
{
    // With a full address the prefix has to go behind "sip:", so both values give sip:0301@pbx.
    for (const char* value : {"301", "sip:301@pbx"}) {
        CSingleSession* call = Call(ROUTINE_DIALING);
        Enter(call, "0");
        BLFKey key(value);
        Told();
        call->ProcessNoBindDsskey(&key);
        EXPECT_THAT(Invites(), ElementsAre(HasSubstr("sip:0301@pbx"))) << value;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(Dialing, A_number_hidden_by_a_menu_page_is_not_dialled_unless_it_is_112_or_911)
{
    // Declared before the table, because a lambda refers to it and sessions may refer to it until
    // ExitAllSession.
    BLFKey key("555");
    const struct {
        const char* way;
        std::function<void(CSingleSession*)> act;
        const char* called;
    } kWays[] = {
        {"handset", [](auto* call) { call->ProcessChannelKey(PHONE_KEY_OFF_HOOK); }, ""},
        {"speaker", [](auto* call) { call->ProcessChannelKey(PHONE_KEY_HANDFREE); }, ""},
        {"conference key", [this](auto* call) { Act(call, TALK_ACTION_SEND); }, ""},
        {"key", [&](auto* call) { call->ProcessNoBindDsskey(&key); }, "555"},
    };
    for (const auto& way : kWays) {
        for (const std::string typed : {"30", "112"}) {
            CSingleSession* call = Call(ROUTINE_PREDIAL, int(typed[0]));
            Enter(call, typed);
            // The page comes up after the typing, so the number was entered visibly and is then
            // covered.
            neighbours.page = true;
            Told();
            way.act(call);
            // A key's own number wins over the typed one. Otherwise "30" gives an empty string,
            // meaning no call, and "112" is called: the handset yields nothing for "30" and
            // sip:112@pbx for "112".
            const std::string called = *way.called || typed == "30" ? way.called : typed;
            const List invites = Invites();
            EXPECT_EQ(invites.size(), !called.empty()) << way.way << typed;
            for (const std::string& invite : invites)
                EXPECT_THAT(invite, HasSubstr("sip:" + called + "@pbx")) << way.way;
            neighbours.page = false;
            core.Sessions().ExitAllSession();
        }
    }
}

TEST_F(Dialing, A_number_that_a_menu_page_had_hidden_is_auto_dialled_only_after_more_typing)
{
    neighbours.lifted = true;
    for (const ROUTINE_STATE state : {ROUTINE_PREDIAL, ROUTINE_DIALING}) {
        CSingleSession* call = Call(state);
        Enter(call, "30");
        neighbours.page = true;
        // The page is still reported as open during this call, so that the code notices what it is
        // closing. The double does not change the flag itself.
        core.ExitOtherModule();                 // closes the page, as a key or an incoming call does
        neighbours.page = false;
        Told();
        call->ProcessChannelKey(PHONE_KEY_OFF_HOOK);
        // Lifting the handset opens the line with a tone but sends nothing. The number stays
        // undialled until the user types again.
        EXPECT_EQ(Told({"tone 0", "sip"}), List{"tone 0"}) << state;
        Pass(4001);
        EXPECT_THAT(Invites(), IsEmpty()) << state;
        Enter(call, "301");
        Pass(4001);
        EXPECT_THAT(Invites(), ElementsAre(HasSubstr("sip:301@pbx"))) << state;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(Dialing, The_speaker_key_opens_and_closes_the_line_over_a_hidden_number)
{
    CSingleSession* call = Call(ROUTINE_PREDIAL);
    Enter(call, "30");
    neighbours.page = true;
    call->ProcessChannelKey(PHONE_KEY_HANDFREE);
    neighbours.page = false;
    EXPECT_EQ(core.Sessions().GetSessionListSize(true), 1);
    call->ProcessChannelKey(PHONE_KEY_HANDFREE);
    EXPECT_EQ(core.Sessions().GetSessionListSize(true), 0);
    // The log was not read before, so this covers the whole test: neither press may dial "30".
    EXPECT_THAT(Invites(), IsEmpty());
}

TEST_F(Dialing, Hanging_up_transfers_to_the_entered_number_only_if_it_has_been_visible)
{
    // `msSeen` is the time between the closing of the page and the hang-up; 0 with a page means
    // that it still covers the number. The last two rows place the required time between 100 and
    // 600 ms.
    const struct { const char* setting; bool page; int msSeen; bool transfers; } kRows[] = {
        {"1", false, 0,   true},
        {"0", false, 0,   false},
        {"1", true,  0,   false},
        {"1", true,  100, false},               // the number has only just become visible
        {"1", true,  600, true},
    };
    for (const auto& [setting, page, msSeen, transfers] : kRows) {
        Set("OnhookBlindTranSwitch", setting);
        CSingleSession* talk = Call(ROUTINE_TALKING);
        CSingleSession* target = EnterTarget(talk, "200");
        neighbours.page = page;
        if (msSeen) {
            core.ExitOtherModule();             // as an incoming call does
            neighbours.page = false;
            Pass(msSeen);
        }
        Told();
        target->ProcessChannelKey(PHONE_KEY_ON_HOOK);
        neighbours.page = false;
        // The transfer request is sent with a delay, so without this wait the rows that expect
        // none would pass for the wrong reason.
        Pass(1000);
        EXPECT_EQ(Told({"sip0 transfer(100,-1)"}).size(), transfers);
        // One of the two sessions ends with the hang-up, whether or not a transfer follows.
        EXPECT_EQ(core.Sessions().GetSessionList().size(), 1u);
        core.Sessions().ExitAllSession();
    }
}

TEST_F(Dialing, A_park_key_without_a_line_retrieves_the_call_on_the_default_line)
{
    core.EnterRetrieveParkUI("701", 1);
    core.EnterRetrieveParkUI("701", -1);
    EXPECT_THAT(Told({"fetch"}), ElementsAre("fetch 701 on 1", "fetch 701 on 0"));
}
