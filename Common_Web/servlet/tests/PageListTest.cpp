#include <gmock/gmock.h>
#include <regex>
#include "Browser.h"
#include "configParser.h"

using testing::HasSubstr, testing::Not;

static std::vector<std::pair<std::string, std::string>> MenuOf(Browser& browser)        // items and addresses
{
    static const std::regex kLink("<a data-item=\"([^\"]+)\" href=\"/servlet.([^\"]+)\"");
    const std::string page = std::regex_replace(browser.Get("p=status&q=load").body, std::regex("&amp;"), "&");
    std::vector<std::pair<std::string, std::string>> links;
    for (std::sregex_iterator link(page.begin(), page.end(), kLink), end; link != end; ++link)
        links.emplace_back((*link)[1], (*link)[2]);
    return links;
}

// Whoever adds a page finds here which of its places is missing: docs/architecture.md, "How a web page works".
TEST(Menu, Leads_to_all_pages_and_hides_each_by_its_level)
{
    Phone phone;
    Browser admin, user("user", "user");
    const auto menu = MenuOf(admin);
    EXPECT_GT(menu.size(), 40u);
    for (const auto& [item, query] : menu) {
        testing::internal::CaptureStderr();
        EXPECT_THAT(admin.Get(query).body, HasSubstr("<h1>")) << query;
        EXPECT_THAT(testing::internal::GetCapturedStderr(), Not(HasSubstr("has no level"))) << query;
        configParser_SetConfigString(item, "2");
        EXPECT_EQ(user.Get(query).status, 403) << item;
        EXPECT_THAT(user.Get("p=status&q=load").body, Not(HasSubstr("data-item=\"" + item + "\""))) << item;
        configParser_SetConfigString(item, "");
    }
}
