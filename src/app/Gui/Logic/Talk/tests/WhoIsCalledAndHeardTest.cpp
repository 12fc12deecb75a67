// Who is called where, and who hears the user: one row for each case, whatever decides it.
#include <sstream>
#include "AccountManager.h"
#include "CallTest.h"
#include "DssKeyLine.h"
#include "DsskeyBindManager.h"
#include "messageData.h"
#include "messages.h"

// Play runs a story step by step through Do. Afterwards Called lists the addresses the phone
// dialled, in order, and Hears the far ends that can hear the user at that moment. Steps find
// their call by the number of the far end, so a story needs no call ids.
class Story : public CallTest {
protected:
    Story()
    {
        // Gives the second line a server of its own, so that the address in Called shows the line
        // used: "112@pbx" or "112@other". The account belongs to a singleton that outlives the
        // fixture, which is why the destructor sets the name back.
        Line(1)->SetServerName("other");
        Set("IntercomAllowance", "1");
        Set("IntercomBargeSwitch", "1");
        setText(m_media.audioRemoteIP, "10.0.0.9");
        DssKeyLogicData record;
        record.eDKType = DSSKEY_LINE;
        m_lineKey.InitDssKeyImpl(record);
    }
    ~Story() override
    {
        core.Sessions().ExitAllSession(nullptr);
        Line(1)->SetServerName("pbx");
    }
    static CAccount* Line(int id) { return CAccountManager::GetInstance()->GetAccountByAccountId(id); }

    void Play(const std::string& story)
    {
        std::istringstream steps(story);
        for (std::string step; std::getline(steps >> std::ws, step, ',');) {
            std::istringstream words(step);
            // Stays empty for a step without a number, such as "holds", which then works on the
            // session in focus.
            std::string what, who;
            words >> what >> who;
            Do(what, who);
            // Longer than the 300 after which a press of hold is no longer ignored, so "holds,
            // resumes" counts as two presses. It is also far below the time for which a line's
            // refusal counts, so a refusal lasts through the story.
            Pass(400);
        }
    }
    // "112@pbx 110@other"
    static std::string Called()
    {
        std::string called;
        for (const std::string& told : Told({"sip"})) {
            const size_t address = told.find("sip:");
            // Other messages are told under "sip" too, so only those with this number are taken.
            // From a text ending in "sip:112@pbx" the four characters of "sip:" are skipped, which
            // leaves "112@pbx".
            if (told.find(" 40003(") != std::string::npos)
                called += (called.empty() ? "" : " ") + told.substr(address + 4);
        }
        return called;
    }
    std::string Hears() const
    {
        std::string hears;
        // FindCall serves as a loop here: the lambda returns false for each call, so the search
        // never stops at a match.
        core.Sessions().FindCall([&](CSingleSession* call) {
            // Mute belongs to the phone and not to a call, so while it is on the result is empty,
            // even in a conference.
            if (call->IsInTalking() && !call->IsInHold() && !core.GetMuteStatus())
                hears += (hears.empty() ? "" : " ") + call->GetCallInfo()->m_tRemoteInfo.m_strNumber;
            return false;
        });
        return hears;
    }

private:
    CSingleSession* CallOf(const std::string& number) const
    {
        return core.Sessions().FindCall(
            [&](CSingleSession* call) { return call->GetCallInfo()->m_tRemoteInfo.m_strNumber == number; });
    }
    void Ring(const std::string& number, const char* answerInfo = "")
    {
        sipua_ext_user_info_t caller{};
        setText(caller.user, number);
        setText(caller.server, "pbx");
        setText(caller.answerInfo, answerInfo);
        // The id is raised before use, so the first is 5001. "refers" draws from the same counter,
        // and the counter is not reset between rows, so no id comes up twice in a test.
        msgObject msg(PHONE_MSG_CALL_INCOME, ++m_lastId, 0, sizeof caller, &caller);
        core.OnSIPMsg(msg);
    }
    void Do(const std::string& what, const std::string& who)
    {
        // Looked up before the step runs, so it is null if the step itself creates the call. This
        // is why "talks" goes through Do twice: the "answers" part searches again and finds the
        // call that "types" has just made.
        CSingleSession* const call = CallOf(who);
        CBaseSession* const inFocus = core.Sessions().GetFocusedSession();
        const auto act = [&](CBaseSession* session, TALK_ACTION_TYPE action) {
            core.ProcessDsskeyAction(session, action, 0, 0, nullptr);
        };
        // The code decides whether the phone tries the other line. In the rows, a typed number is
        // called again on "other" after 480 or 503 but not after 486. A number picked with its
        // line moves on after 503 only.
        const auto fail = [&](int code) { Sip(PHONE_MSG_CALL_FAIL, call, code); };
        if (what == "types")
            core.EnterCallOut({who, ""}, false, nullptr), core.UpdateWnd(UPDATE_ALL);
        else if (what == "talks")
            Do("types", who), Do("answers", who);
        else if (what == "picks")               // from the contacts: the number has a line
            core.EnterCallOut({who, "", 0}, false, nullptr), core.UpdateWnd(UPDATE_ALL);
        else if (what == "rings")
            Ring(who);
        else if (what == "intercom")
            Ring(who, "0");
        else if (what == "accepts")
            act(call, TALK_ACTION_ANSWER), Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, m_media);
        else if (what == "answers")
            Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, m_media);
        else if (what == "busy" || what == "silent" || what == "error")
            fail(what == "busy" ? 486 : what == "silent" ? 480 : 503);
        else if (what == "ends")
            Sip(PHONE_MSG_CALL_FINISHED, call);
        else if (what == "refers")              // the phone to 300
            Sip(PHONE_MSG_CALL_BE_TRANSFERED, call, ++m_lastId, sipua_user_info_t{"", "300", "pbx"});
        else if (what == "joins")
            act(inFocus, TALK_ACTION_CONF);
        else if (what == "splits")
            act(inFocus, TALK_ACTION_SPLIT_CONF);
        else if (what == "mutes")
            act(inFocus, TALK_ACTION_MUTE);
        else if (what == "holds")
            act(inFocus, TALK_ACTION_HOLD);
        else if (what == "resumes")
            act(call ? call : inFocus, TALK_ACTION_UNHOLD);
        else if (what == "drops")
            act(call ? call : inFocus, TALK_ACTION_CANCEL);
        else if (what == "presses")             // a line's key
            core.Keys().AddBinder(inFocus, &m_lineKey, true), core.OfferKey(&m_lineKey);
        else
            ADD_FAILURE() << what;
    }

    VOICE_PARAM m_media{};
    int m_lastId = 5000;
    CDssKeyLine m_lineKey;
};

// The first rows are about the line that is used, the rows after the gap about mute. Incoming
// calls do not count as called, so "rings 110, accepts 110, presses" expects no address. Mute
// outlasts a change from 200 to 201, while a new call with 112 lifts it; the user can still mute
// that call afterwards.
TEST_F(Story, Tells_who_is_called_and_who_hears_the_user)
{
    const struct { const char *story, *called, *hears; } kRows[] = {
        {"talks 112", "112@pbx", "112"},
        {"types 112, error 112, answers 112", "112@pbx 112@other", "112"},
        {"types 112, busy 112", "112@pbx", ""},
        {"types 110, silent 110, answers 110", "110@pbx 110@other", "110"},
        {"picks 110, error 110", "110@pbx 110@other", ""},
        {"picks 110, silent 110, types 112", "110@pbx 112@pbx", ""},
        {"types 110, silent 110, drops 110, picks 110", "110@pbx 110@other 110@pbx", ""},
        {"types 112, drops 112, types 112", "112@pbx 112@other", ""},
        {"rings 112, types 112", "112@pbx", ""},
        {"rings 112, accepts 112, holds, types 112", "112@pbx", ""},
        {"rings 110, accepts 110, holds, types 110", "110@pbx", ""},
        {"talks 112, refers 112, answers 300, ends 112, types 112", "112@pbx", "300"},
        {"talks 112, presses", "112@pbx", "112"},
        {"types 110, answers 110, presses", "110@pbx", "110"},
        {"picks 110, answers 110, presses", "110@pbx", ""},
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
        // The result is dropped on purpose: Called must find only the calls of this row, not what
        // was told before it.
        Told();
        Play(row.story);
        EXPECT_EQ(Called(), row.called);
        EXPECT_EQ(Hears(), row.hears);
        core.Sessions().ExitAllSession(nullptr);
        // Without this wait, the 503 in the second row could send the third row's call to "other",
        // where "112@pbx" is expected.
        Pass(600000);                           // for so long a line's refusal counts
    }
}
