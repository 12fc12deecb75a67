/*
 * Checks the rules that span several sessions: the call limit, ids, focus, logging, key bindings,
 * and recovery when the phone or one of its threads restarts. Calls are set up with Call() in a
 * given state, then changed through their own methods, SIP messages or the core's handlers, while
 * Pass() lets timers run. Results are read from the session list or from Told(), which empties the
 * record as it is read. Where a session may have ended, the tests look for its pointer in the list
 * instead of using it. Global state such as the key lock and helper threads is put back at the end
 * of a test.
 */
#include <atomic>
#include "ActionUR.h"
#include "CallLog.h"
#include "CallTest.h"
#include "DsskeyBindManager.h"
#include "KeyGuard.h"
#include "Manager/OrphanedCalls.h"
#include "Peer.h"
#include "PressGuard.h"
#include "Routines/ConnectingRoutine.h"
#include "messages.h"

class Sessions : public CallTest {
protected:
    // The core belongs to the base class and is already constructed when this reference is bound.
    CSessionManager& sessions = core.Sessions();
};

TEST_F(Sessions, A_seventh_call_is_refused)
{
    Call(ROUTINE_PARK_NOTIFY, DataParkNotify());                // does not count as a call
    for (int i = 0; i < 6; ++i)
        ASSERT_NE(sessions.NewSession(), nullptr);
    // At the limit the result is null and nothing is added: the list keeps its six calls and the
    // park notice.
    EXPECT_EQ(sessions.NewSession(), nullptr);
    EXPECT_EQ(sessions.GetSessionListSize(false), 7);
}

TEST_F(Sessions, A_session_id_is_reused_only_after_its_session_has_ended)
{
    const int living = Call(ROUTINE_TALKING)->GetSessionID();
    // One session stays open while 310 short ones come and go, and none of them may be given its
    // id. Ending each one at once keeps the number of calls below the limit.
    for (int i = 0; i < 310; ++i) {
        CSingleSession* call = sessions.NewSession();
        ASSERT_NE(call->GetSessionID(), living);
        call->HangUp();
    }
}

TEST_F(Sessions, The_focus_returns_to_the_previous_call)
{
    CSingleSession* held = Call(ROUTINE_TALKING);
    CSingleSession* ringing = Call(ROUTINE_RINGING);
    CSingleSession* before = Call(ROUTINE_TALKING);
    CSingleSession* last = Call(ROUTINE_TALKING);
    last->HangUp();
    EXPECT_EQ(sessions.GetFocusedSession(), before);
    // The call that ends next is no longer in front, so the focus has to stay where it is.
    sessions.SetFocusSession(held);
    before->HangUp();
    EXPECT_EQ(sessions.GetFocusedSession(), held);

    last = Call(ROUTINE_TALKING);               // held was in focus before it, and ends first
    held->HangUp();
    CSingleSession* second = Call(ROUTINE_TALKING);
    second->HoldSession(true);
    sessions.SetFocusSession(last);
    // This call now remembers no predecessor. When it ends, the manager has to choose among what
    // is left, and that is the ringing call.
    last->SetLastSessionID(nullptr);
    second->HangUp();
    last->HangUp();
    EXPECT_EQ(sessions.GetFocusedSession(), ringing);
}

TEST_F(Sessions, A_dial_screen_opens_after_the_last_call_if_the_handset_is_still_lifted)
{
    // Set with no delay, so if the dial screen counted as lifting the handset, the hotline would
    // be called within the 10 ms below.
    Set("HotlineNumber", "911");
    Set("HotlineDelay", "0");
    neighbours.lifted = true;
    Call(ROUTINE_TALKING)->HangUp();
    Pass(10);
    ASSERT_TRUE(sessions.GetFocusedSession());
    EXPECT_TRUE(sessions.GetFocusedSession()->IsDialSession()) << "the hotline is called only on lifting the handset";
    sessions.GetFocusedSession()->Close();      // as the user does
    // The handset is still lifted, but a screen that the user closed must not open again.
    Pass(1);
    EXPECT_FALSE(sessions.GetFocusedSession());

    neighbours.page = true;                     // in which the user types
    Call(ROUTINE_TALKING)->HangUp();
    Pass(10);
    EXPECT_FALSE(sessions.GetFocusedSession());
}

TEST_F(Sessions, Calls_orphaned_by_a_killed_phoneui_are_ended_on_the_next_start)
{
    static std::atomic<int> ended;
    // The name is the one under which requests for the first line are delivered, so the hang-up
    // request arrives in this handler.
    chThreadLocal line("app_sipClient0", [](msgObject& msg) {
        if (msg.id == SIP_REQ_HANG_UP)
            ended = static_cast<int>(msg.wParam);
        return 1;
    });
    uCSystemShareHelpergetGlobalObject()->LaunchLocalThread(&line);
    Call(ROUTINE_TALKING);
    // Updating the screen also records which calls are open. End() works from that record, as a
    // new process has no sessions to look at.
    core.UpdateWnd(UPDATE_ALL);
    COrphanedCalls::End();
    // The request crosses to another thread, so the result is waited for. 100 is the id of the
    // first call.
    EXPECT_TRUE(Eventually([] { return ended == 100; }));
    // The thread object is local and has to be stopped before it goes out of scope.
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(&line);
}

TEST_F(Sessions, A_call_cut_off_by_a_restart_of_the_phone_is_logged_once)
{
    CSingleSession* const talk = Call(ROUTINE_TALKING);
    talk->GetCallInfo()->m_tRemoteInfo = {"5552", "", "pbx"};
    // Stores the open talk, as a phone cut off in the middle of a call would have done.
    core.UpdateWnd(UPDATE_ALL);
    CallLog_RegisterMessage();                  // the next phoneui reads what is on the disk
    // The first start logs the call and clears what was stored, so the second finds nothing to
    // log.
    for (int starts = 0; starts < 2; ++starts) {
        Told();
        COrphanedCalls::Log();
        EXPECT_EQ(Told({"log"}), starts == 0 ? List{"log 1 user0 5552"} : List{});
    }
    EXPECT_EQ(configParser_GetConfigString("RedialNumber"), "5552");
    // A call that ends normally leaves no stored talk after the next update, so a later start does
    // not log it again.
    talk->HangUp();
    core.UpdateWnd(UPDATE_ALL);
    EXPECT_TRUE(CallLog_GetTalks().empty());
}

TEST_F(Sessions, The_end_of_a_call_releases_all_its_transfer_targets)
{
    CSingleSession* sponsor = Call(ROUTINE_TALKING);
    CSingleSession* followers[] = {Call(ROUTINE_CONNECTING), Call(ROUTINE_CONNECTING)};
    // Both followers hang on the same sponsor. If its end released just one of them, the other
    // would stay in a transfer with a call that no longer exists.
    for (CSingleSession* follower : followers)
        sponsor->SetFollowSession(SPONSOR_TRAN, follower);
    sponsor->HangUp();
    for (CSingleSession* follower : followers)
        EXPECT_FALSE(follower->InTransfer());
}

TEST_F(Sessions, Only_the_new_call_remains_after_a_far_end_transfer)
{
    CSingleSession* call = Call(ROUTINE_TALKING);
    Sip(PHONE_MSG_CALL_BE_TRANSFERED, call, 200, sipua_user_info_t{"Dora", "1009", "pbx"});
    // The transferred call is hidden but still open, so one visible session is left. It goes when
    // the far end finishes it, and then the full count is 1 too.
    ASSERT_EQ(sessions.GetSessionListSize(true), 1);
    EXPECT_NE(sessions.GetFocusedSession(), call);
    Sip(PHONE_MSG_CALL_FINISHED, call);
    ASSERT_EQ(sessions.GetSessionListSize(false), 1);
    EXPECT_TRUE(sessions.GetFocusedSession()->GetSessionByCallID(200));
    EXPECT_FALSE(sessions.GetFocusedSession()->IsHide());
}

TEST_F(Sessions, When_one_party_leaves_a_conference_the_other_call_gets_the_focus)
{
    CSingleSession* parties[] = {Call(ROUTINE_TALKING), Call(ROUTINE_TALKING)};
    ASSERT_TRUE(sessions.EstablishLocalConf(parties[1]));
    // Both parties are hidden behind the conference, which is the one visible session.
    EXPECT_EQ(sessions.GetSessionListSize(true), 1);
    Sip(PHONE_MSG_CALL_FINISHED, parties[1]);
    // The conference goes with the party that left. Its remaining call is visible again and the
    // sole entry in the list.
    EXPECT_EQ(sessions.GetSessionList(), std::list<CBaseSession*>{parties[0]});
    EXPECT_EQ(sessions.GetFocusedSession(), parties[0]);
}

TEST_F(Sessions, Mute_obeys_its_setting_but_can_always_be_switched_off)
{
    // Mode -1 toggles, 0 opens the microphone and 1 mutes it. Asking for the present state changes
    // nothing, as the third row shows. A held call ignores the toggle, but force opens the
    // microphone even when the call is held and the setting forbids muting.
    const struct {
        const char* allowed;
        bool held, before;
        int mode;
        bool force, changes;
    } kRows[] = {
        {"1", false, false, -1, false, true},
        {"1", false, true,  -1, false, true},
        {"1", false, true,  1,  false, false},
        {"0", false, false, 1,  false, false},
        {"0", false, true,  -1, false, true},       // the microphone can always be opened again
        {"1", true,  false, -1, false, false},
        {"0", true,  true,  0,  true,  true},
    };
    CSingleSession* call = Call(ROUTINE_TALKING);
    for (const auto& row : kRows) {
        Set("AllowMute", row.allowed);
        call->GetCallInfo()->m_bLocalHold = row.held;
        core.SetMuteStatus(row.before);
        Told();
        EXPECT_EQ(call->SetMute(row.mode, row.force), row.changes);
        // The two flags combine as an exclusive or: a muted phone whose state changes, true and
        // true, must end up unmuted.
        EXPECT_EQ(core.GetMuteStatus(), row.before != row.changes);
        EXPECT_EQ(Told({"voice mute"}).size(), row.changes);
    }
    // The mute state is kept by the core, not by the call, so it would outlive the call if ending
    // did not reset it.
    core.SetMuteStatus(true);
    call->HangUp();
    EXPECT_FALSE(core.GetMuteStatus());         // the next call starts unmuted
}

TEST_F(Sessions, The_call_log_keeps_a_number_that_reaches_the_same_party_again)
{
    // The far end may report another number than the one dialled. The dialled one is kept if it
    // adds something: a server, as in 302@other, or a dialling prefix, as in 00171555 for 0171555.
    // It is also kept for forwarded or anonymous calls. A lone 9 does not count as a match for
    // 0309, so the reported number is logged, as it is for 701. A pickup is logged as received,
    // type 2, and a failed one not at all.
    const struct {
        CALL_TYPE type;
        TALK_CALLOUT_TYPE kind;
        const char* dialled;
        const char* number;
        const char* name;
        bool forwarded, failed;
        const char* logged;
    } kRows[] = {
        {CALL_TYPE_OUT,    CALLOUT_NORMAL, "",    "200", "Bob", false, false, "log 1 user0 200"},
        {CALL_TYPE_OUT,    CALLOUT_NORMAL, "701", "200", "Bob", false, false, "log 1 user0 200"},
        {CALL_TYPE_OUT,    CALLOUT_NORMAL, "302@other", "302", "Bob", false, false, "log 1 user0 302@other"},
        {CALL_TYPE_OUT,    CALLOUT_NORMAL, "00171555", "0171555", "", false, false, "log 1 user0 00171555"},
        {CALL_TYPE_OUT,    CALLOUT_NORMAL, "00171555999", "+49171555999", "Bob", false, false,
         "log 1 user0 00171555999"},
        {CALL_TYPE_OUT,    CALLOUT_NORMAL, "9",   "0309", "Bob", false, false, "log 1 user0 0309"},
        {CALL_TYPE_IN,     CALLOUT_NORMAL, "300", "017", "",    false, false, "log 2 user0 017"},
        {CALL_TYPE_MISSED, CALLOUT_NORMAL, "",    "200", "Bob", false, false, "log 3 user0 200"},
        {CALL_TYPE_OUT,    CALLOUT_PICKUP, "*97", "200", "",    false, false, "log 2 user0 200"},
        {CALL_TYPE_OUT,    CALLOUT_PICKUP, "*97", "*97", "",    false, true,  ""},
        {CALL_TYPE_NONE,   CALLOUT_NORMAL, "",    "200", "Bob", false, false, ""},
        {CALL_TYPE_PARK_NOTIFY, CALLOUT_NORMAL, "", "", "", false, false, "log 6 user0 "},
        {CALL_TYPE_MISSED, CALLOUT_NORMAL, "",    "200", "",    false, false, "log 3 user0 200"},
        {CALL_TYPE_OUT,    CALLOUT_NORMAL, "300", "200", "Bob", true,  false, "log 1 user0 300"},
        {CALL_TYPE_OUT,    CALLOUT_NORMAL, "300", "anonymous", "Anonymous", false, false, "log 1 user0 300"},
    };
    for (const auto& row : kRows) {
        CSingleSession* call = Call(ROUTINE_TALKING);
        CCallInfo& info = *call->GetCallInfo();
        info.m_eCallType = row.type;
        info.m_eCallOutType = row.kind;
        info.m_isForwarded = row.forwarded;
        info.m_bCallFailed = row.failed;
        info.m_tOriginalRemoteInfo.m_strNumber = row.dialled;
        info.m_tRemoteInfo = {row.number, row.name, "pbx"};
        // The entry is written when the call ends, so the information has to be filled in before
        // this.
        call->HangUp();
        EXPECT_EQ(Told({"log"}), *row.logged ? List{row.logged} : List{});
    }
    // The last outgoing rows dialled 300. The number for calling back has moved on from the
    // incoming 017 to the 200 of later rows.
    EXPECT_EQ(configParser_GetConfigString("RedialNumber"), "300");
    EXPECT_EQ(configParser_GetConfigString("CallReturnNumber"), "200");
}

TEST_F(Sessions, The_call_duration_stops_when_the_call_ends)
{
    // Keeps the finished call on the screen for 5 s, so the session still exists when its duration
    // is read 4 s after the end.
    Set("BusytoneDelay", "5");
    CSingleSession* call = Call(ROUTINE_TALKING);
    Pass(3999);
    Sip(PHONE_MSG_CALL_FINISHED, call);
    // Started seconds do not count: 3999 ms is shown as 3 s.
    EXPECT_EQ(call->GetDataToUI().As<DataCallFinished>()->m_strInfo, "00:00:03");
    Pass(4000);
    EXPECT_EQ(call->GetTalkDurationSec(), 3);   // goes into the call log when the screen closes
}

TEST_F(Sessions, A_parked_call_is_logged_with_the_number_from_its_park_notice)
{
    // The notice holds the number, a NUL, the name and a final NUL: 3 + 1 + 3 + 1 = 8 bytes. The
    // length must be given, because as a plain string it would end after 201.
    msgObject notice(CALLPARK_NOTIFY, 0, 1, 8, "201\0Bob");
    core.ProcessCallParkNotifyMsg(notice);
    sessions.ExitAllSession();
    EXPECT_EQ(Told({"log"}), List{"log 6 user0 201"});
}

TEST_F(Sessions, Action_URLs_report_when_the_phone_becomes_busy_or_idle)
{
    const List busy{"url " + std::to_string(AU_IDLE_TO_BUSY)}, idle{"url " + std::to_string(AU_BUSY_TO_IDLE)};
    Call(ROUTINE_PARK_NOTIFY, DataParkNotify());                // does not make the phone busy
    CSingleSession* ringing = Call(ROUTINE_RINGING);
    // A phone that merely rings is not busy yet. The report is due with the first talk.
    EXPECT_EQ(Told({busy[0], idle[0]}), List{});
    CSingleSession* call = Call(ROUTINE_TALKING);
    EXPECT_EQ(Told({busy[0], idle[0]}), busy);
    call->HangUp();
    ringing->HangUp();
    // Two calls have ended since the last look, but the phone became idle once, so there is one
    // report.
    EXPECT_EQ(Told({busy[0], idle[0]}), idle);
}

// Keys

class Key : public LineKey {
public:
    // Stores what the key is told to show, so a test can read it back. The second argument is
    // ignored.
    void LightCtrl(int on, bool) override { light = on; }
    void SetTalkStatus(Dsskey_Status now) override { status = now; }
    // Zero in both fields shows that the key has been released.
    void ProcessUnbindDsskey() override { light = status = 0; }
    int light = 0, status = 0;
};

TEST_F(Sessions, Keys_show_the_state_of_their_call_until_it_ends)
{
    Key line, feature;
    CSingleSession* call = Call(ROUTINE_CONNECTING);
    CDsskeyBindManager& keys = core.Keys();
    // The last argument says whether the key acts as the line key. A call takes one such key, and
    // further keys can be bound to it as features.
    ASSERT_TRUE(keys.AddBinder(call, &line, true));
    EXPECT_FALSE(keys.AddBinder(call, &feature, true));         // the call already has a line key
    ASSERT_TRUE(keys.AddBinder(call, &feature, false));
    EXPECT_EQ(keys.GetSessionByDsskey(&feature), call);

    // The states reach the keys after the call to ProcessAfterBind(), so a little time has to pass
    // before they are compared.
    const auto expect = [&](Dsskey_Status lineStatus, KEY_LIGHT light) {
        keys.ProcessAfterBind(call);
        Pass(1);
        EXPECT_EQ(line.status, lineStatus);
        EXPECT_EQ(feature.light, light);
    };
    expect(KEY_CALL_CONNECTING, KEY_LIGHT_GREEN);
    call->EnterRoutine(ROUTINE_TALKING);
    expect(KEY_CALL_TALKING, KEY_LIGHT_GREEN);
    call->GetCallInfo()->m_bLocalHold = true;
    expect(KEY_CALL_HELD, KEY_LIGHT_GREEN_FLASH2);
    // A hidden call turns off the lamp of the feature key, while the line key goes on showing the
    // hold.
    call->SetHide(true);
    expect(KEY_CALL_HELD, KEY_LIGHT_OFF);
    // Just this key loses its binding. The line key of the same call stays bound until the
    // hang-up, which resets it.
    keys.DeleteBindByDsskey(&feature);          // the user changes the key
    EXPECT_EQ(keys.GetSessionByDsskey(&feature), nullptr);
    EXPECT_EQ(keys.GetSessionByDsskey(&line), call);
    call->HangUp();
    EXPECT_EQ(line.status, 0);
    EXPECT_EQ(keys.GetSessionByDsskey(&line), nullptr);
}

TEST_F(Sessions, On_a_locked_phone_a_line_key_only_resumes_its_call)
{
    Key line;
    CSingleSession* call = Call(ROUTINE_TALKING);
    ASSERT_TRUE(core.Keys().AddBinder(call, &line, true));
    Set("PhoneLock", "1");
    keyGuard_Lock(true);
    // The call is active, so the key would hold it, and that is refused while the phone is locked.
    // Once the call is held, the same key may resume it.
    EXPECT_FALSE(core.OfferKey(&line));
    EXPECT_FALSE(call->IsInHold());
    call->HoldSession(true);
    EXPECT_TRUE(core.OfferKey(&line));
    EXPECT_FALSE(call->IsInHold());
    // The lock is global and would affect later tests.
    keyGuard_Lock(false);
    // Ends the binding while the local key still exists.
    call->HangUp();
}

TEST_F(Sessions, A_line_key_can_hold_its_call_even_at_the_call_limit)
{
    for (const bool isTransferred : {false, true}) {            // by its far end
        Key line;
        CSingleSession* call = Call(ROUTINE_TALKING);
        if (isTransferred)
            Sip(PHONE_MSG_CALL_BE_TRANSFERED, call, 200, sipua_user_info_t{"Target", "300", "pbx"});
        // After a transfer the new call is in front, not the one created above.
        CBaseSession* shown = sessions.GetFocusedSession();
        // Opens calls until none can be added. Holding must therefore not depend on opening
        // another one, such as a dial screen.
        while (sessions.NewSession()) {}
        sessions.SetFocusSession(shown);
        EXPECT_TRUE(shown->ProcessFocusSessionInDsskey(&line)) << isTransferred;
        EXPECT_TRUE(shown->IsInHold()) << isTransferred;
        sessions.ExitAllSession();
    }
}

TEST_F(Sessions, Opening_a_dial_screen_keeps_the_XML_browser_hidden)
{
    for (const TALK_ACTION_TYPE opensDialling : {TALK_ACTION_TRAN, TALK_ACTION_NEWCALL}) {
        CSingleSession* call = Call(ROUTINE_TALKING);
        Told();
        Act(call, opensDialling);
        // Exactly one entry: the browser is not shown even briefly while the dial screen opens.
        EXPECT_EQ(Told({"browser"}), List{"browser hidden"}) << opensDialling;
    }
}

// The manager

TEST_F(Sessions, A_network_cable_unplugged_for_5_seconds_ends_all_calls)
{
    Call(ROUTINE_TALKING);
    const auto cable = [this](uint32_t id) {
        msgObject msg(id, 0, 0);
        core.OnCableMSG(msg);
    };
    cable(MSG_CABLE_DISCONNECTED);
    // One millisecond short of the limit. Plugging the cable in stops the countdown, so the call
    // survives the next 6 s, and the second unplugging has to last the full 5 s again.
    Pass(4999);
    cable(MSG_CABLE_CONNECTED);
    Pass(6000);
    EXPECT_EQ(sessions.GetSessionListSize(false), 1);
    cable(MSG_CABLE_DISCONNECTED);
    Pass(5000);
    EXPECT_EQ(sessions.GetSessionListSize(false), 0);
}

TEST_F(Sessions, Calls_regain_audio_after_the_media_engine_restarts)
{
    // The thread does nothing but exist under the engine's name. The core notices a restart from
    // the thread's end and reappearance.
    const auto start = [] { return msgLaunchCallbackWorkThread("vaServer", [](msgObject&) { return 0; }); };
    chThreadLocal* engine = start();
    const auto startAnew = [&] {
        // Gives the core time to see the running engine first, and later its absence. Without
        // these waits the exchange of threads could go unnoticed.
        Pass(1000);
        // Empties the record, so the result holds just what is sent because of the restart.
        Told();
        uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(engine);
        Pass(1000);
        engine = start();
        Pass(2000);
        return Told({"voice"});
    };
    CSingleSession* call = Call(ROUTINE_CONNECTING);
    Sip(PHONE_MSG_CALL_RINGBACK, call, 1, VOICE_PARAM());       // heard before the answer
    EXPECT_THAT(startAnew(), testing::Contains("voice start 100"));
    Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, VOICE_PARAM());
    call->SetMute(1, false);
    // The new engine knows nothing of the mute, so it is sent again, after the audio has been
    // started.
    EXPECT_EQ(startAnew(), (List{"voice start 100", "voice mute 100 1"}));
    call->HoldSession(true);                    // the audio starts when the call is resumed
    // A held call gets no audio yet, but its mute state is still sent again.
    EXPECT_EQ(startAnew(), List{"voice mute 100 1"});
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(engine);
}

TEST_F(Sessions, Calls_end_when_their_SIP_client_restarts)
{
    const auto start = [] { return msgLaunchCallbackWorkThread("app_sipClient0", [](msgObject&) { return 0; }); };
    chThreadLocal* client = start();
    CSingleSession* talk = Call(ROUTINE_TALKING);
    Call(ROUTINE_CONNECTING);
    // The client has to be seen running before it stops, or its restart could not be told from a
    // first start.
    Pass(1000);
    Told();
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(client);
    client = start();
    Pass(1000);
    EXPECT_FALSE(sessions.Has(talk));
    // The call that was still connecting has ended as well, not just the talk.
    EXPECT_FALSE(sessions.IsSessionExist<CConnectingRoutine>(nullptr, false));
    Pass(10000);
    EXPECT_EQ(sessions.GetSessionListSize(false), 0);
    EXPECT_EQ(Told({"sip"}), List{});           // no request to end them: new calls may have their ids
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(client);
}

TEST_F(Sessions, A_call_placed_by_the_restarted_SIP_client_survives)
{
    const auto start = [] { return msgLaunchCallbackWorkThread("app_sipClient0", [](msgObject&) { return 0; }); };
    chThreadLocal* client = start();
    CSingleSession* talk = Call(ROUTINE_TALKING);
    Pass(1000);
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(client);
    client = start();
    // Placed between the restart and the moment the core notices it, so the core has to tell this
    // call from the older talk, which the old client took with it.
    core.EnterCallOut({"205"}, false, nullptr); // before the restart has been noticed
    Pass(1000);
    EXPECT_FALSE(sessions.Has(talk));
    EXPECT_TRUE(sessions.IsSessionExist<CConnectingRoutine>(nullptr, false));
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(client);
}

TEST_F(Sessions, Screen_updates_during_a_delay_are_merged_into_one)
{
    Call(ROUTINE_TALKING);
    // Lets the first drawing of the call finish, so that it is not counted below.
    Pass(1000);
    core.DelayUpdateUI(200);
    Told();
    core.UpdateWnd(UPDATE_ALL);
    Pass(30);
    core.UpdateWnd(UPDATE_ALL);
    // Together with the 30 ms before, this is 79 ms after the first request. The one drawing comes
    // at 80 ms, which is 50 ms after the second request.
    Pass(49);
    EXPECT_EQ(Told({"screen"}), List{});
    Pass(1);
    EXPECT_EQ(Told({"screen"}), List{"screen CDlgTalkingUI"});
}

TEST_F(Sessions, The_screen_is_drawn_before_a_program_presses_a_key)
{
    Call(ROUTINE_TALKING);
    Pass(1000);
    core.DelayUpdateUI(200);
    Told();
    {
        // While this object exists a user's key press is being handled, and DrawForProgram()
        // leaves the screen alone. The block ends it before the second call.
        const CUserPress press;                 // acts on what the user sees
        core.DrawForProgram();
        EXPECT_EQ(Told({"screen"}), List{});
    }
    // Now the press comes from a program, so the screen is drawn at once. No time passes here, so
    // the delay of 200 ms is cut short.
    core.DrawForProgram();
    EXPECT_EQ(Told({"screen"}), List{"screen CDlgTalkingUI"});
}
