/*
 * Tests the call log through its public functions, with the status bar replaced by a list of the
 * texts it would show. Registering again stands for a restart, because it reads the log from its
 * file. The log and the list of texts are shared by all tests here and outlive each one, so their
 * order matters.
 */
#include "CallLog.h"
#include <filesystem>
#include <gmock/gmock.h>
#include "configParser.h"
#include "phonekit.h"

using NS_CALLLOG::CCallLogModel;
using testing::ElementsAre;

static std::vector<std::string> g_items;
void CommonUnits_AddStatus(int, const std::string& text) { g_items.push_back(text); }
void CommonUnits_RemoveStatus(int) {}

static void Add(int type, const std::string& number, bool isNews = true)
{
    CallLogAddItemData call;
    call.isNews = isNews;
    call.type = type;
    call.remoteNumber = number;
    call.remoteName = "as the caller says";
    CallLog_AddLog(&call);
}

// The tests expect the newest call first.
static std::vector<std::string> Numbers(int type)
{
    std::vector<std::string> numbers;
    for (const CallLogAddItemData& call : CCallLogModel::GetInstance()->GetLogs(type))
        numbers.push_back(call.remoteNumber);
    return numbers;
}

class CallLog : public testing::Test {
protected:
    static void SetUpTestSuite() { std::filesystem::create_directories("/config/data"); }
};

TEST_F(CallLog, The_log_survives_a_restart_and_keeps_the_latest_100_calls_of_each_type)
{
    // Beyond 2147483647, so a signed 32-bit time could not hold it.
    constexpr long long k2040 = 2208988800;
    CallLogAddItemData late;
    late.type = 5;
    late.startTime = k2040;
    CallLog_AddLog(&late);
    Add(2, "received \"<&>\"");
    // Makes 101 calls, one too many: "0" drops out and "1" becomes the oldest.
    for (int call = 0; call <= 100; ++call)
        Add(1, std::to_string(call));
    CallLog_RegisterMessage();                  // reads the file
    EXPECT_EQ(Numbers(1).size(), 100u);
    EXPECT_EQ(Numbers(1).back(), "1");
    EXPECT_EQ(CallLog_GetLastOutCall(), "100");
    EXPECT_THAT(Numbers(2), ElementsAre("received \"<&>\""));
    EXPECT_EQ(CCallLogModel::GetInstance()->GetLogs(5).front().startTime, k2040);

    CCallLogModel::GetInstance()->RemoveAllLogsByClickAction("OpenSubPage(call_log_2)");
    // The calls of types 2 and 5 remain; the action clears the 100 of type 1.
    EXPECT_EQ(Numbers(0).size(), 2u);
}

TEST_F(CallLog, Missed_calls_that_the_user_has_not_seen_still_count_after_a_restart)
{
    Add(3, "200");
    CallLog_RegisterMessage();                  // reads the file
    Add(3, "201");
    CallLog_SetSeen();
    CallLog_RegisterMessage();
    Add(3, "202");
    CCallLogModel::GetInstance()->RemoveAllLogsByClickAction("OpenSubPage(call_log_1)");
    CallLog_RegisterMessage();
    // The texts come from the first call, the first restart, the second call and the third. Seen
    // or removed calls add none. The list is not emptied first, so the test before must leave it
    // empty.
    EXPECT_THAT(g_items, ElementsAre("Missed calls: 1", "Missed calls: 1", "Missed calls: 2", "Missed calls: 1"));
}

TEST_F(CallLog, Calls_forwarded_by_the_user_are_not_counted_as_new)
{
    CallLog_SetSeen();
    // Drops the texts of earlier tests.
    g_items.clear();
    Add(4, "300", false);
    Add(4, "301");
    CallLog_RegisterMessage();
    // Only "301" counts, once when added and once after the restart.
    EXPECT_THAT(g_items, ElementsAre("Forwarded calls: 1", "Forwarded calls: 1"));
}

TEST_F(CallLog, Logged_calls_show_the_current_name_of_the_contact)
{
    Add(2, "300");
    // Reads the log anew at each call, so it sees both the update and the reset.
    const auto name = [] { return CCallLogModel::GetInstance()->GetLogs(2).front().remoteName; };
    const CallLogUpdateData contact = {"300", "", "", "Anna"};
    CallLog_UpdateLog(&contact);
    EXPECT_EQ(name(), "Anna");
    CallLog_ResetLogContactName();
    EXPECT_EQ(name(), "as the caller says");
}
