/*
 * Tests the local phonebook together with its files, the call log, the line keys and the web
 * pages' access to the same data. A test typically writes XML files, builds a model from them,
 * changes something and then checks the files or a second, fresh model, which shows what was
 * really saved. Tests that go through messages or timers use the single instance, because the
 * handlers work on that one; they release it so that its contacts do not reach the next test.
 * CContactLocalManager plays the web pages' side.
 */
#include <sys/mount.h>
#include <filesystem>
#include <fstream>
#include <map>
#include "CallLog.h"
#include "ContactGeneralModel.h"
#include "ContactLocalManager.h"
#include "DirectoryTest.h"
#include "FakeClock.h"
#include "Files.h"
#include "KeyStore.h"
#include "Local/ContactSearch.h"
#include "Peer.h"
#include "contacts.h"
#include "etlMsgHandler.h"
#include "messages.h"
#include "phonekit.h"

using namespace NS_DIRECTORY;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

static std::map<std::string, std::string> g_callLog;            // names by number
void CallLog_ResetLogContactName() { g_callLog.clear(); }
void NS_CALLLOG::CCallLogModel::UpdateDispName(std::list<SuperSearchItemData>& list)
{
    // A later item overwrites an earlier one with the same number, so the map shows the name that
    // would finally stand in the log.
    for (const SuperSearchItemData& item : list)
        g_callLog[item.number] = item.name;
}

namespace {

constexpr char kContacts[] = "/config/data/contact_list.xml", kGroups[] = "/config/data/contact_group_list.xml";

ContactGeneralItemData Contact(const std::string& name, const std::string& office = "", const std::string& group = "")
{
    ContactGeneralItemData contact;
    contact.name = name;
    contact.officeNumber = office;
    contact.groupName = group;
    return contact;
}

// Contact i has the number 5000 + i, so with a count of 1000 the last is "Contact 999" with 5999.
void WriteContacts(int count)
{
    std::ofstream file(kContacts);
    file << "<root_contact>";
    for (int i = 0; i < count; ++i)
        file << "<contact display_name='Contact " << i << "' office_number='" << 5000 + i << "'/>";
    file << "</root_contact>";
}

}

class Phonebook : public DirectoryTest {};

TEST_F(Phonebook, A_callers_number_finds_the_contacts_name_ringtone_and_picture)
{
    // An empty file is enough, as only its existence matters for ann's ringtone.
    WriteText("/tmp/ann.wav", "");
    WriteText(kGroups, "<root_group><group id_name='5' display_name='Club' ring='/tmp/club.wav'/></root_group>");
    WriteText(kContacts, R"(<root_contact>
        <contact display_name='ann' office_number='1' other_number='9' ring='/tmp/ann.wav' default_photo='/tmp/a.png'/>
        <contact display_name='Bob' office_number='9' mobile_number='2' ring='/tmp/lost.wav' group_id_name='5'/>
        <contact display_name='Eve' mobile_number='3' group_id_name='1'/>
        <contact display_name='Old' office_number='4' group_id_name='77'/></root_contact>)");
    CContactGeneralModel phonebook;
    // Number 9 belongs to both ann and Bob, and ann, the earlier contact, wins. Bob's own ringtone
    // file does not exist, so 2 gives the ringtone of his group 5. Eve is in group 1, the
    // blacklist. An empty or null number must match nobody, though some contacts have empty number
    // fields.
    const struct {
        const char *number, *name, *ring;
        bool black = false;
    } callers[] = {{"1", "ann", "/tmp/ann.wav"}, {"9", "ann", "/tmp/ann.wav"}, {"2", "Bob", "/tmp/club.wav"},
                   {"3", "Eve", "", true},       {"4", "Old", ""},             {"", "", ""},
                   {" 1", "ann", "/tmp/ann.wav"}, {nullptr, "", ""}};
    for (const auto& caller : callers) {
        EXPECT_EQ(phonebook.GetContactNameByPhoneNumber(caller.number), caller.name);
        EXPECT_EQ(phonebook.GetContactRingByNumber(caller.number), caller.ring);
        EXPECT_EQ(phonebook.IsBlackContactNumber(caller.number), caller.black);
    }
    EXPECT_EQ(phonebook.GetContactImageByNumber("9"), "/tmp/a.png");
    // Group 77 does not exist, so the contact falls back to group 0 instead of being lost.
    EXPECT_EQ(phonebook.GetContactGroupId("Old"), 0);
    EXPECT_EQ(g_callLog["9"], "ann");
}

TEST_F(Phonebook, Each_change_is_saved_and_announced_to_the_screens)
{
    CContactGeneralModel phonebook;
    EXPECT_EQ(phonebook.AddContact(Contact("Bob", "200", "Family")), 0);
    // Names are compared without regard to case, so this is a duplicate of Bob. The single notice
    // below shows that the refused call announced nothing.
    EXPECT_EQ(phonebook.AddContact(Contact("bOB")), -1);
    EXPECT_EQ(CommonUnits_GetErrorInfo(), "Contact name already existed!");
    EXPECT_THAT(Notices(), ElementsAre("contacts(0,0)"));
    EXPECT_TRUE(phonebook.ToFavorateList({"Bob"}));
    ContactGeneralItemData carl = Contact("Carl", "201", "Friend");
    carl.ring = CommonUnits_GetUserUploadRingFolder() + "a.wav";
    EXPECT_EQ(phonebook.UpdateContactData("Bob", carl), 0);
    // Bob's number 200 must be gone: the log's names are rebuilt after the change, not just added
    // to.
    EXPECT_EQ(g_callLog, (std::map<std::string, std::string>{{"201", "Carl"}}));
    EXPECT_THAT(ReadText(kContacts), HasSubstr(R"(display_name="Carl" office_number="201" mobile_number="")"));
    // The favourite mark survives an update whose data does not carry it. The index is the new
    // name on the phone keys: C is 2, a is 2, r is 7 and l is 5.
    EXPECT_THAT(ReadText(kContacts), HasSubstr(R"(is_favorate="1" name_index="2275")"));
    // The folder for uploaded ringtones is replaced by a short prefix in the file; importing turns
    // it back.
    EXPECT_THAT(ReadText(kContacts), HasSubstr(R"(ring="Config:a.wav")"));

    EXPECT_TRUE(phonebook.Local2Black("Carl"));
    // A contact that is already on the blacklist cannot be moved there again.
    EXPECT_FALSE(phonebook.Local2Black("Carl"));
    EXPECT_TRUE(phonebook.IsBlackContactNumber("201"));
    EXPECT_TRUE(phonebook.Black2Local("Carl"));
    EXPECT_EQ(phonebook.MoveListToGroup({"Carl", "nobody"}, "None"), DIRECTORY_NO_GROUP);
    // Unknown names in the list are passed over, while an unknown group, as in the call before,
    // fails the whole move.
    EXPECT_EQ(phonebook.MoveListToGroup({"Carl", "nobody"}, "Family"), 0);
    EXPECT_TRUE(phonebook.RemoveGroup("Family"));
    EXPECT_FALSE(phonebook.RemoveGroup("Blacklist"));
    // Removing a group keeps its contacts, which go back to the group of all contacts.
    EXPECT_EQ(phonebook.GetContactGroupId("Carl"), kAllContacts);
    EXPECT_TRUE(phonebook.RemoveAllContactsByClickAction("OpenSubPage(local_contact_0)"));
    EXPECT_THAT(g_callLog, IsEmpty());
    EXPECT_EQ(CContactGeneralModel().GetContacts().size(), 0u);
}

TEST_F(Phonebook, A_group_key_stays_with_its_group_when_the_order_of_groups_changes)
{
    WriteText(kGroups, "<root_group><group id_name='5' display_name='Club'/></root_group>");
    WriteText("/config/data/linekey.xml", "<dsskey><item type='45'><itemdata line='1'/></item></dsskey>");
    CContactGeneralModel phonebook;
    // Loads the keys anew at each call, so the test sees what was written to the file and not a
    // copy in memory.
    const auto place = [] {
        CKeyStore keys(KEYS_OF_LINES);
        keys.Load();
        return keys.GetKey(0).line;
    };
    // The key holds the position of its group, which shifts with sorting. Club is at 1, and Aunts
    // pushes it to 2. Renamed to Ants it sorts before Aunts and returns to 1. Once the group is
    // removed, the key points to -1.
    phonebook.AddGroup({"Aunts", ""});
    EXPECT_EQ(place(), "2");
    phonebook.UpdateGroupData("Club", {"Ants", ""});
    EXPECT_EQ(place(), "1");
    phonebook.RemoveGroup("Ants");
    EXPECT_EQ(place(), "-1");
}

TEST_F(Phonebook, Default_groups_are_created_and_built_in_groups_are_repaired)
{
    // Constructing a model is enough to create or repair the files, so the object itself is not
    // kept.
    CContactGeneralModel();
    EXPECT_THAT(ReadText(kGroups), HasSubstr("Family"));
    // Group 0 has a wrong name here and the blacklist is absent; both must be put right.
    WriteText(kGroups, "<root_group><group id_name='0' display_name='Everyone'/></root_group>");
    CContactGeneralModel();
    EXPECT_THAT(ReadText(kGroups), testing::AllOf(HasSubstr("All Contacts"), HasSubstr("Blacklist")));
}

// Not a test of its own: the prefix keeps it out of normal runs, and the next test starts it
// through Peer.
TEST(Peer, DISABLED_adds_contacts_on_the_web)
{
    for (int i = 0; i < 60; ++i)
        EXPECT_EQ(CContactLocalManager::GetInstance()->AddContact("", Contact("Web " + std::to_string(i))), 0);
}

TEST_F(Phonebook, Contacts_added_at_once_by_the_phone_and_the_web_pages_are_all_kept)
{
    CContactGeneralModel phonebook;
    Peer web("adds_contacts_on_the_web");
    for (int i = 0; i < 60; ++i)
        EXPECT_GE(phonebook.AddContact(Contact("Phone " + std::to_string(i))), 0);
    EXPECT_TRUE(web.Succeeded());
    // 60 contacts from each side. A fresh model counts what is in the file, so a write that
    // overwrote the other side's contacts would show.
    EXPECT_EQ(CContactGeneralModel().GetContacts().size(), 120u);
}

TEST_F(Phonebook, A_notice_from_the_web_pages_reloads_the_phonebook_in_the_background)
{
    CContactGeneralModel phonebook;
    WriteContacts(1000);
    WriteText(kGroups, "<root_group/>");
    EXPECT_TRUE(phonebook.ReloadGroupAndItemByHttp());
    // The second request arrives while the first is running. It must not be dropped, since the
    // files may have changed after they were read, so the three notices are expected twice.
    EXPECT_TRUE(phonebook.ReloadGroupAndItemByHttp());
    // Changes are refused during a reload, which would otherwise replace them with what the file
    // held.
    EXPECT_EQ(phonebook.AddContact(Contact("Bob")), -1);
    EXPECT_EQ(CommonUnits_GetErrorInfo(), "Contact is syncing!");
    EXPECT_TRUE(Wait([&] { return !phonebook.IsReloadGroupAndItemByHttp(); }));
    EXPECT_THAT(Notices(), ElementsAre("load contacts(0,1)", "contacts(0,0)", "load contacts(0,2)",
                                       "load contacts(0,1)", "contacts(0,0)", "load contacts(0,2)"));
    EXPECT_EQ(phonebook.GetContactNameByPhoneNumber("5999"), "Contact 999");

    // A file that cannot be parsed must not empty the phonebook: the 1000 contacts stay in memory.
    // The next change writes them back without the removed one, and the damaged text is kept
    // beside the file.
    WriteText(kContacts, "<root_con");
    phonebook.ReloadGroupAndItemByHttp();
    EXPECT_TRUE(Wait([&] { return !phonebook.IsReloadGroupAndItemByHttp(); }));
    EXPECT_EQ(phonebook.GetCurrentContactCount(), 1000);
    EXPECT_TRUE(phonebook.RemoveContact("Contact 7")) << CommonUnits_GetErrorInfo();
    EXPECT_EQ(CContactGeneralModel().GetCurrentContactCount(), 999);
    EXPECT_EQ(ReadText(std::string(kContacts) + ".bad"), "<root_con");
}

TEST_F(Phonebook, A_lost_contact_or_group_file_is_restored_and_web_changes_to_the_other_are_kept)
{
    CContactLocalManager& web = *CContactLocalManager::GetInstance();
    CContactGeneralModel phonebook;
    phonebook.AddGroup({"Club", ""});
    phonebook.AddContact(Contact("Bob", "", "Club"));
    const auto reload = [&] {
        phonebook.ReloadGroupAndItemByHttp();
        EXPECT_TRUE(Wait([&] { return !phonebook.IsReloadGroupAndItemByHttp(); }));
    };
    // The group file is lost while the web side changes the contact file. The reload must write
    // back the groups from memory but read the contacts, or else "Web" would be lost.
    std::filesystem::remove(kGroups);
    EXPECT_EQ(web.AddContact("", Contact("Web")), 0);
    reload();
    EXPECT_THAT(ReadText(kContacts), HasSubstr("Web"));
    EXPECT_THAT(ReadText(kGroups), HasSubstr("Club"));
    EXPECT_EQ(phonebook.MyGId2Name(phonebook.GetContactGroupId("Bob")), "Club");

    // The same with the roles exchanged: contacts come from memory and groups from the file.
    std::filesystem::remove(kContacts);
    EXPECT_EQ(web.AddGroup({"Choir", ""}), 0);
    reload();
    EXPECT_THAT(ReadText(kGroups), HasSubstr("Choir"));
    EXPECT_THAT(ReadText(kContacts), HasSubstr("Bob"));
}

TEST_F(Phonebook, A_damaged_contact_file_is_restored_before_the_web_pages_use_it)
{
    // Registered as on the running phone, and only for the length of this test.
    const CMessageHandlers phone{{BROAD_MSG_CONFIG_CHANGE, BROAD_MSG_CONFIG_CHANGE, OnDirectoryMessage}};
    CContactGeneralModel::ReleaseInstance();    // that of an earlier test
    CContactLocalManager& web = *CContactLocalManager::GetInstance();
    CContactGeneralModel& phonebook = *CContactGeneralModel::GetInstance();
    phonebook.AddContact(Contact("Ann"));
    phonebook.AddContact(Contact("Bob"));
    const std::string whole = ReadText(kContacts);
    // Cutting the text in front of "Bob" leaves XML that is not closed, so the file cannot be
    // parsed.
    WriteText(kContacts, whole.substr(0, whole.find("Bob")));
    EXPECT_EQ(web.AddContact("", Contact("Web")), 0);
    // Ann and Bob come back from the phone's memory, and Web is added to them. Had the web side
    // started from the damaged file, fewer would be left.
    EXPECT_EQ(CContactGeneralModel().GetCurrentContactCount(), 3);
    // Brings Web into the phone's memory as well, so that all three can be restored after the file
    // is removed.
    phonebook.ReloadContactXml();
    std::filesystem::remove(kContacts);
    ContactGeneralItemListData list;
    list.count = 9;
    EXPECT_TRUE(web.GetContactListById(&list, 0));
    EXPECT_EQ(list.total, 3);

    WriteText(kContacts, whole.substr(0, whole.find("Bob")));
    EXPECT_EQ(phonebook.AddContact(Contact("Ann")), -1) << "Ann was restored";
    EXPECT_THAT(ReadText(kContacts), HasSubstr("Bob"));
    CContactGeneralModel::ReleaseInstance();
}

TEST_F(Phonebook, Adding_a_contact_fails_without_data_loss_when_the_disk_is_full)
{
    // A small file system of its own can be filled without harm to the rest. Mounting needs the
    // rights of root; without them the test ends here.
    ASSERT_EQ(mount("none", "/config/data", "tmpfs", 0, "size=256k"), 0);
    {
        CContactGeneralModel phonebook;
        EXPECT_GE(phonebook.AddContact(Contact("Before")), 0);
        // More than the file system can hold, so this write itself is cut short and no space
        // remains.
        std::ofstream("/config/data/filler") << std::string(1 << 20, 'x');
        const std::string before = ReadText(kContacts);
        EXPECT_EQ(phonebook.AddContact(Contact("After")), -1);
        EXPECT_EQ(CommonUnits_GetErrorInfo(), "No space left!");
        // The refused contact must be in neither the memory nor the file, so that both still
        // agree.
        EXPECT_EQ(phonebook.GetCurrentContactCount(), 1);
        EXPECT_EQ(ReadText(kContacts), before);
        std::filesystem::remove("/config/data/filler");
        EXPECT_GE(phonebook.AddContact(Contact("After")), 0);
        EXPECT_EQ(CContactGeneralModel().GetCurrentContactCount(), 2);
    }
    umount("/config/data");
}

TEST_F(Phonebook, A_write_that_failed_on_a_full_disk_is_repeated_later)
{
    ASSERT_EQ(mount("none", "/config/data", "tmpfs", 0, "size=64k"), 0);
    CContactGeneralModel::ReleaseInstance();
    CContactGeneralModel& phonebook = *CContactGeneralModel::GetInstance();
    EXPECT_GE(phonebook.AddContact(Contact("Ann")), 0);
    for (const char* file : {kGroups, kContacts})
        std::filesystem::remove(file);
    WriteText("/config/data/filler", std::string(1 << 20, 'x'));
    // Both files are gone and the disk is full, so nothing can be written. The phonebook must
    // remember this and try again by itself.
    EXPECT_FALSE(phonebook.WriteBack(LOST_GROUPS | LOST_CONTACTS));
    std::filesystem::remove("/config/data/filler");
    // The fake clock lets a minute pass at once. A timer that falls due is delivered as the
    // message the phone would get, and its handler repeats the write.
    g_clock.Pass(60000, [](uintptr_t timer) {
        msgObject msg(TM_TIMER, timer, 0);
        OnTimerOut(msg);
    });
    EXPECT_THAT(ReadText(kGroups), HasSubstr("Family"));
    EXPECT_THAT(ReadText(kContacts), HasSubstr("Ann"));
    CContactGeneralModel::ReleaseInstance();
    umount("/config/data");
}

TEST_F(Phonebook, Contacts_can_be_searched_key_by_key)
{
    WriteText(kContacts, R"(<root_contact>
        <contact display_name='Anna Lim' office_number='77'/><contact display_name='Hanno' mobile_number='2662'/>
        <contact display_name='Lea' office_number='1'/><contact display_name='Annabel' group_id_name='1'/>
        </root_contact>)");
    CContactGeneralModel phonebook;
    const auto find = [&](const std::string& key, const char* group = "local_contact_0") {
        ContactGeneralSearchItemListData list;
        list.count = 10;
        EXPECT_TRUE(phonebook.Search(&list, group, key));
        std::string names;
        for (const ContactGeneralItemData& contact : list.items)
            names += contact.name + ";";
        // Fewer contacts match than the 10 asked for, so the total and the returned items must
        // agree.
        EXPECT_EQ(list.total, list.items.size());
        return names;
    };
    // The key may stand anywhere in the name. Annabel is missing because she is on the blacklist,
    // which a search of group 0 leaves out.
    EXPECT_EQ(find("a"), "Anna Lim;Hanno;Lea;");
    EXPECT_EQ(find("aN"), "Anna Lim;Hanno;");
    EXPECT_EQ(find("anna"), "Anna Lim;");
    EXPECT_EQ(find("l"), "Anna Lim;Lea;");
    EXPECT_EQ(find("266"), "Anna Lim;Hanno;");          // the keys of "Ann", and a number
    EXPECT_EQ(find("an", "local_contact_1"), "Annabel;");
    phonebook.RemoveContact("Hanno");
    // The same key gave Hanno before, so a remembered result must not outlive a change to the
    // contacts.
    EXPECT_EQ(find("an"), "Anna Lim;");
    EXPECT_EQ(find(""), "");
    phonebook.ReloadGroupAndItemByHttp();
    // The reload has only begun, and until it ends the search uses the contacts already in memory.
    EXPECT_EQ(find("lea"), "Lea;") << "while the files are read";
    EXPECT_TRUE(Wait([&] { return !phonebook.IsReloadGroupAndItemByHttp(); }));

    struct : NS_TA::CTaskActionCallbackBase {
        void OnTaskActionCallback(NS_TA::CTaskAction* action) override
        {
            // The cast holds because this screen is passed only to SearchAsync, whose actions are
            // local searches.
            found.push_back(static_cast<CLocalContactSearchAction*>(action)->GetResult().total);
        }
        std::vector<int> found;
    } screen;
    for (const char* key : {"a", "an", "ann"})
        EXPECT_TRUE(phonebook.SearchAsync("local_contact_0", key, 0, 10, &screen));
    phonebook.RemoveContactList({"Anna Lim", "Lea"});   // while it is searched
    EXPECT_TRUE(Wait([&] { return !screen.found.empty(); }));
    // Only the search for the last key, "ann", reports. It finds one contact, Anna Lim, although
    // she has been removed, because it works on the contacts as they were when it started.
    EXPECT_THAT(screen.found, ElementsAre(1));
}

TEST_F(Phonebook, The_phonebook_can_be_exported_and_imported_in_three_file_formats)
{
    constexpr char kFile[] = "/config/data/contact_xported.xml";
    // The single instance is needed, as OnDirectoryMessage works on it and not on a local model.
    CContactGeneralModel& phonebook = *CContactGeneralModel::GetInstance();
    phonebook.AddGroup({"Club", ""});
    // The name has characters that XML must escape, so the round trip also checks the escaping.
    phonebook.AddContact(Contact("Ann & <Bob>", "1", "Club"));
    phonebook.AddBlackContact(Contact("Eve", "2"));
    const auto content = [&] {
        std::string text;
        for (const auto& contact : phonebook.GetContacts())
            text += contact.name + "=" + contact.officeNumber + "/" + phonebook.MyGId2Name(contact.groupId) + ";";
        return text;
    };
    const std::string before = content();
    const auto send = [](int operation) {
        msgObject msg(0x10007, 46, operation);
        return OnDirectoryMessage(msg);
    };
    // Operation 1 exports. Contacts and groups are then removed, and operation 0 must bring back
    // the same text from the file.
    EXPECT_EQ(send(1), 0);
    phonebook.RemoveAllContactsByClickAction("local_contact_0");
    phonebook.RemoveAllGroup();
    EXPECT_EQ(send(0), 0);
    EXPECT_EQ(content(), before);

    // Each case starts from the result of the one before. Operation 0 replaces the contacts, so
    // Ann and Eve vanish, while operation 2 adds to them, so Al joins Foe and Mum. "Black List" is
    // taken as the built-in Blacklist. A broken file or an unknown root gives 1 and changes
    // nothing.
    const struct {
        const char *file, *content;
        int operation, result;
    } cases[] = {
        {"<contactData><group sGroupName='Black List'><contact sLocalRename='Foe' sOfficeNumber='3'/></group>"
         "<group sGroupName='Kin'><contact sLocalRename='Mum'/></group></contactData>",
         "Foe=3/Blacklist;Mum=/Kin;", 0, 0},
        {"<contactData><groupinfo><group name='Team'/></groupinfo><group>"
         "<contact sDisplayName='Al' group='Team' sRing='Config:a.wav'/></group></contactData>",
         "Al=/Team;Foe=3/Blacklist;Mum=/Kin;", 2, 0},
        {"<contactData", "Al=/Team;Foe=3/Blacklist;Mum=/Kin;", 0, 1},
        {"<other/>", "Al=/Team;Foe=3/Blacklist;Mum=/Kin;", 4, 1},
        {"<root_contact><contact display_name='Zoe'/></root_contact>",
         "Al=/Team;Foe=3/Blacklist;Mum=/Kin;Zoe=/All Contacts;", 2, 0},
    };
    for (const auto& each : cases) {
        WriteText(kFile, each.file);
        EXPECT_EQ(send(each.operation), each.result);
        EXPECT_EQ(content(), each.content);
    }
    EXPECT_EQ(phonebook.MyFindContact("Al")->ring, CommonUnits_GetUserUploadRingFolder() + "a.wav");
    EXPECT_EQ(phonebook.MyFindContact("Zoe")->line, -1) << "any line";
    CContactGeneralModel::ReleaseInstance();
}

TEST_F(Phonebook, A_contact_added_to_Blacklist_is_blocked_even_if_the_file_has_another_group_of_that_name)
{
    WriteText(kGroups, "<root_group><group id_name='5' display_name='Blacklist'/></root_group>");
    CContactGeneralModel phonebook;
    // The name fits both the file's group 5 and the built-in blacklist. The contact must land in
    // the built-in one, since only that blocks calls.
    phonebook.AddContact(Contact("Eve", "3", "Blacklist"));
    EXPECT_TRUE(phonebook.IsBlackContactNumber("3"));
}
