#include <gmock/gmock.h>
#include "Browser.h"
#include "configParser.h"

using testing::HasSubstr, testing::Not, testing::StartsWith;

static bool ShowsPage(const WebAnswer& answer) { return answer.status == 200 && !answer.body.empty(); }

TEST(Login, Is_needed_for_every_page_however_the_address_begins)
{
    Browser stranger("");
    EXPECT_THAT(Browser::Header(stranger.Get("p=status&q=load"), "Location"), StartsWith("/servlet?p=login"));
    for (const char* query : {"p=settings-config&q=export", "push&p=settings-config&q=export",
                              "csta&p=settings-config&q=export", "command=screenshot&p=settings-config&q=export",
                              "download&p=settings-config&q=export", "&@admin:wrong&p=status&q=load"})
        EXPECT_FALSE(ShowsPage(stranger.Get(query))) << query;
}

TEST(Login, Three_wrong_passwords_lock_the_address_and_no_other)
{
    Browser guest("");
    const auto logIn = [&](const char* address, const char* password) {
        WebCall call{"POST", "p=login&q=login", "application/x-www-form-urlencoded", "", address,
                     std::string("username=admin&pwd=") + password};
        return Browser::Header(guest.Send(call), "Location");
    };
    for (int i = 0; i < 3; ++i)
        logIn("192.168.9.9", "wrong");
    EXPECT_THAT(logIn("192.168.9.9", "admin"), Not(HasSubstr("p=status")));
    EXPECT_THAT(logIn("192.168.9.10", "admin"), HasSubstr("p=status"));
}

TEST(Login, The_place_to_go_on_cannot_add_a_header)
{
    Browser stranger("");
    const WebAnswer answer = stranger.Get("p=status%0d%0aSet-Cookie:%20a=b&q=load");
    EXPECT_THAT(Browser::Header(answer, "Location"), Not(HasSubstr("\n")));
}

TEST(Login, Settings_for_the_support_are_shown_to_the_administrator_only)
{
    EXPECT_TRUE(ShowsPage(Browser().Get("p=hidden&q=load")));
    EXPECT_FALSE(ShowsPage(Browser("user", "user").Get("p=hidden&q=load")));
}

TEST(Password, Is_not_changed_without_the_old_one_nor_to_an_empty_one)
{
    Phone phone;
    Browser browser;
    for (const char* form : {"mode=admin&editOldPassword=wrong&editNewPassword=x", "mode=admin&editNewPassword=x",
                             "mode=admin&editOldPassword=admin", "mode=admin&editOldPassword=admin&editNewPassword="})
        browser.Post("p=security&q=write", form);
    EXPECT_TRUE(ShowsPage(Browser().Get("p=status&q=load")));
}
