/*
 * Feeds SIP messages and user actions to the talk core and checks calls that one session
 * represents: a local conference, or the pair that arises when the far end transfers the phone.
 * The helpers build on each other: Talk yields an answered call, Join merges it with another one,
 * Refer turns it into a transfer pair. Act plays the user, Sip and SipTo the network. The tests
 * then look at the sessions and at the recorded side effects, which Told returns by prefix and
 * removes from the record, so a bare Told() discards what the preparation left.
 */
#include <cstring>
#include <functional>
#include "CallTest.h"
#include "DssKeyBLF.h"
#include "Routines/TalkRoutine.h"
#include "Sessions/BeTransferredSession.h"
#include "Sessions/LocalConfSession.h"
#include "messages.h"

using testing::ElementsAre;

// Several calls that the talk screen shows as one.
class GroupCall : public CallTest {
protected:
    // Port 5000 serves as a marker: the test of a held, transferred call looks for it to prove
    // that media data received during the hold was kept.
    GroupCall()
    {
        strcpy(media.audioRemoteIP, "10.0.0.9");
        media.audioRemotePort = 5000;
    }
    // Goes through the established message instead of starting in the talking state, so the call
    // gets its media data the way a real one does. With no other session around, the first call
    // has id 100 and the next 101; many expectations depend on this.
    CSingleSession* Talk()
    {
        CSingleSession* call = Call(ROUTINE_CONNECTING);
        Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, media);
        return call;
    }
    // Needs a second call beside the given one. The conference is picked up from the focus, so the
    // result is null if something else is focused.
    CLocalConfSession* Join(CSingleSession* call)
    {
        EXPECT_TRUE(core.Sessions().EstablishLocalConf(call));
        return dynamic_cast<CLocalConfSession*>(core.Sessions().GetFocusedSession());
    }
    // Returns whether the action was handled. The meaning of wParam depends on the action: a call
    // id when removing a party, a restriction when cancelling.
    bool Act(CBaseSession* session, TALK_ACTION_TYPE action, unsigned wParam = 0)
    {
        return core.ProcessDsskeyAction(session, action, wParam, 0, nullptr);
    }

    // The far end of the call transfers the phone to the new call 200.
    CBeTransferredSession* Refer(CSingleSession* call)
    {
        sipua_user_info_t target{"Target", "300", "pbx"};
        // The message goes to the existing call and carries the id of the new one as its
        // parameter. The pair is fetched from the focus, so the result is null if another kind of
        // session is there.
        Sip(PHONE_MSG_CALL_BE_TRANSFERED, call, 200, target);
        return dynamic_cast<CBeTransferredSession*>(core.Sessions().GetFocusedSession());
    }
    // Addresses a call by its id, for calls such as 200 that the core creates itself and to which
    // the test holds no pointer.
    bool SipTo(int callId, uint32_t id, intptr_t lParam = 0)
    {
        msgObject msg(id, callId, lParam, sizeof media, &media);
        return core.OnSIPMsg(msg);
    }

    // Messages carry this struct as raw bytes, so it is value-initialised before the constructor
    // fills in address and port.
    VOICE_PARAM media{};
};

TEST_F(GroupCall, Holding_a_conference_stops_the_mixing_until_it_is_resumed)
{
    Talk();
    CLocalConfSession* conference = Join(Talk());
    ASSERT_TRUE(conference);
    EXPECT_THAT(Told({"voice conference"}), ElementsAre("voice conference 2"));
    // Resuming a conference that is not on hold must not start the mixing a second time.
    conference->HoldSession(false);             // pressed twice
    EXPECT_THAT(Told({"voice conference"}), ElementsAre());
    Pass(300);
    Act(conference, TALK_ACTION_HOLD);
    Act(conference, TALK_ACTION_UNHOLD);
    EXPECT_THAT(Told({"voice conference"}), ElementsAre("voice conference end", "voice conference 2"));
}

TEST_F(GroupCall, A_muted_party_stays_muted_until_the_conference_is_split)
{
    CSingleSession* first = Talk();
    CLocalConfSession* conference = Join(Talk());
    conference->FarMute(first->GetCallInfo()->m_iCallID, true);
    Pass(300);
    Act(conference, TALK_ACTION_HOLD);
    Told();
    Act(conference, TALK_ACTION_UNHOLD);
    // Resuming sets up the mixing anew, so the mute of call 100 has to be sent again; otherwise
    // the party would be audible although still marked as muted.
    EXPECT_THAT(Told({"voice far mute"}), ElementsAre("voice far mute 100 1"));
    Act(conference, TALK_ACTION_SPLIT_CONF);
    EXPECT_FALSE(first->GetCallInfo()->m_bFarMute);
}

TEST_F(GroupCall, Mute_stays_until_the_last_call_of_the_user_ends)
{
    // The mute belongs to the user and not to one call, so each row begins differently and then
    // goes through the same steps. The column talks tells whether an answered call exists.
    const struct {
        const char* name;
        std::function<void()> begin;
        bool talks;
    } kRows[] = {
        {"calls somebody",                   [&] { Call(ROUTINE_CONNECTING); },  false},
        {"talks",                            [&] { Talk(); },                    true},
        {"is in a conference",               [&] { Talk(), Join(Talk()); },      true},
        {"is transferred by the far end",    [&] { Refer(Talk()); },             true},
    };
    for (const auto& row : kRows) {
        SCOPED_TRACE(row.name);
        row.begin();
        Act(core.Sessions().GetFocusedSession(), TALK_ACTION_MUTE);
        Call(ROUTINE_RINGING)->Close();         // another caller gives up
        EXPECT_TRUE(core.GetMuteStatus());
        // Unlike the caller above, this is a call of the user that failed. Its end must not lift
        // the mute either while the call from the row goes on.
        Call(ROUTINE_FINISHED, CallEnd{CALL_END_FAILED, "Busy Here"})->Close();
        EXPECT_TRUE(core.GetMuteStatus());
        // Confirms the starting point: in the first row the mute has to survive without any talk
        // routine.
        EXPECT_EQ(core.Sessions().IsSessionExist<CTalkRoutine>(nullptr, false), row.talks);
        core.Sessions().ExitAllSession();
        EXPECT_FALSE(core.GetMuteStatus());
    }
}

TEST_F(GroupCall, One_press_stops_all_recordings_in_a_conference)
{
    // The counter is a bit mask: 1 records the first call, 2 the second, 3 both.
    for (int recorded = 1; recorded < 4; ++recorded) {          // the first, the second, both
        CSingleSession *first = Talk(), *second = Talk();
        if (recorded & 1)
            first->SetRecord(0, DSSKEY_RECORD);
        if (recorded & 2)
            second->SetRecord(0, DSSKEY_RECORD);
        CLocalConfSession* conference = Join(second);
        EXPECT_TRUE(conference->SetRecord(0, DSSKEY_RECORD));
        EXPECT_FALSE(first->GetCallInfo()->m_bRecording || second->GetCallInfo()->m_bRecording);
        // The next press starts a recording on the first call, whichever call was recorded before.
        // With mask 2, for example, the recording moves from the second call to the first.
        EXPECT_TRUE(conference->SetRecord(0, DSSKEY_RECORD));
        EXPECT_TRUE(first->GetCallInfo()->m_bRecording && !second->GetCallInfo()->m_bRecording);
        core.Sessions().ExitAllSession();
    }
}

TEST_F(GroupCall, A_split_conference_leaves_two_calls_on_hold)
{
    CSingleSession *first = Talk(), *second = Talk();
    Act(Join(second), TALK_ACTION_SPLIT_CONF);
    EXPECT_THAT(core.Sessions().GetSessionList(), ElementsAre(first, second));
    EXPECT_TRUE(first->IsInHold() && second->IsInHold());
    // After the split each call needs its own place on the screen again, and the focus goes to the
    // older one.
    EXPECT_FALSE(first->IsHide() || second->IsHide());
    EXPECT_TRUE(first->IsFocusedSession());
}

TEST_F(GroupCall, Leaving_a_conference_ends_it_or_connects_the_other_parties)
{
    // With 0 both calls are hung up and no session remains. With 1 call 100 is transferred to the
    // party of call 101, and both sessions stay until the outcome is known.
    const struct {
        const char* connect;
        List requests;
        size_t calls;
    } kRows[] = {
        {"0", {"sip0 hang up(100,0)", "sip0 hang up(101,0)"}, 0},
        {"1", {"sip0 transfer(100,101)sip:300@pbx", "sip0 hold(100,1)"}, 2},      // they wait for the result
    };
    for (const auto& row : kRows) {
        Set("TranAfterConfExitSwitch", row.connect);
        Talk();
        CSingleSession* second = Talk();
        // The transfer request names the second party by this number, hence sip:300@pbx in the
        // second row.
        second->GetCallInfo()->m_tRemoteInfo.m_strNumber = "300";
        CLocalConfSession* conference = Join(second);
        Told();
        Act(conference, TALK_ACTION_CANCEL);
        EXPECT_EQ(Told({"sip"}), row.requests);
        EXPECT_EQ(core.Sessions().GetSessionList().size(), row.calls);
        // This count must be 0 even in the second row, where two sessions still exist: waiting for
        // the transfer result must not block the phone.
        EXPECT_EQ(core.Sessions().GetSessionListSize(true), 0) << "the phone is free";
        core.Sessions().ExitAllSession();
    }
}

TEST_F(GroupCall, The_key_of_a_conference_returns_the_focus_to_it)
{
    Talk();
    CLocalConfSession* conference = Join(Talk());
    // A third call takes the focus away, so that the key has something to bring back.
    Talk();
    KeyOf<CDssKeyIntercom, DSSKEY_INTERCOM> key;
    EXPECT_TRUE(conference->ProcessUnFocusSessionInDsskey(&key));
    EXPECT_TRUE(conference->IsFocusedSession());
}

TEST_F(GroupCall, A_key_that_ends_only_active_calls_leaves_a_held_conference_alone)
{
    Talk();
    CLocalConfSession* conference = Join(Talk());
    Act(conference, TALK_ACTION_HOLD);
    // The value 2 restricts the action to active calls. A conference on hold does not qualify, so
    // the action is reported as not handled and both parties stay.
    EXPECT_FALSE(Act(conference, TALK_ACTION_CANCEL, 2));
    EXPECT_EQ(conference->GetCountOfConfParty(), 2);
}

TEST_F(GroupCall, After_a_far_end_transfer_the_remaining_call_continues)
{
    // In the first row the new call is answered and the old one ends, so 200 remains. In the
    // second the new call fails and the user is back with 100.
    const struct {
        uint32_t end;                           // message
        int ended, remaining;                   // call ids
    } kRows[] = {{PHONE_MSG_CALL_FINISHED, 100, 200}, {PHONE_MSG_CALL_FAIL, 200, 100}};
    // Without this delay the ended call is gone at once, and the sessions can be counted without
    // letting time pass.
    Set("BusytoneDelay", "0");
    for (const auto& row : kRows) {
        CSingleSession* call = Talk();
        CBeTransferredSession* pair = Refer(call);
        ASSERT_TRUE(pair);
        Told();
        Sip(PHONE_MSG_CALL_BE_TRANSFERED, call, 201);           // not a second time: that call is hung up
        EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 hang up(201,0)"));
        if (row.remaining == 200)
            SipTo(200, PHONE_MSG_CALL_ESTABLISHED);
        SipTo(row.ended, row.end, 486);
        ASSERT_EQ(core.Sessions().GetSessionList().size(), 1u);
        // The pair has to dissolve into its remaining call, which must be visible and focused by
        // itself.
        CBaseSession* left = core.Sessions().GetFocusedSession();
        EXPECT_EQ(left->GetCallInfoAsSub()->m_iCallID, row.remaining);
        EXPECT_TRUE(left->IsTalkSession() && !left->IsHide());
        core.Sessions().ExitAllSession();
    }
}

TEST_F(GroupCall, A_held_call_transferred_by_the_far_end_stays_silent_until_resumed)
{
    for (const bool answered : {false, true}) {
        CSingleSession* call = Talk();
        Act(call, TALK_ACTION_HOLD);
        CBeTransferredSession* pair = Refer(call);
        Told();
        SipTo(200, PHONE_MSG_CALL_RINGBACK, 0);
        // The last argument tells whether early media comes with the ringing. Neither the local
        // ringback, tone 1, nor the sound from the network may be heard during the hold.
        SipTo(200, PHONE_MSG_CALL_RINGBACK, 1);                 // with early media
        if (answered)
            SipTo(200, PHONE_MSG_CALL_ESTABLISHED);
        EXPECT_THAT(Told({"voice start", "tone 1"}), testing::IsEmpty());
        Pass(300);
        Act(pair, TALK_ACTION_UNHOLD);
        EXPECT_THAT(Told({"voice start"}), testing::Contains("voice start 200"));
        // The media data arrived while the call was on hold and had to be stored, as no further
        // message delivers it on resuming.
        EXPECT_EQ(core.Sessions().FindRoutineByCallID(200)->GetCallInfo()->m_tVPMParam.audioRemotePort, 5000);
        core.Sessions().ExitAllSession();
    }
}

TEST_F(GroupCall, A_held_call_transferred_by_the_far_end_leaves_the_focus_with_a_ringing_call)
{
    // If the pair is on hold, the ringing call has the focus and keeps it when 200 answers. If the
    // pair is active, it keeps the focus itself.
    for (const bool held : {true, false}) {
        CSingleSession* call = Talk();
        Refer(call);
        if (held)
            Act(core.Sessions().GetFocusedSession(), TALK_ACTION_HOLD);
        CSingleSession* ringing = Call(ROUTINE_RINGING);
        SipTo(200, PHONE_MSG_CALL_ESTABLISHED);
        EXPECT_EQ(ringing->IsFocusedSession(), held);
        EXPECT_FALSE(core.Sessions().GetFocusedSession()->IsHide());
        core.Sessions().ExitAllSession();
    }
}

TEST_F(GroupCall, A_party_can_be_removed_from_a_conference_even_while_transferring_the_phone)
{
    for (const bool transfers : {false, true}) {
        CSingleSession *removed = Talk(), *stays = Talk();
        CLocalConfSession* conference = Join(stays);
        if (transfers)
            Refer(removed);
        // The party is named by its own id, 100, even if its transfer to 200 is pending. Both
        // calls must go then, and the conference with them, since one party is left.
        Act(conference, TALK_ACTION_REMOVE_CONF_PARTY, 100);
        EXPECT_THAT(core.Sessions().GetSessionList(), ElementsAre(stays)) << transfers;
        EXPECT_EQ(Heard(), "101") << transfers;
        EXPECT_TRUE(stays->IsFocusedSession()) << transfers;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(GroupCall, A_conference_party_that_transfers_the_phone_is_replaced_by_its_target)
{
    CSingleSession* first = Talk();
    CLocalConfSession* conference = Join(Talk());
    sipua_user_info_t target{"Target", "300", "pbx"};
    Sip(PHONE_MSG_CALL_BE_TRANSFERED, first, 200, target);
    SipTo(200, PHONE_MSG_CALL_ESTABLISHED);
    Told();
    Sip(PHONE_MSG_CALL_FINISHED, first);
    // Call 101 and the target start together when the old party leaves. Their order does not
    // matter.
    EXPECT_THAT(Told({"voice start"}), testing::UnorderedElementsAre("voice start 101", "voice start 200"));
    EXPECT_EQ(core.Sessions().GetFocusedSession(), conference);
    // Call 200 takes the place of 100, so the conference still has two parties and does not
    // collapse into a single call.
    EXPECT_EQ(conference->GetCountOfConfParty(), 2);
    EXPECT_TRUE(conference->GetSessionByCallID(200));
}
