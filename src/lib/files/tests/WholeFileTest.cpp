/*
 * Checks that replaced files and folders are complete, and that a simulated power cut after the
 * call would lose none of them. Failed calls must leave the old content.
 */
#include "WholeFile.h"
#include <gmock/gmock.h>
#include <sys/stat.h>
#include <filesystem>
#include "Files.h"
#include "PowerCut.h"

namespace fs = std::filesystem;
using testing::IsEmpty;

TEST(WholeFile, A_replaced_file_survives_a_power_cut)
{
    const PowerCut cut;
    // The second round has an existing file to replace.
    for (const char* text : {"first", "second"}) {
        ASSERT_TRUE(ReplaceFile("/config/settings.ini", text));
        EXPECT_EQ(ReadText("/config/settings.ini"), text);
        EXPECT_THAT(cut.LostFiles(), IsEmpty());
    }
}

TEST(WholeFile, A_folder_replaces_another_one_including_its_contents)
{
    // The target has contents too, so a plain rename fails and PutInPlace has to exchange the
    // folders.
    for (const char* file : {"/config/vpn/old", "/config/vpn.new/vpn.cnf", "/config/vpn.new/keys/client.key"}) {
        fs::create_directories(fs::path(file).parent_path());
        WriteText(file, "text");
    }
    const PowerCut cut;
    // Written after the power cut watch begins, so PutInPlace itself has to sync this change.
    WriteText("/config/vpn.new/vpn.cnf", "later");
    ASSERT_TRUE(PutInPlace("/config/vpn.new", "/config/vpn"));
    EXPECT_EQ(ReadText("/config/vpn/vpn.cnf"), "later");
    EXPECT_TRUE(Exists("/config/vpn/keys/client.key"));
    EXPECT_FALSE(Exists("/config/vpn/old") || Exists("/config/vpn.new"));
    EXPECT_THAT(cut.LostFiles(), IsEmpty());
}

TEST(WholeFile, A_failed_replacement_keeps_the_old_file)
{
    WriteText("/config/kept", "text");
    // The first call has nothing to rename; the second cannot create its temporary file, as the
    // folder does not exist.
    EXPECT_FALSE(PutInPlace("/config/none", "/config/kept"));
    EXPECT_FALSE(ReplaceFile("/config/none/file", "text"));
    EXPECT_EQ(ReadText("/config/kept"), "text");
}
