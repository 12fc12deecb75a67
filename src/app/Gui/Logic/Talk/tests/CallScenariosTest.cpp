// Which numbers are called on which server, and who hears the user: one row for each case, whatever code decides it.
#include <functional>
#include <map>
#include <sstream>
#include "AccountManager.h"
#include "CallTest.h"
#include "DsskeyBindManager.h"
#include "messageData.h"
#include "messages.h"

class CallScenario : public CallTest {
protected:
    CallScenario()
    {
        // The accounts are made once for the whole test program, both on "pbx", so the destructor
        // must take this change back or later tests would see it. The two settings are restored by
        // ~CallTest.
        Line(1)->SetServerName("other");
        Set("IntercomAllowance", "1");
        Set("IntercomBargeSwitch", "1");
        setText(m_media.audioRemoteIP, "10.0.0.9");
    }
    ~CallScenario() override
    {
        core.Sessions().ExitAllSession();
        Line(1)->SetServerName("pbx");
    }
    static CAccount* Line(int id) { return CAccountManager::GetInstance()->GetAccountByAccountId(id); }

    void Play(const std::string& story)
    {
        std::istringstream steps(story);
        // std::ws eats the blank after a comma, so "talks 112, mutes" gives "talks 112" and
        // "mutes". For "mutes" who stays empty, no call matches, and act falls back to the focused
        // session.
        for (std::string step; std::getline(steps >> std::ws, step, ',');) {
            std::istringstream words(step);
            std::string what, who;
            words >> what >> who;
            Do(what, who);
            Pass(400);
            for (const std::string& told : Told({"sip", "voice mute"}))
                Note(told);
        }
    }

    std::string m_called;                       // "112@pbx 110@other"
    // A call counts when it is talking and neither side holds it. Mute is one flag for the whole
    // phone, so it empties the result even for a conference. Numbers come in the order of the
    // session list.
    std::string Hears() const
    {
        std::string hears;
        for (CBaseSession* session : core.Sessions().GetSessionList()) {
            auto* const call = dynamic_cast<CSingleSession*>(session);
            if (call && call->IsInTalking() && !call->IsInHold() && !call->IsInHeld() && !m_isMuted)
                hears += (hears.empty() ? "" : " ") + call->GetCallInfo()->m_tRemoteInfo.m_strNumber;
        }
        return hears;
    }

private:
    void Note(const std::string& told)
    {
        // The message looks like "voice mute 100 1": its last character is the new state, and the
        // call id is not looked at. An invite ends with its address, so "sip:112@pbx" adds
        // "112@pbx" to m_called.
        if (told.compare(0, 10, "voice mute") == 0)
            m_isMuted = told.back() == '1';
        else if (told.find(" invite(") != std::string::npos)
            m_called += (m_called.empty() ? "" : " ") + told.substr(told.find("sip:") + 4);
    }
    // Null when no call has that number. The far end's steps, except "rings" and "intercom", pass
    // the result to Sip, which reads the call id from it, so a story must name a call that exists
    // at that moment.
    CSingleSession* CallOf(const std::string& number) const
    {
        return core.Sessions().FindCall(
            [&](CSingleSession* call) { return call->GetCallInfo()->m_tRemoteInfo.m_strNumber == number; });
    }
    void Ring(const std::string& number, const char* answerInfo)
    {
        sipua_ext_user_info_t caller{};
        setText(caller.user, number);
        setText(caller.server, "pbx");
        setText(caller.answerInfo, answerInfo);
        msgObject msg(PHONE_MSG_CALL_INCOME, ++m_lastId, 0, sizeof caller, &caller);
        core.OnSIPMsg(msg);
    }
    void Do(const std::string& what, const std::string& who)
    {
        // Both are looked up before the step runs. A step that first makes a call or opens the
        // dial screen must look again, as answer and callMarked do: in a first "talks 112", call
        // is still null.
        CSingleSession* const call = CallOf(who);
        CBaseSession* const inFocus = core.Sessions().GetFocusedSession();
        const auto act = [&](TALK_ACTION_TYPE action) {
            core.ProcessDsskeyAction(call ? call : inFocus, action, 0, 0, nullptr);
        };
        // Line -1 leaves the choice open, 0 asks for the first line. The rows show the difference:
        // after "silent", a typed 110 goes on to "other" while a picked 110 stays on "pbx".
        const auto callOut = [&](int line) {
            core.EnterCallOut({who, "", line}, false, nullptr);
            core.UpdateWnd(UPDATE_ALL);
        };
        // talkUI_GetMarked reports a party as long as marked has a number, so it is emptied right
        // after the key; otherwise later steps would still find this contact marked.
        const auto callMarked = [&] {           // a contact, whose number belongs to the first line
            neighbours.marked = {who, "", 0};
            core.ProcessDsskeyAction(core.Sessions().GetFocusedSession(), TALK_ACTION_SEND, 0, 0, nullptr);
            neighbours.marked = {};
        };
        const auto answer = [&] { Sip(PHONE_MSG_CALL_ESTABLISHED, CallOf(who), 0, m_media); };
        // Built anew for each step, since the lambdas refer to the locals above. at() throws for a
        // verb that is not in the map, so a misspelled story fails instead of doing nothing.
        const std::map<std::string, std::function<void()>> steps{
            // The user
            {"types", [&] { callOut(-1); }},
            {"picks", [&] { callOut(0); }},     // from the contacts, where each number has its line
            {"marks", [&] { core.EnterDialUI("", 1, CALLOUT_NORMAL), callMarked(); }},      // on the second line
            {"chooses", [&] { core.EnterDialUI(0), callMarked(); }},            // the line by its key, then the contact
            {"talks", [&] { callOut(-1), answer(); }},
            {"accepts", [&] { act(TALK_ACTION_ANSWER), answer(); }},
            {"mutes", [&] { act(TALK_ACTION_MUTE); }},
            {"holds", [&] { act(TALK_ACTION_HOLD); }},
            {"resumes", [&] { act(TALK_ACTION_UNHOLD); }},
            {"joins", [&] { act(TALK_ACTION_CONF); }},
            {"splits", [&] { act(TALK_ACTION_SPLIT_CONF); }},
            {"drops", [&] { act(TALK_ACTION_CANCEL); }},
            {"keys", [&] { core.PlaceEmergencyCall(&m_colleague), core.UpdateWnd(UPDATE_ALL); }},
            {"presses", [&] { core.Keys().AddBinder(inFocus, &m_lineKey, true), core.OfferKey(&m_lineKey); }},
            // The far end
            {"rings", [&] { Ring(who, ""); }},
            {"intercom", [&] { Ring(who, "0"); }},
            {"answers", answer},
            {"refers", [&] {                    // transfers the phone to 300
                 Sip(PHONE_MSG_CALL_BE_TRANSFERED, call, ++m_lastId, sipua_user_info_t{"", "300", "pbx"});
             }},
            {"replaces", [&] {                  // replaces its call by one with 300
                 Sip(PHONE_MSG_CALL_REPLACED, call, ++m_lastId, sipua_user_info_t{"", "300", "pbx"});
             }},
            {"speaks", [&] { Sip(PHONE_MSG_CALL_ESTABLISHED_PREVIEW, call, 0, m_media); }},        // before the answer
            {"sounds", [&] { Sip(PHONE_MSG_CALL_RINGBACK, call, 1, m_media); }},
            {"connects", [&] { Sip(PHONE_MSG_CALL_ESTABLISHED, call); }},       // media parameters come later
            {"parks", [&] { Sip(PHONE_MSG_CALL_REMOTE_HOLD, call, 1); }},
            {"ends", [&] { Sip(PHONE_MSG_CALL_FINISHED, call); }},
            {"busy", [&] { Sip(PHONE_MSG_CALL_FAIL, call, 486); }},
            {"silent", [&] { Sip(PHONE_MSG_CALL_FAIL, call, 480); }},
            {"error", [&] { Sip(PHONE_MSG_CALL_FAIL, call, 503); }},
        };
        steps.at(what)();
    }

    // Not reset between rows: a voice mute message is what changes it. What ExitAllSession tells
    // at the end of a row stays in the log and is noted after the first step of the next row.
    bool m_isMuted = false;
    VOICE_PARAM m_media{};
    int m_lastId = 5000;
    LineKey m_lineKey;
    // The step "keys" calls this key's number whatever number the story gives, so the rows write
    // "keys 110".
    BLFKey m_colleague{"110", 0};
};

TEST_F(CallScenario, Calls_reach_the_right_server_and_only_the_right_parties_hear_the_user)
{
    // called lists the invites in order, hears the parties at the end of the story; "" means none.
    // In "types 112, error 112, answers 112" the first invite goes to 112@pbx, the error brings a
    // second one to 112@other, and after the answer 112 hears the user. A call that rings in needs
    // no invite, so "rings 110, keys 110, answers 110" expects an empty called.
    const struct { const char *story, *called, *hears; } kRows[] = {
        {"talks 112", "112@pbx", "112"},
        {"types 112, error 112, answers 112", "112@pbx 112@other", "112"},
        {"types 112, sounds 112, error 112, connects 112", "112@pbx 112@other", ""},
        {"types 112, busy 112", "112@pbx", ""},
        {"types 110, silent 110, answers 110", "110@pbx 110@other", "110"},
        {"marks 110", "110@pbx", ""},
        {"chooses 110, silent 110", "110@pbx", ""},
        {"picks 110, error 110", "110@pbx 110@other", ""},
        {"picks 110, silent 110, types 112", "110@pbx 112@pbx", ""},
        {"types 110, silent 110, drops 110, picks 110", "110@pbx 110@other 110@pbx", ""},
        {"types 112, drops 112, types 112", "112@pbx 112@other", ""},
        {"types 112, speaks 112, drops 112, types 112", "112@pbx 112@pbx", ""},
        {"rings 112, types 112", "112@pbx", ""},
        {"rings 112, accepts 112, holds, types 112", "112@pbx", ""},
        {"rings 112, accepts 112, refers 112, answers 300, ends 112, types 112", "112@pbx", ""},
        {"rings 110, accepts 110, holds, types 110", "110@pbx", ""},
        {"keys 110, answers 110", "110@pbx", "110"},
        {"keys 110, answers 110, rings 110, keys 110", "110@pbx", "110"},
        {"keys 110, answers 110, replaces 110, parks 300, keys 110", "110@pbx 110@pbx", ""},
        {"rings 110, keys 110, answers 110", "", "110"},
        {"rings 110, keys 110, answers 110, keys 110", "", "110"},
        {"talks 112, refers 112, answers 300, ends 112, types 112", "112@pbx", "300"},
        {"talks 112, refers 112, answers 300, ends 112, chooses 112", "112@pbx 112@pbx", ""},
        {"talks 112, refers 112, ends 112, types 112, types 112", "112@pbx 112@pbx", ""},
        {"talks 112, refers 112, ends 112, types 112, answers 300, drops 300, types 112", "112@pbx 112@pbx", ""},
        {"talks 112, refers 112, answers 300, ends 112, parks 300, types 112", "112@pbx 112@pbx", ""},
        {"talks 112, parks 112, types 112", "112@pbx", ""},
        {"talks 112, parks 112, refers 112, types 112", "112@pbx 112@pbx", ""},
        {"talks 112, refers 112, sounds 300, types 112", "112@pbx 112@pbx", ""},
        {"talks 112, replaces 112, types 112, parks 300, types 112", "112@pbx 112@pbx", ""},
        {"talks 112, refers 112, silent 300", "112@pbx", "112"},
        {"talks 112, presses", "112@pbx", "112"},
        {"talks 112, refers 112, presses, silent 300", "112@pbx", "112"},
        {"talks 200, talks 112, joins, presses", "200@pbx 112@pbx", "200 112"},
        {"types 110, answers 110, presses", "110@pbx", "110"},
        {"picks 110, answers 110, presses", "110@pbx", ""},
        {"picks 110, answers 110, refers 110, answers 300, ends 110, presses", "110@pbx", ""},
        {"rings 110, accepts 110, presses", "", ""},
        {"talks 112, intercom 200", "112@pbx", "112"},
        {"talks 112, refers 112, answers 300, ends 112, intercom 200", "112@pbx", "300"},
        {"talks 200, talks 112, joins, holds, types 112", "200@pbx 112@pbx", "200 112"},

        {"talks 200, mutes", "200@pbx", ""},
        {"types 200, mutes, answers 200", "200@pbx", ""},
        {"talks 200, mutes, talks 201", "200@pbx 201@pbx", ""},
        {"talks 200, mutes, ends 200, talks 201", "200@pbx 201@pbx", "201"},
        {"talks 200, mutes, rings 110, accepts 110", "200@pbx", ""},
        {"talks 200, mutes, rings 112, accepts 112", "200@pbx", "112"},
        {"talks 200, mutes, talks 112", "200@pbx 112@pbx", "112"},
        {"talks 200, mutes, talks 112, holds, resumes", "200@pbx 112@pbx", "112"},
        {"talks 200, mutes, talks 112, drops 112, resumes 200", "200@pbx 112@pbx", ""},
        {"talks 200, mutes, talks 112, joins", "200@pbx 112@pbx", "200 112"},
        {"talks 200, mutes, talks 112, joins, drops 112", "200@pbx 112@pbx", ""},
        {"talks 200, mutes, talks 112, refers 112, answers 300, ends 112", "200@pbx 112@pbx", "300"},
        {"talks 112, mutes, holds, resumes", "112@pbx", ""},
        {"talks 112, mutes, refers 112, answers 300, ends 112", "112@pbx", ""},
        {"talks 200, talks 112, joins, mutes", "200@pbx 112@pbx", ""},
        {"talks 200, talks 112, joins, mutes, ends 200", "200@pbx 112@pbx", ""},
        {"talks 200, talks 112, joins, mutes, splits, resumes 112", "200@pbx 112@pbx", ""},
    };
    for (const auto& row : kRows) {
        SCOPED_TRACE(row.story);
        m_called.clear();
        Play(row.story);
        EXPECT_EQ(m_called, row.called);
        EXPECT_EQ(Hears(), row.hears);
        // One fixture and one core serve all rows, so nothing may leak into the next. In "types
        // 112, drops 112, types 112" the second call goes to "other" because of the first; the row
        // after it expects its first call on "pbx" again.
        core.Sessions().ExitAllSession();
        Pass(600000);                           // a line's rejection is remembered that long
    }
}
