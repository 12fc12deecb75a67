/*
 * Hands incoming-call messages to the talk core and checks what becomes of them: refusal,
 * forwarding, ringing, answering and logging, alone or beside other sessions. Receive builds the
 * message and returns the core's reply, and Ringing adds the lookup of the resulting session. The
 * neighbours object supplies the answers of surrounding modules, such as blacklist, DND and
 * forwarding, and must be set before the call arrives. Pass advances the time in milliseconds, and
 * Told returns and removes the recorded side effects, so what preparation left has to be discarded
 * before the step that is checked.
 */
#include "AccountManager.h"
#include "CallTest.h"
#include "InputHook.h"
#include "Routines/AutoRedialManager.h"
#include "Routines/RingingRoutine.h"
#include "Routines/TalkRoutine.h"
#include "audiopath.h"
#include "awaymode.h"
#include "etlIni.h"
#include "messageData.h"

class IncomingCall : public CallTest {
protected:
    // Returns the reply to the SIP client.
    int Receive(int callId, const char* answerInfo = "", const char* number = "200", bool skipForward = false,
                int line = 0)
    {
        sipua_ext_user_info_t caller{};
        setText(caller.user, number);
        setText(caller.server, "pbx");
        setText(caller.answerInfo, answerInfo);
        caller.skipForward = skipForward;
        // The line travels in the message parameter. A reply of 1 means that the call was accepted
        // and has a session; 302, 404, 480 and 486 are SIP status codes, and -1 stands for an
        // unusable message.
        msgObject msg(PHONE_MSG_CALL_INCOME, callId, line, sizeof caller, &caller);
        return core.ProcessIncomingCall(msg);
    }
    // Ignores the reply, so the result is null if the call was refused or forwarded. Use it where
    // the call is expected to ring.
    CSingleSession* Ringing(int callId)
    {
        Receive(callId);
        return dynamic_cast<CSingleSession*>(core.Sessions().GetSessionByCallID(callId));
    }
    // Needs a focused session that holds a call; a notice or an empty list will not do.
    int FocusedCall() const { return core.Sessions().GetFocusedSession()->GetCallInfoAsSub()->m_iCallID; }
};

TEST_F(IncomingCall, Incoming_calls_are_screened_by_blacklist_forwarding_DND_and_call_waiting)
{
    Set("DNDEmergencySwitch", "1");
    Set("DNDEmergencyNumberList", "0711 12; 911");
    const char *plain = "", *intercom = "0";
    const List missed{"url 35"}, none{}, forwarded{"sip0 forward(7,0)300", "log 4 user0 200 to 3-00, news"};
    // The flags in answers are blacklist, DND and DND handled by the server, followed by the kind
    // of forwarding. The rows also fix the priorities: the blacklist beats forwarding, so the
    // reply is 486 and not 302, and a busy forward takes the place of the 480 that DND would give.
    const struct {
        const char* what;
        Neighbours answers;
        const char *answerInfo, *caller;
        bool skipForward;
        const char *intercomAllowed, *callWaiting;
        int reply;
        List told;
    } kRows[] = {
        {"rings",                      {},                      plain,    "200", false, "1", "1", 1,   none},
        {"blacklist before forward",   {true, false, false, 1}, plain,    "200", false, "1", "1", 486, none},
        {"forward",                    {false, false, false, 1}, plain,   "200", false, "1", "1", 302, forwarded},
        {"forwarded to us already",    {false, false, false, 1}, plain,   "200", true,  "1", "1", 1,   none},
        {"do not disturb",             {false, true},           plain,    "200", false, "1", "1", 480, missed},
        {"emergency call",             {false, true},           plain,    "911", false, "1", "1", 1,   none},
        {"DND done by the server",     {false, true, true},     plain,    "200", false, "1", "1", 1,   none},
        {"DND with busy forward",      {false, true, false, 2}, plain,    "200", false, "1", "1", 0,   forwarded},
        {"intercom forbidden",         {},                      intercom, "200", false, "0", "1", 486, none},
        {"intercom",                   {},                      intercom, "200", false, "1", "1", 1,   none},
        {"call waiting is off",        {},                      plain,    "200", false, "1", "0", 486, missed},
    };
    for (const auto& row : kRows) {
        SCOPED_TRACE(row.what);
        // Every row runs beside an active call; without one, call waiting would make no
        // difference.
        Call(ROUTINE_TALKING);
        Set("IntercomAllowance", row.intercomAllowed);
        Set("CallWaitingSwitch", row.callWaiting);
        neighbours = row.answers;
        Told();
        EXPECT_EQ(Receive(7, row.answerInfo, row.caller, row.skipForward), row.reply);
        EXPECT_EQ(Told({"url 35", "sip0 forward", "log 4"}), row.told);
        // A session may exist for accepted calls alone. A refused or forwarded call must not leave
        // one behind.
        EXPECT_EQ(core.Sessions().GetSessionByCallID(7) != nullptr, row.reply == 1);
        core.Sessions().ExitAllSession();
    }
}

TEST_F(IncomingCall, Callers_are_looked_up_in_LDAP_only_if_enabled)
{
    // The general switch is on in both rounds, so the lookup setting alone decides.
    Set("LDAPSwitch", "1");
    // The disabled case comes first because the loop does not reset the download pointer, which
    // would still be set after a lookup.
    for (const char* isWanted : {"0", "1"}) {
        Set("LDAPCallInLookup", isWanted);
        Receive(7);
        EXPECT_EQ(neighbours.download != nullptr, *isWanted == '1');
        core.Sessions().ExitAllSession();
    }
}

TEST_F(IncomingCall, Without_call_waiting_a_call_is_accepted_beside_a_notice)
{
    Set("CallWaitingSwitch", "0");
    // Both occupy a session, yet the user is not talking: one shows a call that has ended, the
    // other a parked call of somebody else.
    for (const ROUTINE_STATE shown : {ROUTINE_FINISHED, ROUTINE_PARK_NOTIFY}) {
        Call(shown);
        EXPECT_EQ(Receive(7), 1) << shown;
        core.Sessions().ExitAllSession();
    }
}

// A handset that is still lifted after the last call does not mean that the user is busy.
TEST_F(IncomingCall, A_dial_screen_that_opened_by_itself_does_not_make_the_phone_busy)
{
    Set("CallWaitingSwitch", "0");
    neighbours.lifted = true;
    for (const bool types : {false, true}) {
        // Hanging up with the handset lifted brings up a dial screen a moment later, without any
        // action by the user.
        Call(ROUTINE_TALKING)->HangUp();
        Pass(1);
        CSingleSession* dial = InFocus();
        const std::string digit = "1";
        if (types)
            Act(dial, TALK_ACTION_TEXT_CHANGE, 0, &digit);
        // Once a digit is typed the user is really dialling, and the call gets 486. An untouched
        // dial screen gives way and the reply is 1.
        EXPECT_EQ(Receive(7, "0"), types ? 486 : 1);
        Told();
        Pass(300);
        EXPECT_EQ(Told({"sip0 accept"}).size(), types ? 0u : 1u) << "an intercom call answers itself";
        core.Sessions().ExitAllSession();
    }
}

TEST_F(IncomingCall, An_incoming_call_cancels_the_auto_redial_countdown)
{
    Set("AutoRedialSwitch", "1");
    CSingleSession* own = Call(ROUTINE_CONNECTING);
    // A busy reply leads to the offer to redial, and the action below accepts it, which starts the
    // countdown.
    Sip(PHONE_MSG_CALL_FAIL, own, 486);
    Act(own, TALK_ACTION_AUTO_REDIAL);          // the user agrees
    CSingleSession* call = Ringing(7);
    // The failed call has to disappear as well, not just its countdown.
    EXPECT_THAT(core.Sessions().GetSessionList(), testing::ElementsAre(call));
    EXPECT_EQ(core.AutoRedial().GetStatus(), AUTOREDIAL_IDLE);
}

TEST_F(IncomingCall, An_invalid_DND_reject_code_falls_back_to_486)
{
    // The reply 1 would tell the SIP client that the call was accepted, so the configured number
    // must not be passed on unchecked.
    etlSetRegistryString("/config/user/user.ini", "Settings", "DNDRefuseCode", "1");      // as in an old file
    neighbours.doNotDisturb = true;
    EXPECT_EQ(Receive(7), 486);
}

TEST_F(IncomingCall, A_truncated_call_message_or_an_unknown_line_is_rejected)
{
    // Six bytes, the text and its terminator, are fewer than the caller structure needs, so the
    // core must check the size before it reads any field.
    msgObject shortMessage(PHONE_MSG_CALL_INCOME, 7, 0, 6, "short");
    EXPECT_EQ(core.ProcessIncomingCall(shortMessage), -1);
    const sipua_ext_user_info_t caller{};
    msgObject unknownLine(PHONE_MSG_CALL_INCOME, 7, 9, sizeof caller, &caller);
    EXPECT_EQ(core.ProcessIncomingCall(unknownLine), 404);
    EXPECT_TRUE(core.Sessions().GetSessionList().empty());
}

TEST_F(IncomingCall, An_incoming_call_gets_the_focus_unless_a_call_is_active)
{
    CSingleSession* call = Call(ROUTINE_TALKING);
    Receive(7);
    // Call 100 is active and keeps the focus, while call 7 waits in the background.
    EXPECT_EQ(FocusedCall(), 100);
    core.Sessions().GetSessionByCallID(7)->HangUp();
    // A call on hold does not count as active, so call 8 may take the focus.
    call->HoldSession(true);
    Receive(8);
    EXPECT_EQ(FocusedCall(), 8);

    core.Sessions().GetSessionByCallID(8)->HangUp();
    // Joins the call still on hold with a new one. The conference is then held as a whole, and the
    // next caller must be treated as beside a single held call.
    ASSERT_TRUE(core.Sessions().EstablishLocalConf(Call(ROUTINE_TALKING)));
    core.Sessions().GetFocusedSession()->HoldSession(true);
    Told();
    Receive(9);
    EXPECT_EQ(FocusedCall(), 9) << "beside a conference on hold";
    EXPECT_FALSE(Told({"ring /"}).empty());
}

TEST_F(IncomingCall, An_incoming_call_replaces_a_stale_call_with_the_same_id)
{
    CSingleSession* former = Call(ROUTINE_TALKING);
    // The first call made by the fixture has id 100, so this message collides with it.
    Receive(100);
    // The former session may be destroyed by now; its pointer serves for comparison and must not
    // be dereferenced.
    EXPECT_FALSE(core.Sessions().Has(former));
    EXPECT_TRUE(core.Sessions().GetSessionByCallID(100)->IsRingingSession());
}

TEST_F(IncomingCall, An_incoming_call_plays_only_a_call_waiting_tone_while_the_user_is_busy)
{
    const struct {
        ROUTINE_STATE state;
        List goesOn;                            // tones that continue a moment later
    } kRows[] = {{ROUTINE_TALKING, {}}, {ROUTINE_DIALING, {"tone 0"}}, {ROUTINE_RINGBACK, {"tone 1"}}};
    for (const auto& row : kRows) {
        Call(row.state);
        Pass(1);
        Told();
        Receive(7);
        // One entry in total: the waiting tone sounds once, and no ring is started beside it.
        EXPECT_EQ(Told({"ring /", "tone " + std::to_string(TONE_CALLWAITING)}).size(), 1u) << row.state;
        // The waiting tone interrupts the dial tone or the ringback, which has to return
        // afterwards. During a conversation there is no tone to bring back.
        Pass(1000);
        EXPECT_EQ(Told({"tone 0", "tone 1"}), row.goesOn);
        core.Sessions().ExitAllSession();
    }
}

TEST_F(IncomingCall, Selecting_a_waiting_call_during_an_active_call_does_not_start_its_ring)
{
    Call(ROUTINE_TALKING);
    core.Sessions().SetFocusSession(Ringing(7));
    EXPECT_EQ(FocusedCall(), 7);
    // Focus alone is no reason to ring aloud: call 100 is still active, and the ring would disturb
    // that conversation.
    EXPECT_EQ(Told({"ring /"}), List{});
}

TEST_F(IncomingCall, A_call_can_be_answered_while_dialling_or_calling_out)
{
    for (const ROUTINE_STATE state : {ROUTINE_DIALING, ROUTINE_CONNECTING}) {
        CSingleSession* placed = Call(state);
        Receive(7);
        Told();
        // The action goes to the call being placed, as that is what the user has in front of them.
        // The core has to find the ringing call itself and drop the placed one.
        Act(placed, TALK_ACTION_ANSWER);
        EXPECT_THAT(Told({"sip0 accept"}), testing::ElementsAre("sip0 accept(7,0)"));
        EXPECT_EQ(FocusedCall(), 7);
        EXPECT_EQ(core.Sessions().GetSessionList().size(), 1u);
        core.Sessions().ExitAllSession();
    }
}

TEST_F(IncomingCall, Answering_ends_calls_that_are_being_placed)
{
    CSingleSession* held = Call(ROUTINE_TALKING);
    Call(ROUTINE_DIALING);
    Call(ROUTINE_CONNECTING);
    CSingleSession* answering = Call(ROUTINE_RINGING);
    // Called directly, so the test covers the clearing step without the answering. Dialling and
    // connecting calls go, and the established call stays.
    core.ProcessBeforeAnswerCall(answering);
    EXPECT_THAT(core.Sessions().GetSessionList(), testing::ElementsAre(held, answering));
}

TEST_F(IncomingCall, An_unanswered_call_is_forwarded_after_the_configured_rings)
{
    neighbours.forward = FORWARD_NO_ANSWER;
    Receive(7);
    Told();
    // The configured rings amount to 12 seconds. Nothing may happen after 11999 ms, and the
    // forward is due with the next one.
    Pass(11999);
    EXPECT_EQ(Told({"sip"}), List{});
    Pass(1);
    EXPECT_EQ(Told({"sip", "log"}), (List{"sip0 forward(7,0)300", "log 4 user0 200 to 300, news"}));
}

TEST_F(IncomingCall, Direct_IP_calls_can_be_forwarded_to_numbers_of_a_line)
{
    const auto receive = [&] { Receive(7, "", "200", false, 6); };
    const List told{"sip6 forward(7,0)sip:300@pbx"};
    const DialTarget target{"300", ""};
    receive();
    // The same request is expected in three situations: a target entered by the user, forwarding
    // at once, and forwarding after the ringing time.
    Act(dynamic_cast<CSingleSession*>(core.Sessions().GetSessionByCallID(7)), TALK_ACTION_SEND, 0, &target);
    EXPECT_EQ(Told({"sip"}), told) << "by hand";
    neighbours.forward = FORWARD_ALWAYS;
    receive();
    EXPECT_EQ(Told({"sip"}), told) << "always";
    neighbours.forward = FORWARD_NO_ANSWER;
    receive();
    Pass(12000);
    EXPECT_EQ(Told({"sip"}), told) << "without an answer";
}

TEST_F(IncomingCall, A_forward_target_can_be_an_IP_address_or_a_SIPS_URI)
{
    CSingleSession* const call = Ringing(7);
    Told();
    // Stars stand for the dots of an IP address, which then serves as user and host with port
    // 5060. A complete SIPS URI is passed on unchanged.
    for (const auto& [target, told] :
         {std::pair("10*0*0*1", "sip:10.0.0.1@10.0.0.1:5060"), {"sips:300@pbx", "sips:300@pbx"}}) {
        call->GetCallInfo()->ForwardTo(target);
        EXPECT_EQ(Told({"sip"}), List{std::string("sip0 forward(7,0)") + told});
    }
}

TEST_F(IncomingCall, Typing_a_forward_target_postpones_auto_forward_auto_answer_and_auto_reject)
{
    neighbours.forward = FORWARD_NO_ANSWER;
    CSingleSession* call = Ringing(7);
    // The limit is 12 seconds, so these 9 plus another 9 would exceed it unless opening the
    // forward screen restarted the time. Each digit has to do the same, which keeps the call
    // waiting for 27 seconds before the last restart.
    Pass(9000);
    Act(call, TALK_ACTION_FORWARD);
    for (const std::string text : {"1", "10"}) {
        Pass(9000);
        Act(call, TALK_ACTION_TEXT_CHANGE, 0, &text);
    }
    Told();
    // After the last digit the full 12 seconds run again, to the millisecond.
    Pass(11999);
    EXPECT_EQ(Told({"sip"}), List{});
    Pass(1);
    EXPECT_EQ(Told({"sip"}), List{"sip0 forward(7,0)300"}) << "the user has stopped typing";

    neighbours.forward = 0;
    Set("AutoRefuseTime", "20");
    SetLine("AccountAutoAnswerSwitch", 0, "1");
    SetLine("AccountAutoAnswerTimeout", 0, "4");
    call = Ringing(8);
    Act(call, TALK_ACTION_FORWARD);
    Told();
    // Just past the 4 seconds of auto answer. The user is busy with the forward screen, so the
    // call must not be picked up.
    Pass(4001);
    EXPECT_THAT(Told({"sip", "ring /"}), testing::ElementsAre(testing::StartsWith("ring /"))) << "it rings instead";
    // Now 19001 ms have passed, just short of the 20 seconds for auto reject. The digit restarts
    // that time, so another 19999 ms must pass without a rejection.
    Pass(15000);
    const std::string digit = "1";
    Act(call, TALK_ACTION_TEXT_CHANGE, 0, &digit);
    Pass(19999);
    EXPECT_EQ(Told({"sip"}), List{}) << "it is not rejected either";
}

TEST_F(IncomingCall, Unanswered_calls_are_logged_as_missed_or_forwarded)
{
    // In the log, 3 marks a missed call and 4 a forwarded one, which also names its target.
    const List missed{"log 3 user0 200"}, forwarded{"log 4 user0 200 to 300"};
    Sip(PHONE_MSG_CALL_FINISHED, Ringing(7));
    EXPECT_EQ(Told({"log"}), missed) << "the caller gave up";
    Set("AutoRefuseTime", "2");
    Receive(8);
    Pass(2001);
    EXPECT_EQ(Told({"log"}), missed) << "rejected after the timeout";
    const DialTarget target{"300", ""};
    Act(Ringing(9), TALK_ACTION_SEND, 0, &target);
    EXPECT_EQ(Told({"log"}), forwarded) << "by hand";
    // With a busy forward set, a rejection by the user becomes a forward and must be logged as
    // such, not as missed.
    neighbours.forward = FORWARD_BUSY;
    Act(Ringing(9), TALK_ACTION_REJECT);
    EXPECT_EQ(Told({"log"}), List{"log 4 user0 200 to 3-00, news"}) << "rejected by the user";
    neighbours.forward = 0;
    Set("CallWaitingSwitch", "0");
    Call(ROUTINE_TALKING);
    // This call is refused before it gets a session, yet it has to appear among the missed ones.
    Receive(10);
    EXPECT_EQ(Told({"log"}), missed) << "call waiting is off";
    SetLine("AccountMissCallLog", 0, "0");
    Receive(11);
    // Call waiting must be on again, or call 12 would be refused beside the active call and
    // Ringing would return null.
    Set("CallWaitingSwitch", "1");
    Sip(PHONE_MSG_CALL_FINISHED, Ringing(12));
    EXPECT_EQ(Told({"log"}), List{}) << "the line logs no missed calls";
}

TEST_F(IncomingCall, An_answered_call_is_logged_as_received)
{
    CSingleSession* call = Ringing(7);
    Act(call, TALK_ACTION_ANSWER);
    // Gives the answering time to complete, so that hanging up ends an answered call and the log
    // entry is of kind 2.
    Pass(500);
    call->HangUp();
    EXPECT_EQ(Told({"log"}), List{"log 2 user0 200"});
}

TEST_F(IncomingCall, An_intercom_call_is_muted_until_it_ends_if_configured)
{
    Set("IntercomAllowance", "1");
    Set("IntercomBargeSwitch", "1");
    Set("AllowMute", "0");                      // applies only to the mute key
    // The intercom call has to answer itself although this call is active, which is what the barge
    // setting above permits.
    Call(ROUTINE_TALKING);
    for (const bool muted : {false, true}) {
        Set("IntercomMuteSwitch", muted ? "1" : "0");
        Receive(7, "0");
        Pass(300);
        EXPECT_EQ(core.GetMuteStatus(), muted);
        core.Sessions().GetSessionByCallID(7)->HangUp();
        // The mute came with the intercom call and must go with it, or the user would be silent in
        // the next conversation without knowing.
        EXPECT_FALSE(core.GetMuteStatus());
    }

    // The mute setting is still on from the last round, so this call begins muted.
    Receive(7, "0");
    Pass(300);
    Sip(PHONE_MSG_CALL_ESTABLISHED, Call(ROUTINE_TALKING), 0, VOICE_PARAM());       // the user talks to somebody else
    core.Sessions().GetSessionByCallID(7)->HangUp();
    // The mute now covers the new conversation too. Lifting it with the intercom call would open
    // the microphone unexpectedly.
    EXPECT_TRUE(core.GetMuteStatus());
}

TEST_F(IncomingCall, Auto_answer_keeps_the_user_muted)
{
    CSingleSession* const talk = Call(ROUTINE_TALKING);
    Act(talk, TALK_ACTION_MUTE);
    // With force the call is answered without the intercom settings that the test before needs.
    // The active call goes on hold for it.
    Receive(7, "0;force", "110");               // may also be a colleague's extension
    Pass(300);
    EXPECT_TRUE(talk->IsInHold());
    EXPECT_TRUE(core.GetMuteStatus());
    core.Sessions().GetSessionByCallID(7)->HangUp();
    Act(talk, TALK_ACTION_UNHOLD);
    // Neither the end of the answered call nor the return to the first one may undo what the user
    // chose with the mute key.
    EXPECT_TRUE(core.GetMuteStatus());
    core.PlaceEmergencyCall({"112"});
    core.Sessions().GetFocusedSession()->HangUp();
    Receive(8, "0;force");
    Pass(300);
    EXPECT_TRUE(core.GetMuteStatus()) << "the muted call is still on hold";
}

TEST_F(IncomingCall, A_call_rings_beside_silenced_and_held_calls)
{
    // An ignored call stays in the list but is silent, so it must not count as a reason to keep
    // the next one quiet.
    Act(Ringing(7), TALK_ACTION_IGNORE);
    Told();
    Receive(8);
    EXPECT_EQ(FocusedCall(), 8);
    EXPECT_FALSE(Told({"ring /"}).empty());
    core.Sessions().ExitAllSession();

    Call(ROUTINE_TALKING)->HoldSession(true);
    CSingleSession* talk = Call(ROUTINE_TALKING);
    Receive(9);
    Told();
    talk->HangUp();
    // Two calls could take over after the hang-up, one on hold and one ringing. The ringing one
    // has priority and begins to ring aloud, as nothing is active any more.
    EXPECT_EQ(FocusedCall(), 9);
    EXPECT_FALSE(Told({"ring /"}).empty());
}

TEST_F(IncomingCall, A_far_end_transfer_of_a_held_call_does_not_stop_the_ringing)
{
    CSingleSession* held = Call(ROUTINE_TALKING);
    held->HoldSession(true);
    Ringing(7);
    // Makes the core believe that the ring is playing, so that a wrong attempt to stop it would
    // show up in the record.
    neighbours.rings = true;
    Told();
    Sip(PHONE_MSG_CALL_BE_TRANSFERED, held, 200, sipua_user_info_t{"Dora", "1009", "pbx"});
    // The transfer created call 200 inside the core, so its routine has to be looked up by id
    // before a message can be sent to it.
    Sip(PHONE_MSG_CALL_ESTABLISHED, core.Sessions().FindCall([](auto* call) { return call->BeHaveThisCallID(200); }));
    // Call 200 replaces a held call and must stay in the background: no stopped ring and no switch
    // of the audio channel.
    EXPECT_EQ(Told({"ring stop", "channel"}), List{});
}

TEST_F(IncomingCall, A_recalled_call_answered_from_a_notice_screen_opens_the_talk_channel)
{
    Set("BSFTActive", "1");
    CSingleSession* call = Call(ROUTINE_TALKING);
    routineOf<CTalkRoutine>(call)->BlindTransfer("300");
    Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);    // failed: the call comes back
    // The payload is two terminated strings in a row, number and name: 3 + 1 + 3 + 1 = 8 bytes,
    // with the last terminator supplied by the literal.
    msgObject notice(CALLPARK_NOTIFY, 0, 1, 8, "201\0Bob");
    core.ProcessCallParkNotifyMsg(notice);
    core.Sessions().SetFocusSession(1);
    neighbours.rings = true;
    Told();
    // The answer is addressed to the notice, which has no call to answer. The core must pass it on
    // to the recalled call and also open the channel for it.
    core.ProcessAction(core.Sessions().GetFocusedSessionID(), {TALK_ACTION_ANSWER, 0, 0, nullptr});
    EXPECT_TRUE(call->IsTalkSession());
    EXPECT_EQ(Told({"channel"}), List{"channel " + std::to_string(CHANNEL_AUTO)});
}

TEST_F(IncomingCall, Handset_speaker_and_headset_keys_answer_a_call_behind_a_notice)
{
    for (const int key : {PHONE_KEY_OFF_HOOK, PHONE_KEY_HANDFREE, PHONE_KEY_HEADSET, PHONE_KEY_EHS_OPEN}) {
        msgObject notice(CALLPARK_NOTIFY, 0, 1, 8, "201\0Bob");
        core.ProcessCallParkNotifyMsg(notice);
        CBaseSession* const parked = core.Sessions().GetFocusedSession();
        CSingleSession* const call = Ringing(7);
        // The incoming call has taken the focus, so the notice is put in front again before the
        // key is pressed there.
        core.Sessions().SetFocusSession(parked);
        core.ProcessAction(parked->GetSessionID(), {TALK_ACTION_KEYPRESS, static_cast<unsigned>(key), 0, nullptr});
        EXPECT_TRUE(routineOf<CRingingRoutine>(call)->IsAnswered()) << key;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(IncomingCall, A_call_starts_to_ring_when_a_remote_request_holds_the_active_call)
{
    CSingleSession *talk = Call(ROUTINE_TALKING), *call = Ringing(7);
    core.Sessions().SetFocusSession(call);
    EXPECT_EQ(Told({"ring /"}), List{});
    // The parameter 1 asks for a hold; without it the same message resumes or answers a call. Call
    // 7 already has the focus, so the hold alone must be enough to start the ring.
    Sip(PHONE_MSG_CLICK_TO_DIAL, talk, 1);
    EXPECT_NE(Told({"ring /"}), List{});
}

// All combinations of park notices, a held call and what the user is doing, for a new call and for one that comes back
// since its transfer has failed.
TEST_F(IncomingCall, A_call_can_be_heard_and_answered_beside_any_notices_and_calls)
{
    Set("BSFTActive", "1");
    const auto ringsAloud = [] { return !Told({"ring /"}).empty(); };
    // Discards older entries first and then waits one full period, so a tone found here is a
    // repetition and not the first one.
    const auto hearsWaitingTone = [this] {      // the call waiting tone repeats every 10 s
        Told();
        Pass(10000);
        return !Told({"tone " + std::to_string(TONE_CALLWAITING)}).empty();
    };
    // Makes 3 * 2 * 4 * 2 = 48 combinations. An unknown state means that the user is doing
    // nothing.
    for (const int notices : {0, 1, 2})
        for (const bool held : {false, true})
            for (const ROUTINE_STATE doing : {ROUTINE_UNKNOWN, ROUTINE_TALKING, ROUTINE_DIALING, ROUTINE_RINGBACK})
                for (const bool comesBack : {false, true}) {
                    SCOPED_TRACE(std::to_string(notices) + " notices, " + (held ? "one on hold, " : "") + "state " +
                                 std::to_string(doing) + (comesBack ? ", comes back" : ""));
                    // A call that is to come back must be transferred before the other sessions
                    // are set up; the failure reported further down then returns it among them.
                    CSingleSession* call = comesBack ? Call(ROUTINE_TALKING) : nullptr;
                    if (call) {
                        routineOf<CTalkRoutine>(call)->BlindTransfer("300");
                        Pass(1000);
                    }
                    // Each notice uses its own line, because notices for the same line would share
                    // one session.
                    for (int line = 0; line < notices; ++line) {
                        msgObject notice(CALLPARK_NOTIFY, line, 1, 8, "201\0Bob");
                        core.ProcessCallParkNotifyMsg(notice);
                    }
                    if (held)
                        Call(ROUTINE_TALKING)->HoldSession(true);
                    CSingleSession* busy = doing == ROUTINE_UNKNOWN ? nullptr : Call(doing);
                    Told();
                    if (call)
                        Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
                    else
                        call = Ringing(7);

                    // While the user is busy, the new call may neither take the focus nor ring
                    // aloud. Both must happen as soon as the other call ends.
                    if (busy) {
                        EXPECT_TRUE(busy->IsFocusedSession());
                        EXPECT_TRUE(hearsWaitingTone());
                        busy->HangUp();
                    }
                    EXPECT_TRUE(call->IsFocusedSession());
                    EXPECT_TRUE(ringsAloud());
                    // Finds a notice or the held call. Without either there is nothing to switch
                    // to, and the result is null.
                    CBaseSession* other = core.Sessions().Find([=](CBaseSession* s) { return s != call; });
                    if (other) {                // the user switches to the other call
                        core.Sessions().SetFocusSession(other);
                        EXPECT_TRUE(hearsWaitingTone());
                    }
                    core.ProcessAction(core.Sessions().GetFocusedSessionID(), {TALK_ACTION_ANSWER, 0, 0, nullptr});
                    EXPECT_TRUE(call->IsFocusedSession());
                    // A returned call was connected before and is talking at once. A new one
                    // merely counts as answered, since no message has reported the connection yet.
                    EXPECT_TRUE(comesBack ? call->IsTalkSession() : routineOf<CRingingRoutine>(call)->IsAnswered());
                    core.Sessions().ExitAllSession();
                }
}

TEST_F(IncomingCall, A_call_gets_the_focus_when_resumed_or_answered_even_by_remote_request)
{
    CSingleSession *held = Call(ROUTINE_TALKING), *talk = Call(ROUTINE_TALKING);
    held->HoldSession(true);
    core.Sessions().SetFocusSession(talk);
    // The focus is on the other call at this point, and a remote request has to move it just as a
    // key press would.
    Sip(PHONE_MSG_CLICK_TO_DIAL, held);         // a computer resumes the call
    EXPECT_TRUE(held->IsFocusedSession());
    CSingleSession *first = Ringing(7), *second = Ringing(8);
    Sip(PHONE_MSG_CLICK_TO_DIAL, second);
    EXPECT_TRUE(second->IsFocusedSession());
    Pass(500);                                  // the call counts as answered now
    // Turns the call that is still ringing into a transfer pair, so that it is now represented by
    // a host session.
    Sip(PHONE_MSG_CALL_BE_TRANSFERED, first, 200, sipua_user_info_t{"Dora", "1009", "pbx"});
    // The second call is answered already, so this answer applies to the first one. The focus must
    // go to the host session that represents it, not to the call itself.
    core.ProcessAction(second->GetSessionID(), {TALK_ACTION_ANSWER, 0, 0, nullptr});
    EXPECT_EQ(core.Sessions().GetFocusedSession(), first->GetHostSession());
}

TEST_F(IncomingCall, Repeated_park_notices_for_a_line_share_one_session)
{
    // A value of 1 reports a parked call and 0 withdraws the notice.
    const auto notify = [this](int isParked, const char* who) {
        msgObject notice(CALLPARK_NOTIFY, 0, isParked, 8, who);
        core.ProcessCallParkNotifyMsg(notice);
    };
    // Six repetitions must not use up sessions, or the call below could not be accepted.
    for (int i = 0; i < 6; ++i)
        notify(1, "201\0Bob");
    EXPECT_EQ(Receive(7), 1);
    core.Sessions().GetSessionByCallID(7)->HangUp();
    // Another caller on the same line replaces the contents of the existing notice.
    notify(1, "202\0Eve");
    EXPECT_EQ(core.Sessions().GetFocusedSession()->GetDataToUI().As<DataParkNotify>()->m_strNumber, "202");
    notify(0, "202\0Eve");
    // A single withdrawal empties the list, which proves that all the notices shared one session.
    EXPECT_TRUE(core.Sessions().GetSessionList().empty());
}
