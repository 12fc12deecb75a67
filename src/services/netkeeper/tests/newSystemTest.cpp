#include <gmock/gmock.h>
#include <fstream>
#include "RecordedCommands.h"
#include "System/newSystem.h"

using testing::ElementsAre;
using testing::IsEmpty;

TEST(NewSystem, Redirections_are_removed_from_a_command)
{
    const RecordedCommands commands;
    EXPECT_EQ(newSystem("/sbin/ifconfig  eth0 0.0.0.0 > /dev/null 2>&1"), 0);
    newSystem("udhcpc -b &");
    newSystem("/boot/bin/adsl-connect");
    EXPECT_THAT(commands.Take(), ElementsAre("/sbin/ifconfig eth0 0.0.0.0", "udhcpc -b &",
                                             "/boot/bin/adsl-connect (in the background)"));
}

TEST(NewSystem, Accepts_up_to_16_words_of_127_characters)
{
    const RecordedCommands commands;
    EXPECT_EQ(newSystem("1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16   17 >18"), 0);
    EXPECT_THAT(commands.Take(), ElementsAre("1 2 3 4 5 6 7 8 9 10 11 12 13 14 15 16   17 >18"))
        << "the rest is one word";

    const std::string longest(127, 'x');
    EXPECT_EQ(newSystem(longest.c_str()), 0);
    EXPECT_EQ(newSystem((longest + "x").c_str()), -1);
    EXPECT_EQ(newSystem(("a " + longest + "x b").c_str()), -1);
    EXPECT_EQ(newSystem(nullptr), -1);
    EXPECT_THAT(commands.Take(), ElementsAre(longest));
}

TEST(NewSystem, An_echo_command_writes_its_file_without_a_shell)
{
    const RecordedCommands commands;
    EXPECT_EQ(newSystem("echo 1 > /tmp/switch"), 0);
    std::string text;
    std::getline(std::ifstream("/tmp/switch"), text, '\0');
    EXPECT_EQ(text, "1");
    EXPECT_EQ(newSystem("echo 1 > /missing/switch"), -1);
    EXPECT_EQ(newSystem("echo 1"), -1);
    EXPECT_THAT(commands.Take(), IsEmpty());
}
