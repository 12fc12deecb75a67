#include <gmock/gmock.h>
#include <cstring>
#include <fstream>
#include <sstream>
#include "AccountManager.h"
#include "GuiThread.h"
#include "StoredList.h"
#include "TextMessageController.h"
#include "configParser.h"
#include "prefs.h"

using NS_SETTING::CTextMessageController, testing::ElementsAre;

static bool g_sends = true;
bool CAccount::PostSIPClientThreadMsgEx(int, unsigned, int, int, const void*) const { return g_sends; }

static CAccount* Account(int id = 0)
{
    static CAccount accounts[2];
    static const bool loaded = accounts[0].LoadAccountFromConfig("", 0) && accounts[1].LoadAccountFromConfig("", 1);
    return loaded && (id == 0 || id == 1) ? &accounts[id] : nullptr;
}
CAccount* CAccountManager::GetAccountByAccountId(int id) { return Account(id); }
CAccount* CAccountManager::GetAccountByFullName(const char*) { return Account(); }

constexpr char kInbox[] = "OpenSubPage(text_message_inbox)", kOutbox[] = "OpenSubPage(text_message_outbox)",
               kSent[] = "OpenSubPage(text_message_sentbox)", kFile[] = "/config/data/text_message_list.xml";

class Messages : public testing::Test {
protected:
    static void SetUpTestSuite()
    {
        static GuiThread gui;
        LayFiles();
        configParser_Init();
    }
    void SetUp() override
    {
        CTextMessageController::ReleaseInstance();
        remove(kFile);
        Box();
    }
    static CTextMessageController& Box() { return *CTextMessageController::GetInstance(); }

    static void Receive(const std::string& text, size_t missing = 0)
    {
        sipua_ext_user_info_t sender{};
        strcpy(sender.user, "200");
        const std::string record(reinterpret_cast<const char*>(&sender), sizeof sender - missing);
        GuiThread::Hear(PHONE_MSG_INSTANCE_MESSAGE, 0, static_cast<intptr_t>(text.size()), text + record);
    }
    static std::string Stored()
    {
        std::stringstream file;
        file << std::ifstream(kFile).rdbuf();
        return file.str();
    }
    static bool Send(const std::string& text, int time) { return Box().SendTheMessage({0, text, "201", time}); }

    static std::vector<std::string> TextsOf(const char* box)
    {
        TextMsgSimpListData rows;
        rows.count = 100;
        Box().GetMessageList(&rows, box);
        std::vector<std::string> texts;
        for (int i = 0; i < rows.total; ++i) {
            TextMsgItemDetailData message;
            Box().GetMessageDetail(&message, box, i);
            texts.push_back(message.text);
        }
        return texts;
    }
};

TEST_F(Messages, Unread_messages_stay_unread_even_if_the_phone_is_killed)
{
    Receive("Hello");
    Receive("cut off", 1);                      // the sender's record is incomplete
    EXPECT_EQ(Setting_GetTotalUnReadMessage(), 1);
    GuiThread::Until([] { return !Stored().empty(); });
    const std::string stored = Stored();
    CTextMessageController::ReleaseInstance();  // may save the file again
    std::ofstream(kFile) << stored;
    EXPECT_EQ(Setting_GetTotalUnReadMessage(), 1);
    EXPECT_THAT(TextsOf(kInbox), ElementsAre("Hello"));
    EXPECT_EQ(Setting_GetTotalUnReadMessage(), 0);
}

TEST_F(Messages, Overlong_messages_are_truncated_with_an_ellipsis)
{
    Receive("a" + std::string(30000, 'b'));
    EXPECT_THAT(TextsOf(kInbox), ElementsAre("a" + std::string(9999, 'b') + "…"));
}

TEST_F(Messages, The_servers_answers_are_matched_to_sent_messages_in_order)
{
    EXPECT_TRUE(Send("first", 10));
    g_sends = false;
    EXPECT_FALSE(Send("refused", 20));
    g_sends = true;
    EXPECT_TRUE(Send("last", 30));
    GuiThread::Hear(PHONE_MSG_SMS_RESULT, 0, 1);                // "first" failed
    GuiThread::Hear(PHONE_MSG_SMS_RESULT, 0, 0);
    EXPECT_THAT(TextsOf(kSent), ElementsAre("last"));
    EXPECT_THAT(TextsOf(kOutbox), ElementsAre("refused", "first"));
}

// The web pages make the phone save its list, add a message to the file, send it, and make the phone reload the file.
TEST_F(Messages, No_message_is_lost_when_the_web_pages_send_one_at_the_same_time)
{
    Receive("before");
    GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_SMS, 0);
    std::string text = Stored();
    Receive("meanwhile");
    text.insert(text.find("</root_message>"), "<item from_user_name=\"" + Account()->GetUserName() +
                                                  "\" from_server=\"" + Account()->GetServerName() +
                                                  "\" text=\"sent\" status_type=\"2\" group_type=\"3\" time=\"1\"/>");
    std::ofstream(kFile) << text;
    GuiThread::Hear(PHONE_MSG_SMS_RESULT, 0, 0);                // the server is faster than the web page
    GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_SMS, 1);
    EXPECT_THAT(TextsOf(kInbox), ElementsAre("meanwhile", "before"));
    EXPECT_THAT(TextsOf(kSent), ElementsAre("sent"));
}

TEST_F(Messages, Messages_from_the_web_pages_survive_if_the_phone_saves_before_reloading)
{
    Receive("before");
    Receive("removed");
    GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_SMS, 0);
    Box().RemoveMessage(kInbox, 0);
    ChangeList(kMessageList, [](pugi::xml_node list) {
        StoredMessage sent;
        sent.text = "sent on the web";
        sent.box = BOX_OUTBOX;
        sent.status = MESSAGE_READ;
        AppendMessage(list, sent);
    });
    Receive("meanwhile\1");
    EXPECT_TRUE(GuiThread::Until([] { return Stored().find("meanwhile") != std::string::npos; }));
    GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_SMS, 1);
    EXPECT_THAT(TextsOf(kOutbox), ElementsAre("sent on the web"));
    EXPECT_THAT(TextsOf(kInbox), ElementsAre("meanwhile\uFFFD", "before"));
}

TEST_F(Messages, A_message_list_written_by_another_program_keeps_its_order)
{
    Receive("old");
    GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_SMS, 0);
    std::string items;
    for (int i = 1; i <= 60; ++i)
        items += "<item text='" + std::to_string(i) + "' status_type='2' group_type='1' time='" +
                 std::to_string(1000 - i) + "'/>";
    std::ofstream(kFile) << "<root_message>" << items << "</root_message>";
    GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_SMS, 1);
    const std::vector<std::string> texts = TextsOf(kInbox);
    EXPECT_EQ(texts.size(), 50u);
    EXPECT_EQ(texts.front() + "-" + texts.back(), "1-50");
}

TEST_F(Messages, Messages_survive_a_broken_file_and_a_full_box_drops_the_oldest)
{
    for (int i = 0; i < 60; ++i)
        Receive(std::to_string(i));
    std::ofstream(kFile) << "<root_message><item";
    GuiThread::Hear(BROAD_MSG_CONFIG_CHANGE, ST_SMS, 1);
    EXPECT_EQ(Setting_GetTotalUnReadMessage(), 50);
    EXPECT_EQ(TextsOf(kInbox).size(), 50u);
}
