#include <gtest/gtest.h>
#include <string>
#include <thread>
#include <vector>
#include "etlString.h"

using namespace ETL_StringHelper;
using Text = chReferenceStringT<char>;

TEST(String, Changing_a_copy_does_not_change_the_original)
{
    Text first("gate");
    Text copy(first);
    EXPECT_EQ((const char*)first, (const char*)copy);       // they share one block
    copy += " 7";
    EXPECT_STREQ(first, "gate");
    EXPECT_STREQ(copy, "gate 7");
    copy = first;
    copy.Clear();
    EXPECT_STREQ(first, "gate");
    EXPECT_TRUE(copy.IsEmpty());
    copy = first;
    copy = "7";                             // shorter than the shared text
    EXPECT_STREQ(copy, "7");
}

TEST(String, A_string_can_be_assigned_or_appended_to_itself)
{
    Text s("0123456789abcdef");             // fills its block, so that an append moves it
    s += s;
    EXPECT_STREQ(s, "0123456789abcdef0123456789abcdef");
    s = (const char*)s + 29;
    EXPECT_STREQ(s, "def");
    s.AppendTextFrom((const char*)s + 1, 1);
    EXPECT_STREQ(s, "defe");
    s.Format("<%s|%s>", (const char*)s, (const char*)s + 2);
    EXPECT_STREQ(s, "<defe|fe>");
}

TEST(String, Copies_at_most_the_given_number_of_characters)
{
    Text s;
    s.CopyTextFrom("ab", 3);
    EXPECT_EQ(s.GetLength(), 2);
    s.CopyTextFrom("abcdef", 3);
    EXPECT_STREQ(s, "abc");
    s = nullptr;
    EXPECT_TRUE(s.IsEmpty());
}

TEST(String, Replaces_every_occurrence_once)
{
    const struct { const char *text, *from, *to, *expected; } cases[] = {
        {"aaaa", "aa", "b", "bb"},   {"aaa", "a", "aa", "aaaaaa"}, {"abc", "", "x", "abc"},
        {"x.y.z", ".", nullptr, "xyz"}, {"", "a", "b", ""},
        {"\xC3\xA9", "\xA9", "?", "\xC3\xA9"},      // not inside a character
    };
    for (const auto& c : cases) {
        Text s(c.text);
        s.Replace(c.from, c.to);
        EXPECT_STREQ(s, c.expected) << c.text;
    }
}

TEST(String, Converts_to_and_from_std_string)
{
    const std::string word = "bell";
    Text s = word;
    s += word;
    EXPECT_TRUE(s == "bellbell" && s != word && s == std::string("bellbell") && s < std::string("c"));
    std::string back(s);
    back = s + "!";
    back += s;
    EXPECT_EQ(back, "bellbell!bellbell");
}

TEST(String, Formats_text_of_any_length)
{
    EXPECT_STREQ(fmtString<char>("%d%% %s %5.1f %-4x|", 7, "of", 2.25, 255u), "7% of   2.2 ff  |");
    EXPECT_STREQ(fmtString<char>("%*d %s %.3s", 4, 12, "ab", "abcdef"), "  12 ab abc");
    EXPECT_EQ(fmtString<char>("%s", std::string(5000, 'x').c_str()).GetLength(), 5000);
    EXPECT_EQ(fmtString<char>("%f", 1e300).GetLength(), 308);
    EXPECT_STREQ(fmtString<char>("%ld", 1234567890123L), "1234567890123");
    EXPECT_STREQ(fmtString<char>("%lld|%s", 1234567890123LL, "text"), "1234567890123|text");
    EXPECT_EQ(fmtString<char>("%.*d", 400, 7).GetLength(), 400);
    EXPECT_STREQ(fmtString<char>("%-*s|%*s|", -9, "left", 9, "right"), "left     |    right|");
}

static int Estimate(const char* format, ...)
{
    va_list args;
    va_start(args, format);
    const int length = chGetFormattedLength(format, args);
    va_end(args);
    return length;
}

TEST(String, Estimates_the_length_of_formatted_text)
{
    EXPECT_EQ(Estimate("plain %%"), 7);
    EXPECT_EQ(Estimate("%s", (const char*)nullptr), 6);
    EXPECT_EQ(Estimate("%.3s", "0123456789"), 3);
    EXPECT_EQ(Estimate("%20s", "ab"), 20);
    EXPECT_EQ(Estimate("%#x", 1), 34);
    EXPECT_EQ(Estimate("%*d%s", 3, 4, "12345"), 37);
    EXPECT_EQ(Estimate("%lld%s", 1LL, "12345"), 37);
    const char unended[] = {'a', 'b', 'c'};
    EXPECT_EQ(Estimate("%.*s", 3, unended), 3);
    EXPECT_EQ(Estimate("%E%s", 1.0, "12345"), 0) << "stops at an unknown conversion";
}

TEST(String, Threads_can_copy_the_same_string_at_once)
{
    const Text shared("one block for all threads");
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            for (int n = 0; n < 2000; ++n) {
                Text own(shared);
                own += "x";
            }
        });
    for (auto& thread : threads)
        thread.join();
    EXPECT_STREQ(shared, "one block for all threads");
}

TEST(Text, Compares_text_and_parses_numbers)
{
    using Exact = uCTextHelper<char, true>;
    EXPECT_EQ((uCTextHelper<char, false>::chStrcmp("ABC", "abc")), 0);
    EXPECT_NE(Exact::chStrcmp("ABC", "abc"), 0);
    EXPECT_EQ(Exact::chFind("abc", "d"), nullptr);
    long value = -1;
    EXPECT_STREQ(chStrtol("42x", &value, 10), "x");
    EXPECT_EQ(value, 42);
    EXPECT_STREQ(chStrtol("xyz", &value, 10), "xyz");
    EXPECT_EQ(value, 0);
}

TEST(String, Holds_16_bit_text)
{
    const unsigned short word[] = {'h', 0x4F60, 0};
    chReferenceStringT<unsigned short> s;
    for (int i = 0; i < 20; ++i)
        s.AppendTextFrom(word);
    EXPECT_EQ(s.GetLength(), 40);
    EXPECT_EQ(s[39], 0x4F60);
}
