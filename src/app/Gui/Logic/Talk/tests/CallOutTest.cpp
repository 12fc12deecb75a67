#include <sys/stat.h>
#include <functional>
#include "AccountManager.h"
#include "CallFunctions.h"
#include "CallLog.h"
#include "CallTest.h"
#include "Files.h"
#include "Manager/DialRuleController.h"
#include "Routines/TalkRoutine.h"
#include "messages.h"

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::StartsWith;

class CallOut : public CallTest {
protected:
    // SetRules writes into this directory, so it has to exist first. If it is already there, mkdir
    // merely fails, and the result is ignored.
    CallOut() { mkdir("/config/data", 0755); }
    ~CallOut() override
    {
        SetState(0, LINE_REGISTERED);
        SetRules("");
    }
    static void SetState(int line, LINE_STATE state)
    {
        CAccountManager::GetInstance()->GetAccountByAccountId(line)->SetAccountState(state);
    }
    // Both files are written each time, so a call with one argument also clears the blocked
    // numbers. The rules take effect with the reload at the end, which has to follow the writing.
    void SetRules(const std::string& replace, const std::string& block = "")
    {
        WriteText("/config/data/DialPlan.xml", "<dialrule>" + replace + "</dialrule>");
        WriteText("/config/data/DialBlock.xml", "<dialblock>" + block + "</dialblock>");
        core.DialRules().LoadDialRule(DIAL_RULE_ALL);
    }
    // Needs a session in focus, so it has to be read before ExitAllSession.
    const CCallInfo& Placed() const { return *core.Sessions().GetFocusedSession()->GetCallInfoAsSub(); }
    // The addresses that lines were asked to call: "sip0)sip:200@pbx"
    static List Invites()
    {
        // Keeps the account in front of the request and everything from the first closing bracket
        // on; the arguments in between are cut out. As Told empties the log, a second call returns
        // nothing new, and other SIP requests logged so far are gone too.
        List invites;
        for (const std::string& line : Told({"sip"}))
            if (const size_t call = line.find(" invite("); call != std::string::npos)
                invites.push_back(line.substr(0, call) + line.substr(line.find(')')));
        return invites;
    }
};

TEST_F(CallOut, Redial_repeats_the_number_as_dialled_not_as_the_dial_plan_rewrote_it)
{
    // The rule turns 0170 into 00170. If the rewritten number were stored for redial, the second
    // round would apply the rule again and call 000170.
    SetRules("<Data Prefix='0(x.)' Replace='00$1'/>");
    std::string number = "0170";
    for (int times = 0; times < 2; ++times) {
        Told();
        core.EnterCallOut({number, "", 0}, false, nullptr);
        EXPECT_THAT(Invites(), ElementsAre("sip0)sip:00170@pbx"));
        core.Sessions().ExitAllSession();
        number = configParser_GetConfigString("RedialNumber");
    }
}

TEST_F(CallOut, Redial_uses_the_same_line_and_server)
{
    CAccount& second = *CAccountManager::GetInstance()->GetAccountByAccountId(1);
    second.SetServerName("other");
    core.EnterCallOut({"200", "", 1}, false, nullptr);
    for (const bool dials : {false, true}) {
        core.Sessions().ExitAllSession();
        Told();
        if (dials) {
            core.EnterDialUI("7", 0, CALLOUT_NORMAL);           // the first press replaces the typed number
            for (int times = 0; times < 2; ++times)
                core.ProcessAction(core.Sessions().GetFocusedSessionID(), {TALK_ACTION_REDIAL, 0, 0, nullptr});
        } else {
            core.Redial();
        }
        EXPECT_THAT(Invites(), ElementsAre("sip1)sip:200@other"));
    }
    second.SetServerName("pbx");
}

TEST_F(CallOut, Headset_redial_is_ignored_during_a_call)
{
    // The message goes to this singleton and not to the fixture's core, so the talk that blocks
    // the redial has to be created among the singleton's sessions, and these have to be ended here
    // as well.
    CTalklogicManager& phone = *CTalklogicManager::GetInstance();          // receives the headset's request
    for (const char* last : {"200", "112"}) {
        for (const bool talks : {true, false}) {
            Set("RedialNumber", last);
            if (talks) {
                CSingleSession* const talk = phone.Sessions().NewSession();
                talk->GetCallInfo()->m_pSipAccount = CAccountManager::GetInstance()->GetAccountByAccountId(0);
                talk->EnterRoutine(ROUTINE_TALKING);
                phone.Sessions().SetFocusSession(talk);
            }
            Told();
            msgObject redial(PHONE_MSG_BT_REDIAL, 0, 0);
            talk_ProcessPhoneMsg(redial);
            // One request is expected when idle and none during a talk. The number 112 shows that
            // even an emergency number is not redialled into a running call.
            EXPECT_EQ(Invites().size(), !talks) << last;
            phone.Sessions().ExitAllSession();
        }
    }
}

// On the servers of the two lines, 302 is a different party.
TEST_F(CallOut, A_stored_number_is_called_on_its_own_server_unless_the_user_chose_another_line)
{
    // The same party is stored for redial, for call return and as a history entry. Each way of
    // calling then differs only in where it finds the party, and one expected address fits them
    // all except the typed number.
    Set("RedialNumber", "302");
    Set("RedialUser", "user1");
    Set("RedialServer", "other");
    Set("CallReturnNumber", "302");
    Set("CallReturnUser", "user1");
    Set("CallReturnServer", "other");
    CallLogAddItemData former;
    former.remoteNumber = "302";
    former.localUser = "user1";
    former.localServer = "other";
    BLFKey key("302", 1);
    // A key press goes to the session in focus if there is one, otherwise it starts a call from
    // idle. The last row of kLines opens a dial screen first, so both paths are covered.
    const auto pressKey = [&] {
        return core.Sessions().GetFocusedSession() ? core.OfferKey(&key) : core.CallOutByDsskey(&key, false, "");
    };
    const struct {
        const char* name;
        std::function<bool()> call;
    } kWays[] = {
        {"key", pressKey},
        {"contact", [&] { return core.EnterCallOut({"302", "", 1}, false, nullptr); }},
        {"history", [&] { return core.EnterCallOut(CallLog_PartyOf(former), false, nullptr); }},
        {"redial", [&] { return core.Redial(); }},
        {"call return", [&] { return core.EnterCallOut(LastCaller(), false, nullptr); }},
        {"typed", [&] { return core.EnterCallOut({"302"}, false, nullptr); }},
    };
    const struct {
        const char* name;
        LINE_STATE state;
        const char *user, *server;
        bool otherIsChosen;
        const char* invite;
    } kLines[] = {
        {"works", LINE_REGISTERED, "user1", "other", false, "sip1)sip:302@other"},
        {"has failed", LINE_FAILED, "user1", "other", false, "sip0)sip:302@other"},
        {"is switched off", LINE_DISABLED, "user1", "other", false, "sip0)sip:302@other"},
        {"has another number", LINE_REGISTERED, "user9", "other", false, "sip1)sip:302@other"},
        {"has been emptied", LINE_DISABLED, "", "", false, "sip0)sip:302@other"},
        {"is not the one whose key was pressed", LINE_REGISTERED, "user1", "other", true, "sip0)sip:302@pbx"},
    };
    CAccount& second = *CAccountManager::GetInstance()->GetAccountByAccountId(1);
    // The key and the contact name just the line, not its server. Once the line has been emptied,
    // this setting is what still tells that their 302 belongs to other.
    SetLine("AccountLastServer", 1, "other");
    SetLine("AccountUserName", 0, "user1");                     // the same name at the other server
    for (const auto& line : kLines) {
        SetState(1, line.state);
        SetLine("AccountUserName", 1, line.user);
        second.SetServerName(line.server);
        for (const auto& way : kWays) {
            if (line.otherIsChosen) {
                core.EnterDialUI(0);
                InFocus()->GetCallInfo()->m_bLineChosen = true;
            }
            Told();
            EXPECT_TRUE(way.call());
            const std::string typed = "sip0)sip:302@pbx";
            EXPECT_THAT(Invites(), ElementsAre(std::string(way.name) == "typed" ? typed : line.invite))
                << way.name << ", the line " << line.name;
            core.Sessions().ExitAllSession();
        }
    }
    SetState(1, LINE_REGISTERED);
    second.SetServerName("pbx");
}

// A typed number may be an external one: another line must not call it on the server of the failed line.
TEST_F(CallOut, A_typed_number_is_called_on_the_server_of_the_line_in_use)
{
    CAccount& second = *CAccountManager::GetInstance()->GetAccountByAccountId(1);
    second.SetServerName("other");
    const std::string typed = "0171";
    for (const TALK_ACTION_TYPE beside : {TALK_ACTION_NEWCALL, TALK_ACTION_TRAN, TALK_ACTION_CONF}) {
        CSingleSession* talk = Call(ROUTINE_TALKING);
        SetState(0, LINE_FAILED);
        Act(talk, beside);
        // The action before has moved the focus to a new session, so its id is fetched here
        // instead of using talk. The later SEND has no target of its own and calls the text
        // entered now.
        core.ProcessAction(core.Sessions().GetFocusedSessionID(), {TALK_ACTION_TEXT_CHANGE, 0, 0, &typed});
        Told();
        core.ProcessAction(core.Sessions().GetFocusedSessionID(), {TALK_ACTION_SEND, 0, 0, nullptr});
        EXPECT_THAT(Invites(), ElementsAre("sip1)sip:0171@other")) << beside;
        core.Sessions().ExitAllSession();
        SetState(0, LINE_REGISTERED);
    }
    second.SetServerName("pbx");
}

TEST_F(CallOut, Calls_from_the_history_return_to_the_original_line_once_it_works_again)
{
    CAccount& second = *CAccountManager::GetInstance()->GetAccountByAccountId(1);
    second.SetServerName("other");
    CallLogAddItemData former;                  // on the first line, while the second had failed
    former.remoteNumber = "302@other";
    former.localUser = "user0";
    former.localServer = "pbx";
    core.EnterCallOut(CallLog_PartyOf(former), false, nullptr);
    EXPECT_THAT(Invites(), ElementsAre("sip1)sip:302@other"));
    second.SetServerName("pbx");
}

TEST_F(CallOut, Redial_and_call_return_keep_the_stored_server_address)
{
    CAccountManager::GetInstance()->GetAccountByAccountId(1)->SetServerName("other");
    for (const std::string key : {"CallReturn", "Redial"}) {
        Set((key + "Number").c_str(), "302");
        Set((key + "User").c_str(), "user1");
        Set((key + "Server").c_str(), "10.20.0.5");
    }
    for (const DialTarget& party : {LastCaller(), LastDialled()}) {
        core.EnterCallOut(party, false, nullptr);
        EXPECT_THAT(Invites(), ElementsAre("sip1)sip:302@10.20.0.5"));
        core.Sessions().ExitAllSession();
    }
    CAccountManager::GetInstance()->GetAccountByAccountId(1)->SetServerName("pbx");
}

TEST_F(CallOut, Redial_uses_the_line_whose_key_was_pressed_unless_it_has_failed)
{
    CAccount& second = *CAccountManager::GetInstance()->GetAccountByAccountId(1);
    second.SetServerName("other");
    LineKey key;
    const struct {
        ROUTINE_STATE state;
        LINE_STATE line;
        const char* invite;
    } kRows[] = {
        {ROUTINE_TALKING, LINE_REGISTERED, "sip0)sip:0171@pbx"},
        {ROUTINE_PARK_NOTIFY, LINE_REGISTERED, "sip0)sip:0171@pbx"},
        {ROUTINE_TALKING, LINE_FAILED, "sip1)sip:0171@other"},
    };
    for (const auto& row : kRows) {
        Set("RedialNumber", "0171");
        Set("RedialUser", "user1");
        Set("RedialServer", "other");
        CSingleSession* const call = Call(row.state);
        // The line has to fail before the key is pressed, since the press is what would choose it.
        SetState(0, row.line);
        call->ProcessFocusSessionInDsskey(&key);
        Told();
        // The key press can change which session is in focus, so the id is read only after it.
        core.ProcessAction(core.Sessions().GetFocusedSessionID(), {TALK_ACTION_REDIAL, 0, 0, nullptr});
        EXPECT_THAT(Invites(), ElementsAre(row.invite)) << row.state << row.line;
        core.Sessions().ExitAllSession();
    }
    second.SetServerName("pbx");
}

TEST_F(CallOut, An_unauthorised_line_calls_its_authorisation_number_except_for_emergencies)
{
    SetLine("AccountAuthCallSwitch", 0, "1");
    SetLine("AccountAuthCallNumber", 0, "777");
    // The log is not emptied between the two calls, so the check after the loop sees both in
    // order: 200 is exchanged for 777, while 110 goes out unchanged.
    for (const char* number : {"200", "110"}) {
        core.EnterCallOut({number, "", 0}, false, nullptr);
        core.Sessions().ExitAllSession();
    }
    EXPECT_THAT(Invites(), ElementsAre("sip0)sip:777@pbx", "sip0)sip:110@pbx"));
}

TEST_F(CallOut, Each_form_of_number_gets_the_right_line_and_SIP_address)
{
    // Account 6 is the one for direct IP calls. It takes numbers that are IP addresses, and also a
    // plain number when no line is registered. The host is shown only if it differs from the
    // line's server: 200@pbx is shown as 200, but 200@other in full.
    const struct {
        const char* dialled;
        LINE_STATE line;
        const char *invite, *shown;
    } kRows[] = {
        {"200",              LINE_REGISTERED, "sip0)sip:200@pbx", "200"},
        {"200@pbx",          LINE_REGISTERED, "sip0)sip:200@pbx", "200"},
        {"sip:200@other",    LINE_REGISTERED, "sip0)sip:200@other", "200@other"},
        {"192*168*1*20",     LINE_REGISTERED, "sip6)sip:192.168.1.20@192.168.1.20:5060", "192.168.1.20"},
        {"192.168.1.20:5070", LINE_REGISTERED, "sip6)sip:192.168.1.20@192.168.1.20:5070", "192.168.1.20"},
        {"200",              LINE_FAILED,     "sip6)sip:200@pbx", "200"},
    };
    for (const auto& row : kRows) {
        SetState(0, row.line);
        SetState(1, row.line);
        Told();
        EXPECT_TRUE(core.EnterCallOut({row.dialled, "", 0}, false, nullptr));
        EXPECT_THAT(Invites(), ElementsAre(row.invite));
        EXPECT_EQ(Placed().m_tRemoteInfo.m_strNumber, row.shown);
        // The field is set only when a failed line had to be replaced. An IP address goes to
        // account 6 as a matter of course and leaves it null.
        EXPECT_EQ(Placed().m_pChosenAccount != nullptr, row.line == LINE_FAILED);
        core.Sessions().ExitAllSession();
    }
    SetState(1, LINE_REGISTERED);
}

TEST_F(CallOut, A_failed_line_is_replaced_by_another_unless_the_user_chose_it)
{
    const struct {
        const char* number;
        bool chosen;
        const char* invite;
    } kRows[] = {
        {"200", false, "sip1)sip:200@pbx"}, {"200", true, "sip6)sip:200@pbx"}, {"110", true, "sip1)sip:110@pbx"}};
    for (const auto& row : kRows) {
        SetState(0, LINE_REGISTERED);
        core.EnterDialUI(0);
        CSingleSession* dial = InFocus();
        dial->GetCallInfo()->m_bLineChosen = row.chosen;
        // The line fails only after the dial screen has been opened on it, so the replacement has
        // to happen on sending.
        SetState(0, LINE_FAILED);
        Told();
        const DialTarget target{row.number, ""};
        Act(dial, TALK_ACTION_SEND, 0, &target);
        EXPECT_THAT(Invites(), ElementsAre(row.invite));
        core.Sessions().ExitAllSession();
    }
}

TEST_F(CallOut, Only_emergency_calls_go_out_when_no_line_works)
{
    Set("EnableDirectIPCall", "0");
    SetState(0, LINE_FAILED);
    SetState(1, LINE_FAILED);
    for (const bool emergency : {true, false}) {
        const DialTarget target{emergency ? "110" : "200", ""};
        core.EnterDialUI(0);
        CSingleSession* dial = InFocus();
        ASSERT_TRUE(dial->IsDialSession());
        Told();
        Act(dial, TALK_ACTION_SEND, 0, &target);
        EXPECT_EQ(Invites(), emergency ? List{"sip0)sip:110@pbx"} : List{});
        // A refused call ends its session instead of returning to the dial screen, so each round
        // opens a new one.
        EXPECT_EQ(StateOf(dial), emergency ? ROUTINE_CONNECTING : ROUTINE_FINISHED);
        core.Sessions().ExitAllSession();
    }
    SetState(0, LINE_REGISTERED);
    SetState(1, LINE_REGISTERED);
}

TEST_F(CallOut, The_dial_plan_applies_to_all_but_emergency_numbers)
{
    SetRules("<Data Prefix='9(x.)' Replace='$1'/><Data Prefix='9.' Replace='0'/>"
             "<Data Prefix='5' Replace='55' LineID='2'/><Data Prefix='110' Replace='111'/>"
             "<Data Prefix='7' Replace=''/>"
             "<Data Prefix='+4940(x.)' Replace='$1'/><Data Prefix='+49(x.)' Replace='0$1'/>"
             "<Data Prefix='(+43)(.)' Replace='$2'/>",
             "<data rule='0900.'/><data rule='*1x'/><data rule='110'/><data rule='9666'/>"
             "<data rule='+41.'/><data rule='+49180.'/>");
    // Blocking looks at the number both as dialled and as rewritten: 9666 is refused although it
    // would become 666, and 90900123 because it becomes 0900123. The number is cleaned before the
    // rules see it, so +49 (0)40-12 is matched as +494012 and gives 12. For 110 both the
    // replacement and the block are skipped.
    const struct {
        const char* dialled;
        int line;
        const char* invite;                     // null: the dial plan forbids the call
    } kRows[] = {
        {"9123", 0, "sip0)sip:123@pbx"}, {"9", 0, "sip0)sip:0@pbx"}, {"7", 0, "sip0)sip:7@pbx"},
        {"5", 0, "sip0)sip:5@pbx"},      {"5", 1, "sip1)sip:55@pbx"},
        {"110", 0, "sip0)sip:110@pbx"},  {"0900", 0, nullptr},       {"90900123", 0, nullptr},
        {"*12", 0, nullptr},             {"112", 0, "sip0)sip:112@pbx"},
        {"9666", 0, nullptr},
        {"+4930", 0, "sip0)sip:030@pbx"}, {"+431", 0, "sip0)sip:1@pbx"}, {"+4144", 0, nullptr},
        {"+49 (0)30", 0, "sip0)sip:030@pbx"}, {"+49 (0)40-12", 0, "sip0)sip:12@pbx"}, {"+49 (0)180-1", 0, nullptr},
    };
    for (const auto& row : kRows) {
        Told();
        core.EnterCallOut({row.dialled, "", row.line}, false, nullptr);
        EXPECT_EQ(Invites(), row.invite ? List{row.invite} : List{}) << row.dialled;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(CallOut, A_blocked_number_stays_blocked_when_another_line_takes_over)
{
    CAccount& second = *CAccountManager::GetInstance()->GetAccountByAccountId(1);
    // 0900 has the length that can receive the area code. As 0100900 it would no longer fit the
    // blocking rule, so the number has to be compared as typed.
    Set("AreaCode", "010");
    Set("AreaCodeMinLen", "4");
    Set("AreaCodeMaxLen", "4");
    SetRules("", "<data rule='0900' lines='1'/>");
    second.SetServerName("other");
    for (const LINE_STATE state : {LINE_REGISTERED, LINE_FAILED}) {
        SetState(0, state);
        Told();
        core.EnterCallOut({"0900", "", 0}, false, nullptr);
        EXPECT_THAT(Invites(), IsEmpty()) << state;
        core.Sessions().ExitAllSession();
    }
    second.SetServerName("pbx");
}

TEST_F(CallOut, The_area_code_is_prefixed_to_numbers_of_the_configured_length)
{
    Set("AreaCode", "010");
    Set("AreaCodeMinLen", "3");
    Set("AreaCodeMaxLen", "4");
    Set("AreaCodeAccount", "1");
    SetRules("<Data Prefix='444' Replace='555'/>");
    // A number changed by a dial rule, such as 444, gets no area code, nor does one with a letter,
    // a star or a plus. The comma is not counted: 22,22 has four digits and is prefixed, although
    // 22 alone is too short.
    for (const auto& [number, expected] : {std::pair("22", "22"), {"222", "010222"}, {"2222", "0102222"},
                                           {"22222", "22222"}, {"444", "555"}, {"*972", "*972"},
                                           {"+431", "+431"}, {"anna", "anna"}, {"22b", "22b"},
                                           {"22,22", "01022,22"}}) {
        std::string called = number;
        core.GetReplaceNumber(called, 0);
        EXPECT_EQ(called, expected);
    }
    std::string otherLine = "222";
    core.GetReplaceNumber(otherLine, 1);
    EXPECT_EQ(otherLine, "222");
}

TEST_F(CallOut, Transfers_apply_the_dial_plan_exactly_once)
{
    Set("SemiAttendedTranSwitch", "0");
    // The result of the first rule fits the second one: 543 becomes 0543, and another pass would
    // make it 00543. A transfer that rewrites a number twice is thus noticed. A full address such
    // as sip:543@branch is not rewritten at all.
    SetRules("<Data Prefix='5(xx)' Replace='05$1'/><Data Prefix='0(xx+)' Replace='00$1'/>"
             "<Data Prefix='110' Replace='1'/>");
    const CAccount& line = *CAccountManager::GetInstance()->GetAccountByAccountId(0);
    EXPECT_EQ(core.AddressFor("110", line, "pbx"), "sip:110@pbx") << "emergency number";
    for (const auto& [typed, called] :
         {std::pair("543", ")sip:0543@pbx"), {"sip:543@branch", ")sip:543@branch"}, {"600", ")sip:600@pbx"}}) {
        // One round calls the target first and transfers from that second call, the other names
        // the target directly. The number takes different paths but has to arrive in the same
        // form.
        for (const bool asksFirst : {false, true}) {
            auto* const talk = routineOf<CTalkRoutine>(Call(ROUTINE_TALKING));
            if (asksFirst) {
                talk->EstablishAttendedSession(typed);
                Act(InFocus(), TALK_ACTION_TRAN);
            } else {
                EXPECT_TRUE(talk->BlindTransfer(typed));
            }
            Pass(1000);
            EXPECT_THAT(Told({"sip0 transfer"}), ElementsAre(HasSubstr(called))) << typed;
            core.Sessions().ExitAllSession();
        }
    }
}

TEST_F(CallOut, The_ban_on_international_forwarding_ignores_the_outside_line_prefix)
{
    const sipua_ext_user_info_t caller{};
    Set("ForwardInternationalEnable", "0");
    SetRules("<Data Prefix='0(xx+)' Replace='00$1'/>");         // the first 0 is for an outside line
    // The rule turns 0171 into 00171, which then looks like an international number, yet it has to
    // be forwarded. 0044171 is international as typed and is refused, so the ban has to judge the
    // number before it is rewritten.
    const DialTarget outside{"0171", ""}, abroad{"0044171", ""};
    for (const DialTarget* party : {&outside, &abroad})
        Act(Call(ROUTINE_RINGING, &caller), TALK_ACTION_SEND, 0, party);
    EXPECT_THAT(Told({"sip0 forward"}), ElementsAre(EndsWith(")00171")));
}

// For typed and selected numbers, on lines with different dial plans.
TEST_F(CallOut, Calls_transfers_and_manual_forwards_resolve_a_number_to_the_same_address)
{
    SetRules("<Data Prefix='5(xx)' Replace='05$1' LineID='1'/><Data Prefix='5(xx)' Replace='95$1' LineID='2'/>");
    CAccount& second = *CAccountManager::GetInstance()->GetAccountByAccountId(1);
    second.SetServerName("other");
    const struct {
        DialTarget party;
        LINE_STATE other;
        const char* address;
    } kRows[] = {
        {{"543"},               LINE_REGISTERED, "sip:0543@pbx"},
        {{"543", "", 1},        LINE_REGISTERED, "sip:9543@other"},
        {{"543", "", 1},        LINE_FAILED,     "sip:9543@other"},
        {{"5-43"},              LINE_REGISTERED, "sip:0543@pbx"},
        {{"*97"},               LINE_REGISTERED, "sip:*97@pbx"},
        {{"543@branch"},        LINE_REGISTERED, "sip:543@branch"},
        {{"sip:543@10*0*0*1"},  LINE_REGISTERED, "sip:543@10.0.0.1"},
        {{"10*0*0*1"},          LINE_REGISTERED, "sip:10.0.0.1@10.0.0.1:5060"},
        {{"10.0.0.1:5070"},     LINE_REGISTERED, "sip:10.0.0.1@10.0.0.1:5070"},
    };
    const sipua_ext_user_info_t caller{};
    const struct {
        const char *name, *request;
        std::function<void(const DialTarget&)> begin;
    } kWays[] = {
        {"call", " invite(", [&](const DialTarget& party) { core.EnterCallOut(party, false, nullptr); }},
        {"transfer", " transfer(", [&](const DialTarget& party) {
            // The first action opens the dial screen beside the talk. The second one is sent to
            // that screen, now in focus, and carries the party.
            Act(Call(ROUTINE_TALKING), TALK_ACTION_TRAN);
            Act(InFocus(), TALK_ACTION_TRAN, 0, &party);
            Pass(1000);
        }},
        {"forward", " forward(", [&](const DialTarget& party) {
            Act(Call(ROUTINE_RINGING, &caller), TALK_ACTION_SEND, 0, &party);
        }},
    };
    for (const auto& row : kRows) {
        SetState(1, row.other);
        for (const auto& way : kWays) {
            Told();
            way.begin(row.party);
            // Only the address is compared, not the account. A request may carry a bare number,
            // which is completed with pbx as the server would do it. If the expected request is
            // missing, the address stays empty and the comparison fails.
            std::string address;
            for (const std::string& line : Told({"sip"}))
                if (line.find(way.request) != std::string::npos)
                    address = FormatSIPNumber(line.substr(line.find(')') + 1), "pbx");      // the server adds its name
            EXPECT_EQ(address, row.address) << way.name << " " << row.party.strNumber;
            core.Sessions().ExitAllSession();
        }
    }
    SetState(1, LINE_REGISTERED);
    second.SetServerName("pbx");
}

TEST_F(CallOut, A_transfer_works_when_its_target_was_called_without_a_registered_line)
{
    Set("SemiAttendedTranSwitch", "0");
    SetRules("<Data Prefix='0(xx+)' Replace='00$1'/>");
    auto* const talk = routineOf<CTalkRoutine>(Call(ROUTINE_TALKING));
    // The talk keeps the account it was begun on, while the call to 043 has to go out without a
    // registered line. The transfer still has to be requested on sip0, with the rule applied once:
    // 0043 and not 00043.
    SetState(0, LINE_FAILED);
    SetState(1, LINE_FAILED);
    talk->EstablishAttendedSession("043");
    Act(InFocus(), TALK_ACTION_TRAN);
    Pass(1000);
    EXPECT_THAT(Told({"sip0 transfer"}), ElementsAre(HasSubstr(")sip:0043@pbx")));
    SetState(0, LINE_REGISTERED);
    SetState(1, LINE_REGISTERED);
}

TEST_F(CallOut, The_transfer_notice_shows_the_plain_number_and_hides_passwords)
{
    Set("SemiAttendedTranSwitch", "0");
    Set("EnablePSWDial", "1");
    Set("PSWDialPrefix", "*21");
    Set("PSWDialLength", "4");
    // With the prefix *21 and a length of 4, the digits 1234 are hidden and *211234 is shown as
    // *21****. The notice also leaves out the sip: and the host that the request itself contains.
    for (const auto& [typed, shown] : {std::pair("600", "600"), {"*211234", "*21****"}}) {
        CSingleSession* const call = Call(ROUTINE_TALKING);
        routineOf<CTalkRoutine>(call)->EstablishAttendedSession(typed);
        Act(InFocus(), TALK_ACTION_TRAN);
        Pass(1000);
        Told();
        Sip(PHONE_MSG_TRANSFER_RESULT, call);
        EXPECT_THAT(Told({"news"}), ElementsAre(std::string("news Transferred to ") + shown));
        core.Sessions().ExitAllSession();
    }
}

TEST_F(CallOut, Numbers_can_be_called_and_transferred_to_during_a_direct_IP_call)
{
    std::string number = "600";
    for (const TALK_ACTION_TYPE way : {TALK_ACTION_NEWCALL, TALK_ACTION_CONF, TALK_ACTION_TRAN}) {
        CSingleSession* const call = Call(ROUTINE_TALKING);
        call->GetCallInfo()->m_pSipAccount = CAccountManager::GetInstance()->GetDirectIPAccount();
        Act(call, way);
        CSingleSession* const dial = InFocus();
        Act(dial, TALK_ACTION_TEXT_CHANGE, 0, &number);
        neighbours.input = number;
        Act(dial, TALK_ACTION_SEND);
        EXPECT_THAT(Invites(), ElementsAre("sip0)sip:600@pbx"));
        if (way == TALK_ACTION_TRAN) {
            Sip(PHONE_MSG_CALL_RINGBACK, dial);
            Act(dial, TALK_ACTION_TRAN);
            EXPECT_THAT(Told({"sip6 transfer"}), ElementsAre(EndsWith(")sip:600@pbx")));
            Sip(PHONE_MSG_TRANSFER_RESULT, call, 1);
            EXPECT_THAT(Told({"sip"}), ElementsAre(StartsWith("sip0 hang up("))) << "otherwise 600 would keep ringing";
            EXPECT_TRUE(routineOf<CTalkRoutine>(call)->BlindTransfer(number));
            EXPECT_THAT(Told({"sip6 transfer"}), ElementsAre(EndsWith(")sip:600@pbx")));
        }
        core.Sessions().ExitAllSession();
    }
}

TEST_F(CallOut, Complete_rules_in_a_truncated_dial_now_file_still_apply)
{
    // The file breaks off inside the second rule and is never closed. The first rule has to
    // survive that: 1xx fits exactly three digits, so 123 counts and 1234 does not.
    WriteText("/config/data/DialNow.xml", "<dialnow><Data DialNowRule='1xx' LineID='0'/><Data DialNowRule=");
    core.DialRules().LoadDialRule(DIAL_RULE_DIALNOW);
    EXPECT_TRUE(core.DialRules().IsDialNowNumber("123", 0));
    EXPECT_FALSE(core.DialRules().IsDialNowNumber("1234", 0));
}

TEST_F(CallOut, The_SIP_client_gets_all_call_options)
{
    CallOut_Param options;
    options.m_bIntercom = true;
    options.m_iBLFIndex = 3;
    options.m_strLocalNumber = "2001";
    options.m_strCode = "77";
    Told();
    core.EnterCallOut({"200", "", 0}, false, &options);
    const std::string flags = std::to_string(CALL_AV_AUDIO + 0xA4);
    // The options follow the address as parameters separated by semicolons. Their order is part of
    // the check, as the text is compared in one piece.
    EXPECT_THAT(Told({"sip0 invite"}),
                ElementsAre(HasSubstr(flags + ")sip:200@pbx;BLF-Index=3;local_number=2001;code=77")));
}

TEST_F(CallOut, Password_digits_are_masked_and_never_redialled)
{
    Set("EnablePSWDial", "1");
    Set("PSWDialPrefix", "9");
    Set("PSWDialLength", "3");
    Told();
    // The server has to get the full 91234, and the transfer target keeps it too, because a
    // transfer to 9***4 could not work. Only the number and the name on display are masked.
    core.EnterCallOut({"91234", "", 0}, false, nullptr);
    EXPECT_THAT(Invites(), ElementsAre("sip0)sip:91234@pbx"));
    EXPECT_EQ(Placed().m_tRemoteInfo.m_strNumber, "9***4");
    EXPECT_EQ(Placed().m_tRemoteInfo.m_strDisplayName, "9***4");
    EXPECT_EQ(Placed().m_strTransferTarget, "91234");
    const sipua_user_info_t callee{"91234", "91234", "pbx"};    // as the server reports it
    // The server reports the callee with all digits in plain text. The update has to mask them
    // again and must not touch the transfer target.
    Sip(PHONE_MSG_CALLEE_ID, InFocus(), 0, callee);
    EXPECT_EQ(Placed().m_tRemoteInfo.m_strNumber + Placed().m_tRemoteInfo.m_strDisplayName, "9***49***4");
    EXPECT_EQ(Placed().m_strTransferTarget, "91234");
    core.Sessions().ExitAllSession();
    Told();
    core.Redial();                              // the user has to enter the hidden digits again
    // The redial opens a dial screen with just the prefix 9. Sending the masked 9***4 has to call
    // nobody and leave the screen as it was, which the second round confirms.
    for (int times = 0; times < 2; ++times) {
        CSingleSession* const dial = InFocus();
        EXPECT_EQ(dial->GetDataToUI().As<DataDial>()->strNumber, "9");
        const DialTarget former{"9***4"};       // as the dial screen offers it
        Act(dial, TALK_ACTION_SEND, 0, &former);
    }
    EXPECT_THAT(Invites(), IsEmpty());
}

TEST_F(CallOut, A_SIP_address_is_called_at_its_own_host)
{
    // ROUTINE_UNKNOWN stands for having no session at all, so the call starts from idle; in the
    // other round a dial screen is already open. The line is given as -1, and the host other must
    // neither be lost nor replaced by pbx.
    for (const ROUTINE_STATE state : {ROUTINE_UNKNOWN, ROUTINE_DIALING}) {
        if (state != ROUTINE_UNKNOWN)
            Call(state);
        Told();
        core.EnterCallOut({"sip:600@other", "", -1}, false, nullptr);
        EXPECT_THAT(Invites(), ElementsAre("sip0)sip:600@other"));
        core.Sessions().ExitAllSession();
    }
}

TEST_F(CallOut, Redial_keeps_the_port_of_an_IP_address)
{
    // The first round dials and the second redials. If the port were not stored with the address,
    // the redial would go to 5060 instead of 5070.
    for (int times = 0; times < 2; ++times) {
        Told();
        if (times)
            core.Redial();
        else
            core.EnterCallOut({"192.168.1.20:5070", "", 0}, false, nullptr);
        EXPECT_THAT(Invites(), ElementsAre("sip6)sip:192.168.1.20@192.168.1.20:5070"));
        core.Sessions().ExitAllSession();
    }
}

TEST_F(CallOut, A_seventh_call_fails_without_holding_any_other)
{
    for (int i = 0; i < 6; ++i)
        Call(ROUTINE_TALKING);
    Told();
    // The six talks use up the sessions. The refusal has to come before the current talk is put on
    // hold, so no SIP request of any kind may be logged.
    EXPECT_FALSE(core.EnterCallOut({"200", "", 0}, false, nullptr));
    EXPECT_THAT(Told({"sip"}), IsEmpty());
}

// Account ids come as they are, or with 100, 1100 or 10000 added.
TEST_F(CallOut, Other_programs_can_start_calls_by_message)
{
    const struct {
        int account, form;
        std::string text;
        List invites;
    } kRows[] = {
        {1,     1, "200",                                   {"sip1)sip:200@pbx"}},
        {101,   1, "200",                                   {"sip1)sip:200@pbx"}},
        {1101,  1, "200",                                   {"sip1)sip:200@pbx"}},
        {10001, 1, "200",                                   {}},
        {0,     2, "200&local_number=300",                  {"sip0)sip:200@pbx;local_number=300"}},
        {-1,    0, "200@pbx&specify_number=user1",          {"sip1)sip:200@pbx"}},
        {1099,  0, "200&specify_number=user1@pbx",          {"sip1)sip:200@pbx"}},
        {1099,  0, "200&specify_number=gone@other",         {"sip0)sip:200@other"}},
        {0,     1, "sip:200@other",                         {"sip0)sip:200@other"}},
        {0,     1, "",                                      {}},
    };
    for (const auto& row : kRows) {
        Told();
        msgObject msg(PHONE_MSG_MAKE_CALL, row.account, row.form, static_cast<int>(row.text.size()), row.text.data());
        core.ProcessMakeCallMessage(msg);
        EXPECT_EQ(Invites(), row.invites) << row.account << " " << row.text;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(CallOut, A_BLF_key_picks_up_only_while_the_colleagues_phone_rings)
{
    BLFKey key("302");
    key.SetLabel("Eve");
    Set("DPickupCode", "**");
    // The pickup code is set in both rounds, so it does not decide by itself. While the other
    // phone rings, the key picks up and the name says so; during a talk the same key makes an
    // ordinary call to Eve.
    for (const auto& [status, name] : {std::pair(CN_BLF_STATUS_RINGING, "Pickup: Eve"),
                                       std::pair(CN_BLF_STATUS_TALKING, "Eve")}) {
        key.UpdateRemoteStatus(status);
        core.CallOutByDsskey(&key, false, "");
        EXPECT_EQ(core.Sessions().GetFocusedSession()->GetCallInfoAsSub()->m_tRemoteInfo.m_strDisplayName, name);
        core.Sessions().ExitAllSession();
    }
}
