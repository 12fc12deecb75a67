#include "CallTest.h"
#include "Routines/AutoRedialManager.h"
#include "messages.h"

static VOICE_PARAM media(int port)
{
    VOICE_PARAM param{};
    param.audioRemotePort = port;
    return param;
}

class OutgoingCall : public CallTest {
protected:
    size_t Calls() const { return core.Sessions().GetSessionList().size(); }
};

TEST_F(OutgoingCall, The_ringback_tone_plays_until_the_far_end_answers)
{
    CSingleSession* call = Call(ROUTINE_CONNECTING);
    Told();
    Sip(PHONE_MSG_CALL_RINGBACK, call);
    EXPECT_EQ(StateOf(call), ROUTINE_RINGBACK);
    EXPECT_EQ(Told({"tone"}), (List{"tone 1"}));
    Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, media(5000));
    EXPECT_EQ(StateOf(call), ROUTINE_TALKING);
    EXPECT_EQ(Told({"voice", "url 16"}), (List{"voice start 100", "url 16"}));
}

TEST_F(OutgoingCall, Cancel_ends_an_outgoing_call_before_it_is_answered)
{
    for (const ROUTINE_STATE state : {ROUTINE_CONNECTING, ROUTINE_RINGBACK}) {
        CSingleSession* call = Call(state);
        Told();
        Act(call, TALK_ACTION_CANCEL);
        EXPECT_EQ(Told({"sip"}), List{"sip0 hang up(100,0)"});
        EXPECT_EQ(Calls(), 0u);
    }
}

// Ring-back messages: 0 and 2 ask for a tone, 1 brings the far end's voice.
TEST_F(OutgoingCall, Early_media_or_a_local_tone_is_heard_before_the_answer)
{
    const struct {
        std::vector<int> messages;
        const char* toneAfterVoice;
        const char* secondVoiceIsTone;
        List heard;
    } kRows[] = {
        {{2},    "0", "0", {"tone 14"}},
        {{0, 1}, "0", "0", {"tone 1", "tone stop -1", "voice start 100"}},
        {{1, 0}, "0", "0", {"voice start 100"}},
        {{1, 0}, "1", "0", {"voice start 100", "voice stop 100", "tone 1"}},
        {{1, 1}, "0", "0", {"voice start 100"}},
        {{1, 1}, "0", "1", {"voice start 100", "voice stop 100", "tone 1"}},
    };
    for (const auto& row : kRows) {
        Set("Deal180After183", row.toneAfterVoice);
        Set("BeChangeSec183to180", row.secondVoiceIsTone);
        CSingleSession* call = Call(ROUTINE_CONNECTING);
        Told();
        for (const int kind : row.messages)
            Sip(PHONE_MSG_CALL_RINGBACK, call, kind, media(5000));
        EXPECT_EQ(Told({"tone", "voice"}), row.heard) << testing::PrintToString(row.messages);
        call->HangUp();
    }
}

TEST_F(OutgoingCall, A_failed_call_shows_the_reason_and_then_closes)
{
    Set("BusytoneDelay", "4");
    CSingleSession* call = Call(ROUTINE_CONNECTING);
    Told();
    Sip(PHONE_MSG_CALL_FAIL, call, 486, "Busy Here");
    EXPECT_EQ(StateOf(call), ROUTINE_FINISHED);
    EXPECT_EQ(call->GetDataToUI().As<DataCallFinished>()->m_strInfo, "Busy");
    EXPECT_EQ(Told({"tone 3", "url 15"}), (List{"url 15", "tone 3"}));
    Pass(3999);
    EXPECT_EQ(Calls(), 1u);
    Pass(1);
    EXPECT_EQ(Calls(), 0u);

    call = Call(ROUTINE_CONNECTING);
    Sip(PHONE_MSG_CALL_FAIL, call, 486, "Busy Here");
    EXPECT_TRUE(Act(call, TALK_ACTION_KEYPRESS, '5')) << "the digit begins the next number";
    CSingleSession* next = InFocus();
    EXPECT_EQ(StateOf(next), ROUTINE_PREDIAL);
    EXPECT_EQ(next->GetDataToUI().As<DataDial>()->strNumber, "5");
    core.Sessions().ExitAllSession();

    Set("BusytoneDelay", "0");
    Set("ForceToPlayBusytone", "0");
    Sip(PHONE_MSG_CALL_FAIL, Call(ROUTINE_CONNECTING), 486);
    EXPECT_EQ(Calls(), 0u);
}

TEST_F(OutgoingCall, Auto_redial_uses_the_dialled_number_not_the_one_from_the_server)
{
    Set("AutoRedialSwitch", "1");
    Set("AutoRedialTimes", "2");
    for (const auto& [number, address] : {std::pair("00200", "sip:00200@pbx"),
                                          {"10.0.0.5:5062", "sip:10.0.0.5@10.0.0.5:5062"}}) {
        core.EnterCallOut({number, "", 0}, false, nullptr);
        CSingleSession* call = InFocus();
        Sip(PHONE_MSG_CALLEE_ID, call, 0, sipua_user_info_t{"", "0200", "pbx"});
        Sip(PHONE_MSG_CALL_FORWARDED, call, 0, sipua_user_info_t{"", "300", "pbx"});
        Sip(PHONE_MSG_CALL_FAIL, call, 486);
        Act(call, TALK_ACTION_AUTO_REDIAL);     // the user agrees
        Told();
        Act(call, TALK_ACTION_AUTO_REDIAL);     // the countdown is over
        EXPECT_THAT(Told({"sip"}), testing::ElementsAre(testing::HasSubstr(address)));
        core.Sessions().ExitAllSession();
    }
}

TEST_F(OutgoingCall, Auto_redial_stops_after_the_configured_attempts)
{
    Set("AutoRedialSwitch", "1");
    Set("AutoRedialTimes", "2");
    CSingleSession* call = Call(ROUTINE_CONNECTING);
    call->GetCallInfo()->m_tRemoteInfo.m_strNumber = "200";
    Sip(PHONE_MSG_CALL_FAIL, call, 486);
    EXPECT_EQ(call->GetDataToUI().As<DataCallFinished>()->m_strInfo, "Busy");
    Act(call, TALK_ACTION_AUTO_REDIAL);         // the user agrees
    for (int tries = 0; tries < 2; ++tries) {
        EXPECT_EQ(StateOf(call), ROUTINE_AUTO_REDIAL);
        Told();
        Act(call, TALK_ACTION_AUTO_REDIAL);     // the countdown is over
        EXPECT_EQ(StateOf(call), ROUTINE_CONNECTING);
        EXPECT_THAT(Told({"sip0 invite"}), testing::ElementsAre(testing::HasSubstr("sip:200@pbx")));
        Sip(PHONE_MSG_CALL_FAIL, call, 486);
    }
    EXPECT_EQ(Calls(), 0u);
    EXPECT_EQ(core.AutoRedial().GetStatus(), AUTOREDIAL_IDLE);

    Sip(PHONE_MSG_CALL_FAIL, Call(ROUTINE_CONNECTING), 486);
    Pass(5000);                                 // nobody answers the question
    EXPECT_EQ(Calls(), 0u);
}

TEST_F(OutgoingCall, A_call_that_failed_on_hold_has_audio_after_auto_redial)
{
    Set("AutoRedialSwitch", "1");
    Set("AutoRedialTimes", "2");
    CSingleSession* call = Call(ROUTINE_TALKING);
    call->GetCallInfo()->m_tRemoteInfo.m_strNumber = "200";
    Act(call, TALK_ACTION_HOLD);
    Sip(PHONE_MSG_CALL_REMOTE_HOLD, call, 1);
    Sip(PHONE_MSG_CALL_FAIL, call, 503);
    Act(call, TALK_ACTION_AUTO_REDIAL);         // the user agrees
    Act(call, TALK_ACTION_AUTO_REDIAL);         // the countdown is over
    Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, VOICE_PARAM());
    EXPECT_TRUE(call->IsInTalking());
}

TEST_F(OutgoingCall, A_call_keeps_its_options_while_it_waits_for_a_shared_line)
{
    SetLine("AccountBLAType", 0, "1");
    BLAConnect_Param wished;
    wished.m_strNumber = "200";
    wished.m_tCallOutParam.m_iBLFIndex = 3;
    for (const bool granted : {true, false}) {
        CSingleSession* call = Call(ROUTINE_CONNECTING);
        call->EnterRoutine(ROUTINE_BLA_CONNECT, wished);
        Told();
        Sip(PHONE_MSG_BLA_SEIZE_LINE, call, granted);
        EXPECT_EQ(StateOf(call), granted ? ROUTINE_CONNECTING : ROUTINE_FINISHED);
        const List invites = Told({"sip0 invite"});
        EXPECT_EQ(invites.size(), granted);
        for (const std::string& invite : invites)
            EXPECT_THAT(invite, testing::HasSubstr("sip:200@pbx;appearance-index=2;BLF-Index=3"));
        call->HangUp();
    }
}

TEST_F(OutgoingCall, A_failed_attempt_to_join_a_shared_line_call_is_not_redialled)
{
    Set("AutoRedialSwitch", "1");
    SetLine("AccountBLAType", 0, "1");
    core.CallOutBySCALine(0, 3);
    CSingleSession* const call = InFocus();
    Sip(PHONE_MSG_BLA_SEIZE_LINE, call, 1);
    Sip(PHONE_MSG_CALL_FAIL, call, 480);
    EXPECT_EQ(StateOf(call), ROUTINE_FINISHED) << "the number is that of the line itself";
}

TEST_F(OutgoingCall, Truncated_messages_do_not_change_the_remote_number)
{
    Set("BusytoneDelay", "4");
    for (const uint32_t id : {PHONE_MSG_CALL_ESTABLISHED_PREVIEW, PHONE_MSG_CALL_RINGBACK, PHONE_MSG_CALL_ESTABLISHED,
                              PHONE_MSG_CALL_FORWARDED, PHONE_MSG_CALL_REPLACED, PHONE_MSG_CALLEE_ID,
                              PHONE_MSG_CALL_FINISHED, PHONE_MSG_CALL_FAIL}) {
        CSingleSession* call = Call(ROUTINE_CONNECTING);
        call->GetCallInfo()->m_tRemoteInfo.m_strNumber = "200";
        Sip(id, call, 2, "short");
        EXPECT_EQ(call->GetCallInfo()->m_tRemoteInfo.m_strNumber, "200");
        call->HangUp();
    }
}

TEST_F(OutgoingCall, A_repeated_report_of_the_same_remote_party_changes_nothing)
{
    sipua_user_info_t bob{"\"Bob\"", "200", "pbx"};
    CCallInfo info;
    EXPECT_TRUE(info.SetRemoteInfo(&bob));
    EXPECT_EQ(info.m_tRemoteInfo.m_strDisplayName, "Bob");
    info.m_tRemoteInfo.m_strDisplayName = "Robert";             // the name in the contacts
    info.m_strTransferTarget = "200";
    EXPECT_FALSE(info.SetRemoteInfo(&bob));
    EXPECT_EQ(info.m_strTransferTarget, "200");
    memset(bob.user, '7', sizeof bob.user);                     // without a NUL
    EXPECT_TRUE(info.SetRemoteInfo(&bob));
    EXPECT_EQ(info.m_tRemoteInfo.m_strNumber, std::string(100, '7'));
    const sipua_user_info_t nobody{"", "", "pbx"};
    EXPECT_FALSE(info.SetRemoteInfo(&nobody));
    EXPECT_EQ(info.m_tRemoteInfo.m_strNumber, std::string(100, '7'));
}
