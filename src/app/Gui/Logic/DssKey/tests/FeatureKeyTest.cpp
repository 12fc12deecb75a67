/*
 * Presses feature keys, or changes the state they show, and checks the number, lamp or digits that
 * result. Keys are loaded from short records, while settings, switches such as doNotDisturb, and
 * the lists of lamps and typed digits are shared through KeyTest.
 */
#include "CallInfo.h"
#include "DssKeyBindSession.h"
#include "KeyGuard.h"
#include "KeyTest.h"
#include "SessionManager.h"
#include "UIManager.h"
#include "callcore.h"
#include "configParser.h"

using testing::ElementsAre;

static bool g_isPageInFront = false;            // which gets all keys
void talkLogic_ShowCalls() { g_isPageInFront = false; }

TEST_F(KeyTest, A_voice_mail_key_calls_the_number_of_its_line)
{
    // Both lines get a number, so that a key ignoring its line would be caught with *90.
    Set(configParser_GetAccountConfigName("AccountVoiceMailNumber", 0), "*90");
    Set(configParser_GetAccountConfigName("AccountVoiceMailNumber", 1), "*91");
    LoadKeys({"12|1"});
    EXPECT_EQ(dynamic_cast<CDssKeyBindSession*>(Key(0))->GetCallOutNumber(), "*91");
}

bool UIManager_IsInIdle() { return true; }
void keyGuard_LockNow() {}                      // tells the user that nothing is chosen to lock

TEST_F(KeyTest, A_lock_key_is_handled_even_if_nothing_is_chosen_to_lock)
{
    LoadKeys({"50"});
    EXPECT_TRUE(Key(0)->OnKeyPress());
}

TEST_F(KeyTest, DND_and_forwarding_keys_are_lit_while_their_feature_is_on)
{
    LoadKeys({"5", "2"});
    const auto shown = [&] {
        keys.UpdateDNDLight();
        keys.UpdateFWDLight();
        return lamps[0] + "," + lamps[1];
    };
    doNotDisturb = true;
    EXPECT_EQ(shown(), "green,");
    // Turns one feature off and the other on in a single step, so each lamp must follow its own
    // feature.
    std::swap(doNotDisturb, forwards);
    EXPECT_EQ(shown(), ",green");
    forwards = false;
    EXPECT_EQ(shown(), ",");
}

TEST_F(KeyTest, A_DTMF_key_sends_its_digits_until_the_call_ends)
{
    LoadKeys({"11|0|123"});
    CSessionManager& sessions = *CSessionManager::GetInstance();
    CSingleSession* call = sessions.NewSession();
    call->EnterRoutine(ROUTINE_TALKING);
    sessions.SetFocusSession(call);
    EXPECT_FALSE(Key(0)->OnKeyPress()) << "the call has no audio yet";
    call->GetCallInfo()->m_bTalkStarted = true;
    g_isPageInFront = true;
    EXPECT_TRUE(Key(0)->OnKeyPress());
    // The calls must come to the front before digits are typed, or the page in front would receive
    // them.
    EXPECT_FALSE(g_isPageInFront);
    // Long enough for the first digit but not the second; after the call is closed, a further
    // second must bring neither 2 nor 3.
    Pass(180);
    call->CloseForNextCall();
    Pass(1000);
    EXPECT_THAT(typed, ElementsAre('1'));
}
