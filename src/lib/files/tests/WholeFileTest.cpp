#include "WholeFile.h"
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <filesystem>
#include "Files.h"
#include "PowerCut.h"

namespace fs = std::filesystem;
using testing::IsEmpty;

TEST(WholeFile, Is_there_after_a_power_cut_as_soon_as_it_is_replaced)
{
    const PowerCut cut;
    for (const char* text : {"first", "second"}) {
        ASSERT_TRUE(ReplaceFile("/config/settings.ini", text));
        EXPECT_EQ(ReadText("/config/settings.ini"), text);
        EXPECT_THAT(cut.Loses(), IsEmpty());
    }
}

TEST(WholeFile, A_folder_takes_the_place_of_another_with_all_that_it_holds)
{
    for (const char* file : {"/config/vpn/old", "/config/vpn.new/vpn.cnf", "/config/vpn.new/keys/client.key"}) {
        fs::create_directories(fs::path(file).parent_path());
        WriteText(file, "text");
    }
    const PowerCut cut;
    WriteText("/config/vpn.new/vpn.cnf", "later");
    ASSERT_TRUE(PutInPlace("/config/vpn.new", "/config/vpn"));
    EXPECT_EQ(ReadText("/config/vpn/vpn.cnf"), "later");
    EXPECT_TRUE(Exists("/config/vpn/keys/client.key"));
    EXPECT_FALSE(Exists("/config/vpn/old") || Exists("/config/vpn.new"));
    EXPECT_THAT(cut.Loses(), IsEmpty());
}

TEST(WholeFile, Stays_when_there_is_nothing_to_take_its_place)
{
    WriteText("/config/kept", "text");
    EXPECT_FALSE(PutInPlace("/config/none", "/config/kept"));
    EXPECT_FALSE(ReplaceFile("/config/none/file", "text"));
    EXPECT_EQ(ReadText("/config/kept"), "text");
}
