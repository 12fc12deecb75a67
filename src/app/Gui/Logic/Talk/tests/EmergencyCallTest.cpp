/*
 * Checks that an emergency call gets out from wherever the user starts it, reaches the centre over
 * a line that works, and is not blocked, repeated, muted or ended by other events. A test brings
 * the phone into some state, places the call by a key, a typed number or EnterCallOut, then plays
 * the server's messages with Sip and reads the requests from the log. A call counts as an
 * emergency call by the number kept in its call info, which some tests set by hand on a call that
 * was not dialled. The accounts are shared by the tests, so one that changes their state or server
 * puts it back at the end.
 */
#include <functional>
#include "AccountManager.h"
#include "CallTest.h"
#include "DsskeyBindManager.h"
#include "InputHook.h"
#include "Routines/TalkRoutine.h"
#include "Sessions/MulticastPage.h"
#include "callcore.h"
#include "lamps.h"
#include "messages.h"

using testing::AllOf;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;
using testing::SizeIs;
using testing::StartsWith;

class EmergencyCall : public CallTest {
protected:
    // The keys are members of this class while `core` belongs to the base, which is destroyed
    // later. Sessions bound to a key would otherwise outlive it.
    ~EmergencyCall() override { core.Sessions().ExitAllSession(); }         // before the keys are destroyed
    void Press()
    {
        core.PlaceEmergencyCall({key.GetCallOutNumber()}, &key);
        // Updates what depends on the new focus at once, without waiting for a timer.
        core.UpdateWnd(UPDATE_ALL);
    }
    static void ExpectCalled(const std::string& where)
    {
        // Requires exactly one invite. The ")" directly before the address shows that nothing was
        // put in front of it, and EndsWith that nothing, such as a parameter, follows it.
        EXPECT_THAT(Told({"sip0 invite"}), ElementsAre(EndsWith(")sip:112@pbx"))) << where;
    }

    BLFKey key{"112"};
    LineKey lineKey;
};

TEST_F(EmergencyCall, Emergency_numbers_can_be_dialled_from_every_number_entry_screen)
{
    // With a pickup code set, a screen that treated 112 as an ordinary pickup would call *97112
    // and fail the check.
    SetLine("AccountDPickupCode", 0, "*97");
    const DialTarget none;
    // `opens` turns the initial call into the screen under test, with NONE where the state is
    // already that screen; `sends` is the action that dials from it.
    const struct {
        const char* screen;
        ROUTINE_STATE state;
        TALK_ACTION_TYPE opens, sends;
    } kRows[] = {
        {"Dial",       ROUTINE_DIALING,       TALK_ACTION_NONE,    TALK_ACTION_SEND},
        {"Pick Up",    ROUTINE_DIALING,       TALK_ACTION_DPICKUP, TALK_ACTION_SEND},
        {"Pick up it", ROUTINE_DIALING,       TALK_ACTION_NONE,    TALK_ACTION_DPICKUP},
        {"Retrieve",   ROUTINE_RETRIEVE_PARK, TALK_ACTION_NONE,    TALK_ACTION_SEND},
        {"Transfer",   ROUTINE_PRETRAN,       TALK_ACTION_NONE,    TALK_ACTION_TRAN},
        {"Forward",    ROUTINE_RINGING,       TALK_ACTION_FORWARD, TALK_ACTION_SEND},
        {"Park",       ROUTINE_TALKING,       TALK_ACTION_PARK,    TALK_ACTION_SEND},
    };
    for (const bool byKey : {false, true}) {
        for (const auto& row : kRows) {
            CSingleSession* talk = Call(ROUTINE_TALKING);
            CSingleSession* call = Call(row.state);
            // Gives the screen a pending transfer, so that the check below can show that the
            // emergency call has left it.
            call->SetSponsorSession(SPONSOR_TRAN, talk);
            Act(call, row.opens, 0, &none);
            const std::string number = neighbours.input = "112";
            Act(call, TALK_ACTION_TEXT_CHANGE, 0, &number);
            Told();
            // In the second round '#' takes the place of the Send action, except in the Park row:
            // it starts in a call that is already talking, and is sent by its action both times.
            if (byKey && row.state != ROUTINE_TALKING)
                Act(call, TALK_ACTION_KEYPRESS, '#');
            else
                Act(call, row.sends, 0, &none);
            ExpectCalled(row.screen);
            EXPECT_FALSE(InFocus()->InTransfer()) << row.screen;
            core.Sessions().ExitAllSession();
        }
    }
}

TEST_F(EmergencyCall, On_the_idle_screen_112_is_dialled_without_Send_but_110_and_200_are_not)
{
    // The screen is opened with the handset down, where an ordinary number is not dialled by
    // itself. 112 is the exception, after a longer wait that ends between 14 and 16 seconds.
    for (const std::string& number : {"112", "110", "200"}) {           // 110 may begin a colleague's number
        CSingleSession* call = Call(ROUTINE_PREDIAL, int(number[0]));
        neighbours.input = number;
        Act(call, TALK_ACTION_TEXT_CHANGE, 0, &number);
        Told();
        Pass(14000);
        EXPECT_THAT(Told({"sip0 invite"}), IsEmpty()) << "it may be the beginning of 1125";
        Pass(2000);
        EXPECT_EQ(Told({"sip0 invite"}).size(), number == "112") << number;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(EmergencyCall, An_emergency_call_goes_out_despite_any_other_calls)
{
    // `ends` adds one expected request. A call in ROUTINE_CONNECTING gives two, the hang-up and
    // then the invite; six talking calls give just the invite, although the list is already long.
    const struct {
        ROUTINE_STATE state;
        int calls;
        bool ends;                              // whether the other, unanswered call is ended
    } kRows[] = {
        {ROUTINE_DIALING, 1, false}, {ROUTINE_CONNECTING, 1, true}, {ROUTINE_RINGBACK, 1, true},
        {ROUTINE_RINGING, 1, false}, {ROUTINE_FINISHED, 1, false},  {ROUTINE_TALKING, 6, false},
    };
    for (const auto& row : kRows) {
        for (int i = 0; i < row.calls; ++i)
            Call(row.state);
        // A begun number and a mute are left over from before. The digits may not be put in front
        // of the key's number, which would give 11112, and the mute may not carry over.
        const std::string begun = "11";
        Act(InFocus(), TALK_ACTION_TEXT_CHANGE, 0, &begun);
        InFocus()->SetMute(1, true);
        Told();
        Press();
        const List told = Told({"sip0 invite", "sip0 hang up"});
        // Has to stop the test on failure, as back() on an empty list is undefined. The invite is
        // expected last, after the other call has been hung up.
        ASSERT_EQ(told.size(), 1u + row.ends) << row.state;
        EXPECT_THAT(told.back(), EndsWith(")sip:112@pbx"));
        EXPECT_EQ(InFocus()->GetCallInfo()->m_tRemoteInfo.m_strNumber, "112") << row.state;
        EXPECT_FALSE(core.GetMuteStatus()) << "the centre hears the user";
        core.Sessions().ExitAllSession();
    }
}

TEST_F(EmergencyCall, Programmable_keys_neither_repeat_nor_end_an_emergency_call)
{
    Press();
    ExpectCalled("the first press");
    // Binds the line key to the emergency call, so that pressing it addresses this very call and
    // would show if it could end it or put it on hold.
    core.Keys().AddBinder(InFocus(), &lineKey, true);
    // The first round presses the keys while the call is being set up, the second while it talks.
    for (const bool talks : {false, true}) {
        CSingleSession* call = InFocus();
        if (talks)
            call->EnterRoutine(ROUTINE_TALKING);
        for (int times = 0; times < 2; ++times) {
            Press();
            core.OfferKey(&lineKey);
        }
        EXPECT_THAT(Told({"sip"}), IsEmpty()) << talks;
        EXPECT_EQ(InFocus(), call);
    }
    InFocus()->HoldSession(true);
    core.SetMuteStatus(true);                   // during another call
    Pass(1000);
    // The press places no second call, but brings the existing one back: it leaves hold and the
    // mute is lifted.
    Press();
    EXPECT_FALSE(InFocus()->IsInHold());
    EXPECT_FALSE(core.GetMuteStatus());
    InFocus()->EnterRoutine(ROUTINE_FINISHED, CallEnd{});
    Told();
    Press();
    ExpectCalled("a press after the end");
    // The key must now belong to the new call and no longer to the finished one, which may still
    // be in the list.
    EXPECT_EQ(core.Keys().GetSessionByDsskey(&key), InFocus());
}

TEST_F(EmergencyCall, A_headset_can_end_an_emergency_call_but_remote_requests_cannot)
{
    CTalklogicManager& phone = *CTalklogicManager::GetInstance();          // receives remote requests
    phone.PlaceEmergencyCall({"112"});
    Told();
    for (const uint32_t request : {PHONE_MSG_MAKE_CALL, PHONE_MSG_CALL_NUMBER}) {
        // The length 4 counts the three digits and the terminating zero.
        msgObject call(request, 0, 1, 4, "200");
        talk_ProcessSIPMsg(call);
        EXPECT_EQ(call.lResult, 0);
        EXPECT_THAT(Told({"sip"}), IsEmpty()) << request;
    }
    // The order matters: the remote request comes first and must leave the call alive, so that the
    // headset still has one to end.
    for (const auto& [request, ends] : {std::pair(PHONE_MSG_HANG_UP, false), {PHONE_MSG_BT_HANG_UP, true}}) {
        msgObject hangUp(request, 0, 0);
        talk_ProcessPhoneMsg(hangUp);
        EXPECT_EQ(hangUp.lResult, 0);
        EXPECT_EQ(!talkLogic_HasEmergencyCall(), ends);
    }
}

TEST_F(EmergencyCall, An_emergency_call_continues_while_another_call_is_on_the_screen)
{
    CSingleSession* held = Call(ROUTINE_TALKING);
    Press();
    CSingleSession* call = InFocus();
    core.MoveFocus(held->GetSessionID());
    // Losing the focus must not end the call, although it has not been answered yet. The same
    // holds when the other call is resumed below.
    EXPECT_EQ(StateOf(call), ROUTINE_CONNECTING);
    held->HoldSession(false);
    EXPECT_EQ(StateOf(call), ROUTINE_CONNECTING);
    EXPECT_EQ(core.Sessions().GetSessionListSize(false), 2);
    // The answer brings the emergency call back into focus and puts the resumed call on hold, so
    // that two calls do not talk at once.
    Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, VOICE_PARAM());
    EXPECT_EQ(InFocus(), call) << "the screen shows the active call";
    EXPECT_TRUE(held->IsInHold());
}

// While a transfer is pending, the user is about to lose the centre, so that call may not count as
// a reason to refuse a new one. Both directions are tried: the centre as the target, and the
// centre as the party transferred.
TEST_F(EmergencyCall, An_emergency_call_in_a_pending_transfer_does_not_block_a_new_one)
{
    for (const bool isTarget : {true, false}) {
        CSingleSession *other = Call(ROUTINE_TALKING), *centre = Call(ROUTINE_TALKING);
        // The call was made by the fixture and not dialled, so the number that marks it as an
        // emergency call is set by hand.
        centre->GetCallInfo()->m_emergencyNumber = "112";
        routineOf<CTalkRoutine>(isTarget ? other : centre)->AttendedTransfer(isTarget ? centre : other);
        Told();
        Press();
        ExpectCalled(isTarget ? "the other is transferred to it" : "it is transferred");

        CSingleSession* const again = InFocus();
        Sip(PHONE_MSG_CALL_ESTABLISHED, again, 0, VOICE_PARAM());
        Sip(PHONE_MSG_TRANSFER_RESULT, isTarget ? other : centre, 1);           // failed: there are two emergency calls
        Told();
        Press();
        // After the failed transfer the old call counts again. A press must still place no third
        // call and stay with the one in focus.
        EXPECT_THAT(Told({"sip"}), IsEmpty());
        EXPECT_EQ(InFocus(), again);
        core.Sessions().ExitAllSession();
    }
}

// The call keeps its session when the server connects it to someone else, but its party is no
// longer the centre. A press must therefore place a new call instead of returning to this one.
TEST_F(EmergencyCall, A_call_replaced_after_a_failed_transfer_does_not_block_a_new_one)
{
    CSingleSession* const call = Call(ROUTINE_TALKING);
    call->GetCallInfo()->m_emergencyNumber = "112";
    call->EnterRoutine(ROUTINE_RECALL);
    Sip(PHONE_MSG_CALL_REPLACED, call, 500);
    Act(call, TALK_ACTION_ANSWER);
    Sip(PHONE_MSG_CALL_REMOTE_HOLD, call, 1);
    Told();
    Press();
    ExpectCalled("the new party has put the user on hold");
}

TEST_F(EmergencyCall, Pressing_112_during_its_auto_redial_places_no_second_call)
{
    Set("AutoRedialSwitch", "1");
    Set("AutoRedialTimes", "2");
    Press();
    CSingleSession* const call = InFocus();
    Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, VOICE_PARAM());
    // The replacement takes away the link to the centre, as in the test above. The redial goes to
    // 112 again, so from then on the call has to count as an emergency call once more.
    Sip(PHONE_MSG_CALL_REPLACED, call, 500);
    Sip(PHONE_MSG_CALL_FAIL, call, 503);
    Act(call, TALK_ACTION_AUTO_REDIAL);         // the user agrees
    Told();
    // The same action is used twice: the first starts the countdown, the second stands for its end
    // and dials.
    Act(call, TALK_ACTION_AUTO_REDIAL);         // the countdown is over
    ExpectCalled("auto redial");
    Press();
    EXPECT_THAT(Told({"sip"}), IsEmpty());
}

TEST_F(EmergencyCall, Emergency_calls_use_a_line_that_works)
{
    CAccountManager& lines = *CAccountManager::GetInstance();
    CAccount &first = *lines.GetAccountByAccountId(0), &second = *lines.GetAccountByAccountId(1);
    // Gives the two lines different servers, so that the address in the log shows which one was
    // chosen.
    second.SetServerName("other");
    const struct {
        const char* number;
        int line;
        LINE_STATE first, second;
        const char *by, *address;               // account 6 calls the server if no line is registered
    } kRows[] = {
        {"112",         0, LINE_REGISTERED, LINE_REGISTERED, "sip0", "sip:112@pbx"},
        {"112",         0, LINE_FAILED,     LINE_REGISTERED, "sip1", "sip:112@other"},
        {"112@other",   0, LINE_REGISTERED, LINE_REGISTERED, "sip1", "sip:112@other"},
        {"112@other",   0, LINE_REGISTERED, LINE_FAILED,     "sip0", "sip:112@pbx"},
        {"112@nowhere", 1, LINE_REGISTERED, LINE_REGISTERED, "sip1", "sip:112@other"},
        {"112",         1, LINE_FAILED,     LINE_FAILED,     "sip6", "sip:112@other"},
    };
    for (const auto& row : kRows) {
        first.SetAccountState(row.first);
        second.SetAccountState(row.second);
        Told();
        core.EnterCallOut({row.number, "", row.line}, false, nullptr);
        EXPECT_THAT(Told({"sip"}), ElementsAre(AllOf(StartsWith(row.by), EndsWith(row.address)))) << row.number;
        core.Sessions().ExitAllSession();
    }
    // The accounts are shared, so the changed states and server name would otherwise reach the
    // following tests.
    first.SetAccountState(LINE_REGISTERED);
    second.SetAccountState(LINE_REGISTERED);
    second.SetServerName("pbx");
}

TEST_F(EmergencyCall, A_failed_emergency_call_is_retried_on_the_next_line_unless_the_centre_is_busy)
{
    // Looks up the focused session at the time of each call, so it also works after the next Press
    // has placed a new one.
    const auto fail = [this](int code) { Sip(PHONE_MSG_CALL_FAIL, InFocus(), code); };
    Press();
    ExpectCalled("the first line");
    fail(503);
    EXPECT_THAT(Told({"sip1 invite"}), ElementsAre(EndsWith(")sip:112@pbx")));
    EXPECT_EQ(StateOf(InFocus()), ROUTINE_CONNECTING);
    core.Sessions().ExitAllSession();
    Told();
    Press();
    EXPECT_THAT(Told({"sip1 invite"}), ElementsAre(EndsWith(")sip:112@pbx"))) << "the first line has just refused it";
    fail(486);
    EXPECT_EQ(StateOf(InFocus()), ROUTINE_FINISHED);
    core.Sessions().ExitAllSession();

    Press();
    // The limit of 20 ends the loop if the lines were tried in a circle; the check below then
    // fails instead of the test running forever.
    for (int refusals = 0; refusals < 20 && StateOf(InFocus()) == ROUTINE_CONNECTING; ++refusals)
        fail(403);
    EXPECT_EQ(StateOf(InFocus()), ROUTINE_FINISHED) << "each line once";

    CAccount& second = *CAccountManager::GetInstance()->GetAccountByAccountId(1);
    second.SetAccountState(LINE_FAILED);
    Told();
    Press();
    EXPECT_THAT(Told({"sip0 invite"}), SizeIs(1)) << "a line that rejects calls is tried before one without a server";
    second.SetAccountState(LINE_REGISTERED);
}

TEST_F(EmergencyCall, Every_line_is_tried_although_another_call_fails_on_some_meanwhile)
{
    CAccount& third = *CAccountManager::GetInstance()->GetAccountByAccountId(2);
    const std::string server = third.GetServerName();
    const LINE_STATE state = third.GetAccountState();
    third.SetServerName("pbx");
    third.SetAccountState(LINE_REGISTERED);
    core.EnterCallOut({"110", "", 2}, false, nullptr);
    const CSingleSession* const other = InFocus();
    core.EnterCallOut({"112", "", 0}, false, nullptr);
    const CSingleSession* const call = InFocus();
    Told();
    for (const CSingleSession* failing : {call, other, call})
        Sip(PHONE_MSG_CALL_FAIL, failing, 503);
    EXPECT_EQ(call->GetCallInfo()->GetAccountID(), 2);
    core.Sessions().ExitAllSession();
    third.SetServerName(server.c_str());
    third.SetAccountState(state);
}

TEST_F(EmergencyCall, Pickup_and_intercom_to_a_colleague_with_an_emergency_number_are_ordinary_calls)
{
    CallOut_Param pickup, intercom;
    pickup.m_iBLFIndex = 3;
    intercom.m_bIntercom = true;
    // `flags` is what the request adds to CALL_AV_AUDIO: 0x20 for the pickup, 0x4 for the intercom
    // call. 0 marks the row where the intercom option is dropped and the number is treated as an
    // emergency.
    const struct {
        const char* number;
        const CallOut_Param& options;
        int flags;
        const char* address;
    } kRows[] = {
        {"112", pickup, 0x20, "sip:112@pbx;BLF-Index=3"},
        {"110", intercom, 0x4, "sip:110@pbx"},
        {"112", intercom, 0, "sip:112@pbx"},                    // no colleague has it
    };
    for (const auto& row : kRows) {
        Told();
        core.EnterCallOut({row.number, "", 0}, false, &row.options);
        const std::string flags = std::to_string(CALL_AV_AUDIO + row.flags);
        EXPECT_THAT(Told({"sip0 invite"}), ElementsAre(EndsWith(flags + ")" + row.address)));
        Sip(PHONE_MSG_CALL_FAIL, InFocus(), 480);
        EXPECT_EQ(Told({"sip1 invite"}).size(), row.flags == 0) << row.address << " does not answer";
        core.Sessions().ExitAllSession();
    }
}

TEST_F(EmergencyCall, Auto_redial_repeats_an_intercom_call_to_extension_110_but_no_pickup)
{
    Set("AutoRedialSwitch", "1");
    Set("AutoRedialTimes", "2");
    CallOut_Param options;
    options.m_bIntercom = true;
    core.EnterCallOut({"110", "", 0}, false, &options);
    Sip(PHONE_MSG_CALL_FAIL, InFocus(), 480);
    Act(InFocus(), TALK_ACTION_AUTO_REDIAL);    // the user agrees
    Told();
    Act(InFocus(), TALK_ACTION_AUTO_REDIAL);    // the countdown is over
    // The redial has to repeat the option as well as the number: the flag 0x4 shows that it is an
    // intercom call again, and not an emergency call to 110.
    EXPECT_THAT(Told({"sip"}), ElementsAre(EndsWith(std::to_string(CALL_AV_AUDIO + 0x4) + ")sip:110@pbx")));
    core.Sessions().ExitAllSession();

    CallOut_Param byKey, byCode;
    byKey.m_iBLFIndex = 3;
    byCode.m_eCallOutType = CALLOUT_PICKUP;
    // A pickup can be recognised by the index of its key or by its type. In both cases the failed
    // call must finish directly, without an offer to redial.
    for (const auto& [number, pickup] : {std::pair{"110", byKey}, std::pair{"*97110", byCode}}) {
        core.EnterCallOut({number, "", 0}, false, &pickup);
        Sip(PHONE_MSG_CALL_FAIL, InFocus(), 480);
        EXPECT_EQ(StateOf(InFocus()), ROUTINE_FINISHED) << number << ": there is nobody to pick up";
        core.Sessions().ExitAllSession();
    }
}

TEST_F(EmergencyCall, An_answered_emergency_call_puts_the_current_call_on_hold)
{
    VOICE_PARAM media{};
    media.audioRemotePort = 5000;
    Press();
    CSingleSession* const help = InFocus();
    // Early media with a remote port: the centre's call already has something to play before it is
    // answered.
    Sip(PHONE_MSG_CALL_RINGBACK, help, 1, media);               // as the server sends it
    // A second call becomes active and muted while the emergency call is still unanswered, which
    // must survive this.
    CSingleSession* const other = Call(ROUTINE_TALKING);
    Sip(PHONE_MSG_CALL_ESTABLISHED, other, 0, VOICE_PARAM());
    other->SetMute(1, true);
    EXPECT_TRUE(core.Sessions().Has(help));
    Told();
    // Repeats the ringback without and with early media. In the background neither may start a
    // tone, open a stream or send a request.
    for (const bool early : {false, true})
        Sip(PHONE_MSG_CALL_RINGBACK, help, early, media);
    EXPECT_THAT(Told({"tone", "voice", "sip"}), IsEmpty()) << "it does not disturb the active call";
    // Only the answer changes the audio: the emergency call takes over, the other call goes on
    // hold, and its mute is lifted.
    Sip(PHONE_MSG_CALL_ESTABLISHED, help, 0, media);
    EXPECT_TRUE(help->IsInTalking());
    EXPECT_FALSE(core.GetMuteStatus());
    EXPECT_TRUE(other->IsInHold());
}

TEST_F(EmergencyCall, The_current_call_is_held_even_if_the_emergency_centre_answers_on_hold)
{
    Press();
    CSingleSession* const help = InFocus();
    CSingleSession* const other = Call(ROUTINE_TALKING);
    Sip(PHONE_MSG_CALL_ESTABLISHED, other, 0, VOICE_PARAM());
    Act(other, TALK_ACTION_MUTE);
    // The centre's first message after dialling is a hold and not an answer. It must count as an
    // answer all the same, so the current call is held before the centre can be heard.
    Sip(PHONE_MSG_CALL_REMOTE_HOLD, help, 1);
    EXPECT_TRUE(other->IsInHold());
    // When the centre ends its hold, the call must get the voice, the focus and an open microphone
    // without any action of the user.
    Sip(PHONE_MSG_CALL_REMOTE_HOLD, help, 0, VOICE_PARAM());
    EXPECT_TRUE(help->IsInTalking());
    EXPECT_EQ(InFocus(), help);
    EXPECT_FALSE(core.GetMuteStatus());
}

TEST_F(EmergencyCall, An_emergency_call_with_early_media_has_audio_even_while_another_call_rings)
{
    VOICE_PARAM media{};
    media.audioRemotePort = 5000;
    Press();
    CSingleSession* const help = InFocus();
    // The ringing call arrives last and takes the focus, so the early media and the answer reach a
    // call in the background.
    Call(ROUTINE_RINGING);
    Sip(PHONE_MSG_CALL_RINGBACK, help, 1, media);
    Sip(PHONE_MSG_CALL_ESTABLISHED, help, 0, media);
    EXPECT_TRUE(help->IsInTalking());
}

TEST_F(EmergencyCall, Mute_is_lifted_for_an_emergency_call_and_restored_afterwards)
{
    // The second value tells where Mute is pressed: in `talk` itself, or in a second call that is
    // opened for it. The last row shows that the mute applies to the phone, as it returns in
    // `talk` although it was set elsewhere.
    const std::pair<CALL_TYPE, bool> kRows[] = {{CALL_TYPE_IN, true}, {CALL_TYPE_PAGE, true}, {CALL_TYPE_IN, false}};
    for (const auto& [type, mutedHere] : kRows) {
        CSingleSession* const talk = Call(ROUTINE_TALKING);
        talk->GetCallInfo()->m_eCallType = type;
        Act(mutedHere ? talk : Call(ROUTINE_TALKING), TALK_ACTION_MUTE);
        Press();
        EXPECT_FALSE(core.GetMuteStatus());
        Sip(PHONE_MSG_CALL_ESTABLISHED, InFocus(), 0, VOICE_PARAM());
        EXPECT_FALSE(core.GetMuteStatus());
        InFocus()->HangUp();
        // Resuming the earlier call is the moment at which the mute has to return. Hanging up the
        // emergency call alone is not checked.
        Act(talk, TALK_ACTION_UNHOLD);
        EXPECT_TRUE(core.GetMuteStatus()) << type << mutedHere;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(EmergencyCall, Mute_and_its_lamp_stay_off_in_an_emergency_call_when_the_media_engine_restarts)
{
    // The thread with this name represents the media engine. Ending it and starting another one is
    // what the phone sees as a restart.
    const auto start = [] { return msgLaunchCallbackWorkThread("vaServer", [](msgObject&) { return 0; }); };
    chThreadLocal* engine = start();
    Act(Call(ROUTINE_TALKING), TALK_ACTION_MUTE);
    Press();
    Sip(PHONE_MSG_CALL_ESTABLISHED, InFocus(), 0, VOICE_PARAM());
    // Takes the last lamp message, since Mute had switched the lamp on before. Reading also
    // empties the log, so the check below covers just the time from here on.
    EXPECT_THAT(Told({"lamp " + std::to_string(ledlamp::LAMP_MUTE)}).back(), EndsWith(" 0"));
    Pass(1000);
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(engine);
    // Lets timers run while the engine is gone, so that the phone can notice its absence before
    // the new one appears.
    Pass(1000);
    engine = start();
    Pass(2000);
    // The restarted engine gets its stream back, but no mute request: the earlier mute may not be
    // applied to the emergency call again.
    EXPECT_THAT(Told({"voice start", "voice mute"}), ElementsAre(StartsWith("voice start")));
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(engine);
}

TEST_F(EmergencyCall, Resuming_a_conference_with_the_emergency_centre_keeps_its_mute)
{
    Call(ROUTINE_TALKING);
    CSingleSession* const centre = Call(ROUTINE_TALKING);
    centre->GetCallInfo()->m_emergencyNumber = "112";
    // The rest of the test uses the focused session as the conference, so it must stop here if
    // none was formed.
    ASSERT_TRUE(core.Sessions().EstablishLocalConf(centre));
    CBaseSession* const conference = core.Sessions().GetFocusedSession();
    // The mute is set in the conference itself. Hold and resume may lift a mute that came from
    // another call, but not this one.
    core.ProcessDsskeyAction(conference, TALK_ACTION_MUTE, 0, 0, nullptr);
    conference->HoldSession(true);
    Pass(1000);
    conference->HoldSession(false);
    EXPECT_TRUE(core.GetMuteStatus());
}

TEST_F(EmergencyCall, Mute_is_restored_for_whatever_call_follows_an_emergency_call)
{
    // Four ways to go on after the centre: a page, an ordinary call, a conference whose other
    // party remains, and a call on a shared line. The last row changes a setting that stays for
    // the rest of the test, so a row added after it would use a shared line too.
    const std::function<void()> kRows[] = {
        [&] { InFocus()->HangUp(), core.Paging().CallPageOut("All", "224.1.1.2:5000", nullptr); },
        [&] { InFocus()->HangUp(), core.EnterCallOut({"200", "", -1}, false, nullptr); },
        [&] {
            // Kept before the conference is formed, because that takes the focus and InFocus would
            // no longer return the centre's call.
            CSingleSession* const centre = InFocus();
            EXPECT_TRUE(core.Sessions().EstablishLocalConf(centre));
            centre->HangUp();
        },
        [&] {
            InFocus()->HangUp();
            SetLine("AccountBLAType", 0, "1");
            core.EnterCallOut({"200", "", -1}, false, nullptr);
            // On a shared line the call has to wait for the server's consent; 1 means that the
            // line was seized.
            Sip(PHONE_MSG_BLA_SEIZE_LINE, InFocus(), 1);
        },
    };
    for (const auto& next : kRows) {
        CSingleSession* const talk = Call(ROUTINE_CONNECTING);
        Sip(PHONE_MSG_CALL_ESTABLISHED, talk, 0, VOICE_PARAM());
        Act(talk, TALK_ACTION_MUTE);
        Press();
        Sip(PHONE_MSG_CALL_ESTABLISHED, InFocus(), 0, VOICE_PARAM());
        Pass(1000);
        next();
        core.UpdateWnd(UPDATE_ALL);
        // The difference of the addresses is the index of the row, 0 to 3, since the functions
        // have no name to print.
        EXPECT_TRUE(core.GetMuteStatus()) << &next - kRows;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(EmergencyCall, Resuming_an_emergency_call_lifts_only_a_mute_from_another_call)
{
    CSingleSession* const call = Call(ROUTINE_TALKING);
    call->GetCallInfo()->m_emergencyNumber = "110";
    Act(call, TALK_ACTION_MUTE);
    // In the first round the mute was set in the emergency call itself and survives hold and
    // resume. Then it is set from outside while the call goes on, and the second resume must lift
    // it.
    for (const bool muted : {true, false}) {
        Act(call, TALK_ACTION_HOLD);
        Act(call, TALK_ACTION_UNHOLD);
        EXPECT_EQ(core.GetMuteStatus(), muted);
        core.SetMuteStatus(true);               // in another call
        Pass(1000);
    }
}
