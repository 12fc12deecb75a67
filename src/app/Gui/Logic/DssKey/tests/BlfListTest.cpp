/*
 * Follows BLF lists from the text of a notification to the keys and the pick-up menu. Body writes
 * a notification, and Parsed turns it into the list that the first tests examine directly. The
 * tests on KeyTest hand such lists to the key manager and then compare the key file, the labels
 * and the lamps. Those for the menu send it call notices instead, and read back its lines or
 * whether it wants to be shown. Key records are written as type|line|value|label, with later
 * fields left out where they do not matter.
 */
#include <sys/stat.h>
#include "AccountManager.h"
#include "BLFList/AutoBLFList.h"
#include "BLFList/PickupMenu.h"
#include "DssKeyBLF.h"
#include "KeyTest.h"
#include "messages.h"

using testing::ElementsAre;

// One call of a user as the notification reports it. The user need not be a member of the list,
// and farEnd serves both as the display name and as the number of the other party.
struct Dialog {
    std::string user, state, direction, farEnd;
};

// The list of members comes first, then one part per dialog, so two dialogs of the same user
// become two parts. Member 301 gets the name "Name 301", which the tests later expect on labels.
static std::string Body(const std::string& fullState, const std::vector<std::string>& members,
                        const std::vector<Dialog>& dialogs)
{
    std::string body = "--x\r\nContent-Type: application/rlmi+xml\r\n\r\n<?xml version=\"1.0\"?><list fullState=\"" +
                       fullState + "\">";
    for (const std::string& user : members)
        body += "<resource uri=\"sip:" + user + "@pbx\"><name>Name " + user + "</name></resource>";
    body += "</list>\r\n";
    for (const Dialog& dialog : dialogs)
        body += "--x\r\nContent-Type: application/dialog-info+xml\r\n\r\n<?xml version=\"1.0\"?>"
                "<dialog-info entity=\"sip:" + dialog.user + "@pbx\"><dialog direction=\"" + dialog.direction + "\">"
                "<state>" + dialog.state + "</state><local><identity>sip:" + dialog.user + "@pbx</identity></local>"
                "<remote><identity display=\"" + dialog.farEnd + "\">sip:" + dialog.farEnd + "@pbx</identity></remote>"
                "</dialog></dialog-info>\r\n";
    return body + "--x--";
}

static CBLFListParse Parsed(const std::string& body)
{
    CBLFListParse list;
    // EXPECT and not ASSERT, because ASSERT_TRUE can be used only in functions that return void.
    EXPECT_TRUE(list.Parse(body));
    return list;
}

// 301 is talking in one call and ringing in another, and talking wins. 303 and 304 differ in that
// a terminated dialog means idle, while no dialog at all leaves the status unknown. The dialog of
// 999 is dropped, as 999 is no member; otherwise the list would have six entries.
TEST(BlfList, A_member_with_several_calls_shows_the_most_important_one)
{
    const CBLFListParse list = Parsed(Body("true", {"301", "302", "303", "304"},
                                           {{"301", "confirmed", "recipient", "X"}, {"301", "early", "recipient", "Y"},
                                            {"302", "early", "initiator", "Z"}, {"303", "terminated", "", ""},
                                            {"999", "confirmed", "", ""}}));
    EXPECT_EQ(list.GetList().size(), 5u) << "four members, and a second call of the first";
    EXPECT_EQ(list.GetStatus("301"), CN_BLF_STATUS_TALKING);
    EXPECT_EQ(list.GetStatus("302"), CN_BLF_STATUS_CALLOUT);
    EXPECT_EQ(list.GetStatus("303"), CN_BLF_STATUS_IDLE);
    EXPECT_EQ(list.GetStatus("304"), CN_BLF_STATUS_UNKOWN);
}

TEST(BlfList, A_truncated_part_does_not_affect_the_others)
{
    std::string body = Body("false", {"301", "302"}, {{"301", "confirmed", "", "X"}, {"302", "confirmed", "", "X"}});
    // Removes the 14 characters of the first closing tag, which is that of 301; the part of 302
    // stays whole.
    body.erase(body.find("</dialog-info>"), 14);
    const CBLFListParse list = Parsed(body);
    EXPECT_FALSE(list.IfFullList());
    EXPECT_EQ(list.GetStatus("301"), CN_BLF_STATUS_UNKOWN);
    EXPECT_EQ(list.GetStatus("302"), CN_BLF_STATUS_TALKING);
    // The right content type and the start of the XML are not enough: without a complete list,
    // Parse must fail.
    EXPECT_FALSE(CBLFListParse().Parse("application/rlmi+xml <?xml"));
}

// The dialog's state is confirmed, yet the callpark element must win over it, and the remote name
// comes from the identity inside that element. The part is added behind the closing --x-- without
// a boundary, so it has to be found by its content type.
TEST(BlfList, A_parked_call_is_recognised_by_its_callpark_element)
{
    const std::string parked =
        "application/dialog-info+xml <?xml version=\"1.0\"?>"
        "<dialog-info xmlns:bw=\"http://schema.broadsoft.com/callpark\" entity=\"sip:301@pbx\">"
        "<dialog><state>confirmed</state><bw:callpark><bw:parked><identity display=\"Kim\">sip:400@pbx</identity>"
        "</bw:parked></bw:callpark></dialog></dialog-info>";
    const CBLFListParse list = Parsed(Body("true", {"301"}, {}) + parked);
    EXPECT_EQ(list.GetStatus("301"), CN_BLF_STATUS_PARKED);
    EXPECT_EQ(list.GetElement("301")->strRemoteName, "Kim");
}

// ---- On the keys

static ino_t FileNumber()                       // another one when the file was written
{
    // The inode number tells a file that was replaced by a new one; writing into the same file
    // would leave it unchanged.
    struct stat status = {};
    stat("/config/data/linekey.xml", &status);
    return status.st_ino;
}

TEST_F(KeyTest, BLF_list_members_fill_free_keys_until_the_list_is_withdrawn)
{
    const std::vector<std::string> own = {"15|0|0", "13|0|300|Bob", "15|2|0", "0", "0"};
    Set("AutoBlfListEnable", "1");
    LoadKeys(own);
    keys.UpDateBlfListRemoteStatus(0, Parsed(Body("true", {"301", "302"}, {{"301", "confirmed", "", "X"}})));
    const std::vector<std::string> filled = {"15|0|0", "13|0|300|Bob", "39|0", "39|0", "0"};
    EXPECT_EQ(ReadKeys("linekey.xml"), filled);
    EXPECT_EQ(labels[2] + labels[3], "Name 301Name 302");
    EXPECT_EQ(lamps[2], "red");

    const ino_t written = FileNumber();
    // A notification that is not full names only what changed, so 301 keeps its key although it is
    // absent here.
    keys.UpDateBlfListRemoteStatus(0, Parsed(Body("false", {"302"}, {{"302", "early", "", "X"}})));
    EXPECT_EQ(lamps[3], "red flash 4");
    EXPECT_EQ(FileNumber(), written) << "a change of state writes no file";

    inCall = true;
    // Withdrawn during a call, the list keeps its keys for now; IsNeedUpdate remembers the work,
    // and QueryBlfList does it after the call.
    keys.ResetBlfListByLineId(0);
    EXPECT_EQ(ReadKeys("linekey.xml"), filled) << "keys do not change during a call";
    inCall = false;
    ASSERT_TRUE(keys.GetAutoLists().IsNeedUpdate());
    keys.GetAutoLists().QueryBlfList();
    Pass(1);
    // Keys given back become line keys of their own index, so key 3, which was "0" before, returns
    // as "15|3|0".
    EXPECT_THAT(ReadKeys("linekey.xml"), ElementsAre("15|0|0", "13|0|300|Bob", "15|2|0", "15|3|0", "0"));
}

TEST_F(KeyTest, BLF_list_members_are_assigned_to_free_keys_again_after_each_change)
{
    const std::string list = Body("true", {"301", "302"}, {});
    // Gives each BLF list key as its absolute index and number. Indices from 30 on are keys of the
    // expansion module, the first 30 those of the phone.
    const auto members = [&] {
        std::string text;
        for (CDssKeyBLFList* key : keys.GetKeys<CDssKeyBLFList>())
            text += std::to_string(key->GetKeyInfo().GetAbsoluteIndex()) + ": " + key->GetValue() + ", ";
        return text;
    };
    const auto write = [&](std::vector<std::string> records) {
        records.resize(27, "13");               // no other key is free
        WriteKeys("linekey.xml", records);
        // The size of 2 covers the byte 3 and the zero that ends the literal.
        msgObject changed(BROAD_MSG_CONFIG_CHANGE, ST_DSSKEY, DMT_LINEKEY_MODULE, 2, "\3");
        keys.OnConfigChange(changed);
    };
    Set("AutoBlfListEnable", "1");
    write({"15|0|0", "15|1|0", "0"});
    WriteKeys("expkey0.xml", {"0"});
    keys.UpDateBlfListRemoteStatus(0, Parsed(list));
    EXPECT_EQ(members(), "2: 301, ") << "there is one free key";
    keys.SetEXPModules(DMT_KMX3_MODULE, 1);
    EXPECT_EQ(members(), "2: 301, 30: 302, ") << "a module adds free keys";
    // Key 2 is lost to the list, so 301 moves to the first free key of the module and 302 to the
    // one after it.
    write({"15|0|0", "15|1|0", "13|0|555"});
    EXPECT_EQ(members(), "30: 301, 31: 302, ") << "the user has assigned the free one";

    inCall = true;
    keys.ResetBlfListByLineId(0);               // the line is lost, and comes back
    // The same list returns before the call ends, so the postponed work must leave the members
    // where they were.
    keys.UpDateBlfListRemoteStatus(0, Parsed(list));
    inCall = false;
    keys.GetAutoLists().QueryBlfList();
    Pass(1);
    EXPECT_EQ(members(), "30: 301, 31: 302, ");
    keys.SetCableConnected(false);
    EXPECT_EQ(members(), "30: 301, 31: 302, ") << "the members can still be called";

    // Indices 9 and 10 are both free, but 9 is the hidden tenth key. So 301 goes to 10, and 302
    // finds its place on the module.
    write({"15|0|2", "13", "13", "13", "13", "13", "13", "13", "13", "0", "0"});
    EXPECT_EQ(members(), "10: 301, 30: 302, ") << "the line key locked on each page hides the tenth key";

    Set("AutoBlfListEnable", "0");
    keys.GetAutoLists().UnboundBLFlist();
    EXPECT_EQ(members(), "");
    // The user has chosen type 39 here, so the key gets a member although automatic assignment is
    // off. No new notification is needed, as the list is still known.
    write({"15|0|0", "39|0|555|Taxi"});
    EXPECT_EQ(members(), "1: 301, ") << "not the key's former number";
}

TEST_F(KeyTest, BLF_list_members_use_the_keys_reserved_for_their_line)
{
    LoadKeys({"39|0", "39|1", "39|0", "39|0"});
    keys.UpDateBlfListRemoteStatus(0, Parsed(Body("true", {"301", "302"}, {{"302", "confirmed", "", "X"}})));
    EXPECT_EQ(Key(0)->GetValue() + Key(1)->GetValue() + Key(2)->GetValue() + Key(3)->GetValue(), "301302");
    EXPECT_EQ(lamps[2], "red");
    // A full list replaces the former one: 303 takes key 0, and key 2 loses both its number and
    // its light.
    keys.UpDateBlfListRemoteStatus(0, Parsed(Body("true", {"303"}, {})));
    EXPECT_EQ(Key(0)->GetValue() + Key(2)->GetValue(), "303");
    EXPECT_EQ(lamps[2], "");
}

// ---- The pick-up menu

static msgObject Notice(bool isUpdate, const std::vector<key_status>& calls)
{
    // The size counts bytes, not calls; a notice without calls has size 0.
    const int size = static_cast<int>(calls.size() * sizeof(key_status));
    return {PHONE_MSG_KEY_STATUS_UPDATE, 0, isUpdate, size, calls.data()};
}

TEST_F(KeyTest, The_pickup_menu_lists_the_calls_that_are_still_ringing)
{
    const key_status eve = {2, 0, CN_BLF_STATUS_RINGING, "Tom", "Eve"};
    const key_status max = {3, 0, CN_BLF_STATUS_RINGING, "Kim", "Max"};
    // Each copy differs from eve in one field: answered is the same call in another state, second
    // is a call from another party to the same key.
    key_status answered = eve, second = eve;
    answered.status = CN_BLF_STATUS_TALKING;
    strcpy(second.remote, "Ann");
    Set("IndicationBLFPickup", "1");
    CPickupMenu menu(keys);
    const auto lines = [&] {
        VNList<std::string> list;
        menu.GetMenuList(list);
        std::string text;
        for (const std::string& line : list)
            text += line + "; ";
        return text;
    };
    // The cases build on each other through the one menu, so their order matters. A repeated call
    // is listed once, an answered one goes and a new one is added at the end. An empty update
    // changes nothing, while an empty notice that is no update clears the list.
    const struct {
        msgObject notice;
        const char* lines;
    } cases[] = {
        {Notice(true, {eve, max, eve}), "Eve <- Tom; Max <- Kim; "},
        {Notice(true, {answered, second}), "Max <- Kim; Eve <- Ann; "},
        {Notice(true, {}), "Max <- Kim; Eve <- Ann; "},
        {Notice(false, {}), ""},
    };
    // Copied, not bound by reference: cases is const, and OnPickupUpdateMsg takes a message it may
    // change.
    for (auto [notice, expected] : cases) {
        menu.OnPickupUpdateMsg(notice);
        EXPECT_EQ(lines(), expected);
    }
    msgObject again = Notice(true, {eve});
    menu.OnPickupUpdateMsg(again);
    EXPECT_TRUE(menu.BeNeedShowPickupMenu());
    menu.CancelPickupMenuShow();
    EXPECT_FALSE(menu.BeNeedShowPickupMenu());
}

TEST_F(KeyTest, The_pickup_menu_closes_when_the_key_of_the_ringing_party_is_reassigned)
{
    CPickupMenu& menu = *CPickupMenu::GetInstance();
    Set("IndicationBLFPickup", "1");
    LoadKeys({"39|0", "16|0|303"});
    keys.UpDateBlfListRemoteStatus(0, Parsed(Body("true", {"301"}, {})));
    // Entry 0 gives key 0 another list member, entry 1 turns key 1 into another kind of key. No
    // notice says that the call has ended, so the change of the key alone must close the menu.
    const std::function<void()> changes[] = {
        [&] { keys.UpDateBlfListRemoteStatus(0, Parsed(Body("true", {"302"}, {}))); },
        [&] { LoadKeys({"39|0", "13|0|777"}); }};
    for (int key = 0; key < 2; ++key) {
        msgObject rings = Notice(true, {{key, 0, CN_BLF_STATUS_RINGING, "Tom", "Eve"}});
        menu.OnPickupUpdateMsg(rings);
        EXPECT_TRUE(menu.BeNeedShowPickupMenu()) << key;
        changes[key]();
        EXPECT_FALSE(menu.BeNeedShowPickupMenu()) << key;
    }
}
