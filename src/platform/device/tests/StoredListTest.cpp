/*
 * Checks how LoadList and ChangeList treat the list files under /config. Unreadable text is mended
 * and written back, the damaged file is kept beside it with .bad added to its name, and missing
 * entries come from the factory list where the kind of list asks for it. The tests share these
 * real paths, so they write or remove the files they depend on before they load them. One test
 * changes a list together with a second process.
 */
#include <gtest/gtest.h>
#include <cstring>
#include <filesystem>
#include <functional>
#include "Files.h"
#include "Peer.h"
#include "StoredList.h"
#include "XmlFile.h"

namespace {

const std::string kDeclaration = "<?xml version=\"1.0\" encoding=\"utf-8\"?>\n";

// The text of a file with four entries, numbered 1 to 4.
std::string FileOf(const StoredList& list, const std::string& entry)
{
    // Only the names of the elements around the entries are used, so the list's present content
    // does not matter.
    const LoadedList fresh = LoadList(list);
    std::string text, end;
    // Climbs from the element that holds the entries to the root. Each opening tag goes before
    // those found so far and each closing tag after them. The document node has no parent and so
    // ends the loop.
    for (pugi::xml_node around = fresh.entries; around.parent(); around = around.parent()) {
        text = "<" + std::string(around.name()) + " display_name=\"kept\">\n" + text;
        end += "</" + std::string(around.name()) + ">\n";
    }
    for (const char* number : {"1", "2", "3", "4"})
        text += "\t<" + entry + " number=\"" + number + "\">\n\t\t<more text=\"" + number + "00\"/>\n\t</" + entry +
                ">\n";
    return kDeclaration + text + end;
}

// In these lists the position of an entry has a meaning, so a lost entry leaves an empty one
// behind instead of moving the later ones up.
bool HasPlaces(const StoredList& list) { return list.kind == LIST_OF_PLACES || list.kind == LIST_OF_ANY_LENGTH; }

// Puts a whole list into one string to compare: entries 1, 3 and 4 with an unnumbered one after
// the first give "1-34".
std::string NumbersOf(const LoadedList& list)
{
    std::string numbers;
    for (const pugi::xml_node& entry : list.entries.children())
        numbers += entry.attribute("number") ? entry.attribute("number").value() : "-";
    return numbers;
}

// Changes the first match only. The text must contain `from`, as std::string::replace throws for
// the position npos.
std::string Replaced(std::string text, const std::string& from, const std::string& to)
{
    return text.replace(text.find(from), from.size(), to);
}

}

TEST(StoredList, Recovers_the_readable_entries_of_a_damaged_file)
{
    using Text = std::string;
    // Each function damages the text made by FileOf. The two results differ where a lost entry
    // leaves a gap: a wrong byte in entry 2 gives "134", or "1-34" in a list with places.
    const struct {
        const char* what;
        std::function<Text(const Text&, const Text& entry)> damage;
        const char *entries, *places;           // "-": an entry of a new phone, or an empty one
    } kDamages[] = {
        {"cut in an entry", [](const Text& t, const Text&) { return t.substr(0, t.find("300")); }, "12", "12-"},
        {"cut after an entry", [](const Text& t, const Text& e) { return t.substr(0, t.rfind("<" + e)); }, "123",
         "123"},
        {"a wrong byte", [](const Text& t, const Text&) { return Replaced(t, "more text=\"2", "more <text=\"2"); },
         "134", "1-34"},
        {"a lost quote", [](const Text& t, const Text&) { return Replaced(t, "number=\"2\"", "number=\"2"); },
         "134", "1-34"},
        {"a lost slash", [](const Text& t, const Text&) { return Replaced(t, "300\"/>", "300\">"); }, "124", "12-4"},
        {"another name", [](const Text& t, const Text& e) { return Replaced(t, e + " number=\"3", "? number=\"3"); },
         "124", "12-4"},
        {"zeros", [](const Text& t, const Text&) { return t.substr(0, t.find("300")) + Text(99, 0); }, "12", "12-"},
        {"another root", [](const Text&, const Text& e) { return "<other><" + e + " number='1'/></other>"; }, "", ""},
        {"nothing", [](const Text&, const Text&) { return Text(); }, "", ""},
    };
    for (const char* folder : {"/config/data", "/config/softkey"})
        std::filesystem::create_directories(folder);
    for (const StoredList* list : kStoredLists)
        for (const auto& damage : kDamages) {
            if (list->entry[0] == '*' && damage.what == std::string("another root"))
                continue;                       // any root is accepted
            SCOPED_TRACE(std::string(list->path) + ", " + damage.what);
            std::filesystem::remove(list->path);
            // With its file removed the list is that of a new phone, from which the expected
            // result is filled up below.
            const LoadedList own = LoadList(*list);
            const std::string fresh = NumbersOf(own);
            // The part after the last slash is the element name of the entries, so the path in the
            // list needs at least one slash.
            std::string entry = strrchr(list->entry, '/') + 1;
            const bool isNamed = entry == "*";  // entries are told apart by their element names
            // Borrows the name of the first factory entry, so that the damaged text has entries
            // that this list knows.
            if (isNamed)
                entry = own.entries.first_child().name();
            const std::string damaged = damage.damage(FileOf(*list, entry), entry);
            WriteText(list->path, damaged);

            std::string expected = HasPlaces(*list) ? damage.places : damage.entries;
            // These lists get the factory entries behind the readable ones, and a file without
            // readable entries gives the whole fresh list. If entries are told apart by name, the
            // first factory entry is already in the file and its character is skipped: "134" and a
            // fresh "---" make "134--".
            if (expected.empty() || list->kind == LIST_OF_NAMES)
                expected += fresh.substr(isNamed && !expected.empty());         // the file has the first entry
            else if (HasPlaces(*list) && fresh.size() > expected.size())
                expected.resize(fresh.size(), '-');
            const LoadedList found = LoadList(*list);
            EXPECT_EQ(NumbersOf(found), expected);
            // The root keeps its attributes whenever the damaged text still has them; "nothing"
            // and "another root" have none to keep.
            EXPECT_EQ(found.document.document_element().attribute("display_name").value() == Text("kept"),
                      damaged.find("kept") != Text::npos);
            // The copy has the damaged bytes unchanged, the zeros included.
            EXPECT_EQ(ReadText(std::string(list->path) + ".bad"), damaged);
            pugi::xml_document mended;
            // The load above has also written the mended list to its path, so the file can be read
            // as it stands and a second load finds the same entries.
            EXPECT_TRUE(ReadXmlFile(mended, list->path));
            EXPECT_EQ(NumbersOf(LoadList(*list)), expected);
        }
}

TEST(StoredList, Entries_missing_from_a_key_list_get_their_factory_values)
{
    std::filesystem::create_directories("/config/softkey");
    for (const char* text : {"<programkey/>", "<programkey><item type='7'/></programkey>"}) {
        WriteText(kIdleKeyList.path, text);
        const LoadedList keys = LoadList(kIdleKeyList);
        // The fourth entry is in neither text, so its type can only come from the factory list.
        const auto menu = std::next(keys.entries.begin(), 3);
        EXPECT_EQ(menu->attribute("type").as_int(), 30) << text;
    }
    const std::string dialing = "/config/softkey/Dialing.xml";
    // A state without an Enable element gets the factory keys, while an empty Enable counts as a
    // choice and stays empty.
    WriteText(dialing, "<SoftKeys><Dialing/><Park><Enable/></Park></SoftKeys>");
    const LoadedList states = LoadList(ListAt(kSoftKeyList, dialing));
    EXPECT_STREQ(states.entries.child("Dialing").child("Enable").first_child().attribute("Type").value(), "Send");
    EXPECT_FALSE(states.entries.child("Park").child("Enable").first_child());   // the user wants none
}

TEST(StoredList, A_time_zone_list_may_be_shorter_than_the_factory_list)
{
    WriteText(kTimeZoneList.path, "<DSTData><DST szTime='+1' szZone='Our office'/></DSTData>");
    const LoadedList zones = LoadList(kTimeZoneList);
    // The user's entry is still the last one, so no factory entries were added behind it.
    EXPECT_EQ(zones.entries.last_child().attribute("szZone").value(), std::string("Our office"));
    std::filesystem::remove(kTimeZoneList.path);
    const LoadedList all = LoadList(kTimeZoneList);
    const std::string text = XmlTextOf(all.document);
    // Half of the text leaves elements open. This marks the file as damaged, unlike the short but
    // complete list above.
    WriteText(kTimeZoneList.path, text.substr(0, text.size() / 2));
    EXPECT_EQ(NumbersOf(LoadList(kTimeZoneList)), NumbersOf(all)) << "a truncated list gets its missing entries back";
    std::filesystem::remove(kTimeZoneList.path);
}

TEST(StoredList, Reports_damage_until_the_user_has_seen_it_and_keeps_each_damaged_file)
{
    // Takes away the .bad files of earlier tests too, so that the numbers of the copies start at
    // 1.
    for (const char* folder : {"/config/data", "/config/softkey"})
        std::filesystem::remove_all(folder);
    std::filesystem::create_directories("/config/data");
    const std::string aside = std::string(kContactList.path) + ".bad";
    // Neither text closes its element, so both loads find damage. The numbered copies keep the
    // first file from being lost to the second.
    for (const char* text : {"<root_contact>1", "<root_contact>2"}) {
        WriteText(kContactList.path, text);
        LoadList(kContactList);
    }
    // Two damaged files of one list are reported as one entry.
    EXPECT_EQ(DamagedContents(), std::vector<std::string>{"contacts"});
    SetDamageSeen();
    EXPECT_TRUE(DamagedContents().empty());
    EXPECT_EQ(ReadText(aside + "1") + ReadText(aside + "2"), "<root_contact>1<root_contact>2");
}

TEST(StoredList, Reads_files_in_any_common_text_encoding)
{
    const auto text = [](const std::string& charset, const std::string& name) {
        return (charset.empty() ? "" : "<?xml version='1.0' encoding='" + charset + "'?>\r\n") +
               "<root_contact>\r\n<contact display_name='" + name + "'/>\r\n</root_contact>\r\n";
    };
    // The byte order mark FF FE and a zero byte after each character make this little-endian
    // UTF-16. It works because the byte FC for ü in Latin-1 is also its Unicode number.
    std::string wide = "\xFF\xFE";
    for (const char c : text("utf-16", "M\xFCller"))
        wide += {c, '\0'};
    std::filesystem::create_directories("/config/data");
    std::filesystem::remove("/config/data/contact_list.xml.bad");
    // A lone byte FC must be read as ü without a declaration and even where the declaration says
    // UTF-8.
    for (const std::string& file :
         {text("utf-8", "Müller"), "\xEF\xBB\xBF" + text("", "Müller"), text("", "M\xFCller"), wide,
          text("utf-8", "M\xFCller"), text("windows-1252", "M\xFCller"), text("iso-8859-1", "M\xFCller")}) {
        WriteText(kContactList.path, file);
        EXPECT_STREQ(LoadList(kContactList).entries.first_child().attribute("display_name").value(), "Müller") << file;
    }
    // None of these files may count as damaged, not even the one whose declaration does not fit
    // its bytes.
    EXPECT_FALSE(Exists("/config/data/contact_list.xml.bad"));
}

// Adds 1 to an attribute of the first rule `times` times and returns how many changes were stored.
// The old value is read inside the change, so no step is lost as long as ChangeList lets one
// process at a time load, change and store.
static int CountIn(const char* attribute, int times)
{
    int stored = 0;
    for (int i = 0; i < times; ++i)
        stored += ChangeList(kDialNowList, [=](pugi::xml_node rules) {
            const pugi::xml_node rule = rules.first_child();
            SetAttribute(rule, attribute, rule.attribute(attribute).as_int() + 1);
        }) == LIST_STORED;
    return stored;
}

TEST(Peer, DISABLED_counts_in_the_list) { EXPECT_EQ(CountIn("peer", 200), 200); }

TEST(StoredList, Keeps_the_changes_of_two_processes)
{
    std::filesystem::create_directories("/config/data");
    WriteText(kDialNowList.path, "<dialnow><Data/></dialnow>");
    // Both processes change the same element but count in different attributes. If one stored a
    // list that it had loaded before the other's change, a count would end below 200.
    Peer peer("counts_in_the_list");
    EXPECT_EQ(CountIn("own", 200), 200);
    EXPECT_TRUE(peer.Succeeded());
    const LoadedList rules = LoadList(kDialNowList);
    EXPECT_EQ(rules.entries.first_child().attribute("own").as_int(), 200);
    EXPECT_EQ(rules.entries.first_child().attribute("peer").as_int(), 200);
}

TEST(StoredList, Reports_whether_a_change_was_stored)
{
    const auto nothing = [](pugi::xml_node) {};
    const auto add = [](pugi::xml_node rules) { rules.append_child("Data"); };
    std::filesystem::create_directories("/config/data");
    std::filesystem::remove(kDialNowList.path);
    EXPECT_EQ(ChangeList(kDialNowList, nothing), LIST_STORED) << "a missing file is made";
    // The call before has made the file and this one changes nothing, so there is nothing to
    // store.
    EXPECT_EQ(ChangeList(kDialNowList, nothing), LIST_UNCHANGED);
    EXPECT_EQ(ChangeList(kDialNowList, add), LIST_STORED);
    // The folder /config/none is not there, so the list cannot be written and the caller must
    // learn of it.
    EXPECT_EQ(ChangeList(ListAt(kDialNowList, "/config/none/DialNow.xml"), add), LIST_NOT_WRITTEN);
}
