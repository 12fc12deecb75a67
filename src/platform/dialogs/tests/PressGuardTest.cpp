/*
 * Checks how long a key drops a user's press after its action has changed. Each row of the table
 * gives a key one action, changes it by itself or during a press, and then tries a press shortly
 * before and exactly at the end of the expected time. The test moves time on through g_ahead
 * instead of waiting.
 */
#include "PressGuard.h"
#include <algorithm>
#include "ScreenTest.h"

constexpr auto ACTS = CPressAction::ACTS, HARMLESS = CPressAction::HARMLESS, ENDS_CALL = CPressAction::ENDS_CALL,
               REJECTS_ALL = CPressAction::REJECTS_ALL;

static bool Counts(CPressGuard& key)
{
    // Lives until the function returns, so AcceptPress runs during a user's press; presses by
    // programs are not held back.
    const CUserPress press;
    return key.AcceptPress();
}

TEST(PressGuard, Ignores_a_press_that_was_meant_for_the_previous_action)
{
    enum Change { BY_ITSELF, BY_THIS_KEY, BY_OTHER_KEY };
    constexpr int kNoCall = -1, kNew = 0, kOld = 60000;         // ms
    // The same change can have several outcomes: from "end 1" to "answer 2" drops presses for 2000
    // ms if the second call is old, but for 500 ms if it is new.
    const struct {
        const char *before, *after;
        CPressAction::Kind kindBefore, kind;
        int age;                                // of the call that the key now acts on
        Change change;
        bool callEnds;
        unsigned dropsFor;                      // ms
    } rows[] = {
        {"hold",    "resume",      ACTS,      ACTS,        kOld,    BY_ITSELF,    false, 500},
        {"hold",    "resume",      ACTS,      ACTS,        kOld,    BY_THIS_KEY,  false, 500},
        {"hold",    "resume",      ACTS,      ACTS,        kOld,    BY_OTHER_KEY, false, 0},
        {"unmute",  "mute",        ACTS,      HARMLESS,    kNoCall, BY_THIS_KEY,  false, 0},
        {"close",   "end 1",       HARMLESS,  ENDS_CALL,   kNew,    BY_OTHER_KEY, false, 0},
        {"end 1",   "end 2",       ENDS_CALL, ENDS_CALL,   kOld,    BY_THIS_KEY,  true,  2000},
        {"end 1",   "end 2",       ENDS_CALL, ENDS_CALL,   kOld,    BY_OTHER_KEY, true,  2000},
        {"end 1",   "reject 2",    ENDS_CALL, ENDS_CALL,   kNew,    BY_OTHER_KEY, true,  0},
        {"end 1",   "answer 2",    ENDS_CALL, ACTS,        kOld,    BY_ITSELF,    true,  2000},
        {"end 1",   "answer 2",    ENDS_CALL, ACTS,        kNew,    BY_ITSELF,    true,  500},
        {"end 1",   "open a line", ENDS_CALL, ACTS,        kNoCall, BY_OTHER_KEY, true,  0},
        {"end 1",   "reject all",  ENDS_CALL, REJECTS_ALL, kNoCall, BY_OTHER_KEY, true,  2000},
        {"end 1",   "reject all",  ENDS_CALL, REJECTS_ALL, kNoCall, BY_ITSELF,    true,  3000},
        {"close",   "reject all",  HARMLESS,  REJECTS_ALL, kNoCall, BY_THIS_KEY,  false, 3000},
        {"close",   "reject all",  HARMLESS,  REJECTS_ALL, kNoCall, BY_OTHER_KEY, false, 0},
    };
    for (const auto& row : rows) {
        CPressGuard key, other;
        // The end of a call is reported to the class, not to one key, so it must be long past
        // before the next row starts.
        g_ahead += kOld;                        // since the row before
        key.SetAction({row.before, row.kindBefore});
        g_ahead += kOld;
        CPressAction action(row.after, row.kind);
        if (row.age != kNoCall)
            action.since = etlGetTickCount() - row.age;
        const auto change = [&] {
            if (row.callEnds)
                CPressGuard::OnCallEnd();
            // The third action comes and goes at the same moment, so the expected time has to hold
            // for a change in two steps too.
            key.SetAction({"in between"});
            key.SetAction(action);
        };
        if (row.change == BY_ITSELF) {
            change();
        } else {
            const CUserPress press;
            CUserPress::SetPressed(row.change == BY_THIS_KEY ? key : other);
            change();
        }
        CPressGuard::OnCallEnd();               // of a call that the key has nothing to do with
        // With 500 this moves on by 400 ms, where the press is still dropped, and the 100 ms below
        // reach the limit. With 0 it adds nothing; max keeps the unsigned subtraction from
        // wrapping.
        g_ahead += std::max(row.dropsFor, 100u) - 100;
        EXPECT_EQ(Counts(key), row.dropsFor == 0) << row.before << ", " << row.after;
        g_ahead += 100;
        EXPECT_TRUE(Counts(key)) << row.before << ", " << row.after;
    }
}
