#include "filePassword.h"
#include <gmock/gmock.h>
#include "Files.h"

using testing::ElementsAre;

static const char* const kFile = "/tmp/htpasswd";

TEST(PasswordFile, Saving_a_change_keeps_the_other_users)
{
    WriteText(kFile, "admin:ab1KqXtNmCB7.\nno colon\nold:x\nvar:\n");
    filePassword users(kFile);
    EXPECT_TRUE(users.SetUserPassword("user", "first"));
    EXPECT_TRUE(users.SetUserPassword("admin", "new"));
    users.RemoveUser("old");
    ASSERT_TRUE(users.SaveToFile(kFile));

    const filePassword saved(kFile);
    EXPECT_THAT(saved.GetUsers(), ElementsAre("admin", "var", "user"));
    EXPECT_TRUE(saved.IsRightUserPassword("admin", "new"));
    EXPECT_TRUE(saved.IsRightUserPassword("user", "first"));
}

TEST(PasswordFile, Reads_files_with_a_byte_order_mark_and_Windows_line_ends)
{
    WriteText(kFile, "\xEF\xBB\xBF" "admin:abJnggxhB/yWI\r\nuser:\r\nvar:abJngg");
    const filePassword users(kFile);
    EXPECT_TRUE(users.IsRightUserPassword("admin", "password"));
    EXPECT_TRUE(users.HasPassword("admin"));
    EXPECT_FALSE(users.HasPassword("user"));
    EXPECT_FALSE(users.HasPassword("var"));     // truncated
}

TEST(PasswordFile, Refuses_wrong_empty_and_missing_passwords)
{
    WriteText(kFile, "admin:" + filePassword::GetEncryptedText("right") + "\nempty:\nlocked:*0\nodd:!!x\n");
    const filePassword users(kFile);
    const std::pair<const char*, const char*> refused[] = {
        {"admin", "wrong"}, {"admin", ""}, {"admin", nullptr}, {nullptr, "right"}, {"nobody", "right"},
        {"empty", ""}, {"locked", ""}, {"odd", "x"}};
    for (const auto& [user, password] : refused)
        EXPECT_FALSE(users.IsRightUserPassword(user, password)) << (user ? user : "null");
}

TEST(PasswordFile, Checks_all_characters_of_a_long_password)
{
    filePassword users("/none");
    users.SetUserPassword("user", "correct horse battery");
    EXPECT_TRUE(users.IsRightUserPassword("user", "correct horse battery"));
    EXPECT_FALSE(users.IsRightUserPassword("user", "correct donkey"));
}

TEST(PasswordFile, Refuses_user_names_that_would_add_another_entry)
{
    filePassword users("/none");
    for (const char* name : {"", "a:b", "a\nadmin", "a\r"})
        EXPECT_FALSE(users.SetUserPassword(name, "x")) << name;
    EXPECT_TRUE(users.GetUsers().empty());
}

TEST(PasswordFile, Hashes_are_compatible_with_existing_password_files)
{
    EXPECT_EQ(filePassword::GetEncryptedText("password", "ab"), "abJnggxhB/yWI");
    EXPECT_EQ(filePassword::GetEncryptedText("password", "abJnggxhB/yWI"), "abJnggxhB/yWI");
    EXPECT_EQ(filePassword::GetEncryptedText("password", "!!"), "");
    EXPECT_NE(filePassword::GetEncryptedText("x"), filePassword::GetEncryptedText("x"));
}
