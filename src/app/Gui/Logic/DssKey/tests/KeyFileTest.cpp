/*
 * Writes key files, lets the manager load them, and compares the file, the keys and what they show
 * with what is expected. InitModuleKeys loads the keys at the start, OnConfigChange takes over a
 * file changed by others, and ChangeKeys edits records from inside the program. Since all of these
 * share the file on disk, the order of writing and loading is what the tests depend on.
 */
#include "DssKeyBLF.h"
#include "Files.h"
#include "KeyStore.h"
#include "KeyTest.h"
#include "messages.h"

using testing::ElementsAre;

constexpr char kLineKeys[] = "linekey.xml";

TEST_F(KeyTest, Invalid_key_records_are_corrected_in_the_file)
{
    const std::vector<std::string> written = {"6|0|5", "21|0", "15|1|2", "46|3", "99|1", "13|1|300",
                                              "0",     "0",    "15|1|2", "15|1|2"};
    WriteKeys(kLineKeys, written);
    keys.InitModuleKeys();
    // Unusable types become "0" with line -1, though the value 5 of the first survives. Type 21
    // turns into a line key of its own index. The lock value 2 is kept on keys 2 and 8 but reset
    // to 0 on key 9, the tenth.
    EXPECT_THAT(ReadKeys(kLineKeys),
                ElementsAre("0|-1|5", "15|1", "15|1|2", "0|-1", "0|-1", "13|1|300", "0", "0", "15|1|2", "15|1|0"));

    // Type 46 was cleared above; with this setting on, the same record is valid and stays.
    Set("BSFTActive", "1");
    WriteKeys(kLineKeys, {"46|3"});
    keys.InitModuleKeys();
    EXPECT_THAT(ReadKeys(kLineKeys), ElementsAre("46|3"));
}

// Provisioning servers may write such files.
TEST_F(KeyTest, A_key_without_a_line_number_belongs_to_the_first_line)
{
    const std::string item = "<item type='13'><itemdata value='302'/></item>";
    // The second item has no line either, but its type makes it a line key of its own index, 1,
    // and not 0.
    WriteText("/config/data/linekey.xml", "<dsskey>" + item + "<item type='21'/><item type='0'/></dsskey>");
    keys.InitModuleKeys();
    EXPECT_EQ(Key(0)->GetRecord().iLineIndex, 0);
    EXPECT_EQ(Key(1)->GetRecord().iLineIndex, 1);
    WriteText("/config/data/programkey.xml", "<programkey>" + item + "</programkey>");
    CKeyStore softKeys(KEYS_OF_IDLE_SCREEN);
    softKeys.Load();
    EXPECT_EQ(softKeys.GetKey(0).line, "-1") << "a soft key calls on the default line";
}

// The web pages and provisioning write the files while keys are in use.
TEST_F(KeyTest, Only_keys_with_changed_records_are_recreated)
{
    WriteKeys(kLineKeys, {"16|0|301|Eve", "16|0|302|Max", "16|0|303|Ada"});
    keys.InitModuleKeys();
    for (const int i : {0, 1, 2})
        Key(i)->UpdateRemoteStatus(CN_BLF_STATUS_TALKING);

    // Key 0 is unchanged, key 1 gets a new label, key 2 a new number, and key 3 is added. A new
    // label keeps the red lamp; a new number loses it, since the status belonged to the former
    // party.
    WriteKeys(kLineKeys, {"16|0|301|Eve", "16|0|302|Maxi", "16|0|309|Ada", "13|0|310|Bob"});
    msgObject changed(BROAD_MSG_CONFIG_CHANGE, ST_DSSKEY, DMT_LINEKEY_MODULE, 2, "\3");
    keys.OnConfigChange(changed);
    EXPECT_EQ(lamps[0] + ", " + lamps[1] + ", " + lamps[2], "red, red, ");
    EXPECT_THAT(labels, testing::IsSupersetOf({std::pair(1, std::string("Maxi")), std::pair(3, std::string("Bob"))}));

    WriteKeys(kLineKeys, {"16|0|301|Eve"});
    keys.OnConfigChange(changed);
    EXPECT_EQ(lamps[0], "red");
    EXPECT_EQ(lamps[1] + labels[1] + labels[3], "") << "keys that are no longer in the file";
}

TEST_F(KeyTest, A_key_without_a_label_shows_its_type)
{
    WriteKeys(kLineKeys, {"13", "24", "5", "0"});
    keys.InitModuleKeys();
    // Hides the fixture's labels: these are taken from the data of the keys, not from what was
    // displayed.
    std::vector<std::string> labels;
    for (const int i : {0, 1, 2, 3})
        labels.push_back(Key(i)->GetDataForUI().strLabel);
    EXPECT_THAT(labels, ElementsAre("Speed Dial", "Paging", "DND", ""));
}

TEST_F(KeyTest, A_key_change_keeps_what_other_programs_have_written_meanwhile)
{
    WriteKeys(kLineKeys, {"13|0|300|Bob", "0"});
    keys.InitModuleKeys();
    // Written behind the manager's back, so ChangeKeys has to read the file again before it
    // applies the change. Otherwise saving key 1 would bring back Bob on key 0.
    WriteKeys(kLineKeys, {"13|0|555|Taxi", "0"});
    keys.GetPhoneKeys().ChangeKeys([](DssKeyLogicData& record) {
        if (record.iDsskeyID == 1)
            record.eDKType = DSSKEY_DND;
    });
    EXPECT_THAT(ReadKeys(kLineKeys), ElementsAre("13|0|555|Taxi", "5|-1"));
    EXPECT_EQ(Key(0)->GetValue(), "555");
}

TEST_F(KeyTest, One_key_per_page_is_reserved_for_paging_if_there_are_several_pages)
{
    std::vector<std::string> written(12, "0");
    // A line key locked on each page, which the last queries look for on page two.
    written[2] = "15|0|2";
    WriteKeys(kLineKeys, written);
    keys.InitModuleKeys();
    EXPECT_EQ(keys.GetPhoneKeys().GetPerPageCount(), 10);
    // Index 10 lies beyond the first ten keys, so a second page is needed and each page gives up
    // one key for paging.
    written[10] = "13|0|300";
    WriteKeys(kLineKeys, written);
    keys.InitModuleKeys();
    int lock = -1;
    EXPECT_EQ(keys.GetPhoneKeys().GetPerPageCount(), 9);
    // With nine keys to a page, indices 0 to 8 fill the first, so 9 is on page 2. Index 11 has
    // place 11 - 9 = 2 there, which is covered by the locked key 2.
    EXPECT_EQ(keys.GetPhoneKeys().QueryDsskeyLocalPage(9, &lock), 2);
    EXPECT_EQ(keys.GetPhoneKeys().QueryLockDssKey(11, &lock), 2);
    EXPECT_EQ(lock, 0);
}
