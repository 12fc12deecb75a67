#include "DialHits.h"
#include <QLineEdit>
#include <filesystem>
#include "CallLog.h"
#include "Files.h"
#include "ScreenTest.h"

class DialHits : public ScreenTest {
protected:
    void TearDown() override
    {
        ScreenTest::TearDown();
        NS_CALLLOG::CCallLogModel::GetInstance()->RemoveAllLogsByClickAction("OpenSubPage(call_log_1)");
    }
    struct Screen : CBaseDialog {
        QLineEdit input{this};
        std::string taken;
        CDialHits hits{&input, [this](const DialTarget& hit) { taken = hit.strNumber; }};
    };
};

TEST_F(DialHits, Search_hits_can_be_chosen_by_key_or_touch_and_leave_other_keys_alone)
{
    std::filesystem::create_directories("/config/data");
    WriteText("/config/data/super_search.xml", "<root_super_search><item id_name='calllog_search' priority='1' "
                                               "enable='1'/></root_super_search>");
    for (const char* number : {"2603", "2602", "2601", "30"}) {
        CallLogAddItemData call;
        call.type = 1;
        call.remoteNumber = number;
        CallLog_AddLog(&call);
    }
    auto* screen = Open<Screen>("screen");
    screen->hits.Place(90, 160);                // two rows
    screen->input.setText("26");
    EXPECT_FALSE(screen->hits.HandleKey(PHONE_KEY_DOWN)) << "no hits yet";
    ASSERT_TRUE(QTest::qWaitFor([&] { return screen->hits.isVisible(); }, 20000));
    for (const int key : {int(PHONE_KEY_OK), int(PHONE_KEY_UP), int('7')})
        EXPECT_FALSE(screen->hits.HandleKey(key)) << key;
    for (int i = 0; i < 4; ++i)                 // one more than there are hits
        EXPECT_TRUE(screen->hits.HandleKey(PHONE_KEY_DOWN));
    EXPECT_TRUE(screen->hits.HandleKey(PHONE_KEY_OK));
    EXPECT_EQ(screen->taken, "2603");
    SkipPressGuard();
    QTest::mouseClick(&screen->hits, Qt::LeftButton, {}, {50, 10});
    EXPECT_EQ(screen->taken, "2602") << "the list has scrolled";
    screen->hits.HandleKey(PHONE_KEY_UP);
    screen->hits.HandleKey(PHONE_KEY_UP);
    QTest::mouseClick(&screen->hits, Qt::LeftButton, {}, {50, 10});
    EXPECT_EQ(screen->taken, "2602") << "the touch was meant for the row before";

    screen->input.setText("268");
    EXPECT_FALSE(screen->hits.isVisible());
}
