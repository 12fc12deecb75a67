/*
 * Checks that the state and the record are common to separate processes. The DISABLED tests are
 * the work of those processes: Peer gets the rest of their names, and the shared test compares
 * what they leave behind.
 */
#include "standin.h"

#include <algorithm>
#include <gtest/gtest.h>
#include "Peer.h"
#include "Recorded.h"

TEST(Standin, DISABLED_changes_the_state)
{
    EXPECT_EQ(standin_get("device", "handset", "down"), "up");
    standin_set("device", "handset", "down");
}

TEST(Standin, DISABLED_records)
{
    for (int i = 0; i < 200; ++i)
        standin_record("line %d of a process", i);
}

TEST(Standin, State_and_record_are_shared_by_all_processes)
{
    // Called for its effect: it empties the record, so that only the peers' lines are counted
    // below.
    Recorded();
    standin_set("device", "handset", "up");
    EXPECT_TRUE(Peer("changes_the_state").Succeeded());
    EXPECT_EQ(standin_get("device", "handset", "up"), "down");

    Peer writers[] = {Peer("records"), Peer("records"), Peer("records"), Peer("records")};
    for (Peer& writer : writers)
        EXPECT_TRUE(writer.Succeeded());
    const Lines lines = Recorded();
    EXPECT_EQ(lines.size(), 800u);
    EXPECT_EQ(std::count(lines.begin(), lines.end(), "line 199 of a process"), 4);
}

TEST(Standin, Each_request_is_one_line_whatever_its_text)
{
    Recorded();
    // The break inside the text becomes one space and those at its end vanish.
    standin_record("label %s", "two\nlines\r\n");
    standin_record("%s", std::string(5000, 'x').c_str());
    EXPECT_EQ(Recorded(), (Lines{"label two lines", std::string(5000, 'x')}));
}
