/*
 * Drives ringing calls through the call core and checks the requests, ringtones, messages and log
 * entries that come out, as well as the focus and the dialogs. A typical test opens a call with
 * Ring(), empties the record with Told(), causes one event through Act(), Sip(), Pass() or a key,
 * and compares what the next Told() returns. Since Told() also clears the record, its position
 * decides which effects are seen. The caller record is shared by the fixture and must be filled
 * before Ring(). Loops end their calls in each round, so the next round again starts with call id
 * 100.
 */
#include <filesystem>
#include "AccountManager.h"
#include "CallTest.h"
#include "DsskeyBindManager.h"
#include "DssKeyBLF.h"
#include "DssKeyLine.h"
#include "Files.h"
#include "InputHook.h"
#include "Routines/RingingRoutine.h"
#include "audiopath.h"
#include "fetch.h"
#include "messageData.h"

using testing::ElementsAre;
using testing::IsEmpty;

class RingingCall : public CallTest {
protected:
    RingingCall() { setText(caller.user, "200"); }

    // Passes the address of the shared caller record, so a test that needs an alert text or answer
    // info sets it first.
    CSingleSession* Ring() { return Call(ROUTINE_RINGING, &caller); }
    // Counts the whole list, including hidden sessions and park notices.
    size_t Calls() const { return core.Sessions().GetSessionList().size(); }

    sipua_ext_user_info_t caller{};
};

TEST_F(RingingCall, Answering_twice_sends_one_answer)
{
    // In seconds. The answer comes at 900 ms and the wait ends at 1400 ms, so the refusal due at
    // 1000 ms falls after the answer and must not happen.
    Set("AutoRefuseTime", "1");
    CSingleSession* call = Ring();
    Pass(900);
    Told();
    Act(call, TALK_ACTION_ANSWER);
    Act(call, TALK_ACTION_ANSWER);
    EXPECT_THAT(Told({"channel", "sip"}), ElementsAre("channel " + std::to_string(CHANNEL_AUTO), "sip0 accept(100,0)"));
    // Sending the answer does not change the state. That takes a confirmation or, as here, some
    // time without one, so tests that need to know at once ask IsAnswered() instead.
    EXPECT_EQ(StateOf(call), ROUTINE_RINGING);
    Pass(500);                                  // the far end does not confirm the answer
    EXPECT_EQ(StateOf(call), ROUTINE_TALKING);
}

TEST_F(RingingCall, Lifting_the_handset_or_pressing_the_headset_key_answers_a_ringing_call)
{
    for (const int key : {PHONE_KEY_OFF_HOOK, PHONE_KEY_EHS_OPEN, PHONE_KEY_EHS_CLOSE}) {
        CSingleSession* call = Ring();
        Told();
        Act(call, TALK_ACTION_KEYPRESS, key);
        EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 accept(100,0)"));
        // Without this the next key would meet two calls, and the new one would not have the id
        // 100.
        core.Sessions().ExitAllSession();
    }
}

TEST_F(RingingCall, Handset_and_speaker_keys_on_an_empty_dial_screen_answer_a_ringing_call)
{
    neighbours.lifted = true;
    for (const int key : {PHONE_KEY_OFF_HOOK, PHONE_KEY_HANDFREE}) {
        // With nothing entered the key answers the ringing call. With 30 entered no answer may be
        // sent, since the user is dialling.
        for (const char* number : {"", "30"}) {
            CSingleSession* dialling = Call(ROUTINE_DIALING);
            Ring();
            // Brings the dial screen back to the front, so that the key is pressed there while the
            // other call rings behind it.
            core.Sessions().SetFocusSession(dialling);
            neighbours.input = number;
            Told();
            Act(dialling, TALK_ACTION_KEYPRESS, key);
            EXPECT_EQ(Told({"sip0 accept"}).size(), *number ? 0u : 1u) << key << " " << number;
            core.Sessions().ExitAllSession();
        }
    }
}

TEST_F(RingingCall, Putting_the_handset_down_reselects_the_device_if_calls_are_ringing_and_held)
{
    // The held call has no active audio, so putting the handset down ends neither call and just
    // the device is chosen again.
    Call(ROUTINE_TALKING)->HoldSession(true);
    CSingleSession* call = Ring();
    Told();
    Act(call, TALK_ACTION_KEYPRESS, PHONE_KEY_ON_HOOK);
    EXPECT_THAT(Told({"channel"}), ElementsAre("channel " + std::to_string(CHANNEL_AUTO)));
}

TEST_F(RingingCall, One_press_of_Answer_takes_a_waiting_call_from_any_call_screen)
{
    for (const char* shown : {"talk", "dial screen", "own call", "far end transfers", "conference"}) {
        SCOPED_TRACE(shown);
        // The first letter of the name selects the set-up: d dials, o waits for an answer, and t,
        // f and c start from a talk, to which f and c add a step below.
        CSingleSession* call = Call(*shown == 'd'   ? ROUTINE_DIALING
                                    : *shown == 'o' ? ROUTINE_CONNECTING
                                                    : ROUTINE_TALKING);
        if (*shown == 'f')
            Sip(PHONE_MSG_CALL_BE_TRANSFERED, call, 200, sipua_user_info_t{"Dora", "1009", "pbx"});
        if (*shown == 'c')
            core.Sessions().EstablishLocalConf(Call(ROUTINE_TALKING));
        // Read after the set-up, because a transfer or a conference puts another session in front
        // than the one created above.
        CBaseSession* inFront = core.Sessions().GetFocusedSession();
        CSingleSession* waiting = Ring();
        core.Sessions().SetFocusSession(inFront);
        Told();
        // The action is addressed to the session in front, not to the waiting call. The waiting
        // call must still be answered, and with a single request.
        core.ProcessAction(inFront->GetSessionID(), {TALK_ACTION_ANSWER, 0, 0, nullptr});
        EXPECT_EQ(Told({"sip0 accept"}).size(), 1u);
        EXPECT_TRUE(waiting->IsFocusedSession());
        core.Sessions().ExitAllSession();
    }
}

TEST_F(RingingCall, A_ringing_call_gets_the_focus_when_an_outgoing_call_ends)
{
    for (const auto& [end, news] : {std::pair(PHONE_MSG_CALL_FAIL, List{"news 300: Busy"}),
                                    std::pair(PHONE_MSG_CALL_FINISHED, List{})}) {          // gives no reason
        CSingleSession* own = Call(ROUTINE_CONNECTING);
        // Supplies the number in the expected news, 300: Busy.
        own->GetCallInfo()->m_tRemoteInfo.m_strNumber = "300";
        CSingleSession* waiting = Ring();
        // The outgoing call must have the focus when it ends, or the check below would prove
        // nothing about the focus moving.
        core.Sessions().SetFocusSession(own);
        Told();
        Sip(end, own, 486);
        EXPECT_TRUE(waiting->IsFocusedSession());
        EXPECT_EQ(Told({"news"}), news);
        core.Sessions().ExitAllSession();
    }
}

TEST_F(RingingCall, The_ring_stops_when_the_caller_hangs_up)
{
    CSingleSession* call = Ring();
    Told();
    Sip(PHONE_MSG_CALL_FINISHED, call);
    // The filter would also match the start of a ringtone, so this checks as well that none
    // follows the stop.
    EXPECT_THAT(Told({"ring"}), ElementsAre("ring stop"));
}

TEST_F(RingingCall, A_call_that_ends_before_it_is_answered_is_logged_as_missed)
{
    for (const uint32_t end : {PHONE_MSG_CALL_FINISHED, PHONE_MSG_CALL_FAIL}) {
        CSingleSession* call = Ring();
        // Marked as an ordinary incoming call, which would be logged with type 2. Ending
        // unanswered has to turn it into a missed one, type 3.
        call->GetCallInfo()->m_eCallType = CALL_TYPE_IN;
        Told();
        Sip(end, call, 487);
        EXPECT_THAT(Told({"log"}), ElementsAre(testing::StartsWith("log 3 ")));
    }
}

TEST_F(RingingCall, Reject_Cancel_and_the_timeout_each_reject_a_ringing_call)
{
    const struct {
        TALK_ACTION_TYPE action;
        unsigned wParam;
    } kRows[] = {{TALK_ACTION_REJECT, 0}, {TALK_ACTION_CANCEL, 0}, {TALK_ACTION_KEYPRESS, PHONE_KEY_CANCEL}};
    for (const auto& row : kRows) {
        CSingleSession* call = Ring();
        Told();
        Act(call, row.action, row.wParam);
        // 486 is the SIP status Busy Here. The same status is expected whether the user rejects,
        // cancels or presses the Cancel key.
        EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 refuse(100,486)")) << row.action;
        EXPECT_EQ(Calls(), 0u);
    }
    for (const char* seconds : {"0", "2"}) {    // until a call that nobody answers is rejected; 0: never
        Set("AutoRefuseTime", seconds);
        Ring();
        // One millisecond past the two seconds of the second round.
        Pass(2001);
        // The comparison is 1 for "0", where the call must still be there, and 0 for "2", where it
        // must be gone.
        EXPECT_EQ(Calls(), *seconds == '0');
        core.Sessions().ExitAllSession();
    }
}

TEST_F(RingingCall, The_ringtone_is_chosen_by_contact_then_call_then_line_then_phone)
{
    const std::string phone = "/phone/resource/sysdata/sound/", distinctive = "/phone/resource/sysdata/ring/";
    // The rows go down the order of choice. A contact file wins; "Default" or no contact leaves it
    // to the call. With AlertInfo at 1 the name is a file in the distinctive directory, with 0 its
    // final digit picks Ring2.wav. A number without a file, 99, falls back to the line, and
    // "common" or a missing line file falls back to the phone's Ring5.wav. MyMelody-1 also ends in
    // a digit but does not select Ring1.wav.
    const struct {
        std::string contact;
        const char* call;
        const char* alertInfo;
        const char* line;
        std::string ring;
    } kRows[] = {
        {phone + "Ring6.wav", "ringtone-2",   "0", "Ring4.wav", phone + "Ring6.wav"},
        {"Default",           "ringtone-2",   "0", "Ring4.wav", phone + "Ring2.wav"},
        {"",                  "Bellcore-dr2", "1", "Ring4.wav", distinctive + "Bellcore-dr2.wav"},
        {"",                  "Bellcore-dr2", "0", "Ring4.wav", phone + "Ring2.wav"},
        {"",                  "ringtone-99",  "0", "Ring4.wav", phone + "Ring4.wav"},
        {"",                  "MyMelody-1",   "0", "common",    phone + "Ring5.wav"},
        {"/gone.wav",         "",             "0", "Gone.wav",  phone + "Ring5.wav"},
    };
    Set("CurrentRing", "Resource:Ring5.wav");
    for (const auto& row : kRows) {
        neighbours.contactRing = row.contact;
        setText(caller.ringInfo, row.call);
        Set("AlertInfo", row.alertInfo);
        SetLine("AccountRingFile", 0, row.line);
        Told();
        CSingleSession* call = Ring();
        EXPECT_THAT(Told({"ring /"}), ElementsAre("ring " + row.ring));
        // Ends the call so that the next row rings alone with its own settings.
        call->HangUp();
    }
}

TEST_F(RingingCall, Ringing_waits_at_most_three_seconds_for_a_ringtone_download)
{
    // This kind of URL makes the call fetch a ringtone before it rings.
    setText(caller.urlKind, "Alert-Info");
    memset(caller.urls, 'x', sizeof caller.urls);               // without a NUL, and no picture behind it
    caller.hasPicture = 1;
    Ring();
    // 2999 ms and then 1 ms more: silence up to the limit, and a ringtone exactly at three seconds
    // although the download has not finished.
    Pass(2999);
    EXPECT_THAT(Told({"ring /"}), IsEmpty());
    Pass(1);
    EXPECT_EQ(Told({"ring /"}).size(), 1u);
    core.Sessions().ExitAllSession();

    // The worker now refuses the task, so no result can come and the call must ring at once,
    // without any Pass().
    neighbours.workerTakes = false;
    Ring();
    EXPECT_EQ(Told({"ring /"}).size(), 1u);
}

TEST_F(RingingCall, The_alert_text_of_a_call_selects_the_configured_ringtone)
{
    const std::string phone = "/phone/resource/sysdata/sound/", user = "/data/userdata/sound/";
    std::filesystem::create_directories(user);
    // A user file with the same name as the one expected for choice 0. Were the user directory
    // searched, the second round would find this file instead of the phone's own Ring1.wav.
    WriteText(user + "Ring1.wav", "not selected by 0");
    Set("CurrentRing", "Resource:Ring5.wav");
    setText(caller.urlKind, "Alert-Info");
    setText(caller.urls, "http://127.0.0.1");
    setText(caller.alertText, "friends");
    for (const auto& [choice, ring] : {std::pair<uint8_t, const char*>(3, "Ring3.wav"), {0, "Ring1.wav"}}) {
        // The text equals the alert text of the caller, which is what links the call to this
        // entry. Choice 3 gives Ring3.wav and choice 0 gives Ring1.wav, not the Ring5.wav set for
        // the phone.
        const dl_ring_cfg friends{0, choice, "friends"};
        dl_set_option(DL_OPTIONS_RING_CFG, &friends);
        CSingleSession* call = Ring();
        Told();
        // The test does the worker's part itself: first the download runs, then its callback
        // reports the end. The ringtone is chosen in that callback, so the record is emptied
        // before these two steps.
        neighbours.download->Exec();
        neighbours.download->GetCallback()->OnTaskActionCallback(neighbours.download);
        EXPECT_THAT(Told({"ring /"}), ElementsAre("ring " + phone + ring));
        call->HangUp();
    }
    // The file lies outside the fixture and would still be there for later tests.
    std::filesystem::remove(user + "Ring1.wav");
}

TEST_F(RingingCall, Moving_the_focus_does_not_stop_the_ring_but_silencing_does)
{
    CSingleSession *first = Ring(), *second = Ring();
    Told();
    core.Sessions().SetFocusSession(first);
    EXPECT_THAT(Told({"ring stop"}), IsEmpty());
    Act(first, TALK_ACTION_IGNORE);
    EXPECT_THAT(Told({"ring"}), ElementsAre("ring stop"));
    // The silence belongs to this call alone, which is why the ringtone starts again when the
    // second call gets the focus.
    EXPECT_TRUE(first->GetDataToUI().As<DataRing>()->m_bSilence);
    core.Sessions().SetFocusSession(second);
    EXPECT_EQ(Told({"ring /"}).size(), 1u);
}

TEST_F(RingingCall, The_answer_info_of_a_call_controls_auto_answer)
{
    // Negative, so they cannot be mistaken for a delay. With kRings the call stays and keeps
    // ringing, with kIsRefused it is gone at the end of the wait.
    constexpr int kRings = -1, kIsRefused = -2;
    // The three columns apply beside none, one and two talking calls. A number is a delay in
    // seconds, so "5" gives 5000 ms, and "0" gives the same 300 ms as "normal". With force the
    // call is answered beside others too. An unknown word leaves the call ringing in every column.
    // The row of nines is too large for a 64-bit integer and gives no delay, yet such a call is
    // still refused beside two others.
    const struct {
        const char* info;
        int alone, second, third;               // ms until the answer
    } kRows[] = {
        {"urgent",                       300,   300,    kIsRefused},
        {"imperious",                    300,   300,    300},
        {"silent",                       100,   kRings, kIsRefused},
        {"normal",                       300,   kRings, kIsRefused},
        {"0",                            300,   kRings, kIsRefused},
        {"5",                            5000,  kRings, kIsRefused},
        {"5;force",                      5000,  5000,   5000},
        {"5;device=headset;force=false", 5000,  kRings, kRings},
        {"5;device=headset;force=true",  5000,  5000,   5000},
        {"5;device=headset",             kRings, kRings, kRings},
        {"sometimes",                    kRings, kRings, kRings},
        {"99999999999999999999",         kRings, kRings, kIsRefused},
    };
    for (const auto& row : kRows) {
        // Grows by one with each column, so the calls opened below match alone, second and third.
        int others = 0;
        for (const int expected : {row.alone, row.second, row.third}) {
            SCOPED_TRACE(std::string(row.info) + " beside " + std::to_string(others));
            for (int i = 0; i < others; ++i)
                Call(ROUTINE_TALKING);
            setText(caller.answerInfo, row.info);
            Ring();
            Told();
            // For a delay of 300 ms this waits 299 ms, expects nothing, and then 1 ms more brings
            // the answer. Without a delay it waits 9099 ms in all, longer than the longest delay
            // in the table.
            Pass(expected > 0 ? expected - 1 : 99);
            EXPECT_THAT(Told({"sip0 accept", "sip0 refuse"}), IsEmpty());
            Pass(expected > 0 ? 1 : 9000);
            EXPECT_EQ(Told({"sip0 accept"}).size(), expected > 0);
            // When the call was refused, just the other calls remain. In the other cases the count
            // is one higher.
            EXPECT_EQ(Calls() == static_cast<size_t>(others), expected == kIsRefused);
            core.Sessions().ExitAllSession();
            ++others;
        }
    }
}

TEST_F(RingingCall, Calls_are_not_auto_answered_while_the_user_places_a_call)
{
    // This text is answered after 300 ms even beside two talks, so here it is the call being
    // placed that prevents the answer.
    setText(caller.answerInfo, "imperious");
    for (const ROUTINE_STATE state : {ROUTINE_DIALING, ROUTINE_CONNECTING}) {
        CSingleSession* placed = Call(state);
        Ring();
        Told();
        Pass(300);
        EXPECT_THAT(Told({"sip"}), IsEmpty());
        placed->HangUp();
        // Once the placed call is gone, the waiting one is announced with its ringtone.
        EXPECT_EQ(Told({"ring /"}).size(), 1u);
        core.Sessions().ExitAllSession();
    }
}

TEST_F(RingingCall, A_call_interrupted_by_auto_answer_resumes_afterwards)
{
    CSingleSession* talk = Call(ROUTINE_TALKING);
    Sip(PHONE_MSG_CALL_ESTABLISHED, talk, 0, VOICE_PARAM());
    setText(caller.answerInfo, "urgent");
    CSingleSession* call = Ring();
    // Covers the 300 ms until the automatic answer and 500 ms in which it may stay unconfirmed. By
    // then the first talk has been put on hold.
    Pass(800);
    EXPECT_TRUE(talk->IsInHold());
    Sip(PHONE_MSG_CALL_FINISHED, call);
    Pass(3000);
    EXPECT_FALSE(talk->IsInHold());
}

TEST_F(RingingCall, Line_auto_answer_applies_only_while_there_is_no_other_call)
{
    SetLine("AccountAutoAnswerSwitch", 0, "1");
    Call(ROUTINE_PARK_NOTIFY, DataParkNotify());                // does not count as a call
    Ring();
    Told();
    Pass(9000);
    // The park notice takes up the first session, so this call has the id 101.
    EXPECT_THAT(Told({"sip0 accept"}), ElementsAre("sip0 accept(101,0)"));
    // The first call has been answered and now counts as another call, so the line setting no
    // longer applies to this one.
    Ring();
    Pass(9000);
    EXPECT_THAT(Told({"sip0 accept"}), IsEmpty());
}

TEST_F(RingingCall, A_ringing_call_can_be_forwarded_but_a_transfer_recall_cannot)
{
    const DialTarget target{"300", ""};
    CSingleSession* call = Ring();
    // Takes the account away and keeps it for restoring below. Without an account the call cannot
    // be forwarded, and it has to stay open.
    CAccount* line = std::exchange(call->GetCallInfo()->m_pSipAccount, nullptr);
    Act(call, TALK_ACTION_SEND, 0, &target);
    EXPECT_EQ(Calls(), 1u) << "without a line";
    call->GetCallInfo()->m_pSipAccount = line;
    Told();
    Act(call, TALK_ACTION_SEND, 0, &target);
    EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 forward(100,0)300"));
    // Forwarding ends the call on this phone at once, without waiting for the far end.
    EXPECT_EQ(Calls(), 0u);

    call = Call(ROUTINE_RECALL);
    Act(call, TALK_ACTION_FORWARD);
    Act(call, TALK_ACTION_SEND, 0, &target);
    // The request for the forward screen is ignored, so the ringing dialog is still shown and the
    // number sent from it has no effect.
    EXPECT_EQ(call->GetDlgName(), "CDlgRingingUI");
    EXPECT_EQ(Calls(), 1u) << "it is answered already";
    Told();
    // 200 is the id of the new call that the transfer would bring. It is hung up, so it does not
    // go on without a session.
    Sip(PHONE_MSG_CALL_BE_TRANSFERED, call, 200, sipua_user_info_t{"", "301", "pbx"});
    EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 hang up(200,0)")) << "its far end cannot transfer it either";
}

TEST_F(RingingCall, A_BLF_key_forwards_a_ringing_call_unless_it_can_pick_up_another)
{
    BLFKey key("302", 1);
    Set("DPickupCode", "**");
    CAccount* line = CAccountManager::GetInstance()->GetAccountByAccountId(1);
    CSingleSession* call = Ring();
    key.UpdateRemoteStatus(CN_BLF_STATUS_RINGING);
    Told();
    // False passes the key on, so that its own function, picking up the call at 302, can follow.
    // Nothing may have been sent by then.
    EXPECT_FALSE(routineOf<CRingingRoutine>(call)->ProcessBLF(&key));
    EXPECT_THAT(Told({"sip"}), IsEmpty());
    Set("DPickupCode", "");                     // so the key cannot pick up calls
    line->SetServerName("branch");              // on which 302 is another party
    neighbours.parties = {{"302", "Ben"}};
    EXPECT_TRUE(routineOf<CRingingRoutine>(call)->ProcessBLF(&key));
    // The server differs from that of the call, so the plain number would reach the wrong party
    // and the full address is sent. The news shows the name found for 302.
    EXPECT_THAT(Told({"sip", "news"}), ElementsAre("sip0 forward(100,0)sip:302@branch", "news Forwarded to Ben"));
    // The account comes from a singleton that outlives this test, so its server name is put back.
    line->SetServerName("pbx");
}

TEST_F(RingingCall, The_callers_BLF_key_answers_on_any_line_of_the_same_server)
{
    for (const int line : {0, 1, -1}) {
        BLFKey key("200", line);
        CSingleSession* call = Ring();
        call->GetCallInfo()->m_tRemoteInfo.m_strNumber = "200";
        Told();
        EXPECT_TRUE(routineOf<CRingingRoutine>(call)->ProcessBLF(&key));
        EXPECT_THAT(Told({"sip"}), ElementsAre("sip0 accept(100,0)")) << line;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(RingingCall, The_callers_BLF_key_answers_even_if_bound_to_another_call)
{
    BLFKey key("302");
    CSingleSession* held = Call(ROUTINE_TALKING);
    // Bound to the held call, the key would normally act on that one. The caller's number has to
    // take precedence.
    core.Keys().AddBinder(held, &key, false);
    CSingleSession* call = Ring();
    call->GetCallInfo()->m_tRemoteInfo.m_strNumber = "302";
    core.Sessions().SetFocusSession(call);
    Told();
    EXPECT_TRUE(core.OfferKey(&key));
    EXPECT_TRUE(routineOf<CRingingRoutine>(call)->IsAnswered());
    // Answering leaves the binding as it was, so the key still belongs to the held call.
    EXPECT_EQ(core.Keys().GetSessionByDsskey(&key), held);
    core.Sessions().ExitAllSession();
}

TEST_F(RingingCall, The_BLF_key_of_a_second_caller_answers_unless_a_forward_target_is_being_entered)
{
    for (const bool entersTarget : {false, true}) {
        BLFKey key("302");
        CSingleSession* call = Ring();
        Ring()->GetCallInfo()->m_tRemoteInfo.m_strNumber = "302";
        // Puts the first caller in front, so the key's number belongs to the call behind it.
        core.Sessions().SetFocusSession(call);
        if (entersTarget)
            Act(call, TALK_ACTION_FORWARD);
        Told();
        EXPECT_TRUE(core.OfferKey(&key));
        // While a target is entered, 302 is that target and the first call, 100, goes there.
        // Otherwise the second caller, 101, is answered. Both have the same server, so the plain
        // number is enough.
        EXPECT_THAT(Told({"sip"}), ElementsAre(entersTarget ? "sip0 forward(100,0)302" : "sip0 accept(101,0)"));
        core.Sessions().ExitAllSession();
    }
}

TEST_F(RingingCall, The_callers_BLF_key_answers_from_an_active_call_or_an_empty_dial_screen)
{
    for (const ROUTINE_STATE state : {ROUTINE_TALKING, ROUTINE_DIALING}) {
        BLFKey key("302");
        CSingleSession *shown = Call(state), *call = Ring();
        call->GetCallInfo()->m_tRemoteInfo.m_strNumber = "302";
        core.Sessions().SetFocusSession(shown);
        Told();
        EXPECT_TRUE(core.OfferKey(&key));
        EXPECT_TRUE(routineOf<CRingingRoutine>(call)->IsAnswered());
        if (state == ROUTINE_TALKING)
            EXPECT_TRUE(shown->IsInHold());
        // A talk is held and stays, which makes two calls. The empty dial screen has no further
        // use and closes, which leaves one.
        EXPECT_EQ(Calls(), state == ROUTINE_TALKING ? 2u : 1u) << "the caller is not called back";
        core.Sessions().ExitAllSession();
    }
}

TEST_F(RingingCall, Every_screen_of_a_ringing_call_reports_whether_it_waits_for_an_answer)
{
    // Each action leads to a different dialog of the same ringing call. The flag has to be right
    // in all three, since a screen uses it to tell whether the speaker key answers or ends the
    // call.
    for (const auto& [action, screen] : {std::pair(TALK_ACTION_RESUME_RING, "CDlgRingingUI"),
                                         {TALK_ACTION_FORWARD, "CDlgDialingUI"},
                                         {TALK_ACTION_CALL_INFO, "CDlgACDCallInfo"}}) {
        CSingleSession* call = Ring();
        Act(call, action);
        DataLogic2UI before, after;
        core.GetDataToUI(before);
        // Answers the call. Its state may still be ringing afterwards, but the flag must drop at
        // once.
        Act(call, TALK_ACTION_KEYPRESS, PHONE_KEY_HANDFREE);
        core.GetDataToUI(after);
        EXPECT_EQ(before.strDlgName, screen);
        EXPECT_TRUE(before.waitsForAnswer);
        EXPECT_FALSE(after.waitsForAnswer) << "the key would end it now";
        core.Sessions().ExitAllSession();
    }
}

// A key whose call-out number is its whole value, here a multicast address with its port. The core
// thus gets a number from it and has to see by itself that this is no forward target.
class PagingKey : public CDssKeyLine {
public:
    std::string GetCallOutNumber() const override { return GetValue(); }
};

TEST_F(RingingCall, A_call_cannot_be_forwarded_to_a_paging_group)
{
    KeyOf<PagingKey, DSSKEY_PAGING> key("224.5.6.21:10008");
    CSingleSession* call = Ring();
    Act(call, TALK_ACTION_FORWARD);
    Told();
    // The key is not taken: no request is sent and the call goes on ringing.
    EXPECT_FALSE(core.OfferKey(&key));
    EXPECT_THAT(Told({"sip"}), IsEmpty());
    EXPECT_EQ(Calls(), 1u);
}

// Updates may arrive while a forward target is entered.
TEST_F(RingingCall, Each_dialog_of_a_ringing_call_gets_its_own_kind_of_data)
{
    CSingleSession* call = Ring();
    Act(call, TALK_ACTION_FORWARD);
    EXPECT_EQ(call->GetDlgName(), "CDlgDialingUI");
    // As() gives null for data of another type, so this checks the type and not just that there is
    // data.
    EXPECT_TRUE(call->GetDataToUI().As<DataDial>());
    auto* ringing = routineOf<CRingingRoutine>(call);
    // Tags are found with or without a namespace prefix, and the unknown element b is skipped.
    EXPECT_TRUE(ringing->SetCallCenterInfo("<a><x:ccUserId>Eve</x:ccUserId><b>1</b><waitTime>75</waitTime></a>"));
    ringing->EnterCallInfo();
    EXPECT_EQ(call->GetDlgName(), "CDlgACDCallInfo");
    const auto* info = call->GetDataToUI().As<CallCenterInfo>();
    ASSERT_TRUE(info);
    EXPECT_EQ(info->m_strCCUserId + std::to_string(info->m_iWaitTime), "Eve75");
    // The text holds no queue length, and -1 keeps that apart from an empty queue.
    EXPECT_EQ(info->m_iNumCallsInQueue, -1);
    // Goes back from the call information to the ringing dialog. The call itself is not rejected.
    Act(call, TALK_ACTION_CANCEL);
    EXPECT_TRUE(call->GetDataToUI().As<DataRing>());
}

TEST_F(RingingCall, Call_centre_updates_do_not_close_the_forward_screen)
{
    SetLine("AccountEnableACD", 0, "1");
    Set("EnableACDBroadsoft", "1");
    constexpr int kCallCentre = 2;
    CSingleSession* call = Ring();
    // On the ringing dialog an update opens the call information by itself.
    Sip(PHONE_MSG_CALL_INFORMATION_UPDATE, call, kCallCentre, "<a/>");
    EXPECT_EQ(call->GetDlgName(), "CDlgACDCallInfo");
    Act(call, TALK_ACTION_CANCEL);
    Act(call, TALK_ACTION_FORWARD);
    // The same message again, but now the user is entering a target, so the dialog must stay.
    Sip(PHONE_MSG_CALL_INFORMATION_UPDATE, call, kCallCentre, "<a/>");
    EXPECT_EQ(call->GetDlgName(), "CDlgDialingUI");
}
