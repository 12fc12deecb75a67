#include <gtest/gtest.h>
#include "DssKeyController.h"
#include "GuiThread.h"
#include "configParser.h"
#include "keypanel.h"

using NS_SETTING::CDssKeyController;

enum { N_A = 0, EVENT = 1, SPEED_DIAL = 2, LINE = 4 };          // places in the page's list of types

static DssKeyData Key(int index)
{
    DssKeyData key;
    CDssKeyController::GetInstance()->GetDssKeyDataById(&key, index, DMT_LINEKEY_MODULE, -1);
    return key;
}

static void Store(int index, const DssKeyData& key)
{
    const std::string action = "line_key_item_" + std::to_string(index);
    CDssKeyController::GetInstance()->SetDssKeyDataByClickAction(key, action, -1);
    GuiThread::Drain();                         // the key panel reads it anew
}

TEST(KeyPage, A_line_on_each_page_comes_and_goes_as_one)
{
    const GuiThread gui;
    LayFiles();
    configParser_Init();
    dsskey_Init();
    DssKeyData line = Key(3);
    line.type = LINE;
    line.line = 0;
    line.lockValue = 2;
    Store(3, line);
    EXPECT_EQ(Key(12).type, LINE);
    EXPECT_EQ(Key(21).type, LINE);

    DssKeyData dial = Key(3);
    dial.type = SPEED_DIAL;
    dial.value = "204";
    Store(3, dial);
    EXPECT_EQ(Key(3).value, "204");
    EXPECT_EQ(Key(12).type, N_A);
    EXPECT_EQ(Key(21).type, N_A);
}
