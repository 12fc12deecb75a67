// Which voice streams run, whatever the far ends and the user do, and in whichever order the SIP client reports it.
#include <cstring>
#include <functional>
#include <map>
#include <sstream>
#include "CallTest.h"
#include "Sessions/MulticastPage.h"
#include "messages.h"

// A test writes what happens as words. Do turns each word into an action of the user or a message
// that FromSip hands to the core as the SIP client would, and Heard then gives the running voices
// as text to compare. All steps share one media block, so a step that changes it has to put it
// back.
class Voices : public CallTest {
protected:
    Voices()
    {
        strcpy(media.audioRemoteIP, "10.0.0.9");
        Set("BusytoneDelay", "0");
    }

    // With media, the message carries the shared block as it stands at that moment, so a step sets
    // the block up before it calls this. Without media, both size and pointer are zero.
    void FromSip(uint32_t id, int callId, intptr_t lParam, bool withMedia)
    {
        msgObject msg(id, callId, lParam, withMedia ? sizeof media : 0, withMedia ? &media : nullptr);
        core.OnSIPMsg(msg);
    }
    // The first call is 100, the next 101. "refer" transfers the phone to 200, "replace" replaces a call by 300.
    // Capitalised steps are the user's; others begin a call or are messages of the SIP client ("+": with media).
    void Do(const std::string& word, int callId)
    {
        // Acts on whichever session is in focus when the step runs, not on callId. A number
        // written after "Hold", "Resume", "Join" or "Split" would therefore change nothing.
        const auto user = [&](TALK_ACTION_TYPE action) {
            Pass(300);                          // "Hold" ignores faster presses
            core.ProcessDsskeyAction(core.Sessions().GetFocusedSession(), action, 0, 0, nullptr);
        };
        sipua_ext_user_info_t caller{};
        // Built anew for each step because the lambdas hold callId, user and caller by reference.
        // In a static table they would still refer to the variables of the first Do after it had
        // returned. Building the table runs no step; that happens only through the lookup at the
        // end.
        const std::map<std::string, std::function<void()>> kSteps{
            {"dial",     [&] { core.Sessions().HoldAllSession(Call(ROUTINE_CONNECTING)); }},
            {"take",     [&] { Call(ROUTINE_RINGING, &caller), user(TALK_ACTION_ANSWER); }},
            {"Page",     [&] { core.Paging().CallPageOut("All", "224.1.1.2:5000", nullptr); }},
            {"Hold",     [&] { user(TALK_ACTION_HOLD); }},
            {"Resume",   [&] { user(TALK_ACTION_UNHOLD); }},
            {"Join",     [&] { user(TALK_ACTION_CONF); }},
            {"Silence",  [&] { core.Sessions().GetFocusedSession()->FarMute(callId, true); }},
            {"Split",    [&] { user(TALK_ACTION_SPLIT_CONF); }},
            {"tone",     [&] { FromSip(PHONE_MSG_CALL_RINGBACK, callId, 0, false); }},
            {"early",    [&] { FromSip(PHONE_MSG_CALL_RINGBACK, callId, 1, true); }},
            {"preview",  [&] { FromSip(PHONE_MSG_CALL_ESTABLISHED_PREVIEW, callId, 0, true); }},
            {"answer",   [&] { FromSip(PHONE_MSG_CALL_ESTABLISHED, callId, 0, true); }},
            {"hold",     [&] { FromSip(PHONE_MSG_CALL_REMOTE_HOLD, callId, 1, false); }},
            {"release",  [&] { FromSip(PHONE_MSG_CALL_REMOTE_HOLD, callId, 0, false); }},
            {"release+", [&] { FromSip(PHONE_MSG_CALL_REMOTE_HOLD, callId, 0, true); }},
            {"refer",    [&] { FromSip(PHONE_MSG_CALL_BE_TRANSFERED, callId, 200, false); }},
            {"replace",  [&] { FromSip(PHONE_MSG_CALL_REPLACED, callId, 300, false); }},
            {"busy",     [&] { FromSip(PHONE_MSG_CALL_FAIL, callId, 486, false); }},
            {"end",      [&] { FromSip(PHONE_MSG_CALL_FINISHED, callId, 0, false); }},
            {"hold+",    [&] {                  // the holding side only sends
                 // Direction 2 is meant for this one message. It goes back to 0 because later
                 // steps send the same block: in "hold+ 100, release+ 100" the release has to
                 // carry 0, or it would look like another hold.
                 media.audioDirection = 2;
                 FromSip(PHONE_MSG_CALL_REMOTE_HOLD, callId, 1, true);
                 media.audioDirection = 0;
             }},
        };
        // For a word that is not in the table, at throws, so a misspelt step fails the test
        // instead of being skipped.
        kSteps.at(word)();
    }

    VOICE_PARAM media{};
};

// The voices are compared once a row, after its last step. A state in between is covered only
// where a shorter row ends there, as "dial, answer 100, Hold" does for the row that goes on to
// resume. The rows name their first call 100, so the numbering has to start again once the
// sessions of the row before are closed.
TEST_F(Voices, Audio_streams_match_the_state_of_the_calls)
{
    // As the rows show, a plain number is a call with a normal voice stream, round brackets mark
    // one that the far end holds, and square brackets one silenced by FarMute. A call that is both
    // silenced and held is not listed at all. The outgoing page appears as 0, and an empty text
    // means that no voice runs.
    const struct {
        const char *steps, *voices;             // as Heard returns them
    } kRows[] = {
        // Before the answer
        {"dial, tone 100", ""},
        {"dial, early 100", "100"},
        {"dial, early 100, tone 100", "100"},
        {"dial, preview 100", "100"},
        {"dial, early 100, busy 100", ""},
        // Answered
        {"dial, answer 100", "100"},
        {"dial, tone 100, answer 100", "100"},
        {"dial, early 100, answer 100", "100"},
        {"take", ""},
        {"take, answer 100", "100"},
        // On hold, by the user or the far end
        {"dial, answer 100, Hold", ""},
        {"dial, answer 100, Hold, Resume", "100"},
        {"dial, answer 100, hold 100", "(100)"},
        {"dial, answer 100, hold+ 100", "(100)"},
        {"dial, answer 100, hold 100, release 100", "100"},
        {"dial, answer 100, hold+ 100, release+ 100", "100"},
        {"dial, answer 100, hold 100, Hold, release 100", ""},
        {"dial, answer 100, hold 100, Hold, release 100, Resume", "100"},
        {"dial, answer 100, hold 100, Hold, Resume, answer 100", ""},
        {"dial, answer 100, hold 100, Hold, Resume, release 100", "100"},
        // Answered with hold
        {"dial, hold 100, release 100, answer 100", "100"},
        {"dial, hold 100, answer 100, release 100", "100"},
        {"dial, hold+ 100", "(100)"},
        {"dial, hold+ 100, release 100", "100"},
        {"dial, early 100, hold 100", "(100)"},
        {"dial, early 100, hold 100, release 100", "100"},
        // During another call
        {"dial, answer 100, dial", ""},
        {"dial, answer 100, dial, answer 101", "101"},
        {"dial, answer 100, take, answer 101", "101"},
        {"dial, answer 100, dial, answer 101, end 101, Resume", "100"},
        {"dial, answer 100, Page", "0"},
        {"Page, Hold", ""},
        {"Page, Hold, Resume", "0"},
        // Replaced
        {"dial, answer 100, replace 100", "300"},
        {"dial, answer 100, replace 100, answer 300", "300"},
        {"dial, answer 100, Hold, replace 100", ""},
        {"dial, answer 100, Hold, replace 100, Resume", "300"},
        {"dial, early 100, replace 100, answer 300", "300"},
        {"dial, replace 100, answer 300", "300"},
        {"take, replace 100, answer 300", "300"},
        // Transferred by the far end
        {"dial, answer 100, refer 100, tone 200", "100"},
        {"dial, answer 100, refer 100, early 200", "200"},
        {"dial, answer 100, refer 100, answer 200", "200"},
        {"dial, answer 100, refer 100, answer 200, Hold, Resume", "200"},
        {"dial, answer 100, refer 100, answer 200, hold 100", "200"},
        {"dial, answer 100, refer 100, early 200, hold 100, release 100", "100"},
        {"dial, answer 100, refer 100, answer 200, end 100", "200"},
        {"dial, answer 100, Hold, refer 100, end 100, preview 200, answer 200", ""},
        {"dial, answer 100, refer 100, busy 200", "100"},
        {"dial, answer 100, refer 100, early 200, busy 200", "100"},
        {"dial, answer 100, Hold, refer 100, early 200, busy 200", ""},
        {"dial, answer 100, hold 100, refer 100, early 200, busy 200, release 100", "100"},
        // In a conference
        {"dial, answer 100, dial, answer 101, Join", "100 101"},
        {"dial, answer 100, dial, answer 101, Join, Hold", ""},
        {"dial, answer 100, dial, answer 101, Join, Hold, Resume", "100 101"},
        {"dial, answer 100, dial, answer 101, Join, end 100", "101"},
        {"dial, answer 100, dial, answer 101, Join, Split", ""},
        {"dial, answer 100, dial, answer 101, Join, replace 100, answer 300", "101 300"},
        {"dial, answer 100, dial, answer 101, Join, refer 100, early 200, busy 200", "100 101"},
        {"dial, answer 100, dial, answer 101, Join, refer 100, answer 200, end 100", "101 200"},
        {"dial, answer 100, dial, answer 101, Join, refer 100, end 101", "100"},
        {"dial, answer 100, dial, answer 101, Join, refer 100, answer 200, end 101", "200"},
        {"dial, answer 100, dial, answer 101, Join, refer 100, early 200, end 101", "200"},
        {"dial, answer 100, dial, answer 101, Join, hold 100", "(100) 101"},
        {"dial, answer 100, dial, answer 101, Join, hold 100, release 100", "100 101"},
        {"dial, answer 100, dial, answer 101, Join, Silence 100", "[100] 101"},
        {"dial, answer 100, dial, answer 101, Join, Silence 100, hold 100", "101"},
        {"dial, answer 100, dial, answer 101, Join, hold 100, end 101", "(100)"},
        {"dial, answer 100, dial, answer 101, Join, hold 100, end 101, release 100", "100"},
    };
    for (const auto& row : kRows) {
        SCOPED_TRACE(row.steps);
        std::istringstream steps(row.steps);
        // Skipping white space first removes the blank after each comma, which would otherwise
        // become an empty word. "answer 101" gives the word "answer" and the number 101. "dial"
        // has no blank, so find returns npos: the word is the whole step, and npos + 1 wraps to 0,
        // so atoi reads "dial" and gives 0.
        for (std::string step; std::getline(steps >> std::ws, step, ',');)
            Do(step.substr(0, step.find(' ')), atoi(step.substr(step.find(' ') + 1).c_str()));
        EXPECT_EQ(Heard(), row.voices);
        // EXPECT_EQ does not leave the loop, so the sessions are closed after a failed row as
        // well. The second check makes sure that no voice runs on into the next row.
        core.Sessions().ExitAllSession();
        EXPECT_EQ(Heard(), "");
    }
}

// While the conference call is being set up nobody is heard, and its rejection must bring back the
// call that was talking last. That is 101; call 100 was already on hold when the user joined them.
TEST_F(Voices, Audio_returns_when_the_server_rejects_a_conference)
{
    SetLine("AccountConfURI", 0, "conf@pbx");
    SetLine("AccountConfType", 0, "2");
    // "dial" ignores the number, so 100 matters only to "answer". The second call gets its own
    // number below.
    for (const char* step : {"dial", "answer", "dial"})
        Do(step, 100);
    Do("answer", 101);
    Do("Join", 0);
    EXPECT_EQ(Heard(), "");
    // The call to the conference server has a number the test does not choose, so it is taken from
    // the session in focus after the join.
    Do("busy", core.Sessions().GetFocusedSession()->GetCallInfoAsSub()->m_iCallID);
    EXPECT_EQ(Heard(), "101");
}
