/*
 * Tests the search that runs while a number is typed on the dial pad. Calls and contacts are put
 * in place, a settings file chooses the directories and their order, and the hits are polled while
 * the GUI thread runs.
 */
#include "DialSearch.h"
#include "CallLog.h"
#include "ContactGeneralModel.h"
#include "DirectoryTest.h"
#include "Files.h"
#include "configParser.h"

using namespace NS_DIRECTORY;
using testing::ElementsAre;
using testing::IsEmpty;

class DialSearch : public DirectoryTest {
protected:
    List Found()
    {
        // A hit without a name begins with the space, hence " 2699" for a logged call.
        List hits;
        for (const DialTarget& hit : m_search.GetHits())
            hits.push_back(hit.strName + " " + hit.strNumber);
        return hits;
    }
    // The callback does nothing, since the tests poll the hits instead.
    CDialSearch m_search{[] {}};
};

TEST_F(DialSearch, Typed_digits_find_contacts_in_the_enabled_directories_by_priority)
{
    auto& phonebook = *CContactGeneralModel::GetInstance();
    const std::vector<std::vector<std::string>> people = {{"Anna", "0171 555", "26 01"},
                                                          {"Bob", "+49 (0)30 1", "2602"}};
    for (const auto& person : people) {
        ContactGeneralItemData contact;
        contact.name = person[0];
        contact.officeNumber = person[1];
        contact.mobileNumber = person[2];
        contact.line = 1;
        ASSERT_GE(phonebook.AddContactById(kAllContacts, contact), 0);
    }
    CallLogAddItemData call;
    call.type = 1;
    for (const char* number : {"2699", "Anonymous"}) {          // nobody can call the latter
        call.remoteNumber = number;
        CallLog_AddLog(&call);
    }
    const auto choose = [](const std::string& calls, const std::string& contacts) {
        WriteText("/config/data/super_search.xml",
                  "<root_super_search><item id_name='calllog_search' " + calls +
                      "/><item id_name='local_directory_search' " + contacts + "/></root_super_search>");
    };
    choose("priority='1' enable='1'", "priority='2' enable='1'");
    m_search.Start("26");
    // The call comes first by its priority of 1. Anna's number matches although it is written with
    // a space.
    EXPECT_TRUE(Wait([&] { return Found() == List{" 2699", "Anna 26 01", "Bob 2602"}; }));
    EXPECT_EQ(m_search.GetHits().back().account, 1);
    choose("enable='0'", "priority='1' enable='1'");
    m_search.Start("26");
    m_search.Start("2662");                     // "Anna" on the keys; what is found for "26" comes too late
    // The name matched and not a number, so the contact's first number is shown.
    EXPECT_TRUE(Wait([&] { return Found() == List{"Anna 0171 555"}; }));
    // The zero in brackets belongs only to the national form, so both ways of dialling must find
    // Bob.
    for (const char* typed : {"0301", "+49301"}) {
        m_search.Start(typed);
        EXPECT_TRUE(Wait([&] { return Found() == List{"Bob +49 (0)30 1"}; })) << typed;
    }

    m_search.Start("");
    // Checked without waiting: an empty input takes effect at once.
    EXPECT_THAT(Found(), IsEmpty());
    configParser_SetConfigInt("FeaturesRecentCallEnable", 1);
    m_search.Start("");
    EXPECT_THAT(Found(), ElementsAre(" 2699"));
}
