#include "CallTest.h"
#include "DeviceLib.h"
#include "InputHook.h"
#include "Routines/TalkRoutine.h"
#include "Sessions/MulticastPage.h"
#include "messageData.h"

class Page : public CallTest {
protected:
    void Listen(int slot, const std::string& address)
    {
        Set("ListenAddress" + std::to_string(slot) + "IPAddress", address);
        core.Paging().InitListenInfo();
    }
    // Pages of the slots 1 to 9 at 224.1.1.SLOT:10000 + SLOT
    void Receive(int slot, bool begins = true, const char* sender = "10.9.8.7")
    {
        PAGING_PARAM_T page{};
        setText(page.remoteIP, "224.1.1." + std::to_string(slot));
        setText(page.senderIP, sender);
        page.remotePort = 10000 + slot;
        msgObject msg(PHONE_MSG_LISTEN_MULTICAST, begins, 0, sizeof page, &page);
        core.Paging().OnListenMsg(msg);
    }
    void ListenToAll()
    {
        for (int slot = 1; slot <= 9; ++slot)
            Listen(slot, "224.1.1." + std::to_string(slot) + ":" + std::to_string(10000 + slot));
        Told();
    }
    static List Pages() { return Told({"page"}); }
};

TEST_F(Page, A_paging_address_is_a_multicast_IP_address_with_a_port)
{
    for (const char* good : {"224.0.0.1:1", "239.255.255.255:65535"})
        EXPECT_TRUE(CMulticastPage::BeMulticastIP(good)) << good;
    for (const char* bad : {"", "224.0.0.1", "224.0.0.1:", "224.0.0.1:65536", "224.0.0.1:1a", "223.0.0.1:1",
                            "240.0.0.1:1", "x:1", "224.0.0.1:99999999999"})
        EXPECT_FALSE(CMulticastPage::BeMulticastIP(bad)) << bad;
}

TEST_F(Page, An_address_in_two_slots_is_listened_to_once)
{
    Listen(3, "224.1.1.1:10000");
    EXPECT_EQ(Told({"listen"}), (List{"listen 224.1.1.1:10000"}));
    Listen(1, "224.1.1.1:10000");
    EXPECT_EQ(Told({"listen"}), (List{}));
    EXPECT_EQ(core.Paging().GetPriorityByIP("224.1.1.1", 10000), 1);
    Listen(1, "224.1.1.2:10000");
    EXPECT_EQ(Told({"listen"}), (List{"listen no more 224.1.1.1:10000", "listen 224.1.1.2:10000"}));
    core.Paging().OnNetworkChange(false);
    EXPECT_EQ(Told({"listen"}), (List{"listen no more 224.1.1.2:10000"}));
}

// The page of a slot interrupts a call or the page of slot 4, or waits until that ends.
TEST_F(Page, A_page_interrupts_only_calls_and_pages_of_lower_priority)
{
    const struct {
        bool overPage;
        const char *callWaiting, *priority, *active;
        int slot;
        bool heard;
    } kRows[] = {
        {false, "1", "3", "1", 3, true},  {false, "1", "3", "1", 5, false}, {false, "0", "3", "1", 2, false},
        {false, "1", "0", "1", 1, false}, {true, "1", "0", "1", 2, true},   {true, "1", "9", "1", 6, false},
        {true, "1", "9", "0", 2, false},
    };
    for (const auto& row : kRows) {
        SCOPED_TRACE(testing::PrintToString(row.slot) + (row.overPage ? " over a page" : " over a call"));
        Set("CallWaitingSwitch", row.callWaiting);
        Set("ReceivePriority", row.priority);
        Set("ReceiveActive", row.active);
        ListenToAll();
        if (row.overPage)
            Receive(4);
        else
            Call(ROUTINE_TALKING);
        CBaseSession* before = core.Sessions().GetFocusedSession();
        Pages();
        Receive(row.slot);
        EXPECT_EQ(core.Sessions().GetFocusedSession() != before, row.heard);
        before->HangUp();
        Pass(1);
        const std::string page = "224.1.1." + std::to_string(row.slot) + ":" + std::to_string(10000 + row.slot);
        EXPECT_THAT(Pages(), testing::Contains("page " + page));
        Receive(row.slot, false);               // its sender has stopped
        EXPECT_TRUE(core.Sessions().GetSessionList().empty());
        EXPECT_THAT(Pages(), testing::Contains("page stop " + page + " 0"));
    }
}

TEST_F(Page, Pages_wait_while_a_call_is_placed_and_during_an_emergency_call)
{
    Set("ReceivePriority", "9");
    ListenToAll();
    for (const ROUTINE_STATE state : {ROUTINE_DIALING, ROUTINE_CONNECTING, ROUTINE_TALKING}) {
        CSingleSession* call = Call(state);
        call->GetCallInfo()->m_emergencyNumber = "110";
        Pages();
        Receive(2);
        EXPECT_THAT(Pages(), testing::IsEmpty()) << state;
        call->HangUp();
        Pass(1);
        EXPECT_THAT(Pages(), testing::Contains("page 224.1.1.2:10002"));
        Receive(2, false);
    }
}

TEST_F(Page, A_page_ends_when_the_network_goes_down)
{
    ListenToAll();
    Receive(2);
    core.Paging().OnNetworkChange(false);
    EXPECT_TRUE(core.Sessions().GetSessionList().empty());
}

// Two pages interrupt a call one after the other, and stop in reverse order.
TEST_F(Page, Interrupted_calls_and_pages_resume_after_a_page)
{
    Set("ReceivePriority", "9");
    Set("ReceiveActive", "1");
    ListenToAll();
    CSingleSession* call = Call(ROUTINE_TALKING);
    Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, VOICE_PARAM());
    Receive(4);
    Receive(2);
    EXPECT_TRUE(call->IsInHold());
    Receive(2, false);
    Pass(1);
    EXPECT_TRUE(call->IsInHold());
    EXPECT_FALSE(core.Sessions().GetFocusedSession()->IsInHold());
    Receive(4, false);
    Pass(1);
    EXPECT_FALSE(call->IsInHold());

    Pass(300);
    Act(call, TALK_ACTION_HOLD);                // by the user
    Receive(4);
    Receive(4, false);
    Pass(1);
    EXPECT_TRUE(call->IsInHold());
}

TEST_F(Page, A_call_interrupted_by_a_page_stays_on_hold_when_the_user_hangs_up)
{
    Set("ReceivePriority", "9");
    ListenToAll();
    CSingleSession* call = Call(ROUTINE_TALKING);
    Sip(PHONE_MSG_CALL_ESTABLISHED, call, 0, VOICE_PARAM());
    Receive(4);
    Act(InFocus(), TALK_ACTION_KEYPRESS, PHONE_KEY_ON_HOOK);
    Pass(1);
    EXPECT_TRUE(call->IsFocusedSession() && call->IsInHold());
}

TEST_F(Page, Lifting_the_handset_during_a_received_page_answers_a_waiting_caller)
{
    ListenToAll();
    for (const auto& [key, speaks] : {std::pair(PHONE_KEY_OFF_HOOK, false), {PHONE_KEY_EHS_OPEN, false},
                                      {PHONE_KEY_HEADSET, false}, {PHONE_KEY_OFF_HOOK, true}}) {
        if (speaks)
            core.Paging().CallPageOut("All", "224.1.1.2:5000", nullptr);
        else
            Receive(2);
        CBaseSession* const page = core.Sessions().GetFocusedSession();
        CSingleSession* const caller = Call(ROUTINE_RINGING);
        core.Sessions().SetFocusSession(page);
        core.ProcessAction(page->GetSessionID(), {TALK_ACTION_KEYPRESS, unsigned(key), 0, nullptr});
        EXPECT_EQ(caller->WaitsForAnswer(), speaks || key == PHONE_KEY_HEADSET) << key;
        core.Sessions().ExitAllSession();
    }
}

TEST_F(Page, The_phone_plays_pages_from_its_own_address_unless_it_sent_them)
{
    ListenToAll();
    EtlText own;
    ASSERT_TRUE(netGetWanIP(own));
    Receive(3, true, own);
    EXPECT_EQ(core.Sessions().GetSessionListSize(true), 1);
    Receive(3, false);
    core.Paging().CallPageOut("", "224.1.1.3:10003", nullptr);
    Receive(3, true, own);
    EXPECT_EQ(core.Sessions().GetSessionListSize(true), 1);
    core.Sessions().ExitAllSession();
    Pass(1);
    EXPECT_EQ(core.Sessions().GetSessionListSize(true), 0) << "it does not play later either";
}

TEST_F(Page, The_end_of_a_page_does_not_end_a_call_with_the_same_id)
{
    ListenToAll();
    CSingleSession* call = Call(ROUTINE_TALKING);
    call->GetCallInfo()->m_iCallID = 3;
    Receive(3, false);
    EXPECT_EQ(core.Sessions().GetFocusedSession(), call);
    EXPECT_FALSE(core.Paging().PagingTalkSwitch(3, false));
}

TEST_F(Page, An_ordinary_call_cannot_be_held_as_a_page)
{
    CSingleSession* call = Call(ROUTINE_TALKING);
    EXPECT_FALSE(routineOf<CTalkRoutine>(call)->HoldPagingTalk(true));
    EXPECT_FALSE(call->IsInHold());
}

TEST_F(Page, Pages_are_sent_with_the_configured_codec)
{
    Set("PayloadType", "PCMA");
    core.Paging().InitListenInfo();
    EXPECT_FALSE(core.Paging().CallPageOut("Shop", "10.0.0.1:5000", nullptr));
    EXPECT_TRUE(core.Paging().CallPageOut("Shop", "224.1.1.1:5000", nullptr));
    const CCallInfo& info = *core.Sessions().GetFocusedSession()->GetCallInfoAsSub();
    EXPECT_EQ(info.m_tRemoteInfo.m_strDisplayName, "Shop");
    EXPECT_EQ(info.m_tVPMParam.audioEncPayload, 8);
    EXPECT_EQ(info.m_pPagingParam->localPort, info.m_tVPMParam.audioRemotePort);        // the engine sends there
    core.Paging().CallPageOut("All", "224.1.1.2:5002", nullptr);                        // replaces the first
    EXPECT_EQ(Pages(), (List{"page 224.1.1.1:5000", "page stop 224.1.1.1:5000 0", "page 224.1.1.2:5002"}));
    EXPECT_EQ(core.Sessions().GetSessionList().size(), 1u);
}
