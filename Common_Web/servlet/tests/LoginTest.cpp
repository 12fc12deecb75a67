/*
 * Checks who may see pages, trigger actions and change passwords. A Browser keeps the session of
 * one client: without arguments it logs in as the administrator, with an empty name it stays
 * logged out. Where the address or the headers matter, a test fills in a WebCall and passes it to
 * Send. Failed logins are counted by client address, so tests that provoke them use addresses of
 * their own. Passwords and settings outlast a test, so the tests set them back at the end, and
 * later tests rely on the default passwords.
 */
#include <gmock/gmock.h>
#include <cstdio>
#include "Browser.h"
#include "Files.h"
#include "configParser.h"
#include "filePassword.h"

using testing::ElementsAre, testing::HasSubstr, testing::IsEmpty, testing::Not, testing::StartsWith;

// A redirect to the login page or an error has another status. A 200 without content does not
// count as a page either.
static bool ShowsPage(const WebAnswer& answer) { return answer.status == 200 && !answer.body.empty(); }

TEST(Login, Every_page_requires_a_login_whatever_its_query_begins_with)
{
    Browser stranger("");
    EXPECT_THAT(Browser::Header(stranger.Get("p=status&q=load"), "Location"), StartsWith("/servlet?p=login"));
    // The beginnings belong to requests that are handled in a special way, such as push, CSTA or a
    // screenshot. None of them may open the way to the page named later in the query.
    for (const char* query : {"p=settings-config&q=export", "push&p=settings-config&q=export",
                              "csta&p=settings-config&q=export", "command=screenshot&p=settings-config&q=export",
                              "download&p=settings-config&q=export", "&@admin:wrong&p=status&q=load"})
        EXPECT_FALSE(ShowsPage(stranger.Get(query))) << query;
}

TEST(Login, A_huge_form_without_a_login_is_refused)
{
    // Turns into "a&a&a&...", which is half a million fields in a million bytes. The second form
    // is a single field of two million characters, so both the number of fields and the plain size
    // are tested.
    std::string fields(1000000, '&');
    for (size_t at = 0; at < fields.size(); at += 2)
        fields[at] = 'a';
    for (const std::string& form : {fields, "a=" + std::string(2000000, 'a')})
        EXPECT_EQ(Browser("").Post("p=login&q=login", form).status, 413) << form.size();
}

TEST(Login, Three_wrong_passwords_lock_only_the_address_that_sent_them)
{
    Browser guest("");
    const auto logIn = [&](const char* address, const char* password) {
        WebCall call{"POST", "p=login&q=login", "application/x-www-form-urlencoded", "", address,
                     std::string("username=admin&pwd=") + password};
        return Browser::Header(guest.Send(call), "Location");
    };
    for (int i = 0; i < 3; ++i)
        logIn("192.168.9.9", "wrong");
    // Even the right password no longer helps at this address, while the same user can still log
    // in from the next one.
    EXPECT_THAT(logIn("192.168.9.9", "admin"), Not(HasSubstr("p=status")));
    EXPECT_THAT(logIn("192.168.9.10", "admin"), HasSubstr("p=status"));
}

TEST(Login, A_login_does_not_reset_the_failed_attempts_for_another_user)
{
    Browser guest("");
    const auto logIn = [&](const char* user, const char* password) {
        WebCall call{"POST", "p=login&q=login", "application/x-www-form-urlencoded", "", "192.168.9.14",
                     std::string("username=") + user + "&pwd=" + password};
        return Browser::Header(guest.Send(call), "Location") != "";
    };
    // The right password in the middle clears the first two failures. Afterwards the administrator
    // has two failures again, one short of the limit of three.
    for (const char* password : {"wrong", "wrong", "admin", "wrong", "wrong"})
        EXPECT_EQ(logIn("admin", password), password == std::string("admin"));
    // If this login cleared the count, the next wrong password would only be the first failure and
    // the right one after it would be accepted.
    EXPECT_TRUE(logIn("user", "user"));
    EXPECT_FALSE(logIn("admin", "wrong"));
    EXPECT_FALSE(logIn("admin", "admin"));      // locked
    // The address is locked for logins, but the session opened by "user" must still be able to
    // end.
    WebCall logout{"GET", "p=login&q=logout", "", "", "192.168.9.14", ""};
    EXPECT_EQ(guest.Send(logout).status, 302);
    EXPECT_FALSE(ShowsPage(guest.Get("p=status&q=load")));
}

static WebCall FromOtherSite(const std::string& query, const std::string& site, const std::string& origin)
{
    // The request brings along Basic credentials, as browsers add them on their own, even if
    // another site causes the request.
    return {"GET", query, "", "", "192.168.9.11", "", "phone", origin, "Basic YWRtaW46YWRtaW4=", site};
}

TEST(Login, Cross_site_requests_trigger_no_action_and_do_not_lock_out_the_user)
{
    Phone phone;
    // Admits actions from any address, so that the refusals below can only come from the origin of
    // the request.
    configParser_SetConfigString("AURILimitIP", "any");
    Browser browser("");
    for (const char* site : {"cross-site", "same-site"})
        EXPECT_EQ(browser.Send(FromOtherSite("number=0900", site, "")).status, 403) << site;
    // Without a value for the site, the address of the page that sent the request has to decide.
    EXPECT_EQ(browser.Send(FromOtherSite("number=0900", "", "http://forged/page")).status, 403);
    EXPECT_THAT(Phone::Told(), IsEmpty());
    // Three rounds reach the limit for failed logins, once with a login in an action and once with
    // the login form. If they counted, the real login below would fail.
    for (int i = 0; i < 3; ++i) {               // images in a page that sends no referrer
        browser.Send(FromOtherSite("number=0900&@x:y", "", ""));
        browser.Send(FromOtherSite("p=login&q=login&username=x&pwd=y", "", ""));
    }
    WebCall login{"POST", "p=login&q=login", "application/x-www-form-urlencoded", "", "192.168.9.11",
                  "username=admin&pwd=admin&jumpto=URI&acc=number=0900"};
    EXPECT_THAT(Browser::Header(browser.Send(login), "Location"), HasSubstr("p=status"));       // and not the action
    // "none" is what browsers send if no page caused the request. Together with the session from
    // the login above, the action is carried out.
    browser.Send({"GET", "number=0900", "", "", "192.168.9.11", "", "phone", "", "", "none"});  // typed by the user
    // Exactly one action: neither the requests from other sites nor the target given at the login
    // have reached the phone.
    EXPECT_THAT(Phone::Told(), ElementsAre("action(0,0)"));
    configParser_SetConfigString("AURILimitIP", "");
}

// Browsers begin their name with "Mozilla", programs such as curl do not. The tests below use this
// to send the same request as one or the other.
static const char* const kBrowser = "Mozilla/5.0 (X11; Linux x86_64)";

TEST(Login, An_image_request_without_a_referrer_cannot_use_the_session)
{
    Phone phone;
    configParser_SetConfigString("AURILimitIP", "any");
    Browser owner;
    // A password of its own is needed because the default one would be refused in a link that a
    // browser follows.
    owner.Post("p=security&q=write", "mode=user&editNewPassword=own");
    WebCall picture{"GET", "number=0900", "", "", "192.168.9.13", "", "phone"};
    picture.accept = "image/avif,image/webp,*/*;q=0.8";
    picture.agent = kBrowser;
    // The Browser is logged in as administrator, yet the session does not count for an image whose
    // origin is unknown.
    EXPECT_EQ(owner.Send(picture).status, 401);
    EXPECT_THAT(Phone::Told(), IsEmpty());
    picture.query = "number=0900&@user:own";    // a page may place calls if it sends a valid login
    EXPECT_EQ(owner.Send(picture).status, 200);
    EXPECT_THAT(Phone::Told(), ElementsAre("action(0,0)"));
    // The login in the link is valid for that one request. It must not replace the session by one
    // of the lower level.
    EXPECT_TRUE(ShowsPage(owner.Get("p=hidden&q=load"))) << "still the administrator";

    // Copied while the query still contains the right password. Only afterwards does the picture
    // get the wrong one.
    WebCall program = picture;
    program.agent = "curl/7.88.1";
    picture.query = "number=0900&@user:wrong";
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(owner.Send(picture).status, 401) << "used the browser's session";
    // Comes from the same address as the three wrong logins above and still gets in, so those were
    // not counted.
    EXPECT_EQ(Browser("").Send(program).status, 200) << "locked out by images in web pages";
    owner.Post("p=security&q=write", "mode=user&editNewPassword=user");
    configParser_SetConfigString("AURILimitIP", "");
}

TEST(Login, Default_passwords_are_refused_when_another_site_may_have_sent_them)
{
    Phone phone;
    configParser_SetConfigString("AURILimitIP", "any");
    configParser_SetConfigString("AdvancedVarEnabled", "1");
    // Now "var" has a password of its own while "user" keeps the default one, which gives the
    // table one login of each kind.
    Browser().Post("p=security&q=write", "mode=var&editNewPassword=own");
    const std::string link = "number=1&@", form = "p=login&q=login", known = "user:user", own = "var:own";
    // A default password works from a program that uses the IP address, and in the login form if
    // the host is an IP address, "localhost" or a name without dots. It fails in a browser's link
    // and with a host name like phone.forged.example. A password of the user's own passes in all
    // these rows. A port or an IPv6 address in brackets must not confuse the check of the host.
    const struct { std::string query, login, agent, host; int status; } cases[] = {
        {link, known, "curl/7.88.1", "192.168.0.5", 200}, {link, known, kBrowser, "192.168.0.5", 401},
        {link, own, kBrowser, "192.168.0.5", 200},        {link, own, kBrowser, "phone.forged.example", 200},
        {link, known, "curl/7.88.1", "phone.forged.example", 401},
        {form, known, kBrowser, "[fd00::1.2.3.4]:8080", 302},
        {form, known, kBrowser, "192.168.0.5:8080", 302}, {form, known, kBrowser, "localhost:8080", 302},
        {form, known, kBrowser, "phone:8080", 302},       {form, known, kBrowser, "phone.forged.example", 401},
        {form, own, kBrowser, "phone.forged.example", 302},
    };
    for (const auto& row : cases) {
        WebCall call{"GET", row.query + row.login, "", "", "192.168.9.15", "", row.host};
        // The form needs the login in separate fields: "user:user" becomes
        // "username=user&pwd=user" in the body of a POST.
        if (row.query == form) {
            const size_t colon = row.login.find(':');
            call = {"POST", form, "application/x-www-form-urlencoded", "", "192.168.9.15",
                    "username=" + row.login.substr(0, colon) + "&pwd=" + row.login.substr(colon + 1), row.host};
        }
        // Set only after the call may have been replaced as a whole, which would discard the name
        // of the program.
        call.agent = row.agent;
        call.referer = row.query == link ? "http://customer.example/page" : "";
        EXPECT_EQ(Browser("").Send(call).status, row.status) << row.query << row.login << " " << row.agent << row.host;
    }
    Browser().Post("p=security&q=write", "mode=var&editNewPassword=var");
    configParser_SetConfigString("AdvancedVarEnabled", "0");
    configParser_SetConfigString("AURILimitIP", "");
}

TEST(Login, Repeated_logins_of_one_user_end_no_session_of_another)
{
    Browser admin;
    // The administrator's session is older than the 210 others. If new sessions simply pushed out
    // the oldest one, it would be the first to go.
    for (int i = 0; i < 210; ++i)
        Browser("user", "user");
    EXPECT_TRUE(ShowsPage(admin.Get("p=status&q=load")));
}

TEST(Login, A_login_without_a_valid_target_leads_to_the_status_page)
{
    // The targets are an action without content, an action that is none, another word than URI,
    // and no target at all. Each login succeeds nevertheless.
    for (const char* place : {"jumpto=URI&acc=", "jumpto=URI&acc=a", "jumpto=status", ""}) {
        const WebAnswer answer =
            Browser("").Post("p=login&q=login", std::string("username=admin&pwd=admin&") + place);
        EXPECT_THAT(Browser::Header(answer, "Location"), HasSubstr("p=status")) << place;
    }
}

TEST(Login, An_action_without_a_login_redirects_browsers_and_challenges_programs)
{
    // Naming text/html is not enough to count as a browser, since Java does so too and could not
    // use a login page.
    for (const auto& [accept, status] : {std::pair("text/html,application/xhtml+xml,*/*;q=0.8", 302),
                                         {"text/html, image/gif, image/jpeg, *; q=.2, */*; q=.2", 401},    // Java
                                         {"*/*", 401}}) {
        WebCall call{"GET", "number=0900", "", "", "192.168.9.12", ""};
        call.accept = accept;
        const WebAnswer answer = Browser("").Send(call);
        EXPECT_EQ(answer.status, status) << accept;
        // The challenge belongs to the 401 alone. In a redirect it would be out of place, as the
        // login page asks for the password there.
        EXPECT_EQ(Browser::Header(answer, "WWW-Authenticate").empty(), status == 302) << accept;
    }
}

TEST(Login, A_login_over_HTTPS_is_not_valid_over_HTTP)
{
    Browser browser("");
    WebCall login{"POST", "p=login&q=login", "application/x-www-form-urlencoded", "", "127.0.0.1",
                  "username=admin&pwd=admin"};
    // Only this request counts as HTTPS. The Get below goes over HTTP and must not profit from the
    // session.
    login.isSecure = true;
    EXPECT_THAT(Browser::Header(browser.Send(login), "Set-Cookie"), HasSubstr("; Secure"));
    EXPECT_FALSE(ShowsPage(browser.Get("p=status&q=load")));
}

TEST(Login, Logging_out_ends_the_session)
{
    Browser browser;
    // Proves that the session was valid before, so that the refusal at the end is due to logging
    // out.
    EXPECT_TRUE(ShowsPage(browser.Get("p=status&q=load")));
    browser.Get("p=login&q=logout");
    EXPECT_FALSE(ShowsPage(browser.Get("p=status&q=load")));
}

TEST(Login, The_redirect_target_cannot_inject_a_header)
{
    Browser stranger("");
    // "%0d%0a" is an encoded line break. Decoded and copied into the Location header, it would
    // begin a new header line that sets a cookie.
    const WebAnswer answer = stranger.Get("p=status%0d%0aSet-Cookie:%20a=b&q=load");
    EXPECT_THAT(Browser::Header(answer, "Location"), Not(HasSubstr("\n")));
}

TEST(Login, Only_the_administrator_sees_the_page_for_technical_support)
{
    // Other tests load this page to find out whether a session has the administrator's rights.
    EXPECT_TRUE(ShowsPage(Browser().Get("p=hidden&q=load")));
    EXPECT_FALSE(ShowsPage(Browser("user", "user").Get("p=hidden&q=load")));
}

TEST(Password, Changing_a_password_ends_all_other_sessions_of_the_user)
{
    Phone phone;
    Browser here("user", "user"), there("user", "user"), admin;
    // The session that changes the password stays valid, while the other one of the same user
    // ends.
    here.Post("p=security&q=write", "mode=user&editOldPassword=user&editNewPassword=new");
    EXPECT_TRUE(ShowsPage(here.Get("p=status&q=load")));
    EXPECT_FALSE(ShowsPage(there.Get("p=status&q=load")));
    // This time the administrator makes the change, so no session of the user is spared. It also
    // restores the default password.
    admin.Post("p=security&q=write", "mode=user&editNewPassword=user");
    EXPECT_FALSE(ShowsPage(here.Get("p=status&q=load")));
}

TEST(Password, Changing_a_password_needs_the_old_one_and_a_new_one_that_is_not_empty)
{
    Phone phone;
    Browser browser;
    // In turn: a wrong old password, none, no new password and an empty one. Even the
    // administrator has to give the old password to change his own.
    for (const char* form : {"mode=admin&editOldPassword=wrong&editNewPassword=x", "mode=admin&editNewPassword=x",
                             "mode=admin&editOldPassword=admin", "mode=admin&editOldPassword=admin&editNewPassword="})
        browser.Post("p=security&q=write", form);
    // A new login with the default password works only if none of the four forms had an effect.
    EXPECT_TRUE(ShowsPage(Browser().Get("p=status&q=load")));
}

TEST(Password, A_renamed_user_keeps_the_password)
{
    Phone phone;
    // With an empty name in the configuration, the user is called "admin" again.
    for (const char* name : {"boss", ""}) {
        configParser_SetConfigString("UserNameAdmin", name);
        const std::string login = *name ? name : "admin";
        Browser boss(login, "admin");
        EXPECT_TRUE(ShowsPage(boss.Get("p=hidden&q=load"))) << name;
        boss.Post("p=security&q=write", "mode=admin&editOldPassword=admin&editNewPassword=new");
        EXPECT_TRUE(ShowsPage(Browser(login, "new").Get("p=hidden&q=load"))) << name;
        // Works in the same session, as it survived the change above, and prepares the next round,
        // which again begins with the default password.
        boss.Post("p=security&q=write", "mode=admin&editOldPassword=new&editNewPassword=admin");
    }
    configParser_SetConfigString("UserNameAdmin", "admin");
}

// Older software has stored the password under the user's former name.
TEST(Password, A_user_who_is_renamed_twice_keeps_the_password)
{
    Phone phone;
    configParser_SetConfigString("UserNameUser", "bob");
    filePassword users;
    // Stores the password under the name itself, as described above. The name has to be configured
    // before, so that the login finds the entry.
    users.SetUserPassword("bob", "older");
    users.SaveToFile();
    Browser("bob", "older").Post("p=security&q=write", "mode=user&editOldPassword=older&editNewPassword=new");
    // The password set under "bob" has to follow the user to the new name.
    configParser_SetConfigString("UserNameUser", "rob");
    EXPECT_TRUE(ShowsPage(Browser("rob", "new").Get("p=status&q=load")));
    // The default password must not come back to life just because there is no entry for the new
    // name.
    EXPECT_FALSE(ShowsPage(Browser("rob", "user").Get("p=status&q=load")));
    configParser_SetConfigString("UserNameUser", "user");
    Browser().Post("p=security&q=write", "mode=user&editNewPassword=user");
}

TEST(Password, Only_the_owner_or_a_higher_level_can_change_a_password)
{
    Phone phone;
    Browser user("user", "user");
    // Tries the password of a higher level. If it had been changed, the login in the next line
    // would succeed.
    user.Post("p=security&q=write", "mode=admin&editNewPassword=mine");
    EXPECT_FALSE(ShowsPage(Browser("admin", "mine").Get("p=status&q=load")));
    user.Post("p=security&q=write", "mode=user&editOldPassword=user&editNewPassword=new");
    EXPECT_TRUE(ShowsPage(Browser("user", "new").Get("p=status&q=load")));
    // The administrator can set the password of a lower level without knowing the old one.
    Browser().Post("p=security&q=write", "mode=user&editNewPassword=user");
    EXPECT_TRUE(ShowsPage(Browser("user", "user").Get("p=status&q=load")));
}

TEST(RemoteActions, Only_trusted_addresses_can_trigger_actions)
{
    Phone phone;
    Browser browser;
    // The request comes from 127.0.0.1. An empty list trusts nobody, and the star stands for any
    // last number of the address.
    for (const auto& [trusted, status] : {std::pair("", 401), {"10.0.0.*", 401}, {"127.0.0.*", 200}}) {
        configParser_SetConfigString("AURILimitIP", trusted);
        EXPECT_EQ(browser.Get("key=OK").status, status) << trusted;
        // The comparison gives 1 or 0, so a refused request must not reach the phone at all and an
        // accepted one must do so once.
        EXPECT_EQ(Phone::Told().size(), status == 200) << trusted;
    }
    // The last round has left "127.0.0.*" as the trusted addresses, so these requests get as far
    // as the phone. Its answer decides the status: 0 becomes 400, and 403 is passed on.
    Phone::Answer(PHONE_MSG_ACTION_URI, 0);
    EXPECT_EQ(browser.Get("key=Reboot").status, 400);           // there is no such key
    Phone::Answer(PHONE_MSG_ACTION_URI, 403);
    EXPECT_EQ(browser.Get("number=200").status, 403);           // as during an emergency call
    configParser_SetConfigString("AURILimitIP", "");
}

TEST(RemoteActions, A_CSTA_request_is_passed_to_the_phone_and_the_response_returned)
{
    Phone phone;
    configParser_SetConfigString("AURILimitIP", "any");
    configParser_SetConfigString("EnableCSTA", "1");
    Phone::Answer(PHONE_MSG_ACTION_URI, 0);     // the reply to unknown keys
    // The web server takes the response from this file. The test writes it in advance, as no real
    // phone is there to do it.
    WriteText("/tmp/CSTAResponseXml.xml", "<answer/>");
    const WebAnswer answer = Browser("").Post("csta", "<MakeCall/>", "text/xml");
    EXPECT_EQ(std::to_string(answer.status) + answer.body, "200<answer/>");
    remove("/tmp/CSTAResponseXml.xml");
    // With the file gone there is no response to return, which has to be reported as an error and
    // not as an empty success.
    EXPECT_EQ(Browser("").Post("csta", "<MakeCall/>", "text/xml").status, 500);
    configParser_SetConfigString("AURILimitIP", "");
}

TEST(RemoteActions, A_screenshot_requires_a_login_unless_requested_by_IP_address)
{
    Phone phone;
    configParser_SetConfigString("AURILimitIP", "any");
    // With an IP address as host, no login is needed. With a name, the same request is refused
    // unless it contains a valid login.
    const struct { const char *login, *host; int status; } cases[] = {
        {"", "192.168.0.5", 200}, {"", "phone.forged.example", 401}, {"&@user:own", "phone.forged.example", 200},
    };
    // The default password would be refused together with this host name, so the user needs
    // another one for the third case.
    Browser().Post("p=security&q=write", "mode=user&editNewPassword=own");
    for (const auto& row : cases) {
        const WebCall call{"GET", std::string("command=screenshot") + row.login, "", "", "192.168.9.16", "", row.host};
        EXPECT_EQ(Browser("").Send(call).status, row.status) << row.login << row.host;
    }
    Browser().Post("p=security&q=write", "mode=user&editNewPassword=user");
    configParser_SetConfigString("AURILimitIP", "");
}

TEST(RemoteActions, Only_configured_servers_can_push_pages)
{
    Phone phone;
    for (const auto& [servers, pages] : {std::pair("", 0u), {"10.0.0.1", 0u}, {"127.0.0.1", 1u}}) {
        configParser_SetConfigString("PushXMLServerIP", servers);
        WebCall push{"POST", "push", "text/xml", "", "127.0.0.1", "xml=<XTextScreen/>", "phone"};
        push.referer = "http://server/push.php";
        Browser("").Send(push);
        EXPECT_EQ(Phone::Told().size(), pages) << servers;
    }
    configParser_SetConfigString("PushXMLServerIP", "");
}

TEST(Password, Swapping_the_login_names_does_not_swap_the_passwords)
{
    Phone phone;
    configParser_SetConfigString("UserNameAdmin", "boss");
    // "admin" is now the name of the ordinary user. Passwords must go with the level and not with
    // the name, so this login needs the password "user".
    configParser_SetConfigString("UserNameUser", "admin");
    EXPECT_TRUE(ShowsPage(Browser("admin", "user").Get("p=status&q=load")));
    Browser boss("boss", "admin");
    // "mode" selects the level and not the login name: the new password is for the one now called
    // "admin".
    boss.Post("p=security&q=write", "mode=user&editNewPassword=customer");
    EXPECT_TRUE(ShowsPage(Browser("admin", "customer").Get("p=status&q=load")));
    EXPECT_FALSE(ShowsPage(Browser("boss", "customer").Get("p=hidden&q=load")));
    EXPECT_TRUE(ShowsPage(Browser("boss", "admin").Get("p=hidden&q=load")));
    // Sets the password back while the session of the renamed administrator is in use. The names
    // follow afterwards.
    boss.Post("p=security&q=write", "mode=user&editNewPassword=user");
    configParser_SetConfigString("UserNameAdmin", "admin");
    configParser_SetConfigString("UserNameUser", "user");
}
