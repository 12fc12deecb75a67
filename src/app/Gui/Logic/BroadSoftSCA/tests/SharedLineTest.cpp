#include <gtest/gtest.h>
#include <string>
#include "SCAStatusManager.h"
#include "SessionManager.h"

static int g_own;                               // the appearance with a call of this phone
CSingleSession* CSessionManager::GetSessionByBLAIndex(int, int index) const
{
    return index == g_own ? reinterpret_cast<CSingleSession*>(&g_own) : nullptr;
}

static std::string Read(const std::string& text)
{
    std::string read;
    for (const SCA_Info& info : ParseSCAStatus(text))
        read += std::to_string(info.index) + "=" + std::to_string(info.status) + " " + info.displayName + " <" +
                info.uri + ">|";
    return read;
}

TEST(SharedLine, Reads_what_the_server_reports)
{
    const struct { const char *text, *expected; } cases[] = {
        {"appearance-index=2;appearance-state=active;appearance-uri=\"<sip:200@pbx>\"", "2=8  <sip:200@pbx>|"},
        {"appearance-index=1;appearance-state=held,appearance-index=3;appearance-state=Active",
         "1=9 Unknown <Unknown>|3=13 Unknown <Unknown>|"},
        {"appearance-uri=\"\"Doe, Jane; office\"<sip:1@a>\";appearance-index=1;appearance-state=alerting",
         "1=7 Doe, Jane; office <sip:1@a>|"},
        {"appearance-uri=\"\\\"Bob\\\"<sip:2@a>\";appearance-index=4", "4=13 Bob <sip:2@a>|"},
        {"appearance-state=active,appearance-index=-1,;;,", ""},
        {"appearance-index=5;appearance-uri=\"never closed, appearance-index=6", "5=13 Unknown <Unknown>|"},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Read(c.text), c.expected) << c.text;
}

TEST(SharedLine, Gives_a_free_appearance_once_the_server_has_reported)
{
    CSCAStatusManager line;
    line.InitBSSCAManager(0);
    EXPECT_EQ(line.GetFirstFreeIndex(), 0);
    line.ParseSCANotify("appearance-index=1;appearance-state=unheard-of,"
                        "appearance-index=2000000;appearance-state=active");
    EXPECT_EQ(line.GetFirstFreeIndex(), 2);
    std::string busy;
    for (int i = 1; i <= 25; ++i)
        busy += "appearance-index=" + std::to_string(i) + ";appearance-state=held-private,";
    line.ParseSCANotify(busy);
    EXPECT_EQ(line.GetFirstFreeIndex(), 26);
    EXPECT_FALSE(line.BeShowSharedCalls());
    line.SetFreeIndex(3);
    EXPECT_EQ(line.GetFirstFreeIndex(), 3);
}

TEST(SharedLine, Tells_this_phones_calls_from_those_to_join)
{
    CSCAStatusManager line;
    line.InitBSSCAManager(0);
    line.ParseSCANotify("appearance-index=2;appearance-state=alerting,appearance-index=3;appearance-state=held");
    EXPECT_EQ(line.GetIndexOfNewCall(), 2);
    EXPECT_EQ(line.GetList().size(), 2u);
    g_own = 2;
    EXPECT_EQ(line.GetIndexOfNewCall(), 1);
    ASSERT_EQ(line.GetList().size(), 1u);
    EXPECT_EQ(line.GetList()[0].index, 3);
    g_own = 1;                                  // which the server has not reported yet
    EXPECT_EQ(line.GetFirstFreeIndex(), 4);
    g_own = 0;
}
