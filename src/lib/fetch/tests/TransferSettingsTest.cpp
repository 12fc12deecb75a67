/*
 * Checks the settings that transfers use: values go in through dl_set_option as untyped pointers
 * and come back through dl_get_option or CurrentSettings. These calls take no handle, so a value
 * set in one test can still be there in the next. That is why some tests end by setting a plain
 * value again.
 */
#include <gtest/gtest.h>
#include <cstring>
#include <thread>
#include <vector>
#include "TransferSettings.h"

// The buffer exceeds the longest text expected here, 511 characters, so a cut that a test sees was
// not made by this read. "none" stands for a refused read.
static std::string TextOption(int option)
{
    char text[600] = "untouched";
    return dl_get_option(option, text, sizeof text) == 0 ? text : "none";
}

TEST(TransferSettings, Numbers_out_of_range_are_refused)
{
    // The rows run in order on the same settings. Of the timeouts, 60 and then 1 are accepted, and
    // the refused 61 and 4294967295 lie between them.
    const struct {
        int option;
        uint32_t value;
        int result;
    } cases[] = {
        {DL_OPTIONS_SSL_METHOD, 3, 0},
        {DL_OPTIONS_SSL_METHOD, 4, -1},
        {DL_OPTIONS_SSL_TRUST, 2, -1},
        {DL_OPTIONS_MAX_REDIRECT, 0, 0},
        {DL_OPTIONS_MAX_REDIRECT, 6, -1},
        {DL_OPTIONS_TIMEOUT, 0, -1},
        {DL_OPTIONS_TIMEOUT, 60, 0},
        {DL_OPTIONS_TIMEOUT, 61, -1},
        {DL_OPTIONS_TIMEOUT, uint32_t(-1), -1},
        {DL_OPTIONS_TIMEOUT, 1, 0},
        {DL_OPTIONS_USEIPV6, 2, -1},
        {DL_OPTIONS_SSL_CHECK_CN, 2, -1},
        {DL_OPTIONS_MAX_FILESIZE, 1 << 30, 0},
        {DL_OPTIONS_AUTH_TIMES, 0, -1},
        {DL_OPTIONS_AUTH_TIMES, 1, 0},
        {16, 1, -1},
        {-1, 1, -1},
    };
    for (const auto& each : cases)
        EXPECT_EQ(dl_set_option(each.option, &each.value), each.result) << each.option << " = " << each.value;
    // Holds the last accepted timeout, so a refused number has not replaced it.
    EXPECT_EQ(CurrentSettings().timeout, 1u);
    EXPECT_EQ(dl_set_option(DL_OPTIONS_TIMEOUT, nullptr), -1);
}

TEST(TransferSettings, Long_texts_are_truncated_and_terminated)
{
    const std::string longText(600, 'x');
    EXPECT_EQ(dl_set_option(DL_OPTIONS_TEMP_PATH, longText.c_str()), 0);
    EXPECT_EQ(TextOption(DL_OPTIONS_TEMP_PATH), longText.substr(0, 511));
    EXPECT_EQ(dl_set_option(DL_OPTIONS_SHORT_TEXT, longText.c_str()), 0);
    EXPECT_EQ(TextOption(DL_OPTIONS_SHORT_TEXT), longText.substr(0, 19));
    // Reading truncates too: four bytes take three characters and the terminator, and the call
    // still reports success.
    char small[4] = "???";
    EXPECT_EQ(dl_get_option(DL_OPTIONS_SHORT_TEXT, small, sizeof small), 0);
    EXPECT_STREQ(small, "xxx");
    EXPECT_EQ(TextOption(DL_OPTIONS_SSL_METHOD), "none");
    EXPECT_EQ(TextOption(DL_OPTIONS_USER_AGENT), "none");
    EXPECT_EQ(dl_set_option(DL_OPTIONS_TEMP_PATH, "/tmp"), 0);
}

TEST(TransferSettings, The_first_trust_path_that_is_set_stays_in_use)
{
    // Sets the path in use before the test and again after it, since it would otherwise carry
    // over. A later trust path changes only trustPath.
    dl_set_option(DL_OPTIONS_SSL_CA_TRUST_USE_PATH, "");
    dl_set_option(DL_OPTIONS_SSL_CA_TRUST_PATH, "/first/");
    dl_set_option(DL_OPTIONS_SSL_CA_TRUST_PATH, "/second/");
    EXPECT_EQ(CurrentSettings().trustPath, "/second/");
    EXPECT_EQ(CurrentSettings().trustPathInUse, "/first/");
    dl_set_option(DL_OPTIONS_SSL_CA_TRUST_USE_PATH, "");
}

TEST(TransferSettings, A_ringtone_is_stored_in_the_slot_that_it_names)
{
    dl_ring_cfg ring{9, 4, {}};
    // Leaves no terminator in the source. The stored text must still end, after 125 characters.
    memset(ring.text, 'r', sizeof ring.text);
    EXPECT_EQ(dl_set_option(DL_OPTIONS_RING_CFG, &ring), 0);
    EXPECT_EQ(CurrentSettings().rings[9].ring, 4);
    EXPECT_EQ(std::string(CurrentSettings().rings[9].text), std::string(125, 'r'));
    // The neighbours of the valid slots 0 to 9.
    for (int slot : {-1, 10}) {
        ring.slot = int8_t(slot);
        EXPECT_EQ(dl_set_option(DL_OPTIONS_RING_CFG, &ring), -1);
    }
    ring = {9, 0, ""};
    dl_set_option(DL_OPTIONS_RING_CFG, &ring);
}

TEST(TransferSettings, Threads_can_write_and_read_at_once)
{
    std::vector<std::thread> threads;
    for (const char* agent : {"one", "another"}) {
        threads.emplace_back([agent] {
            for (int i = 0; i < 200; i++) {
                dl_set_option(DL_OPTIONS_USER_AGENT, agent);
                // The other thread may write between these two calls, so either name is right. A
                // mixture of both, or a part of one, is not.
                const std::string seen = CurrentSettings().userAgent;
                EXPECT_TRUE(seen == "one" || seen == "another") << seen;
            }
        });
    }
    for (std::thread& thread : threads)
        thread.join();
}
