#include <gtest/gtest.h>
#include "DssKeyController.h"
#include "Files.h"
#include "GuiThread.h"
#include "configParser.h"
#include "keypanel.h"

using NS_SETTING::CDssKeyController;

enum { N_A = 0, LINE = 4 };          // positions in the page's list of types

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
    GuiThread::Drain();                         // the key panel reads the key again
}

// A file of an older version: key 3 is a line key shown on each page, with a copy at position 12. The user has
// replaced the copy at position 21 by another key.
TEST(KeyPage, A_line_key_shown_on_every_page_does_not_overwrite_other_keys)
{
    const GuiThread gui;
    LayFiles();
    std::string keys;
    for (int key = 0; key < 27; ++key)
        keys += key == 3    ? R"(<item type="15"><itemdata value="2" line="0" label="" extension=""/></item>)"
                : key == 12 ? R"(<item type="15"><itemdata value="0" line="0" label="" extension=""/></item>)"
                : key == 21 ? R"(<item type="13"><itemdata value="555" line="0" label="Mum" extension=""/></item>)"
                            : R"(<item type="0"/>)";
    WriteText("/config/data/linekey.xml", "<dsskey>" + keys + "</dsskey>");
    configParser_Init();
    dsskey_Init();
    EXPECT_EQ(Key(12).type, N_A);

    DssKeyData line = Key(3);
    DssKeyData own = line;                      // the user's own key for the same line
    own.lockValue = 0;
    Store(12, own);
    for (const int lock : {0, 2, 0}) {
        line.lockValue = lock;
        line.line = lock;                       // otherwise the page sees no change
        Store(3, line);
        EXPECT_EQ(Key(12).type, LINE);
        EXPECT_EQ(Key(21).value, "555");
    }
}
