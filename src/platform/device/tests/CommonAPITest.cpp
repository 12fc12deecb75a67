/*
 * Pins down the results of the text, list, folder and contact file helpers, mostly with tables of
 * input and expected output. The helpers that fill a list append to it, which the tests show by
 * starting with an element already in place. The folder and contact tests write their own files
 * under /tmp first, and the test mode check depends on a configuration value that it sets itself.
 */
#include "CommonAPI.h"

#include <climits>
#include <cstdlib>
#include <fstream>
#include <gmock/gmock.h>
#include "configParser.h"

using testing::ElementsAre;

TEST(Text, Formats_replaces_trims_and_lowercases_text)
{
    // The result has 3002 characters, so a formatter with a short fixed buffer would cut it.
    EXPECT_EQ(CommonAPI_FormatString("%s-%d", std::string(3000, 'x').c_str(), 7), std::string(3000, 'x') + "-7");
    // The replacement contains the searched text and must not be searched again, otherwise this
    // would never end. An empty search text changes nothing.
    EXPECT_EQ(CommonAPI_TranslateString("a#b#", "#", "##"), "a##b##");
    EXPECT_EQ(CommonAPI_TranslateString("abc", "", "x"), "abc");
    EXPECT_EQ(CommonAPI_TrimString("--a-b--", "-", TRIM_BOTH), "a-b");
    EXPECT_EQ(CommonAPI_TrimString("--a-b--", "-", TRIM_START), "a-b--");
    EXPECT_EQ(CommonAPI_TrimString("---", "-", TRIM_START), "");
    EXPECT_EQ(CommonAPI_TrimWhitespaceFromString("\r\n a b\t", TRIM_BOTH), "a b");
    // Only ASCII letters are lowered: the two bytes of the umlaut stay as they are, unlike in the
    // search below, which does ignore the case of an umlaut.
    EXPECT_EQ(CommonAPI_StringConvert("M\xC3\x9CLLER Z", CONVERT_LOWER), "m\xC3\x9Cller z");
}

TEST(Text, Matches_a_search_key)
{
    // An empty key matches any text, even an empty one, and a key longer than the text matches
    // nothing.
    const struct {
        const char *text, *key;
        bool caseSensitive, result;
    } cases[] = {
        {"Bob Miller", "mill", false, true},
        {"Bob Miller", "mill", true, false},
        {"Bob Miller", "", true, true},
        {"", "", false, true},
        {"Bo", "Bob", false, false},
        {"\xC3\x96mer", "\xC3\xB6", false, true},            // "Ömer", "ö"
    };
    for (const auto& each : cases)
        EXPECT_EQ(CommonAPI_StringMatch(each.text, each.key, each.caseSensitive, MATCH_ANYWHERE), each.result)
            << each.key;
    EXPECT_TRUE(CommonAPI_IsSearchByT9("*12#"));
    EXPECT_TRUE(CommonAPI_IsSearchByT9("+49"));
    EXPECT_FALSE(CommonAPI_IsSearchByT9("12a"));
    EXPECT_FALSE(CommonAPI_IsSearchByT9(""));
}

TEST(Text, Escapes_text_for_a_URL)
{
    // The hyphen stays, while the umlaut is escaped byte by byte and gives two groups.
    EXPECT_EQ(CommonAPI_EscapeUrl("a-b/c d&\xC3\xBC"), "a-b%2Fc%20d%26%C3%BC");
}

TEST(Text, Removes_the_login_and_the_query_from_a_URL)
{
    // The login ends at the "@" before the first slash of the path, so the one in "a@b" survives.
    // The scheme may be missing.
    const struct { const char *url, *shown; } cases[] = {
        {"https://ann:x@pbx/a@b?key=1", "https://pbx/a@b"}, {"ann:x@pbx", "pbx"}, {"http://pbx", "http://pbx"},
        {"", ""}};
    for (const auto& c : cases)
        EXPECT_EQ(CommonAPI_PublicUrl(c.url), c.shown);
}

TEST(Text, Truncates_UTF8_text_only_between_characters)
{
    // The limit counts bytes. The text has 1 + 2 + 1 of them, so a limit of 2 would split the
    // umlaut and only "a" is left, while 3 just fits it.
    EXPECT_EQ(CommonAPI_CutText("a\u00fcb", 2), "a");
    EXPECT_EQ(CommonAPI_CutText("a\u00fcb", 3), "a\u00fc");
}

TEST(Text, Splits_lists_and_actions)
{
    std::list<std::string> pieces = {"old"};
    CommonAPI_ParseStringBySeparator("a,,b,", ',', pieces);
    // Empty pieces are kept, also the one after the last separator.
    EXPECT_THAT(pieces, ElementsAre("old", "a", "", "b", ""));

    // The "x" at the end of the form stands for the number. Text after the digits is ignored, so
    // "line_3_more" gives 3; a missing number, a sign, another prefix or a number too large for an
    // int gives -1.
    const struct {
        const char *action, *form;
        int id;
    } ids[] = {
        {"local_contact_12", "local_contact_x", 12},  {"line_3_more", "line_x", 3},          {"line_", "line_x", -1},
        {"line_x", "line_x", -1},                     {"local_contact_1", "line_x", -1},     {"line_-3", "line_x", -1},
        {"line_99999999999", "line_x", -1},           {"", "line_x", -1},
    };
    for (const auto& each : ids)
        EXPECT_EQ(CommonAPI_ParseIdByClickAction(each.action, each.form), each.id) << each.action;

    std::string type, content;
    EXPECT_TRUE(CommonAPI_ParseActionInfo(&type, &content, "OpenPage(status_list.xml)"));
    EXPECT_EQ(type + "|" + content, "OpenPage|status_list.xml");
    // Type and both parentheses are required, and the closing one must be the last character: even
    // a trailing blank is refused.
    for (const char* action : {"", "OpenPage", "OpenPage(", "(a)", "OpenPage(a) "})
        EXPECT_FALSE(CommonAPI_ParseActionInfo(&type, &content, action)) << action;
}

TEST(Text, Test_mode_code_is_recognised_from_its_first_character_on)
{
    configParser_SetConfigString("TestModeCode", "*#4");
    for (const char* text : {"*", "*#", "*#4"})
        EXPECT_TRUE(CommonAPI_IsTestModePrefix(text, 0)) << text;
    // An empty text doesn't count as a beginning of the code, and neither does a text that goes on
    // after it.
    for (const char* text : {"", "#", "*#44"})
        EXPECT_FALSE(CommonAPI_IsTestModePrefix(text, 0)) << text;
    configParser_SetConfigString("TestModeCode", "");
    EXPECT_FALSE(CommonAPI_IsTestModePrefix("*", 0));
}

TEST(Window, A_range_is_limited_to_the_length_of_its_list)
{
    // The range is half open: start 2 and count 5 give 2 to 7. With start 9 and count INT_MAX the
    // sum would overflow, so the end has to be limited without adding first. The value -7 shows
    // that a refused call leaves both outputs untouched.
    const struct {
        int start, count, total, from, to;
    } cases[] = {
        {0, 5, 3, 0, 3},   {2, 5, 10, 2, 7},   {9, INT_MAX, 10, 9, 10},
        {-1, 5, 3, -7, -7}, {0, 0, 3, -7, -7}, {3, 1, 3, -7, -7},         {0, 1, 0, -7, -7},
    };
    for (const auto& each : cases) {
        int from = -7, to = -7;
        EXPECT_EQ(CommonAPI_GetFromAndToIndex(&from, &to, each.start, each.count, each.total), each.from >= 0);
        EXPECT_EQ(from, each.from) << each.start << " " << each.count;
        EXPECT_EQ(to, each.to) << each.start << " " << each.count;
    }
}

TEST(Folder, Lists_folders_and_files_by_extension)
{
    // The folder "sub.wav" must not pass for a sound file, "wav" has no extension, and "dead.png"
    // is a link that leads nowhere.
    EXPECT_EQ(system("rm -rf /tmp/f; mkdir -p /tmp/f/sub.wav /tmp/f/Old; cd /tmp/f; touch b.wav a.WAV c.png wav;"
                     "ln -s c.png link.png; ln -s nowhere dead.png"), 0);
    std::list<std::string> found = {"first"};
    EXPECT_TRUE(CommonAPI_FindFilesInDirectory(&found, "/tmp/f", ".wav,.WAV", false, false));
    // The trailing slash must not appear twice in the full paths. The good link is listed like a
    // file, the dead one is left out.
    EXPECT_TRUE(CommonAPI_FindFilesInDirectory(&found, "/tmp/f/", ".png", true, false));
    EXPECT_THAT(found, ElementsAre("first", "a.WAV", "b.wav", "/tmp/f/c.png", "/tmp/f/link.png"));
    found.clear();
    EXPECT_TRUE(CommonAPI_FindFilesInDirectory(&found, "/tmp/f", "", false, false));
    // No extension means every file: the two sounds, the picture, its link and "wav".
    EXPECT_EQ(found.size(), 5u);
    found.clear();
    EXPECT_TRUE(CommonAPI_FindDirectoryInDirectory(&found, "/tmp/f", true));
    EXPECT_THAT(found, ElementsAre("/tmp/f/Old", "/tmp/f/sub.wav"));
    EXPECT_FALSE(CommonAPI_FindFilesInDirectory(&found, "/tmp/none", "", false, false));
    EXPECT_FALSE(CommonAPI_FindDirectoryInDirectory(&found, "/tmp/f/b.wav", false));
}

static const char* Write(const char* text)
{
    // The temporary stream is closed at the end of this statement, so the text is in the file
    // before the path is returned.
    std::ofstream("/tmp/contacts.xml") << text;
    return "/tmp/contacts.xml";
}

TEST(ContactFile, Recognises_each_file_format_and_checks_the_contact_limits)
{
    // Counts as four groups, because "New" exists only as the group of a contact. Two contacts and
    // one blacklisted contact count; the one without a name doesn't.
    const char* const current =
        "<root_group><group display_name='All Contacts'/><group display_name='Blacklist'/>"
        "<group display_name='Family'/></root_group>"
        "<root_contact><contact display_name='A' group_id_name='Family'/>"
        "<contact display_name='B' group_id_name='New'/>"
        "<contact display_name='C' group_id_name='Blacklist'/><contact display_name=''/></root_contact>";
    const char* const older =
        "<contactData><group sGroupName='Anonymous'><contact sLocalRename='A'/></group>"
        "<group sGroupName='Black List'><contact sLocalRename='B'/><contact sLocalRename='C'/></group>"
        "<group sGroupName='Family'/></contactData>";
    // Names one group but counts as three, and only two of its three contacts count.
    const char* const oldest =
        "<contactData><groupinfo><group name='Family'/></groupinfo>"
        "<group><contact sDisplayName='A' group='Family'/><contact sDisplayName='B'/></group>"
        "<group><contact sDisplayName='C'/></group></contactData>";
    // Result 0 accepts the file, 1 means an unknown format, and 4, 5 and 6 mean too many groups,
    // contacts or blacklisted contacts. Even a file without groups counts as two, so a limit of 2
    // passes and a limit of 1 gives 4.
    const struct {
        const char* text;
        int type, maxGroups, maxContacts, maxBlacklisted, result;
    } cases[] = {
        {current, 2, 4, 2, 1, 0}, {current, 2, 3, 2, 1, 4}, {current, 2, 4, 1, 1, 5}, {current, 2, 4, 2, 0, 6},
        {older, 1, 3, 1, 2, 0},   {older, 1, 2, 1, 2, 4},   {older, 1, 3, 0, 2, 5},   {older, 1, 3, 1, 1, 6},
        {oldest, 0, 3, 2, 0, 0},  {oldest, 0, 2, 2, 0, 4},  {oldest, 0, 3, 1, 0, 5},
        {"<vp_contact><root_group/></vp_contact>", 2, 2, 0, 0, 0},
        {"<root_contact/>", 2, 1, 0, 0, 4},
        {"<html/>", -1, 9, 9, 9, 1},
        {"", -1, 9, 9, 9, 1},
    };
    for (const auto& each : cases) {
        const char* path = Write(each.text);
        EXPECT_EQ(CommonAPI_ParseContactFileType(path), each.type) << each.text;
        EXPECT_EQ(CommonAPI_CanContactFileImported(path, each.maxGroups, each.maxContacts, each.maxBlacklisted),
                  each.result)
            << each.text << each.maxGroups << each.maxContacts << each.maxBlacklisted;
    }
    EXPECT_EQ(CommonAPI_ParseContactFileType("/tmp/none.xml"), -1);
}
