/*
 * Checks which account a line key uses, how a call stays tied to its key, what a locked phone lets
 * through and how a shared line is picked up. The doubles for call control record the key or
 * appearance they were given, which shows where a press ended up. Calls are tied to keys through
 * the common bind manager, so each test closes its call before it ends.
 */
#include "AccountManager.h"
#include "CallInfo.h"
#include "DssKeyLine.h"
#include "DsskeyBindManager.h"
#include "KeyGuard.h"
#include "KeyTest.h"
#include "SCAManager.h"
#include "SessionManager.h"
#include "TalkUI.h"
#include "callcore.h"
#include "configParser.h"
#include "keypanel.h"
#include "messages.h"

static bool g_locked = false;
static std::vector<const CDssKey*> g_offered;   // to call control

bool keyGuard_IsLock() { return g_locked; }
void talkUI_Tell(const std::string&) {}

bool talkLogic_OfferKey(CDssKey* key)
{
    g_offered.push_back(key);
    return true;
}

void talkLogic_PlaceEmergencyCall(CDssKeyBindSession* key) { g_offered.push_back(key); }

static int g_joined;                            // appearance of a shared line
// Returns the stored index as a bool, so appearance 0 would count as a failed pick-up.
bool talkLogic_CallOutBySCALine(int, int index) { return g_joined = index; }

TEST_F(KeyTest, A_line_key_for_any_line_uses_the_first_working_line)
{
    const struct {
        LINE_STATE first, second;
        int line;
    } steps[] = {
        {LINE_REGISTERED, LINE_REGISTERED, 0}, {LINE_FAILED, LINE_REGISTERED, 1}, {LINE_FAILED, LINE_FAILED, 1},
        {LINE_REGISTERED, LINE_REGISTERED, 0},
    };
    LoadKeys({"15|-1"});
    auto* key = dynamic_cast<CDssKeyLine*>(Key(0));
    for (const auto& [first, second, line] : steps) {
        CAccountManager::GetInstance()->GetAccountByAccountId(0)->SetAccountState(first);
        CAccountManager::GetInstance()->GetAccountByAccountId(1)->SetAccountState(second);
        key->UpdateLineInfo();
        EXPECT_EQ(key->GetRealAccount(), line) << first << ' ' << second;
    }
}

TEST_F(KeyTest, A_line_key_keeps_its_account_until_its_call_ends_and_shows_a_failed_line)
{
    const auto set = [this](int id, LINE_STATE state) {
        CAccount& account = *CAccountManager::GetInstance()->GetAccountByAccountId(id);
        // Has to be built before the state changes, because it carries the old state.
        msgObject changed(ACCOUNT_STATUS_CHANGED, id, account.GetAccountState());
        account.SetAccountState(state);
        keys.ProcessMessage(changed);
    };
    LoadKeys({"15|-1"});
    auto* key = dynamic_cast<CDssKeyLine*>(Key(0));
    CSingleSession* call = CSessionManager::GetInstance()->NewSession();
    CDsskeyBindManager::GetInstance()->AddBinder(call, key, true);
    set(0, LINE_FAILED);
    EXPECT_EQ(key->GetRealAccount(), 0);
    EXPECT_EQ(key->GetStatus(), LINE_KEY_IN_CALL);
    // Once the call has ended the key may choose again. Account 0 is still down, so it moves to
    // account 1.
    call->CloseForNextCall();
    EXPECT_EQ(key->GetRealAccount(), 1);
    EXPECT_EQ(key->GetStatus(), LINE_KEY_REGISTERED);
    set(1, LINE_FAILED);
    // Neither line works now, and the failure must have reached the screens too. Both accounts are
    // then brought back up, because they outlive this test.
    EXPECT_EQ(states[0], LINE_KEY_FAILED);
    set(0, LINE_REGISTERED);
    set(1, LINE_REGISTERED);
}

TEST_F(KeyTest, A_call_whose_key_is_removed_moves_to_a_visible_line_key)
{
    std::vector<std::string> records(19, "0");
    records[0] = "15|0|2";                      // on each page
    records[1] = records[9] = records[18] = "15|0|0";
    LoadKeys(records);
    CSingleSession* call = CSessionManager::GetInstance()->NewSession();
    CAccount* account = call->GetCallInfo()->m_pSipAccount = CAccountManager::GetInstance()->GetAccountByAccountId(0);
    CDsskeyBindManager& binds = *CDsskeyBindManager::GetInstance();
    binds.AddBinder(call, dynamic_cast<CDssKeyLine*>(Key(1)), true);

    records[1] = "13|0|555";
    WriteKeys("linekey.xml", records);
    // The two bytes of data are 2 and the zero that ends the literal.
    msgObject changed(BROAD_MSG_CONFIG_CHANGE, ST_DSSKEY, DMT_LINEKEY_MODULE, 2, "\2");
    keys.OnConfigChange(changed);
    EXPECT_EQ(binds.GetDsskeyBySession(call, true), Key(0));
    // Key 0 is taken by the call, and the free line keys 9 and 18 must not be offered in its
    // place.
    EXPECT_EQ(keys.GetUnboundLineDsskey(account), nullptr) << "the first key hides the other line keys";
    call->CloseForNextCall();
}

TEST_F(KeyTest, A_locked_phone_accepts_only_emergency_keys_and_the_line_key_of_a_call)
{
    WriteKeys("linekey.xml", {"15|0", "15|1", "13|0|555", "10|0|112", "13|0|112"});
    // The click function takes no manager, so the keys are loaded into the global one and not into
    // the fixture's.
    CDssKeyManager& phone = *GetDsskeyManagerInstance();
    phone.InitModuleKeys();
    auto* line = dynamic_cast<CDssKeyLine*>(phone.GetDsskeyInfoByKeyIndex(0));
    CSingleSession* call = CSessionManager::GetInstance()->NewSession();
    CDsskeyBindManager::GetInstance()->AddBinder(call, line, true);
    inCall = g_locked = true;
    // Key 0 gets through because it holds the call, and key 4 because it dials 112. Key 3 also has
    // 112 but is of type 10, and is refused.
    for (const int key : {0, 1, 2, 3, 4})
        EXPECT_EQ(dsskey_OnDssKeyClick(DSSKEYINFO(DMT_LINEKEY_MODULE, key, -1)), key == 0 || key == 4) << key;
    EXPECT_THAT(g_offered, testing::ElementsAre(line, phone.GetDsskeyInfoByKeyIndex(4)));
    // The fixture does not reset this flag, and later tests would find the phone locked.
    g_locked = false;
    call->CloseForNextCall();
}

TEST_F(KeyTest, A_shared_line_key_picks_up_a_held_call_despite_other_events_on_the_line)
{
    Set(configParser_GetAccountConfigName("AccountBLAType", 0), "1");
    WriteKeys("linekey.xml", {"15|0"});
    CDssKeyManager& phone = *GetDsskeyManagerInstance();
    phone.InitModuleKeys();
    auto* const line = dynamic_cast<CDssKeyLine*>(phone.GetDsskeyInfoByKeyIndex(0));
    const auto report = [](const std::string& text) {
        msgObject told(PHONE_MSG_SCA_CALLSTATUS_INFO, 0, 0, static_cast<int>(text.size()), text.data());
        CSCAManager::GetInstance()->OnStatusInfo(told);
    };
    const auto picksUp = [&](const char* after) {
        // Cleared so that the result of an earlier press cannot satisfy the check.
        g_joined = 0;
        EXPECT_EQ(lamps[0], "red flash 1") << after;
        EXPECT_TRUE(line->OnKeyPress() && g_joined == 2) << after;
    };
    // Appearance 1 comes first but is private, so the press has to skip it and join 2.
    report("appearance-index=1;appearance-state=held-private,appearance-index=2;appearance-state=held");
    picksUp("another call is held privately");

    CSingleSession* const call = CSessionManager::GetInstance()->NewSession();
    call->GetCallInfo()->m_pSipAccount = CAccountManager::GetInstance()->GetAccountByAccountId(0);
    // The phone's own call now takes the held appearance. When it closes, the key must show the
    // held call again and be able to pick it up.
    call->GetCallInfo()->m_iBLAIndex = 2;
    CDsskeyBindManager::GetInstance()->AddBinder(call, line, true);
    report("appearance-index=2;appearance-state=held");
    call->CloseForNextCall();
    picksUp("picking it up has failed");

    // Parking and retrieving a call uses the same lamp, and must not wipe out the held call shown
    // there.
    for (const bool parked : {true, false})
        phone.ProcessCallParkNotif(0, parked);
    picksUp("a parked call has been retrieved");

    phone.ProcessCallParkNotif(0, true);
    // The held call is gone but the parked one is not, so the lamp goes off only after the park is
    // cleared as well.
    report("appearance-index=2;appearance-state=idle");
    EXPECT_EQ(lamps[0], "red flash 1") << "the parked call is still there";
    phone.ProcessCallParkNotif(0, false);
    EXPECT_EQ(lamps[0], "");
}
