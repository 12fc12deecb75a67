/*
 * Tests the phone's contact store through its public calls and the real files below /config/data.
 * Each test begins with an empty directory, but the store comes from GetInstance and is not made
 * anew, so it has to notice by itself that its files are gone or replaced. Helpers turn contacts
 * and groups into short texts such as "Bob/Family" and "Family=3", which are compared as lists.
 * The last test kills another process while that one is writing.
 */
#include <csignal>
#include <filesystem>
#include <fstream>
#include <functional>
#include <gmock/gmock.h>
#include "ContactLocalManager.h"
#include "Files.h"
#include "Peer.h"

using namespace NS_DIRECTORY;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

constexpr char kContacts[] = "/config/data/contact_list.xml", kGroups[] = "/config/data/contact_group_list.xml";
using Texts = std::vector<std::string>;

CContactLocalManager& Store() { return *CContactLocalManager::GetInstance(); }

ContactGeneralItemData Contact(const std::string& name, const std::string& group = "", const std::string& office = "")
{
    ContactGeneralItemData contact;
    contact.name = name;
    contact.groupName = group;
    contact.officeNumber = office;
    return contact;
}

// Without a group, the contact lands in "All Contacts".
int Add(const std::string& name, const std::string& group = "") { return Store().AddContact(group, Contact(name)); }

VNList<std::string> List(const Texts& names)
{
    VNList<std::string> list;
    for (const std::string& name : names)
        list.push_back(name);
    return list;
}

// "NAME/GROUP" of each contact in the window.
Texts Shown(int group, int start = 0, int count = 2000, int* total = nullptr)
{
    ContactGeneralItemListData list;
    list.start = start;
    list.count = count;
    Texts names;
    // An unknown group gives a text of its own, to tell it from a group without contacts.
    if (!Store().GetContactListById(&list, group))
        return {"no group"};
    for (const auto& contact : list.items)
        names.push_back(contact.name + "/" + contact.groupName);
    if (total)
        *total = list.total;
    return names;
}

Texts Groups()
{
    ContactGroupSimpleListData list;
    Texts names;
    EXPECT_TRUE(Store().GetGroupSimpleList(&list));
    for (const auto& group : list.items)
        names.push_back(group.name + "=" + std::to_string(group.id));
    return names;
}

class ContactStore : public testing::Test {
protected:
    ContactStore()
    {
        // Runs before each test, so none depends on the files that another has left.
        std::filesystem::remove_all("/config/data");
        std::filesystem::create_directories("/config/data");
    }
};

}

TEST_F(ContactStore, Writes_the_files_that_the_phone_reads)
{
    // The name has markup characters, a line break, a control character that XML forbids and a
    // letter outside ASCII. The space after \x01 also ends the escape.
    ContactGeneralItemData bob = Contact("Bob <&\"'\n\x01 Ünal", "", "200");
    bob.ring = "Config:My ring.wav";
    bob.photo = "Config:bob.png";
    bob.line = -1;
    EXPECT_EQ(Store().AddContact("Friend", bob), 0);
    // A new phone has the groups 0 to 4, so this one gets 5.
    EXPECT_EQ(Store().AddGroup({"Club", "Resource:Ring2.wav"}), 0);
    EXPECT_EQ(ReadText(kContacts), R"(<?xml version="1.0" encoding="utf-8"?>
<root_contact>
	<contact display_name="Bob &lt;&amp;&quot;'&#10;� Ünal" office_number="200" mobile_number="" other_number="")"
                                   R"( line="-1" ring="Config:My ring.wav" group_id_name="4")"
                                   R"( default_photo="Config:bob.png" selected_photo="0" is_favorate="0")"
                                   R"( name_index="" />
</root_contact>
)");
    EXPECT_THAT(ReadText(kGroups), HasSubstr(R"(<root_group>
	<group id_name="0" display_name="All Contacts" ring="" read_only="1" />
	<group id_name="5" display_name="Club" ring="Resource:Ring2.wav" read_only="0" />
)"));
    // Until the reload, the memory has the name as it was given. After it, the control character
    // has become the replacement character, as in the file.
    EXPECT_THAT(Shown(4), ElementsAre(bob.name + "/Friend"));
    Store().ReloadContactXml();
    EXPECT_EQ(Store().GetContactNameByPhoneNumber("200"), "Bob <&\"'\n� Ünal");
    // Part of a number must not match, nor may an empty number find Bob through his empty mobile
    // number.
    EXPECT_EQ(Store().GetContactNameByPhoneNumber("20") + Store().GetContactNameByPhoneNumber(""), "");
}

TEST_F(ContactStore, Returns_the_requested_range_of_a_group)
{
    EXPECT_THAT(Groups(), ElementsAre("All Contacts=0", "Company=2", "Family=3", "Friend=4", "Blacklist=1"));
    // Out of order and in mixed case: "bob" has to come between "Anna" and "Carl".
    for (const char* name : {"bob", "Carl", "Anna"})
        Add(name, "Family");
    Add("Dan");
    Add("Eve", "Blacklist");
    int total = 0;
    // The list is Anna, bob, Carl, Dan, and the window of two begins at its second entry. The
    // total of 4 counts the whole group without Eve, as "All Contacts" leaves out the blacklist.
    EXPECT_THAT(Shown(0, 1, 2, &total), ElementsAre("bob/Family", "Carl/Family"));
    EXPECT_EQ(total, 4);
    EXPECT_THAT(Shown(0, 3, 10), ElementsAre("Dan/All Contacts"));
    EXPECT_THAT(Shown(1), ElementsAre("Eve/Blacklist"));
    // The total still holds 4 from above, so this also shows that it is set for an empty group.
    EXPECT_THAT(Shown(2, 0, 10, &total), ElementsAre());
    EXPECT_EQ(total, 0);
    EXPECT_THAT(Shown(0, INT_MIN, 10), ElementsAre());
    EXPECT_THAT(Shown(77), ElementsAre("no group"));
    EXPECT_FALSE(Store().GetContactListById(nullptr, 0));
}

TEST_F(ContactStore, Refuses_invalid_changes_and_returns_the_reason)
{
    Add("Bob", "Family");
    Add("Eve", "Blacklist");
    // Names that are taken are compared without regard to case, as with "BOB" and "FAMILY", but a
    // group is looked up exactly: "family" does not find "Family".
    const struct {
        const char* what;
        int result;
        std::function<int()> edit;
    } kEdits[] = {
        {"no name",            -100, [] { return Add(""); }},
        {"no group",           -4,   [] { return Add("Carl", "family"); }},
        {"name taken",         -2,   [] { return Add("BOB", "Blacklist"); }},
        {"no contact",         -5,   [] { return Store().UpdateContactData("Carl", Contact("Bob")); }},
        {"new name taken",     -2,   [] { return Store().UpdateContactData("Bob", Contact("eve")); }},
        {"update, no group",   -4,   [] { return Store().UpdateContactData("Bob", Contact("Bob", "None")); }},
        {"move, no group",     -4,   [] { auto names = List({"Bob"}); return Store().MoveListToGroup(names, "None"); }},
        {"remove, no group",   -4,   [] { return Store().RemoveAllContacts(9); }},
        {"group taken",        -1,   [] { return Store().AddGroup({"FAMILY", ""}); }},
        {"built-in taken",     -1,   [] { return Store().AddGroup({"blacklist", ""}); }},
        {"group without name", -100, [] { return Store().AddGroup({"", ""}); }},
        {"rename to taken",    -1,   [] { return Store().UpdateGroupData("Family", {"Friend", ""}); }},
        {"rename built-in",    -6,   [] { return Store().UpdateGroupData("Blacklist", {"Foes", ""}); }},
        {"rename none",        -4,   [] { return Store().UpdateGroupData("Foes", {"Friends", ""}); }},
        {"remove built-in",    -6,   [] { return Store().RemoveGroup("All Contacts"); }},
        {"remove none",        -4,   [] { return Store().RemoveGroup("Foes"); }},
    };
    // Read after the two additions, so that any trace of a refused edit would show.
    const std::string before = ReadText(kContacts);
    for (const auto& edit : kEdits)
        EXPECT_EQ(edit.edit(), edit.result) << edit.what;
    EXPECT_EQ(ReadText(kContacts), before);
    // Adding contacts does not write the file of groups, and neither do refused changes to groups.
    EXPECT_FALSE(std::filesystem::exists(kGroups));
}

TEST_F(ContactStore, Limits_the_number_of_contacts_blacklist_entries_and_groups)
{
    std::ofstream file(kContacts);
    file << "<root_contact>";
    // Contacts 0 to 999 fill the ordinary limit of 1000, and 1000 to 1028 put 29 into the
    // blacklist, one below its limit of 30.
    for (int i = 0; i < 1029; ++i)
        file << "<contact display_name='" << i << "' group_id_name='" << (i < 1000 ? 0 : 1) << "'/>";
    file << "</root_contact>" << std::flush;
    EXPECT_EQ(Add("one"), -7);
    auto both = List({"1", "2", "1000"}), one = List({"1", "nobody"});
    // "1000" is there already, but "1" and "2" would make 31. The move is refused as a whole, so
    // the 29 remain.
    EXPECT_EQ(Store().MoveListToGroup(both, "Blacklist"), -8);
    EXPECT_EQ(Shown(1).size(), 29u);
    // Fills the blacklist with its 30th contact; the unknown name is passed over.
    EXPECT_EQ(Store().MoveListToGroup(one, "Blacklist"), 0);
    EXPECT_EQ(Add("two", "Blacklist"), -8);
    EXPECT_EQ(Store().UpdateContactData("2", Contact("2", "Blacklist")), -8);
    // The blacklist is full, but this contact is already in it and takes no further place.
    EXPECT_EQ(Store().UpdateContactData("1", Contact("uno", "Blacklist")), 0);
    // Leaving the blacklist brings the ordinary contacts from 999 back to 1000, so the next one
    // that tries to leave is refused.
    EXPECT_EQ(Store().UpdateContactData("uno", Contact("uno", "Family")), 0);
    EXPECT_EQ(Store().UpdateContactData("1000", Contact("1000", "")), -7);

    int result = 0, added = 0;
    while ((result = Store().AddGroup({"Group " + std::to_string(added), ""})) == 0)
        ++added;
    EXPECT_EQ(result, -9);
    // Together with the five groups of a new phone, this makes 50.
    EXPECT_EQ(added, 45);
}

TEST_F(ContactStore, Edits_keep_what_they_do_not_change)
{
    // Old belongs to group 9, which does not exist, and has to appear under "All Contacts".
    std::ofstream(kContacts) << "<root_contact><contact display_name='Bob' group_id_name='3' is_favorate='1' "
                                "name_index='262' default_photo='Config:a.png'/>"
                                "<contact display_name='Old' group_id_name='9'/></root_contact>";
    // Contacts refer to a group by its id, so Bob follows the new name without being changed.
    EXPECT_EQ(Store().UpdateGroupData("Family", {"Kin", ""}), 0);
    EXPECT_THAT(Shown(3), ElementsAre("Bob/Kin"));
    EXPECT_EQ(Store().AddGroup({"New", ""}), 0);
    EXPECT_THAT(Groups(), testing::Contains("New=10")) << "or the contact of the lost group would be in it";
    // Bob used this photo and loses it, while the favourite mark and the name index stay.
    EXPECT_EQ(Store().SetDefaultPhoto("Config:a.png"), 0);
    EXPECT_THAT(ReadText(kContacts),
                HasSubstr(R"(default_photo="" selected_photo="0" is_favorate="1" name_index="262")"));
    // The keys 262 type "Bob" and not "Bobby", so a new name clears the index. The favourite mark
    // has nothing to do with the name and stays.
    EXPECT_EQ(Store().UpdateContactData("Bob", Contact("Bobby", "Kin")), 0);
    EXPECT_THAT(ReadText(kContacts), HasSubstr(R"(is_favorate="1" name_index="")"));

    Add("Eve", "Blacklist");
    // Contacts of a removed group are not removed with it but move to "All Contacts".
    EXPECT_EQ(Store().RemoveGroup("Kin"), 0);
    EXPECT_THAT(Shown(0), ElementsAre("Bobby/All Contacts", "Old/All Contacts"));
    EXPECT_EQ(Store().RemoveAllGroup(), 0);
    // Having nothing left to remove is a success too.
    EXPECT_EQ(Store().RemoveAllGroup(), 0);
    EXPECT_THAT(Groups(), ElementsAre("All Contacts=0", "Blacklist=1"));
    EXPECT_EQ(Store().RemoveContactList(List({"Old", "nobody"})), 0);
    // Clearing "All Contacts" spares the blacklist.
    EXPECT_EQ(Store().RemoveAllContacts(0), 0);
    EXPECT_THAT(Shown(0), ElementsAre());
    EXPECT_THAT(Shown(1), ElementsAre("Eve/Blacklist"));
}

TEST_F(ContactStore, Accepts_names_in_an_existing_file_that_differ_only_in_case)
{
    std::ofstream(kGroups) << "<root_group><group id_name='2' display_name='Team'/><group id_name='3' "
                              "display_name='Team'/><group id_name='4' display_name='team'/>"
                              "<group id_name='5' display_name='Team'/></root_group>";
    std::ofstream(kContacts) << "<root_contact><contact display_name='Anna' group_id_name='3'/>"
                                "<contact display_name='anna' group_id_name='4'/></root_contact>";
    // Exact repetitions get a number in the order of the file, so id 3 becomes "Team 2" and id 5
    // "Team 3", while "team" keeps its name. The two built-in groups are added although the file
    // lacks them.
    EXPECT_THAT(Groups(), ElementsAre("All Contacts=0", "Team=2", "team=4", "Team 2=3", "Team 3=5", "Blacklist=1"));
    // Saving a contact under its own name must work, even though another differs from it only in
    // case.
    EXPECT_EQ(Store().UpdateContactData("Anna", Contact("Anna", "Team 2", "1")), 0);
    EXPECT_EQ(Store().UpdateContactData("anna", Contact("anna", "team", "2")), 0);
    // A new spelling counts as a new name, and "ANNA" collides with "Anna".
    EXPECT_EQ(Store().UpdateContactData("anna", Contact("ANNA", "team", "2")), DIRECTORY_CONTACT_EXISTS);
    EXPECT_EQ(Store().UpdateGroupData("team", {"team", "Config:a.wav"}), 0);
    // Takes only the exact "Team"; removing "team" as well would move anna to "All Contacts".
    EXPECT_EQ(Store().RemoveGroup("Team"), 0);
    EXPECT_THAT(Shown(0), ElementsAre("Anna/Team 2", "anna/team"));
    EXPECT_EQ(Store().GetContactNameByPhoneNumber("1") + Store().GetContactNameByPhoneNumber("2"), "Annaanna");
    VNList<std::string> removed;
    removed.push_back("anna");
    EXPECT_EQ(Store().RemoveContactList(removed), 0);
    // "anna" is gone, and "Anna" must not be taken for it.
    EXPECT_EQ(Store().UpdateContactData("anna", Contact("anna", "", "2")), DIRECTORY_NO_CONTACT);
    EXPECT_EQ(Store().GetContactNameByPhoneNumber("1"), "Anna");
}

TEST_F(ContactStore, Reloads_a_changed_file_and_keeps_a_copy_of_a_damaged_one)
{
    Add("Bob");
    // Written beside the file and then renamed over it, so the store meets a complete new file.
    // The contact without a name is dropped, and the second Amy becomes "Amy 2".
    std::ofstream("/config/data/next")
        << "<root_contact><contact display_name='Amy'/><contact/><contact display_name='Amy'/>"
           "</root_contact>";
    std::filesystem::rename("/config/data/next", kContacts);
    EXPECT_THAT(Shown(0), ElementsAre("Amy/All Contacts", "Amy 2/All Contacts"));
    EXPECT_EQ(Store().RemoveContactList(List({"Amy"})), 0);
    EXPECT_THAT(Shown(0), ElementsAre("Amy 2/All Contacts"));

    // Ends in the middle of the second contact. The first one is whole and is kept, whereas the
    // same text in the file of groups has the wrong root and gives the five groups of a new phone.
    const std::string cut = "<root_contact><contact display_name='Amy'/><contact dis";
    for (const char* path : {kContacts, kGroups})
        std::ofstream(path) << cut;
    EXPECT_EQ(Add("New"), 0);
    EXPECT_THAT(Shown(0), ElementsAre("Amy/All Contacts", "New/All Contacts"));
    EXPECT_EQ(Groups().size(), 5u);
    EXPECT_EQ(ReadText(std::string(kContacts) + ".bad"), cut);

    // Without the directory nothing can be written, so the addition fails, and the contact must
    // not linger in memory either.
    std::filesystem::remove_all("/config/data");
    EXPECT_EQ(Add("Lost"), -50);
    EXPECT_THAT(Shown(0), ElementsAre());
}

// The prefix DISABLED_ keeps this endless loop out of a normal run. The next test starts it by
// name in a process of its own.
TEST(Peer, DISABLED_edits_contacts)
{
    for (int i = 0;; ++i) {
        Store().AddContact("", Contact("Contact " + std::to_string(i % 50)));
        // Removes what was added 25 rounds ago, so about 25 of these contacts exist at a time. The
        // file changes each round but never reaches the limit of contacts.
        Store().RemoveContactList(List({"Contact " + std::to_string((i + 25) % 50)}));
    }
}

TEST_F(ContactStore, A_killed_writer_leaves_a_whole_file)
{
    std::ofstream file(kContacts);
    file << "<root_contact>";
    // 900 contacts make each write long enough to be interrupted, and leave room for the writer's
    // own below the limit of 1000.
    for (int i = 0; i < 900; ++i)
        file << "<contact display_name='Old " << i << "'/>";
    file << "</root_contact>" << std::flush;
    for (int i = 0; i < 10; ++i) {
        const std::string before = ReadText(kContacts);
        Peer writer("edits_contacts");
        // Waits for the first change, so that the writer is known to be at work before it is
        // killed.
        ASSERT_TRUE(Eventually([&] { return ReadText(kContacts) != before; }));
        usleep(1000 * i);                       // kills it at another moment each time
        writer.Kill();
        // A file cut off in the middle would have lost some of the 900 old contacts.
        ASSERT_GE(Shown(0).size(), 900u);
    }
    // Would fail or hang if a killed writer could leave the lock behind.
    EXPECT_EQ(Add("New"), 0);
}
