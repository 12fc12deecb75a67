/*
 * Checks the shared-line logic from the text of a notify to the appearance that a local call gets.
 * The first tests need just the parser or a bare status manager. The fixture adds an account, the
 * GUI thread and real sessions, because the manager looks at the phone's own calls when it picks
 * or lists appearances. Calls ring through Ring, before or after the notify that reports them,
 * since both orders occur.
 */
#include <gtest/gtest.h>
#include <string>
#include "Account.h"
#include "CallInfo.h"
#include "GuiThread.h"
#include "SCAStatusManager.h"
#include "SessionManager.h"

// Puts the parsed reports into one string, such as "2=8 name <uri>|", so that a case can compare
// number, order and content at once.
static std::string Read(const std::string& text)
{
    std::string read;
    for (const SCA_Info& info : ParseSCAStatus(text))
        read += std::to_string(info.index) + "=" + std::to_string(info.status) + " " + info.displayName + " <" +
                info.uri + ">|";
    return read;
}

TEST(SharedLine, Appearance_reports_from_the_server_are_parsed)
{
    // States are matched by exact case: "active" gives 8, but "Active" gives 13, as does a missing
    // state. A report without an index of at least 1 is dropped. Commas and semicolons inside
    // quotes do not split, and an unclosed quote swallows the rest, so index 6 never appears. The
    // ä takes two bytes in UTF-8, so a limit of 99 bytes leaves room for 49 whole ones.
    const struct { const char *text, *expected; } cases[] = {
        {"appearance-index=2;appearance-state=active;appearance-uri=\"<sip:200@pbx>\"", "2=8  <sip:200@pbx>|"},
        {"appearance-index=1;appearance-state=held,appearance-index=3;appearance-state=Active",
         "1=9 Unknown <Unknown>|3=13 Unknown <Unknown>|"},
        {"appearance-uri=\"\"Doe, Jane; office\"<sip:1@a>\";appearance-index=1;appearance-state=alerting",
         "1=7 Doe, Jane; office <sip:1@a>|"},
        {"appearance-uri=\"\\\"Bob\\\"<sip:2@a>\";appearance-index=4", "4=13 Bob <sip:2@a>|"},
        {"appearance-state=active,appearance-index=-1,;;,", ""},
        {"appearance-index=1;appearance-uri=\"\"ääääääääääääääääääääääääääääääääääääääääääääääääää\"<sip:1@a>\"",
         "1=13 äääääääääääääääääääääääääääääääääääääääääääääääää <sip:1@a>|"},
        {"appearance-index=5;appearance-uri=\"never closed, appearance-index=6", "5=13 Unknown <Unknown>|"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Read(c.text), c.expected) << c.text;
}

TEST(SharedLine, The_first_free_appearance_is_known_once_the_server_has_reported)
{
    CSCAStatusManager line;
    line.InitBSSCAManager(0);
    EXPECT_EQ(line.GetFirstFreeIndex(), 0);
    // An unknown state is not idle, so appearance 1 is taken. Index 2000000 lies above the limit
    // and is skipped, which leaves 2 as the first free one.
    line.ParseSCANotify("appearance-index=1;appearance-state=unheard-of,"
                        "appearance-index=2000000;appearance-state=active");
    EXPECT_EQ(line.GetFirstFreeIndex(), 2);
    std::string busy;
    // Fills the 25 slots of the first step, so the next free index exists only after the list has
    // grown.
    for (int i = 1; i <= 25; ++i)
        busy += "appearance-index=" + std::to_string(i) + ";appearance-state=held-private,";
    line.ParseSCANotify(busy);
    EXPECT_EQ(line.GetFirstFreeIndex(), 26);
    EXPECT_FALSE(line.BeShowSharedCalls());
    line.SetFreeIndex(3);
    EXPECT_EQ(line.GetFirstFreeIndex(), 3);
    // The new start empties the slots but remembers that the server has reported, hence 1 and not
    // 0.
    line.InitBSSCAManager(0);
    EXPECT_EQ(line.GetFirstFreeIndex(), 1) << "also when the line has failed since";
}

class CallOnSharedLine : public testing::Test {
protected:
    CallOnSharedLine()
    {
        account.LoadAccountFromConfig("/config/user/voip/sipAccount0.cfg", 0);
        line.InitBSSCAManager(0);
    }
    // The session manager is a singleton, so calls left over would occupy appearances in the next
    // test.
    ~CallOnSharedLine() override { sessions.ExitAllSession(); }

    CCallInfo& Ring(const std::string& number)
    {
        CCallInfo& call = *sessions.NewSession()->GetCallInfo();
        call.m_pSipAccount = &account;
        call.m_eCallType = CALL_TYPE_IN;
        call.m_tRemoteInfo.m_strNumber = number;
        // Comes last, since the choice depends on the number set above.
        call.m_iBLAIndex = line.GetIndexOfCaller(call);
        return call;
    }

    // Declared first, so it is there before the other members and goes after them.
    const GuiThread gui;
    CAccount account;
    CSCAStatusManager line;
    CSessionManager& sessions = *CSessionManager::GetInstance();
};

TEST_F(CallOnSharedLine, Calls_ringing_at_this_phone_are_not_offered_for_joining)
{
    line.ParseSCANotify("appearance-index=2;appearance-state=alerting,appearance-index=3;appearance-state=held");
    EXPECT_EQ(line.GetList().size(), 2u);
    EXPECT_EQ(Ring("200").m_iBLAIndex, 2);
    ASSERT_EQ(line.GetList().size(), 1u);
    EXPECT_EQ(line.GetList()[0].index, 3);
    // The one alerting appearance belongs to the first call, so this one gets the lowest free
    // number.
    EXPECT_EQ(Ring("201").m_iBLAIndex, 1) << "the server has not reported this call yet";
    // 1 is taken by the local call alone, 2 and 3 by the server's report.
    EXPECT_EQ(line.GetFirstFreeIndex(), 4);
}

TEST_F(CallOnSharedLine, An_incoming_call_gets_the_appearance_with_its_callers_number)
{
    const auto is = [](const std::string& state, int index, const std::string& number) {
        // The closing comma lets reports be joined with +; the parser ignores the empty one at the
        // end.
        return "appearance-index=" + std::to_string(index) + ";appearance-state=" + state + ";appearance-uri=\"<sip:" +
               number + "@pbx>\",";
    };
    const auto rings = [=](int index, const std::string& number) { return is("alerting", index, number); };
    line.ParseSCANotify(rings(1, "200"));       // rejected here, but still ringing elsewhere
    const CCallInfo& berta = Ring("201");
    line.ParseSCANotify(rings(1, "200") + rings(2, "201"));
    EXPECT_EQ(berta.m_iBLAIndex, 2);

    // Both ring before the server reports them. Afterwards the first call from 201 keeps
    // appearance 2, the second gets 4, and 202 moves to 1, which had shown another caller.
    const CCallInfo &again = Ring("201"), &carl = Ring("202");
    line.ParseSCANotify(rings(1, "202") + rings(2, "201") + rings(4, "201"));
    EXPECT_EQ(berta.m_iBLAIndex, 2);
    EXPECT_EQ(again.m_iBLAIndex, 4);
    EXPECT_EQ(carl.m_iBLAIndex, 1);

    line.ParseSCANotify(is("held", 1, "300"));          // at a colleague's phone
    const CCallInfo& other = Ring("300");               // from the same company, which shows one number for all
    // The number fits both appearances, but 1 is held and so cannot be the ringing call.
    line.ParseSCANotify(is("held", 1, "300") + rings(5, "300"));
    EXPECT_EQ(other.m_iBLAIndex, 5);
}
