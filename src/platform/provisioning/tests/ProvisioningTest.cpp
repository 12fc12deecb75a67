#include <fstream>
#include <gmock/gmock.h>
#include "Files.h"
#include "Peer.h"
#include "etlMessage.h"
#include "messages.h"
#include "standin.h"

TEST(Provisioning, Runs_and_reports_the_result)
{
    Process service({"autoServer", "-d"});
    ASSERT_TRUE(Eventually([] { return msgGetThreadByName("autoServer") != 0; }));
    const unsigned thread = msgGetThreadByName("autoServer");
    EXPECT_EQ(msgSendMsgToThread(thread, AUTOP_MSG_GET_STATE, 0, 0), 0);

    standin_set("autop", "result", "1 1");
    const std::string url = "ftp://ann:pa ss@1@host/folder", file = "/tmp/xml_browser_config.cfg";
    msgPostMsgToThread(thread, AUTOP_MSG_START, 0, 0);
    msgPostMsgToThreadEx(thread, AUTOP_MSG_RUN, 1, 0, static_cast<int>(url.size()) + 1, url.c_str());
    EXPECT_EQ(msgSendMsgToThread(thread, AUTOP_MSG_GET_STATE, 0, 0), 1);
    EXPECT_TRUE(Eventually([=] { return msgSendMsgToThread(thread, AUTOP_MSG_GET_STATE, 0, 0) == 0; }));

    std::ofstream(file) << "a = 1\n";
    msgPostMsgToThreadEx(thread, AUTOP_MSG_APPLY_FILE, 0, 0, static_cast<int>(file.size()) + 1, file.c_str());
    msgPostMsgToThread(thread, TM_QUIT, 0, 0);
    EXPECT_TRUE(service.Succeeded());
    EXPECT_EQ(ReadText("/tmp/standin/provision.cfg"), "a = 1\n");

    const std::string record = ReadText("/tmp/standin/record");
    EXPECT_THAT(record, testing::HasSubstr("autop < autoServer 0xB000A 1 0 \"ftp://host/folder\"\n"));
    const std::string result = "autop > 0x10201 1 1\n";
    EXPECT_THAT(record, testing::HasSubstr(result));
    EXPECT_EQ(record.find(result), record.rfind(result)) << "the phone waited for only one of the runs";
}
