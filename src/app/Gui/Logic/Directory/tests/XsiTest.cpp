/*
 * Tests CContactBroadSoftModel against an XsiServer that is answered by a small directory service
 * written here. Directories serves a made-up group in pages and keeps a personal directory that
 * POST and DELETE change, so later downloads show what the phone has sent. The fixture sets the
 * account, documents and switches first; a test then adjusts the server or the network and calls
 * Start(). Downloads run in the background, so most checks poll with Wait(), and Shown() turns a
 * list into one comparable string while storing its total in m_total.
 */
#include <algorithm>
#include <map>
#include "BaseHelper.h"
#include "CommonAPI.h"
#include "ContactBroadSoftModel.h"
#include "ContactGeneralModel.h"
#include "DirectoryTest.h"
#include "XsiServer.h"
#include "configParser.h"
#include "messages.h"
#include "phonekit.h"

using namespace NS_DIRECTORY;
using testing::ElementsAre;
using testing::HasSubstr;

namespace {

// Returns the group's contacts in pages of 50, and accepts changes of the user's own directory.
class Directories {
public:
    // Returns the HTTP status and fills document for a download. Paths below
    // "directories/Personal/" are handled first, then refused numbers, then additions; what
    // remains is a download.
    int operator()(const std::string& method, const std::string& target, const std::string& body, std::string& document)
    {
        const std::string own = "directories/Personal";
        if (target.compare(0, own.size() + 1, own + "/") == 0) {
            // The rest of the path is compared while still escaped, which works because POST
            // stores its keys escaped too. The erase comes before the choice of status, so an
            // entry under "/lost" is really gone although the caller gets 504.
            const bool isGone = method == "DELETE" && m_personal.erase(target.substr(own.size() + 1));
            return target.find("/lost") != std::string::npos ? 504 : isGone ? 200 : 404;        // 504: proxy timeout
        }
        // This comes before the POST branch, so a refused entry leaves m_personal unchanged.
        if (body.find("<number>refused") != std::string::npos)
            return 409;
        if (method == "POST") {
            // 7 and 6 are the lengths of "<entry>" and "<name>", so both positions point just
            // behind the tag.
            const size_t entry = body.find("<entry>") + 7, name = body.find("<name>") + 6;
            // The key is the escaped name: "Zoe/..#" is stored as "Zoe%2F..%23", the form in which
            // a later DELETE names it. Adding a name that exists overwrites its entry.
            m_personal[CommonAPI_EscapeUrl(body.substr(name, body.find('<', name) - name))] =
                body.substr(entry, body.find("</entry>") - entry);
            return 201;
        }
        // A document that is already filled is left as it is, so a test can replace an answer.
        // Only the exact Personal path gives the personal list; other targets, searches included,
        // get the group.
        if (document.empty())
            document = target == own ? Personal() : Group(target);
        return 200;
    }

private:
    static std::string Element(const std::string& name, const std::string& content)
    {
        return "<" + name + ">" + content + "</" + name + ">";
    }
    // Reads the number behind name; atoi stops at the next "&", so "start=51&results=50" gives 51
    // for "start=". Without the name the result is standard.
    static int Number(const std::string& text, const std::string& name, int standard)
    {
        const size_t at = text.find(name);
        return at == std::string::npos ? standard : atoi(text.c_str() + at + name.size());
    }

    // Builds one page. Contact 117 has the name F117, extension 1117 and mobile number 0117, which
    // the tests look up. The last name "L " ends in a space, yet the tests expect "F117,L".
    static std::string Group(const std::string& target)
    {
        constexpr int kTotal = 120;
        const int start = Number(target, "start=", 1);
        // end is one past the last contact. For start=101 and 50 results it is min(151, 121) =
        // 121, so the third page holds only the 20 contacts 101 to 120.
        const int end = std::min(start + Number(target, "results=", 50), kTotal + 1);
        std::string entries;
        for (int i = start; i < end; ++i)
            entries += Element("directoryDetails",
                               Element("firstName", "F" + std::to_string(i)) + Element("lastName", "L ") +
                                   Element("extension", std::to_string(1000 + i)) +
                                   Element("additionalDetails", Element("mobile", "0" + std::to_string(i))));
        // The page's own size and the overall 120 are both reported; the difference tells the
        // phone that more pages follow.
        return "<?xml version=\"1.0\" encoding=\"ISO-8859-1\"?>" +
               Element("Group", Element("numberOfRecords", std::to_string(end - start)) +
                                    Element("totalAvailableRecords", std::to_string(kTotal)) +
                                    Element("groupDirectory", entries));
    }
    // Entries come out in the order of the map's keys, where capitals precede small letters.
    std::string Personal() const
    {
        std::string entries;
        for (const auto& [key, entry] : m_personal)
            entries += Element("entry", entry);
        return Element("Personal", entries);
    }

    std::map<std::string, std::string> m_personal = {{"Ann", "<name>Ann</name><number>1</number>"},
                                                     {"bob", "<name>bob</name><number>2</number>"}};
};

}

// A single search word is looked for in first and last names, joined by the Or mode. The tests
// register an answer under exactly this target.
static const char* const kSearchForLee =
    "directories/Group?firstName=*lee*/i&lastName=*lee*/i&searchCriteriaModeOr=True";
// It has no record counts, and a test expects a total of 1 for it. No contact of Group() is called
// Lee, so the name proves that this answer was used.
static const char* const kLee = "<Group><groupDirectory><directoryDetails><lastName>Lee</lastName></directoryDetails>"
                                "</groupDirectory></Group>";

class XsiDirectories : public DirectoryTest {
protected:
    XsiDirectories()
    {
        m_server.SetAccount();
        // The directory's name is XML-escaped in this list but URL-escaped in the path of its
        // contacts, so both decoding and encoding are exercised.
        m_server.SetDocument("directories/CustomContact",
                             "<CustomContact><directory><name>Sales &amp; Co</name></directory></CustomContact>");
        m_server.SetDocument("directories/CustomContact/Sales%20%26%20Co",
                             "<Directory><contacts><contact><lastName>M\xc3\xbcller</lastName></contact></contacts>"
                             "</Directory>");
        // The switches are set here, before Start() creates the model. A test that needs another
        // directory sets its switch before Start() as well.
        for (const char* key : {"BSFTActive", "BsftGroup", "BsftPersonal", "BsftCustom"})
            configParser_SetConfigInt(key, 1);
        for (const char* key : {"BsftEnterprise", "BsftGroupCommon", "BsftEnterpriseCommon"})
            configParser_SetConfigInt(key, 0);
    }
    // "NAME;NAME;" of a directory, or its state. With a text, only contacts that it finds.
    std::string Shown(int place, int from = 0, int count = 3, const std::string& text = "")
    {
        ContactBroadSoftItemData terms;
        terms.name = text;
        ContactBroadSoftListData list;
        list.fromIndex = from;
        list.count = count;
        // The last argument asks for a search and is true just when there is a text.
        const int state = model->GetContactListByClickAction(&list, Action(place), terms, false, !text.empty());
        // A list that is not ready gives "state N" instead of an empty string, so a failed
        // comparison shows why.
        std::string names = state == DIRECTORY_LIST_READY ? "" : "state " + std::to_string(state);
        for (const ContactBroadSoftItemData& item : list.items)
            names += item.name + ";";
        // Each call overwrites m_total. Conditions therefore call Shown() on the left of && and
        // read m_total on the right.
        m_total = list.total;
        return names;
    }
    static std::string Action(int place) { return "broadsoft_phonebook_" + std::to_string(place); }
    // Not part of the constructor, so that a test can first change the account, the network or the
    // server.
    void Start() { model = std::make_unique<CContactBroadSoftModel>(m_local); }

    enum { ALL, GROUP, PERSONAL, CUSTOM };
    XsiServer m_server{Directories()};
    CContactGeneralModel m_local;
    // Declared after m_server and m_local, so it is destroyed before them.
    std::unique_ptr<CContactBroadSoftModel> model;
    int m_total = 0;
};

// Starts without a network, so nothing can be loaded until OnNetworkBack(). Then it follows the
// data through lists, number lookup, local search, copying to the phonebook and search on the
// server.
TEST_F(XsiDirectories, Directories_are_downloaded_page_by_page_once_the_network_is_up)
{
    SetNetwork(false);
    Start();
    SetNetwork(true);
    model->OnNetworkBack();
    EXPECT_TRUE(Wait([&] { return Shown(GROUP) == "F1,L;F2,L;F3,L;" && m_total == 120; }));
    EXPECT_TRUE(Wait([&] { return Shown(PERSONAL) == "Ann;bob;"; }));
    EXPECT_EQ(model->GetConfiguredItemName(CUSTOM, nullptr), "Sales & Co");
    EXPECT_TRUE(Wait([&] { return Shown(CUSTOM) == "M\xc3\xbcller;"; }));
    // bob is expected before F1,L, so the merged list is ordered without regard to case. Its total
    // is 120 + 2 + 1 = 123.
    EXPECT_EQ(Shown(ALL, 0, 2), "Ann;bob;");
    EXPECT_EQ(m_total, 123);
    EXPECT_EQ(model->GetContactNameByNumber("0117"), "F117,L");
    EXPECT_EQ(model->GetContactNameByNumber("2"), "bob");
    ContactBroadSoftListData found;
    found.count = 5;
    EXPECT_TRUE(model->SearchLocal(&found, Action(GROUP), "f11"));
    // F11 and F110 to F119 match, which makes 11. The total counts all matches, although count
    // limits the returned items to 5.
    EXPECT_EQ(found.total, 11);
    EXPECT_GE(model->BroadSoft2Local("F117,L"), 0);
    ContactGeneralItemData saved;
    EXPECT_TRUE(m_local.GetContactDataByNumber(&saved, "1117"));
    // In the phonebook the last name comes first, and the extension has become the other number.
    EXPECT_EQ(saved.name + " " + saved.mobileNumber + " " + saved.otherNumber, "L,F117 0117 1117");

    m_server.SetDocument(kSearchForLee, kLee);
    EXPECT_TRUE(Wait([&] { return Shown(GROUP, 0, 3, "lee") == "Lee;"; }));

    ContactBroadSoftItemData terms;
    std::string url = model->GetCofigUrl(Action(GROUP));
    // The comma separates first and last name. "&" and "#" must be escaped, since they would
    // otherwise end the value or the query. With both names given, the Or mode is absent from the
    // expected address.
    terms.name = "a&b,M#";
    EXPECT_TRUE(model->PreSearchProcess(url, terms));
    EXPECT_EQ(url.substr(url.find('?')), "?firstName=*a%26b*/i&lastName=*M%23*/i");
}

TEST_F(XsiDirectories, A_refused_login_is_reported_and_directories_load_once_it_is_corrected)
{
    m_server.SetAccount("wrong");
    Start();
    EXPECT_TRUE(Wait([] { return Notices() == List{"XSI page(3,401)"}; }));
    EXPECT_FALSE(CBaseHelper::IsXsiAvailable(0));
    CBaseHelper::SetXSINotif(true);             // called after a change of the login
    EXPECT_TRUE(CBaseHelper::IsXsiAvailable(0));
    m_server.SetAccount();
    // The first page still arrives, so the contacts 1 to 50 can be shown although the download
    // fails.
    m_server.Refuse("start=51", 500);           // the second page
    EXPECT_EQ(model->ReloadConfigure(true), 0);
    EXPECT_TRUE(Wait([&] { return Shown(PERSONAL) == "Ann;bob;"; }));
    EXPECT_TRUE(Wait([&] { return Shown(GROUP) == "F1,L;F2,L;F3,L;"; }));
    m_server.Refuse("start=51", 0);
    Shown(PERSONAL);                            // a directory that has failed is loaded again when it is opened
    // The total must be 120. If the 50 contacts of the failed attempt were kept beside the new
    // ones, it would be 170.
    EXPECT_TRUE(Wait([&] { return Shown(GROUP) == "F1,L;F2,L;F3,L;" && m_total == 120; })) << "not doubled";
}

TEST_F(XsiDirectories, The_old_contact_list_stays_until_a_refresh_is_complete)
{
    Start();
    ASSERT_TRUE(Wait([&] { return Shown(GROUP) == "F1,L;F2,L;F3,L;" && m_total == 120; }));
    // Contacts 1 to 100 are downloaded again before the failure, so a half-replaced list would be
    // noticed.
    m_server.Refuse("start=101", 500);          // the last page
    model->ReloadConfigure(true);
    bool isWhole = true;
    EXPECT_TRUE(Wait([&] {
        Shown(GROUP);
        // F117 is on the refused page and would be missing from a partial list. Because of &=, a
        // single bad poll makes the result false for good.
        isWhole &= m_total == 120 && model->GetContactNameByNumber("0117") == "F117,L";
        return model->HasFailed(model->GetBaseUrl() + "Group");
    }));
    // The last poll read the list before it asked for the failure, so the total is taken once more
    // afterwards.
    Shown(GROUP);
    EXPECT_TRUE(isWhole && m_total == 120) << m_total;
    ContactBroadSoftItemData terms;
    terms.name = "sales";                       // only the server finds them by this
    std::string search = model->GetCofigUrl(Action(GROUP));
    model->PreSearchProcess(search, terms);
    // No name here contains "sales", but the test server ignores search terms and returns its
    // group, so F1,L can only be its answer. The search address is also paged and fails at
    // start=101, while the contacts received so far stay visible.
    EXPECT_TRUE(Wait([&] { return Shown(GROUP, 0, 1, terms.name) == "F1,L;" && model->HasFailed(search); }));
    m_server.SetDocument(kSearchForLee, kLee);
    // Only a part is compared, because the test server answers a search in Personal with group
    // contacts, which may be listed too.
    EXPECT_TRUE(Wait([&] { return Shown(ALL, 0, 999, "lee").find("Lee;") != std::string::npos; }))
        << "all shown directories are searched";

    m_server.SetDocument("directories/Group", kLee);
    model->ReloadConfigure(true);
    // A complete download replaces the old list, so the 120 earlier contacts are gone.
    EXPECT_TRUE(Wait([&] { return Shown(GROUP) == "Lee;" && m_total == 1; }));
}

TEST_F(XsiDirectories, A_refused_search_falls_back_to_the_phones_copy_and_is_reported_once)
{
    Start();
    ASSERT_TRUE(Wait([&] { return Shown(GROUP) == "F1,L;F2,L;F3,L;" && m_total == 120; }));
    // Only targets with this text are refused: the plain lists still load, and so does a search in
    // Personal, which lacks it.
    m_server.Refuse("searchCriteriaModeOr", 401);
    ContactBroadSoftItemData terms;
    // terms is captured by reference, so each call searches for the name that the loop has just
    // set.
    const auto count = [&] {
        ContactBroadSoftListData found;
        found.count = 1;
        model->GetContactListByClickAction(&found, Action(GROUP), terms, false, true);
        return found.total;
    };
    int told = 0;
    for (const auto& [name, people] : {std::pair("f11", 11), {"f117", 1}}) {
        terms.name = name;
        // Checked without Wait(), so the number comes from the downloaded copy before the server
        // has answered. The same number must remain after the refusal.
        EXPECT_EQ(count(), people) << "while the server is asked";
        EXPECT_TRUE(Wait([] {
            const List notices = Notices();
            return std::count(notices.begin(), notices.end(), "XSI page(2,401)") > 0;
        }));
        EXPECT_EQ(count(), people);
        told += model->TakeFailure();
    }
    // Both searches fail, but TakeFailure() reports only one of them. GetFailure() still knows the
    // reason afterwards.
    EXPECT_EQ(told, 1);
    EXPECT_EQ(model->GetFailure(), DIRECTORY_LIST_NO_LOGIN);

    m_server.SetDocument("directories/Personal?name=*f117*/i",
                         "<Personal><entry><name>My f117</name><number>1</number></entry></Personal>");
    // The group's part comes from the phone's copy after the refusal and the personal part from
    // the server, as "My f117" exists only in this answer.
    EXPECT_TRUE(Wait([&] { return Shown(ALL, 0, 3, "f117") == "F117,L;My f117;"; }))
        << "also if the server answers for another directory";
}

TEST_F(XsiDirectories, Personal_contacts_are_changed_on_the_phone_and_on_the_server)
{
    Start();
    ASSERT_TRUE(Wait([&] { return Shown(PERSONAL) == "Ann;bob;"; }));
    // One name has characters that must be escaped in a path; the other differs from bob only in
    // case and counts as a duplicate.
    const ContactBroadSoftPersonal zoe{"Zoe/..#", "7"}, taken{"BOB", "7"};
    EXPECT_TRUE(model->AddContact2Personal(&zoe));
    EXPECT_FALSE(model->AddContact2Personal(&taken));
    EXPECT_FALSE(model->EditPersonalContact(Action(PERSONAL), "Ann", taken));
    EXPECT_EQ(CommonUnits_GetErrorInfo(), "Contact name already existed!");
    EXPECT_FALSE(model->DeleteContactsInPersonal({"F1,L"}, Action(GROUP)));
    EXPECT_TRUE(model->EditPersonalContact(Action(PERSONAL), "Ann", {"Amy", "3"}));
    EXPECT_TRUE(model->DeleteContactsInPersonal({"Zoe/..#"}, Action(PERSONAL)));
    // Checked without Wait(): the phone's list changes at once, before the server has confirmed
    // anything.
    EXPECT_EQ(Shown(PERSONAL), "Amy;bob;");
    std::vector<std::string> changes;
    // Changes are gathered over several polls, since one poll may see only some of the four.
    EXPECT_TRUE(Wait([&] {
        for (const std::string& change : m_server.Changes())
            changes.push_back(change);
        return changes.size() == 4;
    }));
    // Adding Zoe is one request, editing Ann is a DELETE followed by a POST, and deleting Zoe is
    // one more. The three rejected calls sent nothing.
    EXPECT_THAT(changes, ElementsAre(HasSubstr("<name>Zoe/..#</name>"), "DELETE directories/Personal/Ann",
                                     HasSubstr("<name>Amy</name>"), "DELETE directories/Personal/Zoe%2F..%23"));

    // The server deletes Amy and then refuses the new entry with 409, so the phone has to add the
    // old one, with number 3, again.
    EXPECT_TRUE(model->EditPersonalContact(Action(PERSONAL), "Amy", {"Amy", "refused"}));
    EXPECT_TRUE(Wait([&] { return model->GetContactNameByNumber("3") == "Amy"; })) << "the old entry is restored";
    EXPECT_THAT(model->TakeRefusal(), HasSubstr("Amy: The server refuses"));
    m_server.Changes();

    m_server.Refuse("POST", 500);               // so that the old entry cannot be restored either
    EXPECT_TRUE(model->EditPersonalContact(Action(PERSONAL), "Amy", {"Amy", "4"}));
    EXPECT_TRUE(Wait([&] { return Shown(PERSONAL) == "bob;"; }));
    // Number 3 shows that the old entry was saved in the phonebook, not the edited one with 4.
    EXPECT_EQ(CContactGeneralModel::GetInstance()->GetContactNameByPhoneNumber("3"), "Amy");
    EXPECT_THAT(model->TakeRefusal(), HasSubstr("The phonebook has it now"));
    m_server.Refuse("POST", 0);
    m_server.Changes();

    const ContactBroadSoftPersonal lost{"lost ", "5"};          // the server has deleted it, and its answer is lost
    EXPECT_TRUE(model->AddContact2Personal(&lost));
    EXPECT_TRUE(Wait([&] { return !m_server.Changes().empty() && Shown(PERSONAL) == "bob;lost ;"; }));
    EXPECT_TRUE(model->EditPersonalContact(Action(PERSONAL), "lost ", {"found", "6"}));
    EXPECT_TRUE(Wait([&] { return m_server.Changes().size() == 1; }));
    model->ReloadConfigure(true);
    // After the 504 the new entry was still sent, and the reload shows that "lost " is gone. This
    // counts as success, so there is no refusal to report.
    EXPECT_TRUE(Wait([&] { return Shown(PERSONAL) == "bob;found;"; })) << Shown(PERSONAL);
    EXPECT_EQ(model->TakeRefusal(), "");
    EXPECT_TRUE(model->DeleteContactsInPersonal({"found"}, Action(PERSONAL)));
    EXPECT_TRUE(Wait([&] { return !m_server.Changes().empty(); }));

    m_server.Refuse("DELETE", 500);             // then the phone adds no entry and reloads the list
    EXPECT_TRUE(model->EditPersonalContact(Action(PERSONAL), "bob", {"Eve", "3"}));
    EXPECT_EQ(Shown(PERSONAL), "Eve;");
    // "Eve;" is shown first and "state 1" may follow during the reload, so both are waited out.
    EXPECT_TRUE(Wait([&] { return Shown(PERSONAL) != "Eve;" && Shown(PERSONAL) != "state 1"; }));
    // No POST may follow the refused DELETE, or the server would hold both bob and Eve.
    EXPECT_THAT(m_server.Changes(), ElementsAre());
}

// The server announces two enterprise contacts but delivers one and refuses the next page. F117 is
// only in the group, so an incomplete enterprise list must not displace the group's names.
TEST_F(XsiDirectories, Caller_names_come_from_the_group_while_the_enterprise_list_is_incomplete)
{
    configParser_SetConfigInt("BsftEnterprise", 1);
    m_server.SetDocument("directories/Enterprise",
                         "<Enterprise><numberOfRecords>1</numberOfRecords><totalAvailableRecords>2"
                         "</totalAvailableRecords><enterpriseDirectory><directoryDetails><lastName>Eve</lastName>"
                         "<extension>7</extension></directoryDetails></enterpriseDirectory></Enterprise>");
    // The first page is requested without "?start" and still arrives; pages of the group do not
    // match this text.
    m_server.Refuse("Enterprise?start", 500);
    Start();
    EXPECT_TRUE(Wait([&] { return model->GetContactNameByNumber("0117") == "F117,L"; }));
    const std::string enterprise = model->GetBaseUrl() + "Enterprise";
    model->MyReload(enterprise);
    EXPECT_TRUE(Wait([&] {
        // Checked on each poll, so a name that vanishes only while the list reloads is also
        // noticed.
        EXPECT_EQ(model->GetContactNameByNumber("0117"), "F117,L");
        return model->HasFailed(enterprise);
    }));
    EXPECT_EQ(model->GetContactNameByNumber("0117"), "F117,L");
}

// With this port the directories cannot be loaded. The reason is read straight after OnRetry(), so
// it must not be cleared when a new attempt begins.
TEST_F(XsiDirectories, A_retry_leaves_the_stored_failure_reason_alone)
{
    configParser_SetConfigString(configParser_GetAccountConfigName("AccountBroadsoftXSIPort", 0).c_str(), "1");
    Start();
    const auto reason = [] { return configParser_GetConfigString("BsftCustomListFailReason"); };
    EXPECT_TRUE(Wait([&] { return reason() == "Load Fail"; }));
    msgObject timer(TM_TIMER, 0, 0);
    model->OnRetry(timer);
    EXPECT_EQ(reason(), "Load Fail");
}
