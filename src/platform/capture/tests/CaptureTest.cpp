#include <filesystem>
#include <fstream>
#include <gtest/gtest.h>
#include "Peer.h"
#include "etlMessage.h"
#include "messages.h"

TEST(Capture, Saves_an_empty_capture_below_tmp)
{
    Process service({"pcapserver"});
    ASSERT_TRUE(Eventually([] { return msgGetThreadByName("app_pcapServer") != 0; }));
    const unsigned thread = msgGetThreadByName("app_pcapServer");
    const auto state = [=] { return msgSendMsgToThread(thread, PCAP_MSG_GET_STATE, 0, 0); };
    EXPECT_EQ(state(), 0);
    msgSendMsgToThread(thread, PCAP_MSG_START, 0, 0);
    EXPECT_EQ(state(), 1);
    msgSendMsgToThread(thread, PCAP_MSG_STOP, 0, 0);
    EXPECT_EQ(state(), 0);

    const auto save = [=](const std::string& path) {
        const int size = static_cast<int>(path.size()) + 1;
        return msgSendMsgToThreadTimeoutEx(thread, PCAP_MSG_SAVE, 0, 0, size, path.c_str(), -1);
    };
    EXPECT_EQ(save("/tmp/28.0_1_2.pcap"), 1);
    std::ifstream file("/tmp/28.0_1_2.pcap", std::ios::binary);
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(file), {}),
              std::string("\xD4\xC3\xB2\xA1\2\0\4\0\0\0\0\0\0\0\0\0\xFF\xFF\0\0\1\0\0\0", 24));

    std::filesystem::create_symlink("/config", "/tmp/link");
    for (const char* path : {"/config/a.pcap", "/tmp/../config/a.pcap", "/tmp/link/a.pcap", ""})
        EXPECT_EQ(save(path), 0) << path;
    EXPECT_FALSE(std::filesystem::exists("/config/a.pcap"));
    msgPostMsgToThread(thread, TM_QUIT, 0, 0);
    EXPECT_TRUE(service.Succeeded());
}
