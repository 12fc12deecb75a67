/*
 * Drives the pages for contacts, call history, favourites and server logins through a Browser, as
 * a user would, and checks the pages, files and messages that result. A Phone object plays the
 * program that receives the notices: Phone::Answer sets its reply to a message, and Phone::Told
 * lists what has reached it. Some tests delete all contacts of group 0 first, because they depend
 * on what stands on which page.
 */
#include <gmock/gmock.h>
#include "Browser.h"
#include "Files.h"
#include "PhonebookFile.h"
#include "configParser.h"

using testing::AllOf, testing::ContainsRegex, testing::ElementsAre, testing::EndsWith, testing::HasSubstr,
    testing::IsEmpty, testing::Not;

constexpr char kList[] = "p=contactsbasic&q=load&num=1&group=0";

// The name and the number go into the form as they are, so callers have to encode them:
// "Miller%2C+Ann" adds "Miller, Ann". The answer is not checked here; the tests look at the list
// afterwards.
static void Add(Browser& browser, const std::string& name, const std::string& number)
{
    browser.Post("p=contactsbasic&q=add",
                 "DisplayName=" + name + "&OfficeNum=" + number + "&ConGroup=0&varAccount=-1&num=1&RingTone=&Photo=");
}

// Twelve contacts are two more than fit on a page. Numbers of two digits keep the alphabetical
// order the same as the order of adding.
static void AddMoreThanAPage(Browser& browser, const std::string& name)         // "Anna10" to "Anna21"
{
    for (int i = 10; i < 22; ++i)
        Add(browser, name + std::to_string(i), "209");
}

TEST(ContactPages, Markup_in_a_contact_name_is_escaped)
{
    Phone phone;
    Browser browser;
    // Decoded, the name is <script>"&%s. The %s has to come out unchanged, which it would not if
    // the name were ever used as a format string.
    Add(browser, "%3Cscript%3E%22%26%25s", "204");
    const std::string page = browser.Get(kList).body;
    EXPECT_THAT(page, HasSubstr("&lt;script&gt;&quot;&amp;%s"));
    // Looks for the tag together with the quote, since the page may well contain scripts of its
    // own.
    EXPECT_THAT(page, Not(HasSubstr("<script>\"")));
}

TEST(ContactPages, A_comma_in_a_name_survives_export_and_import)
{
    Phone phone;
    Browser browser;
    Add(browser, "Miller%2C+Ann", "205");
    const std::string file = browser.Get("p=contacts-preview&q=exportcvs").body;
    // Uploads the very file that was exported. Export has to protect the comma and the upload has
    // to undo that, or the name would be split into two columns.
    EXPECT_THAT(browser.Upload("p=contacts-preview&q=uploadcvs", "frameUploadCVSFile", "a.csv", file).body,
                HasSubstr("Miller, Ann"));
}

// The phone still has the contacts of a damaged file in memory, and restores the file.
TEST(ContactPages, A_damaged_contact_file_is_restored_before_an_export_or_an_edit)
{
    // Static because the message handler below captures nothing, and can use a local variable just
    // if it is static.
    static const std::string whole = "<root_contact><contact display_name='Ann' group_id_name='0'/>"
                                     "<contact display_name='Bob' group_id_name='0'/></root_contact>";
    Browser browser;
    // Takes the place of Phone here, as this phone has to do more than answer: at the notice about
    // the contact file it writes the whole file back.
    chThreadLocal* const phone = msgLaunchCallbackWorkThread("app_phoneui", [](msgObject& msg) {
        if (msg.id == BROAD_MSG_CONFIG_CHANGE && msg.wParam == ST_CONTACT_FILE) {
            const PhonebookLock lock;
            WriteText(kContactList.path, whole);
        }
        // The reply follows the writing, so a page that waits for it finds the file complete.
        msg.ReplyMessage(1);
        return 1;
    });
    // Cuts the file off within the second contact, right before "Bob", so the XML has no end.
    const auto damage = [] { WriteText(kContactList.path, whole.substr(0, whole.find("Bob"))); };
    damage();
    EXPECT_THAT(browser.Get("p=contacts-preview&q=exportcvs").body, HasSubstr("Bob"));
    // The export has restored the file, so the edit needs a new damage.
    damage();
    browser.Post("p=contactsbasic&q=edit",
                 "OldName=Ann&DisplayName=Ann&OfficeNum=209&ConGroup=0&num=1&unchanged=DisplayName,ConGroup");
    // Ends the thread, so that it does not answer messages in later tests.
    uCSystemShareHelpergetGlobalObject()->ShutdownLocalThread(phone);
    // "Bob" shows that the file was restored before the edit, and "209" that the edit was not lost
    // by it.
    EXPECT_THAT(ReadText(kContactList.path), AllOf(HasSubstr("Bob"), HasSubstr("209")));
}

TEST(ContactPages, Reads_a_CSV_file_with_semicolons_and_Latin_1_text)
{
    Phone phone;
    // The byte FC is "ü" in Latin-1, and the page shows it as UTF-8. With semicolons between the
    // columns, the comma belongs to the name.
    EXPECT_THAT(Browser().Upload("p=contacts-preview&q=uploadcvs", "frameUploadCVSFile", "a.csv",
                                 "Name;Nummer\r\nM\xFCller, Udo;36\r\n").body,
                HasSubstr("<td>Müller, Udo<td>36"));
}

TEST(ContactPages, A_CSV_file_with_too_many_columns_or_rows_is_refused)
{
    Phone phone;
    Browser browser;
    std::string rows;
    for (int row = 0; row < 3000; ++row)
        rows += "Ann,205\n";
    // The first file has one row of 1001 columns, the second 3000 rows of two, so each breaks just
    // one of the limits.
    for (const std::string& file : {std::string(1000, ',') + "Ann\n", rows})
        EXPECT_THAT(browser.Upload("p=contacts-preview&q=uploadcvs", "frameUploadCVSFile", "a.csv", file).body,
                    HasSubstr("too many columns or rows"));
}

TEST(ContactPages, An_import_without_any_contact_does_not_delete_the_old_ones)
{
    Phone phone;
    Browser browser;
    // Sends one import and returns the messages it caused. As delOld=1 asks for the old contacts
    // to go, an empty result shows that the phone was not told to change anything. Each call of
    // Phone::Told starts afresh, which is why the checks below expect one message and not a
    // growing list.
    const auto import = [&](const std::string& columns) {
        browser.Post("p=contacts-preview&q=importcsv", "delOld=1&arrcol=" + columns);
        return Phone::Told();
    };
    browser.Upload("p=contacts-preview&q=uploadcvs", "frameUploadCVSFile", "a.csv", "Ann,205\n");
    EXPECT_THAT(import("0,0"), IsEmpty());      // no column with names
    EXPECT_THAT(import("1,2&upload=0"), IsEmpty());             // the form belongs to an earlier upload
    EXPECT_THAT(import("1,2"), ElementsAre("settings(46,3)"));  // the phone refuses
    Phone::Answer(BROAD_MSG_CONFIG_CHANGE, 0);
    // The refused import has not used up the upload, so the same request works on a second try.
    // After this success the rows are spent, and the next request is turned away without a message
    // to the phone.
    EXPECT_THAT(import("1,2"), ElementsAre("settings(46,3)"));
    EXPECT_THAT(browser.Post("p=contacts-preview&q=importcsv", "arrcol=1,2").body, HasSubstr("already imported"));
    EXPECT_THAT(Phone::Told(), IsEmpty());
}

TEST(ContactPages, An_import_reports_how_many_contacts_did_not_fit)
{
    Phone phone;
    Phone::Answer(BROAD_MSG_CONFIG_CHANGE, 0);  // success, though some contacts do not fit
    Browser browser;
    // The numbers expected below count the contacts that the list still lacks after an import.
    // "THERE" is found as "There" whatever the case, so the first file leaves out Z alone and the
    // second Zoe: 1 each. The CSV file leaves out Zoe and Udo: 2.
    Add(browser, "There", "205");
    for (const char* file : {"<root_contact><contact display_name='THERE'/><contact display_name='Z'/></root_contact>",
                             "<contactData><group><contact sLocalRename='Zoe'/></group></contactData>"})
        EXPECT_THAT(browser.Upload("p=contacts-preview&q=importxml", "frameUploadXMLFile", "a.xml", file).body,
                    HasSubstr("left out: 1"));
    browser.Upload("p=contacts-preview&q=uploadcvs", "frameUploadCVSFile", "a.csv", "There,205\nZoe,2\nUdo,3\n");
    EXPECT_THAT(browser.Post("p=contacts-preview&q=importcsv", "arrcol=1,2").body, HasSubstr("left out: 2"));
}

TEST(ContactPages, A_user_who_may_not_edit_contacts_cannot_add_any)
{
    Phone phone;
    // This value takes the right to edit contacts from the account "user".
    configParser_SetConfigString("LocalOptContacts", "2");
    Browser user("user", "user");
    Add(user, "Intruder", "207");
    configParser_SetConfigString("LocalOptContacts", "");
    EXPECT_THAT(user.Get(kList).body, Not(HasSubstr("Intruder")));
    // The same form from the same login succeeds once the setting is reset, so it was the setting
    // that kept "Intruder" out.
    Add(user, "Colleague", "208");
    EXPECT_THAT(user.Get(kList).body, HasSubstr("Colleague"));
}

TEST(ContactPages, An_incomplete_request_to_delete_or_move_contacts_is_refused)
{
    Phone phone;
    Browser browser;
    Add(browser, "Stays", "206");
    // The contact starts this test in group 1, so finding it there at the end rules out both a
    // deletion and a move back to group 0.
    browser.Post("p=contactsbasic&q=moveto", "contact=Stays&oldgroup=0&newgroup=1");
    // Each request has one defect: a record that does not exist, no group, a group that is no
    // number, no newgroup, no oldgroup.
    for (const char* request : {"q=delete&record=57&group=0&num=1", "q=delete&record=*", "q=delete&record=*&group=x",
                                "q=moveto&contact=Stays&oldgroup=1", "q=moveto&contact=Stays&newgroup=0"})
        EXPECT_THAT(browser.Post(std::string("p=contactsbasic&") + request, "").body, HasSubstr("notice")) << request;
    EXPECT_THAT(browser.Get("p=contactsbasic&q=load&group=1").body, HasSubstr("Stays"));
}

TEST(ContactPages, Selected_contacts_are_moved_and_deleted_by_name_not_by_position)
{
    Phone phone;
    Browser browser;
    // Clears the contacts that are there from the start, so that the names below fill the pages in
    // a known order.
    browser.Post("p=contactsbasic&q=delete", "record=*&group=0");
    for (const char* name : {"Bea", "Miller%2C+Ann", "Zoe"})
        Add(browser, name, "209");
    AddMoreThanAPage(browser, "Anna");          // they come before the others, which are on the next page now
    // Two names from different pages in one request. Group 0 then has Anna11 to Anna20 on page 1,
    // and Anna21, Bea and Zoe on page 2.
    browser.Post("p=contactsbasic&q=moveto", "contact=Miller%2C+Ann&contact=Anna10&oldgroup=0&newgroup=1");
    EXPECT_THAT(browser.Get("p=contactsbasic&q=load&num=1&group=1").body,
                AllOf(HasSubstr("Miller, Ann"), HasSubstr("Anna10"), Not(HasSubstr("Bea"))));
    // One name that is gone makes the whole request fail, so Bea has to be there still in the last
    // check.
    const std::string refusal = browser.Post("p=contactsbasic&q=delete", "contact=Bea&contact=Gone&group=0").body;
    EXPECT_THAT(refusal, HasSubstr("The list has changed"));
    browser.Post("p=contactsbasic&q=delete", "contact=Zoe&group=0");
    EXPECT_THAT(browser.Get("p=contactsbasic&q=load&num=2&group=0").body,
                AllOf(HasSubstr("Bea"), Not(HasSubstr("Zoe"))));
}

TEST(ContactPages, The_search_covers_all_pages_and_ignores_case_and_number_format)
{
    Phone phone;
    Browser browser;
    browser.Post("p=contactsbasic&q=delete", "record=*&group=0");
    AddMoreThanAPage(browser, "Anna");
    // The name holds a small "ë" and the first search a capital one, so ignoring case must work
    // beyond ASCII. Of the number just the digits count: "0171 - 555" becomes 0171555, which
    // contains 7155, the digits of "71 55".
    Add(browser, "Zo%C3%AB", "0171 - 555");
    for (const char* text : {"zo%C3%8B", "0171555", "71 55"})
        EXPECT_THAT(browser.Get(std::string("p=contactsbasic&q=load&group=0&find=") + text).body,
                    AllOf(HasSubstr("Zoë"), Not(HasSubstr("Anna"))));
    EXPECT_THAT(browser.Get("p=contactsbasic&q=load&group=0&find=Bob").body, HasSubstr("No contacts found"));
    // Thirteen contacts fill two pages; a request for page 9 is answered with the last one, where
    // "Zoë" stands.
    EXPECT_THAT(browser.Get("p=contactsbasic&q=load&group=0&num=9").body, HasSubstr("Zoë")) << "behind the last page";
}

TEST(ContactPages, Saving_a_form_keeps_what_others_have_changed_meanwhile)
{
    Phone phone;
    Browser browser;
    browser.Post("p=contactsbasic&q=delete", "record=*&group=0");
    Add(browser, "Edited", "209");
    const std::string shown = "OldName=Edited&DisplayName=Edited&OfficeNum=209&ConGroup=0";
    // This form and the next were both filled from the same earlier state. Each names the fields
    // its user left alone, so the empty MobileNumber of the second must not wipe out the 0171 of
    // the first.
    browser.Post("p=contactsbasic&q=edit", shown + "&MobileNumber=0171&OtherNum=&unchanged=DisplayName,OtherNum");
    browser.Post("p=contactsbasic&q=edit", shown + "&MobileNumber=&OtherNum=44&unchanged=DisplayName,MobileNumber");
    // Without a list of unchanged fields, those that are absent keep their values as well.
    browser.Post("p=contactsbasic&q=edit", "OldName=Edited&OfficeNum=210");             // sent by a script
    EXPECT_THAT(browser.Get(kList).body, AllOf(HasSubstr(">210<"), HasSubstr(">0171<"), HasSubstr(">44<")));

    for (const char* group : {"Typed", "Meant"})
        browser.Post("p=contactsbasic&q=addgroup", std::string("GroupInfo=") + group);
    // The group to delete is the one in oldGroupName; the text typed into the name field must not
    // decide it.
    browser.Post("p=contactsbasic&q=deletegroup", "oldGroupName=Meant&GroupInfo=Typed");
    EXPECT_THAT(browser.Get(kList).body, AllOf(HasSubstr("Typed"), Not(HasSubstr("Meant"))));

    browser.Post("p=contactsbasic&q=editgroup", "oldGroupName=Typed&GroupInfo=Typed&GroupRing=Resource:Ring3.wav");
    // Renames the group with an empty ring that is listed as unchanged, so Ring3.wav has to
    // survive under the new name.
    browser.Post("p=contactsbasic&q=editgroup", "oldGroupName=Typed&GroupInfo=New&GroupRing=&unchanged=GroupRing");
    EXPECT_THAT(ReadText("/config/data/contact_group_list.xml"), ContainsRegex("\"New\" ring=\"[^\"]*Ring3.wav\""));
}

TEST(ContactPages, The_call_history_shows_the_name_of_a_caller_or_else_the_number)
{
    Phone phone;
    Browser browser;
    // The name is escaped in the XML file, decoded on reading and escaped again for the page.
    // Escaped twice, it would show as "&amp;amp;". The second item has no name and falls back to
    // its number.
    WriteText("/config/data/call_data.xml",
              R"(<call_data><list><item type="2" remote_sip_name="200" display_name="Bob &amp; Co"/>)"
              R"(<item type="3" remote_sip_name="201"/></list></call_data>)");
    EXPECT_THAT(browser.Get("p=contacts-callinfo&q=load").body,
                AllOf(HasSubstr("<th>Bob &amp; Co"), HasSubstr("<th>201")));
}

TEST(ContactPages, The_call_history_redials_the_same_number_on_the_same_line)
{
    Phone phone;
    Browser browser;
    // data-call is the phone's own account in the call, data-num what to dial. With a known
    // account the name alone is dialled, as in the first row, unless it contains a server already,
    // as in the second. Without an account the full address is needed. An anonymous caller gets a
    // plain cell without a button.
    const struct { const char *call, *button; } kRows[] = {
        {R"(remote_sip_name="302" remote_sip_server="10.0.0.5" local_sip_name="301" local_sip_server="branch")",
         R"(data-call="301@branch" data-num="302">302@10.0.0.5<)"},
        {R"(remote_sip_name="302@branch" remote_sip_server="pbx" local_sip_name="201" local_sip_server="pbx")",
         R"(data-call="201@pbx" data-num="302@branch">302@branch<)"},
        {R"(remote_sip_name="bob" remote_sip_server="10.0.0.6")",
         R"(data-call="" data-num="bob@10.0.0.6">bob@10.0.0.6<)"},
        {R"(remote_sip_name="anonymous" remote_sip_server="pbx")", "<td>anonymous@pbx"},
    };
    for (const auto& row : kRows) {
        // Each round replaces the file, so the page shows a single call and the match cannot come
        // from another row.
        WriteText("/config/data/call_data.xml",
                  "<call_data><list><item type='2' " + std::string(row.call) + "/></list></call_data>");
        EXPECT_THAT(browser.Get("p=contacts-callinfo&q=load").body, HasSubstr(row.button));
    }
}

TEST(ContactPages, The_last_contact_on_a_page_can_be_deleted)
{
    Phone phone;
    Browser browser;
    browser.Post("p=contactsbasic&q=delete", "record=*&group=0&num=1");
    AddMoreThanAPage(browser, "Row");
    // Records count from 1: Row10 is record 1 and Row19 record 10, the last on the page. Row20
    // then moves up from page 2.
    browser.Post("p=contactsbasic&q=delete", "record=10&group=0&num=1");
    const std::string page = browser.Get(kList).body;
    EXPECT_THAT(page, HasSubstr("Row18"));
    EXPECT_THAT(page, Not(HasSubstr("Row19")));
    EXPECT_THAT(page, HasSubstr("Row20"));
}

TEST(ContactPages, Favourites_are_listed_by_priority)
{
    Browser browser;
    WriteText("/config/data/favorite_setting.xml",
              R"(<root_favorite_set><item id_name="b" display_name="Second" priority="2" enable="1"/>)"
              R"(<item id_name="c" display_name="Off" enable="0"/>)"
              R"(<item id_name="a" display_name="First" priority="1" enable="1"/></root_favorite_set>)");
    const std::string page = browser.Get("p=contacts-favorite&q=load").body;
    EXPECT_LT(page.find(">First"), page.find(">Second"));
    EXPECT_THAT(page, HasSubstr("value=\"ldap\"")) << "added, though missing in the file";
}

TEST(ContactsPage, Calling_and_hanging_up_report_whether_they_succeeded)
{
    Phone phone;
    Browser browser;
    for (const char* page : {"p=contactsbasic&q=", "p=contacts-callinfo&q="})
        for (const char* operation : {"call", "hangup"}) {
            // The end " failed" fits the answers of both operations, "call failed" and "hangup
            // failed".
            EXPECT_THAT(browser.Post(page + std::string(operation), "num=204&acc=0").body, EndsWith(" failed"));
            EXPECT_THAT(Phone::Told(), IsEmpty()) << "from an address that may not control the phone";
        }
    // Lets every address control the phone, so that the results below depend on the phone's answer
    // alone.
    configParser_SetConfigString("AURILimitIP", "any");
    EXPECT_EQ(browser.Post("p=contactsbasic&q=hangup", "").body, "hangup success");
    Phone::Answer(PHONE_MSG_HANG_UP, 0);        // refused, as during an emergency call
    EXPECT_EQ(browser.Post("p=contactsbasic&q=hangup", "").body, "hangup failed");
    const struct { const char *trusted, *asksFirst, *answer; } kCalls[] = {
        {"", "0", "call failed"},
        {"127.0.0.1", "1", "The phone asks its user first."},
        {"127.0.0.1", "0", "call success"}};
    for (const auto& [trusted, asksFirst, answer] : kCalls) {
        configParser_SetConfigString("AURILimitIP", trusted);
        configParser_SetConfigString("AURIShowMsgBoxEnable", asksFirst);
        EXPECT_EQ(browser.Post("p=contactsbasic&q=call", "num=204&acc=0").body, answer);
    }
    Phone::Answer(PHONE_MSG_MAKE_CALL, 403);    // refused for now
    EXPECT_EQ(browser.Post("p=contactsbasic&q=call", "num=204&acc=0").body, "call failed");
    // Puts the limit back for the tests that follow.
    configParser_SetConfigString("AURILimitIP", "");
}

TEST(ServerLogin, A_new_server_address_requires_the_password_again)
{
    Phone phone;
    Browser user("user", "user");
    // The call log's form has more fields than the other two, so they are sent along with each
    // request.
    const std::string history = "z=0&DisplayName=a&UserName=a&Port=80&";
    const struct { const char* page; std::string server, password; } cases[] = {
        {"contacts-LDAP", "LDAPhost=", "&LDAPpswd="},
        {"contacts-broadsoft", "AccountBroadsoftXSIHostAddr=", "&AccountBroadsoftXSIPassword="},
        {"contacts-calllog", history + "Server=", "&PassWord="},
    };
    for (const auto& [page, server, password] : cases) {
        // A stored form is answered with a redirect, 302, and a refusal with another status. The
        // address is built in the capture because a C++17 lambda cannot capture page itself, which
        // is a structured binding.
        const auto isStored = [&, write = std::string("p=") + page + "&q=write"](const std::string& form) {
            return user.Post(write, form).status == 302;
        };
        EXPECT_TRUE(isStored(server + "ours" + password + "secret")) << page;
        // Eight asterisks mean that the stored password is to be kept. That is accepted for the
        // same server but refused for "forged", since the phone would otherwise send the old
        // password to a new address.
        EXPECT_TRUE(isStored(server + "ours" + password + "********")) << page;
        EXPECT_FALSE(isStored(server + "forged" + password + "********")) << page;
        EXPECT_THAT(user.Get(std::string("p=") + page + "&q=load&z=0").body, Not(HasSubstr("forged"))) << page;
        // With a password typed in, the address may change.
        EXPECT_TRUE(isStored(server + "other" + password + "new")) << page;
    }
}
