#include "newSystem.h"
#include <gmock/gmock.h>
#include <fstream>
#include <string>
#include <vector>
#include "machine.h"

using testing::ElementsAre;

namespace {

using Words = std::vector<std::string>;
Words g_words;
bool g_waited;

int Record(const char* const* arguments, const char* const*, bool wait)
{
    for (g_words.clear(); *arguments; ++arguments)
        g_words.push_back(*arguments);
    g_waited = wait;
    return 0;
}

class NewSystem : public testing::Test {
protected:
    NewSystem()
    {
        g_words.clear();
        g_machine.run = Record;
    }
    ~NewSystem() override { g_machine.run = m_run; }
    int (*const m_run)(const char* const*, const char* const*, bool) = g_machine.run;
};
}

TEST_F(NewSystem, Runs_the_words_before_a_redirection)
{
    EXPECT_EQ(newSystem("/sbin/ifconfig  eth0 0.0.0.0 > /dev/null 2>&1"), 0);
    EXPECT_THAT(g_words, ElementsAre("/sbin/ifconfig", "eth0", "0.0.0.0"));
    EXPECT_TRUE(g_waited);
    newSystem("udhcpc -b &");
    EXPECT_THAT(g_words, ElementsAre("udhcpc", "-b", "&"));
    newSystem("/boot/bin/adsl-connect");
    EXPECT_FALSE(g_waited);
}

TEST_F(NewSystem, Takes_16_words_of_127_characters)
{
    newSystem("1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16 17 18");
    ASSERT_EQ(g_words.size(), 16u);
    EXPECT_EQ(g_words.back(), "16 17 18");

    const std::string longest(127, 'x');
    EXPECT_EQ(newSystem(longest.c_str()), 0);
    EXPECT_THAT(g_words, ElementsAre(longest));
    g_words.clear();
    EXPECT_EQ(newSystem((longest + "x").c_str()), -1);
    EXPECT_EQ(newSystem(("a " + longest + "x b").c_str()), -1);
    EXPECT_EQ(newSystem(nullptr), -1);
    EXPECT_THAT(g_words, ElementsAre());
}

TEST_F(NewSystem, Echo_writes_the_file_itself)
{
    EXPECT_EQ(newSystem("echo 1 > /tmp/switch"), 0);
    std::string text;
    std::getline(std::ifstream("/tmp/switch"), text, '\0');
    EXPECT_EQ(text, "1");
    EXPECT_EQ(newSystem("echo 1 > /missing/switch"), -1);
    EXPECT_EQ(newSystem("echo 1"), -1);
    EXPECT_THAT(g_words, ElementsAre());
}
