#include "standin.h"

#include <algorithm>
#include <gtest/gtest.h>
#include "Recorded.h"

TEST(Standin, DISABLED_another_process)
{
    EXPECT_EQ(standin_get("device", "handset", "down"), "up");
    standin_set("device", "handset", "down");
    for (int i = 0; i < 200; ++i)
        standin_record("line %d of a process", i);
}

TEST(Standin, State_and_record_are_shared_by_all_processes)
{
    Recorded();
    standin_set("device", "handset", "up");
    const std::string other = OtherProcess("Standin.DISABLED_another_process");
    EXPECT_EQ(system(other.c_str()), 0);
    EXPECT_EQ(standin_get("device", "handset", "up"), "down");

    const std::string writer = "(" + other + " >/dev/null; true) & ";
    EXPECT_EQ(system((writer + writer + writer + "wait").c_str()), 0);
    const Lines lines = Recorded();
    EXPECT_EQ(lines.size(), 800u);
    EXPECT_EQ(std::count(lines.begin(), lines.end(), "line 199 of a process"), 4);
}

TEST(Standin, Each_request_is_one_line_whatever_its_text)
{
    Recorded();
    standin_record("label %s", "two\nlines\r\n");
    standin_record("%s", std::string(5000, 'x').c_str());
    EXPECT_EQ(Recorded(), (Lines{"label two lines", std::string(5000, 'x')}));
}
