/*
 * Drives established calls through user actions, SIP messages and simulated time, then checks both
 * the state of the sessions and a log of what the phone asked of the SIP client, the voice engine,
 * the tones and the screen. The tests share one pattern: Talk() brings a call to the talking
 * state, Act() and Sip() feed in events, Pass() advances the clock in milliseconds, and Told()
 * returns the matching log entries since they were last read. Reading the log before the step
 * under test is therefore part of the setup. Call IDs in the expected entries start at 100 and
 * follow the order in which the calls are created.
 */
#include <functional>
#include "AccountManager.h"
#include "CallTest.h"
#include "DssKey.h"
#include "DsskeyBindManager.h"
#include "Files.h"
#include "InputHook.h"
#include "KeyGuard.h"
#include "Routines/TalkRoutine.h"
#include "Sessions/MulticastPage.h"
#include "audiopath.h"
#include "messages.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::Not;

class TalkingCall : public CallTest {
protected:
    TalkingCall()                               // three record keys: two use SIP, one a server's URL
    {
        // The initializer of media has already zeroed the structure when this body runs, so the
        // address is the one field filled here. The remote port stays 0 until a test sets another
        // value to recognise newer media.
        strcpy(media.audioRemoteIP, "10.0.0.9");
        for (int i = 0; i < 3; ++i) {
            DssKeyLogicData record;
            // The position in neighbours.keys equals the index stored in the key, so record key 0
            // in a test is the first element. Index 2 is the URL key that the last test refers to.
            record.dsskeyInfo = DSSKEYINFO(DMT_LINEKEY_MODULE, i, -1);
            record.eDKType = i < 2 ? DSSKEY_RECORD : DSSKEY_URLRECORD;
            record.strValue = "server/record";
            neighbours.keys.push_back(std::make_shared<CDssKey>());
            neighbours.keys.back()->InitDssKeyImpl(record);
        }
    }

    // Returns a call that has been through the whole path from connecting to established with
    // media. A call that was active before goes on hold, so in a test with two of these the later
    // one has the audio. The log is emptied at the end; whatever a test wants to see from its own
    // steps must be read before it calls this again.
    CSingleSession* Talk(const char* number = "200")
    {
        CSingleSession* call = Call(ROUTINE_CONNECTING);
        // The number is set before the call is established. Tests later find it in transfer
        // requests, in news texts and in the call log.
        call->GetCallInfo()->m_tRemoteInfo.m_strNumber = number;
        Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, media);
        Pass(200);
        Told();
        return call;
    }
    static CTalkRoutine* RoutineOf(const CSingleSession* call) { return routineOf<CTalkRoutine>(call); }

    VOICE_PARAM media{};
};

// Each row starts from a new talking call, changes the situation with its function and then asks
// whether a digit would be accepted. The rows come partly in pairs that differ in the audio alone:
// an outgoing call that rings takes no digits, but one with early media does.
TEST_F(TalkingCall, Digit_keys_are_accepted_only_while_a_far_end_hears_them)
{
    // The functions in the table capture this variable by reference. It is null while the table is
    // built and is set anew for each row before the row's function runs.
    CSingleSession* call = nullptr;
    // A transfer by the far end creates a session that the test gets no pointer to. Since the row
    // has no other calls, the session that isn't the original call must be the new one.
    const auto target = [&] { return core.Sessions().FindCall([&](CSingleSession* other) { return other != call; }); };
    const auto isTransferred = [&] {
        Sip(PHONE_MSG_CALL_BE_TRANSFERED, call, 200, sipua_user_info_t{"Dora", "1009", "pbx"});
    };
    // The transfer row moves the focus back to the transferred call after the request, so that the
    // check asks this call and not its target.
    const struct {
        const char* state;
        std::function<void()> enter;
        bool takes;
    } kRows[] = {
        {"talks", [] {}, true},
        {"on hold", [&] { Act(call, TALK_ACTION_HOLD); }, false},
        {"held by the far end", [&] { Sip(PHONE_MSG_CALL_REMOTE_HOLD, call, 1); }, false},
        {"a park target is entered", [&] { Act(call, TALK_ACTION_PARK); }, false},
        {"transfer", [&] { RoutineOf(call)->AttendedTransfer(Talk()), core.Sessions().SetFocusSession(call); }, false},
        {"the far end transfers the phone", isTransferred, false},
        {"and the target is audible", [&] { isTransferred(), Sip(PHONE_MSG_CALL_RINGBACK, target(), 1, media); }, true},
        {"conference", [&] { core.Sessions().EstablishLocalConf(Talk()); }, true},
        {"page", [&] { core.Paging().CallPageOut("All", "224.1.1.2:5000", nullptr); }, false},
        {"incoming call", [&] { Call(ROUTINE_RINGING); }, false},
        {"outgoing call", [&] { Call(ROUTINE_RINGBACK); }, false},
        {"with early media", [&] { Sip(PHONE_MSG_CALL_RINGBACK, Call(ROUTINE_CONNECTING), 1, media); }, true},
        {"answered without voice", [&] { Call(ROUTINE_TALKING); }, false},
    };
    for (const auto& row : kRows) {
        call = Talk();
        row.enter();
        core.UpdateWnd(UPDATE_ALL);             // as after each event
        // The session in focus is asked instead of the original call, because a row may have
        // brought another session to the front, such as an incoming call or a page.
        EXPECT_EQ(core.Sessions().GetFocusedSession()->TakesDigits(), row.takes) << row.state;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(TalkingCall, The_media_engine_is_asked_to_hold_a_call_only_if_there_is_no_other_call)
{
    CSingleSession* call = Talk();
    Act(call, TALK_ACTION_HOLD);
    // The second number in the hold request tells the direction: 1 holds the call, 0 resumes it.
    EXPECT_THAT(Told({"sip", "voice"}), ElementsAre("sip0 hold(100,1)", "voice hold 100"));
    Act(call, TALK_ACTION_UNHOLD);
    // Resuming restarts the audio: the stop must come before the start for the same call ID, and
    // ElementsAre checks this order.
    EXPECT_THAT(Told({"sip", "voice", "headset"}),
                ElementsAre("sip0 hold(100,0)", "headset", "voice stop 100", "voice start 100"));
    Act(call, TALK_ACTION_HOLD);
    Act(call, TALK_ACTION_UNHOLD);              // too soon after the last press
    EXPECT_TRUE(call->IsInHold());
    // The refused press has left the call on hold. After another 300 ms the same action is
    // accepted.
    Pass(300);
    Act(call, TALK_ACTION_UNHOLD);
    EXPECT_FALSE(call->IsInHold());
    Told();
    Talk();
    EXPECT_TRUE(call->IsInHold());
    EXPECT_THAT(Told({"voice hold"}), IsEmpty());
}

TEST_F(TalkingCall, The_Mute_and_Hold_keys_are_toggles)
{
    CSingleSession* call = Talk();
    // Both passes send the same action, so the expected value is on after the first and off after
    // the second. The same holds for the loop below, where the two presses follow each other
    // without a pause.
    for (const bool on : {true, false}) {
        Act(call, TALK_ACTION_MUTE);
        EXPECT_EQ(core.GetMuteStatus(), on);
    }
    for (const bool on : {true, false}) {
        Act(call, TALK_ACTION_HOLD_SWITCH);
        EXPECT_EQ(call->IsInHold(), on);
    }
}

TEST_F(TalkingCall, Putting_the_handset_down_ends_the_call)
{
    CSingleSession* call = Talk();
    Act(call, TALK_ACTION_KEYPRESS, PHONE_KEY_ON_HOOK);
    EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 hang up(100,0)"));
}

// The call on the screen and the call with audio can differ. Muting and hanging up must reach the
// one that the user hears.
TEST_F(TalkingCall, Mute_and_hang_up_affect_the_active_call_whichever_call_is_shown)
{
    CSingleSession* held = Talk();
    // The list is evaluated once, before the first pass: the held call gets ID 100 and the ringing
    // one 101. The active call is 102 in both passes, because its ID is free again after the first
    // one has been hung up.
    for (CSingleSession* shown : {held, Call(ROUTINE_RINGING)}) {
        CSingleSession* heard = Talk();
        core.Sessions().SetFocusSession(shown);
        // The Mute action toggles, so the status must be off before it; otherwise the second pass
        // could switch muting off instead of on.
        core.SetMuteStatus(false);
        Told();
        Act(shown, TALK_ACTION_MUTE);
        Act(shown, TALK_ACTION_KEYPRESS, PHONE_KEY_ON_HOOK);
        EXPECT_THAT(Told({"sip", "voice mute"}), ElementsAre("voice mute 102 1", "sip0 hang up(102,0)"));
        EXPECT_FALSE(core.Sessions().Has(heard));
    }
}

TEST_F(TalkingCall, Audio_stops_whichever_side_ends_the_call)
{
    for (const bool byUser : {true, false}) {
        CSingleSession* call = Talk();
        if (byUser)
            Act(call, TALK_ACTION_CANCEL);
        else
            Sip(PHONE_MSG_CALL_FINISHED, call);
        // ElementsAre demands exactly one stop. A missing one and a repeated one both fail,
        // whether the user or the far end has ended the call.
        EXPECT_THAT(Told({"voice stop"}), ElementsAre("voice stop 100"));
        core.Sessions().ExitAllSession();
    }
}

TEST_F(TalkingCall, Only_one_call_at_a_time_is_active)
{
    CSingleSession *first = Talk(), *second = Talk();
    // The check covers both calls at once: the first argument must have the focus and not be on
    // hold, and the second must be on hold.
    const auto hears = [](CSingleSession* call, CSingleSession* other) {
        return call->IsFocusedSession() && !call->IsInHold() && other->IsInHold();
    };
    EXPECT_TRUE(hears(second, first));
    core.Sessions().SetFocusSession(first);
    Act(first, TALK_ACTION_UNHOLD);
    EXPECT_TRUE(hears(first, second));
    Pass(300);
    Act(first, TALK_ACTION_SWAP);
    EXPECT_TRUE(hears(second, first));
    // Starting a new call gives neither of the two the audio: the active one goes on hold and the
    // other stays there.
    Act(second, TALK_ACTION_NEWCALL);
    EXPECT_TRUE(first->IsInHold() && second->IsInHold());
}

TEST_F(TalkingCall, A_held_call_plays_a_reminder_tone)
{
    Set("PlayHoldToneSwitch", "1");
    Set("PlayHoldToneDelay", "3");
    CSingleSession* call = Talk();
    Act(call, TALK_ACTION_HOLD);
    // The delay is set to 3 seconds, so 3001 ms is just past the first reminder and well before a
    // second one. The list must hold exactly one tone.
    Pass(3001);
    EXPECT_THAT(Told({"tone 12"}), ElementsAre("tone 12 " + std::to_string(CHANNEL_HANDFREE)));
    Act(call, TALK_ACTION_UNHOLD);
    Told();
    // Three times the delay passes after the resume. A timer that had survived it would have
    // played the tone again by then.
    Pass(9000);
    EXPECT_THAT(Told({"tone 12"}), IsEmpty());
}

TEST_F(TalkingCall, A_ringback_tone_stops_when_its_call_is_held_or_ended)
{
    const std::string stop = "tone stop " + std::to_string(TONE_RINGBACK);
    for (const TALK_ACTION_TYPE action : {TALK_ACTION_HOLD, TALK_ACTION_CANCEL}) {
        CSingleSession* call = Talk();
        // With 0 and no media the phone has to play the ringback tone itself, which the next check
        // confirms. Calls with early media pass 1 and the media instead.
        Sip(PHONE_MSG_CALL_RINGBACK, call, 0);  // the server is connecting the call to somebody else
        EXPECT_THAT(Told({"tone"}), Contains("tone " + std::to_string(TONE_RINGBACK)));
        Act(call, action);
        EXPECT_THAT(Told({"tone"}), Contains(stop));
        // After the hold this ends a call that still exists; after the cancel the call is already
        // gone. In both cases the tone was stopped before, and a second stop must not follow.
        core.Sessions().ExitAllSession();
        EXPECT_THAT(Told({"tone"}), Not(Contains(stop))) << "it may be another call's";
    }
}

// Whatever happens during the hold, both sides hear each other again afterwards.
TEST_F(TalkingCall, Audio_is_receive_only_while_the_far_end_holds_the_call)
{
    constexpr int kBothWays = 0, kReceiveOnly = 2;
    for (const char* meanwhile : {"", "new media", "held here too"}) {
        SCOPED_TRACE(meanwhile);
        CSingleSession* call = Talk();
        // A reference, so that each check reads the current value from the call. It may be used
        // only while the call exists, which is why the call is hung up after the last check.
        const int32_t& direction = call->GetCallInfo()->m_tVPMParam.audioDirection;
        Sip(PHONE_MSG_CALL_REMOTE_HOLD, call, 1);
        EXPECT_EQ(direction, kReceiveOnly);
        EXPECT_THAT(Told({"voice"}), ElementsAre("voice reset 100"));
        // The first letter selects what happens during the hold. The empty text matches neither
        // letter, so that pass goes straight on to the resume.
        if (*meanwhile == 'n')
            Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, media);
        if (*meanwhile == 'h')
            Act(call, TALK_ACTION_HOLD);
        Told();
        // The far end resumes first and the user second. If the call was held on both sides, audio
        // both ways needs the two steps; in the other passes the user's resume must do no harm.
        Sip(PHONE_MSG_CALL_REMOTE_HOLD, call, 0);
        Act(call, TALK_ACTION_UNHOLD);
        EXPECT_EQ(direction, kBothWays);
        // A reset or a fresh start of the audio is accepted, because the way back depends on what
        // happened during the hold. It is enough that the voice engine was told something.
        EXPECT_FALSE(Told({"voice reset", "voice start"}).empty());
        call->HangUp();
    }
}

TEST_F(TalkingCall, Pressing_Transfer_again_connects_the_held_call_to_the_new_one)
{
    CSingleSession* call = Talk();
    // The first press puts a new session for the target into focus. The number is then dialled
    // there, and the press on that session below joins the two.
    Act(call, TALK_ACTION_TRAN);
    CSingleSession* target = InFocus();
    ASSERT_NE(target, call);
    const DialTarget number{"300", ""};
    Act(target, TALK_ACTION_SEND, 0, &number);
    Sip(PHONE_MSG_CALL_ESTABLISHED, target, 0, media);
    const std::string both = "100," + std::to_string(target->GetCallInfo()->m_iCallID);
    Told();
    // Set before the second press to show that the setting does not take effect as soon as the
    // transfer is requested: the call must stay on hold until a result arrives.
    Set("ResumeAfterTran", "1");
    Pass(300);
    Act(target, TALK_ACTION_TRAN);
    EXPECT_THAT(Told({"sip0 transfer"}), ElementsAre("sip0 transfer(" + both + ")sip:300@pbx"));
    EXPECT_TRUE(call->IsInHold()) << "it does not resume before the result";
}

TEST_F(TalkingCall, A_call_resumes_when_its_transfer_target_hangs_up_unless_another_is_active)
{
    Set("ResumeAfterTran", "1");
    for (const bool talksToOthers : {false, true}) {
        CSingleSession *first = Talk(), *target = Talk();
        // The link is set directly instead of dialling from the first call. It marks the target as
        // a call that was placed in order to transfer the first one.
        target->SetSponsorSession(SPONSOR_TRAN, first);
        // In the second pass this call is active when the target ends. The first call must then
        // stay on hold, because resuming it would take the audio away from the third.
        CSingleSession* third = talksToOthers ? Talk() : nullptr;
        Pass(300);
        Sip(PHONE_MSG_CALL_FINISHED, target);
        EXPECT_EQ(first->IsInHold(), talksToOthers);
        EXPECT_TRUE(!third || !third->IsInHold());
    }
}

// The press guard lets "End Call" end a new call at once, but not an older one.
TEST_F(TalkingCall, Only_a_call_that_the_user_has_resumed_counts_as_new)
{
    Set("ResumeAfterTran", "1");
    CSingleSession *first = Talk(), *target = Talk();
    target->SetSponsorSession(SPONSOR_TRAN, first);
    const unsigned since = first->GetSince();
    // The clock moves on before each resume, so a changed start time would show. The automatic
    // resume must keep the old time, while the user's resume further down must give a later one.
    Pass(1000);
    Sip(PHONE_MSG_CALL_FINISHED, target);
    EXPECT_FALSE(first->IsInHold());
    EXPECT_EQ(first->GetSince(), since);
    Pass(1000);
    Act(first, TALK_ACTION_HOLD);
    Act(first, TALK_ACTION_UNHOLD);
    EXPECT_GT(first->GetSince(), since);
}

// The setting and the sponsor link would both speak for resuming the other call when this one
// ends. But the call lives on in the session that replaces it, so nothing has become free.
TEST_F(TalkingCall, No_other_call_resumes_when_a_far_end_has_transferred_the_phone)
{
    Set("ResumeAfterTran", "1");
    CSingleSession *other = Talk("201"), *call = Talk();
    call->SetSponsorSession(SPONSOR_CONF, other);               // placed in order to join a conference
    Act(call, TALK_ACTION_HOLD);
    Sip(PHONE_MSG_CALL_BE_TRANSFERED, call, 500, sipua_user_info_t{"", "300", "pbx"});
    // The message announces the replacing call with ID 500, and the new session is found by that
    // ID. It takes over the hold of the call it replaces, as the check below expects.
    CSingleSession* target = core.Sessions().FindCall([](CSingleSession* each) { return each->BeHaveThisCallID(500); });
    Sip(PHONE_MSG_CALL_ESTABLISHED, target, 0, media);
    Sip(PHONE_MSG_CALL_FINISHED, call);
    EXPECT_TRUE(target->IsInHold());
    EXPECT_TRUE(other->IsInHold());
}

TEST_F(TalkingCall, Hold_and_resume_start_no_audio_before_the_answer_is_confirmed)
{
    // The call counts as answered here, but no media has arrived yet. Holding and resuming must
    // not make it look as if it had audio; only the established message does that.
    CSingleSession* call = Call(ROUTINE_TALKING);
    Act(call, TALK_ACTION_HOLD);
    Act(call, TALK_ACTION_UNHOLD);
    EXPECT_FALSE(call->IsInTalking());
    Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, media);
    EXPECT_TRUE(call->IsInTalking());
}

// The ignored session is either a call in the middle of a blind transfer or a park notice. With
// one real call beside it, a conference must open a dialling screen and a swap must not be
// offered. With two real calls, both functions must pick these two and leave the ignored session
// as it was.
TEST_F(TalkingCall, Swaps_and_conferences_ignore_calls_being_transferred_and_notices)
{
    SetLine("AccountConfURI", 0, "conf@pbx");
    const struct {
        const char* conference;                 // "0": on the phone, "2": on the server
        bool isNotice;
    } kRows[] = {{"0", false}, {"0", true}, {"2", false}, {"2", true}};
    for (const auto& row : kRows) {
        SCOPED_TRACE(std::string(row.conference) + (row.isNotice ? ", notice" : ", transfer"));
        SetLine("AccountConfType", 0, row.conference);
        CSingleSession* const ignored = row.isNotice ? Call(ROUTINE_PARK_NOTIFY, DataParkNotify()) : Talk();
        if (!row.isNotice)
            RoutineOf(ignored)->BlindTransfer("300");
        CSingleSession* next = Talk();
        const auto* shown = next->GetDataToUI().As<DataTalking2UI>();
        EXPECT_TRUE(shown->m_bAllowConf && !shown->m_bAllowSwap) << "a conference with a new party is possible";
        Act(next, TALK_ACTION_CONF);
        // There is no second real call yet, so Conference asks for a number. Had the ignored
        // session been taken as a partner, no dialling session would be in focus.
        ASSERT_EQ(StateOf(InFocus()), ROUTINE_DIALING);
        InFocus()->Close();
        CSingleSession* third = Talk();
        Act(third, TALK_ACTION_SWAP);
        EXPECT_TRUE(next->IsFocusedSession() && !next->IsInHold());
        Pass(300);
        Act(next, TALK_ACTION_CONF);
        EXPECT_TRUE(!ignored->GetHostSession() && !ignored->GetCallInfo()->m_bInNetworkConf);
        // The transferred call is on hold because of its transfer, the notice never is. Neither
        // the swap nor the conference may have changed that.
        EXPECT_EQ(ignored->IsInHold(), !row.isNotice);
        EXPECT_TRUE(next->IsHide() && third->IsHide());
        core.Sessions().ExitAllSession();
    }
}

TEST_F(TalkingCall, Only_the_user_can_resume_a_call_while_its_transfer_is_pending)
{
    for (const int result : {1, 0}) {           // failed, done
        CSingleSession* call = Talk();
        RoutineOf(call)->AttendedTransfer(Talk("300"));
        Pass(300);
        // A resume that does not come from the user is refused and reports false. The same call
        // resumes below when the user asks for it.
        EXPECT_FALSE(call->HoldSession(false));
        Told();
        Act(call, TALK_ACTION_UNHOLD);
        EXPECT_FALSE(call->IsInHold());
        // The order matters: the target with ID 101 is hung up before the call with ID 100 gets
        // its audio back.
        EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 hang up(101,0)", "sip0 hold(100,0)"));
        // The result still arrives after the user has taken the call back. A success ends the call
        // and is reported; a failure changes nothing, so there is no tone, ringing or news.
        Sip(PHONE_MSG_TRANSFER_RESULT, call, result);
        EXPECT_EQ(core.Sessions().Has(call), result == 1);
        EXPECT_THAT(Told({"tone", "ring", "news"}), result == 1 ? List{} : List{"news Transferred to 300"});
        core.Sessions().ExitAllSession();
    }
}

TEST_F(TalkingCall, A_second_transfer_can_start_before_the_result_of_a_cancelled_one)
{
    for (const bool isFirstDone : {false, true}) {
        CSingleSession* call = Talk();
        RoutineOf(call)->AttendedTransfer(Talk("301"));
        Pass(300);
        Act(call, TALK_ACTION_UNHOLD);
        CSingleSession* const target = Talk("302");
        RoutineOf(call)->AttendedTransfer(target);
        Told();
        // A result of 0 means done and 1 means failed, hence the negation. It belongs to the first
        // transfer, to 301, although the second one, to 302, has been requested since.
        Sip(PHONE_MSG_TRANSFER_RESULT, call, !isFirstDone);
        if (isFirstDone) {
            EXPECT_THAT(Told({"news"}), ElementsAre("news Transferred to 301"));
            // The caller has gone to 301, so nobody is left for the second target. It stays hidden
            // for 3 seconds and then rings the user.
            Pass(3000);
            EXPECT_EQ(StateOf(target), ROUTINE_RECALL) << "the second target is connected to nobody";
            target->HangUp();
        } else {
            EXPECT_TRUE(RoutineOf(call)->IsTransferring() && core.Sessions().GetSessionListSize(true) == 1);
            // This second result belongs to the transfer to 302, as the reported number shows. The
            // failure before it was the late answer to the first request and did not stop the
            // second.
            Sip(PHONE_MSG_TRANSFER_RESULT, call, 0);
            EXPECT_THAT(Told({"news"}), ElementsAre("news Transferred to 302"));
        }
        EXPECT_THAT(core.Sessions().GetSessionList(), IsEmpty());
    }
}

TEST_F(TalkingCall, A_transfer_result_that_never_came_does_not_disturb_the_next_transfer)
{
    CSingleSession* const call = Talk();
    RoutineOf(call)->AttendedTransfer(Talk("301"));
    Pass(300);
    Act(call, TALK_ACTION_UNHOLD);
    // After two minutes the first result is no longer expected. The failure below must therefore
    // count for the blind transfer to 302 and bring the call back, not be taken for the late
    // answer to the first one.
    Pass(120000);
    RoutineOf(call)->BlindTransfer("302");
    Pass(1000);
    Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
    EXPECT_EQ(StateOf(call), ROUTINE_RECALL);
}

// Also works before the colleague has answered. If the transfer fails, the phone rings again with the caller.
TEST_F(TalkingCall, Hanging_up_transfers_the_call_and_frees_the_phone)
{
    for (const ROUTINE_STATE colleague : {ROUTINE_RINGBACK, ROUTINE_TALKING}) {
        CSingleSession *call = Talk(), *target = Call(colleague);
        target->GetCallInfo()->m_tRemoteInfo.m_strNumber = "300";
        call->HoldSession(true);
        target->SetSponsorSession(SPONSOR_TRAN, call);
        core.SetMuteStatus(true);
        Told();
        // Putting the handset down on a linked target transfers instead of hanging up. The exact
        // list shows that neither call gets a hang-up request, and the target's ID 101 is sent
        // even if it still rings.
        Act(target, TALK_ACTION_KEYPRESS, PHONE_KEY_ON_HOOK);
        EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 transfer(100,101)sip:300@pbx"));
        EXPECT_EQ(core.Sessions().GetSessionListSize(true), 0);
        // Muting belonged to the calls that the user has left. It must not carry over to the next
        // one.
        EXPECT_FALSE(core.GetMuteStatus()) << "the next caller hears the user";
        Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
        EXPECT_EQ(StateOf(call), ROUTINE_RECALL);
        core.Sessions().ExitAllSession();
    }
}

TEST_F(TalkingCall, A_resumed_call_is_held_while_hanging_up_transfers_it)
{
    CSingleSession *call = Talk(), *target = Talk("300");
    target->SetSponsorSession(SPONSOR_TRAN, call);
    // This reverses the usual state: the caller is active again and the target is on hold when the
    // handset goes down. The caller must then be held, so that no call has the audio during the
    // transfer.
    Act(call, TALK_ACTION_UNHOLD);
    Act(call, TALK_ACTION_KEYPRESS, PHONE_KEY_ON_HOOK);
    EXPECT_FALSE(core.Sessions().GetActiveSession());
    Pass(300);
    Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
    Act(call, TALK_ACTION_ANSWER);
    EXPECT_TRUE(call->IsInTalking()) << "the recalled call has audio both ways";
}

TEST_F(TalkingCall, A_recalled_call_has_audio_whatever_the_far_end_did_while_it_rang)
{
    for (const bool isReplaced : {false, true}) {
        CSingleSession* call = Talk();
        RoutineOf(call)->BlindTransfer("300");
        Sip(PHONE_MSG_CALL_REMOTE_HOLD, call, 1);
        Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
        if (isReplaced)
            Sip(PHONE_MSG_CALL_REPLACED, call, 500);
        else
            Sip(PHONE_MSG_CALL_REMOTE_HOLD, call, 0);
        // The media changes while the recalled call still rings. The answer must use this port
        // and, in the first case, the ID 500 that replaced 100; otherwise the user would talk to
        // the old stream.
        media.audioRemotePort = 6000;           // where the far end listens now
        Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, media);
        Act(call, TALK_ACTION_ANSWER);
        EXPECT_EQ(Heard(), isReplaced ? "500" : "100");
        EXPECT_EQ(call->GetCallInfo()->m_tVPMParam.audioRemotePort, 6000);
        // Back to 0 for the next pass. Otherwise its call would start with port 6000 and the check
        // could not tell old media from new.
        media.audioRemotePort = 0;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(TalkingCall, A_recalled_call_uses_the_media_of_a_later_resume_although_its_far_end_was_renamed)
{
    CSingleSession* call = Talk();
    RoutineOf(call)->BlindTransfer("300");
    Sip(PHONE_MSG_CALL_REMOTE_HOLD, call, 1);
    Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
    // The ID stays 100, unlike in a real replacement. The call must not be treated as a new one
    // that waits for its own media, or the port from the later resume would be ignored.
    Sip(PHONE_MSG_CALL_REPLACED, call, 100, sipua_user_info_t{"Anna", "200", "pbx"});      // only the name changes
    Act(call, TALK_ACTION_ANSWER);
    media.audioRemotePort = 6000;
    Sip(PHONE_MSG_CALL_REMOTE_HOLD, call, 0, media);
    EXPECT_EQ(call->GetCallInfo()->m_tVPMParam.audioRemotePort, 6000);
}

TEST_F(TalkingCall, A_transfer_to_a_target_that_does_not_ring_yet_becomes_a_blind_transfer)
{
    Set("ResumeAfterTran", "1");
    CSingleSession *call = Talk(), *target = Call(ROUTINE_CONNECTING);
    call->HoldSession(true);
    target->GetCallInfo()->m_tRemoteInfo.m_strNumber = "300";
    target->SetSponsorSession(SPONSOR_TRAN, call);
    Told();
    Act(target, TALK_ACTION_TRAN);
    // The target with ID 101 is hung up first, and the request then carries -1 instead of its ID,
    // with its number as the destination. There is no resume of call 100 in between, although the
    // setting asks for one when a target ends.
    EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 hang up(101,0)", "sip0 transfer(100,-1)sip:300@pbx"));
}

TEST_F(TalkingCall, A_transfer_uses_the_dialled_number_not_the_one_from_the_server)
{
    Set("SemiAttendedTranSwitch", "0");
    CSingleSession* call = Talk();
    // Dialled through the normal way out instead of the shortcut, so that the phone knows which
    // number the user entered. The server then reports 300 for it, but the transfer must go to
    // 0300.
    core.EnterCallOut({"0300", "", 0}, false, nullptr);
    CSingleSession* target = InFocus();
    target->SetSponsorSession(SPONSOR_TRAN, call);
    Sip(PHONE_MSG_CALLEE_ID, target, 0, sipua_user_info_t{"", "300", "pbx"});
    Act(target, TALK_ACTION_TRAN);
    EXPECT_THAT(Told({"sip0 transfer"}), ElementsAre("sip0 transfer(100,-1)sip:0300@pbx"));
}

TEST_F(TalkingCall, The_line_key_of_a_transferred_call_passes_to_a_ringing_call)
{
    LineKey key;
    CSingleSession* const call = Talk();
    core.Keys().AddBinder(call, &key, true);
    CSingleSession* const caller = Call(ROUTINE_RINGING);
    RoutineOf(call)->BlindTransfer("300");
    // The start of the transfer is enough to free the key; no result has arrived yet.
    EXPECT_EQ(core.Keys().GetSessionByDsskey(&key), caller);
    core.Sessions().ExitAllSession();           // before the key is destroyed
}

TEST_F(TalkingCall, A_failed_transfer_is_reported_even_during_another_call)
{
    CSingleSession* call = Talk();
    RoutineOf(call)->AttendedTransfer(Talk("300"));
    Talk();
    Told();
    Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
    // The text begins with the number of the caller, since the user is talking to somebody else
    // and could not tell otherwise which transfer has failed.
    EXPECT_THAT(Told({"news"}), ElementsAre("news 200: Transfer failed"));
}

TEST_F(TalkingCall, Ringback_for_a_held_call_does_not_disturb_the_active_call)
{
    CSingleSession *held = Talk(), *talk = Talk();
    // Ringback is tried with all three values and with media. None of them may start a tone or
    // touch the voice engine while another call has the audio.
    for (const int ringback : {0, 1, 2})
        Sip(PHONE_MSG_CALL_RINGBACK, held, ringback, media);
    EXPECT_THAT(Told({"voice", "tone"}), IsEmpty());
    EXPECT_FALSE(talk->IsInHold());
}

TEST_F(TalkingCall, A_transfer_without_a_result_ends_after_a_timeout)
{
    RoutineOf(Talk())->BlindTransfer("300");
    // The first step lets the request go out after the hold, the second lets the wait for its
    // result run out. A blind transfer without an answer ends the call; it does not ring the user
    // again.
    Pass(1000);
    Pass(120000);
    EXPECT_THAT(core.Sessions().GetSessionList(), IsEmpty());
}

TEST_F(TalkingCall, A_locked_phone_transfers_calls_only_to_emergency_numbers)
{
    CSingleSession* call = Talk();
    sipua_ext_user_info_t caller{};
    CSingleSession* next = Call(ROUTINE_RINGING, &caller);
    Set("PhoneLock", "1");
    keyGuard_Lock(true);
    Told();
    const DialTarget target{"300", ""};
    // Sending a number from a ringing call would pass the caller on to it. The lock must block
    // this as well as the blind transfer below, and neither may send a SIP message.
    Act(next, TALK_ACTION_SEND, 0, &target);
    EXPECT_FALSE(RoutineOf(call)->BlindTransfer("300"));
    EXPECT_THAT(Told({"sip"}), IsEmpty());
    EXPECT_TRUE(RoutineOf(call)->BlindTransfer("110"));
}

TEST_F(TalkingCall, A_call_returns_to_the_user_when_its_transfer_fails)
{
    CSingleSession* call = Talk();
    RoutineOf(call)->BlindTransfer("300");
    EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 hold(100,1)"));
    EXPECT_TRUE(call->IsHide());
    Pass(1000);                                 // the far end had time to react to the hold
    EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 transfer(100,-1)sip:300@pbx"));
    Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
    EXPECT_EQ(StateOf(call), ROUTINE_RECALL);
    EXPECT_TRUE(call->IsFocusedSession());
    // The filter matches the start of one ringing melody. Exactly one must have started.
    EXPECT_EQ(Told({"ring /"}).size(), 1u);
    Act(call, TALK_ACTION_ANSWER);
    EXPECT_EQ(StateOf(call), ROUTINE_TALKING);
    EXPECT_FALSE(call->IsInHold());

    // The line is taken away to make the request impossible and is given back at the end. A
    // transfer that cannot be sent must leave the call visible and not on hold, or the user would
    // lose it.
    CAccount* line = std::exchange(call->GetCallInfo()->m_pSipAccount, nullptr);
    RoutineOf(call)->BlindTransfer("300");      // cannot be requested without a line
    EXPECT_FALSE(call->IsHide() || call->IsInHold());
    call->GetCallInfo()->m_pSipAccount = line;
}

TEST_F(TalkingCall, A_recalled_call_stops_ringing_when_its_far_end_is_gone)
{
    for (const uint32_t end : {PHONE_MSG_CALL_FINISHED, PHONE_MSG_CALL_FAIL}) {
        CSingleSession* call = Talk();
        RoutineOf(call)->BlindTransfer("300");
        Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
        // The far end gets the new ID 900 while the call rings. The end of the call must still
        // find the session under it, both for a normal end and for a failure.
        Sip(PHONE_MSG_CALL_REPLACED, call, 900);
        ASSERT_TRUE(call->BeHaveThisCallID(900));
        Sip(end, call);
        EXPECT_THAT(core.Sessions().GetSessionList(), IsEmpty());
    }
}

TEST_F(TalkingCall, A_failed_transfer_alerts_the_user_for_up_to_a_minute)
{
    CSingleSession *call = Talk(), *target = Talk("300");
    // The alert plays every 5 seconds, and 12 times make a minute. The first round is ended by the
    // user after 14,999 ms. The second shows that the next alert has its full length again, and
    // the third shows the same after one that ran out.
    for (const int tones : {3, 12, 12}) {
        RoutineOf(call)->AttendedTransfer(target);
        EXPECT_THAT(Told({"sip0 transfer"}), ElementsAre("sip0 transfer(100,101)sip:300@pbx"));
        Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
        // One millisecond before the end the alert must still be on: 12 * 5000 - 1 is 59,999. The
        // single step below completes the minute.
        Pass(tones * 5000 - 1);
        EXPECT_TRUE(RoutineOf(call)->IsTranFailed());
        if (tones == 12)
            Pass(1);
        else
            Act(call, TALK_ACTION_EXIT_ALERT);
        EXPECT_FALSE(RoutineOf(call)->IsTranFailed());
    }
}

// The target is a second caller or a consulted colleague. Until the result only the server decides what the target
// hears.
TEST_F(TalkingCall, The_target_of_a_failed_transfer_is_on_hold_afterwards)
{
    for (const bool held : {true, false}) {
        // The target is created first and has ID 100; the call has 101 and puts the target on
        // hold. With held set, both are on hold before the transfer. Otherwise the target is
        // resumed, which leaves the target with the audio.
        CSingleSession *target = Talk("300"), *call = Talk();
        if (held)
            call->HoldSession(true);
        else
            target->HoldSession(false);
        Pass(300);
        Told();
        RoutineOf(call)->AttendedTransfer(target);
        EXPECT_EQ(core.Sessions().GetSessionListSize(true), 1);
        EXPECT_FALSE(core.Sessions().GetActiveSession());
        Sip(PHONE_MSG_CALL_ESTABLISHED, target, 0, media);
        Told();
        // Neither of the two calls may be transferred by its far end now. The offered call 900 is
        // hung up at once, and nothing else is sent.
        for (const CSingleSession* leaving : {target, call}) {
            Sip(PHONE_MSG_CALL_BE_TRANSFERED, leaving, 900, sipua_user_info_t{"", "500", "pbx"});
            EXPECT_THAT(Told({"sip", "voice"}), ElementsAre("sip0 hang up(900,0)")) << "one transfer at a time";
        }
        CSingleSession* next = Talk();
        // Until the result arrives the target can neither be resumed nor serve as the target for
        // another call.
        EXPECT_FALSE(target->HoldSession(false) || core.Sessions().IsAllowTranTo(next, target));
        next->HangUp();
        Told();
        Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
        // A target that was on hold needs no further request. One that was active gets its hold
        // request only now, after the failure; the ID 100 in it is the target's.
        EXPECT_EQ(Told({"sip"}), held ? List{} : List{"sip0 hold(100,1)"});
        EXPECT_TRUE(!target->IsHide() && target->IsInHold() && call->IsFocusedSession());
        EXPECT_TRUE(RoutineOf(call)->IsTranFailed());
        core.Sessions().SetFocusSession(target);                // by touch, not by a key
        EXPECT_FALSE(RoutineOf(call)->IsTranFailed());
        Act(target, TALK_ACTION_UNHOLD);
        EXPECT_TRUE(target->IsInTalking());
        core.Sessions().ExitAllSession();
    }
}

TEST_F(TalkingCall, A_transferred_call_is_logged_once_however_the_transfer_ends)
{
    for (const char* end : {"done", "target ends, done", "failed", "target hangs up, failed", "SIP client died"}) {
        SCOPED_TRACE(end);
        CSingleSession *call = Talk(), *target = Talk("300");
        RoutineOf(call)->AttendedTransfer(target);
        Told();
        // The first letter selects who ends early: t for the target, S for both calls at once. The
        // other texts go straight to the result, which is a failure if the text contains that
        // word.
        if (*end == 't')
            Sip(PHONE_MSG_CALL_FINISHED, target);
        if (*end == 'S') {
            for (CSingleSession* lost : {call, target}) {
                lost->GetCallInfo()->m_bLost = true;
                Sip(PHONE_MSG_CALL_FINISHED, lost);
            }
        } else {
            Sip(PHONE_MSG_TRANSFER_RESULT, call, std::string(end).find("failed") != std::string::npos);
        }
        // Calls that come back after a failure still exist and are logged when they end, so this
        // has to come before the log is read. The order of the two entries varies with the case,
        // but each must appear exactly once.
        core.Sessions().ExitAllSession();
        EXPECT_THAT(Told({"log"}), testing::UnorderedElementsAre("log 1 user0 200", "log 1 user0 300"));
        EXPECT_THAT(core.Sessions().GetSessionList(), IsEmpty());
    }
}

TEST_F(TalkingCall, Both_calls_return_when_a_server_conference_fails)
{
    SetLine("AccountConfType", 0, "2");
    SetLine("AccountConfURI", 0, "conf@pbx");
    Set("ForceToPlayBusytone", "0");
    for (const char* why : {"refused", "given up", "hung up"}) {
        SCOPED_TRACE(why);
        CSingleSession *first = Talk(), *second = Talk();
        Act(second, TALK_ACTION_CONF);
        CSingleSession* conference = InFocus();
        // The ID of the conference is read from its session, and the check compares just the
        // beginning of the request. Whatever follows these two values doesn't matter here.
        const std::string request = "sip0 conference(" + std::to_string(conference->GetCallInfo()->m_iCallID) + ",2)";
        EXPECT_THAT(Told({"sip"}), Contains(testing::StartsWith(request)));
        EXPECT_TRUE(first->IsHide() && second->IsHide());
        if (*why == 'r')
            Sip(PHONE_MSG_CALL_FAIL, conference, 500);
        else if (*why == 'g')
            Act(conference, TALK_ACTION_CANCEL);
        else
            Act(conference, TALK_ACTION_KEYPRESS, PHONE_KEY_ON_HOOK);
        EXPECT_FALSE(first->IsHide() || second->IsHide());
        EXPECT_TRUE(second->IsFocusedSession() && first->IsInHold());
        // Refusal and cancelling give the audio back to the second call. Putting the handset down
        // does not: the user has left, so both calls wait on hold.
        EXPECT_EQ(second->IsInHold(), *why == 'h');
        Told();
        // The two calls are independent again. The end of the second, with ID 101, must not send
        // anything for the first.
        Sip(PHONE_MSG_CALL_FINISHED, second);
        EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 hang up(101,0)"));
        core.Sessions().ExitAllSession();
    }
}

TEST_F(TalkingCall, A_call_continues_when_the_call_limit_prevents_a_new_one)
{
    CSingleSession* last = nullptr;
    // Six calls use up the limit. The three actions below would normally put the last call on hold
    // to make room for a new one, so the check makes sure that this does not happen when no new
    // call can be opened.
    for (int i = 0; i < 6; ++i)
        last = Talk();
    for (const TALK_ACTION_TYPE action : {TALK_ACTION_NEWCALL, TALK_ACTION_TRAN, TALK_ACTION_CONF})
        Act(last, action);
    EXPECT_FALSE(last->IsInHold());
    EXPECT_THAT(Told({"voice stop"}), IsEmpty());

    LineKey key;
    EXPECT_TRUE(last->ProcessFocusSessionInDsskey(&key)) << "the screen shows that it is on hold";
    EXPECT_TRUE(last->IsInHold());
}

TEST_F(TalkingCall, Digits_are_sent_as_DTMF_except_while_a_park_target_is_entered)
{
    CSingleSession* call = Talk();
    Act(call, TALK_ACTION_KEYPRESS, '5');
    // The voice engine gets the character code, 53 for '5', while the SIP request further down
    // carries the digit itself. With the initial setting no SIP message is sent.
    EXPECT_THAT(Told({"voice dtmf", "sip"}), ElementsAre("voice dtmf 100 53"));
    SetLine("AccountDTMFType", 0, "3");         // RTP events and SIP INFO
    Act(call, TALK_ACTION_KEYPRESS, '5');
    EXPECT_THAT(Told({"voice dtmf", "sip"}), ElementsAre("sip0 DTMF(100,5)", "voice dtmf 100 53"));
    Act(call, TALK_ACTION_PARK);
    EXPECT_TRUE(call->GetDataToUI().As<DataDial>());
    Act(call, TALK_ACTION_KEYPRESS, '5');
    EXPECT_THAT(Told({"voice dtmf"}), IsEmpty());
    // Cancel leaves the entry of the park target and returns to the talking screen; the call
    // itself goes on.
    Act(call, TALK_ACTION_CANCEL);
    EXPECT_TRUE(call->GetDataToUI().As<DataTalking2UI>());
}

TEST_F(TalkingCall, DTMF_strings_are_sent_with_pauses_between_the_digits)
{
    CSingleSession* call = Talk();
    // The first digit goes out at once, as code 49 for '1'. The x sends nothing itself, and the
    // second string must wait behind the first instead of replacing or overtaking it.
    RoutineOf(call)->SendDTMFString("1x2");
    RoutineOf(call)->SendDTMFString("3");
    EXPECT_THAT(Told({"voice dtmf"}), ElementsAre("voice dtmf 100 49"));
    Pass(10);
    EXPECT_THAT(Told({"voice dtmf"}), ElementsAre("voice dtmf 100 50"));
    Pass(100);
    EXPECT_THAT(Told({"voice dtmf"}), ElementsAre("voice dtmf 100 51"));
}

TEST_F(TalkingCall, Each_door_is_opened_with_its_own_code)
{
    // One entry has a code and one has none, to tell a device that can open a door from one that
    // is merely known.
    WriteText("/config/data/doorphone_list.xml",
              "<doorphone><item number='890' name='Front door' open_code='9'/><item number='891'/></doorphone>");
    CSingleSession* call = Talk("890");
    Act(call, TALK_ACTION_OPEN_DOOR);
    EXPECT_THAT(Told({"sip"}), IsEmpty()) << "not yet recognised as a door phone";
    call->GetCallInfo()->m_eCallType = CALL_TYPE_OUT;
    // The entry is looked up here, not when the number is assigned. The same step is needed again
    // below after the number changes, and it must then clear the flag that the first device has
    // set.
    call->GetCallInfo()->SetContactInfo();
    EXPECT_EQ(call->GetCallInfo()->m_tRemoteInfo.m_strDisplayName, "Front door");
    EXPECT_TRUE(call->GetCallInfo()->m_opensDoor);
    Act(call, TALK_ACTION_OPEN_DOOR);
    EXPECT_THAT(Told({"sip", "screen error", "news"}), ElementsAre("sip0 DTMF(100,9)", "news Door code sent"));

    call->GetCallInfo()->m_tRemoteInfo.m_strNumber = "891";
    call->GetCallInfo()->SetContactInfo();
    EXPECT_FALSE(call->GetCallInfo()->m_opensDoor);
    Act(call, TALK_ACTION_OPEN_DOOR);
    EXPECT_THAT(Told({"sip", "news"}), IsEmpty()) << "a camera without a code";
}

// No party may stay on the line without the user's knowledge: each one that is left rings.
TEST_F(TalkingCall, Every_party_left_by_an_unfinished_transfer_rings_the_user_again)
{
    for (const char* meanwhile : {"user, failed", "user, no result", "caller"}) {
        SCOPED_TRACE(meanwhile);
        CSingleSession *call = Talk(), *target = Talk("300");
        RoutineOf(call)->AttendedTransfer(target);
        Told();
        if (*meanwhile == 'u') {
            Act(call, TALK_ACTION_CANCEL);
            // The user gives up the call, but the transfer goes on, so no hang-up may be sent for
            // either party.
            EXPECT_THAT(Told({"sip"}), IsEmpty());
            EXPECT_EQ(core.Sessions().GetSessionListSize(true), 0);
            // The cast gives both branches the type void, which the conditional operator needs
            // here. The two ways to an unfinished transfer are a reported failure and two minutes
            // without a result.
            std::string(meanwhile) == "user, failed" ? (void)Sip(PHONE_MSG_TRANSFER_RESULT, call, 1) : Pass(120000);
            EXPECT_TRUE(StateOf(call) == ROUTINE_RECALL && call->IsFocusedSession());
        } else {
            Sip(PHONE_MSG_CALL_FINISHED, call);
            // The caller has hung up, which may also mean that the transfer has worked. The target
            // is therefore left alone for 3000 ms and rings the user only if its call still exists
            // then.
            Pass(2999);
            EXPECT_TRUE(target->IsHide()) << "if they were connected, its call ends, too";
            Pass(1);
        }
        EXPECT_EQ(StateOf(target), ROUTINE_RECALL);
        Act(target, TALK_ACTION_ANSWER);
        EXPECT_TRUE(target->IsInTalking());
        core.Sessions().ExitAllSession();
    }
}

TEST_F(TalkingCall, A_transfer_waits_until_both_calls_have_been_held)
{
    Set("HoldTranDelay", "500");
    CSingleSession *call = Talk(), *target = Talk("300");
    Told();
    RoutineOf(call)->AttendedTransfer(target);
    // The first call is already on hold since the target's call began, so just the target needs a
    // request.
    EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 hold(101,1)"));
    Act(call, TALK_ACTION_CANCEL);              // the user hangs up without waiting
    // The transfer leaves after 1000 ms, twice the configured 500. One millisecond earlier it must
    // not have been sent, and the user's cancel must not have dropped it.
    Pass(999);
    EXPECT_THAT(Told({"sip0 transfer"}), IsEmpty());
    Pass(1);
    EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 transfer(100,101)sip:300@pbx"));
    Pass(120000);
    EXPECT_EQ(StateOf(call), ROUTINE_RECALL) << "there was no result";
}

TEST_F(TalkingCall, A_call_cannot_be_transferred_to_an_ended_call)
{
    CSingleSession* const call = Talk("200");
    // The ended call still has a session and a valid session ID, so the lookup alone succeeds. It
    // is the state of the session that must rule it out.
    const int ended = Call(ROUTINE_FINISHED, CallEnd{})->GetSessionID();
    Told();
    Act(call, TALK_ACTION_TRAN_TO_SESSION, ended);
    EXPECT_THAT(Told({"sip"}), IsEmpty());
}

TEST_F(TalkingCall, Any_record_key_stops_a_recording_that_another_started)
{
    CSingleSession* call = Talk();
    RoutineOf(call)->SetRecord(0, DSSKEY_RECORD);
    EXPECT_THAT(Told({"sip", "key on"}), ElementsAre("sip0 record(100,1)", "key on 0"));
    // A press on key 1 stops the recording, and the light that goes out is that of key 0, which
    // had started it.
    RoutineOf(call)->SetRecord(1, DSSKEY_RECORD);
    EXPECT_THAT(Told({"sip", "key"}), ElementsAre("sip0 record(100,0)", "key off 0"));

    RoutineOf(call)->SetRecord(0, DSSKEY_RECORD);
    Told();
    Sip(PHONE_MSG_CALL_REPLACED, call, 300);    // the server replaces the call
    // The recording was tied to call 100. It has to be requested again under the new ID 300, or it
    // would end unnoticed.
    EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 record(300,1)"));
    // Stops the recording, so that the last check can show that a press without a line does not
    // start one.
    RoutineOf(call)->SetRecord(0, DSSKEY_RECORD);

    call->GetCallInfo()->m_pSipAccount = nullptr;
    RoutineOf(call)->SetRecord(0, DSSKEY_RECORD);
    EXPECT_FALSE(call->GetCallInfo()->m_bRecording);
}

TEST_F(TalkingCall, The_recording_state_follows_the_answer_of_the_server)
{
    // The URL record key that the fixture adds at index 2.
    constexpr int kRecordKey = 2;
    // The wording decides the new state. A refusal means the opposite of what it refuses: if it
    // cannot be stopped, it is still running, and if it cannot be started, it is off. An answer
    // that says nothing about recording, such as "Hello", leaves the state as it was.
    const struct {
        bool before;
        const char* answer;
        bool after;
        int shown;
    } kRows[] = {
        {false, "Recording successfully started", true,  0}, {true, "Recording successfully stopped", false, 0},
        {false, "It cannot be stopped",           true,  2}, {true, "It cannot be started",           false, 3},
        {true,  "The recording box is full",        false, 4}, {true, "This cannot be recorded",      false, 1},
        {true,  "Hello",                          true,  5}, {false, "",                              false, 5},
    };
    CSingleSession* call = Talk();
    CCallInfo& info = *call->GetCallInfo();
    for (const auto& row : kRows) {
        SCOPED_TRACE(row.answer);
        // The state is set directly, as if the key had been pressed and the answer were due, so
        // each row is independent of the one before.
        info.m_bURLRecording = row.before;
        info.m_iURLRecordKeyIndex = kRecordKey;
        info.m_bURLRecordPending = true;
        Told();
        call->ProcessURLRecord(100, true, row.answer);
        EXPECT_FALSE(info.m_bURLRecordPending);
        EXPECT_EQ(info.m_bURLRecording, row.after);
        // The comparison counts as 1 or 0: one entry for a change in either direction, none if the
        // state stays the same.
        EXPECT_EQ(Told({"key off"}).size(), row.before != row.after);
        EXPECT_EQ(info.m_iRecordResult, row.shown);
        // The result is shown for a limited time. After 3 seconds it must be back to 0, while the
        // recording state is not affected by this step.
        Pass(3000);
        EXPECT_EQ(info.m_iRecordResult, 0);
    }
}
