#include <sys/stat.h>
#include <algorithm>
#include <atomic>
#include <chrono>
#include <map>
#include <mutex>
#include "ContactGeneralModel.h"
#include "ContactRemoteModel.h"
#include "DirectoryTest.h"
#include "Remote/RemoteParsers.h"
#include "Servers.h"
#include "configParser.h"
#include "messages.h"
#include "phonekit.h"

using namespace NS_DIRECTORY;
using testing::ElementsAre;

namespace {

constexpr char kSite[] = "http://127.0.0.1:8080/";

std::string Menu(const std::string& name, const std::string& url)
{
    return "<MenuItem><Name> " + name + " </Name><URL>" + url + "</URL></MenuItem>";
}

std::string Entry(const std::string& name, const std::string& numbers)
{
    return "<DirectoryEntry><Name>" + name + "</Name>" + numbers + "</DirectoryEntry>";
}

void Page(const std::string& file, const std::string& kind, const std::string& items)
{
    WriteText("/tmp/www/" + file, "<?xml version='1.0'?><MyIPPhone" + kind + "><Title>" + file + "</Title>" + items +
                                      "</MyIPPhone" + kind + ">");
}

void Configure(const std::vector<std::string>& urls)
{
    std::string items;
    for (const std::string& url : urls)
        items += "<item name='Book' url='" + url + "'/>";
    WriteText("/config/data/remote_phonebook_list.xml",
              "<root_remote_phonebook display_name='All'>" + items + "</root_remote_phonebook>");
}

}

class RemotePhonebooks : public DirectoryTest {
protected:
    // "NAME;NAME;" of the list on screen, or its state.
    static std::string Shown(CContactRemoteModel& model, int from = 0, int count = 10)
    {
        ContactRemoteListData list;
        list.fromIndex = from;
        list.count = count;
        const int state = model.GetContactList(&list);
        std::string names = state == DIRECTORY_LIST_READY ? "" : "state " + std::to_string(state);
        for (const ContactRemoteItemData& item : list.items)
            names += item.name + ";";
        return names;
    }
    static std::string Open(CContactRemoteModel& model, int place)
    {
        ContactRemoteListData list;
        model.GetContactListByClickAction(&list, "remote_phonebook_" + std::to_string(place));
        Wait([&] { return Shown(model) != "state 1"; });
        return Shown(model);
    }

    CContactGeneralModel m_local;
};

TEST(RemotePage, Long_names_are_truncated_but_URLs_are_kept_whole)
{
    const std::string text(3000, 'a');
    pugi::xml_document document;
    document.load_string(("<XIPPhoneMenu>" + Menu(text, text) + "</XIPPhoneMenu>").c_str());
    ContactRemotePage page;
    ASSERT_TRUE(MyLoadData(document, &page));
    EXPECT_EQ(page.items.front()->name.size(), 2000);
    EXPECT_EQ(Base2Menu(page.items.front().get())->url, text);
}

TEST_F(RemotePhonebooks, Phonebooks_load_with_login_redirects_and_nested_menus)
{
    mkdir("/tmp/www", 0777);
    WriteText("/tmp/users", "ann:{PLAIN}secret\n");
    WriteText("/tmp/nginx.conf", R"(
        user root; daemon off; pid /tmp/nginx.pid; error_log /tmp/nginx.log;
        events {}
        http {
            access_log /tmp/access.log; root /tmp/www; client_body_temp_path /tmp/n1; proxy_temp_path /tmp/n2;
            fastcgi_temp_path /tmp/n3; uwsgi_temp_path /tmp/n4; scgi_temp_path /tmp/n5;
            server {
                listen 8080; auth_basic "phonebook"; auth_basic_user_file /tmp/users;
                location /moved { return 302 /menu.xml; }
                location /search.php { try_files /found.xml =404; }
            }
        })");
    int strangers = 0;
    ScriptedServer phone([&](int) { ++strangers; });    // a service of the phone itself
    std::string staff;
    for (int i = 0; i < 5200; ++i)
        staff += Entry("Person " + std::to_string(10000 + i),
                       "<Telephone>" + std::to_string(70000 + i) + "</Telephone>");
    Page("staff.xml", "Directory", staff);
    Page("deep.xml", "Menu",
         Menu("Self", std::string(kSite) + "deep.xml") + Menu("Deeper", std::string(kSite) + "d2.xml"));
    Page("d2.xml", "Directory",
         Entry("Zoe", "<Telephone> 1 </Telephone><Telephone/><Telephone>2</Telephone>") + Entry("Al", ""));
    Page("menu.xml", "Menu",
         Menu("Staff", std::string(kSite) + "staff.xml") + Menu("Deep", std::string(kSite) + "deep.xml") +
             Menu("Attack", phone.Url("/servlet?key=Reboot")) + Menu("File", "file:///etc/passwd") + Menu("None", "") +
             "<SoftKeyItem><Name>9</Name><URL>" + kSite + "key.xml</URL></SoftKeyItem>");
    Page("key.xml", "Directory", Entry("Behind the key", ""));
    Page("found.xml", "Directory",
         Entry("Found", "<Telephone>5</Telephone>") + "<SoftKeyItem><Name>More</Name><URL>" + kSite +
             "more.xml</URL></SoftKeyItem>");
    Page("more.xml", "Directory", Entry("More", ""));
    const ServerProgram nginx({"nginx", "-c", "/tmp/nginx.conf"}, 8080);

    Configure({"http://ann:secret@127.0.0.1:8080/moved", "http://127.0.0.1:8080/menu.xml",
               "http://ann:secret@127.0.0.1:8080/search.php?q=#SEARCH&amp;mac=#MAC"});
    CContactRemoteModel model(m_local);
    EXPECT_EQ(Open(model, 0), "Attack;Deep;File;None;Staff;");
    EXPECT_EQ(model.GetTitle(), "menu.xml");
    EXPECT_EQ(Open(model, 1), "state 13") << "needs a login";

    Open(model, 0);
    int state = -1;
    EXPECT_TRUE(Wait([&] { return model.EnterContactByIndex(1, &state) == REMOTE_MENU; }));
    EXPECT_EQ(Shown(model), "Deeper;") << "a page's link to itself is left out";
    EXPECT_TRUE(model.LeaveBack(0));
    EXPECT_TRUE(Wait([&] { return model.EnterContactByIndex(4, &state) == REMOTE_MENU; }));
    EXPECT_EQ(Shown(model, 4990, 1) + Shown(model, 5000, 1), "Person 14990;");
    EXPECT_EQ(model.EnterContactByIndex(0, &state), REMOTE_UNIT);
    EXPECT_GE(model.Remote2Local(0), 0);
    EXPECT_EQ(m_local.GetContactNameByPhoneNumber("70000"), "Person 10000");
    model.LeaveBack(0);
    ContactRemoteListData list;
    list.count = 10;
    EXPECT_EQ(model.GetContactListBySoftkey(&list, '9'), DIRECTORY_LIST_READY);
    EXPECT_EQ(Shown(model), "Behind the key;");
    model.LeaveBack(0);
    for (const int index : {0, 2, 3})
        EXPECT_EQ(model.EnterContactByIndex(index, &state), REMOTE_NONE);
    EXPECT_EQ(strangers, 0);

    configParser_SetConfigInt("SearchNameFromRemoteSwitch", 1);
    EXPECT_EQ(model.GetContactNameByNumber("70123"), "Person 10123");
    RemoteSearchListData hits;
    hits.count = 10;
    hits.key = "7012";
    EXPECT_TRUE(model.SearchWithOneNumber(&hits));
    EXPECT_EQ(hits.total, 10);
    EXPECT_THAT(hits.items.front().numbers, ElementsAre("70120"));

    model.GetSearchListByClickAction(&list, "remote_phonebook_2", "a&b #1", true);
    EXPECT_TRUE(Wait([&] { return Shown(model) == "Found;"; })) << Shown(model);
    EXPECT_THAT(model.GetSoftkeys(), ElementsAre("More"));
    model.GetContactListBySoftkey(&list, 'M');
    EXPECT_TRUE(Wait([&] { return Shown(model) == "More;"; })) << Shown(model);
    model.GetSearchListByClickAction(&list, "remote_phonebook_2", "a&b #1", true);
    EXPECT_EQ(Shown(model), "More;") << "the same text keeps the page";
    EXPECT_THAT(ReadText("/tmp/access.log"), testing::HasSubstr("/search.php?q=a%26b%20%231&mac="));
}

TEST_F(RemotePhonebooks, A_broken_or_silent_server_is_reported_without_blocking_the_phone)
{
    ScriptedServer silent(ScriptedServer::WaitForClose);
    ScriptedServer server([](int client) {
        const std::string request = ScriptedServer::Hear(client, "\r\n\r\n"), good = "HTTP/1.1 200 OK\r\n";
        if (request.find("/half") != std::string::npos)
            ScriptedServer::Say(client, good + "Content-Length: 900\r\n\r\n<IPPhoneMenu><MenuItem>");
        else if (request.find("/other") != std::string::npos)
            ScriptedServer::Say(client, good + "Content-Length: 13\r\n\r\n<html></html>");
        else
            ScriptedServer::Say(client, good + "Content-Length: 98\r\n\r\n<IPPhoneBook><Menu Name='Kin'>"
                                               "<Unit Name='Mum' Phone2='7'/></Menu><Menu Name='Kin'/></IPPhoneBook>");
    });
    Configure({server.Url("/half"), server.Url("/other"), silent.Url(), server.Url("/book"), "gopher://x"});
    const auto start = std::chrono::steady_clock::now();
    CContactRemoteModel model(m_local);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(3));      // less than the time-out
    EXPECT_EQ(Open(model, 0), "state 2");
    EXPECT_EQ(Open(model, 1), "state 2");
    EXPECT_EQ(Open(model, 2), "state 2");
    EXPECT_EQ(Open(model, 3), "Kin;Kin(1);");
    EXPECT_EQ(Open(model, 4), "state 2");
    Open(model, 3);
    EXPECT_EQ(model.EnterContactByIndex(0, nullptr), REMOTE_MENU);
    EXPECT_EQ(Shown(model), "Mum;");
    Notices();
    model.Update(false);
    EXPECT_TRUE(Wait([] {
        const List notices = Notices();
        return std::count(notices.begin(), notices.end(), "remote page(0,0)") > 0;
    })) << "the menu was reloaded";
    EXPECT_EQ(Shown(model), "Mum;");
}

TEST_F(RemotePhonebooks, Phonebooks_can_share_pages_and_keep_them_while_the_server_is_down)
{
    std::atomic<bool> isAway{false};
    ScriptedServer* self = nullptr;
    ScriptedServer server([&](int client) {
        const std::string request = ScriptedServer::Hear(client, "\r\n\r\n");
        const auto key = [&](const std::string& name) {
            return "<SoftKeyItem><Name>" + name + "</Name><URL>" + self->Url("/" + name) + "</URL></SoftKeyItem>";
        };
        if (request.empty())                    // cancelled before it was sent
            return;
        const std::string person = request.substr(5, request.find(' ', 5) - 5);
        const std::string body =
            person == "first" || person == "second"
                ? "<IPPhoneMenu>" + Menu("People", self->Url("/Zoe")) + key("Help") + key("Home") + "</IPPhoneMenu>"
                : "<IPPhoneDirectory>" + Entry(person, "<Telephone>0171 555</Telephone>") + "</IPPhoneDirectory>";
        if (!isAway)
            ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(body.size()) +
                                            "\r\n\r\n" + body);
    });
    self = &server;
    Configure({server.Url("/first"), server.Url("/second")});
    CContactRemoteModel model(m_local);
    for (const int phonebook : {0, 1}) {
        EXPECT_EQ(Open(model, phonebook), "People;");
        EXPECT_TRUE(Wait([&] { return model.EnterContactByIndex(0, nullptr) == REMOTE_MENU; }));
        EXPECT_EQ(Shown(model), "Zoe;");
    }
    Open(model, 0);
    EXPECT_TRUE(model.OpenSoftkey("Home"));
    EXPECT_TRUE(Wait([&] { return Shown(model) == "Home;"; }));

    isAway = true;
    Open(model, 0);
    Notices();
    EXPECT_EQ(model.Update(false), DOWNLOAD_RUNNING);
    List notices;
    EXPECT_TRUE(Wait([&] {
        for (const std::string& notice : Notices())
            notices.push_back(notice);
        return std::count(notices.begin(), notices.end(), "remote page(0,1)") > 0;
    }));
    EXPECT_EQ(Shown(model), "People;");
    configParser_SetConfigInt("SearchNameFromRemoteSwitch", 1);
    EXPECT_NE(model.GetContactNameByNumber("0171555"), "");
}

TEST_F(RemotePhonebooks, Phonebooks_are_loaded_when_the_network_comes_up)
{
    ScriptedServer server([](int client) {
        ScriptedServer::Hear(client, "\r\n\r\n");
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\nContent-Length: 15\r\n\r\n<IPPhoneMenu/>\n");
    });
    Configure({server.Url()});
    SetNetwork(false);
    CContactRemoteModel model(m_local);
    SetNetwork(true);
    EXPECT_EQ(Open(model, 0), "state 11");
    model.OnNetworkBack();
    EXPECT_EQ(Open(model, 0), "");
}

TEST_F(RemotePhonebooks, A_slow_server_does_not_delay_other_phonebooks)
{
    const auto trickle = [](int client) {
        ScriptedServer::Hear(client, "\r\n\r\n");
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\nContent-Length: 1000000\r\n\r\n");
        while (send(client, std::string(100, ' ').data(), 100, MSG_NOSIGNAL) > 0)
            usleep(10000);
    };
    ScriptedServer slow(trickle), other(trickle), server([](int client) {
        ScriptedServer::Hear(client, "\r\n\r\n");
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\nContent-Length: 68\r\n\r\n"
                                    "<IPPhoneMenu><MenuItem><Name>Staff</Name></MenuItem></IPPhoneMenu>\r\n");
    });
    Configure({slow.Url(), other.Url(), server.Url()});
    CContactRemoteModel model(m_local);
    EXPECT_EQ(Open(model, 2), "Staff;");
}

// A server whose pages the test can change. They are named by the end of their address; an empty page causes an error.
class Site {
public:
    void Set(const std::string& page, const std::string& text)
    {
        const std::lock_guard lock(m_mutex);
        m_pages[page] = text;
    }
    std::string Url(const std::string& page) const { return m_server.Url("/" + page); }
    std::vector<std::string> Asked()            // since the last call
    {
        const std::lock_guard lock(m_mutex);
        return std::exchange(m_asked, {});
    }

private:
    void Answer(int client)
    {
        const std::string request = ScriptedServer::Hear(client, "\r\n\r\n");
        if (request.empty())                    // cancelled before it was sent
            return;
        const std::string page = request.substr(5, request.find(' ', 5) - 5);
        const std::lock_guard lock(m_mutex);
        m_asked.push_back(page);
        const auto found = m_pages.find(page);
        const std::string body = found == m_pages.end() ? "" : found->second;
        ScriptedServer::Say(client, (body.empty() ? "HTTP/1.1 503 Away" : "HTTP/1.1 200 OK") +
                                        ("\r\nContent-Length: " + std::to_string(body.size())) + "\r\n\r\n" + body);
    }

    std::mutex m_mutex;
    std::map<std::string, std::string> m_pages;
    std::vector<std::string> m_asked;
    ScriptedServer m_server{[this](int client) { Answer(client); }};
};

static std::string People(const std::string& name, const std::string& number)
{
    return "<IPPhoneDirectory>" + Entry(name, "<Telephone>" + number + "</Telephone>") + "</IPPhoneDirectory>";
}

TEST_F(RemotePhonebooks, Old_contacts_stay_until_their_page_has_been_reloaded)
{
    configParser_SetConfigInt("SearchNameFromRemoteSwitch", 1);
    Site site;
    const auto key = "<SoftKeyItem><Name>Team</Name><URL>" + site.Url("team") + "</URL></SoftKeyItem>";
    site.Set("menu", "<IPPhoneMenu>" + Menu("Staff", site.Url("staff")) + Menu("Old", site.Url("old")) + key +
                         "</IPPhoneMenu>");
    site.Set("staff", People("Stefan", "0301"));
    site.Set("old", People("Otto", "0401"));
    site.Set("team", People("Tina", "0501"));
    Configure({site.Url("menu")});
    CContactRemoteModel model(m_local);
    const auto names = [&] {
        std::string names;
        for (const char* number : {"0301", "0401", "05 01"})
            names += model.GetContactNameByNumber(number) + ";";
        return names;
    };
    EXPECT_TRUE(Wait([&] { return names() == "Stefan;Otto;Tina;"; })) << names();

    site.Set("menu", "<IPPhoneMenu>" + Menu("Everybody", site.Url("staff")) + key + "</IPPhoneMenu>");
    site.Set("staff", "");
    site.Set("team", "");
    Open(model, 0);
    model.Update(false);
    EXPECT_TRUE(Wait([] { return CommonUnits_GetPopupStatus(STATUS_REMOTE_PHONEBOOK) != POPUP_NO_ITEM; }));
    EXPECT_EQ(names(), "Stefan;;Tina;");
    EXPECT_EQ(Shown(model), "Everybody;");
    EXPECT_EQ(model.EnterContactByIndex(0, nullptr), REMOTE_MENU);
    EXPECT_EQ(Shown(model), "Stefan;");

    site.Set("staff", People("Sarah", "0301"));
    site.Set("team", People("Tom", "0501"));
    site.Asked();
    msgObject timer(TM_TIMER, 0, 0);
    EXPECT_TRUE(Wait([&] {                      // the second page may fail later than the first
        model.OnRetry(timer);
        return names() == "Sarah;;Tom;";
    })) << names();
    EXPECT_THAT(site.Asked(), testing::Not(testing::Contains("menu")));
    EXPECT_TRUE(Wait([] { return CommonUnits_GetPopupStatus(STATUS_REMOTE_PHONEBOOK) == POPUP_NO_ITEM; }));
}

TEST_F(RemotePhonebooks, A_failed_page_is_reported_and_loads_once_the_server_has_it)
{
    Site site;
    const std::string menu = "<IPPhoneMenu>" + Menu("Staff", site.Url("staff")) + "</IPPhoneMenu>";
    site.Set("menu", menu);
    Configure({site.Url("menu")});
    CContactRemoteModel model(m_local);
    EXPECT_EQ(Open(model, 0), "Staff;");
    int state = 0;
    EXPECT_TRUE(Wait([&] {
        return model.EnterContactByIndex(0, &state) == REMOTE_NONE && state == DIRECTORY_LIST_FAILED;
    }));
    site.Set("staff", People("Stefan", "1"));
    EXPECT_TRUE(Wait([&] { return model.EnterContactByIndex(0, &state) == REMOTE_MENU; }));

    site.Set("menu", "<IPPhoneMenu/>");
    model.Update(false);
    EXPECT_TRUE(Wait([&] { return Shown(model) == "state 11"; })) << Shown(model);
    site.Set("menu", menu);
    EXPECT_EQ(model.Update(false), DOWNLOAD_RUNNING) << "reloads the whole phonebook";
    EXPECT_TRUE(Wait([&] { return Shown(model) == "Stefan;"; })) << Shown(model);
}

TEST_F(RemotePhonebooks, A_slow_page_still_loads_if_its_parent_menu_fails_during_a_refresh)
{
    ScriptedServer* self = nullptr;
    std::atomic<int> slow{-1}, refused{0};
    ScriptedServer server([&](int client) {
        const std::string request = ScriptedServer::Hear(client, "\r\n\r\n");
        const bool isStaff = request.find("/staff") != std::string::npos;
        const bool isSlow = request.find("/slow") != std::string::npos;
        if (isSlow && slow < 0) {
            slow = dup(client);
            return;
        }
        const bool isRefused = isStaff && slow >= 0 && ++refused;
        const std::string menu = "<IPPhoneMenu>" + Menu("Next", self->Url(isStaff ? "/slow" : "/staff")) +
                                 "</IPPhoneMenu>";
        const std::string body = isSlow ? People("Zoe", "1") : menu;
        ScriptedServer::Say(client, (isRefused ? "HTTP/1.1 503 Away" : "HTTP/1.1 200 OK") +
                                        ("\r\nContent-Length: " + std::to_string(body.size())) + "\r\n\r\n" + body);
    });
    self = &server;
    Configure({server.Url("/menu")});
    CContactRemoteModel model(m_local);
    Open(model, 0);
    ASSERT_TRUE(Wait([&] { return slow >= 0; }));
    model.Update(false);
    ASSERT_TRUE(Wait([&] { return refused > 0; }));
    ASSERT_EQ(model.EnterContactByIndex(0, nullptr), REMOTE_MENU);
    EXPECT_TRUE(Wait([&] { return model.EnterContactByIndex(0, nullptr) == REMOTE_MENU; }));
    EXPECT_EQ(Shown(model), "Zoe;");
    close(slow);
}

// The menus "team" and "old" lead to "people", "old" by way of "late". In the refresh "old" has another link, and the
// answer for "late" arrives only then.
TEST_F(RemotePhonebooks, A_page_shared_by_two_menus_stays_when_a_refresh_removes_one_of_them)
{
    ScriptedServer* self = nullptr;
    std::atomic<int> late{-1}, books{0};
    ScriptedServer server([&](int client) {
        const std::string request = ScriptedServer::Hear(client, "\r\n\r\n");
        const std::string page = request.substr(0, request.find(' ', 5));
        const auto answer = [&](int to, const std::vector<std::string>& pages) {
            std::string body = pages.empty() ? People("Zoe", "1") : "<IPPhoneMenu>";
            for (const std::string& each : pages)
                body += Menu(each, self->Url("/" + each));
            body += pages.empty() ? "" : "</IPPhoneMenu>";
            ScriptedServer::Say(to, "HTTP/1.1 200 OK\r\nContent-Length: " + std::to_string(body.size()) + "\r\n\r\n" +
                                        body);
        };
        if (page == "GET /book") {
            answer(client, {"team", "old"});
            if (++books == 2) {
                usleep(100000);                 // time for the phone to read it
                answer(late, {"people"});
                close(late);
            }
        } else if (page == "GET /late") {
            late = dup(client);
        } else {
            answer(client, page == "GET /old"    ? std::vector<std::string>{books == 1 ? "late" : "new"}
                           : page == "GET /team" ? std::vector<std::string>{"people"}
                                                 : std::vector<std::string>{});
        }
    });
    self = &server;
    Configure({server.Url("/book")});
    struct Model : CContactRemoteModel {
        using CContactRemoteModel::CContactRemoteModel, CContactRemoteModel::IsBusy;
    } model(m_local);
    const std::string people = server.Url("/book") + " " + server.Url("/people");
    ASSERT_TRUE(Wait([&] { return late >= 0 && model.MyFindStatusByUrl(people) == DOWNLOAD_DONE; }));
    Open(model, 0);
    model.Update(false);
    ASSERT_TRUE(Wait([&] { return books == 2 && !model.IsBusy(); }));
    EXPECT_EQ(model.EnterContactByIndex(1, nullptr), REMOTE_MENU);
    EXPECT_EQ(Shown(model), "people;");
}

TEST_F(RemotePhonebooks, Phonebooks_over_the_size_limit_are_reported_as_truncated_or_too_long)
{
    Site site;
    std::string menu, many;
    for (int i = 0; i < 3000; ++i)
        many += Entry("P" + std::to_string(i), "");
    for (const char* page : {"a", "b", "c"}) {
        menu += Menu(page, site.Url(page));
        site.Set(page, "<IPPhoneDirectory>" + many + "</IPPhoneDirectory>");
    }
    site.Set("menu", "<IPPhoneMenu>" + menu + "</IPPhoneMenu>");
    site.Set("long", "<IPPhoneDirectory>" + std::string(2 << 20, ' ') + "</IPPhoneDirectory>");
    Configure({site.Url("menu"), site.Url("long")});
    CContactRemoteModel model(m_local);
    EXPECT_EQ(Open(model, 1), "state 14");
    int left = 0, cut = 0, none = 0;
    EXPECT_TRUE(Wait([&] {
        left = cut = none = 0;
        for (const char* page : {"a", "b", "c"}) {
            ContactRemoteListData list;
            const DirectoryListState state = model.GetContactList(&list, site.Url("menu") + " " + site.Url(page));
            left += state == DIRECTORY_LIST_DOWNLOADING || state == DIRECTORY_LIST_ERROR;
            cut += list.isCut;
            none += state == DIRECTORY_LIST_TOO_LONG;
        }
        return left == 0;
    }));
    EXPECT_EQ(cut, 2);
    EXPECT_EQ(none, 1);
    EXPECT_TRUE(model.IsCut(site.Url("menu")));
}

TEST_F(RemotePhonebooks, Each_phonebook_shows_the_results_of_its_own_search)
{
    Site site;
    for (const char* page : {"search.php?q=a", "search.php?q=b", "search.php?book=c&q=a"})
        site.Set(page, People(page, ""));
    Configure({site.Url("search.php?q=#SEARCH"), site.Url("search.php?book=c&amp;q=#SEARCH")});
    CContactRemoteModel model(m_local);
    const auto find = [&](int place, const std::string& key, const std::string& found) {
        const std::string action = "remote_phonebook_" + std::to_string(place);
        ContactRemoteListData list;
        if (key.empty())
            model.GetContactListByClickAction(&list, action);           // opens the phonebook
        else
            model.GetSearchListByClickAction(&list, action, key, true);
        return key.empty() || Wait([&] { return Shown(model) == found; });
    };
    EXPECT_TRUE(find(0, "", "") && find(0, "b", "search.php?q=b;"));
    EXPECT_TRUE(find(1, "", "") && find(1, "a", "search.php?book=c&q=a;"));
    EXPECT_TRUE(find(0, "", "") && find(0, "a", "search.php?q=a;")) << Shown(model);
    EXPECT_TRUE(find(0, "c", "state 2")) << Shown(model);
    EXPECT_EQ(CommonUnits_GetPopupStatus(STATUS_REMOTE_PHONEBOOK), POPUP_NO_ITEM) << "only the search has failed";
    site.Set("search.php?q=c", People("Carl", ""));
    ContactRemoteListData list;
    model.GetSearchListByClickAction(&list, "remote_phonebook_0", "", false);
    EXPECT_TRUE(find(0, "c", "Carl;")) << Shown(model);
}

TEST_F(RemotePhonebooks, A_long_list_can_be_paged_forwards_and_backwards)
{
    ScriptedServer* self = nullptr;
    ScriptedServer server([&](int client) {
        const std::string request = ScriptedServer::Hear(client, "\r\n\r\n");
        const int part = request[5] - '0';
        const auto key = [&](const char* name, int other) {
            return "<MenuItem><Item>" + std::string(name) + "</Item><URL>" + self->Url("/" + std::to_string(other)) +
                   "</URL></MenuItem>";
        };
        const std::string body = "<XIPPhoneDirectory>" + (part > 1 ? key("previous-page", part - 1) : "") +
                                 (part < 6 ? key("next-page", part + 1) : "") + Entry("P" + std::to_string(part), "") +
                                 "</XIPPhoneDirectory>";
        const std::string length = std::to_string(body.size());
        ScriptedServer::Say(client, "HTTP/1.1 200 OK\r\nContent-Length: " + length + "\r\n\r\n" + body);
    });
    self = &server;
    Configure({server.Url("/1")});
    CContactRemoteModel model(m_local);
    EXPECT_EQ(Open(model, 0), "P1;");
    for (int part = 2; part <= 6; ++part) {
        EXPECT_TRUE(model.ReqPagingList(true));
        EXPECT_TRUE(Wait([&] { return Shown(model) == "P" + std::to_string(part) + ";"; }));
    }
    EXPECT_FALSE(model.ReqPagingList(true));
    EXPECT_TRUE(model.ReqPagingList(false));
    EXPECT_TRUE(Wait([&] { return Shown(model) == "P5;"; }));
    EXPECT_EQ(model.MyFindContactByIndex(0)->name, "P5");
    EXPECT_TRUE(model.LeaveBack(0));
    EXPECT_EQ(Shown(model), "P1;");
}

TEST_F(RemotePhonebooks, A_search_is_repeated_after_the_phonebook_settings_are_reloaded)
{
    Site site;
    site.Set("search.php?q=a", People("Ann", ""));
    Configure({site.Url("search.php?q=#SEARCH")});
    CContactRemoteModel model(m_local);
    const auto finds = [&] {                    // as the screen does at each notice
        ContactRemoteListData list;
        model.GetSearchListByClickAction(&list, "remote_phonebook_0", "a", true);
        return Shown(model) == "Ann;";
    };
    EXPECT_TRUE(Wait(finds));
    model.ReloadConfigure();
    EXPECT_TRUE(Wait(finds));
}
